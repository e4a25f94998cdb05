#pragma once
// The measurement-task API.
#include "platform/qxvdxfu/channelLists.h"
#include "platform/qxvdxfu/numbers.h"
#include "platform/qxvdxfu/statusDescription.h"
#include "platform/qxvdxfu/streams.h"
#include "platform/qxvdxfu/synchronization.h"
#include "platform/qxvdxfu/tokens.h"

namespace nQXMSAI100 {
class tReader {
 public:
  nQXMEL200::iAttribute* getAttribute(i32 id, Status&);  // 4644: read time-out, f64 seconds, default 10.0
  void read(u32 autoStart, u32 samplesPerChannel, nQXMSRL100::tScalingStrategy&, u64& samplesRead, u32 zero, Status&);
  // Codes interleaved by channel, 2 or 4 bytes.
  void readRaw(u32 autoStart, u32 samplesPerChannel, void* buffer, u64& samplesRead, Status&);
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
  tReader* getReader();  // null: no input channel
  tWriter* getWriter();  // null: no output channel
};

struct iTaskRegistrar;  // callers give none
void MAPICreateTask(tTask*& out, const Wide& name, const Wide&, const Wide&, iTaskRegistrar* none, const Wide& host,
                    Status&);
// Adds the channels of a list; an empty name gives each its physical name.
void MAPICreateChannel(tTask&, const Wide& name, const Wide& physicalChannels, i32 measurementType, i32 channelType,
                       i32 lineGrouping, const Wide& scale, std::vector<Wide>& created, Status&);
// In any state, also with an errored status; null does nothing.
void MAPIDestroyTask(tTask*, iTaskRegistrar* none, Status&);
void MAPIWaitUntilDone(tTask&, f64 seconds, Status&);
void MAPIGetTaskState(tTask&, u32& state, Status&);  // 1 created, 2 verified, 3 committed, 4 running
void MAPIScanForHardwareTeds(const Wide&, const Wide& physicalChannel, Status&);
void MAPISaveTeds(const Wide&, const Wide& physicalChannel, Status&);

// An empty channel list means all user channels. The lists have one entry a channel, in list order.
using AttributeList = std::vector<nQXMEL200::iAttribute*>;
using Transactions = std::vector<nQXMEL200::iAttributeTransaction*>;
void getChannelAttributeList(tTask&, i32 id, const std::vector<Name>& channels, AttributeList&, Status&);
void getChannelAttributeList(tTask&, i32 id, const std::vector<Name>& channels, AttributeList&, Transactions&, Status&);
void beginAttributeTransaction(Transactions&, i32 id, Status&);
void endAttributeTransaction(Transactions&, i32 id, Status&);  // also with an errored status
void getChannelAttributeErrorContext(tTask&, i32 id, const std::vector<Name>& channels, u32 index, Wide& channelName,
                                     Status&);
void getTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void getClockMasterTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void getTriggerMasterTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void verifyAttributes(tTask&, Status&);
void setAttributeStateNotVerified(tTask&, Status&);

// Physical channels of a device: inputs "Dev1/ai0"..., outputs "Dev1/ao0"...
void get231E(const Wide& device, std::vector<Wide>&, Status&);
void get231F(const Wide& device, std::vector<Wide>&, Status&);
void get223B(const Wide& device, f64&, Status&);  // 0.0; no caller uses the value
}  // namespace nQXMSAI100
