#pragma once
// Output without a buffer in the host's memory: every sample that the task writes goes to the device at once.
#include "qxmior/settings/output.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/transfer/dataTransferExpert.h"

namespace nOSTRAX100 {
template <class Settings>
class tProgrammedOutput : public tDataTransferExpert {
 public:
  ~tProgrammedOutput() override {
    Status dropped;
    nQXMSEL200::iStreamFlavor* flavor = terminal.getStreamFlavor();
    nQXMSEL200::tStreamFlavorFactory::destroyStreamFlavor(flavor, dropped);
  }
  void removeSettings(Status& status) override {
    nQXMDBG100::withOwnStatus(status, [&](Status& own) { settings.remove(own); });
  }
  void addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag, Status& status) override {
    if (status.isFatal()) return;
    flag = 1;
    list.addItem(&terminal, status);
  }
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::commit, status);
  }
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::start, status);
  }
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::stop, status);
  }
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::uncommit, status);
  }
  u32 getStreamPrimitiveID() override { return terminal.getPrimitiveID(); }

 protected:
  void bind(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& ownDevice, iPXIe_QVTimingExpertAccessor& ownTiming,
            std::string_view supervisor, u32 environmentKind, Status& status) {
    tDataTransferExpert::bind(store, ownDevice, ownTiming, status);
    terminal.setStreamFlavor(nQXMSEL200::tStreamFlavorFactory::createOutputStreamFlavor(status));
    terminal.setMaskingEnabled(1);
    settings.bind(store, environmentKind, supervisor, status);
    describeStream(settings.getID(), environmentKind);
  }
  void describeStream(u32 primitiveID, u32 environmentKind) {
    terminal.setPrimitiveID(primitiveID);
    terminal.setEnvironment(Env(environmentKind));
  }
  void commitSettings(Status& status) {
    settings.commit(status, 1);
    terminal.setRawDataWidth(getCaps().sampleWidth * device->getScanlist()->getNumberOfChannels());
  }
  std::vector<u32> getConverters(Status& status) {  // one a sample of a scan
    std::vector<u32> numbers;
    device->getScanlist()->getChannelNumbers(numbers, status);
    return numbers;
  }
  const nOSTRALP100::tAOCaps& getCaps() { return *device->getCaps()->output; }

  tSettingsManager<Settings> settings;

 private:
  nQXMSEL200::tTerminal terminal;
};
}  // namespace nOSTRAX100
