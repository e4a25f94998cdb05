// The expert of the terminal block on a module. It stands between the task and the module's own device expert: the
// channels that lead through the block get an expert of the block's, all else is the module's business.
#include <algorithm>

#include "foundation/configurationProperty.h"
#include "foundation/folding.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/exchange.h"
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/settings/accessory.h"
#include "qxmiox/accessories/channelExpert.h"
#include "qxmiox/device/baseDeviceExpert.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
namespace {
using namespace attribute;
using nOSTRA100::tAccessoryImage;
using tConfiguration = tPhysicalChannelConfigurationItr;
// Lists the ids of both module variants, though bindAttributes registers only one pair.
// getAttribute uses the list to keep the other pair from being passed to the module.
constexpr i32 kAttributes[] = {accessoryState, connectedAccessories, outputAccessoryState, outputConnectedAccessories};

// Must be given its context by initialize and its module by setParentDeviceExpert before channels
// can be created. After that updateChannelExperts passes the limits down and commit takes the
// results back. The operations for the runtime are collected from the settings record and from
// each channel.
class tAccDeviceExpert : public virtual iAccessoryDeviceExpert, public iAttributeRetrievalStrategy {
 public:
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  void setParentDeviceExpert(iDeviceExpert* expert, Status& status) override;
  void addChildDeviceExpert(iDeviceExpert*, Status&) override {}  // nothing is plugged into a terminal block
  iChannelExpert* createChannelExpert(const Wide& name, const tConfiguration& configuration, Status& status) override;
  void deleteChannelExpert(const Wide& name, Status& status) override;
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override;
  void updateChannelExperts(Status& status) override;
  void prepare(Status&) override {}
  void commit(Status& status) override;

  Object* getInterface(const Class& type, Status&) override;
  iAttribute* getAttributeWithContext(i32 id, const Wide& context, Status& status) override;
  iAttribute* getAttribute(i32 id, Status& status) override;
  void retrieve(iAttribute& wanted, Status& status) override;

  u32 getProductID() override {  // the store remembers a block that is no longer there
    // The catalogue entry may come from the stored configuration, so it alone does not prove that
    // a block is plugged in. With presence 0 on a real module the answer is 0 even if an accessory
    // was found.
    const bool isThere = binding.isSimulated || binding.presence;
    return isThere && binding.accessory ? binding.accessory->productID : 0;
  }
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addStopControlOperations(iItemAdder<Op>&, Status&) override {}
  void addTimingOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

 private:
  void bindAttributes(u32 moduleVariant, Status& status);
  void findHost(Status& status);
  void identify(Status& status);
  const Name& getDeviceName(Status& status);

  iDeviceExpert* module = nullptr;
  // The channels keep a pointer to this member, so it must stay in place while they live. It is
  // declared before them and is therefore destroyed after them.
  tAccessoryBinding binding;
  Wide wideHost;  // of the task's runtime; empty on this computer
  std::string host;
  tSettingsManager<nOSTRA100::tAccSettings> settings;
  std::vector<std::unique_ptr<tAccChannelExpert>> channels;

  tMIOAttributeMap map;
  tAttribute<u32> state{accessoryState};
  tAttribute<std::vector<Name>> devices{connectedAccessories};
  bool isStateFresh = false;  // the list of devices follows from a state that was just read
  Name deviceName;
};

void tAccDeviceExpert::initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) {
  if (!context) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  binding.context = context;
  binding.isSimulated = getConfigurationPropertyU64(object, deviceProperty::simulated, status) != 0;
  map.initialize(context, kAttributes);
  settings.bind(*context, eEnvironment::deviceSide, "nOSTRA100::tAccSupervisor", status);
  binding.supervisorID = settings.getID();
}

// The order matters: identify needs the device's GUID and capabilities, the host name and the
// settings identifier, and all of these are filled in before it is called. The simulated branch
// needs the host too, for its lookup.
void tAccDeviceExpert::setParentDeviceExpert(iDeviceExpert* expert, Status& status) {
  if (status.isFatal()) return;
  auto* accessor = dynamic_cast<iPXIe_QVBaseDeviceExpertAccessor*>(expert);
  if (!accessor) return void(status.mergeCode(code::wrongClass));
  module = expert;
  binding.device = accessor->getDeviceGUID();
  binding.caps = accessor->getCaps();
  bindAttributes(accessor->getModuleVariant(status), status);
  findHost(status);
  accessor->getInternalChannelNumbers(binding.internalChannels, status);
  if (status.isFatal()) return;
  if (binding.isSimulated) {
    // A simulated module has no EEPROM to read, so the accessory is the one configured for the
    // device.
    binding.accessory = nOSTRALP100::lookupConnectedAccessory(wideHost, binding.device, status);
    return;
  }
  settings.record.identifier = {binding.device, componentID::accessory, 0};
  identify(status);
}

