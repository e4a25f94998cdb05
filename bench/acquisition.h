/*
 * Builds a task that reads voltages from a list of channels, by sample clock and without an end,
 * and leaves the commit to its user, who can thus time it. The calls share one status, which check
 * turns into an exception.
 */
#pragma once
// A continuous acquisition, ready to be committed.
#include <stdexcept>

#include "foundation/taskAttributes.h"
#include "platform/names.h"

class tAcquisition {
 public:
  explicit tAcquisition(const Wide& channels) {  // "Dev1/ai0:7"
    using namespace nQXMSAI100;
    std::vector<Wide> created;
    MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
    MAPICreateChannel(*task, u"", channels, value::voltage, value::analogInput, 0, u"", created, status);
    setTimingAttribute(*task, attribute::sampleTimingType, value::sampleClock, status);
    setTimingAttribute(*task, attribute::sampleMode, value::continuous, status);
    check();
  }
  ~tAcquisition() { nQXMSAI100::MAPIDestroyTask(task, nullptr, status); }
  void check() const {
    if (status.code) throw std::runtime_error("status " + std::to_string(status.code));
  }

  nQXMSAI100::tTask* task = nullptr;
  Status status;
};
