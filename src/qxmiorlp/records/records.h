#pragma once
// The record of each model. Families have a file each, which holds the record of its first model and what the others
// change in it.
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRALP100 {
extern const tDeviceCaps kR812, kR814, kR815, kR816, kR817, kR821, kR826, kR838, kR845, kR846, kR853, kR857, kR869,
    kR872, kR571, kR572, kR573, kR574, kR594, kR595, kR904;
}
