// Where the constants of the PXIe-R594 and R595 lie.
#include "families/nessik/calibrationLoader.h"

#include "tests/families/loader.h"

namespace nOSTRA100 {
namespace {
using tLoader = tNessikCalibrationLoader;

TEST(NessikLoader, KeepsEachConstantInItsPlace) {
  tLoaded<tLoader> nessik("PXIe-R594");
  // A copy of the whole memory, to be compared with at the end.
  const auto fresh = nessik.device->memory.bytes;
  nessik.loader.setVCXOCalDacValue(kExternal, 2300, nessik.status);
  nessik.loader.setAIGainConstant(5, 3, 8400000, nessik.status);
  nessik.loader.setAIOffsetConstant(5, 3, -17, nessik.status);
  nessik.loader.setAIChargeGainScalerConstant(5, 1.5, nessik.status);
  nessik.store();
  EXPECT_EQ(nessik.stored<u16>(kExternal, 28), 2300);
  EXPECT_EQ(nessik.stored<u32>(kExternal, 246), 8400000u);
  EXPECT_EQ(nessik.stored<i32>(kExternal, 250), -17);
  // The scalers, an f64 for each input, follow the 24 pairs: 62 + 8 * 24 = 254, and 40 bytes on is
  // that of input 5.
  EXPECT_EQ(nessik.stored<f64>(kExternal, 294), 1.5);
  // The self-calibration area can be asked for the clock's code and answers with the external one.
  // Setting it there is refused, see RefusesWhatItDoesNotHave.
  EXPECT_EQ(nessik.loader.getVCXOCalDacValue(kSelf, nessik.status), 2300);

  nessik.loader.writeDefaultConstants(nessik.status);
  // A fresh module has 2264 here. It is set by hand because the test has stored 2300 before.
  nessik.loader.setVCXOCalDacValue(kExternal, 2264, nessik.status);
  nessik.store();
  // Comparing all bytes also finds anything that was written outside the constants.
  EXPECT_EQ(nessik.device->memory.bytes, fresh);
}

TEST(NessikLoader, DefaultsAreCompleteWithoutTheModulesOwn) {
  tLoaded<tLoader> nessik("PXIe-R594");
  auto& [device, status, storage, loader] = nessik;
  // Loads, expects the given code, then asks for the defaults. The load gets a status of its own,
  // since its failure is wanted and must not stop the calls that follow.
  const auto getDefaultClock = [&](i32 loaded) {
    Status own;
    loader.loadFromEEPROM(storage, false, own);
    EXPECT_EQ(own.code, loaded);
    loader.writeDefaultConstants(status);
    return loader.getVCXOCalDacValue(kExternal, status);
  };
  device->fail(kRuntimeMsgReadBlock, -123);
  // Nothing could be read from the module, so the defaults have to fall back on the nominal code
  // of the clock.
  EXPECT_EQ(getDefaultClock(-123), kNominalVCXOCode);

  const auto area = device->memory.area(kExternal);
  std::fill_n(device->memory.bytes.begin() + area.address, area.size, std::byte{0xFF});
  writeCalBlob(device->getGUID(), {}, {}, status);
  // This time the reading works but finds no usable constants. The loader reports that it replaced
  // them, and the clock's code is again the nominal one.
  EXPECT_EQ(getDefaultClock(code::coefficientReplaced), kNominalVCXOCode);
}

TEST(NessikLoader, RefusesWhatItDoesNotHave) {
  tLoaded<tLoader> nessik("PXIe-R594");
  const i32 refused[] = {
      nessik.refusal(&tLoader::getAIOffsetConstant, kSelf, 0, 0),
      nessik.refusal(&tLoader::setVCXOCalDacValue, kSelf, u16{1}),
      nessik.refusal(&tLoader::setAIGainConstant, 6, 0, 1),
      nessik.refusal(&tLoader::setAIOffsetConstant, 0, 4, 1),
      nessik.refusal(&tLoader::setAIChargeGainScalerConstant, 6, 1.0),
  };
  // Taken by reference so that the difference of the addresses is the index of the call that was
  // not refused.
  for (const i32& one : refused) EXPECT_EQ(one, code::selectorOutOfRange) << &one - refused;
}
}  // namespace
}  // namespace nOSTRA100
