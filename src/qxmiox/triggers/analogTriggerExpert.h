#pragma once
// Triggers that may also watch an analog signal, against a level or a window.
#include "qxmiox/triggers/analogTriggerSubExpert.h"
#include "qxmiox/triggers/triggerExpert.h"

namespace nOSTRAX100 {
struct tAnalogSettingIDs {
  i32 source, polarity, first, second, coupling, filter;
};
struct tAnalogTriggerTraits {
  tTriggerTraits digital;
  i32 levelType;  // value::analogEdge or value::analogLevel
  tAnalogSettingIDs level, window;
  i32 above;                   // polarity of a trigger above the level
  i32 windowAsIs;              // condition of a window whose comparison the engine takes as it is
  bool isEngineLow;            // the engine's terminal is active low
  bool hasSynchronizedFilter;  // its flag alone asks for the filter
  tError notSupported;
};

class tAnalogTriggerExpert : public tTriggerExpert {
 public:
  std::optional<nQXTOLK3X100::tTriggerFilterLineSpecification> specifyFilterLine(u32 line, Status& status) override;
  void describe(eTriggerSetting setting, Description& description, Status& status) override;
  tChannelNameAttribute* getAnalogSourceAttribute(Status& status);  // null: the source is no channel of the task

 protected:
  explicit tAnalogTriggerExpert(const tAnalogTriggerTraits& traits);
  void initialize(const tRouteContext& given, const Wide& terminalName, tAnalogTriggerSubExpert& circuit,
                  Status& status);
  void validateTrigger(tAttribute<i32>& sampleTimingType, const tInputRangeRecord* channel, const Wide& engineTerminal,
                       Status& status);

 private:
  struct tSettings {
    explicit tSettings(const tAnalogSettingIDs& ids);
    void forEach(auto&& use);  // attribute
    tChannelNameAttribute source;
    tAttribute<i32> polarity;       // slope, active level or window condition
    tAttribute<f64> first, second;  // level and hysteresis, or top and bottom
    tAttribute<i32> coupling;
    tFilterLine filter;
  };
  tSettings* getSettings(Status& status);  // of the current trigger type; null: it is not analog
  void reportNotSupported(Status& status);
  void routeComparison(tSettings& settings, const Wide& engineTerminal, Status& status);

  const tAnalogTriggerTraits& analogTraits;
  tAnalogTriggerSubExpert* comparator = nullptr;
  tSettings level, window;
};
}  // namespace nOSTRAX100
