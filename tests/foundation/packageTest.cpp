// The component is loaded and unloaded in stages, and fits only some versions of the host.
#include <gtest/gtest.h>

#include "foundation/packageEntry.h"
#include "foundation/version.h"
#include "platform/os/library.h"
#include "platform/qxmdbgu/check.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/identifiers.h"

namespace {
// Drives the library entry point through its load and unload calls, then checks how version ranges
// are matched and how identifiers read from a stream compare. The callback and the log sink append
// short tokens to one shared string, so a single comparison settles which stages ran and in what
// order. The fixture has to reset the sink and the chosen failure, because both outlive a test.
std::string calls;
i32 failingStage = -1;
}  // namespace

// Stands outside the unnamed namespace so that other translation units can link to it. The token
// is added before the result is chosen, so a failing stage 2 still shows as c2.
i32 moduleCallback(u32 stage) {
  calls += "c" + std::to_string(stage) + " ";
  return static_cast<i32>(stage) == failingStage ? -33 : 0;
}

class PackageEntry : public testing::Test {
 protected:
  PackageEntry() {
    // Lines from sspkg32u have to report the failure and become "log"; other lines become "e" plus
    // their first digit, so they must contain one.
    setLogSink([](std::string_view component, i32 severity, std::string_view line) {
      if (component == "sspkg32u") {
        EXPECT_EQ(severity, 10);
        EXPECT_NE(line.find("failed with status -33"), line.npos);
        calls += "log ";
      } else {
        calls += "e" + std::string(1, line[line.find_first_of("0123456789")]) + " ";
      }
    });
  }
  ~PackageEntry() override {
    setLogSink({});
    failingStage = -1;
  }
};

TEST_F(PackageEntry, UndoesExactlyWhatWasDone) {
  const struct {
    i32 failing;
    i32 answer;
    const char* calls;
  } cases[]{
      {-1, 1, "e0 c0 e2 c2 c4 c5 c3 e3 c1 e1 "}, {0, 0, "e0 c0 log c4 c5 "}, {2, 0, "e0 c0 e2 c2 log c4 c5 c1 e1 "}};
  // With stage 2 failing, attach logs and answers 0, the thread calls still give c4 and c5, and
  // the last detach gives only c1 e1. Stage 3 is absent because stage 2 never succeeded.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.failing);
    calls.clear();
    failingStage = c.failing;
    EXPECT_EQ(DllMain(nullptr, 1, nullptr), c.answer);
    EXPECT_EQ(DllMain(nullptr, 2, nullptr), 1);
    EXPECT_EQ(DllMain(nullptr, 3, nullptr), 1);
    EXPECT_EQ(DllMain(nullptr, 0, nullptr), 1);
    EXPECT_EQ(calls, c.calls);
  }
  // A failure on thread attach is answered with 0, while one on thread detach is not passed on.
  failingStage = 4;
  EXPECT_EQ(DllMain(nullptr, 2, nullptr), 0);
  failingStage = 5;
  EXPECT_EQ(DllMain(nullptr, 3, nullptr), 1);
}

TEST(Version, RangesMustMeet) {
  const struct {
    // The caller's current must reach the installed oldest, 0x2004000, and its oldest must not
    // pass the installed current, 0x1530C0A3. So 0x2003FFF and 0x1530C0A4 each miss by one. An
    // earlier -1 stays, but a 7 gives way to an error.
    u32 current, oldest;
    i32 before, after;
  } cases[]{
      {0x1530C0A3, 0x2004000, 0, 0},    {0x2004000, 0x2004000, 7, 7},
      {1, 2, 7, code::incompatible},    {0x2003FFF, 0, 0, code::callerTooOld},
      {0xF0000000, 0x1530C0A3, 0, 0},   {0xF0000000, 0x1530C0A4, 0, code::componentTooOld},
      {0xF0000000, 0x1530C0A4, -1, -1},
  };
  for (const auto& c : cases) {
    i32 code = c.before;
    nOSTRA100::compareVersion({c.current}, {c.oldest}, code, c.before ? "test" : nullptr);
    EXPECT_EQ(code, c.after) << &c - cases;
  }
}

TEST(Version, TellsBothRangesWhenTheyDoNotMeet) {
  const auto told = [](const char* component) {
    testing::internal::CaptureStderr();
    i32 code = 0;
    nOSTRA100::compareVersion({1}, {2}, code, component);
    return testing::internal::GetCapturedStderr();
  };
  const std::string ranges =
      " desires the range 0.0.0.2 - 0.0.0.1 however the installed range is 2.0.64.0 - 21.48.192.163\n";
  EXPECT_TRUE(told("tool").ends_with("version check failed with status = -50000. Component 'tool'" + ranges));
  EXPECT_TRUE(told(nullptr).ends_with("version check failed with status = -50000. The calling component" + ranges));
  nQXMDBG100::setChecksEnabled(false);
  EXPECT_EQ(told("tool"), "");
  nQXMDBG100::setChecksEnabled(true);
}

TEST(SetExclusiveIdentifier, ComparesKeyAndOrder) {
  using nQXMRL100::iResourceIdentifier;
  Status status;
  // An identifier gets its key and members only by reading them back from a stream, so the write
  // order here must match readExternal.
  const auto make = [&](i32 key, const std::vector<u32>& members) {
    std::vector<std::byte> bytes;
    nQXORB100::tArrayObjectWriter writer(bytes);
    write(writer, std::tie(key, members), status.code);
    auto made = createAs<iResourceIdentifier>("nQXMRTB100::tSetExclusiveIdentifier", status);
    nQXORB100::tArrayObjectReader reader(bytes);
    dynamic_cast<nQXORB100::iExternalizable&>(*made).readExternal(reader, status.code);
    return made;
  };
  const auto a = make(5, {3, 1}), b = make(5, {1, 3}), wrapped = make(5, {33});
  // Each member sets the bit of its number modulo 32: 3 and 1 give 8 + 2 = 0xA, and 33 wraps to
  // bit 1. Neither order nor key 5 shows in the hash, so equality has to compare them itself.
  EXPECT_EQ(a->getHashCode(), 0xAu);
  EXPECT_EQ(b->getHashCode(), 0xAu);
  EXPECT_EQ(wrapped->getHashCode(), 2u);
  EXPECT_EQ(a->equalTo(b.get()), 0u);
  EXPECT_EQ(a->equalTo(nullptr), 0u);
  EXPECT_EQ(a->equalTo(make(5, {3, 1}).get()), 1u);
  EXPECT_EQ(a->equalTo(make(6, {3, 1}).get()), 0u);
  const auto copy = dynamic_cast<nQXORB100::iCloneable&>(*a).clone(status.code);
  EXPECT_EQ(a->equalTo(dynamic_cast<iResourceIdentifier*>(copy.get())), 1u);
  EXPECT_EQ(status.code, 0);

  a->setNextIdentifier(b.get());
  EXPECT_EQ(a->getNextIdentifier(), b.get());
  EXPECT_EQ(b->getNextIdentifier(), nullptr);

  const std::byte damaged[]{std::byte{0},    std::byte{0},    std::byte{0},    std::byte{9}, std::byte{0xFF},
                            std::byte{0xFF}, std::byte{0xFF}, std::byte{0xFF}, std::byte{1}};
  nQXORB100::tArrayObjectReader reader(damaged);
  dynamic_cast<nQXORB100::iExternalizable&>(*a).readExternal(reader, status.code);
  EXPECT_EQ(status.code, code::outOfMemory);
}
