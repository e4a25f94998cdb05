// Text, host names, registry values and digests.
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "foundation/channelIndex.h"
#include "foundation/configurationStore.h"
#include "foundation/digest.h"
#include "foundation/driverParameters.h"
#include "foundation/folding.h"
#include "foundation/hostName.h"
#include "foundation/registryUtils.h"
#include "foundation/stateTracker.h"
#include "foundation/text.h"
#include "foundation/thread.h"
#include "foundation/trace.h"
#include "platform/names.h"
#include "platform/os/library.h"

// Exercises the small helpers the rest of the library leans on: text conversion, host and registry
// lookups, driver parameters, the configuration store, state tracking, threads, trace lines,
// digests, channel numbers and case folding. Several of them keep state for the whole process, so
// tests use value names of their own, undo what they switch, or run in a child process. Where
// failures share a code, the line number in the status tells which check answered.
TEST(Text, Conversions) {
  Status status;
  // The same byte 0xE9 is treated in two ways: widenString fills with zeros and gives 0x00E9,
  // narrowToWideString extends the sign and gives 0xFFE9. The way back keeps the low byte only, so
  // 0x20AC becomes 0xAC.
  EXPECT_EQ(widenString("a\xE9"), u"a\u00E9");
  EXPECT_EQ(nString::narrowToWideString("a\xE9"), u"a\uFFE9");
  EXPECT_EQ(nString::wideToNarrowString(u"a\u20AC"), "a\xAC");
  EXPECT_EQ(nString::multiByteToWideString("\xE2\x82\xAC", status), u"\u20AC");
  EXPECT_EQ(nString::wideToMultiByteString(u"\u20AC", status), "\xE2\x82\xAC");
  EXPECT_EQ(nString::multiByteToWideString("", status), u"");
  EXPECT_EQ(status.code, 0);
  // The largest 64-bit number has 20 digits and needs one place for the terminator. The returned
  // pointer stands on that terminator, so the difference is the length.
  char digits[21];
  EXPECT_EQ(formatDecimal(digits, ~u64{0}) - digits, 20);
  EXPECT_STREQ(digits, "18446744073709551615");
}

TEST(Text, Failures) {
  char16_t units[2];
  char bytes[2];
  // Its length of 2^31 no longer fits a signed 32-bit count and must be refused before the two
  // real bytes are touched.
  const std::string_view endless(bytes, std::size_t{1} << 31);  // never read
  const std::u16string_view text = u"abc";
  const struct {
    std::function<u64(Status&)> convert;
    // With a buffer that is too small the answer is the number of units that fitted, 2 of "abc".
    // Without a buffer wideToNarrow answers the length needed, 3, and reports nothing.
    u64 answer;
    i32 code;
    u32 line;
  } cases[]{
      {[&](Status& s) { return nString::multiByteToWideString("\xFF", s).size(); }, 0, code::narrowToWideFailed, 1739},
      {[&](Status& s) { return nString::wideToMultiByteString(u"\xD800", s).size(); }, 0, code::wideToNarrowFailed,
       1795},
      {[&](Status& s) { return nString::multiByteToWideString(endless, s).size(); }, 0, code::lengthTooLarge, 1707},
      {[&](Status& s) { return nString::multiByteToWide("abc", units, s); }, 2, code::bufferTooSmall, 1735},
      {[&](Status& s) { return nString::multiByteToWide("abc", std::span(units, 0), s); }, 0, code::bufferTooSmall,
       1723},
      {[&](Status& s) { return nString::wideToMultiByte(text, bytes, s); }, 2, code::bufferTooSmall, 1791},
      {[&](Status& s) { return nString::wideToNarrow(text, bytes, s); }, 2, code::bufferTooSmall, 2348},
      {[&](Status& s) { return nString::wideToNarrow(text, {}, s); }, 3, 0, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.line);
    Status status;
    EXPECT_EQ(c.convert(status), c.answer);
    EXPECT_EQ(status.code, c.code);
    EXPECT_EQ(status.getLine(), c.line);
  }
}

