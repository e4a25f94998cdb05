// The physical channels of a device, as its component describes them.
#include <algorithm>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/task.h"

namespace nQXMSAI100 {
namespace {
constexpr char kSupplier[] = "nOSTRAX100::tMIOPhysicalChannelSupplier";
enum : u32 { kInput = 10, kOutput = 11 };  // usage types carry the direction in front of an eight-digit number

void addChannels(const Wide& device, u32 direction, std::vector<Wide>& names, Status& status) {
  if (status.isFatal()) return;
  const Guid id = nQXMHWCF100::findDevice(device);
  if (id.isZero()) return raise(status, {code::configurationUnavailable}, item(report::device, device));
  const auto supplier = createAs<nQXMHWCF100::iPhysicalChannelSupplier>(kSupplier, status);
  auto* configuration = nQXMHWCF100::tMHWConfiguration::initialize({}, 0, status);
  if (!configuration) return;
  std::vector<nQXMHWCF100::tPhysicalChannelInfo> channels;
  supplier->supplyPhysicalChannels(id, channels, *configuration, status);
  configuration->finalize(status);
  for (const auto& channel : channels) {
    const bool isConnector = channel.kind == 0;
    const auto fits = [&](u32 usage) { return usage / 100'000'000 == direction; };
    if (isConnector && std::any_of(channel.usageTypes.begin(), channel.usageTypes.end(), fits))
      names.push_back(device + u"/" + channel.name);
  }
}
}  // namespace

void get231E(const Wide& device, std::vector<Wide>& names, Status& status) {
  addChannels(device, kInput, names, status);
}
void get231F(const Wide& device, std::vector<Wide>& names, Status& status) {
  addChannels(device, kOutput, names, status);
}
void get223B(const Wide&, f64& value, Status& status) {
  if (status.isNotFatal()) value = 0;
}
}  // namespace nQXMSAI100
