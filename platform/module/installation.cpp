// What an installation leaves on a system: classes in the configuration store, registry entries and firmware images.
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <random>

#include "platform/module/accessories.h"
#include "platform/module/module.h"
#include "platform/os/registry.h"
#include "platform/zcs/store.h"

namespace modules {
namespace {
struct tAccessoryType {
  std::string_view name;
  u32 productID = 0;
  std::string_view family = {};  // the modules that it says to fit
  f32 highest = 0;               // that its terminals take, volts or amperes; 0: its memory holds no scale
  f32 scale = 1;                 // what they carry for each volt that it passes on
};
constexpr tAccessoryType accessoryTypes[] = {
    {"TB-R812", accessory::tbR812, "PXIe QV 8-chan chan-to-chan isolation"},
    {"TB-R812B", accessory::tbR812B, "PXIe QV 8-chan chan-to-chan isolation", 300, 30.005F},
    {"TB-R812C", accessory::tbR812C, "PXIe QV 8-chan isolated current", 0.02F, 0.02F},  // 50 ohms
    {"TB-R814", accessory::tbR814, "PXIe QV 32-chan filtered AI"},
    {"TB-R814C", accessory::tbR814C, "PXIe QV 32-chan AI Current"},
    {"TB-R816", accessory::tbR816, "PXIe QV 32-chan filtered AI 42V"},
    {"TB-R821 (ST)", accessory::tbR821St, "PXIe QV 32-chan Filtered AI Chop"},
    {"TB-R821 (MT)", accessory::tbR821Mt, "PXIe QV 32-chan Filtered AI Chop"},
    {"TB-R826 (10V)", accessory::tbR826For10V, "PXIe QV 8-chan chan-to-chan isolation AI 600V"},
    {"TB-R826 (600V)", accessory::tbR826For600V, "PXIe QV 8-chan chan-to-chan isolation AI 600V", 600, 60},
    {"TB-R845", accessory::tbR845, "PXIe QV 8-chan bridge"},
    {"TB-R853", accessory::tbR853, "PXIe QV 8-chan universal bridge"},
    {"TB-R853B", accessory::tbR853B, "PXIe QV 8-chan universal bridge"},
    {"TB-R853C", accessory::tbR853C, "PXIe QV 8-chan universal bridge"},
    {"RM-R814", accessory::rmR814, "PXIe QV 32-chan filtered AI"},
    {"RM-R816", accessory::rmR816, "PXIe QV 32-chan filtered AI 42V"},
    {"RM-R853_A", accessory::rmR853A, "PXIe QV 8-chan universal bridge"},
    {"RM-R853_B", accessory::rmR853B, "PXIe QV 8-chan universal bridge"},
    {"RM-R853_C", accessory::rmR853C, "PXIe QV 8-chan universal bridge"},
    {"TB-R857", accessory::tbR857, "PXIe QV 4-chan AC LVDT"},
    {"TB-R869", accessory::tbR869, "PXIe QV 32-chan thermocouple"},
    {"CAL-R821", accessory::calR821, "PXIe QV 32-chan Filtered AI Chop"},
    {"CAL-R869", accessory::calR869, "PXIe QV 32-chan thermocouple calibration"},
    {"TB-R872", accessory::tbR872, "PXIe QV 20-chan RTD"},
    {"TC-R869", accessory::tcR869, "PXIe QV 32-chan thermocouple"},
    {"TB-R838", accessory::tbR838, "PXIe QV 8-chan analog output"},
    {"RM-R6117_A", accessory::rmR6117A, "DSA 6-chan High BW AI"},
    {"RM-R6117_B", accessory::rmR6117B, "DSA 6-chan High BW AI"},
    {"RM-R6117_C", accessory::rmR6117C, "DSA 6-chan High BW AI"},
    {"Unknown", 0},
    {"Unsupported", 0},
};
tAccessoryType findAccessoryType(u16 product) {
  const auto* const type = std::ranges::find(accessoryTypes, product, &tAccessoryType::productID);
  return type == std::end(accessoryTypes) ? tAccessoryType() : *type;
}

Wide widen(std::string_view text) { return {text.begin(), text.end()}; }

Guid classID(u32 first) {
  Guid id;
  std::memcpy(id.bytes.data(), &first, sizeof first);
  return id;
}
Guid classIDOf(const tModel& model) {
  Guid id = classID(0x4D4F4400);
  std::memcpy(&id.bytes[sizeof(u32)], &model.productID, sizeof model.productID);
  return id;
}

void storeClass(const Guid& id, const Wide& name, const decltype(zcs::tObject::attributes)& attributes) {
  zcs::tObject object;
  object.name = name;
  object.attributes = attributes;
  zcs::tStore::open().write(id, std::move(object));
}

// The first model of a family names the firmware of all.
Wide firmwareKey(const tFamily& family) { return widen(family.models.front().name); }

class tInstallation {
 public:
  tInstallation() {
    os::registry::set(current + u"CurrentVersion", u"Path", widen(directory.string() + "/"));
    for (u32 i = 0; i < std::size(accessoryTypes); ++i) {
      storeClass(classID(0x41434300 + i), widen(accessoryTypes[i].name),
                 {{attribute::accessoryClassProductID, accessoryTypes[i].productID}});
    }
    storeClass(Guid::parse("{7db1b78c-19c1-3f5b-04f0-d2e434ad6131}"), {}, {{attribute::accessoryClassProductID, 0u}});
  }
  ~tInstallation() {
    std::error_code ignored;
    std::filesystem::remove_all(directory, ignored);
  }
  void add(const tFamily& family) {
    const Wide key = firmwareKey(family), path = current + u"Qorvex Firmware\\" + key + u"\\1";
    const u32 interfaceNumber = family.models.front().interfaceNumber;
    os::registry::set(path, u"SSVersion", kInstalledVersion);
    os::registry::set(path, u"HardwareVersion", interfaceNumber);
    os::registry::set(path, u"OldestCompatibleVersion", interfaceNumber);
    os::registry::set(path, u"FirmwarePath", u"firmware\\" + key + u".bin");
    for (const tModel& model : family.models) {
      storeClass(classIDOf(model), widen(model.name),
                 {{attribute::busFamily, static_cast<u32>(value::pxie)},
                  {attribute::modelName, widen(model.name)},
                  {attribute::backplaneClock, 0u}});
    }
    zcs::tStore::open().save();
  }
  void writeFirmware() {  // the images, once a module is there to take them
    std::call_once(written, [&] {
      std::error_code notWritable;  // without images modules work, but are not updated
      std::filesystem::create_directories(directory / "firmware", notWritable);
      for (const tFamily* family : families()) {
        std::vector<u32> image(8192 / sizeof(u32));
        image[0] = image[1] = family->models.front().interfaceNumber;
        std::ofstream file(directory / u"firmware" / (firmwareKey(*family) + u".bin"), std::ios::binary);
        file.write(reinterpret_cast<const char*>(image.data()),
                   static_cast<std::streamsize>(image.size() * sizeof(u32)));
      }
    });
  }

