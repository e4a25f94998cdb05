/*
 * Builds a simulated module with a device expert on top and drives it by hand, as a host would, so
 * that tests can look at the records and errors that come out. A task plugs the module in,
 * initialises the expert with a store, creates channels and sets attributes as a user. A verify
 * then runs update, prepare and commit in that order, and the records it leaves in the store are
 * what the lookups and operation lists read. Lookups therefore need a successful verify first, and
 * the records they return belong to the store.
 */
#pragma once
// Two small module families made up for the tests, one for each kind of delta-sigma engine. Model, ranges and record
// are those of real families; the experts add only what the bases leave to them.
#include "families/mezzik/ranges.h"
#include "families/mezzik/settings.h"
#include "families/orlin/ranges.h"
#include "families/orlin/settings.h"
#include "platform/module/module.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/dsa/resamplingInputChannelExpert.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "tests/qxmiox/transfer/fixture.h"
#include "tests/report.h"

namespace resampling {
constexpr f64 kScale = 1.078;  // volts at the terminal for each at the converter

struct tChannel : tResamplingDSA_AIChannelExpert {
  void registerAttributes(Status& status) override {
    tResamplingDSA_AIChannelExpert::registerAttributes(status);
    initMezzikChannelAttributeRanges(map, status);
  }
  f64 getScalingFactor() const override { return kScale; }
};
struct tFamily {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tChannel;
  using Settings = nOSTRA100::tMezzikChannelConfigSettings;
  static constexpr const tRangeTable &deviceRanges = initMezzikDeviceAttributeRanges,
                                     &timingRanges = initMezzikTimingAttributeRanges;
};
struct tExpert : tFamilyDeviceExpert<tFamily> {
  tExcitedChannelConditions conditions;
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }
  bool fillChannels(Status& status) override {
    // The first flagged channel sets the value that the channels have to share. The others are
    // compared with it, but it is not compared with itself, and each channel is committed right
    // after its own check, in scanlist order.
    auto* lead = scanlist.findFirstFlaggedChannel(status, true);
    for (const auto& channel : scanlist) {
      if (channel.get() != lead) channel->checkSharedAttribute(*lead, status);
      channel->commit(status);
    }
    return status.isNotFatal();
  }
  void fillTimed(Status& status) override {
    fillResamplers(channelInterface.record.config.groups, scanlist, 0, status);
  }
};
}  // namespace resampling

namespace oversampling {
struct tChannel : tPXIe_QV_AIBaseChannelExpert {
  tAttribute<u32> lowRateMode{attribute::lowRateMode}, clocksPerSample{attribute::clocksPerSample};
  tAttribute<i32> delayUnits{attribute::inputDelayUnits};
  tAttribute<f64> filterDelay{attribute::inputFilterDelay};
  void registerAttributes(Status& status) override {
    map.registerAttributes(status, lowRateMode, clocksPerSample, delayUnits, filterDelay);
    initOrlinChannelAttributeRanges(map, status);
  }
  void buildInputExpressions(u32 stream, u32& byteOffset, Status& status) override {
    placeSample(stream, byteOffset, nQXMSEL200::kSigned32, 4, status);
  }
};
struct tFamily {
  using Base = tPXIe_QV_AIBaseDeviceExpert;
  using Channel = tChannel;
  using Settings = nOSTRA100::tOrlinChannelInterfaceSettings;
  static constexpr const tRangeTable &deviceRanges = initOrlinDeviceAttributeRanges,
                                     &timingRanges = initDSATimingAttributeRanges;
};
struct tExpert : tFamilyDeviceExpert<tFamily> {
  void prepare(Status& status) override { timing->update(*this, scanlist, status); }
  bool fillChannels(Status& status) override {
    for (const auto& channel : scanlist) channel->commit(status);
    return status.isNotFatal();
  }
  void fillTimed(Status&) override {}
};
}  // namespace oversampling

