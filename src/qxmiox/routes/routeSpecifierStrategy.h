#pragma once
// How route experts describe a route: to the router at once, or for a collector that builds it when more is known.
#include "qxmior/settings/deferredRouting.h"

namespace nOSTRAX100 {
struct iRouteSpecifierStrategyParamBlock : virtual Object {};  // its class selects the strategy

struct iRouteSpecifierStrategy : virtual Object {
  virtual void initialize(Object* owner, Status&) = 0;  // the owner must be an nQXMRU220::iPrimitiveSettingsManager
  virtual void attachRouteSpecifier(Status&) = 0;       // from now on everything goes to the router
  virtual void setDeferredRouteSink(nOSTRA100::iDeferredRouteSpecifierCollector* sink, Status&) = 0;

  virtual void setDefaultDevice(const Guid& device, Status&) = 0;
  virtual void setSource(const Wide& terminal, Status&) = 0;
  virtual void setDestination(const Wide& terminal, Status&) = 0;
  virtual void setDestinations(const std::vector<Wide>& terminals, Status&) = 0;
  virtual void setPassthroughTerminalGroupName(const std::string& group, Status&) = 0;
  virtual void setSignalModifiers(u32 modifiers, Status&) = 0;
  virtual void setErrorOnIdenticalTerminals(u32 isError, Status&) = 0;
  virtual void attachAttributeToPolarity(i32 id, Status&) = 0;
  virtual void attachAttributeToSource(i32 id, Status&) = 0;
  virtual void attachAttributeToDestination(i32 id, Status&) = 0;
  virtual void compile(Status&) = 0;
  virtual void release(Status&) = 0;

  // A route that is not attached has no operations: the collector's record brings them.
  virtual u32 expectsControlOperations(Status&) = 0;
  virtual Op getCommitControlOperation(Status&) = 0;
  virtual Op getUncommitControlOperation(Status&) = 0;
};

struct tMRURouteSpecifierStrategyParamBlock : iRouteSpecifierStrategyParamBlock {};

// No block gives internalInconsistency, one of another class wrongClass.
std::unique_ptr<iRouteSpecifierStrategy> createRouteSpecifierStrategy(const iRouteSpecifierStrategyParamBlock* block,
                                                                      Status& status);
}  // namespace nOSTRAX100
