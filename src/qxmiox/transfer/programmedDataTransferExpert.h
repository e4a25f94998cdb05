#pragma once
// Transfer without a buffer: the host reads every scan itself, through a supervisor on the device's side or, where the
// chip's registers can be mapped into this process, through one here.
#include "platform/qxtolk3ru/mappedIO.h"
#include "qxmior/settings/input.h"
#include "qxmiox/transfer/dataTransferExpert.h"

namespace nOSTRAX100 {
u32 getWaitModeIndex(i32 mode, const tError& place, Status& status);  // as the settings records count them
Time128 toTime128(f64 seconds);

template <class Settings>
class tProgrammedDataTransferExpert : public tDataTransferExpert {
 public:
  ~tProgrammedDataTransferExpert() override {
    Status dropped;
    nQXMSEL200::iStreamFlavor* flavor = terminal.getStreamFlavor();
    nQXMSEL200::tStreamFlavorFactory::destroyStreamFlavor(flavor, dropped);
  }

  void removeSettings(Status& status) override {
    using nQXMDBG100::withOwnStatus;
    withOwnStatus(status, [&](Status& own) { settings.remove(own); });
    withOwnStatus(status, [&](Status& own) { mappedSettings.remove(own); });
    withOwnStatus(status, [&](Status& own) { mappedIO.remove(own); });
  }
  void addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag, Status& status) override {
    if (status.isFatal()) return;
    flag = 1;
    list.addItem(&terminal, status);
  }
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::commit, status);
    mappedSettings.addOperation(list, action::commit, status);
  }
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::start, status);
    mappedSettings.addOperation(list, action::start, status);
  }
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override {
    mappedSettings.addOperation(list, action::stop, status);
    settings.addOperation(list, action::stop, status);
  }
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    mappedSettings.addOperation(list, action::uncommit, status);
    settings.addOperation(list, action::uncommit, status);
  }

 protected:
  void bind(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& ownDevice, iPXIe_QVTimingExpertAccessor& ownTiming,
            std::string_view supervisor, Status& status) {
    tDataTransferExpert::bind(store, ownDevice, ownTiming, status);
    terminal.setStreamFlavor(nQXMSEL200::tStreamFlavorFactory::createInputStreamFlavor(status));
    terminal.setEnvironment(Env(2));
    settings.bind(store, 2, supervisor, status);
    mappedSettings.bind(store, 1, {}, status);  // no model has a supervisor for it
    mappedIO.initialize(&store, Env(2), Env(1),
                        {device->getDeviceGUID(), nQXTOLK3R100::nResourceNames::kSubsystemWithStreamCircuitMappedIO, 0},
                        device->isSimulated(), status);
    mappedIO.setConciergePrimitiveSupervisorID(timing->getTimingControllerID(status), status);
  }
  void describeStream(u32 primitiveID, u32 bytesPerScan) {
    terminal.setPrimitiveID(primitiveID);
    terminal.setRawDataWidth(bytesPerScan);
  }

  tSettingsManager<Settings> settings, mappedSettings;
  nQXTOLK3X100::tMappedIOSettingsManager mappedIO;

 private:
  nQXMSEL200::tTerminal terminal;
};
}  // namespace nOSTRAX100
