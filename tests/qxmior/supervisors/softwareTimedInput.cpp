// Samples that are read one by one from the chip.
#include <thread>

#include "platform/qxvdxfu/streams.h"
#include "qxmior/settings/input.h"
#include "stage.h"

// AllocatesNothingForAScan compares two readings of it, so its absolute value does not matter.
extern std::atomic<u64> allocations;

namespace {
using nOSTRA100::tInputImmediateTransferSettings, nQXMSRL100::iInputStreamPrimitiveSupervisor;

// A parameter called status would hide this address in the methods of the chip, therefore their
// Status is called s.
constexpr u32 status = 0x40, fifoEmpty = 1 << 12;

// A write to the status address starts a scan and adds as many samples as there are channels. A
// read of that address tells the error bits and whether samples are waiting; a read of address 0
// takes one sample. Tests change channels or waiting to make samples late or to let them come
// without a strobe.
struct tInputChip : tChip {  // counts: every sample is one more than the last
  u32 channels = 3, next = 0, waiting = 0;
  std::vector<u32> strobes;
  u32 errors = 0;
  i32 busCode = 0;
  u32 read32(u32 address, Status& s) override {
    if (address == status) return errors | (waiting ? 0 : fifoEmpty);
    EXPECT_EQ(address, 0u);
    // The error comes before the sample is taken, so a failed read leaves next and waiting as they
    // were and the same sample comes again.
    s.mergeCode(busCode);
    if (s.isFatal()) return 0;
    --waiting;
    return next++;
  }
  void write32(u32 address, u32 value, Status&) override {
    EXPECT_EQ(address, status);
    // Strobes are kept only as far as the reserved room goes, so the chip itself never allocates
    // while allocations are counted. Beyond the 100 of the fixture, samples still come but the
    // list stays as it is.
    if (strobes.size() < strobes.capacity()) strobes.push_back(value);
    waiting += channels;
  }
};

// Gets the message about a timeout and answers with an error of its own, which must not replace
// the code that the reader sees.
struct tTimingEngine : nQXMRL100::tPassiveSupervisor {
  u32 timeouts = 0;
  void control(u32 action, Block*, Block*, Status& s) override {
    timeouts += action == kRuntimeMsgReadTimedOut;
    s.mergeCode(-1);  // nobody's concern
  }
};

// Lets a timeout of one millisecond pass after at most a thousand looks, without real waiting.
// getTime stands still, so the start times of scans can be compared exactly.
struct tTicking : iClock {  // a microsecond goes by at every look
  u64 now = 0;
  tPALTime getTime() override { return {0, 1000}; }
  u64 getMicroseconds() override { return ++now; }
  void sleep(u64 microseconds) override { now += microseconds; }
};

struct tSink : nQXMSRL100::iTimingSink {
  // The interval begins as {1, 1} to tell a sink that was never called from one that was given
  // zero.
  Time128 start, interval{1, 1};
  void setStartTime(Time128 value) override { start = value; }
  void setInterval(Time128 value) override { interval = value; }
};

struct tSoftwareTimedInput : testing::Test {
  tStage stage;
  tInputChip chip;
  tTimingEngine engine;
  tInputImmediateTransferSettings settings;
  std::unique_ptr<iInputStreamPrimitiveSupervisor> supervisor;
  std::array<u32, 64> buffer{};
  i32 code = 0;

  // A scan is three samples of four bytes, 12 bytes in all, so the buffer of 256 bytes has room
  // for 21 scans.
  tSoftwareTimedInput() {
    Status s;
    supervisor = createAs<iInputStreamPrimitiveSupervisor>("nOSTRA100::tInputUserImmediateTransferSupervisor", s);
    chip.strobes.reserve(100);
    stage.peers = {{1, &chip}, {2, &engine}};
    settings.transfer.samplesPerScan = chip.channels;
    settings.transfer.bytesPerSample = 4;
    settings.peer.mappedIOPeerID = 1;
    settings.peer.notifyPeerID = 2;
  }
  // The clock is a local of the test body and is gone by now. It has to be taken away before the
  // members, and with them the supervisor, are destroyed.
  ~tSoftwareTimedInput() override { setClock(nullptr); }

  // A failed ASSERT leaves only this function; the test that called it goes on.
  void run() {
    ASSERT_EQ(stage.bringUp(*supervisor, settings), 0);
    EXPECT_EQ(control(*supervisor, action::commit), 0);
    EXPECT_EQ(control(*supervisor, action::start), 0);
  }
  u32 read(u32 scans, u32 timeoutMs = 1000, u32 bytes = sizeof buffer, nQXMSRL100::iTimingSink* sink = nullptr) {
    Status s;
    const u32 count = supervisor->getInputStream()->read(scans, timeoutMs, buffer.data(), bytes, sink, s);
    code = s.code;
    return count;
  }
  std::vector<u32> samples(u32 count) const { return {buffer.begin(), buffer.begin() + count}; }
};
}  // namespace

