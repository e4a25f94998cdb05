/*
 * Describes the accessories in one constant table and finds entries by product ID, by product
 * type, or by what the configuration store reports for a device. The lookups hand out references
 * or pointers to the table's own entries, so callers have nothing to free. A search without a hit
 * ends at a placeholder entry, Unknown or Unsupported, and not at null. Terminal names take a
 * longer path, from the connector's pins to the accessory's pin names, by binary search in sorted
 * lists.
 */
#include "qxmiorlp/accessoryCatalogue.h"

#include <algorithm>

#include "platform/qxvdxfu/storageSession.h"
#include "qxmiorlp/pinNames.h"

namespace nOSTRALP100 {
namespace {
// Entries that name this factory answer true to hasDeviceClient(); the others keep the empty
// default and answer false.
constexpr text kClientFactory = "nOSTRA100::tAccessoryDeviceClientFactory";

// Taken as offset + slope * x, an input of 10 comes to 600 with the slope of 60, exactly the
// stated maximum, and to 300.05 with 30.005, just past the limit of 300.
constexpr tDefaultScaling kTbR812BScaling{.coefficients = {0, 30.005f}, .minimum = -300, .maximum = 300},
    kTbR812CScaling{.coefficients = {0, 1}, .minimum = -1, .maximum = 1},
    kTbR826Scaling{.coefficients = {0, 60}, .minimum = -600, .maximum = 600};

// The one-value lists below are views into this array, picked by position: subspan<1, 1>() yields
// 350. Reordering it, or putting a value in front, would give the three TB-R853 variants other
// resistances without a compile error.
constexpr double kAllBridges[] = {120, 350, 1000};
constexpr auto k120 = list<double>(kAllBridges).subspan<0, 1>(), k350 = list<double>(kAllBridges).subspan<1, 1>(),
               k1000 = list<double>(kAllBridges).subspan<2, 1>();

// Order matters, because a search stops at the first hit. The two placeholders at the end state no
// product ID and so carry 0; a search for 0 gets no further than Unknown and cannot return
// Unsupported. productType is a key as well: the placeholders, isSupported() and the search by
// product type all compare its exact text. baseName is no key, as TB-R853, TB-R853B and TB-R853C
// share one and differ in their bridge resistances. A field left out takes the default from the
// struct, so an entry without pinNames has no terminal names.
constexpr tAccessory kAccessories[] = {
    {.productID = accessory::tbR812,
     .pinNames = kTbR812,
     .baseName = "TB-R812",
     .productType = "TB-R812",
     .description = "PXIe QV 8-chan chan-to-chan isolation",
     .pinoutTopic = "Device_Pinouts::TB-R812.html"},
    {.productID = accessory::tbR812B,
     .pinNames = kTbR812,
     .baseName = "TB-R812B",
     .productType = "TB-R812B",
     .description = "PXIe QV 8-chan chan-to-chan isolation",
     .defaultEntry = &kTbR812BScaling,
     .displayName = "TB-R812 (300V)",
     .pinoutTopic = "Device_Pinouts::TB-R812B.html"},
    {.productID = accessory::tbR812C,
     .pinNames = kTbR812,
     .baseName = "TB-R812C",
     .productType = "TB-R812C",
     .description = "PXIe QV 8-chan isolated current",
     .defaultEntry = &kTbR812CScaling,
     .displayName = "TB-R812 (Current)",
     .versionWord = 0x0F104021,
     .pinoutTopic = "Device_Pinouts::TB-R812C.html"},
    {.productID = accessory::tbR814,
     .pinNames = kTbR814,
     .baseName = "TB-R814",
     .productType = "TB-R814",
     .description = "PXIe QV 32-chan filtered AI",
     .versionWord = 0x0F104017,
     .pinoutTopic = "Device_Pinouts::TB-R814.html"},
    {.productID = accessory::tbR814C,
     .pinNames = kTbR814C,
     .baseName = "TB-R814C",
     .productType = "TB-R814C",
     .description = "PXIe QV 32-chan AI Current",
     .versionWord = 0x0F104017,
     .pinoutTopic = "Device_Pinouts::TB-R814C.html"},
    {.productID = accessory::tbR816,
     .pinNames = kTbR814,
     .baseName = "TB-R816",
     .productType = "TB-R816",
     .description = "PXIe QV 32-chan filtered AI 42V",
     .versionWord = 0x0F104017,
     .pinoutTopic = "Device_Pinouts::TB-R816.html"},
    {.productID = accessory::tbR821St,
     .pinNames = kTbR821,
     .baseName = "TB-R821 (ST)",
     .productType = "TB-R821 (ST)",
     .description = "PXIe QV 32-chan Filtered AI Chop",
     .displayName = "TB-R821",
     .versionWord = 0x10100001,
     .pinoutTopic = "Device_Pinouts::TB-R821ST.html"},
    {.productID = accessory::tbR821Mt,
     .pinNames = kTbR821,
     .baseName = "TB-R821 (MT)",
     .productType = "TB-R821 (MT)",
     .description = "PXIe QV 32-chan Filtered AI Chop",
     .displayName = "TB-R821MT",
     .versionWord = 0x10100001,
     .pinoutTopic = "Device_Pinouts::TB-R821MT.html"},
    {.productID = accessory::tbR826For10V,
     .pinNames = kTbR826,
     .baseName = "TB-R826 (10V)",
     .productType = "TB-R826 (10V)",
     .description = "PXIe QV 8-chan chan-to-chan isolation AI 600V",
     .displayName = "TB-R826",
     .versionWord = 0x10500001,
     .pinoutTopic = "Device_Pinouts::TB-R826_10v.html"},
    {.productID = accessory::tbR826For600V,
     .pinNames = kTbR826,
     .baseName = "TB-R826 (600V)",
     .productType = "TB-R826 (600V)",
     .description = "PXIe QV 8-chan chan-to-chan isolation AI 600V",
     .defaultEntry = &kTbR826Scaling,
     .displayName = "TB-R826 (600V)",
     .versionWord = 0x10500001,
     .pinoutTopic = "Device_Pinouts::TB-R826_600v.html"},
    {.productID = accessory::tbR845,
     .pinNames = kTbR845,
     .baseName = "TB-R845",
     .productType = "TB-R845",
     .description = "PXIe QV 8-chan bridge",
     .pinoutTopic = "Device_Pinouts::TB-R845.html"},
    {.productID = accessory::tbR853,
     .pinNames = kTbR853,
     .baseName = "TB-R853",
     .productType = "TB-R853",
     .description = "PXIe QV 8-chan universal bridge",
     .versionWord = 0x0E104001,
     .pinoutTopic = "Device_Pinouts::TB-R853.html",
     .bridgeResistances = k120},
    {.productID = accessory::tbR853B,
     .pinNames = kTbR853,
     .baseName = "TB-R853",
     .productType = "TB-R853B",
     .description = "PXIe QV 8-chan universal bridge",
     .versionWord = 0x0E104001,
     .pinoutTopic = "Device_Pinouts::TB-R853.html",
     .bridgeResistances = k350},
    {.productID = accessory::tbR853C,
     .pinNames = kTbR853,
     .baseName = "TB-R853",
     .productType = "TB-R853C",
     .description = "PXIe QV 8-chan universal bridge",
     .versionWord = 0x0E104001,
     .pinoutTopic = "Device_Pinouts::TB-R853.html",
     .bridgeResistances = k1000},
    {.productID = accessory::rmR814,
     .pinNames = kRmR814,
     .baseName = "RM-R814",
     .productType = "RM-R814",
     .description = "PXIe QV 32-chan filtered AI",
     .displayName = "RM-R814",
     .versionWord = 0x0F50400F,
     .pinoutTopic = "Device_Pinouts::RM-R814.html",
     .deviceClientFactoryClass = kClientFactory},
    {.productID = accessory::rmR816,
     .pinNames = kRmR814,
     .baseName = "RM-R816",
     .productType = "RM-R816",
     .description = "PXIe QV 32-chan filtered AI 42V",
     .displayName = "RM-R816",
     .versionWord = 0x0F50400F,
     .pinoutTopic = "Device_Pinouts::RM-R816.html",
     .deviceClientFactoryClass = kClientFactory},
    {.productID = accessory::rmR853A,
     .pinNames = kTbR853,
     .baseName = "RM-R853_A",
     .productType = "RM-R853_A",
     .description = "PXIe QV 8-chan universal bridge",
     .displayName = "RM-R853",
     .versionWord = 0x0E50402D,
     .pinoutTopic = "Device_Pinouts::RM-R853.html",
     .channelExpertClass = "nOSTRAX100::tGroltSmartAccChannelExpert",
     .deviceClientFactoryClass = kClientFactory,
     .bridgeResistances = kAllBridges},
    {.productID = accessory::rmR853B,
     .pinNames = kTbR853,
     .baseName = "RM-R853_B",
     .productType = "RM-R853_B",
     .description = "PXIe QV 8-chan universal bridge",
     .versionWord = 0x0E504044,
     .pinoutTopic = "Device_Pinouts::RM-R853.html",
     .channelExpertClass = "nOSTRAX100::tGroltSmartAccChannelExpert",
     .deviceClientFactoryClass = kClientFactory,
     .bridgeResistances = kAllBridges},
    {.productID = accessory::rmR853C,
     .pinNames = kTbR853,
     .baseName = "RM-R853_C",
     .productType = "RM-R853_C",
     .description = "PXIe QV 8-chan universal bridge",
     .versionWord = 0x0E504044,
     .pinoutTopic = "Device_Pinouts::RM-R853.html",
     .channelExpertClass = "nOSTRAX100::tGroltSmartAccChannelExpert",
     .deviceClientFactoryClass = kClientFactory,
     .bridgeResistances = kAllBridges},
    {.productID = accessory::tbR857,
     .pinNames = kTbR857,
     .baseName = "TB-R857",
     .productType = "TB-R857",
     .description = "PXIe QV 4-chan AC LVDT",
     .versionWord = 0x0F50400E,
     .pinoutTopic = "Device_Pinouts::TB-R857.html"},
    {.productID = accessory::tbR869,
     .pinNames = kTbR869,
     .baseName = "TB-R869",
     .productType = "TB-R869",
     .description = "PXIe QV 32-chan thermocouple",
     .pinoutTopic = "Device_Pinouts::TB-R869.html"},
    {.productID = accessory::calR821,
     .baseName = "CAL-R821",
     .productType = "CAL-R821",
     .description = "PXIe QV 32-chan Filtered AI Chop",
     .versionWord = 0x10100001,
     .pinoutTopic = "Device_Pinouts::CAL-R821.html"},
    {.productID = accessory::calR869,
     .baseName = "CAL-R869",
     .productType = "CAL-R869",
     .description = "PXIe QV 32-chan thermocouple calibration",
     .versionWord = 0x02704041,
     .pinoutTopic = "Device_Pinouts::CAL-R869.html"},
    {.productID = accessory::tbR872,
     .pinNames = kTbR872,
     .baseName = "TB-R872",
     .productType = "TB-R872",
     .description = "PXIe QV 20-chan RTD",
     .versionWord = 0x02904002,
     .pinoutTopic = "Device_Pinouts::TB-R872.html"},
    {.productID = accessory::tcR869,
     .baseName = "TC-R869",
     .productType = "TC-R869",
     .description = "PXIe QV 32-chan thermocouple",
     .versionWord = 0x02808007,
     .pinoutTopic = "Device_Pinouts::TC-R869.html"},
    {.productID = accessory::tbR838,
     .productType = "TB-R838",
     .description = "PXIe QV 8-chan analog output",
     .versionWord = 0x02B04006,
     .pinoutTopic = "Device_Pinouts::TB-R838.html"},
    {.productID = accessory::rmR6117A,
     .baseName = "RM-R6117_A",
     .productType = "RM-R6117_A",
     .description = "PXIe QV 8-chan bridge",
     .displayName = "RM-R6117_A",
     .versionWord = 0x11604046,
     .pinoutTopic = "Device_Pinouts::RM-R6117.html",
     .deviceClientFactoryClass = kClientFactory},
    {.productID = accessory::rmR6117B,
     .baseName = "RM-R6117_B",
     .productType = "RM-R6117_B",
     .description = "PXIe QV 8-chan bridge",
     .versionWord = 0x11604046,
     .pinoutTopic = "Device_Pinouts::RM-R6117.html",
     .deviceClientFactoryClass = kClientFactory},
    {.productID = accessory::rmR6117C,
     .baseName = "RM-R6117_C",
     .productType = "RM-R6117_C",
     .description = "PXIe QV 8-chan bridge",
     .versionWord = 0x11604046,
     .pinoutTopic = "Device_Pinouts::RM-R6117.html",
     .deviceClientFactoryClass = kClientFactory},
    {.productType = "Unknown", .description = kUnknownAccessory, .known = false},
    {.productType = "Unsupported", .description = kUnsupportedAccessory, .known = false},
};
// Both references are constant expressions, so the search runs during compilation. Renaming either
// product type in the table would leave find() at the end of the array, and dereferencing that
// stops the build.
constexpr const tAccessory &kUnknown = *std::ranges::find(kAccessories, "Unknown", &tAccessory::productType),
                           &kUnsupported = *std::ranges::find(kAccessories, "Unsupported", &tAccessory::productType);

// Returns the first entry that satisfies the predicate. The result always refers to a table entry,
// so callers have to compare with Unknown, or look at its known flag, to notice a miss.
const tAccessory& find(auto&& isWanted) {
  const auto found = std::ranges::find_if(kAccessories, isWanted);
  return found == std::end(kAccessories) ? kUnknown : *found;
}

// Needs a list sorted in ascending order by the given member, which serves both as the search key
// and for the final comparison. lower_bound() stops at the first key that is not smaller: among 2,
// 5 and 9 a search for 6 lands on 9, and only the equality test turns that into null. An empty
// list gives null too.
const auto* findByKey(const auto& sorted, const auto& key, auto field) {
  const auto found = std::ranges::lower_bound(sorted, key, {}, field);
  return found != sorted.end() && (*found).*field == key ? &*found : nullptr;
}
}  // namespace

// Goes from terminal to pin through the connector and from pin to name through the accessory, so
// one accessory can serve connectors that are wired differently. connector.pins has to be sorted
// by terminal. A terminal without a pin and a pin without a name both give the empty text.
text tAccessory::getTerminalName(const tConnectorCaps& connector, i32 terminal) const {
  const tPin* pin = findByKey(connector.pins, terminal, &tPin::terminal);
  const tPinName* name = pin ? findByKey(pinNames, pin->pin, &tPinName::pin) : nullptr;
  return name ? name->name : text();
}

const tAccessory& lookupAccessoryByProductId(const tDeviceCaps* module, u32 productID, u32 requirement, text family,
                                             Status& status) {
  // The order protects the calls: the null test comes before the module is read, and the support
  // check runs only if the allowance suffices. An allowance of 2 refuses a requirement of 3 but
  // accepts 2. A status that was already fatal also ends here, so Unsupported alone does not tell
  // a refusal from an earlier error.
  if (status.isFatal() || !module || module->accessoryAllowance < requirement ||
      !tAccessoryCapsList::isAccessorySupported(module, family, status))
    return kUnsupported;
  // The product ID is looked at only now. An accessory that is missing from the table is therefore
  // Unknown if the module accepts it, but Unsupported if the module does not.
  return lookupAccessoryByProductId(productID);
}
const tAccessory& lookupAccessoryByProductId(u32 productID) {
  return find([=](const tAccessory& accessory) { return accessory.productID == productID; });
}

// Goes by the class name instead of the product ID, so it can also return the Unsupported
// placeholder if asked for that very name.
const tAccessory& lookupAccessoryByProductType(wtext productType) {
  return find([=](const tAccessory& accessory) {
    // The table holds narrow ASCII text, so each wide unit is narrowed for the comparison. Length
    // and case have to agree: "TB-R812" does not match the entry "TB-R812B", and "tb-r812" ends at
    // Unknown.
    return std::ranges::equal(accessory.productType, productType, {}, {},
                              [](char16_t unit) { return static_cast<char>(unit); });
  });
}

// Asks the store in three stages: the GUID of the connected accessory, the class ID of that
// object, and the product type of that class, which is then looked up in the table.
const tAccessory* lookupConnectedAccessory(const Wide& host, const Guid& device, Status& status) {
  using namespace nQXMS100;
  if (status.isFatal()) return nullptr;
  const tURL url(host);
  // Serves as the deleter of the session pointer, so the session is given back on every way out of
  // the function. The release works with a status of its own because the caller's may already be
  // fatal by then.
  const auto release = [&](iStorageSession* session) {
    withOwnStatus(status, [&](Status& own) { tStorageSessionBuilderAndBroker::releaseSession(session, own); });
  };
  // Declared before the reader on purpose. Locals are destroyed in reverse order, so the reader
  // and its lock are gone before the session that they use is released.
  const std::unique_ptr<iStorageSession, decltype(release)> session(
      tStorageSessionBuilderAndBroker::getSession(url, status), release);
  tStorageSessionReaderWithLock reader(session.get());
  const Guid accessory = nStorageSessionAccessory::getConnectedAccessory(reader, device, 0, status);
  // Has to come before the zero test, or a failed query that leaves a zero GUID would pass for a
  // device without an accessory.
  if (status.isFatal()) return nullptr;
  // Having nothing connected is not an error: the caller gets the Unsupported entry and an
  // unchanged status, not null.
  if (accessory.isZero()) return &kUnsupported;
  const Guid classID = reader.getClassIDForObject(accessory, status);
  const Wide productType = tCapabilitiesAccessor::getProductTypeFromClassID(url, classID, status);
  // This one test covers both calls above. A product type that the table lacks still yields the
  // Unknown entry, which keeps null reserved for errors.
  return status.isFatal() ? nullptr : &lookupAccessoryByProductType(productType);
}
}  // namespace nOSTRALP100
