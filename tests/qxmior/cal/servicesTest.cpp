// Temperature sensors, sources and the store's copy of constants.
#include "foundation/runtimeSession.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/calSourceRuntimeManager.h"
#include "qxmior/cal/calibrationDate.h"
#include "qxmior/cal/calibrationLimits.h"
#include "qxmior/cal/flashAccessor.h"
#include "qxmior/cal/temperatureSources.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
// Checks the services around a calibration against a simulated module: temperature sensors, the
// calibration source, access to the flash, the rounding of dates and the limits of constants. The
// capabilities found by a module's model name tell which sensors, limits or flash accessor belong
// to it. Calls then go through the service to the module, whose words, memory and messages are
// compared. Planted failures have to come back in the status.
const nOSTRALP100::tDeviceCaps& capsOf(const tDevice& device) {
  Status status;
  return *nOSTRALP100::tCapsList::findCapsByName(device.module->model.name, status);
}
tSensorBoard boardOf(const tDevice& device) { return {"", device.module->getGUID(), &capsOf(device)}; }

TEST(TemperatureSources, ReadInTheUnitOfTheirSensor) {
  // What is read is a whole number of the sensor's steps: 31.1 degrees are 497.6 sixteenths, which
  // become 498 and so 31.125. The negative cases show that the sign survives both widths.
  const struct {
    std::string_view model;
    f64 temperature, read;
  } cases[] = {{"PXIe-R821", -0.25, -0.25},  // quarters of a degree, 16 bits
               {"PXIe-R838", -1.0, -1.0},    // sixteenths, 32 bits
               {"PXIe-R838", 31.1, 31.125}};
  for (const auto& [model, temperature, read] : cases) {
    SCOPED_TRACE(testing::Message() << model << " at " << temperature);
    tDevice device(model);
    device->temperature = temperature;
    Status status;
    const auto source = createTemperatureSource(boardOf(device), status);
    ASSERT_TRUE(source);
    EXPECT_EQ(source->readTemperature(status), read);
    EXPECT_EQ(status.code, 0);

    // A failed query gives 0 degrees, which is a possible temperature too, so callers have to look
    // at the status.
    device->fail(kRuntimeMsgQueryArea, -123);
    EXPECT_EQ(source->readTemperature(status), 0);
    EXPECT_EQ(status.code, -123);
  }
}

TEST(TemperatureSources, AnswerOnlyForSensorsThatExist) {
  tDevice device("PXIe-R821");
  tSensorBoard board = boardOf(device);
  Status status;
  i32 raw = 0;
  u32 overflow = 1;
  device->temperature = -0.25;
  // Sensor 3 is the last one here. Its raw value is the count of quarters, so -0.25 degrees are
  // -1, and the overflow preset to 1 has to be overwritten with 0.
  EXPECT_EQ(tResamplingDSATempRetriever(board).readTemperature(3, &raw, &overflow, status), -0.25);
  EXPECT_EQ(raw, -1);
  EXPECT_EQ(overflow, 0u);
  EXPECT_EQ(status.code, 0);
  tResamplingDSATempRetriever(board).readTemperature(4, nullptr, nullptr, status);
  EXPECT_EQ(status.code, code::outsideTable);

  status.clear();
  device->traffic.clear();
  // A simulated board answers 0 before it looks at the sensor's number or the module: even sensor
  // 4, refused above, is no error, and no message is sent.
  board.isSimulated = true;
  EXPECT_EQ(tResamplingDSATempRetriever(board).readTemperature(4, nullptr, nullptr, status), 0);
  EXPECT_EQ(tTMP101CalibrationTemperature(board).readTemperature(status), 0);
  EXPECT_EQ(status.code, 0);
  EXPECT_TRUE(device->traffic.empty());

  // For this model no source is created, and the null pointer comes with an error in the status.
  tDevice haddix("PXIe-R904", u"Dev2");
  EXPECT_EQ(createTemperatureSource(boardOf(haddix), status), nullptr);
  EXPECT_EQ(status.code, code::internalInconsistency);
  // A source made without a board has no module to ask. The status is replaced in the argument
  // itself, so that the code of the step before can't be mistaken for the answer.
  tTMP101CalibrationTemperature().readTemperature(status = Status());
  EXPECT_EQ(status.code, code::notFound);
}

