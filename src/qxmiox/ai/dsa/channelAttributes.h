#pragma once
// What the channels of all modules with delta-sigma converters have beside the settings of every input.
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
struct tResampledChannelAttributes {
  void registerResampledAttributes(tMIOAttributeMap& map, Status& status) {
    map.registerAttributes(status, coupling, compression, nativeUnits, filterDelay, delayUnits, delayCompensation,
                           extraDelay);
  }

  tAttributeEnum<nQXVDXA100::tCoupling> coupling{attribute::coupling};
  tAttributeEnum<nQXVDXA100::tRawDataCompressionType> compression{attribute::rawDataCompressionType};
  tAttribute<i32> nativeUnits{attribute::inputNativeUnits};
  tAttribute<f64> filterDelay{attribute::inputFilterDelay};  // written by the timing expert
  tAttribute<i32> delayUnits{attribute::inputDelayUnits};
  tAttribute<u32> delayCompensation{attribute::delayCompensation};
  tAttribute<f64> extraDelay{attribute::inputExtraDelay};
};
}  // namespace nOSTRAX100
