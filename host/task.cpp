#include "host/task.h"

#include <algorithm>
#include <cmath>

#include "host/explain.h"
#include "host/text.h"
#include "platform/module/module.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxvdxfu/scaling.h"
#include "platform/qxvdxfu/task/physicalChannels.h"
#include "platform/qxvdxfu/task/values.h"
#include "platform/zcs/store.h"

using namespace nQXMSAI100;

namespace {
constexpr auto listInputs = get231E, listOutputs = get231F;  // of a module: "Dev1/ai0"

std::vector<Wide> split(const Wide& channels, Status& status) {
  std::vector<Wide> names;
  parseColonSyntaxStringToVectorW(channels, names, status);
  return names;
}
std::string join(const std::vector<Wide>& names) {  // "Dev1/ai0:7"
  Wide channels;
  Status own;
  cpVectorToStringWc(names, channels, own);
  combineChannelListUsingRangeSyntaxW(channels, own);
  return narrow(channels);
}

std::string listModules() {  // "Dev1/ai0:7 of a PXIe-R812"
  std::set<std::string> modules;
  for (const auto& [id, object] : zcs::tStore::open().read()) {
    const auto module = modules::findModule(id);
    if (!module) continue;
    std::vector<Wide> names;
    Status own;
    listInputs(module->getName(), names, own);
    listOutputs(module->getName(), names, own);
    for (const auto& channel : getPhysicalChannels(id, own))
      if (channel.name.starts_with(u"_cjtemp")) names.push_back(module->getName() + u"/" + channel.name);
    modules.insert(join(names) + " of a " + std::string(module->model.name));
  }
  std::string list;
  for (const std::string& one : modules) list += (list.empty() ? "" : ", ") + one;
  return list.empty() ? "nothing" : list;
}

std::string findMistake(const Wide& name, i32 channelType) {
  Status own;
  Wide device, channel;
  parseNameToComponentsW(name, device, channel, own);
  if (nQXMHWCF100::findDevice(device).isZero()) return "there is no module " + narrow(device);
  const auto isAmong = [&](auto get) {
    std::vector<Wide> all;
    get(device, all, own);
    return std::ranges::find(all, name) != all.end();
  };
  if (channelType == value::analogOutput && isAmong(listInputs)) return narrow(name) + " is an input";
  if (channelType == value::analogInput && isAmong(listOutputs)) return narrow(name) + " is an output";
  if (channel.starts_with(u"_cjtemp")) return "host/coldJunction.h tells how to measure " + narrow(name);
  return {};
}
}  // namespace

tHostTask::tHostTask(const Wide& channels, i32 channelType, Status& status, i32 measured)
    : tHostTask(channelType, status) {  // so an exception in here leaves no task behind
  add(channels, measured, status);
}
tHostTask::tHostTask(i32 channelType, Status& status) : channelType(channelType) {
  MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
}
tHostTask::~tHostTask() {
  Status dropped;
  MAPIDestroyTask(task, nullptr, dropped);
}

void tHostTask::add(const Wide& wanted, i32 measured, Status& status) {
  if (status.isFatal()) return;
  MAPICreateChannel(*task, u"", wanted, measured, channelType, 0, u"", channels, status);
  Status own;
  std::string mistake;
  for (Wide module, channel; const Wide& name : split(wanted, own)) {
    parseNameToComponentsW(name, module, channel, own);
    modules.insert(module);
    if (mistake.empty()) mistake = findMistake(name, channelType);
  }
  if (!mistake.empty()) addHint(status, mistake);
  addHints(status);
}

void tHostTask::setChannel(i32 id, const tSetting& wanted, Status& status, const Wide& names) {
  if (status.isFatal()) return;
  const std::vector<Wide> all = split(names, status);
  AttributeList found;
  getChannelAttributeList(*task, id, {all.begin(), all.end()}, found, status);
  set(found, wanted, status);
}
void tHostTask::setTiming(i32 id, const tSetting& wanted, Status& status) {
  if (status.isFatal()) return;
  AttributeList found;
  getTimingAttributePtrList(*task, {}, id, found, status);
  set(found, wanted, status);
}
void tHostTask::set(const AttributeList& attributes, const tSetting& wanted, Status& status) {
  for (auto* one : attributes)
    if (status.isNotFatal() && setAttribute(one, wanted, status)) setAttributeStateNotVerified(*task, status);
  addHints(status);
}
void tHostTask::setSampleClock(i32 mode, f64 rate, const tSetting& samplesPerChannel, Status& status) {
  setTiming(attribute::sampleTimingType, value::sampleClock, status);
  setTiming(attribute::sampleMode, mode, status);
  setTiming(attribute::sampleClockRate, rate, status);
  setTiming(attribute::samplesPerChannel, samplesPerChannel, status);
}

