// The input that reads the outputs and the reference while the module is calibrated. It takes finite blocks of samples,
// and a running task can turn to another signal or wait for another output.
#include "families/zaphel/ranges.h"
#include "families/zaphel/settings.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/exchange.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/device/streamedInputDeviceExpert.h"
#include "qxmiox/ai/timing/attributeOrder.h"
#include "qxmiox/timing/rounding.h"
#include "qxmiox/timing/timingExpert.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
// Tells a running engine the code of a new choice. An engine that does not run yet gets it with its record.
class tLiveChoice : public iAttributeCommittalStrategy {
 public:
  void bind(iTaskFacade& owner, const Op& tell, std::function<i32(Status&)> code) {
    context = &owner;
    operation = tell;
    getCode = std::move(code);
  }
  u32 commit(iAttribute&, Status& status) override {
    if (status.isFatal() || !context->isRuntimeReady(status)) return 1;
    const i32 code = getCode(status);
    if (status.isNotFatal()) {
      exchange([this](Block* in, Block* out, Status& s) { context->control(operation, in, out, s); }, status, code);
    }
    return 1;  // the record still has the old choice, with which the next run would begin
  }

 private:
  iTaskFacade* context = nullptr;
  Op operation;
  std::function<i32(Status&)> getCode;
};

class tZaphelCalAITimingExpert : public tTimingExpert, public virtual iPXIe_QVTimingExpert {
 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  Status& status) override;
  void update(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status&) override {}
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status& status) override;
  void setSource(u32 code) { engine.record.source = static_cast<i32>(code); }

  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    tTimingExpert::addCommitControlOperations(list, status);
    engine.addOperation(list, action::commit, status);
  }
  void addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    engine.addOperation(list, action::timingStart, status);
  }
  void addTimingStartControlOperations(iItemAdder<Op>& list, Status& status) override {
    engine.addOperation(list, action::timingArm, status);
  }
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override {
    tTimingExpert::addStartControlOperations(list, status);
  }
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override {
    tTimingExpert::addStopControlOperations(list, status);
  }
  void addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) override {
    engine.addOperation(list, action::timingStop, status);
  }
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    engine.addOperation(list, action::uncommit, status);
    tTimingExpert::addUncommitControlOperations(list, status);
  }

  iAttribute* getAttribute(i32 id, Status& status) override;
  iAttribute* getAttributeByID(i32 id, Status& status) override { return map.getAttribute(id, status); }
  u32 getTimingControllerID(Status&) override { return engine.getID(); }
  tMIOAttributeMap* getAttributeProvider() override { return &map; }
  f64 getMaximumSampleClockRate(Status& status) override { return read(maximumRate, status); }

 private:
  void fillCount(Status& status);
  void fillClock(Status& status);
  i32 getTriggerCode(Status& status);

  tSettingsManager<nOSTRA100::tZaphelCalAITimingEngineSettings> engine;
  tLiveChoice triggerChoice;

  tAttributeEnum<nQXVDXA100::tAcquisitionType> sampleMode{attribute::sampleMode};
  tAttribute<u64> samplesPerChannel{attribute::samplesPerChannel};
  tAttributeEnum<nQXVDXA100::tSampleTimingType> sampleTimingType{attribute::sampleTimingType};
  tAttribute<f64> maximumRate{attribute::maximumSampleClockRate};
  tAttribute<u32> retrigger{attribute::retrigger}, timingSourceParameter{attribute::timingSourceParameter},
      timingEngine{attribute::timingEngine};
  tAttribute<u32> attribute12067{12067}, attribute9554{9554}, attribute9555{9555};
  tAttribute<u64> secondSize{attribute::inputSecondSize};
  tAttribute<i32> triggerType{attribute::startTriggerType}, triggerEdge{attribute::startTriggerEdge};
  tAttribute<Name> triggerSource{attribute::startTriggerSource};
};

void tZaphelCalAITimingExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef configuration,
                                          nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                          const nOSTRALP100::tDeviceCaps& givenCaps, Status& status) {
  engine.bind(*task, eEnvironment::deviceSide, givenCaps.input->timingSupervisor, status);
  tTimingExpert::initialize(task, configuration, terminals, device, givenCaps, kInputTimingAttributes,
                            terminal::anyEngine::sampleClock, status);
  map.registerAttributes(status, sampleMode, samplesPerChannel, sampleTimingType, maximumRate, retrigger,
                         timingSourceParameter, timingEngine, attribute12067, secondSize, attribute9554, attribute9555,
                         triggerType, triggerSource, triggerEdge);
  if (status.isFatal()) return;
  triggerChoice.bind(*task, {engine.getID(), kRuntimeMsgSetTriggerSource},
                     [this](Status& s) { return getTriggerCode(s); });
  triggerSource.committal = &triggerChoice;
}

iAttribute* tZaphelCalAITimingExpert::getAttribute(i32 id, Status& status) {
  if (id == attribute::timingSource || id == timingSourceParameter.id || id == 9556) return nullptr;
  if (isSimulated && (id == attribute9554.id || id == attribute9555.id)) return nullptr;
  return map.getAttribute(id, status);
}

void tZaphelCalAITimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist,
                                      Status& status) {
  if (status.isFatal()) return;
  nOSTRA100::tZaphelCalAITimingEngineSettings& record = engine.record;
  const u32 instance = timingEngine.desired;
  record.outputTiming = {device.getDeviceGUID(), componentID::outputTiming, instance};
  record.inputTiming = {device.getDeviceGUID(), componentID::inputTimingController, instance};
  record.simulated = device.isSimulated();
  record.engine.mode = 2;
  record.engine.finite = 1;
  record.engine.channelWord = caps->input->channelWord;
  record.engine.singlePoint = 0;
  scanlist.getChannelNumbers(record.engine.channels, status);
  fillCount(status);
  fillClock(status);
  const bool isTriggered = read(triggerType, status) != value::none;
  record.startTrigger = isTriggered ? getTriggerCode(status) : 1;
  engine.commit(status, 1);
}

void tZaphelCalAITimingExpert::fillCount(Status& status) {
  constexpr u64 samplesPerBlock = 1024;
  if (read(sampleMode, status) != value::finite) raise(status, {code::selectorOutOfRange}, valueOf(sampleMode));
  const u64 samples = read(samplesPerChannel, status);
  const u64 blocks = samples / samplesPerBlock + (samples % samplesPerBlock != 0);
  if (blocks > UINT32_MAX) raise(status, {code::valueTooLarge}, valueOf(samplesPerChannel));
  if (status.isFatal()) return;
  samplesPerChannel.setValue(blocks * samplesPerBlock, status);
  engine.record.blocks = static_cast<u32>(blocks);
}

void tZaphelCalAITimingExpert::fillClock(Status& status) {
  constexpr f64 timebase = 100e6;
  constexpr u32 conversion = 152;  // ticks of the timebase that the converter needs
  if (status.isFatal()) return;
  const u32 divisor = std::min(floorToU32(timebase / rate.desired), 0xFFFFu);
  engine.record.divisorOffset = static_cast<u16>(divisor - conversion);
  rate.setValue(timebase / (engine.record.divisorOffset + conversion), status);
}

i32 tZaphelCalAITimingExpert::getTriggerCode(Status& status) {
  const Name& source = read(triggerSource, status);
  if (source == Name(u"ao0")) return 17;
  if (source == Name(u"ao1")) return 18;
  raise(status, {code::selectorOutOfRange}, valueOf(triggerSource));
  return 1;
}

class tZaphelCalAIChannelExpert : public tPXIe_QV_AIBaseChannelExpert {
 public:
  void followEngine(u32 engineID) {  // a running engine turns to another signal at once
    sourceChoice.bind(*context, {engineID, kRuntimeMsgSetPathSource},
                      [this](Status& status) { return static_cast<i32>(terminal.getTerminalModeCode(status)); });
    terminal.inputSource.committal = &sourceChoice;
  }
  void buildInputExpressions(u32 streamPrimitiveID, u32& byteOffset, Status& status) override {
    constexpr f64 weight = 0.00038070678710937504;  // volts a code
    placeSample(streamPrimitiveID, byteOffset, nQXMSEL200::kUnsigned16, caps->input->sampleWidth, status);
    scaleLinearly(weight, -0x1p15 * weight, status);
  }

 private:
  void registerAttributes(Status& status) override { initZaphelCalAIChannelAttributeRanges(map, status); }

  tLiveChoice sourceChoice;
};

struct tZaphelCalibrationPath {
  struct Base : tStreamedInputDeviceExpert<tPXIe_QVBaseDeviceExpert> {
    Base() : tStreamedInputDeviceExpert(6, "nOSTRAX100::tZaphelCalAITimingExpert") {}
    std::span<const i32> getAttributeOrder() override { return kInputDeviceAttributes; }
    const tControlOrder& getControlOrder() override { return controlOrder::kSampled; }
  };
  using Channel = tZaphelCalAIChannelExpert;
  using Settings = nOSTRA100::tZaphelChannelConfigSettings;  // of the outputs: this path adds none
  static constexpr const tRangeTable &deviceRanges = initZaphelCalAIDeviceAttributeRanges,
                                     &timingRanges = initZaphelCalAITimingAttributeRanges;
};

class tZaphelCalAIDeviceExpert : public tFamilyDeviceExpert<tZaphelCalibrationPath> {
 public:
  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& configuration,
                                      Status& status) override {
    auto* created = tFamilyDeviceExpert::createChannelExpert(name, configuration, status);
    auto* channel = dynamic_cast<tZaphelCalAIChannelExpert*>(created);
    if (channel) channel->followEngine(timing->getTimingControllerID(status));
    return created;
  }

 protected:
  void registerAttributes(Status& status) override { map.registerAttribute(onboardBufferSize, status); }
  void fillEntry(tZaphelCalAIChannelExpert& channel, Status& status) override {
    channel.commit(status);
    const u32 source = channel.getTerminalSubExpert()->getTerminalModeCode(status);
    dynamic_cast<tZaphelCalAITimingExpert&>(*timing).setSource(source);
  }
  void fillTimed(Status&) override {}
  void commitRecords(Status&) override {}

 private:
  tAttribute<u64> onboardBufferSize{attribute::inputOnboardBufferSize};
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tZaphelCalAITimingExpert>("nOSTRAX100::tZaphelCalAITimingExpert"),
    registered<tZaphelCalAIChannelExpert>("nOSTRAX100::tZaphelCalAIChannelExpert"),
    registered<tZaphelCalAIDeviceExpert>("nOSTRAX100::tZaphelCalAIDeviceExpert"),
    registered<nOSTRA100::tZaphelCalAITimingEngineSettings>("nOSTRA100::tZaphelCalAITimingEngineSettings"),
};
}  // namespace
}  // namespace nOSTRAX100
