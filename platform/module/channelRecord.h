#pragma once
// What the settings records of all modules with a resampling engine tell about a task's channels, in stream order.
#include <optional>

#include "platform/qxorbu/fields.h"

namespace modules {
struct tDelay {
  u32 channel = 0, periods = 0, fraction = 0;  // of the converter's rate
  static auto fields(auto& d) { return std::tie(d.channel, d.periods, d.fraction); }
};
struct tPath {  // through the resampler
  u32 channel = 0;
  u64 step = 0;  // 2^32: samples as they come; the fraction follows
  u32 isSplit = 0, numerator = 0, numeratorHigh = 0, denominator = 0, denominatorHigh = 0, decimation = 0, mode = 0;
  std::vector<tDelay> delays;
  u32 unused = 0, isLowRate = 0;
  u64 filterCorrection = 0;  // gives back what the filter of single points takes
  static auto fields(auto& p) {
    return std::tie(p.channel, p.step, p.isSplit, p.numerator, p.numeratorHigh, p.denominator, p.denominatorHigh,
                    p.decimation, p.mode, p.delays, p.unused, p.isLowRate, p.filterCorrection);
  }
};
struct tResampledChannels {  // the entries of the channels follow
  std::array<u32, 6> header{};
  std::vector<tPath> paths;
  bool isSinglePoint() const { return header[3] != 0; }
  static auto fields(auto& r) { return std::tie(r.header, r.paths); }
};
struct tFilterWords {  // a digital filter; its coefficients on a scale of 2^30
  std::array<u32, 3> header{};
  std::vector<i32> recursive, direct;
  std::array<u32, 2> tail{};
  static auto fields(auto& f) { return std::tie(f.header, f.recursive, f.direct, f.tail); }
};

struct tInputEntry {  // of modules without such an engine
  u8 channel = 0;
  u32 source = 0;
  std::array<u8, 22> others{};
  static auto fields(auto& e) { return std::tie(e.channel, e.source, e.others); }
};

struct tInnerSignal {  // of a stream of signals inside a module
  u8 signal = 0, setting = 0;
  std::array<u8, 6> others{};
  static auto fields(auto& s) { return std::tie(s.signal, s.setting, s.others); }
};

template <class T>
std::optional<T> readBeginning(std::span<const std::byte> record) {  // nothing when it is shorter
  nQXORB100::tArrayObjectReader reader(record);
  std::optional<T> beginning(std::in_place);
  i32 code = 0;
  read(reader, *beginning, code);
  if (code != 0) beginning.reset();
  return beginning;
}
template <class... T>
void skip(nQXORB100::iObjectReader& reader, i32& code) {
  std::tuple<T...> parts;
  std::apply([&](auto&... part) { (read(reader, part, code), ...); }, parts);
}
inline std::vector<tInnerSignal> readInnerStream(std::span<const std::byte> record) {
  nQXORB100::tArrayObjectReader reader(record);
  std::vector<tInnerSignal> signals;
  i32 code = 0;
  skip<std::array<u32, 2>>(reader, code);
  read(reader, signals, code);
  return signals;
}
template <std::size_t size>
using tBytes = std::array<u8, size>;
}  // namespace modules
