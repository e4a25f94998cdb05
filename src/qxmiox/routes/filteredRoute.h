#pragma once
// Routes through the chip's digital filters.
#include "qxmiox/filterLine.h"
#include "qxmiox/routes/routeExpert.h"

namespace nOSTRAX100 {
// A filtered signal runs over a line inside the chip, unless its terminal has a filter. Notes both ends of the line and
// returns the terminal group that the route must pass through; empty, with nothing noted, for the direct route.
std::string planFilteredRoute(tFilterLine& line, const Wide& source, const Wide& destination,
                              const tRouteContext& context, Status& status);
void registerFilterLine(tFilterLine& line, tMIOAttributeMap& map, Status& status);
}  // namespace nOSTRAX100
