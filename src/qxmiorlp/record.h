/*
 * Supplies the shared tables and compile-time helpers from which the records of device families
 * are put together. A family picks front end, clock, calibration and channel tables, passes its
 * input settings through helpers such as isolatedInputs, and hands the whole to modelRecord, which
 * checks it and derives the remaining fields. tListed then takes the finished records by
 * reference. Many fields are views or pointers into the tables here, so a table given in their
 * place needs static storage too.
 */
#pragma once
// What the records of several families share.
#include <algorithm>

#include "qxmiorlp/deviceCaps.h"
#include "qxmiorlp/pinNames.h"
#include "registration/engineNames.h"

namespace nOSTRALP100 {
// The runtime of the chip asks only whether there are filter lines, not which.
inline constexpr char kFilterLines = 0;
// The two differ only in filterList. modelRecord points each record at one of them, so a change
// here reaches all the records that share it.
inline constexpr nQXTOLK3RLP100::tTOLK3Caps kChip{.tag = {'t', 'l', 'k', '3'}},
    kChipWithFilters{.filterList = &kFilterLines, .tag = {'t', 'l', 'k', '3'}};

struct tListed {  // one static line beside the records of a family: const tListed listed{kOne, kOther};
  // The fold adds the records from left to right, in the order in which they are written.
  explicit tListed(const auto&... caps) { (add(caps), ...); }

