#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/module/module.h"

namespace modules {
namespace {
constexpr double excitationStep = 0.039063;  // volts a code of the bridge excitation
constexpr double excitations[] = {0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10};

std::string folded(std::u16string_view name) {
  std::string text;
  for (const char16_t unit : name) text += static_cast<char>(unit >= u'A' && unit <= u'Z' ? unit + 32 : unit);
  return text;
}
bool isDigit(char unit) { return unit >= '0' && unit <= '9'; }
bool isOutput(std::string_view name) { return name.size() > 2 && name.starts_with("ao") && isDigit(name[2]); }
Wide inputName(u32 number) {
  const std::string digits = std::to_string(number);
  return u"ai" + Wide(digits.begin(), digits.end());
}

u32 lastNumber(std::string_view name) {  // 0: none
  const std::size_t last = name.find_last_of("0123456789");
  if (last == name.npos) return 0;
  u32 number = 0;
  for (std::size_t i = name.find_last_not_of("0123456789", last) + 1; i <= last; ++i) {
    number = number * 10 + static_cast<u32>(name[i] - '0');
  }
  return number;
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

double excitationOf(const tModule& module, u32 number) {  // volts
  const auto code = module.signals.excitationCodes.find(number);
  return code == module.signals.excitationCodes.end() ? 0 : code->second * excitationStep;
}

double levelAt(const tWaveform& waveform, std::size_t position, double time, double before) {
  const double count = static_cast<double>(waveform.levels.size() / waveform.channels);
  if (count == 0) return before;
  const double index = std::max(0.0, std::floor(time * waveform.rate + 1e-6));
  const double sample = waveform.repeats ? std::fmod(index, count) : std::min(index, count - 1);
  return waveform.levels[static_cast<std::size_t>(sample) * waveform.channels + position];
}

class tTerminals {  // what one input stream finds on them
 public:
  tTerminals(const tModule& module, const tStream& stream) : module(module), stream(stream) {}

  tVoltage outside(const Wide& name) const {
    const auto found = module.bench.terminals.find(name);
    if (found == module.bench.terminals.end()) return {};
    const tSignal& signal = found->second;
    if (signal.amplitude == 0) return {signal.dc, {}};
    // The module's own clock tells when it looks: a fast one sees a slow signal.
    const double turn = 2 * std::numbers::pi * signal.frequency * module.family.nominalClock / clockOf(module);
    return {signal.dc, [turn, amplitude = signal.amplitude, phase = signal.phase](double time) {
              return amplitude * std::sin(turn * time + phase);
            }};
  }

  tVoltage output(const Wide& name) const {  // positive against negative terminal
    const double level = module.bench.level(name);
    const auto heard = stream.heard.find(name);
    if (heard == stream.heard.end()) return {level, {}};
    return {0, [output = heard->second, level](double time) {
              return levelAt(*output.waveform, output.position, time, level);
            }};
  }

  // "_diff_<positive>_vs_<negative>3"; the number of the channel may also come from outside
  tVoltage connection(std::string_view text, u32 number) const {
    text.remove_prefix(std::min(text.size(), text.find_first_not_of('_')));
    if (text.starts_with("diff_")) text.remove_prefix(5);
    constexpr std::string_view against = "_vs_";
    const std::size_t middle = text.find(against);
    if (middle == text.npos) return node(text, number);
    const std::string_view positive = text.substr(0, middle);
    std::string_view negative = text.substr(middle + against.size());
    if (!isOutput(negative)) {
      const std::size_t length = negative.find_last_not_of("0123456789") + 1;
      if (length < negative.size()) number = lastNumber(negative.substr(length));
      negative = negative.substr(0, length);
    }
    // One leg of an output against ground goes through a divider.
    const bool isDivided = (isOutput(positive) && negative == "aognd") || (positive == "aognd" && isOutput(negative));
    return scaled(node(positive, number) + scaled(node(negative, number), -1), isDivided ? 1 / 1.002387413 : 1);
  }

 private:
  tVoltage node(std::string_view name, u32 number) const {
    if (isOutput(name)) {
      const bool isNegative = name.ends_with("neg");
      if (isNegative) name.remove_suffix(3);
      const Wide outputName(name.begin(), name.end());
      const auto commonMode = module.signals.commonModes.find(outputName);
      const tVoltage common{commonMode == module.signals.commonModes.end() ? 0 : commonMode->second, {}};
      return common + scaled(output(outputName), isNegative ? -0.5 : 0.5);
    }
    if (name == "calref" || name == "5vref" || name == "7vref") return {reference(number), {}};
    if (name == "calsrchi") return source(number);
    if (name == "calsrclo") return scaled(source(number), 0.005);
    if (name == "aipos") return outside(inputName(number));
    if (name == "exc") return excitation(number);
    if (name == "paired_channel_excitation") {
      return {excitationOf(module, number ^ 1), {}};  // two neighbours are a pair
    }
    constexpr std::pair<std::string_view, double> rails[] = {
        {"pos10v", 10}, {"neg10v", -10}, {"pos1v", 1}, {"pos316mv", 0.316}};
    const auto rail = std::ranges::find(rails, name, &std::pair<std::string_view, double>::first);
    return {rail == std::end(rails) ? 0 : rail->second, {}};
  }

  double reference(u32 number) const {
    const bool isMeasured = module.model.family == eFamily::Vondra || module.model.family == eFamily::Yurek;
    if (!isMeasured || number >= module.model.inputs) return module.family.reference;
    constexpr u32 references = 16;  // in the external area, one for each channel
    return module.memory.get<f32>(module.memory.area(value::externalCalibrationArea).address + references + 4 * number);
  }

  tVoltage source(u32 number) const {
    if (module.model.family != eFamily::Halvek) {  // one for all channels: high and low ticks of a pulse train
      const u32 word = module.word(kRuntimeMsgWriteSourceOutput, 0);
      const double high = word >> 16, low = word & 0xFFFF;
      return {word ? 20 * (high / (high + low) - 0.5) : 0, {}};
    }
    const u32 word = module.word(kRuntimeMsgWriteSourceOutput, number);
    constexpr double step = 24 / 4294967295.0, codeRate = 4000;  // volts a code, codes a second
    tVoltage voltage;
    if (module.word(kRuntimeMsgEnableSourceOutput, number)) voltage.constant = static_cast<i32>(word) * step;
    const std::deque<i32>& codes = module.signals.sourceCodes;
    if (!module.word(kRuntimeMsgEnableSourceOutput, waveformSource) || codes.empty()) return voltage;
    voltage.varying = [period = std::vector<i32>(codes.begin(), codes.end())](double time) {
      return period[static_cast<std::size_t>(time * codeRate + 1e-6) % period.size()] * step;
    };
    return voltage;
  }

  tVoltage excitation(u32 number) const {  // of a sensor with AC excitation, while its task is committed
    const tScanChannel* sensor = findChannel(module, inputName(number), false);
    if (!sensor) return {};
    const double amplitude = std::numbers::sqrt2 * sensor->setting(attribute::excitationValue, 0);
    const double turn = 2 * std::numbers::pi * sensor->setting(attribute::excitationFrequency, 0);
    return {0, [=](double time) { return amplitude * std::sin(turn * time); }};
  }

  const tModule& module;
  const tStream& stream;
};

// Secondary over primary of a sensor with AC excitation. A committed task may connect the converters of both sides to
// the excitation or to ground; until then the bench has the sensor.
tVoltage sensorRatio(const tModule& module, const tTerminals& terminals, const Wide& name) {
  const tScanChannel* primary = findChannel(module, u"_" + name + u"pri", false);
  const tScanChannel* secondary = findChannel(module, u"_" + name + u"sec", false);
  const auto isExcited = [](const tScanChannel* side) { return folded(side->text(attribute::inputSource)) == "_exc"; };
  if (!primary || !secondary || !isExcited(primary)) return terminals.outside(name);
  return {isExcited(secondary) ? 1.0 : 0.0, {}};
}

tVoltage connected(const tModule& module, const tStream& stream, const tScanChannel& channel) {
  const tTerminals terminals(module, stream);
  const eFamily family = module.model.family;
  const std::string name = folded(channel.name);
  const u32 number = lastNumber(name);
  const bool isOrdinary = name.starts_with("ai");

  if (family == eFamily::Fendra && isOrdinary) return sensorRatio(module, terminals, channel.name);
  if (family == eFamily::Lumik && name == "_cjtemp") return {module.temperature * 16, {}};
  if (family == eFamily::Corvik && name.starts_with("_cjtemp")) {  // a thermistor below 40 kilohms at 2.048 V
    const bool isConnected = module.bench.terminals.contains(channel.name);
    const double ohms = isConnected ? terminals.outside(channel.name).constant : 10000;
    return {2.048 * ohms / (ohms + 40000), {}};
  }
  if (family == eFamily::R573 && name.starts_with("internalreadbackao")) {
    constexpr double latency = 30e-6;
    return shifted(terminals.output(u"ao" + Wide(1, static_cast<char16_t>(u'0' + number))), -latency);
  }
  const bool isSelectable = isOrdinary || family == eFamily::Fendra || name == "_caladc";
  const std::string source = isSelectable ? folded(channel.text(attribute::inputSource)) : name;
  if (source.empty() || source == "_external_channel") return terminals.outside(channel.name);
  const tVoltage voltage = terminals.connection(source, number);
  if (name != "_caladc" || stream.description.rate <= 0) return voltage;
  return shifted(voltage, 8192 / stream.description.rate - 200e-6);  // its filter's delay is already taken out
}
}  // namespace

tVoltage measured(const tModule& module, const tStream& stream, const tScanChannel& channel) {
  tVoltage voltage = connected(module, stream, channel);
  if (channel.setting(attribute::coupling, value::dc) == value::ac) voltage.constant = 0;
  const bool isRatio = module.model.family == eFamily::Grolt &&
                       channel.setting(attribute::inputMeasurementType, value::voltage) == value::bridge;
  const double excitation = isRatio ? excitationOf(module, lastNumber(folded(channel.name))) : 0;
  return excitation > 0 ? scaled(voltage, 1 / excitation) : voltage;
}

void keepExcitation(tModule& module, const tScanChannel& channel) {
  const u32 number = lastNumber(folded(channel.name));
  if (module.model.family != eFamily::Grolt || number >= module.model.inputs) return;
  u32& code = module.signals.excitationCodes[number] = 0;
  if (channel.setting(attribute::bypassCalibration, 0) != 0) {
    code = static_cast<u32>(std::clamp(channel.setting(attribute::excitationDacCode, 0), 0.0, 255.0));
    return;
  }
  const double wanted = channel.setting(attribute::excitationValue, 0);
  const auto setting = std::ranges::find_if(excitations, [&](double volts) { return std::abs(volts - wanted) < 1e-6; });
  if (setting == std::end(excitations)) return;
  constexpr u32 codes = 26, settings = std::size(excitations);  // place in the external area
  const u32 slot = number * settings + static_cast<u32>(setting - excitations);
  code = module.memory.get<u8>(module.memory.area(value::externalCalibrationArea).address + codes + 4 * slot);
}
}  // namespace modules
