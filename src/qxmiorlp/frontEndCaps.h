#pragma once
// What the front end of a model offers: input ranges, the rules that take some of them away, sensors, excitation.
#include <optional>

#include "foundation/physicalValue.h"
#include "platform/names.h"

namespace nOSTRALP100 {
using text = std::string_view;
using wtext = std::u16string_view;
template <class T>
using list = std::span<const T>;
inline constexpr u32 kNone = 0xFFFFFFFF;

// Settings of an excitation. They are told apart by address: unset and zero hold the same.
namespace excitation {
inline constexpr tTaggedPhysicalValue unset{0, {0, 0, unit::volts}}, zero{0, {0, 0, unit::volts}},
    none{3, {0, 0, unit::volts}}, external{2, {0, 0, unit::volts}};
inline constexpr tTaggedPhysicalValue volts0_625{1, {625, -3, unit::volts}}, volts1{1, {1, 0, unit::volts}},
    volts1_5{1, {1500, -3, unit::volts}}, volts2{1, {2, 0, unit::volts}}, volts2_5{1, {2500, -3, unit::volts}},
    volts2_75{1, {2750, -3, unit::volts}}, volts3_3{1, {3300, -3, unit::volts}}, volts5{1, {5, 0, unit::volts}},
    volts7_5{1, {7500, -3, unit::volts}}, volts10{1, {10, 0, unit::volts}}, volts25{1, {25, 0, unit::volts}};
inline constexpr tTaggedPhysicalValue microamperes900{1, {900, -6, unit::amperes}},
    milliamperes4{1, {4, -3, unit::amperes}}, milliamperes10{1, {10, -3, unit::amperes}},
    milliamperes20{1, {20, -3, unit::amperes}};
}  // namespace excitation

consteval tInterval plusMinus(i32 mantissa, i16 exponent, i16 unit) {  // 0.5 V: 500, -3
  if (exponent % 3) throw "an exponent that is no multiple of 3";
  return {{-mantissa, exponent, unit}, {mantissa, exponent, unit}};
}
struct tRange {  // an input or output range with the codes that select it
  tInterval interval = {};
  u16 code = 0, second = 0;
};

enum class eRule : u8 {  // a channel's setting that matches takes the range away, or leaves no other
  hardwareExcludes,
  pairedExcludes,
  terminalExcludes,
  hardwareAndTerminalExcludes,
  pairedAndTerminalExcludes,
  hardwareRequires,
  pairedRequires,
  terminalRequires,
  hardwareAndTerminalRequires,
  pairedAndTerminalRequires,
  usageExcludes,
  selectorExcludes,
  excitationExcludes,
  flagExcludes,
  hardwareAndNameRequires,
  accessoryExcludes
};
struct tConstraintRule {
  eRule kind = {};
  u32 target = 0;  // index of a range
  u64 match = 0;
  u32 matchB = 0;
  wtext name = {};
};

struct tConstraintState {  // the settings of a channel that rules look at; these defaults match no rule
  u32 flag = 0;
  u32 selector = 4;
  u32 hardware = kNone, paired = kNone;  // as in the channel's record
  u32 terminal = 5, usage = 52;          // indices of the connector tables
  u64 excitation = 0;                    // 1 + position of the excitation
  wtext name = u"_external_channel";
  u16 accessory = 0;  // its product id
};

struct tTerminal {  // a signal that an input can be switched to
  wtext name = {};
  u32 positive = kNone, negative = kNone;  // of namespace node
};

struct tExcitationRule {  // takes an excitation away from the channels whose setting has this key
  enum eKind : u32 { hardware, paired, usage, terminal, accessory };
  eKind kind = hardware;
  const tTaggedPhysicalValue* removes = nullptr;
  u32 key = 0;
};
struct tExcitationCaps {
  const tTaggedPhysicalValue* defaultCurrent = &excitation::unset;
  const tTaggedPhysicalValue* currentLimit = &excitation::unset;
  const tTaggedPhysicalValue* roundUpFrom = &excitation::unset;
  const tTaggedPhysicalValue* defaultVoltage = &excitation::unset;
  const tTaggedPhysicalValue* voltageLimit = &excitation::unset;
  list<const tTaggedPhysicalValue*> allowed = {};
  list<tExcitationRule> rules = {};
};

struct tCurrentCaps {
  double shunt = 0, maximum = 0, minimum = 0;
};
struct tResistanceCaps {
  double maximum = 0, minimum = 0;
  u32 maskA = 0, maskB = 0;  // wire counts for resistance and for resistance thermometers, one bit each

  bool isSupported(u32 wires, u32 usage, Status& status) const;
};
struct tBridgeCaps {
  u32 flags = 0;
  double maximum = 0, minimum = 0, nominal = 0;
  bool completedByAccessory = false;  // the terminal block holds the bridge resistors
};
struct tChargeCaps {
  double maximum = 0, minimum = 0;
};

struct tFrontEndCaps {
  tInterval reference{{-10, 0, unit::volts}, {10, 0, unit::volts}};  // its high end has a gain of 0 dB
  double maximum = 10, minimum = -10;                                // in the unit of the ranges
  list<tRange> ranges = {};
  list<tConstraintRule> rules = {};
  list<double> cutoffs = {};  // lowpass filter, Hz, ascending
  u32 autoZeroCount = 0;
  u32 channelsPerConverter = 0;  // 0: converters are not shared
  list<tTerminal> terminals = {};
  std::optional<tCurrentCaps> current = {};
  std::optional<tResistanceCaps> resistance = {};
  std::optional<tBridgeCaps> bridge = {};
  std::optional<tChargeCaps> charge = {};
  std::optional<tExcitationCaps> excitation = {};
  i32 excitedUnit = unit::voltsPerVolt;  // of the ranges for voltage with excitation
  list<double> digitalCutoffs = {};      // digital filter, Hz, ascending
  bool designedFilters = false;          // the host may ask for a digital filter by its response
};

// The ranges that a channel with these settings may use, in list order.
std::vector<const tRange*> constrain(list<tRange> ranges, list<tConstraintRule> rules, const tConstraintState& state,
                                     Status& status);
// The entry of an interval with its codes; null and internalInconsistency when it is not in the list.
const tRange* findIntervalCodes(list<tRange> ranges, const tInterval& interval, Status& status);
}  // namespace nOSTRALP100
