#pragma once
// Lets a module calibrate itself, or calibrates it from outside: connects known signals and tells what they are.
#include "host/module.h"
#include "platform/qxmxdfu/calibration.h"

class tCalibratingTool {
 public:
  using tValues = std::vector<std::pair<i32, std::variant<i32, f64, Wide, std::vector<f64>>>>;
  using tSteps = std::function<void(tCalibratingTool&)>;

  // What goes wrong in here is told again whenever the tool is used.
  tCalibratingTool(const tHostModule& module, Status& status);
  tCalibratingTool(modules::tModule& module, nQXMRL120::iDriverClient* client, Status& status);
  tCalibratingTool(const tCalibratingTool&) = delete;
  virtual ~tCalibratingTool() = default;

  // Without steps the module calibrates itself. Afterwards it knows that it was now.
  void calibrate(const tSteps& steps = {});

  void select(const Wide& channels);             // "ai0:7", of the next steps; the others stay as they are
  void connect(const modules::tSignal& signal);  // to all inputs
  f64 getLevel(const Wide& output) const;
  void setUp(i32 step, const tValues& values);
  std::vector<f64> getPoints(const tValues& values = {});  // levels that the module wants to see
  void adjust(i32 step, const tValues& values);
  void resetSelfCalibration();  // back to the constants from outside

 protected:
  using tCollector = nQXCAL110::iCalibrationDataCollector;
  using tOperation = void (tCollector::*)(nQXCAL110::tCalibrationContext&, Status&);
  virtual void run(tOperation operation, i32 step, tValues values);

  modules::tModule& module;
  Status& status;
  Wide channels;
  bool isAdjusted = false;  // by a step of this calibration

 private:
  template <class F>
  void use(F&& step);  // the way of all members to the manager
  void take(const tSteps& steps);

  std::optional<tHostModule> slot;  // the module stays there as long as its tool
  nQXCAL110::iCalibrationManager* manager = nullptr;
  Status failure;  // of getting the manager
  u32 session = 0;
};
