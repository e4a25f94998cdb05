#pragma once
// A component in small: experts for the inputs and outputs of simulated modules. They write down every call, like the
// supervisor that each device puts into the runtime.
#include <gtest/gtest.h>

#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxtolk3ru/dataTransfer.h"
#include "platform/qxvdxfu/settingsManager.h"
#include "platform/qxvdxfu/task.h"
#include "tests/platform/qxmxdfu/recorder.h"

using namespace nQXMEL200;
using namespace nQXMSAI100;

inline std::string narrow(const Wide& text) { return {text.begin(), text.end()}; }
inline void note(const std::string& entry, Status& status) {
  if (status.isFatal()) return;
  tRecorder::journal.push_back(entry);
  if (entry == tRecorder::failing) status.mergeCode(-1);
}
inline std::string takeJournal() {
  std::string text;
  for (const std::string& entry : std::exchange(tRecorder::journal, {})) text += (text.empty() ? "" : ", ") + entry;
  return text;
}

struct tAttributes : virtual iAttributeProvider {
  template <class T>
  tAttribute<T>& add(i32 id, const T& initial, iTaskFacade* owner) {
    auto attribute = std::make_unique<tAttribute<T>>(id);
    Status none;
    attribute->initializeValues(initial, none);
    attribute->owner = owner;
    auto& added = *attribute;
    all[id] = std::move(attribute);
    return added;
  }
  iAttribute* getAttribute(i32 id, Status&) override {
    const auto found = all.find(id);
    return found == all.end() ? nullptr : found->second.get();
  }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  std::map<i32, std::unique_ptr<iAttribute>> all;
};

struct tTestTiming : tAttributes, iTimingExpert {
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
};

