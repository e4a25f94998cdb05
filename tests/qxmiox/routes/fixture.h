#pragma once
// Routes and triggers of "Dev1", for which a test plays timing expert and router.
#include <gtest/gtest.h>

#include <numeric>

#include "platform/zcs/store.h"
#include "qxmiox/routes/routeExpert.h"

using namespace nOSTRAX100;

struct tRouter : nQXMRU220::iPrimitiveSettingsManager {
  std::map<u32, nQXMRU220::tRouteSettings> routes;  // those that stand
  u32 next = 1;

  u32 isRemote(Status&) override { return 0; }
  Wide& getHostName(Wide& out, Status&) override { return out; }
  u32 reservePrimitiveID(Status&) override { return next++; }
  void releasePrimitiveID(u32, Status&) override {}
  void addPrimitive(const Record& record, std::string_view, const Env& where, Status& status) override {
    updatePrimitive(record, where, 0, status);
  }
  void removePrimitive(u32 id, const Env&, Status&) override { routes.erase(id); }
  void updatePrimitive(const Record& record, const Env&, u32, Status&) override {
    routes[record.getRuntimePrimitiveID()] = dynamic_cast<const nQXMRU220::tRouteSettings&>(record);
  }

  Wide describe(const Wide& destination) const {  // "PFI0", or "!PFI0" for an inverted one; "" without a route
    for (const auto& [id, route] : routes) {
      if (route.destinations == std::vector{destination}) return (route.modifiers ? u"!" : u"") + route.source;
    }
    return {};
  }
};

struct tOperationList : iItemAdder<Op> {
  std::vector<Op> all;
  void addItem(Op item, Status&) override { all.push_back(item); }
};

struct tRouteTest : testing::Test {
  static constexpr Guid kDevice{{1, 2}};
  Status status, dropped;
  tRouter router;
  tMRURouteSpecifierStrategyParamBlock block;
  tMIOAttributeMap map;
  std::vector<i32> ids = std::vector<i32>(13000);
  nQXMRU220::iTerminalUtilities* terminals =
      nQXMRU220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, dropped);
  tRouteContext context{&router, terminals, kDevice, &block, &map};

  tRouteTest() {
    zcs::tStore::open().write(kDevice, {.classID = {{1, 3}}, .name = u"Dev1"});
    std::iota(ids.begin(), ids.end(), 0);
    map.initialize(nullptr, ids);
  }
  ~tRouteTest() override {
    nQXMRU220::tTerminalUtilitiesFactory::destroyTerminalUtilities(terminals, dropped);
    zcs::tStore::open().remove(kDevice);
  }
};