// Variant 0 publishes the pair of ids for inputs, variant 1 the pair for outputs; anything higher
// is refused. The ids are settled before registration, and making this object the retrieval
// strategy sends reads of both attributes to retrieve.
void tAccDeviceExpert::bindAttributes(u32 moduleVariant, Status& status) {
  if (moduleVariant > 1) raise(status, {code::selectorOutOfRange});
  if (status.isFatal()) return;
  state.id = moduleVariant ? outputAccessoryState : accessoryState;
  devices.id = moduleVariant ? outputConnectedAccessories : connectedAccessories;
  map.registerAttributes(status, devices, state);
  state.initializeValues(0, status);
  devices.initializeValues({}, status);
  state.retrieval = devices.retrieval = this;
}

void tAccDeviceExpert::findHost(Status& status) {
  auto* manager = dynamic_cast<nQXMRU220::iPrimitiveSettingsManager*>(binding.context);
  if (!manager) status.mergeCode(code::wrongClass);
  // On this computer both forms of the host name stay empty, and the driver proxy and the lookups
  // are then given the empty name.
  if (status.isFatal() || !manager->isRemote(status)) return;
  host = nString::wideToMultiByteString(manager->getHostName(wideHost, status), status);
}

// Asks the driver whether a block is plugged in and, if so, reads and parses its EEPROM and looks
// its product up in the catalogue. With nothing plugged in, the stored configuration supplies the
// accessory, and no image goes into the settings record.
void tAccDeviceExpert::identify(Status& status) {
  nQXMRL120::tDriverProxy driver(binding.device, host, status);
  const auto [presence, isIdentified] = send<u32, u32>(driver, kDriverCmdGetAccessoryIdentity, status);
  if (!isIdentified) raise(status, {code::accessoryNotIdentified});
  if (status.isFatal()) return;
  binding.presence = presence;
  if (!presence) {
    binding.accessory = nOSTRALP100::lookupConnectedAccessory(wideHost, binding.device, status);
    return;
  }
  const auto [image] =
      send<tAccessoryImage>(driver, kDriverCmdReadAccessoryEEPROM, status, u16{0}, u32{sizeof(tAccessoryImage)});
  auto& eeprom = binding.eeprom;
  eeprom.parseAccessoryEEPROM(std::as_bytes(std::span(image)), status);
  if (eeprom.isValid()) {
    // Only the address of the record is kept, so the catalogue's entry has to live as long as the
    // binding.
    const auto& found = nOSTRALP100::lookupAccessoryByProductId(binding.caps, eeprom.productID,
                                                                eeprom.moduleRequirement, eeprom.moduleFamily, status);
    if (found.isSupported()) binding.accessory = &found;
  }
  // Data that cannot be parsed and a product that the module does not support both end here, with
  // no accessory bound; createChannelExpert then refuses to work.
  if (!binding.accessory) return raise(status, {code::accessoryDataInvalid});
  // The raw image is kept beside the parsed data, because it is part of the record that commit
  // hands to the settings manager.
  settings.record.image.assign(image.begin(), image.end());
}

// The module creates its own channel first. Outputs and internal channels are returned as they are
// and never enter the list, so update and commit here pass them by. Other inputs get an expert of
// the class that the catalogue names for the accessory.
iChannelExpert* tAccDeviceExpert::createChannelExpert(const Wide& name, const tConfiguration& configuration,
                                                      Status& status) {
  if (!binding.accessory) raise(status, {code::accessoryDataInvalid});
  if (status.isFatal()) return nullptr;
  iChannelExpert* own = module->createChannelExpert(name, configuration.getParent(), status);
  if (status.isFatal()) return nullptr;
  auto* input = dynamic_cast<iPXIe_QV_AIChannelExpertAccessor*>(own);
  if (!input || std::ranges::count(binding.internalChannels, input->getChannelNumber(status))) return own;

  auto created = createAs<tAccChannelExpert>(binding.accessory->channelExpertClass, status);
  if (created) created->initializeAccessoryChannel(name, *own, binding, status);
  // Makes the accessory's expert the parent of the module's channel, so the module's channel must
  // not be used beyond the life of that expert.
  own->setParent(created.get(), status);
  if (status.isNotFatal()) return channels.emplace_back(std::move(created)).get();
  // The cleanup gets a status of its own, since deleteChannelExpert does nothing on a fatal one
  // and the first error is to reach the caller. The new expert lives until the return, so the
  // module's channel is deleted before its parent.
  Status dropped;
  module->deleteChannelExpert(name, dropped);
  return nullptr;
}

