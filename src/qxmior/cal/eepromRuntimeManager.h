#pragma once
// A module's storage: calibration areas, their properties, texts and constants, and the flash behind them.
#include "foundation/physicalValue.h"
#include "foundation/runtimeSession.h"
#include "platform/names.h"
#include "platform/qxmxdfu/calibration.h"

namespace nOSTRA100 {
struct tStorageExtent {
  u32 size = 0, address = 0;  // bytes
};

// For sizes that a module answers, before memory is taken for them: a failing flash answers with all bits set.
void checkStorageSize(u32 size, Status& status);  // outOfMemory if larger than any module's storage

// Every message needs an open runtime, else it gives notFound. tStorageAccess below opens it for the length of a scope.
class tMIOEEPROMRuntimeManager : public virtual nQXCAL110::iCalibrationStorage {
 public:
  ~tMIOEEPROMRuntimeManager() override;
  void initialize(nQXMRL120::tDriverProxy& device, Status& status);    // keeps a clone
  nQXMRL120::tDriverProxy* getDriver() const { return driver.get(); }  // null before initialize
  bool isSimulated() const { return simulated; }

  void openRuntime(Status& status);   // closes an open one first
  void closeRuntime(Status& status);  // does nothing on an errored status
  // A calibration session holds the runtime: new constants wait there until they are committed. Accesses in between use
  // it and leave it open with the external area selected.
  void hold(Status& status);
  void release(Status& status);  // does nothing without a hold
  bool isHeld() const { return held; }
  void openSession(Status& status) override { openRuntime(status); }
  void closeSession(Status& status) override { closeRuntime(status); }

  void selectArea(u32 area, Status& status) override;
  u32 queryArea(Status& status) override;  // after an error the self-calibration area
  void beginRead(Status& status) override;
  void beginWrite(Status& status) override;
  void endAccess(Status& status) override;  // does nothing after a refused begin: it would end somebody else's access
  void commit(Status& status) override { commitArea(status); }
  void commitArea(Status& status);  // until then the device keeps written bytes, properties and constants aside
  void dropPending(Status& status) override;       // what it keeps aside
  void copyExternalArea(Status& status) override;  // to the self-calibration area, at once
  void sendCommand285(Status& status);
  void sendCommand289(Status& status);

  tStorageExtent queryAreaLayout(u32 area, Status& status);
  tStorageExtent queryRegion(i32 region, Status& status);  // of namespace flashRegion
  void readBlock(std::span<std::byte> destination, u32 address, Status& status);
  void writeByte(u32 address, u8 value, Status& status);
  // The flash takes these two at once, without a commit.
  void writeBytes(std::span<const std::byte> bytes, u32 address, Status& status);
  void eraseRange(u32 address, u32 size, Status& status);
  void readBytes(std::span<std::byte> destination, u32 address, Status& status);

  // Of the selected area; ids and kinds are those of namespace storage.
  void readProperty(std::span<std::byte> value, u32 id, Status& status);
  void writeProperty(std::span<const std::byte> value, u32 id, Status& status);
  u64 readCalibrationDate(Status& status);  // seconds
  void writeCalibrationDate(u64 seconds, Status& status);
  f32 readCalibrationTemperature(Status& status);  // degrees Celsius
  void writeCalibrationTemperature(f32 degrees, Status& status);
  template <class T>  // f32 or u32, u8 for the order of a polynomial
  T readCalConstant(u32 kind, u32 subsystem, u32 channel, const tInterval& range, u32 mode, Status& status) {
    constexpr u32 size = sizeof(T);
    return std::get<0>(
        session.call<T>(kRuntimeMsgReadCalConstant, status, kind, subsystem, channel, range, mode, size));
  }
  template <class T>
  void writeCalConstant(u32 kind, u32 channel, const tInterval& range, u32 mode, T value, Status& status) {
    constexpr u32 subsystem = 1, size = sizeof(T);
    session.call<>(kRuntimeMsgCalibrationCommand, status, kind, subsystem, channel, range, mode, size, value);
  }

  // Written texts are cut to 5 characters. They need no commit.
  Wide readString(u32 id, u32 longest, Status& status);
  void writeString(u32 id, const Wide& text, Status& status);

  u32 unsupportedQuery(Status& status) override;
  void unsupportedOperation1(Status& status) override;
  void unsupportedOperation2(Status& status) override;
  void unsupportedOperation3(Status& status) override;
  void unsupportedOperation4(Status& status) override;

 private:
  void identify(Status& status);
  void begin(u32 message, Status& status);
  void fetch(std::span<std::byte> destination, u32 message, Status& status, const auto&... input);
  void put(std::span<const std::byte> bytes, u32 place, u32 message, Status& status);

  std::unique_ptr<nQXMRL120::tDriverProxy> driver;
  bool simulated = true, isKnownModel = false, isCommitted = false, held = false, hasAccess = false;
  RuntimeSession session;
};

// Opens the runtime, unless a session holds it, and begins to read or write. Both end on every way out, after an error,
// too.
class tStorageAccess {
 public:
  enum eKind { query, read, write };  // a query needs no more than the runtime
  tStorageAccess(tMIOEEPROMRuntimeManager& storage, eKind kind, Status& status);
  tStorageAccess(const tStorageAccess&) = delete;
  ~tStorageAccess();

 private:
  tMIOEEPROMRuntimeManager& storage;
  const eKind kind;
  Status& status;
};
}  // namespace nOSTRA100
