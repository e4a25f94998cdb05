/*
 * Converts levels to codes and back with the scaler of the source channel, and stores the finished
 * mode and codes in the device's record.
 */
#include "qxmiox/triggers/analogTriggerSettingsStrategy.h"

#include "qxmiox/triggers/levelScale.h"

namespace nOSTRAX100 {
tF64kInterval tPXIe_QV_AIAnalogTriggerSettingsStrategy::getCodeRange(const tInputRangeRecord& source, Status& status) {
  if (!source.scaler) raise(status, {code::notFound});
  const f64 low = getValue(source.minimum, status), high = getValue(source.maximum, status);
  // Also keeps a missing scaler from being used below. tLevelScale takes the second value as one
  // past the last code.
  if (status.isFatal()) return {};
  return {source.scaler->scale(low, 0, kUnitsToCode, 1, nullptr, status),
          source.scaler->scale(high, 2, kUnitsToCode, 1, nullptr, status)};
}

std::optional<tLevelCode> tPXIe_QV_AIAnalogTriggerSettingsStrategy::levelToCode(const tInputRangeRecord& source,
                                                                                f64 level, Status& status) {
  if (status.isFatal()) return {};
  const f64 code = source.scaler->scale(level, 2, kUnitsToCode, 1, nullptr, status);
  // The code is scaled back, so the caller learns the level that the code really stands for.
  return tLevelCode{code, source.scaler->scale(code, 2, kCodeToUnits, 1, nullptr, status)};
}

void tPXIe_QV_AIAnalogTriggerSettingsStrategy::writeTriggerSettings(const tAnalogTriggerSettings& settings,
                                                                    Status& status) {
  if (status.isFatal() || !target) return;
  // The enumerator's number is stored, for example 2 for window, so the order of
  // eAnalogTriggerMode matters.
  target->mode = static_cast<i32>(settings.mode);
  target->firstCode = settings.firstCode;
  target->secondCode = settings.secondCode;
}
}  // namespace nOSTRAX100
