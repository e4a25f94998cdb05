// Samples that the host fetches one scan at a time.
#include "qxmiox/ai/transfer/onDemandDataTransferExpert.h"
#include "qxmiox/ai/transfer/singlePointDataTransferExpert.h"
#include "tests/qxmiox/transfer/fixture.h"

using tOnDemand = tBound<tPXIe_QV_AIOnDemandDataTransferExpert>;
using tSinglePoint = tBound<tPXIe_QV_AI_HWTSPDataTransferExpert>;
using nOSTRA100::tInputHWTSPControllerSettings;
using nOSTRA100::tInputImmediateTransferSettings;

// Checks the two ways of transfer that work without a buffer: on demand, and hardware-timed single
// point. Each test sets attributes on a fixture, commits, and then looks up the record by its
// primitive ID or compares the error code. Later commits on the same fixture replace, update or
// remove what the earlier ones stored, so the order of steps within a test matters. The start and
// stop operations show which primitives would run, and in which order.
TEST(OnDemandTransfer, RecordSaysWhoStartsTheScans) {
  struct {
    i32 timing, mode;
    u32 finite, periodic;
    f64 period;
  } const cases[]{
      {value::onDemand, value::finite, 0, 0, 1 / 250000.0},
      {value::sampleClock, value::finite, 1, 1, 1 / 1000.0},
      {value::sampleClock, value::continuous, 0, 1, 1 / 1000.0},
  };
  for (const auto& c : cases) {
    // The sum is only a label in the failure message.
    SCOPED_TRACE(c.timing + c.mode);
    tOnDemand bound;
    bound.timing.settings.set(attribute::sampleTimingType, c.timing);
    bound.timing.settings.set(attribute::sampleMode, c.mode);
    ASSERT_EQ(bound.commit(), 0);
    const u32 id = bound.transfer.getStreamPrimitiveID();
    const auto* record = bound.store.find<tInputImmediateTransferSettings>(id);
    ASSERT_NE(record, nullptr);
    EXPECT_EQ(bound.store.records.at(id).supervisor, "nOSTRA100::tInputImmediateTransferSupervisor");
    // Two samples of 2 bytes make the 4 bytes a scan that the buffered record holds as one number.
    EXPECT_EQ(record->transfer.samplesPerScan, 2u);
    EXPECT_EQ(record->transfer.bytesPerSample, 2u);
    EXPECT_EQ(record->transfer.finite, c.finite);
    EXPECT_EQ(record->transfer.periodic, c.periodic);
    // The period is a count of whole seconds plus a 64-bit binary fraction. Below one second
    // everything is in the fraction, and scaling by 2^-64 turns it back into seconds: 1/1000 s is
    // stored as about 1.8e16.
    EXPECT_EQ(record->transfer.samplePeriod.seconds, 0);
    EXPECT_NEAR(std::ldexp(record->transfer.samplePeriod.fraction, -64), c.period, 1e-18);
    EXPECT_EQ(record->transfer.waitMode, 1);
    EXPECT_EQ(record->peer.notifyPeerID, 77u);
    EXPECT_EQ(record->peer.name, "nOSTRA100::tInputImmediateTransferPrimitiveFactory");
    // The commit writes back what is in force, so a user who asks for the buffer size reads 0.
    EXPECT_EQ(bound.device.settings.at<u64>(attribute::inputBufferSize).coerced, 0u);
    EXPECT_EQ(bound.device.channels[1].at<i32>(attribute::inputTransferMechanism).coerced, value::onDemandTransfer);

    Status status;
    // Removal must take the record out of the store and also leave no primitive to control at
    // commit.
    bound.transfer.removeSettings(status);
    EXPECT_TRUE(bound.store.records.empty());
    EXPECT_TRUE(bound.operations(&iPXIe_QVDataTransferSubExpert::addCommitControlOperations).empty());
  }
}

