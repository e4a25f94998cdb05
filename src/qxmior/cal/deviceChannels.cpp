/*
 * Turns channel names such as "Dev1/ai0" into capability records and numbers, and builds channel
 * lists and error reports. The text in front of the slash is compared with the device name, the
 * text behind it is looked up in the connector. The finders do only the lookup; parse does both
 * for each name of a list and leaves the choice of number to the function it is given.
 */
#include "qxmior/cal/deviceChannels.h"

#include "foundation/channelIndex.h"
#include "foundation/folding.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/task.h"
#include "qxmiorlp/connectorCaps.h"

namespace nOSTRA100 {
using nOSTRALP100::tChannelCaps, nOSTRALP100::tConnectorCaps;

namespace {
// Without a slash the result is npos, and npos + 1 wraps to 0. Callers must therefore check the
// status before they cut the name.
std::size_t findSlash(const Wide& channel, Status& status) {
  const std::size_t slash = channel.find(u'/');
  if (slash == Wide::npos) raise(status, {code::channelNameInvalid});
  return slash;
}

// The caller chooses inputs or outputs through a pointer to a member function of the connector.
// For "Dev1/ai0" the slash is at 4 and the lookup gets "ai0".
const tChannelCaps* findRecord(const tDeviceChannels& channels, const Wide& name, auto find, Status& status) {
  const std::size_t slash = findSlash(name, status);
  if (status.isFatal()) return nullptr;
  const tChannelCaps* record = (channels.connector->*find)(std::u16string_view(name).substr(slash + 1));
  if (!record) {
    raise(status, {code::channelNameInvalid}, item(report::device, channels.device),
          item(report::physicalChannel, name));
  }
  return record;
}
}  // namespace

void tDeviceChannels::checkChannelDevice(const Wide& channel, Status& status) const {
  const std::size_t slash = findSlash(channel, status);
  if (status.isFatal()) return;
  if (compareFoldedWide(channel.substr(0, slash), deviceName) != 0) raise(status, {code::channelsDoNotFit});
}

const tChannelCaps* tDeviceChannels::findAIChannelRecord(const Wide& channel, Status& status) const {
  return findRecord(*this, channel, &tConnectorCaps::findAIPhysicalChannel, status);
}
const tChannelCaps* tDeviceChannels::findOutputChannelRecord(const Wide& channel, Status& status) const {
  return findRecord(*this, channel, &tConnectorCaps::findOutputPhysicalChannel, status);
}

// Dense indices are not looked up but computed anew from the hardware number of each input until
// one matches, so the search takes longer for inputs further back.
const tChannelCaps* tDeviceChannels::findChannelRecordByIndex(u32 denseIndex, Status& status) const {
  if (status.isFatal()) return nullptr;
  for (const tChannelCaps& channel : connector->inputs) {
    const u32 index = getDenseChannelIndex(channel.hardware, status);
    if (status.isFatal()) return nullptr;
    if (index == denseIndex) return &channel;
  }
  raise(status, {code::selectorOutOfRange});
  return nullptr;
}

std::vector<u32> tDeviceChannels::parseInputIndices(const Wide& channels, Status& status) const {
  return parse(channels, status, [&](const Wide& name) {
    const tChannelCaps* record = findAIChannelRecord(name, status);
    // The 0 for a missing record never reaches the result, since parse tests the status before it
    // stores a number.
    return record ? getDenseChannelIndex(record->hardware, status) : 0;
  });
}
std::vector<u32> tDeviceChannels::parseOutputChannelNumbers(const Wide& channels, Status& status) const {
  return parse(channels, status, [&](const Wide& name) {
    const tChannelCaps* record = findOutputChannelRecord(name, status);
    return record ? record->hardware : 0;
  });
}
// "Dev1/ai0:3" becomes four names, and their numbers keep that order. If the third name fails, the
// result holds the first two.
std::vector<u32> tDeviceChannels::parse(const Wide& channels, Status& status,
                                        const std::function<u32(const Wide&)>& find) const {
  std::vector<Wide> names;
  nQXMSAI100::parseColonSyntaxStringToVectorW(channels, names, status);
  if (names.empty()) raise(status, {code::noChannels});
  std::vector<u32> numbers;
  for (const Wide& name : names) {
    checkChannelDevice(name, status);
    // Also called when the device did not fit; the finders then return null because of the errored
    // status.
    const u32 number = find(name);
    if (status.isFatal()) break;
    numbers.push_back(number);
  }
  return numbers;
}

// After an error the list is empty, but names is not cleared.
Wide listInputs(const Wide& device, std::vector<Wide>& names, Status& status) {
  Wide list;
  if (status.isNotFatal()) nQXMSAI100::get231E(device, names, status);
  nQXMSAI100::cpVectorToStringWc(names, list, status);
  nQXMSAI100::combineChannelListUsingRangeSyntaxW(list, status);
  return status.isFatal() ? Wide() : list;
}

// Raises its error on every call, so the caller decides beforehand whether points are missing.
void setCalibrationStepStatus(u32 pointsTaken, u32 pointsNeeded, const Wide& channel, Status& status) {
  raise(status, {code::pointsMissing}, item(report::pointsTaken, pointsTaken), item(report::pointsNeeded, pointsNeeded),
        [&](Description& description, Status& own) {
          if (!channel.empty()) item(report::physicalChannel, channel)(description, own);
        });
}
}  // namespace nOSTRA100
