#pragma once
// Objects on the kernel side.
#include "platform/qxmdbgu/status.h"

struct tKernelCallRequest {  // 40 bytes
  const void* input;
  u32 inputSize;
  void* reply;
  u32 replyCapacity;  // 3072
  i32* bareCode;
};
class iLib {  // a loaded kernel-side component with one remote object
 public:
  virtual ~iLib() = default;
  virtual void call(const tKernelCallRequest* request, u32 requestSize, void* output, u32 outputSize, u32 function,
                    i32& code) = 0;
  virtual void createObject(std::string_view className, Status&) = 0;
  virtual void releaseObject(Status&) = 0;
};
std::unique_ptr<iLib> libLoad(std::string_view location, Status&);  // any location

using tKernelFunction =
    std::function<void(u32 function, std::span<const std::byte> input, std::span<std::byte> output, Status& status)>;
void registerKernelObject(std::string className, tKernelFunction function);  // called by module/
