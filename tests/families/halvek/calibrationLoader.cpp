// Where the constants of the PXIe-R821 lie.
#include "families/halvek/calibrationLoader.h"

#include "tests/families/loader.h"

namespace nOSTRA100 {
namespace {
struct tHalvekLoader : testing::Test, tLoaded<tHalvekCalibrationLoader> {
  tHalvekLoader() : tLoaded("PXIe-R821") {}
};

TEST_F(tHalvekLoader, KeepsEachConstantInItsPlace) {
  loader.setCalReferenceVoltage(kExternal, 0, 7.0625f, status);
  loader.setTrimCapValue(kSelf, 8, 0x80, status);
  loader.setAIOffsetCalConstant(kSelf, 7, 3, 0.5f, status);
  loader.setAIGainCalConstant(kSelf, 7, 3, 2.0f, status);
  loader.setAILinearityPolynomial(kExternal, 7, 3, {1, 2, 3, 4}, status);
  store();
  EXPECT_EQ(stored<f32>(kExternal, 12), 7.0625f);
  EXPECT_EQ(stored<u8>(kSelf, 24), 0x80);
  EXPECT_EQ(stored<f32>(kSelf, 149), 0.5f);
  EXPECT_EQ(stored<f32>(kSelf, 277), 2.0f);
  EXPECT_EQ(stored<f32>(kExternal, 789), 4.0f);

  std::vector<f32> terms{9};
  loader.getAILinearityPolynomial(kExternal, 7, 3, terms, status);
  EXPECT_EQ(terms, (std::vector<f32>{1, 2, 3, 4}));
}

TEST_F(tHalvekLoader, RefusesWhatItDoesNotHave) {
  const struct {
    std::function<void(Status&)> ask;
    i32 code;
    u32 line;
  } cases[] = {
      {[&](Status& own) { EXPECT_EQ(loader.getCalReferenceVoltage(kExternal, 1, own), 0); }, code::selectorOutOfRange,
       77},
      {[&](Status& own) { EXPECT_EQ(loader.getTrimCapValue(kSelf, 9, own), 0); }, code::selectorOutOfRange, 129},
      {[&](Status& own) { EXPECT_EQ(loader.getTrimCapValue(14695, 0, own), 0); }, code::selectorOutOfRange, 129},
      {[&](Status& own) { loader.setAIGainCalConstant(kSelf, 8, 0, 1, own); }, code::selectorOutOfRange, 270},
      {[&](Status& own) {
         loader.setAILinearityPolynomial(kExternal, 0, 0, {1, 2, 3}, own);
       },
       code::externalLinearityListWrong, 411},
      {[&](Status& own) {
         loader.setAILinearityPolynomial(kSelf, 0, 0, {1, 2, 3, 4, 5}, own);
       },
       code::selfLinearityListWrong, 416},
      {[&](Status& own) { loader.setAILinearityPolynomial(kSelf, 8, 0, {1}, own); }, code::selectorOutOfRange, 403},
      {[&](Status& own) {
         std::vector<f32> terms{9};
         loader.getAILinearityPolynomial(kSelf, 0, 4, terms, own);
         EXPECT_EQ(terms, std::vector<f32>{9});
       },
       code::selectorOutOfRange, 364},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    Status own;
    test.ask(own);
    EXPECT_EQ(own.code, test.code);
    EXPECT_EQ(own.getLine(), test.line);
  }
}
}  // namespace
}  // namespace nOSTRA100
