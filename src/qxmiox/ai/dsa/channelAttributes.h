#pragma once
// What the channels of modules with delta-sigma converters have beside the settings of every input.
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
struct tDelayAttributes {  // by how much the samples are late
  void registerDelayAttributes(tMIOAttributeMap& map, Status& status) {
    map.registerAttributes(status, filterDelay, delayUnits, delayCompensation, extraDelay);
  }

  tAttribute<f64> filterDelay{attribute::inputFilterDelay};  // written by the timing expert
  tAttribute<i32> delayUnits{attribute::inputDelayUnits};
  tAttribute<u32> delayCompensation{attribute::delayCompensation};
  tAttribute<f64> extraDelay{attribute::inputExtraDelay};
};

struct tResampledChannelAttributes : tDelayAttributes {
  void registerResampledAttributes(tMIOAttributeMap& map, Status& status) {
    registerDelayAttributes(map, status);
    map.registerAttributes(status, compression, nativeUnits);
  }

  tAttributeEnum<nQXVDXA100::tRawDataCompressionType> compression{attribute::rawDataCompressionType};
  tAttribute<i32> nativeUnits{attribute::inputNativeUnits};
};
}  // namespace nOSTRAX100
