#pragma once
// What calibrates a module from outside: it connects known signals and tells the module what they are.
#include "platform/module/module.h"
#include "platform/qxmxdfu/calibration.h"
#include "platform/qxmxdfu/deviceEntry.h"

class tCalibratingTool {
 public:
  using tValues = std::vector<std::pair<i32, std::variant<i32, f64, Wide, std::vector<f64>>>>;

  tCalibratingTool(modules::tModule& module, nQXMRL120::iDriverClient& client, Status& status);
  virtual ~tCalibratingTool();

  // By itself, or in a session in which the function does the steps. Afterwards the module knows that it was now.
  void calibrate(void (*steps)(tCalibratingTool&));

  void select(const Wide& channels);             // "ai0:7", of the next steps
  void connect(const modules::tSignal& signal);  // to all inputs
  f64 getLevel(const Wide& output) const;
  void setUp(i32 step, const tValues& values);
  std::vector<f64> getPoints(const tValues& values = {});  // levels that the module wants to see
  void adjust(i32 step, const tValues& values);

 protected:
  using tCollector = nQXCAL110::iCalibrationDataCollector;
  using tOperation = void (tCollector::*)(nQXCAL110::tCalibrationContext&, Status&);
  virtual void run(tOperation operation, i32 step, tValues values);

  modules::tModule& module;
  Status& status;
  nQXCAL100::iCalibrationManagerBroker* broker;
  nQXCAL110::iCalibrationManager* manager;
  Wide channels;
};
