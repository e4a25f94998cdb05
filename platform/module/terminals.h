#pragma once
// What an input stream finds on the terminals of its module, for families that connect channels in a way of their own.
#include "platform/module/module.h"

namespace modules {
std::string folded(std::u16string_view name);         // in small letters
u32 lastNumber(std::string_view name);                // 0: none
Wide numbered(std::u16string_view kind, u32 number);  // "ai", 3 -> "ai3"
inline Wide inputName(u32 number) { return numbered(u"ai", number); }
inline u32 numberOf(const tScanChannel& channel) { return lastNumber(folded(channel.name)); }

class tTerminals {
 public:
  tTerminals(const tModule& module, const tStream& stream) : module(module), stream(stream) {}
  tVoltage outside(const Wide& name) const;                         // from the bench
  tVoltage output(const Wide& name) const;                          // positive against negative terminal
  tVoltage inner(std::string_view signal, u32 channel = 0) const;   // of a tSource
  tVoltage selected(const tScanChannel& channel, u32 input) const;  // what the record leads this input to
  tVoltage selected(const tScanChannel& channel) const { return selected(channel, numberOf(channel)); }

  const tModule& module;
  const tStream& stream;

 private:
  tVoltage point(std::string_view name, u32 channel) const;
  tVoltage pulseSource() const;
};

// From records that begin with a list of the inputs.
void keepSources(tModule& module, std::string_view supervisor, std::span<const std::byte> record);
u32 sourceOf(const tModule& module, u32 input);       // 0: no record has told it
inline u32 positionOf(const tScanChannel& channel) {  // in the scan
  return channel.byteOffset / nQXMSEL200::widthOf(channel.dataType);
}

tVoltage scaled(tVoltage voltage, double factor);
tVoltage shifted(tVoltage voltage, double seconds);  // positive: earlier
tVoltage operator+(tVoltage a, tVoltage b);

inline bool isInput(const tScanChannel& channel) { return channel.name.starts_with(u"ai"); }  // not an inner channel
Wide frontEndOf(const tScanChannel& channel);  // an inner channel may lead through that of an input
}  // namespace modules
