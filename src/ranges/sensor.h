#pragma once
// Ranges that a sensor or a terminal block gives to its channel. The channel names the class, the host creates it;
// "ARI" in such a name stands for attribute range initializer.
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/experts.h"
#include "ranges/table.h"

template <const tRangeTable& table>
struct tSensorRanges : nQXMEL200::iAttributeRangeInitializer {
  void initializeRanges(nQXMEL200::iAttributeProvider& attributes, Status& status) override {
    table(attributes, status);
  }
};
