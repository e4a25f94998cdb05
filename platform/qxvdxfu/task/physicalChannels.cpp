/*
 * Asks the component which physical channels a device has and through which accessory a channel is
 * seen. The helper object is created by class name, and the work runs inside a hardware
 * configuration that is opened for this one call and finalized before the answer returns. The two
 * exported name lists share one channel query and differ in the direction they keep.
 */
#include "platform/qxvdxfu/task/physicalChannels.h"

#include <algorithm>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/task.h"

namespace nQXMSAI100 {
namespace {
using namespace nQXMHWCF100;

constexpr char kSupplier[] = "nOSTRAX100::tMIOPhysicalChannelSupplier",
               kMapper[] = "nOSTRAX100::tChildAccPhysicalChannelMapper";
enum : u32 { kInput = 10, kOutput = 11 };  // usage types carry the direction in front of an eight-digit number

// If initialize gives null, neither the work nor finalize runs, and the caller's result stays
// empty. Errors from finalize end up in the caller's status.
void withConfiguration(Status& status, const std::function<void(tMHWConfiguration&)>& work) {
  const auto finalize = [&](tMHWConfiguration* opened) { opened->finalize(status); };
  const std::unique_ptr<tMHWConfiguration, decltype(finalize)> configuration(
      tMHWConfiguration::initialize({}, 0, status), finalize);
  if (configuration) work(*configuration);
}

void addChannels(const Wide& device, u32 direction, std::vector<Wide>& names, Status& status) {
  if (status.isFatal()) return;
  const Guid id = findDevice(device);
  if (id.isZero()) return raise(status, {code::configurationUnavailable}, item(report::device, device));
  for (const auto& channel : getPhysicalChannels(id, status)) {
    const bool isConnector = channel.kind == 0;
    // Integer division strips the eight low digits: 1'012'345'678 gives 10 and counts as input,
    // 1'112'345'678 gives 11 and counts as output. One fitting usage type is enough.
    const auto fits = [&](u32 usage) { return usage / 100'000'000 == direction; };
    if (isConnector && std::ranges::any_of(channel.usageTypes, fits)) names.push_back(device + u"/" + channel.name);
  }
}
}  // namespace

std::vector<tPhysicalChannelInfo> getPhysicalChannels(const Guid& device, Status& status) {
  std::vector<tPhysicalChannelInfo> channels;
  const auto supplier = createAs<iPhysicalChannelSupplier>(kSupplier, status);
  withConfiguration(status, [&](auto& all) { supplier->supplyPhysicalChannels(device, channels, all, status); });
  return channels;
}

std::vector<tParentChannelEntry> getParentChannels(const tPhysicalChannelInfo& channel, Status& status) {
  const tParentChannelEntry own{channel.deviceGUID, {channel.name}, channel.deviceExpertClass};
  i32 unknown = 0;
  // The lookup's error code stays local, because a missing mapper is an expected case: the
  // channel's own entry is then the whole answer.
  const Class mapperClass = Class::forName(kMapper, unknown);
  if (unknown < 0) return {own};  // a component whose modules take no accessories
  std::vector<tParentChannelEntry> entries;
  const auto mapper = createAs<iParentPhysicalChannelMapper>(mapperClass, status);
  withConfiguration(status, [&](auto& all) { mapper->mapParentChannel(all, own, entries, status); });
  return entries;
}

void get231E(const Wide& device, std::vector<Wide>& names, Status& status) {
  addChannels(device, kInput, names, status);
}
void get231F(const Wide& device, std::vector<Wide>& names, Status& status) {
  addChannels(device, kOutput, names, status);
}
}  // namespace nQXMSAI100