TEST(Host, KnowsItself) {
  Status status;
  // An empty name counts as this computer, just like the loopback address and its own name.
  for (const std::string& name : {std::string(), std::string("127.0.0.1"), std::string("localhost"), os::hostName()}) {
    EXPECT_TRUE(isLoopbackHost(name, status)) << name;
    EXPECT_TRUE(isLoopbackHost(widenString(name), status)) << name;
  }
  EXPECT_FALSE(isLoopbackHost(os::hostName() + "x", status));
  // An error already in the status turns the answer to false, even for the empty name accepted
  // above.
  status.mergeCode(-1);
  EXPECT_FALSE(isLoopbackHost("", status));
}

TEST(Host, InstallPath) {
  constexpr std::u16string_view key = u"SOFTWARE\\Wow6432Node\\Korvalen\\QX-Vandex\\CurrentVersion";
  // Takes a fresh status each time, so the line belongs to this call. A missing key and a value of
  // the wrong type share one code and differ only there.
  const auto line = [] {
    Status status;
    EXPECT_EQ(readDriverInstallPath(status), u"");
    EXPECT_EQ(status.code, code::fileOrKeyNotOpened);
    return status.getLine();
  };
  os::registry::erase(key);
  EXPECT_EQ(line(), 168u);
  os::registry::set(key, u"Path", 7u);
  EXPECT_EQ(line(), 181u);
  os::registry::set(key, u"Path", u"C:\\Vandex\\");
  Status status;
  EXPECT_EQ(readDriverInstallPath(status), u"C:\\Vandex\\");
  EXPECT_EQ(status.code, 0);
}

namespace {
constexpr std::u16string_view parameters = u"SYSTEM\\CurrentControlSet\\Services\\ostrak\\Parameters";
}

TEST(DriverParameters, ReadOnceUnlessAskedAgain) {
  Status status;
  // A missing value reads as 0 without an error, and that 0 is remembered. Setting the value
  // afterwards stays unseen until a call asks for a new read, which also replaces what is
  // remembered.
  EXPECT_EQ(getGlobalDriverParameter(u"Later", status), 0u);
  os::registry::set(parameters, u"Later", 3u);
  EXPECT_EQ(getGlobalDriverParameter(u"Later", status), 0u);
  EXPECT_EQ(getGlobalDriverParameter(u"Later", status, true), 3u);
  EXPECT_EQ(getGlobalDriverParameter(u"Later", status), 3u);
  EXPECT_EQ(status.code, 0);

  os::registry::set(parameters, u"Text", u"no number");
  EXPECT_EQ(getGlobalDriverParameter(u"Text", status), 0u);
  EXPECT_EQ(status.code, code::internalInconsistency);
  os::registry::set(parameters, u"Text", 4u);  // the failure was not kept
  status.clear();
  EXPECT_EQ(getGlobalDriverParameter(u"Text", status), 4u);

  // Uses a name not read before, so the call has to go to the registry instead of being answered
  // from memory. The failure is lifted at the end, because other tests read the same key.
  os::registry::fail(parameters, os::accessDenied);
  getGlobalDriverParameter(u"Other", status);
  EXPECT_EQ(status.code, code::registryReadFailed);
  os::registry::fail(parameters, 0);
}

