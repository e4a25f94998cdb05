#pragma once
// The one analog comparator of a module, which all analog triggers of a task share.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"
#include "qxmiox/routes/routeExpert.h"
#include "qxmiox/triggers/analogTriggerSettingsStrategy.h"
#include "qxmiox/triggers/chipAnalogTriggerSubExpert.h"
#include "qxmiox/triggers/triggerSetting.h"

namespace nOSTRAX100 {
struct tComparatorCaps {
  u32 bits = 0;                                   // of a code; 0: no comparator
  std::span<const std::string_view> inputs = {};  // terminals that it can watch beside the channels
  tF64kInterval inputRange = {};                  // of those, volts
  bool isUnipolar = false;                        // codes start at the minimum of a range, not at minus its maximum
  std::string_view chipSubExpert = "nOSTRAX100::tAPFIAnalogTriggerSubExpert";
};

// A setting of the comparator and the trigger that has asked for it. Another trigger may only ask for the same.
template <class T>
class tTriggerAttribute {
 public:
  tTriggerAttribute(eTriggerSetting setting, T initial) : value(initial), initial(initial), setting(setting) {}
  void set(const T& wanted, iTriggerAttributeDescriptionSetter& by, Status& status) {
    if (status.isFatal()) return;
    if (!owner) return void((value = wanted, owner = &by));
    if (value == wanted) return;
    raise(status, {code::triggerAttributeConflict, "tTriggerAttribute"}, [&](Description& d, Status& s) {
      by.describe(setting, d, s);
      owner->describe(setting, d, s);
    });
  }
  void reset() { value = initial, owner = nullptr; }

  T value;

 private:
  const T initial;
  const eTriggerSetting setting;
  iTriggerAttributeDescriptionSetter* owner = nullptr;
};

class tAnalogTriggerSubExpert {
 public:
  tAnalogTriggerSubExpert() = default;
  // The strategy must live as long. A device without a comparator needs none.
  void initialize(const tRouteContext& given, const nOSTRALP100::tDeviceCaps& device,
                  iAnalogTriggerSettingsStrategy* strategy, Status& status);
  void initialize(const tRouteContext& given, const tComparatorCaps& comparator,
                  iAnalogTriggerSettingsStrategy* strategy, Status& status);
  bool isEnabled() const { return caps.bits != 0; }

  // For the triggers. The range is that of the source channel; null, for an input of the comparator, gets its range.
  bool isSourceSupported(tChannelNameAttribute& source, Status& status) const;
  void validateSourceAndCoupling(tChannelNameAttribute& source, tAttribute<i32>& coupling,
                                 const tInputRangeRecord*& range, iTriggerAttributeDescriptionSetter& trigger,
                                 Status& status);
  void commitLevelTrigger(bool isAbove, tAttribute<f64>& level, tAttribute<f64>& hysteresis,
                          const tInputRangeRecord& range, iTriggerAttributeDescriptionSetter& trigger, Status& status);
  void commitWindowTrigger(tAttribute<f64>& top, tAttribute<f64>& bottom, const tInputRangeRecord& range,
                           iTriggerAttributeDescriptionSetter& trigger, Status& status);

  // For the timing expert: reset before the triggers are validated, commit afterwards.
  void resetValues(Status& status);
  void commitTriggerSettings(Status& status);

 private:
  enum class eKind { none, level, window };

  tRouteContext context;
  tComparatorCaps caps;
  iAnalogTriggerSettingsStrategy* strategy = nullptr;
  std::unique_ptr<iChipAnalogTriggerSubExpert> chip;
  tInputRangeRecord ownInput;  // stands in for a source channel

  tTriggerAttribute<eKind> kind{eTriggerSetting::type, eKind::none};
  tTriggerAttribute<Name> source{eTriggerSetting::source, {}};
  tTriggerAttribute<i32> coupling{eTriggerSetting::coupling, value::dc};
  tTriggerAttribute<bool> isAbove{eTriggerSetting::polarity, true};  // in the units of the input range
  tTriggerAttribute<f64> firstCode{eTriggerSetting::first, 0};       // level, or top of the window
  tTriggerAttribute<f64> secondCode{eTriggerSetting::second, 0};     // level of the hysteresis, or bottom
  bool hasHysteresis = false;                                        // of at least one code
  bool hasNegativeCodes = false;
  u32 input = 1, channelIndex = 0;
};
}  // namespace nOSTRAX100