TEST(OnDemandTransfer, RefusesConflictingSettings) {
  struct {
    i32 code;
    // Applied to a fresh fixture just before its commit. Cases with code 0 mark the near
    // neighbours that must still pass, such as an explicit buffer size of 0.
    std::function<void(tOnDemand&)> set;
  } const cases[]{
      {code::bufferWithOnDemand, [](tOnDemand& b) { b.device.settings.set(attribute::inputBufferSize, u64{1000}); }},
      {0, [](tOnDemand& b) { b.device.settings.set(attribute::inputBufferSize, u64{0}); }},
      {code::mechanismNotOnDemand,
       [](tOnDemand& b) { b.device.setAll(attribute::inputTransferMechanism, value::dma); }},
      {code::mechanismWithOnDemand,
       [](tOnDemand& b) {
         // The same DMA wish as in the case before; only the timing type differs, and it decides
         // which of the two codes is reported.
         b.device.setAll(attribute::inputTransferMechanism, value::dma);
         b.timing.settings.set(attribute::sampleTimingType, value::onDemand);
       }},
      {code::valueOutOfRange,  // the first channel speaks for all
       [](tOnDemand& b) { b.device.channels[0].set(attribute::rawDataCompressionType, 12555); }},
      {0, [](tOnDemand& b) { b.device.channels[1].set(attribute::rawDataCompressionType, 12555); }},
      {code::memoryMappedWithBuffer, [](tOnDemand& b) { b.device.setAll(attribute::inputMemoryMapped, 1u); }},
      {code::memoryMappedWithOnDemand,
       [](tOnDemand& b) {
         // Here too the timing type picks the code: with on-demand timing the clash is reported
         // against that, otherwise against the buffer.
         b.device.setAll(attribute::inputMemoryMapped, 1u);
         b.timing.settings.set(attribute::sampleTimingType, value::onDemand);
       }},
      {code::waitModeNotAllowed,
       [](tOnDemand& b) { b.device.settings.set(attribute::inputWaitMode, value::bufferWait); }},
      {code::waitModeNotAllowed,
       [](tOnDemand& b) { b.device.settings.set(attribute::inputWaitMode, value::chipWait); }},
      {0, [](tOnDemand& b) { b.device.settings.set(attribute::inputWaitMode, value::yield); }},
  };
  for (const auto& c : cases) {
    // The index in the table, since several cases share a code.
    SCOPED_TRACE(&c - cases);
    tOnDemand bound;
    c.set(bound);
    EXPECT_EQ(bound.commit(), c.code);
    // All or nothing: a refused commit must not leave a record behind, and an accepted one must.
    EXPECT_EQ(bound.store.records.empty(), c.code != 0);
  }
}

TEST(OnDemandTransfer, MappedRecordTakesThePlaceOfTheOther) {
  tOnDemand bound;
  ASSERT_EQ(bound.commit(), 0);
  // Kept before the second commit, because the mapped transfer runs under another ID.
  const u32 direct = bound.transfer.getStreamPrimitiveID();
  bound.transfer.memoryMapping.onDemand = true;
  ASSERT_EQ(bound.commit(), 0);
  const auto started = bound.operations(&iPXIe_QVDataTransferSubExpert::addStartControlOperations);
  // Must stop the test on failure, as the lines below use started[0].
  ASSERT_EQ(started.size(), 1u);
  EXPECT_NE(started[0], direct);
  // The old record has to go; otherwise two records would describe one transfer.
  EXPECT_EQ(bound.store.find<tInputImmediateTransferSettings>(direct), nullptr);
  EXPECT_EQ(bound.store.find<tInputImmediateTransferSettings>(started[0])->transfer.strobeSelect, 0u);
  EXPECT_EQ(bound.store.records.size(), 2u);  // and the mapped registers
}

