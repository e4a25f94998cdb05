/*
 * Answers version queries with the driver's current version and a fixed product name, leaving the
 * output as it was when the incoming code is negative.
 */
#include "qxmior/device/networkVersion.h"

#include "foundation/version.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
void tNetworkVersion::queryVersion1(u32& version, i32& code) {
  if (code >= 0) version = getCurrentVersion(code).value;
}
void tNetworkVersion::getProductString(std::string& product, i32& code) {
  if (code >= 0) product = "QX-Vand";
}

static const auto registration = registered<tNetworkVersion>("nOSTRA100::tNetworkVersion");
}  // namespace nOSTRA100
