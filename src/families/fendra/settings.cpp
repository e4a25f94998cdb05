/*
 * Registers the three Fendra settings records under their class names, which must stay equal to
 * the strings used to ask for them.
 */
#include "families/fendra/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tFendraChannelConfigSettings>("nOSTRA100::tFendraChannelConfigSettings"),
    registered<tFendraFaultDetectionSettings>("nOSTRA100::tFendraFaultDetectionSettings"),
    registered<tFendraRawInternalStreamSettings>("nOSTRA100::tFendraRawInternalStreamSettings"),
};
}  // namespace nOSTRA100
