#include "host/task.h"

#include <cmath>

#include "host/explain.h"
#include "host/text.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxvdxfu/scaling.h"
#include "platform/qxvdxfu/task/values.h"

using namespace nQXMSAI100;

static std::vector<Wide> split(const Wide& channels, Status& status) {
  std::vector<Wide> names;
  parseColonSyntaxStringToVectorW(channels, names, status);
  return names;
}

tHostTask::tHostTask(const Wide& channels, i32 channelType, Status& status, i32 measured) : channelType(channelType) {
  nQXMSAI100::tTask* made = nullptr;
  MAPICreateTask(made, u"", u"", u"", nullptr, u"", failure);
  task.reset(made);
  add(channels, measured, status);
  if (status.isNotFatal()) return;
  failure = status;
  addHint(failure, "so the task of " + narrow(channels) + " was not made");
}

template <class F>
void tHostTask::use(Status& status, F&& step) {
  status.merge(failure);
  if (status.isFatal()) return;
  nQXORB100::guarded(status.code, step);
  addHints(status);
}

void tHostTask::add(const Wide& wanted, i32 measured, Status& status) {
  const std::map<Wide, Guid> before = modules;
  use(status, [&] {
    const std::vector<Wide> names = split(wanted, status);
    for (Wide module, channel; const Wide& name : names) {
      parseNameToComponentsW(name, module, channel, status);
      const Guid device = nQXMHWCF100::findDevice(module);
      if (!device.isZero()) modules.emplace(module, device);
    }
    MAPICreateChannel(*task, u"", wanted, measured, channelType, 0, u"", channels, status);
    if (status.isFatal()) return addHint(status, findMistake(names));
    buffered = 0;
  });
  if (status.isFatal()) modules = before;  // only now, since the hints name those that were refused
}

AttributeList tHostTask::find(i32 id, const Wide& names, Status& status) const {
  const std::vector<Wide> all = split(names, status);
  AttributeList found;
  Status own;
  const auto isElsewhere = [&] { return own.code == code::attributeNotAvailable && names.empty(); };
  getChannelAttributeList(*task, id, {all.begin(), all.end()}, found, own);
  if (isElsewhere()) getTimingAttributePtrList(*task, {}, id, found, own = {});
  if (isElsewhere()) {  // buffers and transfers
    std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
    task->getDeviceExperts(devices, status);
    for (auto* device : devices)
      if (auto* one = device->getAttribute(id, status)) found.push_back(one);
  }
  if (found.empty()) status.merge(own);
  return found;
}
void tHostTask::set(i32 id, const tSetting& wanted, Status& status, const Wide& names) {
  use(status, [&] {
    if (id == attribute::inputRangeLow || id == attribute::inputRangeHigh)
      return refuse(status, code::attributeNotAvailable, "the range follows from inputMinimum and inputMaximum");
    if (id == attribute::dacRangeLow || id == attribute::dacRangeHigh)
      return refuse(status, code::attributeNotAvailable, "the range follows from outputMinimum and outputMaximum");
    for (auto* one : find(id, names, status))
      if (status.isNotFatal() && setAttribute(one, wanted, status)) setAttributeStateNotVerified(*task, status);
  });
}
void tHostTask::setSampleClock(i32 mode, f64 rate, const tSetting& samplesPerChannel, Status& status) {
  set(attribute::sampleTimingType, value::sampleClock, status);
  set(attribute::sampleMode, mode, status);
  set(attribute::sampleClockRate, rate, status);
  set(attribute::samplesPerChannel, samplesPerChannel, status);
}

f64 tHostTask::get(i32 id, Status& status) {
  f64 number = 0;
  use(status, [&] {
    task->verify(status);
    number = look(id);
    if (std::isnan(number)) raise(status, {code::attributeNotAvailable}, property(report::attribute, id));
  });
  return status.isFatal() ? 0 : number;
}
f64 tHostTask::look(i32 id) const {
  Status absent;
  const AttributeList found = find(id, u"", absent);
  return found.empty() ? NAN : numberOf(found[0], NAN);
}

std::vector<f64> tHostTask::read(u32 samplesPerChannel, Status& status) {
  constexpr u64 most = 1'000'000'000;  // 8 GB; a system may promise more memory than it has
  std::vector<f64> samples;
  u64 arrived = 0;
  use(status, [&] {
    if (!task->getReader()) return raise(status, {code::noReaderOrWriter});
    if (samplesPerChannel * channels.size() > most)
      return raise(status, {code::countTooLarge}, item(report::maximumSamples, most / channels.size()));
    samples.resize(samplesPerChannel * channels.size());
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samplesPerChannel);
    task->getReader()->read(1, samplesPerChannel, strategy, arrived, 0, status);
    if (status.code == code::readTimedOutByTask)
      addHint(status, text("%u of %u samples have come", static_cast<u32>(arrived), samplesPerChannel));
  });
  samples.resize(arrived * channels.size());
  return samples;
}
void tHostTask::write(std::vector<f64> samples, Status& status) {
  use(status, [&] {
    if (!task->getWriter()) return raise(status, {code::noReaderOrWriter});
    if (samples.empty() || samples.size() % channels.size() != 0)
      return refuse(status, code::sampleCountWrong,
                    text("samples: %zu, channels: %zu", samples.size(), channels.size()));
    const u32 samplesPerChannel = static_cast<u32>(samples.size() / channels.size());
    checkBuffer(samplesPerChannel, status);
    task->verify(status);
    const bool isReady = status.isNotFatal();  // then only the samples can be refused
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samplesPerChannel);
    u64 written = 0;
    task->getWriter()->write(1, samplesPerChannel, strategy, written, status);
    if (written > 0 && isClocked()) buffered = samplesPerChannel;
    const bool hasNoRange = look(attribute::outputMinimum) == look(attribute::outputMaximum);
    if ((status.code == code::valueOutOfRange && isReady) || (status.code == code::notFound && hasNoRange))
      addHint(status, "outputMinimum and outputMaximum set the range");
  });
}
bool tHostTask::isClocked() const { return look(attribute::sampleTimingType) == value::sampleClock; }
void tHostTask::checkBuffer(u32 samplesPerChannel, Status& status) const {
  if (!task->getWriter() || !isClocked()) return;
  const f64 mode = look(attribute::sampleMode), wanted = look(attribute::samplesPerChannel);
  if (mode == value::finite ? samplesPerChannel != wanted : mode == value::continuous && samplesPerChannel == 0)
    refuse(status, code::sampleCountWrong,
           text("written: %u of each channel, but samplesPerChannel is %.0f", samplesPerChannel, wanted));
  task->verify(status);
  const f64 places = look(attribute::outputOnboardBufferSize);
  if (look(attribute::useOnlyOnboardMemory) == 1 && samplesPerChannel > places)
    raise(status, {code::bufferExceedsOnboardMemory}, item(report::availableSamples, places),
          item(report::neededSamples, samplesPerChannel));
}
void tHostTask::waitUntilDone(Status& status) {
  use(status, [&] {
    checkBuffer(buffered, status);
    MAPIWaitUntilDone(*task, 1, status);
  });
}
void tHostTask::start(Status& status) {
  use(status, [&] {
    checkBuffer(buffered, status);
    task->start(status);
  });
}
void tHostTask::stop(Status& status) {  // after an error, too
  withOwnStatus(status, [&](Status& own) { use(own, [&] { task->stop(own); }); });
}
