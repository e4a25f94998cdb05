// Samples that are written to the registers of the chip.
#include "platform/qxvdxfu/streams.h"
#include "qxmior/settings/output.h"
#include "stage.h"

namespace {
using nOSTRA100::tAORefactorMemoryMappedSettings, nQXMSRL100::iOutputStreamPrimitiveSupervisor;
constexpr char kClass[] = "nOSTRA100::tTOLK3AOMemoryMappedSupervisor";

// Plays the chip and keeps what reaches its registers, as pairs of address and value. A write that
// comes with a fatal status is not kept. busCode shows up with the second kept write, which is
// stored before it fails, so a test that sets busCode has to start from an empty list.
struct tOutputChip : tChip {
  std::vector<std::pair<u32, u32>> writes;
  i32 busCode = 0;
  void write32(u32 address, u32 value, Status& status) override {
    if (status.isNotFatal()) writes.emplace_back(address, value);
    if (writes.size() == 2) status.mergeCode(busCode);
  }
};

struct tMemoryMappedOutput : testing::Test {
  tStage stage;
  tOutputChip chip;
  tAORefactorMemoryMappedSettings settings;
  std::unique_ptr<iOutputStreamPrimitiveSupervisor> supervisor;
  i32 code = 0;

  // Index 3 before index 0 shows that samples follow the order of registerIndices and not that of
  // the addresses. The supervisor is only created here, so a test can also ask it before bringUp.
  tMemoryMappedOutput() {
    Status status;
    supervisor = createAs<iOutputStreamPrimitiveSupervisor>(kClass, status);
    stage.peers = {{1, &chip}};
    settings.mappedIOPeerID = 1;
    settings.registerIndices = {3, 0};
  }
  // Offers six samples, enough for three scans of two registers. Each call has a fresh status, so
  // code tells the error of the last call alone.
  u32 write(u32 scans) {
    const std::array<i16, 6> samples{1, -32768, 3, 4, 5, 6};
    Status status;
    const u32 count = supervisor->getOutputStream()->write(scans, 0, samples.data(), 0, status);
    code = status.code;
    return count;
  }
};
}  // namespace

TEST_F(tMemoryMappedOutput, WritesOneRegisterASample) {
  ASSERT_EQ(stage.bringUp(*supervisor, settings), 0);
  EXPECT_EQ(write(2), 2u);
  // The address is four times the index, so index 3 is at 12. The i16 is widened with its sign:
  // -32768 arrives as 0xFFFF8000.
  EXPECT_EQ(chip.writes, (std::vector<std::pair<u32, u32>>{{12, 1}, {0, 0xFFFF8000}, {12, 3}, {0, 4}}));
  EXPECT_EQ(write(0), 0u);
  EXPECT_EQ(code, 0);

  settings.registerIndices.clear();  // nothing to write is no error
  ASSERT_EQ(stage.bringUp(*supervisor, settings), 0);
  EXPECT_EQ(write(2), 2u);
  EXPECT_EQ(code, 0);
  EXPECT_EQ(chip.writes.size(), 4u);

  settings.registerIndices = {3, 0};
  ASSERT_EQ(stage.bringUp(*supervisor, settings), 0);
  chip.writes.clear();
  chip.busCode = -7;
  // The scan whose second sample brings the bus error still counts, since both of its samples were
  // stored by then.
  EXPECT_EQ(write(3), 1u);
  EXPECT_EQ(code, -7);
}

TEST_F(tMemoryMappedOutput, AbortLastsUntilTheNextCommit) {
  stage.bringUp(*supervisor, settings);
  Status status;
  supervisor->abort(status);
  EXPECT_EQ(write(1), 0u);
  EXPECT_EQ(code, code::aborted);
  // Commit alone lifts the abort; writing needs no start.
  EXPECT_EQ(control(*supervisor, action::commit), 0);
  EXPECT_EQ(write(1), 1u);
  EXPECT_EQ(code, 0);
}

TEST_F(tMemoryMappedOutput, RefusesWhatItCannotWrite) {
  EXPECT_EQ(write(1), 0u);
  EXPECT_EQ(code, code::internalInconsistency);
  EXPECT_EQ(write(0), 0u);
  EXPECT_EQ(code, 0);

  EXPECT_EQ(stage.bringUp(*supervisor, settings), 0);
  // Index 15, at address 60, is still taken and 16 is not. The refusal also undoes the good
  // bring-up before it: the next write finds nothing to write to.
  settings.registerIndices = {0, 16};
  EXPECT_EQ(stage.bringUp(*supervisor, settings), code::selectorOutOfRange);
  write(1);
  EXPECT_EQ(code, code::internalInconsistency);
  stage.bringDown(*supervisor);
  settings.registerIndices = {15};
  EXPECT_EQ(stage.bringUp(*supervisor, settings), 0);
  EXPECT_EQ(write(1), 1u);
  EXPECT_EQ(chip.writes.back().first, 60u);

  EXPECT_EQ(control(*supervisor, action::timingStart), code::internalInconsistency);
  Status status;
  supervisor->getOutputStream()->secondOperation(status);
  EXPECT_EQ(status.code, code::outputStreamOperationNotSupported);
}

TEST_F(tMemoryMappedOutput, ComesToRestOnAnErroredStatus) {
  stage.bringUp(*supervisor, settings);
  control(*supervisor, action::commit);
  control(*supervisor, action::start);
  // The stop has to take effect although its status is already errored. bringDown comes with a
  // clean status, so a stop that was still due would be told then and raise done to 1.
  EXPECT_EQ(control(*supervisor, action::stop, -1), -1);
  EXPECT_EQ(stage.actions.done, 0);
  stage.bringDown(*supervisor);  // has nothing left to stop
  EXPECT_EQ(stage.actions.done, 0);
  EXPECT_EQ(stage.actions.held, 0);

  settings.noSoftwareAction = 1;
  stage.actions.acquireCode = -5;  // nobody asks
  EXPECT_EQ(stage.bringUp(*supervisor, settings), 0);
}

TEST(MemoryMappedOutputOnAModule, ReachesTheConverters) {
  tHost host("PXIe-R838");
  tAORefactorMemoryMappedSettings settings;
  settings.mappedIOPeerID = host.addMappedIO("AOMappedIO");
  settings.registerIndices = {0, 1};
  const u32 id = host.add(settings, kClass);
  ASSERT_EQ(host.program(), 0);
  host.control(id, action::commit);
  host.control(id, action::start);
  auto& supervisor = dynamic_cast<iOutputStreamPrimitiveSupervisor&>(*host.runtime->find(id, host.status));
  const std::array<i16, 4> samples{1, 2, 8192, -4096};
  EXPECT_EQ(supervisor.getOutputStream()->write(2, 0, samples.data(), 0, host.status), 2u);
  auto& window = *nQXTOLK3R100::getChipWindow(host.module->getGUID(), nQXTOLK3R100::kOutputWindow, host.status);
  // Each register holds only its last sample, so the second scan, 8192 and -4096, is what remains
  // of the two.
  EXPECT_EQ(window.read32(0, host.status), 8192u);
  EXPECT_EQ(window.read32(4, host.status), static_cast<u32>(-4096));
  EXPECT_NEAR(host.module->bench.level(u"ao0"), 4.175, 0.001);
  // -4096 is minus half of 8192, and so is its level: -2.0875 against 4.175.
  EXPECT_NEAR(host.module->bench.level(u"ao1"), -2.0875, 0.001);
  EXPECT_EQ(host.control(id, action::stop), 0);
  EXPECT_EQ(host.control(id, action::uncommit), 0);
}
