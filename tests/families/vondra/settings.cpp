// What a task on the module accepts, changes and refuses.
#include "platform/qxvdxfu/task/values.h"
#include "tests/families/vondra/fixture.h"

using namespace attribute;

namespace {
using tValue = std::variant<i32, u32, u64, f64, const char16_t*>;

class tSettings : public tMeasurement {
 protected:
  AttributeList find(i32 id) {  // of the timing, the device or its channels
    std::vector<nQXMEL200::iTimingExpert*> timing;
    std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
    task->getTimingExperts(timing, status);
    task->getDeviceExperts(devices, status);
    Status dropped;
    if (auto* found = timing.at(0)->getAttribute(id, dropped)) return {found};
    if (auto* found = devices.at(0)->getAttribute(id, dropped)) return {found};
    AttributeList ofChannels;
    getChannelAttributeList(*task, id, {}, ofChannels, status);
    return ofChannels;
  }
  void set(i32 id, const tValue& value) {
    using namespace nQXMEL200;
    const auto setAs = [&]<class A>(A* a, const auto& wanted) {
      if (a) a->setValueAndCommit(kUser, wanted, status);
      return a != nullptr;
    };
    for (iAttribute* found : find(id)) {
      const bool isSet = std::visit(
          [&]<class T>(const T& wanted) {
            if constexpr (!std::is_same_v<T, const char16_t*>) {
              return setAs(dynamic_cast<tAttribute<T>*>(found), wanted);
            } else {  // of a terminal or of a channel
              using tChannelName = tAttribute<Name, tChannelNameAttributeSerializationStrategy>;
              return setAs(dynamic_cast<tAttribute<Name>*>(found), Name(wanted)) ||
                     setAs(dynamic_cast<tChannelName*>(found), Name(wanted));
            }
          },
          value);
      EXPECT_TRUE(isSet) << id;
    }
  }
};
}  // namespace

TEST_F(tSettings, AcceptedChangedAndRefused) {
  struct tSetting {
    i32 id;
    tValue value;
  };
  const tSetting analogReference{referenceTriggerType, value::analogEdge}, ofB{referenceTriggerAnalogSource, u"b"},
      analogPause{pauseTriggerType, value::analogLevel}, whileB{pauseTriggerAnalogSource, u"b"},
      endless{sampleMode, value::continuous};
  const struct {
    std::vector<tSetting> settings;  // of a task with 100 samples at 1 kS/s from the channels a and b
    std::string result = "0";
    std::vector<std::pair<i32, f64>> coerced = {};
  } cases[]{
      {{}, "0", {{inputBufferSize, 100}, {maximumSampleClockRate, 250000}}},

      {{{sampleClockRate, 123456.7}}, "0", {{sampleClockRate, 100e6 / 810}}},
      {{{sampleClockDivisor, 500u}}, "0", {{sampleClockRate, 200000}}},
      {{{sampleClockRate, 250001.0}}, "-200332 [43] 4932 [83] 250001 [115] 250000"},
      {{{sampleClockRate, 1e9}}, "-200077 [43] 4932 [36] 1e+09 [115] 1e+07 [116] 2.2250738585072014e-308"},
      {{{timebaseSource, u"PFI2"}}, "-200132 [43] 4867 [25] 1e+08 [43] 4932 [25] 1000 [43] 6379 [25] -"},
      {{{referenceClockSource, u"PXI_Clk10"}}, "-89136 [43] 4886 [36] PXI_Clk10"},

      {{{samplesPerChannel, u64{1}}}, "-200077 [43] 4880 [36] 1 [115] 4294967295 [116] 2"},
      {{endless, {samplesPerChannel, u64{1}}}, "0", {{inputBufferSize, 1000}}},
      {{endless, {samplesPerChannel, u64{5000}}}, "0", {{inputBufferSize, 5000}}},
      {{endless, {sampleClockRate, 1e5}}, "0", {{inputBufferSize, 100000}}},
      {{endless, {inputBufferSize, u64{30}}}, "0", {{inputBufferSize, 30}}},
      {{{sampleTimingType, value::onDemand}, {inputBufferSize, u64{30}}},
       "-200217 (304) [166] 6252 [83] 30 | [166] 6177 [83] 10264"},

      {{{coupling, value::ac}}, "-200077 [43] 100 [36] 10045 [197] 10050"},
      {{{inputMaximum, 11.0}}, "-200077 [166] 6109 [36] 11 [152] -10 [153] 10 | [0] a"},
      {{{lowpassEnable, 1u}, {lowpassCutoffFrequency, 2e5}}, "-200857 [166] 6147 [36] 2e+05 [197] 10000, 1e+05 [0] a"},

      {{{startTriggerType, value::digitalEdge}, {startTriggerSource, u""}}, "-200797 [43] 5127"},
      {{{startTriggerDelay, 1.0}}, "-200333 [43] 6230 [83] 1 [116] 2"},
      {{{referenceTriggerType, value::digitalEdge}, {pretriggerSamples, 98u}}},
      {{{referenceTriggerType, value::digitalEdge}, {pretriggerSamples, 99u}},
       "-200213 [43] 5189 [83] 99 [43] 4880 [83] 100 [85] 2"},
      {{{referenceTriggerType, value::digitalEdge}, endless}, "-200358 [43] 5145 [83] 10150 [43] 4864 [83] 10123"},
      {{analogReference}, "-200265 [43] 5156 [83] APFI0 [42] a, b"},
      {{analogReference, ofB, {pretriggerSamples, 96u}, {referenceTriggerLevel, 3.3}}},
      {{analogReference, ofB, {pretriggerSamples, 97u}}, "-200213 [43] 5189 [83] 97 [43] 4880 [83] 100 [85] 4"},
      {{analogReference, ofB, {referenceTriggerLevel, 11.0}},
       "-200077 [43] 5154 [36] 11 [115] 9.999694814905242 [116] -10.000000000000004 [0] b"},
      {{{referenceTriggerType, value::analogWindow}, {referenceTriggerWindowSource, u"b"}},
       "-200082 [43] 5161 [83] 0 [43] 5160 [83] 0"},
      {{endless, analogPause, whileB, {pauseTriggerLevel, 2.0}}, "-200265 [42]  [43] 4976 [83] b"},
      {{endless,
        {pauseTriggerType, value::analogWindow},
        {pauseTriggerWindowSource, u"a"},
        {pauseTriggerWindowTop, 2.0}},
       "-200265 [42]  [43] 4979 [83] a"},
      {{{pauseTriggerType, value::digitalLevel}, {sampleTimingType, value::onDemand}},
       "-200262 [166] 4966 [83] 10152 | [166] 4935 [83] 10390"},
  };
  for (const auto& c : cases) {
    create(u"ai0", u"a");
    addChannels(u"ai1", u"b");
    setClock(1000, value::finite, 100);
    for (const auto& [id, value] : c.settings) set(id, value);
    task->commit(status);
    EXPECT_EQ(describe(status), c.result);
    status.clear();
    for (const auto& [id, value] : c.coerced) EXPECT_DOUBLE_EQ(numberOf(find(id).at(0), -1), value) << id;
    destroy();
  }
}
