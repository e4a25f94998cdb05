#pragma once
// The calibrating tool that stands outside: it opens a session, hands over one context a step and closes it.
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/internalTask.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
using tContextValues = std::vector<std::pair<i32, std::variant<i32, f64, Wide, std::vector<f64>>>>;
inline void fill(nQXCAL110::tCalibrationContext& context, const tContextValues& values) {
  for (const auto& [key, one] : values) {
    std::visit(
        [&, id = key]<class T>(const T& value) { context.values[id] = std::make_unique<nQXAVL100::tValue<T>>(value); },
        one);
  }
}

struct tSessionTest : testing::Test {
  static constexpr i32 discard = 1;

  explicit tSessionTest(std::string_view model) : device(model), manager(createManager()) {}
  std::unique_ptr<nQXCAL110::iCalibrationManager> createManager() {  // each program has one of its own
    const auto* caps = nOSTRALP100::tCapsList::findCapsByName(device->model.name, status);
    auto made = createAs<nQXCAL110::iCalibrationManager>(caps->calibration.manager, status);
    made->initialize(device.channel, status);
    EXPECT_EQ(status.code, 0);
    return made;
  }
  i32 open(const Wide& password = u"ext") {
    Status own;
    manager->openExternalCalSession(password, handle, own);
    return own.code;
  }
  i32 close(i32 action = closeAction::store) {
    Status own;
    manager->closeExternalCalSession(action, handle, own);
    return own.code;
  }
  using tCollector = nQXCAL110::iCalibrationDataCollector;
  i32 setUp(const tContextValues& values) { return run(&tCollector::setupCalibrationStep, values); }
  i32 adjust(const tContextValues& values) { return run(&tCollector::adjustCalibrationStep, values); }
  f64 measure(const Wide& channel, f64 volts, f64 range, f64 rate = 10000) {  // as any user's task does
    device->bench.terminals[channel.substr(5)] = {.dc = volts};
    tInternalTask task;
    task.create(device.channel, {.channels = channel, .rate = rate, .samples = 4}, status);
    task.setChannel(attribute::inputMaximum, std::min(range, 42.0), status);
    task.setChannel(attribute::inputMinimum, -std::min(range, 42.0), status);
    const auto samples = task.read(4, 1, status);
    EXPECT_EQ(status.code, 0);
    return samples.empty() ? 0 : samples.back();
  }
  template <class T>
  T stored(i32 area, u32 offset) const {  // in the module
    return device->memory.get<T>(device->memory.area(area).address + offset);
  }
  template <class T>
  T stored(u32 offset) const {
    return stored<T>(value::externalCalibrationArea, offset);
  }
  // All that lasts: the module's memory and the copy of it in the configuration store
  auto getStored() const { return std::pair(device->memory.bytes, storedBlob(device)); }

  i32 run(void (tCollector::*step)(nQXCAL110::tCalibrationContext&, Status&), const tContextValues& values) {
    nQXCAL110::tCalibrationContext context;
    fill(context, values);
    Status own;
    (interfaceOf<tCollector>(*manager, own)->*step)(context, own);
    return own.code;
  }

  tFastClock clock;
  tDevice device;
  Status status;
  std::unique_ptr<nQXCAL110::iCalibrationManager> manager;
  u32 handle = 0;
};
}  // namespace nOSTRA100
