// Switches the calibration accessories of the bridge module: for each channel by itself, one of three connections.
#include "families/grolt/accessoryManager.h"

#include <algorithm>

#include "families/grolt/settings.h"
#include "foundation/folding.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/channelLists.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
using tManager = tGroltCalAccessoryRuntimeManager;

namespace {
// Pairs the name a caller gives with the message that makes the connection. The order is also the
// one in which getChannelEntry and the error text list the names.
constexpr struct {
  std::u16string_view name;
  u32 message;
} kConnections[] = {{u"_remote_sense_floating", kRuntimeMsgFloatRemoteSense},
                    {u"_cal_channel", kRuntimeMsgSelectCalChannel},
                    {u"_disconnect_excitation", kRuntimeMsgDisconnectExcitation}};
constexpr u32 kProducts[] = {accessory::rmR853A, accessory::rmR853B, accessory::rmR853C};
}  // namespace

// The record may be null, so findAccessory has to run before this is asked. A null record counts
// as not switched and leads to the base class.
bool tManager::isSwitched() const { return record && std::ranges::count(kProducts, record->productID) > 0; }

// An already fatal status skips the parser, and the empty result makes the callers' loops run zero
// times.
std::vector<Wide> tManager::parse(const Wide& channels, Status& status) const {
  std::vector<Wide> names;
  if (status.isNotFatal()) nQXMSAI100::parseColonSyntaxStringToVectorW(channels, names, status);
  if (names.empty()) raise(status, {code::noChannels});
  return names;
}

// Channels are switched one after the other, as the loop reaches them: if the third of three names
// is refused, the messages for the first two have already gone out. An unknown connection stops at
// the first channel, before any message.
void tManager::configureChannel(const Wide& channels, const Wide& connection, Status& status) {
  findAccessory(status);
  if (status.isFatal()) return;
  if (!isSwitched()) return tCalAccessoryRuntimeManager::configureChannel(channels, connection, status);
  for (const Wide& channel : parse(channels, status)) {
    checkChannelName(channel, status);
    // The 0 is only a placeholder after an error. The fatal status returns below before it could
    // be sent as a channel.
    const u32 number = status.isFatal() ? 0 : getHardwareChannelNumber(channel, status);
    ensureRuntimeCommitted(status);
    if (status.isFatal()) return;
    const auto found = std::ranges::find_if(
        kConnections, [&](const auto& one) { return compareFoldedWide(one.name, connection) == 0; });
    if (found == std::end(kConnections)) {
      return raise(status, {code::unknownAccessoryConfiguration}, item(report::requestedValue, connection),
                   item(report::channelList, channel), newline, header(report::allowedValues),
                   [](Description& description, Status& own) {
                     for (const auto& one : kConnections) {
                       item(report::conflictingValue, Wide(one.name))(description, own);
                       newline(description, own);
                     }
                   });
    }
    session.call<>(found->message, status, u32{1}, number);
  }
}

// The answer is the same for each channel, so the list is only checked. Names are appended to what
// the caller passed, and nothing is added if a channel is refused.
void tManager::getChannelEntry(const Wide& channels, std::vector<Wide>& names, Status& status) {
  findAccessory(status);
  if (status.isFatal()) return;
  if (!isSwitched()) return tCalAccessoryRuntimeManager::getChannelEntry(channels, names, status);
  for (const Wide& channel : parse(channels, status)) checkChannelName(channel, status);
  if (status.isFatal()) return;
  for (const auto& one : kConnections) names.emplace_back(one.name);
}

void tManager::openRuntime(Status& status) {
  tGroltAccessoryConfigurationSettings settings;
  // The identifier is built like the one in tGroltSmartAccChannelExpert, and both name the same
  // supervisor, so a change must be made in both places. The record's channel is left unset here
  // because each message carries its own.
  settings.identifier = {driver->getDeviceGUID(status), componentID::calibrationAccessory, 0};
  session.open(driver->getHostname(status), settings, "nOSTRA100::tGroltAccessorySupervisor", eEnvironment::deviceSide,
               status);
}
void tManager::release(Status& status) {
  // Each step gets a status of its own, so that a failed message does not keep the base class from
  // releasing. The message goes first, ahead of anything the base class gives up.
  withOwnStatus(status, [&](Status& own) { session.call<>(kRuntimeMsgReleaseAccessory, own); });
  withOwnStatus(status, [&](Status& own) { tCalAccessoryRuntimeManager::release(own); });
}

static const auto registration =
    registered<tGroltCalAccessoryRuntimeManager>("nOSTRA100::tGroltCalAccessoryRuntimeManager");
}  // namespace nOSTRA100
