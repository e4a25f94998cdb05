#pragma once
// What a log line starts with: the place that writes it.
#include "platform/qxmdbgu/errors.h"

inline std::string logPrefix(const std::source_location& place = std::source_location::current()) {
  return std::string(sourceName(place.file_name())) + " " + std::to_string(place.line()) + " - ";
}
