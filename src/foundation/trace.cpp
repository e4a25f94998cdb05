/*
 * Joins the prefix of the place, the calling thread's indentation and the text into one line, and
 * hands the debugger its first 511 characters.
 */
#include "foundation/trace.h"

#include "platform/os/system.h"

namespace nOSTRA100::nQXAPAL000 {
constinit tConsoleTraceDestination consoleTraceDestination;
constinit tTrace trace(consoleTraceDestination);

void tConsoleTraceDestination::write(std::string_view text) {
  os::debugOutput(std::string(text.substr(0, 511)).c_str());
}
void tTrace::write(const nQXMDBG100::tCheck& where, std::string_view text) {
  destination.write(tracePrefix(where) + std::string(indentation, ' ') + std::string(text));
}
}  // namespace nOSTRA100::nQXAPAL000
