#include "platform/module/signals.h"

#include <algorithm>

#include "platform/module/filters.h"
#include "platform/module/terminals.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxmxdfu/supervisor.h"

namespace modules {
namespace {
constexpr double timebase = 100e6;  // Hz
constexpr std::size_t sourcePeriod = 2000;

struct tOwners {  // the module of each stream, which may be out of its slot by now
  std::mutex guard;
  std::map<u32, std::shared_ptr<tModule>> byStream;
  std::map<u32, std::shared_ptr<const tWaveform>> written;  // what a task played before its settings changed
};
tOwners& owners() {
  static tOwners& all = *new tOwners;
  return all;
}

void withStream(u32 id, Status& status, const auto& work) {
  if (status.isFatal()) return;
  if (const auto module = findModule(deviceOfStream(id))) {
    std::lock_guard guard(module->lock);
    const auto stream = module->signals.streams.find(id);
    if (stream != module->signals.streams.end()) {
      for (const auto& told : stream->second.told) obey(*module, *told);  // other tasks may have told it something else
      return work(*module, stream->second);
    }
  }
  status.mergeCode(code::notFound);
}

// A module divides its timebase as it was told. Of a clock from outside only the user knows the rate.
double clockRateOf(const tModule& module, const tScanDescription& description) {
  const u32 divisor = module.signals.clockDivisor;
  if (divisor == 0 || description.rate == 0 || description.channels.empty()) return description.rate;
  const tScanChannel& channel = description.channels[0];
  const Wide source = channel.text(attribute::sampleClockSource);
  const bool isOwn = source.empty() || source.ends_with(u"/SampleClockTimebase");
  return isOwn ? channel.setting(attribute::timebaseRate, timebase) / divisor : description.rate;
}

double playingRate(const tModule& module, const tScanDescription& description) {
  const bool isAtDACRate =
      !description.channels.empty() && description.channels[0].setting(attribute::bypassResampler, 0) != 0;
  return isAtDACRate ? module.family.dacRate : description.rate;
}

void hold(tModule& module, const tScanDescription& description, std::span<const double> scan) {
  for (std::size_t i = 0; i < description.channels.size(); ++i)
    module.bench.hold(description.channels[i].name, scan[i]);
}

void holdLast(tModule& module, const tStream& stream) {
  const std::size_t width = stream.description.channels.size();
  const std::vector<double>& levels = stream.waveform->levels;
  if (levels.size() >= width) hold(module, stream.description, std::span(levels).last(width));
}

std::shared_ptr<tWaveform> newWaveform(const tModule& module, const tScanDescription& description) {
  return std::make_shared<tWaveform>(
      tWaveform{{}, description.channels.size(), playingRate(module, description), description.repeats});
}

void play(tModule& module, tStream& stream) {
  stream.isPlayed = false;
  for (std::size_t i = 0; i < stream.description.channels.size(); ++i) {
    const Wide& name = stream.description.channels[i].name;
    const tOutput output{stream.waveform, stream.waveform->latest + i};
    module.signals.playing[name] = output;
    for (auto& [id, other] : module.signals.streams) {
      if (other.isRunning && !other.description.output) other.heard[name] = output;
    }
  }
  holdLast(module, stream);
}

void endPlaying(tModule& module, tStream& stream) {
  std::erase_if(module.signals.playing, [&](const auto& output) { return output.second.waveform == stream.waveform; });
  stream.isPlayed = true;
}

void write(tModule& module, tStream& stream, std::span<const double> levels) {
  const std::size_t width = stream.description.channels.size();
  if (width == 0 || levels.size() < width) return;
  if (stream.description.rate == 0) return hold(module, stream.description, levels.last(width));
  if (std::exchange(stream.isPlayed, false)) stream.waveform = newWaveform(module, stream.description);
  auto& [all, channels, rate, repeats, latest, forgotten] = *stream.waveform;
  const std::size_t begin = forgotten + all.size();
  all.insert(all.end(), levels.begin(), levels.end());
  if (!stream.isRunning) return;
  const std::size_t most = repeats ? 1000000 : 10000000;  // an input may still have to hear them
  if (repeats || begin >= most) latest = begin;
  holdLast(module, stream);
  if (all.size() < most) return;
  const std::size_t old = std::min(latest - forgotten, all.size() / 2 / width * width);
  all.erase(all.begin(), all.begin() + static_cast<std::ptrdiff_t>(old));
  forgotten += old;
}

std::shared_ptr<tModule> ownerOf(std::u16string_view terminal) {  // "/Dev1/te0/SampleClock"
  const std::size_t end = terminal.find(u'/', 1);
  if (!terminal.starts_with(u'/') || end == terminal.npos) return nullptr;
  return findModule(nQXMHWCF100::findDevice(terminal.substr(1, end - 1)));
}

// A module begins with another one when it has its clock and its start trigger from there.
double startLagOf(const tModule& module, const tScanChannel& channel) {
  if (channel.setting(attribute::startTriggerType, 0) != value::digitalEdge) return module.startLag;
  const Wide clock = channel.text(attribute::sampleClockSource);
  const auto clockOwner = clock.ends_with(u"/SampleClock") ? ownerOf(clock) : nullptr;
  const bool isSynchronized = channel.setting(attribute::syncPulseMode, 0) == value::syncPulseReceiver ||
                              (clockOwner && clockOwner.get() != &module);
  const auto starter = isSynchronized ? ownerOf(channel.text(attribute::startTriggerSource)) : nullptr;
  return starter ? starter->startLag : module.startLag;
}

void rewind(const tModule& module, tStream& input) {
  input.origin = 0;
  input.next = 0;
  input.heard = module.signals.playing;
  for (auto& [name, output] : input.heard)
    output.position = output.waveform->latest + output.position % output.waveform->channels;
}

// Hands out the readings of whole scans, channel by channel, to what `storeOf` gives for each. A reading that stays the
// same comes once, with the number of scans.
void sample(const tModule& module, tStream& stream, std::size_t scans, bool areCodes, const auto& storeOf) {
  const std::vector<tScanChannel>& channels = stream.description.channels;
  if (!stream.isRunning) rewind(module, stream);  // a read of its own
  for (std::size_t i = 0; i < channels.size(); ++i) {
    const auto store = storeOf(i);
    const tVoltage input = measured(module, stream, channels[i]);
    const bool isHostsWork = !areCodes && module.family.hostCorrects;
    const tLine delivery = isHostsWork ? tLine{} : deliveryOf(module, channels[i]);
    const auto readingAt = [&](double time) { return delivery.at(input.at(time)); };
    const double rate = stream.description.rate;
    if (!input.varying || rate <= 0) {
      store(0, scans, readingAt(0));
      continue;
    }
    const double begin = stream.origin + startLagOf(module, channels[i]) - lagOf(module, channels[i].name);
    for (std::size_t k = 0; k < scans; ++k) {
      store(k, 1, readingAt(begin + static_cast<double>(stream.next + k) / rate));
    }
  }
  stream.next += scans;
}

void readCodes(const tModule& module, tStream& stream, std::span<std::byte> scans) {
  const std::size_t width = stream.description.bytesPerScan;
  if (width == 0 || scans.size() < width) return;
  const i32 conversions = static_cast<i32>(module.signals.conversions);
  sample(module, stream, scans.size() / width, true, [&](std::size_t i) {
    const tScanChannel& channel = stream.description.channels[i];
    return [=, &channel, coding = codingOf(module, channel)](std::size_t scan, std::size_t count, double reading) {
      const i32 code = codeOf(coding, reading) * conversions;
      nQXMSEL200::store(&scans[scan * width + channel.byteOffset], channel.dataType, code, count, width);
    };
  });
}
}  // namespace

void describeStream(u32 id, tScanDescription description) {
  forgetStream(id);
  const auto module = findModule(description.device);
  if (!module) return;
  std::shared_ptr<const tWaveform> written;
  {
    std::lock_guard guard(owners().guard);
    owners().byStream[id] = module;
    if (const auto kept = owners().written.extract(id)) written = kept.mapped();
  }
  std::lock_guard guard(module->lock);
  tSignals& signals = module->signals;
  tStream stream;
  stream.isPlayed = true;
  for (const auto& one : signals.told) {
    Status none;
    const auto told = one.lock();
    if (told && description.task && description.task->find(told->primitiveID, none)) stream.told.push_back(told);
  }
  for (const auto& told : stream.told) obey(*module, *told);
  if (!description.output) signals.latestInput = id;
  for (const tScanChannel& channel : description.channels) {
    signals.clockCode = channel.setting(attribute::vcxoDacCode, signals.clockCode);
    // A scan always holds all its samples.
    description.bytesPerScan =
        std::max(description.bytesPerScan, channel.byteOffset + nQXMSEL200::widthOf(channel.dataType));
  }
  description.rate = clockRateOf(*module, description);
  stream.waveform = newWaveform(*module, description);
  if (written && written->channels == stream.waveform->channels) {
    const auto& [levels, channels, rate, repeats, latest, forgotten] = *written;
    stream.waveform->levels.assign(levels.begin() + static_cast<std::ptrdiff_t>(latest - forgotten), levels.end());
  }
  stream.description = std::move(description);
  stream.order = ++signals.latest;
  signals.streams[id] = std::move(stream);
}

void forgetStream(u32 id) {
  std::shared_ptr<tModule> module;
  {
    std::lock_guard guard(owners().guard);
    const auto owner = owners().byStream.extract(id);
    if (!owner) return;
    module = owner.mapped();
  }
  std::lock_guard guard(module->lock);
  const auto stream = module->signals.streams.extract(id);
  if (!stream) return;
  endPlaying(*module, stream.mapped());
  if (!stream.mapped().waveform->levels.empty()) {
    std::lock_guard ownersGuard(owners().guard);
    owners().written[id] = stream.mapped().waveform;
  }
}

void forgetWaveform(u32 id) {
  std::lock_guard guard(owners().guard);
  owners().written.erase(id);
}

Guid deviceOfStream(u32 id) {
  std::lock_guard guard(owners().guard);
  const auto found = owners().byStream.find(id);
  return found == owners().byStream.end() ? Guid{} : found->second->getGUID();
}

u32 bytesPerScan(u32 id, Status& status) {
  u32 bytes = 0;
  withStream(id, status, [&](tModule&, tStream& stream) { bytes = stream.description.bytesPerScan; });
  return bytes;
}

void startStream(u32 id, Status& status) {
  withStream(id, status, [](tModule& module, tStream& stream) {
    stream.isRunning = true;
    stream.order = ++module.signals.latest;
    if (!stream.description.output) return rewind(module, stream);
    if (stream.description.rate > 0) play(module, stream);
  });
}

void stopStream(u32 id, Status& status) {
  withStream(id, status, [](tModule& module, tStream& stream) {
    stream.isRunning = false;
    if (stream.description.output) endPlaying(module, stream);
  });
}

void readScans(u32 id, std::span<std::byte> scans, Status& status) {
  withStream(id, status, [&](tModule& module, tStream& stream) { readCodes(module, stream, scans); });
}

void readReadings(u32 id, std::span<double> readings, Status& status) {
  withStream(id, status, [&](tModule& module, tStream& stream) {
    const std::size_t width = stream.description.channels.size();
    if (width == 0) return;
    sample(module, stream, readings.size() / width, false, [&](std::size_t i) {
      return [=](std::size_t scan, std::size_t count, double reading) {
        for (const std::size_t end = scan + count; scan < end; ++scan) readings[scan * width + i] = reading;
      };
    });
  });
}

void writeLevels(u32 id, std::span<const double> levels, Status& status) {
  withStream(id, status, [&](tModule& module, tStream& stream) { write(module, stream, levels); });
}

void writeScans(u32 id, std::span<const std::byte> scans, Status& status) {
  withStream(id, status, [&](tModule& module, tStream& stream) {
    const std::size_t width = stream.description.bytesPerScan;
    if (width == 0) return;
    const std::vector<tScanChannel>& channels = stream.description.channels;
    std::vector<double> levels(scans.size() / width * channels.size());
    for (std::size_t i = 0; i < channels.size(); ++i) {
      const tLine level = levelOf(module, &channels[i]);
      const std::byte* sample = scans.data() + channels[i].byteOffset;
      for (std::size_t place = i; place < levels.size(); place += channels.size(), sample += width)
        levels[place] = level.at(nQXMSEL200::load(sample, channels[i].dataType));
    }
    write(module, stream, levels);
  });
}

const tScanChannel* findChannel(const tModule& module, std::u16string_view name, bool output) {
  const tScanChannel* latest = nullptr;
  u64 order = 0;
  for (const auto& [id, stream] : module.signals.streams) {
    if (stream.description.output != output || stream.order < order) continue;
    const auto found = std::ranges::find(stream.description.channels, name, &tScanChannel::name);
    if (found == stream.description.channels.end()) continue;
    latest = &*found;
    order = stream.order;
  }
  return latest;
}

double clockOf(const tModule& module) {
  constexpr double pull = 5e-8;  // relative change a code
  return module.family.nominalClock * (1 + pull * (module.signals.clockCode - vcxoMiddle));
}

void writeSource(tModule& module, u32 instance, u32 word) {
  module.words[{kRuntimeMsgWriteSourceOutput, instance}] = word;
  if (instance != waveformSource) return;
  std::deque<i32>& codes = module.signals.sourceCodes;
  codes.push_back(static_cast<i32>(word));
  if (codes.size() > sourcePeriod) codes.pop_front();
}

u32 changeRate(tModule& module, u32 supervisor, u32 divisor) {
  if (divisor == 0) return 0;
  module.signals.clockDivisor = divisor;
  for (auto& [id, stream] : module.signals.streams) {
    tScanDescription& description = stream.description;
    const bool isOther = std::ranges::find(stream.told, supervisor, &tTold::primitiveID) == stream.told.end();
    if (isOther || description.rate == 0 || description.channels.empty()) continue;
    stream.origin += static_cast<double>(std::exchange(stream.next, 0)) / description.rate;
    description.rate = clockRateOf(module, description);
    stream.waveform->rate = description.rate;
  }
  return 1;
}

std::vector<u32> readLatestInput(tModule& module) {
  const auto latest = module.signals.streams.find(module.signals.latestInput);
  if (latest == module.signals.streams.end()) return {0};
  const tScanDescription& description = latest->second.description;
  std::vector<std::byte> scan(description.bytesPerScan);
  readCodes(module, latest->second, scan);
  std::vector<u32> samples;
  for (const tScanChannel& channel : description.channels) {
    samples.push_back(static_cast<u32>(nQXMSEL200::load(&scan[channel.byteOffset], channel.dataType)));
  }
  return samples;
}

void writeDirect(tModule& module, u32 output, i32 code) {
  const Wide name = numbered(u"ao", output);
  module.bench.hold(name, levelOf(module, findChannel(module, name, true)).at(code));
}
}  // namespace modules