TEST_F(tSoftwareTimedInput, ReadsWholeScansInChannelOrder) {
  run();
  EXPECT_EQ(read(2), 2u);
  EXPECT_EQ(samples(6), (std::vector<u32>{0, 1, 2, 3, 4, 5}));
  EXPECT_EQ(chip.strobes, (std::vector<u32>{0x40000, 0x40000}));
  EXPECT_EQ(code, 0);

  settings.transfer.strobeSelect = 0;
  settings.transfer.bytesPerSample = 2;
  settings.transfer.waitMode = 2;
  // New settings take effect with the next bringUp, so the supervisor comes down before run.
  stage.bringDown(*supervisor);
  run();
  chip.strobes.clear();
  EXPECT_EQ(read(1, 1000, 6), 1u);
  // Two samples of 16 bits share a word, the earlier one in the lower half. The six bytes end in
  // the middle of the second word, whose upper half is still zero from the first read.
  EXPECT_EQ(samples(2), (std::vector<u32>{7 << 16 | 6, 8}));
  EXPECT_EQ(chip.strobes, std::vector<u32>{1});
}

TEST_F(tSoftwareTimedInput, EndsWithTheLastScanOfAFiniteAcquisition) {
  settings.transfer.finite = 1;
  settings.transfer.scansToAcquire = 5;
  run();
  EXPECT_EQ(read(3), 3u);
  // Fewer scans than asked for are no error as long as there are some. Only a read that finds none
  // left reports the end, and it sends no strobe: five scans, five strobes.
  EXPECT_EQ(read(3), 2u);
  EXPECT_EQ(code, 0);
  EXPECT_EQ(read(3), 0u);
  EXPECT_EQ(code, code::acquisitionComplete);
  EXPECT_EQ(chip.strobes.size(), 5u);
  // Another start begins the count of five anew, without a stop or commit in between.
  control(*supervisor, action::start);
  EXPECT_EQ(read(3), 3u);
}

TEST_F(tSoftwareTimedInput, GoesOnWithAScanThatWasCutOff) {
  tTicking clock;
  setClock(&clock);
  settings.transfer.finite = 1;
  settings.transfer.scansToAcquire = 3;
  run();
  // The strobe now brings one sample of three, so the scan stays open and the read counts no scan.
  chip.channels = 1;  // the other samples are late
  EXPECT_EQ(read(2, 1), 0u);
  EXPECT_EQ(code, code::readTimedOut);
  EXPECT_EQ(engine.timeouts, 1u);
  EXPECT_EQ(chip.strobes.size(), 1u);
  EXPECT_GE(clock.now, 1000u);
  EXPECT_EQ(read(2, 1), 0u);  // still nothing

  // The two missing samples come without a strobe. The read first completes the open scan with
  // them and then strobes once for the second, hence two strobes in all, and sample 0 from before
  // the timeout is still delivered.
  chip.waiting = 2;
  chip.channels = 3;
  EXPECT_EQ(read(2), 2u);
  EXPECT_EQ(samples(6), (std::vector<u32>{0, 1, 2, 3, 4, 5}));
  EXPECT_EQ(chip.strobes.size(), 2u);
  EXPECT_EQ(read(2), 1u);  // no scan of the three is missing
  EXPECT_EQ(samples(3), (std::vector<u32>{6, 7, 8}));

  control(*supervisor, action::start);
  chip.channels = 0;
  read(1, 1);
  // Three strobes for the finished scans, one for the scan that got nothing and one after this
  // start make five. If the open scan were kept, the last read would wait for it and send no
  // strobe.
  control(*supervisor, action::start);  // forgets the scan
  chip.channels = 3;
  EXPECT_EQ(read(1), 1u);
  EXPECT_EQ(chip.strobes.size(), 5u);
}

TEST_F(tSoftwareTimedInput, AbortsFromAnotherThread) {
  run();
  chip.channels = 0;  // nothing comes
  // It does not matter whether the abort comes before the read or during its wait, since it lasts
  // until the next commit. The minute of timeout is never used up, and the timing engine hears
  // nothing of a timeout.
  std::thread aborter([&] {
    Status s;
    supervisor->abort(s);
  });
  EXPECT_EQ(read(1, 60000), 0u);
  aborter.join();
  EXPECT_EQ(code, code::aborted);
  EXPECT_EQ(engine.timeouts, 0u);
  // Samples would come now, but the abort still holds.
  chip.channels = 3;
  read(1);
  EXPECT_EQ(code, code::aborted);
  control(*supervisor, action::commit);
  control(*supervisor, action::start);
  EXPECT_EQ(read(1), 1u);
  EXPECT_EQ(code, 0);
}

