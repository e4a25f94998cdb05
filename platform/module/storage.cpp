// What the EEPROM supervisor answers.
#include <algorithm>

#include "platform/module/supervisors.h"

namespace modules {
namespace {
constexpr std::size_t textUnits = 5;
constexpr u32 dropPending = 270, copyExternalArea = 271, openAccess = 285, queryState = 286, closeAccess = 289;

struct tConstant {  // what a message about a calibration constant names
  u32 kind = 0, selector = 0, channel = 0;
  i32 low = 0;
  i16 lowExponent = 0;
  i32 high = 0;
  i16 highExponent = 0;
  u32 mode = 0, size = 0;
};

tConstant takeConstant(tCall& call) {
  tConstant constant;
  constant.kind = call.take<u32>();
  constant.selector = call.take<u32>();
  constant.channel = call.take<u32>();
  constant.low = call.take<i32>();
  constant.lowExponent = call.take<i16>();
  call.take<u16>();  // unit
  constant.high = call.take<i32>();
  constant.highExponent = call.take<i16>();
  call.take<u16>();
  constant.mode = call.take<u32>();
  constant.size = call.take<u32>();
  return constant;
}

u32 sizeOf(const tConstant& constant) { return constant.kind == storage::linearityOrder ? 1 : 4; }

// Position of a range +-1, 2 or 5 times a power of ten, counted from +-0.1
u32 rangeIndex(tConstant range) {
  for (; range.high != 0 && range.high % 10 == 0; range.high /= 10) ++range.highExponent;
  for (; range.low != 0 && range.low % 10 == 0; range.low /= 10) ++range.lowExponent;
  constexpr i32 digits[] = {1, 2, 5};
  const auto digit = std::ranges::find(digits, range.high);
  const bool isSymmetric = range.low == -range.high && range.lowExponent == range.highExponent;
  if (!isSymmetric || digit == std::end(digits) || range.highExponent < -1) return ~0u;
  return static_cast<u32>(3 * (range.highExponent + 1) + (digit - digits));
}

u32 offsetOf(const tModel& model, const tConstant& constant) {  // in the selected area; ~0: no such constant
  const auto [kind, selector, channel, mode] =
      std::tuple(constant.kind, constant.selector, constant.channel, constant.mode);
  const u32 place = kind == storage::linearityC1OrGain ? 0 : kind == storage::linearityC0OrOffset ? 4 : ~0u;
  if (model.family == eFamily::Corvik) {  // a pair for each converter and mode
    if (channel >= 3 || mode < 2 || mode > 8 || place == ~0u) return ~0u;
    return 16 + 8 * (7 * channel + mode - 2) + place;
  }
  if (model.family != eFamily::Vondra && model.family != eFamily::Yurek) return ~0u;

  struct tLayout {  // of one subsystem: polynomials by mode, then a pair for each range
    u32 start, channels, stride, polynomials, firstRange, ranges;
  };
  constexpr tLayout layouts[] = {{64, 8, 136, 4, 0, 7}, {1152, 4, 52, 1, 3, 4}};
  if (selector < 1 || selector > std::size(layouts)) return ~0u;
  const tLayout& layout = layouts[selector - 1];
  if (channel >= layout.channels || mode > layout.polynomials) return ~0u;
  const u32 start = layout.start + layout.stride * channel;
  constexpr u32 polynomialSize = 20;
  if (mode > 0) {
    if (kind < storage::linearityC3 || kind > storage::linearityOrder) return ~0u;
    return start + polynomialSize * (mode - 1) + 4 * (storage::linearityOrder - kind);
  }
  const u32 range = rangeIndex(constant) - layout.firstRange;
  if (range >= layout.ranges || place == ~0u) return ~0u;
  return start + polynomialSize * layout.polynomials + 8 * range + place;
}

tMemory::tExtent findConstant(tSession& session, tModule& module, const tConstant& constant, tCall& call) {
  const tMemory::tExtent area = module.memory.area(session.storage.selected);
  const u32 offset = offsetOf(module.model, constant);
  if (offset == ~0u || !area.size) call.fail(code::selectorOutOfRange);
  return {area.address + offset, sizeOf(constant)};
}

tMemory::tExtent findProperty(tSession& session, tModule& module, u32 id, u32 count, tCall& call) {
  struct tProperty {
    u32 id, offset, size;
    bool isExternal = false;  // in the external area, whatever is selected
  };
  constexpr tProperty properties[] = {{storage::calibrationDate, 0, 8},
                                      {storage::calibrationTemperature, 8, 4},
                                      {storage::channelReferences, 16, 32, true},
                                      {storage::trimPotentiometers, 48, 8}};
  const auto property = std::ranges::find(properties, id, &tProperty::id);
  if (property == std::end(properties)) return call.fail(code::selectorOutOfRange), tMemory::tExtent{};
  const tMemory::tExtent area =
      module.memory.area(property->isExternal ? value::externalCalibrationArea : session.storage.selected);
  if (!area.size) call.fail(code::selectorOutOfRange);
  if (count > property->size) call.fail(code::internalInconsistency);
  return {area.address + property->offset, count};
}

void read(tSession& session, tModule& module, tMemory::tExtent extent, tCall& call) {
  if (!module.memory.holds(extent.address, extent.size)) call.fail(code::outsideTable);
  if (!call) return;
  for (u32 i = 0; i < extent.size; ++i) call.put(session.storage.read(module.memory, extent.address + i));
}
void writePending(tSession& session, tModule& module, tMemory::tExtent extent, tCall& call) {
  const auto bytes = call.takeBytes(extent.size);
  if (!module.memory.holds(extent.address, extent.size)) call.fail(code::outsideTable);
  if (!call) return;
  for (u32 i = 0; i < extent.size; ++i) session.storage.pending[extent.address + i] = bytes[i];
}

void readString(tSession&, tModule& module, tCall& call) {
  const u32 id = call.take<u32>(), size = call.take<u32>();
  const auto text = module.memory.strings.find(id);
  if (text == module.memory.strings.end()) call.fail(code::selectorOutOfRange);
  if (size > module.memory.bytes.size()) call.fail(code::internalInconsistency);
  if (!call) return;
  const auto units = std::as_bytes(std::span(text->second));
  call.putBytes(units.first(std::min<std::size_t>(units.size(), size)));
  call.reply.resize(size);
}
void writeString(tModule& module, u32 id, tCall& call) {
  const auto bytes = call.takeBytes(call.take<u32>());
  const auto text = module.memory.strings.find(id);
  if (text == module.memory.strings.end()) call.fail(code::selectorOutOfRange);
  if (!call) return;
  Wide units(std::min(bytes.size() / sizeof(char16_t), textUnits), u'\0');
  std::memcpy(units.data(), bytes.data(), units.size() * sizeof(char16_t));
  text->second = units.substr(0, units.find(u'\0'));
}

void writeNow(tModule& module, u32 address, std::span<const std::byte> bytes, tCall& call) {
  if (call) std::ranges::copy(bytes, module.memory.bytes.begin() + address);
}

void accept(tSession&, tModule&, tCall&) {}

// Every message needs the module's normal firmware.
template <auto handler>
void guarded(tSession& session, tModule& module, tCall& call) {
  if (module.isInUpdateMode()) return call.fail(code::updateRunning);
  handler(session, module, call);
}
template <auto handler>
constexpr tMessage message(u32 number) {
  return {rolesOf(eRole::eeprom), number, guarded<handler>};
}

constexpr tMessage messages[] = {
    message<[](tSession& session, tModule&, tCall& call) {
      const i32 area = call.take<i32>();
      if (call) session.storage.selected = area;
    }>(kRuntimeMsgSelectArea),
    message<[](tSession& session, tModule&, tCall& call) { call.put(session.storage.selected); }>(kRuntimeMsgQueryArea),
    message<[](tSession&, tModule& module, tCall& call) {
      const auto [address, size] = module.memory.area(call.take<i32>());
      call.put(size, address);
    }>(kRuntimeMsgQueryAreaLayout),
    message<[](tSession&, tModule& module, tCall& call) {
      const auto [address, size] = module.memory.region(call.take<i32>());
      call.put(size, address);
    }>(kRuntimeMsgQueryRegion),
    message<accept>(kRuntimeMsgBeginRead),
    message<accept>(kRuntimeMsgBeginWrite),
    message<accept>(kRuntimeMsgEndAccess),
    message<[](tSession&, tModule& module, tCall& call) {
      const u32 address = call.take<u32>(), count = call.take<u32>();
      const auto bytes = call.takeBytes(count);
      if (!module.memory.holds(address, count)) call.fail(code::outsideTable);
      writeNow(module, address, bytes, call);
    }>(kRuntimeMsgWriteBytes),
    message<[](tSession& session, tModule& module, tCall& call) {
      const u32 address = call.take<u32>(), count = call.take<u32>();
      writePending(session, module, {address, count}, call);
    }>(kRuntimeMsgWriteByte),
    message<[](tSession& session, tModule& module, tCall& call) {
      const u32 address = call.take<u32>(), count = call.take<u32>();
      read(session, module, {address, count}, call);
    }>(kRuntimeMsgReadBytes),
    message<[](tSession& session, tModule& module, tCall& call) {
      const u32 address = call.take<u32>();
      call.take<u32>();  // always 1
      read(session, module, {address, call.take<u32>()}, call);
    }>(kRuntimeMsgReadBlock),
    message<[](tSession& session, tModule& module, tCall&) {
      for (const auto& [address, byte] : session.storage.pending) module.memory.bytes[address] = byte;
      session.storage.pending.clear();
    }>(kRuntimeMsgCommitArea),
    message<[](tSession& session, tModule&, tCall&) { session.storage.pending.clear(); }>(dropPending),
    message<[](tSession&, tModule& module, tCall& call) {
      const tMemory::tExtent external = module.memory.area(value::externalCalibrationArea),
                             self = module.memory.area(value::selfCalibrationArea);
      const auto source = std::span(module.memory.bytes).subspan(external.address, std::min(external.size, self.size));
      writeNow(module, self.address, source, call);
    }>(copyExternalArea),
    message<[](tSession& session, tModule& module, tCall& call) {
      writePending(session, module, findConstant(session, module, takeConstant(call), call), call);
    }>(kRuntimeMsgCalibrationCommand),
    message<[](tSession& session, tModule& module, tCall& call) {
      read(session, module, findConstant(session, module, takeConstant(call), call), call);
    }>(kRuntimeMsgReadCalConstant),
    message<[](tSession& session, tModule& module, tCall& call) {
      const u32 id = call.take<u32>(), count = call.take<u32>();
      writePending(session, module, findProperty(session, module, id, count, call), call);
    }>(kRuntimeMsgWriteProperty),
    message<[](tSession& session, tModule& module, tCall& call) {
      const u32 id = call.take<u32>(), count = call.take<u32>();
      read(session, module, findProperty(session, module, id, count, call), call);
    }>(kRuntimeMsgReadProperty),
    message<[](tSession&, tModule& module, tCall& call) { writeString(module, call.take<u32>(), call); }>(
        kRuntimeMsgWriteStringWithId),
    message<[](tSession&, tModule& module, tCall& call) { writeString(module, storage::informationString, call); }>(
        kRuntimeMsgWriteString),
    message<readString>(kRuntimeMsgReadStringWithId),
    message<readString>(kRuntimeMsgReadString),
    message<accept>(openAccess),
    message<[](tSession&, tModule&, tCall& call) { call.put(u32{0}); }>(queryState),
    message<[](tSession&, tModule& module, tCall& call) {
      const u32 address = call.take<u32>(), count = call.take<u32>();
      if (!module.memory.holds(address, count)) call.fail(code::outsideTable);
      if (call) std::ranges::fill(std::span(module.memory.bytes).subspan(address, count), std::byte{0xFF});
    }>(kRuntimeMsgEraseRange),
    message<accept>(closeAccess),
};
}  // namespace

std::span<const tMessage> storageMessages() { return messages; }
}  // namespace modules
