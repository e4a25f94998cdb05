// What a user reads when something is refused.
#include "host/explain.h"

#include <list>

#include "host/models.h"
#include "tests/system/fixture.h"

using namespace attribute;

namespace {
// Each case breaks one rule and holds the whole text expected for it, compared to the letter.
// Cases without models plug in their own, because they need a terminal block, a certain lifetime
// or a calibrating tool.
const struct {
  std::vector<std::string_view> models;  // Dev1, Dev2
  // A plain function pointer, so the lambdas can't capture anything and each case has to build
  // what it needs.
  void (*ask)(Status&);
  std::string told;
} kCases[] = {
    {{"PXIe-R845"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status, value::bridge);
       // The read goes on with the status that the setting leaves, and the text must still be
       // about the excitation.
       task.set(excitationValue, 0, status);
       task.read(1, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  excitation of a sensor, volts or amperes (excitationValue): 0\n"
     "  allowed: 0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10\n"
     "  channel: Dev1/ai0\n"
     "  README.md tells which settings bridges need"},
    {{"PXIe-R814"},  // 10300 is a strain gauge, and a rate
     [](Status& status) { tHostTask(u"Dev1/ai0", value::analogInput, status, value::strainGauge); },
     "the value is not allowed (valueOutOfRange)\n"
     "  what an input measures (inputMeasurementType): strainGauge\n"
     "  allowed: voltage, current, thermocouple"},
    {{"PXIe-R814"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       // The same number as value::strainGauge in the case before. The explanation must go by the
       // attribute and print a rate as a number, not as the name of a measurement.
       task.setSampleClock(value::finite, 10300, 10, status);
       task.read(1, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  sample rate, samples a second (sampleClockRate): 10300\n"
     "  highest allowed: 5000"},
    {{"PXIe-R812"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       // The bound itself is forbidden, which is why the text says "above 0" and not "0".
       task.set(sampleClockRate, 0, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  sample rate, samples a second (sampleClockRate): 0\n"
     "  lowest allowed: above 0"},
    {{"PXIe-R869"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       // Just over the limit, so the text must keep the fraction to make sense.
       task.set(sampleClockRate, 90.1, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  sample rate, samples a second (sampleClockRate): 90.1\n"
     "  highest allowed: 90"},
    {{"PXIe-R869"},
     [](Status& status) { tHostTask(u"Dev1/ai0,Dev1/_cjtemp0", value::analogInput, status, value::thermocouple); },
     "the value is not allowed (valueOutOfRange)\n"
     "  what an input measures (inputMeasurementType): thermocouple\n"
     "  allowed: voltage, builtInThermometer, thermistor\n"
     "  host/coldJunction.h tells how to measure Dev1/_cjtemp0"},
    {{"PXIe-R812"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0:1", value::analogInput, status);
       // The task knows its channels by their full names, so ai0 without "Dev1/" isn't found. The
       // text shows both spellings, which lets the user see the difference.
       task.set(coupling, value::dc, status, u"ai0");
     },
     "the channel is not in the task (channelNotInTask)\n"
     "  channel: ai0\n"
     "  channels of the task: Dev1/ai0:1"},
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
    {{"PXIe-R904"},
     [](Status& status) { tHostTask(u"Dev1/ao0", value::analogOutput, status); },
     "there is no such channel (unknownPhysicalChannel)\n"
     "  module: Dev1\n"
     "  channel: ao0\n"
     "  plugged in: nothing with channels"},
    {{"PXIe-R812", "PXIe-R821"},
     [](Status& status) {
       // Both modules exist and each channel is valid; only their combination in one task is
       // refused. The text therefore lists what is plugged in.
       tHostTask task(u"Dev1/ai0,Dev2/ai0", value::analogInput, status);
       task.setSampleClock(value::finite, 1000, 10, status);
     },
     "this can't be done (notSupported)\n"
     "  README.md tells which models can share a task\n"
     "  plugged in: Dev1/ai0:7 of a PXIe-R812, Dev2/ai0:31 of a PXIe-R821"},
    {{"PXIe-R814"},
     [](Status& status) { tHostTask(u"Dev1/ai0", value::thermocouple, status); },
     "this can't be done (notSupported)\n"
     "  a task is made with value::analogInput or value::analogOutput; what it measures comes last\n"
     "  plugged in: Dev1/ai0:31 of a PXIe-R814"},
    {{"PXIe-R812"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0:1", value::analogInput, status);
       task.setSampleClock(value::finite, 1000, 10, status);
       // The finite task ends after 10 samples, so the last 2 of the 12 can never come. The text
       // tells how far the read got.
       task.read(12, status);
     },
     "samples, or the end of the task, did not come in time (readTimedOutByTask)\n"
     "  10 of 12 samples have come"},
    {{"PXIe-R838"},
     [](Status& status) { tHostTask(u"Dev1/ao0", value::analogOutput, status).write({1}, status); },
     "the value is not allowed (valueOutOfRange)\n"
     "  value: 1\n"
     "  highest allowed: 0\n"
     "  outputMinimum and outputMaximum set the range"},
    {{"PXIe-R571"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       // Widens the range first, so that the rate is what gets refused.
       task.set(outputMaximum, 1, status);
       task.setSampleClock(value::finite, 100000, 2, status);
       task.write({0, 0}, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  sample rate, samples a second (sampleClockRate): 100000\n"
     "  highest allowed: 51200"},
    {{"PXIe-R571"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       task.set(outputMaximum, 1, status);
       // The gain must be one of three steps, so the text lists them and doesn't give a highest
       // and a lowest value.
       task.set(outputGain, 3, status);
       task.write({0}, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  gain of an output's range, in outputGainUnits (outputGain): 3\n"
     "  allowed: 0, -16.99, -36.99\n"
     "  channel: Dev1/ao0"},
    {{"PXIe-R573"},
     [](Status& status) { tHostTask(u"Dev1/ao0", value::analogInput, status); },
     "this can't be done (notSupported)\n"
     "  Dev1/ao0 is an output\n"
     "  plugged in: Dev1/ai0:1,Dev1/ao0:1 of a PXIe-R573"},
    {{"PXIe-R812"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       task.setSampleClock(value::continuous, 1000, 10, status);
       task.read(10, status);
       // The read has started the task, and a continuous one keeps running afterwards, so the
       // coupling is locked until a stop.
       task.set(coupling, value::dc, status);
     },
     "this can't change while the task runs (attributeLocked)\n"
     "  coupling of an input (coupling)\n"
     "  stop it first: task.stop(status)"},
    {{"PXIe-R812"},
     [](Status& status) { tHostTask(u"Dev1/ai0", value::analogInput, status).set(inputRangeHigh, 1, status); },
     "there is no such setting here, or not for this measurement (attributeNotAvailable)\n"
     "  the range follows from inputMinimum and inputMaximum"},
    {{"PXIe-R812", "PXIe-R814"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0,Dev2/ai0", value::analogInput, status);
       task.setSampleClock(value::finite, 1000, 100, status);
       task.set(referenceTriggerType, value::digitalEdge, status);
       // The trigger comes from Dev2, but the text has to name Dev1 as the module that can't take
       // part.
       task.set(referenceTriggerSource, u"/Dev2/PFI0", status);
       task.read(100, status);
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  kind of the reference trigger (referenceTriggerType): digitalEdge\n"
     "  needed trigger: none\n"
     "  Dev1 takes no reference trigger beside other modules"},
    {{},
     [](Status& status) {
       // The optional lets the module be unplugged in the middle of the case while the task lives
       // on.
       std::optional<tHostModule> module(std::in_place, "PXIe-R812", status);
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       task.read(1, status);
       module.reset();
       // The first read worked with the module in place. This one finds it gone, and plugging it
       // in again wouldn't revive the task, as the text says.
       task.read(1, status);
     },
     "something that is needed is missing (notFound)\n"
     "  Dev1 is gone. When it is back, it needs a new task"},
    {{"PXIe-R812"},
     [](Status& status) {
       tHostTask task(u"Dev1/ai0", value::analogInput, status);
       {
         const tHostModule other("PXIe-R814", status, u"Dev2");
         // The refused channel goes into a status of its own. The later explanation must be about
         // the setting alone, with nothing of Dev2 or ai99 in it.
         Status refused;
         task.add(u"Dev2/ai99", value::voltage, refused);
       }
       // Dev2 is already unplugged here. The list of channels in the text also shows that the
       // refused one was not added.
       task.set(coupling, value::dc, status, u"ai0");
     },
     "the channel is not in the task (channelNotInTask)\n"
     "  channel: ai0\n"
     "  channels of the task: Dev1/ai0"},
    {{"PXIe-R812"},
     [](Status& status) { tHostTask(u"Dev1/ai0:1", value::analogInput, status).read(4'000'000'000, status); },
     "the number is too large (countTooLarge)\n"
     "  most samples: 500000000"},
    {{"PXIe-R838"},
     [](Status& status) { tHostTask(u"Dev1/ao0:1", value::analogOutput, status).write({}, status); },
     "the number of samples is wrong (sampleCountWrong)\n"
     "  samples: 0, channels: 2"},
    {{"PXIe-R838"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       task.setSampleClock(value::finite, 1000, 3, status);
       // One channel, so two values are two samples, one short of the three that the clock was set
       // up for.
       task.write({0, 0}, status);
     },
     "the number of samples is wrong (sampleCountWrong)\n"
     "  written: 2 of each channel, but samplesPerChannel is 3"},
    {{"PXIe-R838"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       task.setSampleClock(value::finite, 1000, 3, status);
       // Started without any write, which counts as 0 samples written. The next case shows the
       // same for a continuous task.
       task.start(status);
     },
     "the number of samples is wrong (sampleCountWrong)\n"
     "  written: 0 of each channel, but samplesPerChannel is 3"},
    {{"PXIe-R838"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       task.setSampleClock(value::continuous, 1000, 3, status);
       task.start(status);
     },
     "the number of samples is wrong (sampleCountWrong)\n"
     "  written: 0 of each channel, but samplesPerChannel is 3"},
    {{"PXIe-R838"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       task.set(outputMaximum, 1, status);
       task.setSampleClock(value::finite, 1000, 2, status);
       task.write({0, 0}, status);
       task.waitUntilDone(status);
       // The samples written earlier were for ao0 alone. With a second channel they no longer
       // count, so the text says 0 written and not 2.
       task.add(u"Dev1/ao1", value::voltage, status);
       task.start(status);
     },
     "the number of samples is wrong (sampleCountWrong)\n"
     "  written: 0 of each channel, but samplesPerChannel is 2"},
    {{"PXIe-R838"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       task.setSampleClock(value::hardwareTimedSinglePoint, 1000, 3, status);
       // With single points a task may start before anything is written, although a count of 3 was
       // given. The case guards against refusing too much.
       task.start(status);
     },
     "no error"},
    {{"PXIe-R838"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0", value::analogOutput, status);
       task.set(outputMaximum, 1, status);
       task.setSampleClock(value::finite, 1000, 2, status);
       task.write({0, 0}, status);
       task.waitUntilDone(status);
       // Only the count changes here and the channels stay, so the 2 samples written before still
       // count. Compare the case with the added channel, where they are lost.
       task.setSampleClock(value::finite, 1000, 3, status);
       task.start(status);
     },
     "the number of samples is wrong (sampleCountWrong)\n"
     "  written: 2 of each channel, but samplesPerChannel is 3"},
    {{"PXIe-R571"},
     [](Status& status) {
       tHostTask task(u"Dev1/ao0:1", value::analogOutput, status);
       task.set(outputMaximum, 1, status);
       // Keeps the whole buffer in the module's memory, so its size becomes a limit.
       task.set(useOnlyOnboardMemory, 1, status);
       task.setSampleClock(value::finite, 1000, 511, status);
       // Values for two channels: 1022 are 511 samples each. The text counts samples of one
       // channel as well, so the 1200 values below appear as 600.
       task.write(std::vector<f64>(1022), status);
       task.waitUntilDone(status);
       task.setSampleClock(value::finite, 1000, 600, status);
       task.write(std::vector<f64>(1200), status);
     },
     "the buffer does not fit the module's memory (bufferExceedsOnboardMemory)\n"
     "  samples that the module's memory holds: 511\n"
     "  samples that the module's memory would have to hold: 600"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R854", status);
       // The model is unknown, so the status already holds an error. The bench must be usable all
       // the same, and the calibration that follows must not replace the first explanation.
       module->bench.terminals[u"ai0"].dc = 1;
       tCalibratingTool(module, status).calibrate();
     },
     "unknown model (unknownModel)\n"
     "  value: PXIe-R854\n"
     "  allowed: PXIe-R571, PXIe-R572, PXIe-R573, PXIe-R574, PXIe-R594, PXIe-R595, PXIe-R812, PXIe-R814, PXIe-R815, "
     "PXIe-R816, PXIe-R817, PXIe-R821, PXIe-R826, PXIe-R838, PXIe-R845, PXIe-R846, PXIe-R853, PXIe-R857, PXIe-R869, "
     "PXIe-R872, PXIe-R904"},
    {{"PXIe-R812"},
     [](Status& status) { tHostModule("PXIe-R814", status); },
     "the value is not allowed (valueOutOfRange)\n"
     "  module: Dev1\n"
     "  another module has this name"},
    {{},
     [](Status& status) { tHostModule("PXIe-R571", status, u"Dev1", accessory::tbR845); },
     "the terminal block can't be read, or does not fit this module (accessoryDataInvalid)\n"
     "  a PXIe-R571 takes no terminal block"},
    {{},
     [](Status& status) { tHostModule("PXIe-R838", status, u"Dev1", 12345); },
     "the terminal block can't be read, or does not fit this module (accessoryDataInvalid)\n"
     "  a PXIe-R838 takes accessory::tbR838"},
    {{},
     [](Status& status) {
       // A real terminal block, but one for another model. The text lists those that fit, by the
       // names a user can write in code.
       const tHostModule module("PXIe-R853", status, u"Dev1", accessory::tbR845);
       tHostTask(u"Dev1/ai0", value::analogInput, status);
     },
     "the terminal block can't be read, or does not fit this module (accessoryDataInvalid)\n"
     "  a PXIe-R853 takes accessory::tbR853, tbR853B, tbR853C, rmR853A, rmR853B, rmR853C"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R814", status);
       // A step called outside a session. Only the function handed to calibrate may take steps,
       // and the text points there.
       tCalibratingTool(module, status).setUp(calibrationStep::setUpR814, {});
     },
     "something that is needed is missing (notFound)\n"
     "  steps are taken by the function that `calibrate` gets"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R814", status);
       tCalibratingTool(module, status).calibrate([](tCalibratingTool& tool) {
         tool.setUp(calibrationStep::setUpR814, {{inputMaximum, 10.0}, {inputMinimum, -10.0}});
         // The 5 is an int and is kept as a whole number, while the step wants a fraction. The
         // inputs above are written as 10.0 for that reason.
         tool.adjust(calibrationStep::adjustR814, {{calibrationKey::referenceVoltage, 5}});
       });
     },
     "a value or an object is of the wrong kind (wrongClass)\n"
     "  voltage of the outside source (referenceVoltage)\n"
     "  5 is a whole number, 5.0 one with a fraction\n"
     "  host/models.cpp shows the steps of each model and the values that they need"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R872", status);
       tCalibratingTool(module, status).calibrate([](tCalibratingTool& tool) {
         // Selects five channels, ai0 to ai4, so the step wants a list of five references. The
         // single referenceValue below is not spread over them.
         tool.select(u"ai0:4");
         tool.adjust(calibrationStep::adjustTesk, {{calibrationKey::referenceValue, 100.0}});
       });
     },
     "settings, values or modules don't fit, or one is missing (internalInconsistency)\n"
     "  one reference for each channel (referenceValues)\n"
     "  host/models.cpp shows the steps of each model and the values that they need"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R872", status);
       tCalibratingTool(module, status).calibrate([](tCalibratingTool& tool) { tool.getPoints(); });
     },
     "the module can't be calibrated in this way (calibrationNotSupported)\n"
     "  host/models.cpp shows the steps of each model and the values that they need"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R814", status);
       // Without a function the module would have to calibrate itself, and this model needs
       // signals from outside.
       tCalibratingTool(module, status).calibrate();
     },
     "the module can't be calibrated in this way (calibrationNotSupported)\n"
     "  it needs signals from outside; "
     "host/models.cpp shows the steps of each model and the values that they need"},
    {{},
     [](Status& status) {
       // The terminal block is the fault in this case: with it the channel accepts a range of 1
       // only, while the step asks for 10. The text advises taking it off.
       const tHostModule module("PXIe-R812", status, u"Dev1", accessory::tbR812C);
       tCalibratingTool(module, status).calibrate([](tCalibratingTool& tool) {
         tool.connect({.dc = 7.5});
         tool.adjust(calibrationStep::adjustWithReference, {{calibrationKey::referenceValue, 7.5}});
       });
     },
     "the value is not allowed (valueOutOfRange)\n"
     "  upper end of an input's range (inputRangeHigh): 10\n"
     "  allowed: 1\n"
     "  channel: Dev1/ai0\n"
     "  its terminal block changes the signal, so take it off: module->setAccessory({})\n"
     "  host/models.cpp shows the steps of each model and the values that they need"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R814", status);
       // Connecting a signal adjusts nothing, so a session that ends after it is incomplete.
       tCalibratingTool(module, status).calibrate([](tCalibratingTool& tool) { tool.connect({.dc = 1}); });
     },
     "some calibration points are missing (calibrationIncomplete)\n"
     "  no step has adjusted anything"},
    {{},
     [](Status& status) {
       const tHostModule module("PXIe-R814", status);
       tCalibratingTool tool(module, status);
       // A complete session first, with the same tool. What it adjusted must not count for the
       // second one, which has to fail just as a first session without any adjustment does.
       tool.calibrate(std::ranges::find(kModelUses, "PXIe-R814", &tModelUse::model)->calibrate);
       tool.calibrate([](tCalibratingTool& again) { again.connect({.dc = 1}); });
     },
     "some calibration points are missing (calibrationIncomplete)\n"
     "  no step has adjusted anything"},
    {{}, [](Status& status) { status.mergeCode(-12345); }, "-12345"},
};
}  // namespace

TEST(Explain, SaysWhatIsWrongAndWhatIsAllowed) {
  for (const auto& [models, ask, told] : kCases) {
    SCOPED_TRACE(told);
    // A list never moves its elements, so each module stays where it was made while the next is
    // plugged in.
    std::list<tPlugged> modules;
    // Only the first module is named Dev1 and any other gets Dev2, so a case can name two models
    // at most.
    for (const std::string_view model : models) modules.emplace_back(model, modules.empty() ? u"Dev1" : u"Dev2");
    Status status;
    // Tasks and modules made inside the case are destroyed before it returns. Details such as the
    // channels of the task must therefore have been noted when the error arose.
    ask(status);
    // The modules of the list are still plugged in here, which the lines beginning with "plugged
    // in" depend on.
    EXPECT_EQ(explain(status), told);
  }
}

// Tries every terminal block of the store on each model that takes one, and compares what the
// module accepts with what listTerminalBlocks tells the user. A block missing from the list, or
// listed wrongly, fails here.
TEST(Explain, NamesAllTerminalBlocksThatAModuleTakes) {
  for (const tModelUse& use : kModelUses) {
    if (!use.accessory) continue;
    for (const auto& [id, object] : zcs::tStore::open().read()) {
      const auto product = object.attributes.find(attribute::accessoryClassProductID);
      // Objects without a product ID, or with the ID 0, are no terminal blocks for this test and
      // are skipped.
      const u32 block = product == object.attributes.end() ? 0 : std::get<u32>(product->second);
      if (!block) continue;
      SCOPED_TRACE(std::string(use.model) + " with " + narrow(object.name));
      Status status;
      const tHostModule module(use.model, status, u"Dev1", static_cast<u16>(block));
      // Status is read only after a task was made too, so a refusal counts whether it comes with
      // plugging in or with the first channel. The task has to suit the model: an output if it has
      // any, otherwise its first kind of input.
      tHostTask(use.outputs.empty() ? u"Dev1/ai0" : u"Dev1/ao0",
                use.outputs.empty() ? value::analogInput : value::analogOutput, status,
                use.outputs.empty() ? use.inputs.types[0] : value::voltage);
      // Two blocks belong to the same module if they produce the same list. For the PXIe-R853,
      // tbR853 and rmR853A share one and must be accepted, while tbR845 must be refused.
      const bool isTold = listTerminalBlocks(use.accessory) == listTerminalBlocks(block);
      EXPECT_EQ(status.code, isTold ? 0 : code::accessoryDataInvalid);
    }
  }
}
