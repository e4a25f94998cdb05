#pragma once
// Modules whose calibration areas were erased and not written again.
#include "platform/module/module.h"

inline void eraseConstants(modules::tModule& module, std::initializer_list<i32> areas = {value::externalCalibrationArea,
                                                                                         value::selfCalibrationArea}) {
  for (const i32 id : areas) {
    const auto area = module.memory.area(id);
    std::fill_n(module.memory.bytes.begin() + area.address, area.size, std::byte{0xFF});
  }
}
