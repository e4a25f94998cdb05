#include "qxmior/cal/temperatureSources.h"

#include <algorithm>

#include "foundation/runtimeSession.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/settings/device.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
u32 tSensorBoard::readValues(std::span<u32> values, u32 sensor, Status& status) const {
  if (!caps) raise(status, {code::notFound});
  if (status.isFatal()) return 0;
  tTemperatureSensorSettings settings;
  settings.identifier = {device, componentID::temperatureSensor, 0};
  RuntimeSession session;
  session.open(host, settings, caps->calibration.temperatureSupervisor, eEnvironment::deviceSide, status);
  session.program(status);
  std::vector<u32> reply(1 + values.size());  // a count, then the values
  session.callInto(std::as_writable_bytes(std::span(reply)), kRuntimeMsgReadTemperatureSensors, status,
                   static_cast<u32>(values.size()), sensor);
  const u32 count = status.isFatal() ? 0 : std::min(reply[0], static_cast<u32>(values.size()));
  std::copy_n(reply.begin() + 1, count, values.begin());
  session.close(status);
  return count;
}

f64 tResamplingDSATempRetriever::readTemperature(u32 sensor, i32* raw, u32* overflow, Status& status) const {
  if (status.isFatal() || board.isSimulated) return 0;
  constexpr u32 sensors = 4;
  if (sensor >= sensors) {
    raise(status, {code::outsideTable});
    return 0;
  }
  u32 value = 0;
  board.readValues({&value, 1}, sensor, status);
  const i16 quarters = static_cast<i16>(value);
  if (raw) *raw = quarters;
  if (overflow) *overflow = value >> 16 != 0;
  return status.isFatal() ? 0 : quarters * 0.25;
}

f64 tTMP101CalibrationTemperature::readTemperature(Status& status) {
  if (status.isFatal() || board.isSimulated) return 0;
  u32 value = 0;
  board.readValues({&value, 1}, 0, status);
  return status.isFatal() ? 0 : static_cast<i32>(value) * 0.0625;
}

std::unique_ptr<nQXCAL100::iCalibrationTemperature> createTemperatureSource(const tSensorBoard& board, Status& status) {
  using enum nOSTRALP100::eTemperatureSensor;
  const auto sensor = board.caps ? board.caps->calibration.temperatureSensor : none;
  if (sensor == none) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return nullptr;
  if (sensor == onBus) return std::make_unique<tTMP101CalibrationTemperature>(board);
  return std::make_unique<tResamplingDSATempRetriever>(board);
}

QXORB_EXPORTS_OF(tResamplingDSATempRetriever)
static const nQXORB100::tClassImplementation registrations[]{
    registered<tResamplingDSATempRetriever>("nOSTRA100::tResamplingDSATempRetriever"),
    registered<tTMP101CalibrationTemperature>("nOSTRA100::tTMP101CalibrationTemperature")};
}  // namespace nOSTRA100
