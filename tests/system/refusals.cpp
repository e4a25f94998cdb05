// What a user reads when a module cannot do what a task asks for: attribute, value and limits.
#include "tests/system/fixture.h"

using namespace attribute;

namespace {
// Gives a working task one wrong setting, or a pair that does not go together, and compares the
// whole text of the refusal with the expected one. Each entry of the table has a function that
// spoils the task and the text that should come of it. The test makes a fresh task for each entry,
// lets the function change it, commits it and turns the status into text. The expected values
// therefore depend on the common setup: inputs ai0 and ai1, limits of -5 and 5, and 100 finite
// samples at a rate of 1000.
void setAnalogTrigger(tHostTask& task, const Name& channel, f64 level, Status& status) {
  task.set(referenceTriggerType, value::analogEdge, status);
  task.set(referenceTriggerLevel, level, status);
  task.set(referenceTriggerAnalogSource, channel, status);
}

// Entries change just what they need and leave the rest of the common setup alone. The second one,
// for example, sets the maximum to -6 and is refused because the minimum is still -5. A change to
// the setup in the test can therefore alter several texts here.
const struct {
  // Gets a task that is set up without errors but not yet committed, and the status that the test
  // looks at afterwards.
  void (*ask)(tHostTask&, Status&);
  // Compared as a whole, so the order of the parts, line breaks and the digits of each number
  // count as well.
  std::string told;
} kCases[] = {
    {[](tHostTask& task, Status& status) { task.set(inputMaximum, 20.0, status); },
     reported(code::valueOutOfRange, {{report::relatedAttribute, attribute::inputMaximum},
                                      {report::requestedValue, 20},
                                      {report::minimum, -10},
                                      {report::maximum, 10},
                                      tReported::newLine(),
                                      {report::channel, "Dev1/ai0"}})},
    {[](tHostTask& task, Status& status) { task.set(inputMaximum, -6.0, status); },
     reported(code::limitsReversed, {{report::attribute, attribute::inputMinimum},
                                     {report::value, -5},
                                     {report::attribute, attribute::inputMaximum},
                                     {report::value, -6},
                                     {report::channel, "Dev1/ai0"}})},
    {[](tHostTask& task, Status& status) { task.set(coupling, value::ac, status); },
     reported(code::valueOutOfRange, {{report::attribute, attribute::coupling},
                                      {report::requestedValue, value::ac},
                                      {report::supportedValues, value::dc}})},
    {[](tHostTask& task, Status& status) {
       // Nothing else is changed, so the refusal names this one attribute and the single
       // configuration that the module has.
       task.set(inputTerminalConfiguration, value::referencedSingleEnded, status);
     },
     reported(code::valueOutOfRange, {{report::attribute, attribute::inputTerminalConfiguration},
                                      {report::requestedValue, value::referencedSingleEnded},
                                      {report::supportedValues, value::differential}})},
    {[](tHostTask& task, Status& status) { task.set(sampleClockRate, 2e7, status); },
     reported(code::valueOutOfRange, {{report::attribute, attribute::sampleClockRate},
                                      {report::requestedValue, 2e7},
                                      {report::upperBound, 1e7},
                                      {report::lowerBound, 2.2250738585072014e-308}})},
    {[](tHostTask& task, Status& status) { task.set(sampleMode, 7, status); },
     reported(code::valueOutOfRange,
              {{report::attribute, attribute::sampleMode},
               {report::requestedValue, 7},
               {report::supportedValues, value::finite, value::hardwareTimedSinglePoint, value::continuous}})},
    {[](tHostTask& task, Status& status) { task.set(samplesPerChannel, u64{1}, status); },
     reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                      {report::requestedValue, 1},
                                      {report::upperBound, 4294967295},
                                      {report::lowerBound, 2}})},
    {[](tHostTask& task, Status& status) { task.set(samplesPerChannel, u64{4294967300}, status); },
     reported(code::valueOutOfRange, {{report::attribute, attribute::samplesPerChannel},
                                      {report::requestedValue, 4294967300},
                                      {report::upperBound, 4294967295},
                                      {report::lowerBound, 2}})},
    {[](tHostTask& task, Status& status) {
       // The two settings clash with each other, so both are named. The mode is set through
       // sampleMode, yet the text tells it as the value of sampleTimingType.
       task.set(inputBufferSize, 1000, status);
       task.set(sampleMode, value::hardwareTimedSinglePoint, status);
     },
     reported(code::bufferWithSinglePoint, {tReported::header(report::header304),
                                            {report::relatedAttribute, attribute::sampleTimingType},
                                            {report::value, value::hardwareTimedSinglePoint},
                                            tReported::newLine(),
                                            {report::relatedAttribute, attribute::inputBufferSize},
                                            {report::value, 1000}})},
    {[](tHostTask& task, Status& status) { task.set(startTriggerType, value::analogEdge, status); },
     reported(code::valueOutOfRange, {{report::attribute, attribute::startTriggerType},
                                      {report::requestedValue, value::analogEdge},
                                      {report::supportedValues, value::digitalEdge, value::none}})},
    {[](tHostTask& task, Status& status) {
       // The trigger is set while the task still has its sample clock; the change to on demand
       // then takes away what the trigger would start. The text names both, with the trigger
       // first.
       task.set(startTriggerType, value::digitalEdge, status);
       task.set(sampleTimingType, value::onDemand, status);
     },
     reported(code::triggerWithOnDemand, {{report::relatedAttribute, attribute::startTriggerType},
                                          {report::value, value::digitalEdge},
                                          tReported::newLine(),
                                          {report::relatedAttribute, attribute::sampleTimingType},
                                          {report::value, value::onDemand}})},
    {[](tHostTask& task, Status& status) { setAnalogTrigger(task, u"Dev1/ai5", 0, status); },
     reported(code::triggerSourceNotInTask, {{report::attribute, attribute::referenceTriggerAnalogSource},
                                             {report::value, "Dev1/ai5"},
                                             {report::allowedNames, "Dev1/ai0", "Dev1/ai1"}})},
    {[](tHostTask& task, Status& status) { setAnalogTrigger(task, u"Dev1/ai1", 11, status); },
     reported(code::valueOutOfRange, {{report::attribute, attribute::referenceTriggerLevel},
                                      {report::requestedValue, 11},
                                      {report::upperBound, 4.999847407452621},
                                      {report::lowerBound, -5.000000000000002},
                                      {report::channel, "Dev1/ai1"}})},
    {[](tHostTask& task, Status& status) {
       // Of the 100 samples in the setup, 99 before the trigger leave 100 - 99 = 1 after it, and
       // at least 2 are needed.
       task.set(referenceTriggerType, value::digitalEdge, status);
       // Has to stay below 100 by less than 2 to meet this refusal; 98 would leave enough samples.
       task.set(pretriggerSamples, 99u, status);
     },
     reported(code::tooFewPostTriggerSamples, {{report::attribute, attribute::pretriggerSamples},
                                               {report::value, 99},
                                               {report::attribute, attribute::samplesPerChannel},
                                               {report::value, 100},
                                               {report::minimumSamples, 2}})},
    {[](tHostTask& task, Status& status) {
       // With a reference trigger the limit counts the samples after it. The text tells 2
       // pretrigger samples, though nobody set them here, so the maximum is 4294967295 + 2 =
       // 4294967297, and 4294967299 is too many. Without the trigger the limit is 4294967295
       // itself, as the earlier entry with 4294967300 shows.
       task.set(referenceTriggerType, value::digitalEdge, status);
       task.set(samplesPerChannel, u64{4294967299}, status);
     },
     reported(code::tooManySamplesWithPretrigger, {{report::attribute, attribute::pretriggerSamples},
                                                   {report::value, 2},
                                                   {report::maximumSamples, 4294967295},
                                                   {report::attribute, attribute::samplesPerChannel},
                                                   {report::value, 4294967299},
                                                   {report::maximum, 4294967297}})},
    {[](tHostTask& task, Status& status) {
       // Needs both lines: the setup is finite, and a reference trigger is accepted there. Going
       // on to continuous samples makes the pair impossible.
       task.set(referenceTriggerType, value::digitalEdge, status);
       task.set(sampleMode, value::continuous, status);
     },
     reported(code::referenceTriggerNeedsFinite, {{report::attribute, attribute::referenceTriggerType},
                                                  {report::value, value::digitalEdge},
                                                  {report::attribute, attribute::sampleMode},
                                                  {report::value, value::continuous}})},
};
}  // namespace

TEST(Refusals, NameWhatIsInTheWay) {
  // One module serves all entries, as refused settings belong to the task and not to the module.
  const tPlugged module("PXIe-R812");
  for (const auto& [ask, told] : kCases) {
    // Status and task are new for each entry, so an earlier refusal cannot show up in a later
    // text.
    Status status;
    tHostTask task(u"Dev1/ai0:1", value::analogInput, status);
    // Limits narrower than the -10 to 10 that the module allows. The refused trigger level of 11
    // is told with bounds close to these two, not to the module's own.
    task.set(inputMinimum, -5.0, status);
    task.set(inputMaximum, 5.0, status);
    task.setSampleClock(value::finite, 1000, 100, status);
    // Ends the test at once if the setup itself fails; otherwise its error would be taken for the
    // refusal.
    ASSERT_EQ(status.code, 0);
    ask(task, status);
    // Commit gets the same status as ask, so a refusal counts whether it comes with the setting or
    // not before the whole task is checked.
    task->commit(status);
    EXPECT_EQ(describe(status), told);
  }
}
