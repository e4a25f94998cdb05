#pragma once
// Handles of external-calibration sessions.
#include "platform/qxmxdfu/calibration.h"

namespace nQXMSAI100 {
struct tTokenManager {
  static u32 addPointer(nQXCAL100::iCalibrationManager*, Status&);  // never 0
  static void deleteToken(u32, Status&);                            // also on an errored status
};
}  // namespace nQXMSAI100
