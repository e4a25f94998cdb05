#pragma once
// Calibrates eight converters against one reference voltage inside the module. All else is measured on the way: how
// straight the converters are, how their ranges compare, and what they read without a signal.
#include "families/halvek/calibrationLoader.h"
#include "families/halvek/calibrationSources.h"
#include "qxmior/cal/internalTask.h"

namespace nOSTRA100 {
class tHalvekAICalibrator {
 public:
  tHalvekAICalibrator(nQXMRL120::tDriverProxy& driver, const Wide& deviceName, tHalvekCalibrationLoader& loader,
                      Status& status);

  // Both fill an area of the loader. After an error some of its constants may be new ones, which are not to be used.
  void selfCalibrate(Status& status);                     // with the reference voltage that the module keeps
  void externalCalibrate(f64 reference, Status& status);  // with what an instrument has measured, volts

 private:
  static constexpr u32 kConverters = tHalvekCalibrationSources::kConverters, kRanges = 4, kPoints = 5;
  struct tCurve {                // of a converter in a range
    std::array<f64, 6> terms{};  // from its readings to a pure cosine, lowest first
    f64 amplitude = 0;           // volts
  };
  using tLevels = std::array<f64, kConverters>;  // volts
  struct tReadings {
    std::array<std::array<tCurve, kPoints>, kConverters> curves{};
    tLevels reference{};
    std::array<tLevels, kRanges> zeros{};
  };

  void calibrate(f64 reference, u32 area, Status& status);
  void connect(const Wide& signal, f64 rate, u32 samples, Status& status);  // to all converters
  // Converter after converter, without the first samples
  std::vector<f64> read(u32 samples, u32 skipped, f64 limit, i32 autoZero, Status& status);
  tLevels readMeans(u32 samples, u32 skipped, f64 limit, i32 autoZero, Status& status);

  void tuneTrims(u32 area, Status& status);
  tLevels findSourceOffsets(Status& status);
  void readCurves(const tLevels& sourceOffsets, tReadings& readings, Status& status);
  void readReference(tReadings& readings, Status& status);
  void readZeros(tReadings& readings, Status& status);
  void writeConstants(const tReadings& readings, f64 reference, u32 area, Status& status);
  void checkConstants(u32 area, Status& status);

  nQXMRL120::tDriverProxy& driver;
  const Wide deviceName;
  tHalvekCalibrationLoader& loader;
  tHalvekCalibrationSources sources;
  tInternalTask task;
  f64 taskRate = 0;
};
}  // namespace nOSTRA100
