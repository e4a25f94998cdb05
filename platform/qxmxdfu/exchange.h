#pragma once
// Commands with typed blocks.
#include "platform/qxmxdfu/driverProxy.h"

// Sends plain numbers and reads the reply as the types in Out.
template <class... Out, class Send, class... In>
std::tuple<Out...> exchange(Send&& send, Status& status, const In&... in) {
  nQXMRL100::tFixedSizeControlParameterBlock input((0u + ... + sizeof(In))), output((0u + ... + sizeof(Out)));
  (write(input, in, status.code), ...);
  send(sizeof...(In) ? &input : nullptr, sizeof...(Out) ? &output : nullptr, status);
  std::tuple<Out...> reply;
  std::apply([&](auto&... value) { (read(output, value, status.code), ...); }, reply);
  return reply;
}
template <class... Out, class... In>
auto send(nQXMRL120::tDriverProxy& channel, u32 command, Status& status, const In&... in) {
  return exchange<Out...>([&](Block* i, Block* o, Status& s) { channel.control(command, i, o, s); }, status, in...);
}
