// The two outputs, which play waveforms. Those of the PXIe-R574 can make sine tones on their own as well.
#include "families/r573/calibrationLoader.h"
#include "families/r573/functionGenerator.h"
#include "families/r573/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/dsa/outputChannelExpert.h"
#include "qxmiox/ao/dsa/outputFamilyExpert.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
namespace {
using nOSTRA100::tPXIe_R573AOChannelEntry, nOSTRA100::tPXIe_R573AOGeneratorEntry,
    nOSTRA100::tPXIe_R573CalibrationLoader;
// Both names go into the status as the source of an error, beside a number that marks the place,
// so each raise in a class needs its own number.
constexpr char kChannelSource[] = "tPXIe_R573AOChannelExpert", kSource[] = "tPXIe_R573AODeviceExpert";

// Settings that only one kind of output has
using namespace attribute;
// A channel hides the list of the other kind: one that makes tones refuses these, one that plays
// waveforms refuses ofTones. An attribute in neither list is open to both.
constexpr i32 ofWaveforms[] = {
    outputTransferMechanism, outputTransferCondition, outputMemoryMapped, useOnlyOnboardMemory, outputDelay,
    outputDelayUnits,        outputExtraDelay};
constexpr i32 ofTones[] = {functionType, functionFrequency, functionAmplitude, functionOffset, functionPhase};

// Keeps rounding in offset plus or minus amplitude from failing a tone that just fits: against a
// limit of 5 V, 5.00000005 passes and 5.0000002 does not.
constexpr f64 kTolerance = 1e-7;    // volts
// Output 0 has bit 2 and output 1 has bit 3, both in the engine masks sent out and in the answers
// read back.
constexpr u32 kFirstOutputBit = 2;  // of channel masks, behind the inputs
}  // namespace

// One output. Its type decides at each call whether it acts as a waveform channel, which is left
// to the base class, or as a tone generator, which adds its own checks and a generator entry. The
// device expert calls fillGenerator only after the channel configuration has been filled.
class tPXIe_R573AOChannelExpert : public tResamplingDSABaseAOChannelExpert {
 public:
  i32 getOutputType(Status& status) { return read(outputType, status); }

  // The type is read at each call, so the set of visible attributes changes with it. Asking a
  // voltage channel for functionFrequency raises attributeNotAvailable with that id attached and
  // returns null.
  iAttribute* getAttribute(i32 id, Status& status) override {
    if (status.isFatal()) return nullptr;
    const std::span<const i32> hidden = isGenerator(status) ? std::span<const i32>(ofWaveforms) : ofTones;
    if (std::ranges::find(hidden, id) == hidden.end()) return map.getAttribute(id, status);
    raise(status, {code::attributeNotAvailable, kChannelSource, 465}, property(report::relatedAttribute, id));
    return nullptr;
  }

  // The order matters for a tone. The limits are derived from it first, so that the base class
  // updates with them, and only then is the range that interval holds compared with the tone.
  void update(Status& status) override {
    if (!isGenerator(status)) return tResamplingDSABaseAOChannelExpert::update(status);
    settleLimits(status);
    tResamplingDSABaseAOChannelExpert::update(status);
    checkRange(status);
  }

  void fillChannelConfigEntry(tPXIe_R573CalibrationLoader& constants, tPXIe_R573AOChannelEntry& entry, Status& status) {
    // Comes before the base class fills its part of the entry, so that a generator reaches it with
    // idleAtZero already set.
    if (isGenerator(status)) settleIdleBehavior(status);
    entry.outputImpedance = getImpedanceCode(status);
    entry.commonMode = getCommonModeCode(constants, status);
    entry.gain = nOSTRA100::kUnityGain;
    tResamplingDSABaseAOChannelExpert::fillChannelConfigEntry(constants, entry, status);
  }

