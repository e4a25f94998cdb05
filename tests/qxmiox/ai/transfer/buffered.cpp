// Samples that go through a buffer.
#include "platform/qxtolk3ru/dataTransfer.h"
#include "qxmiox/ai/transfer/inputDMADataTransferExpert.h"
#include "tests/qxmiox/transfer/fixture.h"

using tBuffered = tBound<tPXIe_QV_AI_DMADataTransferExpert>;

// Fills device and timing attributes, commits the buffered DMA expert and checks either the error
// code or the committed record. The settings must be in place before commit(), because the record
// is found afterwards by the stream primitive ID, and recordOf throws if a commit left none. The
// reference it returns points into the store of that fixture, so it must not outlive it.
static const nQXTOLK3X100::tInputDMATransferSettings& recordOf(tBuffered& bound) {
  const auto* record = bound.store.find<nQXTOLK3X100::tInputDMATransferSettings>(bound.transfer.getStreamPrimitiveID());
  if (!record) throw std::runtime_error("nothing committed");
  return *record;
}

// The expected requests fit a hundredth of a second of data at 4 bytes a scan: 5000 * 4 / 100 =
// 200. At rate 50 that would be 2 bytes, raised to one scan of 4; at 1e6 it would be 40000, held
// to 256. A buffer size set by the user wins even when it is smaller than the samples per channel.
TEST(BufferedTransfer, SettlesSizesForRateAndMode) {
  struct {
    i32 mode;
    f64 rate;
    u64 samples;
    std::optional<u64> userBuffer;
    u64 buffer;
    u32 request;  // bytes
    i32 overwrite;
  } const cases[]{
      {value::finite, 50, 1000, {}, 1000, 4, value::overwriteUnread},  // a request holds one scan at least
      {value::finite, 1e6, 1, {}, 2, 256, value::overwriteUnread},
      {value::continuous, 5000, 1000, {}, 5000, 200, value::keepUnread},
      {value::continuous, 5000, 8000, {}, 8000, 200, value::keepUnread},
      {value::continuous, 5000, 8000, 3000, 3000, 200, value::keepUnread},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.rate);
    tBuffered bound;
    bound.timing.settings.set(attribute::sampleMode, c.mode);
    bound.timing.settings.set(attribute::sampleClockRate, c.rate);
    bound.timing.settings.set(attribute::samplesPerChannel, c.samples);
    if (c.userBuffer) bound.device.settings.set(attribute::inputBufferSize, *c.userBuffer);
    // 0.25 has an exact binary form, so the record can be compared for equality.
    bound.device.settings.set(attribute::inputSleepTime, 0.25);
    ASSERT_EQ(bound.commit(), 0);
    const auto& record = recordOf(bound);
    EXPECT_EQ(record.transfer.bufferSize, c.buffer);
    EXPECT_EQ(record.transfer.requestSize, c.request);
    EXPECT_EQ(record.transfer.sleepTime, 0.25);
    EXPECT_EQ(record.transfer.bytesPerScan, 4u);
    EXPECT_EQ(record.transfer.timingControllerID, 77u);
    EXPECT_EQ(record.transfer.memoryMapped, 1u);
    EXPECT_EQ(record.overwriteMode, c.overwrite);
    EXPECT_EQ(record.sampleRate, c.rate);
    // The mechanism was never set here; the commit itself must write DMA back to each channel.
    for (tSettings& channel : bound.device.channels) {
      EXPECT_EQ(channel.at<i32>(attribute::inputTransferMechanism).coerced, value::dma);
    }
  }
}

TEST(BufferedTransfer, AnalogTriggerNeedsMorePretriggerSamples) {
  tBuffered bound;
  bound.timing.settings.set(attribute::referenceTriggerType, value::analogEdge);
  bound.timing.settings.set(attribute::pretriggerSamples, 100u);
  ASSERT_EQ(bound.commit(), 0);
  EXPECT_EQ(recordOf(bound).referenceTriggerType, value::analogEdge);
  // Two more than the 100 samples that were set.
  EXPECT_EQ(recordOf(bound).extraPretriggerSamples, 102u);
  EXPECT_EQ(recordOf(bound).overwriteMode, value::keepUnread);
}

TEST(BufferedTransfer, PackedSamplesFillWholeWords) {
  const auto commit = [](u32 channels, u64 samples, i32 mode) {
    // A new fixture for each call, so no setting carries over to the next.
    tBuffered bound("PXIe-R845", channels);
    bound.device.setAll(attribute::packedSamples, 1u);
    bound.timing.settings.set(attribute::samplesPerChannel, samples);
    bound.timing.settings.set(attribute::sampleMode, mode);
    return bound.commit();
  };
  // 15 samples in 45 bytes are 3 bytes each. An odd count cannot fill words; 24 samples make 72
  // bytes, which can. A continuous task has no last word to fill.
  EXPECT_EQ(commit(3, 5, value::finite), code::partialTransferUnit);  // 45 bytes
  EXPECT_EQ(commit(3, 8, value::finite), 0);
  EXPECT_EQ(commit(3, 5, value::continuous), 0);
}

TEST(BufferedTransfer, RefusesWhatTheTaskOrTheChipCannot) {
  tBuffered onDemand;
  onDemand.device.setAll(attribute::inputTransferMechanism, value::onDemandTransfer);
  EXPECT_EQ(onDemand.commit(), code::onDemandTransferWithInputBuffer);
  EXPECT_TRUE(onDemand.store.records.empty());

  tBuffered unmapped;
  unmapped.transfer.memoryMapping.buffered = false;
  EXPECT_EQ(unmapped.commit(), 0);
  // Without mapping the commit passes as long as nobody asks for it; an explicit wish is refused.
  unmapped.device.setAll(attribute::inputMemoryMapped, 1u);
  EXPECT_EQ(unmapped.commit(), code::memoryMappedInputNotSupported);

  tBuffered remote;  // the user's wish stands, but nothing is mapped from another host
  remote.store.remote = 1;
  remote.device.setAll(attribute::inputMemoryMapped, 1u);
  ASSERT_EQ(remote.commit(), 0);
  EXPECT_EQ(recordOf(remote).transfer.memoryMapped, 0u);

  tBuffered mistyped;
  // The value is 32 bits wide, while the size is a u64 elsewhere, so the commit must report the
  // type and not convert it.
  mistyped.device.settings.add(attribute::inputBufferSize, 1000u);
  EXPECT_EQ(mistyped.commit(), code::wrongClass);
}
