// How the host reaches the attributes of a task over several modules, and the strategy behind them.
#include "platform/qxmdbgu/create.h"
#include "tests/families/measurement.h"

using namespace nQXMAS100;
using nQXORB100::classOf;

namespace {
struct tPair : tMeasurement {
  tPair() : tMeasurement("PXIe-R572", true) {
    add(u"ai0");
    addModule("PXIe-R812", u"ai0:1");
    setClock(1000, 100);
  }
  template <class T>
  T& get() {
    return dynamic_cast<T&>(*task->getInterface(classOf<T>(), status));
  }
};
using tList = std::vector<iAttribute*>;
}  // namespace

TEST(AttributesOfSeveralModules, AreThoseOfTheTaskOfEachOrOfTheMaster) {
  tPair pair;
  tList list;
  Status& status = pair.status;
  auto& timing = pair.get<iMultiDeviceTimingExpert>();
  timing.getTimingAttributePtrList(attribute::sampleClockRate, list, status);
  ASSERT_EQ(list.size(), 1u);  // one rate for all
  EXPECT_EQ(timing.getTriggerMasterTimingAttributeWithContext(attribute::sampleClockRate, u"x", status), list[0]);
  timing.getTimingAttributePtrList(attribute::sampleMode, list, status);
  ASSERT_EQ(list.size(), 2u);
  EXPECT_EQ(timing.getClockMasterTimingAttribute(attribute::sampleMode, status), list[0]);
  EXPECT_EQ(timing.getTriggerMasterTimingAttribute(attribute::sampleMode, status), list[0]);
  timing.getTimingAttributePtrListWithContext(attribute::sampleMode, {}, list, status);
  EXPECT_EQ(list.size(), 2u);

  auto& devices = pair.get<iMultiDeviceDeviceAttributeAccessor>();
  auto& buffers = pair.get<iMultiDeviceBufferAttributeAccessor>();
  devices.getDeviceAttributePtrList(attribute::inputBufferSize, list, status);
  const tList sizes = list;
  EXPECT_EQ(sizes.size(), 2u);
  buffers.getBufferAttributePtrList(attribute::inputBufferSize, {}, list, status);
  EXPECT_EQ(list, sizes);
  EXPECT_EQ(buffers.getClockMasterBufferAttribute(attribute::inputBufferSize, {}, status), sizes[0]);
  ASSERT_EQ(describe(status), "0");
}

TEST(AttributesOfSeveralModules, AreRefusedWhereNoneFits) {
  tPair pair;
  auto& timing = pair.get<iMultiDeviceTimingExpert>();
  auto& devices = pair.get<iMultiDeviceDeviceAttributeAccessor>();
  auto& buffers = pair.get<iMultiDeviceBufferAttributeAccessor>();
  tList list{nullptr};
  const auto expect = [&](const std::string& told, const auto& ask) {
    Status status;
    ask(status);
    EXPECT_EQ(describe(status), told);
  };
  expect(reported(code::contextNotSupported, {{report::attribute, attribute::sampleMode}}),
         [&](Status& s) { timing.getTimingAttributePtrListWithContext(attribute::sampleMode, u"ai0", list, s); });
  EXPECT_TRUE(list.empty());
  // The second module has no sync pulse.
  expect(reported(code::attributeNotAvailable, {{report::attribute, attribute::syncPulseSource}}),
         [&](Status& s) { timing.getTimingAttributePtrList(attribute::syncPulseSource, list, s); });
  EXPECT_TRUE(list.empty());
  expect(reported(code::attributeNotAvailable, {{report::attribute, attribute::sampleClockRate}}),
         [&](Status& s) { devices.getDeviceAttributePtrList(attribute::sampleClockRate, list, s); });
  expect(reported(code::attributeNotAvailable, {{report::attribute, attribute::sampleClockRate}}),
         [&](Status& s) { devices.getAvailableDeviceAttributePtrList(attribute::sampleClockRate, list, s); });
  expect(reported(code::attributeNotAvailable,
                  {{report::attribute, attribute::inputBufferSize}, {report::context, "ai0"}}),
         [&](Status& s) { buffers.getClockMasterBufferAttribute(attribute::inputBufferSize, u"ai0", s); });
  Status status;
  pair.get<iBufferAttributeAccessor>().getBufferAttribute(attribute::inputBufferSize, {}, status);
  EXPECT_EQ(status.code, code::bufferAttributePerDevice);
}

TEST(SynchronizationStrategy, IsUsableFromTheFirstLookToItsRelease) {
  tPair pair;
  ASSERT_EQ(pair.verify(), "0");
  Status status;
  const auto strategy = createAs<iSynchronizationStrategy>("nOSTRAX100::tResamplingMasterSlaveDSASyncStrategy", status);
  strategy->initialize(pair.task, status);

  std::vector<iControlOperation*> none;
  nQXMETL100::tVectorItemAdder<iControlOperation*> adder(none);
  Status early;  // no master is chosen yet
  strategy->addControlOperations(adder, adder, adder, adder, early);
  EXPECT_EQ(early.code, code::internalInconsistency);
  EXPECT_TRUE(none.empty());
  Status earlier;
  strategy->commit(earlier);
  EXPECT_EQ(earlier.code, code::internalInconsistency);

  strategy->verify(status);  // looks by itself whether the modules fit together
  EXPECT_EQ(describe(status), "0");
  std::vector<const nQXMSEL200::tTerminal*> terminals;
  nQXMETL100::tVectorItemAdder<const nQXMSEL200::tTerminal*> streams(terminals);
  u32 flag = 0;
  interfaceOf<nQXMSEL200::iTerminalProviderExpert>(pair.getDeviceExpert(), status)->addTerminals(streams, flag, status);
  EXPECT_EQ(strategy->getMasterPrimitiveID(status), terminals.at(0)->getPrimitiveID());

  const auto exported = [&] {
    std::vector<std::byte> bytes;
    nQXORB100::tArrayObjectWriter writer(bytes);
    strategy->exportUserDesiredValues(writer, status);
    return bytes.size();
  };
  const size_t ofMaster = exported();
  tList rate;
  auto* timing =
      dynamic_cast<iMultiDeviceTimingExpert*>(strategy->getInterface(classOf<iMultiDeviceTimingExpert>(), status));
  timing->getTimingAttributePtrList(attribute::sampleClockRate, rate, status);
  dynamic_cast<nQXMEL200::tAttribute<f64>&>(*rate.at(0)).setValue(nQXMEL200::kUser, 500, status);
  EXPECT_EQ(exported(), ofMaster + sizeof(i32) + sizeof(f64));
  strategy->release(status);
  EXPECT_EQ(exported(), 0u);
  EXPECT_EQ(describe(status), "0");
}
