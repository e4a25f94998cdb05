// Halvek's channels may take the inputs sixteen channels further on into the measurement.
#include "qxmiox/accessories/wiringSubExpert.h"

#include "foundation/channelIndex.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
using namespace attribute;

// The base class settles the single positive and negative terminal; this class adds two list
// attributes beside them. Setup adds the lists and configureTerminals fills them, so setup has to
// succeed first.
class tHalvekAccWiringSubExpert : public tAccWiringSubExpert {
 public:
  void initialize(iTaskFacade* context, const nOSTRALP100::tDeviceCaps& moduleCaps,
                  const nOSTRALP100::tAccessory& connected, iPXIe_QV_AIChannelExpertAccessor& moduleChannel,
                  Status& status) override {
    tAccWiringSubExpert::initialize(context, moduleCaps, connected, moduleChannel, status);
    // A module without connector pins or an accessory without a base name counts as an internal
    // error. The return below then leaves the lists unadded.
    if (moduleCaps.connector.pins.empty() || connected.baseName.empty()) raise(status, {code::internalInconsistency});
    if (status.isFatal()) return;
    add(lists, positiveInputTerminals, context, status);
    add(lists, negativeInputTerminals, context, status);
  }
  void configureTerminals(u32 positive, u32 negative, bool isExcitedByVoltage, Status& status) override {
    tAccWiringSubExpert::configureTerminals(positive, negative, isExcitedByVoltage, status);
    if (status.isFatal()) return;
    // Both lists start with the single terminals, read after the base call has run without a fatal
    // error.
    std::vector<Name> positives{texts.at(positiveInputTerminal).coerced},
        negatives{texts.at(negativeInputTerminal).coerced};
    if (readAttribute<u32>(channel->getAttribute(attribute::combinedInputs, status), status)) {
      // The number comes from the positive terminal alone and serves both signs: dense index 3
      // gives 19, so AI19+ and AI19- join the lists.
      const Wide further = numbered(u"AI", getDenseChannelIndex(positive, status) + 16);
      positives.push_back(further + u"+");
      negatives.push_back(further + u"-");
    }
    lists.at(positiveInputTerminals).setValue(positives, status);
    lists.at(negativeInputTerminals).setValue(negatives, status);
  }
};

static const auto registration = registered<tHalvekAccWiringSubExpert>("nOSTRAX100::tHalvekAccWiringSubExpert");
}  // namespace nOSTRAX100
