/*
 * Lets timing code run against a plugged module while the test answers for the task. tTask logs
 * each control operation and replies with values the test has put into its fields; routes are
 * looked up among the stored records. tClockBench keeps the module plugged for its own lifetime,
 * and a derived bench supplies find(), through which at(), set() and reset() reach the attributes.
 */
#pragma once
// The clocks of a plugged module, for which a test plays the task.
#include "platform/module/module.h"
#include "qxmiox/timing/timingExpert.h"
#include "tests/qxmiox/transfer/fixture.h"
#include "tests/report.h"

struct tTask : tStore {
  std::vector<std::pair<u32, u32>> sent;  // control operations with what they carry
  i32 result = 0;
  u32 answer = 1, isReady = 1, isRunning = 0;

  void control(const Op& operation, Block* in, Block* out, Status& status) override {
    u32 word = 0;
    if (in) read(*in, word, status.code);
    sent.push_back({operation.action, word});
    // The operation is already logged here, so a test can tell a refused operation from one that
    // was not sent.
    status.mergeCode(result);
    // The size of out picks the width: 2 bytes get the low 16 bits of answer, 4 bytes get all 32.
    if (out && out->getSize() == 2) write(*out, static_cast<u16>(answer), status.code);
    if (out && out->getSize() == 4) write(*out, answer, status.code);
  }
  u32 isRuntimeReady(Status&) override { return isReady; }
  u32 isLocked(Status&) override { return isRunning; }

  Wide getSourceOf(std::u16string_view destination) const {  // "!PFI0" for an inverted route; "" without a route
    for (const auto& [id, entry] : records) {
      const auto* route = dynamic_cast<const nQXMRU220::tRouteSettings*>(entry.record.get());
      // Matches only a route with this single destination; one that leads to several is passed
      // over.
      if (route && route->destinations == std::vector{Wide(destination)}) {
        return (route->modifiers ? u"!" : u"") + route->source;
      }
    }
    return {};
  }
};

struct tOperations : iItemAdder<Op> {
  std::vector<Op> all;
  void addItem(Op item, Status&) override { all.push_back(item); }
};

struct tClockBench {
  explicit tClockBench(std::string_view model = "PXIe-R812", bool isSimulated = false)
      : module(std::make_shared<modules::tModule>(model, u"Dev1")),
        caps(*nOSTRALP100::tCapsList::findCapsByName(model, status)) {
    module->isSimulated = isSimulated;
    modules::plugIn(module);
    nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), configuration);
  }
  virtual ~tClockBench() { modules::unplug(module->getGUID()); }

  virtual iAttribute* find(i32 id) = 0;
  template <class T>
  tAttribute<T>& at(i32 id) {
    return dynamic_cast<tAttribute<T>&>(*find(id));
  }
  template <class T>
  void set(i32 id, const T& value) {  // as the user
    Status own;
    at<T>(id).setValue(kUser, value, own);
    EXPECT_EQ(own.code, 0) << id;
  }
  void setName(i32 id, const char16_t* name) { set(id, Name(name)); }
  template <class T>
  void reset(i32 id) {
    at<T>(id).resetToDefault(status);
  }

  // Must stay ahead of caps and terminals: members are built in the order of declaration, and both
  // initialisers use status.
  Status status;
  std::shared_ptr<modules::tModule> module;
  const nOSTRALP100::tDeviceCaps& caps;
  nQXMHWCF100::tDeviceObjectRef configuration;
  tTask task;
  std::unique_ptr<nQXMRU220::iTerminalUtilities> terminals{
      nQXMRU220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status)};
};
