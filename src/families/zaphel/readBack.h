#pragma once
// How calibrations drive an output to a level and read it back through the module's own converter.
#include "qxmior/cal/internalTask.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
struct tRange;
}  // namespace nOSTRALP100

namespace nOSTRA100 {
// Volts of each range, by its code: calibrations drive this level, 0 V and its negative, and tones of this amplitude.
f64 getCalibrationLevel(u32 rangeCode);

// A task for levels without constants: "Dev1/ao0:1"
void createOutputs(tInternalTask& outputs, nQXMRL120::tDriverProxy& device, const Wide& channels, i32 terminals,
                   const nOSTRALP100::tRange& range, Status& status);
void driveLevel(tInternalTask& outputs, f64 volts, Status& status);

void createConverter(tInternalTask& converter, nQXMRL120::tDriverProxy& device, const Wide& deviceName, Status& status);
f64 readBack(tInternalTask& converter, const Name& signal, Status& status);  // volts
struct tReadBack {
  f64 positive = 0, negative = 0;  // volts: the output as it is, and with exchanged terminals
};
tReadBack readBackOutput(tInternalTask& converter, u32 output, Status& status);

// Output, terminal configuration and range: each combination has constants of its own. Ends at the first error.
using tOutputStep = std::function<void(u32 output, i32 terminals, const nOSTRALP100::tRange& range)>;
void forEachOutputRange(const nOSTRALP100::tDeviceCaps& caps, Status& status, const tOutputStep& step);
}  // namespace nOSTRA100
