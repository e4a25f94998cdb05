#pragma once
// What all channel experts share: the channel's name and its links to the channels of an accessory or a module.
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tChannelExpert : public iChannelExpert {
 public:
  virtual void initialize(const Wide& name, iTaskFacade* context, iChannelExpert* provider, Status& status);
  void setParent(iChannelExpert* channel, Status&) override { parent = channel; }
  // Its own interface, else that of the provider or the parent. Unknown: null, no error.
  Object* getInterfaceOrAskProvider(const Class& type, Status& status) override;
  Object* getInterfaceOrAskParent(const Class& type, Status& status) override;
  virtual Object* getInterface(const Class& type, Status& status) = 0;
  void restoreDesired(Status& status) { map.restoreDesired(status); }

  // Names the channel in an error that names neither a channel nor a device.
  void addChannelNameToStatus(Status& status) const;

 protected:
  Wide name;
  iTaskFacade* context = nullptr;
  tMIOAttributeMap map;
  iChannelExpert *parent = nullptr, *provider = nullptr;
};
}  // namespace nOSTRAX100
