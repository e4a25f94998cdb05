// The power amplifier refuses tasks.
#include "platform/qxmdbgu/description.h"
#include "tests/families/outputs.h"

TEST(HaddixTasks, ModuleTakesNoChannels) {
  tOutputTask output("PXIe-R904");
  output.create(u"Dev1/ch0", 0);
  EXPECT_EQ(output.takeCode(), code::channelsNotSupported);
}
