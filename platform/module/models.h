#pragma once
// The module models, in the order in which they are searched.
#include "platform/types.h"

namespace modules {
enum class eFamily : u8 {
  Vondra,
  Lumik,
  Halvek,
  Yurek,
  Sarnix,
  Orlin,
  Grolt,
  Fendra,
  Corvik,
  Tesk,
  Zaphel,
  Mezzik,
  R573,
  Nessik,
  Haddix
};

struct tModel {
  std::string_view name;
  u32 productID = 0;
  eFamily family = {};
  u8 resolution = 0;  // bits of an input sample; 0: no inputs
  u8 packedBits = 0;  // bits of a packed input sample; 0: no packed format
  u8 inputs = 0, outputs = 0;
  u32 interfaceNumber = 0;  // what an updatable firmware answers; 0: not updatable
};

inline constexpr u32 kFirmwareInterface = 0x10031114;

inline constexpr std::array<tModel, 21> kModels = {{
    {"PXIe-R812", 0x74AAC4C4, eFamily::Vondra, 16, 0, 8, 0, kFirmwareInterface},
    {"PXIe-R814", 0x7802C4C4, eFamily::Lumik, 24, 0, 32, 0, kFirmwareInterface},
    {"PXIe-R815", 0x7803C4C4, eFamily::Lumik, 24, 0, 32, 0, kFirmwareInterface},
    {"PXIe-R816", 0x7805C4C4, eFamily::Lumik, 24, 0, 32, 0, kFirmwareInterface},
    {"PXIe-R817", 0x788EC4C4, eFamily::Lumik, 24, 0, 32, 0, kFirmwareInterface},
    {"PXIe-R821", 0x78ACC4C4, eFamily::Halvek, 18, 0, 32, 0, kFirmwareInterface},
    {"PXIe-R826", 0x78DFC4C4, eFamily::Yurek, 16, 0, 8, 0, kFirmwareInterface},
    {"PXIe-R838", 0x76ABC4C4, eFamily::Sarnix, 0, 0, 0, 8, 0},
    {"PXIe-R845", 0x74A8C4C4, eFamily::Orlin, 24, 24, 8, 0, kFirmwareInterface},
    {"PXIe-R846", 0x74A9C4C4, eFamily::Orlin, 24, 24, 8, 0, kFirmwareInterface},
    {"PXIe-R853", 0x771AC4C4, eFamily::Grolt, 24, 0, 8, 0, kFirmwareInterface},
    {"PXIe-R857", 0x7829C4C4, eFamily::Fendra, 24, 0, 4, 0, kFirmwareInterface},
    {"PXIe-R869", 0x74B2C4C4, eFamily::Corvik, 24, 0, 32, 0, kFirmwareInterface},
    {"PXIe-R872", 0x75CFC4C4, eFamily::Tesk, 24, 0, 20, 0, kFirmwareInterface},
    {"PXIe-R571", 0x7710C4C4, eFamily::Zaphel, 24, 0, 1, 2, kFirmwareInterface},
    {"PXIe-R572", 0x7711C4C4, eFamily::Mezzik, 25, 0, 4, 0, kFirmwareInterface},
    {"PXIe-R573", 0x7920C4C4, eFamily::R573, 27, 0, 2, 2, kFirmwareInterface},
    {"PXIe-R574", 0x7921C4C4, eFamily::R573, 27, 0, 2, 2, kFirmwareInterface},
    {"PXIe-R594", 0x7844C4C4, eFamily::Nessik, 31, 23, 6, 0, kFirmwareInterface},
    {"PXIe-R595", 0x7845C4C4, eFamily::Nessik, 31, 23, 6, 0, kFirmwareInterface},
    {"PXIe-R904", 0x7930C4C4, eFamily::Haddix, 0, 0, 0, 2, 0},
}};
}  // namespace modules
