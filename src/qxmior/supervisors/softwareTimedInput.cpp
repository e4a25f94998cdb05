// Reads analog-input samples one by one from the FIFO of the timing chip, for tasks without a data transfer.
#include <algorithm>
#include <optional>

#include "platform/qxmdbgu/create.h"
#include "platform/qxpalu/sync.h"
#include "platform/qxvdxfu/streams.h"
#include "qxmior/settings/input.h"
#include "qxmior/supervisors/streamSupervisor.h"
#include "qxtolk3/tAI.h"

namespace nOSTRA100 {
namespace {
using nQXTOLK3100::tInTimer;

constexpr u32 fifoEmpty = 1 << 12;  // in the timer's first status register
constexpr struct {
  u32 bit;
  i32 code;
} chipErrors[]{{1 << 10, code::inputStatusBit10}, {1 << 11, code::inputStatusBit11}, {1 << 15, code::inputStatusBit15}};

// Mode 0 is refused at commit; the other modes ask the FIFO again at once, without giving up the
// thread.
constexpr i32 yieldsThread = 2;  // wait mode

Time128 addPeriods(Time128 start, Time128 period, u64 count) {
  __extension__ using u128 = unsigned __int128;  // seconds above their fraction, as in memory
  return std::bit_cast<Time128>(std::bit_cast<u128>(start) + std::bit_cast<u128>(period) * count);
}

// read does the work in the caller's thread: it checks the request, tells the sink the times, then
// has readScan poll the FIFO for one scan after the other. scansRead, isDone and openScan carry
// over from one read to the next, and a start resets them.
class tInputUserImmediateTransferSupervisor : public tStreamSupervisor,
                                              public nQXMSRL100::iInputStreamPrimitiveSupervisor,
                                              public nQXMSRL100::iInputStream {
 public:
  void setSettings(const iPrimitiveSettings* given, Status& status) override {
    if (!copySettings(given, settings, status)) return;
    mappedIOPeerID = settings.peer.mappedIOPeerID;
    noSoftwareAction = settings.peer.noSoftwareAction;
    // The bytes kept were laid out by the old settings, and the size of a scan may be another now.
    openScan = {};
    if (settings.transfer.unsupportedOption) raise(status, {code::internalInconsistency});
  }
  iInputStream* getInputStream() override { return this; }

  u32 read(u32 scans, u32 timeoutMs, void* buffer, u32 bufferBytes, nQXMSRL100::iTimingSink* sink,
           Status& status) override;
  u32 secondOperation(Status& status) override {
    raise(status, {code::inputStreamOperationNotSupported});
    return 0;
  }

 protected:
  void onResolvePeers(iPrimitiveSupervisorLookup& lookup, Status& status) override {
    tStreamSupervisor::onResolvePeers(lookup, status);
    if (status.isNotFatal()) timingEngine = findPeer<iPrimitiveSupervisor>(lookup, settings.peer.notifyPeerID, status);
  }
  void onProgram(Status& status) override {
    registers.reset();  // nothing is left after an error
    if (!mappedIO) return raise(status, {code::internalInconsistency});
    auto* const bus = mappedIO->getRegisterBus();
    samples = mappedIO->getDataWindowBus();
    if (!bus || !samples) return raise(status, {code::internalInconsistency});
    registers.emplace(bus, &status);
  }
  void onUnprogram(Status&) override { registers.reset(); }
  void onControl(u32 action, Status& status) override {
    // Refused before the base class sees the commit, so the mark of an earlier abort is not
    // cleared by it.
    if (action == action::commit && settings.transfer.waitMode == 0) return raise(status, {code::notSupported});
    if (action == action::start) {
      startTime = {};
      scansRead = 0;
      isDone = false;
      openScan = {};
    }
    tStreamSupervisor::onControl(action, status);
  }

 private:
  // Two or four bytes a sample are known: 2 bytes and 8 samples make 16, while a width of 3 gives
  // 0, which read refuses. The product is formed in 64 bits so that it cannot overflow.
  u64 getScanBytes() const {  // 0: the settings describe no scan
    const u32 width = settings.transfer.bytesPerSample;
    return width == sizeof(u16) || width == sizeof(u32) ? u64{width} * settings.transfer.samplesPerScan : 0;
  }
  void tellTimes(nQXMSRL100::iTimingSink& sink);
  bool readScan(std::byte* scan, const auto& mayGoOn, Status& status);

  tInputImmediateTransferSettings settings;
  iPrimitiveSupervisor* timingEngine = nullptr;  // hears of reads that time out
  std::optional<nQXTOLK3100::tAI> registers;     // from program to unprogram
  nQXTOLK3R100::iRegisterBus* samples = nullptr;

  Time128 startTime;  // of a periodic acquisition; zero until somebody asks
  u64 scansRead = 0;
  bool isDone = false;  // a finite acquisition has delivered everything
  struct {
    bool hasBegun = false;
    std::vector<std::byte> samples;
  } openScan;  // begun by a read that ended in the middle of it; the next one goes on there
};

const nQXORB100::tClassImplementation registration =
    registered<tInputUserImmediateTransferSupervisor>("nOSTRA100::tInputUserImmediateTransferSupervisor");

u32 tInputUserImmediateTransferSupervisor::read(u32 scans, u32 timeoutMs, void* buffer, u32 bufferBytes,
                                                nQXMSRL100::iTimingSink* sink, Status& status) {
  if (status.isFatal() || scans == 0) return 0;
  const u64 scanBytes = getScanBytes();
  // Dividing avoids an overflow of scans times scanBytes, and the test for 0 before it guards the
  // division. With 16 bytes a scan, a buffer of 100 bytes takes 6 scans, and 7 are refused.
  if (!registers || scanBytes == 0 || scans > bufferBytes / scanBytes) {
    raise(status, {code::internalInconsistency});
    return 0;
  }
  // Only the read after the last scan fails. Of 10 scans, a read of 8 is followed by one that
  // returns 2 without an error, and the next one ends here.
  if (isDone) {
    raise(status, {code::acquisitionComplete});
    return 0;
  }
  // Must come before the loop: scansRead still counts the scans before this call, which gives the
  // time of the first one it will deliver.
  if (sink) tellTimes(*sink);

  tTimerTimebaseEfficient timer;
  timer.start();
  // The extra microsecond keeps the limit above zero, so a timeout of 0 can still find samples
  // that are waiting.
  const u64 limit = u64{timeoutMs} * 1000 + 1;  // microseconds, never less than was asked for
  const auto mayGoOn = [&] { return status.isNotFatal() && !aborted && timer.elapsed() < limit; };

  auto* scan = static_cast<std::byte*>(buffer);
  u32 whole = 0;
  for (; whole < scans && !isDone && readScan(scan, mayGoOn, status); ++whole, scan += scanBytes) {
    ++scansRead;
    isDone = settings.transfer.finite && scansRead >= settings.transfer.scansToAcquire;
  }

  // An abort goes before a timeout, and a read that is short because the acquisition is complete
  // is neither.
  if (aborted) {
    raise(status, {code::aborted});
  } else if (whole < scans && !isDone && timer.elapsed() >= limit) {
    Status dropped;
    // The caller is to hear of the timeout, not of trouble with passing it on, so this status is
    // dropped.
    timingEngine->control(kRuntimeMsgReadTimedOut, nullptr, nullptr, dropped);
    raise(status, {code::readTimedOut});
  }
  return whole;
}

void tInputUserImmediateTransferSupervisor::tellTimes(nQXMSRL100::iTimingSink& sink) {
  if (!settings.transfer.periodic) {
    sink.setStartTime(tPALSysInfo::getTime());
    return sink.setInterval({});
  }
  const Time128 period = settings.transfer.samplePeriod;
  if (startTime == Time128()) startTime = tPALSysInfo::getTime();
  // Counted from the one start time, not from the clock: with a period of 1 ms and 100 scans read,
  // the next scan lies 100 ms after the start.
  sink.setStartTime(addPeriods(startTime, period, scansRead));
  sink.setInterval(period);
}

// Returns true only for a complete scan. When time runs out or an abort comes in the middle, the
// part already read goes to openScan, so no sample taken from the FIFO is lost.
bool tInputUserImmediateTransferSupervisor::readScan(std::byte* scan, const auto& mayGoOn, Status& status) {
  if (!mayGoOn()) return false;
  const auto& transfer = settings.transfer;
  tInTimer& timer = registers->timer;
  // Without a period each scan is set off by software. A scan that was left open has had its
  // strobe; another one would set off a second scan.
  if (!transfer.periodic && !openScan.hasBegun) {
    timer[tInTimer::tCommand_Register].writeField(transfer.strobeSelect ? 18 : 1, 1, &status);
    if (status.isFatal()) return false;
  }

  // Puts the kept part in front: if 3 of 4 samples of 2 bytes had come, 6 bytes are copied and
  // reading goes on at the seventh. With nothing kept, next is simply scan.
  std::byte* next = std::ranges::copy(openScan.samples, scan).out;
  std::byte* const end = scan + getScanBytes();
  while (next != end) {
    if (!mayGoOn()) {
      // Noted even if no sample has come yet, because the strobe has been given.
      openScan.hasBegun = true;
      openScan.samples.assign(scan, next);
      return false;
    }
    // One reading serves the test of the FIFO and the error bits below, so both describe the same
    // moment.
    const u32 state = timer[tInTimer::tStatus_1_Register].readField(0, &status);
    if (!(state & fifoEmpty)) {
      const u32 width = transfer.bytesPerSample;
      const u32 sample = width == sizeof(u16) ? samples->read16(0, status) : samples->read32(0, status);
      // Takes the sample's low bytes, which come first in memory on a little-endian machine.
      const auto bytes = std::as_bytes(std::span(&sample, 1)).first(width);
      if (status.isNotFatal()) next = std::ranges::copy(bytes, next).out;
    } else if (transfer.waitMode == yieldsThread) {
      tThreadUtility::yield();
    }
    for (const auto& error : chipErrors) {
      if (state & error.bit) raise(status, {error.code});
    }
  }
  openScan.hasBegun = false;
  openScan.samples.clear();
  return true;
}
}  // namespace
}  // namespace nOSTRA100
