#pragma once
// The runtime of the timing chip.
#include "platform/qxmru2u/routing.h"
#include "platform/qxvdxfu/streams.h"

namespace nQXTOLK3RLP100 {
struct tTOLK3Caps {  // one a model; the component's records define them
  enum tBusType : u32 { kPXIe = 2 };
  const void *first, *second, *filterList;
  char tag[4];
  tBusType busType;
  u8 flags[4];
};
}  // namespace nQXTOLK3RLP100

namespace nQXTOLK3R100 {
struct iRegisterBus {
  virtual ~iRegisterBus() = default;
  // byte offsets inside the block's window
  virtual u8 read8(u32 address, Status&) = 0;
  virtual u16 read16(u32 address, Status&) = 0;
  virtual u32 read32(u32 address, Status&) = 0;
  virtual void write32(u32 address, u32 value, Status&) = 0;
};
struct iMappedIOSupervisor : virtual Object {  // found as a peer by primitive id, never owned
  virtual iRegisterBus* getRegisterBus() = 0;  // window of the record's subsystem: AI or AO
  virtual iRegisterBus* getDataWindowBus() = 0;
};  // read16 or read32 at 0 takes the next AI sample
iRegisterBus* getChipWindow(const Guid& device, u32 window,
                            Status&);  // 0 AI, 1 data, 2 AO
struct tMappedIOSettings : nQXMRL100::tPrimitiveSettings {
  nQXMRL100::tGeneralIdentifier identifier;
};  // what tMappedIOSettingsManager deploys
struct iTOLK3CapsResolver : virtual Object {
  virtual const nQXTOLK3RLP100::tTOLK3Caps* findChipCapsByProductID(u32, Status&) = 0;
  virtual const nQXTOLK3RLP100::tTOLK3Caps* findChipCapsByName(const std::string&, Status&) = 0;
};
struct tPLLRuntimeData {
  void checkStatus(Status&) const;
};  // nothing to report
struct tPLLSettings : nQXMRL100::tPrimitiveSettings, tPLLRuntimeData {
  nQXMRL100::tGeneralIdentifier identifier;
};
namespace nSupervisorNames {
inline constexpr char kPLLSupervisor[] = "nQXTOLK3R100::tPLLSupervisor";
}  // namespace nSupervisorNames
namespace nResourceNames {
inline constexpr char kPLLResource[] = "PLL", kSubsystemWithStreamCircuitMappedIO[] = "StreamCircuitMappedIO";
}
}  // namespace nQXTOLK3R100

