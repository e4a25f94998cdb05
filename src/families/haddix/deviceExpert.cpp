// The power amplifier. Its outputs follow their inputs, so a task can neither read nor drive them.
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/experts.h"

namespace nOSTRAX100 {
using namespace nQXMEL200;
constexpr char kSource[] = "tHaddixDeviceExpert";

// Stands in for a device expert where no task is possible: setting it up succeeds quietly, but
// creating a channel or using the device in a task raises an error.
class tHaddixDeviceExpert : public virtual iDeviceExpert {
 public:
  // These three accept their calls without storing anything, so the amplifier can take its place
  // among the devices of a task without an error.
  void initialize(iTaskFacade*, nQXMHWCF100::tDeviceObjectRef, Status&) override {}
  void setParentDeviceExpert(iDeviceExpert*, Status&) override {}
  void addChildDeviceExpert(iDeviceExpert*, Status&) override {}
  iChannelExpert* createChannelExpert(const Wide&, const tPhysicalChannelConfigurationItr& iterator,
                                      Status& status) override {
    const tPhysicalChannelConfiguration& configuration = iterator.getPhysicalChannelConfigurationRef();
    const std::vector<Wide>& names = configuration.getPhysicalChannelNameVtrRef();
    // A configuration may come without names, and front() on an empty list is undefined, so the
    // report then gets an empty name.
    raise(status, {code::channelsNotSupported, kSource}, item(report::device, configuration.getComponentGUIDRef()),
          item(report::physicalChannel, names.empty() ? Wide() : names.front()));
    // Callers get no expert and must look at the status for the reason.
    return nullptr;
  }
  void deleteChannelExpert(const Wide&, Status& status) override { refuse(status); }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status& status) override { refuse(status); }
  void updateChannelExperts(Status& status) override { refuse(status); }
  void prepare(Status& status) override { refuse(status); }
  void commit(Status& status) override { refuse(status); }

  // The lookups answer null and leave the status alone, so a caller has to test the pointer.
  Object* getInterface(const Class&, Status&) override { return nullptr; }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  iAttribute* getAttribute(i32, Status&) override { return nullptr; }

 private:
  static void refuse(Status& status) { raise(status, {code::notSupported, kSource}); }
};

static const auto registration = registered<tHaddixDeviceExpert>("nOSTRAX100::tHaddixDeviceExpert");
}  // namespace nOSTRAX100
