#pragma once
// The error for an attribute that a device does not have.
#include "foundation/reportItems.h"

inline void refuseAttribute(u32 id, const Guid& device, Status& status,
                            const std::source_location& place = std::source_location::current()) {
  raise(status, {code::attributeNotSupported, sourceName(place.file_name()), place.line()},
        item(report::device, device), property(report::attribute, static_cast<i32>(id)));
}