  void fillGenerator(tPXIe_R573CalibrationLoader& constants, tPXIe_R573AOGeneratorEntry& entry, Status& status) {
    // The full scale below is computed from the range, so without one notFound goes into the
    // status and the entry is left unfilled.
    if (!interval.getRange()) status.mergeCode(code::notFound);
    if (status.isFatal()) return;
    nOSTRA100::tGeneratedTone tone{.frequency = read(frequency, status),
                                   .amplitude = amplitude.desired,
                                   .offset = offset.desired,
                                   .phase = phase.desired,
                                   .parameters = {},
                                   .channel = hardware,
                                   .fullScale = interval.getRange()->interval.high.toDouble() * caps->fullScale};
    const tAttribute<std::vector<f64>>* const given[] = {&parametersA, &parametersB, &parametersC};
    // Only parameters set by the user are copied, A to index 0, B to 1 and C to 2. The others stay
    // empty, which tells fillGeneratorEntry apart from a list that was given.
    for (u32 i = 0; i < std::size(given); ++i) {
      if (isUserSet(*given[i])) tone.parameters[i] = given[i]->desired;
    }
    // The tone gets the delay constants of all indices, not just that of its own channel. They are
    // the ones getChannelDelay returns. A simulated device skips the loop and keeps the initial
    // delays.
    for (u32 i = 0; i < tone.delays.size() && !device->isSimulated(); ++i) {
      tone.delays[i] = constants.getPhaseOffsetConstant(value::selfCalibrationArea, i, status);
    }
    fillGeneratorEntry(entry, tone, status);
  }

 protected:
  void registerAttributes(Status& status) override {
    map.registerAttributes(status, commonModeVoltage, commonModeOffset, impedance, parametersA, parametersB,
                           parametersC);
    // Each of the two tables describes a whole channel, so exactly one is applied. The function
    // attributes are registered before their table, and only where the model has a generator.
    // Elsewhere the plain table allows just voltage as output type.
    if (!caps->functionGenerator) return initR573AOChannelAttributeRanges(map, status);
    map.registerAttributes(status, functionType, frequency, amplitude, offset, phase);
    initR573AOFuncGenChannelAttributeRanges(map, status);
  }

 private:
  bool isGenerator(Status& status) { return getOutputType(status) == value::functionGenerator; }

  // The range follows the tone. One that the user has chosen, or its limits, must hold the whole tone.
  void settleLimits(Status& status) {
    // An amplitude of 5 V with an offset of 1 V spans -4 to 6 V. Limits left open become -4 and 6,
    // while a maximum of 5 set by the user is refused, as 6 exceeds it.
    const auto [low, high] = getTone();
    tAttribute<f64>&maximum = interval.maximum, &minimum = interval.minimum;
    // Written as kExpert and not as a choice of the user, so that a later update can move the
    // limit along with a changed tone.
    if (!isUserSet(maximum)) maximum.setValue(kExpert, high, status);
    if (!isUserSet(minimum)) minimum.setValue(kExpert, low, status);
    if (high <= maximum.desired + kTolerance && low >= minimum.desired - kTolerance) return;
    refuseTone(status, relatedItems(maximum.id, maximum.desired), relatedItems(minimum.id, minimum.desired));
  }
  void checkRange(Status& status) {
    // A failed update may have left no range, and the pointer is used below without a test.
    if (status.isFatal()) return;
    const auto [low, high] = getTone();
    const tInterval& range = interval.getRange()->interval;
    // Limits chosen by the user can hold the tone while the range does not, and the reverse, hence
    // this second test. In a range of 1 V, 0.8 V of amplitude on an offset of 0.3 V reaches 1.1 V
    // and is refused.
    if (range.contains(low, kTolerance) && range.contains(high, kTolerance)) return;
    refuseTone(status, relatedItems(dacRangeHigh, range.high.toDouble()),
               relatedItems(dacRangeLow, range.low.toDouble()));
  }
  std::pair<f64, f64> getTone() const {  // its lowest and highest voltage
    // A negative amplitude turns the tone over but covers the same span: -2 V around 1 V still
    // gives -1 to 3 V. Without the absolute value, low and high would change places.
    const f64 height = std::abs(amplitude.desired);
    return {offset.desired - height, offset.desired + height};
  }
  // The caller passes the limits that were broken, either the channel's own or those of the range.
  // They are reported ahead of the amplitude and offset that broke them.
  void refuseTone(Status& status, const auto&... limits) {
    raise(status, {code::conflictingSettings, kChannelSource, 263}, limits...,
          relatedItems(amplitude.id, amplitude.desired), relatedItems(offset.id, offset.desired));
  }

