// Reading from and writing to the streams of a task.
#include <gtest/gtest.h>

#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxtolk3ru/chip.h"
#include "platform/qxvdxfu/streams.h"
#include "platform/qxvdxfu/synchronization.h"

using namespace nQXTOLK3X100;

namespace {
// Runs the data transfer objects of a task against a real runtime and a module plugged in for the
// test. The objects hand their records to the task facade, which gathers them in a change list
// until bringUp applies them and programs the runtime. After that, a test looks up the supervisor
// by primitive ID and moves samples through its stream, while operations gathered from the
// transfer object commit, start and stop it.
struct tTaskRuntime : nQXMEL200::iTaskFacade {  // a store of records on one runtime
  // Declared first because the initializers of runtime and list below already use it.
  Status status;
  nQXMRL110::iRuntime* runtime = nQXMRL110::tRuntimeFactory::createRuntime(status);
  nQXMRL100::iRuntimeSpecificationChangeList* list =
      nQXMRL100::tRuntimeSpecificationChangeListFactory::createChangeList(status);
  ~tTaskRuntime() override {
    nQXMRL110::tRuntimeFactory::destroyRuntime(runtime, status);
    nQXMRL100::tRuntimeSpecificationChangeListFactory::destroyChangeList(list, status);
  }
  u32 reservePrimitiveID(Status& s) override { return runtime->reservePrimitiveID(s); }
  void releasePrimitiveID(u32 id, Status& s) override { runtime->releasePrimitiveID(id, s); }
  void addPrimitive(const Record& r, std::string_view c, const Env& e, Status& s) override {
    list->addPrimitive(r, c, e, s);
  }
  void removePrimitive(u32 id, const Env& e, Status& s) override { list->removePrimitive(id, e, s); }
  void updatePrimitive(const Record& r, const Env& e, u32 c, Status& s) override { list->updatePrimitive(r, e, c, s); }
  void control(const Op& o, Block* in, Block* out, Status& s) override { runtime->control(o, in, out, s); }
  // Never ready and never locked, so nothing is expected to take effect before bringUp.
  u32 isRuntimeReady(Status&) override { return 0; }
  u32 isLocked(Status&) override { return 0; }
  void addCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}
  void removeCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}

  void bringUp() {
    runtime->applyChangeList(*list, status);
    // An emptied list lets a later bringUp carry just the changes made since, such as the removal
    // of a stream.
    list->clear(status);
    runtime->reserve(status);
    runtime->program(status);
  }
  using tAdd = void (iDataTransferSubExpert::*)(Adder&, Status&);
  // add names the member function that contributes the operations, so commit, start and stop share
  // one path: gather first, then run them in that order.
  void run(iDataTransferSubExpert& transfer, tAdd add) {
    std::vector<Op> operations;
    nQXMETL100::tVectorItemAdder<Op> adder(operations);
    (transfer.*add)(adder, status);
    runtime->run(operations, status);
  }
};

struct tTransfers : testing::Test {
  // The members are initialized before this body runs, so the module exists by the time it is
  // plugged in. The destructor body likewise unplugs it before the members go.
  tTransfers() { modules::plugIn(module); }
  ~tTransfers() override { modules::unplug(module->getGUID()); }
  std::shared_ptr<modules::tModule> module = std::make_shared<modules::tModule>("PXIe-R574", u"Dev1");
  tTaskRuntime task;
  // Bound to the status inside task, so it has to be declared after task. Errors of the facade and
  // of the test end up in the same place.
  Status& status = task.status;
};
}  // namespace

