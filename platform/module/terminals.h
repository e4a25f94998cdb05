#pragma once
// What an input stream finds on the terminals of its module, for families that connect channels in a way of their own.
#include "platform/module/module.h"

namespace modules {
class tTerminals {
 public:
  tTerminals(const tModule& module, const tStream& stream) : module(module), stream(stream) {}
  tVoltage outside(const Wide& name) const;                      // from the bench
  tVoltage output(const Wide& name) const;                       // positive against negative terminal
  tVoltage inner(std::string_view text, u32 channel = 0) const;  // "_diff_<positive>_vs_<negative>3"
  tVoltage selected(const tScanChannel& channel) const;          // what the channel's input source names
  tVoltage usual(const tScanChannel& channel) const;             // an inner channel is connected to what its name says

  const tModule& module;
  const tStream& stream;

 private:
  tVoltage point(std::string_view name, u32 channel) const;
  tVoltage pulseSource() const;
};

tVoltage scaled(tVoltage voltage, double factor);
tVoltage shifted(tVoltage voltage, double seconds);  // positive: earlier
tVoltage operator+(tVoltage a, tVoltage b);

std::string folded(std::u16string_view name);         // in small letters
u32 lastNumber(std::string_view name);                // 0: none
Wide numbered(std::u16string_view kind, u32 number);  // "ai", 3 -> "ai3"
inline Wide inputName(u32 number) { return numbered(u"ai", number); }
inline bool isInput(const tScanChannel& channel) { return channel.name.starts_with(u"ai"); }  // not an inner channel
Wide frontEndOf(const tScanChannel& channel);  // an inner channel may lead through that of an input
}  // namespace modules
