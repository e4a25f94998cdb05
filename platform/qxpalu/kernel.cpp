#include "platform/qxpalu/kernel.h"

#include <algorithm>

#include "platform/names.h"

namespace {
constexpr std::size_t statusOffset = 4;  // of the serialized status in a reply; byte 0 tells that there is one

struct tKernelObjects {
  std::mutex guard;
  std::map<std::string, tKernelFunction, std::less<>> byClass;
};
tKernelObjects& kernelObjects() {
  static tKernelObjects& all = *new tKernelObjects;
  return all;
}

class tLib : public iLib {
 public:
  void call(const tKernelCallRequest* request, u32, void* output, u32 outputSize, u32 function, i32& code) override {
    if (code < 0) return;
    if (!object) {
      code = code::internalInconsistency;
      return;
    }
    Status status;
    object(function, {static_cast<const std::byte*>(request->input), request->inputSize},
           {static_cast<std::byte*>(output), outputSize}, status);
    if (status.code != 0) answer(status, *request);
  }
  void createObject(std::string_view className, Status& status) override {
    if (status.isFatal()) return;
    std::lock_guard lock(kernelObjects().guard);
    const auto found = kernelObjects().byClass.find(className);
    if (found == kernelObjects().byClass.end()) {
      status.mergeCode(code::notFound);
      return;
    }
    object = found->second;
  }
  void releaseObject(Status&) override { object = nullptr; }

 private:
  static void answer(const Status& status, const tKernelCallRequest& request) {
    std::vector<std::byte> bytes;
    nQXORB100::tArrayObjectWriter writer(bytes);
    i32 streamCode = 0;
    status.writeExternal(writer, streamCode);
    if (status.getComponent().empty() || bytes.size() + statusOffset > request.replyCapacity) {
      *request.bareCode = status.code;
      return;
    }
    auto* reply = static_cast<std::byte*>(request.reply);
    reply[0] = std::byte{1};
    std::copy(bytes.begin(), bytes.end(), reply + statusOffset);
  }
  tKernelFunction object;
};
}  // namespace

std::unique_ptr<iLib> libLoad(std::string_view, Status& status) {
  return status.isFatal() ? nullptr : std::make_unique<tLib>();
}
void registerKernelObject(std::string className, tKernelFunction function) {
  std::lock_guard lock(kernelObjects().guard);
  kernelObjects().byClass[std::move(className)] = std::move(function);
}
