// Register windows of the timing chip.
#include "platform/module/module.h"
#include "platform/qxtolk3ru/mappedIO.h"

namespace modules {
namespace {
using nQXTOLK3R100::kInputWindow, nQXTOLK3R100::kDataWindow, nQXTOLK3R100::kOutputWindow;

constexpr u32 inputStatus = 0x40;  // reading; writing commands the converters
constexpr u32 scanNow = 1, scanNowByConverter = 0x40000;
constexpr u32 fifoEmpty = 1u << 12;
constexpr u32 readableRegisters = 8;

class tWindow : public nQXTOLK3R100::iRegisterBus {  // asks for its module anew, since it may be gone
 public:
  tWindow(const Guid& device, u32 window) : device(device), window(window) {}
  u8 read8(u32 address, Status& status) override { return static_cast<u8>(read32(address, status)); }
  u16 read16(u32 address, Status& status) override { return static_cast<u16>(read32(address, status)); }
  u32 read32(u32 address, Status& status) override {
    const auto module = status.isFatal() ? nullptr : findModule(device);
    if (!module) return 0;
    std::lock_guard guard(module->lock);
    std::deque<u32>& samples = module->signals.fifo;
    if (window == kInputWindow && address == inputStatus) {
      return module->answer(inputStatus) | (samples.empty() ? fifoEmpty : 0);
    }
    if (window == kDataWindow && address == 0 && !samples.empty()) {
      const u32 sample = samples.front();
      samples.pop_front();
      return sample;
    }
    if (window == kOutputWindow && address < 4 * readableRegisters && address % 4 == 0) {
      return module->signals.directData[address / 4];
    }
    return 0;
  }
  void write32(u32 address, u32 value, Status& status) override {
    const auto module = status.isFatal() ? nullptr : findModule(device);
    if (!module) return;
    std::lock_guard guard(module->lock);
    if (window == kInputWindow && address == inputStatus && (value == scanNow || value == scanNowByConverter)) {
      const std::vector<u32> scan = readLatestInput(*module);
      module->signals.fifo.insert(module->signals.fifo.end(), scan.begin(), scan.end());
    }
    if (window == kOutputWindow && address < 4 * module->signals.directData.size() && address % 4 == 0) {
      module->signals.directData[address / 4] = value;
      writeDirect(*module, address / 4, static_cast<i32>(value));
    }
  }

 private:
  const Guid device;
  const u32 window;
};
}  // namespace
}  // namespace modules

namespace nQXTOLK3R100 {
iRegisterBus* getChipWindow(const Guid& device, u32 window, Status& status) {
  if (status.isFatal()) return nullptr;
  if (window > kOutputWindow || !modules::findModule(device)) {
    status.mergeCode(code::notFound);
    return nullptr;
  }
  // Callers borrow a window, also beyond the life of the module.
  static std::mutex guard;
  static std::map<std::pair<Guid, u32>, modules::tWindow> windows;
  std::lock_guard lock(guard);
  return &windows.try_emplace({device, window}, device, window).first->second;
}
}  // namespace nQXTOLK3R100
