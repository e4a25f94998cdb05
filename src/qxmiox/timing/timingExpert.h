#pragma once
// What the timing experts of all modules share: the sample clock with its rate, divisor, source and digital filter, the
// timebase that it is divided from, and the reference clock.
#include "qxmiox/interfaces.h"
#include "qxmiox/timing/referenceClock.h"
#include "qxmiox/timing/timebaseSubExpert.h"
#include "qxmiox/triggers/triggerExpert.h"

namespace nOSTRAX100 {
struct tDivisorRange {
  u32 smallest = 1, largest = nOSTRALP100::kMaximumDivisor;
};

class tTimingExpert : public virtual iTimingExpert {
 public:
  tTimingExpert() = default;
  tTimingExpert(const tTimingExpert&) = delete;

  // The clock terminal is the name under which the user sees the sample clock.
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
  // Takes the routes until it is known which timing engine the task gets. Null: they are built at once.
  virtual nOSTRA100::iDeferredRouteSpecifierCollector* getDeferredRouteCollector() { return nullptr; }

  // Steps of a commit, in this order
  void commitTimebaseOutput(Status& status);
  // Of the timebases that reach the sample rate and the start delay (as a rate), the fastest is the default.
  void commitTimebase(const tDivisorRange& clock, const f64k& startDelayRate, const tDivisorRange& startDelay,
                      const Wide& destination, bool releases, Status& status);
  void commitRateAndDivisor(const tDivisorRange& divisors, u32 (*round)(f64), const Wide& destination, Status& status);
  virtual void buildTriggerFilterLineSpecification(Status& status);

  f64k getWantedRate() const;        // none: the user chose the divisor
  f64 getClockRate(Status& status);  // 0: an external clock of unknown rate
  const tAttribute<Name>* getExternalClockSource() const { return usesExternalClock ? &clockSource.source : nullptr; }
  // Without a source: that of the user. The signal runs through the digital filter when the user asked for it.
  void configureFilteredRoute(const Wide& source, const Wide& destination, Status& status);
  void programFilterLine(tTriggerExpert& trigger, u32 line, Status& status);

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  bool isSimulated = false;
  tMIOAttributeMap map;
  tRouteContext context;                             // for further routes and triggers
  std::unique_ptr<tRefClkSubExpert> referenceClock;  // installed by derived experts
  std::unique_ptr<tTimebaseSubExpert> timebase;      // null: the engine makes its own clock
  struct tDestroyFilterLines {
    void operator()(nQXTOLK3X100::iFilterLineManager* manager) const;
  };
  std::unique_ptr<nQXTOLK3X100::iFilterLineManager, tDestroyFilterLines> filterLines;  // null: no trigger filters

  tAttribute<f64> rate{attribute::sampleClockRate};
  tAttribute<u32> divisor{attribute::sampleClockDivisor};
  tAttribute<Name> clockTerminal{attribute::sampleClockTerminal};
  tEdgeInvertibleInputRouteExpert clockSource{attribute::sampleClockSource, attribute::sampleClockEdge, true};
  bool usesExternalClock = false;

 private:
  void deriveDivisor(const f64k& timebaseRate, const tDivisorRange& range, u32 (*round)(f64), Status& status);

  tMRURouteSpecifierStrategyParamBlock routeStrategy;
  std::unique_ptr<tOutputRouteExpert> timebaseOutput;  // null: the module exports none
  tFilterLine filter{attribute::sampleClockFilter};
  u32 filterLine = 0;
};
}  // namespace nOSTRAX100
