/*
 * Keeps the attributes as members and enters all ten in a map with one call.
 */
#pragma once
// Settings that both kinds of delta-sigma engine have beside those of every task.
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
struct tEngineAttributes {
  // An attribute added to the struct must be listed here too, since nothing else in it reaches the
  // map.
  void registerEngineAttributes(tMIOAttributeMap& map, Status& status) {
    map.registerAttributes(status, timebaseSource, timebaseRate, timebaseEdge, engineDelay, commonEngineDelay,
                           fixedEngineDelay, additionalEngineDelay, syncPulseTerminal, pretriggerShift, clockDivisor);
  }

  tAttribute<Name> timebaseSource{attribute::timebaseSource};
  tAttribute<f64> timebaseRate{attribute::timebaseRate};
  tAttributeEnum<nQXVDXA100::tEdge> timebaseEdge{attribute::timebaseEdge};
  tAttribute<f64> engineDelay{attribute::engineDelay};
  tAttribute<f64> commonEngineDelay{attribute::commonEngineDelay};
  tAttribute<f64> fixedEngineDelay{attribute::fixedEngineDelay};
  tAttribute<f64> additionalEngineDelay{attribute::additionalEngineDelay};
  tAttribute<Name> syncPulseTerminal{attribute::syncPulseTerminal};
  tAttribute<u32> pretriggerShift{attribute::pretriggerShift};
  // The id is engineClockDivisor, unlike the other members, which share the names of their ids.
  tAttribute<u32> clockDivisor{attribute::engineClockDivisor};
};
}  // namespace nOSTRAX100
