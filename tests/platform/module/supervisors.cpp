// What the simulated modules' supervisors take and answer.
#include <thread>

#include "fixture.h"
#include "platform/qxpalu/kernel.h"
#include "platform/qxpalu/sync.h"
#include "platform/qxvdxfu/streams.h"

namespace {
using tWords = std::tuple<u32, u32>;

TEST(ModuleSupervisors, everyClassTakesEveryStep) {
  using namespace action;
  const tPlugged module("PXIe-R573");
  // Keeps the loop below from passing on an empty list.
  ASSERT_GT(modules::supervisorClasses().size(), 50u);
  for (const modules::tClassRow* listed : modules::supervisorClasses()) {
    const modules::tClassRow& row = *listed;
    SCOPED_TRACE(row.name);
    tSupervised supervised(row.name, module->getGUID());
    Status status;
    supervised.supervisor->acquireResources(status);
    supervised.supervisor->program(status);
    // commit and uncommit come twice and stop comes before the first start, since each class has
    // to accept a step that is repeated or has nothing to undo.
    for (const u32 number :
         {stop, commit, commit, timingStart, start, timingArm, stop, uncommit, timingStop, uncommit}) {
      EXPECT_EQ(supervised.codeOf(number), 0) << number;
    }
    supervised.supervisor->abort(status);
    supervised.supervisor->unwind(status);
    supervised.supervisor->unprogram(status);
    EXPECT_EQ(status.code, 0);
    if (row.role != modules::eRole::remote) {  // it would ask a manager of the component
      EXPECT_EQ(supervised.codeOf(4711), code::notSupported);
    }
    // The stream interface must be present just where the table announces it, as callers find it
    // by this cast.
    EXPECT_EQ(dynamic_cast<nQXMSRL100::iInputStreamPrimitiveSupervisor*>(supervised.supervisor.get()) != nullptr,
              row.stream == modules::eStream::input);
  }
}

TEST(ModuleSupervisors, recordArrivesAsItWasSent) {
  const tPlugged module("PXIe-R573");
  const tSupervised supervised("tPowerAmpSupervisor", module->getGUID(), "PowerAmp", 1, 0x1234);
  ASSERT_EQ(module->traffic.size(), 1u);
  EXPECT_EQ(module->traffic[0].receiver, "nOSTRA100::tPowerAmpSupervisor");
  EXPECT_EQ(module->traffic[0].number, 0u);
  // Message 0 carries the record that initialize sent. It is read back with the field list it was
  // written with, so a changed order of fields in tDeviceRecord would not show here.
  nQXORB100::tArrayObjectReader reader(module->traffic[0].input);
  tDeviceRecord record;
  i32 code = 0;
  record.readExternal(reader, code);
  EXPECT_EQ(code, 0);
  EXPECT_EQ(record.identifier, nQXMRL100::tGeneralIdentifier(module->getGUID(), "PowerAmp", 1));
  EXPECT_EQ(record.getRuntimePrimitiveID(), 0x1234u);
}

TEST(ModuleSupervisors, cleanUpOutlivesTheModule) {
  using namespace action;
  std::optional<tPlugged> module("PXIe-R869");
  tSupervised supervised("tInputTimingControllerSupervisor", (*module)->getGUID());
  module.reset();
  // Steps that only undo succeed without a module, so a task can still be taken down after its
  // device has gone. The steps below need the device and report that it is not found.
  for (const u32 number : {stop, uncommit, timingStop}) EXPECT_EQ(supervised.codeOf(number), 0) << number;
  for (const u32 number : {commit, start, kRuntimeMsgGetTimingEngine})
    EXPECT_EQ(supervised.codeOf(number), code::notFound) << number;
}

TEST(ModuleSupervisors, answers) {
  const tPlugged module("PXIe-R573", [](tModule& m) {
    m.answers = {{8564, 5}, {kRuntimeMsgQueryWiringFaults, 3}, {kRuntimeMsgQueryCurrentOutputs, 6}};
    m.temperature = -3.1;
    m.bench.sensors[1] = {std::byte{0x42}};
  });
  // Makes a new supervisor for each question, so an answer has to come from the module and not
  // from what an earlier supervisor kept. A fatal status comes back as its code in place of the
  // reply, which lets one comparison cover both outcomes.
  const auto ask = [&](std::string_view name, std::string component, u32 instance, u32 number, auto... in) {
    Status status;
    const auto [reply] =
        tSupervised(name, module->getGUID(), std::move(component), instance).template send<u32>(number, status, in...);
    return status.isFatal() ? static_cast<u32>(status.code) : reply;
  };
  const auto engine = [&](std::string component, u32 instance) {
    Status status;
    return std::get<0>(tSupervised("tPXIe_R573DSATimingEngineSupervisor", module->getGUID(), component, instance)
                           .send<u16>(kRuntimeMsgGetTimingEngine, status));
  };
  EXPECT_EQ(engine("AITiming", 1), 1);
  EXPECT_EQ(engine("AITiming", ~0u), 0);
  EXPECT_EQ(engine("AOTiming", 1), 3);

  EXPECT_EQ(ask("tNessikChannelInterfaceSupervisor", "", 0, kRuntimeMsgQueryFlaggedChannels, 8564u), 5u);
  EXPECT_EQ(ask("tNessikChannelInterfaceSupervisor", "", 0, kRuntimeMsgQueryFlaggedChannels, 10726u), 0u);
  EXPECT_EQ(ask("tFendraFaultDetectionSupervisor", "", 0, kRuntimeMsgQueryWiringFaults), 3u);
  EXPECT_EQ(ask("tSarnixDACSupervisor", "", 0, kRuntimeMsgQueryCurrentOutputs), 6u);

  tSupervised first("tPowerAmpSupervisor", module->getGUID(), "", 0),
      second("tPowerAmpSupervisor", module->getGUID(), "", 1);
  EXPECT_EQ(first.codeOf(kRuntimeMsgWriteAttribute12386, 11u), 0);
  EXPECT_EQ(second.codeOf(kRuntimeMsgWriteAttribute12386, 12u), 0);
  // Read through new supervisors: the values live in the module, kept apart by instance.
  EXPECT_EQ(ask("tPowerAmpSupervisor", "", 0, kRuntimeMsgReadAttribute12386), 11u);
  EXPECT_EQ(ask("tPowerAmpSupervisor", "", 1, kRuntimeMsgReadAttribute12386), 12u);

  Status status;
  tSupervised sensor("tTemperatureSensorSupervisor", module->getGUID());
  const auto reading = sensor.send<u32, i32>(kRuntimeMsgReadTemperatureSensors, status, 1u, 0u);
  // -3.1 degrees are -12.4 counts, which become -12. Masked to 16 bits that arrives as 65524, not
  // as a negative number.
  EXPECT_EQ(reading, std::tuple(1u, -12 & 0xFFFF));  // a quarter of a degree a count, 16 bits

  // The sensor holds one byte; the other three read as 0. Reads take the sensor, the length and
  // then the offset, whereas the writes below take the offset before the length.
  EXPECT_EQ(ask("tResamplingDSA_TEDSSupervisor", "", 0, kRuntimeMsgTEDSRead, 1u, 4u, 0u), 0x42u);
  EXPECT_EQ(ask("tResamplingDSA_TEDSSupervisor", "", 0, kRuntimeMsgTEDSRead, 0u, 4u, 0u),
            static_cast<u32>(code::notFound));
  tSupervised teds("tResamplingDSA_TEDSSupervisor", module->getGUID());
  EXPECT_EQ(teds.codeOf(kRuntimeMsgTEDSWrite, 1u, 252u, 4u, 77u), 0);
  // The table ends at 256: 252 + 4 just fits, 253 + 4 does not.
  EXPECT_EQ(teds.codeOf(kRuntimeMsgTEDSWrite, 1u, 253u, 4u, 77u), code::outsideTable);
  EXPECT_EQ(teds.codeOf(kRuntimeMsgTEDSWrite, 0u, 0u, 4u, 77u), code::notFound);
  EXPECT_EQ(ask("tResamplingDSA_TEDSSupervisor", "", 0, kRuntimeMsgTEDSRead, 1u, 4u, 252u), 77u);

  // The clock falls and rises with the code that tunes it.
  const u32 middle = ask("tResamplingDSA_TCXOSupervisor", "TimebaseCal", 0, kRuntimeMsgReadTCXOCount);
  EXPECT_EQ(middle, 11141120u);
  // 4095 lies 1831 codes above the middle one, 2264, and each code adds 5e-8: 11141120 * 1831 *
  // 5e-8 is 1020, rounded. The upper half of the word, 0xABCD, plays no part.
  EXPECT_EQ(send<>(*std::make_unique<nQXMRL120::tDriverProxy>(module->getGUID(), status), kDriverCmdSetVCXOCalDac,
                   status, 0xABCD0000u | 4095u),
            std::tuple());
  EXPECT_EQ(ask("tResamplingDSA_TCXOSupervisor", "TimebaseCal", 0, kRuntimeMsgReadTCXOCount), 11142140u);
}

TEST(ModuleStorage, pendingBytesAndAreas) {
  const tPlugged module("PXIe-R812");
  // Two supervisors on one module: a byte written through one is pending there and unseen by the
  // other until it is committed.
  tSupervised eeprom("tEEPROMSupervisor", module->getGUID()), other("tEEPROMSupervisor", module->getGUID());
  Status status;
  const auto byteAt = [&](tSupervised& reader, u32 address) {
    return std::get<0>(reader.send<u8>(kRuntimeMsgReadBlock, status, address, 1u, 1u));
  };
  EXPECT_EQ((eeprom.send<u32, u32>(kRuntimeMsgQueryAreaLayout, status, value::externalCalibrationArea)),
            (tWords{1360, 0x1000}));
  EXPECT_EQ((eeprom.send<u32, u32>(kRuntimeMsgQueryAreaLayout, status, 1)), (tWords{0, 0}));

  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgWriteByte, 0x1100u, 1u, u8{0x5A}), 0);
  EXPECT_EQ(byteAt(eeprom, 0x1100), 0x5A);
  EXPECT_NE(byteAt(other, 0x1100), 0x5A);  // not yet durable
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgDropPending), 0);
  EXPECT_NE(byteAt(eeprom, 0x1100), 0x5A);
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgWriteByte, 0x1100u, 1u, u8{0x5A}), 0);
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgCommitArea), 0);
  EXPECT_EQ(byteAt(other, 0x1100), 0x5A);
  // 0x4100 matches 0x1100 of the external area, 0x3000 further on. It is checked before the copy
  // too, so that the copy has to be what fills it.
  EXPECT_NE(byteAt(other, 0x4100), 0x5A);
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgCopyExternalArea), 0);  // the self-calibration area follows
  EXPECT_EQ(byteAt(other, 0x4100), 0x5A);

  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgWriteByte, 0xA000u, 1u, u8{0}), code::outsideTable);
  // Storage ends at 0xA000: the erase begins on the last byte and runs one past the end, which is
  // enough to refuse it.
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgEraseRange, 0x9FFFu, 2u), code::outsideTable);
  EXPECT_EQ(status.code, 0);
}

