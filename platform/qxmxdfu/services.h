#pragma once
// Services of a device that the component hands out.
#include "platform/qxmxdfu/value.h"

namespace nQXMS100 {
struct iStorageSession;
}  // namespace nQXMS100

namespace nQXDCL100 {
class iDeviceAttributes : public virtual Object {
 public:
  // context: a channel name, or empty
  virtual void getAttribute(const u32& id, std::u16string_view context, nQXAVL100::iValue& value, Status&) = 0;
};
class iReadableDeviceAttributes : public virtual iDeviceAttributes {};
class iWriteableDeviceAttributes : public virtual iDeviceAttributes {
 public:
  virtual void setAttribute(const u32& id, std::u16string_view context, const nQXAVL100::iValue& value, Status&) = 0;
  virtual void resetAttribute(const u32& id, std::u16string_view context, Status&) = 0;
};

class iFirmwareAction : public virtual Object {
 public:
  virtual void unsupported0(Status&) = 0;
  virtual void startUpdate(const u32& force, const Wide& version, Status&) = 0;
  virtual void unsupported2(Status&) = 0;
};
class iDeviceFirmwareManager2 : public virtual Object {
 public:
  virtual Object* getInterface(const Class&, Status&) = 0;
  virtual iFirmwareAction* createFirmwareAction(Status&) = 0;                      // stays the manager's
  virtual void getStatus(i32& state, u32& progress, Status& result, Status&) = 0;  // from any thread
};
class iDeviceFirmwareVersionProvider : public virtual Object {
 public:
  virtual void getInstalledFirmwareVersion(Wide& version, Status&) = 0;
};

class iDeviceClient : public virtual Object {
 public:
  virtual void initialize(Status&) = 0;
  virtual void activate(Status&) = 0;
  virtual Object* getInterface(const Class&, Status&) = 0;
};
struct tLEDStateRequest {
  u32 index = 0;
  u32 key = 0xFFFFFFFF;
  i32 state = 0;
};
class iLEDController : public virtual Object {
 public:
  virtual Object* getInterface(const Class&, Status&) = 0;
  virtual void getLEDStates(std::vector<tLEDStateRequest>& states, Status&) = 0;
  virtual void setLEDStates(const std::vector<tLEDStateRequest>& states, Status&) = 0;
};
class iDeviceClientFactory : public virtual Object {
 public:
  // null without error: the accessory has no client
  virtual std::unique_ptr<iDeviceClient> createDeviceClient(nQXMS100::iStorageSession& session, const Guid& accessory,
                                                            Status&) = 0;
  virtual Object* getInterface(const Class&, Status&) = 0;
};

class iTEDSCommunicator : public virtual Object {
 public:
  virtual void readMemory(u32 channel, u32 count, u32 address, u8* buffer, Status&) = 0;
  virtual void writeMemory(u32 channel, u32 address, u32 count, const u8* bytes, Status&) = 0;
  virtual void readBlock412(u32 channel, u8* eightBytes, Status&) = 0;
  virtual void readBlock413(u32 channel, u8* eightBytes, Status&) = 0;
  virtual void writeBlock414(u32 channel, const u8* eightBytes, Status&) = 0;
  virtual u32 readWord415(u32 channel, Status&) = 0;
};
}  // namespace nQXDCL100