void tAccDeviceExpert::deleteChannelExpert(const Wide& name, Status& status) {
  if (status.isFatal()) return;
  // Names are compared without regard to case. A channel that is not found is one of the module's
  // own, and then only the module has something to delete.
  const auto found =
      std::ranges::find_if(channels, [&](const auto& c) { return compareFoldedWide(c->getName(), name) == 0; });
  if (found != channels.end()) channels.erase(found);
  module->deleteChannelExpert(name, status);
}

void tAccDeviceExpert::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) {
  map.exportUserDesiredValues(target, status);
  module->exportUserDesiredValues(target, status);
}

void tAccDeviceExpert::updateChannelExperts(Status& status) {
  for (const auto& channel : channels) {
    // Desired values are restored first, because update checks them and passes them to the module.
    channel->restoreDesired(status);
    channel->update(status);
  }
}

void tAccDeviceExpert::commit(Status& status) {
  for (const auto& channel : channels) channel->commit(status);
  // A simulated module has no accessory in the runtime that could take the record.
  if (!binding.isSimulated) settings.commit(status);
  map.markAllAttributesModified(status);
}

Object* tAccDeviceExpert::getInterface(const Class& type, Status&) {
  return type == nQXORB100::classOf<iControlProviderExpert>() ? this : nullptr;
}

iAttribute* tAccDeviceExpert::getAttributeWithContext(i32 id, const Wide& context, Status& status) {
  return module->getAttributeWithContext(id, context, status);
}
iAttribute* tAccDeviceExpert::getAttribute(i32 id, Status& status) {
  iAttribute* own = map.getAttribute(id, status);
  // An id of the other variant is in the list but not in the map, so it gives null instead of a
  // question to the module.
  return own || std::ranges::count(kAttributes, id) ? own : module->getAttribute(id, status);
}

// Reading the state fetches a word from the runtime and marks it as fresh. Reading the list of
// devices uses that word up, so each read of the list needs its own read of the state before it:
// state, list, list fails the second time.
void tAccDeviceExpert::retrieve(iAttribute& wanted, Status& status) {
  if (status.isFatal() || binding.isSimulated) return;
  if (&wanted == &state) {
    const auto [word] = exchange<u32>(
        [&](Block*, Block* output, Status& s) {
          binding.context->control({settings.getID(), kRuntimeMsgAccessoryValue}, nullptr, output, s);
        },
        status);
    state.setValue(word, status);
    isStateFresh = status.isNotFatal();
    return;
  }
  // Clears the mark even if the steps below fail, so that an old state cannot serve twice.
  const bool isFresh = std::exchange(isStateFresh, false);
  std::vector<Name> found;
  if (isFresh && state.coerced) found.push_back(getDeviceName(status));
  // The list is stored before the error is raised, so a read without a fresh state leaves it empty
  // and not with the devices of an earlier read.
  devices.setValue(found, status);
  if (!isFresh) raise(status, {code::flagNotRead});
}

// The name is queried once and then kept. As long as it is empty, the next call asks again.
const Name& tAccDeviceExpert::getDeviceName(Status& status) {
  if (deviceName.empty()) {
    nQXMRL120::tDeviceIdentifier identifier(binding.device);
    identifier.setDeviceHostName(host);
    nQXMRL120::tDeviceIdentifierManager::queryDeviceIdentifierByDeviceGUID(identifier, status);
    deviceName = identifier.getDeviceName();
  }
  return deviceName;
}

void tAccDeviceExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  // The settings record goes into the list ahead of the operations of the channels; the uncommit
  // list has the same order.
  settings.addOperation(list, action::commit, status);
  for (const auto& channel : channels) channel->addCommitOperations(list, status);
}
void tAccDeviceExpert::addTimingOperations(iItemAdder<Op>& list, Status& status) {
  // Only the channels add something here; the settings record takes part in commit and uncommit
  // alone.
  for (const auto& channel : channels) channel->addTimingOperations(list, status);
}
void tAccDeviceExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  settings.addOperation(list, action::uncommit, status);
  for (const auto& channel : channels) channel->addUncommitOperations(list, status);
}

const auto registration = registered<tAccDeviceExpert>("nOSTRAX100::tAccDeviceExpert");
}  // namespace
}  // namespace nOSTRAX100
