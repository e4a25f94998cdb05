#pragma once
#include "platform/qxmdbgu/status.h"

// Names the channel in an error that names neither a channel nor a device yet.
void addErrorContextToStatus(Status& status, const Wide& channel);