 private:
  static void add(const tDeviceCaps& caps);  // which must outlive the list
};

// What a self-calibration would leave wrong, with success. Null: nothing
constexpr const char* findUncalibratedRange(const tDeviceCaps& caps) {
  const list<tCalRange>& calibrated = caps.calibration.ranges;
  // A record without calibrated ranges passes unchecked, as does one without inputs.
  if (!caps.input || calibrated.empty()) return nullptr;
  const auto highOf = [](const auto& range) { return range.interval.high.toDouble(); };
  // There must be at least one input range once calibration ranges are given, since max has no
  // result for an empty list.
  const double widest = highOf(std::ranges::max(caps.input->frontEnd.ranges, {}, highOf));
  for (const tRange& range : caps.input->frontEnd.ranges) {
    // Ranges are matched by their high end alone, as an exact comparison of doubles; low end and
    // unit play no part. Both tables should therefore write the same range in the same way.
    const auto found = std::ranges::find(calibrated, highOf(range), highOf);
    if (found == calibrated.end()) return "an input range without calibration limits";
    const auto& [frequency, high, low] = found->source;
    // Only the widest range may go without duty cycles. In kHCalRanges that is 10 V, whose row
    // leaves them out, while the 5 V row with 22000, 70, 30 passes because 22000 > 0 and 70 > 30.
    if (highOf(range) < widest && !(frequency > 0 && high > low)) return "an input range without duty cycles";
  }
  return nullptr;
}

// A record with what follows from its other fields.
consteval tDeviceCaps modelRecord(text model, u32 productID, tDeviceCaps caps) {
  // As the function is consteval, a throw here stops the build, so a faulty record does not get as
  // far as run time.
  if (const char* fault = findUncalibratedRange(caps)) throw fault;
  if (caps.calibration.external && caps.calibration.manager.empty()) throw "external calibration without a manager";
  caps.model = model;
  caps.productID = productID;
  // Decided by the timebase of the record: kDividedTimebase sets triggerFilters and so leads to
  // kChipWithFilters.
  caps.chip = caps.timebase.triggerFilters ? &kChipWithFilters : &kChip;
  // Rounds up to whole bytes: 16 bits take 2, 18 bits take (18 + 7) / 8 = 3, and 0 stays 0.
  if (caps.input) caps.input->packedWidth = (caps.input->packedBits + 7) / 8;
  return caps;
}

// Channels
struct tNumberedName {
  wtext name = {};
  u32 hardware = 0;
};
// The count follows from the braced list. Name and hardware are replaced in each copy of common;
// everything else, paired included, is the same for all channels of the result.
template <size_t count>
constexpr std::array<tChannelCaps, count> channels(const tNumberedName (&names)[count], const tChannelCaps& common) {
  std::array<tChannelCaps, count> result;
  for (size_t i = 0; i < count; ++i) {
    result[i] = common;
    result[i].name = names[i].name;
    result[i].hardware = names[i].hardware;
  }
  return result;
}

// The integer division skips eight numbers after each group of eight, which inputPaired fills:
// channel 7 gives 7 and 15, channel 8 gives 16 and 24, channel 31 gives 55 and 63.
constexpr u32 inputHardware(u32 channel) { return channel + channel / 8 * 8; }  // eight positive, then their negative
constexpr u32 inputPaired(u32 channel) { return inputHardware(channel) + 8; }

inline constexpr wtext kInputNames[] = {u"ai0",  u"ai1",  u"ai2",  u"ai3",  u"ai4",  u"ai5",  u"ai6",  u"ai7",
                                        u"ai8",  u"ai9",  u"ai10", u"ai11", u"ai12", u"ai13", u"ai14", u"ai15",
                                        u"ai16", u"ai17", u"ai18", u"ai19", u"ai20", u"ai21", u"ai22", u"ai23",
                                        u"ai24", u"ai25", u"ai26", u"ai27", u"ai28", u"ai29", u"ai30", u"ai31"};
// The count can be at most 32, the length of kInputNames. Name, hardware and paired of common are
// overwritten, so setting them there has no effect.
template <size_t count>
constexpr std::array<tChannelCaps, count> connectorInputs(const tChannelCaps& common) {
  std::array<tChannelCaps, count> result;
  for (u32 i = 0; i < count; ++i) {
    result[i] = common;
    result[i].name = kInputNames[i];
    result[i].hardware = inputHardware(i);
    result[i].paired = inputPaired(i);
  }
  return result;
}

inline constexpr u8 kDifferential[] = {terminalIndex::differential};
inline constexpr u8 kDifferentialOrPseudo[] = {terminalIndex::differential, terminalIndex::pseudoDifferential};

inline constexpr u8 kCounterUsages[] = {28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43, 44, 49, 50};
inline constexpr u8 kFrequencyOutputUsages[] = {42};
// All five start as copies of one counter, then the last gets its own usages and expert. The
// frequency output must therefore stay last: back() patches it, and kCounters takes the four
// before it. It keeps the kind counter and shares hardware number 0 with _ctr0, so these two
// fields do not tell them apart.
inline constexpr auto kCountersAndFrequencyOutput = [] {
  constexpr text expert = "nQXTOLK3X100::tCounterDeviceExpert";
  const tChannelCaps counter{.kind = tChannelCaps::counter, .usages = kCounterUsages, .expert = expert};
  auto all = channels({{u"_ctr0", 0}, {u"_ctr1", 1}, {u"_ctr2", 2}, {u"_ctr3", 3}, {u"_freqout", 0}}, counter);
  all.back().usages = kFrequencyOutputUsages;
  all.back().expert = "nQXTOLK3X100::tFREQOUTDeviceExpert";
  return all;
}();
// A view into the array above, not a copy.
inline constexpr auto kCounters = list<tChannelCaps>(kCountersAndFrequencyOutput).first<4>();

// The module terminal behind a printed name, or none: "AI3+", "TC3+" and "CH3 AI+" are the positive input of ai3.
constexpr i32 terminalOf(text name) {
  // The first run of digits is the channel, and it splits the name into head and tail: "CH3 EX+"
  // becomes "CH", 3 and " EX+", which gives node::excitationPositive + 3. A name without digits,
  // such as a ground pin, has no terminal here.
  const size_t first = name.find_first_of("0123456789");
  if (first == text::npos) return -1;
  size_t end = first;
  i32 channel = 0;
  for (; end < name.size() && name[end] >= '0' && name[end] <= '9'; ++end) channel = channel * 10 + (name[end] - '0');
  const text head = name.substr(0, first), tail = name.substr(end);
  // Brings both spellings to one form. The tail of a "CH" name already starts with the space that
  // the comparisons below expect. After "AI" or "TC", any tail but "+" selects the negative input.
  // Other heads give an empty signal and end at -1.
  const text signal = head == "CH" ? tail : head == "AI" || head == "TC" ? (tail == "+" ? " AI+" : " AI-") : "";
  // "AI9+" gives 17 and "AI9-" gives 25, the same numbers that connectorInputs writes to hardware
  // and paired of ai9, so pins and channels agree.
  if (signal == " AI+") return static_cast<i32>(inputHardware(channel));
  if (signal == " AI-") return static_cast<i32>(inputPaired(channel));
  if (signal == " EX+") return node::excitationPositive + channel;
  if (signal == " EX-") return node::excitationNegative + channel;
  if (signal == " QTR SC") return node::quarterBridge + channel;
  return -1;
}
template <const auto& names>
inline constexpr auto kPins = [] {
  // The size of the array must be known first, so the names are gone through twice. Both passes
  // must use the same test, or the filling would run past the end or leave empty pins. The names
  // are a template argument by reference and so need static storage.
  constexpr size_t count = std::ranges::count_if(names, [](const tPinName& n) { return terminalOf(n.name) >= 0; });
  std::array<tPin, count> pins;
  size_t next = 0;
  for (const tPinName& name : names)
    if (terminalOf(name.name) >= 0) pins[next++] = {terminalOf(name.name), name.pin};
  // The result is in order of terminal number, whatever the order of the printed names.
  std::ranges::sort(pins, {}, &tPin::terminal);
  return pins;
}();

// Clocks. The modules with a delta-sigma engine have the one timebase of the backplane, the others divide it.
inline constexpr u32 kWholeTimebase[] = {1}, kDividedTimebases[] = {1, 5, 1000};
// Goes by position with kDividedTimebases: 100 MHz divided by 1, 5 and 1000 gives 100 MHz, 20 MHz
// and 100 kHz. A change to one list needs the same change in the other.
inline constexpr wtext kTimebaseNames[] = {u"100MHzTimebase", u"20MHzTimebase", u"100kHzTimebase"};
inline constexpr tRefRate kReferenceRates[] = {
    {10e6, u"10MHzRefClockRate"}, {20e6, u"20MHzRefClockRate"}, {100e6, u"100MHzRefClockRate"}};
inline constexpr text kFixedTimebase = "nOSTRAX100::tFixedFreqTimebaseSubExpert";

// Takes the first timebase name, which belongs to divisor 1, and the last reference rate, which
// must remain the 100 MHz one to agree with referenceFrequency. A rate added at the end of
// kReferenceRates would silently replace it.
inline constexpr tTimebaseCaps kEngineTimebase{.divisors = kWholeTimebase,
                                               .names = list<wtext>(kTimebaseNames).first<1>(),
                                               .referenceFrequency = 100e6,
                                               .referenceRates = list<tRefRate>(kReferenceRates).last<1>()};
// Offers all three reference rates and uses the 10 MHz one as referenceFrequency.
inline constexpr tTimebaseCaps kDividedTimebase{.divisors = kDividedTimebases,
                                                .names = kTimebaseNames,
                                                .referenceFrequency = 10e6,
                                                .referenceRates = kReferenceRates,
                                                .subExpert = kFixedTimebase,
                                                .output = true,
                                                .chipReferenceClock = true,
                                                .triggerFilters = true};

// Inputs that the timing chip clocks sample by sample.
constexpr tAICaps sampleClocked(tAICaps input) {
  input.pauseTrigger = input.hardwareTimedSinglePoint = true;
  // A supervisor that the family has already set is kept. The two immediate entries below are
  // overwritten in any case, so a family that needs others must set them after this call.
  if (input.timingSupervisor.empty()) input.timingSupervisor = "nOSTRA100::tInputTimingControllerSupervisor";
  input.immediateSupervisor = "nOSTRA100::tInputImmediateTransferSupervisor";
  input.immediateFactory = "nOSTRA100::tInputImmediateTransferPrimitiveFactory";
  return input;
}

// Outputs with a delta-sigma converter
constexpr tAOCaps resampledOutput(list<tRange> ranges, text timingExpert, text engineSupervisor) {
  // Only the ranges and the two names differ between callers. The ranges are kept as a view, so
  // the table passed in must live as long as the record. Designated initializers have to follow
  // the order in which tAOCaps declares its fields.
  return {.resolution = 24,
          .sampleWidth = 4,
          .bufferSamples = 1023,
          .voltageMaximum = 10,
          .voltageMinimum = -10,
          .ranges = ranges,
          .fullScale = 1.1778,
          .fullScalePseudo = 1.1778,
          .maximumPhaseOffset = 0.00044,
          .gain = true,
          .minimumDelay = 3,
          .maximumDelay = 512,
          .timingExpert = timingExpert,
          .engineSupervisor = engineSupervisor};
}

// Sensors with a data sheet, read through the timing engine
inline constexpr tTEDSCaps kEngineTEDS{.supervisor = "nOSTRA100::tResamplingDSA_TEDSSupervisor",
                                       .manager = "nOSTRA100::tTEDSRuntimeManager"};

// The isolated eight-channel voltage modules: one front end, one scheme of calibration constants.
inline constexpr tRange kIsolatedRanges[] = {{plusMinus(10, 0, unit::volts), 0},
                                             {plusMinus(5, 0, unit::volts), 1},
                                             {plusMinus(2, 0, unit::volts), 2},
                                             {plusMinus(1, 0, unit::volts), 3}};
inline constexpr double kIsolatedCutoffs[] = {10000, 100000};
// The first entry has no nodes and keeps kNone for both; its name is also the default in
// tConstraintState. Others name a positive and a negative node, and order matters: calSrcHi
// against aignd and aignd against calSrcHi are the same pair with opposite sign.
inline constexpr tTerminal kIsolatedTerminals[] = {{u"_external_channel"},
                                                   {u"_aignd_vs_aignd", node::aignd, node::aignd},
                                                   {u"_calref_vs_aignd", node::calref, node::aignd},
                                                   {u"_calSrcHi_vs_aignd", node::calSrcHi, node::aignd},
                                                   {u"_aignd_vs_calSrcHi", node::aignd, node::calSrcHi},
                                                   {u"_calref_vs_calSrcHi", node::calref, node::calSrcHi},
                                                   {u"_aipos_vs_calSrcHi", node::aipos, node::calSrcHi},
                                                   {u"_aineg_vs_calSrcHi", node::aineg, node::calSrcHi}};
constexpr tAICaps isolatedInputs(tAICaps input) {
  input.converterCount = 8;
  input.resolution = input.triggerBits = 16;
  // Copies the period of the argument, so minimumPeriod must be set before the call; a later
  // change would leave the shared period behind.
  input.minimumSharedPeriod = input.minimumPeriod;
  input.sampleWidth = input.channelWord = 2;
  input.updateRate = true;
  input.timingExpert = "nOSTRAX100::tPXIe_QV_AISampleLevelTimingExpert";
  input.frontEnd.ranges = kIsolatedRanges;
  input.frontEnd.cutoffs = kIsolatedCutoffs;
  input.frontEnd.terminals = kIsolatedTerminals;
  // Comes last and adds the timing part. An input timingSupervisor set by the caller passes
  // through both functions unchanged.
  return sampleClocked(input);
}
// "HCal": modules that calibrate themselves with a voltage source of their own and keep each constant by itself.
inline constexpr tCalRange kHCalRanges[] = {
    {plusMinus(10, 0, unit::volts), {0.4, 0, -0.4}, {0.000457764, 0.000308198, 0.000152588}},
    {plusMinus(5, 0, unit::volts), {0.2, 0, -0.2}, {0.000228882, 0.000154099, 0.000076294}, {22000, 70, 30}},
    {plusMinus(2, 0, unit::volts), {0.08, 0, -0.08}, {0.0000915528, 0.0000616396, 0.0000305176}, {30000, 58, 42}},
    {plusMinus(1, 0, unit::volts), {0.04, 0, -0.04}, {0.0000457764, 0.0000308198, 0.0000152588}, {35000, 54, 46}}};
// The table covers the same four ranges as kIsolatedRanges, so a record that joins the two passes
// findUncalibratedRange. Its limits scale with the range: 0.4 at 10 V, 0.2 at 5 V and 0.04 at 1 V
// are all 4 percent. A range added to one table is needed in the other as well.
inline constexpr tCalibrationCaps kHCal{.manager = "nOSTRA100::tHCalCalibrationManager",
                                        .loader = "nOSTRA100::tHCalZCSLoader",
                                        .inputRetriever = "nOSTRAX100::tHCalAICalibrationDataRetriever",
                                        .boardCalibrator = "nOSTRA100::tVondraCalibrator",
                                        .ranges = kHCalRanges,
                                        .adjustCode = calibrationStep::adjustWithReference,
                                        .temperatureSensor = eTemperatureSensor::onBus,
                                        .self = true,
                                        .checksum = true};
inline constexpr u8 kIsolatedUsages[] = {usage::voltage,
                                         usage::current,
                                         usage::resistance,
                                         usage::strainGauge,
                                         usage::builtInThermometer,
                                         usage::resistanceThermometer,
                                         usage::thermistor,
                                         usage::thermocouple,
                                         usage::voltageWithExcitation};

// The bridge modules
inline constexpr const tTaggedPhysicalValue* kBridgeExcitations[] = {
    &excitation::volts0_625, &excitation::volts1,    &excitation::volts1_5, &excitation::volts2,
    &excitation::volts2_5,   &excitation::volts2_75, &excitation::volts3_3, &excitation::volts5,
    &excitation::volts7_5,   &excitation::volts10,   &excitation::none,     &excitation::external};
// Leaves completedByAccessory false; a module whose terminal block holds the resistors needs a
// copy with that field set.
inline constexpr tBridgeCaps kBridge{.flags = 7, .maximum = 0.1, .minimum = -0.1, .nominal = 350};

// The sound and vibration modules
inline constexpr tRange kVibrationRanges[] = {
    {plusMinus(316, -3, unit::volts), 5, 65535},   {plusMinus(1, 0, unit::volts), 4, 65535},
    {plusMinus(3160, -3, unit::volts), 3, 65535},  {plusMinus(10, 0, unit::volts), 2, 65535},
    {plusMinus(31600, -3, unit::volts), 1, 65535}, {plusMinus(100, 0, unit::volts), 0, 65535}};
// Lower than the widest vibration range. As the maximum of a front end it makes listFrontEndRanges
// report 42.4 for the 100 V range, while 31.6 V stays whole.
inline constexpr double kVibrationMaximum = 42.4;  // volts that an input takes
inline constexpr const tTaggedPhysicalValue* kVibrationExcitations[] = {
    &excitation::none, &excitation::milliamperes4, &excitation::milliamperes10, &excitation::milliamperes20};
// One rule for each current in the list above: a differential terminal loses all three and keeps
// only none. A current added to that list needs its own rule here if it is to follow suit.
inline constexpr tExcitationRule kVibrationExcitationRules[] = {
    {tExcitationRule::terminal, &excitation::milliamperes4, terminalIndex::differential},
    {tExcitationRule::terminal, &excitation::milliamperes10, terminalIndex::differential},
    {tExcitationRule::terminal, &excitation::milliamperes20, terminalIndex::differential}};
// The limits point to zero, not to the default unset. Both hold the same value, so comparing
// values would not show the difference; only the address does. The voltage fields are left unset.
inline constexpr tExcitationCaps kVibrationExcitation{.defaultCurrent = &excitation::milliamperes4,
                                                      .currentLimit = &excitation::zero,
                                                      .roundUpFrom = &excitation::zero,
                                                      .allowed = kVibrationExcitations,
                                                      .rules = kVibrationExcitationRules};
inline constexpr u8 kVibrationUsages[] = {usage::voltage, 14, usage::accelerometer, 18, 20, 24};
// The entries that need no output come first, so that the start of the list can serve a module
// without outputs; keep new ones on the right side of the divide. _5Vref_vs_aignd and
// _calref_vs_aignd lead to the same two nodes, so a search by nodes finds the earlier name.
inline constexpr tTerminal kVibrationTerminals[] = {{u"_external_channel"},
                                                    {u"_aignd_vs_aignd", node::aignd, node::aignd},
                                                    {u"_5Vref_vs_aignd", node::calref, node::aignd},
                                                    {u"_pos10V_vs_aignd", node::pos10V, node::aignd},
                                                    {u"_neg10V_vs_aignd", node::neg10V, node::aignd},
                                                    {u"_pos1V_vs_aignd", node::pos1V, node::aignd},
                                                    {u"_pos316mV_vs_aignd", node::pos316mV, node::aignd},
                                                    {u"_aignd_vs_pos10V", node::aignd, node::pos10V},
                                                    {u"_aignd_vs_neg10V", node::aignd, node::neg10V},
                                                    // and, where the module has outputs
                                                    {u"_ao0_vs_aognd", node::ao0, node::aognd},
                                                    {u"_ao1_vs_aognd", node::ao1, node::aognd},
                                                    {u"_diff_ao0_vs_ao0neg", node::ao0, node::ao0neg},
                                                    {u"_diff_ao1_vs_ao1neg", node::ao1, node::ao1neg},
                                                    {u"_ao0neg_vs_aognd", node::ao0neg, node::aognd},
                                                    {u"_ao1neg_vs_aognd", node::ao1neg, node::aognd},
                                                    {u"_calref_vs_aignd", node::calref, node::aignd},
                                                    {u"_aognd_vs_aognd", node::aognd, node::aognd}};
}  // namespace nOSTRALP100