TEST(ModuleStorage, strings) {
  const tPlugged module("PXIe-R812");
  tSupervised eeprom("tEEPROMSupervisor", module->getGUID());
  Status status;
  using tText = std::array<char16_t, 5>;
  const auto text = [&](u32 message, u32 id) {
    // Lengths are in bytes: 10 for five UTF-16 units. Units past the end of the text arrive as 0,
    // which the fixed array lets the comparison check.
    const auto raw = eeprom.send<u16, u16, u16, u16, u16>(message, status, id, 10u);
    return std::apply([](auto... units) { return tText{static_cast<char16_t>(units)...}; }, raw);
  };
  EXPECT_EQ(text(kRuntimeMsgReadString, storage::password), (tText{u'e', u'x', u't'}));
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgWriteStringWithId, storage::password, 4u, u16{u'a'}, u16{0}), 0);
  EXPECT_EQ(text(kRuntimeMsgReadString, storage::password), (tText{u'a'}));
  // This message names no id ahead of its text; the read below shows that it goes to the
  // information string.
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgWriteString, 4u, u16{u'b'}, u16{u'c'}, 0u), 0);
  EXPECT_EQ(text(kRuntimeMsgReadStringWithId, storage::informationString), (tText{u'b', u'c'}));
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgWriteStringWithId, 1u, 2u, u16{0}), code::selectorOutOfRange);
}

