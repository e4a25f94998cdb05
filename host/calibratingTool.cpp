/*
 * Calibrates one module through the driver's calibration manager, which the constructor looks up
 * once. The members reach the manager through use, which takes a lock, repeats a failure of the
 * constructor and skips its step after an error. With steps from the caller, calibrate opens a
 * session, lets them call back into this object to connect signals, set up and adjust, and closes
 * the session again. What the steps share with the tool is the chosen channels, the session and
 * the note that something was adjusted.
 */
#include "host/calibratingTool.h"

#include "host/explain.h"
#include "host/text.h"
#include "platform/module/terminals.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"

namespace {
// Recursive because calibrate holds it while the steps call setUp, getPoints or adjust, which lock
// it again on the same thread.
std::recursive_mutex oneAtATime;  // the tools of a module share its manager
constexpr char kWhereSteps[] = "host/models.cpp shows the steps of each model and the values that they need";

nQXCAL110::tCalibrationContext fill(const tCalibratingTool::tValues& values) {
  nQXCAL110::tCalibrationContext context;
  for (const auto& [key, value] : values) {
    // The stored type is the one that the variant holds: 5 becomes a tValue<i32> and 5.0 a
    // tValue<f64>, without conversion.
    const auto keep = [&, id = key]<class T>(const T& one) {
      context.values[id] = std::make_unique<nQXAVL100::tValue<T>>(one);
    };
    std::visit(keep, value);
  }
  return context;
}
}  // namespace

tCalibratingTool::tCalibratingTool(const tHostModule& module, Status& status)
    : tCalibratingTool(*module, module.getClient(), status) {
  slot.emplace(module);
}
tCalibratingTool::tCalibratingTool(modules::tModule& module, nQXMRL120::iDriverClient* client, Status& status)
    : module(module), status(status) {
  const std::lock_guard turn(oneAtATime);
  // Without a client there is no broker and so no manager, which ends in noCalibrationCapability
  // below.
  auto* broker = client ? interfaceOf<nQXCAL100::iCalibrationManagerBroker>(*client, status) : nullptr;
  if (broker) manager = dynamic_cast<nQXCAL110::iCalibrationManager*>(broker->getCalibrationManager(status));
  if (!manager) status.mergeCode(code::noCalibrationCapability);
  if (status.isNotFatal()) return;
  // Kept apart from the caller's status, which may have been cleared by the time the tool is used.
  failure = status;
  addHint(failure, "so the calibrating tool of " + narrow(module.getName()) + " was not made");
}

// The failure is merged first, so a tool without a manager never reaches the step, and the steps
// may use the manager without a test.
template <class F>
void tCalibratingTool::use(F&& step) {
  const std::lock_guard turn(oneAtATime);
  status.merge(failure);
  if (status.isNotFatal()) nQXORB100::guarded(status.code, step);
}

void tCalibratingTool::calibrate(const tSteps& steps) {
  use([&] {
    if (steps) {
      take(steps);
    } else {
      manager->selfCalibrate(status);
      if (status.code == code::calibrationNotSupported)
        addHint(status, "it needs signals from outside; " + std::string(kWhereSteps));
    }
    // Asks for the date of the kind just done, 1 with steps and 0 without. An age of 1 s passes,
    // as the clock may tick between storing and reading; 5 s means that no new date was stored.
    const i64 age = tPALSysInfo::getTime().seconds - manager->getCalibrationDate(steps ? 1 : 0, status).seconds;
    if (std::abs(age) > 1) raise(status, {code::noCalibrationDate});
  });
}
void tCalibratingTool::take(const tSteps& steps) {
  manager->openExternalCalSession(u"ext", session, status);
  if (status.isFatal()) return;
  // A copy, because connect overwrites the signals. finish puts it back, also after an exception.
  const auto connected = module.bench.terminals;
  const auto finish = [&] {  // stores nothing after an error
    manager->closeExternalCalSession(closeAction::store, session, status);
    module.bench.terminals = connected;
  };
  // Cleared for each calibration, as one tool may do several.
  isAdjusted = false;
  try {
    // Until the steps select something else they work on all inputs: 8 of them give "ai0:7".
    if (module.model.inputs > 0) select(modules::numbered(u"ai0:", module.model.inputs - 1));
    steps(*this);
  } catch (...) {
    // Must come before finish, since it is the error in status that keeps the session from being
    // stored.
    refuse(status, code::calibrationIncomplete, "an exception has ended the steps");
    finish();
    throw;
  }
  // Steps that end without a successful adjustment become an error here, again before finish, so
  // that nothing is stored.
  if (!isAdjusted) refuse(status, code::calibrationIncomplete, "no step has adjusted anything");
  finish();
}

// For a module named Dev1, "ai0:7" becomes "Dev1/ai0:7". It holds until the next select.
void tCalibratingTool::select(const Wide& names) { channels = module.getName() + u"/" + names; }
void tCalibratingTool::connect(const modules::tSignal& signal) {
  for (u32 i = 0; i < module.model.inputs; ++i) module.bench.terminals[modules::inputName(i)] = signal;
}
f64 tCalibratingTool::getLevel(const Wide& output) const { return module.bench.level(output); }
void tCalibratingTool::setUp(i32 step, const tValues& values) { run(&tCollector::setupCalibrationStep, step, values); }
void tCalibratingTool::adjust(i32 step, const tValues& values) {
  run(&tCollector::adjustCalibrationStep, step, values);
}

std::vector<f64> tCalibratingTool::getPoints(const tValues& values) {
  std::unique_ptr<nQXAVL100::iValue> points;
  use([&] {
    nQXCAL110::tCalibrationContext context = fill(values);
    // Only some managers can name points. The others lead to calibrationNotSupported and an empty
    // list.
    if (auto* strategy = dynamic_cast<nQXCAL110::iCalibrationDataPointStrategy*>(manager))
      return strategy->getCalibrationDataPoints(context, points, status);
    status.mergeCode(code::calibrationNotSupported);
    addHint(status, kWhereSteps);
  });
  return points ? nQXAVL100::tValue<std::vector<f64>>(*points, status).get() : std::vector<f64>();
}

void tCalibratingTool::resetSelfCalibration() {
  use([&] { manager->resetSelfCalibration(status); });
}

void tCalibratingTool::run(tOperation operation, i32 step, tValues values) {
  use([&] {
    // Appended to a copy, so the caller's list stays as it is. Since fill assigns in order, these
    // win over an equal key from the caller.
    values.insert(values.end(), {{calibrationKey::step, step},
                                 {calibrationKey::procedure, calibrationProcedure::adjust},
                                 {attribute::physicalChannelName, channels}});
    nQXCAL110::tCalibrationContext context = fill(values);
    if (auto* collector = interfaceOf<tCollector>(*manager, status)) (collector->*operation)(context, status);
    // Only an adjustment without an error counts, and a later failure does not take back an
    // earlier success.
    isAdjusted |= operation == &tCollector::adjustCalibrationStep && status.isNotFatal();
    if (status.code == code::wrongClass) addHint(status, "5 is a whole number, 5.0 one with a fraction");
    if (module.terminalScale != 1)
      addHint(status, "its terminal block changes the signal, so take it off: module->setAccessory({})");
    addHint(status, session ? kWhereSteps : "steps are taken by the function that `calibrate` gets");
  });
}
