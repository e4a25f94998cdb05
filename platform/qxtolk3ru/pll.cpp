// The chip's phase-locked loop: the simulated clocks need no lock.
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/supervisor.h"
#include "platform/qxtolk3ru/chip.h"

namespace nQXTOLK3R100 {
namespace {
struct tPLLSupervisor : nQXMRL100::tPassiveSupervisor {};

const nQXORB100::tClassImplementation registrations[]{
    registered<tPLLSettings>("nQXTOLK3R100::tPLLSettings"),
    registered<tPLLSupervisor>(nSupervisorNames::kPLLSupervisor),
};
}  // namespace
}  // namespace nQXTOLK3R100