TEST(ModuleStorage, constantsAndProperties) {
  using namespace storage;
  struct tCase {
    std::string_view model;
    u32 kind, selector, channel;
    // The range is high times ten to the exponent: 10 and 0 mean the same as 1 and 1.
    i32 high;
    i16 exponent;
    u32 mode;
    // Empty where the request must be refused.
    std::optional<f32> value;
  };
  // The preset gain is the span over 65534: 20 / 65534 for 10 V, 0.2 / 65534 for 100 * 10^-3 V.
  // Among the refused rows are a range of 3, channel 4 of selector 2 where 3 is accepted, selector
  // 3, and mode 5 where 4 is accepted.
  const tCase cases[] = {
      {"PXIe-R812", linearityC1OrGain, 1, 7, 10, 0, 0, 20 / 65534.0f},
      {"PXIe-R812", linearityC1OrGain, 1, 7, 1, 1, 0, 20 / 65534.0f},  // the same range, written otherwise
      {"PXIe-R826", linearityC1OrGain, 1, 0, 100, -3, 0, 0.2f / 65534},
      {"PXIe-R812", linearityC0OrOffset, 1, 0, 5, 0, 0, 0.0f},
      {"PXIe-R812", linearityC1OrGain, 2, 3, 10, 0, 0, 20 / 65534.0f},
      {"PXIe-R812", linearityC1OrGain, 2, 3, 5, -1, 0, {}},
      {"PXIe-R812", linearityC1OrGain, 2, 4, 10, 0, 0, {}},
      {"PXIe-R812", linearityC1OrGain, 1, 0, 3, 0, 0, {}},
      {"PXIe-R812", linearityC1OrGain, 1, 2, 0, 0, 1, 1.0f},
      {"PXIe-R812", linearityC3, 1, 2, 0, 0, 4, 0.0f},
      {"PXIe-R812", linearityC3, 1, 2, 0, 0, 5, {}},
      {"PXIe-R812", linearityC1OrGain, 3, 2, 10, 0, 0, {}},
      {"PXIe-R869", linearityC1OrGain, 1, 3, 80, -3, 2, {}},
      {"PXIe-R814", linearityC1OrGain, 1, 0, 10, 0, 0, {}},
  };
  for (const tCase& c : cases) {
    SCOPED_TRACE(&c - cases);
    const tPlugged module(c.model);
    tSupervised eeprom("tEEPROMSupervisor", module->getGUID());
    // Puts the arguments in the order both messages expect, with the low limit as the negated high
    // one. The write only adds its value at the end, so both address the same constant.
    const auto message = [&](auto&& send) {
      return send(c.kind, c.selector, c.channel, -c.high, c.exponent, u16{1}, c.high, c.exponent, u16{1}, c.mode, 4u);
    };
    Status status;
    const f32 value =
        message([&](auto... in) { return std::get<0>(eeprom.send<f32>(kRuntimeMsgReadCalConstant, status, in...)); });
    EXPECT_EQ(status.code, c.value ? 0 : code::selectorOutOfRange) << c.model << ' ' << c.kind << ' ' << c.high;
    EXPECT_FLOAT_EQ(value, c.value.value_or(0));
    if (!c.value) continue;
    EXPECT_EQ(message([&](auto... in) { return eeprom.codeOf(kRuntimeMsgCalibrationCommand, in..., 2.5f); }), 0);
    EXPECT_EQ(
        message([&](auto... in) { return std::get<0>(eeprom.send<f32>(kRuntimeMsgReadCalConstant, status, in...)); }),
        2.5f);
  }

  const tPlugged module("PXIe-R812");
  tSupervised eeprom("tEEPROMSupervisor", module->getGUID());
  Status status;
  // The lowest i32 has no positive counterpart, so a range made of it has to be refused, not
  // negated or scaled into an overflow.
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgReadCalConstant, linearityC1OrGain, 1u, 0u, INT32_MIN, 1u, INT32_MIN, 1u, 0u, 4u),
            code::selectorOutOfRange);
  EXPECT_EQ(eeprom.send<u64>(kRuntimeMsgReadProperty, status, calibrationDate, 8u), std::tuple(u64{1704067200}));
  // Properties belong to the area selected last. The 31.5 goes to the self-calibration area, and
  // the external one still holds 25 when selected again.
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgSelectArea, value::selfCalibrationArea), 0);
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgWriteProperty, calibrationTemperature, 4u, 31.5f), 0);
  EXPECT_EQ(eeprom.send<f32>(kRuntimeMsgReadProperty, status, calibrationTemperature, 4u), std::tuple(31.5f));
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgSelectArea, value::externalCalibrationArea), 0);
  EXPECT_EQ(eeprom.send<f32>(kRuntimeMsgReadProperty, status, calibrationTemperature, 4u), std::tuple(25.0f));
  EXPECT_EQ(status.code, 0);
}

