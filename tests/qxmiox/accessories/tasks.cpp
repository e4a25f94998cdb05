// Measurements through a terminal block.
#include <gtest/gtest.h>

#include <algorithm>

#include "families/vondra/settings.h"
#include "foundation/taskAttributes.h"
#include "platform/module/module.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxvdxfu/task.h"
#include "qxmior/accessories/accessoryScan.h"
#include "qxmiox/triggers/analogTriggerSettingsStrategy.h"
#include "registration/terminalNames.h"
#include "tests/families/measurement.h"
#include "tests/families/outputs.h"
#include "tests/qxmior/accessories/images.h"

namespace {
using namespace nQXMSAI100;
constexpr std::string_view kIsolated = "PXIe QV 8-chan chan-to-chan isolation";

// With the same scaling for all eight channels. It stands in the memory alone: this block passes on what it gets.
Bytes blockFor(const Bytes& entry, u16 product = accessory::tbR812) {
  Bytes entries;
  for (int i = 0; i < 8; ++i) entries = entries + entry;
  const auto list = scalingList(8, entries);
  return modules::accessoryImage(1, product, 5, "TB", kIsolated, {&list, 1});
}

struct tBehindTerminalBlock : testing::Test {
  std::shared_ptr<modules::tModule> module;
  std::unique_ptr<nQXMRL120::tDeviceHost> host;
  Status status;
  tTask* task = nullptr;

  void plugIn(const Bytes& accessory) {
    module = std::make_shared<modules::tModule>("PXIe-R812", u"Dev1");
    module->setAccessory(accessory);
    module->bench.terminals[u"ai1"].dc = 2;
    start();
  }
  void start() {
    modules::plugIn(module);
    host = std::make_unique<nQXMRL120::tDeviceHost>(module->getGUID(), status);  // brings its calibration constants
    MAPICreateTask(task, {}, {}, {}, nullptr, {}, status);
    ASSERT_EQ(status.code, 0);
  }
  void unplug() {
    Status end;
    MAPIDestroyTask(std::exchange(task, nullptr), nullptr, end);
    EXPECT_EQ(end.code, 0);
    host.reset();
    if (module) modules::unplug(module->getGUID());
  }
  ~tBehindTerminalBlock() override { unplug(); }
  void addChannel(const Wide& name = u"Dev1/ai1", i32 type = value::voltage) {
    std::vector<Wide> created;
    MAPICreateChannel(*task, {}, name, type, value::analogInput, 0, {}, created, status);
  }
  void limit(f64 minimum, f64 maximum) {
    setChannelAttribute(*task, attribute::inputMinimum, minimum, status);
    setChannelAttribute(*task, attribute::inputMaximum, maximum, status);
  }
  f64 read() {
    f64 sample = 0;
    u64 count = 0;
    if (status.isFatal()) return 0;
    nQXMSRL100::tNoninterleavedInputScalingStrategy strategy(&sample, 1);
    task->getReader()->read(1, 1, strategy, count, 0, status);
    return sample;
  }
  template <class T>
  T get(i32 id) {  // of the channel
    AttributeList found;
    getChannelAttributeList(*task, id, {}, found, status);
    const auto* typed = found.empty() ? nullptr : dynamic_cast<nQXMEL200::tAttribute<T>*>(found[0]);
    if (typed) return typed->coerced;
    ADD_FAILURE() << "no attribute " << id;
    return {};
  }
};
}  // namespace

