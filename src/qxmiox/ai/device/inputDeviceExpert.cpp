/*
 * Sets up and commits an input device by leaving the work to helpers: the transfers that move
 * samples, a calibration retriever and a timing expert, the last two created from names in the
 * capability record. initialize runs first, and its order matters, since each step stops the rest
 * on an error. The transfers are prepared in a step of their own, because they take the timing
 * expert by reference and it has to exist by then. Whatever the base does not answer for an
 * interface request goes on to the transfers.
 */
#include "qxmiox/ai/device/inputDeviceExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/channel/calibrationDataRetriever.h"
#include "qxmiox/ai/transfer/sampleWidth.h"
#include "qxmiox/device/timingSource.h"

namespace nOSTRAX100 {
static const auto registration = registered<tPXIe_QV_AIBaseDeviceExpert>("nOSTRAX100::tPXIe_QV_AIBaseDeviceExpert");

constexpr char kSource[] = "tPXIe_QV_AIBaseDeviceExpert";
// What the device of any input may have, in the order in which settings are exported.
constexpr auto kAttributes = [] {
  using namespace attribute;
  // clang-format off
  constexpr i32 order[] = {
      inputBufferSize, inputOnboardBufferSize, 8903, 10905, 10904, 12425, 12424, wiringFaultChannels, wiringFaultTexts,
      wiringFault, 10762, 10761, 10903, 10902, 10727, 10726, 8565, 8564, 12418, 12417, overwriteMode, inputSleepTime,
      inputWaitMode, 8985, 12741, 12742, 12743, 12744, 12745, 12746, 12747};
  // clang-format on
  return std::to_array(order);
}();
// Constant-initialized, so static initializers in other source files can read it whatever order
// they run in.
constinit const std::span<const i32> kInputDeviceAttributes(kAttributes);

// Defined here, where calibrationDataRetriever.h is included: destroying the unique_ptr to the
// retriever needs its complete type.
tPXIe_QV_AIBaseDeviceExpert::tPXIe_QV_AIBaseDeviceExpert() = default;
tPXIe_QV_AIBaseDeviceExpert::~tPXIe_QV_AIBaseDeviceExpert() = default;

void tPXIe_QV_AIBaseDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) {
  tPXIe_QVBaseDeviceExpert::initialize(task, object, status);
  if (status.isFatal()) return;
  transfers.registerAttributes(map, *binding.caps->input, status);
  retriever = createAs<iAICalibrationDataRetriever>(binding.caps->calibration.inputRetriever, status);
  if (status.isFatal()) return;
  retriever->initialize(object, *binding.caps, status);
  retriever->loadCalibrationData(status);
  // Moves object away, so this stays last: the base and the retriever are handed it before.
  createTimingExpert(binding.caps->input->timingExpert, std::move(object), status);
}

void tPXIe_QV_AIBaseDeviceExpert::initializeTransfers(Status& status) {
  if (status.isNotFatal()) transfers.initialize(*context, *this, *timing, status);
}

void tPXIe_QV_AIBaseDeviceExpert::commit(Status& status) {
  // Comes before the base's commit, so that the base already works with the settled trigger
  // channel.
  settleTriggerChannel(status);
  tPXIe_QVBaseDeviceExpert::commit(status);
  if (status.isFatal()) return;
  transfers.onboardBufferSize.setValue(getOnboardBufferSize(*binding.caps->input, *getScanlist()), status);
}

u32 tPXIe_QV_AIBaseDeviceExpert::settleTimingSource(nOSTRA100::tChannelSettingsTail& tail, Status& status) {
  constexpr tTimingSources::tCode codes[] = {{value::inputTimingSource, 2}};
  return updateTimingSource(tail, {codes}, *timing, status);
}

Object* tPXIe_QV_AIBaseDeviceExpert::getInterface(const Class& type, Status& status) {
  Object* own = tPXIe_QVBaseDeviceExpert::getInterface(type, status);
  return own ? own : transfers.getInterface(type, status);
}

void tPXIe_QV_AIBaseDeviceExpert::setStreamPrimitiveID(u32, Status& status) {
  // A device without an override of its own gets an error here instead of silently ignoring the
  // ID.
  raise(status, {code::notSupported, kSource, 594});
}
}  // namespace nOSTRAX100
