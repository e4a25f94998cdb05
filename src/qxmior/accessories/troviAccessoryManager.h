#pragma once
// Some calibration accessories have one configuration, which is for all 32 inputs of a module at once.
#include "qxmior/accessories/calAccessoryManager.h"

namespace nOSTRA100 {
class tTroviCalAccessoryRuntimeManager : public tCalAccessoryRuntimeManager {
 public:
  ~tTroviCalAccessoryRuntimeManager() override { close(); }
  void configureChannel(const Wide& channels, const Wide& configuration, Status& status) override;
  void getChannelEntry(const Wide& channels, std::vector<Wide>& names, Status& status) override;

 protected:
  void openRuntime(Status& status) override;
  void release(Status& status) override;

 private:
  bool isTrovi() const;
  void checkAllChannels(const Wide& channels, Status& status) const;
  u32 getChannelIndex(const Wide& channel, Status& status) const;
};
}  // namespace nOSTRA100
