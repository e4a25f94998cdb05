// Describes the physical channels of a device to the host, from the connector tables of its model.
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRAX100 {
namespace {
using namespace nOSTRALP100;
using nQXMHWCF100::tPhysicalChannelInfo;

// Finds the model by its product number and turns its table entries into descriptions, which are
// appended to the caller's list without clearing it. Derived suppliers change the result through
// getAliases.
class tPhysicalChannelSupplier : public virtual nQXMHWCF100::iPhysicalChannelSupplier {
 public:
  void supplyPhysicalChannels(const Guid& device, std::vector<tPhysicalChannelInfo>& channels,
                              nQXMHWCF100::tMHWConfiguration& configuration, Status& status) override {
    const u32 productID = configuration.getDeviceConfiguration().getProductNumber(device, status);
    const tDeviceCaps* caps = tCapsList::findCapsByProductID(productID, status);
    // Must stay ahead of the next line, since caps may be dereferenced only after a successful
    // lookup.
    if (status.isFatal()) return;
    const tConnectorCaps& connector = caps->connector;
    const auto add = [&](const auto& list) {
      for (const auto& entry : list) {
        // The status is tested before an entry is described, so the entry in which an error arises
        // is still appended and the later ones are skipped.
        if (status.isNotFatal()) channels.push_back(describe(entry, device, status));
      }
    };
    add(connector.inputs);
    add(connector.internals);
    add(connector.outputs);
    add(connector.digital);
    add(connector.counters);
  }

 protected:
  // Called for digital entries alone, once per entry and in table order; an override may rely on
  // that to count.
  virtual std::vector<Wide> getAliases(const tDigitalCaps&) { return {}; }

 private:
  tPhysicalChannelInfo describe(const tChannelCaps& entry, const Guid& device, Status& status) {
    tPhysicalChannelInfo info;
    info.name = entry.name;
    info.deviceExpertClass = entry.expert;
    info.deviceGUID = device;
    info.flag = entry.couplings;
    info.kind = entry.origin;
    for (const u8 index : entry.terminals)
      info.terminalConfigurations.push_back(tConnectorCaps::getTerminalConfiguration(index, status));
    for (const u8 usage : entry.usages) info.usageTypes.push_back(tConnectorCaps::getUsageType(usage, status));
    return info;
  }
  tPhysicalChannelInfo describe(const tDigitalCaps& entry, const Guid& device, Status& status) {
    // The cast selects the overload for the base type, which fills the common fields. Without it
    // this overload would call itself endlessly.
    tPhysicalChannelInfo info = describe(static_cast<const tChannelCaps&>(entry), device, status);
    info.isLine = !entry.port;
    info.isPort = entry.port;
    info.portValue1 = entry.values[0];
    info.portValue2 = entry.values[1];
    for (const tDigitalCaps* part : entry.expansion) info.expansion.emplace_back(part->name);
    info.aliases = getAliases(entry);
    return info;
  }
};

// Digital lines are also known by their position among the lines of the device.
class tMIOPhysicalChannelSupplier : public tPhysicalChannelSupplier {
 public:
  void supplyPhysicalChannels(const Guid& device, std::vector<tPhysicalChannelInfo>& channels,
                              nQXMHWCF100::tMHWConfiguration& configuration, Status& status) override {
    // Restarts the numbering for every call. Otherwise a second call on the same object, after a
    // device with 8 lines, would start at 8.
    lineCount = 0;
    tPhysicalChannelSupplier::supplyPhysicalChannels(device, channels, configuration, status);
  }

 private:
  std::vector<Wide> getAliases(const tDigitalCaps& entry) override {
    std::vector<Wide> aliases;
    // Ports take no number: for the entries line, port, line, the two lines get 0 and 1. The alias
    // thus depends on the order of the table, and reordering it renames lines.
    if (!entry.port) aliases.push_back(numbered(u"line", lineCount++));
    if (!entry.alias.empty()) aliases.push_back(widenString(entry.alias));
    return aliases;
  }
  u32 lineCount = 0;
};

// The classes sit in an unnamed namespace and cannot be named elsewhere, so they are offered under
// these strings, which must match what a creator asks for.
const auto kSupplier = registered<tPhysicalChannelSupplier>("nOSTRAX100::tPhysicalChannelSupplier");
const auto kMIOSupplier = registered<tMIOPhysicalChannelSupplier>("nOSTRAX100::tMIOPhysicalChannelSupplier");
}  // namespace
}  // namespace nOSTRAX100