TEST(DriverParameters, ManyThreads) {
  os::registry::set(parameters, u"Shared", 1u);
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([i] {
      for (int round = 0; round < 200; ++round) {
        Status status;
        // Each thread forces a new read in different rounds, so reads from memory and replacements
        // overlap.
        EXPECT_EQ(getGlobalDriverParameter(u"Shared", status, round % 7 == i), 1u);
        // All threads run through the same fifty names, which makes them add entries while others
        // look some up.
        getGlobalDriverParameter(Wide(u"P") + static_cast<char16_t>(u'0' + round % 50), status);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
}

namespace {  // the store is looked for once a process, so each case runs in a process of its own
constexpr std::u16string_view storeKey = u"Software\\Korvalen\\Halcyra";
constexpr std::u16string_view storeKey32 = u"Software\\Wow6432Node\\Korvalen\\Halcyra";
std::atomic<int> storesFound = 0;  // several threads ask for the store
// Needs no atomic, since the store is initialized only after the threads have been joined.
int initializations = 0;

// Reports success but hands over no store, which getConfiguration must turn into resultFailed.
i32 findNothing(const char16_t*, u32, std::shared_ptr<nQXMHWCF100::IzcsStorage>&) {
  ++storesFound;
  return 0;
}
i32 initializeBadly(u32) {
  ++initializations;
  return -77;
}

// Runs in the child process and answers through its exit code. When the library is found, four
// threads and one direct call make five lookups. The first initialization passes on -77 and the
// second answers 0 without calling the library again.
void tryStore(bool isExpected) {
  os::installLibrary(u"S:\\zcs.dll", {{"zcsGetConfiguration", reinterpret_cast<os::tSymbol>(findNothing)},
                                      {"zcsInitialize", reinterpret_cast<os::tSymbol>(initializeBadly)}});
  os::installLibrary(u"S:\\zcsutils.dll", {});
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) threads.emplace_back([] { getConfiguration(0, nullptr); });
  for (std::thread& thread : threads) thread.join();
  i32 result = 0;
  bool isGood = !getConfiguration(0, nullptr, &result) && result == resultFailed;
  isGood &= storesFound == (isExpected ? 5 : 0);
  isGood &= initializeConfigurationStore() == (isExpected ? -77 : 0) && initializeConfigurationStore() == 0;
  isGood &= initializations == (isExpected ? 1 : 0);
  // Ends the child at once, without running static destructors or the remaining tests.
  std::_Exit(isGood ? 0 : 1);
}
}  // namespace

TEST(ConfigurationStoreDeathTest, IsFoundThroughTheRegistry) {
  using tSetUp = std::function<void()>;
  // 3 + 257 gives 260 characters, too long to be used as a path, so the next value has to be
  // tried.
  const Wide longPath = u"S:\\" + Wide(257, u'x');
  const struct {
    tSetUp setUp;
    // Paths that are empty, too long or lead to no library are passed over for the next value, and
    // a number does not count as a path. The 32-bit key is consulted only if the first key exists,
    // which is why one case sets an unrelated value there.
    bool isFound;
  } cases[]{
      {[] {}, false},
      {[] { os::registry::set(storeKey, u"SelfRegisteredZcsPath", u"S:\\"); }, true},
      {[] { os::registry::set(storeKey, u"CurrentZcsPath", u"S:\\"); }, true},
      {[] { os::registry::set(storeKey, u"CurrentPath", u"S:\\"); }, true},
      {[] {
         os::registry::set(storeKey, u"SelfRegisteredZcsPath", u"");
         os::registry::set(storeKey, u"CurrentZcsPath", u"T:\\");
         os::registry::set(storeKey, u"SelfRegisteredPath", u"S:\\");
       },
       true},
      {[] {
         os::registry::set(storeKey, u"Other", 1u);
         os::registry::set(storeKey32, u"SelfRegisteredZcsPath", u"S:\\");
       },
       true},
      {[] { os::registry::set(storeKey32, u"SelfRegisteredZcsPath", u"S:\\"); }, false},  // without the first key
      {[&] {
         os::registry::set(storeKey, u"SelfRegisteredZcsPath", longPath);
         os::registry::set(storeKey, u"CurrentZcsPath", u"S:\\");
       },
       true},
      {[] { os::registry::set(storeKey, u"CurrentZcsPath", 5u); }, false},
  };
  // The fast style forks, so the child inherits the state of this process. Nothing here may ask
  // for the store before, or the children would start with a finished lookup.
  GTEST_FLAG_SET(death_test_style, "fast");
  for (const auto& c : cases) {
    EXPECT_EXIT(
        {
          os::registry::erase(storeKey);
          os::registry::erase(storeKey32);
          c.setUp();
          tryStore(c.isFound);
        },
        testing::ExitedWithCode(0), "")
        << &c - cases;
  }
}

TEST(StateTracker, FollowsTheLifeCycle) {
  using namespace supervisorState;
  nQXMRTB100::tSupStateTracker tracker;
  Status good, bad;
  good.code = 5;  // a warning stops nothing
  bad.code = -1;
  const auto after = [&](u32 step, const Status& status) {
    tracker.leaveTransition(step, status);
    return tracker.getState();
  };
  // A status with an error makes setSupported ignore the request.
  tracker.setSupported(action::commit, true, bad);
  EXPECT_FALSE(tracker.isSupported(action::commit));
  EXPECT_FALSE(tracker.isSupported(transition::unprogram));
  EXPECT_EQ(after(transition::initialize, good), initialized);
  EXPECT_EQ(after(transition::resolvePeers, good), peersResolved);
  EXPECT_EQ(after(transition::acquireResources, good), resourcesAcquired);
  // Steps that build up need a good status: a failed program leaves the tracker where it was.
  EXPECT_EQ(after(transition::program, bad), resourcesAcquired);
  EXPECT_EQ(after(transition::unwind, bad), resourcesAcquired);
  EXPECT_EQ(after(transition::program, good), programmed);
  const struct {
    std::vector<u32> actions;
    // Where stop and timingStop lead. If either timing action is supported, stop halts in stopped
    // and timingStop goes on from there; otherwise stop goes all the way. The resting state is
    // committed if commit or uncommit is supported, else programmed.
    u32 stopped, timingStopped;
  } cases[]{{{action::start, action::stop}, programmed, programmed},
            {{action::commit, action::start}, committed, committed},
            {{action::timingStop}, stopped, programmed},
            {{action::timingStart, action::uncommit}, stopped, committed}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    // Clears what the previous case switched on, as the tracker is shared by all of them.
    for (const u32 one : {1u, 2u, 3u, 4u, action::timingStart, action::timingStop})
      tracker.setSupported(one, false, good);
    for (const u32 one : c.actions) tracker.setSupported(one, true, good);
    EXPECT_EQ(after(action::start, good), running);
    // Steps that take down count even with an error, so the state cannot get stuck in running.
    EXPECT_EQ(after(action::stop, bad), c.stopped);
    EXPECT_EQ(after(action::timingStop, bad), c.timingStopped);
  }
  EXPECT_EQ(after(action::start, good), running);
  EXPECT_EQ(after(transition::unwind, bad), programmed);
  EXPECT_EQ(after(transition::program, good), programmed);
  tracker.setSupported(action::commit, true, good);
  EXPECT_EQ(after(action::commit, good), committed);
  // The rest of the way down also runs with an error and must still undo one level at a time.
  EXPECT_EQ(after(action::uncommit, bad), programmed);
  EXPECT_EQ(after(transition::unprogram, bad), resourcesAcquired);
  EXPECT_EQ(after(transition::releaseResources, bad), peersResolved);
  EXPECT_EQ(after(transition::unresolvePeers, bad), initialized);
}

TEST(Thread, OneWorkAtATime) {
  struct tWork : iThread {
    std::mutex gate;
    int runs = 0;
    void run() override {
      std::lock_guard lock(gate);
      ++runs;
    }
  } work;
  nOSTRA100::nQXAPAL000::tThreadController controller;
  Status status;
  controller.setPriority(1, status);
  EXPECT_EQ(status.code, code::noThread);
  // The status still carries noThread from the line above.
  controller.start(work, status);  // an error keeps it from starting
  EXPECT_FALSE(controller.isRunning());
  status.clear();
  {
    // Holding the gate keeps the first run from finishing, so the second start is certain to meet
    // a running thread. The lock must be released before join, or both sides would wait for each
    // other.
    std::lock_guard lock(work.gate);
    controller.start(work, status);
    EXPECT_EQ(status.code, 0);
    controller.start(work, status);
    EXPECT_EQ(status.code, code::threadRunning);
  }
  controller.join();
  status.clear();
  controller.start(work, status);
  controller.setPriority(99, status);
  // Until it is joined the thread still belongs to the controller, so the priority itself is what
  // gets refused here, even if the run has already ended.
  EXPECT_EQ(status.getLine(), 884u);
  controller.join();
  // Joining again without a thread must simply return.
  controller.join();
  EXPECT_EQ(work.runs, 2);
}

TEST(Trace, LinesStandInColumns) {
  using nOSTRA100::nQXAPAL000::trace, nOSTRA100::nQXAPAL000::tTrace;
  const std::string longName = "x0123456789012345678901234567890123";
  testing::internal::CaptureStderr();
  trace.write({"", "dedoza", 0, "statusUtils", 29}, "first\n");
  tTrace::indentation = 2;
  trace.write({"", "qxvdxfu.dll", 0, longName.c_str(), 12345}, "second\n");
  // The indentation is static, so it would otherwise shift the following lines too.
  tTrace::indentation = 0;
  trace.write({"", "", 0, "", 0}, std::string(600, 'x'));
  const std::string text = testing::internal::GetCapturedStderr();
  const std::string lines =
      "[    dedoza|                     statusUtils|0029] first\n"
      "[xvdxfu.dll|" +
      longName.substr(longName.size() - 32) + "|2345]   second\n";
  EXPECT_EQ(text.substr(0, lines.size()), lines);
  // The 600 characters are cut so that the whole output of that call, column heads included, is
  // 511 long.
  EXPECT_EQ(text.size(), lines.size() + 511);
}

TEST(Digest, KnownAnswers) {
  const auto hex = [](const tDigest& digest) {
    std::string text;
    for (const std::byte byte : digest) {
      char two[3];
      std::snprintf(two, sizeof two, "%02x", std::to_integer<unsigned>(byte));
      text += two;
    }
    return text;
  };
  const std::pair<std::string, const char*> cases[]{
      {"", "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855"},
      {"abc", "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad"},
      {"abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq",
       "248d6a61d20638b8e5c026930c3e6039a33ce45964ff2167f6ecedd419db06c1"},
      {std::string(1000000, 'a'), "cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0"}};
  for (const auto& [message, digest] : cases) {
    const auto bytes = std::as_bytes(std::span(message));
    // The pieces cross the 64-byte block in different ways: byte by byte, 55, which is the most
    // that fits one block with its padding, exactly one block, and several blocks with a
    // remainder. The digest must not depend on the cut.
    for (const std::size_t step : {std::size_t{1}, std::size_t{55}, std::size_t{64}, std::size_t{1000}}) {
      tSHA256 sha;
      for (std::size_t at = 0; at < bytes.size(); at += step) {
        sha.update(bytes.subspan(at, std::min(step, bytes.size() - at)));
      }
      EXPECT_EQ(hex(sha.finish()), digest) << step;
    }
  }
  // 32 bytes need 43 characters, and one "=" fills the last group of four.
  EXPECT_EQ(toBase64({}), std::string(43, 'A') + "=");
  EXPECT_EQ(toBase64(tSHA256().finish()), "47DEQpj8HBSa+/TImW+5JCeuQeRkm5NMpJWZG3hSuFU=");
}

TEST(ChannelIndex, LeavesEverySecondBlockOut) {
  // Channels come in blocks of eight and only the even blocks count: 39 is place 7 of block 4, the
  // third one kept, so 2 * 8 + 7 = 23. Odd blocks and everything from 56 on are refused, written
  // here as -1, with 0 as the answer.
  const std::pair<u32, i32> cases[]{{7, 7},   {16, 8},  {39, 23}, {55, 31}, {8, -1},
                                    {15, -1}, {24, -1}, {56, -1}, {64, -1}};
  for (const auto& [hardware, index] : cases) {
    Status status;
    EXPECT_EQ(getDenseChannelIndex(hardware, status), static_cast<u32>(std::max(index, 0))) << hardware;
    EXPECT_EQ(status.code, index < 0 ? code::internalInconsistency : 0) << hardware;
  }
}

TEST(Folding, NamesMatch) {
  // Folding turns the sharp s into two letters, so texts of different length can be equal.
  EXPECT_EQ(compareFoldedWide(u"Stra\u00DFe", u"STRASSE"), 0);
  // "_" lies between the capital and the small letters, so a result of 1 shows that letters are
  // folded to small ones.
  EXPECT_EQ(compareFoldedWide(u"A", u"_"), 1);
  EXPECT_EQ(compareFoldedWide(u"", u"x"), -1);
  EXPECT_EQ(findFoldedWide(u"ABC", u"bc"), 1);
  // The search starts at index 1, behind the only match, yet positions count from the start of the
  // text.
  EXPECT_EQ(findFoldedWide(u"abc", u"a", 1), -1);
}
