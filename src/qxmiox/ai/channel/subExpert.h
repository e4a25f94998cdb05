#pragma once
// What the parts of an input channel's expert have in common.
#include "platform/qxmdbgu/status.h"

namespace nOSTRAX100 {
struct iPXIe_QV_AIChannelSubExpert {  // settles one group of a channel's settings
  virtual ~iPXIe_QV_AIChannelSubExpert() = default;
  virtual void commit(Status& status) = 0;
};
}  // namespace nOSTRAX100
