// Registry, text, time, threads and events.
#include <gtest/gtest.h>

#include <chrono>

#include "platform/os/registry.h"
#include "platform/os/system.h"
#include "platform/qxpalu/kernel.h"
#include "platform/qxpalu/sync.h"
#include "platform/qxpalu/time.h"

namespace {
TEST(Registry, KeepsOneNodeForBothViews) {
  os::registry::set(u"SOFTWARE\\Wow6432Node\\Maker\\Images\\2", u"Version", 7u);
  os::registry::set(u"SOFTWARE\\Wow6432Node\\Maker\\Images\\1", u"Path", u"x");
  os::tRegistryKey key;
  EXPECT_EQ(key.open(u"Software\\maker\\images", os::keyRead), os::fileNotFound);
  ASSERT_EQ(key.open(u"Software\\maker\\images", os::keyRead | os::wow64_32Key), 0);
  Wide name;
  // The subkeys come in the order of their names, not of their making: "2" was set first, yet "1"
  // has index 0.
  EXPECT_EQ(key.enumerate(0, name), 0);
  EXPECT_EQ(name, u"1");
  EXPECT_EQ(key.enumerate(2, name), os::noMoreItems);

  ASSERT_EQ(key.open(u"SOFTWARE\\Wow6432Node\\Maker\\Images\\1", os::keyRead), 0);
  // One byte is offered, but "x" with its terminator takes two UTF-16 units, that is 4 bytes. The
  // type and the needed size are delivered in spite of the error.
  u32 type = 0, size = 1;
  u8 small = 0;
  EXPECT_EQ(key.query(u"path", type, &small, size), os::moreData);
  EXPECT_EQ(type, os::regSZ);
  EXPECT_EQ(size, 4u);
  os::registry::erase(u"SOFTWARE\\Wow6432Node\\Maker");
  // The key is still open, but its node went with the parent that was erased.
  EXPECT_EQ(key.query(u"path", type, nullptr, size), os::fileNotFound);
}

TEST(Text, ConvertsOnlyWhatIsValid) {
  const struct {
    std::string_view narrow;
    // The last text has 4 bytes in UTF-8 and becomes a surrogate pair, so 2 units.
    std::u16string_view wide;
  } good[] = {{"a", u"a"}, {"é€", u"é€"}, {"\xF0\x9F\x98\x80", u"\xD83D\xDE00"}};
  for (const auto& c : good) {
    std::array<char16_t, 4> wide{};
    const i32 units = os::multiByteToWide(c.narrow, wide.data(), wide.size());
    EXPECT_EQ(std::u16string_view(wide.data(), static_cast<std::size_t>(units)), c.wide);
    // Without a buffer the call only tells the size needed.
    EXPECT_EQ(os::wideToMultiByte(c.wide, nullptr, 0), static_cast<i32>(c.narrow.size()));
  }
  std::array<char16_t, 1> one{};
  EXPECT_EQ(os::multiByteToWide("ab", one.data(), 1), 0);
  EXPECT_EQ(os::lastError(), os::insufficientBuffer);
  // In turn: a continuation byte alone, an overlong zero, a sequence cut short, an encoded
  // surrogate, a value above U+10FFFF, and a byte that UTF-8 does not have.
  for (const std::string_view bad : {"\x80", "\xC0\x80", "\xE2\x82", "\xED\xA0\x80", "\xF5\x80\x80\x80", "\xFF"}) {
    EXPECT_EQ(os::multiByteToWide(bad, nullptr, 0), 0) << bad;
    EXPECT_EQ(os::lastError(), os::noUnicodeTranslation) << bad;
  }
  EXPECT_EQ(os::wideToMultiByte(u"\xD83D", nullptr, 0), 0);
}

TEST(Time, GoesByAtOnceForThoseWhoWait) {
  // In microseconds. The timer has to show the whole minute, while the real clock may advance by
  // less than ten seconds.
  constexpr u64 minute = 60'000'000;
  const auto begun = std::chrono::steady_clock::now();
  tTimerTimebaseEfficient timer;
  timer.start();
  tTimerTimeWasterSleep::sleep(minute);
  EXPECT_GE(timer.elapsed(), minute);
  EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(10));
}

TEST(Events, EachSignalLetsOneWaiterThrough) {
  i32 code = 0;
  iSyncObject* event = syncOpen({1, 3, 2, "test"}, code);
  // The same selector opens the same event, so signals through either object reach the one waiter.
  iSyncObject* same = syncOpen({1, 3, 2, "test"}, code);
  ASSERT_EQ(code, 0);
  struct tWaiter : iThread {
    iSyncObject* event = nullptr;
    void run() override {
      i32 code = 0;
      // Three passes need three signals: two come from syncSignal and the third from release.
      for (int i = 0; i < 3; ++i) event->acquire(code);
    }
  } waiter;
  waiter.event = event;
  Status status;
  iThreadController* controller = tThreadControllerFactory::create({1, &waiter}, status);
  syncSignal(event->getHandle());
  syncSignal(same->getHandle());
  same->release(code);
  // Comes before the events are closed, since the thread uses one of them.
  tThreadControllerFactory::destroy(controller, status);
  // Fetched while the object is still open; the signal after closing has only the number to go by.
  const u64 handle = event->getHandle();
  syncClose(event);
  syncClose(same);
  syncSignal(handle);
  EXPECT_EQ(syncOpen({9, 9, 9, nullptr}, code), nullptr);
  EXPECT_EQ(code, code::selectorOutOfRange);
}

TEST(KernelObjects, BringErrorsBackInTheReplyOrAsABareCode) {
  registerKernelObject("test::tKernel", [](u32 function, std::span<const std::byte>, std::span<std::byte>, Status& s) {
    if (function == 1) s.mergeCode(-1);
    if (function == 2) s.raise(-2, "kernel", 3);
  });
  Status status;
  const std::unique_ptr<iLib> library = libLoad("anywhere", status);
  library->createObject("test::tKernel", status);
  ASSERT_EQ(status.code, 0);
  std::array<std::byte, 3072> reply{};
  i32 bare = 0, code = 0;
  const tKernelCallRequest request{nullptr, 0, reply.data(), reply.size(), &bare};
  library->call(&request, sizeof request, nullptr, 0, 1, code);
  // A code merged without a place comes back in the bare field, and the first byte of the reply
  // stays 0. A raised error, as in function 2, sets that byte to 1. The code of the call itself
  // stays 0 in both cases.
  EXPECT_EQ(bare, -1);
  EXPECT_EQ(reply[0], std::byte{0});
  library->call(&request, sizeof request, nullptr, 0, 2, code);
  EXPECT_EQ(reply[0], std::byte{1});
  EXPECT_EQ(code, 0);
}
}  // namespace
