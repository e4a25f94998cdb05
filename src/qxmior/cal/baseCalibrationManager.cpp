#include "qxmior/cal/baseCalibrationManager.h"

#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/tokens.h"
#include "qxmior/cal/baseCalibrationLoader.h"
#include "qxmior/cal/calibrationDate.h"
#include "qxmior/cal/temperatureSources.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using tManager = tPXIe_QVBaseCalibrationManager;
using nQXMSAI100::tTokenManager;

namespace {
void refuse(Status& status, u32 line = std::source_location::current().line()) {
  raise(status, {code::calibrationNotSupported, "tPXIe_QVBaseCalibrationManager", line});
}
}  // namespace

tManager::~tPXIe_QVBaseCalibrationManager() {
  Status dropped;
  if (session) tTokenManager::deleteToken(session, dropped);
}

// A device that does not answer leaves everything as it was.
void tManager::initializeCollector(nQXMRL120::tDriverProxy& device, Status& status) {
  if (status.isFatal()) return;
  const Guid id = device.getDeviceGUID(status);
  const auto [productID] = send<u32>(device, kDriverCmdGetProductID, status);
  const auto* record = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
  nQXMRL120::tDeviceIdentifier identifier(id);
  identifier.setDeviceHostName(device.getHostname(status));
  nQXMRL120::tDeviceIdentifierManager::queryDeviceIdentifierByDeviceGUID(identifier, status);
  if (status.isFatal()) return;
  if (driver && channels.device != id) leaveDevice();
  if (!driver) driver = device.clone(status);  // calibrators keep a reference to it
  caps = record;
  channels = {id, identifier.getDeviceName(), &caps->connector};
  if (getLoader()) getLoader()->initialize(*driver, *caps, false, status);
  storage.initialize(*driver, status);
}
void tManager::leaveDevice() {
  constexpr i32 discard = closeAction::store + 1;
  Status dropped;
  u32 handle = session;
  closeExternalCalSession(discard, handle, dropped);
  forgetSession();
  driver.reset();
}

Object* tManager::getInterface(const Class& type, Status&) {
  return type == nQXORB100::classOf<nQXCAL110::iCalibrationDataCollector>() ? ___ORBGetTObject() : nullptr;
}

void tManager::requireExternalCalibration(Status& status) const {
  if (!caps || !caps->calibration.external) refuse(status);
}

void tManager::openExternalCalSession(const Wide& password, u32& handle, Status& status) {
  requireExternalCalibration(status);
  if (!facts.acceptsPassword(password, status)) raise(status, {code::passwordWrong});
  if (session) raise(status, {code::sessionAlreadyOpen});
  if (status.isFatal()) return;
  session = tTokenManager::addPointer(this, status);
  if (rules.isStorageHeld) nQXORB100::guarded(status.code, [&] { storage.hold(status); });
  if (status.isFatal()) {
    tTokenManager::deleteToken(session, status);
    session = 0;
  }
  handle = session;
  if (session) forgetSession();  // what questions have loaded before
}

void tManager::closeExternalCalSession(i32 action, u32& handle, Status& status) {
  if (!caps || !caps->calibration.external) return refuse(status);
  if (session == 0 || handle != session) return raise(status, {code::wrongSession});
  tTokenManager::deleteToken(session, status);
  handle = session = 0;
  finishExternalCalibration(action, value::externalCalibrationArea, status);
  storage.release(status);
  withOwnStatus(status, [&](Status& own) { endSession(own); });
}

void tManager::finishExternalCalibration(i32 action, u32 area, Status& status) {
  bool isStored = false;
  // Out of memory, too, the old constants come back.
  nQXORB100::guarded(status.code, [&] {
    isStored = action == closeAction::store && status.isNotFatal() && isReadyToCommit(area, status);
    if (isStored) storeConstants(area, status);
  });
  if (!isStored || status.isFatal()) {
    withOwnStatus(status, [&](Status& own) {
      // Only the module knows which constants it has: storing may have broken off, and the store may have kept those
      // that a step tried.
      Status reading;
      tPXIe_QVBaseCalibrationLoader* loader = getLoader();
      if (loader) loader->loadFromEEPROM(storage, false, reading);
      if (!loader || !loader->hasConstants()) return revertConstants(own);
      if (reading.isFatal()) own.merge(reading);  // tasks may still find others in the store
    });
  }
  withOwnStatus(status, [&](Status& own) { applyConstants(own); });
  if (area == value::externalCalibrationArea) forgetSession();
}
void tManager::forgetSession() {
  isAdjusted = isIncomplete = false;
  forgetCalibrators();
}

