#pragma once
// The life of a module in its slot: it is found, updated, used, calibrated, gets its accessory and goes.
#include "host/models.h"

// What it did, in a few words. Whatever goes wrong ends it by an error or an exception.
std::string useModel(const tModelUse& use, Status& status);