  void settleIdleBehavior(Status& status) {
    // A generator can idle only at zero. Another choice by the user is an error and is not quietly
    // replaced, while an unset value simply becomes idleAtZero.
    if (isUserSet(idleBehavior) && idleBehavior.desired != value::idleAtZero) {
      raise(status, {code::valueOutOfRange, kChannelSource, 388},
            discreteRangeItems(idleBehavior.id, idleBehavior.desired, std::vector<i32>{value::idleAtZero}));
    }
    idleBehavior.setValue(value::idleAtZero, status);
  }

  i32 getImpedanceCode(Status& status) {
    // Code 0 stands for 40 ohms and code 1 for 600. The comparison allows 0.01 ohms, as the value
    // is a floating-point number. Anything else raises an error and still returns 1, so the status
    // must be looked at before the code is used.
    const f64 ohms = read(impedance, status);
    if (std::abs(ohms - 40) < 0.01) return 0;
    if (std::abs(ohms - 600) >= 0.01) raise(status, {code::selectorOutOfRange, kChannelSource, 324});
    return 1;
  }

  u32 getCommonModeCode(tPXIe_R573CalibrationLoader& constants, Status& status) {
    const i32 terminals = read(terminalConfiguration, status);
    // Common mode needs both terminals driven, so setting either attribute requires differential.
    // Left unset, they are accepted with other terminals and the default voltage is encoded.
    if ((isUserSet(commonModeVoltage) || isUserSet(commonModeOffset)) && terminals != value::differential) {
      raise(status, {code::conflictingSettings, kChannelSource, 350},
            property(report::relatedAttribute, commonModeVoltage.id),
            property(report::header304, terminalConfiguration.id),
            property(report::requestedValue, terminalConfiguration.id, terminals),
            property(report::allowedValues, terminalConfiguration.id, value::differential));
    }
    // The voltage of code 0 and the volts per step, used when no correction is wanted. With them 0
    // V gives 4842 and 2.5 V gives (2.5 + 0.435) / 8.9836e-05, rounded down to 32670.
    f32 zero = -0.435f, weight = 8.9836e-05f;  // volts
    if (isCorrected(status)) {
      const u32 area = static_cast<u32>(read(calibrationArea, status));
      zero = constants.getAOCommonModeOffset(area, hardware, status);
      weight = constants.getAOCommonModeLSBWeight(area, hardware, status);
    }
    // commonModeOffset wins if the user has set both. If neither is set, commonModeVoltage
    // supplies its default.
    const f64 volts = isUserSet(commonModeOffset) ? commonModeOffset.desired : commonModeVoltage.desired;
    const f64 code = std::floor((volts - zero) / weight);
    // Clamped before the cast, since converting a number outside the range of u32 is undefined. A
    // voltage below that of code 0, such as -1 V with the values above, gives 0, and so does NaN.
    return code > 0 ? static_cast<u32>(std::min(code, 4294967295.0)) : 0;
  }

  tAttribute<f64> commonModeVoltage{attribute::commonModeVoltage}, commonModeOffset{attribute::commonModeOffset};
  tAttribute<f64> impedance{attribute::outputImpedance};
  tAttributeEnum<nQXVDXA100::tFuncGenType> functionType{attribute::functionType};
  tAttribute<f64> frequency{attribute::functionFrequency}, amplitude{attribute::functionAmplitude};
  tAttribute<f64> offset{attribute::functionOffset}, phase{attribute::functionPhase};
  tAttribute<std::vector<f64>> parametersA{attribute::harmonicParametersA}, parametersB{attribute::harmonicParametersB},
      parametersC{attribute::harmonicParametersC};
};

// Timing of outputs that play waveforms. It translates between the numbering of the outputs, from
// 0, and that of the whole module, where the inputs come first.
class tPXIe_R573AOTimingExpert : public tResamplingDSABaseAOTimingExpert {
 public:
  u32 getEngineMask(iPXIe_QVScanlist& channels, Status& status) override {
    // Channels 0 and 1 together are 0b11 and become 0b1100, clear of the bits of the inputs.
    return getChannelMask(channels, status) << kFirstOutputBit;
  }

