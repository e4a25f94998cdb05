#pragma once
// The devices and channels of one task, as its experts see them. Users know only the channels that they created; the
// experts may add hidden ones beside them.
#include "platform/qxvdxfu/task/owned.h"
#include "platform/qxvdxfu/task/runtimeStore.h"

namespace nQXMSAI100 {
struct tDevice {
  Wide name;
  Guid id;
  std::vector<nQXMHWCF100::tPhysicalChannelInfo> physicalChannels = {};
  std::string expertClass = {};
  tOwned<nQXMEL200::iDeviceExpert> expert = {}, accessory = {};  // null: no accessory; it goes first
};
struct tChannel {
  Name name;
  const tDevice& device;
  nQXMEL200::iDeviceExpert& creator;  // the device's expert or its accessory's
  nQXMEL200::iChannelExpert& expert;  // the creator's
  nQXMEL200::tPhysicalChannelConfiguration physical;
  bool isHidden = false;
  std::vector<const nQXMEL200::iChannelExpert*> users = {};  // of a hidden channel
  bool exists() const { return !isHidden || !users.empty(); }
};

class tContext : public tRuntimeStore, public virtual nQXMEL200::iChannelTaskFacade {
 public:
  using tRuntimeStore::tRuntimeStore;
  ~tContext() override;

  nQXMEL200::iAttributeProvider* getAttributeProvider(const Wide& channel, Status& status) override {
    return getChannelExpert(channel, status);
  }
  nQXMEL200::iChannelExpert* getChannelExpert(const Wide& channel, Status&) override;
  void createChannel(const nQXMEL200::tLocalChannelSpecification&, nQXMEL200::iChannelExpert* user, Status&) override;
  bool channelExists(const Wide& channel, Status& status) override { return getChannelExpert(channel, status); }
  void addChannel(const Wide& channel, nQXMEL200::iChannelExpert* user, Status&) override;
  void removeChannel(const Wide& channel, nQXMEL200::iChannelExpert* user, Status&) override;

  // For the task
  const tChannel* createUserChannel(const Name& name, const Wide& physicalChannel, Status&);  // "Dev1/ai0"
  void removeUserChannels(const std::vector<Wide>& names, Status&);  // with the devices that have no other
  void updateHiddenChannels(Status&);  // drops those without a user; the others follow the user's settings
  const std::vector<std::unique_ptr<tDevice>>& getDevices() const { return devices; }  // in order of first channels
  const std::vector<std::unique_ptr<tChannel>>& getChannels() const { return channels; }
  tChannel* find(const Wide& name) const;  // hidden ones, too

 private:
  tDevice& findOrAddDevice(const Wide& name, Status&);
  const nQXMHWCF100::tPhysicalChannelInfo* open(tDevice&, const Wide& channel, Status&);
  void addAccessory(tDevice&, const std::string& expertClass, Status&);
  const tChannel* addUserChannel(const Name& name, const Wide& physicalChannel, Status&);
  const tChannel* keep(tChannel, Status&);
  void remove(const tChannel&, Status&);
  void dropUnusedChannels(Status&);

  std::vector<std::unique_ptr<tChannel>> channels;  // the experts' destructors still ask for them
  std::map<Name, tChannel*, std::less<>> byName;
  std::vector<std::unique_ptr<tDevice>> devices;
  bool isDroppingAtOnce = false;  // a hidden channel would be in the way of the one that the user adds
};
}  // namespace nQXMSAI100