TEST_F(tBehindTerminalBlock, ReadsInItsUnit) {
  const struct {
    const char* name;
    Bytes accessory;
    f64 expected, low, high;  // limits that reach the end of the module's range
  } cases[] = {
      {"none", {}, 2, -10, 10},
      {"linear", blockFor(linear(0, 30, -300, 300)), 60, -300, 300},
      {"stated the other way", blockFor(linear(0, 0.5, -20, 20, 1)), 4, -20, 20},
      {"reversing", blockFor(linear(1, -30, -299, 301)), -59, -299, 301},
      {"without a scale", blockFor(bytesOf(u8{0}, u8{0}, u8{0})), 2, -10, 10},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    plugIn(test.accessory);
    addChannel();
    limit(test.low, test.high);
    EXPECT_NEAR(read(), test.expected, 0.05);
    EXPECT_NEAR(get<f64>(attribute::inputMinimum), test.low, 1e-6);
    EXPECT_NEAR(get<f64>(attribute::inputMaximum), test.high, 1e-6);
    EXPECT_EQ(status.code, 0);
    limit(test.low * 1.1, test.high * 1.1);
    read();
    EXPECT_LT(std::exchange(status, {}).code, 0);
    limit(test.high, test.low);
    read();
    EXPECT_EQ(describe(std::exchange(status, {})),
              reported(code::limitsReversed, {{report::attribute, attribute::inputMinimum},
                                              {report::value, test.high},
                                              {report::attribute, attribute::inputMaximum},
                                              {report::value, test.low},
                                              {report::channel, "Dev1/ai1"}}));
    unplug();
  }
}

// Limits that nobody has set, or no longer, leave the channel all that the module reaches.
TEST_F(tBehindTerminalBlock, ForgetsItsLimits) {
  for (const f64 slope : {1.0, -1.0}) {
    SCOPED_TRACE(slope);
    plugIn(blockFor(linear(20, static_cast<f32>(slope), 8, 32)));
    addChannel();
    EXPECT_NEAR(read(), 20 + 2 * slope, 0.05);
    const f64 low = get<f64>(attribute::inputMinimum), high = get<f64>(attribute::inputMaximum);
    EXPECT_NEAR(high - low, 20, 1);
    limit(19, 21);
    read();
    EXPECT_NEAR(get<f64>(attribute::inputMaximum), 21, 0.1);
    for (const i32 id : {attribute::inputMinimum, attribute::inputMaximum}) {
      AttributeList found;
      getChannelAttributeList(*task, id, {}, found, status);
      dynamic_cast<nQXMEL200::tAttribute<f64>&>(*found.at(0)).resetToDefault(status);
    }
    setAttributeStateNotVerified(*task, status);
    read();
    EXPECT_EQ(get<f64>(attribute::inputMinimum), low);
    EXPECT_EQ(get<f64>(attribute::inputMaximum), high);
    EXPECT_EQ(status.code, 0);
    unplug();
  }
}

// It takes one of the module's ranges, so the module's own limits lie outside. The store remembers it when it is gone.
TEST_F(tBehindTerminalBlock, LeavesTheRangeThatItCanUse) {
  const Name rangesOfBlock = u"nOSTRAX100::nVondraTBR812CChan::tSensorChannelARI";
  plugIn(modules::accessoryImage(accessory::tbR812C));
  EXPECT_EQ(nOSTRA100::runAccessoryScan(module->getGUID(), "", status), 1u);
  module->bench.terminals[u"ai1"].dc = 0.01;
  addChannel();
  EXPECT_EQ(get<Name>(attribute::rangeInitializerClass), rangesOfBlock);
  setChannelAttribute(*task, attribute::inputMeasurementType, value::current, status);
  EXPECT_NEAR(read(), 0.01, 1e-6);
  EXPECT_NEAR(get<f64>(attribute::inputMaximum), 0.02, 1e-6);
  setChannelAttribute(*task, attribute::inputMaximum, 0.015, status);
  EXPECT_NEAR(read(), 0.01, 1e-6);
  EXPECT_EQ(status.code, 0);

  AttributeList found;
  getChannelAttributeList(*task, attribute::rangeInitializerClass, {}, found, status);
  dynamic_cast<nQXMEL200::tAttribute<Name>&>(*found.at(0)).resetToDefault(status);
  EXPECT_EQ(get<Name>(attribute::rangeInitializerClass), u"");

  unplug();
  module->setAccessory({});
  module->bench.terminals[u"ai1"].dc = 2;
  start();
  addChannel();
  EXPECT_NEAR(read(), 2, 0.05);
  EXPECT_EQ(status.code, 0);
}

