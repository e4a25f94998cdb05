#pragma once
// Transfer without a buffer: the host moves every scan itself, through a supervisor on the device's side or, where the
// chip's registers can be mapped into this process, through one here.
#include "platform/qxtolk3ru/mappedIO.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/transfer/dataTransferExpert.h"

namespace nOSTRAX100 {
u32 getWaitModeIndex(i32 mode, const tError& place, Status& status);  // as the settings records count them
Time128 toTime128(f64 seconds);

enum class eDirection : u8 { input, output };

template <eDirection direction, class Settings>
class tProgrammedDataTransferExpert : public tDataTransferExpert {
 public:
  ~tProgrammedDataTransferExpert() override {
    Status dropped;
    nQXMSEL200::iStreamFlavor* flavor = terminal.getStreamFlavor();
    nQXMSEL200::tStreamFlavorFactory::destroyStreamFlavor(flavor, dropped);
  }

  void removeSettings(Status& status) override {
    settings.remove(status);
    mappedSettings.remove(status);
    mappedIO.remove(status);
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
  u32 getStreamPrimitiveID() override { return terminal.getPrimitiveID(); }

 protected:
  virtual void bindSettings(Status& status) = 0;  // in initialize: gives the records their places in the store
  void bindMappedSettings(std::string_view supervisor, const char* registers, Status& status) {
    mappedSettings.bind(*store, eEnvironment::hostProcess, supervisor, status);
    mappedIO.initialize(store, eEnvironment::deviceSide, eEnvironment::hostProcess,
                        {device->getDeviceGUID(), registers, 0}, device->isSimulated(), status);
    mappedIO.setConciergePrimitiveSupervisorID(timing->getTimingControllerID(status), status);
  }

  // Afterwards the mapped settings are in the runtime or, when nothing is mapped, no longer there.
  void commitMappedSettings(bool isMapped, Status& status, u32 changed = 0) {
    if (isMapped) {
      mappedIO.deploy(status, 0);
      mappedSettings.commit(status, changed);
    } else {
      mappedSettings.remove(status);
      mappedIO.remove(status);
    }
  }
  void describeStream(u32 primitiveID, const Env& environment = eEnvironment::deviceSide) {
    terminal.setPrimitiveID(primitiveID);
    terminal.setEnvironment(environment);
    terminal.setRawDataWidth(getSampleWidth() * device->getScanlist()->getNumberOfChannels());
  }
  u32 getSampleWidth() const {  // bytes
    const nOSTRALP100::tDeviceCaps& caps = *device->getCaps();
    return isOutput ? caps.output->sampleWidth : caps.input->sampleWidth;
  }

  tSettingsManager<Settings> settings, mappedSettings;
  nQXTOLK3X100::tMappedIOSettingsManager mappedIO;

 private:
  void bind(Status& status) final {
    using Flavors = nQXMSEL200::tStreamFlavorFactory;
    terminal.setStreamFlavor(isOutput ? Flavors::createOutputStreamFlavor(status)
                                      : Flavors::createInputStreamFlavor(status));
    terminal.setMaskingEnabled(isOutput);
    bindSettings(status);
  }

  static constexpr bool isOutput = direction == eDirection::output;
  nQXMSEL200::tTerminal terminal;
};
}  // namespace nOSTRAX100
