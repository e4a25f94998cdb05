// Sessions in which nothing was adjusted, with every model.
#include "qxmior/cal/calibrationBlob.h"
#include "tests/families/session.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
// Runs sessions of external calibration in which no constant is adjusted, and compares the
// module's memory before and after. Most tests go through the list of capabilities, skip models
// without external calibration and make a new module and manager for each of the others. The tests
// cover cancelling, changes made to the memory during a session, erased constants, a manager that
// moves to another module, and a manager that has no module yet.
struct tAnySession : tSessionTest {
  using tSessionTest::tSessionTest;
  // GoogleTest leaves this pure virtual. The empty body allows the fixture to be made as a plain
  // object within a loop, once for each model.
  void TestBody() override {}
};

TEST(Sessions, CanBeCancelledAtOnce) {
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    if (!caps->calibration.external) continue;
    tAnySession session(caps->model);
    const auto before = session.device->memory.bytes;
    EXPECT_EQ(session.open(), 0) << caps->model;
    EXPECT_EQ(session.close(session.discard), 0) << caps->model;
    // Compared outside of the macro, as EXPECT_EQ would print both memories when they differ.
    EXPECT_TRUE(session.device->memory.bytes == before) << caps->model;
    // Opening again works only if the cancelled session has been released.
    EXPECT_EQ(session.open(), 0) << caps->model;
    EXPECT_EQ(session.close(), 0) << caps->model;
  }
}

TEST(Sessions, WithoutAnAdjustmentKeepWhatAProgramHasStoredMeanwhile) {
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    if (!caps->calibration.external) continue;
    tAnySession session(caps->model);
    const u32 constant = session.device->memory.area(value::externalCalibrationArea).address + 28;
    EXPECT_EQ(session.open(), 0) << caps->model;
    // Flips the lowest bit of one byte in the external area while the session is open, and keeps
    // the new value. A session that wrote back what it read when it was opened would undo the
    // change.
    const std::byte stored = session.device->memory.bytes[constant] ^= std::byte{1};
    EXPECT_EQ(session.close(), 0) << caps->model;
    EXPECT_EQ(session.device->memory.bytes[constant], stored) << caps->model;
  }
}

TEST(Sessions, WithoutAnAdjustmentDontHideThatAModuleWasErased) {
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    // These three models don't give the single code expected below and are left out.
    const bool keepsSingleConstants = std::ranges::any_of(std::array{"PXIe-R812", "PXIe-R826", "PXIe-R869"},
                                                          [&](const char* model) { return caps->model == model; });
    if (!caps->calibration.external || keepsSingleConstants) continue;
    tAnySession session(caps->model);
    eraseConstants(*session.device);
    writeCalBlob(session.device->getGUID(), {}, {}, session.status);
    // The second round shows that the first session hasn't covered up the loss, for instance by
    // storing the replaced constants as if they were real.
    for (i32 attempt = 0; attempt < 2; ++attempt) {
      // The initializers run from left to right, so the session is opened before it is closed.
      // Models may report at either call; the larger code is the report when the other call gives
      // 0.
      const i32 opened = session.open(), closed = session.close();
      EXPECT_EQ(std::max(opened, closed), code::coefficientReplaced) << caps->model << " " << attempt;
    }
  }
}

TEST(Sessions, EndWhenTheirManagerIsGivenAnotherModule) {
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    if (!caps->calibration.external) continue;
    SCOPED_TRACE(caps->model);
    tAnySession session(caps->model);
    tDevice other(caps->model, u"Dev2");
    const auto getAccessory = [&] {
      return interfaceOf<nQXCAL110::iCalibrationAccessoryManager>(*session.manager, session.status);
    };
    const auto before = session.device->memory.bytes;
    // Null for models whose manager has no accessories, which is why the comparison below lets
    // null pass.
    const auto* accessory = getAccessory();
    EXPECT_EQ(session.open(), 0);
    // Initializing with another channel ends the open session. The accessory manager is a new
    // object afterwards, so the old pointer is compared but not used, and the old session can't be
    // closed any more.
    session.manager->initialize(other.channel, session.status);
    EXPECT_TRUE(!accessory || getAccessory() != accessory);
    EXPECT_EQ(session.close(), code::wrongSession);
    EXPECT_EQ(session.open(), 0);
    EXPECT_EQ(session.close(), 0);
    // The second session ran on the other module, whose external date is now that of the clock.
    // The first module's memory has to be as it was before either session.
    EXPECT_EQ(session.manager->getCalibrationDate(1, session.status).seconds, session.clock.getTime().seconds);
    EXPECT_TRUE(session.device->memory.bytes == before);
  }
}

