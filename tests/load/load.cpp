#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>

#include "platform/os/library.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxpalu/log.h"
#include "tests/load/classNames.h"

struct tCommon : virtual Object {};  // as in refusing.cc

namespace {
std::string inLibraries(const char* file) {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "lib" / file;
}
bool isKnown(std::string_view className) {
  i32 code = 0;
  return !Class::forName(className, code).isEmpty();
}
std::vector<std::string_view> knownClasses() {
  std::vector<std::string_view> known;
  for (const std::string_view name : kConcreteClasses) {
    if (isKnown(name)) known.push_back(name);
  }
  for (const std::string_view name : kAbstractClasses) {
    if (isKnown(name)) known.push_back(name);
  }
  return known;
}

TEST(Component, TakesItsClassesAlong) {
  ASSERT_TRUE(knownClasses().empty());
  for (int round = 0; round < 2; ++round) {
    const auto begun = std::chrono::steady_clock::now();
    const os::tComponent component(inLibraries("libdedoza.so"));
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begun;
    ASSERT_TRUE(component.isLoaded()) << component.getError();
    std::printf("%zu classes, loaded in %.2f ms\n", knownClasses().size(), taken.count());
    EXPECT_FALSE(knownClasses().empty());
  }
  EXPECT_EQ(knownClasses(), std::vector<std::string_view>());
}

TEST(Component, MakesAndDestroysEachOfItsClasses) {
  const os::tComponent component(inLibraries("libdedoza.so"));
  for (const std::string_view name : knownClasses()) {
    SCOPED_TRACE(name);
    const bool isAbstract = std::ranges::find(kAbstractClasses, name) != std::end(kAbstractClasses);
    i32 code = 0;
    const Class type = Class::forName(name, code);
    Object* object = type.newInstance(code);
    EXPECT_EQ(code, isAbstract ? -88306 : 0);
    EXPECT_EQ(object == nullptr, isAbstract);
    if (!object) continue;
    EXPECT_EQ(object->getClass(code), type);
    type.deleteInstance(object, code);
    EXPECT_EQ(code, 0);
  }
}

TEST(Component, GoesInTheReverseOrderOfItsComing) {
  using tJournal = std::vector<std::string>;
  const tJournal comes = {"first comes", "second comes", "package event 0", "stage 0", "package event 2", "stage 2"};
  const tJournal goes = {"stage 3", "package event 3", "stage 1", "package event 1", "second goes", "first goes"};
  const struct {
    const char* refused;
    std::size_t came;  // steps of the way in
    std::size_t from;  // first step of the way out
  } cases[] = {{"none", 6, 0}, {"2", 6, 2}, {"0", 4, 4}};

  tJournal journal;
  setLogSink([&](std::string_view, i32 severity, std::string_view line) {
    journal.emplace_back(severity == 10 ? "error" : line.substr(0, line.find(" of ")));
  });
  for (const auto& [refused, came, from] : cases) {
    SCOPED_TRACE(refused);
    setenv("REFUSED_STAGE", refused, 1);
    journal.clear();
    tJournal expected(comes.begin(), comes.begin() + static_cast<std::ptrdiff_t>(came));
    {
      const os::tComponent component(inLibraries("librefusing.so"));
      EXPECT_EQ(component.isLoaded(), from == 0);
      EXPECT_EQ(isKnown("test::tGuest"), from == 0);
      EXPECT_EQ(component.getError().empty(), from == 0);
      if (from != 0) expected.push_back("error");
    }
    expected.insert(expected.end(), goes.begin() + static_cast<std::ptrdiff_t>(from), goes.end());
    EXPECT_EQ(journal, expected);
    EXPECT_FALSE(isKnown("test::tGuest"));
  }
  unsetenv("REFUSED_STAGE");
  setLogSink(nullptr);
}

TEST(Component, LeavesTheClassesThatOthersHaveInCommonWithIt) {
  auto component = std::make_unique<os::tComponent>(inLibraries("librefusing.so"));
  const nQXORB100::tClassImplementation own = registered<tCommon>("test::tCommon");
  ASSERT_TRUE(component->isLoaded());
  component.reset();
  i32 code = 0;
  EXPECT_EQ(tCommon().getClass(code), nQXORB100::classOf<tCommon>());
  EXPECT_TRUE(isKnown("test::tCommon"));
  EXPECT_EQ(code, 0);
}

TEST(Component, TellsWhyItIsNotThere) {
  const os::tComponent component("/nowhere/libdedoza.so");
  EXPECT_FALSE(component.isLoaded());
  EXPECT_NE(component.getError().find("/nowhere"), std::string::npos);
}
}  // namespace
