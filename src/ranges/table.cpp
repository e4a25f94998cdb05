#include "ranges/table.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

using namespace nQXMEL200;
using namespace ranges;

namespace {
template <class T, class S>
void writeDefault(tAttribute<T, S>& attribute, const auto& initial, Status& status) {
  attribute.defaultValue = initial;  // in place: texts allocate for the values themselves and no more
  attribute.initializeValues(attribute.defaultValue, status);
}

template <class T, class S>
void writeGuardedDefault(tAttribute<T, S>& attribute, const auto& initial, Status& status) {
  tAttributeObservable<T, S> before(attribute);
  writeDefault(attribute, initial, status);
  if (attribute.observer) attribute.observer->attributeChanged(before, attribute, status);
  if (status.isFatal()) attribute = before;
}

template <class T>
void initialize(iAttribute& found, const tRow& row, const tContent<T>& content, Status& status) {
  auto* attribute = dynamic_cast<typename tAttributeOf<T>::type*>(&found);
  if (!attribute) return raise(status, {code::wrongClass}, property(report::attribute, row.id));
  row.isGuarded ? writeGuardedDefault(*attribute, content.initial, status)
                : writeDefault(*attribute, content.initial, status);
  if (status.isFatal()) return;
  std::visit(
      [&](const auto& valid) {
        if constexpr (requires { tRangeFactory::getRangeInstancePtr(valid, status); }) {
          attribute->rangeRecord = &valid;
          attribute->range = tRangeFactory::getRangeInstancePtr(valid, status);
        }
      },
      content.valid);
}

void initialize(iAttributeProvider& attributes, const tRow& row, Status& status) {
  if (status.isFatal()) return;
  iAttribute* found = attributes.getAttribute(row.id, status);
  if (!found || status.isFatal()) return;
  std::visit([&](const auto& content) { initialize(*found, row, content, status); }, row.content);
}
}  // namespace

void tRangeTable::operator()(iAttributeProvider& attributes, Status& status) const {
  for (const std::span<const tRow>& run : runs) {
    for (const tRow& row : run) initialize(attributes, row, status);
  }
}

void initStringAttribute(iAttributeProvider& attributes, i32 id, const char16_t* initial, Status& status) {
  initialize(attributes, {id, initial}, status);
}
