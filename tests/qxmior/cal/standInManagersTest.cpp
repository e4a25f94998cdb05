// Calibration managers of simulated devices and of devices on other hosts.
#include "qxmior/cal/baseCalibrationManager.h"
#include "qxmior/cal/managers/remotingCalibrationManager.h"
#include "tests/platform/module/fixture.h"

namespace {
using namespace nOSTRA100;
using nQXAVL100::tValue;
using tContext = nQXCAL110::tCalibrationContext;

// Tests two managers that stand in for the real one. The simulated manager keeps a session, checks
// passwords and accepts the calibration steps without any measurement. The remoting manager passes
// its requests to a manager class on the device's host, played here by a registered class with
// known answers. Because that class is created by its name, the test talks to it through global
// variables.
void set(tContext& context, i32 key, i32 value) { context.values[key] = std::make_unique<tValue<i32>>(value); }

struct tSimulated : testing::Test {
  tPlugged module{"PXIe-R821"};
  Status status;
  std::unique_ptr<nQXCAL110::iCalibrationManager> manager =
      createAs<nQXCAL110::iCalibrationManager>("nOSTRA100::tSimulatedCalibrationManager", status);
  u32 handle = 0;
  // The manager is created by name in the member initializer above and gets its module here, so
  // each test starts with an initialized manager and no session.
  tSimulated() {
    nQXMRL120::tDriverProxy driver(module->getGUID(), status);
    manager->initialize(driver, status);
  }
  // Takes the handle by reference, as a successful close sets it to 0. Its own status keeps
  // expected refusals out of the one that the tests check.
  i32 close(u32& given) {
    Status own;
    manager->closeExternalCalSession(0, given, own);
    return own.code;
  }
};

TEST_F(tSimulated, HasOneSession) {
  EXPECT_EQ(close(handle), code::wrongSession);  // 0 is no session
  manager->openExternalCalSession(u"any", handle, status);
  EXPECT_EQ(status.code, 0);
  EXPECT_NE(handle, 0u);
  // The second attempt has its own status and handle, so the refusal leaves the open session
  // usable.
  Status second;
  u32 other = 0;
  manager->openExternalCalSession(u"any", other, second);
  EXPECT_EQ(second.code, code::sessionAlreadyOpen);
  // A handle that differs by one is refused and doesn't end the session: the right one still
  // closes it afterwards.
  other = handle + 1;
  EXPECT_EQ(close(other), code::wrongSession);
  EXPECT_EQ(close(handle), 0);
  EXPECT_EQ(handle, 0u);
  EXPECT_EQ(close(handle), code::wrongSession);

  // Five characters are the longest password accepted here; the sixth gives passwordTooLong.
  manager->changeExternalCalPassword(u"", u"12345", status);
  EXPECT_EQ(status.code, 0);
  manager->changeExternalCalPassword(u"", u"123456", status);
  EXPECT_EQ(status.code, code::passwordTooLong);
}

TEST_F(tSimulated, TakesTheStepsOfTheRealOne) {
  auto* collector = interfaceOf<nQXCAL110::iCalibrationDataCollector>(*manager, status);
  auto* strategy = interfaceOf<nQXCAL110::iCalibrationDataPointStrategy>(*manager, status);
  ASSERT_TRUE(collector && strategy);
  constexpr i32 adjust = calibrationProcedure::adjust, record = calibrationProcedure::recordTemperature;
  // A step is judged together with its procedure: adjustOrlin is refused for adjust but accepted
  // for recordTemperature, and the unknown procedure 7 is refused even for a step that is
  // supported.
  const struct {
    i32 step, procedure, code;
  } cases[] = {{calibrationStep::adjustHalvek, adjust, 0},
               {calibrationStep::adjustOrlin, adjust, code::calibrationNotSupported},
               {calibrationStep::adjustOrlin, record, 0},
               {calibrationStep::adjustHalvek, 7, code::calibrationNotSupported}};
  for (const auto& test : cases) {
    tContext context;
    set(context, calibrationKey::step, test.step);
    set(context, calibrationKey::procedure, test.procedure);
    Status own;
    collector->adjustCalibrationStep(context, own);
    EXPECT_EQ(own.code, test.code) << test.step << " " << test.procedure;
  }
  // An empty context, with neither step nor procedure, is an inconsistency and not an unsupported
  // step.
  tContext context;
  Status missing;
  collector->adjustCalibrationStep(context, missing);
  EXPECT_EQ(missing.code, code::internalInconsistency);

  // Filled with an integer beforehand to show that the strategy replaces what it is given. The
  // step alone is enough for it, and the answer is a single point at 0.
  std::unique_ptr<nQXAVL100::iValue> points = std::make_unique<tValue<i32>>(1);
  set(context, calibrationKey::step, calibrationStep::adjustHalvek);
  strategy->getCalibrationDataPoints(context, points, status);
  ASSERT_EQ(status.code, 0);
  EXPECT_EQ(std::get<std::vector<f64>>(points->getData()), std::vector<f64>{0});
}

// Settings of the manager below and the text it was sent. The test never holds that object, so
// these are its only way to steer it and look into it.
u32 maximumLength = 5;
i32 selfCalibrationCode = 0;
Wide information;
class tElsewhere : public tPXIe_QVBaseCalibrationManager {  // the manager on the device's host
 public:
  // Both parts need more than 32 bits, so a cut or swapped half would show. The selector is added
  // to prove that it arrives too: 1 gives 0x100000003 seconds.
  tPALTime getCalibrationDate(u32 selector, Status&) override {
    return {.fraction = 0x123456789ABCDEF0, .seconds = 0x100000002 + selector};
  }
  f64 getCalibrationTemperature(u32 selector, Status&) override { return 25.5 + selector; }
  Wide getCalibrationInfoString(Status&) override { return information; }
  void setCalibrationInfoString(const Wide& text, Status&) override { information = text; }
  u32 getCalibrationInfoStringMaxLength(Status&) override { return maximumLength; }
  bool isSelfCalibrationSupported(Status&) override { return true; }
  void selfCalibrate(Status& status) override { status.mergeCode(selfCalibrationCode); }
  u32 getExternalCalibrationInterval(Status&) override { return 24; }
};
// Made before the tests run; the name has to match the one given to setManagerClass.
const auto registration = nQXORB100::registered<tElsewhere>("tElsewhere");

TEST(RemotingManager, ForwardsEachRequest) {
  // Set again because the globals keep their values when the test is repeated in one process.
  maximumLength = 5;
  selfCalibrationCode = 0;
  Status status;
  const auto module = std::make_shared<tModule>("PXIe-R812", u"Dev1", "elsewhere");
  modules::plugIn(module);
  nQXMRL120::tDriverProxy driver(module->getGUID(), "elsewhere", status);
  tRemotingCalibrationManager manager;
  // The class name comes before initialize, which is given a driver for the host named elsewhere.
  manager.setManagerClass("tElsewhere");
  manager.initialize(driver, status);
  EXPECT_EQ(manager.getCalibrationDate(1, status), (tPALTime{0x123456789ABCDEF0, 0x100000003}));
  EXPECT_EQ(manager.getCalibrationTemperature(1, status), 26.5);
  // Exactly as long as the maximum of 5, so the longest permitted text has to survive both
  // directions.
  manager.setCalibrationInfoString(u"abcde", status);
  EXPECT_EQ(manager.getCalibrationInfoString(status), u"abcde");
  EXPECT_TRUE(manager.isSelfCalibrationSupported(status));
  EXPECT_EQ(manager.getExternalCalibrationInterval(status), 24u);
  manager.selfCalibrate(status);
  EXPECT_EQ(status.code, 0);

  // The code from the other host isn't passed on as it is: calibrationFailed there becomes
  // selfCalibrationFailed here.
  Status failed, refused;
  selfCalibrationCode = code::calibrationFailed;
  manager.selfCalibrate(failed);
  EXPECT_EQ(failed.code, code::selfCalibrationFailed);
  // The stored text is still the short one, so it is the announced length that is refused. With
  // two bytes a character, 0x7FFFFFFC characters take 0xFFFFFFF8 bytes, just 8 below 2^32.
  for (const u32 length : {0x10000u, 0x7FFFFFFCu}) {  // the first that is too long, and one whose reply would wrap
    SCOPED_TRACE(length);
    maximumLength = length;
    Status tooLong;
    EXPECT_EQ(manager.getCalibrationInfoString(tooLong), u"");
    EXPECT_EQ(tooLong.code, code::internalInconsistency);
  }
  u32 handle = 0;
  manager.openExternalCalSession(u"", handle, refused);
  EXPECT_EQ(refused.code, code::notSupported);
  modules::unplug(module->getGUID());

  // Never initialized, so there is no host to ask: the temperature is -1 and the status tells why.
  tRemotingCalibrationManager local;
  EXPECT_EQ(local.getCalibrationTemperature(0, status), -1);
  EXPECT_EQ(status.code, code::internalInconsistency);
}
}  // namespace
