#pragma once
// Names the channel in an error that names neither a channel nor a device yet.
#include "platform/qxmdbgu/status.h"

void addErrorContextToStatus(Status& status, const Wide& channel);
