#include "foundation/hostName.h"

#include "foundation/text.h"
#include "platform/os/system.h"

bool isLoopbackHost(std::string_view host, tStatusProxy status) { return isLoopbackHost(widenString(host), status); }

bool isLoopbackHost(std::u16string_view host, tStatusProxy status) {
  return status.isNotFatal() &&
         (host.empty() || host == u"127.0.0.1" || host == u"localhost" || host == widenString(os::hostName()));
}