namespace nQXTOLK3X100 {
using Adder = nQXMEL200::iItemAdder<Op>;
struct iDataTransferSubExpert {
  virtual ~iDataTransferSubExpert() = default;
  // buffered transfer of one device
  virtual void addCommitControlOperations(Adder&, Status&) = 0;
  virtual void addStartControlOperations(Adder&, Status&) = 0;
  virtual void addStopControlOperations(Adder&, Status&) = 0;
  virtual void addUncommitControlOperations(Adder&, Status&) = 0;
  virtual void initialize(nQXMEL200::iTaskFacade*, const Guid& device, u32 simulated, u32 streamCode,
                          u32 timingEngineID, Status&) = 0;  // the stream code is not used
  virtual void commit(Status&) = 0;
  virtual void removeSettings(Status&) = 0;
  virtual void setBytesPerScan(u32) = 0;
  virtual void setSampleMode(i32) = 0;
  virtual void setSamplesPerChannel(u64) = 0;
  virtual void setRetriggerable(u32) = 0;
  virtual void setBufferSize(u64) = 0;  // 6252 / 6253, samples a channel
  virtual void setWaitMode(i32) = 0;
  virtual void setSleepTime(f64) = 0;
  virtual void setMemoryMapped(u32) = 0;
  virtual void setRequestSize(u32) = 0;
  virtual void setMaximumRequestSize(u32) = 0;
  virtual void setSecondSize(u64) = 0;
  virtual u32 getStreamPrimitiveID() = 0;
  virtual u32 getValueOf9555() = 0;
  virtual u32 getValueOf9554() = 0;
  virtual void setConciergePrimitiveSupervisorID(u32, Status&) = 0;
  virtual void forward27(u32, Status&) = 0;
  virtual void setTimingControllerID(u32, Status&) = 0;
};
struct iInputDataTransferSubExpert : virtual iDataTransferSubExpert, virtual nQXMSEL200::iTerminalProviderExpert {
  virtual void setOverwriteMode(i32) = 0;
  virtual void setReferenceTriggerType(i32) = 0;
  virtual void setExtraPretriggerSamples(u32) = 0;
  virtual void setSampleRate(f64) = 0;
  virtual void setRequestCondition(i32) = 0;
  virtual void setReserved(u32) = 0;
};
struct iOutputDataTransferSubExpert : virtual iDataTransferSubExpert, virtual nQXMSEL200::iTerminalProviderExpert {
  virtual void setRegenerationMode(i32) = 0;
  virtual void setUseOnlyOnboardMemory(u32) = 0;
  virtual void setFIFOBytes(u32) = 0;
  virtual void setOnboardBufferBytes(u64) = 0;
  virtual void setReserved(u32) = 0;
  virtual void setRequestCondition(i32) = 0;
};
struct tDataTransferSubExpertFactory {
  static iInputDataTransferSubExpert* createInputDataTransferSubExpert(u32 busType, Status&);
  static iOutputDataTransferSubExpert* createOutputDataTransferSubExpert(u32 busType, Status&);
};
struct tDataTransferSubExpertCustomDeleter {
  void operator()(iDataTransferSubExpert*) const;
};  // null is fine

class tMappedIOSettingsManager {
 public:
  void initialize(nQXMEL200::iTaskFacade*, const Env& kind2, const Env& kind1, const nQXMRL100::tGeneralIdentifier&,
                  u32 simulated, Status&);  // reserves the id
  u32 getRuntimePrimitiveID() const;
  void deploy(Status&, u32 mode);
  void remove(Status&);  // add or update, and remove, the mapped-I/O record; mode is kept only
  void setConciergePrimitiveSupervisorID(u32, Status&);
};

struct tTriggerFilterLineManagerParameter {
  const nQXTOLK3RLP100::tTOLK3Caps* chip;
  Guid device;
  Object* owner;
  nQXMRU220::iTerminalUtilities* terminals;
  u32 one, zero[3];
  std::string name;
};
struct tTriggerFilterLineSpecification {
  const nQXMEL200::iAttribute *source, *enable, *secondEnable, *value1, *value2, *value3, *none;
  Guid sourceDevice;
  u32 sourceTerminal;
  Guid destinationDevice;
  u32 destinationTerminal;
  u32 line;
};
struct iFilterLineManager {
  virtual ~iFilterLineManager() = default;
  virtual void program(const tTriggerFilterLineSpecification&, Status&) = 0;
  virtual void release(u32 line, Status&) = 0;
  virtual void finish(Status&) = 0;
  virtual u32 allocateLine(Status&) = 0;
  virtual void addCommitControlOperations(Adder&, Status&) = 0;
  virtual void addUncommitControlOperations(Adder&, Status&) = 0;
};
struct tFilterLineManagerFactory {
  static iFilterLineManager* createFilterLineManager(const tTriggerFilterLineManagerParameter&, Status&);
  static void destroyFilterLineManager(iFilterLineManager*&, Status&);
};

struct tCounterNames {
  const char* const* tables[4];
  const char* frequencyOutput;
};  // entries 2 to 5 of the name record, each indexed by counter 0 to 3; entry 7
struct tChipDescription {
  const tCounterNames* names;
  const struct tChipCaps { bool hasReferenceClock; } * caps;
};  // the byte at offset 24
struct iCounterRVIInitializer : virtual Object {
  using Map = nQXMEL200::iAttributeProvider;
  using Chip = const tChipDescription*;
  virtual void initializeDeviceRanges(u64, Map&, Status&) = 0;
  virtual void initializeTimingRanges(u64, Map&, Status&) = 0;
  virtual void initializeChannelRanges(u64, u64, Map&, Status&) = 0;                // numbers unused
  virtual void initializeMeasurement1Ranges(u32 counter, Chip, Map&, Status&) = 0;  // 3 to 9 alike
  virtual void initializeMeasurement2Ranges(u32 counter, u32 kind, Chip, Map&, Status&) = 0;
};  // 10 alike; kind 1 ticks, 2 seconds, 3 frequency
struct iFREQOUTRVIInitializer : virtual Object {
  virtual void initializeDeviceRanges(Status&) = 0;
  virtual void initializeChannelRanges(const tChipDescription*, nQXMEL200::iAttributeProvider&, Status&) = 0;
  virtual void initializeTimingRanges(const tChipDescription*, nQXMEL200::iAttributeProvider&, Status&) = 0;
};
class tCounterDeviceExpert;
class tFREQOUTDeviceExpert;  // named by the capability records for "_ctr0" to "_ctr3" and "_freqout"
}  // namespace nQXTOLK3X100
