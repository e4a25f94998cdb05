#pragma once
// The runtime of the timing chip.
#include "platform/qxtolk3ru/dataTransfer.h"
#include "platform/qxtolk3ru/filterLines.h"
#include "platform/qxtolk3ru/mappedIO.h"
#include "platform/qxvdxfu/streams.h"

namespace nQXTOLK3RLP100 {
struct tTOLK3Caps {  // one a model; the component's records define them
  enum tBusType : u32 { kPXIe = 2 };
  const void *first = nullptr, *second = nullptr;
  const void* filterList = nullptr;  // set: the model has trigger filters
  char tag[4] = {};
  tBusType busType = kPXIe;
  u8 flags[4] = {};
};
}  // namespace nQXTOLK3RLP100

namespace nQXTOLK3R100 {
struct iTOLK3CapsResolver : virtual Object {
  virtual const nQXTOLK3RLP100::tTOLK3Caps* findChipCapsByProductID(u32, Status&) = 0;
  virtual const nQXTOLK3RLP100::tTOLK3Caps* findChipCapsByName(const std::string&, Status&) = 0;
};

struct tPLLSettings : tSettingsRecord<tPLLSettings> {
  nQXMRL100::tGeneralIdentifier identifier;
  static auto fields(auto& s) { return std::tie(s.identifier); }
};
namespace nSupervisorNames {
inline constexpr char kPLLSupervisor[] = "nQXTOLK3R100::tPLLSupervisor";
}
}  // namespace nQXTOLK3R100

namespace nQXTOLK3X100 {
struct tCounterNames {                // terminals and signals of the chip's counters
  const char* const* tables[4] = {};  // each indexed by counter 0 to 3
  const char* frequencyOutput = nullptr;
};
struct tChipCaps {
  bool hasReferenceClock = false;
};
struct tChipDescription {
  const tCounterNames* names = nullptr;
  const tChipCaps* caps = nullptr;
};
struct iCounterRVIInitializer : virtual Object {  // gives the attributes of a counter task their ranges
  using Map = nQXMEL200::iAttributeProvider;
  using Chip = const tChipDescription*;
  virtual void initializeDeviceRanges(u64, Map&, Status&) = 0;
  virtual void initializeTimingRanges(u64, Map&, Status&) = 0;
  virtual void initializeChannelRanges(u64, u64, Map&, Status&) = 0;
  virtual void initializeMeasurement1Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement2Ranges(u32 counter, u32 kind, Chip, Map&, Status&) = 0;  // 1 ticks, 2 s, 3 Hz
  virtual void initializeMeasurement3Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement4Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement5Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement6Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement7Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement8Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement9Ranges(u32 counter, Chip, Map&, Status&) = 0;
  virtual void initializeMeasurement10Ranges(u32 counter, u32 kind, Chip, Map&, Status&) = 0;
};
struct iFREQOUTRVIInitializer : virtual Object {
  virtual void initializeDeviceRanges(Status&) = 0;
  virtual void initializeChannelRanges(const tChipDescription*, nQXMEL200::iAttributeProvider&, Status&) = 0;
  virtual void initializeTimingRanges(const tChipDescription*, nQXMEL200::iAttributeProvider&, Status&) = 0;
};
}  // namespace nQXTOLK3X100
