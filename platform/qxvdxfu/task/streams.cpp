/*
 * Carries samples between the runtime's streams and the caller. collect learns from the experts
 * which streams exist and where each channel lies in a raw scan; connect then fetches a source or
 * sink for the streams in use, and disconnect lets go of them. In between, read fills a buffer per
 * stream, scales the scans that all sources have delivered and keeps the rest, while write scales
 * into such buffers and then passes them to the sinks. Scan counts live on from one read to the
 * next until restart clears them.
 */
#include "platform/qxvdxfu/task/streams.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numeric>

#include "platform/module/signals.h"
#include "platform/names.h"
#include "platform/qxvdxfu/numbers.h"
#include "platform/qxvdxfu/task/values.h"

namespace nQXMSAI100 {
using namespace nQXMEL200;
using namespace nQXMSEL200;
using namespace nQXMSRL100;

namespace {
constexpr u64 kBlockBytes = 0x10000;  // stays in the processor's cache between a stream and its scalers

tTiming timingOf(iDeviceExpert& device, Status& status) {
  tTiming timing{.expert = interfaceOf<iTimingExpert>(device, status)};
  const auto get = [&](i32 id) { return numberOf(timing.expert, id, 0); };
  timing.type = static_cast<i32>(get(attribute::sampleTimingType));
  timing.mode = static_cast<i32>(get(attribute::sampleMode));
  timing.rate = timing.type == value::onDemand ? 0 : get(attribute::sampleClockRate);
  timing.samplesPerChannel = f64_convertToU64(get(attribute::samplesPerChannel));
  timing.isRetriggered = get(attribute::retrigger) != 0;
  Status none;  // inputs repeat nothing
  // A device without this attribute falls back to forbidRegeneration and so counts as not
  // repeating. A finite task doesn't repeat either, whatever the attribute says.
  const f64 regeneration = numberOf(device.getAttribute(attribute::regenerationMode, none), value::forbidRegeneration);
  timing.repeats = timing.mode != value::finite && regeneration != value::forbidRegeneration;
  return timing;
}

// The expressions of resistances and bridges end in volts, their users think in ohms and V/V.
f64 excitationOf(const tChannel& channel) {
  constexpr i32 excited[]{value::resistance,
                          value::strainGauge,
                          value::resistanceThermometer,
                          value::thermistor,
                          value::voltageWithExcitation,
                          15899,
                          15902,
                          15905,
                          value::bridge};
  const i32 type = static_cast<i32>(numberOf(&channel.expert, attribute::inputMeasurementType, 0));
  // For a voltage with excitation the user may want plain volts; a setting of 0 says so, and the
  // factor is then 1, which the scaler takes as none.
  const bool isPlain =
      type == value::voltageWithExcitation && numberOf(&channel.expert, attribute::excitedMeasurement, 1) == 0;
  if (isPlain || std::ranges::find(excited, type) == std::end(excited)) return 1;
  const f64 excitation = numberOf(&channel.expert, attribute::excitationActualValue, 0);
  // A missing or zero excitation becomes 1, so that the scaler never divides by zero.
  return excitation == 0 ? 1 : excitation;
}

modules::tScanChannel describe(const tChannel& channel, const tDataSpecification& place, iTimingExpert* timing) {
  return {.name = channel.physical.getPhysicalChannelNameVtrRef()[0],
          .setting =
              [&expert = channel.expert, timing](i32 id, f64 otherwise) {
                // NaN marks an attribute that the channel lacks. The timing expert is asked next,
                // and the given default comes last. Both lambdas hold a reference to the channel's
                // expert, so the description must not outlive it.
                const f64 ofChannel = numberOf(&expert, id, NAN);
                return std::isnan(ofChannel) ? numberOf(timing, id, otherwise) : ofChannel;
              },
          .text =
              [&expert = channel.expert, timing](i32 id) {
                Status none;
                const auto find = [&](iAttributeProvider* provider) {
                  return provider ? dynamic_cast<tAttribute<Name>*>(provider->getAttribute(id, none)) : nullptr;
                };
                const auto* ofChannel = find(&expert);
                const auto* text = ofChannel ? ofChannel : find(timing);
                return text ? Wide(text->coerced) : Wide();
              },
          .byteOffset = place.getByteOffset(),
          .dataType = place.getDataType()};
}

// Channel IDs are the positions of the scalers: three scalers get 0, 1 and 2. The strategy
// receives pointers into the scaler vector, which must therefore not grow or be cleared while the
// strategy uses them.
void hand(tScalingStrategy& strategy, auto& scalers, Status& status) {
  if (scalers.empty()) status.mergeCode(code::notSupported);  // a function generator takes no samples
  std::vector<iScaler*> all;
  for (auto& scaler : scalers) all.push_back(&scaler);
  std::vector<u32> positions(all.size());
  std::iota(positions.begin(), positions.end(), 0);
  strategy.setScalerVtr(all);
  strategy.setChannelIDVtr(positions);
}
}  // namespace

class tStreams::tDeadline {
 public:
  explicit tDeadline(f64 seconds) : seconds(seconds) { timer.start(); }
  u32 getMilliseconds() const {
    constexpr f64 forEver = UINT32_MAX;
    if (!(seconds >= 0)) return UINT32_MAX;  // a NaN, too
    // The rest is rounded up, so that a fraction of a millisecond still waits: of 0.5 s, with
    // 120'300 µs gone, 380 ms are left. Once the time is over this gives 0, not a negative number
    // that would wrap.
    const f64 left = std::ceil(seconds * 1e3 - static_cast<f64>(timer.elapsed()) * 1e-3);
    return static_cast<u32>(std::clamp(left, 0.0, forEver));
  }

