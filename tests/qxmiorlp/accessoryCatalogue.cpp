// Which accessories exist, and which modules take them.
#include "qxmiorlp/accessoryCatalogue.h"

#include <gtest/gtest.h>

#include <set>

#include "platform/zcs/store.h"

namespace nOSTRALP100 {
namespace {
// Drops the status of the search, so for a model like "none" the lookup under test has to cope
// with whatever comes back.
const tDeviceCaps* capsOf(text model) {
  Status status;
  return tCapsList::findCapsByName(model, status);
}

// The module must take the accessory at all: the PXIe-R573 refuses it although neither requirement
// nor family is given. A requirement other than 0 has to fit, and a matching family does not help,
// as 751 shows next to 750. With requirement 0 the family decides, and an empty family fits.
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
    SCOPED_TRACE(testing::Message() << module << ' ' << requirement << ' ' << family);
    Status status;
    EXPECT_EQ(lookupAccessoryByProductId(capsOf(module), productID, requirement, family, status).productType, found);
    // Being unknown or unsupported is an answer and not an error.
    EXPECT_EQ(status.code, 0);
  }
}

// Names match only as a whole and in their exact case, so neither "tb-R826 (600V)" nor "TB-R826"
// finds the entry. "Unsupported" is an entry that can be looked up like the others.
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
  // The terminal block belongs to the module by its parent, and the name of its class tells the
  // product type. Without a block the answer is "Unsupported"; with a block whose class is gone it
  // is null and notFound.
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
  // The PXIe-R815 is here twice because the same pins are printed differently on its two blocks:
  // the hardware side of input 0 is AI0+ on one and VSUP0 on the other.
  const struct {
    text module;
    wtext accessory;
    std::string positive, negative;  // of input 0
  } cases[] = {{"PXIe-R812", u"TB-R812C", "AI0+", "AI0-"},      {"PXIe-R815", u"TB-R814", "AI0+", "AI0-"},
               {"PXIe-R815", u"TB-R814C", "VSUP0", "AI0"},      {"PXIe-R817", u"RM-R816", "CH0 AI+", "CH0 AI-"},
               {"PXIe-R821", u"TB-R821 (MT)", "AI0+", "AI0-"},  {"PXIe-R826", u"TB-R826 (600V)", "AI0+", "AI0-"},
               {"PXIe-R845", u"TB-R845", "CH0 AI+", "CH0 AI-"}, {"PXIe-R853", u"RM-R853_B", "CH0 AI+", "CH0 AI-"},
               {"PXIe-R857", u"TB-R857", "CH0 AI+", "CH0 AI-"}, {"PXIe-R869", u"TB-R869", "TC0+", "TC0-"},
               {"PXIe-R872", u"TB-R872", "CH0 AI+", "CH0 AI-"}};
  for (const auto& [module, productType, positive, negative] : cases) {
    SCOPED_TRACE(module);
    const tConnectorCaps& connector = capsOf(module)->connector;
    const tAccessory& accessory = lookupAccessoryByProductType(productType);
    // Makes the name for any input from that of input 0 by replacing the first zero: "CH0 AI+"
    // becomes "CH3 AI+" for input 3. Each name in the table has to contain a zero.
    const auto nameOf = [](std::string first, std::size_t input) {
      return first.replace(first.find('0'), 1, std::to_string(input));
    };
    for (std::size_t i = 0; i < connector.inputs.size(); ++i) {
      EXPECT_EQ(accessory.getTerminalName(connector, connector.inputs[i].hardware), nameOf(positive, i));
      EXPECT_EQ(accessory.getTerminalName(connector, connector.inputs[i].paired), nameOf(negative, i));
    }
    // Every input brings the same number of pins, so a remainder means that one was forgotten.
    EXPECT_EQ(connector.pins.size() % connector.inputs.size(), 0u) << "an input lacks one of its terminals";
    // The empty name is in the set from the start, so a pin without a name fails just like one
    // whose name is taken.
    std::set<text> names{""};  // excitations and other terminals have names of their own, too
    for (const tPin& pin : connector.pins) {
      EXPECT_TRUE(names.insert(accessory.getTerminalName(connector, pin.terminal)).second) << pin.terminal;
    }
  }
  const tConnectorCaps& bridge = capsOf("PXIe-R845")->connector;
  const tAccessory& terminalBlock = lookupAccessoryByProductType(u"TB-R845");
  // Three terminals of channel 2 that are neither the hardware nor the paired side of an input, so
  // the loop above checks only that their names are unique.
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, 402), "CH2 EX+");
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, 422), "CH2 EX-");
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, 448), "CH2 QTR SC");
  // A terminal that is not printed on the block gives an empty name.
  EXPECT_EQ(terminalBlock.getTerminalName(bridge, node::aignd), "");
  EXPECT_EQ(lookupAccessoryByProductType(u"TB-R838").getTerminalName(bridge, 0), "") << "without printed names";
}
}  // namespace
}  // namespace nOSTRALP100
