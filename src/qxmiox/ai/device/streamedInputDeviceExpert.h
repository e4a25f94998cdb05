#pragma once
// The device expert of inputs that have no connector of their own: signals inside a module, always moved by DMA.
#include "qxmiox/ai/device/inputTransfers.h"
#include "qxmiox/device/baseDeviceExpert.h"

namespace nOSTRAX100 {
template <class Base>
class tStreamedInputDeviceExpert : public Base,
                                   public virtual iPXIe_QV_AIBaseDeviceExpertAccessor,
                                   tInputBufferAttributes {
 public:
  void initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) override {
    Base::initialize(task, object, status);
    if (status.isFatal()) return;
    registerBufferAttributes(this->map, status);
    this->createTimingExpert(timingExpert, std::move(object), status);
  }

 protected:
  // The code tells the module's streams apart.
  tStreamedInputDeviceExpert(u32 streamCode, std::string_view timingExpert)
      : timingExpert(timingExpert), dma(streamCode) {}
  void initializeTransfers(Status& status) override { dma.initialize(*this->context, *this, *this->timing, status); }
  iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status&) override { return &dma; }

 private:
  const std::string_view timingExpert;
  tPXIe_QV_AI_DMADataTransferExpert dma;
};
}  // namespace nOSTRAX100