TEST_F(tSoftwareTimedInput, ReportsErrorsOfTheChip) {
  settings.transfer.samplesPerScan = chip.channels = 5;
  run();
  // When several bits are set the lowest one is reported: 10 before 11, and 11 before 15.
  for (const auto& [bits, expected] : {std::pair{1u << 10 | 1u << 11, code::inputStatusBit10},
                                       {1u << 11 | 1u << 15, code::inputStatusBit11},
                                       {1u << 15, code::inputStatusBit15}}) {
    SCOPED_TRACE(bits);
    chip.errors = bits;
    EXPECT_EQ(read(2), 0u);
    EXPECT_EQ(code, expected);
  }
  chip.errors = 0;
  chip.busCode = -7;
  read(1);
  EXPECT_EQ(code, -7);
  chip.busCode = 0;
  EXPECT_EQ(read(1), 1u);
  EXPECT_EQ(samples(5), (std::vector<u32>{0, 1, 2, 3, 4}));  // no sample is lost
  // All five reads of this test share one strobe, because a scan that was started before an error
  // is continued and not started again.
  EXPECT_EQ(chip.strobes.size(), 1u);
}

TEST_F(tSoftwareTimedInput, RefusesWhatItCannotRead) {
  EXPECT_EQ(read(0), 0u);
  EXPECT_EQ(code, 0);
  read(1);  // not programmed yet
  EXPECT_EQ(code, code::internalInconsistency);

  run();
  // Two scans need 24 bytes, one more than the caller allows.
  read(2, 1000, 23);
  EXPECT_EQ(code, code::internalInconsistency);
  read(0xFFFFFFFF);
  EXPECT_EQ(code, code::internalInconsistency);
  // The refusals come before anything is started on the chip.
  EXPECT_TRUE(chip.strobes.empty());
  for (const auto& [channels, width] : {std::pair{0u, 4u}, {3u, 0u}, {3u, 3u}, {0xFFFFFFFFu, 4u}}) {
    SCOPED_TRACE(testing::Message() << channels << " channels of " << width);
    settings.transfer.samplesPerScan = channels;
    settings.transfer.bytesPerSample = width;
    Status s;
    // setSettings takes these values without complaint; it is the read that checks them.
    supervisor->setSettings(&settings, s);
    EXPECT_EQ(s.code, 0);
    read(1);
    EXPECT_EQ(code, code::internalInconsistency);
  }
  stage.bringDown(*supervisor);
  read(1);
  EXPECT_EQ(code, code::internalInconsistency);
  Status s;
  supervisor->getInputStream()->secondOperation(s);
  EXPECT_EQ(s.code, code::inputStreamOperationNotSupported);
}

TEST_F(tSoftwareTimedInput, TellsTheTimesOfItsScans) {
  tTicking clock;
  setClock(&clock);
  run();
  tSink sink;
  // A read of no scans leaves the sink alone.
  read(0, 1, 0, &sink);
  EXPECT_EQ(sink.interval, (Time128{1, 1}));
  read(10, 1000, sizeof buffer, &sink);
  EXPECT_EQ(sink.start, (Time128{0, 1000}));
  EXPECT_EQ(sink.interval, Time128());

  settings.transfer.periodic = 1;
  settings.transfer.samplePeriod = {0x8000000000000001, 0};  // half a second and a little
  stage.bringDown(*supervisor);
  run();
  chip.strobes.clear();
  // Without strobes the samples have to be there already: the two reads take six scans, 18 of the
  // 30.
  chip.waiting = 30;
  read(5, 1000, sizeof buffer, &sink);
  EXPECT_EQ(sink.start, (Time128{0, 1000}));
  read(1, 1000, sizeof buffer, &sink);
  // Five periods after the first start: five times the fraction 0x8000000000000001 is
  // 0x8000000000000005 with a carry of two, which makes 1000 seconds 1002. The clock still says
  // 1000, so the time is counted from the scans and not read again.
  EXPECT_EQ(sink.start, (Time128{0x8000000000000005, 1002}));
  EXPECT_EQ(sink.interval, settings.transfer.samplePeriod);
  EXPECT_TRUE(chip.strobes.empty());  // the hardware starts the scans
}

