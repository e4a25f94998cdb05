#pragma once
// A loader that keeps a copy of its constants in the configuration store: as a blob, which is the image of the external
// area until a family adds to it.
#include "qxmior/cal/baseCalibrationLoader.h"
#include "qxmior/cal/calibrationBlob.h"

namespace nOSTRA100 {
class tPXIe_QV_ZCSBackedCalibrationLoader : public tPXIe_QVBaseCalibrationLoader, public virtual iZCSCalBlobUpdater {
 public:
  explicit tPXIe_QV_ZCSBackedCalibrationLoader(u32 areaSize = 0, bool isWhole = false)
      : tPXIe_QVBaseCalibrationLoader(areaSize, isWhole) {}

  // While the device is a simulated one, neither it nor the store is touched.
  void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps, bool isSimulated,
                  Status& status) override;

  // Both leave the store's copy equal to the images.
  void loadFromEEPROM(tMIOEEPROMRuntimeManager& storage, bool isSimulated, Status& status) override;
  void storeToEEPROM(tMIOEEPROMRuntimeManager& storage, Status& status) override;
  void updateCalibrationBlob(const Guid& device, std::string_view host, tMIOEEPROMRuntimeManager& storage,
                             const nOSTRALP100::tDeviceCaps& caps, Status& status) override;

  void restoreFromStore(Status& status);
  void mirrorToStore(Status& status);
  // Empty without constants
  std::vector<std::byte> getCalibrationBlob() const;
  void setCalibrationBlob(std::span<const std::byte> blob, Status& status);  // all of it or nothing

 protected:
  virtual std::vector<std::byte> buildBlob() const;
  virtual void parseBlob(std::span<const std::byte> blob, Status& status);

  void replaceErasedAreas(Status& status);  // by the store's copy, if that has them

  Guid device;
  std::string host;
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  bool isSimulated = false;
};
}  // namespace nOSTRA100
