// A runtime brings its supervisors up and down together.
#include <gtest/gtest.h>

#include <thread>

#include "platform/qxmxdfu/driverProxy.h"
#include "tests/platform/qxmxdfu/recorder.h"

namespace {
using nQXMRL100::tEnvironmentID, nQXMRL100::tRuntimeSpecificationChangeListFactory, nQXMRL110::tRuntimeFactory;

const nQXORB100::tClassImplementation registrations[] = {registered<tRecord>("test::tRecord"),
                                                         registered<tRecorder>("test::tRecorder")};

struct tPluggedModule : modules::iModule {
  Guid id = Guid::parse("11");
  Wide name = u"Dev1";
  std::string hostname;
  const Guid& getGUID() const override { return id; }
  const Wide& getName() const override { return name; }
  const std::string& getHostname() const override { return hostname; }
  void control(u32, Block*, Block*, Status&) override {}
};

class Runtime : public testing::Test {
 protected:
  Runtime() {
    tRecorder::journal.clear();
    tRecorder::failing.clear();
  }
  ~Runtime() override {
    Status own;
    tRuntimeFactory::destroyRuntime(runtime, own);
    tRuntimeSpecificationChangeListFactory::destroyChangeList(list, own);
  }
  tRecord add(std::string_view name, std::string_view supervisorClass = "test::tRecorder", const Guid& device = {}) {
    tRecord record;
    record.name = name;
    record.device = device;
    record.setRuntimePrimitiveID(runtime->reservePrimitiveID(status));
    list->addPrimitive(record, supervisorClass, eEnvironment::hostProcess, status);
    return record;
  }
  void apply() {
    runtime->applyChangeList(*list, status);
    list->clear(status);
  }
  void bringUp() {
    apply();
    runtime->reserve(status);
    runtime->program(status);
  }
  i32 state() {
    Status own;
    return runtime->getState(own);
  }
  i32 takeCode() { return std::exchange(status, {}).code; }
  static std::string takeJournal() {
    std::string text;
    for (const std::string& entry : std::exchange(tRecorder::journal, {})) text += (text.empty() ? "" : ", ") + entry;
    return text;
  }

