#pragma once
// The memory of an accessory: who it is, how it scales each channel, and how a calibration accessory can be switched.
#include <optional>

#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
using tAccessoryImage = std::array<u8, 1024>;  // as the module's driver holds it
u16 computeAccessoryCrc16(std::span<const std::byte> bytes);

struct tAccChannelScaling {
  static constexpr u32 none = 0, linear = 1, polynomial = 2;  // a polynomial belongs to a cold-junction sensor

  u32 kind = none;
  u32 direction = 0;  // 0: the coefficients lead from the module's value to the accessory's, 1: the other way
  bool hasColdJunction = false;
  u8 coldJunctionIndex = 0;
  std::vector<f32> coefficients = {};  // lowest order first
  f32 minimum = 0, maximum = 0;        // of a linear channel, in the accessory's unit

  // Computed once, on request. A failure leaves them empty.
  std::vector<f64> forward = {}, reverse = {};  // module to accessory, accessory to module
  bool isInverted = false;
  bool isComputed = false;
  void computeScalingLists(Status& status);
};

struct tCalAccessoryStep {  // of the switches in a calibration accessory
  i32 kind = 4;             // 0 pattern with ratio, 1 pattern, 2 marker, 3 value
  u32 ratioDivisor = 0;
  std::vector<u8> elements;
  std::vector<u32> pattern;  // one bit a word
  u32 value = 0;
  static auto fields(auto& r) { return std::tie(r.kind, r.ratioDivisor, r.elements, r.pattern, r.value); }
};
struct tCalAccessoryConfiguration {
  static constexpr u32 modeMask = 3, channelList = 1, channelRange = 2, isCounted = 4;
  Wide name;
  u32 flags = 0;
  u32 channelCount = 0;
  std::vector<Wide> channels;  // a range is one text
  std::vector<tCalAccessoryStep> steps;
};
using tCalAccessoryData = std::vector<tCalAccessoryConfiguration>;
std::vector<Wide> collectMatchingEntryNames(const tCalAccessoryData& data, const Wide& channel);

class tAccEEPROMDataRetriever {  // one for each image
 public:
  void parseAccessoryEEPROM(std::span<const std::byte> bytes, Status& status);
  bool isValid() const { return valid; }  // a damaged image need not be an error

  u16 vendorID = 0, productID = 0;
  u32 identificationNumber = 0;
  u16 moduleRequirement = 0;
  bool notifiesDriver = false;
  std::string accessoryName, moduleFamily;
  std::optional<u32> connectionCounter;  // place of its block

  bool hasChannelEntries() const { return channelEntries > 0; }
  tAccChannelScaling* getCoefficientEntry(u32 index, Status& status);
  const tCalAccessoryData* getCalAccessoryData(Status& status);  // null without an error: it has none

 private:
  template <class T>
  T read(u32 offset, Status& status);
  template <class T>
  std::string readText(u32& cursor, Status& status);  // a length of type T, then the text
  bool isBlockValid(u32 offset, Status& status);
  void parseHeader(Status& status);
  void parseBlock(u32 offset, Status& status);
  void parseScalingList(u32 block, Status& status);
  void parseColdJunctionMap(u32 block, Status& status);
  tCalAccessoryData decodeConfigurations(Status& status);
  std::vector<tCalAccessoryStep> decodeSteps(u32 offset, u32 bits, Status& status);

  std::vector<std::byte> image;
  bool valid = false;
  u16 formatVersion = 0;
  std::vector<tAccChannelScaling> scalings;
  u8 channelEntries = 0;  // those that are no cold-junction sensors
  u32 configurationBlock = 0;
  std::optional<tCalAccessoryData> configurations;
};
}  // namespace nOSTRA100
