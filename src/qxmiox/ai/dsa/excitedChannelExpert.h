#pragma once
// A channel of the modules for vibration sensors, which it can feed with a constant current. `Family` gives the types
// Entry and Loader, the codes of the currents in the entry, the factor from the converter to the terminals, the range
// table, and how the loader names the channel's constants.
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/dsa/resamplingInputChannelExpert.h"

namespace nOSTRAX100 {
struct tExcitationCode {
  const tTaggedPhysicalValue* excitation = nullptr;
  i32 code = 0;
};

template <class Family>
class tExcitedChannelExpert : public tResamplingDSA_AIChannelExpert {
 public:
  void fillChannelConfigEntry(typename Family::Loader& constants, typename Family::Entry& entry, Status& status) {
    excitation.validateExcitation(*interval, terminal.getUsage(status), status);
    if (status.isNotFatal()) commit(status);
    const nOSTRALP100::tRange* range = getRange(status);
    const i32 excitationCode = getExcitationCode(status);
    const bool isACCoupled = read(coupling, status) == value::ac;
    if (!isACCoupled && coupling.coerced != value::dc) raise(status, {code::selectorOutOfRange});
    if (status.isNotFatal()) {
      entry = {.channel = getChannelNumber(status),
               .excitation = excitationCode,
               .terminalConfiguration = static_cast<i32>(terminal.getTerminalConfigIndex(status)),
               .terminalMode = static_cast<i32>(terminal.getTerminalModeCode(status)),
               .acCoupled = isACCoupled,
               .range = range->interval};
      if (!read(bypassCalibration, status) && !isSimulated()) readConstants(constants, range->code, entry, status);
    }
  }

 protected:
  void registerAttributes(Status& status) override {
    tResamplingDSA_AIChannelExpert::registerAttributes(status);
    Family::channelRanges(map, status);
  }
  f64 getScalingFactor() const override { return Family::scalingFactor; }

 private:
  i32 getExcitationCode(Status& status) const {
    for (const tExcitationCode& one : Family::excitationCodes)
      if (one.excitation == excitation.getChosen()) return one.code;
    raise(status, {code::selectorOutOfRange});
    return 0;
  }
  void readConstants(typename Family::Loader& constants, u32 range, typename Family::Entry& entry, Status& status) {
    const u32 area = static_cast<u32>(read(calibrationArea, status));
    const u32 gain = Family::readGain(constants, area, range, entry, status);
    const i32 offset = Family::readOffset(constants, area, range, entry, status);
    if (status.isFatal()) return;
    entry.gain = gain;
    entry.offset = offset;
  }
};
}  // namespace nOSTRAX100
