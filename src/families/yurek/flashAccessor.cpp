/*
 * Gives a calibrating tool access to gains, offsets and trim values kept in the module. Each
 * access first goes through select, which checks the request, holds the storage and chooses the
 * area. Writes stay pending until transferConstants commits or drops them. The device record, set
 * by initialize, supplies the limits for channels and ranges, and without it each access ends in
 * an error.
 */
#include "families/yurek/flashAccessor.h"

#include "foundation/atExit.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/device/eepromProbe.h"

namespace nOSTRA100 {
using tAccessor = tYurekFlashAccessor;

namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tYurekFlashAccessor";
constexpr u32 kInputs = 1, kMode = 0;  // subsystem; plain gain and offset
}  // namespace

void tAccessor::initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& record, bool isSimulated,
                           Status& status) {
  if (status.isFatal()) return;
  caps = &record;
  // The base is set up before the storage is held, and a fatal status on entry leaves caps unset.
  tPXIe_QVBaseFlashAccessor::initialize(driver, record, isSimulated, status);
  storage.hold(status);
}

// Common gate of reads and writes. It accepts only the self and external calibration areas, and
// isThere carries the caller's own check of the indices. The argument line serves only the error
// report.
bool tAccessor::select(i32 area, bool isThere, u32 line, Status& status) {
  const bool isArea = area == value::selfCalibrationArea || area == value::externalCalibrationArea;
  if (!caps) raise(status, {code::notFound});
  if (!isArea || !isThere) raise(status, {code::selectorOutOfRange, kSource, line});
  storage.hold(status);
  storage.selectArea(static_cast<u32>(area), status);
  return status.isNotFatal();
}
// Tests caps first, so the limits are looked up only with a record. Read and write rely on this:
// false makes select fail before they touch caps.
bool tAccessor::hasConstant(u32 channel, u32 range) const {
  return caps && channel < caps->input->converterCount && range < caps->calibration.ranges.size();
}
// Returns 0 after a refused request. The range index is translated into the interval under which
// the storage keeps the constant.
f32 tAccessor::read(u32 kind, i32 area, u32 channel, u32 range, u32 line, Status& status) {
  if (!select(area, hasConstant(channel, range), line, status)) return 0;
  return storage.readCalConstant<f32>(kind, kInputs, channel, caps->calibration.ranges[range].interval, kMode, status);
}
void tAccessor::write(u32 kind, i32 area, u32 channel, u32 range, f32 value, u32 line, Status& status) {
  if (!select(area, hasConstant(channel, range), line, status)) return;
  storage.writeCalConstant(kind, channel, caps->calibration.ranges[range].interval, kMode, value, status);
}

// A gain is the factor of a linear formula and is kept as its C1. The offset is kept as its C0.
f32 tAccessor::getAIGainCalConstant(i32 area, u32 channel, u32 range, Status& status) {
  return read(storage::linearityC1OrGain, area, channel, range, 142, status);
}
void tAccessor::setAIGainCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status) {
  write(storage::linearityC1OrGain, area, channel, range, value, 177, status);
}
f32 tAccessor::getAIOffsetCalConstant(i32 area, u32 channel, u32 range, Status& status) {
  return read(storage::linearityC0OrOffset, area, channel, range, 208, status);
}
void tAccessor::setAIOffsetCalConstant(i32 area, u32 channel, u32 range, f32 value, Status& status) {
  write(storage::linearityC0OrOffset, area, channel, range, value, 243, status);
}

// The span may be shorter than the number of converters, but not longer.
void tAccessor::getTrimPotValues(i32 area, std::span<u8> values, Status& status) {
  if (!select(area, caps && values.size() <= caps->input->converterCount, 273, status)) return;
  storage.readProperty(std::as_writable_bytes(values), storage::trimPotentiometers, status);
}
void tAccessor::setTrimPotValues(i32 area, std::span<const u8> values, Status& status) {
  if (!select(area, caps && values.size() <= caps->input->converterCount, 296, status)) return;
  storage.writeProperty(std::as_bytes(values), storage::trimPotentiometers, status);
}

// Writes the nominal gain and offset for each range and channel of the external area. They remain
// pending until a transfer.
void tAccessor::writeDefaultConstants(Status& status) {
  constexpr u32 nominal = 1;  // between maximum and minimum
  if (!caps) return raise(status, {code::notFound});
  // After an error the outer loop ends with the current range. The remaining setters of that range
  // are refused by select, because the status is already fatal.
  for (u32 range = 0; range < caps->calibration.ranges.size() && status.isNotFatal(); ++range) {
    const auto& limits = caps->calibration.ranges[range];
    for (u32 channel = 0; channel < caps->input->converterCount; ++channel) {
      constexpr i32 area = value::externalCalibrationArea;
      setAIGainCalConstant(area, channel, range, static_cast<f32>(limits.gain[nominal]), status);
      setAIOffsetCalConstant(area, channel, range, static_cast<f32>(limits.offset[nominal]), status);
    }
  }
}

// Direction 0 commits the pending constants; any other value discards them and leaves the store as
// it is.
void tAccessor::transferConstants(u32 direction, Status& status) {
  storage.hold(status);
  if (status.isFatal()) return;
  {
    // Ends the access on both paths. The inner block closes before the updater starts, so access
    // has already ended by then.
    AtExit end(status, [&](Status& own) { storage.endAccess(own); });
    if (direction != 0) {
      storage.beginRead(status);
      return storage.dropPending(status);
    }
    storage.beginWrite(status);
    storage.commitArea(status);
  }
  if (!storage.isSimulated()) runCalBlobUpdater(storage, *caps, status);  // tasks take the constants from the store
}

QXORB_EXPORTS_OF(tYurekFlashAccessor)
static const auto registration = registered<tYurekFlashAccessor>("nOSTRA100::tYurekFlashAccessor");
}  // namespace nOSTRA100
