/*
 * Carries out storage operations by sending messages through a runtime session to the supervisor
 * on the device's side. initialize clones the driver and identifies the model, openRuntime opens
 * and commits the session, and the messages can follow. Reads of bytes, properties and texts go
 * through fetch, and their writes, except for single bytes, through put. The flags isCommitted,
 * held and hasAccess record what has to be undone, and closeRuntime resets them. tStorageAccess
 * puts opening, access and closing into one scope and respects a session that is held.
 */
#include "qxmior/cal/eepromRuntimeManager.h"

#include <algorithm>

#include "foundation/atExit.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/settings/device.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
using tBlock = nQXMRL100::tFixedSizeControlParameterBlock;

// An answer with all bits set, 0xFFFFFFFF, is above the limit and is refused; a size of exactly
// 0x10000000 bytes still passes.
void checkStorageSize(u32 size, Status& status) {
  constexpr u32 largest = 0x10000000;  // bytes
  if (size > largest) raise(status, {code::outOfMemory});
}

// Nobody is left to receive an error, so it ends in a local status.
tMIOEEPROMRuntimeManager::~tMIOEEPROMRuntimeManager() {
  Status dropped;
  withOwnStatus(dropped, [&](Status& own) { closeRuntime(own); });
}

void tMIOEEPROMRuntimeManager::initialize(nQXMRL120::tDriverProxy& device, Status& status) {
  if (status.isFatal()) return;
  driver = device.clone(status);
  identify(status);
}
// Sets isKnownModel, without which openRuntime refuses to open. While it is false, openRuntime
// asks the device again.
void tMIOEEPROMRuntimeManager::identify(Status& status) {
  simulated = std::get<0>(send<i32>(*driver, kDriverCmdGetSimulated, status)) != 0;
  const auto [productID] = send<u32>(*driver, kDriverCmdGetProductID, status);
  isKnownModel = nOSTRALP100::tCapsList::findCapsByProductID(productID, status) != nullptr;
}

void tMIOEEPROMRuntimeManager::openRuntime(Status& status) {
  if (status.isFatal()) return;
  // Closing also clears held, so opening again ends a hold. That is why hold sets its flag after
  // this call and tStorageAccess does not open a held runtime.
  withOwnStatus(status, [&](Status& own) { closeRuntime(own); });
  if (driver && !isKnownModel) identify(status);  // it did not answer before
  // Also catches a missing driver: no model is known without one, so the driver can be used below.
  if (!isKnownModel) raise(status, {code::notFound});
  if (status.isFatal()) return;

  tEEPROMSettings settings;
  settings.identifier = {driver->getDeviceGUID(status), componentID::eeprom, 0};
  const std::string host = driver->getHostname(status);
  nQXMRL100::tEnvironmentID environment(eEnvironment::deviceSide);
  environment.setHostname(host);
  session.open(host, settings, "nOSTRA100::tEEPROMSupervisor", environment, status);
  session.program(status);
  session.call<>(action::commit, status);
  // Remembers only a commit that succeeded, so that closeRuntime uncommits nothing else.
  isCommitted = status.isNotFatal();
}

void tMIOEEPROMRuntimeManager::closeRuntime(Status& status) {
  if (status.isFatal()) return;
  // Cleared before any message goes out. An endAccess that comes after the close sends nothing, so
  // accesses must end before it.
  held = hasAccess = false;
  if (std::exchange(isCommitted, false))
    withOwnStatus(status, [&](Status& own) { session.call<>(action::uncommit, own); });
  session.close(status);
}

void tMIOEEPROMRuntimeManager::hold(Status& status) {
  if (status.isFatal() || held) return;
  openRuntime(status);
  selectArea(value::externalCalibrationArea, status);
  // Set even if opening failed, because release closes the runtime only while this is true.
  held = true;
  if (status.isFatal()) release(status);
}
void tMIOEEPROMRuntimeManager::release(Status& status) {
  if (held) withOwnStatus(status, [&](Status& own) { closeRuntime(own); });
}

