/*
 * Settles the bridge attributes of an input before its channel commits: it fills in resistances
 * that were left unset and refuses those the terminal block cannot provide. initialize must run
 * first, because it registers the attributes and stores the accessory by which validate finds the
 * block. validate settles the ground coupling, then takes one path for blocks with a fixed shunt
 * and another for blocks that switch theirs. An accessory outside the table gets no resistor
 * checks. The steps pass results on through the attributes, so later ones depend on values that
 * earlier ones set.
 */
#include "families/grolt/bridgeSubExpert.h"

#include <algorithm>

#include "foundation/numbers.h"
#include "foundation/reportItems.h"
#include "qxmiox/ai/channel/groundCoupling.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tPXIe_QVGroltBridgeSubExpert";
constexpr f64 kSame = 1e-7, kTolerance = 0.05;  // ohms; of a measured resistor, relative
constexpr f64 kSmallShunt = 50000, kLargeShunt = 100000;

// The limits themselves are excluded: for 50000 a value must lie between 47500 and 52500, for
// 100000 between 95000 and 105000. The two bands do not overlap, so a measured value fits one
// shunt at most.
bool isNominally(f64 resistance, f64 nominal) { return std::abs(resistance - nominal) < kTolerance * nominal; }

void refuse(Status& status, const tAttribute<f64>& a, const std::vector<f64>& allowed) {
  raise(status, {code::valueOutOfRange, kSource}, discreteRangeItems(a.id, a.desired, allowed));
}
void refuseSetting(Status& status, const tAttributeBase& a) {
  raise(status, {code::valueOutOfRange, kSource}, property(report::relatedAttribute, a.id));
}
}  // namespace

struct tPXIe_QVGroltBridgeSubExpert::tBlock {
  u32 accessory = 0;
  std::vector<f64> resistances;  // that it completes bridges for
  f64 shunt = 0;                 // 0: it switches between several
};
// The table is static, so the returned pointer stays valid. Null means that the accessory is not
// one of these blocks.
const tPXIe_QVGroltBridgeSubExpert::tBlock* tPXIe_QVGroltBridgeSubExpert::findBlock(u32 accessory) {
  static const tBlock blocks[] = {{accessory::tbR853, {120}, 60000},      {accessory::tbR853B, {350}, 110000},
                                  {accessory::tbR853C, {1000}, 110000},   {accessory::rmR853A, {120, 350, 1000}},
                                  {accessory::rmR853B, {120, 350, 1000}}, {accessory::rmR853C, {120, 350, 1000}}};
  const auto found = std::ranges::find(blocks, accessory, &tBlock::accessory);
  return found == std::end(blocks) ? nullptr : found;
}

void tPXIe_QVGroltBridgeSubExpert::initialize(tMIOAttributeMap& map, u32 accessoryID, Status& status) {
  accessory = accessoryID;
  map.registerAttributes(status, firstShunt, firstActual, shuntSource, secondShunt, secondActual, strainGage,
                         configuration, shuntEnable, shuntSelect, nominalResistance);
}

bool tPXIe_QVGroltBridgeSubExpert::isCompletedByTerminalBlock() const {
  return configuration.desired == value::halfBridge || configuration.desired == value::quarterBridge;
}

void tPXIe_QVGroltBridgeSubExpert::validate(tAttribute<i32>& coupling, tAttribute<Name>& source, Status& status) {
  settleGroundCoupling(coupling, source, status);
  if (status.isFatal()) return;
  const tBlock* block = findBlock(accessory);
  if (block) block->shunt ? settleFixedResistors(*block, status) : settleSwitchedResistors(*block, status);
}

void tPXIe_QVGroltBridgeSubExpert::settleFixedResistors(const tBlock& block, Status& status) {
  // Such a block has a single shunt, so a choice that involves a second one cannot be met.
  if (shuntSelect.coerced == value::secondShunt || shuntSelect.coerced == value::bothShunts) {
    return refuseSetting(status, shuntSelect);
  }
  const f64 resistance = block.resistances.front();
  // Unless the user set it, the nominal resistance follows the block in every configuration. A
  // differing value of the user is refused only for a quarter bridge, the one case where the
  // block's resistor stands in for the missing arms.
  if (!isUserSet(nominalResistance)) {
    nominalResistance.setValueAndCommit(kExpert, resistance, status);
  } else if (configuration.desired == value::quarterBridge && nominalResistance.desired != resistance) {
    return refuse(status, nominalResistance, {resistance});
  }

  if (!isSet(firstShunt)) firstShunt.setValueAndCommit(kExpert, block.shunt, status);
  if (!near(firstShunt.desired, block.shunt, kSame)) return refuse(status, firstShunt, {block.shunt});
  if (!isSet(firstActual)) firstActual.setValueAndCommit(kExpert, block.shunt, status);
  // The measured value may deviate by 5 percent: for a shunt of 60000 the range is 57000 to 63000.
  if (!isNominally(firstActual.desired, block.shunt)) {
    const f64 tolerance = kTolerance * block.shunt;
    return raise(
        status, {code::valueOutOfRange, kSource},
        continuousRangeItems(firstActual.id, firstActual.desired, block.shunt - tolerance, block.shunt + tolerance));
  }
}

