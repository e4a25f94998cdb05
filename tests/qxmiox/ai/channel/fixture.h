/*
 * Lets input-channel code run without hardware: the device object is at once the device accessor,
 * the task facade and the channel task facade, and passes itself as these to the channels it
 * creates. A channel gets its range table before create, because its attributes are registered
 * there, and then moves into the scanlist of the device, where later lookups by name find it.
 * Tests change attributes as the user, commit the channel to choose a range, and then build and
 * fetch its input expressions. Auto-zero closes the loop: a channel asks the task for a hidden
 * reference channel, and the device creates one of the same class and counts its users.
 */
#pragma once
// Input channels without a device expert: a test plays the device and the task.
#include <gtest/gtest.h>

#include "qxmiox/ai/channel/autoZeroSubExpert.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/channel/excitationSubExpert.h"
#include "qxmiox/channels/scanlist.h"
#include "ranges/table.h"

using namespace nOSTRAX100;

struct tTestChannel : tPXIe_QV_AIBaseChannelExpert {
  // Null leaves the attributes without ranges. Set it before create, as later changes have no
  // effect on the registered attributes.
  const tRangeTable* table = nullptr;
  u32 accessory = 0;
  tAIExcitationSubExpert excitation;
  tPXIe_QV_AIAutoZeroSubExpert autoZero;
  // When empty, the channel number comes from the base class.
  std::optional<u32> number;

  // The table comes last because it works on the map that the two sub-experts have been
  // initialized with.
  void registerAttributes(Status& status) override {
    excitation.initialize(map, *this, *caps, status);
    autoZero.initialize(map, terminal.getDeviceName(), *caps, context, *this, *device->getScanlist(), status);
    if (table) (*table)(map, status);
  }
  u32 getAccessoryId(Status&) override { return accessory; }
  u32 getChannelNumber(Status& status) override {
    return number ? *number : tPXIe_QV_AIBaseChannelExpert::getChannelNumber(status);
  }
  // Auto-zero wraps the expression last, so that the subtraction works on scaled values and not on
  // codes. byteOffset moves on past the 4 bytes taken, so channels built one after the other with
  // the same variable get neighbouring samples.
  void buildInputExpressions(u32 stream, u32& byteOffset, Status& status) override {
    placeSample(stream, byteOffset, nQXMSEL200::kSigned32, 4, status);
    scaleLinearly(interval->getCodeWeight(), interval->getCodeOffset(), status);
    applyResultScale();
    autoZero.wrapInputExpression(expression, status);
  }
  // The subtrahend belongs to the reference channel, so both channels must have built their
  // expressions before this call. A reference that was removed ends in an error here.
  const nQXMSEL200::iInputExpression* getInputExpressions(u32& count, Status& status) override {
    autoZero.bindSubtrahend(count, status);
    return tPXIe_QV_AIBaseChannelExpert::getInputExpressions(count, status);
  }
  using tPXIe_QV_AIBaseChannelExpert::getRange;
  using tPXIe_QV_AIBaseChannelExpert::interval;
  using tPXIe_QV_AIBaseChannelExpert::terminal;
  // The excitation goes first because the range of a bridge is a ratio to it: 0.05 V at 10 V needs
  // 0.005, at 2 V it needs 0.025.
  void commitWithExcitation(Status& status) {
    excitation.validateExcitation(*interval, terminal.getUsage(status), status);
    commit(status);
  }

  // T must be the exact value type of the attribute; another one throws std::bad_cast.
  template <class T>
  tAttribute<T>& at(i32 id) {
    Status status;
    return dynamic_cast<tAttribute<T>&>(*getAttribute(id, status));
  }
  // Also commits the attribute, so that its consequences, such as creating the reference channel,
  // have happened on return.
  template <class T>
  i32 set(i32 id, const T& value) {  // as the user; -> code
    Status status;
    at<T>(id).setValueAndCommit(kUser, value, status);
    return status.code;
  }
};

struct tTestDevice : iPXIe_QV_AIBaseDeviceExpertAccessor, iTaskFacade, iChannelTaskFacade {
  // Stands before caps because the initializer of caps already reports into it.
  Status status;
  const nOSTRALP100::tDeviceCaps* caps;
  const tRangeTable* table;
  u32 simulated = 0;
  // An entry that falls to 0 stays, and so does its channel in the scanlist.
  std::map<Wide, u32> hiddenUsers;  // by channel
  tPXIe_QVScanlist<tTestChannel> scanlist;

