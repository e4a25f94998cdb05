// Accessories that come and go are noticed and entered into the store.
#include <algorithm>
#include <atomic>

#include "platform/qxpalu/kernel.h"
#include "platform/zcs/store.h"
#include "qxmior/accessories/accessoryDetection.h"
#include "tests/platform/module/fixture.h"
#include "tests/qxmior/accessories/images.h"
#include "tests/qxmior/threads.h"

namespace {
using namespace nOSTRA100;
using modules::accessoryImage;
// The description that the R869 images name as their module; an image with another one is recorded
// as Unsupported on the PXIe-R869.
constexpr std::string_view kThermocouples = "PXIe QV 32-chan thermocouple";
constexpr std::string_view kQueue = "nOSTRA100::tAccEventQueueDispatcher";
constexpr i32 kFailure = -9;

// The defaulted comparison covers each field, so comparing two vectors checks the number of
// accessories along with their contents.
struct tStored {
  std::string productType;
  Wide name;
  u32 productID = 0, number = 0;
  bool isDisconnected = false;
  auto operator<=>(const tStored&) const = default;
};
// Walks the store and keeps the objects whose parent is the module. A pulled accessory stays in
// the result with isDisconnected set.
std::vector<tStored> accessoriesOf(const Guid& module) {
  std::vector<tStored> found;
  const auto objects = zcs::tStore::open().read();
  for (const auto& [id, object] : objects) {
    if (object.parent != module) continue;
    // The fallback also picks the type to read: 0u asks for an unsigned value, false for a bool.
    // std::get throws if the attribute holds another type.
    const auto get = [&]<class T>(i32 key, T&& none) {
      const auto attribute = object.attributes.find(key);
      return attribute == object.attributes.end() ? none : std::get<std::decay_t<T>>(attribute->second);
    };
    // The product type is the name of the class object, not an attribute of the accessory itself;
    // at throws if that class is absent.
    const Wide& type = objects.at(object.classID).name;
    found.push_back({{type.begin(), type.end()},
                     get(attribute::accessoryStoreName, zcs::tText({})),
                     get(attribute::accessoryProductID, 0u),
                     get(attribute::accessoryIdentificationNumber, 0u),
                     get(attribute::accessoryDisconnected, false)});
  }
  return found;
}
// Polls because the detection thread records in the background. After the match or 20 seconds the
// store is read once more, so a timeout fails as an ordinary comparison.
void waitFor(const Guid& module, const tStored& expected) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
  while (accessoriesOf(module) != std::vector{expected} && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(accessoriesOf(module), std::vector{expected});
}

// Takes the place of the handler registered under kQueue and passes on to the real queue whatever
// it does not refuse.
class tTroubledQueue {  // the kernel side's queue, which refuses some calls
 public:
  tTroubledQueue() {
    Status status;
    queue->createObject(kQueue, status);
    registerKernelObject(std::string(kQueue), [this](u32 function, std::span<const std::byte> input,
                                                     std::span<std::byte> output, Status& own) {
      // The function is compared first, so other calls use up no refusals. fetch_sub returns the
      // old value: with left at 1 the first matching call is refused and the next one sees 0 and
      // goes through. A refused call does not reach the queue, so a refused fetch leaves its event
      // there.
      if (function == refused && left.fetch_sub(1) > 0) return void(own.mergeCode(kFailure));
      forward(queue, function, input, output, own);
    });
  }
  // The first handler captures this, so it is replaced by one that shares ownership of the queue
  // and outlives the object.
  ~tTroubledQueue() {
    registerKernelObject(std::string(kQueue),
                         [queue = queue](u32 function, std::span<const std::byte> input, std::span<std::byte> output,
                                         Status& own) { forward(queue, function, input, output, own); });
  }
  // The count drops to zero first; otherwise refusals left over from the previous function could
  // be spent on the new one.
  void refuse(u32 function, i32 times) {
    left = 0;
    refused = function;
    left = times;
  }
  i32 countLeft() const { return left; }

