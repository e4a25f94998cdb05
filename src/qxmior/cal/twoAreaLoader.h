#pragma once
// The loader of modules that keep the constants of a self-calibration beside those of the external one. The module
// tells the sizes of both areas.
#include "qxmior/cal/storeBackedLoader.h"

namespace nOSTRA100 {
class tR57xBaseCalibrationLoader : public tPXIe_QV_ZCSBackedCalibrationLoader {
 public:
  void copyExternalToSelfCalArea(Status& status);

 protected:
  explicit tR57xBaseCalibrationLoader(u32 layoutSize = AreaImage::kStamps)  // of each area
      : tPXIe_QV_ZCSBackedCalibrationLoader(layoutSize, true), self(external) {}
  AreaImage& getCalAreaBuffer(u32 area, Status& status) override;
  std::vector<AreaImage*> getImages() override;
  void afterLoad(tMIOEEPROMRuntimeManager& storage, Status& status) override;
  void afterStore(tMIOEEPROMRuntimeManager& storage, Status& status) override;
  std::vector<std::byte> buildBlob() const override;
  void parseBlob(std::span<const std::byte> blob, Status& status) override;

 private:
  bool hasSelfArea() const;

  AreaImage self;
};
}  // namespace nOSTRA100
