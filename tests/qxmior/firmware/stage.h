#pragma once
// A module whose firmware can be updated, and what its user sees of that.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <fstream>

#include "foundation/registryUtils.h"
#include "platform/module/module.h"
#include "platform/qxpalu/log.h"
#include "qxmior/firmware/deviceFirmwareManager.h"
#include "qxmiorlp/deviceCaps.h"

using modules::tModule;

constexpr u32 kOldVersion = 0x00090000, kNewVersion = 0x02000000;
constexpr std::u16string_view kCatalogue = u"SOFTWARE\\Wow6432Node\\Korvalen\\QX-Vandex\\Qorvex Firmware\\PXIe-R869\\";
constexpr u32 kInterface = 0x10031114;
constexpr u32 kImageSize = 8192;

inline void listFirmware(std::u16string_view name, u32 version, std::u16string_view path, u32 newest = kInterface,
                         u32 oldest = kInterface) {
  const Wide key = Wide(kCatalogue) + Wide(name);
  os::registry::set(key, u"SSVersion", version);
  os::registry::set(key, u"HardwareVersion", newest);
  os::registry::set(key, u"OldestCompatibleVersion", oldest);
  os::registry::set(key, u"FirmwarePath", path);
}

class tWatchedModule : public tModule {  // shows each driver command before it runs, and the reply
 public:
  using tModule::tModule;
  std::function<void(u32 command, Status& status)> before;
  std::function<void(u32 command, std::byte* reply)> after;
  void control(u32 command, Block* input, Block* output, Status& status) override {
    if (before) before(command, status);
    tModule::control(command, input, output, status);
    if (after && output) after(command, output->getBufferPtr(status.code));
  }
  u32 installedVersion() const { return memory.get<u32>(0x1A); }
  bool holdsNewImage() const { return memory.get<u32>(0x8008) == 0x5A5A5A5A && memory.get<u32>(0x9FFC) == 0x5A5A5A5A; }
  bool claimsTooMuch() const { return installedVersion() == kNewVersion && !holdsNewImage(); }
};

struct tLog {
  std::mutex guard;
  std::vector<std::string> lines;
  tLog() {
    setLogSink([this](std::string_view component, i32 severity, std::string_view line) {
      std::lock_guard lock(guard);
      lines.push_back(std::string(component) + " " + std::to_string(severity) + " " + std::string(line));
    });
  }
  ~tLog() { setLogSink({}); }
};

struct tFirmwareStage : testing::Test {  // an R869 with older firmware than the catalogue offers
  tLog log;
  std::shared_ptr<tWatchedModule> module = std::make_shared<tWatchedModule>("PXIe-R869", u"Dev1");
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  Status status;
  std::string directory;

  tFirmwareStage() {
    std::memcpy(&module->memory.bytes[0x1A], &kOldVersion, sizeof kOldVersion);
    modules::plugIn(module);
    const Wide path = readDriverInstallPath(status);
    directory.assign(path.begin(), path.end());
    listFirmware(u"new", kNewVersion, u"firmware\\new.bin");
    writeImageFile(kImageSize);
    caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R869", status);
  }
  ~tFirmwareStage() override {
    modules::unplug(module->getGUID());
    os::registry::erase(Wide(kCatalogue) + u"new");
  }

  void writeImageFile(u32 size, u32 newest = kInterface) const {
    std::vector<u32> image((size + 3) / 4, 0x5A5A5A5A);
    if (size >= 8) image[0] = newest, image[1] = kInterface;
    std::ofstream(directory + "firmware/new.bin", std::ios::binary)
        .write(reinterpret_cast<const char*>(image.data()), size);
  }
  std::unique_ptr<nOSTRA100::tDeviceFirmwareManager> makeManager() {
    auto manager = std::make_unique<nOSTRA100::tDeviceFirmwareManager>();
    nQXMRL120::tDriverProxy proxy(module->getGUID(), status);
    manager->initialize(caps, module->isSimulated, proxy, status);
    return manager;
  }
  void setAutoUpdate(bool isOn) const { module->memory.bytes[0x14] = std::byte{isOn}; }
  std::size_t countCommands(u32 command) const {
    std::lock_guard lock(module->lock);
    return static_cast<std::size_t>(
        std::ranges::count_if(module->traffic, [=](const auto& entry) { return entry.number == command; }));
  }
};
