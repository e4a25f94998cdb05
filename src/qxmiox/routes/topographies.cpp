// What the router knows of each module family's terminals. All users of a family in the process share one copy.
#include <algorithm>

#include "platform/qxmdbgu/create.h"
#include "platform/qxmru2u/routing.h"

namespace {
using nQXMRU210::tTopographyInformation;
using nQXMRU230::tDecompressor;

// Packs four characters into a word, the first in the highest byte: "trig" gives 0x74726967. The
// parameter type rejects literals of any other length at compile time, as the terminating zero is
// the fifth character.
constexpr u32 tag(const char (&text)[5]) {
  u32 word = 0;
  for (int i = 0; i < 4; ++i) word = word << 8 | static_cast<u8>(text[i]);
  return word;
}
constexpr u32 kBuses[] = {0,           tag("ukwn"), tag("ukwn"), 17,          tag("trig"), tag("tpxi"),
                          tag("trig"), tag("tpxs"), tag("trig"), tag("pdsa"), tag("pdsb"), tag("pdsc")};
// Puts the 12 words of kBuses first and the subsystems after them. Ten subsystems fill the 22
// words exactly; fewer would leave zeros at the end, and more would not compile in a constant.
constexpr auto withSubsystems(std::initializer_list<u32> subsystems) {
  std::array<u32, 22> words{};
  std::copy(subsystems.begin(), subsystems.end(), std::copy(std::begin(kBuses), std::end(kBuses), words.begin()));
  return words;
}
// A named constant and not a temporary, because tFamily keeps only a span of these words.
constexpr auto kInputChip = withSubsystems({1, 3, 4, 5, 6, 2, 7, 18, 19, 20});
constexpr auto kOutputChip = withSubsystems({2, 3, 4, 5, 6, 1, 7, 18, 19, 20});

struct tFamily {
  std::span<const u32> side;
  std::array<const char*, tDecompressor::kTerminalSets> terminalSets;

  // Later steps overwrite earlier ones: first the filler everywhere, then the family's names from
  // index 0, last the four fixed entries. The 11 names of corvik take indices 0 to 10; a list that
  // reached index 25 would lose names to the fixed entries.
  constexpr tFamily(std::span<const u32> side, std::initializer_list<const char*> sets) : side(side), terminalSets{} {
    terminalSets.fill("MRUThisIsNotATerminalSet");
    std::copy(sets.begin(), sets.end(), terminalSets.begin());
    terminalSets[25] = "MRUDSTARTRIGC", terminalSets[26] = "MRUDSTARTRIGB", terminalSets[27] = "MRUDSTARTRIGA";
    terminalSets[30] = "MRUSTARTRIG";
  }
};
// The families on the last line are copies, not references. Each is an object with its own
// address, and that is what gives it a tTopography class and shared state of its own.
constexpr tFamily corvik{kInputChip,
                         {"AI", "CTR0", "CTR1", "CTR2", "CTR3", "TRIGBUS", "triggers/AO", "triggers/DI", "triggers/DO",
                          "triggers/IT0", "triggers/IT1"}},
    tesk = corvik, vondra = corvik, halvek = corvik, orlin = corvik, yurek = corvik;
constexpr tFamily sarnix{kOutputChip,
                         {"AO", "CTR0", "CTR1", "CTR2", "CTR3", "TRIGBUS", "triggers/AI", "triggers/DI", "triggers/DO",
                          "triggers/IT0", "triggers/IT1"}};
constexpr tFamily mezzik{kBuses, {"AI", "TRIGBUS"}}, lumik = mezzik, fendra = mezzik, grolt = mezzik, nessik = mezzik;
constexpr tFamily zaphel{kBuses, {"AO", "TRIGBUS"}}, r573{kBuses, {"AI", "AO", "TRIGBUS"}};

struct tSharedTopography {
  std::mutex guard;
  const tTopographyInformation* information = nullptr;
  void* handle = nullptr;
  u64 references = 0;

  // Covers users that have not released by the time static objects are destroyed.
  ~tSharedTopography() { cleanUp(); }
  // Takes no lock, since release calls it with the guard held and std::mutex must not be locked
  // twice by one thread. The error code is local, so a failed clean-up does not reach the caller.
  void cleanUp() {
    i32 dropped = 0;
    if (information) tDecompressor::cleanupTopographyDecompression(information, handle, dropped);
  }
};

template <const tFamily& family>
class tTopography : public nQXMRU230::iReferenceCountingTopography {
 public:
  const tTopographyInformation* getTopographyInformation() override { return shared.information; }
  void addRef(i32& code) override {
    if (code < 0) return;
    const std::lock_guard lock(shared.guard);
    ++shared.references;  // also after a failure: the caller will release
    // Only a user who finds no information decompresses it. If an attempt yields none, the next
    // addRef tries again.
    if (shared.information) return;
    // The host's router takes every route, so no family has a description of its fabric.
    shared.information = tDecompressor::decompressTopography(tSSVersion{0x01004012}, 0, nullptr, 0, family.side.data(),
                                                             static_cast<u32>(family.side.size()),
                                                             family.terminalSets.data(), shared.handle, code);
  }
  void release(i32& code) override {
    if (code < 0) return;
    const std::lock_guard lock(shared.guard);
    // With two users, the first release goes from 2 to 1 and keeps the information; the second
    // reaches 0 and cleans up. The first test keeps a surplus release from wrapping the unsigned
    // count around.
    if (shared.references > 0 && --shared.references == 0) shared.cleanUp();
  }
  // The new object uses the same shared state but adds no reference, so its user must call addRef.
  // As objects hold no data of their own, the two methods below have nothing to write or read.
  std::unique_ptr<nQXORB100::iCloneable> clone(i32&) const override { return std::make_unique<tTopography>(); }
  void writeExternal(nQXORB100::iObjectWriter&, i32&) const override {}
  void readExternal(nQXORB100::iObjectReader&, i32&) override {}

 private:
  // One instance for each family, since a static member belongs to one instantiation of the
  // template.
  static inline tSharedTopography shared;
};

// Each name is tied to its own instantiation, so families with equal tables still count their
// users separately.
const nQXORB100::tClassImplementation registrations[]{
    registered<tTopography<corvik>>("nCorvik::tTopography"),  registered<tTopography<tesk>>("nTesk::tTopography"),
    registered<tTopography<vondra>>("nVondra::tTopography"),  registered<tTopography<halvek>>("nHalvek::tTopography"),
    registered<tTopography<zaphel>>("nZaphel::tTopography"),  registered<tTopography<orlin>>("nOrlin::tTopography"),
    registered<tTopography<sarnix>>("nSarnix::tTopography"),  registered<tTopography<mezzik>>("nMezzik::tTopography"),
    registered<tTopography<lumik>>("nLumik::tTopography"),    registered<tTopography<fendra>>("nFendra::tTopography"),
    registered<tTopography<r573>>("nPXIe_R573::tTopography"), registered<tTopography<grolt>>("nGrolt::tTopography"),
    registered<tTopography<nessik>>("nNessik::tTopography"),  registered<tTopography<yurek>>("nYurek::tTopography"),
};
}  // namespace
