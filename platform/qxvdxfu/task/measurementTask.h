#pragma once
// One task: its devices on their way from settings to a running measurement and back.
#include <map>

#include "platform/qxvdxfu/task.h"
#include "platform/qxvdxfu/task/operations.h"
#include "platform/qxvdxfu/task/strategy.h"
#include "platform/qxvdxfu/task/streams.h"
#include "platform/qxvdxfu/task/transfers.h"

namespace nQXMSAI100 {
class tMeasurementTask : public tTask,
                         public virtual nQXMAS100::iChannelManager,
                         public virtual nQXMAS100::iRemoteTargetAccessor,
                         public virtual nQXMAS100::iAttributeStateFacade {
 public:
  tMeasurementTask(const Wide& host, Status& status) : context(host, status), host(host) {}

  void verify(Status&) override;
  void commit(Status&) override;
  void start(Status&) override;
  void stop(Status&) override;
  void uncommit(Status&) override;
  tReader* getReader() override { return reader.get(); }
  tWriter* getWriter() override { return writer.get(); }

  Object* getInterface(const Class&, Status&) override;
  nQXMS100::iStorageSession* getStorageSession(Status&) override;
  void getDeviceRecords(std::vector<nQXMAS100::tDeviceRecord>&, Status&) override;
  void getDeviceExperts(std::vector<nQXMEL200::iDeviceExpertAccessor*>&, Status&) override;
  void getTimingExperts(std::vector<nQXMEL200::iTimingExpert*>&, Status&) override;

  void getChannels(std::vector<Name>&, Status&) override;
  void getChannelsWithAttribute(i32 id, std::vector<Name>&, Status&) override;
  void getChannelAttributes(i32 id, const std::vector<Name>&, std::vector<nQXMEL200::iAttribute*>&, Status&) override;
  void getPhysicalChannelConfigurations(const std::vector<Name>&,
                                        std::vector<nQXMEL200::tPhysicalChannelConfiguration>&, Status&) override;
  void getTargetName(Wide& name, Status&) override { name = host; }
  u32 getTargetNumber(Status& status) override { return context.isRemote(status); }
  void setNotVerified(Status&) override { isVerified = false; }

  void addChannels(const Wide& name, const Wide& physicalChannels, i32 measurementType, i32 channelType,
                   std::vector<Wide>& created, Status&);
  std::vector<const tChannel*> findUserChannels(const std::vector<Name>&, Status&) const;  // no names: all of them
  u32 getState() const { return context.isRunning ? 4 : isCommitted ? 3 : isVerified ? 2 : 1; }
  void waitUntilDone(Status&);
  void destroy(Status&);  // all but the object itself

  // For reader and writer
  bool isRunning() const { return context.isRunning; }
  void startForTransfer(Status&);  // nothing when it runs
  void finishTransfer(Status&);    // ends a run that a transfer began and that has no samples left
  tStreams streams;

  // Timing attributes that the user has asked for, and what he wanted of them when a channel was added last.
  std::map<i32, std::vector<std::byte>> timing;

 private:
  void keepTiming();
  void shareTiming(Status&);  // with devices that have joined
  void setUpDevices(Status&);
  void collectOperations(nQXMAS100::iSynchronizationStrategy*, Status&);
  void takeDown(Status&);

  tContext context;  // outlives all experts and what they own
  const Wide host;
  tStrategy strategy;
  tOperations committing, starting, stopping, uncommitting;
  bool isVerified = false, isCommitted = false, isStartedByTransfer = false;
  std::unique_ptr<tReader> reader;
  std::unique_ptr<tWriter> writer;
  nQXMS100::iStorageSession* session = nullptr;
};
}  // namespace nQXMSAI100
