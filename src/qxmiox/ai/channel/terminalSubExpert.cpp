/*
 * Works out where an input channel takes its signal from and what kind of measurement it makes, as
 * indexes and codes for other parts of the channel's expert. initialize finds the channel at the
 * connector and registers the attributes, from which the getters derive their answers on each
 * call. An input source is matched by name to a terminal of the front end, whose pair of nodes
 * then gives the mode code.
 */
#include "qxmiox/ai/channel/terminalSubExpert.h"

#include <algorithm>

#include "foundation/folding.h"
#include "foundation/reportItems.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
using nOSTRALP100::kNone;
using nOSTRALP100::tConnectorCaps;

// Types that are missing here count as voltage, so a new sensor type needs a row to get sensor
// units and limits.
constexpr struct {
  i32 type;
  u32 measurementClass;
} kClasses[] = {{value::current, measurementClass::current},
                {value::resistance, measurementClass::resistance},
                {value::resistanceThermometer, measurementClass::resistance},
                {value::thermistor, measurementClass::resistance},
                {value::voltageWithExcitation, measurementClass::excited},
                {value::strainGauge, measurementClass::excited},
                {15899, measurementClass::excited},
                {15902, measurementClass::excited},
                {15905, measurementClass::excited},
                {value::bridge, measurementClass::excited},
                {value::lvdt, measurementClass::positionSensor},
                {value::rvdt, measurementClass::positionSensor},
                {value::otherCharge, measurementClass::charge},
                {value::charge, measurementClass::charge}};

// The mode code for a channel that is not switched to an internal terminal.
constexpr u32 kConnector = 1;
// The order of the nodes matters: ao0 against aognd is 16, the reverse is 18. Codes are not
// unique, as 2 stands for both aignd and aognd against themselves, so a code cannot be turned back
// into a pair.
constexpr struct {
  u32 positive, negative, code;
} kModes[] = {{node::aignd, node::aignd, 2},    {node::calref, node::aignd, 3},    {node::calSrcHi, node::aignd, 4},
              {node::aignd, node::calSrcHi, 5}, {node::calref, node::calSrcHi, 6}, {node::aipos, node::calSrcHi, 7},
              {node::aineg, node::calSrcHi, 8}, {node::pos10V, node::aignd, 10},   {node::neg10V, node::aignd, 11},
              {node::pos1V, node::aignd, 12},   {node::pos316mV, node::aignd, 13}, {node::aignd, node::pos10V, 14},
              {node::aignd, node::neg10V, 15},  {node::ao0, node::aognd, 16},      {node::ao1, node::aognd, 17},
              {node::ao0neg, node::aognd, 22},  {node::ao1neg, node::aognd, 23},   {node::ao0, node::ao0neg, 20},
              {node::ao1, node::ao1neg, 21},    {node::aognd, node::ao0, 18},      {node::aognd, node::ao1, 19},
              {node::calref, node::aognd, 4},   {node::aognd, node::calref, 5},    {node::aognd, node::aognd, 2}};
}  // namespace

void tPXIe_QV_AITerminalSubExpert::initialize(tMIOAttributeMap& map, const tPhysicalChannelConfiguration& configuration,
                                              const nOSTRALP100::tDeviceCaps& caps, Status& status) {
  map.registerAttributes(status, inputSource, terminalConfiguration, fullName, measurementType);
  if (status.isFatal()) return;
  if (caps.input) terminals = caps.input->frontEnd.terminals;
  // Both names are stored before the lookup because the error below reports them. The
  // configuration must hold at least one channel name; the first one is used.
  channelName = configuration.getPhysicalChannelNameVtrRef().front();
  deviceName = configuration.getEndpointDeviceIdentifier();
  channel = caps.connector.findAIPhysicalChannel(channelName);
  if (!channel) {
    return raise(status, {code::unknownPhysicalChannel}, item(report::device, deviceName),
                 item(report::physicalChannel, channelName));
  }
  // An endpoint gets a name such as Dev1/ai0, other configurations an empty one.
  fullName.initializeValues(configuration.isEndpoint() ? deviceName + u"/" + channelName : Wide(), status);
}

u32 tPXIe_QV_AITerminalSubExpert::getUsage(Status& status) const {
  return tConnectorCaps::getAIMeasurementTypeIndex(measurementType.desired, status);
}

u32 tPXIe_QV_AITerminalSubExpert::getMeasurementClass() const {
  constexpr std::u16string_view sensor = internalChannel::coldJunction;
  // Compares just the beginning, so a suffix after the cold junction's name doesn't matter, and
  // substr copes with shorter names. This comes first because the channel itself overrides the
  // measurement type.
  if (compareFoldedWide(std::u16string_view(channelName).substr(0, sensor.size()), sensor) == 0) {
    return measurementClass::coldJunction;
  }
  const auto* found = std::ranges::find(kClasses, measurementType.desired, [](const auto& row) { return row.type; });
  return found == std::end(kClasses) ? measurementClass::voltage : found->measurementClass;
}

const nOSTRALP100::tTerminal* tPXIe_QV_AITerminalSubExpert::resolveTerminal(Status& status) {
  const Name& wanted = read(inputSource, status);
  if (status.isFatal() || wanted.empty() || terminals.empty()) return nullptr;
  const auto found = std::ranges::find_if(
      terminals, [&](const auto& terminal) { return compareFoldedWide(terminal.name, wanted) == 0; });
  if (found == terminals.end()) {
    raise(status, {code::internalInconsistency}, attributeItems(inputSource.id, wanted));
    return nullptr;
  }
  // Null can mean that no source was asked for, that an error occurred or that the terminal has no
  // nodes, as with the connector. Callers need the status to tell an error from the rest.
  return found->positive == kNone && found->negative == kNone ? nullptr : &*found;
}

u32 tPXIe_QV_AITerminalSubExpert::getTerminalModeCode(Status& status) {
  const auto* terminal = resolveTerminal(status);
  if (!terminal) return kConnector;
  for (const auto& mode : kModes)
    if (mode.positive == terminal->positive && mode.negative == terminal->negative) return mode.code;
  // The connector's code is returned even for a pair without a row, so the status must be checked
  // before the result is used.
  raise(status, {code::internalInconsistency});
  return kConnector;
}

u32 tPXIe_QV_AITerminalSubExpert::getTerminalConfigIndex(Status& status) {
  return tConnectorCaps::getTerminalConfigurationIndex(read(terminalConfiguration, status), status);
}
}  // namespace nOSTRAX100
