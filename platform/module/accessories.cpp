#include "platform/module/accessories.h"

#include <algorithm>
#include <cstring>
#include <deque>

#include "platform/names.h"
#include "platform/qxpalu/kernel.h"
#include "platform/qxpalu/sync.h"

namespace modules {
namespace {
constexpr std::size_t imageSize = 1024, readableSize = imageSize - 2;  // nobody reads the last two bytes
constexpr std::size_t crcSize = 2;

struct tImage {
  std::vector<std::byte> bytes = std::vector<std::byte>(imageSize);
  std::size_t end = 0;
  void add(std::span<const std::byte> content) {
    if (content.size() > readableSize - end) throw std::length_error("an accessory holds 1024 bytes");
    std::ranges::copy(content, bytes.begin() + static_cast<std::ptrdiff_t>(end));
    end += content.size();
  }
  template <class T>
  void put(T value) {
    add(std::as_bytes(std::span(&value, 1)));
  }
  void put(std::string_view text) {
    put(static_cast<u16>(text.size()));
    add(std::as_bytes(std::span(text)));
  }
  void set(std::size_t at, std::size_t value) {
    const u16 word = static_cast<u16>(value);
    std::memcpy(bytes.data() + at, &word, sizeof word);
  }
  void close(std::size_t start) {  // length in front, checksum behind
    set(start, end + crcSize - start);
    put(accessoryCRC(std::span(bytes).subspan(start, end - start)));
  }
};

constexpr std::array<u16, 256> crcTable = [] {
  std::array<u16, 256> table{};
  for (u32 i = 0; i < table.size(); ++i) {
    u32 crc = i << 8;
    for (int bit = 0; bit < 8; ++bit) crc = (crc << 1) ^ (crc & 0x8000 ? 0x8005 : 0);
    table[i] = static_cast<u16>(crc);
  }
  return table;
}();

using tEvent = std::array<std::byte, 21>;  // u32 kind, device, u8 retry count
constexpr u32 connectionChanged = 1;       // event kind

u32 kindOf(const tEvent& event) {
  u32 kind;
  std::memcpy(&kind, event.data(), sizeof kind);
  return kind;
}

class tEventQueue {  // one for the process
 public:
  void post(const tEvent& event) {
    std::lock_guard lock(guard);
    events.push_back(event);
    if (wakeUp) syncSignal(wakeUp);
  }
  void call(u32 function, std::span<const std::byte> input, std::span<std::byte> output, Status& status) {
    switch (function) {
      case accessoryQueue::postEvent: {
        tEvent event;
        if (input.size() < event.size()) return void(status.mergeCode(code::internalInconsistency));
        std::memcpy(event.data(), input.data(), event.size());
        return post(event);
      }
      case accessoryQueue::fetchEvent: {
        if (output.size() < sizeof(tEvent)) return void(status.mergeCode(code::internalInconsistency));
        std::lock_guard lock(guard);
        const tEvent event = events.empty() ? tEvent{} : events.front();
        if (!events.empty()) events.pop_front();
        std::memcpy(output.data(), event.data(), event.size());
        return;
      }
      case accessoryQueue::registerWakeUpEvent: {
        if (input.size() < sizeof wakeUp) return void(status.mergeCode(code::internalInconsistency));
        std::lock_guard lock(guard);
        std::memcpy(&wakeUp, input.data(), sizeof wakeUp);
        for (std::size_t i = 0; i < events.size(); ++i) syncSignal(wakeUp);
        return;
      }
      case accessoryQueue::unregisterWakeUpEvent: {
        std::lock_guard lock(guard);
        wakeUp = 0;
        // A thread that ended without fetching its stop event must not end the next one.
        std::erase_if(events, [](const tEvent& event) { return kindOf(event) == accessoryQueue::stopThread; });
        return;
      }
      case accessoryQueue::beginStop:
        return;  // the stop event itself is posted after it
      default:
        status.mergeCode(code::notSupported);
    }
  }

 private:
  std::mutex guard;
  std::deque<tEvent> events;
  u64 wakeUp = 0;
};
tEventQueue& eventQueue() {
  static tEventQueue& queue = *new tEventQueue;  // detection threads may outlast static objects
  return queue;
}

[[maybe_unused]] const bool isRegistered = [] {
  registerKernelObject("nOSTRA100::tAccEventQueueDispatcher",
                       [](u32 function, std::span<const std::byte> input, std::span<std::byte> output, Status& status) {
                         eventQueue().call(function, input, output, status);
                       });
  return true;
}();
}  // namespace

u16 accessoryCRC(std::span<const std::byte> bytes) {
  u16 crc = 0xFFFF;
  for (const std::byte byte : bytes) {
    for (const u8 step : {static_cast<u8>(byte), u8{0}}) {
      crc = static_cast<u16>(crcTable[(crc >> 8) ^ step] ^ (crc << 8));
    }
  }
  return crc;
}

std::vector<std::byte> accessoryImage(u16 vendor, u16 product, u32 number, std::string_view name,
                                      std::string_view family, std::span<const tAccessoryBlock> blocks) {
  constexpr std::size_t firstBlock = 4;  // place of the offset; a block has that of its successor in the same place
  constexpr u16 version = 1, requirement = 0;
  tImage image;
  for (const u16 word : {0, 0, 0}) image.put(word);
  for (const u16 word : {vendor, product, u16{0}, u16{0}, version}) image.put(word);
  image.put(number);
  image.put(u16{0});
  image.put(requirement);
  image.put(u8{0});  // the driver wants no word of it
  image.put(name);
  image.put(family);
  const std::size_t headerEnd = image.end + crcSize;
  if (!blocks.empty()) image.set(firstBlock, headerEnd);
  image.close(0);

  for (std::size_t i = 0; i < blocks.size(); ++i) {
    const std::span<const std::byte> content = blocks[i].content;
    // The slots of a connection counter are rewritten in place, so they lie behind the block and its checksum.
    const std::size_t inside =
        blocks[i].id == accessoryBlock::connectionCounter ? std::min<std::size_t>(5, content.size()) : content.size();
    const std::size_t start = image.end, end = start + 6 + content.size() + crcSize;
    for (const std::size_t word : {std::size_t{0}, std::size_t{blocks[i].id}, i + 1 < blocks.size() ? end : 0}) {
      image.put(static_cast<u16>(word));
    }
    image.add(content.first(inside));
    image.close(start);
    image.add(content.subspan(inside));
  }
  return std::move(image.bytes);
}

void postAccessoryEvent(const Guid& device) {
  tEvent event{};
  std::memcpy(event.data(), &connectionChanged, sizeof connectionChanged);
  std::memcpy(event.data() + sizeof connectionChanged, device.bytes.data(), device.bytes.size());
  eventQueue().post(event);
}
}  // namespace modules
