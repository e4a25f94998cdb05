// Gives calibrating tools the constants of the bridge module that no adjustment here measures.
#include "families/orlin/calConstantAccessor.h"
#include "families/orlin/calibrationLoader.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
// Passes the arguments of each setter unchanged to the loader that the base class holds, under the
// caller's status. A new kind of constant needs a method in the interface, one here and one in the
// loader.
class tOrlinFlashAccessor : public tLoaderFlashAccessor<tOrlinCalibrationLoader>,
                            public virtual iOrlinCalConstantAccessor {
 public:
  // The value is a whole number of 8 bits, while the other two setters take f32.
  void orlinSetExcitationConstant(u32 channel, u32 level, u8 value, Status& status) override {
    loader.setExcitationConstant(channel, level, value, status);
  }
  void orlinSetQBCConstant(u32 channel, u32 index, f32 value, Status& status) override {
    loader.setQuarterBridgeConstant(channel, index, value, status);
  }
  void orlinSetShuntCalAConstant(u32 channel, u32 index, f32 value, Status& status) override {
    loader.setShuntCalAConstant(channel, index, value, status);
  }
};

QXORB_EXPORTS_OF(iOrlinCalConstantAccessor)

static const nQXORB100::tClassImplementation registrations[]{
    // The device records name this class by the same string, so a rename must change both.
    registered<tOrlinFlashAccessor>("nOSTRA100::tOrlinFlashAccessor"),
    registeredAbstract<iOrlinCalConstantAccessor>("nOSTRA100::iOrlinCalConstantAccessor")};
}  // namespace nOSTRA100
