#include "qxmior/accessories/tedsRuntimeManager.h"

#include "foundation/runtimeSession.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/settings/device.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
class tChannelInterfaceTEDSRuntimeManager : public tTEDSRuntimeManager {  // where the channels' supervisor does it
  std::string_view getComponent() const override { return componentID::channelInterface; }
};

class tTEDSRuntimeManager::tSession : public RuntimeSession {
 public:
  tSession(const tTEDSRuntimeManager& manager, u32 channel, Status& status) : status(status) {
    if (!manager.caps) status.mergeCode(code::notFound);
    if (status.isFatal()) return;
    tTEDSSettings record;
    record.identifier = {manager.device, manager.getComponent(), 0};
    record.channels = {channel};
    open(manager.host, record, manager.caps->teds.supervisor, eEnvironment::deviceSide, status);
    program(status);
    start(status);
  }
  ~tSession() { close(status); }  // what goes wrong there is reported, too

 private:
  Status& status;
};

void tTEDSRuntimeManager::initialize(const nOSTRALP100::tDeviceCaps& moduleCaps, const Guid& module,
                                     std::string_view moduleHost, Status& status) {
  if (status.isFatal()) return;
  caps = &moduleCaps;
  device = module;
  host = moduleHost;
}

std::string_view tTEDSRuntimeManager::getComponent() const { return componentID::tedsCommunicator; }

void tTEDSRuntimeManager::readMemory(u32 channel, u32 count, u32 address, u8* buffer, Status& status) {
  tSession session(*this, channel, status);
  session.callInto(std::as_writable_bytes(std::span(buffer, count)), kRuntimeMsgTEDSRead, status, channel, count,
                   address);
}

void tTEDSRuntimeManager::writeMemory(u32 channel, u32 address, u32 count, const u8* bytes, Status& status) {
  nQXMRL100::tGrowableControlParameterBlock input;
  for (const u32 word : {channel, address, count}) write(input, word, status.code);
  input.writeBytes(std::as_bytes(std::span(bytes, count)), status.code);
  tSession session(*this, channel, status);
  session.control(kRuntimeMsgTEDSWrite, &input, nullptr, status);
}

void tTEDSRuntimeManager::readBlock412(u32 channel, u8* eightBytes, Status& status) {
  tSession session(*this, channel, status);
  session.callInto(std::as_writable_bytes(std::span(eightBytes, 8)), kRuntimeMsgTEDSQuery2, status, channel);
}

void tTEDSRuntimeManager::readBlock413(u32 channel, u8* eightBytes, Status& status) {
  tSession session(*this, channel, status);
  session.callInto(std::as_writable_bytes(std::span(eightBytes, 8)), kRuntimeMsgTEDSQuery3, status, channel);
}

void tTEDSRuntimeManager::writeBlock414(u32 channel, const u8* eightBytes, Status& status) {
  std::array<u8, 8> block;
  std::copy_n(eightBytes, block.size(), block.begin());
  tSession session(*this, channel, status);
  session.call<>(kRuntimeMsgTEDSSet4, status, channel, block);
}

u32 tTEDSRuntimeManager::readWord415(u32 channel, Status& status) {
  tSession session(*this, channel, status);
  const auto [word] = session.call<u32>(kRuntimeMsgTEDSQuery5, status, channel);
  return status.isFatal() ? 0 : word;
}

static const nQXORB100::tClassImplementation registrations[]{
    registered<tTEDSRuntimeManager>("nOSTRA100::tTEDSRuntimeManager"),
    registered<tChannelInterfaceTEDSRuntimeManager>("nOSTRA100::tChannelInterfaceTEDSRuntimeManager"),
};
}  // namespace nOSTRA100
