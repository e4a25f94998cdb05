#pragma once
// Inputs can be switched to signals inside the module. Their channels share the switches.
#include "qxmiox/ai/channel/terminalSubExpert.h"

namespace nOSTRAX100 {
class tInternalTerminals {  // for one commit; every channel is checked in turn, the first that does not fit is the
                            // error
 public:
  enum eRule : u8 {
    sameSignal,  // channels on the connector may stand beside them
    allOrNone    // each may have a signal of its own
  };
  explicit tInternalTerminals(eRule rule) : rule(rule) {}

  void check(tPXIe_QV_AITerminalSubExpert& terminal, Status& status) {
    const bool isInternal = terminal.resolveTerminal(status) != nullptr;
    if (status.isFatal()) return;
    (isInternal ? hasInternal : hasExternal) = true;
    const Name& name = terminal.inputSource.coerced;
    if (isInternal && signal.empty()) signal = name;
    const bool fits = rule == allOrNone ? !(hasInternal && hasExternal) : !isInternal || name == signal;
    if (!fits) raise(status, {code::settingsDiffer}, valueOf(terminal.inputSource));
  }

 private:
  eRule rule;
  bool hasInternal = false, hasExternal = false;
  Name signal;
};
}  // namespace nOSTRAX100
