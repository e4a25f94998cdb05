#pragma once
// Finds the constants of thermocouple and cold-junction inputs from two references each: for every choice of the
// converters a gain and an offset. They go to the module at once, which keeps them aside until the session commits.
#include "qxmior/cal/eepromRuntimeManager.h"
#include "qxmior/cal/internalTask.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
struct tChannelCaps;
}  // namespace nOSTRALP100

namespace nOSTRA100 {
class tCorvikCalibrator {
 public:
  using tChannel = nOSTRALP100::tChannelCaps;
  static constexpr u32 kThermocouplePaths = 2, kColdJunctionPath = 2, kPaths = 3;  // each has a converter of its own

  tCorvikCalibrator(nQXMRL120::tDriverProxy& driver, const Wide& deviceName, tMIOEEPROMRuntimeManager& storage,
                    const nOSTRALP100::tDeviceCaps& caps)
      : driver(driver), deviceName(deviceName), storage(storage), caps(caps) {}

  // Either reference may come first; no more than one channel a path
  void takeInputPoint(f64 volts, std::span<const tChannel* const> channels, Status& status);
  void takeTemperatureSensorPoint(f64 ohms, const tChannel& channel, Status& status);
  bool isCalibrationComplete(Status& status) const;  // of each path that was begun

 private:
  enum ePoint : u32 { low, high };  // the negative reference or the short, and the other one
  struct tReading {
    f64 volts = 0;
    i32 code = 0;
  };
  static constexpr u32 kSettings = 7;
  struct tPath {
    const tChannel* channel = nullptr;  // that was measured last
    bool isTaken[2] = {};
    bool isAdjusted = false;
    std::array<std::array<tReading, 2>, kSettings> readings;
  };

  void takePoint(ePoint point, f64 volts, std::span<const tChannel* const> channels, Status& status);
  std::vector<i32> measure(u32 setting, std::span<const std::u16string_view> names, bool isColdJunction,
                           Status& status);  // mean codes
  void measureGrounds(Status& status);
  void adjust(u32 path, Status& status);

  nQXMRL120::tDriverProxy& driver;
  const Wide& deviceName;
  tMIOEEPROMRuntimeManager& storage;
  const nOSTRALP100::tDeviceCaps& caps;
  std::array<tPath, kPaths> paths;
  std::vector<std::vector<i32>> grounds;  // codes of both converters with each setting; empty: not measured
};
}  // namespace nOSTRA100
