#pragma once
// The calibration accessory on a module: switches it into one of its configurations and counts its connections. Family
// calibration managers make one when they are asked for the interface.
#include <optional>

#include "foundation/runtimeSession.h"
#include "platform/qxmxdfu/calibration.h"
#include "qxmior/accessories/connectionCounter.h"
#include "qxmiorlp/accessoryImage.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
class tCalAccessoryRuntimeManager : public virtual nQXCAL110::iCalibrationAccessoryManager {
 public:
  ~tCalAccessoryRuntimeManager() override { close(); }
  void initialize(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& record, Status& status);

  void configureChannel(const Wide& channel, const Wide& configuration, Status& status) override;
  void resetAccessory(Status& status) override;  // into its default configuration
  void getChannelEntry(const Wide& channel, std::vector<Wide>& names, Status& status) override;
  void reserved3(Status& status) override;
  u32 getConnectionCount(Status& status) override;
  void setConnectionCount(u32 count, Status& status) override;
  u32 getConnectionCountLimit(Status& status) override;
  void saveConnectionCount(Status& status);  // what was counted and not yet written into the accessory

 protected:
  void findAccessory(Status& status);  // none is an error. Reads the record of one that was not there before
  void checkChannelName(const Wide& channel, Status& status) const;
  u32 getHardwareChannelNumber(const Wide& channel, Status& status) const;

  // The runtime stays open until the manager goes; between two configurations it gives the accessory free.
  void ensureRuntimeCommitted(Status& status);
  virtual void openRuntime(Status& status);
  virtual void release(Status& status);
  void close();  // first step of every destructor

  std::unique_ptr<nQXMRL120::tDriverProxy> driver;
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  Wide deviceName;
  std::optional<tAccEEPROMDataRetriever> record;
  RuntimeSession session;

 private:
  bool isRuntimeLost() const;
  void readAccessoryRecord(Status& status);  // again only after a failure or an exchange
  void forgetAccessory();
  bool forgetExchanged(Status& status);                                          // -> there is another accessory
  tCalAccessoryConnectionCountHelper* findCounter(i32 missing, Status& status);  // null: an error
  const tCalAccessoryConfiguration* findChannelEntry(const Wide& channel, const Wide& configuration, Status& status);
  void countConnection(Status& status);

  std::vector<std::byte> image;  // empty: not read
  std::optional<tCalAccessoryConnectionCountHelper> counter;
  bool isCounted = false;  // every return to the default configuration
};
}  // namespace nOSTRA100
