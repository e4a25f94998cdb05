#pragma once
// Calibration managers and what they work with.
#include "platform/qxmxdfu/driverProxy.h"
#include "platform/qxmxdfu/value.h"
#include "platform/qxpalu/time.h"

namespace nQXCAL110 {
class tCalibrationContext {  // what the calibrating tool hands to a step
 public:
  std::map<i32, std::unique_ptr<nQXAVL100::iValue>> values;
  const nQXAVL100::iValue* find(i32 key, Status&) const;  // missing: internalInconsistency, null
  i32 getI32(i32 key, Status&) const;                     // -1 on failure
  double getF64(i32 key, Status&) const;                  // 0.0 on failure
  Wide getChannelListString(Status&) const;               // of physicalChannelName
  void setU32(i32 key, u32 value, Status&);               // replaces the entry
  void setF64(i32 key, double value, Status&);
};
}  // namespace nQXCAL110

namespace nQXCAL100 {
class iCalibrationManager : public virtual Object {
 public:
  virtual void openExternalCalSession(const Wide& password, u32& handle, Status&) = 0;
  virtual void closeExternalCalSession(i32 action, u32& handle, Status&) = 0;  // 0 stores
  virtual tPALTime getCalibrationDate(u32 selector, Status&) = 0;              // 0 self, 1 external
  virtual double getCalibrationTemperature(u32 selector, Status&) = 0;
  virtual void changeExternalCalPassword(const Wide& oldPassword, const Wide& newPassword, Status&) = 0;
  virtual Wide getCalibrationInfoString(Status&) = 0;
  virtual void setCalibrationInfoString(const Wide& text, Status&) = 0;
  virtual u32 getCalibrationInfoStringMaxLength(Status&) = 0;
  virtual bool isSelfCalibrationSupported(Status&) = 0;
  virtual void selfCalibrate(Status&) = 0;
  virtual u32 getExternalCalibrationInterval(Status&) = 0;  // months
  virtual void resetSelfCalibration(Status&) = 0;
};
class iCalibrationManagerBroker : public virtual Object {
 public:
  virtual iCalibrationManager* getCalibrationManager(Status&) = 0;  // stays the broker's
  virtual void releaseCalibrationManager(Status&) = 0;
};
class iCalibrationTemperature : public virtual Object {
 public:
  virtual double readTemperature(Status&) = 0;  // degrees Celsius
};
}  // namespace nQXCAL100

namespace nQXCAL110 {
class iCalibrationManager : public virtual nQXCAL100::iCalibrationManager {
 public:
  virtual void initialize(nQXMRL120::tDriverProxy& device, Status&) = 0;  // keeps a clone
  virtual Object* getInterface(const Class&, Status&) = 0;
};
class iCalibrationDataCollector : public virtual Object {
 public:
  virtual void initializeCollector(nQXMRL120::tDriverProxy& device, Status&) = 0;
  virtual Object* getInterface(const Class&, Status&) = 0;
  virtual void setupCalibrationStep(tCalibrationContext& context, Status&) = 0;
  virtual void getCalibrationStepInfo(tCalibrationContext& context, Status&) = 0;
  virtual void adjustCalibrationStep(tCalibrationContext& context, Status&) = 0;
  virtual void dataCollectorOperation4(Status&) = 0;  // these three: calibrationNotSupported everywhere
  virtual void dataCollectorOperation5(Status&) = 0;
  virtual void dataCollectorOperation6(Status&) = 0;
};
class iCalibrationDataPointStrategy : public virtual Object {
 public:
  // points is replaced only on success
  virtual void getCalibrationDataPoints(tCalibrationContext& context, std::unique_ptr<nQXAVL100::iValue>& points,
                                        Status&) = 0;
};
class iCalibrationStorage : public virtual Object {
 public:
  virtual void openSession(Status&) = 0;
  virtual void closeSession(Status&) = 0;
  virtual void selectArea(u32 area, Status&) = 0;
  virtual u32 queryArea(Status&) = 0;
  virtual u32 unsupportedQuery(Status&) = 0;
  virtual void beginRead(Status&) = 0;
  virtual void beginWrite(Status&) = 0;
  virtual void endAccess(Status&) = 0;
  virtual void commit(Status&) = 0;
  virtual void dropPending(Status&) = 0;
  virtual void copyExternalArea(Status&) = 0;
  virtual void unsupportedOperation1(Status&) = 0;  // these four: selectorOutOfRange
  virtual void unsupportedOperation2(Status&) = 0;
  virtual void unsupportedOperation3(Status&) = 0;
  virtual void unsupportedOperation4(Status&) = 0;
};
class iCalibrationAccessoryManager : public virtual Object {
 public:
  virtual void configureChannel(const Wide& channel, const Wide& configuration, Status&) = 0;
  virtual void resetAccessory(Status&) = 0;
  virtual void getChannelEntry(const Wide& channel, std::vector<Wide>& names, Status&) = 0;
  virtual void reserved3(Status&) = 0;  // calibrationNotSupported
  virtual u32 getConnectionCount(Status&) = 0;
  virtual void setConnectionCount(u32 count, Status&) = 0;
  virtual u32 getConnectionCountLimit(Status&) = 0;
};
}  // namespace nQXCAL110
