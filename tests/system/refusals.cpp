// What a user reads when a module cannot do what a task asks for: attribute, value and limits.
#include "tests/system/fixture.h"

using namespace attribute;

namespace {
void setBuffer(tHostTask& task, u64 samples, Status& status) {
  std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
  task->getDeviceExperts(devices, status);
  auto& size = dynamic_cast<nQXMEL200::tAttribute<u64>&>(*devices.at(0)->getAttribute(inputBufferSize, status));
  size.setValueAndCommit(nQXMEL200::kUser, samples, status);
}

void setAnalogTrigger(tHostTask& task, const Name& channel, f64 level, Status& status) {
  using tChannelAttribute = nQXMEL200::tAttribute<Name, nQXMEL200::tChannelNameAttributeSerializationStrategy>;
  task.setTiming(referenceTriggerType, value::analogEdge, status);
  task.setTiming(referenceTriggerLevel, level, status);
  nQXMSAI100::AttributeList found;
  getTimingAttributePtrList(*task.operator->(), {}, referenceTriggerAnalogSource, found, status);
  dynamic_cast<tChannelAttribute&>(*found.at(0)).setValueAndCommit(nQXMEL200::kUser, channel, status);
}

// Before an attribute stands 43 or 166, before its value 36 or 83, before the upper limit 115 or 153, before the lower
// one 116 or 152, before the values that it may have 197, before the channel 0.
const struct {
  void (*ask)(tHostTask&, Status&);
  const char* told;
} kCases[] = {
    {[](tHostTask& task, Status& status) { task.setChannel(inputMaximum, 20.0, status); },
     "-200077 [166] 6109 [36] 20 [152] -10 [153] 10 [0] Dev1/ai0"},
    {[](tHostTask& task, Status& status) { task.setChannel(inputMaximum, -6.0, status); },
     "-200082 [43] 6110 [83] -5 [43] 6109 [83] -6 [0] Dev1/ai0"},
    {[](tHostTask& task, Status& status) { task.setChannel(coupling, 10045, status); },
     "-200077 [43] 100 [36] 10045 [197] 10050"},
    {[](tHostTask& task, Status& status) { task.setChannel(inputTerminalConfiguration, 10083, status); },
     "-200077 [43] 4247 [36] 10083 [197] 10106"},
    {[](tHostTask& task, Status& status) { task.setTiming(sampleClockRate, 2e7, status); },
     "-200077 [43] 4932 [36] 2e+07 [115] 1e+07 [116] 2.2250738585072014e-308"},
    {[](tHostTask& task, Status& status) { task.setTiming(sampleMode, 7, status); },
     "-200077 [43] 4864 [36] 7 [197] 10178, 12522, 10123"},
    {[](tHostTask& task, Status& status) { task.setTiming(samplesPerChannel, u64{1}, status); },
     "-200077 [43] 4880 [36] 1 [115] 4294967295 [116] 2"},
    {[](tHostTask& task, Status& status) { task.setTiming(samplesPerChannel, u64{4294967300}, status); },
     "-200077 [43] 4880 [36] 4294967300 [115] 4294967295 [116] 2"},
    {[](tHostTask& task, Status& status) { setBuffer(task, 1000, status), task.setTiming(sampleMode, 12522, status); },
     "-200690 (304) [166] 4935 [83] 12522 [166] 6252 [83] 1000"},
    {[](tHostTask& task, Status& status) { task.setTiming(startTriggerType, value::analogEdge, status); },
     "-200077 [43] 5011 [36] 10099 [197] 10150, 10230"},
    {[](tHostTask& task, Status& status) {
       task.setTiming(startTriggerType, value::digitalEdge, status);
       task.setTiming(sampleTimingType, value::onDemand, status);
     },
     "-200262 [166] 5011 [83] 10150 [166] 4935 [83] 10390"},
    {[](tHostTask& task, Status& status) { setAnalogTrigger(task, u"Dev1/ai5", 0, status); },
     "-200265 [43] 5156 [83] Dev1/ai5 [42] Dev1/ai0, Dev1/ai1"},
    {[](tHostTask& task, Status& status) { setAnalogTrigger(task, u"Dev1/ai1", 11, status); },
     "-200077 [43] 5154 [36] 11 [115] 4.999847407452621 [116] -5.000000000000002 [0] Dev1/ai1"},
    {[](tHostTask& task, Status& status) {
       task.setTiming(referenceTriggerType, value::digitalEdge, status);
       task.setTiming(pretriggerSamples, 99u, status);
     },
     "-200213 [43] 5189 [83] 99 [43] 4880 [83] 100 [85] 2"},
    {[](tHostTask& task, Status& status) {
       task.setTiming(referenceTriggerType, value::digitalEdge, status);
       task.setTiming(samplesPerChannel, u64{4294967299}, status);
     },
     "-200575 [43] 5189 [83] 2 [205] 4294967295 [43] 4880 [83] 4294967299 [153] 4294967297"},
    {[](tHostTask& task, Status& status) {
       task.setTiming(referenceTriggerType, value::digitalEdge, status);
       task.setTiming(sampleMode, value::continuous, status);
     },
     "-200358 [43] 5145 [83] 10150 [43] 4864 [83] 10123"},
};
}  // namespace

TEST(Refusals, NameWhatIsInTheWay) {
  const tPlugged module("PXIe-R812");
  for (const auto& [ask, told] : kCases) {
    Status status;
    tHostTask task(u"Dev1/ai0:1", value::analogInput, status);
    task.setChannel(inputMinimum, -5.0, status);
    task.setChannel(inputMaximum, 5.0, status);
    task.setSampleClock(value::finite, 1000, 100, status);
    ASSERT_EQ(status.code, 0);
    ask(task, status);
    task->commit(status);
    EXPECT_EQ(describe(status), told);
  }
}
