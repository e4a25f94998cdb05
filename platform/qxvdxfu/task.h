#pragma once
// The measurement-task API. A task, its reader and its writer belong to one thread at a time.
#include "platform/qxvdxfu/channelLists.h"
#include "platform/qxvdxfu/numbers.h"
#include "platform/qxvdxfu/streams.h"
#include "platform/qxvdxfu/synchronization.h"
#include "platform/qxvdxfu/tokens.h"

namespace nQXMSAI100 {
class tReader {
 public:
  virtual ~tReader() = default;
  virtual nQXMEL200::iAttribute* getAttribute(i32 id, Status&) = 0;  // readTimeout alone
  // Fewer samples than asked: an error, and the number that arrived.
  virtual void read(u32 autoStart, u32 samplesPerChannel, nQXMSRL100::tScalingStrategy&, u64& samplesRead, u32 zero,
                    Status&) = 0;
  // Codes interleaved by channel, 2 or 4 bytes.
  virtual void readRaw(u32 autoStart, u32 samplesPerChannel, void* buffer, u64& samplesRead, Status&) = 0;
  f64 cachedTimeout = 10.0;
};
class tWriter {
 public:
  virtual ~tWriter() = default;
  virtual nQXMEL200::iAttribute* getAttribute(i32 id, Status&) = 0;  // writeTimeout alone
  virtual void write(u32 autoStart, u32 samplesPerChannel, nQXMSRL100::tScalingStrategy&, u64& samplesWritten,
                     Status&) = 0;
  virtual void writeRaw(u32 autoStart, u32 samplesPerChannel, const void* buffer, u64& samplesWritten, Status&) = 0;
  f64 cachedTimeout = 10.0;
};
// A forward step does the steps before it where they are missing, and nothing where it is done already. A backward step
// runs whatever the status holds.
class tTask : public nQXMAS100::iTask {
 public:
  virtual void verify(Status&) = 0;
  virtual void commit(Status&) = 0;
  virtual void start(Status&) = 0;
  virtual void stop(Status&) = 0;
  virtual void uncommit(Status&) = 0;
  virtual tReader* getReader() = 0;  // null: no input channel
  virtual tWriter* getWriter() = 0;  // null: no output channel
};

struct iTaskRegistrar;  // callers give none
void MAPICreateTask(tTask*& out, const Wide& name, const Wide&, const Wide&, iTaskRegistrar* none, const Wide& host,
                    Status&);
// Adds the channels of a list, or none on an error; an empty name gives each its physical name.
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
// One attribute for a single device; for several what their synchronization strategy answers.
void getTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void getClockMasterTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void getTriggerMasterTimingAttributePtrList(tTask&, const std::vector<Name>& channels, i32 id, AttributeList&, Status&);
void verifyAttributes(tTask&, Status&);
void setAttributeStateNotVerified(tTask&, Status&);

// Physical channels of a device: inputs "Dev1/ai0"..., outputs "Dev1/ao0"...
void get231E(const Wide& device, std::vector<Wide>&, Status&);
void get231F(const Wide& device, std::vector<Wide>&, Status&);
}  // namespace nQXMSAI100
