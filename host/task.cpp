#include "host/task.h"

#include <cmath>
#include <set>

#include "host/explain.h"
#include "host/text.h"
#include "platform/module/module.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxvdxfu/scaling.h"
#include "platform/qxvdxfu/task/values.h"
#include "platform/zcs/store.h"

using namespace nQXMSAI100;

namespace {
std::string listModules() {  // "Dev1/ai0:7 of a PXIe-R812"
  std::set<std::string> modules;
  for (const auto& [id, object] : zcs::tStore::open().read()) {
    const auto module = modules::findModule(id);
    if (!module) continue;
    std::vector<Wide> names;
    Wide channels;
    Status own;
    get231E(module->getName(), names, own);
    get231F(module->getName(), names, own);
    cpVectorToStringWc(names, channels, own);
    combineChannelListUsingRangeSyntaxW(channels, own);
    modules.insert(narrow(channels) + " of a " + std::string(module->model.name));
  }
  std::string list;
  for (const std::string& one : modules) list += (list.empty() ? "" : ", ") + one;
  return list;
}
std::vector<Wide> split(const Wide& channels, Status& status) {
  std::vector<Wide> names;
  parseColonSyntaxStringToVectorW(channels, names, status);
  return names;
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
  if (status.code == code::unknownPhysicalChannel) {
    Status own;
    for (Wide device, channel; const Wide& name : split(channels, own)) {
      parseNameToComponentsW(name, device, channel, own);
      if (nQXMHWCF100::findDevice(device).isZero()) addHint(status, "there is no module " + narrow(device));
    }
  }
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
  if (status.isNotFatal() && samples.size() % count != 0)
    raise(status, {code::sampleCountWrong}, item(report::channelCount, count));
  if (status.isFatal()) return;
  const u32 samplesPerChannel = static_cast<u32>(samples.size() / count);
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samplesPerChannel);
  u64 written = 0;
  task->getWriter()->write(1, samplesPerChannel, strategy, written, status);
  if (status.isFatal() && get(attribute::outputMinimum) == get(attribute::outputMaximum))
    addHint(status, "set outputMinimum and outputMaximum");
  addHints(status);
}
void tHostTask::waitUntilDone(Status& status) {
  if (status.isNotFatal()) MAPIWaitUntilDone(*task, 1, status);
}

f64 tHostTask::get(i32 id) {
  Status absent;
  AttributeList found;
  getChannelAttributeList(*task, id, {}, found, absent);
  return found.empty() ? NAN : numberOf(found[0], NAN);
}
void tHostTask::addHints(Status& status) {
  if (status.isNotFatal()) return;
  const f64 measured = get(attribute::inputMeasurementType);
  if (status.code == code::attributeNotAvailable)
    addHint(status, "setTiming sets clocks and triggers, setChannel what concerns channels");
  if (status.code == code::valueOutOfRange && (measured == value::bridge || measured == value::strainGauge))
    addHint(status, "README.md tells what bridges accept");
  if (channelType != value::analogInput && channelType != value::analogOutput)
    addHint(status, "a task is made with value::analogInput or value::analogOutput; what it measures comes last");
  for (const i32 one : {code::unknownPhysicalChannel, code::notSupported, code::internalInconsistency})
    if (status.code == one) addHint(status, "plugged in: " + listModules());
}