 private:
  // Two codes can come back, one through the call's last argument and one through bare, whose
  // address travels in the request; the second is merged into the status. What lands in reply is
  // dropped.
  static void forward(const std::shared_ptr<iLib>& queue, u32 function, std::span<const std::byte> input,
                      std::span<std::byte> output, Status& status) {
    std::array<std::byte, 3072> reply{};
    i32 bare = 0;
    const tKernelCallRequest request{input.data(), static_cast<u32>(input.size()), reply.data(), 3072, &bare};
    queue->call(&request, sizeof request, output.data(), static_cast<u32>(output.size()), function, status.code);
    status.mergeCode(bare);
  }
  // Has to stay ahead of queue, whose initializer writes to it, since members are initialized in
  // the order of their declaration.
  Status loaded;
  std::shared_ptr<iLib> queue = libLoad("", loaded);
  std::atomic<u32> refused = 0;
  std::atomic<i32> left = 0;
};

// Ties detection to a scope. Declared after the module it is destroyed first, so the device leaves
// detection while still plugged in. The code of the removal is not checked.
struct tTakingPart {
  explicit tTakingPart(const Guid& device) : device(device) {
    addAccessoryDetectionDevice(device, status);
    EXPECT_EQ(status.code, 0);
  }
  ~tTakingPart() { removeAccessoryDetectionDevice(device, status); }
  const Guid device;
  Status status;
};

// Takes the accessory classes from the store and plugs each known one into the first model that
// supports it.
TEST(AccessoryScan, RecordsTheWholeCatalogue) {
  u32 count = 0;
  for (const auto& [id, type] : zcs::tStore::open().read()) {
    if (!type.attributes.contains(attribute::accessoryClassProductID) || type.name.empty()) continue;
    const auto& accessory = nOSTRALP100::lookupAccessoryByProductType(type.name);
    if (!accessory.known) continue;
    SCOPED_TRACE(accessory.productType);
    Status status;
    const auto caps = std::ranges::find_if(nOSTRALP100::tCapsList::all(), [&](const auto* one) {
      return nOSTRALP100::tAccessoryCapsList::isAccessorySupported(one, accessory.description, status);
    });
    // Has to end the test here, because the next statement dereferences the iterator.
    ASSERT_NE(caps, nOSTRALP100::tCapsList::all().end());
    const tPlugged module((*caps)->model, [&](tModule& m) {
      m.setAccessory(accessoryImage(1, static_cast<u16>(accessory.productID), 77, "any", accessory.description));
    });
    EXPECT_EQ(runAccessoryScan(module->getGUID(), "", status), 1u);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(accessoriesOf(module->getGUID()),
              (std::vector<tStored>{{std::string(accessory.productType), type.name, accessory.productID, 77, false}}));
    ++count;
  }
  // Without this count an empty store, or a filter that skips too much, would let the test pass
  // with nothing compared.
  EXPECT_EQ(count, 29u);
}

// The cases share one module and build on each other: the damaged image leaves number 6 from the
// case before it, now marked as disconnected, so their order matters.
TEST(AccessoryScan, RecordsWhatItFinds) {
  const Bytes known = accessoryImage(1, accessory::tbR869, 5, "x", kThermocouples);
  Bytes damaged = known, demanding = known, notifying = known;
  patch(damaged, 16, u8{6});
  patch(demanding, 22, u16{0xFFFF});
  patch(notifying, 24, u8{1});
  // These two get a matching checksum again, so that the scan acts on the changed field. The
  // damaged image keeps its old checksum.
  seal(demanding, 0);
  seal(notifying, 0);
  const struct {
    const char* name;
    Bytes image;
    // The scan returns 0 for the damaged image though its status stays clear, while an empty
    // connector counts as a success with 1.
    u32 result;
    tStored expected;
    bool isNotified = false;
  } cases[] = {
      {"known", known, 1, {"TB-R869", u"TB-R869", accessory::tbR869, 5, false}},
      {"the same with another number",
       accessoryImage(1, accessory::tbR869, 6, "x", kThermocouples),
       1,
       {"TB-R869", u"TB-R869", accessory::tbR869, 6, false}},
      {"damaged", damaged, 0, {"TB-R869", u"TB-R869", accessory::tbR869, 6, true}},
      {"unknown", accessoryImage(1, 7, 8, "New \xE9", kThermocouples), 1, {"Unknown", u"QX New \xE9", 7, 8, false}},
      {"unknown, of another maker",
       accessoryImage(2, 7, 8, "New", kThermocouples),
       1,
       {"Unknown", u"New", 7, 8, false}},
      {"for other modules",
       accessoryImage(1, accessory::tbR869, 5, "Odd", "other"),
       1,
       {"Unsupported", u"QX Odd", accessory::tbR869, 5, false}},
      {"for better modules", demanding, 1, {"Unsupported", u"QX x", accessory::tbR869, 5, false}},
      {"none", {}, 1, {"Unsupported", u"QX x", accessory::tbR869, 5, true}},
      {"with a word to the driver", notifying, 1, {"TB-R869", u"TB-R869", accessory::tbR869, 5, false}, true},
  };
  const tPlugged module("PXIe-R869");
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    module->setAccessory(test.image);
    // The counts below are to cover this one scan.
    module->traffic.clear();
    Status status;
    EXPECT_EQ(runAccessoryScan(module->getGUID(), "", status), test.result);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(accessoriesOf(module->getGUID()), std::vector{test.expected});
    const auto count = [&](u32 command) {
      return std::ranges::count(module->traffic, command, &modules::tTraffic::number);
    };
    EXPECT_EQ(count(kDriverCmdAccessoryScanDone), 1);
    EXPECT_EQ(count(kDriverCmdAccessoryChanged), test.isNotified);
  }
  module->setAccessory(known);
  // A failure at any of these steps makes the scan return 0 and hand on the code, even at the
  // closing message that the scan is done.
  for (const u32 command : {kDriverCmdGetProductID, kDriverCmdGetAccessoryIdentity, kDriverCmdRefreshAccessoryEEPROM,
                            kDriverCmdReadAccessoryEEPROM, kDriverCmdAccessoryScanDone}) {
    SCOPED_TRACE(command);
    Status status;
    module->fail(command, kFailure);
    EXPECT_EQ(runAccessoryScan(module->getGUID(), "", status), 0u);
    EXPECT_EQ(status.code, kFailure);
  }
}