struct tBoastfulSensors : nQXMRL100::tPassiveSupervisor {  // tell of more values than anybody asked for
  // The first word is the count and the values follow it: 1000 are announced, but just one, the 7,
  // is sent.
  void control(u32, Block*, Block* output, Status& status) override {
    constexpr u32 words[] = {1000, 7};
    output->writeBytes(std::as_bytes(std::span(words)), status.code);
  }
};

TEST(TemperatureSources, DoNotBelieveTheCount) {
  tDevice device("PXIe-R821");
  const std::string name(capsOf(device).calibration.temperatureSupervisor);
  // Registered under the name that the capabilities give for the temperature supervisor, so that
  // readValues reaches this class. That has to happen before the call.
  const auto registration = nQXORB100::registered<tBoastfulSensors>(name.c_str());
  Status status;
  u32 value = 0;
  // The caller's span has room for one value, so the announced 1000 must be cut to 1; copying by
  // the count would write far beyond the variable.
  EXPECT_EQ(boardOf(device).readValues({&value, 1}, 0, status), 1u);
  EXPECT_EQ(value, 7u);
  EXPECT_EQ(status.code, 0);
}

TEST(CalSource, WritesToItsInstance) {
  tDevice device("PXIe-R812");
  Status status;
  tCalSourceRuntimeManager source(device->getGUID(), "");
  // Without an open runtime there is no instance to write to.
  source.setOutputEnabled(true, status);
  EXPECT_EQ(status.code, code::notFound);
  status.clear();
  source.openRuntime(17, status);
  source.writeOutputValue(0x00100020, status);
  source.setOutputEnabled(true, status);
  // Both words are looked up under instance 17, the one given to openRuntime: 920 holds the output
  // value and 921 whether the output is enabled.
  EXPECT_EQ(device->word(920, 17), 0x00100020u);
  EXPECT_EQ(device->word(921, 17), 1u);
  // A call that is given a failed status leaves the open runtime as it is. The next one, with a
  // good status, moves the source to instance 2 without a close in between.
  Status failed;
  failed.mergeCode(-123);
  source.openRuntime(0, failed);
  EXPECT_TRUE(source.isOpen());
  source.openRuntime(2, status);
  source.writeOutputValue(5, status);
  EXPECT_EQ(device->word(920, 2), 5u);
  source.closeRuntime(status);
  EXPECT_EQ(status.code, 0);
}

TEST(FlashAccessor, ReadsAndWritesTheStorage) {
  tDevice device("PXIe-R838");
  Status status;
  const auto accessor = createAs<iPXIe_QVFlashAccessor>(capsOf(device).flashAccessor, status);
  ASSERT_TRUE(accessor);
  // The accessor is created by the class name in the capabilities and knows its channel only from
  // here on, so this comes before any question about regions.
  accessor->initialize(device.channel, capsOf(device), false, status);
  const auto firmware = device->memory.region(flashRegion::firmware);
  const auto [address, size] = device->memory.region(flashRegion::userInformation);
  EXPECT_EQ(accessor->getRegion0Address(status), firmware.address);
  EXPECT_EQ(accessor->getRegion0Size(status), firmware.size);
  EXPECT_EQ(accessor->getRegion1Address(status), address);
  EXPECT_EQ(accessor->getRegion1Size(status), size);
  // Drops the messages of the region queries, so that the list below holds just one write and one
  // read.
  device->traffic.clear();
  accessor->writeRaw(bytesOf({1, 2, 3}), address, status);
  std::array<std::byte, 2> read;
  // Starting one byte after the written address skips the 1 and shows that addresses count in
  // bytes.
  accessor->readRaw(read, address + 1, status);
  EXPECT_EQ(std::vector(read.begin(), read.end()), bytesOf({2, 3}));
  // Each access is bracketed twice: commit and uncommit on the outside, begin and end within. The
  // write gives up its hold before the read takes its own.
  EXPECT_EQ(
      device.takeMessages(),
      (tMessages{action::commit, kRuntimeMsgBeginWrite, kRuntimeMsgWriteBytes, kRuntimeMsgEndAccess, action::uncommit,
                 action::commit, kRuntimeMsgBeginRead, kRuntimeMsgReadBytes, kRuntimeMsgEndAccess, action::uncommit}));
  EXPECT_EQ(status.code, 0);
  // The first call meets the failing query and answers 0. It leaves its error in the status, and
  // with that the second call answers 0xFFFFFFFF instead.
  device->fail(kRuntimeMsgQueryRegion, -123);
  EXPECT_EQ(accessor->getRegion0Address(status), 0u);
  EXPECT_EQ(accessor->getRegion0Address(status), 0xFFFFFFFF);
}

