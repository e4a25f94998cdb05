// Yurek: isolated voltage inputs. One of the terminal blocks divides high voltages.
#include "families/yurek/ranges.h"
#include "families/yurek/settings.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/isolated/isolatedDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
// Differs from the isolated base in its range table and in a filter default that depends on the
// terminal block.
class tYurekChannelExpert : public tIsolatedChannelExpert {
 public:
  tYurekChannelExpert() : tIsolatedChannelExpert(initYurekChannelAttributeRanges) {}

 private:
  void obeyAccessory(u32 accessoryID, Status& status) override {
    // The divider is noisy: without a wish of the user the filter is on.
    const bool isNoisy = accessoryID == accessory::tbR826For600V;
    // The cast may yield no attribute, which the next line tests before it looks at the value.
    auto* enable = castAttribute<tAttribute<u32>>(getAttribute(attribute::lowpassEnable, status), status);
    // Writes only if the user set nothing and the default is off, so a user's explicit choice
    // stands. The divider block stores 1, any other accessory 0.
    if (enable && !isSet(*enable) && enable->defaultValue == 0) enable->setValue(isNoisy, status);
  }
};

// Names the types and tables with which the isolated device expert and the topography are
// instantiated. The device class itself adds nothing.
struct tYurek {
  using Base = tPXIe_QV_AIBaseDeviceExpert;
  using Channel = tYurekChannelExpert;
  using Settings = nOSTRA100::tYurekChannelInterfaceSettings;
  static constexpr const tRangeTable &deviceRanges = initYurekDeviceAttributeRanges,
                                     &timingRanges = initYurekTimingAttributeRanges;
};
class tYurekDeviceExpert : public tIsolatedDeviceExpert<tYurek> {};

// These strings are the keys for creating the classes. Whoever refers to a class by name must use
// the same spelling.
const nQXORB100::tClassImplementation registrations[]{
    registered<tYurekChannelExpert>("nOSTRAX100::tYurekChannelExpert"),
    registered<tYurekDeviceExpert>("nOSTRAX100::tYurekDeviceExpert"),
    registered<nOSTRA100::tYurekChannelInterfaceSettings>("nOSTRA100::tYurekChannelInterfaceSettings"),
    registered<tTopography<tYurek, kChipInputs>>("nYurek::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
