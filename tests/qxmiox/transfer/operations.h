#pragma once
// Control operations in short: "CI 1, DT 1", with the supervisors of the records. Routes are left out.
#include "platform/names.h"

inline void addOperation(std::string& text, std::string_view supervisor, u32 action) {
  static constexpr std::pair<std::string_view, std::string_view> kParts[] = {
      {"ChannelInterface", "CI"}, {"Transfer", "DT"}, {"HWTSP", "DT"}, {"TimingController", "TC"}};
  for (const auto& [part, name] : kParts) {
    if (supervisor.find(part) == supervisor.npos) continue;
    text += (text.empty() ? "" : ", ") + std::string(name) + " ";
    text += action == action::timingArm ? "arm" : std::to_string(action);
    return;
  }
}
