// Makes one of the device's counters send a pulse that a timing engine needs: as a task of its own, which follows the
// life of the task that asked for it.
#include "foundation/taskAttributes.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/settings/device.h"
#include "qxmior/supervisors/supervisor.h"

namespace nOSTRA100 {
namespace {
using nQXMSAI100::tTask;

// Lets unique_ptr own a task. A deleter has nobody to report to, so the status of the destruction
// is dropped; onReleaseResources takes the other way, which does report.
struct tDestroyTask {
  void operator()(tTask* task) const {
    Status dropped;
    nQXMSAI100::MAPIDestroyTask(task, nullptr, dropped);
  }
};

class tCounterTaskSupervisor : public tSupervisor {
 public:
  void setSettings(const iPrimitiveSettings* given, Status& status) override { copySettings(given, settings, status); }

 protected:
  void onAcquireResources(Status& status) override {
    tTask* made = nullptr;
    nQXMSAI100::MAPICreateTask(made, {}, {}, {}, nullptr, {}, status);
    // Owned before the status is looked at, so a task that was made in spite of an error is still
    // destroyed.
    task.reset(made);
    if (status.isFatal()) return;

    nQXMRL120::tDeviceIdentifier device(settings.device);
    nQXMRL120::tDeviceIdentifierManager::queryDeviceIdentifierByDeviceGUID(device, status);
    std::vector<Wide> created;
    // The channel's name joins device and counter: a device "Dev1" with the counter "ctr0" gives
    // "Dev1/ctr0".
    nQXMSAI100::MAPICreateChannel(*task, {}, device.getDeviceName() + u"/" + settings.counterName, value::pulseTicks,
                                  value::counterOutput, 0, {}, created, status);

    setChannelAttribute(*task, attribute::counterInitialDelayTicks, settings.initialDelayTicks, status);
    setChannelAttribute(*task, attribute::counterPulseTicks, settings.pulseTicks, status);
    setChannelAttribute(*task, 4465, u32{2}, status);
    setChannelAttribute(*task, attribute::counterTimebaseSource, Name(u"OnboardClock"), status);
    setChannelAttribute(*task, 4464, value::levelAsIs, status);
    setTimingAttribute(*task, attribute::startTriggerType, value::digitalEdge, status);
    setTimingAttribute(*task, attribute::startTriggerSource, Name(settings.sourceTerminal), status);
    setTimingAttribute(*task, attribute::startTriggerEdge, value::rising, status);
    // Has the settings checked as a whole now, so that a conflict is reported while resources are
    // acquired and not first at commit or start.
    task->verify(status);
  }
  // release() empties the pointer before the task is destroyed; otherwise the deleter would
  // destroy the same task again later.
  void onReleaseResources(Status& status) override { nQXMSAI100::MAPIDestroyTask(task.release(), nullptr, status); }
  // Hands the outer task's steps on to the inner one. The test for a task comes before the choice,
  // so without one every action fails; with one, an action that has no case here does nothing and
  // leaves the status alone.
  void onControl(u32 action, Status& status) override {
    if (!task) return raise(status, {code::internalInconsistency});
    switch (action) {
      case action::commit:
        return task->commit(status);
      case action::start:
        return task->start(status);
      case action::stop:
        task->stop(status);
        if (status.isNotFatal()) status.clear();  // a pulse that was cut off is no concern of the outer task
        return;
      case action::uncommit:
        return task->uncommit(status);
    }
  }

 private:
  tCounterTaskSettings settings;
  std::unique_ptr<tTask, tDestroyTask> task;  // from acquireResources to releaseResources
};

const nQXORB100::tClassImplementation registration =
    registered<tCounterTaskSupervisor>("nOSTRA100::tCounterTaskSupervisor");
}  // namespace
}  // namespace nOSTRA100
