// The physical channels of a device.
#include <gtest/gtest.h>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/task.h"
#include "platform/zcs/store.h"

namespace {
// Supplies a fixed set of channels for a device that is written to the store as Dev5, then asks
// for its inputs and outputs by device name. The record has to be stored before the queries and is
// removed at the end.
struct tSupplier : nQXMHWCF100::iPhysicalChannelSupplier {
  void supplyPhysicalChannels(const Guid&, std::vector<nQXMHWCF100::tPhysicalChannelInfo>& out,
                              nQXMHWCF100::tMHWConfiguration&, Status&) override {
    // _ref has the usage type of ai0 but another kind and is not listed. ao0 has two usage types
    // and still appears once, among the outputs.
    const struct {
      Wide name;
      std::vector<u32> usages;
      u32 kind;
    } channels[]{
        {u"ai0", {1000010322}, 0}, {u"ao0", {1100010134, 1100010322}, 0}, {u"_ref", {1000010322}, 1},
        {u"ai1", {1000010278}, 0}, {u"_ctr0", {1500010268}, 0},
    };
    for (const auto& [name, usages, kind] : channels) {
      auto& channel = out.emplace_back();
      channel.name = name, channel.usageTypes = usages, channel.kind = kind;
    }
  }
};
}  // namespace

TEST(DeviceChannels, ConnectorsOfOneDirection) {
  const auto supplier = registered<tSupplier>("nOSTRAX100::tMIOPhysicalChannelSupplier");  // hides the component's
  const Guid device{{5, 5}};
  zcs::tStore::open().write(device, {.classID = {{6}}, .name = u"Dev5"});
  Status status;
  std::vector<Wide> inputs, outputs, none;
  nQXMSAI100::get231E(u"Dev5", inputs, status);
  nQXMSAI100::get231F(u"Dev5", outputs, status);
  EXPECT_EQ(inputs, (std::vector<Wide>{u"Dev5/ai0", u"Dev5/ai1"}));
  EXPECT_EQ(outputs, std::vector<Wide>{u"Dev5/ao0"});
  EXPECT_EQ(status.code, 0);
  // Dev6 was not stored, so the name leads to no device and the query reports an error.
  nQXMSAI100::get231E(u"Dev6", none, status);
  EXPECT_EQ(status.code, code::configurationUnavailable);
  zcs::tStore::open().remove(device);
}
