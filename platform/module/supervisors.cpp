#include "platform/module/supervisors.h"

#include <algorithm>
#include <cmath>

#include "platform/module/filters.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/streams.h"

namespace modules {
namespace {
using enum eRole;
constexpr tClassRow classes[] = {
    {"tInputTimingControllerSupervisor", timing, eStream::none, 13},
    {"tOutputTimingControllerSupervisor", timing, eStream::none, 1},
    {"tInputHWTSPControllerSupervisor", singlePoint, eStream::input},
    {"tOutputHWTSPControllerSupervisor", singlePoint, eStream::output},
    {"tOutputUserHWTSPControllerSupervisor<nOSTRAP100::tTOLK3AO_HWTSPControllerPrimitive>", singlePoint,
     eStream::output},
    {"tResamplingDSA_TEDSSupervisor", teds},
    {"tPowerAmpSupervisor", amplifier},
    {"tEEPROMSupervisor", eeprom},
    {"tTemperatureSensorSupervisor", temperature},
    {"tResamplingDSA_TCXOSupervisor", counter},
    {"tCalSourceSupervisor", source},
    {"tAccSupervisor", accessory},
    {"tSmartAccessoryLEDSupervisor", led},
    {"tCalAccessoryConfigurationSupervisor", configuration},
    {"tTroviAccessorySupervisor", switches},
    {"tRemotingCalibrationManagerSupervisor", remote},
    {"tInputImmediateTransferSupervisor", transfer, eStream::input},
    {"tAOImmedTransferSupervisor", transfer, eStream::output},
    {"tOutputFIFOTransferSupervisor", transfer, eStream::output},
};

constexpr double tcxo = 10e6, countScale = 1048576;  // Hz; counts a ratio of 1

std::span<std::byte> sensorMemory(tModule& module, u32 channel, u32 address, u32 count, tCall& call) {
  const auto sensor = module.bench.sensors.find(channel);
  if (sensor == module.bench.sensors.end()) return call.fail(code::notFound), std::span<std::byte>();
  constexpr std::size_t size = 256;
  if (sensor->second.size() < size) sensor->second.resize(size);
  return call.partOf(sensor->second, address, count);
}

// 8 bytes that a sensor keeps beside its memory
void readIdentity(tSession&, tModule& module, tCall& call) {
  const u32 channel = call.take<u32>();
  sensorMemory(module, channel, 0, 0, call);  // there must be a sensor
  call.put(module.word(kRuntimeMsgTEDSSet4, 2 * channel), module.word(kRuntimeMsgTEDSSet4, 2 * channel + 1));
}
template <u32 key>
void answerWord(tSession&, tModule& module, tCall& call) {
  call.put(module.answer(key));
}
template <u32 key>
void keepWord(tSession& session, tModule& module, tCall& call) {
  const u32 word = call.take<u32>();
  if (call) module.words[{key, session.identifier.instance}] = word;
}
template <u32 key>
void answerKept(tSession& session, tModule& module, tCall& call) {
  call.put(module.word(key, session.identifier.instance));
}
void changeDivisor(tSession& session, tModule& module, tCall& call) {
  call.put(changeRate(module, session.record.primitiveID, call.take<u32>()));
}

constexpr tMessage messages[] = {
    {rolesOf(timing, calEngine), kRuntimeMsgGetTimingEngine,
     [](tSession& session, tModule& module, tCall& call) {
       u32 engine = session.identifier.instance == ~0u ? 0 : session.identifier.instance;
       if (session.identifier.component == "AOTiming") engine += module.family.firstOutputEngine;
       const auto wanted = module.answers.find(kRuntimeMsgGetTimingEngine);
       call.put(static_cast<u16>(wanted == module.answers.end() ? engine : wanted->second));
     }},
    {rolesOf(timing, calEngine), kRuntimeMsgChangeInputDivisor, changeDivisor},
    {rolesOf(timing, calEngine), kRuntimeMsgChangeOutputDivisor, changeDivisor},
    {rolesOf(timing, calEngine), kRuntimeMsgReadTimedOut, accept},
    {rolesOf(timing, singlePoint), kRuntimeMsgWaitForSampleClock, accept},
    {rolesOf(timing, singlePoint), kRuntimeMsgSetTimeoutAndWait,
     [](tSession&, tModule&, tCall& call) { call.take<u32>(); }},
    {rolesOf(calEngine), kRuntimeMsgSetPathSource,
     [](tSession&, tModule& module, tCall& call) {
       const u32 source = call.take<u32>();
       if (call) module.signals.sources[0] = source;
     }},
    {rolesOf(calEngine), kRuntimeMsgSetTriggerSource, keepWord<kRuntimeMsgSetTriggerSource>},

    {rolesOf(channels), kRuntimeMsgQueryFlaggedChannelsA, answerWord<kRuntimeMsgQueryFlaggedChannelsA>},
    {rolesOf(channels), kRuntimeMsgQueryFlaggedChannelsB, answerWord<kRuntimeMsgQueryFlaggedChannelsB>},
    {rolesOf(channels, shunt), kRuntimeMsgQueryFlaggedChannels,
     [](tSession&, tModule& module, tCall& call) { call.put(module.answer(call.take<u32>())); }},
    {rolesOf(shunt), kRuntimeMsgStageShuntState,
     [](tSession&, tModule&, tCall& call) { call.takeBytes(sizeof(u32) + 2 * sizeof(u8)); }},
    {rolesOf(shunt), kRuntimeMsgApplyShuntStates, accept},
    {rolesOf(faults), kRuntimeMsgQueryWiringFaults, answerWord<kRuntimeMsgQueryWiringFaults>},
    {rolesOf(faults), kRuntimeMsgQueryFaultedChannels, answerWord<kRuntimeMsgQueryFaultedChannels>},

    {rolesOf(dac), kRuntimeMsgGroundReferenceOn, accept},
    {rolesOf(dac), kRuntimeMsgGroundReferenceOff, accept},
    {rolesOf(dac), kRuntimeMsgQueryCurrentOutputs, answerWord<kRuntimeMsgQueryCurrentOutputs>},
    {rolesOf(dac), kRuntimeMsgQueryVoltageOutputs, answerWord<kRuntimeMsgQueryVoltageOutputs>},
    {rolesOf(amplifier), kRuntimeMsgWriteAttribute12386, keepWord<kRuntimeMsgWriteAttribute12386>},
    {rolesOf(amplifier), kRuntimeMsgReadAttribute12386, answerKept<kRuntimeMsgWriteAttribute12386>},
    {rolesOf(amplifier), kRuntimeMsgReadAttribute12388, answerWord<kRuntimeMsgReadAttribute12388>},

    {rolesOf(temperature), kRuntimeMsgReadTemperatureSensors,
     [](tSession&, tModule& module, tCall& call) {
       const u32 count = call.take<u32>();
       call.take<u32>();  // all sensors are equally warm
       if (module.family.sensorStep == 0) return call.fail(code::notFound);
       if (count > 64) return call.fail(code::internalInconsistency);
       const i32 value = static_cast<i32>(std::lround(module.temperature / module.family.sensorStep));
       const bool isShort = module.family.sensorStep == 0.25;  // the sensor's 16 bits as they are
       call.put(count);
       for (u32 i = 0; i < count; ++i) call.put(isShort ? value & 0xFFFF : value);
     }},
    {rolesOf(counter), kRuntimeMsgReadTCXOCount,
     [](tSession&, tModule& module, tCall& call) {
       call.put(static_cast<u32>(std::llround(clockOf(module) / tcxo * countScale)));
     }},
    {rolesOf(source), kRuntimeMsgWriteSourceOutput,
     [](tSession& session, tModule& module, tCall& call) {
       const u32 word = call.take<u32>();
       if (call) writeSource(module, session.identifier.instance, word);
     }},
    {rolesOf(source), kRuntimeMsgEnableSourceOutput, keepWord<kRuntimeMsgEnableSourceOutput>},

    {rolesOf(accessory), kRuntimeMsgAccessoryValue, answerWord<kRuntimeMsgAccessoryValue>},
    {rolesOf(led), kRuntimeMsgSetLEDState, keepWord<kRuntimeMsgSetLEDState>},
    {rolesOf(led), kRuntimeMsgGetLEDState, answerKept<kRuntimeMsgSetLEDState>},
    {rolesOf(configuration, switches), kRuntimeMsgConfigureAccessoryChannel, accept},
    {rolesOf(switches), kRuntimeMsgSelectCalChannel, [](tSession&, tModule&, tCall& call) { call.take<u32>(); }},
    {rolesOf(switches), kRuntimeMsgFloatRemoteSense, accept},
    {rolesOf(switches), kRuntimeMsgDisconnectExcitation, accept},
    {rolesOf(switches), kRuntimeMsgReleaseAccessory, accept},

    {rolesOf(teds), kRuntimeMsgTEDSRead,
     [](tSession&, tModule& module, tCall& call) {
       const u32 channel = call.take<u32>(), count = call.take<u32>(), address = call.take<u32>();
       call.putBytes(sensorMemory(module, channel, address, count, call));
     }},
    {rolesOf(teds), kRuntimeMsgTEDSWrite,
     [](tSession&, tModule& module, tCall& call) {
       const u32 channel = call.take<u32>(), address = call.take<u32>(), count = call.take<u32>();
       const std::span target = sensorMemory(module, channel, address, count, call);
       std::ranges::copy(call.takeBytes(count), target.begin());
     }},
    {rolesOf(teds), kRuntimeMsgTEDSQuery2, readIdentity},
    {rolesOf(teds), kRuntimeMsgTEDSQuery3, readIdentity},
    {rolesOf(teds), kRuntimeMsgTEDSSet4,
     [](tSession&, tModule& module, tCall& call) {
       const u32 channel = call.take<u32>(), low = call.take<u32>(), high = call.take<u32>();
       if (!call) return;
       module.words[{kRuntimeMsgTEDSSet4, 2 * channel}] = low;
       module.words[{kRuntimeMsgTEDSSet4, 2 * channel + 1}] = high;
     }},
    {rolesOf(teds), kRuntimeMsgTEDSQuery5,
     [](tSession&, tModule& module, tCall& call) {
       call.take<u32>();
       call.put(module.answer(kRuntimeMsgTEDSQuery5));
     }},
};

constexpr bool isLifeCycle(u32 number) {
  return (number >= action::commit && number <= action::uncommit) || number == action::timingStart ||
         number == action::timingStop || number == action::timingArm;
}
constexpr bool isBackward(u32 number) {
  return number == action::stop || number == action::uncommit || number == action::timingStop;
}

const tMessage* findMessage(eRole role, u32 number) {
  const std::span<const tMessage> known = role == eeprom ? storageMessages() : std::span(messages);
  const auto found = std::ranges::find_if(
      known, [&](const tMessage& message) { return message.number == number && (message.roles & rolesOf(role)); });
  return found == known.end() ? nullptr : &*found;
}

nQXMRL100::tGeneralIdentifier findIdentifier(const nQXMRL100::tRecordSnapshot& record) {
  nQXMRL100::tGeneralIdentifier identifier;
  if (record.devices.empty()) return identifier;
  constexpr std::size_t kind = sizeof(u32);  // in front of the device
  const auto device = std::as_bytes(std::span(record.devices[0].bytes));
  const auto place =
      static_cast<std::size_t>(std::ranges::search(record.fields, device).begin() - record.fields.begin());
  if (place < kind || place == record.fields.size()) return identifier;
  nQXORB100::tArrayObjectReader reader(std::span(record.fields).subspan(place - kind));
  i32 code = 0;
  identifier.readExternal(reader, code);
  return identifier;
}

void keepDivisor(tModule& module, u8 word, std::span<const std::byte> record) {
  nQXORB100::tArrayObjectReader reader(record);
  i32 code = 0;
  for (; word > 0; --word) module.signals.clockDivisor = reader.readU32(code);
}

class tInputStreamSupervisor : public tModuleSupervisor,
                               public nQXMSRL100::iInputStreamPrimitiveSupervisor,
                               public nQXMSRL100::iInputStream {
 public:
  using tModuleSupervisor::tModuleSupervisor;
  iInputStream* getInputStream() override { return this; }
  u32 read(u32 scans, u32, void* buffer, u32 bufferBytes, nQXMSRL100::iTimingSink* sink, Status& status) override {
    const u32 size = bytesPerScan(session.record.primitiveID, status);
    if (status.isFatal() || size == 0) return 0;
    scans = std::min(scans, bufferBytes / size);
    if (sink) {
      sink->setStartTime(tPALSysInfo::getTime());
      sink->setInterval({});
    }
    readScans(session.record.primitiveID, {static_cast<std::byte*>(buffer), std::size_t{scans} * size}, status);
    return status.isFatal() ? 0 : scans;
  }
};

class tOutputStreamSupervisor : public tModuleSupervisor,
                                public nQXMSRL100::iOutputStreamPrimitiveSupervisor,
                                public nQXMSRL100::iOutputStream {
 public:
  using tModuleSupervisor::tModuleSupervisor;
  iOutputStream* getOutputStream() override { return this; }
  u32 write(u32 scans, u32, const i16* samples, u64, Status& status) override {
    const std::size_t size = bytesPerScan(session.record.primitiveID, status);
    writeScans(session.record.primitiveID, {reinterpret_cast<const std::byte*>(samples), scans * size}, status);
    return status.isFatal() ? 0 : scans;
  }
};

template <class T>
std::unique_ptr<nQXORB100::tClassImplementation> registerRow(const tClassRow& row) {
  return std::make_unique<nQXORB100::tClassImplementation>(
      "nOSTRA100::" + std::string(row.name), [&row](i32& code) -> Object* { return code < 0 ? nullptr : new T(row); },
      [](Object* object, i32& code) {
        if (code >= 0) delete object;
      },
      nQXORB100::classID<T>);
}
std::unique_ptr<nQXORB100::tClassImplementation> registerClass(const tClassRow& row) {
  if (row.stream == eStream::input) return registerRow<tInputStreamSupervisor>(row);
  if (row.stream == eStream::output) return registerRow<tOutputStreamSupervisor>(row);
  return registerRow<tModuleSupervisor>(row);
}
struct tRegistered {
  std::vector<const tClassRow*> rows;
  std::vector<std::unique_ptr<nQXORB100::tClassImplementation>> classes;
};
tRegistered& registered() {
  static tRegistered all;
  return all;
}
[[maybe_unused]] const bool areListed = (addSupervisors(classes), true);
}  // namespace

void addSupervisors(std::span<const tClassRow> rows) {
  for (const tClassRow& row : rows) {
    registered().rows.push_back(&row);
    registered().classes.push_back(registerClass(row));
  }
}
std::span<const tClassRow* const> supervisorClasses() { return registered().rows; }

void tModuleSupervisor::setSettings(const nQXMRL100::iPrimitiveSettings* settings, Status& status) {
  if (status.isFatal()) return;
  if (!settings) return void(status.mergeCode(code::wrongClass));
  session.record = takeSnapshot(*settings, status);
  session.identifier = findIdentifier(session.record);
  told = nullptr;
  if (const auto module = findModule(findDevice())) keepRecord(*module);
}

Guid tModuleSupervisor::findDevice() const {
  return session.record.devices.empty() ? deviceOfStream(session.record.primitiveID) : session.record.devices[0];
}

void tModuleSupervisor::keepRecord(tModule& module) {
  if (told) return;
  const bool isOutputClock = session.identifier.component == "AOTiming";
  auto& [id, devices, fields] = session.record;
  told = std::make_shared<tTold>(tTold{&row, id, isOutputClock, std::move(fields)});
  std::lock_guard guard(module.lock);
  module.keep({className, 0, told->record});
  module.signals.told.push_back(told);
  obey(module, *told);
}

void obey(tModule& module, tTold& told) {
  if (told.isInForce) return;
  std::erase_if(module.signals.told, [&](const auto& one) {
    const auto other = one.lock();
    if (other && other->supervisor == told.supervisor) other->isInForce = false;
    return !other;
  });
  told.isInForce = true;
  const auto& [row, id, isOutputClock, record, isInForce] = told;
  if (!isOutputClock) keepLags(module, row->name, record);
  keepDivisor(module, row->divisorWord, record);
  keepCorrections(module, row->name, record);
  if (module.family.configured) module.family.configured(module, row->name, record);
}

void tModuleSupervisor::control(u32 number, Block* input, Block* output, Status& status) {
  if (status.isFatal()) return;
  const Guid device = findDevice();
  const auto module = findModule(device);
  if (!module) {  // clean-up succeeds without it, and so does all that concerns nobody
    if (!isBackward(number) && !(device.isZero() && isLifeCycle(number))) status.mergeCode(code::notFound);
    return;
  }
  keepRecord(*module);
  module->respond(className, number, input, output, status, [&](tCall& call, tModule::tGuard& guard) {
    if (isLifeCycle(number)) return changeState(number);
    if (row.role == remote) {
      guard.unlock();  // a calibration takes locks of its own
      return calibrate(number, call);
    }
    if (row.role == eeprom && module->isInUpdateMode()) return call.fail(code::updateRunning);
    if (const tMessage* message = findMessage(row.role, number)) return message->answer(session, *module, call);
    call.fail(code::notSupported);
  });
}

void tModuleSupervisor::changeState(u32 number) {
  if (number == action::uncommit) session.pending.clear();
  if (row.stream == eStream::none) return;
  Status undescribed;  // a stream without channels may start and stop, too
  if (number == action::start) startStream(session.record.primitiveID, undescribed);
  if (number == action::stop) stopStream(session.record.primitiveID, undescribed);
}

// The record names the manager's class where others have the component.
void tModuleSupervisor::calibrate(u32 number, tCall& call) {
  Status status;
  if (!manager) {
    nQXMRL120::tDriverProxy device(session.identifier.device, status);
    manager = createAs<nQXCAL110::iCalibrationManager>(session.identifier.component, status);
    if (manager) manager->initialize(device, status);
    if (status.isFatal()) manager = nullptr;
  }
  const auto putText = [&](const Wide& text) {
    call.put(static_cast<u32>(text.size()));
    call.putBytes(std::as_bytes(std::span(text)));
  };
  if (manager) {
    switch (number) {
      case kRuntimeMsgGetCalibrationDate: {
        const tPALTime date = manager->getCalibrationDate(call.take<u32>(), status);
        for (const u64 part : {static_cast<u64>(date.seconds), date.fraction}) {
          call.put(static_cast<u32>(part >> 32), static_cast<u32>(part));
        }
        break;
      }
      case kRuntimeMsgGetCalibrationTemperature:
        call.put(manager->getCalibrationTemperature(call.take<u32>(), status));
        break;
      case kRuntimeMsgGetCalibrationInfoString:
        putText(manager->getCalibrationInfoString(status));
        break;
      case kRuntimeMsgGetCalibrationInfoStringMaxLength:
        call.put(manager->getCalibrationInfoStringMaxLength(status));
        break;
      case kRuntimeMsgIsSelfCalibrationSupported:
        call.put(u32{manager->isSelfCalibrationSupported(status)});
        break;
      case kRuntimeMsgSelfCalibrate:
        manager->selfCalibrate(status);
        break;
      case kRuntimeMsgGetExternalCalibrationInterval:
        call.put(manager->getExternalCalibrationInterval(status));
        break;
      case kRuntimeMsgSetCalibrationInfoString: {
        const u32 length = call.take<u32>();
        if (length > call.input.size() / sizeof(char16_t)) call.fail(code::internalInconsistency);
        const auto units = call.takeBytes(2 * length);
        Wide text(units.size() / 2, u'\0');
        if (!call) break;
        std::memcpy(text.data(), units.data(), units.size());
        manager->setCalibrationInfoString(text, status);
        break;
      }
      default:
        status.mergeCode(code::notSupported);
    }
  }
  call.fail(status.code);
}

void tModuleSupervisor::unwind(Status&) { changeState(action::stop); }
}  // namespace modules
