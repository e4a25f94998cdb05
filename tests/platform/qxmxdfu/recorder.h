#pragma once
// A supervisor that writes down every step, and the record that it takes.
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/runtime.h"
#include "platform/qxmxdfu/settingsRecord.h"

struct tRecord : tSettingsRecord<tRecord> {
  std::string name;
  Guid device;
  std::vector<nQXMRL100::tGeneralIdentifier> resources;
  static auto fields(auto& r) { return std::tie(r.name, r.device, r.resources); }
};

class tRecorder : public nQXMRL100::iPrimitiveSupervisor {
 public:
  inline static std::vector<std::string> journal;
  inline static std::string failing;  // the entry that fails, such as "b program"

  ~tRecorder() override { note("destroy"); }
  void initialize(const nQXMRL100::iPrimitiveSettings* settings, nQXMRL100::iRuntimeEnvironment&, Status& s) override {
    take(settings);
    step("initialize", s);
  }
  void setSettings(const nQXMRL100::iPrimitiveSettings* settings, Status& s) override {
    const std::string old = name;
    take(settings);
    journal.push_back(old + " becomes " + name);
    if (journal.back() == failing) s.mergeCode(-1);
  }
  void resolvePeers(nQXMRL100::iPrimitiveSupervisorLookup&, Status& s) override { step("resolve", s); }
  void acquireResources(Status& s) override { step("acquire", s); }
  void program(Status& s) override { step("program", s); }
  void unprogram(Status& s) override { step("unprogram", s); }
  void releaseResources(Status& s) override { step("release", s); }
  void unresolvePeers(Status& s) override { step("unresolve", s); }
  void control(u32 action, Block*, Block*, Status& s) override { step(std::to_string(action), s); }
  void abort(Status&) override { ++aborts; }
  void unwind(Status& s) override { step("unwind", s); }

 private:
  void take(const nQXMRL100::iPrimitiveSettings* settings) {
    const auto& record = dynamic_cast<const tRecord&>(*settings);
    name = record.name;
    const_cast<tRecord&>(record).name = "spoilt";  // supervisors may hang what they like into their copy
  }
  void note(std::string_view what) { journal.push_back(name + " " + std::string(what)); }
  void step(std::string_view what, Status& status) {
    note(what);
    if (journal.back() == failing) status.mergeCode(-1);
  }
  std::string name = "?";
  std::atomic<u32> aborts = 0;
};
