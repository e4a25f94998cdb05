#pragma once
// A private runtime with one supervisor, for services that talk to a device outside of any task.
#include "platform/qxmxdfu/exchange.h"
#include "platform/qxmxdfu/runtime.h"

class RuntimeSession {
 public:
  RuntimeSession() = default;
  RuntimeSession(const RuntimeSession&) = delete;
  ~RuntimeSession();

  // Gives the record its id. An open session is closed first. An empty host is this computer.
  void open(std::string_view host, nQXMRL100::iPrimitiveSettings& record, std::string_view supervisorClass,
            const nQXMRL100::tEnvironmentID& environment, Status& status);
  void update(nQXMRL100::iPrimitiveSettings& record, const nQXMRL100::tEnvironmentID& environment, Status& status);
  void program(Status& status);    // messages need it. A module that was plugged in anew gets its supervisor anew
  void start(Status& status);      // for supervisors that read from the module on their own
  void unprogram(Status& status);  // these two run on an errored status, too
  void close(Status& status);
  bool isOpen() const { return runtime != nullptr; }
  i32 getState(Status& status) const;  // of namespace runtimeState; notReserved without a session

  void control(u32 message, Block* input, Block* output, Status& status);  // notFound without a session
  template <class... Out, class... In>
  std::tuple<Out...> call(u32 message, Status& status, const In&... in) {  // the types give the sizes of both blocks
    return exchange<Out...>([&](Block* i, Block* o, Status& s) { control(message, i, o, s); }, status, in...);
  }
  template <class... In>
  void callInto(std::span<std::byte> reply, u32 message, Status& status, const In&... in) {
    nQXMRL100::tFixedSizeControlParameterBlock output(reply.data(), static_cast<u32>(reply.size()));
    exchange<>([&](Block* i, Block*, Status& s) { control(message, i, &output, s); }, status, in...);
  }

 private:
  void change(nQXMRL100::iPrimitiveSettings& record, auto&& add, Status& status);

  nQXMRL110::iRuntime* runtime = nullptr;
  u32 id = 0xFFFFFFFF;
};
