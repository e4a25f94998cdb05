/*
 * Gives raw byte access to a module's storage and reports where two of its regions lie. Reads,
 * writes and region queries each open a tStorageAccess for their own mode, which lasts until the
 * method returns, and then pass the request to the shared storage object. The four region getters
 * all go through one private query and pick a single field from its answer. initialize must come
 * first, because it connects the storage to the driver.
 */
#include "qxmior/cal/flashAccessor.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
void tPXIe_QVBaseFlashAccessor::initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps&, bool,
                                           Status& status) {
  storage.initialize(driver, status);
}

void tPXIe_QVBaseFlashAccessor::readRaw(std::span<std::byte> destination, u32 address, Status& status) {
  if (status.isFatal()) return;
  // The access object has to exist before the transfer and outlive it, so it is a named local: an
  // unnamed temporary would end before readBytes runs.
  tStorageAccess access(storage, tStorageAccess::read, status);
  storage.readBytes(destination, address, status);
}
void tPXIe_QVBaseFlashAccessor::writeRaw(std::span<const std::byte> bytes, u32 address, Status& status) {
  if (status.isFatal()) return;
  tStorageAccess access(storage, tStorageAccess::write, status);
  storage.writeBytes(bytes, address, status);
}

tStorageExtent tPXIe_QVBaseFlashAccessor::queryRegion(i32 region, Status& status) {
  // Both fields carry the error value, so whichever one a getter picks, its caller sees
  // 0xFFFFFFFF.
  if (status.isFatal()) return {0xFFFFFFFF, 0xFFFFFFFF};
  tStorageAccess access(storage, tStorageAccess::query, status);
  return storage.queryRegion(region, status);
}
u32 tPXIe_QVBaseFlashAccessor::getRegion0Address(Status& status) {
  return queryRegion(flashRegion::firmware, status).address;
}
u32 tPXIe_QVBaseFlashAccessor::getRegion0Size(Status& status) {
  return queryRegion(flashRegion::firmware, status).size;
}
u32 tPXIe_QVBaseFlashAccessor::getRegion1Address(Status& status) {
  return queryRegion(flashRegion::userInformation, status).address;
}
u32 tPXIe_QVBaseFlashAccessor::getRegion1Size(Status& status) {
  return queryRegion(flashRegion::userInformation, status).size;
}

QXORB_EXPORTS_OF(tPXIe_QVBaseFlashAccessor)
QXORB_EXPORTS_OF(iPXIe_QVFlashAccessor)
QXORB_EXPORTS_OF(iCalConstantAccessor)
static const nQXORB100::tClassImplementation registrations[]{
    // Only the concrete accessor is registered as a class that can be created; the interfaces are
    // registered as abstract.
    registered<tPXIe_QVBaseFlashAccessor>("nOSTRA100::tPXIe_QVBaseFlashAccessor"),
    registeredAbstract<iPXIe_QVFlashAccessor>("nOSTRA100::iPXIe_QVFlashAccessor"),
    registeredAbstract<iCalConstantAccessor>("nOSTRA100::iCalConstantAccessor"),
    registeredAbstract<iPowerAmpCalConstantAccessor>("nOSTRA100::iPowerAmpCalConstantAccessor"),
    registeredAbstract<iVCXOCalibrationDataRetriever>("nOSTRA100::iVCXOCalibrationDataRetriever"),
    registeredAbstract<iTimebaseCalibrationDataAccessor>("nOSTRA100::iTimebaseCalibrationDataAccessor")};
}  // namespace nOSTRA100
