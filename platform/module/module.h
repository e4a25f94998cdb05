#pragma once
// One simulated module: what answers on the kernel side of the driver channel.
#include <optional>
#include <thread>

#include "platform/module/call.h"
#include "platform/module/memory.h"
#include "platform/module/streams.h"
#include "platform/qxmxdfu/driverProxy.h"

namespace modules {
struct tTraffic {
  std::string receiver;  // "driver", or the class name of a supervisor, "nOSTRA100::tEEPROMSupervisor"
  u32 number = 0;        // command or action; 0: a supervisor got its record, which is the input
  std::vector<std::byte> input;
  i32 code = 0;             // what was answered
  u64 order = nextOrder();  // over all modules

 private:
  static u64 nextOrder();
};

class tModule : public iModule {
 public:
  // The model as "PXIe-Rnnn"; an unknown one throws std::invalid_argument.
  tModule(std::string_view model, Wide name, std::string hostname = {});

  const tModel& model;
  const tFamily& family;
  tMemory memory;
  tBench bench;  // what is connected to the terminals

  // For tests. A change takes effect at the next command.
  bool isSimulated = false;             // a device that the component itself treats as simulated
  double temperature = 25.0;            // degrees Celsius, of the module and its cold junctions
  double reference = family.reference;  // volts, inside; a calibration measures how far it has drifted
  double startLag = 0;         // seconds by which its measurements begin late, unless another module starts them
  std::map<u32, u32> answers;  // words and masks that a query gives, by its number or attribute; absent: 0
  void setAccessory(std::vector<std::byte> image);  // accessoryImage; empty: none
  void fail(u32 number, i32 code, u32 times = 1);   // the next commands or messages of that number
  void failAfter(u32 commands, i32 code);  // the one behind the next so many of this thread, whatever its number
  std::deque<tTraffic> traffic;            // the latest of what has arrived

  const Guid& getGUID() const override { return guid; }
  const Wide& getName() const override { return name; }
  const std::string& getHostname() const override { return hostname; }
  void control(u32 command, Block* input, Block* output, Status& status) override;
  void describe(zcs::tObject& object) const override;

  // For the supervisors, which share the lock, the traffic and `fail` with the driver commands.
  std::recursive_mutex lock;
  tSignals signals;
  std::map<std::pair<u32, u32>, u32> words;  // written by a message and kept, by its number and the instance
  u32 word(u32 number, u32 instance) const;  // absent: 0
  double terminalScale = 1;                  // what terminals carry for each volt that reaches the module
  bool isInUpdateMode() const { return firmwareBeforeUpdate.has_value(); }
  u32 answer(u32 key) const;
  void keep(tTraffic&& message);  // in `traffic`
  using tGuard = std::unique_lock<std::recursive_mutex>;
  void respond(std::string_view receiver, u32 number, Block* input, Block* output, Status& status,
               const std::function<void(tCall& call, tGuard& guard)>& handler);

 private:
  using tVersions = std::array<u32, 2>;  // first words of the firmware image
  tVersions firmware() const;
  void execute(u32 command, tCall& call);
  void accessFlash(u32 command, tCall& call);
  void accessAccessory(u32 command, tCall& call);

  Guid guid;
  Wide name;
  std::string hostname;
  u32 serialNumber;
  std::optional<tVersions> firmwareBeforeUpdate;  // runs on while an update writes; set in update mode
  std::vector<std::byte> accessory;
  struct tFailure {
    i32 code = 0;
    u32 times = 0;
  };
  std::map<u32, tFailure> failures;
  i32 cutOff = 0;
  u32 untilCutOff = 0;
  std::thread::id cutOffThread;
};

std::shared_ptr<tModule> findModule(const Guid& device);  // null when there is none

class tPlugged {  // a module in its slot for as long as this lives; then the system forgets it
 public:
  explicit tPlugged(std::shared_ptr<tModule> module);
  explicit tPlugged(std::string_view model, Wide name = u"Dev1");
  tPlugged(std::string_view model, const std::function<void(tModule&)>& prepare, Wide name = u"Dev1");
  tPlugged(const tPlugged&) = delete;
  ~tPlugged();
  tModule* operator->() const { return module.get(); }
  tModule& operator*() const { return *module; }
  const std::shared_ptr<tModule> module;
};
}  // namespace modules
