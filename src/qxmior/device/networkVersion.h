#pragma once
// Tells the remote-call layer which version of which driver runs here.
#include "platform/qxorbu/stream.h"

namespace nOSTRA100 {
class tNetworkVersion : public virtual nQXMXRPCServer100::iNetworkVersion {
 public:
  void queryVersion1(u32& version, i32& code) override;
  void queryVersion2(u32& version, i32& code) override { queryVersion1(version, code); }
  void getProductString(std::string& product, i32& code) override;
};
}  // namespace nOSTRA100
