#pragma once
// Changes the sample-clock rate of a running task, by a new divisor of its timebase.
#include "platform/qxvdxfu/experts.h"

namespace nOSTRAX100 {
using namespace nQXMEL200;

class tUpdateRateCommittalStrategy : public iAttributeCommittalStrategy {
 public:
  // The operation takes a divisor and answers whether it is in force.
  void initialize(iTaskFacade& runtime, const Op& changeDivisor, iAttribute* timebaseRate, tAttribute<u32>& divisor,
                  u32 (*round)(f64), Status& status);
  // From now on commits this rate: to what the timebase gives from the smallest divisor on.
  void allowChanges(tAttribute<f64>& rate, u32 smallestDivisor, Status& status);
  u32 commit(iAttribute& rate, Status& status) override;

 private:
  iTaskFacade* runtime = nullptr;
  Op changeDivisor;
  tAttribute<f64>* timebaseRate = nullptr;
  tAttribute<u32>* divisor = nullptr;
  u32 (*round)(f64) = nullptr;
  f64 committedRate = 0, lowest = 0, highest = 0;
};
}  // namespace nOSTRAX100
