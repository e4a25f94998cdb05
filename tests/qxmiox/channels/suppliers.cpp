// The physical channels that each model offers.
#include "foundation/text.h"
#include "platform/qxvdxfu/task.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/platform/module/fixture.h"

using nQXMHWCF100::iPhysicalChannelSupplier;

TEST(PhysicalChannels, OfAllModels) {
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    SCOPED_TRACE(std::string(caps->model));
    const auto module = std::make_shared<tModule>(caps->model, widenString(caps->model));
    modules::plugIn(module);
    Status status;
    auto supplier = createAs<iPhysicalChannelSupplier>("nOSTRAX100::tMIOPhysicalChannelSupplier", status);
    auto* configuration = nQXMHWCF100::tMHWConfiguration::initialize({}, 0, status);
    std::vector<nQXMHWCF100::tPhysicalChannelInfo> channels;
    supplier->supplyPhysicalChannels(module->getGUID(), channels, *configuration, status);
    configuration->finalize(status);
    EXPECT_EQ(status.code, 0);
    const auto& connector = caps->connector;
    ASSERT_EQ(channels.size(), connector.inputs.size() + connector.internals.size() + connector.outputs.size() +
                                   connector.digital.size() + connector.counters.size());
    for (const auto& channel : channels) {
      EXPECT_FALSE(channel.name.empty() || channel.deviceExpertClass.empty() || channel.usageTypes.empty());
      EXPECT_EQ(channel.deviceGUID, module->getGUID());
    }
    std::vector<Wide> inputs, outputs;
    nQXMSAI100::get231E(module->getName(), inputs, status);
    nQXMSAI100::get231F(module->getName(), outputs, status);
    EXPECT_EQ(inputs.size(), connector.inputs.size());
    EXPECT_EQ(outputs.size(), caps->output ? connector.outputs.size() : 0);  // no task writes to an amplifier
    modules::unplug(module->getGUID());
  }
}

TEST(PhysicalChannels, OfNoDevice) {
  Status status;
  auto supplier = createAs<iPhysicalChannelSupplier>("nOSTRAX100::tPhysicalChannelSupplier", status);
  auto* configuration = nQXMHWCF100::tMHWConfiguration::initialize({}, 0, status);
  std::vector<nQXMHWCF100::tPhysicalChannelInfo> channels;
  supplier->supplyPhysicalChannels({{9}}, channels, *configuration, status);
  EXPECT_TRUE(status.isFatal());
  EXPECT_TRUE(channels.empty());
  configuration->finalize(status);
}
