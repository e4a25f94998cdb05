// Calibrates thermocouple inputs from outside: a tool connects two known voltages to an even and an odd input, and two
// known resistors to a cold junction. The module keeps new constants aside until the session commits them.
#include "families/corvik/calibrator.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/accessories/accessoryOnRequest.h"
#include "qxmior/cal/baseCalibrationManager.h"
#include "qxmior/cal/calibrationDate.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
// Turns each adjustment request of an external calibration session into points for a
// tCorvikCalibrator. The channel list is sorted into one channel a path, and the reference value
// goes to the channels found. The calibrator outlives the request, since a path needs two
// references before its constants can be computed. Before a commit it is asked whether the paths
// that were begun are finished; then the constants that the module keeps aside are either
// committed or dropped.
class tCorvikCalibrationManager : public tPXIe_QVBaseCalibrationManager {
 public:
  tCorvikCalibrationManager() : tPXIe_QVBaseCalibrationManager({.isStorageHeld = true}) {}
  Object* getInterface(const Class& type, Status& status) override {
    if (type != nQXORB100::classOf<nQXCAL110::iCalibrationAccessoryManager>())
      return tPXIe_QVBaseCalibrationManager::getInterface(type, status);
    return accessory.get(driver.get(), caps, status);
  }
  void closeExternalCalSession(i32 action, u32& handle, Status& status) override {
    tPXIe_QVBaseCalibrationManager::closeExternalCalSession(action, handle, status);
    // Runs even if the base class failed, with a status of its own, but only if there is an
    // accessory.
    if (accessory.find()) withOwnStatus(status, [&](Status& own) { accessory.find()->saveConnectionCount(own); });
  }

 private:
  using tChannel = nOSTRALP100::tChannelCaps;
  using tPaths = std::array<const tChannel*, tCorvikCalibrator::kPaths>;  // one channel of each

  std::span<const tStep> getSteps() const override {
    static constexpr tStep steps[] = {{eOperation::adjust, calibrationStep::adjustCorvik, calibrationProcedure::adjust,
                                       call<&tCorvikCalibrationManager::adjust>}};
    return steps;
  }
  void adjust(tCalibrationContext& context, Status& status);
  tPaths findPaths(const Wide& list, Status& status) const;

  bool isReadyToCommit(u32, Status& status) override {
    // Without a calibrator no point was taken, and nothing stands in the way of the commit.
    return !calibrator || calibrator->isCalibrationComplete(status);
  }
  void storeConstants(u32 area, Status& status) override;
  void revertConstants(Status& status) override;
  void forgetCalibrators() override { calibrator.reset(); }

  std::unique_ptr<tCorvikCalibrator> calibrator;  // from the first point of a session to its end
  tAccessoryOnRequest<tCalAccessoryRuntimeManager> accessory;
};

// Slot 0 takes an even input, slot 1 an odd one and slot 2 a cold junction; a slot without a
// channel stays null. Hardware channel 6 goes to slot 0, 7 to slot 1 and 275 to slot 2.
auto tCorvikCalibrationManager::findPaths(const Wide& list, Status& status) const -> tPaths {
  constexpr u32 inputs = 56, firstColdJunction = 274, lastColdJunction = 281;  // hardware channels
  std::vector<Wide> names;
  if (status.isNotFatal()) nQXMSAI100::parseColonSyntaxStringToVectorW(list, names, status);
  if (names.empty()) raise(status, {code::noChannels});
  tPaths paths{};
  for (const Wide& name : names) {
    channels.checkChannelDevice(name, status);
    const tChannel* channel = channels.findAIChannelRecord(name, status);
    // Must come before the record is used. It also ends the loop after an error raised for the
    // previous name.
    if (status.isFatal()) return paths;
    const bool isInput = channel->hardware < inputs;
    if (!isInput && (channel->hardware < firstColdJunction || channel->hardware > lastColdJunction))
      raise(status, {code::internalInconsistency});
    // A reference to the slot, so that the assignment below fills it. Hardware channels 4 and 6
    // both claim slot 0 and are refused.
    const tChannel*& place = paths[isInput ? channel->hardware % 2 : tCorvikCalibrator::kColdJunctionPath];
    if (place == channel) raise(status, {code::duplicateChannel}, item(report::physicalChannel, name));
    if (place) {
      raise(status, {code::channelsDoNotFit}, header(report::header304),
            item(report::physicalChannel, channels.deviceName + u"/" + Wide(place->name)),
            item(report::physicalChannel, name));
    }
    place = channel;
  }
  return paths;
}

void tCorvikCalibrationManager::adjust(tCalibrationContext& context, Status& status) {
  const tPaths paths = findPaths(context.getChannelListString(status), status);
  // One number for the whole list: volts for the inputs, ohms for the cold junction.
  const f64 reference = context.getF64(calibrationKey::referenceValue, status);
  if (status.isFatal()) return;
  if (!calibrator) calibrator = std::make_unique<tCorvikCalibrator>(*driver, channels.deviceName, storage, *caps);
  std::vector<const tChannel*> inputs;
  // The calibrator dereferences each pointer it gets, so empty slots are left out.
  std::copy_if(paths.begin(), paths.begin() + tCorvikCalibrator::kThermocouplePaths, std::back_inserter(inputs),
               [](const tChannel* channel) { return channel != nullptr; });
  if (!inputs.empty()) calibrator->takeInputPoint(reference, inputs, status);
  const tChannel* coldJunction = paths[tCorvikCalibrator::kColdJunctionPath];
  if (coldJunction && status.isNotFatal()) calibrator->takeTemperatureSensorPoint(reference, *coldJunction, status);
  // The calibrator gives this code for a point taken twice, for equal codes at both references and
  // for constants outside their limits. It is replaced by the code for a failed adjustment; other
  // errors pass unchanged.
  if (status.code != code::calibrationFailed) return;
  status.clear();
  raise(status, {code::adjustmentFailed});
}

void tCorvikCalibrationManager::storeConstants(u32, Status& status) {
  // The area that the caller names is ignored; the calibrator writes its constants to this one
  // too.
  storage.selectArea(value::externalCalibrationArea, status);
  storage.writeCalibrationDate(getCurrentTimeSeconds(), status);
  if (isAdjusted) storage.writeCalibrationTemperature(takeTemperature(status), status);
  if (status.isFatal()) return;
  storage.beginWrite(status);
  // Ends the access on the way out, also after a failed commit.
  AtExit end(status, [&](Status& own) { storage.endAccess(own); });
  storage.commitArea(status);
}
void tCorvikCalibrationManager::revertConstants(Status& status) {
  // With a status for each step, a failure in one doesn't keep the next from running, so the
  // access is ended in any case.
  withOwnStatus(status, [&](Status& own) { storage.beginRead(own); });
  withOwnStatus(status, [&](Status& own) { storage.dropPending(own); });
  withOwnStatus(status, [&](Status& own) { storage.endAccess(own); });
}

static const auto registration = registered<tCorvikCalibrationManager>("nOSTRA100::tCorvikCalibrationManager");
}  // namespace nOSTRA100
