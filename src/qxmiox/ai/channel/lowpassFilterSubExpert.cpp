/*
 * Picks the lowest offered cutoff that is not below the requested one and raises an error if there
 * is none. The search takes the first match, so the list must ascend, and it must outlive this
 * object, which keeps only a view.
 */
#include "qxmiox/ai/channel/lowpassFilterSubExpert.h"

#include <algorithm>

#include "qxmiox/numbers.h"

namespace nOSTRAX100 {
void tPXIe_QV_AILowpassFilterSubExpert::initialize(tMIOAttributeMap& map, const nOSTRALP100::tDeviceCaps& caps,
                                                   Status& status) {
  if (caps.input) cutoffs = caps.input->frontEnd.cutoffs;
  map.registerAttributes(status, enable, cutoff);
}

void tPXIe_QV_AILowpassFilterSubExpert::commit(Status& status) {
  if (status.isFatal()) return;
  setting = 0;
  if (read(enable, status) != 1) return;
  const f64 wanted = read(cutoff, status);
  const auto found =
      std::ranges::find_if(cutoffs, [=](f64 offered) { return offered > wanted || near(offered, wanted, 1e-7); });
  if (found == cutoffs.end()) {
    return raise(status, {code::cutoffNotSupported}, property(report::relatedAttribute, cutoff.id),
                 item(report::requestedValue, wanted),
                 item(report::supportedValues, std::vector<f64>(cutoffs.begin(), cutoffs.end())));
  }
  // Counts from the end: of 100, 1000 and 10000, a request for 500 finds 1000 and gives setting 2.
  setting = static_cast<u32>(cutoffs.end() - found);
  cutoff.setValue(*found, status);
}
}  // namespace nOSTRAX100