 protected:
  f64 getFixedAnalogDelay() const override { return 0; }
  u32 getEngineIndex() const override {
    // With 2 as first output engine, engines 2 and 3 become 0 and 1. kAnyEngine is passed on
    // unchanged, as subtracting would turn the marker into an ordinary number.
    return getEngine() == kAnyEngine ? kAnyEngine : getEngine() - caps->dsa->firstOutputEngine;
  }
  u32 getUpdateRateDelay(f64 rate, u32, Status& status) override {
    // One entry for each band of 10000 samples a second, upper end included: 48000 falls in the
    // fifth band and gives 72, 96000 in the tenth and gives 82.
    static constexpr u32 delays[] = {64, 66, 68, 70, 72, 74, 76,  78,  80,  82,  84,  86, 88,
                                     90, 92, 94, 96, 97, 99, 101, 103, 105, 107, 109, 109};
    constexpr f64 step = 10000, highest = 250000.00023283;  // samples a second
    if (status.isFatal()) return 0;
    for (u32 i = 0; i < std::size(delays); ++i) {
      // The last band ends slightly above 250000, at the maximum rate of the device record, so
      // that this rate is still found in spite of rounding.
      if (rate <= (i + 1 == std::size(delays) ? highest : step * (i + 1))) return delays[i];
    }
    raise(status, {code::outsideTable, "tPXIe_R573AOTimingExpert", 81});
    return 0;
  }
};

// Stands in for the timing of outputs that make their tones on their own, without a sample clock.
class tGeneratorTiming : public virtual iTimingExpert, public virtual iSupportedSyncStrategies {
 public:
  // Having no sample clock, a generator has no timing attribute to offer. Each request fails with
  // attributeNotAvailable, whatever the id.
  iAttribute* getAttribute(i32, Status& status) override { return refuse(status); }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status& status) override { return refuse(status); }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status& status) override { refuse(status); }
  // Adds nothing and raises nothing: asking for strategies is allowed, and the answer is an empty
  // list.
  void getSupportedSyncStrategies(iItemAdder<std::string>&, Status&) override {}

 private:
  // Returns the null pointer so that the getters can raise and return in one statement.
  static iAttribute* refuse(Status& status) {
    raise(status, {code::attributeNotAvailable, "tPXIe_R573AOFGenDeviceExpert"});
    return nullptr;
  }
};

// Tells the shared output code at compile time which classes, range tables and error conditions
// belong to this family.
struct tR573Outputs {
  using Base = tResamplingDSABaseAODeviceExpert;
  using Channel = tPXIe_R573AOChannelExpert;
  using Settings = nOSTRA100::tPXIe_R573AOChannelConfigSettings;
  using Loader = tPXIe_R573CalibrationLoader;
  static constexpr bool readsStore = true;
  static constexpr const tRangeTable &deviceRanges = initR573AODeviceAttributeRanges,
                                     &timingRanges = initR573AOTimingAttributeRanges;
  static bool isFlagged(u32 answer, u32 channel) { return isBitSet(answer, channel + kFirstOutputBit); }
  // Each condition has a list attribute, and the first three also a flag. The other four leave the
  // flag at 0, which getAttribute of the device has to test for. These ids need rows in the range
  // table of the output device too.
  static constexpr tCondition conditions[] = {{.flag = 12420, .list = 12421, .isFlagged = isFlagged},
                                              {.flag = 12475, .list = 12476, .isFlagged = isFlagged},
                                              {.flag = 10884, .list = 12419, .isFlagged = isFlagged},
                                              {.list = 12741, .isFlagged = isFlagged},
                                              {.list = 12744, .isFlagged = isFlagged},
                                              {.list = 12746, .isFlagged = isFlagged},
                                              {.list = 12747, .isFlagged = isFlagged}};
};

// A task of outputs, which either plays waveforms through the shared base class or makes tones
// with timing reduced to a stub. The way is settled from the channels when they are updated or an
// interface is requested, and must be known by the time of commit.
class tPXIe_R573AODeviceExpert : public tOutputFamilyExpert<tR573Outputs> {
  using tOutputs = tOutputFamilyExpert<tR573Outputs>;

