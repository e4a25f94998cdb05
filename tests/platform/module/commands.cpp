// Simulated modules answer the commands of the driver channel.
#include <random>
#include <thread>

#include "fixture.h"
#include "platform/module/accessories.h"

namespace {
// Sends driver commands to simulated modules and compares replies, codes and the recorded traffic.
// A command takes its input and output as blocks of raw bytes, which the helpers below build from
// words. Supervisors made for the same module reach it by its GUID, so both ways act on one state,
// such as the update mode. Further tests cover several threads, damaged blocks and the memory
// image of accessories.
constexpr i32 kFailure = -9;

// Joins the raw bytes of the words without padding, so the type of an argument decides its width:
// bytesOf(u16{0}, 4u) has 6 bytes. A literal of the wrong type therefore makes a different
// command.
template <class... Words>
std::vector<std::byte> bytesOf(Words... words) {
  std::vector<std::byte> bytes;
  const auto add = [&](auto word) {
    const auto raw = std::as_bytes(std::span(&word, 1));
    bytes.insert(bytes.end(), raw.begin(), raw.end());
  };
  (add(words), ...);
  return bytes;
}

// The reply must have its size beforehand, as the module writes into its bytes and sees that size
// as the room it has. An empty input or reply is passed as no block at all, not as a block of
// length 0.
i32 command(tModule& module, u32 number, std::vector<std::byte> input, std::vector<std::byte>& reply) {
  Status status;
  nQXMRL100::tFixedSizeControlParameterBlock in(input.data(), static_cast<u32>(input.size())),
      out(reply.data(), static_cast<u32>(reply.size()));
  module.control(number, input.empty() ? nullptr : &in, reply.empty() ? nullptr : &out, status);
  return status.code;
}
i32 command(tModule& module, u32 number, std::vector<std::byte> input = {}) {
  std::vector<std::byte> none;
  return command(module, number, std::move(input), none);
}
const std::vector<std::byte> someAccessory =
    modules::accessoryImage(1, accessory::tbR869, 5, "TB-R869", "PXIe QV 32-chan thermocouple");

TEST(ModuleCommands, answer) {
  struct tCase {
    u32 number;
    std::vector<std::byte> input, reply;
    i32 code = 0;
  };
  const u32 D = 0x10031114;
  // Flash commands take an address and a length. The memory ends at 0xA000, so 2 bytes from 0x9FFF
  // are one too many. For 8 and ~0u the sum would wrap around to 7 in 32 bits, and the request
  // still has to be refused. Inputs that are absent or too short give internalInconsistency.
  const tCase cases[] = {
      {kDriverCmdStartDevice, {}, {}},
      {kDriverCmdEndTEDSAccess, {}, {}},  // without a begin
      {kDriverCmdSetDeviceEnabled, bytesOf(1u), {}},
      {kDriverCmdSetDeviceEnabled, {}, {}, code::internalInconsistency},
      {kDriverCmdSetDeviceEnabled, bytesOf(u16{1}), {}, code::internalInconsistency},
      {kDriverCmdGetProductID, {}, bytesOf(0x74B2C4C4u)},
      {kDriverCmdGetProductID, {}, {}, code::internalInconsistency},
      {kDriverCmdGetSimulated, {}, bytesOf(0u)},
      {kDriverCmdGetAccessoryIdentity, {}, bytesOf(0u, 1u)},
      {kDriverCmdReadAccessoryEEPROM, bytesOf(u16{0}, 4u), bytesOf(0u), code::notFound},
      {kDriverCmdGetFirmwareVersionWords, {}, bytesOf(D, D, D)},
      {kDriverCmdCheckNormalMode, {}, {}},
      {kDriverCmdGetFlashRegion, bytesOf(0), bytesOf(8192u, 0x8000u)},
      {kDriverCmdGetFlashRegion, bytesOf(1), bytesOf(14u, 0x10u)},
      {kDriverCmdGetFlashRegion, bytesOf(2), bytesOf(0u, 0u)},  // this model keeps no power-up states
      {kDriverCmdReadFlash, bytesOf(0u, 8u), bytesOf(4u, ~0u)},
      {kDriverCmdReadFlash, bytesOf(0x10u, 14u),
       bytesOf(u16{userInformation::autoUpdate}, u16{2}, u16{1}, u16{userInformation::installedVersion}, u16{4}, u16{0},
               u16{0x0100})},
      {kDriverCmdReadFlash, bytesOf(0x9FFFu, 2u), bytesOf(u16{0}), code::outsideTable},
      {kDriverCmdReadFlash, bytesOf(8u, ~0u), bytesOf(0u), code::outsideTable},
      {kDriverCmdWriteFlash, bytesOf(0x8000u, 4u, 1u), {}, code::notSupported},  // not in normal mode
      {kDriverCmdSetTrimCapacitors, std::vector<std::byte>(9), {}, code::notSupported},
      {999, {}, {}, code::notSupported},
  };
  // One module serves the whole table, so a case meets the state that the earlier ones left.
  const tPlugged module("PXIe-R869");
  for (const tCase& c : cases) {
    SCOPED_TRACE(&c - cases);
    std::vector<std::byte> reply(c.reply.size());
    EXPECT_EQ(command(*module, c.number, c.input, reply), c.code) << c.number;
    // After an error only the code counts; the content of the reply is left open.
    if (c.code == 0) {
      EXPECT_EQ(reply, c.reply) << c.number;
    }
    // Refused commands are recorded as well, with the code they ended in.
    ASSERT_FALSE(module->traffic.empty());
    EXPECT_EQ(module->traffic.back().number, c.number);
    EXPECT_EQ(module->traffic.back().input, c.input);
    EXPECT_EQ(module->traffic.back().code, c.code);
  }
}

TEST(ModuleCommands, updateReplacesTheRunningFirmwareAtItsEnd) {
  const tPlugged module("PXIe-R869");
  const auto versions = [&] {
    // Three version words of 4 bytes.
    std::vector<std::byte> words(12);
    EXPECT_EQ(command(*module, kDriverCmdGetFirmwareVersionWords, {}, words), 0);
    return words;
  };
  const u32 D = 0x10031114;
  EXPECT_EQ(command(*module, kDriverCmdEnterUpdateMode), 0);
  EXPECT_EQ(command(*module, kDriverCmdCheckNormalMode), code::updateRunning);
  tSupervised eeprom("tEEPROMSupervisor", module->getGUID());
  // During an update the supervisor still takes a commit, but refuses to begin a read.
  EXPECT_EQ(eeprom.codeOf(action::commit), 0);
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgBeginRead), code::updateRunning);

  // The 8192 bytes from 0x8000 reach up to 0x9FFF, so the next line looks at the last byte erased.
  EXPECT_EQ(command(*module, kDriverCmdEraseFlash, bytesOf(0x8000u, 8192u)), 0);
  EXPECT_EQ(module->memory.bytes[0x9FFF], std::byte{0xFF});
  // Address, length, then the 8 bytes themselves: the words 9 and 3. They are in the flash at
  // once, but the versions reported change only when the update mode is left, and the third word
  // stays as it was.
  EXPECT_EQ(command(*module, kDriverCmdWriteFlash, bytesOf(0x8000u, 8u, 9u, 3u)), 0);
  EXPECT_EQ(versions(), bytesOf(D, D, D));
  EXPECT_EQ(command(*module, kDriverCmdLeaveUpdateMode), 0);
  EXPECT_EQ(versions(), bytesOf(9u, 3u, D));
  EXPECT_EQ(eeprom.codeOf(kRuntimeMsgBeginRead), 0);

  EXPECT_EQ(command(*module, kDriverCmdEnterUpdateMode), 0);
  // Reporting a failure ends the update mode too, without a separate command to leave it.
  EXPECT_EQ(command(*module, kDriverCmdReportUpdateFailure, bytesOf(code::internalInconsistency)), 0);
  EXPECT_EQ(command(*module, kDriverCmdCheckNormalMode), 0);
}

