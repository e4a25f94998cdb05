// Calibrates resistance inputs from outside: a tool connects two known resistors to each input, one after the other.
// The line through both gives gain and offset.
#include <cmath>

#include "families/tesk/calibrationLoader.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/internalTask.h"
#include "qxmior/cal/pointCalibrationManager.h"
#include "qxmior/cal/pointGrid.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kInputs = 20, kConverters = 5, kPoints = 2;

// One resistor a converter: two inputs of the same converter can't be calibrated at once.
void checkConverters(std::span<const Wide> names, std::span<const u32> inputs, Status& status) {
  // Compares each input with those before it and stops at the first clash. The converter is the
  // input modulo 5, so inputs 3 and 8 clash, while 3 and 4 go together.
  for (size_t later = 1; later < inputs.size(); ++later) {
    for (size_t earlier = 0; earlier < later; ++earlier) {
      if (inputs[earlier] % kConverters != inputs[later] % kConverters) continue;
      return raise(status, {code::channelsDoNotFit}, header(report::header304),
                   item(report::physicalChannel, names[earlier]), item(report::physicalChannel, names[later]));
    }
  }
}
}  // namespace

// Collects two points for each input and turns them into constants as soon as the second is there.
// Driver and loader are borrowed, so both must outlive this object.
class tTeskCalibrator {
 public:
  tTeskCalibrator(nQXMRL120::tDriverProxy& driver, tTeskCalibrationLoader& loader) : driver(driver), loader(loader) {}

  // One resistor at each input: the list, its names and dense indices go together.
  void takePoints(const Wide& list, std::span<const Wide> names, std::span<const u32> inputs, std::span<const f64> ohms,
                  Status& status);
  bool isReadyToCommit(Status& status) const { return grid.isReadyToCommit(status, code::calibrationFailed); }

 private:
  std::vector<f64> measure(const Wide& list, Status& status);
  void writeConstants(u32 input, Status& status);

  nQXMRL120::tDriverProxy& driver;
  tTeskCalibrationLoader& loader;
  // Indexed by input, then by the single range 0, then by point. It lives as long as the
  // calibrator, which lets the two resistors of an input come in separate calls.
  tPointGrid grid{kInputs, 1, kPoints};
};

// Checks the whole request first, then measures, then stores. An error in the checks makes measure
// return an empty list and skips the second loop, so the grid stays as it was.
void tTeskCalibrator::takePoints(const Wide& list, std::span<const Wide> names, std::span<const u32> inputs,
                                 std::span<const f64> ohms, Status& status) {
  // This must precede the loops: they index ohms by the position of the input, and a fatal status
  // keeps them from running with lists of different length.
  if (ohms.size() != inputs.size()) raise(status, {code::referenceCountWrong});
  checkConverters(names, inputs, status);
  for (size_t i = 0; i < inputs.size() && status.isNotFatal(); ++i) {
    // An input that already has both points gets no third one: it is reported as step 3 of 2.
    if (grid.isComplete(inputs[i], 0)) setCalibrationStepStatus(kPoints + 1, kPoints, names[i], status);
    if (!std::isfinite(ohms[i])) raise(status, {code::calibrationFailed});
  }
  const std::vector<f64> measured = measure(list, status);
  // The readings follow the order of the channel list, so measured[i] belongs to inputs[i] and
  // ohms[i].
  for (size_t i = 0; i < inputs.size() && status.isNotFatal(); ++i) {
    // The number of points already taken is the index of the next one: 0 for the first resistor, 1
    // for the second.
    grid.take(inputs[i], 0, grid.count(inputs[i], 0, tPointGrid::eState::taken), ohms[i], measured[i], status);
    if (grid.isComplete(inputs[i], 0)) writeConstants(inputs[i], status);
  }
}

