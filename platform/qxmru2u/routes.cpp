// Route specifiers and what stands for their records at run time.
#include "platform/qxmdbgu/create.h"
#include "platform/qxmru2u/routing.h"
#include "platform/qxmxdfu/supervisor.h"

namespace nQXMRU220 {
namespace {
constexpr char kSupervisor[] = "nQXMRU220::tRouteSupervisor";
const Env kDeviceSide(2);

struct tRouteSupervisor : nQXMRL100::tPassiveSupervisor {};  // the simulated modules need no routes

const nQXORB100::tClassImplementation registrations[]{
    registered<tRouteSettings>("nQXMRU220::tRouteSettings"),
    registered<tRouteSupervisor>(kSupervisor),
};
}  // namespace

void tRouteSpecifier::initialize(iPrimitiveSettingsManager* value, Status& status) {
  if (!value) status.mergeCode(code::notFound);
  if (status.isNotFatal()) manager = value;
}
void tRouteSpecifier::setDefaultDevice(const Guid& value, Status& status) {
  if (status.isNotFatal()) settings.device = value;
}
void tRouteSpecifier::setSource(const Wide& value, Status& status) {
  if (status.isNotFatal()) settings.source = value;
}
void tRouteSpecifier::setDestination(const Wide& value, Status& status) {
  if (status.isNotFatal()) settings.destinations = {value};
}
void tRouteSpecifier::setDestinations(const std::vector<Wide>& value, Status& status) {
  if (status.isNotFatal()) settings.destinations = value;
}
void tRouteSpecifier::setSignalModifiers(u32 value, Status& status) {
  if (status.isNotFatal()) settings.modifiers = value;
}

void tRouteSpecifier::compile(Status& status) {
  if (!manager) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  if (isCompiled()) return manager->updatePrimitive(settings, kDeviceSide, 0, status);
  const u32 id = manager->reservePrimitiveID(status);
  if (status.isFatal()) return;
  settings.setRuntimePrimitiveID(id);
  manager->addPrimitive(settings, kSupervisor, kDeviceSide, status);
  if (status.isFatal()) giveBack(status);
}

void tRouteSpecifier::release(Status& status) {
  if (!isCompiled()) return;
  withOwnStatus(status,
                [&](Status& own) { manager->removePrimitive(settings.getRuntimePrimitiveID(), kDeviceSide, own); });
  giveBack(status);
}

void tRouteSpecifier::giveBack(Status& status) {
  const u32 id = settings.getRuntimePrimitiveID();
  settings.setRuntimePrimitiveID(Op{}.primitiveID);
  withOwnStatus(status, [&](Status& own) { manager->releasePrimitiveID(id, own); });
}
}  // namespace nQXMRU220
