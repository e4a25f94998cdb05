/*
 * Supplies the steps common to supervisors that move samples: finding the register peer, keeping
 * the host's software actions and handling an abort. An action is acquired and released with the
 * resources, and stop sends the done event.
 */
#include "qxmior/supervisors/streamSupervisor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
void tStreamSupervisor::tellHost(Status& status, const auto& call) const {
  // Comes first, so that settings without a software action need no interface.
  if (noSoftwareAction) return;
  if (!softwareActions) return raise(status, {code::notFound});
  call(*softwareActions);
}

void tStreamSupervisor::onInitialize(iRuntimeEnvironment& environment, Status& status) {
  softwareActions = interfaceOf<iSoftwareActions>(environment, status);
  if (!softwareActions) raise(status, {code::wrongClass});
}
void tStreamSupervisor::onResolvePeers(iPrimitiveSupervisorLookup& lookup, Status& status) {
  mappedIO = findPeer<nQXTOLK3R100::iMappedIOSupervisor>(lookup, mappedIOPeerID, status);
}
void tStreamSupervisor::onAcquireResources(Status& status) {
  tellHost(status, [&](iSoftwareActions& actions) { actions.acquire(1, status); });
}
void tStreamSupervisor::onReleaseResources(Status& status) {
  tellHost(status, [&](iSoftwareActions& actions) { actions.release(1, status); });
}
void tStreamSupervisor::onControl(u32 action, Status& status) {
  // An abort thus outlasts stop and start; only a new commit lets samples flow again.
  if (action == action::commit) aborted = false;
  if (action != action::stop) return;
  tellHost(status,
           [&](iSoftwareActions& actions) { actions.notify(nQXMRL110::tSoftwareActionForIsDoneEvent(), status); });
}
}  // namespace nOSTRA100
