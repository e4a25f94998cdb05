// What a task on the module accepts, changes and refuses.
#include "platform/qxvdxfu/task/values.h"
#include "tests/families/measurement.h"

using namespace attribute;

namespace {
using tValue = std::variant<i32, u32, u64, f64, const char16_t*>;

// A configured task that a test builds as a local object, one for each case, so that no setting of
// one case reaches the next.
struct tSettings : tMeasurement {
  // The cases below build on these values: the names a and b turn up as trigger sources and in the
  // expected reports, and the pretrigger and buffer cases count on the 100 samples at 1 kS/s.
  tSettings() : tMeasurement("PXIe-R812", true) {
    add(u"ai0", value::voltage, u"a");
    add(u"ai1", value::voltage, u"b");
    setClock(1000, 100);
  }
  // Looks an id up in three places and stops at the first that has it: the first timing expert,
  // the first device expert, then the channels. The timing and the device give a list of one, the
  // channels may give several attributes.
  nQXMSAI100::AttributeList find(i32 id) {  // of the timing, the device or its channels
    std::vector<nQXMEL200::iTimingExpert*> timing;
    std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
    task->getTimingExperts(timing, status);
    task->getDeviceExperts(devices, status);
    // A miss in one place is normal here. Its error goes into dropped, because status is what the
    // test later compares with the expected report.
    Status dropped;
    if (auto* found = timing.at(0)->getAttribute(id, dropped)) return {found};
    if (auto* found = devices.at(0)->getAttribute(id, dropped)) return {found};
    nQXMSAI100::AttributeList ofChannels;
    getChannelAttributeList(*task, id, {}, ofChannels, status);
    return ofChannels;
  }
  // Writes a value to each attribute that find returns, so a channel setting such as inputMaximum
  // is not limited to one channel. Whether the value is acceptable shows in status, not in a
  // return value.
  void set(i32 id, const tValue& value) {
    using namespace nQXMEL200;
    // Tells whether the attribute is of the type A, not whether it took the value. A failed
    // dynamic_cast arrives here as null and gives false; a refused value still gives true and
    // leaves its error in status.
    const auto setAs = [&]<class A>(A* a, const auto& wanted) {
      if (a) a->setValueAndCommit(kUser, wanted, status);
      return a != nullptr;
    };
    for (iAttribute* found : find(id)) {
      const bool isSet = std::visit(
          [&]<class T>(const T& wanted) {
            // The alternative held by the variant picks the attribute type, with no conversion
            // between number types. That is why the table writes 500u for a divisor and u64{1} for
            // a number of samples: a plain 500 would be an i32 and the cast to tAttribute<i32>
            // would find nothing.
            if constexpr (!std::is_same_v<T, const char16_t*>) {
              return setAs(dynamic_cast<tAttribute<T>*>(found), wanted);
            } else {  // of a terminal or of a channel
              using tChannelName = tAttribute<Name, tChannelNameAttributeSerializationStrategy>;
              // Names come in two attribute types that differ in how they are serialized. The
              // second cast is tried when the first fails, so a case can write u"b" or u"PFI2"
              // without knowing which one it meets.
              return setAs(dynamic_cast<tAttribute<Name>*>(found), Name(wanted)) ||
                     setAs(dynamic_cast<tChannelName*>(found), Name(wanted));
            }
          },
          value);
      // Fails on a table entry whose literal has the wrong type, which would otherwise leave the
      // attribute unchanged and the case without meaning.
      EXPECT_TRUE(isSet) << id;
    }
  }
};
}  // namespace

