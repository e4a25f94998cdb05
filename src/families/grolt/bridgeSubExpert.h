#pragma once
// The bridge at an input: its configuration, and the resistors that the terminal block puts beside it.
#include "platform/names.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tPXIe_QVGroltBridgeSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, u32 accessory, Status& status);
  // Before the channel commits. Coupling and source of the input depend on each other.
  void validate(tAttribute<i32>& coupling, tAttribute<Name>& source, Status& status);

  bool isCompletedByTerminalBlock() const;  // quarter and half bridges are
  i32 getWantedConfiguration() const { return configuration.desired; }
  bool isShuntWanted() const { return shuntEnable.desired != 0; }

 private:
  struct tBlock;
  static const tBlock* findBlock(u32 accessory);

  void settleFixedResistors(const tBlock& block, Status& status);
  void settleSwitchedResistors(const tBlock& block, Status& status);
  void settleSecondShunt(Status& status);
  void settleFirstShunt(Status& status);

  u32 accessory = 0;
  tAttribute<f64> firstShunt{attribute::firstShuntResistance}, firstActual{attribute::firstShuntActualResistance};
  tAttribute<f64> secondShunt{attribute::secondShuntResistance}, secondActual{attribute::secondShuntActualResistance};
  tAttributeEnum<nQXVDXA100::tBridgeShuntCalSource> shuntSource{attribute::shuntCalibrationSource};
  tAttributeEnum<nQXVDXA100::tStrainGageBridgeType> strainGage{attribute::strainGageBridgeType};
  tAttributeEnum<nQXVDXA100::tBridgeConfiguration> configuration{attribute::bridgeConfiguration};
  tAttribute<u32> shuntEnable{attribute::shuntCalibrationEnable};
  tAttributeEnum<nQXVDXA100::tShuntCalSelect> shuntSelect{attribute::shuntCalibrationSelect};
  tAttribute<f64> nominalResistance{attribute::bridgeNominalResistance};
};
}  // namespace nOSTRAX100
