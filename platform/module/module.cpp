#include "platform/module/module.h"

#include <algorithm>
#include <atomic>
#include <stdexcept>

#include "platform/module/accessories.h"
#include "platform/zcs/store.h"

namespace modules {
namespace {
struct tType {
  const tFamily& family;
  const tModel& model;
};
tType findModel(std::string_view name) {
  for (const tFamily* family : families()) {
    const auto found = std::ranges::find(family->models, name, &tModel::name);
    if (found != family->models.end()) return {*family, *found};
  }
  throw std::invalid_argument("no model " + std::string(name));
}

std::atomic<u32> serialNumbers = 0;
}  // namespace

tModule::tModule(std::string_view model, Wide name, std::string hostname)
    : model(findModel(model).model),
      family(findModel(model).family),
      memory(this->family, this->model),
      name(std::move(name)),
      hostname(std::move(hostname)),
      serialNumber(++serialNumbers) {
  const u32 words[] = {this->model.productID, serialNumber};
  std::memcpy(guid.bytes.data(), words, sizeof words);
}

void tModule::setAccessory(std::vector<std::byte> image) {
  {
    std::lock_guard guard(lock);
    accessory = std::move(image);
    terminalScale = accessoryScale(accessory);
  }
  if (find(guid).get() == this) postAccessoryEvent(guid);
}

void tModule::fail(u32 number, i32 code, u32 times) {
  std::lock_guard guard(lock);
  failures[number] = {code, times};
}

void tModule::failAfter(u32 commands, i32 code) {
  std::lock_guard guard(lock);
  untilCutOff = commands;
  cutOff = code;
  cutOffThread = std::this_thread::get_id();
}

u32 tModule::answer(u32 key) const {
  const auto found = answers.find(key);
  return found == answers.end() ? 0 : found->second;
}

u64 tTraffic::nextOrder() {
  static std::atomic<u64> last = 0;
  return ++last;
}

u32 tModule::word(u32 number, u32 instance) const {
  const auto found = words.find({number, instance});
  return found == words.end() ? 0 : found->second;
}

tModule::tVersions tModule::firmware() const {
  const u32 address = memory.region(flashRegion::firmware).address;
  return {memory.get<u32>(address), memory.get<u32>(address + 4)};
}

void tModule::respond(std::string_view receiver, u32 number, Block* input, Block* output, Status& status,
                      const std::function<void(tCall&, tGuard&)>& handler) {
  if (status.isFatal()) return;
  tCall call;
  if (input) call.input = {input->getBufferPtr(status.code), input->getSize()};
  std::unique_lock guard(lock);
  tTraffic message{std::string(receiver), number, {call.input.begin(), call.input.end()}};
  if (const auto failure = failures.find(number); failure != failures.end() && failure->second.times > 0) {
    --failure->second.times;
    call.fail(failure->second.code);
  }
  if (cutOff != 0 && cutOffThread == std::this_thread::get_id() && untilCutOff-- == 0)
    call.fail(std::exchange(cutOff, 0));
  if (call) handler(call, guard);
  if (!guard) guard.lock();
  if (call && !call.reply.empty()) {
    i32 written = output ? 0 : code::internalInconsistency;
    if (output) output->writeBytes(call.reply, written);
    if (written < 0) call.fail(code::internalInconsistency);
  }
  message.code = call.code;
  keep(std::move(message));
  status.mergeCode(call.code);
}

void tModule::keep(tTraffic&& message) {
  constexpr std::size_t most = 10000;  // modules run for days
  if (traffic.size() == most) traffic.pop_front();
  traffic.push_back(std::move(message));
}

void tModule::control(u32 command, Block* input, Block* output, Status& status) {
  respond("driver", command, input, output, status, [&](tCall& call, auto&) { execute(command, call); });
}

void tModule::execute(u32 command, tCall& call) {
  switch (command) {
    case kDriverCmdStartDevice:
    case kDriverCmdAdapterControl2:
    case kDriverCmdAdapterControl3:
    case kDriverCmdBeginTEDSAccess:
    case kDriverCmdEndTEDSAccess:
    case kDriverCmdBeginStorageWrite:
    case kDriverCmdEndStorageWrite:
    case kDriverCmdControl16:
    case kDriverCmdRefreshAccessoryEEPROM:
    case kDriverCmdAccessoryChanged:
    case kDriverCmdAccessoryScanDone:
      return;

    case kDriverCmdSetDeviceEnabled:
      call.take<u32>();
      return;
    case kDriverCmdGetProductID:
      return call.put(model.productID);
    case kDriverCmdGetSimulated:
      return call.put(u32{isSimulated});
    case kDriverCmdGetSerialNumber:
      return call.put(serialNumber);

    case kDriverCmdGetAccessoryIdentity:
      return call.put(u32{!accessory.empty()}, u32{1});
    case kDriverCmdReadAccessoryEEPROM:
    case kDriverCmdWriteAccessoryEEPROM:
      return accessAccessory(command, call);

    case kDriverCmdGetFirmwareVersionWords: {
      const auto [newest, oldest] = firmwareBeforeUpdate.value_or(firmware());
      return call.put(newest, oldest, model.interfaceNumber);
    }
    case kDriverCmdEnterUpdateMode:
      if (!firmwareBeforeUpdate) firmwareBeforeUpdate = firmware();
      return;
    case kDriverCmdLeaveUpdateMode:
      firmwareBeforeUpdate.reset();
      return;
    case kDriverCmdReportUpdateFailure:
      call.take<i32>();
      if (call) firmwareBeforeUpdate.reset();
      return;
    case kDriverCmdCheckNormalMode:
      if (isInUpdateMode()) call.fail(code::updateRunning);
      return;
    case kDriverCmdGetFlashRegion:
    case kDriverCmdReadFlash:
    case kDriverCmdWriteFlash:
    case kDriverCmdEraseFlash:
      return accessFlash(command, call);

    case kDriverCmdSetVCXOCalDac: {
      const u32 code = call.take<u32>() & 0xFFFF;
      if (call) signals.clockCode = code;
      return;
    }
    case kDriverCmdSetTrimCapacitors:
      if (!family.hasTrimCapacitors) return call.fail(code::notSupported);
      for (u32 source = firstTrimSource; const std::byte value : call.takeBytes(9)) {
        words[{kRuntimeMsgWriteSourceOutput, source++}] = static_cast<u32>(value);
      }
      return;
    default:
      return call.fail(code::notSupported);
  }
}

void tModule::accessFlash(u32 command, tCall& call) {
  if (command == kDriverCmdGetFlashRegion) {
    const auto [address, size] = memory.region(call.take<i32>());
    return call.put(size, address);
  }
  const auto [address, count] = call.take<tMemory::tExtent>();
  if (command != kDriverCmdReadFlash && !isInUpdateMode()) return call.fail(code::notSupported);
  const std::span target = call.partOf(memory.bytes, address, count);
  if (command == kDriverCmdReadFlash) return call.putBytes(target);
  if (command == kDriverCmdEraseFlash) return void(std::ranges::fill(target, std::byte{0xFF}));
  std::ranges::copy(call.takeBytes(count), target.begin());
}

void tModule::accessAccessory(u32 command, tCall& call) {
  const u32 address = call.take<u16>(), count = call.take<u32>();
  if (accessory.empty()) return call.fail(code::notFound);
  const std::span target = call.partOf(accessory, address, count);
  if (command == kDriverCmdReadAccessoryEEPROM) return call.putBytes(target);
  std::ranges::copy(call.takeBytes(count), target.begin());
}

std::shared_ptr<tModule> findModule(const Guid& device) { return std::dynamic_pointer_cast<tModule>(find(device)); }

tPlugged::tPlugged(std::shared_ptr<tModule> given) : module(std::move(given)) { plugIn(module); }
tPlugged::tPlugged(std::string_view model, Wide name) : tPlugged(std::make_shared<tModule>(model, std::move(name))) {}
tPlugged::tPlugged(std::string_view model, const std::function<void(tModule&)>& prepare, Wide name)
    : module(std::make_shared<tModule>(model, std::move(name))) {
  prepare(*module);
  plugIn(module);
}
tPlugged::~tPlugged() {
  unplug(module->getGUID());
  zcs::tStore::open().remove(module->getGUID());
}
}  // namespace modules
