// A channel behind a terminal block that switches its own resistors: it is told which ones.
#include "families/grolt/settings.h"
#include "foundation/numbers.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmiox/accessories/channelExpert.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tGroltSmartAccChannelExpert";
// Absorbs rounding only: 350.00000001 still counts as 350, while 350.1 does not.
constexpr f64 kSame = 1e-7;  // ohms

struct tCode {
  f64 resistance = 0;
  u32 code = 0;
};
// A code has meaning only within its own table: 3 is 1000 ohms as a nominal resistance but 100000
// ohms as a second shunt.
constexpr tCode kNominal[] = {{120, 1}, {350, 2}, {1000, 3}}, kSecondShunts[] = {{50000, 2}, {100000, 3}};
// Takes the first entry within kSame, so 350 gives 2. Without a match it raises an error and
// returns 0, which commit also writes where no resistor applies, so only the status tells the two
// apart.
u32 findCode(std::span<const tCode> codes, f64 resistance, Status& status) {
  for (const tCode& one : codes)
    if (near(one.resistance, resistance, kSame)) return one.code;
  raise(status, {code::internalInconsistency, kSource});
  return 0;
}
}  // namespace

class tGroltSmartAccChannelExpert : public tAccChannelExpert {
 public:
  void initializeAccessoryChannel(const Wide& name, iChannelExpert& channel, tAccessoryBinding& shared,
                                  Status& status) override {
    // The base class goes first, and its failure ends the method before shared.context is
    // dereferenced.
    tAccChannelExpert::initializeAccessoryChannel(name, channel, shared, status);
    if (status.isFatal()) return;
    settings.bind(*shared.context, eEnvironment::deviceSide, "nOSTRA100::tGroltAccessorySupervisor", status);
    settings.record.identifier = {shared.device, componentID::calibrationAccessory, 0};
    settings.record.accessoryPrimitiveID = static_cast<i32>(shared.supervisorID);
    // The cast gives null if the module's channel lacks this interface. The merged code must then
    // be fatal, because the status check below is what keeps the null pointer from being used.
    auto* number = dynamic_cast<iPXIe_QVChannelExpertAccessor*>(moduleChannel);
    if (!number) status.mergeCode(code::wrongClass);
    if (status.isNotFatal()) settings.record.channel = number->getChannelNumber(status);
  }
  void commit(Status& status) override;
  void addCommitOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::commit, status);
  }
  void addTimingOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::timingStart, status);
  }
  void addUncommitOperations(iItemAdder<Op>& list, Status& status) override {
    settings.addOperation(list, action::uncommit, status);
  }

 private:
  template <class T>
  T readModule(i32 id, Status& status) {
    return readAttribute<T>(provider->getAttribute(id, status), status);
  }
  u32 getFirstShuntCode(Status& status);

  tSettingsManager<nOSTRA100::tGroltAccessoryConfigurationSettings> settings;
};

// The resistance matters only for the internal source, where it must be 100000 ohms. A resistor of
// the user is accepted with whatever value it has. After an error the method still returns a code,
// and commit holds the record back because of the status.
u32 tGroltSmartAccChannelExpert::getFirstShuntCode(Status& status) {
  constexpr u32 ownResistor = 2, userResistor = 3;
  constexpr f64 own = 100000;
  const i32 source = readModule<i32>(attribute::shuntCalibrationSource, status);
  if (source == value::external) return userResistor;
  if (source != value::internal) raise(status, {code::internalInconsistency, kSource});
  const f64 wanted = readModule<f64>(attribute::firstShuntResistance, status);
  if (!near(wanted, own, kSame)) {
    raise(status, {code::shuntResistanceNotInternal, kSource},
          discreteRangeItems(attribute::firstShuntResistance, wanted, std::vector<f64>{own}));
  }
  return ownResistor;
}

// Translates the attributes of the module's channel into codes and commits them as one record.
// Without an accessory present it removes the settings instead, and for products other than the
// three listed it returns before it touches the record.
void tGroltSmartAccChannelExpert::commit(Status& status) {
  tAccChannelExpert::commit(status);
  if (status.isFatal()) return;
  if (!binding->presence) return settings.remove(status);
  // A missing accessory record becomes product 0, so that the comparison below needs no null check
  // of its own.
  const u32 product = binding->accessory ? binding->accessory->productID : 0;
  if (product != accessory::rmR853A && product != accessory::rmR853B && product != accessory::rmR853C) return;

  auto& record = settings.record;
  const i32 source = readModule<i32>(attribute::excitationSource, status);
  record.excitationSource.value = source == value::external ? 1 : source == value::none ? 2 : 0;
  const bool isQuarter = readModule<i32>(attribute::bridgeConfiguration, status) == value::quarterBridge;
  const f64 nominal = readModule<f64>(attribute::bridgeNominalResistance, status);
  // Only a quarter bridge needs a completing resistor from the block. Others send 0, and their
  // nominal resistance is not looked up, so an unusual value raises no error.
  record.nominalResistance.value = isQuarter ? findCode(kNominal, nominal, status) : 0;
  // The record outlives a commit, so codes from an earlier one would remain if calibration has
  // since been switched off.
  record.firstShunt.value = record.secondShunt.value = 0;
  if (readModule<u32>(attribute::shuntCalibrationEnable, status)) {
    const i32 chosen = readModule<i32>(attribute::shuntCalibrationSelect, status);
    // Each shunt is left out only if the other alone was chosen, so a choice of both passes both
    // tests. The second also needs a quarter bridge: if it alone is chosen for a half bridge, both
    // codes stay 0.
    if (chosen != value::secondShunt) record.firstShunt.value = getFirstShuntCode(status);
    if (chosen != value::firstShunt && isQuarter) {
      record.secondShunt.value =
          findCode(kSecondShunts, readModule<f64>(attribute::secondShuntResistance, status), status);
    }
  }
  // Failed lookups above leave 0 in the record and carry on, and this check keeps such a record
  // from being committed.
  if (status.isNotFatal()) settings.commit(status);
}

static const nQXORB100::tClassImplementation registrations[]{
    registered<tGroltSmartAccChannelExpert>("nOSTRAX100::tGroltSmartAccChannelExpert"),
    registered<nOSTRA100::tGroltAccessoryConfigurationSettings>("nOSTRA100::tGroltAccessoryConfigurationSettings"),
};
}  // namespace nOSTRAX100
