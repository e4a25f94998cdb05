// What a user reads when something is refused.
#include "host/explain.h"

#include <list>

#include "tests/system/fixture.h"

using namespace attribute;

namespace {
const struct {
  std::vector<std::string_view> models;  // Dev1, Dev2
  void (*ask)(Status&);
  std::string told;
} kCases[] = {
    {{"PXIe-R845"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status, value::bridge);
       task.setChannel(excitationValue, 0, status);
       task.read(1, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  excitation of a sensor, volts or amperes (excitationValue): 0\n"
     "  allowed: 0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10\n"
     "  channel: Dev1/ai0\n"
     "  README.md tells what bridges accept"},
    {{"PXIe-R814"},  // 10300 is a strain gauge, and a rate
     [](Status& status) { tHostTask(u"Dev1/ai0", value::analogInput, status, value::strainGauge); },
     "the value is not allowed (valueOutOfRange)\n"
     "  what an input measures (inputMeasurementType): strainGauge\n"
     "  allowed: voltage, current, thermocouple"},
    {{"PXIe-R814"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       task.setSampleClock(value::finite, 10300, 10, status);
       task.read(1, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  sample rate, samples a second (sampleClockRate): 10300\n"
     "  highest allowed: 5000\n"
     "  lowest allowed: 1"},
    {{"PXIe-R812"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       task.setTiming(sampleClockRate, 0, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  sample rate, samples a second (sampleClockRate): 0\n"
     "  highest allowed: 10000000\n"
     "  lowest allowed: above 0"},
    {{"PXIe-R812"},
     [](Status& status) { tHostTask(u"Dev1/ai9", value::analogInput, status); },
     "there is no such channel (unknownPhysicalChannel)\n"
     "  module: Dev1\n"
     "  channel: ai9\n"
     "  plugged in: Dev1/ai0:7 of a PXIe-R812"},
    {{"PXIe-R812"},
     [](Status& status) { tHostTask(u"Dev7/ai0", value::analogInput, status); },
     "there is no such channel (unknownPhysicalChannel)\n"
     "  channel: ai0\n"
     "  there is no module Dev7\n"
     "  plugged in: Dev1/ai0:7 of a PXIe-R812"},
    {{"PXIe-R812", "PXIe-R821"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0,Dev2/ai0", value::analogInput, status);
       task.setSampleClock(value::finite, 1000, 10, status);
     },
     "this can't be done, or not with these modules together (notSupported)\n"
     "  plugged in: Dev1/ai0:7 of a PXIe-R812, Dev2/ai0:31 of a PXIe-R821"},
    {{"PXIe-R814"},
     [](Status& status) { tHostTask(u"Dev1/ai0", value::thermocouple, status); },
     "this can't be done, or not with these modules together (notSupported)\n"
     "  a task is made with value::analogInput or value::analogOutput; what it measures comes last\n"
     "  plugged in: Dev1/ai0:31 of a PXIe-R814"},
    {{"PXIe-R812"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0:1", value::analogInput, status);
       task.setSampleClock(value::finite, 1000, 10, status);
       task.read(12, status);
     },
     "samples, or the end of the task, did not come in time (readTimedOutByTask)\n"
     "  10 of 12 samples have come"},
    {{"PXIe-R838"},
     [](Status& status) { tHostTask(u"Dev1/ao0", value::analogOutput, status).write({1}, status); },
     "the value is not allowed (valueOutOfRange)\n"
     "  value: 1\n"
     "  highest allowed: 0\n"
     "  lowest allowed: 0\n"
     "  set outputMinimum and outputMaximum"},
    {{}, [](Status& status) { status.mergeCode(-12345); }, "-12345"},
};
}  // namespace

TEST(Explain, SaysWhatIsWrongAndWhatIsAllowed) {
  for (const auto& [models, ask, told] : kCases) {
    SCOPED_TRACE(told);
    std::list<tPlugged> modules;
    for (const std::string_view model : models) modules.emplace_back(model, modules.empty() ? u"Dev1" : u"Dev2");
    Status status;
    ask(status);
    EXPECT_EQ(explain(status), told);
  }
}
