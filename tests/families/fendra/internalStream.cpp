// The diagnostic stream of the module for position sensors.
#include <cmath>

#include "families/fendra/settings.h"
#include "tests/families/measurement.h"

namespace {
// Couples one commit on the module with the record it leaves behind: a test adds channels,
// commits, and then asks getRecord() what was written.
struct tStream : tMeasurement {
  tStream() : tMeasurement("PXIe-R857") {}
  // The base call is qualified because this method hides the base's template of the same name.
  auto getRecord() { return tMeasurement::getRecord<nOSTRA100::tFendraRawInternalStreamSettings>("RawInternalStream"); }
};
}  // namespace

TEST(FendraStream, ReadsBothSidesOfASensor) {
  tMeasurement excitation("PXIe-R857");
  excitation.add(u"ai1", value::lvdt);
  excitation.set(attribute::excitationValue, 2.0);
  excitation.set(attribute::excitationFrequency, 1000.0);
  // The excitation is committed before the second task starts, since that task listens to it
  // through _exc and sets no excitation of its own.
  excitation.task->commit(excitation.status);

  nQXMSAI100::tTask* task = nullptr;
  Status status;
  std::vector<Wide> created;
  nQXMSAI100::MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
  const Wide device = excitation.module->getName();
  // The primary side is named first, so its samples fill the first half of the buffer.
  nQXMSAI100::MAPICreateChannel(*task, u"", device + u"/_ai1pri," + device + u"/_ai1sec", value::voltage,
                                value::analogInput, 0, u"", created, status);
  setChannelAttribute(*task, attribute::inputSource, Name(u"_exc"), status);
  setTimingAttribute(*task, attribute::sampleMode, value::finite, status);
  // At a converter rate of 195312.5 Hz, 19531 samples last 0.1 s, or 100 periods of the 1000 Hz
  // excitation. The root mean square then hardly depends on the phase at the start.
  setTimingAttribute(*task, attribute::samplesPerChannel, u64{19531}, status);
  std::vector<f64> volts(2 * 19531);
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), 19531);
  u64 arrived = 0;
  ASSERT_EQ(describe(status), "0");
  task->getReader()->read(1, 19531, strategy, arrived, 0, status);
  ASSERT_EQ(describe(status), "0");
  f64 squares = 0;
  // The sum runs over the first channel's half of the buffer. The result of 2 shows that
  // excitationValue is an effective value; a peak of 2 would give 1.414.
  for (u32 i = 0; i < 19531; ++i) squares += volts[i] * volts[i];
  EXPECT_NEAR(std::sqrt(squares / 19531), 2, 1e-3);
  nQXMSAI100::MAPIDestroyTask(task, nullptr, status);
}

TEST(FendraStream, RecordNamesTheSignals) {
  // A signal's index is twice the input number, plus one for the secondary side: _ai2pri gives 4
  // and _ai3sec gives 7. _selftest follows at 8.
  const struct {
    Wide converter, source;
    u8 index, code;
  } cases[] = {{u"_ai0pri", u"_external_channel", 0, 1}, {u"_ai2pri", u"_EXC", 4, 2},
               {u"_ai3sec", u"_external_channel", 7, 0}, {u"_ai3sec", u"_gnd_vs_gnd", 7, 3},
               {u"_selftest", u"_SelfTestGnd", 8, 9},    {u"_selftest", u"_CurrentSenseCh3ExNeg", 8, 107}};
  for (const auto& [converter, source, index, code] : cases) {
    SCOPED_TRACE(std::string(source.begin(), source.end()));
    tStream stream;
    stream.add(converter);
    stream.set(attribute::inputSource, Name(source));
    stream.setTiming(attribute::referenceClockSource, Name(u"PXIe_Clk100"));
    ASSERT_EQ(stream.commit(), 0);
    const auto record = stream.getRecord();
    // at() throws on an empty list, so the plain index in the next line isn't reached without a
    // channel.
    EXPECT_EQ(record.stream.channels.at(0).signal, index);
    EXPECT_EQ(record.stream.channels[0].setting, code);
    EXPECT_EQ(record.stream.clockSource, 11);
    EXPECT_EQ(record.hasSpecialChannel, 0u);
  }
}

TEST(FendraStream, SettingsOfTheConverters) {
  tStream stream;
  stream.add(u"_ai0pri");
  stream.add(u"_ai0sec");
  stream.set(attribute::sense, value::senseSet);
  // The attribute is set for the secondary side alone, yet the flag in the record stands for the
  // whole stream.
  stream.set(attribute::specialChannel, 1u, {stream.module->getName() + u"/_ai0sec"});
  ASSERT_EQ(stream.commit(), 0);
  EXPECT_EQ(stream.getRecord().stream.channels.at(0).setting, 0);
  EXPECT_EQ(stream.getRecord().hasSpecialChannel, 1u);
  stream.set(attribute::inputSource, Name(u"_gnd_vs_gnd"));  // only the secondary side has it
  EXPECT_EQ(stream.commit(), code::attributeNotAvailable);
}