// What a channel begins with is not its default, to which the user can go back.
TEST(SensorRanges, BelongToTheChannelAndNotToItsDefault) {
  const struct {
    std::string_view model, family;
    u16 block;
    i32 measured;
    Name ranges;
  } cases[] = {{"PXIe-R814", "PXIe QV 32-chan AI Current", accessory::tbR814C, value::current,
                u"nOSTRAX100::nLumikTBR814CChan::tSensorChannelARI"},
               {"PXIe-R594", "", 0, value::voltage, u"nOSTRAX100::nPXIeR594SensorChan::tSensorChannelARI"}};
  for (const auto& [model, family, block, measured, ranges] : cases) {
    SCOPED_TRACE(model);
    tMeasurement task(model);
    if (block) task.module->setAccessory(modules::accessoryImage(1, block, 5, "TB", family));
    const nQXMRL120::tDeviceHost host(task.module->getGUID(), task.status);
    task.add(u"ai0", measured);
    EXPECT_EQ(task.verify(), "0");
    EXPECT_EQ(task.get<Name>(attribute::rangeInitializerClass), ranges);
    AttributeList found;
    getChannelAttributeList(*task.task, attribute::rangeInitializerClass, {}, found, task.status);
    EXPECT_EQ(dynamic_cast<nQXMEL200::tAttribute<Name>&>(*found.at(0)).defaultValue, u"");
  }
}

// Inside the module there is no terminal block in the way.
TEST_F(tBehindTerminalBlock, DoesNotScaleInternalSignals) {
  plugIn(blockFor(linear(1, -30, -299, 301)));
  addChannel();
  limit(-299, 301);
  EXPECT_NEAR(read(), -59, 0.05);
  setChannelAttribute(*task, attribute::inputSource, Name(internalChannel::aigndVsAignd), status);
  limit(-1, 10);
  EXPECT_NEAR(read(), 0, 0.05);
  setChannelAttribute(*task, attribute::inputSource, Name(internalChannel::external), status);
  limit(-299, 301);
  EXPECT_NEAR(read(), -59, 0.05);
  EXPECT_EQ(status.code, 0);
}

// Bridge modules lead a channel to their ground when its coupling asks for it.
TEST(TerminalBlockOfBridges, ScalesAllButTheGround) {
  constexpr struct {
    std::string_view model, family;
    u16 block;
    i32 measured;
  } cases[] = {{"PXIe-R845", "PXIe QV 8-chan bridge", accessory::tbR845, value::bridge},
               {"PXIe-R846", "PXIe QV 8-chan bridge", accessory::tbR845, value::bridge},
               {"PXIe-R853", "PXIe QV 8-chan universal bridge", accessory::tbR853, value::voltage}};
  for (const auto& [model, family, block, measured] : cases) {
    SCOPED_TRACE(model);
    tMeasurement task(model);
    const auto scales = scalingList(1, linear(1, 2, -20, 20));
    task.module->setAccessory(modules::accessoryImage(1, block, 5, "TB", family, {&scales, 1}));
    const nQXMRL120::tDeviceHost host(task.module->getGUID(), task.status);
    task.module->bench.terminals[u"ai0"].dc = 0.05;
    task.add(u"ai0", measured);
    if (measured == value::voltage) task.set(attribute::inputMaximum, 15.0);  // 7 V at the module
    const f64 scaled = task.read(1)[0][0];
    for (const auto& [coupling, expected] : {std::pair{value::ground, 0.0}, {value::dc, scaled}}) {
      task.set(attribute::coupling, coupling);
      EXPECT_NEAR(task.read(1)[0][0], expected, 1e-5) << coupling;
      setAttributeStateNotVerified(*task.task, task.status);
      EXPECT_NEAR(task.read(1)[0][0], expected, 1e-5) << coupling;
    }
  }
}

