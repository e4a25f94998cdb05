/*
 * Declares the calls through which a tool reaches the loader's excitation codes, measured
 * excitations, gains and offsets, in pairs of a getter and a setter. The calibration temperature
 * can be set here but has no getter beside it.
 */
#pragma once
// Lets a calibrating tool read and write the constants of the bridge module.
#include "families/grolt/calibrationLoader.h"
#include "qxmior/cal/loaderFlashAccessor.h"

namespace nOSTRA100 {
class tGroltFlashAccessor : public tLoaderFlashAccessor<tGroltCalibrationLoader> {
 public:
  QXORB_EXPORTS
  using tTable = tGroltEEPROMCalArea;
  u8 groltGetExcitationDACCode(u32 channel, u32 setting, Status& status);
  void groltSetExcitationDACCode(u8 code, u32 channel, u32 setting, Status& status);
  f32 groltGetActualExcitation(u32 channel, u32 setting, Status& status);
  // Single precision suffices for the calibrator too, which narrows its readings to f32 before it
  // stores them.
  void groltSetActualExcitation(f32 volts, u32 channel, u32 setting, Status& status);
  u32 groltGetAIGainConstant(tTable table, u32 channel, u16 gain, u16 mode, u32 setting, Status& status);
  // Gains are unsigned and offsets signed, so the two kinds must not be swapped.
  void groltSetAIGainConstant(u32 value, tTable table, u32 channel, u16 gain, u16 mode, u32 setting, Status& status);
  i32 groltGetAIOffsetConstant(tTable table, u32 channel, u16 gain, u16 mode, u32 setting, Status& status);
  void groltSetAIOffsetConstant(i32 value, tTable table, u32 channel, u16 gain, u16 mode, u32 setting, Status& status);
  void groltSetCalTemp(f32 degrees, Status& status);
};
}  // namespace nOSTRA100