  explicit tTestDevice(std::string_view model, const tRangeTable* table = nullptr)
      : caps(nOSTRALP100::tCapsList::findCapsByName(model, status)), table(table) {}

  // The first flagged channel is the one a new channel copies its shared settings from. Failure,
  // such as an unknown physical channel, gives null and a code in status.
  tTestChannel* add(const Wide& name, const Wide& physicalName, Status& status) {
    auto channel = std::make_unique<tTestChannel>();
    channel->table = table;
    channel->create(name, {{physicalName}, u"Dev1", {}, true}, this, *this, scanlist.findFirstFlaggedChannel(status),
                    status);
    return scanlist.appendChannel(std::move(channel), status);
  }
  tTestChannel& add(const Wide& physicalName) {
    tTestChannel* channel = add(physicalName, physicalName, status);
    if (!channel) throw std::runtime_error("no channel: " + std::to_string(status.code));
    return *channel;
  }

  const nOSTRALP100::tDeviceCaps* getCaps() override { return caps; }
  iAttribute* getAttribute(i32, Status&) override { return nullptr; }
  u32 isSimulated() override { return simulated; }
  const Guid& getDeviceGUID() override { return guid; }
  void getInternalChannelNumbers(std::vector<u32>&, Status&) override {}
  iPXIe_QVScanlist* getScanlist() override { return &scanlist; }
  u32 getModuleVariant(Status&) override { return 0; }
  tInputRangeRecord* getTriggerChannel() override { return nullptr; }
  nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) override { return nullptr; }
  u32 getIndexOfChannel(const iPXIe_QVChannelExpertAccessor* channel, Status& s) override {
    return scanlist.getIndexOfChannel(channel, s);
  }
  u32 getChannelInterfaceRuntimeID() override { return 0; }

  u32 reservePrimitiveID(Status&) override { return 1; }
  void releasePrimitiveID(u32, Status&) override {}
  void addPrimitive(const Record&, std::string_view, const Env&, Status&) override {}
  void removePrimitive(u32, const Env&, Status&) override {}
  void updatePrimitive(const Record&, const Env&, u32, Status&) override {}
  void control(const Op&, Block*, Block*, Status&) override {}
  u32 isRuntimeReady(Status&) override { return 0; }
  u32 isLocked(Status&) override { return 0; }
  void addCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}
  void removeCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}

  // The status is dropped because a missing name is an ordinary answer here: null.
  tTestChannel* find(const Wide& name) {
    Status dropped;
    return dynamic_cast<tTestChannel*>(scanlist.findChannelByName(name, dropped));
  }
  iAttributeProvider* getAttributeProvider(const Wide& name, Status&) override { return find(name); }
  iChannelExpert* getChannelExpert(const Wide& name, Status&) override { return find(name); }
  // Takes the table away while the channel is added, so that a reference channel gets no ranges,
  // and puts it back whether or not that worked. The creator counts as the first user.
  void createChannel(const tLocalChannelSpecification& wanted, iChannelExpert*, Status& s) override {
    const tRangeTable* const ordinary = std::exchange(table, nullptr);
    if (add(wanted.name, wanted.physicalChannelNames.front(), s)) hiddenUsers[wanted.name] = 1;
    table = ordinary;
  }
  bool channelExists(const Wide& name, Status&) override { return find(name); }
  void addChannel(const Wide& name, iChannelExpert*, Status&) override { ++hiddenUsers[name]; }
  // Must pair with an earlier creation or addition, as the unsigned count would wrap below 0.
  void removeChannel(const Wide& name, iChannelExpert*, Status&) override { --hiddenUsers[name]; }

 private:
  Guid guid{{1}};
};

// The values of one item of an error.
template <class T>
std::vector<T> itemsOf(Status& status, i32 key) {
  std::vector<T> values;
  const auto* description = dynamic_cast<Description*>(status.getDescription());
  if (!description) return values;
  for (const auto& entry : description->getEntries()) {
    if (entry.number != key) continue;
    // Values of another type than T are passed over, so a wrong T looks like an absent item.
    const auto* item = dynamic_cast<const nQXMDBG100::tIntrinsicTypeReportable<T>*>(entry.value.get());
    if (item) values.insert(values.end(), item->getValues().begin(), item->getValues().end());
  }
  return values;
}
inline std::vector<i32> attributesOf(Status& status, i32 key = report::attribute) {
  std::vector<i32> ids;
  for (const auto& id : itemsOf<nQXMDBG100::tPropertyID>(status, key)) ids.push_back(id.id);
  return ids;
}