 private:
  const f64 seconds;
  tTimerTimebaseEfficient timer;
};

void tStreams::collect(const tContext& context, Status& status) {
  all.clear(), inputs.clear(), outputs.clear();
  // Devices come first, because addChannel skips a channel whose device has no stream yet.
  for (const auto& device : context.getDevices()) addTerminals(*device, status);
  for (const auto& channel : context.getChannels()) addChannel(*channel, status);
}

void tStreams::addTerminals(const tDevice& device, Status& status) {
  auto* provider = interfaceOf<iTerminalProviderExpert>(*device.expert, status);
  if (!provider || status.isFatal()) return;
  std::vector<const tTerminal*> terminals;
  nQXMETL100::tVectorItemAdder<const tTerminal*> adder(terminals);
  u32 flag = 0;
  provider->addTerminals(adder, flag, status);
  // The timing is read once per device and copied into each of its streams.
  const tTiming timing = timingOf(*device.expert, status);
  for (const tTerminal* terminal : terminals)
    all.push_back({terminal->getPrimitiveID(), terminal->getRawDataWidth(), device.id, timing});
}

void tStreams::addChannel(const tChannel& channel, Status& status) {
  // Counters and function generators have no stream, and their channels no expressions that end in one.
  if (status.isFatal() || std::ranges::find(all, channel.device.id, &tStream::device) == all.end()) return;
  u32 count = 0;
  const auto ask = [&]<class Provider>(Provider*& provider) {
    provider =
        dynamic_cast<Provider*>(channel.expert.getInterfaceOrAskProvider(nQXORB100::classOf<Provider>(), status));
    return provider != nullptr;
  };
  // A channel is tried as an input first, and as an output if it offers no input expressions.
  if (iInputProviderExpert* input = nullptr; ask(input)) {
    const iInputExpression* head = input->getInputExpressions(count, status);
    if (!head) return void(status.mergeCode(code::notFound));
    addSample(channel, head->source(), false, status);
    // A hidden channel still takes up bytes in the scan and so was added to the stream above, but
    // without a scaler it gets no column in the caller's buffer.
    if (!channel.isHidden) inputs.emplace_back(*head, excitationOf(channel));
    return;
  }
  iOutputProviderExpert* output = nullptr;
  if (!ask(output)) return void(status.mergeCode(code::wrongClass));
  const iOutputExpression* head = output->getOutputExpressions(count, status);
  if (!head) return void(status.mergeCode(code::notFound));
  addSample(channel, head->target(), true, status);
  outputs.emplace_back(*head);
}

void tStreams::addSample(const tChannel& channel, const tDataSpecification& place, bool isOutput, Status& status) {
  const auto stream = std::ranges::find(all, place.getStream(), &tStream::id);
  if (stream == all.end()) return void(status.mergeCode(code::notFound));
  stream->samples.push_back({&channel, &place});
  stream->isOutput = isOutput;
  // A scan reaches to the end of its farthest channel: offset 4 and width 2 make it at least 6
  // bytes long.
  stream->bytesPerScan = std::max(stream->bytesPerScan, place.getByteOffset() + place.getWidth());
}

// Needs the streams from collect and a runtime whose supervisors exist. A stream that no channel
// uses is not looked up and gets neither source nor sink, yet it is described like the others; a
// used one that finds neither is an error.
void tStreams::connect(nQXMRL110::iRuntime& runtime, Status& status) {
  if (status.isFatal()) return;
  for (tStream& stream : all) {
    auto* supervisor = stream.samples.empty() ? nullptr : runtime.find(stream.id, status);
    auto* input = dynamic_cast<iInputStreamPrimitiveSupervisor*>(supervisor);
    auto* output = dynamic_cast<iOutputStreamPrimitiveSupervisor*>(supervisor);
    if (input && !stream.isOutput) stream.source = input->getInputStream();
    if (output && stream.isOutput) stream.sink = output->getOutputStream();
    if (!stream.samples.empty() && !stream.source && !stream.sink) status.mergeCode(code::wrongClass);
    std::vector<modules::tScanChannel> channels;
    for (const tSample& sample : stream.samples)
      channels.push_back(describe(*sample.channel, *sample.place, stream.timing.expert));
    modules::describeStream(stream.id, {.device = stream.device,
                                        .output = stream.isOutput,
                                        .repeats = stream.timing.repeats,
                                        .rate = stream.timing.rate,
                                        .bytesPerScan = stream.bytesPerScan,
                                        .channels = std::move(channels),
                                        .task = &runtime});
  }
}

void tStreams::disconnect(Status& status) {
  for (tStream& stream : all) {
    withOwnStatus(status, [&](Status&) { modules::forgetStream(stream.id); });
    // Without source and sink, fill and write pass over the stream until the next connect.
    stream.source = nullptr, stream.sink = nullptr;
  }
}

// The supervisor of an output need not learn that its task has stopped.
void tStreams::stopOutputs() {
  Status gone;
  for (const tStream& stream : all)
    if (stream.sink) modules::stopStream(stream.id, gone);
}

void tStreams::restart() {
  scansRead = 0;
  for (tStream& stream : all) stream.waiting = 0;
}

// The first stream's timing speaks for the whole task. On demand there is nothing to wait for; a
// continuous or retriggered task has no end of its own. A finite one with inputs is done when its
// samples have been read: with 1000 per channel, not yet at 999.
bool tStreams::isDone() const {
  if (all.empty()) return false;
  const tTiming& timing = all[0].timing;
  if (timing.type == value::onDemand) return true;
  const bool hasEnd = timing.mode == value::finite && !timing.isRetriggered;
  return hasEnd && (inputs.empty() || scansRead >= timing.samplesPerChannel);
}

// One channel wider than two bytes makes the codes of all channels four bytes wide, in its own
// direction.
u32 tStreams::getCodeWidth(bool output) const {
  const auto isWide = [](const auto& scaler) { return scaler.getWidth() > sizeof(i16); };
  const bool isAnyWide = output ? std::ranges::any_of(outputs, isWide) : std::ranges::any_of(inputs, isWide);
  return isAnyWide ? sizeof(i32) : sizeof(i16);
}

// Buffers grow but don't shrink, and resize keeps their content, so scans left over from an
// earlier read survive. The spans returned cover the first scan and point into the buffers; a
// later call that grows them makes the spans invalid.
tRawScan tStreams::makeRoom(u64 scans, bool isOutput) {
  tRawScan first;
  for (tStream& stream : all) {
    if (stream.isOutput != isOutput) continue;
    if (stream.scans.size() < scans * stream.bytesPerScan) stream.scans.resize(scans * stream.bytesPerScan);
    first.streams.push_back({stream.id, std::span(stream.scans).first(stream.bytesPerScan)});
  }
  return first;
}

// Tops up each source's buffer to the wanted number of scans and returns what all of them have. If
// one holds 100 and another 60, the result is 60; the other 40 stay counted in waiting and are not
// read again.
u64 tStreams::fill(u64 scans, const tDeadline& deadline, Status& status) {
  u64 ready = scans;
  for (tStream& stream : all) {
    if (!stream.source || status.isFatal()) continue;
    if (stream.waiting < scans) {
      const u32 missing = static_cast<u32>(scans - stream.waiting);
      stream.waiting +=
          stream.source->read(missing, deadline.getMilliseconds(), &stream.scans[stream.waiting * stream.bytesPerScan],
                              missing * stream.bytesPerScan, nullptr, status);
    }
    ready = std::min(ready, stream.waiting);
  }
  return status.isFatal() ? 0 : ready;
}

u64 tStreams::read(u64 scans, f64 seconds, tScalingStrategy& strategy, Status& status) {
  hand(strategy, inputs, status);
  u64 block = std::min(scans, kBlockBytes);
  // Limits a block to about kBlockBytes of the stream with the longest scans: 16 bytes per scan
  // allow 4097 scans. The added 1 keeps the block from becoming zero, and max avoids a division by
  // zero.
  for (const tStream& stream : all) block = std::min(block, 1 + kBlockBytes / std::max(1u, stream.bytesPerScan));
  const tRawScan first = makeRoom(block, false);
  const tDeadline deadline(seconds);
  u64 done = 0, wanted = 0, ready = 0;
  // Both counts start at 0 to let the first pass in. After that a block that came up short ends
  // the loop, and the caller gets the scans done so far.
  while (done < scans && ready == wanted && status.isNotFatal()) {
    wanted = std::min(scans - done, block);
    ready = fill(wanted, deadline, status);
    if (ready == 0) break;
    scaleScans(strategy, done, first, ready, status);
    done += ready;
    for (tStream& stream : all) {
      if (!stream.source) continue;
      stream.waiting -= ready;
      if (stream.waiting == 0) continue;
      std::byte* begin = stream.scans.data();
      // Moves the left-over scans to the front, where fill and the spans in first expect the
      // oldest one. With 100 waiting and 60 scaled, 40 move; source and target may overlap, which
      // memcpy would not allow.
      std::memmove(begin, begin + ready * stream.bytesPerScan, stream.waiting * stream.bytesPerScan);
    }
  }
  // Counts scans even if an error ended the loop, since isDone compares this total with the
  // samples per channel.
  scansRead += done;
  strategy.endScaling(done, status);
  return done;
}

u64 tStreams::write(u64 scans, tScalingStrategy& strategy, Status& status) {
  hand(strategy, outputs, status);
  tRawScan first = makeRoom(scans, true);
  // All channels are scaled before a sink gets anything, so a fatal error here leaves the sinks
  // untouched.
  strategy.scale(0, reinterpret_cast<u64>(&first), scans, status);
  u64 written = scans;
  for (tStream& stream : all) {
    if (!stream.sink || status.isFatal()) continue;
    if (isOnDemand()) modules::startStream(stream.id, status);  // registers don't tell whose samples they get
    const auto* samples = reinterpret_cast<const i16*>(stream.scans.data());
    // The result is the smallest number that a sink took: 100 and 80 give 80.
    written = std::min<u64>(written, stream.sink->write(static_cast<u32>(scans), 0, samples, 0, status));
  }
  return status.isFatal() ? 0 : written;
}
}  // namespace nQXMSAI100
