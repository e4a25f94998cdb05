#pragma once
// Modules with a resampling engine: their filters hold every sample back, and a task can have the module wait as long
// before it takes the first one.
#include "platform/module/channelRecord.h"
#include "platform/module/module.h"

namespace modules {
double delayOf(const tFilters& filters, const tPath& path);  // seconds
double lagOf(const tFilters& filters, const tPath& path, const tDelay& wait);

// The digital filter of an input takes something from the signal. Of single points the module itself gives it back.
void applyFilter(tModule& module, u32 input, const tFilterWords& filter, const tPath* singlePoints = nullptr);

// From the record of a task's channels; other records change nothing.
void keepLags(tModule& module, std::string_view supervisor, std::span<const std::byte> record);
double lagOf(const tModule& module, const Wide& input);  // seconds by which its samples show the past
}  // namespace modules
