#pragma once
// What the host asks of a device's calibration. The families add the calibrating itself: steps, self-calibration and
// what happens to new constants at the end of a session.
#include "qxmior/cal/calibrationFacts.h"
#include "qxmior/cal/deviceChannels.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
class tPXIe_QVBaseCalibrationLoader;

struct tCalibrationRules {  // in which the families differ
  tCalibrationFactsRules facts = {};
  bool isStorageHeld = false;             // during a session: new constants wait in the module for their commit
  bool isSelfAreaStamped = false;         // with date and temperature when the external area is
  bool isTemperatureAlwaysTaken = false;  // without an adjustment, too
  bool isEitherOperationTaken = false;    // tools reach all steps through setup and through adjust
};

class tPXIe_QVBaseCalibrationManager : public virtual nQXCAL110::iCalibrationManager,
                                       public virtual nQXCAL110::iCalibrationDataCollector {
 public:
  explicit tPXIe_QVBaseCalibrationManager(const tCalibrationRules& rules = {}) : rules(rules) {}
  ~tPXIe_QVBaseCalibrationManager() override;
  void initialize(nQXMRL120::tDriverProxy& device, Status& status) override { initializeCollector(device, status); }
  void initializeCollector(nQXMRL120::tDriverProxy& device, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;

  void openExternalCalSession(const Wide& password, u32& handle, Status& status) override;
  void closeExternalCalSession(i32 action, u32& handle, Status& status) override;  // on an errored status, too
  tPALTime getCalibrationDate(u32 selector, Status& status) override;
  f64 getCalibrationTemperature(u32 selector, Status& status) override;
  void changeExternalCalPassword(const Wide& oldPassword, const Wide& newPassword, Status& status) override;
  Wide getCalibrationInfoString(Status& status) override;
  void setCalibrationInfoString(const Wide& text, Status& status) override;
  u32 getCalibrationInfoStringMaxLength(Status& status) override;
  bool isSelfCalibrationSupported(Status& status) override;
  void selfCalibrate(Status& status) override;
  u32 getExternalCalibrationInterval(Status& status) override;
  void resetSelfCalibration(Status& status) override;

  void setupCalibrationStep(nQXCAL110::tCalibrationContext& context, Status& status) override;
  void getCalibrationStepInfo(nQXCAL110::tCalibrationContext& context, Status& status) override;
  void adjustCalibrationStep(nQXCAL110::tCalibrationContext& context, Status& status) override;
  void dataCollectorOperation4(Status& status) override;
  void dataCollectorOperation5(Status& status) override;
  void dataCollectorOperation6(Status& status) override;

 protected:
  using tCalibrationContext = nQXCAL110::tCalibrationContext;
  enum class eOperation { setup, info, adjust };  // of the collector; an adjustment finds constants
  struct tStep {                                  // and what the context must say. 0: does not matter
    eOperation operation;
    i32 step = 0, procedure = 0;
    void (*run)(tPXIe_QVBaseCalibrationManager&, tCalibrationContext&, Status&) = nullptr;
  };
  template <auto member>  // the family's function behind a step: call<&tFamilyManager::adjust>
  static void call(tPXIe_QVBaseCalibrationManager& manager, tCalibrationContext& context, Status& status) {
    run(member, manager, context, status);
  }
  virtual std::span<const tStep> getSteps() const { return {}; }

  // The inputs that a context names, by their dense indices
  std::vector<u32> resolveInputs(const tCalibrationContext& context, Status& status) const;

  // Ends a session or a self-calibration. The action is one of namespace closeAction. New constants are stored when all
  // is well, else the old ones come back. After a session nothing is left of its points.
  void finishExternalCalibration(i32 action, u32 area, Status& status);

  // What a family adds to that. The loader keeps its constants; a family without one stores and reverts by itself.
  virtual tPXIe_QVBaseCalibrationLoader* getLoader() { return nullptr; }
  virtual bool isReadyToCommit(u32 area, Status& status);   // false, also without an error: reverts
  virtual void completeConstants(u32 /*area*/, Status&) {}  // before the loader stores them
  virtual void storeConstants(u32 area, Status& status);
  virtual void revertConstants(Status& status);
  virtual void applyConstants(Status&) {}  // what the module itself needs of those that are in force in the end
  virtual void forgetCalibrators() {}      // with all else of a session
  f32 takeTemperature(Status& status);     // degrees Celsius
  virtual void endSession(Status&) {}
  bool isSessionOpen() const { return session != 0; }

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  std::unique_ptr<nQXMRL120::tDriverProxy> driver;
  tMIOEEPROMRuntimeManager storage;
  tDeviceChannels channels;

  // Of this session
  bool isAdjusted = false;    // by a step that succeeded
  bool isIncomplete = false;  // set by families whose last adjustment broke off: a commit is refused

 private:
  template <class M>
  static void run(void (M::*member)(tCalibrationContext&, Status&), tPXIe_QVBaseCalibrationManager& manager,
                  tCalibrationContext& context, Status& status) {
    (static_cast<M&>(manager).*member)(context, status);
  }
  void runStep(eOperation operation, tCalibrationContext& context, Status& status);
  void forgetSession();
  void leaveDevice();  // for another one
  void requireExternalCalibration(Status& status) const;
  u32 findArea(u32 selector, Status& status) const;  // 0: the device does not have it

  const tCalibrationRules rules;
  tCalibrationFacts facts{storage, rules.facts};
  u32 session = 0;  // 0: none
};
}  // namespace nOSTRA100
