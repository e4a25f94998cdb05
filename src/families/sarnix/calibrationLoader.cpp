/*
 * Keeps the gains, offsets and power-up states of eight analog outputs in two byte images and
 * gives typed access to them through field descriptions. One table translates an output type into
 * its row in the image, its reference number and its power-up kind. The setters change the images
 * in memory; afterLoad and afterStore move the power-up image between memory and its flash region,
 * while buildBlob and parseBlob treat both images as one block. Power-up codes contain the gain
 * and offset, so they have to be computed again when those change.
 */
#include "families/sarnix/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/rounding.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using nOSTRALP100::tAOCaps;

namespace {
// The constants take a head of 16 bytes and 64 bytes for each of two output types, 16 + 2 * 64 =
// 144. The power-up states take 8 channels * 16 bytes = 128.
constexpr u32 kChannels = 8, kAreaSize = 144, kPowerUpSize = 128;
constexpr f64 kStep = 1e-9, kSteps = 1e9;  // of gains, and of offsets in volts or amperes

struct tOutputType {
  i32 type = 0;
  u32 reference = 0, powerUpKind = 0;
  i32 powerUpAttribute = 0;
  f64 tAOCaps::*minimum = nullptr;
  f64 tAOCaps::*maximum = nullptr;
};
// The position in this table is the first index of kGain and kOffset and so part of the stored
// layout: swapping the rows would exchange the constants of voltage and current in data that is
// already stored.
constexpr tOutputType kOutputTypes[] = {
    {value::voltage, 1, 1, attribute::powerUpVoltage, &tAOCaps::voltageMinimum, &tAOCaps::voltageMaximum},
    {value::current, 0, 3, attribute::powerUpCurrent, &tAOCaps::currentMinimum, &tAOCaps::currentMaximum}};

// For current, row 1, the gain of channel 3 lies at byte 16 + 1 * 64 + 3 * 8 = 104 and its offset
// at 108. The nominal 1e9 steps of 1e-9 are a gain of 1.
constexpr Field<u32, 2> kGain{
    .base = 16, .axes = {{{64, std::size(kOutputTypes)}, {8, kChannels}}}, .nominal = same<static_cast<u32>(kSteps)>};
constexpr Field<i32, 2> kOffset{.base = 20, .axes = kGain.axes};
// A channel has 16 bytes: the code at 0, the kind at 4 and the level at 8.
constexpr Field<i32, 1> kPowerUpCode{.base = 0, .axes = {{{16, kChannels}}}};
constexpr Field<u32, 1> kPowerUpKind{.base = 4, .axes = kPowerUpCode.axes};
constexpr Field<f64, 1> kPowerUpLevel{.base = 8, .axes = kPowerUpCode.axes};

u32 indexOf(i32 outputType) {  // behind the table for any other type, which the fields refuse
  return static_cast<u32>(std::ranges::find(kOutputTypes, outputType, &tOutputType::type) - kOutputTypes);
}

template <class T>
const tOutputType* find(T tOutputType::*key, T wanted, Status& status) {  // null after an error
  const auto found = std::ranges::find(kOutputTypes, wanted, key);
  // An error from before the call gives null as well, even if the key is found, so callers need to
  // test only the pointer.
  if (found == std::end(kOutputTypes)) raise(status, {code::selectorOutOfRange});
  return status.isFatal() ? nullptr : found;
}

void checkLevel(f64 level, const tOutputType& output, const tAOCaps& caps, Status& status) {
  constexpr f64 tolerance = 1e-7;
  const f64 minimum = caps.*output.minimum, maximum = caps.*output.maximum;
  // With a maximum of 10, a level of 10.00000005 passes and 10.000001 does not. A level that is no
  // number fails the comparisons and is refused.
  if (minimum - level < tolerance && level - maximum < tolerance) return;
  raise(status, {code::valueOutOfRange}, property(report::attribute, output.powerUpAttribute),
        item(report::value, level), item(report::minimum, minimum), item(report::maximum, maximum));
}
}  // namespace

tSarnixCalibrationLoader::tSarnixCalibrationLoader()
    : tPXIe_QV_ZCSBackedCalibrationLoader(kAreaSize), powerUp{.layoutSize = kPowerUpSize} {}

void tSarnixCalibrationLoader::initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& deviceCaps,
                                          bool isSimulatedDevice, Status& status) {
  tPXIe_QV_ZCSBackedCalibrationLoader::initialize(driver, deviceCaps, isSimulatedDevice, status);
  storage.initialize(driver, status);
}

f64 tSarnixCalibrationLoader::getCodesPerUnit(u32 reference, Status& status) {
  constexpr f64 headroom = 1.0437956204379566;  // the codes reach beyond both ends of the range
  const tOutputType* output = find(&tOutputType::reference, reference, status);
  if (!caps) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return 0;
  const tAOCaps& ao = *caps->output;
  // With 16 bits and a range of -10 to 10 this is 65536 / 20 / 1.0438, about 3139.3 codes per
  // volt. The upper end then falls near code 31393, which leaves 1374 codes up to the largest i16.
  return std::exp2(ao.resolution) / (ao.*output->maximum - ao.*output->minimum) / headroom;
}
void tSarnixCalibrationLoader::getCalibrationCoefficients(std::vector<f64>& coefficients, u32 reference, u32 channel,
                                                          Status& status) {
  // The offset comes first, then the gain, the order in which buildOutputExpressions reads them.
  // For an unknown reference the vector stays as it was.
  if (const tOutputType* output = find(&tOutputType::reference, reference, status))
    coefficients = {getAOOffset(channel, output->type, status), getAOGain(channel, output->type, status)};
}

