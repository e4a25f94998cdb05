#pragma once
// The streams of one module, and what its parts ask of them. All of it under the module's lock.
#include <deque>

#include "platform/module/signals.h"

namespace modules {
class tModule;

struct tWaveform {             // what an output stream plays
  std::vector<double> levels;  // interleaved
  std::size_t channels = 1;
  double rate = 0;  // samples a second
  bool repeats = false;
  std::size_t latest = 0, forgotten = 0;  // levels before those that repeat, and before the first that is still there
};
struct tOutput {  // one channel that plays
  std::shared_ptr<const tWaveform> waveform;
  std::size_t position = 0;  // of its first level
};
struct tTold {  // a record that a supervisor has passed on
  const tClassRow* supervisor = nullptr;
  u32 primitiveID = 0;
  bool isOutputClock = false;
  std::vector<std::byte> record = {};
  bool isInForce = false;  // one record for each kind of supervisor
};
struct tStream {
  tScanDescription description;
  std::vector<std::shared_ptr<tTold>> told = {};  // by its task
  bool isRunning = false;
  u64 order = 0;                       // in which streams were committed or started
  double origin = 0;                   // of the scans counted by `next`, seconds after the start of the latest output
  u64 next = 0;                        // scan to read
  std::map<Wide, tOutput> heard = {};  // input: the outputs that played while it ran
  std::shared_ptr<tWaveform> waveform;
  bool isPlayed = false;  // what is written next begins a new waveform; a start without it repeats this one
};
struct tLag {                     // by which the samples of an input show the past, seconds
  std::optional<double> filters;  // against the common start of all engines; negative where first samples are dropped
  double clock = 0;               // by which the sample clock starts later
};
struct tCorrection {            // that a module makes to the codes of a channel
  double gain = 1, offset = 0;  // the offset in codes, behind the gain
};
struct tSignals {
  std::vector<std::weak_ptr<tTold>> told;  // by all tasks that are there
  std::map<u32, tStream> streams;
  u32 latestInput = 0;
  u64 latest = 0;  // in the order of the streams
  std::map<Wide, tOutput> playing;
  std::map<Wide, double> commonModes;       // of the outputs, volts
  double clockCode = vcxoMiddle;            // of the tunable oscillator
  u32 clockDivisor = 0;                     // from the timebase to the sample clock; 0: no record had one
  bool isZeroed = false;                    // a further conversion takes the offsets away
  u32 conversions = 1;                      // that add up to a sample
  std::deque<i32> sourceCodes;              // of the waveform source, the latest period
  std::deque<u32> fifo;                     // samples that the chip has taken
  std::array<u32, 16> directData{};         // data registers of the outputs
  std::map<u32, tLag> lags;                 // by input
  std::map<Wide, tCorrection> corrections;  // by channel, as its task wants them; absent: none
  std::map<u32, u32> sources;               // codes of the signals that inputs are led to, or that a scan samples
  std::map<Wide, bool> acCoupled;           // by input
  std::map<u32, u32> excitationCodes;       // by input, as the last commit left them: a neighbour measures them later
};

inline constexpr u32 firstTrimSource = 8, waveformSource = 17;  // instances

const tScanChannel* findChannel(const tModule& module, std::u16string_view name, bool output);  // of the latest task
double clockOf(const tModule& module);                                                          // Hz
void writeSource(tModule& module, u32 instance, u32 word);                                      // a calibration source
u32 changeRate(tModule& module, u32 supervisor, u32 divisor);  // of its task; 0: refused
std::vector<u32> readLatestInput(tModule& module);             // one scan, sample by sample
void writeDirect(tModule& module, u32 output, i32 code);       // a data register

// terminals.cpp: what a channel measures
tVoltage measured(const tModule& module, const tStream& stream, const tScanChannel& channel);

// supervisors.cpp: puts a record in force
void obey(tModule& module, tTold& told);

// codes.cpp: how a channel turns it into a code
tCoding codingOf(const tModule& module, const tScanChannel& channel);
tCoding usualCoding(const tModule& module, const tScanChannel& channel);
double fullWeightOf(const tModule& module, const tScanChannel& channel);  // of a code that has not been shortened
double spanOf(const tScanChannel& channel, i32 high, i32 low);            // of two attributes
i32 codeOf(const tCoding& coding, double reading);

// corrections.cpp: what the hardware gets wrong, and what the module's constants take away of it
struct tLine {
  double factor = 1, shift = 0;
  double at(double x) const { return x * factor + shift; }
};
tLine deliveryOf(const tModule& module, const tScanChannel& channel);  // of a reading
tLine levelOf(const tModule& module, const tScanChannel* channel);     // volts or amperes of a code at an output
void keepCorrections(tModule& module, std::string_view supervisor, std::span<const std::byte> record);
tHardwareError errorOf(const tModule& module, const tScanChannel& channel);
bool isRange(const tScanChannel& channel, double high);  // by its high end, volts
}  // namespace modules
