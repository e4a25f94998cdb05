#pragma once
// Finds the constants of the bridge module. First all ranges of all inputs, from known voltages; then the excitations,
// which each input measures for its neighbour; then all ranges of the bridges, by those excitations.
#include "families/grolt/calibrationLoader.h"
#include "qxmior/cal/internalTask.h"
#include "qxmior/cal/pointGrid.h"

namespace nOSTRA100 {
class tGroltCalibrator {
 public:
  static constexpr u32 kChannels = 8;

  // The names are those of all inputs, "Dev1/ai0" first.
  tGroltCalibrator(nQXMRL120::tDriverProxy& driver, tGroltCalibrationLoader& loader, u32 resolution,
                   std::vector<Wide> names);

  struct tStep {  // the channels, as dense indices, and how they measure
    i32 measurement = value::voltage;
    std::vector<u32> channels = {};
    f64 high = 0, low = 0;  // of the range: volts, or volts per volt of excitation
    f64 excitation = 0;     // volts; 0 for voltages
  };
  void setup(tStep wanted, Status& status);
  std::vector<f64> getDataPoints(Status& status) const;  // volts to apply, one after the other
  // The last point of a range writes its constants, the last voltage range calibrates the excitations, too.
  void adjust(f64 volts, Status& status);

  bool isReadyToCommit(Status& status) const;  // everything was measured, or nothing

 private:
  enum ePoint : u32 { positive, negative, zero };
  struct tLine {  // what an input reads of a voltage
    f64 gain = 1, offset = 0;
  };
  static constexpr u32 kRanges = 4, kBridgeRanges = 8, kSlots = 5, kExcitations = tGroltCalibrationLoader::kExcitations;
  static constexpr u32 kSamples = 100;  // of each channel of a task, in a second
  using tGroup = std::span<const u32>;

  bool isBridge() const { return step.measurement == value::bridge; }
  const tPointGrid& getGrid() const { return isBridge() ? bridges : voltages; }
  tPointGrid& getGrid() { return isBridge() ? bridges : voltages; }
  u32 getPlace() const { return isBridge() ? range * kSlots + setting % kSlots : range; }  // of the range in its grid

  // Tasks take a second of samples. Channels that measure the excitation of their neighbour have names of their own.
  std::vector<Name> getNames(tGroup channels, bool isNeighbour) const;
  Wide getList(tGroup channels, bool isNeighbour, Status& status) const;  // the same as one text
  void createTask(tGroup channels, const tStep& settings, bool isCalibrated, Status& status);
  void connectNeighbours(tGroup channels, Status& status);  // to those excitations
  void setExcitationCode(u32 channel, u8 code, Status& status);
  std::vector<f64> measure(Status& status);  // mean of each channel of the task

  void checkRange(Status& status);
  void checkSetUp(i32 missing, Status& status) const;
  void takeVoltages(ePoint point, f64 volts, Status& status);  // again, when only the excitations are left
  void takeBridges(ePoint point, f64 volts, Status& status);
  void measureVoltages(ePoint point, f64 volts, Status& status);
  void measureBridges(tGroup channels, ePoint point, f64 volts, Status& status);
  void writeConstants(Status& status);  // of the channels that have all points
  void writeConstants(u32 channel, Status& status);

  // excitationCalibration.cpp
  f64 getHighestExcitation(u32 channel) const;  // volts
  void calibrateExcitations(Status& status);
  void calibrateExcitation(tGroup channels, u32 number, Status& status);
  void chooseExcitationCodes(tGroup channels, u32 number, Status& status);
  std::vector<f64> measureExcitation(tGroup channels, f64 volts, const std::array<u8, kChannels>& codes,
                                     Status& status);
  // Readings of the neighbours, in volts at their terminals
  void correct(tGroup channels, std::span<f64> readings) const;

  nQXMRL120::tDriverProxy& driver;
  tGroltCalibrationLoader& loader;
  const u32 resolution;
  const std::vector<Wide> names;
  tInternalTask task;
  tStep step;
  u32 range = 0, setting = 0;  // of the step: numbers of the range and of the excitation
  tPointGrid voltages{kChannels, kRanges, 3}, bridges{kChannels, kBridgeRanges*kSlots, 2};
  std::array<tLine, kChannels> widest;                               // in the range of 10 V
  std::array<std::array<u8, kChannels>, kExcitations> codes = {};    // of each excitation
  std::array<std::array<f32, kChannels>, kExcitations> actual = {};  // volts
  bool areExcitationsDone = false;
};
}  // namespace nOSTRA100