TEST_F(tTransfers, FiniteInputEndsAfterItsSamples) {
  std::unique_ptr<iInputDataTransferSubExpert> transfer(
      tDataTransferSubExpertFactory::createInputDataTransferSubExpert(2, status));
  transfer->initialize(&task, module->getGUID(), 0, 0, 0, status);
  std::vector<const nQXMSEL200::tTerminal*> terminals;
  nQXMETL100::tVectorItemAdder<const nQXMSEL200::tTerminal*> adder(terminals);
  u32 flag = 0;
  transfer->addTerminals(adder, flag, status);
  EXPECT_TRUE(terminals.empty());  // nothing before the commit
  transfer->setBytesPerScan(4), transfer->setSampleMode(value::finite), transfer->setSamplesPerChannel(5);
  transfer->commit(status);
  // The same call that added nothing before now gives one terminal, whose primitive ID is also the
  // key to the stream in the runtime.
  transfer->addTerminals(adder, flag, status);
  ASSERT_EQ(terminals.size(), 1u);
  const u32 id = terminals[0]->getPrimitiveID();
  EXPECT_EQ(terminals[0]->getRawDataWidth(), 4u);

  task.bringUp();
  // One signed 32-bit channel takes four bytes per scan, which agrees with setBytesPerScan above.
  modules::tScanDescription description{.device = module->getGUID(),
                                        .rate = 1000,
                                        .bytesPerScan = 4,
                                        .channels = {{.name = u"ai0", .dataType = nQXMSEL200::kSigned32}}};
  // The description is tied to the stream's ID, so it can be given only once the commit has
  // produced a terminal.
  modules::describeStream(id, description);
  task.run(*transfer, &iDataTransferSubExpert::addCommitControlOperations);
  auto* supervisor = dynamic_cast<nQXMSRL100::iInputStreamPrimitiveSupervisor*>(task.runtime->find(id, status));
  ASSERT_NE(supervisor, nullptr);
  // Both runs have to deliver the same counts, 3, 2 and 0, which shows that the start resets the
  // position.
  for (int run = 0; run < 2; ++run) {  // a second start begins anew
    task.run(*transfer, &iDataTransferSubExpert::addStartControlOperations);
    std::array<i32, 8> buffer{};
    // 15 bytes have room for three scans of four bytes, and the remaining three bytes stay unused.
    // The next read has room for eight scans but gets the last two of the five.
    EXPECT_EQ(supervisor->getInputStream()->read(8, 0, buffer.data(), 15, nullptr, status), 3u);  // whole scans
    EXPECT_EQ(supervisor->getInputStream()->read(8, 0, buffer.data(), 32, nullptr, status), 2u);
    EXPECT_EQ(supervisor->getInputStream()->read(8, 0, buffer.data(), 32, nullptr, status), 0u);
    task.run(*transfer, &iDataTransferSubExpert::addStopControlOperations);
  }
  // The removal is only noted in the change list. The runtime drops the stream with the bringUp
  // that follows.
  transfer->removeSettings(status);
  task.bringUp();
  // Looking up an ID that is gone gives null without an error, as the status check at the end
  // confirms.
  EXPECT_EQ(task.runtime->find(id, status), nullptr);
  modules::forgetStream(id);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tTransfers, OutputReachesTheTerminals) {
  std::unique_ptr<iOutputDataTransferSubExpert> transfer(
      tDataTransferSubExpertFactory::createOutputDataTransferSubExpert(2, status));
  transfer->initialize(&task, module->getGUID(), 0, 0, 0, status);
  transfer->setBytesPerScan(4);
  transfer->commit(status);
  task.bringUp();
  const u32 id = transfer->getStreamPrimitiveID();
  modules::tScanDescription description{.device = module->getGUID(),
                                        .output = true,
                                        .rate = 1000,
                                        .bytesPerScan = 4,
                                        .channels = {{.name = u"ao0", .dataType = nQXMSEL200::kSigned32}}};
  modules::describeStream(id, description);
  auto* supervisor = dynamic_cast<nQXMSRL100::iOutputStreamPrimitiveSupervisor*>(task.runtime->find(id, status));
  ASSERT_NE(supervisor, nullptr);
  // The first code is 0, so a level other than 0 at the end speaks for the second one having
  // arrived.
  const i32 codes[]{0, 1 << 20};
  // The samples are handed over before the start. The pointer type does not change the count: two
  // scans of four bytes each are accepted.
  EXPECT_EQ(supervisor->getOutputStream()->write(2, 0, reinterpret_cast<const i16*>(codes), 0, status), 2u);
  task.run(*transfer, &iDataTransferSubExpert::addStartControlOperations);
  task.run(*transfer, &iDataTransferSubExpert::addStopControlOperations);
  // Read after the stop, so the output has to keep its last level.
  EXPECT_NE(module->bench.level(u"ao0"), 0);
  modules::forgetStream(id);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tTransfers, MappedRegistersWhileProgrammed) {
  using namespace nQXTOLK3R100;
  tMappedIOSettingsManager input;
  const nQXMRL100::tGeneralIdentifier identifier(module->getGUID(), nResourceNames::kSubsystemWithStreamCircuitMappedIO,
                                                 0);
  input.initialize(&task, eEnvironment::deviceSide, eEnvironment::hostProcess, identifier, 0, status);
  // deploy gives the record to the task, and the supervisor can be found only after bringUp has
  // applied it.
  input.deploy(status, 0);
  task.bringUp();
  auto* supervisor = dynamic_cast<iMappedIOSupervisor*>(task.runtime->find(input.getRuntimePrimitiveID(), status));
  ASSERT_NE(supervisor, nullptr);
  ASSERT_NE(supervisor->getRegisterBus(), nullptr);
  ASSERT_NE(supervisor->getDataWindowBus(), nullptr);
  supervisor->getRegisterBus()->write32(0x40, 1, status);
  // The shift binds tighter than the &, so this tests bit 12 alone. The bit is clear while a
  // sample waits.
  EXPECT_EQ(supervisor->getRegisterBus()->read32(0x40, status) & 1u << 12, 0u);  // a sample waits
  // The supervisor outlives this step but its register bus does not, so callers have to ask for
  // the bus again rather than keep the pointer.
  task.runtime->unprogram(status);
  EXPECT_EQ(supervisor->getRegisterBus(), nullptr);
  EXPECT_EQ(status.code, 0);
}