// Stands for the component's manager: tells what it was asked and which device it got.
struct tManager : nQXCAL110::iCalibrationManager {
  Guid device;
  Wide text = u"abc";
  // Keeps the device for selfCalibrate, which opens a proxy of its own.
  void initialize(nQXMRL120::tDriverProxy& proxy, Status& status) override { device = proxy.getDeviceGUID(status); }
  Object* getInterface(const Class&, Status&) override { return nullptr; }
  void openExternalCalSession(const Wide&, u32&, Status&) override {}
  void closeExternalCalSession(i32, u32&, Status&) override {}
  // The high word of the second number is set, so a reply that loses it or swaps the halves shows.
  // Selector 7 is answered as 1, 7, 0, 5: the second number first, each high word before its low.
  tPALTime getCalibrationDate(u32 selector, Status&) override { return {5, (i64{1} << 32) + selector}; }
  double getCalibrationTemperature(u32 selector, Status&) override { return 20.5 + selector; }
  void changeExternalCalPassword(const Wide&, const Wide&, Status&) override {}
  Wide getCalibrationInfoString(Status&) override { return text; }
  void setCalibrationInfoString(const Wide& value, Status&) override { text = value; }
  u32 getCalibrationInfoStringMaxLength(Status&) override { return 4; }
  bool isSelfCalibrationSupported(Status&) override { return true; }
  void selfCalibrate(Status& status) override {
    // On another thread, as a calibration may wait for one that talks to the module.
    std::thread([&] {
      send<u32>(*std::make_unique<nQXMRL120::tDriverProxy>(device, status), kDriverCmdGetProductID, status);
    }).join();
    // Follows the join, so the two threads do not touch status at once.
    status.mergeCode(code::calibrationFailed);
  }
  u32 getExternalCalibrationInterval(Status&) override { return 12; }
  void resetSelfCalibration(Status&) override {}
};
// The name has to match the component given in the supervisor's record, by which the class is
// found.
const auto managerClass = registered<tManager>("test::tManager");

