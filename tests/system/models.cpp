// Every model, from the moment it is plugged in to the one when it is unplugged.
#include "host/modelLife.h"
#include "platform/module/families.h"
#include "tests/system/fixture.h"

TEST(Models, LiveTheirWholeLife) {
  std::vector<std::string_view> known, used;
  for (const modules::tFamily* family : modules::families())
    for (const modules::tModel& model : family->models) known.push_back(model.name);
  for (const tModelUse& use : kModelUses) {
    SCOPED_TRACE(use.model);
    used.push_back(use.model);
    Status status;
    try {
      useModel(use, status);
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what();
    }
    EXPECT_EQ(describe(status), "0");
    EXPECT_TRUE(findSources().empty());
  }
  std::ranges::sort(known);
  EXPECT_EQ(used, known);
}
