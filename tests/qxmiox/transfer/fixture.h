#pragma once
// A device with two channels and settings that a test changes as the user does.
#include <gtest/gtest.h>

#include "platform/qxvdxfu/synchronization.h"
#include "qxmior/settings/input.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"
#include "qxmiox/transfer/dataTransfer.h"

using namespace nOSTRAX100;

struct tStore : iTaskFacade, nQXMRU220::iPrimitiveSettingsManager {  // keeps the records that experts commit
  struct tEntry {
    std::string supervisor;
    std::unique_ptr<nQXORB100::iCloneable> record;
    // What the last update passed as changed; stays 0 while the record has only been added.
    u32 changed = 0;
  };
  std::map<u32, tEntry> records;
  u32 lastID = 0, remote = 0;
  std::vector<u32> answers;                    // to the next questions, last one first
  std::vector<std::pair<u32, u32>> questions;  // message and attribute
  u32 callsToFailure = 0;                      // of those that keep a record; 0: none fails

  template <class T>
  const T* find(u32 id) const {
    // Null means either that the id is unknown or that its record has another type. The pointer
    // leads into the stored clone, so the next update or removal of that id ends its life.
    const auto found = records.find(id);
    return found == records.end() ? nullptr : dynamic_cast<const T*>(found->second.record.get());
  }
  // Counts up before returning: the first id is 1, and 0 is not handed out.
  u32 reservePrimitiveID(Status&) override { return ++lastID; }
  void releasePrimitiveID(u32 id, Status&) override { records.erase(id); }
  void addPrimitive(const Record& record, std::string_view supervisor, const Env&, Status& status) override {
    if (!canKeep(status)) return;
    // Adding an id that still has a record fails the test, though the new record then replaces the
    // old one.
    EXPECT_FALSE(records.contains(record.getRuntimePrimitiveID()));
    // The store keeps a clone, so later changes to the caller's record do not show here until it
    // is passed to updatePrimitive().
    records[record.getRuntimePrimitiveID()] = {std::string(supervisor), record.clone(status.code)};
  }
  void removePrimitive(u32 id, const Env&, Status& status) override {
    if (status.isFatal()) return;
    EXPECT_EQ(records.erase(id), 1u);
  }
  void updatePrimitive(const Record& record, const Env&, u32 changed, Status& status) override {
    if (!canKeep(status)) return;
    // Throws std::out_of_range for an id that was not added. The supervisor stays as it was given
    // on adding.
    tEntry& entry = records.at(record.getRuntimePrimitiveID());
    entry.record = record.clone(status.code);
    entry.changed = changed;
  }
  void control(const Op& operation, Block* in, Block* out, Status& status) override {
    u32 id = 0;
    if (in) read(*in, id, status.code);
    // Logged before the answer is looked up, so a question without an answer is on record too.
    questions.push_back({operation.action, id});
    if (answers.empty()) return void(status.mergeCode(code::notFound));
    write(*out, answers.back(), status.code);
    // With answers {5, 3} the first question gets 3 and the second 5; a third fails with notFound.
    answers.pop_back();
  }
  u32 isRuntimeReady(Status&) override { return 0; }
  u32 isLocked(Status&) override { return 0; }
  void addCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}
  void removeCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}
  u32 isRemote(Status&) override { return remote; }
  Wide& getHostName(Wide& out, Status&) override { return out; }

 private:
  bool canKeep(Status& status) {
    // With 2, the first add or update passes, the second fails and later ones pass again, because
    // the count stops at 0. Removals do not count. A call that arrives with a fatal status keeps
    // nothing but still uses up a count.
    if (callsToFailure && !--callsToFailure) status.mergeCode(code::notFound);
    return status.isNotFatal();
  }
};

class tSettings {  // attributes by id, with their defaults
 public:
  template <class T>
  tSettings& add(i32 id, const T& value) {
    Status status;
    auto made = std::make_unique<tAttribute<T>>(id);
    made->initializeValues(value, status);
    // Adding an id again replaces its attribute, and references to the former one no longer hold.
    attributes[id] = std::move(made);
    return *this;
  }
  template <class T>
  tAttribute<T>& at(i32 id) {
    // T must be the very type used in add(): an attribute added as u64{0} is not found as u32 but
    // throws std::bad_cast. An unknown id throws std::out_of_range.
    return dynamic_cast<tAttribute<T>&>(*attributes.at(id));
  }
  template <class T>
  void set(i32 id, const T& value) {  // as the user
    Status status;
    at<T>(id).setValue(kUser, value, status);
  }
  iAttribute* find(i32 id) const {
    const auto found = attributes.find(id);
    return found == attributes.end() ? nullptr : found->second.get();
  }

 private:
  std::map<i32, std::unique_ptr<tAttributeBase>> attributes;
};