TEST(ModuleCommands, failsOnRequestWithoutEffect) {
  const tPlugged module("PXIe-R869");
  // The next two of these commands fail with the given code. The check after them shows that the
  // module did not enter the update mode, and the third attempt works.
  module->fail(kDriverCmdEnterUpdateMode, kFailure, 2);
  EXPECT_EQ(command(*module, kDriverCmdEnterUpdateMode), kFailure);
  EXPECT_EQ(command(*module, kDriverCmdEnterUpdateMode), kFailure);
  EXPECT_EQ(command(*module, kDriverCmdCheckNormalMode), 0);
  EXPECT_EQ(command(*module, kDriverCmdEnterUpdateMode), 0);
  EXPECT_EQ(command(*module, kDriverCmdCheckNormalMode), code::updateRunning);
}

TEST(ModuleCommands, daysOfThemNeedNoMoreMemory) {
  const tPlugged module("PXIe-R869");
  for (int i = 0; i < 50000; ++i) command(*module, kDriverCmdBeginTEDSAccess);
  // After so many commands the record has reached its limit. One more leaves the size unchanged
  // and yet stands at the end, so an older entry must have made room.
  const std::size_t kept = module->traffic.size();
  command(*module, kDriverCmdEndTEDSAccess);
  EXPECT_EQ(module->traffic.size(), kept);
  EXPECT_EQ(module->traffic.back().number, kDriverCmdEndTEDSAccess);
}