// Completing resistor and second shunt concern quarter bridges only, whereas the first shunt is
// settled for every configuration.
void tPXIe_QVGroltBridgeSubExpert::settleSwitchedResistors(const tBlock& block, Status& status) {
  if (configuration.desired == value::quarterBridge) {
    const auto isWanted = [&](f64 one) { return near(one, nominalResistance.coerced, kSame); };
    if (std::ranges::none_of(block.resistances, isWanted)) return refuse(status, nominalResistance, block.resistances);
    // A quarter bridge that wants shunt calibration without naming a shunt gets the second. It is
    // set before the commit of tGroltSmartAccChannelExpert, which then sends a code for that shunt
    // alone.
    if (isShuntWanted() && !isSet(shuntSelect)) shuntSelect.setValue(value::secondShunt, status);
    settleSecondShunt(status);
  }
  if (status.isNotFatal()) settleFirstShunt(status);
}

// The nominal value comes from the user if set, else from the measured value, else from the
// bridge: 120 ohms takes 50000, while 350 and 1000 take 100000.
void tPXIe_QVGroltBridgeSubExpert::settleSecondShunt(Status& status) {
  const std::vector<f64> allowed{kSmallShunt, kLargeShunt};
  const auto accepts = [&](f64 v) { return isNominally(v, kSmallShunt) || isNominally(v, kLargeShunt); };
  const bool isActualSet = isSet(secondActual);
  if (isSet(secondShunt)) {
    if (!near(secondShunt.desired, kLargeShunt, kSame) && !near(secondShunt.desired, kSmallShunt, kSame)) {
      return refuse(status, secondShunt, allowed);
    }
  } else if (isActualSet) {
    // A measured 49000 selects 50000. One that fits neither shunt, such as 70000, selects 100000
    // for the moment and is refused below.
    secondShunt.setValue(isNominally(secondActual.desired, kSmallShunt) ? kSmallShunt : kLargeShunt, status);
  } else {
    secondShunt.setValue(near(nominalResistance.coerced, 120, kSame) ? kSmallShunt : kLargeShunt, status);
  }
  if (isActualSet && !accepts(secondActual.desired)) return refuse(status, secondActual, allowed);
  if (!isActualSet) secondActual.setValue(secondShunt.coerced, status);
}

void tPXIe_QVGroltBridgeSubExpert::settleFirstShunt(Status& status) {
  const bool isWantedSet = isSet(firstShunt), isActualSet = isSet(firstActual);
  // Either value is enough for an external resistor and is copied to the other. Neither is
  // compared with the block's shunts, since the block does not supply it.
  if (shuntSource.desired == value::external) {  // resistors of the user
    if (!isWantedSet && !isActualSet) {
      return raise(status, {code::dependsOnOtherAttribute, kSource},
                   property(report::relatedAttribute, shuntSource.id));
    }
    if (!isWantedSet) firstShunt.setValue(firstActual.desired, status);
    if (!isActualSet) firstActual.setValue(firstShunt.desired, status);
    return;
  }
  if (shuntSource.desired != value::internal) return raise(status, {code::internalInconsistency, kSource});
  if (isWantedSet && !near(firstShunt.desired, kLargeShunt, kSame)) return refuse(status, firstShunt, {kLargeShunt});
  // With only a measured value given, it must fit the 100000 ohms of the block before that is
  // taken as nominal.
  if (!isWantedSet && isActualSet && !isNominally(firstActual.desired, kLargeShunt)) {
    return refuse(status, firstActual, {kLargeShunt});
  }
  // Also written when the user set it, so that a value within kSame of the shunt becomes exactly
  // 100000.
  firstShunt.setValue(kLargeShunt, status);
  if (!isActualSet) firstActual.setValue(kLargeShunt, status);
}
}  // namespace nOSTRAX100
