/*
 * Switches the channels of a calibration accessory to named configurations and keeps count of its
 * connections. The accessory's memory is read once into image and record, and both the list of
 * configurations and the counter come from there. A session is opened with the accessory's first
 * configuration, and configureChannel then sends it the steps of the requested one. Before the
 * cached data is used again, the start of the memory is compared with it, as the accessory may
 * have been exchanged. Call initialize first.
 */
#include "qxmior/accessories/calAccessoryManager.h"

#include <algorithm>

#include "foundation/folding.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/channelLists.h"
#include "qxmior/settings/accessory.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
using tManager = tCalAccessoryRuntimeManager;

namespace {
Wide channelPartOf(const Wide& name, Status& status) {
  Wide device, channel;
  nQXMSAI100::parseNameToComponentsW(name, device, channel, status);
  return channel;
}
std::vector<std::byte> readMemory(nQXMRL120::tDriverProxy& driver, u32 size, Status& status) {
  std::vector<std::byte> bytes(size);
  nQXMRL100::tFixedSizeControlParameterBlock output(bytes.data(), size);
  exchange<>([&](Block* input, Block*, Status& s) { driver.control(kDriverCmdReadAccessoryEEPROM, input, &output, s); },
             status, u16{0}, size);
  return bytes;
}
}  // namespace

// The manager works on its own clone of the driver proxy but keeps only a pointer to the
// capabilities, so these must outlive it.
void tManager::initialize(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& deviceCaps, Status& status) {
  if (status.isFatal()) return;
  driver = device.clone(status);
  caps = &deviceCaps;
  nQXMRL120::tDeviceIdentifier identifier(driver->getDeviceGUID(status));
  identifier.setDeviceHostName(driver->getHostname(status));
  nQXMRL120::tDeviceIdentifierManager::queryDeviceIdentifierByDeviceGUID(identifier, status);
  deviceName = identifier.getDeviceName();
}

void tManager::findAccessory(Status& status) {
  if (!driver) return raise(status, {code::notFound});
  const auto [isPresent, isIdentified] = send<u32, u32>(*driver, kDriverCmdGetAccessoryIdentity, status);
  if (!isPresent) raise(status, {code::noAccessory});
  if (!isIdentified) raise(status, {code::accessoryNotIdentified});
  readAccessoryRecord(status);
}

// A session that is not open does not count as lost. Only an open one can be in the invalid state.
bool tManager::isRuntimeLost() const {
  Status dropped;
  return session.isOpen() && session.getState(dropped) == runtimeState::invalid;
}
// The counter was built from the image and the record, so it goes before them.
void tManager::forgetAccessory() {
  counter.reset();
  record.reset();
  image.clear();
}
// Reads the memory only if there is no record, the accessory was exchanged or the runtime was
// lost. Otherwise the cached record stays, and with it the counts that were not yet written.
void tManager::readAccessoryRecord(Status& status) {
  if (!driver) raise(status, {code::notFound});
  forgetExchanged(status);
  if (status.isFatal() || (record && !isRuntimeLost())) return;
  forgetAccessory();
  image = readMemory(*driver, sizeof(tAccessoryImage), status);
  record.emplace().parseAccessoryEEPROM(image, status);
  if (!record->isValid()) raise(status, {code::accessoryDataInvalid});
  // A failed read leaves no record behind, so the next call reads again instead of using partial
  // data.
  if (status.isFatal()) forgetAccessory();
}
// Nothing tells the manager that another accessory was plugged in. That one has configurations of its own, and a write
// at a place of the old one would damage it.
bool tManager::forgetExchanged(Status& status) {
  constexpr u32 identity = 20;  // bytes, up to the serial number
  if (!record || status.isFatal()) return false;
  const auto present = readMemory(*driver, identity, status);
  // A record implies a full image, so the 20 bytes to compare with are there. If the read fails,
  // the accessory does not count as exchanged.
  if (status.isFatal() || std::equal(present.begin(), present.end(), image.begin())) return false;
  forgetAccessory();
  // The session was opened with the old accessory's first configuration. It is closed without
  // release, so no connection is counted on the new accessory.
  session.close(status);
  return true;
}

