#pragma once
#include "platform/qxmdbgu/status.h"

inline std::string describe(Status& status) {  // code and report items in their order; "| " for a new line
  Status dropped;
  Wide text;
  if (auto* description = status.getDescription()) description->toString(text, dropped);
  std::string all = std::to_string(status.code);
  for (size_t i = 0; i < text.size(); ++i) {
    const bool isEmptyLine = text[i] == u'\n' && i && text[i - 1] == u'\n';
    if (i == 0 || text[i - 1] == u'\n') all += isEmptyLine ? " |" : " ";
    if (text[i] != u'\n') all += static_cast<char>(text[i]);
  }
  return all;
}
