#pragma once
// The component's own trace, which goes to the debugger. For the hunt for a fault: no code here writes to it.
#include "platform/qxmdbgu/check.h"

namespace nOSTRA100::nQXAPAL000 {
class iTraceDestination {
 public:
  virtual ~iTraceDestination() = default;
  virtual void write(std::string_view text) = 0;
  virtual std::string_view getConfiguration() const = 0;
  virtual std::string_view getName() const = 0;
};
class tConsoleTraceDestination : public iTraceDestination {
 public:
  void write(std::string_view text) override;  // at most 511 characters
  std::string_view getConfiguration() const override { return " --destination apal"; }
  std::string_view getName() const override { return "qxsdbg_printf"; }
};

class tTrace {
 public:
  explicit constexpr tTrace(iTraceDestination& destination) : destination(destination) {}
  void write(const nQXMDBG100::tCheck& where, std::string_view text);
  static inline thread_local u32 indentation = 0;  // spaces in front of the texts of a thread

 private:
  iTraceDestination& destination;
};

extern tConsoleTraceDestination consoleTraceDestination;
extern tTrace trace;
}  // namespace nOSTRA100::nQXAPAL000
