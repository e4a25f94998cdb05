/*
 * Looks up the names printed on the accessory for one channel and keeps them as attributes.
 * initialize creates the attributes empty and must come first; configureTerminals then fills them
 * for a given pair of terminals, and getAttribute only finds them. Each configuration starts from
 * an empty set of names and writes every attribute, so nothing stays from an earlier one.
 */
#include "qxmiox/accessories/wiringSubExpert.h"

#include <algorithm>

#include "foundation/channelIndex.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
namespace {
using namespace attribute;
constexpr i32 kCenterTap = 12560;                                                        // of a position sensor
constexpr i32 kVoltageExcitation[] = {8659, 8660}, kCurrentExcitation[] = {8657, 8658};  // positive and negative
constexpr i32 kTexts[] = {8649,
                          positiveInputTerminal,
                          negativeInputTerminal,
                          8853,
                          accessoryName,
                          8659,
                          10676,
                          8660,
                          10677,
                          quarterBridgeTerminal,
                          8657,
                          8658,
                          kCenterTap,
                          sensePositiveTerminal,
                          senseNegativeTerminal};
// initialize creates only the first of these lists. The other two are still recognized by
// isWiringAttribute, so a request for them ends in null here and does not go on to the module.
constexpr i32 kLists[] = {shuntCalibrationTerminals, positiveInputTerminals, negativeInputTerminals};
}  // namespace

bool isWiringAttribute(i32 id) { return std::ranges::count(kTexts, id) || std::ranges::count(kLists, id); }

// Keeps plain pointers to the capabilities, the accessory and the module's channel, so all three
// must outlive this object.
void tAccWiringSubExpert::initialize(iTaskFacade* context, const nOSTRALP100::tDeviceCaps& moduleCaps,
                                     const nOSTRALP100::tAccessory& connected,
                                     iPXIe_QV_AIChannelExpertAccessor& moduleChannel, Status& status) {
  if (status.isFatal()) return;
  caps = &moduleCaps;
  accessory = &connected;
  channel = &moduleChannel;
  for (const i32 id : kTexts) add(texts, id, context, status);
  add(lists, shuntCalibrationTerminals, context, status);
}

iAttribute* tAccWiringSubExpert::getAttribute(i32 id) {
  if (const auto text = texts.find(id); text != texts.end()) return &text->second;
  const auto list = lists.find(id);
  return list == lists.end() ? nullptr : &list->second;
}

// Collects the names in a local map first and sets the attributes at the end, so an error in the
// channel index leaves the earlier names as they were.
void tAccWiringSubExpert::configureTerminals(u32 positive, u32 negative, bool isExcitedByVoltage, Status& status) {
  if (status.isFatal()) return;
  std::map<i32, Wide> names;
  std::vector<Name> shunts;
  const u32 measured = channel->getMeasurementClass();
  // An accessory without a base name, or a connector without pins, has nothing to look up; all
  // names then become empty.
  if (!accessory->baseName.empty() && !caps->connector.pins.empty()) {
    const u32 index = getDenseChannelIndex(positive, status);
    if (status.isFatal()) return;
    const auto printed = [&](u32 terminal) {
      return widenString(accessory->getTerminalName(caps->connector, static_cast<i32>(terminal)));
    };
    const Wide label = numbered(u"CH", index);
    names[accessoryName] = widenString(accessory->baseName);
    names[positiveInputTerminal] = printed(positive);
    names[negativeInputTerminal] = negative == node::aignd ? numbered(u"AIGND/", index) : printed(negative);
    // Only the pair for the present kind of excitation is filled. The other pair stays empty, so
    // switching from voltage to current clears the voltage names.
    const auto& excitation = isExcitedByVoltage ? kVoltageExcitation : kCurrentExcitation;
    names[excitation[0]] = printed(node::excitationPositive + index);
    names[excitation[1]] = printed(node::excitationNegative + index);
    names[quarterBridgeTerminal] = printed(node::quarterBridge + index);
    const auto& bridge = caps->input->frontEnd.bridge;
    if (bridge && bridge->completedByAccessory) {
      // The label made from the channel number only fills in where the accessory prints no name of
      // its own, and only if the positive input has a name.
      if (names[quarterBridgeTerminal].empty() && !names[positiveInputTerminal].empty()) {
        names[quarterBridgeTerminal] = label + u" QTR";
      }
      shunts = {label + u" SCA0", label + u" SCA1"};
    }
    if (measured == measurementClass::positionSensor) {
      names[kCenterTap] = label + u" CT";
      names[sensePositiveTerminal] = label + u" RS+";
      names[senseNegativeTerminal] = label + u" RS-";
    }
  }
  iAttribute* configuration = channel->getAttribute(resistanceConfiguration, status);  // null: there is no choice
  if (measured == measurementClass::resistance && configuration) {  // two or three wires leave terminals free
    const i32 wires = readAttribute<i32>(configuration, status);
    // Runs after the lookup because it takes names away again: two wires clear both inputs, three
    // only the positive one, and four leave both.
    if (wires == 2 || wires == 3) names[positiveInputTerminal].clear();
    if (wires == 2) names[negativeInputTerminal].clear();
  }
  // An id that was not named above gets an empty text from the map's index operator, which is what
  // clears names that no longer apply.
  for (auto& [id, text] : texts) text.setValue(names[id], status);
  lists.at(shuntCalibrationTerminals).setValue(shunts, status);
}

static const auto registration = registered<tAccWiringSubExpert>("nOSTRAX100::tAccWiringSubExpert");
}  // namespace nOSTRAX100
