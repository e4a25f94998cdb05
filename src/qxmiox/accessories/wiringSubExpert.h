#pragma once
// The names that are printed on an accessory for the terminals of one channel.
#include "qxmiorlp/accessoryCatalogue.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tAccWiringSubExpert : public virtual Object {
 public:
  virtual void initialize(iTaskFacade* context, const nOSTRALP100::tDeviceCaps& moduleCaps,
                          const nOSTRALP100::tAccessory& connected, iPXIe_QV_AIChannelExpertAccessor& moduleChannel,
                          Status& status);
  // Looks all names up. The terminals are those that the channel measures between.
  virtual void configureTerminals(u32 positive, u32 negative, bool isExcitedByVoltage, Status& status);
  iAttribute* getAttribute(i32 id);  // unknown: null

 protected:
  template <class T>
  static void add(std::map<i32, tAttribute<T>>& attributes, i32 id, iTaskFacade* context, Status& status) {
    auto& attribute = attributes.try_emplace(id, id).first->second;
    attribute.owner = context;
    attribute.initializeValues({}, status);
  }
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  const nOSTRALP100::tAccessory* accessory = nullptr;
  iPXIe_QV_AIChannelExpertAccessor* channel = nullptr;
  std::map<i32, tAttribute<Name>> texts;
  std::map<i32, tAttribute<std::vector<Name>>> lists;
};

bool isWiringAttribute(i32 id);
}  // namespace nOSTRAX100
