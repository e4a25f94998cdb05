#pragma once
// Interfaces through which calibrating tools and experts reach the constants of a device. They are found by class.
#include "platform/names.h"
#include "platform/qxmxdfu/driverProxy.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
struct iPXIe_QVFlashAccessor : virtual Object {  // the storage as it is
  QXORB_EXPORTS
  virtual void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps, bool isSimulated,
                          Status& status) = 0;
  virtual void readRaw(std::span<std::byte> destination, u32 address, Status& status) = 0;
  virtual void writeRaw(std::span<const std::byte> bytes, u32 address, Status& status) = 0;
  virtual u32 getRegion0Address(Status& status) = 0;  // firmware
  virtual u32 getRegion0Size(Status& status) = 0;
  virtual u32 getRegion1Address(Status& status) = 0;  // user information
  virtual u32 getRegion1Size(Status& status) = 0;
};

struct iCalConstantAccessor : virtual Object {
  QXORB_EXPORTS
  virtual void writeDefaultConstants(Status& status) = 0;
  virtual void transferConstants(u32 direction, Status& status) = 0;  // 0 stores, any other value reloads
};
struct iPowerAmpCalConstantAccessor : virtual Object {
  virtual f64 getGainConstant(u32 channel, Status& status) = 0;
  virtual f64 getOffsetConstant(u32 channel, Status& status) = 0;
  virtual void getScalingCoefficients(u32 channel, std::vector<f64>& coefficients, Status& status) = 0;
};

inline constexpr u16 kNominalVCXOCode = 2264;            // of modules that store none, or have lost it
struct iVCXOCalibrationDataRetriever : virtual Object {  // the clock of a delta-sigma module
  virtual u16 getVCXOCalDacValue(u32 area, Status& status) = 0;
  u16 getCodeInForce(Status& status) {
    constexpr u16 erased = 0xFFFF;
    const u16 code = getVCXOCalDacValue(value::selfCalibrationArea, status);
    return code == erased ? kNominalVCXOCode : code;
  }
};
struct iTrimCapacitorRetriever : virtual Object {  // of the converters, set whenever the device starts
  virtual u8 getTrimCapValue(u32 area, u32 index, Status& status) = 0;
};
struct iTimebaseCalibrationDataAccessor : virtual iVCXOCalibrationDataRetriever {
  virtual void setVCXOCalDacValue(u32 area, u16 code, Status& status) = 0;
  virtual f64 getTCXOFrequency(u32 area, Status& status) = 0;  // Hz
  virtual void setTCXOFrequency(u32 area, f64 frequency, Status& status) = 0;
};
}  // namespace nOSTRA100