TEST(ModuleCommands, severalThreadsAtOnce) {
  const tPlugged module("PXIe-R869");
  std::vector<std::thread> threads;
  for (u32 i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      tSupervised eeprom("tEEPROMSupervisor", module->getGUID());
      for (int k = 0; k < 200; ++k) {
        std::vector<std::byte> id(4);
        command(*module, kDriverCmdGetProductID, {}, id);
        command(*module, kDriverCmdSetVCXOCalDac, bytesOf(100u));
        eeprom.codeOf(kRuntimeMsgBeginRead);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  // 200 rounds of three commands per thread, plus one that comes with its supervisor: 4 * 601 =
  // 2404. A lost entry would show here, and the number is small enough for the record to keep them
  // all.
  EXPECT_EQ(module->traffic.size(), 4 * (1 + 3 * 200));
}

TEST(ModuleCommands, damagedBlocksDoNoHarm) {
  // The fixed seed gives the same sequence in each run, so a failure can be repeated.
  std::mt19937 random(1);
  // Among them are the last byte of the memory and its size, 0x9FFF and 0xA000, and the limits of
  // 16-bit, signed and unsigned 32-bit numbers.
  const u32 edges[] = {0, 1, 2, 4, 17, 18, 256, 0xFFFF, 0x10000, 0x9FFF, 0xA000, 0x7FFFFFFF, 0x80000000, ~0u, 14694};
  // First and last number of a range, both included.
  constexpr std::pair<u32, u32> numbers[] = {{0, 99}, {255, 289}, {400, 441}, {800, 814}, {908, 921}, {3233, 3234}};
  for (const std::string_view model : {"PXIe-R812", "PXIe-R821", "PXIe-R573"}) {
    const tPlugged module(model, [](tModule& m) { m.bench.sensors[1] = {}; });
    for (const modules::tClassRow* row : modules::supervisorClasses()) {
      if (row->role == modules::eRole::remote) continue;  // a manager of the component answers
      tSupervised supervised(row->name, module->getGUID());
      for (const auto& [first, last] : numbers) {
        for (u32 number = first; number <= last; ++number) {
          std::vector<u32> words(random() % 12);
          for (u32& word : words) word = edges[random() % std::size(edges)];
          // Up to 3 bytes are cut off, so that a block may end within a word. An empty block is
          // not cut, because its unsigned size would wrap around.
          const u32 size = static_cast<u32>(4 * words.size()), cut = size ? random() % 4 : 0;
          std::array<std::byte, 64> reply;
          nQXMRL100::tFixedSizeControlParameterBlock in(words.data(), size - cut), out(reply.data(), random() % 64);
          Status status;
          module->control(number, &in, &out, status);
          // The supervisor must not start with the error that the module has just reported.
          status.clear();
          // About one call in eight gets no output block.
          supervised.supervisor->control(number, &in, random() % 8 ? &out : nullptr, status);
        }
      }
    }
    // No command, however damaged, may have made the memory grow or shrink.
    EXPECT_EQ(module->memory.bytes.size(), 0xA000u) << model;
  }
}

TEST(Accessories, checksumAndImage) {
  const auto crc = [](std::string_view text) { return modules::accessoryCRC(std::as_bytes(std::span(text))); };
  // Without any bytes the checksum is its start value.
  EXPECT_EQ(crc(""), 0xFFFF);
  EXPECT_EQ(crc("abc"), 0x9AAA);
  EXPECT_EQ(crc("123456789"), 0x52AC);

  // The counter's slots lie behind its block, the next block behind them.
  const modules::tAccessoryBlock blocks[] = {
      {accessoryBlock::connectionCounter, bytesOf(1000u, u8{2}, 17u, u16{0x1234}, 0u, u16{0})},
      {accessoryBlock::scalingList, bytesOf(u16{0})}};
  const auto image = modules::accessoryImage(1, accessory::tbR869, 5, "TB", "family", blocks);
  ASSERT_EQ(image.size(), 1024u);
  // Copied byte by byte instead of read through a pointer, since offsets may be odd: of counter
  // and counter + 13 one always is.
  const auto word = [&](u32 at) {
    u16 value;
    std::memcpy(&value, &image[at], sizeof value);
    return value;
  };
  // The first word of a block is its length including the checksum, which takes the last two bytes
  // and covers those before it.
  const auto isValid = [&](u32 at) {
    return modules::accessoryCRC(std::span(image).subspan(at, word(at) - 2u)) == word(at + word(at) - 2u);
  };
  const u32 counter = word(4), scaling = word(counter + 4);
  EXPECT_EQ(word(8), accessory::tbR869);
  // Six bytes of header, five of content (1000 and the slot count 2) and two of checksum. The two
  // slots of 6 bytes each are not part of this length, so the next block starts at counter + 13 +
  // 12.
  EXPECT_EQ(word(counter), 13);
  EXPECT_EQ(word(counter + 13), 17);  // first slot
  EXPECT_EQ(scaling, counter + 13 + 12);
  EXPECT_EQ(word(scaling + 2), accessoryBlock::scalingList);
  EXPECT_EQ(word(scaling + 4), 0);
  for (const u32 block : {0u, counter, scaling}) EXPECT_TRUE(isValid(block)) << block;
}

TEST(Accessories, comeAndGo) {
  const tPlugged module("PXIe-R869");
  // The first of the two identity words tells whether an accessory is there: 0 without one, 1 with
  // one.
  std::vector<std::byte> identity(8), head(8);
  module->setAccessory(someAccessory);
  EXPECT_EQ(command(*module, kDriverCmdGetAccessoryIdentity, {}, identity), 0);
  EXPECT_EQ(identity, bytesOf(1u, 1u));
  // A 16-bit address, a 32-bit length and the data. Reading 8 bytes back from there gives the 7
  // followed by zeros.
  EXPECT_EQ(command(*module, kDriverCmdWriteAccessoryEEPROM, bytesOf(u16{1000}, 2u, u16{7})), 0);
  EXPECT_EQ(command(*module, kDriverCmdReadAccessoryEEPROM, bytesOf(u16{1000}, 8u), head), 0);
  EXPECT_EQ(head, bytesOf(7u, 0u));
  // 1020 + 8 goes beyond the 1024 bytes of the image.
  EXPECT_EQ(command(*module, kDriverCmdReadAccessoryEEPROM, bytesOf(u16{1020}, 8u), head), code::outsideTable);
  // An empty image takes the accessory away.
  module->setAccessory({});
  EXPECT_EQ(command(*module, kDriverCmdGetAccessoryIdentity, {}, identity), 0);
  EXPECT_EQ(identity, bytesOf(0u, 1u));
  module->setAccessory(std::vector<std::byte>(1));  // a damaged one
  EXPECT_EQ(command(*module, kDriverCmdReadAccessoryEEPROM, bytesOf(u16{0}, 8u), head), code::outsideTable);
}
}  // namespace
