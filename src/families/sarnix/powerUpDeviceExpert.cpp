// The level that each output takes when the module is switched on. No task takes part: the host asks for the attributes
// of an output, sets them and commits.
#include "families/sarnix/calibrationLoader.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/channelLists.h"
#include "qxmiox/attributes.h"
#include "qxmiox/device/deviceBinding.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tPXIe_QV_AOProgPowerUpDeviceExpert";

// The three attributes of one output, translated to and from the single pair of type and level
// that is stored.
struct tOutputState {
  tAttributeEnum<nQXVDXA100::tAOPowerUpOutputBehavior> behavior{attribute::powerUpOutputBehavior};
  tAttribute<f64> voltage{attribute::powerUpVoltage}, current{attribute::powerUpCurrent};

  // The stored level appears under the attribute that fits its type and the other shows 0: a
  // current of 0.004 gives voltage 0 and current 0.004. For any further type both show 0.
  void show(const nOSTRA100::tPowerUpState& stored, Status& status) {
    behavior.initializeValues(stored.outputType, status);
    voltage.initializeValues(stored.outputType == value::voltage ? stored.level : 0, status);
    current.initializeValues(stored.outputType == value::current ? stored.level : 0, status);
  }
  nOSTRA100::tPowerUpState read(Status& status) const {
    const i32 type = behavior.coerced;
    const tAttribute<f64>* level = type == value::voltage ? &voltage : type == value::current ? &current : nullptr;
    // A behavior of voltage or current needs its level from the user as well; the value shown from
    // storage is not taken in its place. Other behaviors are stored with level 0.
    if (level && !isUserSet(*level)) raise(status, {code::internalInconsistency, kSource});
    return {type, level ? level->desired : 0};
  }
};

class tPXIe_QV_AOProgPowerUpDeviceExpert : public iDeviceExpert, public iDeviceExpertMultiAttributeAccessor {
 public:
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override {
    if (!context) status.mergeCode(code::wrongClass);
    if (status.isFatal()) return;
    binding.open(*context, object, status);
    if (status.isFatal()) return;
    nQXMRL120::tDriverProxy driver(binding.device, binding.hostname, status);
    loader.initialize(driver, *binding.caps, binding.isSimulated, status);
    // One state for each output of the connector, indexed by converter number as getAttributes and
    // commit expect.
    outputs = std::vector<tOutputState>(binding.caps->connector.outputs.size());
    for (tOutputState& output : outputs) output.behavior.owner = output.voltage.owner = output.current.owner = context;
    // Keeps a failure to read the copy away from the caller's status, since the module itself can
    // still be read. If the copy is usable, its warnings are merged below.
    Status copied;
    loader.loadCalibrationData(copied);
    showStates(copied);
    if (copied.isFatal()) {  // whoever made the copy may have misread the module
      loader.loadFromEEPROM(status);
      showStates(status);
    } else {
      status.merge(copied);
    }
    // An empty list marks the expert as unusable: getAttributes then finds no channel and commit
    // raises an error.
    if (status.isFatal()) outputs.clear();
  }

  void getAttributes(i32 id, const Wide& physicalChannel, std::vector<iAttribute*>& found, Status& status) override {
    Wide device, channel;
    nQXMSAI100::parseNameToComponentsW(physicalChannel, device, channel, status);
    if (status.isFatal()) return;
    const nOSTRALP100::tChannelCaps* caps =
        outputs.empty() ? nullptr : binding.caps->connector.findOutputPhysicalChannel(channel);
    // The converter number becomes an index into outputs, so it is checked against the size as
    // well.
    if (!caps || caps->hardware >= outputs.size()) {
      return raise(status, {code::unknownPhysicalChannel, kSource}, item(report::device, binding.device),
                   item(report::physicalChannel, channel));
    }
    tOutputState& output = outputs[caps->hardware];
    for (tAttributeBase* a :
         {static_cast<tAttributeBase*>(&output.behavior), static_cast<tAttributeBase*>(&output.voltage),
          static_cast<tAttributeBase*>(&output.current)}) {
      // An id other than these three adds nothing and raises no error. The pointers lead into
      // outputs and hold until initialize replaces or clears it.
      if (a->id == id) found.push_back(a);
    }
  }

  // Reads the module's memory, lays the user's changes over it and stores the whole once after the
  // loop.
  void commit(Status& status) override {
    if (outputs.empty()) raise(status, {code::internalInconsistency, kSource});
    // The states lie beside the calibration constants. Only the module is sure to have the newest of them.
    loader.loadFromEEPROM(status);
    // Ends at the first output that fails, leaving later ones untouched.
    for (u32 i = 0; i < outputs.size() && status.isNotFatal(); ++i) {
      tOutputState& output = outputs[i];
      if (isUserSet(output.behavior)) {
        const auto [type, level] = output.read(status);
        // The level goes before the type here, the reverse of their order in the pair.
        loader.setPowerUpState(i, level, type, status);
      } else if (isUserSet(output.voltage) || isUserSet(output.current)) {
        // A level without a behavior is refused, because nothing says which type to store it
        // under.
        raise(status, {code::internalInconsistency, kSource});
      } else {
        // An output that the user left alone is refreshed from what was just read.
        output.show(loader.getPowerUpState(i, status), status);
      }
    }
    loader.storeToEEPROM(status);
  }

  Object* getInterface(const Class& type, Status&) override {
    return type == nQXORB100::classOf<iDeviceExpertMultiAttributeAccessor>() ? this : nullptr;
  }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  iAttribute* getAttribute(i32, Status&) override { return nullptr; }
  void setParentDeviceExpert(iDeviceExpert*, Status&) override {}
  void addChildDeviceExpert(iDeviceExpert*, Status&) override {}
  iChannelExpert* createChannelExpert(const Wide&, const tPhysicalChannelConfigurationItr&, Status&) override {
    return nullptr;
  }
  void deleteChannelExpert(const Wide&, Status&) override {}
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
  void updateChannelExperts(Status&) override {}
  void prepare(Status&) override {}

 private:
  void showStates(Status& status) {
    for (u32 i = 0; i < outputs.size() && status.isNotFatal(); ++i) {
      outputs[i].show(loader.getPowerUpState(i, status), status);
    }
  }

  tDeviceBinding binding;
  nOSTRA100::tSarnixCalibrationLoader loader;
  std::vector<tOutputState> outputs;  // by converter
};

const auto registration =
    registered<tPXIe_QV_AOProgPowerUpDeviceExpert>("nOSTRAX100::tPXIe_QV_AOProgPowerUpDeviceExpert");
}  // namespace
}  // namespace nOSTRAX100
