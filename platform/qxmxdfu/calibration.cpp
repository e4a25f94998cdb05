/*
 * Keeps the attributes of a calibration as values of different types under a number. The setters
 * store a new value object, and the typed getters go through valueOf, which uses find and checks
 * the type.
 */
#include "platform/qxmxdfu/calibration.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nQXCAL110 {
using nQXAVL100::tValue;

namespace {
constexpr char kSource[] = "tCalibrationContext";

// No conversion takes place: the stored type must be T itself. A missing key or an earlier error
// returns onFailure, but a wrong type returns an empty T, so getI32 gives -1 in the first case and
// 0 in the second.
template <class T>
T valueOf(const tCalibrationContext& context, i32 key, const T& onFailure, Status& status) {
  const nQXAVL100::iValue* value = context.find(key, status);
  if (!value) return onFailure;
  if (const T* typed = std::get_if<T>(&value->getData())) return *typed;
  raise(status, {code::wrongClass, kSource}, property(report::attribute, key));
  return {};
}
}  // namespace

// The value still belongs to the context, and setting the same key again destroys it.
const nQXAVL100::iValue* tCalibrationContext::find(i32 key, Status& status) const {
  if (status.isFatal()) return nullptr;
  const auto found = values.find(key);
  if (found != values.end()) return found->second.get();
  raise(status, {code::internalInconsistency, kSource}, property(report::attribute, key));
  return nullptr;
}
i32 tCalibrationContext::getI32(i32 key, Status& status) const { return valueOf<i32>(*this, key, -1, status); }
double tCalibrationContext::getF64(i32 key, Status& status) const { return valueOf<double>(*this, key, 0.0, status); }
Wide tCalibrationContext::getChannelListString(Status& status) const {
  return valueOf<Wide>(*this, attribute::physicalChannelName, {}, status);
}
void tCalibrationContext::setU32(i32 key, u32 value, Status& status) {
  // Replaces an earlier value of the key, whatever its type was.
  if (!status.isFatal()) values[key] = std::make_unique<tValue<u32>>(value);
}
void tCalibrationContext::setF64(i32 key, double value, Status& status) {
  if (!status.isFatal()) values[key] = std::make_unique<tValue<double>>(value);
}
}  // namespace nQXCAL110
