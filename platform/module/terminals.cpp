#include "platform/module/terminals.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/module/channelRecord.h"

namespace modules {
namespace {
bool isDigit(char unit) { return unit >= '0' && unit <= '9'; }
bool isOutput(std::string_view name) { return name.size() > 2 && name.starts_with("ao") && isDigit(name[2]); }

double levelAt(const tOutput& output, double time, double before) {
  const auto& [levels, width, rate, repeats, latest, forgotten] = *output.waveform;
  if (levels.size() < width) return before;
  const std::size_t end = forgotten + levels.size();
  std::size_t place = output.position + width * static_cast<std::size_t>(std::max(0.0, time * rate + 1e-6));
  if (place >= end) place = repeats ? latest + (place - latest) % (end - latest) : end - width + place % width;
  return levels[std::max(place, forgotten + place % width) - forgotten];
}
}  // namespace

std::string folded(std::u16string_view name) {
  std::string text;
  for (const char16_t unit : name) text += static_cast<char>(unit >= u'A' && unit <= u'Z' ? unit + 32 : unit);
  return text;
}
Wide numbered(std::u16string_view kind, u32 number) {
  const std::string digits = std::to_string(number);
  return Wide(kind) + Wide(digits.begin(), digits.end());
}

u32 lastNumber(std::string_view name) {
  const std::size_t last = name.find_last_of("0123456789");
  if (last == name.npos) return 0;
  u32 number = 0;
  for (std::size_t i = name.find_last_not_of("0123456789", last) + 1; i <= last; ++i) {
    number = number * 10 + static_cast<u32>(name[i] - '0');
  }
  return number;
}

Wide frontEndOf(const tScanChannel& channel) {
  const std::string name = folded(channel.name);
  const bool isInside = name.find("_vs_") != name.npos && isDigit(name.back());
  return isInside ? inputName(lastNumber(name)) : channel.name;
}

tVoltage scaled(tVoltage voltage, double factor) {
  voltage.constant *= factor;
  if (voltage.varying) {
    voltage.varying = [part = std::move(voltage.varying), factor](double time) { return part(time) * factor; };
  }
  return voltage;
}
tVoltage shifted(tVoltage voltage, double seconds) {
  if (voltage.varying) {
    voltage.varying = [part = std::move(voltage.varying), seconds](double time) { return part(time + seconds); };
  }
  return voltage;
}
tVoltage operator+(tVoltage a, tVoltage b) {
  a.constant += b.constant;
  if (!b.varying) return a;
  if (!a.varying) return {a.constant, std::move(b.varying)};
  return {a.constant, [first = std::move(a.varying), second = std::move(b.varying)](double time) {
            return first(time) + second(time);
          }};
}

void keepSources(tModule& module, std::string_view supervisor, std::span<const std::byte> record) {
  if (supervisor.find("ChannelInterfaceSettings") == supervisor.npos) return;
  const auto inputs = readBeginning<std::vector<tInputEntry>>(record);
  if (!inputs) return;
  for (const tInputEntry& input : *inputs) module.signals.sources[input.channel] = input.source;
}
u32 sourceOf(const tModule& module, u32 input) {
  const auto found = module.signals.sources.find(input);
  return found == module.signals.sources.end() ? 0 : found->second;
}

tVoltage tTerminals::outside(const Wide& name) const {
  const auto& terminals = module.bench.terminals;
  auto found = terminals.find(name);
  if (found == terminals.end()) found = terminals.find(module.getName() + u"/" + name);
  if (found == terminals.end()) return {};
  tSignal signal = found->second;
  for (double* volts : {&signal.dc, &signal.amplitude}) *volts /= module.terminalScale;
  if (signal.amplitude == 0) return {signal.dc};
  // The module's own clock tells when it looks: a fast one sees a slow signal.
  const double turn = 2 * std::numbers::pi * signal.frequency * module.family.nominalClock / clockOf(module);
  return {signal.dc, [turn, amplitude = signal.amplitude, phase = signal.phase](double time) {
            return amplitude * std::sin(turn * time + phase);
          }};
}

tVoltage tTerminals::output(const Wide& name) const {
  const double level = module.bench.level(name);
  const auto heard = stream.heard.find(name);
  if (heard == stream.heard.end()) return {level};
  return {0, [output = heard->second, level](double time) { return levelAt(output, time, level); }};
}

tVoltage tTerminals::inner(std::string_view signal, u32 channel) const {
  constexpr std::string_view against = "_vs_";
  const std::size_t middle = signal.find(against);
  if (middle == signal.npos) return point(signal, channel);
  const std::string_view positive = signal.substr(0, middle), negative = signal.substr(middle + against.size());
  // One leg of an output against ground goes through a divider.
  const bool isDivided = (isOutput(positive) && negative == "aognd") || (positive == "aognd" && isOutput(negative));
  return scaled(point(positive, channel) + scaled(point(negative, channel), -1), isDivided ? 1 / 1.002387413 : 1);
}

tVoltage tTerminals::point(std::string_view name, u32 channel) const {
  if (isOutput(name)) {
    const bool isNegative = name.ends_with("neg");
    if (isNegative) name.remove_suffix(3);
    const Wide outputName(name.begin(), name.end());
    const auto commonMode = module.signals.commonModes.find(outputName);
    const tVoltage common{commonMode == module.signals.commonModes.end() ? 0 : commonMode->second};
    return common + scaled(output(outputName), isNegative ? -0.5 : 0.5);
  }
  if (module.family.point) {
    if (const auto own = module.family.point(*this, name, channel)) return *own;
  }
  if (name == "calref" || name == "5vref" || name == "7vref") return {module.reference};
  if (name == "calsrchi") return pulseSource();
  if (name == "calsrclo") return scaled(point("calsrchi", channel), 0.005);
  if (name == "aipos") return outside(inputName(channel));
  constexpr std::pair<std::string_view, double> rails[] = {
      {"pos10v", 10}, {"neg10v", -10}, {"pos1v", 1}, {"pos316mv", 0.316}};
  const auto rail = std::ranges::find(rails, name, &std::pair<std::string_view, double>::first);
  return {rail == std::end(rails) ? 0 : rail->second};
}

tVoltage tTerminals::pulseSource() const {  // one for all channels: high and low ticks of a pulse train
  const u32 word = module.word(kRuntimeMsgWriteSourceOutput, 0);
  const double high = word >> 16, low = word & 0xFFFF;
  return {word ? 20 * (high / (high + low) - 0.5) : 0};
}

tVoltage tTerminals::selected(const tScanChannel& channel, u32 input) const {
  const std::span known = module.family.sources;
  const auto source = std::ranges::find(known, sourceOf(module, input), &tSource::code);
  return source == known.end() ? outside(channel.name) : inner(source->signal, numberOf(channel));
}

tVoltage measured(const tModule& module, const tStream& stream, const tScanChannel& channel) {
  const tTerminals terminals(module, stream);
  tVoltage voltage =
      module.family.connection ? module.family.connection(terminals, channel) : terminals.selected(channel);
  const auto coupled = module.signals.acCoupled.find(channel.name);
  if (coupled != module.signals.acCoupled.end() && coupled->second) voltage.constant = 0;
  return voltage;
}
}  // namespace modules