f64 tSarnixCalibrationLoader::getAOGain(u32 channel, i32 outputType, Status& status) {
  if (isSimulated) return status.isFatal() ? 0 : 1;
  return kGain.get(external, {indexOf(outputType), channel}, status) * kStep;
}
f64 tSarnixCalibrationLoader::getAOOffset(u32 channel, i32 outputType, Status& status) {
  if (isSimulated) return 0;
  const f64 offset = kOffset.get(external, {indexOf(outputType), channel}, status) * kStep;
  // The stored offset belongs in front of the gain, but callers add the result behind it: (level +
  // o) * g is level * g + o * g. A stored 0.002 with a gain of 1.001 is returned as 0.002002.
  return offset * getAOGain(channel, outputType, status);
}
void tSarnixCalibrationLoader::setAOGain(f64 gain, u32 channel, i32 outputType, Status& status) {
  kGain.set(external, {indexOf(outputType), channel}, roundTo<u32>(gain * kSteps), status);
}
// Stores the offset as it is in front of the gain. A value from getAOOffset already contains the
// gain and would have to be divided by it first.
void tSarnixCalibrationLoader::setAOOffset(f64 offset, u32 channel, i32 outputType, Status& status) {
  kOffset.set(external, {indexOf(outputType), channel}, roundTo<i32>(offset * kSteps), status);
}
void tSarnixCalibrationLoader::fillDefaultConstants(Status& status) {
  kGain.reset(external, status);
  kOffset.reset(external, status);
}

tPowerUpState tSarnixCalibrationLoader::getPowerUpState(u32 channel, Status& status) {
  constexpr u32 off = 0, erased = 0xFFFFFFFF;
  const u32 kind = kPowerUpKind.get(powerUp, {channel}, status);
  // Both a written zero and a field with all bits set mean off, without an error. A kind that is
  // neither of these nor in the table raises one and also gives off.
  if (kind == off || kind == erased) return {};
  const tOutputType* output = find(&tOutputType::powerUpKind, kind, status);
  return output ? tPowerUpState{output->type, kPowerUpLevel.get(powerUp, {channel}, status)} : tPowerUpState();
}
void tSarnixCalibrationLoader::setPowerUpState(u32 channel, f64 level, i32 outputType, Status& status) {
  const bool isOff = outputType == value::off;
  const tOutputType* output = isOff ? nullptr : find(&tOutputType::type, outputType, status);
  i16 code = 0;
  if (output) {
    const f64 codesPerUnit = getCodesPerUnit(output->reference, status);
    // The return is needed because caps is dereferenced next, and getCodesPerUnit has raised an
    // error if there is none.
    if (status.isFatal()) return;
    checkLevel(level, *output, *caps->output, status);
    const f64 calibrated = level * getAOGain(channel, outputType, status) + getAOOffset(channel, outputType, status);
    // At 3139 codes per volt, 5 V with a gain of 1.001 and an offset of 0.002 become 5.007 V and
    // code 15717.
    code = roundTo<i16>(calibrated * codesPerUnit + getCodeOffset(output->reference, status));
  }
  kPowerUpCode.set(powerUp, {channel}, code, status);
  kPowerUpKind.set(powerUp, {channel}, output ? output->powerUpKind : 0, status);
  // The level is stored as it was asked for, without the correction, so that reapplyPowerUpStates
  // can derive a new code from it. For off, the code, kind and level are all zero.
  kPowerUpLevel.set(powerUp, {channel}, output ? level : 0, status);
}
void tSarnixCalibrationLoader::reloadPowerUpStates(Status& status) {
  // Reading overwrites the image, so a copy is kept for the case that the device's region turns
  // out to be erased.
  const AreaImage known = powerUp;
  tStorageAccess access(storage, tStorageAccess::read, status);
  afterLoad(storage, status);
  if (powerUp.isErased()) powerUp = known;  // perhaps from the store
}
void tSarnixCalibrationLoader::reapplyPowerUpStates(Status& status) {
  for (u32 channel = 0; channel < kChannels; ++channel) {
    // Setting a state to what it already is looks idle but computes its code again from the
    // present gain and offset; the level and type stay the same.
    const tPowerUpState state = getPowerUpState(channel, status);
    setPowerUpState(channel, state.level, state.outputType, status);
  }
}

void tSarnixCalibrationLoader::afterLoad(tMIOEEPROMRuntimeManager& device, Status& status) {
  readImage(device, device.queryRegion(flashRegion::powerUpStates, status), powerUp, status);
}
void tSarnixCalibrationLoader::afterStore(tMIOEEPROMRuntimeManager& device, Status& status) {
  writeImage(device, device.queryRegion(flashRegion::powerUpStates, status), powerUp, status);
}

// The store's copy: the area, then the power-up states.
std::vector<std::byte> tSarnixCalibrationLoader::buildBlob() const {
  std::vector<std::byte> blob = external.bytes;
  blob.insert(blob.end(), powerUp.bytes.begin(), powerUp.bytes.end());
  return blob;
}
void tSarnixCalibrationLoader::parseBlob(std::span<const std::byte> blob, Status& status) {
  // At least 144 + 128 = 272 bytes are needed, and further bytes are ignored. The check comes
  // before both assignments, so a short blob changes neither image.
  if (blob.size() < kAreaSize + kPowerUpSize) return raise(status, {code::dataFormatInvalid});
  const auto split = blob.begin() + kAreaSize;
  powerUp.bytes.assign(split, split + kPowerUpSize);
  external.bytes.assign(blob.begin(), split);
}

static const nQXORB100::tClassImplementation registrations[]{
    registered<tSarnixCalibrationLoader>("nOSTRA100::tSarnixCalibrationLoader"),
    registeredAbstract<nOSTRAX100::iAOCalibrationDataRetriever>("nOSTRAX100::iAOCalibrationDataRetriever")};
}  // namespace nOSTRA100
