#pragma once
// What the component tells about the physical channels of a device.
#include "platform/qxmhwcfu/configuration.h"

namespace nQXMSAI100 {
std::vector<nQXMHWCF100::tPhysicalChannelInfo> getPhysicalChannels(const Guid& device, Status&);
// The module's own entry, then that of the accessory through which the channel is seen, if there is one.
std::vector<nQXMHWCF100::tParentChannelEntry> getParentChannels(const nQXMHWCF100::tPhysicalChannelInfo&, Status&);
}  // namespace nQXMSAI100