TEST(IsolatedSettings, AcceptedChangedAndRefused) {
  // One step of a case. The steps are applied in the order in which they are listed.
  struct tSetting {
    i32 id;
    tValue value;
  };
  // Steps that several cases share. analogReference sets the type alone, and the source then stays
  // at APFI0, which is refused because it is neither a nor b. Cases that need a working reference
  // trigger therefore add ofB or name a source themselves.
  const tSetting analogReference{referenceTriggerType, value::analogEdge}, ofB{referenceTriggerAnalogSource, u"b"},
      analogPause{pauseTriggerType, value::analogLevel}, whileB{pauseTriggerAnalogSource, u"b"},
      endless{sampleMode, value::continuous};
  // Limits are tried from both sides where possible. A digital reference trigger needs 2 samples
  // after it, so of 100 samples 98 may come before it and 99 may not; an analog one needs 4, so 96
  // passes and 97 is refused. A window whose top and bottom are both 0 counts as reversed, which
  // is why the pause window that is accepted raises its top to 2 V.
  const struct {
    // An empty list commits the task just as the constructor left it.
    std::vector<tSetting> settings;  // of a task with 100 samples at 1 kS/s from the channels a and b
    // Compared as a whole text with what describe makes of the status, so the order of the
    // reported entries counts as well as their values. "0" stands for a commit without complaint.
    std::string result = "0";
    // Attributes to read back after the commit, with the value that the module settled on. The
    // rate follows from a whole divisor of 100 MHz: 100e6 / 123456.7 is about 810.0006, so the
    // divisor is 810 and the rate becomes about 123456.79. A divisor of 500 gives 200000. Buffers
    // follow other settings: a continuous task at 1 kS/s gets 1000 samples though 1 was asked for,
    // but 5000 when 5000 were, and a size set by the user, 30, stays.
    std::vector<std::pair<i32, f64>> coerced = {};
  } cases[]{
      {{}, "0", {{inputBufferSize, 100}, {maximumSampleClockRate, 250000}}},

      {{{sampleClockRate, 123456.7}}, "0", {{sampleClockRate, 100e6 / 810}}},
      {{{sampleClockDivisor, 500u}}, "0", {{sampleClockRate, 200000}}},
      {{{sampleClockRate, 250001.0}},
       reported(
           code::rateTooHighForTimebase,
           {{report::attribute, attribute::sampleClockRate}, {report::value, 250001}, {report::upperBound, 250000}})},
      {{{sampleClockRate, 1e9}},
       reported(code::valueOutOfRange, {{report::attribute, attribute::sampleClockRate},
                                        {report::requestedValue, 1e9},
                                        {report::upperBound, 1e7},
                                        {report::lowerBound, 2.2250738585072014e-308}})},
      {{{timebaseSource, u"PFI2"}},
       reported(code::rateNotDerivable, {{report::attribute, attribute::timebaseRate},
                                         {report::conflictingValue, 1e8},
                                         {report::attribute, attribute::sampleClockRate},
                                         {report::conflictingValue, 1000},
                                         {report::attribute, attribute::sampleClockDivisor},
                                         {report::conflictingValue, "-"}})},
      {{{referenceClockSource, u"PXI_Clk10"}},
       reported(code::referenceClockNotAccepted,
                {{report::attribute, attribute::referenceClockSource}, {report::requestedValue, "PXI_Clk10"}})},

      {{{samplesPerChannel, u64{1}}},
       reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                        {report::requestedValue, 1},
                                        {report::upperBound, 4294967295},
                                        {report::lowerBound, 2}})},
      {{endless, {samplesPerChannel, u64{1}}}, "0", {{inputBufferSize, 1000}}},
      {{endless, {samplesPerChannel, u64{5000}}}, "0", {{inputBufferSize, 5000}}},
      {{endless, {sampleClockRate, 1e5}}, "0", {{inputBufferSize, 100000}}},
      {{endless, {inputBufferSize, u64{30}}}, "0", {{inputBufferSize, 30}}},
      {{{sampleTimingType, value::onDemand}, {inputBufferSize, u64{30}}},
       reported(code::bufferWithOnDemand, {tReported::header(report::header304),
                                           {report::relatedAttribute, attribute::inputBufferSize},
                                           {report::value, 30},
                                           tReported::newLine(),
                                           {report::relatedAttribute, attribute::inputTransferMechanism},
                                           {report::value, value::onDemandTransfer}})},

      {{{coupling, value::ac}},
       reported(code::valueOutOfRange, {{report::attribute, attribute::coupling},
                                        {report::requestedValue, value::ac},
                                        {report::supportedValues, value::dc}})},
      {{{inputMaximum, 11.0}},
       reported(code::valueOutOfRange, {{report::relatedAttribute, attribute::inputMaximum},
                                        {report::requestedValue, 11},
                                        {report::minimum, -10},
                                        {report::maximum, 10},
                                        tReported::newLine(),
                                        {report::channel, "a"}})},
      {{{lowpassEnable, 1u}, {lowpassCutoffFrequency, 2e5}},
       reported(code::cutoffNotSupported, {{report::relatedAttribute, attribute::lowpassCutoffFrequency},
                                           {report::requestedValue, 2e5},
                                           {report::supportedValues, 10000, 1e5},
                                           {report::channel, "a"}})},

      {{{startTriggerType, value::digitalEdge}, {startTriggerSource, u""}},
       reported(code::triggerSourceEmpty, {{report::attribute, attribute::startTriggerSource}})},
      {{{startTriggerDelay, 1.0}},
       reported(code::startDelayTooSmall,
                {{report::attribute, attribute::startTriggerDelay}, {report::value, 1}, {report::lowerBound, 2}})},
      {{{referenceTriggerType, value::digitalEdge}, {pretriggerSamples, 98u}}},
      {{{referenceTriggerType, value::digitalEdge}, {pretriggerSamples, 99u}},
       reported(code::tooFewPostTriggerSamples, {{report::attribute, attribute::pretriggerSamples},
                                                 {report::value, 99},
                                                 {report::attribute, attribute::samplesPerChannel},
                                                 {report::value, 100},
                                                 {report::minimumSamples, 2}})},
      {{{referenceTriggerType, value::digitalEdge}, endless},
       reported(code::referenceTriggerNeedsFinite, {{report::attribute, attribute::referenceTriggerType},
                                                    {report::value, value::digitalEdge},
                                                    {report::attribute, attribute::sampleMode},
                                                    {report::value, value::continuous}})},
      {{analogReference},
       reported(code::triggerSourceNotInTask, {{report::attribute, attribute::referenceTriggerAnalogSource},
                                               {report::value, "APFI0"},
                                               {report::allowedNames, "a", "b"}})},
      {{analogReference, ofB, {pretriggerSamples, 96u}, {referenceTriggerLevel, 3.3}}},
      {{analogReference, ofB, {pretriggerSamples, 97u}},
       reported(code::tooFewPostTriggerSamples, {{report::attribute, attribute::pretriggerSamples},
                                                 {report::value, 97},
                                                 {report::attribute, attribute::samplesPerChannel},
                                                 {report::value, 100},
                                                 {report::minimumSamples, 4}})},
      {{analogReference, ofB, {referenceTriggerLevel, 11.0}},
       reported(code::valueOutOfRange, {{report::attribute, attribute::referenceTriggerLevel},
                                        {report::requestedValue, 11},
                                        {report::upperBound, 9.999694814905242},
                                        {report::lowerBound, -10.000000000000004},
                                        {report::channel, "b"}})},
      {{{referenceTriggerType, value::analogWindow}, {referenceTriggerWindowSource, u"b"}},
       reported(code::limitsReversed, {{report::attribute, attribute::referenceTriggerWindowTop},
                                       {report::value, 0},
                                       {report::attribute, attribute::referenceTriggerWindowBottom},
                                       {report::value, 0}})},
      {{endless, analogPause, whileB, {pauseTriggerLevel, 2.0}}},
      {{endless,
        {pauseTriggerType, value::analogWindow},
        {pauseTriggerWindowSource, u"a"},
        {pauseTriggerWindowTop, 2.0}}},
      {{analogReference, {referenceTriggerAnalogSource, u"a"}, analogPause, whileB},
       reported(code::triggerAttributeConflict, {{report::attribute, attribute::pauseTriggerAnalogSource},
                                                 {report::value, "b"},
                                                 {report::attribute, attribute::referenceTriggerAnalogSource},
                                                 {report::value, "a"}})},
      {{{pauseTriggerType, value::digitalLevel}, {sampleTimingType, value::onDemand}},
       reported(code::triggerWithOnDemand, {{report::relatedAttribute, attribute::pauseTriggerType},
                                            {report::value, value::digitalLevel},
                                            tReported::newLine(),
                                            {report::relatedAttribute, attribute::sampleTimingType},
                                            {report::value, value::onDemand}})},
  };
  for (const auto& c : cases) {
    // The index of the case in the table, since the cases have no names.
    SCOPED_TRACE(&c - cases);
    tSettings task;
    for (const auto& [id, value] : c.settings) task.set(id, value);
    // set and commit report into the same status, so the expected text may stem from a step that
    // was refused at once or from a conflict that needs several settings to show.
    task.task->commit(task.status);
    EXPECT_EQ(describe(task.status), c.result);
    // find passes this status on to the task, so the lookups below begin with an empty one.
    task.status.clear();
    // numberOf turns attributes of different types into f64, so one table can hold rates and
    // buffer sizes. at(0) takes the first attribute found and throws if there is none.
    for (const auto& [id, value] : c.coerced)
      EXPECT_DOUBLE_EQ(nQXMSAI100::numberOf(task.find(id).at(0), -1), value) << id;
  }
}