f64 tHostTask::get(i32 id, Status& status) {
  if (status.isFatal()) return 0;
  task->verify(status);
  const f64 number = look(id);
  if (std::isnan(number)) raise(status, {code::attributeNotAvailable}, property(report::attribute, id));
  addHints(status);
  return status.isFatal() ? 0 : number;
}
f64 tHostTask::look(i32 id) {
  Status absent;
  AttributeList found;
  getChannelAttributeList(*task, id, {}, found, absent);
  absent.clear();
  if (found.empty()) getTimingAttributePtrList(*task, {}, id, found, absent);
  return found.empty() ? NAN : numberOf(found[0], NAN);
}

std::vector<f64> tHostTask::read(u32 samplesPerChannel, Status& status) {
  if (status.isNotFatal() && !task->getReader()) raise(status, {code::noReaderOrWriter});
  if (status.isFatal()) return {};
  std::vector<f64> samples(samplesPerChannel * channels.size());
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samplesPerChannel);
  u64 arrived = 0;
  task->getReader()->read(1, samplesPerChannel, strategy, arrived, 0, status);
  if (status.code == code::readTimedOutByTask)
    addHint(status, text("%u of %u samples have come", static_cast<u32>(arrived), samplesPerChannel));
  addHints(status);
  samples.resize(arrived * channels.size());
  return samples;
}
void tHostTask::write(std::vector<f64> samples, Status& status) {
  if (status.isFatal()) return;
  if (!task->getWriter()) return raise(status, {code::noReaderOrWriter});
  if (samples.empty() || samples.size() % channels.size() != 0) {
    raise(status, {code::sampleCountWrong});
    return addHint(status, text("samples: %zu, channels: %zu", samples.size(), channels.size()));
  }
  const u32 samplesPerChannel = static_cast<u32>(samples.size() / channels.size());
  const f64 wanted = look(attribute::samplesPerChannel);
  if (look(attribute::sampleTimingType) == value::sampleClock && look(attribute::sampleMode) == value::finite &&
      samplesPerChannel != wanted) {
    raise(status, {code::sampleCountWrong});
    return addHint(status, text("%u of each channel, but samplesPerChannel is %.0f", samplesPerChannel, wanted));
  }
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samplesPerChannel);
  u64 written = 0;
  task->getWriter()->write(1, samplesPerChannel, strategy, written, status);
  const bool hasNoRange = look(attribute::outputMinimum) == look(attribute::outputMaximum);
  if (status.code == code::valueOutOfRange || (status.code == code::notFound && hasNoRange))
    addHint(status, "outputMinimum and outputMaximum set the range");
  addHints(status);
}
void tHostTask::waitUntilDone(Status& status) {
  if (status.isNotFatal()) MAPIWaitUntilDone(*task, 1, status);
}

void tHostTask::addHints(Status& status) {
  switch (status.code) {
    case code::attributeNotAvailable:
      return addHint(status, "setTiming sets clocks and triggers, setChannel what concerns channels");
    case code::attributeLocked:
      return addHint(status, "stop it first: task->stop(status)");
    case code::accessoryDataInvalid:
      return addHint(status, "terminal blocks are named after their module: accessory::tbR853");
    case code::channelNotInTask:
      return addHint(status, "channels of the task: " + join(channels));
    case code::valueOutOfRange: {
      const f64 measured = look(attribute::inputMeasurementType);
      if (measured == value::bridge || measured == value::strainGauge)
        addHint(status, "README.md tells which settings bridges need");
      return;
    }
    case code::notSupported:
    case code::internalInconsistency:
      if (modules.size() > 1) addHint(status, "README.md tells which models can share a task");
      if (channelType != value::analogInput && channelType != value::analogOutput)
        addHint(status, "a task is made with value::analogInput or value::analogOutput; what it measures comes last");
      [[fallthrough]];
    case code::unknownPhysicalChannel:
      addHint(status, "plugged in: " + listModules());
  }
}