TEST_F(tSoftwareTimedInput, AllocatesNothingForAScan) {
  run();
  Status s;
  auto& stream = *supervisor->getInputStream();
  const u64 before = allocations;
  // Bring-up and the checks stay outside the two readings. 500 scans go far beyond the strobes
  // that the chip keeps.
  for (int i = 0; i < 100; ++i) stream.read(5, 1000, buffer.data(), sizeof buffer, nullptr, s);
  EXPECT_EQ(allocations, before);
  EXPECT_EQ(s.code, 0);
}

TEST_F(tSoftwareTimedInput, ComesDownAfterAFailureInEveryStep) {
  // Each entry spoils one condition when called with true and restores it with false, next to the
  // code that bringUp must return. The restoring matters as much, since the following run expects
  // a bring-up without error.
  const std::pair<std::function<void(bool)>, i32> failures[]{
      {[&](bool fails) { stage.hasActions = !fails; }, code::wrongClass},
      {[&](bool fails) { settings.transfer.unsupportedOption = fails; }, code::internalInconsistency},
      {[&](bool fails) { settings.peer.mappedIOPeerID = fails ? 0xFFFFFFFF : 1; }, code::internalInconsistency},
      {[&](bool fails) { settings.peer.mappedIOPeerID = fails ? 2 : 1; }, code::wrongClass},
      {[&](bool fails) { settings.peer.notifyPeerID = fails ? 9 : 2; }, code::internalInconsistency},
      {[&](bool fails) { stage.actions.acquireCode = fails ? -5 : 0; }, -5},
      {[&](bool fails) { chip.isProgrammed = !fails; }, code::internalInconsistency},
  };
  for (const auto& failure : failures) {
    SCOPED_TRACE(&failure - failures);
    const auto& [breakIt, expected] = failure;
    breakIt(true);
    EXPECT_EQ(stage.bringUp(*supervisor, settings), expected);
    // Coming down from a half-finished bring-up must leave the supervisor fit for the complete run
    // that follows.
    stage.bringDown(*supervisor);
    breakIt(false);
    run();
    EXPECT_EQ(read(1), 1u);
    EXPECT_EQ(stage.bringDown(*supervisor), 0);
  }
  EXPECT_EQ(stage.actions.done, static_cast<int>(std::size(failures)));  // every run has told that it ended
  settings.transfer.waitMode = 0;
  stage.bringUp(*supervisor, settings);
  EXPECT_EQ(control(*supervisor, action::commit), code::notSupported);
  EXPECT_EQ(control(*supervisor, action::timingStart), code::notSupported);
}

TEST(SoftwareTimedInputOnAModule, ReadsItsTerminals) {
  tHost host("PXIe-R812");
  host.module->bench.terminals[u"ai0"].dc = 1;
  host.module->bench.terminals[u"ai1"].dc = -2;
  tInputImmediateTransferSettings settings;
  settings.transfer.samplesPerScan = 2;
  settings.transfer.bytesPerSample = 4;
  // The mapped IO is added first because its ID goes into the settings, here for both peers.
  settings.peer.mappedIOPeerID = settings.peer.notifyPeerID = host.addMappedIO("StreamCircuitMappedIO");
  const u32 id = host.add(settings, "nOSTRA100::tInputUserImmediateTransferSupervisor");
  ASSERT_EQ(host.program(), 0);

  modules::tScanDescription scan;
  scan.device = host.module->getGUID();
  // Two channels of four bytes make eight, in step with samplesPerScan and bytesPerSample above;
  // the second channel therefore starts at byte 4.
  scan.bytesPerScan = 8;
  scan.channels = {{.name = u"ai0", .dataType = 6}, {.name = u"ai1", .byteOffset = 4, .dataType = 6}};
  modules::describeStream(id, scan);
  host.control(id, action::commit);
  host.control(id, action::start);
  std::array<i32, 4> codes{};
  auto& stream = dynamic_cast<iInputStreamPrimitiveSupervisor&>(*host.runtime->find(id, host.status));
  EXPECT_EQ(stream.getInputStream()->read(2, 1000, codes.data(), sizeof codes, nullptr, host.status), 2u);
  EXPECT_GT(codes[0], 0);
  // The inputs are constant at 1 and -2, so the second code is minus twice the first, give or take
  // rounding, and both scans are alike.
  EXPECT_NEAR(codes[1], -2 * codes[0], 2);
  EXPECT_EQ(codes[2], codes[0]);
  EXPECT_EQ(codes[3], codes[1]);
  EXPECT_EQ(host.status.code, 0);
  modules::forgetStream(id);
}