// A scale that reverses the order turns the edge round, too.
TEST_F(tBehindTerminalBlock, TriggersInItsUnit) {
  using tChannelAttribute = nQXMEL200::tAttribute<Name, nQXMEL200::tChannelNameAttributeSerializationStrategy>;
  plugIn(blockFor(linear(6, -30, -294, 306)));
  addChannel();
  setTimingAttribute(*task, attribute::sampleTimingType, value::sampleClock, status);
  setTimingAttribute(*task, attribute::referenceTriggerType, value::analogEdge, status);
  setTimingAttribute(*task, attribute::referenceTriggerSlope, value::rising, status);
  setTimingAttribute(*task, attribute::referenceTriggerLevel, 66.0, status);
  AttributeList source;
  getTimingAttributePtrList(*task, {}, attribute::referenceTriggerAnalogSource, source, status);
  dynamic_cast<tChannelAttribute&>(*source.at(0)).setValueAndCommit(nQXMEL200::kUser, u"Dev1/ai1", status);
  task->commit(status);
  ASSERT_EQ(status.code, 0);
  const auto isRecord = [](const modules::tTraffic& one) {
    return one.number == 0 && one.receiver.find("VondraChannelInterfaceSettings") != one.receiver.npos;
  };
  const auto sent = std::ranges::find_if(module->traffic, isRecord);
  ASSERT_NE(sent, module->traffic.end());
  nQXORB100::tArrayObjectReader reader(sent->input);
  nOSTRA100::tVondraChannelInterfaceSettings record;
  record.readExternal(reader, status.code);
  EXPECT_EQ(record.trigger.mode, static_cast<i32>(nOSTRAX100::eAnalogTriggerMode::below));
  EXPECT_NEAR(record.trigger.firstCode, -2 / 20.0 * 65534, 1);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tBehindTerminalBlock, NamesItsTerminals) {
  for (const i32 type : {value::voltage, value::resistance}) {
    SCOPED_TRACE(type);
    plugIn(blockFor(linear(0, 30, -300, 300)));
    addChannel(u"Dev1/ai1", type);
    EXPECT_EQ(get<Name>(attribute::accessoryName), u"TB-R812");
    EXPECT_EQ(get<Name>(attribute::positiveInputTerminal), u"AI1+");
    EXPECT_EQ(get<Name>(attribute::negativeInputTerminal), u"AI1-");
    EXPECT_EQ(get<Name>(attribute::quarterBridgeTerminal), u"");
    EXPECT_TRUE(get<std::vector<Name>>(attribute::shuntCalibrationTerminals).empty());
    EXPECT_EQ(status.code, 0);
    unplug();
  }
}

TEST(TerminalBlockOfResistances, NamesTheTerminalsThatAreInUse) {
  tMeasurement resistance("PXIe-R872");
  const auto& block = nOSTRALP100::lookupAccessoryByProductType(u"TB-R872");
  resistance.module->setAccessory(
      modules::accessoryImage(1, static_cast<u16>(block.productID), 5, "TB", block.description));
  resistance.add(u"ai3", value::resistance);
  for (const i32 wires : {4, 2, 4}) {
    resistance.set(attribute::resistanceConfiguration, wires);
    resistance.read(1);
    EXPECT_EQ(resistance.get<Name>(attribute::positiveInputTerminal), wires == 4 ? u"CH3 AI+" : u"") << wires;
    EXPECT_EQ(resistance.get<Name>(attribute::negativeInputTerminal), wires == 4 ? u"CH3 AI-" : u"") << wires;
  }
}

TEST_F(tBehindTerminalBlock, TellsWhetherItIsThere) {
  plugIn(blockFor(linear(0, 30, -300, 300)));
  module->answers[kRuntimeMsgAccessoryValue] = 7;
  addChannel();
  task->commit(status);
  std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
  task->getDeviceExperts(devices, status);
  ASSERT_EQ(status.code, 0);
  auto& state = dynamic_cast<nQXMEL200::tAttribute<u32>&>(*devices[0]->getAttribute(attribute::accessoryState, status));
  auto& names = dynamic_cast<nQXMEL200::tAttribute<std::vector<Name>>&>(
      *devices[0]->getAttribute(attribute::connectedAccessories, status));
  state._invokeRetrievalStrategy(status);
  EXPECT_EQ(state.coerced, 7u);
  names._invokeRetrievalStrategy(status);
  EXPECT_EQ(names.coerced, std::vector<Name>{u"Dev1"});
  EXPECT_EQ(status.code, 0);
  names._invokeRetrievalStrategy(status);  // the state is old by now
  EXPECT_EQ(status.code, code::flagNotRead);
  EXPECT_TRUE(names.coerced.empty());
}

