#pragma once
// Conditions that the module reports for each channel. A condition has a flag, which asks the module, and a list with
// the names of the channels concerned, which can only be read after it.
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
inline bool isBitSet(u32 answer, u32 channel) { return channel < 32 && answer >> channel & 1; }

struct tCondition {
  i32 flag = 0, list = 0;          // attribute ids; without a flag every read of the list asks
  u32 message = 805;               // to the supervisor of the family's record
  bool sendsID = true;             // one message serves several conditions
  bool hasWordPerChannel = false;  // in the answer, whose first word tells of all channels
  bool isReadOnce = false;         // reading the list empties it
  bool outlivesError = false;      // the list stays readable when a later query fails
  bool keepsNames = false;         // the list stays as it is while no channel of the task is concerned
  bool (*isFlagged)(u32 answer, u32 channel) = isBitSet;
  i32 reasons = 0;  // a second list, with a text for each name; 0: there is none
  Wide (*getReason)(u32 answer, u32 channel) = nullptr;
};

class tFlaggedChannels : public iAttributeRetrievalStrategy {
 public:
  explicit tFlaggedChannels(std::span<const tCondition> conditions) { add(conditions); }
  void add(std::span<const tCondition> conditions);  // before their attributes are registered

  void registerAttributes(tMIOAttributeMap& map, Status& status);
  void bind(iTaskFacade& context, u32 recordID, iPXIe_QVScanlist& scanlist);
  void retrieve(iAttribute& attribute, Status& status) override;

 protected:
  // A family may refuse a query, or take channels out of its answer.
  virtual void checkQuery(const tCondition&, Status&) {}
  virtual u32 filterAnswer(const tCondition&, u32 answer) { return answer; }

 private:
  struct tEntry {
    explicit tEntry(const tCondition& condition)
        : condition(condition), flag(condition.flag), list(condition.list), reasons(condition.reasons) {}
    const tCondition& condition;
    tAttribute<u32> flag;
    tAttribute<std::vector<Name>> list, reasons;
    bool isRead = false;
  };
  void query(tEntry& entry, Status& status);

  std::vector<std::unique_ptr<tEntry>> entries;  // attributes stay where they are
  iTaskFacade* context = nullptr;
  u32 recordID = 0xFFFFFFFF;
  iPXIe_QVScanlist* scanlist = nullptr;
};
}  // namespace nOSTRAX100
