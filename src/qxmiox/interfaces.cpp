// Makes the interfaces of the experts known by name.
#include "qxmiox/interfaces.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
// Declared here because the table below needs a type to go with the name; it adds nothing to
// Object.
struct iAnalogTriggerCalibrationDataRetriever : virtual Object {};  // none of the modules has one

// Filled during static initialization. The compiler checks the type in each entry but not the
// string beside it, so a renamed interface needs its string changed by hand.
static const nQXORB100::tClassImplementation registrations[] = {
    registeredAbstract<iCapsProvider>("nOSTRAX100::iCapsProvider"),
    registeredAbstract<iPXIe_QVBaseDeviceExpertAccessor>("nOSTRAX100::iPXIe_QVBaseDeviceExpertAccessor"),
    registeredAbstract<iPXIe_QV_AIBaseDeviceExpertAccessor>("nOSTRAX100::iPXIe_QV_AIBaseDeviceExpertAccessor"),
    registeredAbstract<iPXIe_QVChannelExpertAccessor>("nOSTRAX100::iPXIe_QVChannelExpertAccessor"),
    registeredAbstract<iPXIe_QV_AIChannelExpertAccessor>("nOSTRAX100::iPXIe_QV_AIChannelExpertAccessor"),
    registeredAbstract<iPXIe_QV_AIIntervalSubExpert>("nOSTRAX100::iPXIe_QV_AIIntervalSubExpert"),
    registeredAbstract<iAnalogTriggerCalibrationDataRetriever>("nOSTRAX100::iAnalogTriggerCalibrationDataRetriever")};
}  // namespace nOSTRAX100
