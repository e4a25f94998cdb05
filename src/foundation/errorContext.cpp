#include "foundation/errorContext.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

void addErrorContextToStatus(Status& status, const Wide& channel) {
  if (status.isNotFatal()) return;
  Status dropped;
  if (!status.getDescription()) status.attachDescription(Description());
  auto* description = dynamic_cast<Description*>(status.getDescription());
  if (!description || description->findMatchingUsageType(report::channel) ||
      description->findMatchingUsageType(report::device)) {
    return;
  }
  item(report::channel, channel)(*description, dropped);
}
