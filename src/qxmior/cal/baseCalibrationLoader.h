#pragma once
// Moves the calibration constants of a module between its storage and memory. A family adds the places of its
// constants in the image.
#include "qxmior/cal/areaImage.h"
#include "qxmior/cal/eepromRuntimeManager.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
class tPXIe_QVBaseCalibrationLoader {
 public:
  explicit tPXIe_QVBaseCalibrationLoader(u32 areaSize, bool isWhole = false)
      : external{.layoutSize = areaSize, .isWhole = isWhole} {}
  virtual ~tPXIe_QVBaseCalibrationLoader() = default;
  // Binds it to a device. A simulated one has default constants, if its family knows any.
  virtual void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps, bool isSimulated,
                          Status& status);

  // Both open and close the storage's runtime. After a load that failed there are no constants: none to read or write,
  // and none to store over those in the module. It needs a new load, a copy or default constants. A load warns of an
  // erased area, which can be calibrated.
  virtual void loadFromEEPROM(tMIOEEPROMRuntimeManager& storage, bool isSimulated, Status& status);
  virtual void storeToEEPROM(tMIOEEPROMRuntimeManager& storage, Status& status);
  void writeDefaultConstants(Status& status);  // into the image
  bool hasConstants() const { return !external.bytes.empty(); }

  // Of an area's image, in seconds and degrees Celsius
  virtual void setCalibrationDate(u64 seconds, u32 area, Status& status);
  virtual void setCalibrationTemperature(f32 degrees, u32 area, Status& status);
  u64 getCalibrationDate(u32 area, Status& status);
  f32 getCalibrationTemperature(u32 area, Status& status);

 protected:
  // After an error it is the external image, which no Field reads or writes then.
  virtual AreaImage& getCalAreaBuffer(u32 area, Status& status);
  virtual std::vector<AreaImage*> getImages() { return {&external}; }
  void forgetConstants();
  virtual void fillDefaultConstants(Status& status);  // notSupported if the family has none
  // Further parts of the storage, in the same access
  virtual void afterLoad(tMIOEEPROMRuntimeManager&, Status&) {}
  virtual void afterStore(tMIOEEPROMRuntimeManager&, Status&) {}

  // A place in the module that cannot hold all constants of an image is refused: half of them would stay the old ones.
  static void readImage(tMIOEEPROMRuntimeManager& storage, const tStorageExtent& place, AreaImage& image,
                        Status& status);
  static void writeImage(tMIOEEPROMRuntimeManager& storage, const tStorageExtent& place, const AreaImage& image,
                         Status& status);  // no more than the shorter of both

  AreaImage external;
};
}  // namespace nOSTRA100
