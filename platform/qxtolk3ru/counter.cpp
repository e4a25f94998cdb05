// The experts of the chip's counters. A counter serves as a source of pulses for a timing engine; the simulated modules
// need none, so its experts only keep what they are told.
#include <algorithm>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxtolk3ru/chip.h"

namespace nQXTOLK3X100 {
using namespace nQXMEL200;

namespace {
constexpr char kRanges[] = "nOSTRAX100::tTOLK3CounterNotGarvelUSBRVIInitializer";
constexpr const char* kOutputs[]{"Ctr0InternalOutput", "Ctr1InternalOutput", "Ctr2InternalOutput",
                                 "Ctr3InternalOutput"};
constexpr tCounterNames kNames{{kOutputs, kOutputs, kOutputs, kOutputs}, "FrequencyOutput"};
constexpr tChipCaps kCaps{true};
constexpr tChipDescription kChip{&kNames, &kCaps};

class tAttributes : public virtual iAttributeProvider {
 public:
  using tIDs = std::initializer_list<i32>;
  tAttributes(iTaskFacade* owner, tIDs numberIDs, tIDs choiceIDs, tIDs nameIDs) {
    const auto fill = [owner](auto& attributes, tIDs ids) {
      for (const i32 id : ids) attributes.emplace_back(id).owner = owner;
    };
    fill(numbers, numberIDs), fill(choices, choiceIDs), fill(names, nameIDs);
  }
  iAttribute* getAttribute(i32 id, Status&) override {
    iAttribute* found = nullptr;
    forEach([&](auto& attribute) {
      if (attribute.id == id) found = &attribute;
    });
    return found;
  }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportAll(nQXORB100::iObjectWriter& writer, Status& status) {
    forEach([&](auto& attribute) { attribute.exportUserDesiredValue(writer, status); });
  }

 private:
  void forEach(const auto& work) {
    std::ranges::for_each(numbers, work);
    std::ranges::for_each(choices, work);
    std::ranges::for_each(names, work);
  }
  std::vector<tAttribute<u32>> numbers;
  std::vector<tAttribute<i32>> choices;
  std::vector<tAttribute<Name>> names;
};

struct tCounterTimingExpert : tAttributes, iTimingExpert {
  explicit tCounterTimingExpert(iTaskFacade* owner)
      : tAttributes(owner, {}, {attribute::startTriggerType, attribute::startTriggerEdge},
                    {attribute::startTriggerSource}) {}
  void exportUserDesiredValues(nQXORB100::iObjectWriter& writer, Status& status) override { exportAll(writer, status); }
};

struct tCounterChannelExpert : tAttributes, iChannelExpert {
  tCounterChannelExpert(iTaskFacade* owner, Wide name)
      : tAttributes(owner, {attribute::counterInitialDelayTicks, attribute::counterPulseTicks, 4465},
                    {4464, attribute::channelType, 6325}, {attribute::counterTimebaseSource}),
        name(std::move(name)) {}
  void setParent(iChannelExpert*, Status&) override {}
  Object* getInterfaceOrAskProvider(const Class&, Status&) override { return nullptr; }
  Object* getInterfaceOrAskParent(const Class&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& writer, Status& status) override { exportAll(writer, status); }
  const Wide name;
};
}  // namespace

class tCounterDeviceExpert : public iDeviceExpert {
 public:
  void initialize(iTaskFacade* facade, nQXMHWCF100::tDeviceObjectRef, Status& status) override {
    owner = facade;
    timing = std::make_unique<tCounterTimingExpert>(owner);
    ranges = createAs<iCounterRVIInitializer>(kRanges, status);
    if (status.isNotFatal()) ranges->initializeTimingRanges(0, *timing, status);
  }
  void setParentDeviceExpert(iDeviceExpert*, Status&) override {}
  void addChildDeviceExpert(iDeviceExpert*, Status&) override {}
  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& configuration,
                                      Status& status) override {
    if (status.isFatal()) return nullptr;
    const Wide& physical = configuration.getPhysicalChannelConfigurationRef().getPhysicalChannelNameVtrRef()[0];
    const u32 counter = static_cast<u32>(physical.back() - u'0');  // "_ctr3"
    auto channel = std::make_unique<tCounterChannelExpert>(owner, name);
    ranges->initializeChannelRanges(0, 0, *channel, status);
    ranges->initializeMeasurement2Ranges(counter, 1, &kChip, *channel, status);
    return status.isFatal() ? nullptr : channels.emplace_back(std::move(channel)).get();
  }
  void deleteChannelExpert(const Wide& name, Status&) override {
    std::erase_if(channels, [&](const auto& channel) { return channel->name == name; });
  }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
  void updateChannelExperts(Status&) override {}
  void prepare(Status&) override {}
  void commit(Status&) override {}
  Object* getInterface(const Class& type, Status&) override {
    return type == nQXORB100::classOf<iTimingExpert>() ? timing.get() : nullptr;
  }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  iAttribute* getAttribute(i32, Status&) override { return nullptr; }

 private:
  iTaskFacade* owner = nullptr;
  std::unique_ptr<iCounterRVIInitializer> ranges;
  std::unique_ptr<tCounterTimingExpert> timing;
  std::vector<std::unique_ptr<tCounterChannelExpert>> channels;
};

static const auto registration = registered<tCounterDeviceExpert>("nQXTOLK3X100::tCounterDeviceExpert");
}  // namespace nQXTOLK3X100
