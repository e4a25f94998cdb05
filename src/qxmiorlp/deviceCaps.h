#pragma once
// What each model can do: one constant record a model, found by the model's name or by the product id that the device
// reports. The defaults are what most models have.
#include "platform/qxtolk3ru/chip.h"
#include "qxmiorlp/connectorCaps.h"

namespace nOSTRAX100 {
struct tEngineNames;
}

namespace nOSTRALP100 {
struct tADCMode {
  u32 code = 0, conversionTicks = 0, settlingTicks = 0;
};

struct tAICaps {
  u32 converterCount = 0;
  u32 resolution = 0;                   // bits
  u32 packedBits = 0, packedWidth = 0;  // compressed raw format; 0: none
  u32 minimumPeriod = 0;                // ticks of the 100 MHz timebase, one channel; 0 with a delta-sigma clock
  u32 minimumSharedPeriod = 0;          // the same with several channels on a converter
  list<tADCMode> modes = {};
  u32 bufferBytes = 4092, sampleWidth = 4, channelWord = 4;
  u32 triggerBits = 0;  // analog trigger codes; 0: no analog trigger
  bool triggers = true, pauseTrigger = false, hardwareTimedSinglePoint = false, updateRate = false, gain = false;
  text timingExpert = {};
  text intervalExpert = "nOSTRAX100::tPXIe_QV_AIIntervalSubExpert";
  text clockRouteExpert = "nOSTRAX100::tOutputRouteExpert";
  text timingSupervisor = {};
  text singlePointSupervisor = "nOSTRA100::tInputHWTSPControllerSupervisor";
  text immediateSupervisor = {}, immediateFactory = {};
  tFrontEndCaps frontEnd = {};

