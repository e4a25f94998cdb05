// Puts the expert of the terminal block between a task and the channels of modules that take one.
#include "platform/qxmdbgu/create.h"
#include "platform/qxmhwcfu/configuration.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRAX100 {
namespace {
using nQXMHWCF100::tParentChannelEntry;

class tChildAccPhysicalChannelMapper : public virtual nQXMHWCF100::iParentPhysicalChannelMapper {
 public:
  // The module's own entry is passed on in any case, and the accessory's expert comes behind it as
  // a second entry for the same device.
  void mapParentChannel(nQXMHWCF100::tMHWConfiguration& configuration, const tParentChannelEntry& entry,
                        std::vector<tParentChannelEntry>& out, Status& status) override {
    if (status.isFatal()) return;
    out.push_back(entry);
    if (entry.physicalChannelNames.empty()) return;
    const u32 product = configuration.getDeviceConfiguration().getProductNumber(entry.device, status);
    const auto* caps = nOSTRALP100::tCapsList::findCapsByProductID(product, status);
    // The status is tested first because caps may only be used after a successful lookup.
    if (status.isFatal() || caps->connector.accessories.empty()) return;
    const Wide& name = entry.physicalChannelNames.front();
    // The first name alone decides, and it must be an analog input or an output of the connector;
    // other channels stay with the module.
    if (!caps->connector.findAIPhysicalChannel(name) && !caps->connector.findOutputPhysicalChannel(name)) return;
    out.push_back({entry.device, {name}, "nOSTRAX100::tAccDeviceExpert"});
  }
};

const auto registration = registered<tChildAccPhysicalChannelMapper>("nOSTRAX100::tChildAccPhysicalChannelMapper");
}  // namespace
}  // namespace nOSTRAX100