  Status status;
  nQXMRL110::iRuntime* runtime = tRuntimeFactory::createRuntime(status);
  nQXMRL100::iRuntimeSpecificationChangeList* list = tRuntimeSpecificationChangeListFactory::createChangeList(status);
};

TEST_F(Runtime, GoesUpInOrderAndDownInReverse) {
  const u32 a = add("a").getRuntimePrimitiveID();
  add("b");
  apply();
  EXPECT_EQ(state(), 1);
  runtime->reserve(status);
  EXPECT_EQ(state(), 2);
  EXPECT_EQ(takeJournal(), "a initialize, b initialize, a resolve, b resolve, a acquire, b acquire");
  runtime->control({a, 1}, nullptr, nullptr, status);
  EXPECT_EQ(takeCode(), code::notFound);  // not programmed
  runtime->program(status);
  EXPECT_EQ(state(), 4);
  runtime->control({a, 1}, nullptr, nullptr, status);
  runtime->unprogram(status);
  EXPECT_EQ(state(), 2);
  EXPECT_EQ(takeJournal(), "a program, b program, a 1, b unwind, a unwind, b unprogram, a unprogram");
  runtime->program(status);
  takeJournal();
  runtime->unreserve(status);
  EXPECT_EQ(state(), 1);
  EXPECT_EQ(takeJournal(),
            "b unwind, a unwind, b unprogram, a unprogram, b release, a release, b unresolve, a unresolve, "
            "b destroy, a destroy");
  runtime->unprogram(status);
  runtime->unreserve(status);
  EXPECT_EQ(state(), 1);
  EXPECT_EQ(takeJournal(), "");
  EXPECT_EQ(status.code, 0);
}

TEST_F(Runtime, TakesBackWhatAFailedStepDid) {
  add("a");
  add("b");
  add("c");
  apply();
  const struct {
    std::string failing, after;
    i32 state;
  } cases[] = {
      {"b initialize", "? destroy, b destroy, a destroy", 1},
      {"b resolve", "b unresolve, a unresolve, c destroy, b destroy, a destroy", 1},
      {"b acquire", "b release, a release, c unresolve, b unresolve, a unresolve, c destroy, b destroy, a destroy", 1},
      {"b program", "b unwind, a unwind, b unprogram, a unprogram", 2},
  };
  for (const auto& [failing, after, expected] : cases) {
    SCOPED_TRACE(failing);
    tRecorder::failing = failing;
    runtime->reserve(status);
    runtime->program(status);
    EXPECT_EQ(takeCode(), -1);
    EXPECT_EQ(state(), expected);
    const std::string journal = takeJournal();
    EXPECT_EQ(journal.substr(journal.find(failing)), failing + ", " + after);
  }
  tRecorder::failing = "c unprogram";  // a failed backward step ends nothing
  runtime->program(status);
  takeJournal();
  runtime->unreserve(status);
  EXPECT_EQ(takeCode(), -1);
  EXPECT_EQ(state(), 1);
  EXPECT_TRUE(takeJournal().ends_with("c destroy, b destroy, a destroy"));
}

TEST_F(Runtime, RefusesClassesThatAreNoSupervisors) {
  add("a");
  for (const auto& [supervisorClass, code] :
       {std::pair{"test::tNobody", code::notFound}, {"test::tRecord", code::wrongClass}}) {
    SCOPED_TRACE(supervisorClass);
    const tRecord wrong = add("b", supervisorClass);
    apply();
    runtime->reserve(status);
    EXPECT_EQ(takeCode(), code);
    EXPECT_EQ(state(), 1);
    EXPECT_EQ(takeJournal(), "? destroy");
    runtime->program(status);
    EXPECT_EQ(takeCode(), code::internalInconsistency);  // nothing is reserved
    runtime->releasePrimitiveID(wrong.getRuntimePrimitiveID(), status);
  }
}

TEST_F(Runtime, KeepsRecordsApartFromTheirOwners) {
  tRecord a = add("a");
  a.name = "rewritten";
  bringUp();
  EXPECT_TRUE(takeJournal().starts_with("a initialize"));
  runtime->unreserve(status);
  takeJournal();
  runtime->reserve(status);  // the first supervisor has spoilt its own copy only
  EXPECT_TRUE(takeJournal().starts_with("a initialize"));

  for (const char* name : {"second", "third"}) {
    a.name = name;
    list->updatePrimitive(a, eEnvironment::hostProcess, 0, status);
  }
  apply();
  EXPECT_EQ(takeJournal(), "a becomes second, second becomes third");
  runtime->unreserve(status);
  takeJournal();
  bringUp();
  EXPECT_TRUE(takeJournal().starts_with("third initialize"));

  a.setRuntimePrimitiveID(runtime->reservePrimitiveID(status));
  list->updatePrimitive(a, eEnvironment::hostProcess, 1, status);  // never added
  apply();
  EXPECT_EQ(takeCode(), code::notFound);
}

TEST_F(Runtime, ChangesWhileProgrammed) {
  const u32 a = add("a").getRuntimePrimitiveID();
  add("b");
  bringUp();
  takeJournal();
  const u32 c = add("c").getRuntimePrimitiveID();
  list->removePrimitive(a, eEnvironment::hostProcess, status);
  list->removePrimitive(a, eEnvironment::hostProcess, status);  // gone already
  apply();
  EXPECT_EQ(state(), 4);
  EXPECT_EQ(takeJournal(), "a unwind, a unprogram, a release, a unresolve, a destroy");
  runtime->reserve(status);
  EXPECT_EQ(state(), 2);
  runtime->program(status);
  EXPECT_EQ(takeJournal(), "c initialize, c resolve, c acquire, c program");
  EXPECT_EQ(runtime->find(a, status), nullptr);
  EXPECT_NE(runtime->find(c, status), nullptr);
  runtime->releasePrimitiveID(c, status);
  EXPECT_EQ(runtime->find(c, status), nullptr);
  EXPECT_EQ(status.code, 0);
}

TEST_F(Runtime, EndsAListAtTheFirstErrorButNeverAStop) {
  const u32 a = add("a").getRuntimePrimitiveID(), b = add("b").getRuntimePrimitiveID();
  bringUp();
  takeJournal();
  tRecorder::failing = "a 1";
  runtime->run({{b, 1}, {a, 1}, {b, 2}}, status);
  EXPECT_EQ(takeCode(), -1);
  EXPECT_EQ(takeJournal(), "b 1, a 1");
  tRecorder::failing = "a 3";
  runtime->run({{a, 3}, {a + 100, 4}, {b, 3}, {b, action::timingStop}, {b, 4}}, status);
  EXPECT_EQ(takeCode(), -1);
  EXPECT_EQ(takeJournal(), "a 3, b 3, b 4101, b 4");
}

TEST_F(Runtime, StartsAnewAfterItsModuleWasUnplugged) {
  const auto module = std::make_shared<tPluggedModule>();
  modules::plugIn(module);
  add("a", "test::tRecorder", module->id);
  bringUp();
  modules::unplug(Guid::parse("22"));
  EXPECT_EQ(state(), 4);
  modules::unplug(module->id);
  EXPECT_EQ(state(), -1);
  modules::plugIn(module);
  EXPECT_EQ(state(), -1);  // its supervisors have lost their hardware all the same
  takeJournal();
  apply();
  EXPECT_EQ(state(), 1);
  EXPECT_TRUE(takeJournal().ends_with("a destroy"));
  bringUp();
  EXPECT_EQ(state(), 4);
  modules::unplug(module->id);
  EXPECT_EQ(state(), -1);
  runtime->unreserve(status);
  EXPECT_EQ(state(), 1);
  EXPECT_EQ(status.code, 0);
}

TEST_F(Runtime, OffersTheSoftwareActionStream) {
  struct tAsker : tRecorder {
    void initialize(const nQXMRL100::iPrimitiveSettings*, nQXMRL100::iRuntimeEnvironment& environment,
                    Status& s) override {
      auto* stream = interfaceOf<nQXMRL110::iSoftwareActionStreamWritable>(environment, s);
      ASSERT_NE(stream, nullptr);
      stream->notify(nQXMRL110::tSoftwareActionForIsDoneEvent(), s);
      stream->notify(nQXMRL110::tSoftwareAction(), s);
      EXPECT_EQ(dynamic_cast<nQXMRL110::tSoftwareActionStream&>(*stream).getDoneCount(), 1u);
      EXPECT_EQ(interfaceOf<nQXMRL100::iPrimitiveSupervisor>(environment, s), nullptr);
    }
  };
  const nQXORB100::tClassImplementation asker = registered<tAsker>("test::tAsker");
  add("a", "test::tAsker");
  bringUp();
  runtime->unreserve(status);
  EXPECT_EQ(status.code, 0);
}

TEST_F(Runtime, TakesAbortsFromAnyThread) {
  std::atomic<bool> done = false;
  std::thread aborter([&] {
    Status own;
    while (!done) runtime->abort(own);
    EXPECT_EQ(own.code, 0);
  });
  for (int i = 0; i < 50; ++i) {
    const u32 id = add("a").getRuntimePrimitiveID();
    bringUp();
    runtime->releasePrimitiveID(id, status);
  }
  done = true;
  aborter.join();
  EXPECT_EQ(status.code, 0);
}
}  // namespace