  // Modes by their conversion ticks. Without a result: noConverterEntry and null.
  const tADCMode* findEntryAtOrBelow(u32 ticks, Status& status) const;
  const tADCMode* findLargestEntry(Status& status) const;
  const tADCMode* findSmallestEntry(Status& status) const;
  const tADCMode* getEntryByNumber(u32 number, Status& status) const;  // from 1
  u32 getEntryNumber(const tADCMode* mode, const Status& status) const;
};

struct tBaseRate {  // tuningWord / 42.94967296 / divisor Hz
  u32 tuningWord = 0, divisor = 0;
  double fixedDelay = 0;  // seconds
};
struct tDSACaps {  // delta-sigma models only
  double maximumRate = 0, minimumRate = 0;
  tBaseRate input = {}, output = {};
  u32 minimumDelay = 0;  // base periods
  u32 firstOutputEngine = 0;
  const nOSTRAX100::tEngineNames* names = nullptr;
  double countScale = 1.0 / 1048576;  // of the timebase counter
};

struct tAOClasses {
  text dac = {}, memoryMapped = {}, singlePoint = {}, mappedSinglePoint = {}, immediate = {}, immediateFactory = {},
       fifo = {}, timing = {};
};
struct tAOCaps {
  u32 resolution = 0, sampleWidth = 0, bufferSamples = 0;  // bits, bytes, samples
  double voltageMaximum = 0, voltageMinimum = 0;
  double currentMaximum = 0, currentMinimum = 0;  // 0: no current output
  list<double> references = {};                   // of the DAC
  list<tRange> ranges = {};                       // of a delta-sigma output
  double fullScale = 0, fullScalePseudo = 0, maximumPhaseOffset = 0;
  bool gain = false, functionGenerator = false, pauseTrigger = false;
  u32 smallestDivisor = 0, rateDivisor = 0;  // 0: no divided sample clock
  u32 minimumDelay = 0, maximumDelay = 0;    // samples, delta-sigma output
  text timingExpert = {}, engineSupervisor = {}, powerUpExpert = {};
  tAOClasses classes = {};
};

struct tRefRate {
  double rate = 0;
  wtext name = {};
};
struct tTimebaseCaps {
  list<u32> divisors = {};  // of the 100 MHz timebase
  list<wtext> names = {};   // parallel to the divisors
  double referenceFrequency = 0;
  list<tRefRate> referenceRates = {};
  text subExpert = {};
  bool output = false, chipReferenceClock = false, triggerFilters = false;
};
inline constexpr double kMasterTimebase = 100e6;  // Hz
inline constexpr u32 kMaximumDivisor = 0xFFFFFFFF;

struct tCalRange {  // {maximum, nominal, minimum} of the constants of a range
  tInterval interval = {};
  double offset[3] = {}, gain[3] = {};
  // Of the module's own source: hertz, and two duty cycles in percent whose voltages lie well inside the range. The
  // widest range needs none: the source spans it.
  struct {
    double frequency = 0, high = 0, low = 0;
  } source = {};
};
enum class eTemperatureSensor : u8 { none, onBus, behindEngine };  // the engine is the delta-sigma converters' clock
struct tCalibrationCaps {
  text manager = {}, loader = {};
  text inputRetriever = "nOSTRAX100::tDummyAICalibrationDataRetriever";
  text outputRetriever = {}, boardCalibrator = {};
  text temperatureSupervisor = "nOSTRA100::tTemperatureSensorSupervisor";
  list<tCalRange> ranges = {};
  u32 setupCode = 0, adjustCode = 0;
  u32 intervalMonths = 12;
  eTemperatureSensor temperatureSensor = eTemperatureSensor::none;
  bool external = true, self = false, checksum = false;
};

struct tFirmwareCaps {
  u32 interfaceNumber = 0x10031114;  // what the module's firmware answers; 0: none that could be updated
  text key = {};                     // in the firmware catalogue; empty: the model name
  bool vcxo = false;
  constexpr bool isUpdatable() const { return interfaceNumber != 0; }
};
struct tTEDSCaps {  // empty: no sensors with a data sheet
  text supervisor = {}, manager = {};
};

enum class eSyncClass : u8 {  // what a module is to a task over several modules
  unknown,
  resampling,    // with no rule of its own
  oversampling,  // a synthesizer makes its sample rate
  broadband,
  filtered,    // 32 channels
  olderSound,  // of other drivers
  vibration,   // of other drivers
  // These take a sample clock, but no sync pulse.
  sampled,
  thermocouple,
  resistance
};

struct tDeviceCaps {
  text model = {};
  u32 productID = 0;
  eSyncClass syncClass = eSyncClass::unknown;
  text driver = {}, channelInterface = {}, flashAccessor = {};
  u32 accessoryAllowance = 0;
  bool enabledByDefault = true;
  u32 attribute9020 = 1;
  tFirmwareCaps firmware = {};
  tTimebaseCaps timebase = {};
  tCalibrationCaps calibration = {};
  tTEDSCaps teds = {};
  tConnectorCaps connector = {};
  std::optional<tAICaps> input = {};
  std::optional<tAOCaps> output = {};
  std::optional<tDSACaps> dsa = {};
  const nQXTOLK3RLP100::tTOLK3Caps* chip = nullptr;
};

struct tCapsList {  // unknown: null and unknownModel
  static list<const tDeviceCaps*> all();
  static const tDeviceCaps* findCapsByName(text model, Status& status);
  static const tDeviceCaps* findCapsByProductID(u32 productID, Status& status);
};
struct tCalRanges {  // a model without ranges: notFound
  static const tCalRange* findRange(list<tCalRange> ranges, const tInterval& interval, Status& status);
};
inline constexpr text kUnknownAccessory = "Unknown Qorvex", kUnsupportedAccessory = "Unsupported Qorvex";
struct tAccessoryCapsList {
  // Where accessories are taken at all, any without a name passes, and so do those that the host could not identify.
  static bool isAccessorySupported(const tDeviceCaps* caps, text name, Status& status);
};
}  // namespace nOSTRALP100
