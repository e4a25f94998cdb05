#pragma once
// Routes whose terminals depend on the timing engine that a task will get. Their names have a "?" for the engine until
// the supervisor knows it and builds the routes.
#include "platform/qxmru2u/routing.h"
#include "platform/qxmxdfu/settingsRecord.h"

namespace nOSTRA100 {
class tRouteSpecifierProxy;

struct iDeferredRouteSpecifierCollector {
  virtual ~iDeferredRouteSpecifierCollector() = default;
  virtual void addRouteSpecifier(std::shared_ptr<tRouteSpecifierProxy> route, Status& status) = 0;
  virtual void removeRouteSpecifier(const tRouteSpecifierProxy& route, Status& status) = 0;
};

template <class T, class Wire = T>
struct tRecordedValue {
  T first{}, current{};  // first keeps the "?"
  u8 isSet = 0;

  void record(const T& value) {
    if (!isSet) first = value;
    current = value;
    isSet = 1;
  }
  void writeExternal(Writer& out, i32& code) const {
    write(out, static_cast<const Wire&>(current), code);
    write(out, isSet, code);
  }
  void readExternal(Reader& in, i32& code) {
    Wire value{};
    u8 flag = 0;
    read(in, value, code);
    read(in, flag, code);
    if (code < 0) return;
    record(static_cast<const T&>(value));
    isSet = flag;
  }
};

// Describes a route like nQXMRU220::tRouteSpecifier. Attached, it hands everything on to a real one; deferred, it
// records the values and tells its collector. Always held by a std::shared_ptr, which the collector shares.
class tRouteSpecifierProxy : public virtual nQXORB100::iExternalizable,
                             public std::enable_shared_from_this<tRouteSpecifierProxy> {
 public:
  using tRouteSpecifier = nQXMRU220::tRouteSpecifier;
  using iPrimitiveSettingsManager = nQXMRU220::iPrimitiveSettingsManager;

  void setSettingsManager(iPrimitiveSettingsManager* value) { settingsManager = value; }
  void setCollector(iDeferredRouteSpecifierCollector* value) { collector = value; }
  void attachRouteSpecifier(Status& status);

  void setDefaultDevice(const Guid& value, Status& status);
  void setSource(const Wide& value, Status& status);
  void setDestination(const Wide& value, Status& status);
  void setDestinations(const std::vector<Wide>& value, Status& status);
  void setSignalModifiers(u32 value, Status& status);
  void setPreferredTriggerGroupName(const std::string& value, Status& status);
  void setPassthroughTerminalGroupName(const std::string& value, Status& status);
  void bounceOffPreferredTriggerGroup(u32 value, Status& status);
  void setErrorOnIdenticalTerminals(u32 value, Status& status);
  void attachAttributeToPolarity(i32 value, Status& status);
  void attachAttributeToSource(i32 value, Status& status);
  void attachAttributeToDestination(i32 value, Status& status);
  void requestCompile(Status& status);
  void requestRelease(Status& status);

  // For the supervisor
  bool isCompilePending() const { return compilePending; }
  bool isReleasePending() const { return releasePending; }
  bool isReleased() const { return releasePending && !compilePending; }
  void substitutePlaceholder(const Wide& engine, Status& status);
  void restorePlaceholders(Status& status);  // marks the route for compiling, too, unless it is released
  void compile(iPrimitiveSettingsManager&, Status& status);  // a real route from the recorded values
  void release(Status& status);
  void destroyRouteSpecifier() { route.reset(); }
  tRouteSpecifier* getRouteSpecifier() const { return route.get(); }  // null until attached or compiled

  void writeExternal(Writer& out, i32& code) const override;
  void readExternal(Reader& in, i32& code) override;

 private:
  static auto fields(auto& r) {
    return std::tie(r.destinations, r.defaultDevice, r.source, r.signalModifiers, r.preferredTriggerGroup, r.bounce,
                    r.polarityAttribute, r.sourceAttribute, r.destinationAttribute, r.passthroughGroup,
                    r.errorOnIdenticalTerminals);
  }
  void set(auto& recorded, auto setter, const auto& value, Status& status);
  void recordDestinations(const std::vector<Wide>& names);
  void createRouteSpecifier(iPrimitiveSettingsManager* manager, Status& status);
  void replay(Status& status);

  std::vector<tRecordedValue<Wide>> destinations;
  tRecordedValue<Guid> defaultDevice;
  tRecordedValue<Wide> source;
  tRecordedValue<u32> signalModifiers;
  tRecordedValue<std::string> preferredTriggerGroup;
  tRecordedValue<u32, u8> bounce;
  tRecordedValue<i32> polarityAttribute, sourceAttribute, destinationAttribute;
  tRecordedValue<std::string> passthroughGroup;
  tRecordedValue<u32, u8> errorOnIdenticalTerminals;

  std::unique_ptr<tRouteSpecifier> route;
  iDeferredRouteSpecifierCollector* collector = nullptr;
  iPrimitiveSettingsManager* settingsManager = nullptr;
  bool attached = false, compilePending = false, releasePending = false;
};

// Released routes stay in the list, so that their record is committed once more, but they do not travel.
struct tDeferredRoutes : std::vector<std::shared_ptr<tRouteSpecifierProxy>> {
  void writeExternal(Writer& out, i32& code) const;
  void readExternal(Reader& in, i32& code);
};

struct tDeferredRoutingSettings : tSettingsRecord<tDeferredRoutingSettings>, iDeferredRouteSpecifierCollector {
  u32 timingEngineID = 0;  // the primitive that knows the engine
  u32 productID = 0;
  tDeferredRoutes routes;
  u32 wordA = 0xFFFFFFFF, wordB = 0;
  static auto fields(auto& r) { return std::tie(r.timingEngineID, r.productID, r.routes, r.wordA, r.wordB); }

  void addRouteSpecifier(std::shared_ptr<tRouteSpecifierProxy> route, Status& status) override;
  void removeRouteSpecifier(const tRouteSpecifierProxy& route, Status& status) override;
  void clearRouteSpecifiers(Status& status);
};
}  // namespace nOSTRA100
