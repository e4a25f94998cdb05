#pragma once
// Modules with a resampling engine: their filters hold every sample back, and a task can have the module wait as long
// before it takes the first one.
#include "platform/module/channelRecord.h"
#include "platform/module/module.h"

namespace modules {
struct tFilters {                // of a family
  std::string_view record = {};  // part of the supervisor's name
  double converterRate = 0;
  u32 outerTaps = 0, innerTaps = 0;        // of the first interpolator and the last decimator, and of the others
  double directRate = 0, directDelay = 0;  // of samples that go past the resampling engine, Hz and seconds; the
                                           // clock starts 30 ticks later for them
  u32 interpolators = 2;
  bool isShared = false;  // one path serves all inputs
};
double delayOf(const tFilters& family, const tPath& path);  // seconds
double lagOf(const tFilters& family, const tPath& path, const tDelay& wait);

// From the record of a task's channels; other records change nothing.
void keepLags(tModule& module, std::string_view supervisor, std::span<const std::byte> record);
double lagOf(const tModule& module, const Wide& input);  // seconds by which its samples show the past
}  // namespace modules
