/*
 * Puts the timing expert on top of a clock bench, so that a test can set attributes, commit and
 * read back the record meant for the controller.
 */
#pragma once
// The sample-level timing expert of a module, with the attribute ranges of the PXIe-R812.
#include "families/vondra/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "tests/qxmiox/timing/fixture.h"

struct tSampleLevelBench : tClockBench {
  tTestDevice device;
  std::unique_ptr<iPXIe_QVTimingExpert> expert =
      createAs<iPXIe_QVTimingExpert>("nOSTRAX100::tPXIe_QV_AISampleLevelTimingExpert", status);

  explicit tSampleLevelBench(std::string_view model = "PXIe-R812", bool isSimulated = false)
      : tClockBench(model, isSimulated), device(model) {
    expert->initialize(&task, configuration, *terminals, module->getGUID(), caps, status);
    initVondraTimingAttributeRanges(*expert->getAttributeProvider(), status);
    EXPECT_EQ(status.code, 0);
    set(attribute::sampleTimingType, value::sampleClock);
  }
  iAttribute* find(i32 id) override { return expert->getAttributeByID(id, status); }

  // Returns a status of its own, so an expected failure stays out of the bench's status. Desired
  // values are restored first, or the commit would start from coerced ones.
  Status commit() {
    Status own;
    expert->getAttributeProvider()->restoreDesired(own);  // as its device does
    expert->commit(device, device, own);
    return own;
  }
  // Needs a successful commit before it, as the result of find is dereferenced unchecked.
  const nOSTRA100::tInputTimingControllerSettings& getRecord() {
    return *task.find<nOSTRA100::tInputTimingControllerSettings>(expert->getTimingControllerID(status));
  }
  using tAdd = void (iPXIe_QVTimingExpert::*)(iItemAdder<Op>&, Status&);
  // Keeps the operations in the order they were added.
  std::vector<Op> operations(tAdd add) {
    tOperations list;
    (expert.get()->*add)(list, status);
    return list.all;
  }
};