TEST(TerminalBlockOfOutputs, AnswersUnderTheIdsOfOutputs) {
  using namespace attribute;
  tOutputTask output("PXIe-R838", false);
  const auto& block = nOSTRALP100::lookupAccessoryByProductType(u"TB-R838");
  output.module->setAccessory(
      modules::accessoryImage(1, static_cast<u16>(block.productID), 5, "TB", block.description));
  output.module->answers[kRuntimeMsgAccessoryValue] = 7;
  const nQXMRL120::tDeviceHost host(output.module->getGUID(), output.status);  // brings its calibration constants
  output.create(u"Dev1/ao0", 5);
  output.task->commit(output.status);
  ASSERT_EQ(output.status.code, 0);
  EXPECT_EQ(output.readFromDevice<u32>(outputAccessoryState), 7u);
  EXPECT_EQ(output.readFromDevice<std::vector<Name>>(outputConnectedAccessories), std::vector<Name>{u"Dev1"});
  EXPECT_EQ(output.findInDevice<u32>(accessoryState), nullptr);
  EXPECT_EQ(output.status.code, 0);
}

TEST_F(tBehindTerminalBlock, SimulatedDevicesTakeItFromTheStore) {
  plugIn(blockFor(linear(0, 1, 0, 0), accessory::tbR812B));
  EXPECT_EQ(nOSTRA100::runAccessoryScan(module->getGUID(), "", status), 1u);
  unplug();
  module->isSimulated = true;
  start();
  addChannel();
  limit(-300, 300);
  module->traffic.clear();
  EXPECT_NEAR(read(), 2, 0.05);
  EXPECT_EQ(status.code, 0);
  for (const auto& entry : module->traffic) EXPECT_NE(entry.receiver, "nOSTRA100::tAccSupervisor");
}

TEST_F(tBehindTerminalBlock, DamageLeavesNothingBehind) {
  Bytes damaged = blockFor(linear(0, 30, -300, 300));
  patch(damaged, 16, u8{9});
  const struct {
    Bytes accessory;
    i32 expected;
  } cases[] = {{damaged, code::accessoryDataInvalid},
               {modules::accessoryImage(1, accessory::tbR812B, 5, "", "other modules"), code::accessoryDataInvalid},
               {blockFor(linear(0, 0, 0, 0)), code::dataFormatInvalid},
               // Fewer entries than channels: the module has made the channel before the block refuses it.
               {modules::accessoryImage(1, accessory::tbR812B, 5, "", kIsolated,
                                        std::vector{scalingList(1, linear(0, 1, 0, 1))}),
                code::internalInconsistency}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    plugIn(test.accessory);
    for (int attempt = 0; attempt < 2; ++attempt) {
      addChannel();
      EXPECT_EQ(std::exchange(status, {}).code, test.expected);
    }
    unplug();
  }
  plugIn(modules::accessoryImage(1, accessory::tbR812, 5, "", kIsolated,
                                 std::vector{scalingList(1, linear(0, 30, -300, 300))}));
  addChannel(u"Dev1/ai0");
  for (int attempt = 0; attempt < 2; ++attempt) {  // the module does not keep the channel either
    addChannel();
    EXPECT_EQ(std::exchange(status, {}).code, code::internalInconsistency);
  }
  module->bench.terminals[u"ai0"].dc = 1;
  EXPECT_NEAR(read(), 30, 0.05);  // the other channel works on
  EXPECT_EQ(status.code, 0);
}
