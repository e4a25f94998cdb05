// Writes analog-output samples straight to the converters' registers in the timing chip.
#include <algorithm>
#include <optional>

#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/streams.h"
#include "qxmior/settings/output.h"
#include "qxmior/supervisors/streamSupervisor.h"
#include "qxtolk3/tAO.h"

namespace nOSTRA100 {
namespace {
using nQXTOLK3100::tAO;
// The direct data registers lie between these two, so the difference is their number, and valid
// indices run from 0 to one less.
constexpr u32 directDataRegisters = tAO::tAO_Order_Config_Data_Register - tAO::tAO_Direct_Data_t;

class tTOLK3AOMemoryMappedSupervisor : public tStreamSupervisor,
                                       public nQXMSRL100::iOutputStreamPrimitiveSupervisor,
                                       public nQXMSRL100::iOutputStream {
 public:
  tTOLK3AOMemoryMappedSupervisor() : tStreamSupervisor(code::internalInconsistency) {}

  void setSettings(const iPrimitiveSettings* given, Status& status) override {
    if (!copySettings(given, settings, status)) return;
    // The base class looks up its peer and decides about software actions by these copies, so they
    // must be set before peers are resolved.
    mappedIOPeerID = settings.mappedIOPeerID;
    noSoftwareAction = settings.noSoftwareAction;
  }
  void control(u32 action, Block* input, Block* output, Status& status) override {
    if (status.isFatal()) return tracker.leaveTransition(action, status);  // a backward step counts even then
    tStreamSupervisor::control(action, input, output, status);
  }
  iOutputStream* getOutputStream() override { return this; }

  // Samples lie scan by scan: with two channels, samples 0 and 1 are the first scan, 2 and 3 the
  // second. The buffer must therefore hold scans times channels. An abort is looked at between
  // scans only, so it does not cut one in half.
  u32 write(u32 scans, u32, const i16* samples, u64, Status& status) override {
    if (status.isFatal()) return 0;
    if (!registers && scans > 0) {
      raise(status, {code::internalInconsistency});
      return 0;
    }
    u32 written = 0;
    for (; written < scans && status.isNotFatal() && !aborted; ++written) {
      for (const auto* channel : channels) {
        if (status.isFatal()) break;
        // Goes through i32 to keep the sign: -1 becomes 0xFFFFFFFF, not 0x0000FFFF.
        channel->writeWord(static_cast<u32>(i32{*samples++}), status);
      }
    }
    // The flag stays set until the next commit, so later writes fail as well and write nothing.
    if (aborted) raise(status, {code::aborted});
    return written;
  }
  u32 secondOperation(Status& status) override {
    raise(status, {code::outputStreamOperationNotSupported});
    return 0;
  }

 protected:
  // registers doubles as the sign that programming got through these checks; write refuses samples
  // while it is empty. All indices are checked before one is used.
  void onProgram(Status& status) override {
    registers.reset();  // nothing is left after an error
    if (!mappedIO) return raise(status, {code::internalInconsistency});
    auto* const bus = mappedIO->getRegisterBus();
    if (!bus) return raise(status, {code::internalInconsistency});
    if (std::ranges::any_of(settings.registerIndices, [](u32 index) { return index >= directDataRegisters; })) {
      return raise(status, {code::selectorOutOfRange});
    }
    registers.emplace(bus, &status);
    // The old pointers led into the registers object that emplace has replaced.
    channels.clear();
    for (const u32 index : settings.registerIndices) channels.push_back(&(*registers)[tAO::tAO_Direct_Data_t + index]);
  }
  // channels still points into the object destroyed here; the test of registers in write keeps
  // those pointers from being used.
  void onUnprogram(Status&) override { registers.reset(); }

 private:
  tAORefactorMemoryMappedSettings settings;
  std::optional<tAO> registers;                         // from program to unprogram
  std::vector<const nQXTOLK3100::tRegister*> channels;  // one a sample of a scan
};

const nQXORB100::tClassImplementation registration =
    registered<tTOLK3AOMemoryMappedSupervisor>("nOSTRA100::tTOLK3AOMemoryMappedSupervisor");
}  // namespace
}  // namespace nOSTRA100