class tTestChannel : public tAttributes,
                     public iChannelExpert,
                     public nQXMSEL200::iInputProviderExpert,
                     public nQXMSEL200::iOutputProviderExpert,
                     public iAttributeTransaction {
 public:
  tTestChannel(Wide name, bool isOutput, iTaskFacade& facade, const Wide& device, const Wide& physical)
      : name(std::move(name)), isOutput(isOutput), channels(dynamic_cast<iChannelTaskFacade&>(facade)) {
    add(isOutput ? attribute::outputType : attribute::inputMeasurementType, 0, &facade);
    add(attribute::inputTransferCondition, 10237, &facade);
    if (isOutput) {
      limits.setScaledLimits(-10, 10);
      limits.setCoercedScaledLimits(-10, 10);
      limits.setOutputPtr(&toCode);
      toCode.setScalingValues(1 / kOutputWeight, 0);
      toCode.setOutputPtr(&target);
      return;
    }
    linear.setInputPtr(&source);
    linear.setScalingValues(20 / 65534.0, 0);
    if (physical != u"ai3") return;  // measures its zero with every sample
    Status status;
    const Wide zero = u"_" + device + u"/_zero";
    channels.createChannel({zero, device, {u"_zero"}, {}}, this, status);
    difference.setMinuendPtr(&linear);
    difference.setSubtrahendPtr(&dynamic_cast<tTestChannel*>(channels.getChannelExpert(zero, status))->linear);
    hidden = zero;
  }
  ~tTestChannel() override { dropZero(); }
  void dropZero() {
    Status status;
    if (!hidden.empty()) channels.removeChannel(hidden, this, status);
    hidden.clear();
  }

  iAttribute* getAttribute(i32 id, Status& s) override { return tAttributes::getAttribute(id, s); }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void setParent(iChannelExpert*, Status& status) override { note(narrow(name) + " parent", status); }
  Object* getInterfaceOrAskProvider(const Class& type, Status&) override {
    using namespace nQXORB100;
    if (type == classOf<nQXMSEL200::iInputProviderExpert>()) return isOutput ? nullptr : this;
    if (type == classOf<nQXMSEL200::iOutputProviderExpert>()) return isOutput ? this : nullptr;
    return type == classOf<iAttributeTransaction>() && name.ends_with(u"ai1") ? this : nullptr;
  }
  Object* getInterfaceOrAskParent(const Class&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
  const nQXMSEL200::iInputExpression* getInputExpressions(u32&, Status&) override {
    return hidden.empty() ? static_cast<nQXMSEL200::iInputExpression*>(&linear) : &difference;
  }
  const nQXMSEL200::iOutputExpression* getOutputExpressions(u32&, Status&) override { return &limits; }
  void beginTransaction(i32, Status& status) override { note("begin", status); }
  void endTransaction(i32, Status& status) override { note("end", status); }

  void place(u32 stream, u32 offset) {
    nQXMSEL200::tDataSpecification& sample = isOutput ? static_cast<nQXMSEL200::tDataSpecification&>(target) : source;
    sample.setStream(stream), sample.setByteOffset(offset);
    sample.setDataType(isOutput ? nQXMSEL200::kSigned32 : nQXMSEL200::kSigned16);
  }

  static constexpr f64 kOutputWeight = 20 / 16777216.0 * 1.1778 / 32;  // volts a code
  const Wide name;

 private:
  const bool isOutput;
  iChannelTaskFacade& channels;
  Wide hidden;
  nQXMSEL200::tInputDataSpecification source;
  nQXMSEL200::tInputLinearScaleExpression linear;
  nQXMSEL200::tInputSubtractExpression difference;
  nQXMSEL200::tOutputDataSpecification target;
  nQXMSEL200::tOutputLinearScaleExpression toCode;
  nQXMSEL200::tOutputLimitVerifyingExpression limits;
};

class tTestDevice : public virtual iDeviceExpert,
                    public virtual iControlProviderExpert,
                    public virtual nQXMSEL200::iTerminalProviderExpert,
                    public virtual iSupportedSyncStrategies {
 public:
  explicit tTestDevice(bool isOutput) : isOutput(isOutput) {}
  ~tTestDevice() override { tRecorder::journal.push_back(name + " gone"); }

  void initialize(iTaskFacade* given, nQXMHWCF100::tDeviceObjectRef object, Status& status) override {
    facade = given;
    Guid id;
    object->getGUID(id);
    nQXMHWCF100::tDeviceConfiguration().getDeviceIdentifier(id, wideName, status);
    name = narrow(wideName);
    namespace factory = nQXTOLK3X100;
    if (isOutput) {
      transfer.reset(factory::tDataTransferSubExpertFactory::createOutputDataTransferSubExpert(2, status));
    } else {
      transfer.reset(factory::tDataTransferSubExpertFactory::createInputDataTransferSubExpert(2, status));
    }
    transfer->initialize(facade, id, 0, 0, 0, status);
    recorder.bind(*facade, eEnvironment::hostProcess, "test::tRecorder", status);
    recorder.record.name = name;
    recorder.record.device = id;
    timing.add(attribute::sampleTimingType, value::sampleClock, facade);
    timing.add(attribute::sampleMode, value::finite, facade);
    timing.add(attribute::sampleClockRate, 1000.0, facade);
    timing.add(attribute::samplesPerChannel, u64{10}, facade);
    note(name + " initialize", status);
  }
  void setParentDeviceExpert(iDeviceExpert*, Status&) override {}
  void addChildDeviceExpert(iDeviceExpert*, Status& status) override { note(name + " child", status); }
  iChannelExpert* createChannelExpert(const Wide& channel, const tPhysicalChannelConfigurationItr& configuration,
                                      Status& status) override {
    const Wide physical = configuration.getPhysicalChannelConfigurationRef().getPhysicalChannelNameVtrRef()[0];
    note(narrow(channel) + " create", status);
    if (status.isFatal()) return nullptr;
    auto made = std::make_unique<tTestChannel>(channel, isOutput, *facade, wideName, physical);
    return channels.emplace_back(std::move(made)).get();
  }
  void deleteChannelExpert(const Wide& channel, Status& status) override {
    note(narrow(channel) + " delete", status);
    std::erase_if(channels, [&](const auto& own) { return own->name == channel; });
  }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
  void updateChannelExperts(Status& status) override { note(name + " update", status); }
  void prepare(Status& status) override { note(name + " prepare", status); }
  void commit(Status& status) override {
    note(name + " settle", status);
    const auto number = [&](i32 id) {
      auto* found = timing.getAttribute(id, status);
      if (auto* samples = dynamic_cast<tAttribute<u64>*>(found)) return static_cast<i32>(samples->coerced);
      return dynamic_cast<tAttribute<i32>&>(*found).coerced;
    };
    const bool isOnDemand = number(attribute::sampleTimingType) == value::onDemand;
    const u32 width = isOutput ? 4 : 2;
    transfer->setSampleMode(isOnDemand ? value::continuous : number(attribute::sampleMode));
    transfer->setSamplesPerChannel(static_cast<u64>(number(attribute::samplesPerChannel)));
    transfer->setBytesPerScan(static_cast<u32>(channels.size()) * width);
    for (u32 i = 0; i < channels.size(); ++i) channels[i]->place(transfer->getStreamPrimitiveID(), i * width);
    transfer->commit(status);
    recorder.commit(status);
  }

  Object* getInterface(const Class& type, Status&) override {
    using namespace nQXORB100;
    if (type == classOf<iTimingExpert>()) return &timing;
    const Class own[]{classOf<iControlProviderExpert>(), classOf<nQXMSEL200::iTerminalProviderExpert>(),
                      classOf<iSupportedSyncStrategies>()};
    return std::find(std::begin(own), std::end(own), type) == std::end(own) ? nullptr : this;
  }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  iAttribute* getAttribute(i32, Status&) override { return nullptr; }

  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    recorder.addOperation(list, action::commit, status);
    transfer->addCommitControlOperations(list, status);
  }
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override {
    recorder.addOperation(list, action::start, status);
    transfer->addStartControlOperations(list, status);
  }
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override {
    transfer->addStopControlOperations(list, status);
    recorder.addOperation(list, action::stop, status);
  }
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    transfer->addUncommitControlOperations(list, status);
    recorder.addOperation(list, action::uncommit, status);
  }
  void addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag, Status& status) override {
    dynamic_cast<nQXMSEL200::iTerminalProviderExpert&>(*transfer).addTerminals(list, flag, status);
  }
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override {
    for (const char* strategy : {"test::tMissing", "test::tUnwilling", "test::tStrategy"})
      list.addItem(strategy, status);
  }

 private:
  const bool isOutput;
  iTaskFacade* facade = nullptr;
  Wide wideName;
  std::string name;
  tTestTiming timing;
  std::vector<std::unique_ptr<tTestChannel>> channels;
  std::unique_ptr<nQXTOLK3X100::iDataTransferSubExpert> transfer;
  tSettingsManager<tRecord> recorder;
};
struct tTestInputs : tTestDevice {
  tTestInputs() : tTestDevice(false) {}
};
struct tTestOutputs : tTestDevice {
  tTestOutputs() : tTestDevice(true) {}
};