// The fraction counts in units of 2^-64 seconds, so 2^62 is a quarter. Halves go to the even
// second: 2.5 gives 2, 3.5 gives 4, and -3 plus a half, which is -2.5, gives -2. The fraction is
// added to negative seconds as well, so -3 and a quarter is -2.75 and gives -3. At INT64_MAX
// rounding up would overflow, so the seconds stay there.
TEST(CalibrationDate, IsTheClosestSecond) {
  constexpr u64 quarter = u64{1} << 62;
  const struct {
    tPALTime time;
    i64 seconds;
  } cases[] = {
      {{2 * quarter, 2}, 2}, {{2 * quarter, 3}, 4}, {{2 * quarter, -3}, -2},     {{quarter, -3}, -3},
      {{quarter, 1}, 1},     {{3 * quarter, 1}, 2}, {{0, INT64_MIN}, INT64_MIN}, {{3 * quarter, INT64_MAX}, INT64_MAX}};
  for (const auto& [time, seconds] : cases) EXPECT_EQ(timeToSeconds(time), seconds) << time.seconds;
}

TEST(CalibrationLimits, ExcludeTheirEnds) {
  tDevice device("PXIe-R812");
  const auto& caps = capsOf(device);
  const auto& limits = caps.calibration.ranges.front();
  Status status;
  // The middle entry lies within the limits, while the first and the last are the ends themselves
  // and are already outside.
  for (const auto& [constant, ends] : {std::pair{eConstant::gain, limits.gain}, {eConstant::offset, limits.offset}}) {
    SCOPED_TRACE(ends[1]);
    EXPECT_TRUE(isWithinCalLimits(ends[1], limits.interval, constant, caps, status));
    EXPECT_FALSE(isWithinCalLimits(ends[0], limits.interval, constant, caps, status));
    EXPECT_FALSE(isWithinCalLimits(ends[2], limits.interval, constant, caps, status));
  }
  // A range of -3 V to 3 V isn't in the table of this model. The answer is then no, without an
  // error in the status.
  EXPECT_FALSE(isWithinCalLimits(0, {{-3, 0, unit::volts}, {3, 0, unit::volts}}, eConstant::offset, caps, status));
  EXPECT_EQ(status.code, 0);
}

// The lower end loses its sign behind the k, and a zero has no unit, as in k0_5V. An exponent of
// -3 becomes the prefix m, so -80 with -3 is written as 80mV.
TEST(CalibrationLimits, NameTheirRange) {
  constexpr auto volts = [](i32 value, i16 exponent = 0) { return tPhysicalValue{value, exponent, unit::volts}; };
  EXPECT_EQ(formatRangeName({volts(-10), volts(10)}), "k10V_10V");
  EXPECT_EQ(formatRangeName({volts(-80, -3), volts(80, -3)}), "k80mV_80mV");
  EXPECT_EQ(formatRangeName({volts(0), volts(5)}), "k0_5V");
  EXPECT_EQ(physicalValueToString({5, 0, unit::none}), "5");
  // There is no status to report through, so a unit or an exponent without a suffix of its own
  // shows in the text: the digits stay and a fixed phrase follows them.
  EXPECT_EQ(physicalValueToString({5, 0, 7}), "5You didn't upd");
  EXPECT_EQ(physicalValueToString({5, -4, 1}), "5You didn't upd");
}
}  // namespace
}  // namespace nOSTRA100
