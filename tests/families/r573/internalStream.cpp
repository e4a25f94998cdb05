// The diagnostic stream of the R573.
#include "families/r573/settings.h"
#include "tests/families/measurement.h"

namespace {
TEST(R573Stream, ReadsTheOutputsBack) {
  tMeasurement stream("PXIe-R573");
  // Only the second output gets a level, so swapped channels would show: the first one must read
  // exactly 0.
  stream.module->bench.levels[u"ao1"] = 2.5;
  stream.add(u"InternalReadBackAo0_ADC_Rate");
  stream.add(u"InternalReadBackAo1_ADC_Rate");
  stream.setTiming(attribute::sampleMode, value::finite);
  stream.setTiming(attribute::samplesPerChannel, u64{50});
  const auto volts = stream.read(50);
  EXPECT_EQ(volts[0], std::vector<f64>(50, 0));
  // The tolerance is one step of 24 bits over 20 V, about 1.2 uV.
  for (const f64 one : volts[1]) EXPECT_NEAR(one, 2.5, 20 / 0x1p24);
}

TEST(R573Stream, RecordNamesTheSignals) {
  tMeasurement stream("PXIe-R573");
  stream.add(u"Channel1InternalPidControl1VecI_DAC_Rate", value::voltage, u"control");
  stream.add(u"InternalAo1Stream_DAC_Rate");
  stream.add(u"Channel0InternalDDS1VecQ_DAC_Rate");
  stream.set(12753, 7u);
  stream.read(10);
  const auto record = stream.getRecord<nOSTRA100::tPXIe_R573InternalStreamSettings>("InternalStream");
  using tEntry = nOSTRA100::tInternalChannelEntry;
  // The entries follow the order in which the channels were added, not that of their numbers.
  EXPECT_EQ(record.stream.channels, (std::vector<tEntry>{{33, 0, 7, 12, 32}, {3, 0, 7, 12, 0}, {48, 0, 7, 4, 47}}));
  EXPECT_EQ(record.stream.samples, 0u);
  EXPECT_EQ(record.identifier.component, "RawDataPrim");

  std::vector<Op> uncommitting;  // the stream's record alone: the transfer ends with the runtime
  nQXMETL100::tVectorItemAdder<Op> list(uncommitting);
  dynamic_cast<nQXMEL200::iControlProviderExpert&>(stream.getDeviceExpert())
      .addUncommitControlOperations(list, stream.status);
  EXPECT_EQ(uncommitting.size(), 1u);
  stream.task->uncommit(stream.status);
  // The stream's supervisor sees one commit, one start and one uncommit. Stopping adds no action
  // of its own.
  EXPECT_EQ(stream.takeActions("InternalStream"),
            (std::vector<u32>{0, action::commit, action::timingStart, action::uncommit}));
}

// A signal at the rate of the DAC and one at that of the ADC can't share a stream.
TEST(R573Stream, SignalsOfOneRateOnly) {
  tMeasurement stream("PXIe-R573");
  stream.add(u"Channel0InternalDDS1VecI_DAC_Rate");
  stream.add(u"InternalReadBackAo0_ADC_Rate");
  // Only the code at the beginning of the report is compared, not the details after it.
  EXPECT_EQ(stream.verify().substr(0, 6), reported(code::incompatible));
}

TEST(R573Stream, RateIsThatOfItsSignals) {
  tMeasurement stream("PXIe-R573");
  stream.add(u"InternalAo0Stream_DAC_Rate");
  // The signal dictates the rate: another one is refused rather than coerced, and 1 MHz is
  // accepted.
  stream.setTiming(attribute::sampleClockRate, 253906.25);
  EXPECT_EQ(stream.verify().substr(0, 7), reported(code::valueOutOfRange));
  stream.setTiming(attribute::sampleClockRate, 1e6);
  EXPECT_EQ(stream.verify(), "0");
}
}  // namespace