TEST(CalibrationManagers, ALostCalibrationFromOutsideReplacesNoOther) {
  for (const char* model : {"PXIe-R571", "PXIe-R572", "PXIe-R573", "PXIe-R574", "PXIe-R812", "PXIe-R826"}) {
    SCOPED_TRACE(model);
    tAnySession session(model);
    // Just the external area is erased; the constants of the self-calibration stay and are what
    // must not be overwritten.
    eraseConstants(*session.device, {value::externalCalibrationArea});
    writeCalBlob(session.device->getGUID(), {}, {}, session.status);
    const u32 place = session.device->memory.area(value::externalCalibrationArea).address + 18;
    // One byte of the erased area is set by hand, so the snapshot has to be taken after it. In
    // both states resetSelfCalibration must refuse to take over the external constants and leave
    // the memory alone.
    for (const std::byte written : {std::byte{0xFF}, std::byte{}}) {  // not since, or the clock and a date alone
      session.device->memory.bytes[place] = written;
      const auto before = session.device->memory.bytes;
      Status own;
      session.manager->resetSelfCalibration(own);
      EXPECT_EQ(own.code, code::internalInconsistency);
      EXPECT_TRUE(session.device->memory.bytes == before);
    }
  }
}

TEST(CalibrationManagers, RefuseEverythingBeforeTheyKnowTheirModule) {
  using namespace nQXCAL110;
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    if (!caps->calibration.external) continue;
    SCOPED_TRACE(caps->model);
    Status status;
    // Created but not initialized, so the manager has no module and no capabilities yet.
    const auto manager = createAs<iCalibrationManager>(caps->calibration.manager, status);
    EXPECT_EQ(interfaceOf<iCalibrationAccessoryManager>(*manager, status), nullptr);
    EXPECT_TRUE(status.code == 0 || status.code == code::notFound);
    tDevice silent(caps->model);
    u32 handle = 0;
    // The initialize at the end has to stay last: in the first round the other calls then meet a
    // manager that was never initialized, in the second one whose initialization failed. A manager
    // without the strategy interface counts as refusing, since the lambda itself merges
    // notSupported.
    const std::function<void(Status&)> uses[] = {
        [&](Status& own) { manager->openExternalCalSession(u"ext", handle, own); },
        [&](Status& own) { manager->closeExternalCalSession(closeAction::store, handle, own); },
        [&](Status& own) { manager->getCalibrationDate(1, own); },
        [&](Status& own) { manager->getCalibrationTemperature(1, own); },
        [&](Status& own) { manager->changeExternalCalPassword(u"ext", u"new", own); },
        [&](Status& own) { manager->getCalibrationInfoString(own); },
        [&](Status& own) { manager->setCalibrationInfoString(u"text", own); },
        [&](Status& own) { manager->selfCalibrate(own); },
        [&](Status& own) { manager->getExternalCalibrationInterval(own); },
        [&](Status& own) { manager->resetSelfCalibration(own); },
        [&](Status& own) {
          tCalibrationContext context;
          std::unique_ptr<nQXAVL100::iValue> points;
          auto* strategy = dynamic_cast<iCalibrationDataPointStrategy*>(manager.get());
          strategy ? strategy->getCalibrationDataPoints(context, points, own) : void(own.mergeCode(code::notSupported));
        },
        [&](Status& own) {  // the second round is with a module that didn't answer
          silent->fail(kDriverCmdGetProductID, -123);
          manager->initialize(silent.channel, own);
        }};
    for (const u32 round : {1, 2}) {
      for (const auto& use : uses) {
        // A status of its own for each call, so that one refusal can't pass for the next. The
        // difference of the pointers is the index of the call that failed.
        Status own;
        use(own);
        EXPECT_TRUE(own.isFatal()) << round << " " << &use - uses;
      }
    }
  }
}
}  // namespace
}  // namespace nOSTRA100
