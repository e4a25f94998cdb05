// Calibrates a power amplifier from outside: a tool measures gain and offset of each output and hands them over.
#include <cmath>
#include <optional>

#include "families/haddix/calibrationLoader.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/task.h"
#include "qxmior/cal/loadedCalibrationManager.h"

namespace nOSTRA100 {
// Runs a session in two kinds of step: one remembers the temperature, the other checks gain and
// offset of one output and gives them to the loader. The temperature waits in this object until
// the constants are completed.
class tHaddixCalibrationManager : public tLoadedCalibrationManager<tHaddixCalibrationLoader> {
  std::span<const tStep> getSteps() const override {
    // Static, because the returned span points into the array after the call has ended.
    static constexpr tStep steps[] = {{eOperation::adjust, 0, calibrationProcedure::recordTemperature,
                                       call<&tHaddixCalibrationManager::recordTemperature>},
                                      {eOperation::adjust, calibrationStep::adjustHaddix, calibrationProcedure::adjust,
                                       call<&tHaddixCalibrationManager::adjust>}};
    return steps;
  }
  void recordTemperature(tCalibrationContext& context, Status& status) {
    const f64 degrees = context.getF64(calibrationKey::referenceValue, status);
    // A failed read leaves an earlier temperature in place.
    if (status.isNotFatal()) temperature = static_cast<f32>(degrees);
  }
  void adjust(tCalibrationContext& context, Status& status);

  void completeConstants(u32 area, Status& status) override {
    // Without a measured temperature the one in the loader is left untouched.
    if (temperature) loader.setCalibrationTemperature(*temperature, area, status);
  }
  // Keeps the temperature of one session from being written with the constants of the next.
  void forgetCalibrators() override { temperature.reset(); }

  std::optional<f32> temperature;  // degrees Celsius, as the tool measured it during this session
};

void tHaddixCalibrationManager::adjust(tCalibrationContext& context, Status& status) {
  constexpr std::string_view source = "qxmior/pxie_qv/cal/tHaddixCalibrationManager";
  constexpr f64 lowestGain = 9, highestGain = 11, largestOffset = 1;  // volts
  const Wide list = context.getChannelListString(status);
  std::vector<Wide> names;
  // Parsed here to count the names, since the constants belong to a single output.
  if (status.isNotFatal()) nQXMSAI100::parseColonSyntaxStringToVectorW(list, names, status);
  if (names.empty()) raise(status, {code::noChannels, source, 65});
  if (names.size() > 1) raise(status, {code::tooManyChannels, source, 72}, item(report::channelList, list));
  const auto numbers = channels.parseOutputChannelNumbers(list, status);
  const f64 gain = context.getF64(attribute::powerAmplifierGain, status);
  const f64 offset = context.getF64(attribute::powerAmplifierOffset, status);
  // Written as what must hold, so a gain or offset that is not a number fails the comparisons and
  // is refused. A gain of 11 still passes, 11.01 does not.
  const bool isGood = lowestGain <= gain && gain <= highestGain && std::abs(offset) <= largestOffset;
  if (!isGood) raise(status, {code::calibrationFailed, source, 94});
  // The check of the status also guards front(), which needs at least one channel number.
  if (status.isNotFatal()) loader.setConstants(numbers.front(), gain, offset, status);
}

static const auto registration = registered<tHaddixCalibrationManager>("nOSTRA100::tHaddixCalibrationManager");
}  // namespace nOSTRA100