void tMIOEEPROMRuntimeManager::selectArea(u32 area, Status& status) {
  session.call<>(kRuntimeMsgSelectArea, status, area);
}
u32 tMIOEEPROMRuntimeManager::queryArea(Status& status) {
  const auto [area] = session.call<u32>(kRuntimeMsgQueryArea, status);
  return status.isFatal() ? value::selfCalibrationArea : area;
}
// Only an accepted begin sets hasAccess, and endAccess relies on it to know whether there is
// anything to end.
void tMIOEEPROMRuntimeManager::begin(u32 message, Status& status) {
  session.call<>(message, status);
  if (status.isNotFatal()) hasAccess = true;
}
void tMIOEEPROMRuntimeManager::beginRead(Status& status) { begin(kRuntimeMsgBeginRead, status); }
void tMIOEEPROMRuntimeManager::beginWrite(Status& status) { begin(kRuntimeMsgBeginWrite, status); }
void tMIOEEPROMRuntimeManager::endAccess(Status& status) {
  if (std::exchange(hasAccess, false)) session.call<>(kRuntimeMsgEndAccess, status);
}
void tMIOEEPROMRuntimeManager::commitArea(Status& status) { session.call<>(kRuntimeMsgCommitArea, status); }
void tMIOEEPROMRuntimeManager::dropPending(Status& status) { session.call<>(kRuntimeMsgDropPending, status); }
void tMIOEEPROMRuntimeManager::copyExternalArea(Status& status) { session.call<>(kRuntimeMsgCopyExternalArea, status); }
void tMIOEEPROMRuntimeManager::sendCommand285(Status& status) { session.call<>(kRuntimeMsgOpenAccess, status); }
void tMIOEEPROMRuntimeManager::sendCommand289(Status& status) { session.call<>(kRuntimeMsgCloseAccess, status); }

tStorageExtent tMIOEEPROMRuntimeManager::queryAreaLayout(u32 area, Status& status) {
  const auto [size, address] = session.call<u32, u32>(kRuntimeMsgQueryAreaLayout, status, area);
  return {size, address};
}
tStorageExtent tMIOEEPROMRuntimeManager::queryRegion(i32 region, Status& status) {
  const auto [size, address] = session.call<u32, u32>(kRuntimeMsgQueryRegion, status, region);
  return {size, address};
}

// The size of the destination decides how many bytes are requested, and the bytes arrive in a
// buffer of their own first.
void tMIOEEPROMRuntimeManager::fetch(std::span<std::byte> destination, u32 message, Status& status,
                                     const auto&... input) {
  std::vector<std::byte> reply(destination.size());  // a failed read leaves the destination alone
  session.callInto(reply, message, status, input...);
  if (status.isNotFatal()) std::ranges::copy(reply, destination.begin());
}
// The message consists of place, count and then the bytes, where place is an address or an id. A
// temperature of 4 bytes makes a block of 8 + 4 = 12 bytes.
void tMIOEEPROMRuntimeManager::put(std::span<const std::byte> bytes, u32 place, u32 message, Status& status) {
  const u32 count = static_cast<u32>(bytes.size());
  tBlock block(2 * sizeof(u32) + count);
  write(block, std::tie(place, count), status.code);
  block.writeBytes(bytes, status.code);
  session.control(message, &block, nullptr, status);
}
void tMIOEEPROMRuntimeManager::readBlock(std::span<std::byte> destination, u32 address, Status& status) {
  // The order of the inputs differs from readBytes: here a 1 stands before the size, there a 0
  // follows it.
  fetch(destination, kRuntimeMsgReadBlock, status, address, u32{1}, static_cast<u32>(destination.size()));
}
void tMIOEEPROMRuntimeManager::readBytes(std::span<std::byte> destination, u32 address, Status& status) {
  fetch(destination, kRuntimeMsgReadBytes, status, address, static_cast<u32>(destination.size()), u32{0});
}
void tMIOEEPROMRuntimeManager::writeByte(u32 address, u8 value, Status& status) {
  session.call<>(kRuntimeMsgWriteByte, status, address, u32{1}, value);
}
void tMIOEEPROMRuntimeManager::writeBytes(std::span<const std::byte> bytes, u32 address, Status& status) {
  put(bytes, address, kRuntimeMsgWriteBytes, status);
}
void tMIOEEPROMRuntimeManager::eraseRange(u32 address, u32 size, Status& status) {
  session.call<>(kRuntimeMsgEraseRange, status, address, size);
}

