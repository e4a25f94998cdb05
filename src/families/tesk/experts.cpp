// Tesk: resistances and resistance thermometers, fed by the module.
#include "families/tesk/calibrationLoader.h"
#include "families/tesk/ranges.h"
#include "families/tesk/settings.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/channel/excitationSubExpert.h"
#include "qxmiox/ai/channel/resistanceSubExpert.h"
#include "qxmiox/ai/scanning/scanningChannelExpert.h"
#include "qxmiox/ai/scanning/scanningDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
// Joins the scanning channel with excitation and resistance handling. The device expert asks it
// for an entry and for the wires, and scaling ends in volts instead of ohms.
class tPXIe_QVTeskChannelExpert : public tScanningChannelExpert {
 public:
  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override {
    checkSpeed(lead, true, status);
    tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(lead, status);
  }
  // Excitation is checked before the resistance setup, and the entry is filled only when both are
  // accepted. The member wires is handed to the second check, and the device expert reads it later
  // through getWires.
  void fillChannelConfigEntry(nOSTRA100::tChannelInterfaceEntry& entry, Status& status) {
    excitation.validateExcitation(*interval, terminal.getUsage(status), status);
    if (status.isNotFatal()) resistance.validateResistanceConfiguration(wires, status);
    if (status.isNotFatal()) fillEntry(entry, status);
  }
  i32 getWires() const { return wires; }
  void describeTriggerChannel(tInputRangeRecord&, Status&) override {}  // there is no analog trigger

 private:
  // Builds a chain: the linear step from code to measured value comes first, then the result is
  // multiplied by the chosen current. At 0.0009 A a value of 100 ohms becomes 0.09 V.
  void scaleSample(Status& status) override {
    scaleLinearly(interval->getCodeWeight(), interval->getCodeOffset(), status);
    // The host wants the volts that the module's own current makes, and divides by what the user says of it.
    result.setInputPtr(expression);
    result.setScalingValues(excitation.getChosen()->value.toDouble(), 0);
    // This has to come last. The new step takes the previous expression as its input, and set
    // earlier it would feed on itself.
    expression = &result;
  }
  // The base and both sub-experts work on the same attribute map first. The family's ranges are
  // applied to it at the end.
  void registerAttributes(Status& status) override {
    tScanningChannelExpert::registerAttributes(status);
    excitation.initialize(map, *this, *caps, status);
    resistance.initialize(map, *caps, status);
    initTeskChannelAttributeRanges(map, status);
  }

  tAIExcitationSubExpert excitation;
  tAIResistanceSubExpert resistance;
  i32 wires = 0;
};

// Gives the scanning and topography templates the types and range tables of this family.
struct tTesk {
  using Base = tPXIe_QV_AIBaseDeviceExpert;
  using Channel = tPXIe_QVTeskChannelExpert;
  using Settings = nOSTRA100::tTeskChannelInterfaceSettings;
  using Loader = nOSTRA100::tTeskCalibrationLoader;
  static constexpr const tRangeTable &deviceRanges = initTeskDeviceAttributeRanges,
                                     &timingRanges = initTeskTimingAttributeRanges;
};

constexpr f64 kFirstDelays[] = {0.426851524, 0.27793692, 0.20860359,  0.04220359, 0.035270255,
                                0.014470255, 0.00753692, 0.002770255, 0.001470255};  // of each speed, seconds

// Keeps the settings lists parallel: an entry in resistances stands at the same position as its
// channel.
class tPXIe_QVTeskDeviceExpert : public tScanningDeviceExpert<tTesk> {
  // Without clearing the wires too, codes of an earlier setup would stay in front and shift
  // against the channels.
  void clearEntries() override {
    tScanningDeviceExpert::clearEntries();
    channelInterface.record.resistances.clear();
  }
  void fillEntry(Channel& channel, Status& status) override {
    tScanningDeviceExpert::fillEntry(channel, status);
    channelInterface.record.resistances.push_back(channel.getWires());
  }
  // Speeds count from 1 and the table from 0, so a speed outside 1 to 9 would read past the table.
  f64 getFirstDelay(u32, Status&) override { return kFirstDelays[scan->getSpeedNumber() - 1]; }
  // Walks the channel entries, so these must be filled before. Nominal constants are taken without
  // asking the loader; otherwise each channel gets its stored pair. The list is rebuilt from empty
  // on each call.
  void fillConstants(bool isNominal, Status& status) override {
    auto& constants = channelInterface.record.calibration;
    constants.clear();
    for (const auto& entry : channelInterface.record.channels) {
      const u32 gain = isNominal ? Loader::kNominalGain : loader.getGain(entry.channel, status);
      const u32 offset = isNominal ? Loader::kNominalOffset : loader.getOffset(entry.channel, status);
      constants.push_back({entry.channel, gain, static_cast<i32>(offset)});
    }
  }
  using Loader = tTesk::Loader;
};
// Adds nothing to its base. It gives the family a class of its own to register under the name that
// the device record uses.
class tPXIe_QVTeskTimingExpert : public tScanningTimingExpert {};

// The names are the keys by which the device record refers to its device and timing experts, so a
// renamed string must change there as well.
const nQXORB100::tClassImplementation registrations[]{
    registered<tPXIe_QVTeskChannelExpert>("nOSTRAX100::tPXIe_QVTeskChannelExpert"),
    registered<tPXIe_QVTeskTimingExpert>("nOSTRAX100::tPXIe_QVTeskTimingExpert"),
    registered<tPXIe_QVTeskDeviceExpert>("nOSTRAX100::tPXIe_QVTeskDeviceExpert"),
    registered<nOSTRA100::tTeskChannelInterfaceSettings>("nOSTRA100::tTeskChannelInterfaceSettings"),
    registered<tTopography<tTesk, kChipInputs>>("nTesk::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
