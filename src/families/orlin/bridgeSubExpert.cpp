#include "families/orlin/bridgeSubExpert.h"

#include <algorithm>

#include "foundation/numbers.h"
#include "foundation/reportItems.h"
#include "platform/qxmxdfu/exchange.h"

namespace nOSTRAX100 {
namespace {
constexpr f64 kSame = 1e-7;                                        // ohms
constexpr f64 kLarge = 100000, kSmall = 50000, kParallel = 33333;  // ohms, nominally
constexpr i32 kOtherBridge = 4;

constexpr struct {
  i32 configuration = 0, code = 0;
} kBridges[] = {{value::fullBridge, 0}, {value::halfBridge, 1}, {value::quarterBridge, 2}, {value::noBridge, 3}};
constexpr f64 kCompletions[] = {120, 350, 1000};  // ohms; their codes count from 1

void refuse(Status& status, const tAttribute<f64>& a, const std::vector<f64>& allowed) {
  raise(status, {code::valueOutOfRange}, discreteRangeItems(a.id, a.desired, allowed));
}
}  // namespace

void tPXIe_QVOrlinBridgeSubExpert::initialize(tMIOAttributeMap& map, iTaskFacade& task,
                                              iPXIe_QV_AIChannelExpertAccessor& ownChannel,
                                              iPXIe_QV_AIBaseDeviceExpertAccessor& ownDevice, Status& status) {
  context = &task;
  channel = &ownChannel;
  device = &ownDevice;
  map.registerAttributes(status, shuntResistance, actual, strainGage, configuration, shuntEnable, shuntSelect,
                         nominalResistance);
}

bool tPXIe_QVOrlinBridgeSubExpert::isOfShunt(i32 id) {
  return id == attribute::firstShuntResistance || id == attribute::shuntCalibrationEnable ||
         id == attribute::shuntCalibrationSelect;
}

void tPXIe_QVOrlinBridgeSubExpert::fillBridgeEntry(const nOSTRA100::tOrlinCalibrationLoader& constants,
                                                   nOSTRA100::tOrlinChannelDetail& entry, Status& status) {
  const u32 number = channel->getChannelNumber(status);
  Status reading;
  small = kSmall * constants.getShuntCalAConstant(number, 0, reading);
  large = kLarge * constants.getShuntCalAConstant(number, 1, reading);
  const i32 resistanceCode = getResistanceCode(status);
  const tShunt shunt = chooseShunt(status);
  if (shunt.resistors || reading.isFatal()) status.merge(reading);  // a warning is for those who use them
  if (status.isFatal()) return;
  const auto* bridge =
      std::ranges::find(kBridges, configuration.desired, [](const auto& row) { return row.configuration; });
  entry.bridgeConfiguration = bridge == std::end(kBridges) ? kOtherBridge : bridge->code;
  entry.nominalResistance = resistanceCode;
  entry.shunt = shunt.resistors;
  entry.shuntSwitch = shunt.isSwitched;
  inForce = shunt;
  actual.setValue(shunt.resistance, status);
  shuntResistance.committal = shuntEnable.committal = shuntSelect.committal = this;
}

// The module has the missing three quarters of a bridge for some resistances.
i32 tPXIe_QVOrlinBridgeSubExpert::getResistanceCode(Status& status) {
  if (configuration.desired != value::quarterBridge) return 0;
  const f64 wanted = read(nominalResistance, status);
  const auto* found = std::ranges::find_if(kCompletions, [=](f64 one) { return near(one, wanted, kSame); });
  if (found != std::end(kCompletions)) return static_cast<i32>(1 + (found - kCompletions));
  refuse(status, nominalResistance, {std::begin(kCompletions), std::end(kCompletions)});
  return 0;
}

tPXIe_QVOrlinBridgeSubExpert::tShunt tPXIe_QVOrlinBridgeSubExpert::chooseShunt(Status& status) {
  constexpr u8 both = 1, onlySmall = 2, onlyLarge = 3;
  tShunt shunt;
  const f64 wanted = shuntResistance.desired;
  if (near(wanted, kLarge, kSame)) {
    shunt = {.resistors = onlyLarge, .resistance = large};
  } else if (near(wanted, kSmall, kSame)) {
    shunt = {.resistors = onlySmall, .resistance = small};
  } else if (wanted > kParallel - kSame && wanted < kLarge / 3 + kSame) {
    shunt = {.resistors = both, .resistance = large * small / (large + small)};
  } else {
    refuse(status, shuntResistance, {kLarge, kSmall, kParallel});
  }
  const i32 select = read(shuntEnable, status) ? read(shuntSelect, status) : 0;
  if (select != value::firstShunt && select != value::bothShunts) shunt.resistors = 0;
  shunt.isSwitched = select == value::secondShunt || select == value::bothShunts;
  return shunt;
}

u32 tPXIe_QVOrlinBridgeSubExpert::commit(iAttribute&, Status& status) {
  const tShunt shunt = chooseShunt(status);
  const bool isChanged = shunt.resistors != inForce.resistors || shunt.isSwitched != inForce.isSwitched;
  if (isChanged) {
    const u32 position = channel->getIndexInScanlist(status);
    const Op stage{device->getChannelInterfaceRuntimeID(), kRuntimeMsgStageShuntState};
    exchange<>([&](Block* input, Block*, Status& s) { context->control(stage, input, nullptr, s); }, status, position,
               shunt.resistors, shunt.isSwitched);
    device->markShuntStateChanged(status);
  }
  if (status.isFatal()) return 1;
  inForce = shunt;
  actual.setValue(shunt.resistance, status);
  return isChanged;  // the record still says otherwise, and the next run begins with it
}
}  // namespace nOSTRAX100
