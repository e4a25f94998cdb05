// Unpacks the description of a module's terminals that routes are searched in.
#include "platform/qxmru2u/routing.h"

namespace nQXMRU230 {
using nQXMRU210::tTopographyInformation;

// Everything is copied, so the caller may free its buffers afterwards. An earlier error gives null
// and leaves the handle alone.
const tTopographyInformation* tDecompressor::decompressTopography(tSSVersion version, u32, const void* block,
                                                                  u32 blockSize, const u32* side, u32 sideEntries,
                                                                  const char* const* terminalSets, void*& handle,
                                                                  i32& code) {
  if (code < 0) return nullptr;
  return nQXORB100::guarded(code, [&] {
    const auto* bytes = static_cast<const std::byte*>(block);
    // Owned here until the end, so that nothing leaks if one of the copies runs out of memory.
    auto topography = std::make_unique<tTopographyInformation>();
    *topography = {version.value, {bytes, bytes + blockSize}, {side, side + sideEntries}, {}};
    // The list may be null; otherwise it must hold kTerminalSets texts, as no count comes with it.
    if (terminalSets) topography->terminalSets.assign(terminalSets, terminalSets + kTerminalSets);
    // The handle is the same object, not a second one, so cleanup deletes through topography and
    // only clears the handle.
    handle = topography.get();
    return topography.release();
  });
}

void tDecompressor::cleanupTopographyDecompression(const tTopographyInformation*& topography, void*& handle, i32&) {
  delete std::exchange(topography, nullptr);
  handle = nullptr;
}
}  // namespace nQXMRU230
