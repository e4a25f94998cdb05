/*
 * Holds the table of models, with what each can measure or put out and the steps that calibrate
 * it. useModel() goes through the entries, and tHostModule looks up models and their terminal
 * blocks in them. The functions before the table are the calibrations: each gets a tool, connects
 * a known signal or measures an output, and tells the module the true value. Models with the same
 * procedure share a function, some as a template that takes the steps as its arguments.
 */
#include "host/models.h"

#include <cmath>

#include "platform/module/terminals.h"
#include "platform/names.h"

namespace {
// Measurement types of inputs and outputs. Those that stand as numbers have no known name.
constexpr i32 voltage[] = {value::voltage}, voltageAndCurrent[] = {value::voltage, value::current},
              thermocouples[] = {value::voltage, value::thermocouple},
              filtered[] = {value::voltage, value::current, value::thermocouple},
              resistances[] = {value::resistanceThermometer, value::resistance},
              positions[] = {value::lvdt, value::rvdt},
              vibration[] = {value::voltage, 10354, value::accelerometer, 14835, 15895, 15966},
              fast[] = {value::voltage, value::voltageWithExcitation, 10354, value::accelerometer, 14835, 15895, 15966,
                        value::charge,  value::otherCharge,           16106},
              isolated[] = {value::voltage,
                            value::current,
                            value::resistance,
                            value::strainGauge,
                            value::builtInThermometer,
                            value::resistanceThermometer,
                            value::thermistor,
                            value::thermocouple,
                            value::voltageWithExcitation},
              voltagesAndBridges[] =
                  {value::voltage, value::voltageWithExcitation, value::strainGauge, 15899, 15902, 15905,
                   value::bridge},
              voltageAndTone[] = {value::voltage, value::functionGenerator};
// Everything but the first entry, so plain voltage has to stay first in that array.
constexpr std::span<const i32> bridges = std::span(voltagesAndBridges).subspan<1>();

using tTool = tCalibratingTool;

void withVoltages(tTool& tool) {
  tool.select(u"ai0:1");  // the even inputs share one converter, the odd ones the other
  // The signal has to be connected before the adjustment that names it. Both points lie within the
  // range of 0.08 V that the table gives for the model.
  for (const f64 volts : {0.07, -0.065}) {
    tool.connect({.dc = volts});
    tool.adjust(calibrationStep::adjustCorvik, {{calibrationKey::referenceValue, volts}});
  }
}
// Each group has five inputs and gets five reference values, one for each. The parentheses of
// std::vector(5, ohms) matter: braces would make a vector of the two numbers 5 and `ohms`.
void withResistors(tTool& tool) {
  for (const Wide inputs : {u"ai0:4", u"ai5:9", u"ai10:14", u"ai15:19"}) {  // one a converter
    tool.select(inputs);
    for (const f64 ohms : {100.0, 300.0}) {
      tool.connect({.dc = ohms});
      tool.adjust(calibrationStep::adjustTesk, {{calibrationKey::referenceValues, std::vector(5, ohms)}});
    }
  }
}
// The terminals of these models take a ratio, but the module is told volts, hence the product:
// -0.08 V/V at 2.5 V are -0.2 V, and 0.09 V/V are 0.225 V. The excitation is set up once, for all
// three points.
void withBridges(tTool& tool) {
  constexpr f64 excitation = 2.5;
  tool.setUp(calibrationStep::setUpOrlin, {{attribute::excitationValue, excitation}});
  for (const auto& [point, ratio] :
       {std::pair(calibrationPoint::low, -0.08), {calibrationPoint::zero, 0}, {calibrationPoint::high, 0.09}}) {
    tool.connect({.dc = ratio});
    tool.adjust(calibrationStep::adjustOrlin, {{attribute::excitationActualValue, excitation},
                                               {calibrationKey::referenceVoltage, ratio * excitation},
                                               {calibrationKey::point, point}});
  }
}

// Sets up one range, symmetric about zero, and then goes through its points. The points are asked
// for only after setUp(), as they belong to the range that has been set up. `excitation` stays 0
// for plain voltages.
void calibrateRange(tTool& tool, i32 setUp, i32 adjust, f64 range, i32 measured = value::voltage, f64 excitation = 0) {
  tool.setUp(setUp, {{attribute::inputMeasurementType, measured},
                     {attribute::inputMaximum, range},
                     {attribute::inputMinimum, -range},
                     {attribute::excitationValue, excitation}});
  for (const f64 volts : tool.getPoints()) {
    tool.connect({.dc = volts});
    tool.adjust(adjust, {{calibrationKey::referenceVoltage, volts}});
  }
}
// The steps are template arguments and not parameters, so that each pair gives a function of its
// own that fits the plain pointer `calibrate` in tModelUse.
template <i32 setUp, i32 adjust>
void eachRange(tTool& tool) {
  for (const f64 range : {0.1, 10.0}) calibrateRange(tool, setUp, adjust, range);
}
template <i32 setUp, i32 adjust>
void highRange(tTool& tool) {
  // The same 42 stands as `.range` in the table. They must agree, or useModel() would put its
  // error into a range that this doesn't calibrate.
  calibrateRange(tool, setUp, adjust, 42);
}
// Four ranges for voltages and four for each of ten excitations make 44 setups.
void eachExcitation(tTool& tool) {
  using namespace calibrationStep;
  for (const f64 range : {0.1, 0.2, 0.5, 10.0}) calibrateRange(tool, setUpGrolt, adjustGrolt, range);
  // Up to 2.5 V the ranges are four times as wide. So 0.04 V/V at 2.5 V and 0.01 V/V at 10 V both
  // come to 0.1 V, and the four ranges at either excitation come to 0.1, 0.2, 0.5 and 10 V, the
  // same as those for voltages above.
  for (const f64 volts : {0.625, 1.0, 1.5, 2.0, 2.5, 2.75, 3.3, 5.0, 7.5, 10.0})
    for (const f64 range : {0.01, 0.02, 0.05, 1.0})
      calibrateRange(tool, setUpGrolt, adjustGrolt, volts > 2.5 ? range : 4 * range, value::bridge, volts);
}

void withTones(tTool& tool) {
  tool.setUp(calibrationStep::setUpNessik, {{attribute::inputMeasurementType, value::voltage}});
  // The gain belongs to the range: 20 * log10(10 / range), so 0.5 V has 26.0206 dB and 10 V has 0.
  // The first pair is written out to give the others their type.
  for (const auto& [range, decibels] : {std::pair(0.5, 26.0206), {1, 20}, {5, 6.0206}, {10, 0}}) {
    for (const i32 coupling : {value::dc, value::ac}) {  // nothing, then the tone
      const f64 amplitude = coupling == value::ac ? 0.89 * range : 0;
      tool.connect({.amplitude = amplitude, .frequency = 1000});
      // The reference is the effective value, not the peak: in the range of 10 V the tone has 8.9
      // V, which makes about 6.293 V.
      tool.adjust(calibrationStep::adjustInput, {{calibrationKey::referenceValue, amplitude / std::sqrt(2)},
                                                 {attribute::inputGain, decibels},
                                                 {attribute::coupling, coupling}});
    }
  }
}
// Outputs are calibrated the other way round: the module puts out a level, the tool measures it,
// and the module is told what was measured. This is done for one output after another.
void withVoltmeter(tTool& tool) {
  const std::pair type(attribute::outputType, value::voltage);
  for (u32 i = 0; i < 8; ++i) {
    const Wide output = modules::numbered(u"ao", i);
    tool.select(output);
    for (const f64 volts : tool.getPoints({type})) {
      tool.adjust(calibrationStep::outputLevel, {type, {calibrationKey::referenceValue, volts}});
      // The level is measured while the arguments are made, so after the step that puts it out and
      // before the adjustment that needs it.
      tool.adjust(calibrationStep::adjustWithMeasuredLevel, {{calibrationKey::referenceValue, tool.getLevel(output)}});
    }
  }
}
// Connects nothing and only hands over a gain and an offset as if they had been measured. The
// entry of this model has no range, so useModel() compares no readings for it, and only the status
// tells whether it worked.
void withMeasuredGain(tTool& tool) {
  tool.select(u"ch0");
  tool.adjust(calibrationStep::adjustHaddix,
              {{attribute::powerAmplifierGain, 10.01}, {attribute::powerAmplifierOffset, 0.002}});
}
}  // namespace

