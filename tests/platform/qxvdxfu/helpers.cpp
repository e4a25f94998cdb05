// Channel lists and other small helps of the task library.
#include <gtest/gtest.h>

#include <cmath>

#include "platform/names.h"
#include "platform/qxvdxfu/channelLists.h"
#include "platform/qxvdxfu/numbers.h"
#include "platform/qxvdxfu/terminals.h"
#include "platform/qxvdxfu/tokens.h"

using namespace nQXMSAI100;

// Checks the small text, number and token functions of the task library, mostly from tables of
// input and expected result. Channel lists are expanded and combined again, and a name is split
// into device and channel. The numeric tests invert polynomials and convert doubles at the edges
// of their range, and the last test follows a token from creation to deletion.
TEST(ChannelLists, Expand) {
  // Only the digits after leading zeros count up, so ai09:11 has the prefix ai0 and gives ai010
  // after ai09. A range may also run downwards.
  const struct {
    Wide text;
    std::vector<Wide> names;
  } cases[]{
      {u"Dev1/ai0:3, Dev1/ai7", {u"Dev1/ai0", u"Dev1/ai1", u"Dev1/ai2", u"Dev1/ai3", u"Dev1/ai7"}},
      {u" ai1:0 ,", {u"ai1", u"ai0"}},
      {u"ai09:11", {u"ai09", u"ai010", u"ai011"}},
      {u"", {}},
      {u" , ", {}},
      {u"_cjtemp", {u"_cjtemp"}},
      {u"ai0:x,ai0:99999999999", {u"ai0:x", u"ai0:99999999999"}},  // left to whoever looks them up
  };
  for (const auto& [text, names] : cases) {
    SCOPED_TRACE(testing::PrintToString(text));
    Status status;
    // The entry already there has to survive, because the names are appended.
    std::vector<Wide> found{u"before"};
    parseColonSyntaxStringToVectorW(text, found, status);
    EXPECT_EQ(found.front(), u"before");
    found.erase(found.begin());
    EXPECT_EQ(found, names);
  }
}

TEST(ChannelLists, Combine) {
  // Names join when prefixes match and numbers rise by one, also from 9 to 10. Falling or equal
  // names stay as they are.
  const struct {
    Wide list, combined;
  } cases[]{
      {u"Dev1/ai0,Dev1/ai1,Dev1/ai2,Dev1/ai4,Dev2/ai5", u"Dev1/ai0:2,Dev1/ai4,Dev2/ai5"},
      {u"ai1,ai0", u"ai1,ai0"},
      {u"ai9,ai10,ai11", u"ai9:11"},
      {u"x,x", u"x,x"},
      {u"", u""},
  };
  for (const auto& [list, combined] : cases) {
    Status status;
    Wide text = list;
    combineChannelListUsingRangeSyntaxW(text, status);
    EXPECT_EQ(text, combined);
  }
}

TEST(ChannelLists, Components) {
  Status status;
  Wide device, channel;
  parseNameToComponentsW(u"Dev1/port0/line1", device, channel, status);
  EXPECT_TRUE(device == u"Dev1" && channel == u"port0/line1");
  // channel still holds port0/line1 from the call above, so this also shows that it gets emptied.
  parseNameToComponentsW(u"Dev1", device, channel, status);
  EXPECT_TRUE(device == u"Dev1" && channel.empty());
}

TEST(Numbers, ReversePolynomial) {
  const struct {
    std::vector<f64> forward;
    f64 tolerance;  // volts over the range
  } cases[]{
      {{0.01, 3e-4}, 1e-12}, {{0.01, 3.05e-4, 1e-13, 2e-18}, 1e-7},  // a 16-bit converter, slightly bent
  };
  for (const auto& [forward, tolerance] : cases) {
    Status status;
    std::vector<f64> reverse;
    const u32 count = static_cast<u32>(forward.size());
    calculateReversePolyCoeff(forward, count, 32767, -32768, 256, count - 1, reverse, status);
    ASSERT_EQ(reverse.size(), count);
    const auto at = [](const std::vector<f64>& c, f64 x) {
      f64 value = 0;
      // Horner's scheme, from the highest coefficient down.
      for (size_t k = c.size(); k-- > 0;) value = value * x + c[k];
      return value;
    };
    // Goes from code to volts, back to a code and to volts again, so the error is measured in
    // volts. With the first polynomial, 30000 gives 9.01 V.
    for (const f64 code : {-32768.0, -1234.5, 0.0, 30000.0})
      EXPECT_NEAR(at(forward, at(reverse, at(forward, code))), at(forward, code), tolerance);
  }
  Status status;
  std::vector<f64> none;
  calculateReversePolyCoeff({1.0, 0.0}, 2, 1, -1, 16, 1, none, status);
  EXPECT_EQ(status.code, code::internalInconsistency);  // a constant has no inverse
}

TEST(Numbers, Saturation) {
  EXPECT_EQ(f64_convertToU64(NAN), 0u);
  EXPECT_EQ(f64_convertToU64(-3), 0u);
  EXPECT_EQ(f64_convertToU64(2.9), 2u);
  EXPECT_EQ(f64_convertToU64(1e30), UINT64_MAX);
  // Small sizes are raised to 1000, larger ones rounded up to a whole number.
  EXPECT_EQ(nQXMSEL200::getDefaultContinuousBufferSize(10.5), 1000u);
  EXPECT_EQ(nQXMSEL200::getDefaultContinuousBufferSize(1000.5), 1001u);
}

TEST(Tokens, LiveUntilDeleted) {
  Status status;
  const u32 token = tTokenManager::addPointer(nullptr, status);
  EXPECT_NE(token, 0u);
  // The same pointer gets a second token, so a token stands for one registration and not for the
  // pointer.
  EXPECT_NE(tTokenManager::addPointer(nullptr, status), token);
  Status errored;
  errored.mergeCode(-1);
  // An earlier error does not stop the deletion and is kept. The second attempt shows that the
  // token was already gone.
  tTokenManager::deleteToken(token, errored);
  EXPECT_EQ(errored.code, -1);
  tTokenManager::deleteToken(token, status);
  EXPECT_EQ(status.code, code::notFound);
}
