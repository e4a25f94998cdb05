// The terminals of each kind of module, and the copy that a family's users share.
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
using nQXMRU230::tDecompressor;

namespace {
// Packs four letters into one word, the first in the highest byte: "trig" becomes 0x74726967. The
// parameter counts the closing zero, so a literal of another length does not compile.
constexpr u32 tag(const char (&text)[5]) {
  u32 word = 0;
  for (int i = 0; i < 4; ++i) word = word << 8 | static_cast<u8>(text[i]);
  return word;
}
constexpr u32 kBuses[] = {0,           tag("ukwn"), tag("ukwn"), 17,          tag("trig"), tag("tpxi"),
                          tag("trig"), tag("tpxs"), tag("trig"), tag("pdsa"), tag("pdsb"), tag("pdsc")};
// The inner copy returns the place after the 12 shared words, where the outer one goes on with up
// to 10 subsystems: 12 + 10 = 22. A longer list would run past the array, which a constant
// expression turns into a compile error.
constexpr auto withSubsystems(std::initializer_list<u32> subsystems) {
  std::array<u32, 22> words{};
  std::copy(subsystems.begin(), subsystems.end(), std::copy(std::begin(kBuses), std::end(kBuses), words.begin()));
  return words;
}
constexpr auto kInputChipBuses = withSubsystems({1, 3, 4, 5, 6, 2, 7, 18, 19, 20});
constexpr auto kOutputChipBuses = withSubsystems({2, 3, 4, 5, 6, 1, 7, 18, 19, 20});
}  // namespace

constexpr tRoutedTerminals kChipInputs{kInputChipBuses,
                                       {"AI", "CTR0", "CTR1", "CTR2", "CTR3", "TRIGBUS", "triggers/AO", "triggers/DI",
                                        "triggers/DO", "triggers/IT0", "triggers/IT1"}};
constexpr tRoutedTerminals kChipOutputs{kOutputChipBuses,
                                        {"AO", "CTR0", "CTR1", "CTR2", "CTR3", "TRIGBUS", "triggers/AI", "triggers/DI",
                                         "triggers/DO", "triggers/IT0", "triggers/IT1"}};
constexpr tRoutedTerminals kEngineInputs{kBuses, {"AI", "TRIGBUS"}}, kEngineOutputs{kBuses, {"AO", "TRIGBUS"}},
    kEngineInputsAndOutputs{kBuses, {"AI", "AO", "TRIGBUS"}};

void tSharedTopography::addRef(i32& code) {
  if (code < 0) return;
  // Count and description change under one lock, so two first users can't both decompress.
  const std::lock_guard lock(guard);
  ++references;  // also after a failure: the caller will release
  // As long as there is no description, the next addRef tries again. Once there is one, further
  // users are merely counted.
  if (information) return;
  // The host's router takes every route, so no family has a description of its fabric.
  information = tDecompressor::decompressTopography(tSSVersion{0x01004012}, 0, nullptr, 0, terminals.buses.data(),
                                                    static_cast<u32>(terminals.buses.size()), terminals.sets.data(),
                                                    handle, code);
}

void tSharedTopography::release(i32& code) {
  if (code < 0) return;
  const std::lock_guard lock(guard);
  // The test for zero keeps a surplus release from wrapping the unsigned count.
  if (references > 0 && --references == 0) cleanUp(code);
}

void tSharedTopography::cleanUp(i32& code) {
  if (information) tDecompressor::cleanupTopographyDecompression(information, handle, code);
}
}  // namespace nOSTRAX100
