#pragma once
// Measures the inputs of a module against its own calibration source, and writes the constants that make them right.
// The source is a pulse-width modulator behind a filter: its voltage is a straight line over the duty cycle. That line
// gives the linearity of each input, the voltage reference on board gives its scale.
#include "foundation/physicalValue.h"
#include "qxmior/cal/calSourceRuntimeManager.h"
#include "qxmior/cal/eepromRuntimeManager.h"
#include "qxmior/cal/hcal/calibrationTaskManager.h"

namespace nOSTRA100 {
struct tDutyCycle {
  f64 frequency = 0;  // Hz
  f64 percent = 0;
};

class tHCalSWCalibrationLib {
 public:
  static constexpr u32 kLinearityPoints = 29;
  static constexpr tInterval kLargestRange{{-10, 0, unit::volts}, {10, 0, unit::volts}};

  struct tSettings {
    u32 clockDivisor = 0;          // from the device's timebase to the sample clock
    u32 pwmTimebase = 50'000'000;  // Hz
    f64 firstSettling = 30'000;    // microseconds; later points wait for their share of the change
  };

  tHCalSWCalibrationLib(tMIOEEPROMRuntimeManager& storage, tAICalibrationTaskManager& tasks,
                        tCalSourceRuntimeManager& source, const nOSTRALP100::tDeviceCaps& caps,
                        const tSettings& settings);

  // Each step measures all channels, but for the external reference, and stops at its first error. Constants of a
  // channel are written only when they are within their limits.
  void calibratePwmLinearity(std::span<const f64> percents, f64 frequency, u32 samples, Status& status);
  // What the reference on board reads in volts, by a known voltage at the terminals of one channel
  f64 measurePwmReferenceRatio(f64 volts, u32 channel, f64 frequency, u32 samples, Status& status);
  // The largest range, by the reference on board as each channel sees it
  void measureAtDutyCycle(std::span<const f64> references, const tDutyCycle& duty, u32 samples, Status& status);
  // Volts of the source from duty 0 to 1, then another range by two duty cycles that fit into it
  void measureDutyCycleSpan(const tDutyCycle& first, const tDutyCycle& second, u32 samples, Status& status);
  void measureDutyCyclePair(const tInterval& range, const tDutyCycle& first, const tDutyCycle& second, u32 samples,
                            Status& status);
  void switchSourceOff(Status& status);

  std::vector<f64> readReferences(Status& status);  // volts, one a channel, from the last external calibration
  f32 readBoardTemperature(Status& status);         // degrees Celsius

  // Ticks, never a multiple of the sample period; 0: not possible
  u32 computePwmPeriod(f64 frequency) const;

 private:
  struct tLinearity {  // codes of one channel
    std::array<f64, kLinearityPoints> measured{}, ideal{};
    f64 correct(f64 code, Status& status) const;
  };
  struct tConstants {
    f64 gain = 0, offset = 0;  // volts a code, volts
  };

  void check(f64 frequency, u32 samples, Status& status) const;
  f64 setSource(const tDutyCycle& duty, f64 settling, Status& status);  // -> duty in force, 0 to 1
  std::vector<f64> measure(const tSignalPair& signals, const tInterval& range, u32 samples,
                           std::span<const u32> channels, Status& status);
  std::vector<f64> measureCorrected(const tSignalPair& signals, const tInterval& range, u32 samples,
                                    std::span<const u32> channels, Status& status);
  std::vector<f64> measureGround(const tInterval& range, u32 samples, Status& status);
  void storeGainAndOffset(const tConstants& constants, u32 channel, const tInterval& range, Status& status);

  tMIOEEPROMRuntimeManager& storage;
  tAICalibrationTaskManager& tasks;
  tCalSourceRuntimeManager& source;
  const nOSTRALP100::tDeviceCaps& caps;
  const tSettings settings;

  std::vector<u32> channels;
  std::vector<tLinearity> linearity;     // of the largest range
  std::vector<tConstants> largestRange;  // one a channel
  std::vector<f64> spans;                // volts
  f64 lastDuty = 0;
  bool isFirstPoint = true;
};
}  // namespace nOSTRA100