TEST(ModuleSupervisors, remoteCalibration) {
  const tPlugged module("PXIe-R869");
  tSupervised remote("tRemotingCalibrationManagerSupervisor", module->getGUID(), "test::tManager");
  Status status;
  EXPECT_EQ((remote.send<u32, u32, u32, u32>(kRuntimeMsgGetCalibrationDate, status, 7u)), std::tuple(1u, 7u, 0u, 5u));
  EXPECT_EQ(remote.send<double>(kRuntimeMsgGetCalibrationTemperature, status, 1u), std::tuple(21.5));
  EXPECT_EQ(remote.codeOf(kRuntimeMsgSetCalibrationInfoString, 2u, u16{u'x'}, u16{u'y'}), 0);
  // Three units are announced but one is sent: the message is refused, and the text set before
  // stays, as the next read shows.
  EXPECT_EQ(remote.codeOf(kRuntimeMsgSetCalibrationInfoString, 3u, u16{u'x'}), code::internalInconsistency);
  EXPECT_EQ((remote.send<u32, u16, u16>(kRuntimeMsgGetCalibrationInfoString, status)),
            (std::tuple(2u, u16{u'x'}, u16{u'y'})));
  EXPECT_EQ(remote.send<u32>(kRuntimeMsgGetExternalCalibrationInterval, status), std::tuple(12u));
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(remote.codeOf(kRuntimeMsgSelfCalibrate), code::calibrationFailed);
}

