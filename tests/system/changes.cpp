// A task whose settings have changed tells its modules and its user what a new task with these settings does.
#include <deque>
#include <set>
#include <variant>

#include "platform/qxmxdfu/runtime.h"
#include "tests/system/fixture.h"

using namespace attribute;
using namespace nQXMEL200;

namespace {
enum eHow : u8 { everywhere, onFirstChannel, onLastChannel, backToDefault };
struct tSetting {
  i32 id;
  std::variant<i32, u32, u64, f64, const char16_t*> value;
  eHow how = everywhere;
};
using tSettings = std::vector<tSetting>;

const tSetting clock{sampleTimingType, value::sampleClock}, endless{sampleMode, value::continuous},
    singlePoint{sampleMode, value::hardwareTimedSinglePoint}, startEdge{startTriggerType, value::digitalEdge};

// Changes of inputs whose clock the timing chip divides, behind those that only one model has.
std::vector<tSettings> inputChanges(std::vector<tSettings> all) {
  all.insert(all.end(), {{},
                         {clock, startEdge, {startTriggerSource, u"PFI1"}, {startTriggerDelay, 10.0}},
                         {clock, {referenceTriggerType, value::digitalEdge}, {pretriggerSamples, 98u}},
                         {clock, endless, {pauseTriggerType, value::digitalLevel}},
                         {clock, {referenceClockSource, u"PXIe_Clk100"}, {syncPulseMode, value::syncPulseDriver}},
                         {startEdge}});
  return all;
}

// Of settings that the channels of a device share. One channel alone can't differ.
const std::vector<tSettings> sharedChanges = {
    {clock},
    {clock, {inputTransferMechanism, value::dma}},
    {clock, {inputTransferMechanism, value::dma, backToDefault}},
    {clock, {inputTransferMechanism, value::dma, onLastChannel}},
    {clock, {inputTransferMechanism, value::onDemandTransfer, onLastChannel}},
    {clock, {inputMemoryMapped, 1u, backToDefault}},
    {clock, {inputMemoryMapped, 1u, onLastChannel}},
};

const std::vector<tSettings> sharedOutputChanges = {
    {},
    {clock},
    {clock, {outputBufferSize, u64{100}}},
    {{outputBufferSize, u64{0}}},
    {clock, {outputMemoryMapped, 0u, onFirstChannel}},
    {clock, {outputTransferMechanism, value::dma, onLastChannel}},
    {clock, {outputTransferCondition, value::whenEmpty, onLastChannel}},
    {clock, {outputMemoryMapped, 1u}},
    {clock, {outputMemoryMapped, 1u, onLastChannel}},
};

// Changes of outputs with delta-sigma converters. The engine is another one that the model has.
std::vector<tSettings> outputChanges(u32 engine) {
  return {
      {},
      {clock, {sampleClockRate, 2e4}, {outputMinimum, -0.1}, {outputMaximum, 0.1}},
      {clock, endless, {outputMaximum, 5.0}, {idleOutputBehavior, value::off}},
      {clock, {dacRangeHigh, 3.0}, {outputTerminalConfiguration, value::pseudoDifferential}},
      {clock, {outputGain, 0.0}},
      {clock, {outputBufferSize, u64{100}}, {regenerationMode, value::forbidRegeneration}},
      {clock, {useOnlyOnboardMemory, 1u}, {outputBufferSize, u64{100}}, {outputOnboardBufferSize, u64{200}}},
      {clock, {bypassResampler, 1u}},
      {clock, {outputDelayUnits, value::seconds}, {outputExtraDelay, 1e-3}},
      {clock, {additionalEngineDelay, 1e-3}, {commonEngineDelay, 0.5}},
      {clock, {useUserTuningWord, 1u}, {userTuningWord, 20000000u}},
      {clock, {timingEngine, engine}, {syncPulseMode, value::syncPulseDriver}, {referenceClockSource, u"PXIe_Clk100"}},
      {clock, startEdge, {startTriggerSource, u"PFI1"}, {retrigger, 1u}},
      {clock, {outputMaximum, 17.0}},
      {clock, {sampleClockRate, 1e6}},
      {clock, {outputBufferSize, u64{0}}}};
}

struct tCase {
  std::vector<std::string_view> models;  // of Dev1 and Dev2
  const char16_t* channels;
  i32 type;
  tSettings limits;
  std::vector<tSettings> all;  // some are refused
  i32 measured = value::voltage;
} const kCases[] = {
    {{"PXIe-R812"},
     u"Dev1/ai3, Dev1/ai0",
     value::analogInput,
     {{inputMinimum, -10.0}, {inputMaximum, 10.0}},
     {{},
      {clock},
      {clock, {sampleClockSource, u"PFI0"}},
      {clock, endless, {sampleClockRate, 1e5}},
      {clock, singlePoint, {sampleClockRate, 100.0}},
      {clock, singlePoint, {inputWaitMode, value::poll}},
      {clock, {inputTransferMechanism, value::onDemandTransfer}, {samplesPerChannel, u64{50}}},
      {clock, {sampleClockDivisor, 500u}, {inputBufferSize, u64{30}}},
      {clock, {sampleClockDivisor, 500u}, {sampleClockSource, u"PFI0"}},
      {clock, {timebaseSource, u"PFI2"}, {timebaseRate, 1e6}},
      {clock, startEdge, {startTriggerSource, u"PFI1"}, {startTriggerDelay, 10.0}, {retrigger, 1u}},
      {clock, {referenceTriggerType, value::digitalEdge}, {pretriggerSamples, 98u}},
      {clock,
       {referenceTriggerType, value::analogEdge},
       {referenceTriggerAnalogSource, u"Dev1/ai0"},
       {referenceTriggerLevel, 1.5}},
      {clock, endless, {pauseTriggerType, value::digitalLevel}},
      {clock, {inputMinimum, -1.0}, {inputMaximum, 1.0}, {lowpassEnable, 1u}},
      {clock, {referenceClockSource, u"PXIe_Clk100"}, {syncPulseMode, value::syncPulseDriver}},
      {clock, {sampleClockRate, 300000.0}},
      {clock, {inputMaximum, 11.0}},
      {startEdge}}},
    {{"PXIe-R821"},
     u"Dev1/ai3, Dev1/ai0",
     value::analogInput,
     {{inputMinimum, -10.0}, {inputMaximum, 10.0}},
     inputChanges({{clock},
                   {clock, endless, {sampleClockRate, 1e5}},
                   {clock, singlePoint, {sampleClockRate, 100.0}},
                   {clock, {autoZeroMode, value::once}},
                   {clock, {autoZeroMode, value::everySample}},
                   {clock, {combinedInputs, 1u}},
                   {clock, {inputMinimum, -1.0}, {inputMaximum, 1.0}},
                   {clock, {sampleClockDivisor, 5000u}, {sampleClockSource, u"PFI0"}},
                   {clock, {timebaseSource, u"PFI2"}, {timebaseRate, 1e6}},
                   {clock, {sampleClockRate, 1.5e6}}})},
    {{"PXIe-R869"},
     u"Dev1/ai3, Dev1/ai0",
     value::analogInput,
     {{inputMinimum, -0.05}, {inputMaximum, 0.05}},
     inputChanges({{clock},
                   {clock, endless, {sampleClockRate, 10.0}},
                   {clock, singlePoint, {sampleClockRate, 5.0}},
                   {clock, {autoZeroMode, value::none}},
                   {clock, {autoZeroMode, value::once}},
                   {clock, {converterMode, value::longestConversion}, {sampleClockRate, 1.0}},
                   {clock, {detectionEnable, 0u}},
                   {clock, {sampleClockDivisor, 50000000u}, {sampleClockSource, u"PFI0"}},
                   {clock, {converterMode, value::longestConversion}, {sampleClockRate, 50.0}}})},
    {{"PXIe-R838"},
     u"Dev1/ao3, Dev1/ao0",
     value::analogOutput,
     {{outputMinimum, 0.0}, {outputMaximum, 10.0}},
     {{},
      {clock, singlePoint, {outputMemoryMapped, 1u}},
      {{hardwareTimedOnDemand, 1u}},
      {{hardwareTimedOnDemand, 1u}, {startTriggerDelayUnits, value::seconds}},
      {{outputType, value::current}, {outputMinimum, 0.0}, {outputMaximum, 0.01}, {idleOutputBehavior, value::off}},
      {clock, {sampleClockRate, 2e4}},
      {clock, {sampleClockRate, 0.01}},
      {clock, {outputBufferSize, u64{100}}},
      {clock, endless, {outputTransferMechanism, value::dma}, {regenerationMode, value::forbidRegeneration}},
      {clock, endless, {useOnlyOnboardMemory, 1u}, {outputBufferSize, u64{100}}, {outputOnboardBufferSize, u64{200}}},
      {clock, singlePoint, {sampleClockWaitMode, value::poll}},
      {clock, startEdge, {startTriggerSource, u"PFI1"}, {startTriggerDelay, 10.0}, {retrigger, 1u}},
      {clock, {pauseTriggerType, value::digitalLevel}, {sampleClockSource, u"PFI0"}},
      {clock, {referenceClockSource, u"PXI_Clk10"}, {syncPulseMode, value::syncPulseDriver}},
      {{outputBufferSize, u64{100}}},
      {clock, {outputMaximum, 17.0}},
      {startEdge}}},
    {{"PXIe-R571"},
     u"Dev1/ao1, Dev1/ao0",
     value::analogOutput,
     {{outputMinimum, -1.0}, {outputMaximum, 1.0}},
     outputChanges(1u)},
    {{"PXIe-R574"},
     u"Dev1/ao1, Dev1/ao0",
     value::analogOutput,
     {{outputMinimum, -1.0}, {outputMaximum, 1.0}},
     outputChanges(3u)},
    {{"PXIe-R574"},
     u"Dev1/ao1, Dev1/ao0",
     value::analogOutput,
     {},
     {{},
      {{functionAmplitude, 0.5}, {functionFrequency, 20.0}},
      {{functionOffset, -0.5}, {functionPhase, 90.0}, {outputImpedance, 600.0}},
      {{outputMaximum, 4.0}},
      {{dacRangeLow, -1.0}, {dacRangeHigh, 1.0}},
      {{idleOutputBehavior, value::off}}},
     value::functionGenerator},
    {{"PXIe-R572", "PXIe-R594"},
     u"Dev1/ai0, Dev2/ai0",
     value::analogInput,
     {{inputMinimum, -1.0}, {inputMaximum, 1.0}},
     {{clock},
      {clock, endless, {sampleClockRate, 2e4}},
      {clock,
       {referenceTriggerType, value::digitalEdge},
       {referenceTriggerSource, u"/Dev2/PFI1"},
       {pretriggerSamples, 30u}},
      {clock, {referenceTriggerType, value::analogEdge}, {referenceTriggerAnalogSource, u"Dev2/ai0"}},
      {clock,
       startEdge,
       {startTriggerSource, u"PXI_Trig1"},
       {syncPulseMode, value::syncPulseReceiver},
       {syncPulseSource, u"PXI_Trig2"}},
      {clock, {timingEngine, 0u}},
      {clock, {coupling, value::ac}},
      {clock, {additionalEngineDelay, 0.02}},
      {clock, {delayCompensation, 0u}},
      {clock, {syncPulseMode, value::syncPulseReceiver}}}},
};
const tSettings upTo1V = {{outputMinimum, -1.0}, {outputMaximum, 1.0}};
const tCase kShared[] = {
    {{"PXIe-R571"}, u"Dev1/ao1, Dev1/ao0", value::analogOutput, upTo1V, sharedOutputChanges},
    {{"PXIe-R838"},
     u"Dev1/ao3, Dev1/ao0",
     value::analogOutput,
     upTo1V,
     {{{outputTransferMechanism, value::onDemandTransfer, onLastChannel}},
      {clock, {outputBufferSize, u64{100}}},
      {clock, {outputBufferSize, u64{100}}, {outputMemoryMapped, 1u}},
      {clock, {outputTransferMechanism, value::dma, onLastChannel}},
      {clock, {outputMemoryMapped, 1u, onLastChannel}}}},
    {{"PXIe-R812"}, u"Dev1/ai3, Dev1/ai0", value::analogInput, {}, sharedChanges},
    {{"PXIe-R869"}, u"Dev1/ai3, Dev1/ai0", value::analogInput, {}, sharedChanges},
    {{"PXIe-R872"}, u"Dev1/ai3, Dev1/ai0", value::analogInput, {}, sharedChanges, value::resistance},
    {{"PXIe-R872"},
     u"Dev1/ai3, Dev1/ai0",
     value::analogInput,
     {},
     {{clock, {sampleClockRate, 50.0}}, {{converterMode, value::longestConversion, onFirstChannel}}},
     value::resistance},
    {{"PXIe-R814", "PXIe-R869"}, u"Dev2/ai0, Dev1/ai0:1", value::analogInput, {}, sharedChanges},
    {{"PXIe-R838"},
     u"Dev1/ao3, Dev1/ao0",
     value::analogOutput,
     {{outputMaximum, 1.0}, {outputTransferCondition, value::whenEmpty}},
     sharedOutputChanges},
    {{"PXIe-R571"}, u"Dev1/ao1, Dev1/ao0", value::analogOutput, {{outputMaximum, 1.0}}, sharedOutputChanges},
};

std::vector<iAttribute*> find(tHostTask& task, i32 id) {  // of the timing, the devices or their channels
  Status status;
  std::vector<iAttribute*> found;
  getTimingAttributePtrList(*task.operator->(), {}, id, found, status);
  std::vector<iDeviceExpertAccessor*> devices;
  task->getDeviceExperts(devices, status = {});
  for (iDeviceExpertAccessor* device : devices) {
    iAttribute* own = found.empty() ? device->getAttribute(id, status) : nullptr;
    if (own) found.push_back(own);
  }
  if (found.empty()) getChannelAttributeList(*task.operator->(), id, {}, found, status);
  return found;
}
std::vector<i32> findAll(tHostTask& task) {
  std::vector<i32> ids;
  for (i32 id = 1; id < 17000; ++id)
    if (!find(task, id).empty()) ids.push_back(id);
  return ids;
}

void change(tHostTask& task, const tSettings& settings, bool isSet, Status& status) {
  for (const tSetting& one : settings) {
    const bool isWanted = isSet && one.how != backToDefault;
    const auto apply = [&]<class A, class T>(A* found, const T& wanted) {
      if (found && isWanted) found->setValueAndCommit(kUser, wanted, status);
      if (found && !isWanted) found->resetToDefault(status);
    };
    const std::vector<iAttribute*> all = find(task, one.id);
    EXPECT_FALSE(all.empty()) << one.id;
    const std::span changed = one.how == onFirstChannel  ? std::span(all).first(1)
                              : one.how == onLastChannel ? std::span(all).last(1)
                                                         : all;
    for (iAttribute* found : changed) {
      std::visit(
          [&]<class T>(const T& wanted) {
            if constexpr (std::is_arithmetic_v<T>) return apply(dynamic_cast<tAttribute<T>*>(found), wanted);
            if constexpr (std::is_pointer_v<T>) {  // the name of a terminal or of a channel
              apply(dynamic_cast<tAttribute<Name>*>(found), wanted);
              apply(dynamic_cast<tAttribute<Name, tChannelNameAttributeSerializationStrategy>*>(found), wanted);
            }
          },
          one.value);
    }
  }
}

// Records refer to each other by numbers that count on from task to task. Here they begin where no setting reaches.
u32 reserveNumber() {
  Status status;
  auto* runtime = nQXMRL110::tRuntimeFactory::createRuntime("", status);
  u32 number = 0;
  while (number < 0x808080) number = runtime->reservePrimitiveID(status);
  nQXMRL110::tRuntimeFactory::destroyRuntime(runtime, status);
  return number;
}
std::string print(const std::vector<std::byte>& record, u32 firstNumber) {
  std::string text;
  u32 word = 0;
  for (const std::byte byte : record) {
    word = word << 8 | static_cast<u32>(byte);
    text += static_cast<char>(byte);
    if (word - firstNumber >= 1000) continue;
    text.replace(text.size() - 4, 4, "#" + std::to_string(word - firstNumber));
    word = 0xFFFFFFFF;  // its bytes belong to no other number
  }
  return text;
}

std::string printValue(iAttribute* found) {  // in force
  std::string text;
  const auto print = [&]<class A>(A* own) {
    if (!own) return;
    Status unknown;  // some are only known while the task runs
    own->_invokeRetrievalStrategy(unknown);
    text = tReportText::write(own->coerced);
  };
  print(dynamic_cast<tAttribute<i32>*>(found));
  print(dynamic_cast<tAttribute<u32>*>(found));
  print(dynamic_cast<tAttribute<u64>*>(found));
  print(dynamic_cast<tAttribute<f64>*>(found));
  print(dynamic_cast<tAttribute<Name>*>(found));
  constexpr std::string_view device = "/Dev1/";  // may stand before the name of a terminal
  return text.starts_with(device) ? text.substr(device.size()) : text;
}

struct tTold {
  std::string toModules;  // or why the task was not committed
  std::string toUser;     // the values in force
};
tTold commit(const tCase& test, const std::deque<tPlugged>& modules, std::span<const i32> ids, const tSettings* before,
             const tSettings& settings) {
  const u32 firstNumber = reserveNumber();
  for (const tPlugged& module : modules) module->traffic.clear();
  Status status, refused;
  tHostTask task(test.channels, test.type, status, test.measured);
  change(task, test.limits, true, status);
  if (before) {
    change(task, *before, true, status);
    task->commit(refused);
    task->uncommit(status);
    change(task, *before, false, status);
    change(task, test.limits, true, status);
  }
  change(task, settings, true, status);
  setAttributeStateNotVerified(*task.operator->(), status);
  EXPECT_EQ(status.code, 0) << test.models[0];

  const u64 start = modules::tTraffic().order;
  task->commit(status);
  std::string told = describe(status);
  if (status.isFatal()) return {told, {}};
  for (const auto& [terminal, source] : findSources()) told += "\n" + terminal + ": " + source;
  for (const tPlugged& module : modules) {
    std::map<std::string, std::string> records;  // the last one of each supervisor
    for (const modules::tTraffic& one : module->traffic)
      if (!one.number) records[one.receiver] = print(one.input, firstNumber);
    for (const modules::tTraffic& one : module->traffic) {
      const bool isQuestion = one.receiver == "driver" && one.input.empty();
      if (!one.number || one.order < start || isQuestion) continue;
      told += "\n" + one.receiver + " " + std::to_string(one.number) + ": " + records[one.receiver];
    }
  }
  std::string values;
  for (const i32 id : ids)
    for (iAttribute* found : find(task, id)) values += "\n" + std::to_string(id) + " = " + printValue(found);
  return {told, values};
}

// Makes each change after each other one, and tells in how many ways the modules were addressed.
size_t compare(const tCase& test) {
  std::deque<tPlugged> modules;
  for (const std::string_view model : test.models) modules.emplace_back(model, modules.empty() ? u"Dev1" : u"Dev2");
  Status status;
  tHostTask task(test.channels, test.type, status, test.measured);
  const std::vector<i32> ids = findAll(task);
  std::set<std::string> all;
  for (const tSettings& settings : test.all) {
    const tTold expected = commit(test, modules, ids, nullptr, settings);
    all.insert(expected.toModules);
    for (const tSettings& before : test.all) {
      const tTold told = commit(test, modules, ids, &before, settings);
      EXPECT_EQ(told.toModules, expected.toModules)
          << test.models[0] << ": " << &settings - test.all.data() << " after " << &before - test.all.data();
      EXPECT_EQ(told.toUser, expected.toUser)
          << test.models[0] << ": " << &settings - test.all.data() << " after " << &before - test.all.data();
    }
  }
  return all.size();
}
}  // namespace

TEST(Changes, LeaveNothingBehind) {
  for (const tCase& test : kCases) EXPECT_EQ(compare(test), test.all.size()) << test.models[0] << ": rows say the same";
}
TEST(Changes, OfSharedSettingsLeaveNothingBehind) {
  for (const tCase& test : kShared) compare(test);
}