struct tTestTiming : iPXIe_QV_AITimingExpertAccessor {
  tSettings settings;
  tTestTiming() {
    settings.add(attribute::sampleClockRate, 1000.0)
        .add(attribute::samplesPerChannel, u64{1000})
        .add(attribute::sampleMode, value::finite)
        .add(attribute::sampleTimingType, value::sampleClock)
        .add(attribute::retrigger, 0u)
        .add(attribute::pretriggerSamples, 2u)
        .add(attribute::referenceTriggerType, value::none)
        .add(attribute::sampleClockWaitMode, value::chipWait)
        .add(attribute::inputSecondSize, u64{0});
    for (const i32 id : {8941, 8942, 9554, 9555}) settings.add(id, 100u);
  }
  iAttribute* getAttributeByID(i32 id, Status&) override { return settings.find(id); }
  u32 getTimingControllerID(Status&) override { return 77; }
  tMIOAttributeMap* getAttributeProvider() override { return nullptr; }
  f64 getMaximumSampleClockRate(Status&) override { return 250000; }
  i32 getReferenceTriggerType(Status&) override { return value::none; }
  void getAnalogTriggerSourceAttributes(tChannelNameAttribute*&, tChannelNameAttribute*&, Status&) override {}
  u32 getAnalogTriggerSampleOffset(Status&) override { return 2; }
};

struct tTestDevice : iPXIe_QVBaseDeviceExpertAccessor, iPXIe_QVScanlist {
  // Stands before caps because members are initialized in this order, and findCapsByName() writes
  // to it while caps is being set.
  Status status;
  const nOSTRALP100::tDeviceCaps* caps;
  tSettings settings;
  std::vector<tSettings> channels;
  // Independent of the number of channels: empty until a test fills it.
  std::vector<u32> channelNumbers;

  explicit tTestDevice(std::string_view model = "PXIe-R812", u32 channelCount = 2)
      : caps(nOSTRALP100::tCapsList::findCapsByName(model, status)), channels(channelCount) {
    settings.add(attribute::inputBufferSize, u64{1000})
        .add(attribute::overwriteMode, value::overwriteUnread)
        .add(attribute::inputWaitMode, value::chipWait)
        .add(attribute::inputSleepTime, 0.001)
        .add(8985, 0u);
    for (tSettings& channel : channels) {
      channel.add(attribute::inputTransferMechanism, value::onDemandTransfer)
          .add(attribute::inputTransferCondition, 10241)
          .add(attribute::inputMemoryMapped, 0u)
          .add(attribute::channelType, value::analogInput)
          .add(attribute::rawDataCompressionType, value::none)
          .add(attribute::packedSamples, 0u)
          .add(attribute::scanlistFlag, 1u)
          .add(12358, 0u);
    }
  }
  template <class T>
  void setAll(i32 id, const T& value) {
    for (tSettings& channel : channels) channel.set(id, value);
  }

  const nOSTRALP100::tDeviceCaps* getCaps() override { return caps; }
  iAttribute* getAttribute(i32 id, Status&) override { return settings.find(id); }
  u32 isSimulated() override { return 0; }
  const Guid& getDeviceGUID() override { return guid; }
  void getInternalChannelNumbers(std::vector<u32>&, Status&) override {}
  iPXIe_QVScanlist* getScanlist() override { return this; }
  u32 getModuleVariant(Status&) override { return 0; }
  tInputRangeRecord* getTriggerChannel() override { return nullptr; }
  nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) override { return nullptr; }
  u32 getIndexOfChannel(const iPXIe_QVChannelExpertAccessor*, Status&) override { return 0; }

  u32 isChannelFlagged(u32 index, Status&) override {
    return channels.at(index).at<u32>(attribute::scanlistFlag).coerced;
  }
  // An index beyond the channels throws, while an unknown id gives null.
  iAttribute* getChannelAttribute(u32 index, i32 id, Status&) override { return channels.at(index).find(id); }
  void restoreDesired(Status&) override {}
  u32 getNumberOfChannels() const override { return static_cast<u32>(channels.size()); }
  iPXIe_QVChannelExpertAccessor* findChannelByPhysicalName(std::u16string_view, Status&) override { return nullptr; }
  iPXIe_QVChannelExpertAccessor* findChannelByName(std::u16string_view, Status&) override { return nullptr; }
  void getChannelNumbers(std::vector<u32>& numbers, Status&) override { numbers = channelNumbers; }
  void getChannelNames(std::vector<Wide>& names, Status&) override {
    // Two channels are named a and b. The names are appended to what the vector holds, whereas
    // getChannelNumbers() replaces the content.
    for (u32 i = 0; i < channels.size(); ++i) names.push_back(Wide(1, static_cast<char16_t>('a' + i)));
  }

 private:
  Guid guid{{1}};
};

template <class Transfer>
struct tBound {  // one way of moving samples, ready to commit
  tStore store;
  tTestTiming timing;
  tTestDevice device;
  // Declared last, so it is destroyed first, while the store, timing and device it was bound to
  // still exist.
  Transfer transfer;

  explicit tBound(std::string_view model = "PXIe-R812", u32 channels = 2) : device(model, channels) {}
  i32 commit() {
    Status status;
    // Binding happens once. A second commit() therefore meets a transfer that already has its
    // records, which is how a test reaches updatePrimitive().
    if (!isBound) transfer.initialize(store, device, timing, status);
    isBound = true;
    transfer.commit(status);
    return status.code;
  }
  using tAdd = void (iPXIe_QVDataTransferSubExpert::*)(iItemAdder<Op>&, Status&);
  // Takes a pointer to a member function, so that one helper serves the commit, uncommit and other
  // lists that share this signature.
  std::vector<u32> operations(tAdd add) {  // ids
    Status status;
    std::vector<Op> list;
    nQXMETL100::tVectorItemAdder<Op> adder(list);
    (transfer.*add)(adder, status);
    std::vector<u32> ids;
    for (const Op& operation : list) ids.push_back(operation.primitiveID);
    return ids;
  }

 private:
  bool isBound = false;
};
