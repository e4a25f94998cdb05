// Vondra: isolated voltage inputs. One of the terminal blocks measures currents.
#include "families/vondra/ranges.h"
#include "families/vondra/settings.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/isolated/isolatedDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
// Adds to the isolated channel what the current terminal block demands: other ranges, and a
// refusal of measurements that aren't currents.
class tPXIe_QVVondraChannelExpert : public tIsolatedChannelExpert {
 public:
  tPXIe_QVVondraChannelExpert() : tIsolatedChannelExpert(initVondraChannelAttributeRanges) {}

 private:
  void registerAttributes(Status& status) override {
    tIsolatedChannelExpert::registerAttributes(status);
    // With another accessory the isolated ranges remain as the base registered them. With this one
    // the string below selects the sensor ranges, which ranges.cpp registers under the same name.
    if (getAccessoryId(status) != accessory::tbR812C) return;
    rangeInitializer.setValue(kExpert, u"nOSTRAX100::nVondraTBR812CChan::tSensorChannelARI", status);
  }
  // Stays silent when another accessory is present or the channel already measures current.
  // Otherwise the error names the channel, the accessory, the chosen measurement type and current
  // as the one permitted.
  void obeyAccessory(u32 accessoryID, Status& status) override {
    if (accessoryID != accessory::tbR812C || getMeasurementClass() == measurementClass::current) return;
    raise(status, {code::notSupportedByAccessory},
          discreteRangeItems(attribute::inputMeasurementType, terminal.getMeasurementType(),
                             std::vector<i32>{value::current}),
          item(report::channel, getName()), item(report::accessory, Wide(u"TB-R812C")));
  }
};

// Gives the isolated device expert and the topography their types and range tables, so the device
// class below needs no code.
struct tVondra {
  using Base = tPXIe_QV_AIBaseDeviceExpert;
  using Channel = tPXIe_QVVondraChannelExpert;
  using Settings = nOSTRA100::tVondraChannelInterfaceSettings;
  static constexpr const tRangeTable &deviceRanges = initVondraDeviceAttributeRanges,
                                     &timingRanges = initVondraTimingAttributeRanges;
};
class tPXIe_QVVondraDeviceExpert : public tIsolatedDeviceExpert<tVondra> {};

// The device record finds the device expert by its name here, so the strings must stay equal.
const nQXORB100::tClassImplementation registrations[]{
    registered<tPXIe_QVVondraChannelExpert>("nOSTRAX100::tPXIe_QVVondraChannelExpert"),
    registered<tPXIe_QVVondraDeviceExpert>("nOSTRAX100::tPXIe_QVVondraDeviceExpert"),
    registered<nOSTRA100::tVondraChannelInterfaceSettings>("nOSTRA100::tVondraChannelInterfaceSettings"),
    registered<tTopography<tVondra, kChipInputs>>("nVondra::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
