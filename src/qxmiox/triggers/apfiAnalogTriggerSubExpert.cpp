// Analog triggers from the two terminals APFI0 and APFI1.
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmiox/triggers/chipAnalogTriggerSubExpert.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
// Maps the two terminals to inputs 2 and 3 of the comparator; input 1 is the converter, which is
// chosen without this class.
class tAPFIAnalogTriggerSubExpert : public iChipAnalogTriggerSubExpert {
 public:
  u32 selectSource(const Wide& name, nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                   Status& status) override {
    if (terminals.isSameTerminal(name, Wide(terminal::apfi0), device, status)) return 2;
    if (terminals.isSameTerminal(name, Wide(terminal::apfi1), device, status)) return 3;
    // Reached if the capabilities list a terminal that this chip class does not know.
    raise(status, {code::internalInconsistency, "tAPFIAnalogTriggerSubExpert"});
    return 0;
  }
};

// The second name must match the default of tComparatorCaps::chipSubExpert, by which the object is
// created.
const nQXORB100::tClassImplementation registrations[]{
    registeredAbstract<iChipAnalogTriggerSubExpert>("nOSTRAX100::iChipAnalogTriggerSubExpert"),
    registered<tAPFIAnalogTriggerSubExpert>("nOSTRAX100::tAPFIAnalogTriggerSubExpert"),
};
}  // namespace
}  // namespace nOSTRAX100