// The caller chooses the error for an accessory without a counter. The pointer is good until
// forgetAccessory runs.
tCalAccessoryConnectionCountHelper* tManager::findCounter(i32 missing, Status& status) {
  if (status.isFatal()) return nullptr;
  if (!record || !record->connectionCounter) {
    raise(status, {missing});
    return nullptr;
  }
  if (!counter) counter.emplace(image, *record->connectionCounter, *driver, status);
  // A counter whose construction failed is dropped, so that the next call builds a new one.
  if (status.isFatal()) counter.reset();
  return counter ? &*counter : nullptr;
}
u32 tManager::getConnectionCount(Status& status) {
  readAccessoryRecord(status);
  const auto* found = findCounter(code::notSupportedByAccessory, status);
  return found ? found->getConnectionCount(status) : 0;
}
void tManager::setConnectionCount(u32 count, Status& status) {
  readAccessoryRecord(status);
  if (auto* found = findCounter(code::notSupportedByAccessory, status)) found->setConnectionCount(count, status);
}
u32 tManager::getConnectionCountLimit(Status& status) {
  readAccessoryRecord(status);
  const auto* found = findCounter(code::notSupportedByAccessory, status);
  return found ? found->readConnectionCountLimit(status) : 0;
}
void tManager::saveConnectionCount(Status& status) {
  if (!counter || isRuntimeLost()) return;
  // One that was taken off before the session ended gets its count when it is back.
  const auto [isPresent, isIdentified] = send<u32, u32>(*driver, kDriverCmdGetAccessoryIdentity, status);
  // The order matters: forgetExchanged resets the counter when it returns true, so the counter may
  // be used only after a false.
  if (isPresent && !forgetExchanged(status)) counter->writeConnectionCounts(status);
}
void tManager::reserved3(Status& status) { raise(status, {code::calibrationNotSupported}); }

// The device part must be this manager's device and the channel part must not be empty. For a
// device named Dev1, "Dev1/ai0" passes and "Dev2/ai0" does not.
void tManager::checkChannelName(const Wide& name, Status& status) const {
  Wide device, channel;
  nQXMSAI100::parseNameToComponentsW(name, device, channel, status);
  if (compareFoldedWide(device, deviceName) != 0 || channel.empty()) raise(status, {code::accessoryChannelInvalid});
}
u32 tManager::getHardwareChannelNumber(const Wide& name, Status& status) const {
  constexpr u32 firstInternal = 274, internals = 8;
  const auto* channel = caps->connector.findAIPhysicalChannel(channelPartOf(name, status));
  if (!channel) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return 0;
  const u32 number = channel->hardware;
  // Internal channels are numbered from 0: 274 becomes 0 and 281 becomes 7, while 282 lies outside
  // the range and stays 282.
  return number >= firstInternal && number < firstInternal + internals ? number - firstInternal : number;
}

void tManager::getChannelEntry(const Wide& channel, std::vector<Wide>& names, Status& status) {
  checkChannelName(channel, status);
  findAccessory(status);
  const tCalAccessoryData* data = record ? record->getCalAccessoryData(status) : nullptr;
  if (!data) raise(status, {code::accessoryWithoutConfigurations});
  // On an error the caller's list is left as it was.
  if (status.isNotFatal()) names = collectMatchingEntryNames(*data, channelPartOf(channel, status));
}

// Name and channel must both match, so entries may share a name as long as they serve different
// channels. The first match wins.
const tCalAccessoryConfiguration* tManager::findChannelEntry(const Wide& channel, const Wide& configuration,
                                                             Status& status) {
  const tCalAccessoryData* data = record ? record->getCalAccessoryData(status) : nullptr;
  if (!data) raise(status, {code::accessoryWithoutConfigurations});
  const Wide part = channelPartOf(channel, status);
  if (status.isFatal()) return nullptr;
  for (const tCalAccessoryConfiguration& entry : *data) {
    const auto isWanted = [&](const Wide& name) { return compareFoldedWide(name, part) == 0; };
    if (compareFoldedWide(entry.name, configuration) == 0 && std::ranges::any_of(entry.channels, isWanted))
      return &entry;
  }
  raise(status, {code::unknownAccessoryConfiguration}, item(report::requestedValue, configuration),
        item(report::channelList, channel), newline, header(report::allowedValues),
        [&](Description& description, Status& own) {
          // The report lists all configurations of the accessory, not just those for the requested
          // channel. An entry without channels appears by name alone.
          for (const tCalAccessoryConfiguration& entry : *data) {
            item(report::conflictingValue, entry.name)(description, own);
            std::vector<Wide> names;
            for (const Wide& name : entry.channels) names.push_back(deviceName + u"/" + name);
            Wide list;
            nQXMSAI100::cpVectorToStringWc(names, list, own);
            if (!names.empty()) item(report::channelList, list)(description, own);
            newline(description, own);
          }
        });
  return nullptr;
}

