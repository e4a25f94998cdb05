#include "qxmior/accessories/troviAccessoryManager.h"

#include "foundation/channelIndex.h"
#include "foundation/folding.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/channelLists.h"
#include "qxmior/settings/accessory.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
using tManager = tTroviCalAccessoryRuntimeManager;

namespace {
constexpr char16_t kConfiguration[] = u"_cal_channel";
constexpr u32 kChannels = 32;
}  // namespace

bool tManager::isTrovi() const {
  return record && (record->productID == accessory::rmR814 || record->productID == accessory::rmR816);
}

void tManager::configureChannel(const Wide& channels, const Wide& configuration, Status& status) {
  findAccessory(status);
  if (status.isFatal()) return;
  if (!isTrovi()) return tCalAccessoryRuntimeManager::configureChannel(channels, configuration, status);
  if (compareFoldedWide(configuration, kConfiguration) != 0) {
    raise(status, {code::unknownAccessoryConfiguration}, item(report::requestedValue, configuration),
          item(report::channelList, channels), newline, header(report::allowedValues),
          item(report::conflictingValue, Wide(kConfiguration)), newline);
  }
  checkAllChannels(channels, status);
  ensureRuntimeCommitted(status);
  session.call<>(kRuntimeMsgSelectCalChannel, status, u32{1});
}

void tManager::getChannelEntry(const Wide& channels, std::vector<Wide>& names, Status& status) {
  findAccessory(status);
  if (status.isFatal()) return;
  if (!isTrovi()) return tCalAccessoryRuntimeManager::getChannelEntry(channels, names, status);
  checkAllChannels(channels, status);
  if (status.isNotFatal()) names.push_back(kConfiguration);
}

void tManager::checkAllChannels(const Wide& channels, Status& status) const {
  const auto refuse = [&](const Wide& given) {
    raise(status, {code::unknownAccessoryConfiguration}, item(report::channelList, given), newline,
          header(report::header174), item(report::channelList, deviceName + u"/ai0:31"), newline);
  };
  std::vector<Wide> names;
  nQXMSAI100::parseColonSyntaxStringToVectorW(channels, names, status);
  if (names.empty()) raise(status, {code::noChannels});
  if (names.size() != kChannels) refuse(channels);
  u32 found = 0;
  for (const Wide& name : names) {
    if (status.isFatal()) return;
    const u32 index = getChannelIndex(name, status);
    if (index >= kChannels) return refuse(name);
    found |= 1u << index;
  }
  if (found != 0xFFFFFFFF) refuse(channels);  // one of them twice
}
u32 tManager::getChannelIndex(const Wide& name, Status& status) const {  // kChannels: not one of them
  constexpr u32 last = 55;
  Wide device, part;
  nQXMSAI100::parseNameToComponentsW(name, device, part, status);
  const auto* channel = caps->connector.findAIPhysicalChannel(part);
  if (compareFoldedWide(device, deviceName) != 0 || !channel || channel->hardware > last) return kChannels;
  return getDenseChannelIndex(channel->hardware, status);
}

void tManager::openRuntime(Status& status) {
  tTroviAccessorySettings settings;
  settings.identifier = {driver->getDeviceGUID(status), componentID::calibrationAccessory, 0};
  session.open(driver->getHostname(status), settings, "nOSTRA100::tTroviAccessorySupervisor", eEnvironment::deviceSide,
               status);
}
void tManager::release(Status& status) {
  withOwnStatus(status, [&](Status& own) { session.call<>(kRuntimeMsgReleaseAccessory, own); });
  withOwnStatus(status, [&](Status& own) { tCalAccessoryRuntimeManager::release(own); });
}

static const auto registration =
    registered<tTroviCalAccessoryRuntimeManager>("nOSTRA100::tTroviCalAccessoryRuntimeManager");
}  // namespace nOSTRA100
