#pragma once
// A trigger of a timing engine: none or a digital one, and who else gets to see it.
#include <optional>

#include "qxmiox/filterLine.h"
#include "qxmiox/routes/inputRouteExpert.h"
#include "qxmiox/routes/outputRouteExpert.h"
#include "qxmiox/triggers/triggerSetting.h"

namespace nOSTRAX100 {
struct tTriggerTraits {
  i32 type, outputTerminals, terminal;  // attributes
  i32 source, polarity, filter;         // of the digital trigger
  i32 digitalType;                      // value::digitalEdge or value::digitalLevel
  std::u16string_view noneSource;       // drives the engine's terminal while there is no trigger
  tError emptySource;
};

class tTriggerExpert : public iTriggerAttributeDescriptionSetter {
 public:
  // On commit the operations of the input route come first, on uncommit those of the output route.
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status);
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status);
  // For the filter of the current trigger type; nothing without a trigger, or for a type that this one does not handle.
  virtual std::optional<nQXTOLK3X100::tTriggerFilterLineSpecification> specifyFilterLine(u32 line, Status& status);
  void describe(eTriggerSetting setting, Description& description, Status& status) override;

  tAttribute<i32> type;

 protected:
  explicit tTriggerExpert(const tTriggerTraits& traits);
  void initialize(const tRouteContext& given, const Wide& terminalName, Status& status);
  void checkType(std::initializer_list<i32> accepted, const tError& place, Status& status);
  // Routes the digital trigger, or the stand-in for none, to the engine's terminal, and exports that terminal.
  void validateTrigger(tAttribute<i32>& sampleTimingType, const Wide& engineTerminal, Status& status);

  const tTriggerTraits& traits;
  tRouteContext context;
  std::unique_ptr<tInvertibleInputRouteExpert> input;

 private:
  void routeDigitalSource(const Wide& engineTerminal, Status& status);

  tOutputRouteExpert output;
  tAttribute<Name> terminal;  // what the user sees as the trigger's name
  tFilterLine filter;
};
}  // namespace nOSTRAX100
