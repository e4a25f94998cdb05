#pragma once
// Sets attributes of an internal measurement task as its user would.
#include "platform/qxvdxfu/task.h"

namespace nQXMSAI100 {  // T: f64, i32, u32, u64 or Name
template <class T>      // without channels: all of the task
void setChannelAttribute(tTask& task, i32 id, const T& value, Status& status, const std::vector<Name>& channels = {});
template <class T>
void setTimingAttribute(tTask& task, i32 id, const T& value, Status& status);
void setReadTimeout(tTask& task, f64 seconds, Status& status);
}  // namespace nQXMSAI100
