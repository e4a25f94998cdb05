// What the EEPROM supervisor answers.
#include <algorithm>

#include "platform/module/supervisors.h"

namespace modules {
namespace {
constexpr std::size_t textUnits = 5;
constexpr u32 dropPending = 270, copyExternalArea = 271, openAccess = 285, queryState = 286, closeAccess = 289;

struct tConstant {  // how a message names a calibration constant
  u32 kind = 0, selector = 0, channel = 0;
  struct tLimit {
    i32 mantissa = 0;
    i16 exponent = 0;
    u16 unit = 0;
  } low, high;  // of the range
  u32 mode = 0, size = 0;
};
static_assert(sizeof(tConstant) == 36);

// Position of a range +-1, 2 or 5 times a power of ten, counted from +-0.1
u32 rangeIndex(tConstant::tLimit low, tConstant::tLimit high) {
  for (tConstant::tLimit* limit : {&low, &high}) {
    for (; limit->mantissa != 0 && limit->mantissa % 10 == 0; limit->mantissa /= 10) ++limit->exponent;
  }
  constexpr i32 digits[] = {1, 2, 5};
  const auto digit = std::ranges::find(digits, high.mantissa);
  if (digit == std::end(digits) || low.mantissa != -*digit || low.exponent != high.exponent || high.exponent < -1) {
    return ~0u;
  }
  return static_cast<u32>(3 * (high.exponent + 1) + (digit - digits));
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
  const u32 range = rangeIndex(constant.low, constant.high) - layout.firstRange;
  if (range >= layout.ranges || place == ~0u) return ~0u;
  return start + polynomialSize * layout.polynomials + 8 * range + place;
}

tMemory::tExtent findConstant(tSession& session, tModule& module, tCall& call) {
  const auto constant = call.take<tConstant>();
  const tMemory::tExtent area = module.memory.area(session.area);
  const u32 offset = offsetOf(module.model, constant);
  if (offset == ~0u || !area.size) call.fail(code::selectorOutOfRange);
  return {area.address + offset, constant.kind == storage::linearityOrder ? 1u : 4u};
}

tMemory::tExtent findProperty(tSession& session, tModule& module, tCall& call) {
  const u32 id = call.take<u32>(), count = call.take<u32>();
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
      module.memory.area(property->isExternal ? value::externalCalibrationArea : session.area);
  if (!area.size) call.fail(code::selectorOutOfRange);
  if (count > property->size) call.fail(code::internalInconsistency);
  return {area.address + property->offset, count};
}

void read(tSession& session, tModule& module, tMemory::tExtent extent, tCall& call) {
  u32 address = extent.address;
  for (const std::byte stored : call.partOf(module.memory.bytes, address, extent.size)) {
    const auto written = session.pending.find(address++);
    call.put(written == session.pending.end() ? stored : written->second);
  }
}
void writePending(tSession& session, tModule& module, tMemory::tExtent extent, tCall& call) {
  call.partOf(module.memory.bytes, extent.address, extent.size);  // there must be one
  u32 address = extent.address;
  for (const std::byte byte : call.takeBytes(extent.size)) session.pending[address++] = byte;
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

constexpr u32 eeprom = rolesOf(eRole::eeprom);
constexpr tMessage messages[] = {
    {eeprom, kRuntimeMsgSelectArea,
     [](tSession& session, tModule&, tCall& call) {
       const i32 area = call.take<i32>();
       if (call) session.area = area;
     }},
    {eeprom, kRuntimeMsgQueryArea, [](tSession& session, tModule&, tCall& call) { call.put(session.area); }},
    {eeprom, kRuntimeMsgQueryAreaLayout,
     [](tSession&, tModule& module, tCall& call) {
       const auto [address, size] = module.memory.area(call.take<i32>());
       call.put(size, address);
     }},
    {eeprom, kRuntimeMsgQueryRegion,
     [](tSession&, tModule& module, tCall& call) {
       const auto [address, size] = module.memory.region(call.take<i32>());
       call.put(size, address);
     }},
    {eeprom, kRuntimeMsgBeginRead, accept},
    {eeprom, kRuntimeMsgBeginWrite, accept},
    {eeprom, kRuntimeMsgEndAccess, accept},
    {eeprom, kRuntimeMsgWriteBytes,
     [](tSession&, tModule& module, tCall& call) {
       const auto [address, count] = call.take<tMemory::tExtent>();
       const std::span target = call.partOf(module.memory.bytes, address, count);
       std::ranges::copy(call.takeBytes(count), target.begin());
     }},
    {eeprom, kRuntimeMsgWriteByte,
     [](tSession& session, tModule& module, tCall& call) {
       writePending(session, module, call.take<tMemory::tExtent>(), call);
     }},
    {eeprom, kRuntimeMsgReadBytes,
     [](tSession& session, tModule& module, tCall& call) {
       read(session, module, call.take<tMemory::tExtent>(), call);
     }},
    {eeprom, kRuntimeMsgReadBlock,
     [](tSession& session, tModule& module, tCall& call) {
       const u32 address = call.take<u32>();
       call.take<u32>();  // always 1
       read(session, module, {address, call.take<u32>()}, call);
     }},
    {eeprom, kRuntimeMsgCommitArea,
     [](tSession& session, tModule& module, tCall&) {
       for (const auto& [address, byte] : session.pending) module.memory.bytes[address] = byte;
       session.pending.clear();
     }},
    {eeprom, dropPending, [](tSession& session, tModule&, tCall&) { session.pending.clear(); }},
    {eeprom, copyExternalArea,
     [](tSession&, tModule& module, tCall&) {
       const tMemory::tExtent external = module.memory.area(value::externalCalibrationArea),
                              self = module.memory.area(value::selfCalibrationArea);
       std::copy_n(&module.memory.bytes[external.address], std::min(external.size, self.size),
                   &module.memory.bytes[self.address]);
     }},
    {eeprom, kRuntimeMsgCalibrationCommand,
     [](tSession& session, tModule& module, tCall& call) {
       writePending(session, module, findConstant(session, module, call), call);
     }},
    {eeprom, kRuntimeMsgReadCalConstant,
     [](tSession& session, tModule& module, tCall& call) {
       read(session, module, findConstant(session, module, call), call);
     }},
    {eeprom, kRuntimeMsgWriteProperty,
     [](tSession& session, tModule& module, tCall& call) {
       writePending(session, module, findProperty(session, module, call), call);
     }},
    {eeprom, kRuntimeMsgReadProperty,
     [](tSession& session, tModule& module, tCall& call) {
       read(session, module, findProperty(session, module, call), call);
     }},
    {eeprom, kRuntimeMsgWriteStringWithId,
     [](tSession&, tModule& module, tCall& call) { writeString(module, call.take<u32>(), call); }},
    {eeprom, kRuntimeMsgWriteString,
     [](tSession&, tModule& module, tCall& call) { writeString(module, storage::informationString, call); }},
    {eeprom, kRuntimeMsgReadStringWithId, readString},
    {eeprom, kRuntimeMsgReadString, readString},
    {eeprom, openAccess, accept},
    {eeprom, queryState, [](tSession&, tModule&, tCall& call) { call.put(u32{0}); }},
    {eeprom, kRuntimeMsgEraseRange,
     [](tSession&, tModule& module, tCall& call) {
       const auto [address, count] = call.take<tMemory::tExtent>();
       std::ranges::fill(call.partOf(module.memory.bytes, address, count), std::byte{0xFF});
     }},
    {eeprom, closeAccess, accept},
};
}  // namespace

std::span<const tMessage> storageMessages() { return messages; }
}  // namespace modules