TEST(AccessoryDetection, NoticesEveryChange) {
  const std::size_t threads = countThreads();
  {
    const tPlugged module(
        "PXIe-R869", [](tModule& m) { m.setAccessory(accessoryImage(1, accessory::tbR869, 1, "", kThermocouples)); });
    const Guid device = module->getGUID();
    const tTakingPart part(device);
    EXPECT_EQ(countThreads(), threads + 1);
    Status status;
    // Adding a device twice is an error, whereas removing one that was never added, as below, is
    // not.
    addAccessoryDetectionDevice(device, status);
    EXPECT_EQ(status.code, code::internalInconsistency);
    removeAccessoryDetectionDevice(Guid::parse("{00112233-4455-6677-8899-aabbccddeeff}"), status = {});
    EXPECT_EQ(status.code, 0);

    postDeviceInitialized(device, status);
    waitFor(device, {"TB-R869", u"TB-R869", accessory::tbR869, 1, false});
    module->setAccessory(accessoryImage(1, accessory::tcR869, 2, "", kThermocouples));
    waitFor(device, {"TC-R869", u"TC-R869", accessory::tcR869, 2, false});
    module->setAccessory({});
    waitFor(device, {"TC-R869", u"TC-R869", accessory::tcR869, 2, true});
    // Number 1 with no content. With this block the accessory is recorded under a class with a
    // blank name although its product ID is that of a TB-R869.
    const modules::tAccessoryBlock unknown{1, {}};
    module->setAccessory(accessoryImage(1, accessory::tbR869, 3, "Worn", kThermocouples, {&unknown, 1}));
    waitFor(device, {"", u"QX Worn", accessory::tbR869, 3, false});  // recorded nevertheless, after many attempts
  }
  // Counted right after the scope, so the removal must wait for the thread to end, not merely ask
  // it to.
  EXPECT_EQ(countThreads(), threads);
}

