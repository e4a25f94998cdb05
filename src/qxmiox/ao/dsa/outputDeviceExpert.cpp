#include "qxmiox/ao/dsa/outputDeviceExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/attributeOrder.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSABaseAODeviceExpert";

static const auto registration =
    registeredAbstract<tResamplingDSABaseAODeviceExpert>("nOSTRAX100::tResamplingDSABaseAODeviceExpert");

std::span<const i32> tResamplingDSABaseAODeviceExpert::getAttributeOrder() { return kOutputDeviceAttributes; }

void tResamplingDSABaseAODeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object,
                                                  Status& status) {
  tResamplingDSABaseDeviceExpert::initialize(task, object, status);
  if (status.isFatal()) return;
  buffer.initialize(map, *binding.caps->output, status);
  getFlaggedChannels().registerAttributes(map, status);
  createTimingExpert(binding.caps->output->timingExpert, std::move(object), status);
  engine = dynamic_cast<tResamplingDSABaseAOTimingExpert*>(timing.get());
  if (!engine) status.mergeCode(code::wrongClass);
}

void tResamplingDSABaseAODeviceExpert::initializeTransfers(Status& status) {
  if (status.isFatal()) return;
  getFlaggedChannels().bind(*context, getChannelInterfaceRuntimeID(), *getScanlist());
  dma.initialize(*context, *this, *timing, status);
}

void tResamplingDSABaseAODeviceExpert::prepare(Status& status) {
  if (status.isNotFatal() && getScanlist()->getNumberOfChannels()) timing->update(*this, *getScanlist(), status);
}

tOutputRequest tResamplingDSABaseAODeviceExpert::readRequest(Status& status) {
  const auto ofTiming = [&](i32 id) { return readAttribute<i32>(timing->getAttributeByID(id, status), status); };
  const tPXIe_QVScanlistAttributeAccessor<u32> onlyOnboard(getScanlist(), attribute::useOnlyOnboardMemory, status);
  return {.timingType = ofTiming(attribute::sampleTimingType),
          .sampleMode = ofTiming(attribute::sampleMode),
          .isMechanismSet = true,
          .isDMA = true,
          .isOnlyOnboard = onlyOnboard.getValue(status) != 0,
          .channels = getScanlist()->getNumberOfChannels()};
}

void tResamplingDSABaseAODeviceExpert::commit(Status& status) {
  const tOutputRequest request = readRequest(status);
  if (status.isFatal()) return;
  buffer.update(status);
  if (request.isOnlyOnboard && !buffer.isRegenerationAllowed()) {
    raise(status, {code::onboardMemoryNeedsRegeneration, "tPXIe_QV_AO_DMADataTransferExpert"});
  }
  buffer.settle(request, status);
  tResamplingDSABaseDeviceExpert::commit(status);
}

// There is one way for the samples: from a buffer.
iPXIe_QVDataTransferSubExpert* tResamplingDSABaseAODeviceExpert::selectDataTransfer(Status& status) {
  auto* type = castAttribute<tAttribute<i32>>(timing->getAttributeByID(attribute::sampleTimingType, status), status);
  const i32 mode = readAttribute<i32>(timing->getAttributeByID(attribute::sampleMode, status), status);
  if (status.isFatal()) return nullptr;
  if (read(*type, status) == value::onDemand) {
    if (isUserSet(*type)) {
      raise(status, {code::onDemandNotSupported, kSource}, item(report::device, binding.device), newline,
            attributeItems(type->id, value::onDemand), property(report::supportedValues, type->id, value::sampleClock));
    }
    return status.isFatal() ? nullptr : &dma;
  }
  const tPXIe_QVScanlistAttributeAccessor<i32> mechanism(getScanlist(), attribute::outputTransferMechanism, status);
  const tAttribute<i32>* wanted = mechanism.getAttribute(status);
  const bool isProgrammed = wanted && isUserSet(*wanted) && wanted->coerced == value::onDemandTransfer;
  if (mode == value::hardwareTimedSinglePoint || isProgrammed || buffer.isRefused()) {
    raise(status, {code::notSupported, kSource});
  }
  return status.isFatal() ? nullptr : &dma;
}

u32 tResamplingDSABaseAODeviceExpert::getTapCount(u32 stage, f64, u32 index, u32, Status& status) {
  if (stage == 0) return index == 0 ? 195 : 39;
  if (stage == 1) return 16;
  raise(status, {code::selectorOutOfRange, kSource});
  return 0;
}
}  // namespace nOSTRAX100
