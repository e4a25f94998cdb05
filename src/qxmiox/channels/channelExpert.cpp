/*
 * Passes a request for an interface along a chain of channels: an expert tries itself first, then
 * asks its provider or its parent, which can do the same. The two chains are separate, the
 * provider being set by initialize and the parent by setParent.
 */
#include "qxmiox/channels/channelExpert.h"

#include "foundation/errorContext.h"

namespace nOSTRAX100 {
void tChannelExpert::initialize(const Wide& givenName, iTaskFacade* givenContext, iChannelExpert* givenProvider,
                                Status& status) {
  if (status.isFatal()) return;
  name = givenName;
  context = givenContext;
  provider = givenProvider;
}

Object* tChannelExpert::getInterfaceOrAskProvider(const Class& type, Status& status) {
  if (status.isFatal()) return nullptr;
  // An own answer hides those further along the chain, so a derived expert can override what its
  // provider offers.
  if (Object* own = getInterface(type, status)) return own;
  return provider ? provider->getInterfaceOrAskProvider(type, status) : nullptr;
}

Object* tChannelExpert::getInterfaceOrAskParent(const Class& type, Status& status) {
  if (status.isFatal()) return nullptr;
  if (Object* own = getInterface(type, status)) return own;
  return parent ? parent->getInterfaceOrAskParent(type, status) : nullptr;
}

void tChannelExpert::addChannelNameToStatus(Status& status) const { addErrorContextToStatus(status, name); }
}  // namespace nOSTRAX100