 public:
  // The values are those of the output type attribute, so that a type converts straight into a
  // way. Neither may therefore be 0, which stands for undecided.
  enum class eWay : i32 { open, waveforms = value::voltage, tones = value::functionGenerator };
  explicit tPXIe_R573AODeviceExpert(eWay way = eWay::open) : way(way) {}

  void updateChannels(Status& status) override {
    // Comes first because the base class calls back into overrides that depend on the way.
    selectWay(status);
    tOutputs::updateChannels(status);
  }
  void prepare(Status& status) override {
    if (way == eWay::waveforms) tOutputs::prepare(status);
  }
  void commit(Status& status) override {
    // Only a task whose channels never settled the way gets here with it open.
    if (way == eWay::open) raise(status, {code::internalInconsistency, kSource});
    tOutputs::commit(status);
  }
  Object* getInterface(const Class& type, Status& status) override {
    // An interface may be asked for before the channels are updated, and which object answers
    // depends on the way.
    selectWay(status);
    if (status.isFatal()) return nullptr;
    if (way == eWay::waveforms) return tOutputs::getInterface(type, status);
    // Compares the class with that of each type given. The type_identity arguments only carry the
    // types, as most of these interfaces cannot be made into objects.
    const auto isAnyOf = [&]<class... T>(std::type_identity<T>...) {
      return ((type == nQXORB100::classOf<T>()) || ...);
    };
    if (isAnyOf(std::type_identity<iControlProviderExpert>(), std::type_identity<iCapsProvider>(),
                std::type_identity<iDeviceCanMasterChannelExpansion>())) {
      return this;
    }
    const bool isTiming = isAnyOf(std::type_identity<iTimingExpert>(), std::type_identity<iSupportedSyncStrategies>());
    // Tones get the stub, which refuses attributes with a clear error. While the way is open there
    // is no timing at all, and the caller gets null without an error.
    return way == eWay::tones && isTiming ? &generatorTiming : nullptr;
  }
  iAttribute* getAttribute(i32 id, Status& status) override {
    const bool isReported = std::ranges::any_of(tR573Outputs::conditions, [=](const tCondition& one) {
      // Conditions are reported whichever way the task goes. The test of the flag keeps an id of 0
      // from matching those that have none.
      return id == one.list || (one.flag && id == one.flag);
    });
    return isReported || way == eWay::waveforms ? tOutputs::getAttribute(id, status) : nullptr;
  }
  bool canMasterChannelExpansion(const Class& strategy) override {
    return way == eWay::waveforms && tOutputs::canMasterChannelExpansion(strategy);
  }
  f64 getChannelDelay(u32 channel, i32, u16) override {
    // The caller has no status to pass, so a failure to read the constant is not reported.
    Status dropped;
    return isSimulated() ? 0 : loader.getPhaseOffsetConstant(value::selfCalibrationArea, channel, dropped);
  }

 protected:
  void registerAttributes(Status& status) override { initR573AOResamplingDeviceAttributeRanges(map, status); }
  void bindRecord(Status& status) override {  // the module's inputs have a supervisor of their own
    channelInterface.bind(*context, eEnvironment::deviceSide, "nOSTRA100::tPXIe_R573AOChannelInterfaceSupervisor",
                          status);
    channelInterface.record.tail.identifier = {binding.device, componentID::outputChannelInterface, 0};
    channelInterface.record.tail.simulated = binding.isSimulated;
  }
  const tControlOrder& getControlOrder() override {
    using namespace controlOrder;
    // Tones need no device or timing engine steps, only those of the channels. Stopping reverses
    // starting: the timing starts before the channels and stops after them. The arrays are static
    // because the order returned by reference refers to them.
    static constexpr tControlStep committing[] = {{channels, action::commit}},
                                  starting[] = {{channels, timingStart}, {channels, action::start}},
                                  stopping[] = {{channels, action::stop}, {channels, timingStop}},
                                  uncommitting[] = {{channels, action::uncommit}};
    static constexpr tControlOrder ofTones{committing, starting, stopping, uncommitting};
    return way == eWay::tones ? ofTones : tOutputs::getControlOrder();
  }
  bool fillChannels(Status& status) override {
    auto& record = channelInterface.record;
    // Cleared on every pass, so that entries of an earlier fill do not pile up and a waveform task
    // sends none.
    record.generators.clear();
    if (!tOutputs::fillChannels(status) || way == eWay::waveforms) return status.isNotFatal();
    // One generator entry for each channel, in the order of the scan list. The reference from
    // emplace_back is used at once, before the next one can move the entries.
    forEachChannel(status, [&](tPXIe_R573AOChannelExpert& channel) {
      channel.fillGenerator(loader, record.generators.emplace_back(), status);
    });
    record.header.acquisition = 0;
    // Tones commit their records here, and isChanged must be set before that. The false returned
    // afterwards does not mean failure, which is found in the status alone.
    isChanged = 1;
    commitRecords(status);
    return false;
  }

