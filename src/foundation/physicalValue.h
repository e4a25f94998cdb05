#pragma once
// Ranges, excitation levels and gains as the device knows them: a decimal number with a unit. The bytes travel in
// command blocks and settings records, so fields and their widths are fixed.
#include "foundation/statusProxy.h"

namespace nOSTRALP100 {
struct tPhysicalValue {
  i32 mantissa = 0;
  i16 exponent = 0;  // -15 to 6 in steps of 3
  i16 unit = 0;      // of namespace unit

  constexpr double toDouble() const {
    switch (exponent) {  // products with these constants, not quotients: the last bit differs
      case -15:
        return mantissa * 1e-15;
      case -12:
        return mantissa * 1e-12;
      case -9:
        return mantissa * 1e-9;
      case -6:
        return mantissa * 1e-6;
      case -3:
        return mantissa * 0.001;
      case 3:
        return mantissa * 1000.0;
      case 6:
        return mantissa * 1e6;
      default:
        return mantissa;
    }
  }
  // Gives both values the smaller exponent. On an error both stay as they are.
  static void alignExponents(tPhysicalValue& a, tPhysicalValue& b, tStatusProxy status);
  static auto fields(auto& v) { return std::tie(v.mantissa, v.exponent, v.unit); }
};

struct tInterval {  // closed, low <= high, both ends in one unit
  tPhysicalValue low, high;

  bool contains(double x, double tolerance) const;
  // The share of the interval's width between x0 and x1; 0 for another unit or a span that is not inside.
  double getCoverage(double x0, double x1, i32 unit, double tolerance, tStatusProxy status) const;
  static auto fields(auto& i) { return std::tie(i.low, i.high); }
};

struct tTaggedPhysicalValue {
  u32 kind = 0;  // 1 has a value; 0, 2 and 3 have only a unit and a meaning of their own in each attribute
  tPhysicalValue value;

  static auto fields(auto& t) { return std::tie(t.kind, t.value); }
};

// Equal quantities, however they are written: 5 mV and 5000 uV.
bool isEqual(const tInterval& a, const tInterval& b, tStatusProxy status);
bool isEqual(const tTaggedPhysicalValue& a, const tTaggedPhysicalValue& b, tStatusProxy status);
}  // namespace nOSTRALP100

using nOSTRALP100::tInterval;
using nOSTRALP100::tPhysicalValue;
using nOSTRALP100::tTaggedPhysicalValue;
