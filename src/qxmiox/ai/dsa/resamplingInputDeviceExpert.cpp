#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/device/transferChoice.h"
#include "qxmiox/ai/transfer/sampleWidth.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSA_AIDeviceExpert";

static const auto registration =
    registeredAbstract<tResamplingDSA_AIDeviceExpert>("nOSTRAX100::tResamplingDSA_AIDeviceExpert");

std::span<const i32> tResamplingDSA_AIDeviceExpert::getAttributeOrder() { return kInputDeviceAttributes; }

void tResamplingDSA_AIDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object,
                                               Status& status) {
  tResamplingDSABaseDeviceExpert::initialize(task, object, status);
  if (status.isFatal()) return;
  map.registerAttributes(status, bufferSize, onboardBufferSize, overwriteMode, waitMode, sleepTime, attribute8903);
  getFlaggedChannels().registerAttributes(map, status);
  createTimingExpert(binding.caps->input->timingExpert, std::move(object), status);
  engine = dynamic_cast<tResamplingDSA_AITimingExpert*>(timing.get());
  if (!engine) status.mergeCode(code::wrongClass);
}

void tResamplingDSA_AIDeviceExpert::initializeTransfers(Status& status) {
  getFlaggedChannels().bind(*context, getChannelInterfaceRuntimeID(), *getScanlist());
  for (iPXIe_QVDataTransferSubExpert* way :
       {static_cast<iPXIe_QVDataTransferSubExpert*>(&dma), static_cast<iPXIe_QVDataTransferSubExpert*>(&onDemand),
        getSinglePointTransfer()}) {
    if (way && status.isNotFatal()) way->initialize(*context, *this, *timing, status);
  }
}

iPXIe_QVDataTransferSubExpert* tResamplingDSA_AIDeviceExpert::selectDataTransfer(Status& status) {
  switch (chooseDataTransfer(*timing, getScanlist(), bufferSize, status)) {
    case eDataTransfer::onDemand:
      return &onDemand;
    case eDataTransfer::singlePoint:
      if (!getSinglePointTransfer()) raise(status, {code::notSupported, kSource});
      return getSinglePointTransfer();
    default:
      return &dma;
  }
}

void tResamplingDSA_AIDeviceExpert::settleTriggerChannel(Status& status) {
  verifyTriggerChannels(status);
  const u32 position = describeTriggerChannel(status);
  if (!hasTriggerChannel || status.isFatal()) return;
  nOSTRA100::tChannelSubRecord* record = getChannelInterfaceRecord(status);  // counts from behind the last channel
  if (record) record->position = static_cast<u8>((position + 1) % getScanlist()->getNumberOfChannels());
}

void tResamplingDSA_AIDeviceExpert::prepare(Status& status) {
  if (status.isFatal() || !getScanlist()->getNumberOfChannels()) return;
  settleTriggerChannel(status);
  timing->update(*this, *getScanlist(), status);
}

void tResamplingDSA_AIDeviceExpert::commit(Status& status) {
  if (status.isFatal()) return;
  settleTriggerChannel(status);
  onboardBufferSize.setValue(getOnboardBufferSize(*binding.caps->input, *getScanlist()), status);
  tResamplingDSABaseDeviceExpert::commit(status);
}

void tResamplingDSA_AIDeviceExpert::markShuntStateChanged(Status& status) {
  raise(status, {code::notSupported, kSource});
}
void tResamplingDSA_AIDeviceExpert::applyPendingShuntState(Status& status) {
  raise(status, {code::notSupported, kSource});
}

constexpr tCondition excitedConditions[] = {{.flag = 8564, .list = 8565},
                                            {.flag = 10761, .list = 10762},
                                            {.flag = 10726, .list = 10727},
                                            {.flag = 12417, .list = 12418}};

tExcitedChannelConditions::tExcitedChannelConditions() : tFlaggedChannels(excitedConditions) {}

void tExcitedChannelConditions::retrieve(iAttribute& attribute, Status& status) {
  const i32 id = attribute.getID(status);
  if (isAnyDCCoupled && (id == 10761 || id == 10762)) {
    raise(status, {code::attributeNotAvailable, kSource}, property(report::relatedAttribute, id), newline,
          property(report::header304, attribute::coupling), property(report::value, attribute::coupling, value::dc));
  }
  tFlaggedChannels::retrieve(attribute, status);
}

u32 tExcitedChannelConditions::filterAnswer(const tCondition& condition, u32 answer) {
  const bool needsExcitation = condition.flag == 10726 || condition.flag == 10761;
  return needsExcitation ? answer & excitedChannels : answer;
}
}  // namespace nOSTRAX100