TEST(AccessoryQueue, wakesOnceForEachEvent) {
  // Calls one function of the dispatcher. The request carries the input and a reply buffer, while
  // the output goes beside it. A negative code of the call itself wins over the one written
  // through bare.
  const auto call = [](u32 function, std::span<const std::byte> input, std::span<std::byte> output) {
    Status status;
    const auto lib = libLoad("kernel", status);
    lib->createObject("nOSTRA100::tAccEventQueueDispatcher", status);
    std::array<std::byte, 3072> reply{};
    i32 bare = 0, code = 0;
    const tKernelCallRequest request{input.data(), static_cast<u32>(input.size()), reply.data(), 3072, &bare};
    lib->call(&request, sizeof request, output.data(), static_cast<u32>(output.size()), function, code);
    return code < 0 ? code : bare;
  };
  const auto fetch = [&] {
    std::array<std::byte, 21> event{};
    EXPECT_EQ(call(accessoryQueue::fetchEvent, {}, event), 0);
    return event;
  };
  const std::array<std::byte, 21> none{};
  // An event of zeros means that the queue is empty. Whatever was queued earlier is taken out
  // first, so that the counts below are exact.
  while (fetch() != none) {
  }
  const tPlugged module("PXIe-R869");
  module->setAccessory(std::vector<std::byte>(1024));  // before anybody listens

  i32 code = 0;
  iSyncObject* event = syncOpen({1, 3, 2, "test"}, code);
  const u64 handle = event->getHandle();
  EXPECT_EQ(call(accessoryQueue::registerWakeUpEvent, std::as_bytes(std::span(&handle, 1)), {}), 0);
  module->setAccessory({});
  // Two waits, one for the event queued before the registration and one for that after it:
  // registering has to signal what is already waiting.
  event->acquire(code);
  event->acquire(code);
  for (int i = 0; i < 2; ++i) {
    const auto got = fetch();
    EXPECT_EQ(got[0], std::byte{1});
    EXPECT_EQ(std::memcmp(&got[4], module->getGUID().bytes.data(), 16), 0);
  }
  EXPECT_EQ(fetch(), none);

  std::array<std::byte, 21> stop{std::byte{2}};
  EXPECT_EQ(call(accessoryQueue::postEvent, stop, {}), 0);
  EXPECT_EQ(call(accessoryQueue::unregisterWakeUpEvent, {}, {}), 0);
  EXPECT_EQ(fetch(), none);  // a forgotten stop must not end the next thread
  // Closed only after the wake-up is unregistered, since the queue holds its handle until then.
  syncClose(event);
}
}  // namespace
