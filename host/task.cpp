#include "host/task.h"

#include <algorithm>
#include <cmath>

#include "host/explain.h"
#include "host/text.h"
#include "platform/module/module.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxvdxfu/scaling.h"
#include "platform/qxvdxfu/task/physicalChannels.h"
#include "platform/qxvdxfu/task/values.h"
#include "platform/zcs/store.h"

using namespace nQXMSAI100;

namespace {
constexpr auto listInputs = get231E, listOutputs = get231F;  // of a module: "Dev1/ai0"

std::string listModules() {  // "Dev1/ai0:7 of a PXIe-R812"
  std::set<std::string> modules;
  for (const auto& [id, object] : zcs::tStore::open().read()) {
    const auto module = modules::findModule(id);
    if (!module) continue;
    std::vector<Wide> names;
    Wide channels;
    Status own;
    listInputs(module->getName(), names, own);
    listOutputs(module->getName(), names, own);
    for (const auto& channel : getPhysicalChannels(id, own))
      if (channel.name.starts_with(u"_cjtemp")) names.push_back(module->getName() + u"/" + channel.name);
    cpVectorToStringWc(names, channels, own);
    combineChannelListUsingRangeSyntaxW(channels, own);
    modules.insert(narrow(channels) + " of a " + std::string(module->model.name));
  }
  std::string list;
  for (const std::string& one : modules) list += (list.empty() ? "" : ", ") + one;
  return list.empty() ? "nothing" : list;
}
std::vector<Wide> split(const Wide& channels, Status& status) {
  std::vector<Wide> names;
  parseColonSyntaxStringToVectorW(channels, names, status);
  return names;
}
std::string findMistake(const std::vector<Wide>& names, i32 channelType) {  // in the names of channels
  Status own;
  for (Wide device, channel; const Wide& name : names) {
    parseNameToComponentsW(name, device, channel, own);
    if (nQXMHWCF100::findDevice(device).isZero()) return "there is no module " + narrow(device);
    const auto isAmong = [&](auto get) {
      std::vector<Wide> all;
      get(device, all, own);
      return std::ranges::find(all, name) != all.end();
    };
    if (channelType == value::analogOutput && isAmong(listInputs)) return narrow(name) + " is an input";
    if (channelType == value::analogInput && isAmong(listOutputs)) return narrow(name) + " is an output";
  }
  return {};
}
}  // namespace

tHostTask::tHostTask(const Wide& channels, i32 channelType, Status& status, i32 measured) : channelType(channelType) {
  MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
  add(channels, measured, status);
}
tHostTask::~tHostTask() {
  Status dropped;
  MAPIDestroyTask(task, nullptr, dropped);
}

void tHostTask::add(const Wide& channels, i32 measured, Status& status) {
  if (status.isFatal()) return;
  std::vector<Wide> created;
  MAPICreateChannel(*task, u"", channels, measured, channelType, 0, u"", created, status);
  count += created.size();
  Status own;
  const std::vector<Wide> names = split(channels, own);
  for (Wide module, channel; const Wide& name : names) {
    parseNameToComponentsW(name, module, channel, own);
    modules.insert(module);
  }
  if (const std::string mistake = findMistake(names, channelType); !mistake.empty()) addHint(status, mistake);
  addHints(status);
}

AttributeList tHostTask::findOfChannels(i32 id, const Wide& channels, Status& status) {
  AttributeList found;
  if (status.isFatal()) return found;
  const std::vector<Wide> names = split(channels, status);
  getChannelAttributeList(*task, id, {names.begin(), names.end()}, found, status);
  addHints(status);
  return found;
}
AttributeList tHostTask::findOfTiming(i32 id, Status& status) {
  AttributeList found;
  if (status.isFatal()) return found;
  getTimingAttributePtrList(*task, {}, id, found, status);
  addHints(status);
  return found;
}

std::vector<f64> tHostTask::read(u32 samplesPerChannel, Status& status) {
  if (status.isNotFatal() && !task->getReader()) raise(status, {code::noReaderOrWriter});
  if (status.isFatal()) return {};
  std::vector<f64> samples(samplesPerChannel * count);
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samplesPerChannel);
  u64 arrived = 0;
  task->getReader()->read(1, samplesPerChannel, strategy, arrived, 0, status);
  if (status.code == code::readTimedOutByTask)
    addHint(status, text("%u of %u samples have come", static_cast<u32>(arrived), samplesPerChannel));
  addHints(status);
  samples.resize(arrived * count);
  return samples;
}
void tHostTask::write(std::vector<f64> samples, Status& status) {
  if (status.isNotFatal() && !task->getWriter()) raise(status, {code::noReaderOrWriter});
  if (status.isNotFatal() && (samples.empty() || samples.size() % count != 0)) {
    raise(status, {code::sampleCountWrong});
    addHint(status, text("samples: %zu, channels: %zu", samples.size(), count));
  }
  if (status.isFatal()) return;
  const u32 samplesPerChannel = static_cast<u32>(samples.size() / count);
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
void tHostTask::addHints(Status& status) {
  if (status.isNotFatal()) return;
  const f64 measured = look(attribute::inputMeasurementType);
  if (status.code == code::attributeNotAvailable)
    addHint(status, "setTiming sets clocks and triggers, setChannel what concerns channels");
  if (status.code == code::valueOutOfRange && (measured == value::bridge || measured == value::strainGauge))
    addHint(status, "README.md tells which settings bridges need");
  if (status.code == code::attributeLocked) addHint(status, "stop it first: task->stop(status)");
  const bool isUnfit = status.code == code::notSupported || status.code == code::internalInconsistency;
  if (modules.size() > 1 && isUnfit) addHint(status, "README.md tells which models can share a task");
  if (channelType != value::analogInput && channelType != value::analogOutput)
    addHint(status, "a task is made with value::analogInput or value::analogOutput; what it measures comes last");
  if (isUnfit || status.code == code::unknownPhysicalChannel) addHint(status, "plugged in: " + listModules());
}
