#pragma once
// The firmware images that the driver's installation offers for a model.
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
struct tFirmwareVersionRecord {
  u32 version = 0;
  // The driver's interface numbers that the image works with. It begins with these two.
  u32 hardwareVersion = 0, oldestCompatibleVersion = 0;
  Wide path;
  friend auto operator<=>(const tFirmwareVersionRecord&, const tFirmwareVersionRecord&) = default;
};

struct tFirmwareCatalogue {
  // Entries that cannot be read are left out.
  tFirmwareCatalogue(const nOSTRALP100::tDeviceCaps& caps, Status& status);

  const tFirmwareVersionRecord* find(u32 version) const;  // null without an error
  const tFirmwareVersionRecord* find(const Wide& version, Status& status) const;

  std::vector<tFirmwareVersionRecord> records;  // newest first
};

Wide formatVersion(u32 version);
}  // namespace nOSTRA100
