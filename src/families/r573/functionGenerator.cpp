#include "families/r573/functionGenerator.h"

#include <cmath>
#include <numbers>

#include "platform/qxvdxfu/numbers.h"
#include "qxmiox/ai/dsa/conversions.h"

namespace nOSTRA100 {
namespace {
using nOSTRAX100::u128;

constexpr f64 kOutputRate = 253906;             // samples a second, before any halving
constexpr f64 kOscillatorRate = 130e6 / 192;    // samples a second
constexpr f64 kHighestHarmonic = 0.4 * 253906;  // Hz
constexpr u32 kHarmonics = 7;                   // from the second on
constexpr u32 kLongestWindow = 1020;            // taps
constexpr f64 kNullDepth = -150;                // decibels
constexpr f64 kFullCode = 8388607;
constexpr f64 kChainDelay = 0.00014030776138228252;  // seconds

constexpr i32 kHalfFilter[] = {  // up to the middle tap; 2^28 is 1
    294,     341,    286,    -155,   -815,    -1028,    -288,     1031,     1760,     967,     -975,    -2431,
    -1870,   574,    2910,   2889,   146,     -3151,    -3980,    -1219,    3032,     5001,    2573,    -2527,
    -5887,   -4198,  1541,   6474,   5967,    -84,      -6687,    -7826,    -1901,    6355,    9593,    4347,
    -5408,   -11168, -7261,  3680,   12315,   10503,    -1127,    -12887,   -14011,   -2401,   12585,   17545,
    6897,    -11215, -20952, -12478, 8394,    23844,    19058,    -3862,    -25915,   -26683,  -2896,   26521,
    35118,   12270,  -25045, -44247, -25025,  20292,    53474,    41829,    -10853,   -62155,  -63973,  -5943,
    68533,   92783,  34086,  -69596, -130422, -81148,   58433,    179562,   162573,   -16592,  -238577, -307017,
    -100141, 298609, 602790, 487368, -175565, -1171632, -2012187, -2203188, -1559306, -358109, 782824,  279907550};
static_assert(std::size(kHalfFilter) == 96);

constexpr u32 kDefaults[][kHarmonics] = {{}, {268435, 268435, 0, 268435, 0, 268435, 0}, {}};

f64 getResponse(f64 frequency, f64 rate, std::span<const f64> taps) {  // magnitude
  const f64 x = 2 * std::numbers::pi * frequency / rate, c = std::cos(x), s = std::sin(x);
  f64 real = 0, imaginary = 0;
  for (std::size_t i = taps.size(); i-- > 0;) {
    const f64 turned = real * c - imaginary * s + taps[i];
    imaginary = real * s + imaginary * c;
    real = turned;
  }
  return std::sqrt(imaginary * imaginary + real * real);
}

f64 getFilterGain(f64 frequency) {
  std::vector<f64> taps;
  for (const i32 tap : kHalfFilter) taps.push_back(tap * 0x1p-28);
  for (std::size_t i = std::size(kHalfFilter) - 1; i-- > 0;) taps.push_back(taps[i]);
  return getResponse(frequency, kOscillatorRate, taps);
}

std::vector<f64> makeParzenWindow(u32 length) {
  std::vector<f64> taps;
  f64 sum = 0;
  for (u32 i = 0; i <= length; ++i) {
    const u32 distance = i > length / 2 ? i - length / 2 : length / 2 - i;
    const f64 b = 2.0 * distance / length;
    taps.push_back(distance <= length / 4 ? 1 - 6 * b * b * (1 - b) : 2 * (1 - b) * (1 - b) * (1 - b));
    sum += taps.back();
  }
  for (f64& tap : taps) tap /= sum;
  return taps;
}

struct tWindow {
  u32 periods = 1;   // of the tone
  u32 halvings = 0;  // of the output rate
  std::vector<f64> taps;
};
// Four averages in a row over whole periods: the shortest window that suppresses the tone enough, at the highest rate.
tWindow designWindow(f64 frequency) {
  tWindow window;
  f64 rate = kOutputRate;
  const auto getLength = [&](f64 periods) { return 4 * static_cast<u32>(rate / frequency * periods); };
  for (;;) {
    const u32 length = getLength(window.periods);
    if (length >= kLongestWindow) {
      ++window.halvings;
      rate /= 2;
      window.periods = 1;
      continue;
    }
    window.taps = makeParzenWindow(length);
    if (kNullDepth > 20 * std::log10(getResponse(frequency, rate, window.taps))) return window;
    ++window.periods;
  }
}

struct tToneWords {  // phase steps: 2^64 is a turn
  u64 atOscillator = 0, atOutput = 0;
};
tToneWords computeToneWords(f64 frequency, u32 halvings) {
  const u128 exact = u128(static_cast<u64>(std::ldexp(frequency, 49))) << 47;  // 2^96 is 1 Hz
  const u64 step = static_cast<u64>(exact * 192 / 130000000 >> 32);
  const u64 divisor = 8ull << halvings;  // both rates are 3 to this
  const u64 adjusted = step + 3 * step % divisor * divisor;
  return {adjusted, adjusted / 3 * divisor};
}

u64 toPhaseWord(f64 turns) {
  return nQXMSAI100::f64_convertToU64(std::floor((turns - std::floor(turns)) * 0x1p64 + 0.5));
}

f64 getMeasurementDelay(u32 halvings, f64 outputDelay) {  // seconds, through the decimating filters
  f64 seconds = 0, samples = 0, rate = kOutputRate;
  for (u32 i = halvings; i-- > 0; rate /= 2) {
    const u32 half = i == 0 ? 97 : 19;  // of the taps
    seconds += half / rate;
    samples = std::ceil(samples / 2) + half;
  }
  return (samples - 2 * rate * seconds + 1) / rate + (seconds - (outputDelay - kChainDelay));
}

f64 estimateNoise(f64 frequency, u32 periods) {  // codes
  const f64 density = std::sqrt(1.28e-8 * 1.28e-8 + 8e-9 * 8e-9);
  return density * std::sqrt(frequency * 0.479098595 / periods) / 5 * 0x1p28 * 7 / 64 * 0.5;
}
}  // namespace

void fillGeneratorEntry(tPXIe_R573AOGeneratorEntry& entry, const tGeneratedTone& tone, Status& status) {
  if (status.isFatal()) return;
  const f64 frequency = tone.frequency;
  const tWindow window = designWindow(frequency);
  const tToneWords words = computeToneWords(frequency, window.halvings);
  entry = {};
  entry.channel = tone.channel;
  entry.tone = words.atOscillator;
  entry.decimation = window.halvings;
  entry.noiseThreshold = convertDoubleToU32(std::ceil(32 * estimateNoise(frequency, window.periods)), status);
  entry.settlingCount =
      static_cast<u32>(std::ceil(std::ldexp(kOutputRate, -static_cast<int>(window.halvings)) / frequency * 20));

  std::vector<u32>* const parameters[] = {&entry.parametersA, &entry.parametersB, &entry.parametersC};
  for (u32 i = 0; i < kHarmonics && (i + 2) * frequency <= kHighestHarmonic; ++i) {
    entry.harmonicMask |= 1u << i;
    entry.harmonics.push_back((i + 2) * words.atOscillator);
    entry.harmonicsAtOutputRate.push_back((i + 2) * words.atOutput);
    for (u32 kind = 0; kind < std::size(parameters); ++kind) {
      const std::vector<f64>& given = tone.parameters[kind];
      parameters[kind]->push_back(i < given.size() ? convertDoubleToU32(given[i], status) : kDefaults[kind][i]);
    }
  }

  const std::size_t taps = window.taps.size();
  entry.windowOrder = static_cast<u32>(taps - 1);
  for (std::size_t i = taps / 2; i < taps; ++i) {
    entry.window.push_back(convertDoubleToU32(std::ceil(0x1p31 * window.taps[i]), status));
  }

  const auto toCode = [&](f64 volts) { return std::floor(volts * kFullCode / tone.fullScale); };
  entry.amplitude =
      static_cast<u32>(std::clamp(toCode(std::abs(tone.amplitude) * getFilterGain(frequency)), 0.0, 4294967295.0));
  entry.offset = static_cast<i32>(std::clamp(toCode(tone.offset), -2147483648.0, 2147483647.0));

  // The output with the longer delay sets the pace, the other one waits for it.
  const f64 difference = tone.delays[0] - tone.delays[1];
  const bool isLonger = tone.channel == (difference > 0 ? 0 : 1);
  entry.phase = toPhaseWord(tone.phase / 360 + (isLonger ? 0 : frequency * -std::abs(difference)));
  const f64 delay = getMeasurementDelay(window.halvings, tone.delays[tone.channel % 2]);
  for (u32 i = 0; i < kHarmonics; ++i) entry.harmonicPhases.push_back(toPhaseWord((i + 2) * frequency * delay));
}
}  // namespace nOSTRA100
