// Classes that the tasks of these tests create by name.
#include "experts.h"

namespace {
const nQXORB100::tClassImplementation registrations[]{
    registered<tRecord>("test::tRecord"),
    registered<tRecorder>("test::tRecorder"),
    registered<tTestInputs>("test::tInputs"),
    registered<tTestOutputs>("test::tOutputs"),
    registered<tTestSupplier>("nOSTRAX100::tMIOPhysicalChannelSupplier"),
};
}  // namespace
