#include "qxmior/cal/internalTask.h"

#include "foundation/atExit.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/scaling.h"

namespace nOSTRA100 {
using namespace nQXMSAI100;

tInternalTask::~tInternalTask() {
  Status dropped;
  destroy(dropped);
}

void tInternalTask::destroy(Status& status) {
  withOwnStatus(status, [&](Status& own) { MAPIDestroyTask(std::exchange(task, nullptr), nullptr, own); });
}

bool tInternalTask::isThere(Status& status) const {
  if (!task) raise(status, {code::notFound});
  return status.isNotFatal();
}

void tInternalTask::create(nQXMRL120::tDriverProxy& device, const tTaskSpec& spec, Status& status) {
  if (status.isFatal()) return;
  destroy(status);
  MAPICreateTask(task, u"", u"", u"", nullptr, widenString(device.getHostname(status)), status);
  channelCount = 0;
  addChannels(spec.channels, spec.channelType, spec.measurement, status);
  isFinite = spec.mode != value::continuous;
  if (spec.terminals) {
    const bool isOutput = spec.channelType == value::analogOutput;
    setChannel(isOutput ? attribute::outputTerminalConfiguration : attribute::inputTerminalConfiguration,
               spec.terminals, status);
  }
  if (spec.timing) setTiming(attribute::sampleTimingType, spec.timing, status);
  if (spec.timing == value::sampleClock && spec.mode) setTiming(attribute::sampleMode, spec.mode, status);
  if (spec.rate != 0) setTiming(attribute::sampleClockRate, spec.rate, status);
  if (spec.samples) setTiming(attribute::samplesPerChannel, spec.samples, status);
  if (status.isFatal()) destroy(status);
}

void tInternalTask::addChannels(const Wide& names, i32 channelType, i32 measurement, Status& status) {
  std::vector<Wide> created;
  if (isThere(status)) MAPICreateChannel(*task, u"", names, measurement, channelType, 0, u"", created, status);
  channelCount += static_cast<u32>(created.size());
}

tScaling tInternalTask::getScaling(i32 coefficients, const Name& channel, Status& status) {
  const auto found = getChannel<std::vector<f64>>(coefficients, status, {channel});
  if (found.size() < 2) raise(status, {code::internalInconsistency});
  return status.isFatal() ? tScaling() : tScaling{found[0], found[1]};
}

void tInternalTask::setOutputRange(f64 maximum, i32 idleBehavior, Status& status) {
  setChannel(attribute::outputMaximum, maximum, status);
  setChannel(attribute::outputMinimum, -maximum, status);
  if (idleBehavior) setChannel(attribute::idleOutputBehavior, idleBehavior, status);
}

template <class T>
std::vector<T> tInternalTask::takeSamples(u32 samples, f64 timeout, Status& status) {
  if (!isThere(status)) return {};
  setReadTimeout(*task, timeout, status);
  if (status.isFatal()) return {};
  std::vector<T> taken(u64{samples} * channelCount);
  u64 count = 0;
  if constexpr (std::is_same_v<T, f64>) {
    nQXMSRL100::tNoninterleavedInputScalingStrategy<T> places(taken.data(), samples);
    task->getReader()->read(1, samples, places, count, 0, status);
  } else {
    nQXMSRL100::tInterleavedInputScalingStrategy<T> places(taken.data());
    task->getReader()->read(1, samples, places, count, 0, status);
  }
  if (count != samples) raise(status, {code::sampleCountWrong});
  if (status.code == code::readTimedOutByTask || status.code == code::inputStatusBit10) {
    status.clear();
    raise(status, {code::calibrationReadFailed});
  }
  if (status.isFatal()) taken.clear();
  return taken;
}

template <class T>
std::vector<T> tInternalTask::read(u32 samples, f64 timeout, Status& status, const tStep& beforeStart) {
  if (!isThere(status)) return {};
  AtExit uncommit(status, [&](Status& own) { task->uncommit(own); });
  AtExit stop(status, [&](Status& own) { task->stop(own); });
  task->commit(status);
  if (beforeStart && status.isNotFatal()) beforeStart(status);
  if (status.isNotFatal()) task->start(status);
  return takeSamples<T>(samples, timeout, status);
}

void tInternalTask::write(std::span<const f64> samples, Status& status) {
  constexpr f64 timeout = 10;  // seconds
  if (!isThere(status)) return;
  setWriteTimeout(*task, timeout, status);
  if (status.isFatal()) return;
  std::vector<f64> own(samples.begin(), samples.end());
  const u32 perChannel = static_cast<u32>(samples.size() / channelCount);
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> places(own.data(), perChannel);
  u64 count = 0;
  task->getWriter()->write(1, perChannel, places, count, status);
  if (count != perChannel) raise(status, {code::sampleCountWrong});
  if (isFinite) MAPIWaitUntilDone(*task, timeout, status);
  if (isFinite || status.isFatal()) withOwnStatus(status, [&](Status& ending) { task->stop(ending); });
}

void tInternalTask::writeCodes(std::span<const u16> scan, Status& status) {
  if (!isThere(status)) return;
  if (!task->getWriter()) return raise(status, {code::noReaderOrWriter, "tTask", 48});
  u64 count = 0;
  task->getWriter()->writeRaw(1, 1, scan.data(), count, status);
  MAPIWaitUntilDone(*task, 1, status);
}

template std::vector<f64> tInternalTask::read(u32, f64, Status&, const tStep&);
template std::vector<i16> tInternalTask::read(u32, f64, Status&, const tStep&);
template std::vector<i32> tInternalTask::read(u32, f64, Status&, const tStep&);
template std::vector<f64> tInternalTask::takeSamples(u32, f64, Status&);

void driveOutputsToZero(nQXMRL120::tDriverProxy& device, const Wide& deviceName, Status& status) {
  std::vector<Wide> names;
  Wide channels;
  if (status.isNotFatal()) get231F(deviceName, names, status);
  if (status.isFatal() || names.empty()) return;
  cpVectorToStringWc(names, channels, status);
  constexpr u64 samples = 2;
  tInternalTask task;
  AtExit end(status, [&](Status& own) { task.destroy(own); });
  task.create(device,
              {.channels = channels,
               .channelType = value::analogOutput,
               .terminals = value::differential,
               .rate = 10000,
               .samples = samples},
              status);
  task.setOutputRange(10, value::idleAtZero, status);
  task.write(std::vector<f64>(samples * names.size()), status);
}
}  // namespace nOSTRA100