// Runs a task of its own with one sample for each channel of the list. The slow converter mode is
// set before the read.
std::vector<f64> tTeskCalibrator::measure(const Wide& list, Status& status) {  // ohms, without the constants
  if (status.isFatal()) return {};
  tInternalTask task;
  // Declared after the task, so it runs before the task object goes away, also when a later step
  // fails.
  AtExit end(status, [&](Status& own) { task.destroy(own); });
  task.create(driver, {.channels = list, .measurement = value::resistance, .timing = value::onDemand, .samples = 1},
              status);
  // The constants are computed from nothing but these readings. Readings already corrected by the
  // stored constants would give a line relative to the old calibration.
  task.setChannel(attribute::bypassCalibration, u32{1}, status);
  task.setChannel(attribute::converterMode, value::longestConversion, status);
  return task.read(1, 3, status);
}

// Expects both points in the grid. The line maps readings to true ohms: readings of 100.2 and
// 300.4 at 100 and 300 ohms give a slope of about 0.9990 and an intercept of about -0.1, which
// passes the limits.
void tTeskCalibrator::writeConstants(u32 input, Status& status) {
  constexpr f64 ohmsPerCode = 825 / 0x1p24;
  const auto points = grid.getPoints(input, 0, status);
  if (status.isFatal()) return;
  const f64 slope = (points[1].reference - points[0].reference) / (points[1].reading - points[0].reading);
  const f64 intercept = points[0].reference - slope * points[0].reading;
  const bool isGood = 0.99 <= slope && slope <= 1.01 && std::abs(intercept) <= 0.3;  // equal readings give no number
  // The grid learns the outcome before the error is raised, so a failed input is marked too and
  // its constants in the loader stay unchanged.
  grid.setWritten(input, 0, isGood, status);
  if (!isGood) return raise(status, {code::calibrationFailed});
  const u32 gain = static_cast<u32>(slope * loader.kNominalGain);
  // Turns the intercept from ohms into codes. With slope 1 the gain factor is 5592405 / 2^22,
  // about 4/3, and a code weighs about 0.0000656 ohms. An intercept of 0.3 then lowers the offset
  // by about 4576, to 8384032. Within the limits above the result can't become negative, which the
  // cast to u32 needs.
  const f64 offset = loader.kNominalOffset - intercept / (gain / 0x1p22 * (slope * ohmsPerCode));
  loader.setGain(input, gain, status);
  loader.setOffset(input, static_cast<u32>(offset), status);
}

class tTeskCalibrationManager : public tPointCalibrationManager<tTeskCalibrationLoader, tTeskCalibrator> {
  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {
        {eOperation::adjust, calibrationStep::adjustTesk, 0, call<&tTeskCalibrationManager::adjust>}};
    return steps;
  }
  // Handles one resistor for each listed input, so a full calibration takes two calls. Names and
  // indices come from the same list string and therefore agree in order.
  void adjust(tCalibrationContext& context, Status& status) {
    const Wide list = context.getChannelListString(status);
    const nQXAVL100::iValue* given = context.find(calibrationKey::referenceValues, status);
    // The found value is dereferenced next, so an error of the search has to end the call here.
    if (status.isFatal()) return;
    const std::vector<f64> ohms = nQXAVL100::tValue<std::vector<f64>>(*given, status).get();
    std::vector<Wide> names;
    nQXMSAI100::parseColonSyntaxStringToVectorW(list, names, status);
    const std::vector<u32> inputs = channels.parseInputIndices(list, status);
    if (status.isFatal()) return;
    if (prepareCalibrator(status)) calibrator->takePoints(list, names, inputs, ohms, status);
  }
  std::unique_ptr<tTeskCalibrator> createCalibrator(Status&) override {
    return std::make_unique<tTeskCalibrator>(*driver, loader);
  }
};

// The device record names its calibration manager by this string. Change both together.
static const auto registration = registered<tTeskCalibrationManager>("nOSTRA100::tTeskCalibrationManager");
}  // namespace nOSTRA100
