#pragma once
// What simulated modules of one family have of their own. Each family states it in a file below families/.
#include <optional>

#include "platform/module/roles.h"
#include "platform/names.h"
#include "platform/qxorbu/stream.h"

namespace modules {
class tModule;
class tTerminals;
struct tConstant;
struct tScanChannel;

inline constexpr u32 kFirmwareInterface = 0x10031114;
struct tModel {
  std::string_view name;
  u32 productID = 0;
  u8 resolution = 0;  // bits of an input sample; 0: no inputs
  u8 packedBits = 0;  // bits of a packed input sample; 0: no packed format
  u8 inputs = 0, outputs = 0;
  u32 interfaceNumber = kFirmwareInterface;  // what an updatable firmware answers; 0: not updatable
};

enum class eValue : u8 { u8_, u16_, u32_, u64_, f32_, f64_ };
constexpr u32 sizeOf(eValue type) {
  constexpr u32 sizes[] = {1, 2, 4, 8, 4, 8};
  return sizes[static_cast<std::size_t>(type)];
}
struct tFill {  // writes `count` values, `stride` bytes apart; the values repeat in turn
  u16 at = 0, stride = 0, count = 0;
  eValue type = {};
  std::span<const double> values;
};
template <auto... v>
inline constexpr std::array<double, sizeof...(v)> list{static_cast<double>(v)...};
inline constexpr double unity23 = 8388608, unity22 = 4194304;  // 1.0 with 23 and 22 binary places
inline constexpr double vcxoMiddle = 2264;                     // code of the tunable oscillator

struct tArea {                        // of calibration constants
  u16 size = 0;                       // bytes; 0: no such area
  std::span<const tFill> fresh = {};  // what stands behind date and temperature in a new module
  constexpr tArea() = default;
  consteval tArea(u16 size, std::span<const tFill> fresh) : size(size), fresh(fresh) {
    for (const tFill& fill : fresh) {
      if (fill.at + (fill.count - 1u) * fill.stride + sizeOf(fill.type) > size)
        throw "a constant behind the area's end";
    }
  }
};

struct tVoltage {  // or what else a channel measures, in its unit, at a time in seconds
  double constant = 0;
  std::function<double(double time)> varying = {};  // empty: nothing varies
  double at(double time) const { return varying ? constant + varying(time) : constant; }
};
struct tCoding {
  double weight = 1, offset = 0;  // of a code
  double end = 0x1p31;            // codes lie below, and not below its negative
};
struct tHardwareError {  // of a front end
  double gain = 0, offset = 0;
};

struct tChannelWords {       // what the record of a task's channels says of each, to modules that correct themselves
  std::string_view record;   // part of the supervisor's name; empty: it corrects nothing
  u32 size = 0;              // words of a channel, the first is its number
  u32 gain = 0, offset = 0;  // which of them
  double unity = unity23;    // a gain of 1
  bool isOffsetFirst = false;
  double zero = 0, step = 1;  // an offset of nothing, and codes that one more adds
  void (*before)(nQXORB100::iObjectReader& reader, i32& code) = nullptr;  // skips what precedes; null: the resamplers
  u32 source = 0;    // which word has the code of the channel's signal; 0: none
  u32 coupling = 0;  // which word is 1 when only the varying part passes; 0: none
};

struct tSource {  // a signal that an input can be led to; all other codes stand for its terminal
  u32 code = 0;
  std::string_view signal;  // "<positive>_vs_<negative>", or one point inside the module
};
inline constexpr tSource usualSources[] = {
    {2, "aignd_vs_aignd"},     {3, "calref_vs_aignd"},   {4, "calsrchi_vs_aignd"},  {5, "aignd_vs_calsrchi"},
    {6, "calref_vs_calsrchi"}, {7, "aipos_vs_calsrchi"}, {8, "aineg_vs_calsrchi"},  {10, "pos10v_vs_aignd"},
    {11, "neg10v_vs_aignd"},   {12, "pos1v_vs_aignd"},   {13, "pos316mv_vs_aignd"}, {14, "aignd_vs_pos10v"},
    {15, "aignd_vs_neg10v"},   {16, "ao0_vs_aognd"},     {17, "ao1_vs_aognd"},      {20, "ao0_vs_ao0neg"},
    {21, "ao1_vs_ao1neg"},     {22, "ao0neg_vs_aognd"},  {23, "ao1neg_vs_aognd"},
};

struct tFilters {                          // of the resampling engine
  double converterRate = 0;                // samples a second; 0: none, or the family computes their delay itself
  u32 outerTaps = 0, innerTaps = 0;        // of the first interpolator and the last decimator, and of the others
  double directRate = 0, directDelay = 0;  // of samples that go past the resampling engine, Hz and seconds; the
                                           // clock starts 30 ticks later for them
  u32 interpolators = 2;
  bool isShared = false;  // one path serves all inputs
};

// A question that a family leaves out has the answer of most modules.
struct tFamily {
  std::span<const tModel> models;  // the first names the firmware of all
  std::span<const tClassRow> supervisors = {};
  tArea external = {}, self = {};                       // calibration areas
  u32 (*placeOf)(const tConstant& constant) = nullptr;  // in an area, of a constant asked for by name; ~0: none
  bool hasPowerUpStates = false, hasTrimCapacitors = false;

  double sensorStep = 0;           // degrees Celsius a count; 0: no sensor
  double nominalClock = 106.25e6;  // Hz
  double dacRate = 0;              // samples a second of an output that bypasses its resampler
  u32 firstOutputEngine = 0;       // timing engines of the outputs count from here

  double codes = 0;           // codes over the span of a range; 0: two to the power of the resolution
  double simulatedCodes = 0;  // the same of a simulated device; 0: as `codes`, or two less than that power
  double weightFactor = 1;    // of one code, against the range that the module states
  bool hostCorrects = false;  // the module always delivers uncorrected codes
  tChannelWords inputWords = {}, outputWords = {};
  tFilters filters = {};  // of the inputs
  tCoding (*coding)(const tModule& module, const tScanChannel& channel) = nullptr;
  tHardwareError (*error)(const tModule& module, const tScanChannel& channel) = nullptr;  // of a new module
  double (*levelWeight)(const tScanChannel* channel) = nullptr;  // volts or amperes a code of an output

  double reference = 5.0;  // internal reference, volts
  std::span<const tSource> sources = usualSources;
  // What a channel is connected to, and what an inner point carries; the latter may have no answer.
  tVoltage (*connection)(const tTerminals& terminals, const tScanChannel& channel) = nullptr;
  std::optional<tVoltage> (*point)(const tTerminals& terminals, std::string_view name, u32 channel) = nullptr;
  void (*configured)(tModule& module, std::string_view supervisor, std::span<const std::byte> record) = nullptr;
};

struct tListed {                            // one static line beside each family: const tListed listed(family);
  explicit tListed(const tFamily& family);  // which must outlive it
};
std::span<const tFamily* const> families();
void install(const tFamily& family);  // its models and its firmware become known to the system
}  // namespace modules
