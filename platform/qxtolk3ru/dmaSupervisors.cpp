// Buffered streams at run time: raw scans between the task and a simulated module.
#include "platform/module/signals.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/supervisor.h"
#include "platform/qxtolk3ru/dataTransfer.h"
#include "platform/qxvdxfu/streams.h"

namespace nQXTOLK3X100 {
namespace {
template <class Settings>
class tDMASupervisor : public nQXMRL100::tPassiveSupervisor {
 public:
  void setSettings(const nQXMRL100::iPrimitiveSettings* value, Status& status) override {
    const auto* given = dynamic_cast<const Settings*>(value);
    if (!given) status.mergeCode(code::wrongClass);
    if (status.isNotFatal()) id = given->getRuntimePrimitiveID(), transfer = given->transfer;
  }
  void control(u32 action, Block*, Block*, Status& status) override {
    if (action == action::start) start(status);
    if (action == action::stop) stop();
  }
  void unwind(Status&) override { stop(); }

 protected:
  virtual void start(Status& status) { modules::startStream(id, status); }
  void stop() {
    Status gone;  // with its module a stream has stopped, too
    modules::stopStream(id, gone);
  }
  u32 id = 0xFFFFFFFF;
  tTransferValues transfer;
};

class tInputDMATransferSupervisor : public tDMASupervisor<tInputDMATransferSettings>,
                                    public nQXMSRL100::iInputStreamPrimitiveSupervisor,
                                    public nQXMSRL100::iInputStream {
 public:
  iInputStream* getInputStream() override { return this; }

  // The simulated module is always in time, and tasks ask for no time base.
  u32 read(u32 scans, u32, void* buffer, u32 bufferBytes, nQXMSRL100::iTimingSink*, Status& status) override {
    if (transfer.bytesPerScan == 0) status.mergeCode(code::internalInconsistency);
    if (status.isFatal()) return 0;
    const u64 count = std::min<u64>({scans, bufferBytes / transfer.bytesPerScan, left});
    if (count == 0) return 0;
    modules::readScans(id, {static_cast<std::byte*>(buffer), count * transfer.bytesPerScan}, status);
    if (status.isFatal()) return 0;
    if (isFinite()) left -= count;
    return static_cast<u32>(count);
  }

 private:
  bool isFinite() const { return transfer.sampleMode == value::finite && !transfer.retriggerable; }
  void start(Status& status) override {
    left = isFinite() ? transfer.samplesPerChannel : UINT64_MAX;
    tDMASupervisor::start(status);
  }
  u64 left = 0;  // scans until the acquisition ends
};

class tOutputDMATransferSupervisor : public tDMASupervisor<tOutputDMATransferSettings>,
                                     public nQXMSRL100::iOutputStreamPrimitiveSupervisor,
                                     public nQXMSRL100::iOutputStream {
 public:
  iOutputStream* getOutputStream() override { return this; }
  u32 write(u32 scans, u32, const i16* samples, u64, Status& status) override {
    if (status.isFatal()) return 0;
    const auto* bytes = reinterpret_cast<const std::byte*>(samples);
    modules::writeScans(id, {bytes, u64{scans} * transfer.bytesPerScan}, status);
    return status.isFatal() ? 0 : scans;
  }
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tInputDMATransferSettings>("nQXTOLK3X100::tInputDMATransferSettings"),
    registered<tOutputDMATransferSettings>("nQXTOLK3X100::tOutputDMATransferSettings"),
    registered<tInputDMATransferSupervisor>(kInputDMASupervisor),
    registered<tOutputDMATransferSupervisor>(kOutputDMASupervisor),
};
}  // namespace
}  // namespace nQXTOLK3X100