 private:
  // All outputs of a task do the same, and go on doing it. The host sets the type of a channel after it was made.
  void selectWay(Status& status) {
    // Without channels there is nothing to decide by, so the way stays as it is and no error is
    // raised.
    if (status.isFatal() || !scanlist.getNumberOfChannels()) return;
    tPXIe_R573AOChannelExpert& first = **scanlist.begin();
    // The first channel sets the measure. If ao0 is set to voltage and ao1 to functionGenerator,
    // ao1 raises settingsDiffer.
    const i32 wanted = first.getOutputType(status);
    forEachChannel(status, [&](tPXIe_R573AOChannelExpert& channel) {
      const i32 type = channel.getOutputType(status);
      if (type == wanted) return;
      raise(status, {code::settingsDiffer, kSource, 320}, attributeItems(attribute::outputType, type));
    });
    if (status.isFatal()) return;
    // Happens once at most. Later calls compare with the way already taken, and a change of type
    // is then refused, with that way named as the only value allowed.
    if (way == eWay::open) way = eWay{wanted};
    if (way == eWay{wanted}) return;
    raise(status, {code::valueOutOfRange, kSource},
          discreteRangeItems(attribute::outputType, wanted, {static_cast<i32>(way)}));
    first.addChannelNameToStatus(status);
  }

  eWay way;
  tGeneratorTiming generatorTiming;
};

// For hosts that choose the way themselves
struct iPXIe_R573AODeviceSubExpert : virtual Object {};
// Begins with the way settled, so channels of another output type are refused from the first
// selectWay on.
struct tPXIe_R573AOResamplingDeviceExpert : tPXIe_R573AODeviceExpert, virtual iPXIe_R573AODeviceSubExpert {
  tPXIe_R573AOResamplingDeviceExpert() : tPXIe_R573AODeviceExpert(eWay::waveforms) {}
};
struct tPXIe_R573AOFGenDeviceExpert : tPXIe_R573AODeviceExpert, virtual iPXIe_R573AODeviceSubExpert {
  tPXIe_R573AOFGenDeviceExpert() : tPXIe_R573AODeviceExpert(eWay::tones) {}
};

// The device records name experts by these texts, for example the device and timing experts of the
// outputs, so a name changed here must be changed there as well.
static const nQXORB100::tClassImplementation registrations[]{
    registeredAbstract<iPXIe_R573AODeviceSubExpert>("nOSTRAX100::iPXIe_R573AODeviceSubExpert"),
    registered<tPXIe_R573AOResamplingDeviceExpert>("nOSTRAX100::tPXIe_R573AOResamplingDeviceExpert"),
    registered<tPXIe_R573AOFGenDeviceExpert>("nOSTRAX100::tPXIe_R573AOFGenDeviceExpert"),
    registered<tPXIe_R573AODeviceExpert>("nOSTRAX100::tPXIe_R573AODeviceExpert"),
    registered<tPXIe_R573AOChannelExpert>("nOSTRAX100::tPXIe_R573AOChannelExpert"),
    registered<tPXIe_R573AOTimingExpert>("nOSTRAX100::tPXIe_R573AOTimingExpert"),
    registered<nOSTRA100::tPXIe_R573AOChannelConfigSettings>("nOSTRA100::tPXIe_R573AOChannelConfigSettings"),
};
}  // namespace nOSTRAX100