template <class Expert>
class tTask {  // one module with its expert, driven as the host does it
 public:
  // The order matters: the storage looks the device object up by the module's GUID, so the module
  // has to be plugged in before, and isSimulated is set before others can see the module.
  explicit tTask(std::string_view model) : module(std::make_shared<modules::tModule>(model, u"Dev1")) {
    module->isSimulated = true;
    modules::plugIn(module);
    nQXMHWCF100::tDeviceObjectRef object;
    nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);
    Status status;
    expert.initialize(&store, object, status);
    EXPECT_EQ(status.code, 0) << status.getFile() << status.getLine();
  }
  // The body runs before the members go, so the module is unplugged while the expert and its store
  // still exist.
  ~tTask() { modules::unplug(module->getGUID()); }

  void create(std::initializer_list<Wide> names) {  // "ai0": a channel of the same name
    Status status;
    for (const Wide& name : names) {
      const tPhysicalChannelConfigurationItr chain({{{name}, u"Dev1", module->getGUID(), true}});
      expert.createChannelExpert(name, chain, status);
    }
    EXPECT_EQ(status.code, 0);
  }
  // T and S together have to name the type that the expert registered, as the cast to a reference
  // throws std::bad_cast on another one. The id has to be known to the expert, since getAttribute
  // can give null.
  template <class T, class S = tAttributeSerializationStrategy>
  tAttribute<T, S>& timing(i32 id) {
    Status status;
    return dynamic_cast<tAttribute<T, S>&>(*interfaceOf<iTimingExpert>(expert, status)->getAttribute(id, status));
  }
  template <class T>
  tAttribute<T>& channel(u32 index, i32 id) {
    Status status;
    return dynamic_cast<tAttribute<T>&>(*expert.getScanlist()->getChannelAttribute(index, id, status));
  }
  iPXIe_QVChannelExpertAccessor* getChannel(u32 index) {
    Status status;
    std::vector<Wide> names;
    expert.getScanlist()->getChannelNames(names, status);
    return expert.getScanlist()->findChannelByName(names.at(index), status);
  }
  // T comes from the attribute alone, because type_identity_t keeps the value out of the
  // deduction. A plain 0 can thus go to a u32 or a u64 attribute.
  template <class T>
  void set(tAttribute<T>& a, const std::type_identity_t<T>& value) {  // as the user
    Status status;
    a.setValueAndCommit(kUser, value, status);
    EXPECT_EQ(status.code, 0) << a.id;
  }
  // Here the value's type picks the attribute's type, so it has to match exactly: 1u for a u32,
  // 1000.0 for an f64, u64{100} for a u64.
  template <class T>
  void setTiming(i32 id, const T& value) {
    set(timing<T>(id), value);
  }
  void setFinite(f64 rate, u64 samples) {
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setTiming(attribute::sampleMode, value::finite);
    setTiming(attribute::sampleClockRate, rate);
    setTiming(attribute::samplesPerChannel, samples);
  }

  std::string verify() {  // "0", or the error
    Status status;
    expert.updateChannelExperts(status);
    expert.prepare(status);
    expert.commit(status);
    // Kept because some checks give the same code, and this is what tells them apart.
    line = status.getLine();
    return describe(status, 5);
  }
  // Gives the first record of the type in the store's order, or null when there is none.
  template <class T>
  const T* findRecord() const {
    for (const auto& [id, entry] : store.records)
      if (auto* record = dynamic_cast<const T*>(entry.record.get())) return record;
    return nullptr;
  }
  const nOSTRA100::tDSATimingEngineSettings& getEngine() const {
    return *findRecord<nOSTRA100::tDSATimingEngineSettings>();
  }
  // "TE 1, CT 1": the records by their supervisors, with the actions.
  std::string operations(void (iControlProviderExpert::*add)(iItemAdder<Op>&, Status&)) {
    static constexpr std::pair<std::string_view, std::string_view> parts[] = {
        {"Deferred", "DR"}, {"CounterTask", "CT"}, {"Transfer", "DT"}, {"TimingEngineSup", "TE"}, {"ChannelInt", "CI"}};
    Status status;
    std::vector<Op> list;
    nQXMETL100::tVectorItemAdder<Op> adder(list);
    (static_cast<iControlProviderExpert&>(expert).*add)(adder, status);
    std::string text;
    // The record's supervisor is searched for the parts from the top, and the first that fits
    // names the operation. An operation that fits none is left out of the text.
    for (const Op& operation : list) {
      for (const auto& [part, name] : parts) {
        if (store.records.at(operation.primitiveID).supervisor.find(part) == std::string::npos) continue;
        text += (text.empty() ? "" : ", ") + std::string(name) + " ";
        text += operation.action == action::timingArm ? "arm" : std::to_string(operation.action);
        break;
      }
    }
    return text;
  }

  std::shared_ptr<modules::tModule> module;
  tStore store;  // outlives the expert
  Expert expert;
  u32 line = 0;  // of the last report
};
using tResamplingTask = tTask<resampling::tExpert>;
using tOversamplingTask = tTask<oversampling::tExpert>;
