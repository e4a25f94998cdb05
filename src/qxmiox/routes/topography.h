/*
 * Describes the terminals of module families by constant tables and hands out one decompressed
 * topography per family. A family's topography objects hold no state: they forward to a static
 * shared object, which counts its users under a lock, decompresses for the first and cleans up
 * after the last. The pointer from get is therefore meant for the time between a caller's addRef
 * and its release.
 */
#pragma once
// What the router knows of a module family's terminals. All users of a family in the process share one copy.
#include "platform/qxmdbgu/create.h"
#include "platform/qxmru2u/routing.h"

namespace nOSTRAX100 {
struct tRoutedTerminals {
  std::span<const u32> buses;
  std::array<const char*, nQXMRU230::tDecompressor::kTerminalSets> sets;

  constexpr tRoutedTerminals(std::span<const u32> buses, std::initializer_list<const char*> given)
      : buses(buses), sets{} {
    // The order matters: every place first gets a filler name, then the given names take the
    // front, and the fixed trigger names come last at their own indices.
    sets.fill("MRUThisIsNotATerminalSet");
    std::copy(given.begin(), given.end(), sets.begin());
    sets[25] = "MRUDSTARTRIGC", sets[26] = "MRUDSTARTRIGB", sets[27] = "MRUDSTARTRIGA";
    sets[30] = "MRUSTARTRIG";
  }
};
extern const tRoutedTerminals kChipInputs, kChipOutputs;  // modules that the timing chip clocks
extern const tRoutedTerminals kEngineInputs, kEngineOutputs, kEngineInputsAndOutputs;  // delta-sigma modules

class tSharedTopography {
 public:
  explicit tSharedTopography(const tRoutedTerminals& terminals) : terminals(terminals) {}
  ~tSharedTopography() {
    // A destructor has nobody to report to, so the code of this cleanup is dropped.
    i32 dropped = 0;
    cleanUp(dropped);
  }
  const nQXMRU210::tTopographyInformation* get() const { return information; }
  void addRef(i32& code);
  void release(i32& code);

 private:
  void cleanUp(i32& code);

  // Held by reference: the table must outlive this object, as the constants at namespace scope do.
  const tRoutedTerminals& terminals;
  std::mutex guard;
  const nQXMRU210::tTopographyInformation* information = nullptr;
  void* handle = nullptr;
  u64 references = 0;
};

template <class Family, const tRoutedTerminals& terminals>
class tTopography : public nQXMRU230::iReferenceCountingTopography {
 public:
  const nQXMRU210::tTopographyInformation* getTopographyInformation() override { return shared.get(); }
  void addRef(i32& code) override { shared.addRef(code); }
  void release(i32& code) override { shared.release(code); }
  // A new object is a full copy, since it reaches the same static topography. It adds no reference
  // of its own.
  std::unique_ptr<nQXORB100::iCloneable> clone(i32&) const override { return std::make_unique<tTopography>(); }
  void writeExternal(nQXORB100::iObjectWriter&, i32&) const override {}
  void readExternal(nQXORB100::iObjectReader&, i32&) override {}

 private:
  static inline tSharedTopography shared{terminals};
};
}  // namespace nOSTRAX100