void tMIOEEPROMRuntimeManager::readProperty(std::span<std::byte> value, u32 id, Status& status) {
  fetch(value, kRuntimeMsgReadProperty, status, id, static_cast<u32>(value.size()));
}
void tMIOEEPROMRuntimeManager::writeProperty(std::span<const std::byte> value, u32 id, Status& status) {
  put(value, id, kRuntimeMsgWriteProperty, status);
}
u64 tMIOEEPROMRuntimeManager::readCalibrationDate(Status& status) {
  // Stays 0 if the read fails, and getDate of tCalibrationFacts reports 0 as a missing date.
  u64 seconds = 0;
  readProperty(std::as_writable_bytes(std::span(&seconds, 1)), storage::calibrationDate, status);
  return seconds;
}
void tMIOEEPROMRuntimeManager::writeCalibrationDate(u64 seconds, Status& status) {
  writeProperty(std::as_bytes(std::span(&seconds, 1)), storage::calibrationDate, status);
}
f32 tMIOEEPROMRuntimeManager::readCalibrationTemperature(Status& status) {
  f32 degrees = 0;
  readProperty(std::as_writable_bytes(std::span(&degrees, 1)), storage::calibrationTemperature, status);
  return degrees;
}
void tMIOEEPROMRuntimeManager::writeCalibrationTemperature(f32 degrees, Status& status) {
  writeProperty(std::as_bytes(std::span(&degrees, 1)), storage::calibrationTemperature, status);
}

// The length counts characters, but the message wants bytes: 5 characters ask for 10. The text
// ends at the first zero, or fills the whole length if there is none.
Wide tMIOEEPROMRuntimeManager::readString(u32 id, u32 longest, Status& status) {
  Wide text(longest, u'\0');
  const auto units = std::as_writable_bytes(std::span(text));
  fetch(units, kRuntimeMsgReadString, status, id, static_cast<u32>(units.size()));
  return text.substr(0, text.find(u'\0'));
}
void tMIOEEPROMRuntimeManager::writeString(u32 id, const Wide& text, Status& status) {
  constexpr std::size_t longest = 5;  // the terminating zero counts, but a text of full length goes without
  // "ABC" is sent as 4 units with its zero, "ABCDE" as 5 without, and of a longer text only the
  // first 5 go out. c_str() makes the terminating zero readable.
  const auto units = std::span(text.c_str(), std::min(text.size() + 1, longest));
  put(std::as_bytes(units), id, kRuntimeMsgWriteStringWithId, status);
}

// This and the four operations below implement the interface by raising an error; they send
// nothing to the device.
u32 tMIOEEPROMRuntimeManager::unsupportedQuery(Status& status) {
  raise(status, {code::internalInconsistency});
  return 0;
}
void tMIOEEPROMRuntimeManager::unsupportedOperation1(Status& status) { raise(status, {code::selectorOutOfRange}); }
void tMIOEEPROMRuntimeManager::unsupportedOperation2(Status& status) { raise(status, {code::selectorOutOfRange}); }
void tMIOEEPROMRuntimeManager::unsupportedOperation3(Status& status) { raise(status, {code::selectorOutOfRange}); }
void tMIOEEPROMRuntimeManager::unsupportedOperation4(Status& status) { raise(status, {code::selectorOutOfRange}); }

// The runtime has to be open before an access can begin. A query stops there, which lets its owner
// begin and end an access itself, as writeText of tCalibrationFacts does.
tStorageAccess::tStorageAccess(tMIOEEPROMRuntimeManager& storage, eKind kind, Status& status)
    : storage(storage), kind(kind), status(status) {
  if (!storage.isHeld()) storage.openRuntime(status);
  if (kind == read) storage.beginRead(status);
  if (kind == write) storage.beginWrite(status);
}
tStorageAccess::~tStorageAccess() {
  // Must come before the close, which would clear hasAccess and so suppress the message. Each step
  // has its own status, so that an earlier error does not keep the runtime open.
  if (kind != query) withOwnStatus(status, [&](Status& own) { storage.endAccess(own); });
  withOwnStatus(status, [&](Status& own) {
    // A held runtime stays open; the external area is selected again because the access may have
    // chosen another one.
    storage.isHeld() ? storage.selectArea(value::externalCalibrationArea, own) : storage.closeRuntime(own);
  });
}

// Runs during static initialization and ties the class to this name.
static const auto registration = registered<tMIOEEPROMRuntimeManager>("nOSTRA100::tMIOEEPROMRuntimeManager");
}  // namespace nOSTRA100
