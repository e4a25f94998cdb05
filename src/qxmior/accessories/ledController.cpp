#include "qxmior/accessories/ledController.h"

#include <algorithm>

#include "foundation/hostName.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/settings/accessory.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
using nQXDCL100::tLEDStateRequest;

namespace {
constexpr tLEDStateRequest kLight;  // the only one
constexpr i32 kAllowedStates[] = {0, 1, 4}, kActive = 1;
constexpr u32 kThisComputer = 10, kOtherHost = 11;

void validateLEDStates(const std::vector<tLEDStateRequest>& requests, Status& status) {
  for (const tLEDStateRequest& request : requests) {
    if (request.index != kLight.index && request.key != kLight.key) raise(status, {code::internalInconsistency});
    if (!std::ranges::count(kAllowedStates, request.state)) raise(status, {code::ledStateNotAllowed});
  }
}
}  // namespace

void tBaseLEDController::initializeLEDController(const nQXMRL120::tDriverProxy& driver, Status& status) {
  if (status.isFatal()) return;
  module = driver.getDeviceGUID(status);
  host = driver.getHostname(status);
  const bool isHere = isLoopbackHost(host, status);
  environment.place = isHere ? kThisComputer : kOtherHost;
  if (!isHere) environment.setHostname(host);
}

void tBaseLEDController::connect(Status& status) {
  if (!session.isOpen()) {
    tAccessoryLEDSettings record;
    record.identifier = {module, componentID::accessoryLED, 0};
    session.open(host, record, "nOSTRA100::tSmartAccessoryLEDSupervisor", environment, status);
  }
  session.program(status);
}

void tBaseLEDController::initialize(Status& status) {
  std::vector<tLEDStateRequest> dropped;
  getLEDStates(dropped, status);
}
void tBaseLEDController::activate(Status& status) { setLEDStates({{kLight.index, kLight.key, kActive}}, status); }

Object* tBaseLEDController::getInterface(const Class& type, Status&) {
  const bool isKnown =
      type == nQXORB100::classOf<nQXDCL100::iDeviceClient>() || type == nQXORB100::classOf<nQXDCL100::iLEDController>();
  return isKnown ? this : nullptr;
}

void tBaseLEDController::getLEDStates(std::vector<tLEDStateRequest>& states, Status& status) {
  states.clear();
  connect(status);
  const auto [state] = session.call<i32>(kRuntimeMsgGetLEDState, status);
  if (status.isNotFatal()) states.push_back({kLight.index, kLight.key, state});
}

void tBaseLEDController::setLEDStates(const std::vector<tLEDStateRequest>& states, Status& status) {
  validateLEDStates(states, status);
  if (status.isFatal() || states.empty()) return;
  connect(status);
  session.call<>(kRuntimeMsgSetLEDState, status, states.front().state);
}

static const auto registration = registered<tBaseLEDController>("nOSTRA100::tBaseLEDController");
}  // namespace nOSTRA100
