#pragma once
// What the terminals of a module carry, and the streams that read and play it. Nothing runs by itself: a sample is
// computed when it is read.
#include "platform/module/families.h"
#include "platform/qxmdbgu/status.h"
#include "platform/qxvdxfu/samples.h"

namespace nQXMRL100 {
class iPrimitiveSupervisorLookup;
}
namespace modules {
struct tScanChannel {                                               // one sample of a scan
  Wide name;                                                        // physical channel: "ai0", "_calSrcHi_vs_aignd3"
  std::function<double(i32 attribute, double otherwise)> setting =  // attributes in force; `otherwise`: it has none
      [](i32, double otherwise) { return otherwise; };
  std::function<Wide(i32 attribute)> text = [](i32) { return Wide(); };
  u32 byteOffset = 0, dataType = nQXMSEL200::kSigned32;
};
struct tScanDescription {
  Guid device;
  bool output = false, repeats = false;
  double rate = 0;  // scans a second; 0: on demand
  u32 bytesPerScan = 0;
  std::vector<tScanChannel> channels;
  nQXMRL100::iPrimitiveSupervisorLookup* task = nullptr;  // knows the supervisors that tell the module how to measure
};

// Called by the task library: describe at commit, forget at uncommit. The waveform of an output stays with its ID, to
// be played again by a task that only changed its settings, until the ID is given back.
void describeStream(u32 primitiveID, tScanDescription description);
void forgetStream(u32 primitiveID);
void forgetWaveform(u32 primitiveID);
// Called by the supervisors of streams.
void startStream(u32 primitiveID, Status& status);  // input: scan 0 is next; output: plays from now on
void stopStream(u32 primitiveID, Status& status);
void readScans(u32 primitiveID, std::span<std::byte> wholeScans, Status& status);
void writeScans(u32 primitiveID, std::span<const std::byte> wholeScans, Status& status);
// The same without codes: volts, or the unit of the channel.
void readReadings(u32 primitiveID, std::span<double> interleaved, Status& status);
void writeLevels(u32 primitiveID, std::span<const double> interleaved, Status& status);
u32 bytesPerScan(u32 primitiveID, Status& status);
Guid deviceOfStream(u32 primitiveID);  // zero: no such stream

// What a terminal carries, that of the terminal block if there is one, in the unit that its channel measures: volts,
// amperes, ohms or coulombs. Bridges of a PXIe-R845 or R846 and sensors of an R857 take volts a volt of excitation;
// those of all other models, the R853 too, take the volts that they give at the excitation in use.
struct tSignal {
  double dc = 0, amplitude = 0, frequency = 0, phase = 0;  // the amplitude is the peak; hertz, radians
};
struct tBench {
  std::map<Wide, tSignal> terminals;              // outside signals by channel name, "ai0" or "Dev1/ai0"; absent: 0 V
  std::map<u32, std::vector<std::byte>> sensors;  // sensor memories by channel
  double level(const Wide& output) const {        // last level of an output, volts or amperes
    std::lock_guard lock(guard);
    const auto found = levels.find(output.substr(output.rfind(u'/') + 1));
    return found == levels.end() ? 0 : found->second;
  }
  using tError = tHardwareError;
  std::map<std::pair<Wide, double>, tError> errors;  // by channel name and high end of the range
  std::map<Wide, double> levels;                     // by output; the module's business
  void hold(const Wide& output, double level) {
    std::lock_guard lock(guard);
    levels[output] = level;
  }

 private:
  static inline std::mutex guard;  // other threads ask for levels; one for all, since a bench can be copied
};
}  // namespace modules
