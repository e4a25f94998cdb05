#pragma once
// Sets and reads attributes of an internal measurement task as its user would.
#include "platform/qxvdxfu/task.h"

namespace nQXMSAI100 {  // T: f64, i32, u32, u64 or Name; to read also std::vector<f64>
template <class T>      // without channels: all of the task
void setChannelAttribute(tTask& task, i32 id, const T& value, Status& status, const std::vector<Name>& channels = {});
template <class T>
void setTimingAttribute(tTask& task, i32 id, const T& value, Status& status);

// The value in force. Channels or devices that differ are an error; after one the result is T().
template <class T>
T getChannelAttribute(tTask& task, i32 id, Status& status, const std::vector<Name>& channels = {});
template <class T>
T getTimingAttribute(tTask& task, i32 id, Status& status);

void setReadTimeout(tTask& task, f64 seconds, Status& status);
void setWriteTimeout(tTask& task, f64 seconds, Status& status);

// Of several devices in one task, the master of the trigger knows the attributes of triggers and their filters; that of
// the clock knows the others.
bool isTriggerMasterTimingAttribute(i32 id);
}  // namespace nQXMSAI100
