#pragma once
// The device expert of inputs that have no connector of their own: signals inside a module, always moved by DMA.
#include "platform/qxmdbgu/errors.h"
#include "qxmiox/ai/transfer/inputDMADataTransferExpert.h"
#include "qxmiox/device/baseDeviceExpert.h"

namespace nOSTRAX100 {
template <class Base>
class tStreamedInputDeviceExpert : public Base, public virtual iPXIe_QV_AIBaseDeviceExpertAccessor {
 public:
  void initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) override {
    Base::initialize(task, object, status);
    if (status.isFatal()) return;
    this->map.registerAttributes(status, bufferSize, overwriteMode, waitMode, sleepTime);
    this->createTimingExpert(timingExpert, std::move(object), status);
  }
  iAICalibrationDataRetriever* getCalibrationDataRetriever() override { return nullptr; }
  void markShuntStateChanged(Status& status) override { raise(status, {code::notSupported}); }
  void applyPendingShuntState(Status& status) override { raise(status, {code::notSupported}); }

 protected:
  // The code tells the module's streams apart.
  tStreamedInputDeviceExpert(u32 streamCode, std::string_view timingExpert)
      : timingExpert(timingExpert), dma(streamCode) {}
  void initializeTransfers(Status& status) override {
    dma.initialize(*this->context, *this, *this->timing, status);
  }
  iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status&) override { return &dma; }

 private:
  const std::string_view timingExpert;
  tPXIe_QV_AI_DMADataTransferExpert dma;
  tAttribute<u64> bufferSize{attribute::inputBufferSize};
  tAttribute<i32> overwriteMode{attribute::overwriteMode}, waitMode{attribute::inputWaitMode};
  tAttribute<f64> sleepTime{attribute::inputSleepTime};
};
}  // namespace nOSTRAX100
