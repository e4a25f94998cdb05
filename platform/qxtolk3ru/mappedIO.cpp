#include "platform/qxtolk3ru/mappedIO.h"

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/supervisor.h"

namespace nQXTOLK3R100 {
namespace {
constexpr char kSupervisor[] = "nQXTOLK3R100::tMappedIOSupervisor";

class tMappedIOSupervisor : public nQXMRL100::tPassiveSupervisor,
                            public iMappedIOSupervisor {  // buses from program to unprogram
 public:
  iRegisterBus* getRegisterBus() override { return registers; }
  iRegisterBus* getDataWindowBus() override { return data; }

  void setSettings(const nQXMRL100::iPrimitiveSettings* value, Status& status) override {
    const auto* settings = dynamic_cast<const tMappedIOSettings*>(value);
    if (!settings) status.mergeCode(code::wrongClass);
    if (status.isNotFatal()) identifier = settings->identifier;
  }
  void program(Status& status) override {
    const bool isOutput = identifier.component == nResourceNames::kOutputMappedIO;
    registers = getChipWindow(identifier.device, isOutput ? kOutputWindow : kInputWindow, status);
    if (!isOutput) data = getChipWindow(identifier.device, kDataWindow, status);
  }
  void unprogram(Status&) override { registers = data = nullptr; }

 private:
  nQXMRL100::tGeneralIdentifier identifier;
  iRegisterBus *registers = nullptr, *data = nullptr;
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tMappedIOSettings>("nQXTOLK3R100::tMappedIOSettings"),
    registered<tMappedIOSupervisor>(kSupervisor),
};
}  // namespace
}  // namespace nQXTOLK3R100

void nQXTOLK3X100::tMappedIOSettingsManager::initialize(nQXMEL200::iTaskFacade* facade, const Env&,
                                                        const Env& hostProcess,
                                                        const nQXMRL100::tGeneralIdentifier& identifier, u32,
                                                        Status& status) {
  if (!facade) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  manager.record.identifier = identifier;
  manager.bind(*facade, hostProcess, nQXTOLK3R100::kSupervisor, status);
}