// One fixture goes through five commits: a first one, one without changes, one with a channel
// less, one with mapping and one that fails. Each step builds on the state the last one left.
TEST(SinglePointTransfer, RecordFollowsTheSampleClock) {
  tSinglePoint bound;
  bound.timing.settings.set(attribute::sampleClockRate, 0.25);
  ASSERT_EQ(bound.commit(), 0);
  const u32 id = bound.transfer.getStreamPrimitiveID();
  const auto* record = bound.store.find<tInputHWTSPControllerSettings>(id);
  ASSERT_NE(record, nullptr);
  EXPECT_EQ(record->controller.channels, 2u);
  // A rate of 0.25 gives a period of 4 s, a whole number with an empty fraction, so it can be
  // compared exactly.
  EXPECT_EQ(record->controller.samplePeriod, (Time128{.seconds = 4}));
  EXPECT_EQ(record->controller.waitMode, 0);
  EXPECT_EQ(record->identifier.component, "InputHWTSPControllerPrimitive");

  ASSERT_EQ(bound.commit(), 0);
  // Committing equal settings again must not mark the record as changed; dropping one of the two
  // channels must.
  EXPECT_EQ(bound.store.records.at(id).changed, 0u);
  bound.device.channels.pop_back();
  ASSERT_EQ(bound.commit(), 0);
  EXPECT_EQ(bound.store.records.at(id).changed, 1u);

  bound.transfer.memoryMapping.singlePoint = true;
  ASSERT_EQ(bound.commit(), 0);
  const u32 mapped = bound.transfer.getStreamPrimitiveID();
  EXPECT_NE(mapped, id);
  // The mapped record comes on top of the first one and refers to it by ID, so both have to be in
  // the store.
  EXPECT_EQ(bound.store.find<tInputHWTSPControllerSettings>(mapped)->controllerPeerID, id);
  // The controller starts before the mapped primitive that refers to it, and stops after it.
  EXPECT_EQ(bound.operations(&iPXIe_QVDataTransferSubExpert::addStartControlOperations), (std::vector{id, mapped}));
  EXPECT_EQ(bound.operations(&iPXIe_QVDataTransferSubExpert::addStopControlOperations), (std::vector{mapped, id}));

  bound.transfer.memoryMapping.singlePoint = false;
  // Makes a store call fail during the commit that takes the mapping away. The error must come
  // through, and the mapped record must still be gone.
  bound.store.callsToFailure = 1;
  EXPECT_EQ(bound.commit(), code::notFound);
  EXPECT_EQ(bound.store.records.size(), 1u);  // nothing stays mapped
}

// Naming DMA outright is allowed, as single point needs it anyway. Attribute 8941 takes 10 but not
// 9, which pins its lower bound.
TEST(SinglePointTransfer, RefusesConflictingSettings) {
  struct {
    i32 code;
    std::function<void(tSinglePoint&)> set;
  } const cases[]{
      {code::singlePointNeedsDma,
       [](tSinglePoint& b) { b.device.setAll(attribute::inputTransferMechanism, value::onDemandTransfer); }},
      {0, [](tSinglePoint& b) { b.device.setAll(attribute::inputTransferMechanism, value::dma); }},
      {code::bufferWithSinglePoint,
       [](tSinglePoint& b) { b.device.settings.set(attribute::inputBufferSize, u64{1000}); }},
      {code::memoryMappedSinglePointNotSupported,
       [](tSinglePoint& b) { b.device.setAll(attribute::inputMemoryMapped, 1u); }},
      {code::waitModeNotAllowed,
       [](tSinglePoint& b) { b.device.settings.set(attribute::inputWaitMode, value::bufferWait); }},
      {code::waitModeNotAllowed,
       [](tSinglePoint& b) {
         // The refusal of this wait mode is checked with mapping switched on.
         b.transfer.memoryMapping.singlePoint = true;
         b.device.settings.set(attribute::inputWaitMode, value::chipWait);
       }},
      {code::valueOutOfRange, [](tSinglePoint& b) { b.timing.settings.set(8941, 9u); }},
      {0, [](tSinglePoint& b) { b.timing.settings.set(8941, 10u); }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    tSinglePoint bound;
    c.set(bound);
    EXPECT_EQ(bound.commit(), c.code);
    EXPECT_EQ(bound.store.records.empty(), c.code != 0);
  }
}
