/*
 * Gives each fixed name one compile-time constant, a view of a string literal that can be copied
 * and kept without an owner. Some names stand bare, others carry the prefix of their subsystem or
 * a question mark for an open engine, and internal channels begin with an underscore. The == of
 * these views is exact, so code that takes names from a user has to ignore letter case by itself.
 */
#pragma once
// Names of terminals, clocks and internal channels, as users type them and routes carry them. Names given by a user
// compare without letter case. The lists are the whole driver's; this component uses a part of them.
#include "platform/types.h"

namespace terminal {
// The text begins with the rate, but a C++ identifier cannot begin with a digit, so the identifier
// has it at the end.
inline constexpr std::u16string_view timebase100kHz = u"100kHzTimebase";
inline constexpr std::u16string_view timebase20MHz = u"20MHzTimebase";
inline constexpr std::u16string_view timebase80MHz = u"80MHzTimebase";
inline constexpr std::u16string_view timebase100MHz = u"100MHzTimebase";
inline constexpr std::u16string_view masterTimebase = u"MasterTimebase";
inline constexpr std::u16string_view masterTimebaseDiv200 = u"MasterTimebaseDiv200";
inline constexpr std::u16string_view sharedSampleClockTimebase = u"SharedSampleClockTimebase";
inline constexpr std::u16string_view refClock10MHz = u"10MHzRefClock";
inline constexpr std::u16string_view refClock20MHz = u"20MHzRefClock";
inline constexpr std::u16string_view refClockInternal = u"RefClockInternal";
inline constexpr std::u16string_view refClockRateInternal = u"RefClockRateInternal";
inline constexpr std::u16string_view pxiClk10 = u"PXI_Clk10";
inline constexpr std::u16string_view pxieClk100 = u"PXIe_Clk100";
inline constexpr std::u16string_view frequencyOutput = u"FrequencyOutput";
// The bare name. ai::syncPulse and anyEngine::syncPulse have the same identifier but other texts,
// so a wrong qualifier still compiles and names another terminal.
inline constexpr std::u16string_view syncPulse = u"SyncPulse";
inline constexpr std::u16string_view aiHoldComplete = u"AIHoldComplete";
inline constexpr std::u16string_view autoUpdate = u"AutoUpdate";
inline constexpr std::u16string_view analogComparisonEvent = u"AnalogComparisonEvent";
inline constexpr std::u16string_view apfi0 = u"APFI0";
inline constexpr std::u16string_view apfi1 = u"APFI1";
inline constexpr std::u16string_view pfi7 = u"PFI7";
// The text differs from the identifier here, so a search for one does not find the other.
inline constexpr std::u16string_view pxiTrigger0 = u"_zrakPxiTrig0";
inline constexpr std::u16string_view pxiTrigger1 = u"_zrakPxiTrig1";

// in the place of a terminal
inline constexpr std::u16string_view unnamed = u"";
// The same character leads the names in anyEngine, but this one is the whole text; a comparison
// with it does not match "?/SampleClock".
inline constexpr std::u16string_view unknown = u"?";
inline constexpr std::u16string_view notApplicable = u"-";  // shown for an attribute in an error
// This and the next three are ordinary words of the same type as the terminal names, so the
// compiler does not notice when one is passed where a real terminal is needed.
inline constexpr std::u16string_view none = u"None";
inline constexpr std::u16string_view software = u"Software";
inline constexpr std::u16string_view high = u"High";
inline constexpr std::u16string_view low = u"Low";

namespace ai {
// The texts in this namespace include "ai/", so nothing has to be put before them.
inline constexpr std::u16string_view convertClock = u"ai/ConvertClock";
inline constexpr std::u16string_view convertClockTimebase = u"ai/ConvertClockTimebase";
inline constexpr std::u16string_view readClock = u"ai/ReadClock";
inline constexpr std::u16string_view readClockTimebase = u"ai/ReadClockTimebase";
inline constexpr std::u16string_view holdCompleteEvent = u"ai/HoldCompleteEvent";
inline constexpr std::u16string_view pauseTrigger = u"ai/PauseTrigger";
inline constexpr std::u16string_view referenceTrigger = u"ai/ReferenceTrigger";
inline constexpr std::u16string_view safeStartTrigger = u"ai/SafeStartTrigger";
inline constexpr std::u16string_view startTrigger = u"ai/StartTrigger";
inline constexpr std::u16string_view sampleClock = u"ai/SampleClock";
// sampleClock is the beginning of this text, and this text is the beginning of
// sampleClockTimebaseHF. Compare whole names, since a test of the beginning would take one for
// another.
inline constexpr std::u16string_view sampleClockTimebase = u"ai/SampleClockTimebase";
inline constexpr std::u16string_view sampleClockTimebaseHF = u"ai/SampleClockTimebaseHF";
inline constexpr std::u16string_view syncPulse = u"ai/SyncPulse";
inline constexpr std::u16string_view sampleEnd = u"ai/SampleEnd";
inline constexpr std::u16string_view sampleStop = u"ai/SampleStop";
inline constexpr std::u16string_view sampleStart = u"ai/SampleStart";
inline constexpr std::u16string_view samplePulse = u"ai/SamplePulse";
inline constexpr std::u16string_view scanInProgress = u"ai/ScanInProgress";
}  // namespace ai

namespace ao {
// These four identifiers also exist in ai, and their texts differ only in the prefix.
inline constexpr std::u16string_view pauseTrigger = u"ao/PauseTrigger";
inline constexpr std::u16string_view sampleClock = u"ao/SampleClock";
inline constexpr std::u16string_view sampleClockTimebase = u"ao/SampleClockTimebase";
inline constexpr std::u16string_view startTrigger = u"ao/StartTrigger";
}  // namespace ao

namespace anyEngine {  // while it is open which timing engine a task gets
// The question mark holds the place of the engine: "?/SyncPulse" becomes "te0/SyncPulse" when the
// part before the slash is replaced.
inline constexpr std::u16string_view syncPulse = u"?/SyncPulse";
inline constexpr std::u16string_view sampleClock = u"?/SampleClock";
inline constexpr std::u16string_view sampleClockTimebase = u"?/SampleClockTimebase";
inline constexpr std::u16string_view startTrigger = u"?/StartTrigger";
inline constexpr std::u16string_view referenceTrigger = u"?/ReferenceTrigger";
inline constexpr std::u16string_view pauseTrigger = u"?/PauseTrigger";
}  // namespace anyEngine
}  // namespace terminal