// Entries name their fields in the order of tModelUse, as C++ demands, and leave out those that
// keep their defaults. The braces of `inputs` hold types, level, excitation and whether the
// terminals take ratios. Each level has to be positive for the comparison in host/modelLife.cpp.
// The first entry also stands in for unknown models in host/module.cpp, so it can't be missing.
static constexpr tModelUse uses[] = {
    {.model = "PXIe-R571", .outputs = voltage, .range = 10},
    {.model = "PXIe-R572", .inputs = {vibration, 4}, .range = 10},
    {.model = "PXIe-R573", .inputs = {vibration, 4}, .outputs = voltage, .range = 10},
    {.model = "PXIe-R574", .inputs = {vibration, 4}, .outputs = voltageAndTone, .range = 10},
    {.model = "PXIe-R594",
     .inputs = {fast, 0.9, 10},
     .range = 10,
     .calibrate = withTones,
     .accessory = accessory::rmR6117A},
    {.model = "PXIe-R595",
     .inputs = {voltage, 4},
     .range = 10,
     .calibrate = withTones,
     .accessory = accessory::rmR6117A},
    {.model = "PXIe-R812", .inputs = {isolated, 4}, .range = 10, .accessory = accessory::tbR812},
    {.model = "PXIe-R814",
     .inputs = {filtered, 4},
     .range = 10,
     .calibrate = eachRange<calibrationStep::setUpR814, calibrationStep::adjustR814>,
     .accessory = accessory::tbR814},
    {.model = "PXIe-R815",
     .inputs = {filtered, 4},
     .range = 10,
     .calibrate = eachRange<calibrationStep::setUpR815, calibrationStep::adjustR815>,
     .accessory = accessory::tbR814},
    {.model = "PXIe-R816",
     .inputs = {voltage, 4},
     .range = 42,
     .calibrate = highRange<calibrationStep::setUpR816, calibrationStep::adjustR816>,
     .accessory = accessory::tbR816},
    {.model = "PXIe-R817",
     .inputs = {voltage, 4},
     .range = 42,
     .calibrate = highRange<calibrationStep::setUpR817, calibrationStep::adjustR817>,
     .accessory = accessory::tbR816},
    {.model = "PXIe-R821",
     .inputs = {voltageAndCurrent, 4},
     .range = 10,
     .error = {-0.0265, 0.05},  // new ones have a gain of 1 / 1.025
     .accessory = accessory::tbR821St},
    {.model = "PXIe-R826", .inputs = {isolated, 4}, .range = 10, .accessory = accessory::tbR826For10V},
    {.model = "PXIe-R838",
     .outputs = voltageAndCurrent,
     .range = 16,
     .calibrate = withVoltmeter,
     .accessory = accessory::tbR838},
    {.model = "PXIe-R845",
     .inputs = {bridges, 0.05, 2.5, true},
     .range = 0.1,
     .unit = "V/V",
     .calibrate = withBridges,
     .accessory = accessory::tbR845},
    {.model = "PXIe-R846",
     .inputs = {bridges, 0.05, 2.5, true},
     .range = 0.1,
     .unit = "V/V",
     .calibrate = withBridges,
     .accessory = accessory::tbR845},
    {.model = "PXIe-R853",
     .inputs = {voltagesAndBridges, 0.05, 2.5},
     .range = 10,
     .calibrate = eachExcitation,
     .accessory = accessory::tbR853},
    {.model = "PXIe-R857",
     .inputs = {positions, 0.4, 7, true},
     .range = 8.088 / 7,
     .unit = "V/V",
     .accessory = accessory::tbR857},
    {.model = "PXIe-R869",
     .inputs = {thermocouples, 0.05},
     .range = 0.08,
     .calibrate = withVoltages,
     .accessory = accessory::tbR869},
    {.model = "PXIe-R872",
     .inputs = {resistances, 250},
     .range = 412.5,
     .unit = "ohms",
     .calibrate = withResistors,
     .accessory = accessory::tbR872},
    {.model = "PXIe-R904", .calibrate = withMeasuredGain},
};
// constinit makes sure that it is filled in at compile time, so code that runs before main() can
// use it too.
constinit const std::span<const tModelUse> kModelUses = uses;
