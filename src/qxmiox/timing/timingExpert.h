#pragma once
// What the timing experts of all modules share: the sample clock with its rate, divisor, source and digital filter, the
// timebase that it is divided from, and the reference clock.
#include "qxmiox/interfaces.h"
#include "qxmiox/timing/referenceClock.h"
#include "qxmiox/timing/timebaseSubExpert.h"
#include "qxmiox/triggers/triggerExpert.h"

namespace nOSTRAX100 {
struct tDivisorRange {
  u32 smallest = 0, largest = nOSTRALP100::kMaximumDivisor;
};

class tTimingExpert : public virtual iTimingExpert {
 public:
  tTimingExpert() = default;
  tTimingExpert(const tTimingExpert&) = delete;
  ~tTimingExpert() override;

  // The clock terminal is the name that the user sees. Without a device only attributes are there.
  void initialize(iTaskFacade* owner, const nQXMHWCF100::tDeviceObjectRef& configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& caps,
                  std::span<const i32> attributeOrder, std::u16string_view clockTerminal, Status& status);

  virtual void addCommitControlOperations(iItemAdder<Op>& list, Status& status);
  virtual void addUncommitControlOperations(iItemAdder<Op>& list, Status& status);
  virtual void addStartControlOperations(iItemAdder<Op>& list, Status& status);
  virtual void addStopControlOperations(iItemAdder<Op>& list, Status& status);

  iAttribute* getAttribute(i32 id, Status& status) override { return map.getAttribute(id, status); }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override {
    map.exportUserDesiredValues(target, status);
  }

 protected:
  // A collector takes the routes until it is known which timing engine the task gets; null: they are built at once.
  virtual nOSTRA100::iDeferredRouteSpecifierCollector* getDeferredRouteCollector() { return nullptr; }

  // The steps of a commit, in this order
  f64k getWantedRate(Status& status);  // none when the user chose a divisor
  void commitTimebase(const f64k& startDelayRate, const tDivisorRange& clock, const tDivisorRange& startDelay,
                      const Wide& destination, bool releases, Status& status);
  void commitTimebaseOutput(Status& status);
  void commitRateAndDivisor(const tDivisorRange& divisors, u32 (*round)(f64), const Wide& destination, Status& status);
  virtual void buildTriggerFilterLineSpecification(Status& status);

  // Keeps those of the timebases that can be divided to the rate, and returns the divisor that gives the first of them.
  u32 computeTimingLimits(const f64k& wantedRate, const tDivisorRange& range, std::span<const u32>& timebases,
                          Status& status) const;
  // Without a source that of the user. The signal runs through the filter when the user asked for it.
  void configureFilteredRoute(const Wide& source, const Wide& destination, Status& status);
  void programFilterLine(tTriggerExpert& trigger, u32 line, const tError& unknownType, Status& status);
  const tAttribute<Name>* getExternalClockSource() const { return usesExternalClock ? &clockSource.source : nullptr; }
  f64 getCheckedRate(Status& status);  // 0: the external clock's rate is not known

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  bool isSimulated = false;
  tMIOAttributeMap map;
  tRouteContext context;                         // for further routes and triggers
  std::unique_ptr<tTimebaseSubExpert> timebase;  // null: the engine makes its own clock
  std::unique_ptr<tRefClkSubExpert> referenceClock;
  std::unique_ptr<nQXTOLK3X100::iFilterLineManager> filterLines;  // null: the module has no trigger filters

  tAttribute<f64> rate{attribute::sampleClockRate};
  tAttribute<u32> divisor{attribute::sampleClockDivisor};
  tAttribute<Name> clockTerminal{attribute::sampleClockTerminal};
  tEdgeInvertibleInputRouteExpert clockSource{attribute::sampleClockSource, attribute::sampleClockEdge, true};
  bool usesExternalClock = false;

 private:
  tMRURouteSpecifierStrategyParamBlock routeStrategy;
  tOutputRouteExpert timebaseOutput;
  tFilterLine filter{attribute::sampleClockFilter};
  u32 clockFilterLine = 0;
};
}  // namespace nOSTRAX100
