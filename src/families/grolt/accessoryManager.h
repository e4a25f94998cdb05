#pragma once
// Switches the calibration accessory of the bridge inputs.
#include "qxmior/accessories/calAccessoryManager.h"

namespace nOSTRA100 {
class tGroltCalAccessoryRuntimeManager : public tCalAccessoryRuntimeManager {
 public:
  ~tGroltCalAccessoryRuntimeManager() override { close(); }
  void configureChannel(const Wide& channels, const Wide& connection, Status& status) override;
  void getChannelEntry(const Wide& channels, std::vector<Wide>& names, Status& status) override;

 protected:
  void openRuntime(Status& status) override;
  void release(Status& status) override;

 private:
  bool isSwitched() const;  // else the accessory has configurations like any other
  std::vector<Wide> parse(const Wide& channels, Status& status) const;
};
}  // namespace nOSTRA100
