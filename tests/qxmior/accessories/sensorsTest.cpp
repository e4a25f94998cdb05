// A scan also looks for the data sheets in the plugs of sensors.
#include <set>

#include "platform/module/accessories.h"
#include "platform/qxvdxfu/task.h"
#include "qxmior/accessories/accessoryScan.h"
#include "tests/platform/module/fixture.h"

static std::set<Wide> sensors;  // by channel
static std::vector<Wide> saved;
static i32 savingCode = 0;
// In the place of the host's, which finds none.
void nQXMSAI100::MAPIScanForHardwareTeds(const Wide&, const Wide& channel, Status& status) {
  if (!sensors.contains(channel)) status.mergeCode(code::notFound);
}
void nQXMSAI100::MAPISaveTeds(const Wide&, const Wide& channel, Status& status) {
  saved.push_back(channel);
  status.mergeCode(savingCode);
}

TEST(AccessoryScan, SavesTheDataSheetsOfSensors) {
  const tPlugged module("PXIe-R845", [](tModule& m) {
    m.setAccessory(modules::accessoryImage(1, accessory::tbR845, 7, "TB-R845", "PXIe QV 8-chan bridge"));
  });
  sensors = {u"Dev1/ai2", u"Dev1/ai5"};
  for (const i32 code : {0, -9}) {
    savingCode = code;
    Status status;
    EXPECT_EQ(nOSTRA100::runAccessoryScan(module->getGUID(), "", status), code == 0);
    EXPECT_EQ(status.code, code);
    EXPECT_EQ(std::exchange(saved, {}),
              code ? std::vector<Wide>{u"Dev1/ai2"} : std::vector<Wide>(sensors.begin(), sensors.end()));
  }
  sensors.clear();
}
