#pragma once
// Ties the reference of the converters to ground and back while a task is committed, if the channels allow it.
#include <optional>

#include "platform/qxvdxfu/experts.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tGroundDACReferenceCommittalStrategy : public iAttributeCommittalStrategy {
 public:
  void bind(iTaskFacade& store, u32 converterRecordID) { context = &store, recordID = converterRecordID; }
  void allow(u32 value) { isAllowed = value; }
  void check(u32 wanted, const tError& place, Status& status) const;
  u32 commit(iAttribute& attribute, Status& status) override;

 private:
  iTaskFacade* context = nullptr;
  u32 recordID = 0xFFFFFFFF, isAllowed = 0;
  std::optional<u32> committed;
};
}  // namespace nOSTRAX100
