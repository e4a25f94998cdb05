#pragma once
// The device expert of a diagnostic stream: raw codes of signals inside a module, always moved by DMA. `Family` gives
// the types Base (with its stream), Channel and Settings, the name of the record's supervisor, and the range tables.
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/streamedInputDeviceExpert.h"
#include "qxmiox/ai/dsa/resamplingDeviceExpert.h"
#include "qxmiox/ai/internal/streamTimingExpert.h"

namespace nOSTRAX100 {
class tInternalStreamBaseDeviceExpert : public tStreamedInputDeviceExpert<tResamplingDSABaseDeviceExpert> {
 public:
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;

 protected:
  using tStreamedInputDeviceExpert::tStreamedInputDeviceExpert;
  std::span<const i32> getAttributeOrder() override;
  const tControlOrder& getControlOrder() override;

  tInternalStreamTimingExpert* stream = nullptr;  // the device's timing expert
};

template <class Family>
class tInternalStreamDeviceExpert : public tFamilyDeviceExpert<Family> {
 protected:
  void bindRecord(Status& status) override {
    this->channelInterface.bind(*this->context, eEnvironment::deviceSide, Family::supervisor, status);
    this->channelInterface.record.identifier = {this->binding.device, componentID::rawData, 0};
    this->stream->bind(this->channelInterface.getID());
    this->isChanged = 1;  // always
  }
  bool fillChannels(Status& status) override {
    auto& record = this->channelInterface.record.stream;
    auto& first = **this->scanlist.begin();
    record.channels.clear();
    this->forEachChannel(status, [&](auto& channel) {
      if (&channel != &first) channel.checkStreamKind(first, status);
      channel.fillStreamEntry(record.channels.emplace_back(), status);
    });
    if (status.isFatal()) return false;
    this->stream->fillRecord(record, first.getStreamRate(), status);
    return status.isNotFatal();
  }
  void fillTimed(Status&) override {}
};
}  // namespace nOSTRAX100
