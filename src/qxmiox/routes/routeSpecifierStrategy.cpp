/*
 * Forwards a route expert's description of a route to a tRouteSpecifierProxy. The factory checks
 * the parameter block's class and creates the strategy; the expert then initializes it with the
 * settings manager and either attaches it to the router or gives it a collector. Setters, compile
 * and release take the same path in both cases, so the expert needs no further distinction.
 * Control operations come from the route specifier behind the proxy.
 */
#include "qxmiox/routes/routeSpecifierStrategy.h"

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRAX100 {
namespace {
class tMRURouteSpecifierStrategy : public iRouteSpecifierStrategy {
 public:
  void initialize(Object* owner, Status& status) override {
    // The owner arrives as a plain Object, so only this cast shows whether it can manage settings.
    // A failed cast marks the status, which keeps the null manager from the proxy.
    auto* manager = dynamic_cast<nQXMRU220::iPrimitiveSettingsManager*>(owner);
    if (!manager) status.mergeCode(code::wrongClass);
    if (status.isNotFatal()) route->setSettingsManager(manager);
  }
  void attachRouteSpecifier(Status& status) override { route->attachRouteSpecifier(status); }
  void setDeferredRouteSink(nOSTRA100::iDeferredRouteSpecifierCollector* sink, Status& status) override {
    // setCollector takes no status, so the test has to stand here; the setters below pass theirs
    // on instead.
    if (status.isNotFatal()) route->setCollector(sink);
  }

  void setDefaultDevice(const Guid& device, Status& status) override { route->setDefaultDevice(device, status); }
  void setSource(const Wide& terminal, Status& status) override { route->setSource(terminal, status); }
  void setDestination(const Wide& terminal, Status& status) override { route->setDestination(terminal, status); }
  void setDestinations(const std::vector<Wide>& terminals, Status& status) override {
    route->setDestinations(terminals, status);
  }
  void setPassthroughTerminalGroupName(const std::string& group, Status& status) override {
    route->setPassthroughTerminalGroupName(group, status);
  }
  void setSignalModifiers(u32 modifiers, Status& status) override { route->setSignalModifiers(modifiers, status); }
  void setErrorOnIdenticalTerminals(u32 isError, Status& status) override {
    route->setErrorOnIdenticalTerminals(isError, status);
  }
  void attachAttributeToPolarity(i32 id, Status& status) override { route->attachAttributeToPolarity(id, status); }
  void attachAttributeToSource(i32 id, Status& status) override { route->attachAttributeToSource(id, status); }
  void attachAttributeToDestination(i32 id, Status& status) override {
    route->attachAttributeToDestination(id, status);
  }
  void compile(Status& status) override { route->requestCompile(status); }
  void release(Status& status) override { route->requestRelease(status); }

  u32 expectsControlOperations(Status& status) override {
    auto* specifier = getRouteSpecifier(status);
    // Without a specifier the answer is 0, so a route expert asks for no operation and adds
    // nothing to its list.
    return specifier ? specifier->expectsControlOperations(status) : 0;
  }
  Op getCommitControlOperation(Status& status) override {
    auto* specifier = getRouteSpecifier(status);
    return specifier ? specifier->getCommitControlOperation(status) : Op{};
  }
  Op getUncommitControlOperation(Status& status) override {
    auto* specifier = getRouteSpecifier(status);
    return specifier ? specifier->getUncommitControlOperation(status) : Op{};
  }

 private:
  nQXMRU220::tRouteSpecifier* getRouteSpecifier(const Status& status) const {
    // Null has two causes, a failed status or a proxy that holds no specifier. The three callers
    // above treat both alike and return 0 or an empty operation.
    return status.isFatal() ? nullptr : route->getRouteSpecifier();
  }

  // Created along with the strategy and not replaced afterwards, so the methods above use it
  // without a null check.
  const std::shared_ptr<nOSTRA100::tRouteSpecifierProxy> route = std::make_shared<nOSTRA100::tRouteSpecifierProxy>();
};

const nQXORB100::tClassImplementation registrations[]{
    registeredAbstract<iRouteSpecifierStrategy>("nOSTRAX100::iRouteSpecifierStrategy"),
    registeredAbstract<iRouteSpecifierStrategyParamBlock>("nOSTRAX100::iRouteSpecifierStrategyParamBlock"),
    registered<tMRURouteSpecifierStrategy>("nOSTRAX100::tMRURouteSpecifierStrategy"),
    registered<tMRURouteSpecifierStrategyParamBlock>("nOSTRAX100::tMRURouteSpecifierStrategyParamBlock"),
};
}  // namespace

std::unique_ptr<iRouteSpecifierStrategy> createRouteSpecifierStrategy(const iRouteSpecifierStrategyParamBlock* block,
                                                                      Status& status) {
  // A null block fails the cast below as well. That it is still reported as internalInconsistency
  // depends on the merge keeping the error raised first.
  if (!block) raise(status, {code::internalInconsistency, "tRouteExpert", 70});
  if (!dynamic_cast<const tMRURouteSpecifierStrategyParamBlock*>(block)) status.mergeCode(code::wrongClass);
  return status.isFatal() ? nullptr : std::make_unique<tMRURouteSpecifierStrategy>();
}
}  // namespace nOSTRAX100
