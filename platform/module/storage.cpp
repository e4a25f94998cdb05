// What the EEPROM supervisor answers.
#include "platform/module/storage.h"

#include <algorithm>

#include "platform/module/supervisors.h"

namespace modules {
namespace {
constexpr std::size_t textUnits = 5;

tMemory::tExtent findConstant(tSession& session, tModule& module, tCall& call) {
  const auto constant = call.take<tConstant>();
  const tMemory::tExtent area = module.memory.area(session.area);
  const u32 offset = module.family.placeOf ? module.family.placeOf(constant) : noPlace;
  if (offset == noPlace || !area.size) call.fail(code::selectorOutOfRange);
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

void putLayout(tModule& module, u32 message, tMemory::tExtent place, tCall& call) {
  const u32 told = module.answer(message);  // a wrong size
  call.put(told ? told : place.size, place.address);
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
       putLayout(module, kRuntimeMsgQueryAreaLayout, module.memory.area(call.take<i32>()), call);
     }},
    {eeprom, kRuntimeMsgQueryRegion,
     [](tSession&, tModule& module, tCall& call) {
       putLayout(module, kRuntimeMsgQueryRegion, module.memory.region(call.take<i32>()), call);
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
    {eeprom, kRuntimeMsgDropPending, [](tSession& session, tModule&, tCall&) { session.pending.clear(); }},
    {eeprom, kRuntimeMsgCopyExternalArea,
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
    {eeprom, kRuntimeMsgOpenAccess, accept},
    {eeprom, kRuntimeMsgQueryState, [](tSession&, tModule&, tCall& call) { call.put(u32{0}); }},
    {eeprom, kRuntimeMsgEraseRange,
     [](tSession&, tModule& module, tCall& call) {
       const auto [address, count] = call.take<tMemory::tExtent>();
       std::ranges::fill(call.partOf(module.memory.bytes, address, count), std::byte{0xFF});
     }},
    {eeprom, kRuntimeMsgCloseAccess, accept},
};
}  // namespace

std::span<const tMessage> storageMessages() { return messages; }
}  // namespace modules