struct tTestSupplier : nQXMHWCF100::iPhysicalChannelSupplier {
  void supplyPhysicalChannels(const Guid& device, std::vector<nQXMHWCF100::tPhysicalChannelInfo>& out,
                              nQXMHWCF100::tMHWConfiguration&, Status&) override {
    for (const Wide name : {u"ai0", u"ai1", u"ai2", u"ai3", u"ao0", u"ao1", u"_ctr3"}) {
      auto& channel = out.emplace_back();
      channel.name = name, channel.deviceGUID = device;
      channel.deviceExpertClass = name[1] == u'i'   ? "test::tInputs"
                                  : name[1] == u'o' ? "test::tOutputs"
                                                    : "nQXTOLK3X100::tCounterDeviceExpert";
    }
  }
};

class tTasks : public testing::Test {  // inputs on Dev1 and Dev2, outputs on Dev3
 protected:
  tTasks() {
    tRecorder::journal.clear(), tRecorder::failing.clear();
    for (const auto& module : modules) modules::plugIn(module);
  }
  ~tTasks() override {
    for (tTask* task : tasks) destroy(task);
    EXPECT_EQ(status.code, 0);
    for (const auto& module : modules) modules::unplug(module->getGUID());
  }
  tTask& create(const Wide& channels, i32 channelType = value::analogInput) {
    tTask* task = nullptr;
    MAPICreateTask(task, {}, {}, {}, nullptr, {}, status);
    tasks.push_back(task);
    add(*task, channels, channelType);
    return *task;
  }
  void add(tTask& task, const Wide& channels, i32 channelType = value::analogInput) {
    created.clear();
    MAPICreateChannel(task, {}, channels, value::voltage, channelType, 0, {}, created, status);
  }
  void destroy(tTask* task) {
    MAPIDestroyTask(task, nullptr, status);
    std::erase(tasks, task);
  }
  template <class T>
  void setTiming(tTask& task, i32 id, T value) {
    AttributeList list;
    getTimingAttributePtrList(task, {}, id, list, status);
    for (auto* attribute : list) dynamic_cast<tAttribute<T>&>(*attribute).setValueAndCommit(kUser, value, status);
    setAttributeStateNotVerified(task, status);
  }
  std::vector<f64> read(tTask& task, u32 samples, size_t channels = 1, u32 autoStart = 1) {
    std::vector<f64> values(samples * channels);
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(values.data(), samples);
    u64 count = 0;
    task.getReader()->read(autoStart, samples, strategy, count, 0, status);
    values.resize(count * channels);
    return values;
  }
  u64 write(tTask& task, std::vector<f64> samples, u32 autoStart = 1) {
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samples.size());
    u64 count = 0;
    task.getWriter()->write(autoStart, static_cast<u32>(samples.size()), strategy, count, status);
    return count;
  }
  u32 stateOf(tTask& task) {
    u32 state = 0;
    MAPIGetTaskState(task, state, status);
    return state;
  }
  i32 takeCode() { return std::exchange(status, {}).code; }

  Status status;
  std::vector<Wide> created;
  std::shared_ptr<modules::tModule> modules[3]{std::make_shared<modules::tModule>("PXIe-R812", u"Dev1"),
                                               std::make_shared<modules::tModule>("PXIe-R812", u"Dev2"),
                                               std::make_shared<modules::tModule>("PXIe-R574", u"Dev3")};

 private:
  std::vector<tTask*> tasks;
};
