/*
 * Brings the store's record of a module's accessory in line with what the driver reports. A scan
 * asks the driver for the identity, reads the accessory's memory, finds its class through the
 * catalogue and writes the record in a storage session. If the accessory is absent or its memory
 * is not valid, the existing record is only marked as disconnected. The result tells the detection
 * thread whether to try again.
 */
#include "qxmior/accessories/accessoryScan.h"

#include "foundation/atExit.h"
#include "foundation/text.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/exchange.h"
#include "platform/qxvdxfu/storageSession.h"
#include "platform/qxvdxfu/task.h"
#include "qxmiorlp/accessoryCatalogue.h"
#include "qxmiorlp/accessoryImage.h"

namespace nOSTRA100 {
using nOSTRALP100::tDeviceCaps;
using nQXMRL120::tDriverProxy;
using namespace nQXMS100;
using tWriter = tStorageSessionWriterWithLock;
namespace accessories = nStorageSessionAccessory;

namespace {
constexpr u16 kOwnVendor = 1;
constexpr u32 kDeleteMode = 1;
const Guid kUnidentifiedClass = Guid::parse("{7db1b78c-19c1-3f5b-04f0-d2e434ad6131}");

void readAccessoryEEPROM(tDriverProxy& driver, tAccEEPROMDataRetriever& eeprom, Status& status) {
  send<>(driver, kDriverCmdRefreshAccessoryEEPROM, status);
  const auto [image] =
      send<tAccessoryImage>(driver, kDriverCmdReadAccessoryEEPROM, status, u16{0}, u32{sizeof(tAccessoryImage)});
  eeprom.parseAccessoryEEPROM(std::as_bytes(std::span(image)), status);
}

// Runs one change within a session of its own. The writer is declared after the release guard and
// so is destroyed before the session is given back. Saving is left to the change, so one that
// finds nothing to do can return without it.
template <class F>
void changeStore(const tURL& url, Status& status, F&& change) {
  if (status.isFatal()) return;
  iStorageSession* session = tStorageSessionBuilderAndBroker::getSession(url, status);
  const AtExit release(status, [&](Status& own) { tStorageSessionBuilderAndBroker::releaseSession(session, own); });
  tWriter writer(session);
  change(writer);
}

// A stored object is kept only if both its class and its product ID match. Otherwise it is deleted
// first and a new one takes its place, so a different accessory does not inherit the old object.
Guid ensureAccessoryObject(tWriter& writer, const Guid& classID, const Guid& device, u16 productID, Status& status) {
  const Guid stored = accessories::getConnectedAccessory(writer, device, 0, status);
  if (status.isNotFatal() && !stored.isZero()) {
    const bool isSame = writer.getClassIDForObject(stored, status) == classID &&
                        writer.getU32Attribute(stored, attribute::accessoryProductID, status) == productID;
    if (isSame) return stored;
    writer.deleteObject(stored, kDeleteMode, status);
  }
  return accessories::createAccessory(writer, classID, device, 0, status);
}

void writeAccessoryAttributes(tWriter& writer, const Guid& accessory, const tAccEEPROMDataRetriever& eeprom,
                              bool isNamedByItself, Status& status) {
  // The object may be one that markAccessoryDisconnected marked earlier.
  writer.setBoolAttribute(accessory, attribute::accessoryDisconnected, false, status);
  if (isNamedByItself) {
    // With the name "AB" vendor 1 gives "QX AB", and other vendors give "AB".
    const Wide name = (eeprom.vendorID == kOwnVendor ? u"QX " : u"") + widenString(eeprom.accessoryName);
    writer.setStringAttribute(accessory, attribute::accessoryStoreName, name, status);
    writer.setU32Attribute(accessory, attribute::accessoryProductID, eeprom.productID, status);
  }
  writer.setU32Attribute(accessory, attribute::accessoryIdentificationNumber, eeprom.identificationNumber, status);
}

void recordAccessory(const tURL& url, const Guid& device, const Guid& classID, const tAccEEPROMDataRetriever& eeprom,
                     bool isNamedByItself, Status& status) {
  changeStore(url, status, [&](tWriter& writer) {
    const Guid accessory = ensureAccessoryObject(writer, classID, device, eeprom.productID, status);
    writeAccessoryAttributes(writer, accessory, eeprom, isNamedByItself, status);
    writer.save(status);
  });
}

void markAccessoryDisconnected(const tURL& url, const Guid& device, Status& status) {
  changeStore(url, status, [&](tWriter& writer) {
    const Guid accessory = accessories::getConnectedAccessory(writer, device, 0, status);
    if (status.isFatal() || accessory.isZero()) return;
    writer.setBoolAttribute(accessory, attribute::accessoryDisconnected, true, status);
    writer.save(status);
  });
}

// A channel without such a sensor fails the scan, and that is no error. What was found must be saved.
void scanTEDS(const tDeviceCaps& caps, const Guid& device, Status& status) {
  // Without a supervisor for such sensors in the capabilities there is nothing to scan.
  if (caps.teds.supervisor.empty()) return;
  nQXMRL120::tDeviceIdentifier identifier(device);
  nQXMRL120::tDeviceIdentifierManager::queryDeviceIdentifierByDeviceGUID(identifier, status);
  for (const auto& channel : caps.connector.inputs) {
    if (status.isFatal()) return;
    const Wide name = identifier.getDeviceName() + u"/" + Wide(channel.name);
    // Each channel gets a fresh status, so a failed scan does not stop the loop. A failed save
    // goes to the caller's status and does.
    Status found;
    nQXMSAI100::MAPIScanForHardwareTeds({}, name, found);
    if (found.isNotFatal()) nQXMSAI100::MAPISaveTeds({}, name, status);
  }
}

// False makes runAccessoryScan return 0, which the detection thread takes as a reason to try
// again.
bool updateAccessoryRecord(const tURL& url, const Guid& device, const tDeviceCaps& caps,
                           const tAccEEPROMDataRetriever& eeprom, Status& status) {
  if (status.isFatal()) return false;
  if (!eeprom.isValid()) return markAccessoryDisconnected(url, device, status), false;
  const auto& accessory = nOSTRALP100::lookupAccessoryByProductId(&caps, eeprom.productID, eeprom.moduleRequirement,
                                                                  eeprom.moduleFamily, status);
  std::vector<Guid> classIDs;
  tCapabilitiesAccessor::getClassIDsFromProductType(url, widenString(accessory.productType), classIDs, status);
  // The product type must lead to exactly one class. None or several is an error, and nothing is
  // recorded.
  if (classIDs.size() != 1) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return false;
  // An accessory that the catalogue does not know is recorded with the name and product ID from
  // its own memory.
  recordAccessory(url, device, classIDs[0], eeprom, !accessory.known, status);
  if (accessory.isSupported()) scanTEDS(caps, device, status);
  return true;
}
}  // namespace

// The detection thread posts the event again unless this returns 1.
u32 runAccessoryScan(const Guid& device, std::string_view host, Status& status) {
  if (status.isFatal()) return 0;
  tDriverProxy driver(device, host, status);
  const tURL url(widenString(host));
  // This is the product ID of the module, which selects its capabilities. The one in the EEPROM
  // data belongs to the accessory.
  const auto [productID] = send<u32>(driver, kDriverCmdGetProductID, status);
  const tDeviceCaps* caps = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
  const auto [isConnected, isIdentified] = send<u32, u32>(driver, kDriverCmdGetAccessoryIdentity, status);
  // A failed lookup of the capabilities must leave here, because caps is dereferenced below.
  if (status.isFatal()) return 0;
  // An empty connector is a complete answer, too: once the record is marked the result is 1, and
  // no further try follows.
  if (!isConnected || !isIdentified) {
    markAccessoryDisconnected(url, device, status);
    send<>(driver, kDriverCmdAccessoryScanDone, status);
    return status.isNotFatal();
  }
  tAccEEPROMDataRetriever eeprom;
  readAccessoryEEPROM(driver, eeprom, status);
  // The driver is told after the memory was read but before the store is changed, so this does not
  // say that the record was written.
  send<>(driver, kDriverCmdAccessoryScanDone, status);
  const bool isRecorded = updateAccessoryRecord(url, device, *caps, eeprom, status);
  // This depends on the memory alone and not on isRecorded.
  if (eeprom.isValid() && eeprom.notifiesDriver) send<>(driver, kDriverCmdAccessoryChanged, status);
  return isRecorded && status.isNotFatal();
}

// The detection thread comes here when the scan for a retryCount of 21 has failed too, which is
// the 22nd if the count began at 0. The name and product ID then come from the memory, and the
// class is the fixed one for unidentified accessories.
void handleAccessoryEvent(const Guid& device, std::string_view host, Status& status) {
  if (status.isFatal()) return;
  tDriverProxy driver(device, host, status);
  tAccEEPROMDataRetriever eeprom;
  readAccessoryEEPROM(driver, eeprom, status);
  recordAccessory(tURL(widenString(host)), device, kUnidentifiedClass, eeprom, true, status);
}
}  // namespace nOSTRA100
