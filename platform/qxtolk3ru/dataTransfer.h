#pragma once
// Buffered transfer between a task and one device.
#include "platform/qxmxdfu/settingsRecord.h"
#include "platform/qxvdxfu/terminals.h"

namespace nQXTOLK3X100 {
using Adder = nQXMEL200::iItemAdder<Op>;

struct iDataTransferSubExpert {
  virtual ~iDataTransferSubExpert() = default;
  virtual void addCommitControlOperations(Adder&, Status&) = 0;
  virtual void addStartControlOperations(Adder&, Status&) = 0;
  virtual void addStopControlOperations(Adder&, Status&) = 0;
  virtual void addUncommitControlOperations(Adder&, Status&) = 0;
  virtual void initialize(nQXMEL200::iTaskFacade*, const Guid& device, u32 simulated, u32 streamCode,
                          u32 timingEngineID, Status&) = 0;
  virtual void commit(Status&) = 0;
  virtual void removeSettings(Status&) = 0;
  virtual void setBytesPerScan(u32) = 0;
  virtual void setSampleMode(i32) = 0;
  virtual void setSamplesPerChannel(u64) = 0;
  virtual void setRetriggerable(u32) = 0;
  virtual void setBufferSize(u64) = 0;  // samples a channel
  virtual void setWaitMode(i32) = 0;
  virtual void setSleepTime(f64) = 0;  // seconds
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
  virtual void setRequestCondition(i32) = 0;  // inputTransferCondition
  virtual void setReserved(u32) = 0;
};
struct iOutputDataTransferSubExpert : virtual iDataTransferSubExpert, virtual nQXMSEL200::iTerminalProviderExpert {
  virtual void setRegenerationMode(i32) = 0;
  virtual void setUseOnlyOnboardMemory(u32) = 0;
  virtual void setFIFOBytes(u32) = 0;
  virtual void setOnboardBufferBytes(u64) = 0;
  virtual void setReserved(u32) = 0;
  virtual void setRequestCondition(i32) = 0;  // outputTransferCondition
};

struct tDataTransferSubExpertFactory {  // every bus gets the same transfer
  static iInputDataTransferSubExpert* createInputDataTransferSubExpert(u32 busType, Status&);
  static iOutputDataTransferSubExpert* createOutputDataTransferSubExpert(u32 busType, Status&);
};

inline constexpr char kInputDMASupervisor[] = "nQXTOLK3X100::tInputDMATransferSupervisor",
                      kOutputDMASupervisor[] = "nQXTOLK3X100::tOutputDMATransferSupervisor";

struct tTransferValues {  // what both directions have
  Guid device;
  u32 simulated = 0, streamCode = 0, timingEngineID = 0, bytesPerScan = 0;
  i32 sampleMode = 0;
  u64 samplesPerChannel = 0;
  u32 retriggerable = 0;
  u64 bufferSize = 0;
  i32 waitMode = 0;
  f64 sleepTime = 0;
  u32 memoryMapped = 0, requestSize = 0, maximumRequestSize = 0;
  u64 secondSize = 0;
  u32 conciergeID = 0xFFFFFFFF, value27 = 0, timingControllerID = 0xFFFFFFFF;
  bool operator==(const tTransferValues&) const = default;
  static auto fields(auto& v) {
    return std::tie(v.device, v.simulated, v.streamCode, v.timingEngineID, v.bytesPerScan, v.sampleMode,
                    v.samplesPerChannel, v.retriggerable, v.bufferSize, v.waitMode, v.sleepTime, v.memoryMapped,
                    v.requestSize, v.maximumRequestSize, v.secondSize, v.conciergeID, v.value27, v.timingControllerID);
  }
};
struct tInputDMATransferSettings : tSettingsRecord<tInputDMATransferSettings> {
  tTransferValues transfer;
  i32 overwriteMode = 0, referenceTriggerType = 0;
  u32 extraPretriggerSamples = 0;
  f64 sampleRate = 0;
  i32 requestCondition = 0;
  u32 reserved = 0;
  static auto fields(auto& s) {
    return std::tie(s.transfer, s.overwriteMode, s.referenceTriggerType, s.extraPretriggerSamples, s.sampleRate,
                    s.requestCondition, s.reserved);
  }
};
struct tOutputDMATransferSettings : tSettingsRecord<tOutputDMATransferSettings> {
  tTransferValues transfer;
  i32 regenerationMode = 0;
  u32 useOnlyOnboardMemory = 0, fifoBytes = 0;
  u64 onboardBufferBytes = 0;
  u32 reserved = 0;
  i32 requestCondition = 0;
  static auto fields(auto& s) {
    return std::tie(s.transfer, s.regenerationMode, s.useOnlyOnboardMemory, s.fifoBytes, s.onboardBufferBytes,
                    s.reserved, s.requestCondition);
  }
};
}  // namespace nQXTOLK3X100
