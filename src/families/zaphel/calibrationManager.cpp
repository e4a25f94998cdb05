// Calibrates the two generator outputs and their clock: alone, or with an instrument that measures what they put out.
#include "families/zaphel/outputCalibrator.h"
#include "families/zaphel/timebaseCalibrator.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/twoAreaCalibrationManager.h"

namespace nOSTRA100 {
class tZaphelCalibrationManager : public tTwoAreaCalibrationManager<tZaphelCalibrationLoader>,
                                  public virtual nQXCAL110::iCalibrationDataPointStrategy {
 public:
  Object* getInterface(const Class& type, Status& status) override {
    if (type == nQXORB100::classOf<nQXCAL110::iCalibrationDataPointStrategy>()) return ___ORBGetTObject();
    return tPXIe_QVBaseCalibrationManager::getInterface(type, status);
  }
  void getCalibrationDataPoints(tCalibrationContext& context, std::unique_ptr<nQXAVL100::iValue>& points,
                                Status& status) override;

 private:
  std::span<const tStep> getSteps() const override {
    using M = tZaphelCalibrationManager;
    constexpr i32 procedure = calibrationProcedure::adjust;
    static constexpr tStep steps[] = {
        {eOperation::setup, calibrationStep::setUpZaphelTimebase, procedure, call<&M::setupTimebase>},
        {eOperation::setup, calibrationStep::setUpZaphelOutput, procedure, call<&M::setupOutput>},
        {eOperation::info, 0, 0, call<&M::getTimebaseInfo>},
        {eOperation::adjust, calibrationStep::adjustZaphelTimebase, procedure, call<&M::adjustTimebase>},
        {eOperation::adjust, calibrationStep::adjustZaphelOutput, procedure, call<&M::adjustOutput>}};
    return steps;
  }
  void setupTimebase(tCalibrationContext& context, Status& status);
  void adjustTimebase(tCalibrationContext& context, Status& status);
  void getTimebaseInfo(tCalibrationContext& context, Status& status);
  void setupOutput(tCalibrationContext& context, Status& status);
  void adjustOutput(tCalibrationContext& context, Status& status);

  void calibrateItself(Status& status) override {
    tZaphelAOCalibrator(*driver, *caps, loader, channels.deviceName).selfCalibrate(status);
    tZaphelTimebaseCalibrator(*driver, *caps, loader, channels.deviceName, status).calibrateVCXO(status);
  }
  bool isReadyToCommit(u32 area, Status& status) override;
  void completeConstants(u32 area, Status& status) override;
  void forgetCalibrators() override {
    outputs.reset();
    timebase.reset();
  }

  // From the first set-up of a session to its end
  std::unique_ptr<tZaphelAOCalibrator> outputs;
  std::unique_ptr<tZaphelTimebaseCalibrator> timebase;
};

using tManager = tZaphelCalibrationManager;

void tManager::getCalibrationDataPoints(tCalibrationContext& context, std::unique_ptr<nQXAVL100::iValue>& points,
                                        Status& status) {
  if (!caps) raise(status, {code::notFound});
  context.getI32(attribute::outputTerminalConfiguration, status);  // all have the same levels, but it must be there
  const f64 decibels = context.getF64(attribute::outputGain, status);
  if (status.isFatal()) return;
  const nOSTRALP100::tRange* range = findOutputRange(*caps, decibels, status);
  if (range) points = std::make_unique<nQXAVL100::tValue<std::vector<f64>>>(getCalibrationLevels(*range));
}

void tManager::setupTimebase(tCalibrationContext&, Status& status) {
  const bool isFirst = !timebase;
  if (isFirst) {
    timebase = std::make_unique<tZaphelTimebaseCalibrator>(*driver, *caps, loader, channels.deviceName, status);
  }
  timebase->setupTimebaseStep(status);
  if (isFirst && status.isFatal()) timebase.reset();  // nothing has begun that a commit would miss
}
void tManager::adjustTimebase(tCalibrationContext& context, Status& status) {
  const f64 frequency = context.getF64(calibrationKey::referenceValue, status);
  if (!timebase) raise(status, {code::stepNotPrepared});
  if (status.isNotFatal()) timebase->adjustTimebaseStep(frequency, status);
}
void tManager::getTimebaseInfo(tCalibrationContext& context, Status& status) {
  context.setU32(calibrationKey::timebaseDone, !timebase || timebase->isDone(), status);
  context.setF64(calibrationKey::toneFrequency, tZaphelTimebaseCalibrator::kToneFrequency, status);
}

void tManager::setupOutput(tCalibrationContext& context, Status& status) {
  const bool isFirst = !outputs;
  if (isFirst) outputs = std::make_unique<tZaphelAOCalibrator>(*driver, *caps, loader, channels.deviceName);
  const f64 decibels = context.getF64(attribute::outputGain, status);
  const i32 terminals = context.getI32(attribute::outputTerminalConfiguration, status);
  const f64 level = context.getF64(calibrationKey::referenceValue, status);
  const Wide names = context.getChannelListString(status);
  const auto numbers = channels.parseOutputChannelNumbers(names, status);
  if (status.isNotFatal()) outputs->setupOutputPoint(names, numbers, level, terminals, decibels, status);
  if (isFirst && status.isFatal()) outputs.reset();
}
void tManager::adjustOutput(tCalibrationContext& context, Status& status) {
  const f64 volts = context.getF64(calibrationKey::referenceValue, status);
  const auto numbers = channels.parseOutputChannelNumbers(context.getChannelListString(status), status);
  if (numbers.size() > 1) raise(status, {code::oneChannelOnly});
  if (!outputs) raise(status, {code::stepNotPrepared});
  if (status.isNotFatal()) outputs->adjustOutputPoint(numbers.front(), volts, status);
}

bool tManager::isReadyToCommit(u32 area, Status& status) {
  if (area == value::selfCalibrationArea) return true;
  if (timebase && !timebase->isDone()) raise(status, {code::calibrationIncomplete});
  return outputs ? outputs->isReadyToCommit(status) : status.isNotFatal();
}

void tManager::completeConstants(u32 area, Status& status) {
  constexpr f64 daysPerMonth = 30.4368;
  constexpr u64 secondsPerDay = 86400;
  if (area == value::selfCalibrationArea) return;
  const u64 days = static_cast<u64>(getExternalCalibrationInterval(status) * daysPerMonth);
  loader.setDueTime(loader.getCalibrationDate(area, status) + days * secondsPerDay, status);
  if (outputs) outputs->completeConstants(status);
}

static const auto registration = registered<tZaphelCalibrationManager>("nOSTRA100::tZaphelCalibrationManager");
}  // namespace nOSTRA100