void tManager::openRuntime(Status& status) {
  const tCalAccessoryData* data = record ? record->getCalAccessoryData(status) : nullptr;
  if (!data) raise(status, {code::accessoryWithoutConfigurations});
  // The error makes the next check return, which keeps front() from being called on an empty list.
  if (data && data->empty()) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return;
  const tCalAccessoryConfiguration& standard = data->front();
  // Kept for release, which counts a connection of its own if the first configuration is a counted
  // one.
  isCounted = standard.flags & standard.isCounted;
  const Guid device = driver->getDeviceGUID(status);
  tCalAccessoryConfigurationSettings settings;
  settings.configuration = {standard.steps, 0, standard.channelCount};
  settings.identifier = {device, componentID::calibrationAccessory, 0};
  settings.accessory = {device, componentID::accessory, 0};
  session.open(driver->getHostname(status), settings, "nOSTRA100::tCalAccessoryConfigurationSupervisor",
               eEnvironment::deviceSide, status);
}
// Opens a session if there is none or the runtime was lost. The call to program follows in either
// case, also for a session that was already open.
void tManager::ensureRuntimeCommitted(Status& status) {
  if (status.isNotFatal() && (!session.isOpen() || isRuntimeLost())) openRuntime(status);
  session.program(status);
}

void tManager::configureChannel(const Wide& channel, const Wide& configuration, Status& status) {
  checkChannelName(channel, status);
  findAccessory(status);
  // The entry is used until the end of this method, so nothing called in between may forget the
  // record. ensureRuntimeCommitted does not.
  const tCalAccessoryConfiguration* entry = findChannelEntry(channel, configuration, status);
  if (!entry) return;
  const bool isOfOneChannel = (entry->flags & entry->modeMask) == entry->channelList;
  // Only a configuration for a single channel needs the hardware number. The others send 0.
  const tCalAccessorySteps steps{entry->steps, isOfOneChannel ? getHardwareChannelNumber(channel, status) : 0,
                                 entry->channelCount};
  ensureRuntimeCommitted(status);
  nQXMRL100::tGrowableControlParameterBlock block;
  write(block, tCalAccessorySteps::fields(steps), status.code);
  session.control(kRuntimeMsgConfigureAccessoryChannel, &block, nullptr, status);
  // This changes the count in the counter. writeConnectionCounts is called later, by release or
  // saveConnectionCount.
  if (entry->flags & entry->isCounted) countConnection(status);
}
void tManager::countConnection(Status& status) {
  if (auto* found = findCounter(code::accessoryFormatInvalid, status)) found->incrementConnectionCount(status);
}

void tManager::resetAccessory(Status& status) {
  findAccessory(status);
  ensureRuntimeCommitted(status);
  // The session is opened and programmed first even if there was none, so that release has
  // something to unprogram. It stays open afterwards.
  if (session.isOpen()) release(status);
}

// Counts and writes only for a counted first configuration, a runtime that still lives and the
// same accessory as before.
void tManager::release(Status& status) {
  if (isCounted && !isRuntimeLost() && !forgetExchanged(status)) {
    countConnection(status);
    // countConnection may have failed to make a counter.
    if (counter) counter->writeConnectionCounts(status);
  }
  session.unprogram(status);
}
void tManager::close() {
  Status dropped;
  // Release comes first because it needs the session to be open. Failures are dropped, as there is
  // no status to report them in.
  if (session.isOpen()) release(dropped);
  session.close(dropped);
}

static const auto registration = registered<tCalAccessoryRuntimeManager>("nOSTRA100::tCalAccessoryRuntimeManager");
}  // namespace nOSTRA100
