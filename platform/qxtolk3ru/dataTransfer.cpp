#include "platform/qxtolk3ru/dataTransfer.h"

#include "platform/names.h"
#include "platform/qxvdxfu/settingsManager.h"

namespace nQXTOLK3X100 {
namespace {
template <class Interface, class Settings>
class tTransfer : public Interface {  // one settings record, in the task's store from commit to removeSettings
 public:
  tTransfer(const char* supervisor, nQXMSEL200::iStreamFlavor* flavor) : supervisor(supervisor) {
    terminal.setStreamFlavor(flavor);
    terminal.setEnvironment(eEnvironment::deviceSide);
  }
  void initialize(nQXMEL200::iTaskFacade* facade, const Guid& device, u32 simulated, u32 streamCode, u32 timingEngineID,
                  Status& status) override {
    if (!facade) status.mergeCode(code::notFound);
    if (status.isFatal()) return;
    values.device = device, values.simulated = simulated;
    values.streamCode = streamCode, values.timingEngineID = timingEngineID;
    manager.bind(*facade, eEnvironment::deviceSide, supervisor, status);
    terminal.setPrimitiveID(manager.getID());
  }
  void commit(Status& status) override { manager.commit(status); }
  void removeSettings(Status& status) override { manager.remove(status); }

  void addCommitControlOperations(Adder& list, Status& status) override { add(list, action::commit, status); }
  void addStartControlOperations(Adder& list, Status& status) override { add(list, action::start, status); }
  void addStopControlOperations(Adder& list, Status& status) override { add(list, action::stop, status); }
  void addUncommitControlOperations(Adder& list, Status& status) override { add(list, action::uncommit, status); }
  void addTerminals(nQXMEL200::iItemAdder<const nQXMSEL200::tTerminal*>& list, u32&, Status& status) override {
    if (manager.isAdded()) list.addItem(&terminal, status);
  }

  void setBytesPerScan(u32 value) override {
    values.bytesPerScan = value;
    terminal.setRawDataWidth(value);
  }
  void setSampleMode(i32 value) override { values.sampleMode = value; }
  void setSamplesPerChannel(u64 value) override { values.samplesPerChannel = value; }
  void setRetriggerable(u32 value) override { values.retriggerable = value; }
  void setBufferSize(u64 value) override { values.bufferSize = value; }
  void setWaitMode(i32 value) override { values.waitMode = value; }
  void setSleepTime(f64 value) override { values.sleepTime = value; }
  void setMemoryMapped(u32 value) override { values.memoryMapped = value; }
  void setRequestSize(u32 value) override { values.requestSize = value; }
  void setMaximumRequestSize(u32 value) override { values.maximumRequestSize = value; }
  void setSecondSize(u64 value) override { values.secondSize = value; }
  void setConciergePrimitiveSupervisorID(u32 value, Status&) override { values.conciergeID = value; }
  void forward27(u32 value, Status&) override { values.value27 = value; }
  void setTimingControllerID(u32 value, Status&) override { values.timingControllerID = value; }
  u32 getStreamPrimitiveID() override { return manager.getID(); }
  u32 getValueOf9555() override { return 0; }
  u32 getValueOf9554() override { return 0; }

 protected:
  tSettingsManager<Settings> manager;

 private:
  void add(Adder& list, u32 action, Status& status) { manager.addOperation(list, action, status); }

  const char* const supervisor;
  tTransferValues& values = manager.record.transfer;
  nQXMSEL200::tTerminal terminal;
};

class tInputTransfer : public tTransfer<iInputDataTransferSubExpert, tInputDMATransferSettings> {
 public:
  using tTransfer::tTransfer;
  void setOverwriteMode(i32 value) override { manager.record.overwriteMode = value; }
  void setReferenceTriggerType(i32 value) override { manager.record.referenceTriggerType = value; }
  void setExtraPretriggerSamples(u32 value) override { manager.record.extraPretriggerSamples = value; }
  void setSampleRate(f64 value) override { manager.record.sampleRate = value; }
  void setRequestCondition(i32 value) override { manager.record.requestCondition = value; }
  void setReserved(u32 value) override { manager.record.reserved = value; }
};

class tOutputTransfer : public tTransfer<iOutputDataTransferSubExpert, tOutputDMATransferSettings> {
 public:
  using tTransfer::tTransfer;
  void setRegenerationMode(i32 value) override { manager.record.regenerationMode = value; }
  void setUseOnlyOnboardMemory(u32 value) override { manager.record.useOnlyOnboardMemory = value; }
  void setFIFOBytes(u32 value) override { manager.record.fifoBytes = value; }
  void setOnboardBufferBytes(u64 value) override { manager.record.onboardBufferBytes = value; }
  void setReserved(u32 value) override { manager.record.reserved = value; }
  void setRequestCondition(i32 value) override { manager.record.requestCondition = value; }
};
}  // namespace

iInputDataTransferSubExpert* tDataTransferSubExpertFactory::createInputDataTransferSubExpert(u32, Status& status) {
  auto* flavor = nQXMSEL200::tStreamFlavorFactory::createInputStreamFlavor(status);
  return status.isFatal() ? nullptr : new tInputTransfer(kInputDMASupervisor, flavor);
}
iOutputDataTransferSubExpert* tDataTransferSubExpertFactory::createOutputDataTransferSubExpert(u32, Status& status) {
  auto* flavor = nQXMSEL200::tStreamFlavorFactory::createOutputStreamFlavor(status);
  return status.isFatal() ? nullptr : new tOutputTransfer(kOutputDMASupervisor, flavor);
}
}  // namespace nQXTOLK3X100
