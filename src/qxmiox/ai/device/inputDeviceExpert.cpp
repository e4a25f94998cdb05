#include "qxmiox/ai/device/inputDeviceExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/channel/calibrationDataRetriever.h"
#include "qxmiox/ai/device/transferChoice.h"
#include "qxmiox/ai/transfer/sampleWidth.h"

namespace nOSTRAX100 {
static const auto registration = registered<tPXIe_QV_AIBaseDeviceExpert>("nOSTRAX100::tPXIe_QV_AIBaseDeviceExpert");

constexpr char kSource[] = "tPXIe_QV_AIBaseDeviceExpert";
constexpr i32 kAttributes[] = {6252,  8970,  8903,  10905, 10904, 12425, 12424, 12545, 12546, 12544, 10762,
                               10761, 10903, 10902, 10727, 10726, 8565,  8564,  12418, 12417, 4625,  8880,
                               8754,  8985,  12741, 12742, 12743, 12744, 12745, 12746, 12747};
constinit const std::span<const i32> kInputDeviceAttributes(kAttributes);

tPXIe_QV_AIBaseDeviceExpert::tPXIe_QV_AIBaseDeviceExpert() = default;
tPXIe_QV_AIBaseDeviceExpert::~tPXIe_QV_AIBaseDeviceExpert() = default;

void tPXIe_QV_AIBaseDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) {
  tPXIe_QVBaseDeviceExpert::initialize(task, object, status);
  if (status.isFatal()) return;
  map.registerAttributes(status, bufferSize, onboardBufferSize, overwriteMode, waitMode, sleepTime, attribute8903,
                         attribute8985);
  retriever = createAs<iAICalibrationDataRetriever>(binding.caps->calibration.inputRetriever, status);
  if (status.isFatal()) return;
  retriever->initialize(object, *binding.caps, status);
  retriever->loadCalibrationData(status);
  createTimingExpert(binding.caps->input->timingExpert, std::move(object), status);
}

void tPXIe_QV_AIBaseDeviceExpert::initializeTransfers(Status& status) {
  if (status.isFatal()) return;
  for (iPXIe_QVDataTransferSubExpert* way :
       {static_cast<iPXIe_QVDataTransferSubExpert*>(&onDemand), static_cast<iPXIe_QVDataTransferSubExpert*>(&dma),
        static_cast<iPXIe_QVDataTransferSubExpert*>(&singlePoint)}) {
    way->initialize(*context, *this, *timing, status);
  }
}

iPXIe_QVDataTransferSubExpert* tPXIe_QV_AIBaseDeviceExpert::selectDataTransfer(Status& status) {
  switch (chooseDataTransfer(*timing, getScanlist(), bufferSize, status)) {
    case eDataTransfer::onDemand:
      return &onDemand;
    case eDataTransfer::singlePoint:
      return &singlePoint;
    default:
      return &dma;
  }
}

void tPXIe_QV_AIBaseDeviceExpert::commit(Status& status) {
  tPXIe_QVBaseDeviceExpert::commit(status);
  if (status.isFatal()) return;
  onboardBufferSize.setValue(nOSTRAX100::getOnboardBufferSize(*binding.caps->input, *getScanlist()), status);
}

Object* tPXIe_QV_AIBaseDeviceExpert::getInterface(const Class& type, Status& status) {
  Object* own = tPXIe_QVBaseDeviceExpert::getInterface(type, status);
  return own ? own : singlePoint.getInterface(type, status);
}

void tPXIe_QV_AIBaseDeviceExpert::markShuntStateChanged(Status& status) {
  raise(status, {code::notSupported, kSource, 577});
}
void tPXIe_QV_AIBaseDeviceExpert::applyPendingShuntState(Status& status) {
  raise(status, {code::notSupported, kSource, 582});
}
void tPXIe_QV_AIBaseDeviceExpert::setStreamPrimitiveID(u32, Status& status) {
  raise(status, {code::notSupported, kSource, 594});
}
}  // namespace nOSTRAX100
