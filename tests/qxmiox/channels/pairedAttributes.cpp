// Two attributes of which one follows the other.
#include "qxmiox/channels/pairedAttributes.h"

#include <gtest/gtest.h>

#include "platform/names.h"

using namespace nQXMEL200;

// Sets either, both or neither of two attributes and checks what reportConflictingAttributes puts
// in force. The valid pairs are 14616 with 15863 and 14615 with 15862, and a value set by the user
// pulls the other along. With both open, preferFirst picks the pair; a mismatch or an unknown
// value gives an error and changes neither.
TEST(PairedAttributes, OneFollowsTheOther) {
  constexpr i32 open = 0;
  const struct {
    i32 underflow, overflow;  // as the user set them
    bool preferFirst;
    i32 code, underflowInForce, overflowInForce;
  } cases[] = {{14616, open, true, 0, 14616, 15863},
               {open, 15862, false, 0, 14615, 15862},
               {open, open, true, 0, 14615, 15862},
               {open, open, false, 0, 14616, 15863},
               {14616, 15863, true, 0, 14616, 15863},
               {14615, 15863, true, code::underflowOverflowConflict, 14615, 15863},
               {5, open, true, code::internalInconsistency, 5, open}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    Status status;
    tAttribute<i32> underflow{attribute::underflowBehavior}, overflow{attribute::overflowBehavior};
    // Skipped for open, so the attribute counts as not set by the user.
    if (test.underflow) underflow.setValue(kUser, test.underflow, status);
    if (test.overflow) overflow.setValue(kUser, test.overflow, status);
    nOSTRAX100::reportConflictingAttributes(test.preferFirst, underflow, overflow, status);
    EXPECT_EQ(status.code, test.code);
    EXPECT_EQ(underflow.coerced, test.underflowInForce);
    EXPECT_EQ(overflow.coerced, test.overflowInForce);
  }
}