bool tManager::isReadyToCommit(u32 area, Status& status) {
  if (area == value::externalCalibrationArea && isIncomplete) raise(status, {code::calibrationIncomplete});
  return status.isNotFatal();
}
void tManager::storeConstants(u32 area, Status& status) {
  tPXIe_QVBaseCalibrationLoader* loader = getLoader();
  if (!loader) return refuse(status);
  // The date alone: since the session began a program may have stored constants by itself.
  if (area == value::externalCalibrationArea && !isAdjusted) loader->loadFromEEPROM(storage, false, status);
  std::vector<u32> areas{area};
  if (rules.isSelfAreaStamped && area != value::selfCalibrationArea) areas.push_back(value::selfCalibrationArea);
  const u64 now = getCurrentTimeSeconds();
  for (const u32 stamped : areas) loader->setCalibrationDate(now, stamped, status);
  const bool isMeasured = isAdjusted || rules.isTemperatureAlwaysTaken || area == value::selfCalibrationArea;
  if (isMeasured && caps->calibration.temperatureSensor != nOSTRALP100::eTemperatureSensor::none) {
    const f32 degrees = takeTemperature(status);
    for (const u32 stamped : areas) loader->setCalibrationTemperature(degrees, stamped, status);
  }
  completeConstants(area, status);
  if (status.isNotFatal()) loader->storeToEEPROM(storage, status);
}
void tManager::revertConstants(Status& status) {
  if (getLoader()) getLoader()->loadFromEEPROM(storage, false, status);
}
f32 tManager::takeTemperature(Status& status) {
  if (status.isFatal()) return 0;
  const auto source = createTemperatureSource({driver->getHostname(status), channels.device, caps}, status);
  return source ? static_cast<f32>(source->readTemperature(status)) : 0;
}

void tManager::changeExternalCalPassword(const Wide& oldPassword, const Wide& newPassword, Status& status) {
  requireExternalCalibration(status);
  if (newPassword.size() > tCalibrationFacts::longestPassword) raise(status, {code::passwordTooLong});
  if (!facts.acceptsPassword(oldPassword, status)) raise(status, {code::passwordWrong});
  if (status.isNotFatal()) facts.changePassword(newPassword, status);
}

u32 tManager::findArea(u32 selector, Status& status) const {
  if (!caps) raise(status, {code::notFound});
  if (selector > 1) raise(status, {code::selectorOutOfRange});
  if (status.isFatal() || (selector == 0 && !caps->calibration.self)) return 0;
  return selector == 0 ? value::selfCalibrationArea : value::externalCalibrationArea;
}
tPALTime tManager::getCalibrationDate(u32 selector, Status& status) {
  const u32 area = findArea(selector, status);
  return {0, area ? static_cast<i64>(facts.getDate(area, status)) : 0};
}
f64 tManager::getCalibrationTemperature(u32 selector, Status& status) {
  const u32 area = findArea(selector, status);
  return area ? facts.getTemperature(area, status) : 0;
}

Wide tManager::getCalibrationInfoString(Status& status) {
  return status.isFatal() ? Wide() : facts.getInformation(status);
}
void tManager::setCalibrationInfoString(const Wide& text, Status& status) {
  if (status.isFatal()) return;
  facts.setInformation(text, status);
  if (text.size() > tCalibrationFacts::longestText && status.code == 0) raise(status, {code::textCut});
}
u32 tManager::getCalibrationInfoStringMaxLength(Status& status) {
  return status.isFatal() ? 0 : tCalibrationFacts::longestText;
}

bool tManager::isSelfCalibrationSupported(Status&) { return caps && caps->calibration.self; }
void tManager::selfCalibrate(Status& status) {
  if (!isSelfCalibrationSupported(status)) refuse(status);
}
void tManager::resetSelfCalibration(Status& status) { raise(status, {code::notSupported}); }
u32 tManager::getExternalCalibrationInterval(Status& status) {
  requireExternalCalibration(status);
  return status.isFatal() ? 0 : caps->calibration.intervalMonths;
}

void tManager::runStep(eOperation operation, tCalibrationContext& context, Status& status) {
  const auto matches = [&](i32 key, i32 wanted) { return wanted == 0 || context.getI32(key, status) == wanted; };
  for (const tStep& step : getSteps()) {
    const bool isOffered =
        step.operation == operation || (rules.isEitherOperationTaken && operation != eOperation::info);
    if (!isOffered || !matches(calibrationKey::procedure, step.procedure)) continue;
    if (!matches(calibrationKey::step, step.step)) continue;
    // Outside of a session nobody would store what a step finds.
    if (operation != eOperation::info && !session) raise(status, {code::notFound});
    if (status.isNotFatal()) step.run(*this, context, status);
    isAdjusted |= step.operation == eOperation::adjust && status.isNotFatal();
    return;
  }
  refuse(status);
}
void tManager::setupCalibrationStep(tCalibrationContext& context, Status& status) {
  runStep(eOperation::setup, context, status);
}
void tManager::getCalibrationStepInfo(tCalibrationContext& context, Status& status) {
  runStep(eOperation::info, context, status);
}
void tManager::adjustCalibrationStep(tCalibrationContext& context, Status& status) {
  runStep(eOperation::adjust, context, status);
}
std::vector<u32> tManager::resolveInputs(const tCalibrationContext& context, Status& status) const {
  return channels.parseInputIndices(context.getChannelListString(status), status);
}

void tManager::dataCollectorOperation4(Status& status) { refuse(status); }
void tManager::dataCollectorOperation5(Status& status) { refuse(status); }
void tManager::dataCollectorOperation6(Status& status) { refuse(status); }

static const auto registration =
    registered<tPXIe_QVBaseCalibrationManager>("nOSTRA100::tPXIe_QVBaseCalibrationManager");
}  // namespace nOSTRA100
