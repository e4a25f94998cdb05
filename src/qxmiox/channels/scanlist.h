#pragma once
// The channel experts that a device expert owns, in the order in which the task created the channels.
#include <algorithm>

#include "foundation/folding.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
// The sources of analog triggers must be channels of the task: else triggerSourceNotInTask. Null: that trigger is not
// analog.
void verifyChannelNamesInScanlist(tChannelNameAttribute* first, tChannelNameAttribute* second,
                                  iPXIe_QVScanlist& scanlist, Status& status);
u32 getChannelMask(iPXIe_QVScanlist& scanlist, Status& status);  // a bit for each input or output; others have none

template <class T>  // T: a channel expert with its accessor interface and `const Wide& getPhysicalName()`
class tPXIe_QVScanlist : public iPXIe_QVScanlist {
 public:
  tPXIe_QVScanlist() = default;
  tPXIe_QVScanlist(const tPXIe_QVScanlist&) = delete;
  ~tPXIe_QVScanlist() override {
    while (!channels.empty()) take(channels.size() - 1);
  }

  u32 isChannelFlagged(u32 index, Status& status) override {
    T* channel = get(index, 50, status);
    return channel ? isFlagged(*channel, status) : 0;
  }
  iAttribute* getChannelAttribute(u32 index, i32 id, Status& status) override {
    T* channel = get(index, 64, status);
    return channel ? channel->getAttribute(id, status) : nullptr;
  }
  u32 getNumberOfChannels() const override { return static_cast<u32>(channels.size()); }
  void restoreDesired(Status& status) override {
    for (const auto& channel : channels) channel->restoreDesired(status);
  }
  iPXIe_QVChannelExpertAccessor* findChannelByPhysicalName(std::u16string_view name, Status& status) override {
    return findIf(status, [=](T& channel) { return compareFoldedWide(channel.getPhysicalName(), name) == 0; });
  }
  iPXIe_QVChannelExpertAccessor* findChannelByName(std::u16string_view name, Status& status) override {
    return findIf(status, [=](T& channel) { return compareFoldedWide(channel.getName(), name) == 0; });
  }
  void getChannelNumbers(std::vector<u32>& numbers, Status& status) override {
    numbers.clear();
    for (auto channel = begin(); channel != end() && status.isNotFatal(); ++channel)
      numbers.push_back((*channel)->getChannelNumber(status));
  }
  u32 getIndexOfChannel(const iPXIe_QVChannelExpertAccessor* channel, Status& status) override {
    for (u32 i = 0; i < channels.size(); ++i)
      if (channels[i].get() == channel) return i;
    raise(status, {code::internalInconsistency, kSource, 164});
    return 0;
  }
  void getChannelNames(std::vector<Wide>& names, Status& status) override {
    names.clear();
    if (status.isFatal()) return;
    for (const auto& channel : channels) names.push_back(channel->getName());
  }

  auto begin() const { return channels.begin(); }
  auto end() const { return channels.end(); }
  T* getChannel(u32 index, Status& status) const { return get(index, 175, status); }

  // The channel whose settings hold for the device; null when there is none.
  T* findFirstFlaggedChannel(Status& status, bool isRequired = false) const {
    T* lead = findIf(status, [&](T& channel) { return isFlagged(channel, status) != 0; });
    if (!lead && isRequired) raise(status, {code::internalInconsistency, kSource, 38});
    return lead;
  }
  // Before a channel is made: duplicateChannel when the physical channel is in use.
  void checkDuplicateChannel(const Wide& physicalName, const Wide& name, const Guid& device, Status& status) const {
    const T* found =
        findIf(status, [&](T& channel) { return compareFoldedWide(channel.getPhysicalName(), physicalName) == 0; });
    if (!found) return;
    raise(status, {code::duplicateChannel, "expertToolbox", 519}, item(report::channel, found->getPhysicalName()),
          item(report::requestedChannel, name), item(report::requestedPhysicalChannel, physicalName),
          item(report::device, device));
  }
  T* appendChannel(std::unique_ptr<T> channel, Status& status) {  // after an error the channel is gone
    if (status.isFatal()) return nullptr;
    return channels.emplace_back(std::move(channel)).get();
  }
  void removeChannel(const Wide& name, Status& status) {
    const iPXIe_QVChannelExpertAccessor* found = findChannelByName(name, status);
    if (found) take(getIndexOfChannel(found, status));
  }
  void moveInternalChannelsLast(Status& status) {
    if (status.isFatal()) return;
    std::stable_partition(channels.begin(), channels.end(), [](const auto& channel) {
      Status dropped;
      const u32 number = channel->getChannelNumber(dropped);
      return dropped.isFatal() || (number != 32 && number != 33);
    });
  }

 private:
  static constexpr char kSource[] = "tPXIe_QVScanlist";

  std::unique_ptr<T> take(size_t index) {  // channels may look into the list while they go
    std::unique_ptr<T> channel = std::move(channels[index]);
    channels.erase(channels.begin() + index);
    return channel;
  }
  T* get(u32 index, u32 line, Status& status) const {
    if (status.isFatal()) return nullptr;
    if (index < channels.size()) return channels[index].get();
    raise(status, {code::selectorOutOfRange, kSource, line});
    return nullptr;
  }
  static u32 isFlagged(T& channel, Status& status) {  // outputs have no flag
    iAttribute* flag = channel.getAttribute(attribute::scanlistFlag, status);
    return flag ? readAttribute<u32>(flag, status) : 0;
  }
  T* findIf(Status& status, auto&& isWanted) const {
    for (const auto& channel : channels) {
      if (status.isFatal()) return nullptr;
      if (isWanted(*channel)) return channel.get();
    }
    return nullptr;
  }

  std::vector<std::unique_ptr<T>> channels;
};
}  // namespace nOSTRAX100