TEST(AccessoryDetection, OutlivesTroubleWithTheQueue) {
  // Declared first and so destroyed last, after the detection threads that call through it have
  // ended.
  tTroubledQueue queue;
  const std::size_t threads = countThreads();
  const tPlugged module("PXIe-R869");
  const Guid device = module->getGUID();
  const auto other = std::make_shared<tModule>("PXIe-R869", u"Dev2");
  modules::plugIn(other);
  {
    const tTakingPart part(device);
    // The fetch for the other module's event is the one refused. The loop below waits until that
    // has happened, so the refusal cannot hit the event of the second accessory instead.
    queue.refuse(accessoryQueue::fetchEvent, 1);
    other->setAccessory(accessoryImage(1, accessory::tbR869, 98, "", kThermocouples));
    while (queue.countLeft() > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    module->setAccessory(accessoryImage(1, accessory::tbR869, 99, "", kThermocouples));
    waitFor(device, {"TB-R869", u"TB-R869", accessory::tbR869, 99, false});
    waitFor(other->getGUID(),
            {"TB-R869", u"TB-R869", accessory::tbR869, 98, false});  // its event was left in the queue
    modules::unplug(other->getGUID());
    queue.refuse(accessoryQueue::postEvent, 1000);  // the thread must end without its stop event
  }
  EXPECT_EQ(countThreads(), threads);
  // This also replaces what is left of the thousand refusals, so postEvent gets through again. The
  // failed start must leave no thread behind.
  queue.refuse(accessoryQueue::registerWakeUpEvent, 1);
  Status status;
  addAccessoryDetectionDevice(device, status);
  EXPECT_EQ(status.code, kFailure);
  EXPECT_EQ(countThreads(), threads);
  const tTakingPart again(device);  // a fresh thread takes the events that are left
  module->setAccessory(accessoryImage(1, accessory::tcR869, 5, "", kThermocouples));
  waitFor(device, {"TC-R869", u"TC-R869", accessory::tcR869, 5, false});
}

// Six modules join and leave detection side by side, 20 rounds each, so the shared thread may
// start and stop many times.
TEST(AccessoryDetection, ModulesComeAndGoAtOnce) {
  const std::size_t threads = countThreads();
  std::vector<std::thread> users;
  for (u32 user = 0; user < 6; ++user) {
    users.emplace_back([user] {
      const auto module = std::make_shared<tModule>("PXIe-R869", Wide(1, static_cast<char16_t>(u'A' + user)));
      for (u32 round = 0; round < 20; ++round) {
        modules::plugIn(module);
        {
          const tTakingPart part(module->getGUID());
          // The round serves as the accessory's number, so a record from an earlier round cannot
          // satisfy the wait.
          module->setAccessory(accessoryImage(1, accessory::tbR869, round, "", kThermocouples));
          if (round % 3 == 0) waitFor(module->getGUID(), {"TB-R869", u"TB-R869", accessory::tbR869, round, false});
          // Rounds 0, 3, 6 wait for the record, rounds 1, 4, 7 pull the module while it still
          // takes part, and the others leave at once, perhaps with the event pending. In the
          // second kind the unplug below is a repeated one.
          if (round % 3 == 1) modules::unplug(module->getGUID());
        }
        modules::unplug(module->getGUID());
      }
    });
  }
  // The users must be gone before the count, or they would be counted too.
  for (std::thread& user : users) user.join();
  EXPECT_EQ(countThreads(), threads);
}
}  // namespace
