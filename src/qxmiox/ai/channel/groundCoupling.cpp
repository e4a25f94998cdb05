/*
 * Fills in whichever of coupling and source the caller left unset from the other one. With neither
 * set, the result is the connector with DC coupling; with both set, nothing is changed and a
 * contradiction is raised.
 */
#include "qxmiox/ai/channel/groundCoupling.h"

namespace nOSTRAX100 {
constexpr char16_t kConnector[] = u"_external_channel", kGround[] = u"_aignd_vs_aignd",
                   kNeighbour[] = u"_paired_channel_excitation";

void settleGroundCoupling(tAttribute<i32>& coupling, tAttribute<Name>& source, Status& status) {
  const bool isCouplingSet = isSet(coupling);
  if (!isSet(source)) {
    const bool isGrounded = isCouplingSet && coupling.desired == value::ground;
    source.setValue(isGrounded ? kGround : kConnector, status);
    if (!isCouplingSet) coupling.setValue(value::dc, status);
    return;
  }
  const Name& wanted = source.desired;
  // The paired channel's excitation counts as a signal like the connector, so it goes with DC
  // coupling and conflicts with ground.
  const bool isGround = wanted == kGround, isSignal = wanted == kConnector || wanted == kNeighbour;
  if (!isCouplingSet) {
    if (!isGround && !isSignal) return raise(status, {code::selectorOutOfRange});
    return void(coupling.setValue(isGround ? value::ground : value::dc, status));
  }
  if ((coupling.coerced == value::dc && isGround) || (coupling.coerced == value::ground && isSignal)) {
    raise(status, {code::couplingAndSourceConflict});
  }
}
}  // namespace nOSTRAX100
