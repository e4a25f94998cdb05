// Its classes stand between two static objects that tell when they come and go. The callback fails in the stage that
// the environment names.
#include <cstdlib>

#include "foundation/packageEntry.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxpalu/log.h"

struct tCommon : virtual Object {};  // the test program has one, too

namespace {
void tell(const char* what) { _palLogEvent("refusing", "", 40, what, "%s", ""); }

struct tWitness {
  tWitness(const char* comes, const char* goes) : goes(goes) { tell(comes); }
  ~tWitness() { tell(goes); }
  const char* goes;
};
struct tGuest : virtual Object {};

const tWitness first("first comes", "first goes");
const nQXORB100::tClassImplementation registrations[] = {registered<tGuest>("test::tGuest"),
                                                         registered<tCommon>("test::tCommon")};
const tWitness second("second comes", "second goes");
}  // namespace

i32 moduleCallback(u32 stage) {
  tell(("stage " + std::to_string(stage)).c_str());
  const char* refused = std::getenv("REFUSED_STAGE");
  return refused && refused == std::to_string(stage) ? -1 : 0;
}
