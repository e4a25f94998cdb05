// Routes between terminals.
#include "platform/qxmru2u/routing.h"

#include <gtest/gtest.h>

#include "platform/names.h"
#include "platform/zcs/store.h"

using namespace nQXMRU220;

namespace {
struct tManager : iPrimitiveSettingsManager {  // keeps the records where a runtime can take them
  Status dropped;
  nQXMRL110::iRuntime* runtime;
  nQXMRL100::iRuntimeSpecificationChangeList* list;
  tManager()
      : runtime(nQXMRL110::tRuntimeFactory::createRuntime(dropped)),
        list(nQXMRL100::tRuntimeSpecificationChangeListFactory::createChangeList(dropped)) {}
  ~tManager() override {
    nQXMRL110::tRuntimeFactory::destroyRuntime(runtime, dropped);
    nQXMRL100::tRuntimeSpecificationChangeListFactory::destroyChangeList(list, dropped);
  }
  u32 isRemote(Status&) override { return 0; }
  Wide& getHostName(Wide& out, Status&) override { return out; }
  u32 reservePrimitiveID(Status& status) override { return runtime->reservePrimitiveID(status); }
  void releasePrimitiveID(u32 id, Status& status) override { runtime->releasePrimitiveID(id, status); }
  void addPrimitive(const Record& record, std::string_view supervisor, const Env& where, Status& status) override {
    list->addPrimitive(record, supervisor, where, status);
  }
  void removePrimitive(u32 id, const Env& where, Status& status) override { list->removePrimitive(id, where, status); }
  void updatePrimitive(const Record& record, const Env& where, u32 changed, Status& status) override {
    list->updatePrimitive(record, where, changed, status);
  }
};
const Guid kFirst{{1, 1}}, kSecond{{1, 2}}, kClass{{1, 3}};
}  // namespace

TEST(Routes, RecordLivesFromCompileToRelease) {
  Status status;
  tManager manager;
  tRouteSpecifier route(status);
  route.initialize(&manager, status);
  route.setDefaultDevice(kFirst, status);
  route.setSource(u"PFI0", status);
  route.setDestinations({u"te0/StartTrigger", u"PXI_Trig0"}, status);
  EXPECT_EQ(route.expectsControlOperations(status), 0u);
  EXPECT_EQ(route.getCommitControlOperation(status).primitiveID, 0xFFFFFFFF);

  route.compile(status);
  const Op commit = route.getCommitControlOperation(status), uncommit = route.getUncommitControlOperation(status);
  EXPECT_EQ(commit.action, action::commit);
  EXPECT_EQ(uncommit.action, action::uncommit);
  route.setSignalModifiers(modifier::inverted, status);
  route.compile(status);
  EXPECT_EQ(route.getCommitControlOperation(status).primitiveID, commit.primitiveID);

  manager.runtime->applyChangeList(*manager.list, status);
  manager.runtime->reserve(status);
  manager.runtime->program(status);
  manager.runtime->run({commit}, status);
  ASSERT_EQ(getRoutes().size(), 2u);
  EXPECT_EQ(getRoutes()[1].source, u"PFI0");
  EXPECT_EQ(getRoutes()[1].destination, u"PXI_Trig0");
  EXPECT_TRUE(getRoutes()[1].isInverted);
  manager.runtime->run({uncommit}, status);
  EXPECT_TRUE(getRoutes().empty());
  EXPECT_EQ(status.code, 0);

  route.release(status);
  EXPECT_EQ(route.expectsUncommitControlOperation(status), 0u);
  EXPECT_EQ(manager.runtime->find(commit.primitiveID, status), nullptr);
  EXPECT_EQ(status.code, 0);
}

namespace {
struct tTerminals : testing::Test {
  tTerminals() {
    store.write(kFirst, {.classID = kClass, .name = u"Dev1"});
    store.write(kSecond, {.classID = kClass, .name = u"Dev2"});
    utilities = tTerminalUtilitiesFactory::createTerminalUtilities(0, u"", status);
  }
  ~tTerminals() override {
    tTerminalUtilitiesFactory::destroyTerminalUtilities(utilities, status);
    store.remove(kFirst), store.remove(kSecond);
  }
  zcs::tStore& store = zcs::tStore::open();
  Status status;
  iTerminalUtilities* utilities;
};
}  // namespace

TEST_F(tTerminals, FullNames) {
  const struct {
    Wide terminal, full;
  } cases[]{
      {u"PFI0", u"/Dev1/PFI0"}, {u"/Dev2/PFI0", u"/Dev2/PFI0"},     {u"", u""},
      {u"none", u"none"},       {u"OnboardClock", u"OnboardClock"}, {u"?/SampleClock", u"/Dev1/?/SampleClock"},
  };
  for (const auto& [terminal, full] : cases) {
    Wide found;
    utilities->getFullName(terminal, kFirst, found, status);
    EXPECT_EQ(found, full);
  }
  EXPECT_EQ(utilities->isSameTerminal(u"pfi0", u"/DEV1/PFI0", kFirst, status), 1u);
  EXPECT_EQ(utilities->isSameTerminal(u"PFI0", u"/Dev2/PFI0", kFirst, status), 0u);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tTerminals, Owners) {
  const struct {
    Wide terminal;
    bool hasDefault;  // the question of a terminal on a known device, else of a full name
    Guid owner;
    std::string localName;
  } cases[]{
      {u"/dev2/te0/SampleClock", true, kSecond, "te0/SampleClock"},
      {u"PFI0", true, kFirst, "PFI0"},
      {u"/Dev9/PFI0", true, {}, ""},
      {u"/Dev2/PFI0", false, kSecond, "PFI0"},
      {u"PFI0", false, {}, ""},
      {u"PXI_Trig0", false, {}, ""},
      {u"/PFI0", false, {}, ""},
  };
  for (const auto& [terminal, hasDefault, owner, localName] : cases) {
    SCOPED_TRACE(testing::PrintToString(terminal));
    Status own;
    Guid found;
    std::string name;
    if (hasDefault)
      utilities->resolve(terminal, kFirst, found, name, own);
    else
      utilities->resolveOwner(terminal, found, name, own);
    EXPECT_EQ(found, owner);
    EXPECT_EQ(name, localName);
    EXPECT_EQ(own.code, owner.isZero() ? code::terminalOwnerUnknown : 0);
  }
}

TEST_F(tTerminals, Numbers) {
  const u32& pfi = utilities->getTerminalID(kFirst, "PFI0", status);
  const u32 clock = utilities->getTerminalID(kFirst, "SampleClock", status);
  EXPECT_NE(pfi, clock);
  EXPECT_NE(pfi, utilities->getTerminalID(kSecond, "PFI0", status));
  EXPECT_EQ(pfi, utilities->getTerminalID(kFirst, "pfi0", status));
  EXPECT_EQ(utilities->hasRoutingAttribute(kFirst, pfi, "FilterableUserTerminal", status), 1u);
  EXPECT_EQ(utilities->hasRoutingAttribute(kFirst, clock, "FilterableUserTerminal", status), 0u);
  EXPECT_EQ(utilities->hasRoutingAttribute(kFirst, 0xFFFFFFFF, "FilterableUserTerminal", status), 0u);
}
