// Which accessories exist, and which modules take them.
#include "qxmiorlp/accessoryCatalogue.h"

#include <gtest/gtest.h>

#include "platform/zcs/store.h"

namespace nOSTRALP100 {
namespace {
const tDeviceCaps* capsOf(text model) {
  Status status;
  return tCapsList::findCapsByName(model, status);
}

TEST(Accessories, AreTakenByTheModulesThatNameTheirFamily) {
  constexpr text current = "PXIe QV 8-chan isolated current", bridge = "PXIe QV 8-chan bridge";
  const struct {
    text module;
    u32 productID, requirement;
    text family, found;
  } cases[] = {
      {"PXIe-R812", accessory::tbR812C, 750, current, "TB-R812C"},
      {"PXIe-R812", accessory::tbR812C, 751, current, "Unsupported"},
      {"PXIe-R812", accessory::tbR812C, 0, "", "TB-R812C"},
      {"PXIe-R812", accessory::tbR812C, 0, bridge, "Unsupported"},
      {"PXIe-R812", 1, 0, current, "Unknown"},
      {"PXIe-R573", accessory::tbR812C, 0, "", "Unsupported"},
      {"none", accessory::tbR812C, 0, current, "Unsupported"},
  };
  for (const auto& [module, productID, requirement, family, found] : cases) {
    Status status;
    EXPECT_EQ(lookupAccessoryByProductId(capsOf(module), productID, requirement, family, status).productType, found)
        << module << ' ' << requirement << ' ' << family;
    EXPECT_EQ(status.code, 0);
  }
}

TEST(Accessories, ByProductType) {
  EXPECT_EQ(lookupAccessoryByProductType(u"TB-R826 (600V)").productID, accessory::tbR826For600V);
  EXPECT_EQ(lookupAccessoryByProductType(u"tb-R826 (600V)").productType, "Unknown");
  EXPECT_EQ(lookupAccessoryByProductType(u"TB-R826").productType, "Unknown");
  EXPECT_EQ(lookupAccessoryByProductType(u"Unsupported").productType, "Unsupported");
}

TEST(Accessories, AsTheStoreHasThem) {
  const Guid module{{1}}, terminalBlock{{2}}, productType{{3}};
  zcs::tStore& store = zcs::tStore::open();
  store.write(module, {.name = u"Dev1"});
  store.write(productType, {.name = u"TB-R814C"});
  Status status;
  EXPECT_EQ(lookupConnectedAccessory(u"", module, status)->productType, "Unsupported");
  store.write(terminalBlock, {.classID = productType, .parent = module});
  EXPECT_EQ(lookupConnectedAccessory(u"", module, status)->productID, accessory::tbR814C);
  EXPECT_EQ(status.code, 0);
  store.remove(productType);
  EXPECT_EQ(lookupConnectedAccessory(u"", module, status), nullptr);
  EXPECT_EQ(status.code, code::notFound);
  store.remove(module);
}

// The pins of a module and the names of its terminal block come from different tables.
TEST(Accessories, NameTheTerminalsOfTheirModules) {
  const struct {
    text module;
    wtext accessory, channel;
    text positive, negative;
  } cases[] = {{"PXIe-R812", u"TB-R812C", u"ai7", "AI7+", "AI7-"},
               {"PXIe-R815", u"TB-R814", u"ai31", "AI31+", "AI31-"},
               {"PXIe-R815", u"TB-R814C", u"ai31", "VSUP31", "AI31"},
               {"PXIe-R817", u"RM-R816", u"ai8", "CH8 AI+", "CH8 AI-"},
               {"PXIe-R821", u"TB-R821 (MT)", u"ai9", "AI9+", "AI9-"},
               {"PXIe-R826", u"TB-R826 (600V)", u"ai0", "AI0+", "AI0-"},
               {"PXIe-R845", u"TB-R845", u"ai3", "CH3 AI+", "CH3 AI-"},
               {"PXIe-R853", u"RM-R853_B", u"ai3", "CH3 AI+", "CH3 AI-"},
               {"PXIe-R857", u"TB-R857", u"ai3", "CH3 AI+", "CH3 AI-"},
               {"PXIe-R869", u"TB-R869", u"ai31", "TC31+", "TC31-"},
               {"PXIe-R872", u"TB-R872", u"ai19", "CH19 AI+", "CH19 AI-"}};
  for (const auto& [module, productType, name, positive, negative] : cases) {
    const tConnectorCaps& connector = capsOf(module)->connector;
    const tAccessory& accessory = lookupAccessoryByProductType(productType);
    const tChannelCaps& channel = *connector.findAIPhysicalChannel(name);
    EXPECT_EQ(accessory.getTerminalName(connector, channel.hardware), positive) << module;
    EXPECT_EQ(accessory.getTerminalName(connector, channel.paired), negative) << module;
    for (const tChannelCaps& input : connector.inputs)
      EXPECT_FALSE(accessory.getTerminalName(connector, input.hardware).empty()) << module;
  }
  const tConnectorCaps& bridge = capsOf("PXIe-R845")->connector;
  const tAccessory& terminalBlock = lookupAccessoryByProductType(u"TB-R845");
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, 402), "CH2 EX+");
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, 422), "CH2 EX-");
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, 448), "CH2 QTR SC");
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, node::aignd), "");
  EXPECT_EQ(lookupAccessoryByProductType(u"TB-R838").getTerminalName(bridge, 0), "") << "without printed names";
}
}  // namespace
}  // namespace nOSTRALP100
