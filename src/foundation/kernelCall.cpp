#include "foundation/kernelCall.h"

void callKernel(iLib& library, u32 function, std::span<const std::byte> input, std::span<std::byte> output,
                Status& status) {
  if (status.isFatal()) return;
  std::array<std::byte, 3072> reply{};  // byte 0: a status follows at byte 4
  i32 bareCode = 0;
  const tKernelCallRequest request{input.data(), static_cast<u32>(input.size()), reply.data(), reply.size(), &bareCode};
  library.call(&request, sizeof(request), output.data(), static_cast<u32>(output.size()), function, status.code);
  if (status.isFatal()) return;
  if (reply[0] == std::byte{0}) {
    status.setCode(bareCode, "dedoza proxy",
                   "This is NOT an error in ostrau. See qxmxsl/tStatus2KernelProxyWrapper for information", 363);
    return;
  }
  nQXORB100::tArrayObjectReader reader(std::span<const std::byte>(reply).subspan(4));
  Status sent;
  sent.readExternal(reader, status.code);
  status.merge(sent);
}
