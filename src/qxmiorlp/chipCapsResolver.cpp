// Tells the runtime of the timing chip what the chip of a device can do.
#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
using Chip = const nQXTOLK3RLP100::tTOLK3Caps*;
using nOSTRALP100::tCapsList;

Chip chipOf(const nOSTRALP100::tDeviceCaps* caps) { return caps ? caps->chip : nullptr; }

class tTOLK3CapsResolver : public nQXTOLK3R100::iTOLK3CapsResolver {
 public:
  Chip findChipCapsByProductID(u32 productID, Status& status) override {
    return chipOf(tCapsList::findCapsByProductID(productID, status));
  }
  Chip findChipCapsByName(const std::string& model, Status& status) override {
    return chipOf(tCapsList::findCapsByName(model, status));
  }
};

const nQXORB100::tClassImplementation registration = registered<tTOLK3CapsResolver>("nOSTRA100::tTOLK3CapsResolver");
}  // namespace
}  // namespace nOSTRA100
