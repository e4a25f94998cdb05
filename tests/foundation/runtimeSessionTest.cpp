// Sessions with one supervisor.
#include <gtest/gtest.h>

#include "foundation/runtimeSession.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/settingsRecord.h"

namespace {
// Runs sessions against a small supervisor that multiplies its input by a factor from the settings
// record. The session creates the supervisor by its registered name, so the tests never hold a
// pointer to it; they steer it through file-wide codes and follow it through a string of step
// letters. The cases cover normal use, failures and retries, and a module that disappears
// underneath an open session.
struct tRecord : tSettingsRecord<tRecord> {
  u32 factor = 0;
  Guid device;
  static auto fields(auto& r) { return std::tie(r.factor, r.device); }
};

std::string steps;  // what the supervisor was told
// Merged into the status by the supervisor's program and unprogram. A test that sets one has to
// put it back to 0, or later sessions fail as well.
i32 programCode = 0, unprogramCode = 0;

// The letter is added before a code is merged, so a failing step is recorded too. Peer steps,
// abort, unwind and setSettings leave no letter.
class tMultiplier : public nQXMRL100::iPrimitiveSupervisor {
 public:
  void initialize(const nQXMRL100::iPrimitiveSettings* s, nQXMRL100::iRuntimeEnvironment&, Status& status) override {
    setSettings(s, status);
    steps += "i";
  }
  void setSettings(const nQXMRL100::iPrimitiveSettings* s, Status&) override {
    // The reference cast throws for any other record type, and the pointer must not be null.
    factor = dynamic_cast<const tRecord&>(*s).factor;
  }
  void resolvePeers(nQXMRL100::iPrimitiveSupervisorLookup&, Status&) override {}
  void acquireResources(Status&) override { steps += "a"; }
  void program(Status& status) override {
    steps += "p";
    status.mergeCode(programCode);
  }
  void unprogram(Status& status) override {
    steps += "u";
    status.mergeCode(unprogramCode);
  }
  void releaseResources(Status&) override { steps += "r"; }
  void unresolvePeers(Status&) override {}
  void control(u32 message, Block* input, Block* output, Status& status) override {
    EXPECT_EQ(message, 77u);
    output->writeU32(input->readU32(status.code) * factor, status.code);
  }
  void abort(Status&) override {}
  void unwind(Status&) override {}

 private:
  u32 factor = 0;
};
const nQXORB100::tClassImplementation registrations[]{registered<tRecord>("test::tRecord"),
                                                      registered<tMultiplier>("test::tMultiplier")};
}  // namespace

TEST(RuntimeSession, TalksToItsSupervisor) {
  steps.clear();
  Status status;
  RuntimeSession session;
  EXPECT_EQ(session.getState(status), runtimeState::notReserved);
  session.program(status);
  EXPECT_EQ(status.code, code::notFound);
  status.clear();
  session.call<u32>(77, status);
  EXPECT_EQ(status.code, code::notFound);
  status.clear();

  tRecord record;
  record.factor = 3;
  session.open("", record, "test::tMultiplier", eEnvironment::hostProcess, status);
  session.program(status);
  // Programming twice has no further effect: the steps checked at the end contain a single p.
  session.program(status);
  EXPECT_EQ(std::get<0>(session.call<u32>(77, status, u32{5})), 15u);
  std::array<std::byte, 4> reply{};
  session.callInto(reply, 77, status, u32{2});
  EXPECT_EQ(reply[0], std::byte{6});
  // The new factor reaches the supervisor without another program step, so 5 now gives 20 instead
  // of 15.
  record.factor = 4;
  session.update(record, eEnvironment::hostProcess, status);
  EXPECT_EQ(std::get<0>(session.call<u32>(77, status, u32{5})), 20u);
  EXPECT_EQ(status.code, 0);

  status.code = -1;  // closing works nevertheless
  session.close(status);
  EXPECT_FALSE(session.isOpen());
  EXPECT_EQ(status.code, -1);
  EXPECT_EQ(steps, "iapur");
}

TEST(RuntimeSession, FailuresLeaveNothingBehind) {
  Status status;
  tRecord record;
  RuntimeSession session;
  session.open("", record, "test::tMultiplier", eEnvironment::hostProcess, status);
  programCode = -123;
  session.program(status);
  programCode = 0;
  EXPECT_EQ(status.code, -123);
  status.clear();
  session.program(status);  // it can be tried again
  EXPECT_EQ(status.code, 0);

  session.open("", record, "test::tUnknown", eEnvironment::hostProcess, status);  // replaces the first
  session.program(status);
  EXPECT_EQ(status.code, code::notFound);
  // The assignment hands over a fresh status, so the earlier notFound does not get in the way of
  // the query.
  EXPECT_EQ(session.getState(status = Status()), runtimeState::notReserved);
}

TEST(RuntimeSession, EndsWithItsModule) {
  const auto module = std::make_shared<modules::tModule>("PXIe-R838", u"Dev1");
  modules::plugIn(module);
  Status status;
  tRecord record;
  // The GUID ties the session to this module, so unplugging the module affects it.
  record.device = module->getGUID();
  RuntimeSession session;
  const auto openAndProgram = [&] {
    session.open("", record, "test::tMultiplier", eEnvironment::hostProcess, status);
    session.program(status);
  };
  openAndProgram();
  EXPECT_EQ(status.code, 0);
  modules::unplug(module->getGUID());
  modules::plugIn(module);
  EXPECT_EQ(session.getState(status), runtimeState::invalid);  // its supervisor belongs to the module that went
  steps.clear();
  session.program(status);
  // The stale supervisor is first undone (u, r), then a new one is set up and programmed (i, a,
  // p).
  EXPECT_EQ(steps, "uriap");
  EXPECT_EQ(session.getState(status), runtimeState::committed);
  modules::unplug(module->getGUID());
  modules::plugIn(module);
  // Even when undoing the stale supervisor reports an error, opening again must reach the
  // committed state.
  unprogramCode = -1;
  openAndProgram();
  unprogramCode = 0;
  EXPECT_EQ(session.getState(status), runtimeState::committed);
  modules::unplug(module->getGUID());
}
