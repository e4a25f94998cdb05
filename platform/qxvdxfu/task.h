#pragma once
// The measurement-task API.
#include "platform/qxmdbgu/description.h"
#include "platform/qxmxdfu/calibration.h"
#include "platform/qxvdxfu/streams.h"
#include "platform/qxvdxfu/synchronization.h"

namespace nQXMSAI100 {
class tReader {
 public:
  nQXMEL200::iAttribute* getAttribute(i32 id, Status&);  // 4644: read time-out, f64 seconds, default 10.0
  void read(u32 autoStart, u32 samplesPerChannel, nQXMSRL100::tScalingStrategy&, u64& samplesRead, u32 zero, Status&);
  void readRaw(u32 autoStart, u32 samplesPerChannel, void* buffer, u64& samplesRead,
               Status&);  // codes interleaved by channel, 2 or 4 bytes
  f64 cachedTimeout = 10.0;
};
class tWriter {
 public:
  nQXMEL200::iAttribute* getAttribute(i32 id, Status&);  // 5217: write time-out, f64 seconds, default 10.0
  void write(u32 autoStart, u32 samplesPerChannel, nQXMSRL100::tScalingStrategy&, u64& samplesWritten, Status&);
  void writeRaw(u32 autoStart, u32 samplesPerChannel, const void* buffer, u64& samplesWritten, Status&);
  f64 cachedTimeout = 10.0;
};
class tTask : public nQXMAS100::iTask {
 public:
  void verify(Status&);
  void commit(Status&);
  void start(Status&);
  void stop(Status&);
  void uncommit(Status&);
  tReader* getReader();
  tWriter* getWriter();
};  // null when the task has no input / no output channel

struct iTaskRegistrar;  // callers give none
void MAPICreateTask(tTask*& out, const Wide& name, const Wide&, const Wide&, iTaskRegistrar* none, const Wide& host,
                    Status&);
void MAPICreateChannel(tTask&, const Wide& name, const Wide& physicalChannels, i32 measurementType, i32 channelType,
                       i32 lineGrouping, const Wide& scale, std::vector<Wide>& created, Status&);
void MAPIDestroyTask(tTask*, iTaskRegistrar* none,
                     Status&);  // in any state, also with an errored status; null does nothing
void MAPIWaitUntilDone(tTask&, f64 seconds, Status&);
void MAPIGetTaskState(tTask&, u32& state, Status&);  // 1 created, 2 verified, 3 committed , 4 running
void MAPIScanForHardwareTeds(const Wide&, const Wide& physicalChannel, Status&);
void MAPISaveTeds(const Wide&, const Wide& physicalChannel, Status&);

using AttributeList = std::vector<nQXMEL200::iAttribute*>;
using Transactions = std::vector<nQXMEL200::iAttributeTransaction*>;
void getChannelAttributeList(tTask&, i32 id, const std::vector<Name>& channels, AttributeList&, Status&);
void getChannelAttributeList(tTask&, i32 id, const std::vector<Name>& channels, AttributeList&, Transactions&, Status&);
void beginAttributeTransaction(Transactions&, i32 id, Status&);
void endAttributeTransaction(Transactions&, i32 id, Status&);  // the second also with an errored status
void getChannelAttributeErrorContext(tTask&, i32 id, const std::vector<Name>& channels, u32 index, Wide& channelName,
                                     Status&);
void getTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void getClockMasterTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void getTriggerMasterTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void verifyAttributes(tTask&, Status&);
void setAttributeStateNotVerified(tTask&, Status&);

void get231E(const Wide& device, std::vector<Wide>&, Status&);
void get231F(const Wide& device, std::vector<Wide>&, Status&);  // "Dev1/ai0"...; "Dev1/ao0"
void get223B(const Wide& device, f64&, Status&);                // 0.0 ; no caller uses the value
void parseColonSyntaxStringToVectorW(const Wide&, std::vector<Wide>&,
                                     Status&);  // parseColonSyntaxStringToListW, parseStringToChannelListW: the same
void parseNameToComponentsW(const Wide& name, Wide& device, Wide& channel, Status&);
void cpVectorToStringWc(const std::vector<Wide>&, Wide&, Status&);
void combineChannelListUsingRangeSyntaxW(Wide&, Status&);
void calculateReversePolyCoeff(const std::vector<f64>& forward, u32 count, f64 upper, f64 lower, u32 points, u32 order,
                               std::vector<f64>& out, Status&);
u64 f64_convertToU64(f64);  // toward zero, saturated; NaN: 0
struct tTokenManager {
  static u32 addPointer(nQXCAL100::iCalibrationManager*, Status&);
  static void deleteToken(u32, Status&);
};
}  // namespace nQXMSAI100
namespace nQXMSTS100 {
struct tGenericStatusDescription : nQXMDBG100::iStatus2Description {
  const std::vector<std::pair<u32, u32>>& getUsageAndDataTypeVector() const;
  void set(u32 usage, const Wide& text, Status&);
};
}  // namespace nQXMSTS100
