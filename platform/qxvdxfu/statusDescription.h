#pragma once
// The task library's own description of an error: texts under usage numbers.
#include "platform/qxmdbgu/description.h"

namespace nQXMSTS100 {
struct tGenericStatusDescription : nQXMDBG100::tStatus2Description {
  const std::vector<std::pair<u32, u32>>& getUsageAndDataTypeVector() const { return usages; }
  void set(u32 usage, const Wide& text, Status&);

 private:
  std::vector<std::pair<u32, u32>> usages;
};
}  // namespace nQXMSTS100
