// Accessories with a light of their own are devices to the host. It asks here for their clients.
#include "foundation/hostName.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/storageSession.h"
#include "qxmior/accessories/ledController.h"
#include "qxmiorlp/accessoryCatalogue.h"

namespace nOSTRA100 {
namespace {
using nQXDCL100::iDeviceClient;
using namespace nQXMS100;

class tAccessoryDeviceClientFactory : public virtual nQXDCL100::iDeviceClientFactory {
 public:
  std::unique_ptr<iDeviceClient> createDeviceClient(iStorageSession& session, const Guid& accessory,
                                                    Status& status) override {
    if (status.isFatal()) return nullptr;
    tStorageSessionReaderWithLock reader(&session);
    const tURL url = reader.getHostURL(status);
    const Guid classID = reader.getClassIDForObject(accessory, status);
    const u32 productID =
        tCapabilitiesAccessor::getClassU32Attribute(url, classID, attribute::accessoryClassProductID, status);
    if (status.isFatal() || !nOSTRALP100::lookupAccessoryByProductId(productID).hasDeviceClient()) return nullptr;

    Wide address;
    url.getIPv4NetworkAddressPortion(address, status);
    const bool isHere = isLoopbackHost(address, status);
    const nQXMRL120::tDriverProxy module(reader.getParent(accessory, status),
                                         isHere ? std::string() : nString::wideToMultiByteString(address, status),
                                         status);
    auto client = std::make_unique<tBaseLEDController>();
    client->initializeLEDController(module, status);
    if (status.isFatal()) return nullptr;
    return client;
  }
  Object* getInterface(const Class& type, Status&) override {
    return type == nQXORB100::classOf<nQXDCL100::iDeviceClientFactory>() ? this : nullptr;
  }
};

const auto registration = registered<tAccessoryDeviceClientFactory>("nOSTRA100::tAccessoryDeviceClientFactory");
}  // namespace
}  // namespace nOSTRA100