namespace internalChannel {
inline constexpr std::u16string_view external = u"_external_channel";
inline constexpr std::u16string_view coldJunction = u"_cjtemp";
inline constexpr std::u16string_view pairedExcitation = u"_paired_channel_excitation";
// This text is also the beginning of the next two, which only add a digit, so it must be compared
// as a whole.
inline constexpr std::u16string_view aigndVsAignd = u"_aignd_vs_aignd";
inline constexpr std::u16string_view aigndVsAignd0 = u"_aignd_vs_aignd0";
inline constexpr std::u16string_view aigndVsAignd1 = u"_aignd_vs_aignd1";
// The order of the two sides counts: "_aignd_vs_calSrcHi" and "_calSrcHi_vs_aignd" are separate
// channels. The capitals inside calSrcHi belong to the text.
inline constexpr std::u16string_view aigndVsCalSrcHi = u"_aignd_vs_calSrcHi";
inline constexpr std::u16string_view ainegVsCalSrcHi = u"_aineg_vs_calSrcHi";
inline constexpr std::u16string_view aiposVsCalSrcHi = u"_aipos_vs_calSrcHi";
inline constexpr std::u16string_view calrefVsAignd = u"_calref_vs_aignd";
inline constexpr std::u16string_view calrefVsCalSrcHi = u"_calref_vs_calSrcHi";
inline constexpr std::u16string_view calSrcHiVsAignd = u"_calSrcHi_vs_aignd";
inline constexpr std::u16string_view calSrcHiVsCalSrcHi = u"_calSrcHi_vs_calSrcHi";
}  // namespace internalChannel