 private:
  const Wide current = u"SOFTWARE\\Wow6432Node\\Korvalen\\QX-Vandex\\";
  // Each process has its own, so tests run side by side.
  std::error_code noTemporaryDirectory;  // must not end the process while it loads
  const std::filesystem::path directory =
      std::filesystem::temp_directory_path(noTemporaryDirectory) /
      ("modules-" + std::to_string(getpid()) + "-" + std::to_string(std::random_device()()));
  std::once_flag written;
};
tInstallation& installation() {  // made for the family that lists itself first
  static tInstallation only;
  return only;
}
}  // namespace

void install(const tFamily& family) { installation().add(family); }

std::vector<std::byte> accessoryImage(u16 product) {
  const auto [name, id, family, highest, scale] = findAccessoryType(product);
  std::vector<tAccessoryBlock> blocks;
  if (highest > 0) {
    nQXORB100::tArrayObjectWriter list(blocks.emplace_back(accessoryBlock::scalingList).content, std::endian::little);
    constexpr u16 channels = 8;  // of each that has a scale
    i32 code = 0;
    list.writeU16(channels, code);
    for (u16 i = 0; i < channels; ++i) {
      for (const u8 byte : {1, 0, 1}) list.writeU8(byte, code);  // a line from the module's volts
      for (const f32 number : {0.0F, scale, -highest, highest}) list.writeF32(number, code);
    }
  }
  return accessoryImage(1, product, 7, name, family, blocks);
}

double accessoryScale(std::span<const std::byte> image) {
  constexpr std::size_t place = 8;
  u16 product = 0;
  if (image.size() >= place + sizeof product) std::memcpy(&product, &image[place], sizeof product);
  return findAccessoryType(product).scale;
}

void tModule::describe(zcs::tObject& object) const {
  installation().writeFirmware();
  object.classID = classIDOf(model);
  object.attributes[static_cast<i32>(deviceProperty::productID)] = model.productID;
  object.attributes[static_cast<i32>(deviceProperty::simulated)] = u32{isSimulated};
  object.attributes[static_cast<i32>(deviceProperty::required23)] = 1u;
  object.attributes[static_cast<i32>(deviceProperty::deviceStatus)] = 0u;
}
}  // namespace modules
