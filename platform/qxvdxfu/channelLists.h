#pragma once
// Texts that name channels.
#include "platform/qxmdbgu/status.h"

namespace nQXMSAI100 {
// "Dev1/ai0:3, Dev1/ai7" appends five names. Blanks around names go, "ai3:0" counts down.
void parseColonSyntaxStringToVectorW(const Wide&, std::vector<Wide>&, Status&);
void cpVectorToStringWc(const std::vector<Wide>&, Wide&, Status&);  // joined with ","
// Numbers that count up under one prefix become "Dev1/ai0:3".
void combineChannelListUsingRangeSyntaxW(Wide&, Status&);
// Splits at the first "/"; without one all is device.
void parseNameToComponentsW(const Wide& name, Wide& device, Wide& channel, Status&);
}  // namespace nQXMSAI100
