#pragma once
// Lines of the chip that filter digital triggers and clocks.
#include "platform/qxmru2u/routing.h"
#include "platform/qxvdxfu/experts.h"

namespace nQXTOLK3RLP100 {
struct tTOLK3Caps;
}
namespace nQXTOLK3X100 {
using Adder = nQXMEL200::iItemAdder<Op>;

struct tTriggerFilterLineManagerParameter {
  const nQXTOLK3RLP100::tTOLK3Caps* chip = nullptr;
  Guid device;
  Object* owner = nullptr;
  nQXMRU220::iTerminalUtilities* terminals = nullptr;
  u32 one = 1, zero[3] = {};
  std::string name;
};
struct tTriggerFilterLineSpecification {
  const nQXMEL200::iAttribute *source = nullptr, *enable = nullptr, *secondEnable = nullptr, *value1 = nullptr,
                              *value2 = nullptr, *value3 = nullptr, *none = nullptr;
  Guid sourceDevice;
  u32 sourceTerminal = 0xFFFFFFFF;
  Guid destinationDevice;
  u32 destinationTerminal = 0xFFFFFFFF;
  u32 line = 0;
};
struct iFilterLineManager {
  virtual ~iFilterLineManager() = default;
  virtual void program(const tTriggerFilterLineSpecification&, Status&) = 0;
  virtual void release(u32 line, Status&) = 0;
  virtual void finish(Status&) = 0;
  virtual u32 allocateLine(Status&) = 0;
  virtual void addCommitControlOperations(Adder&, Status&) = 0;
  virtual void addUncommitControlOperations(Adder&, Status&) = 0;
};
struct tFilterLineManagerFactory {  // a model without trigger filters gets no manager
  static iFilterLineManager* createFilterLineManager(const tTriggerFilterLineManagerParameter&, Status&);
  static void destroyFilterLineManager(iFilterLineManager*&, Status&);
};
}  // namespace nQXTOLK3X100
