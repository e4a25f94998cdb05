// Sessions in which nothing was adjusted, with every model.
#include "tests/families/session.h"

namespace nOSTRA100 {
namespace {
struct tAnySession : tSessionTest {
  using tSessionTest::tSessionTest;
  void TestBody() override {}
};

TEST(Sessions, CanBeCancelledAtOnce) {
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    if (!caps->calibration.external) continue;
    tAnySession session(caps->model);
    const auto before = session.device->memory.bytes;
    EXPECT_EQ(session.open(), 0) << caps->model;
    EXPECT_EQ(session.close(session.discard), 0) << caps->model;
    EXPECT_TRUE(session.device->memory.bytes == before) << caps->model;
    EXPECT_EQ(session.open(), 0) << caps->model;
    EXPECT_EQ(session.close(), 0) << caps->model;
  }
}
}  // namespace
}  // namespace nOSTRA100
