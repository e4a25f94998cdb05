// The component is loaded, makes each of its classes by name, and goes without a trace.
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>

#include "platform/module/module.h"
#include "platform/os/library.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxorbu/classNames.h"
#include "platform/qxpalu/log.h"
#include "tests/load/classNames.h"

// Loads shared libraries into the test process through os::tComponent and compares the class
// registry, the log and the errors before, during and after. A component object stands for one
// load: where its scope ends or it is reset, the library may go, so checks behind that point see
// what is left. Some tests load libdedoza.so; others load librefusing.so, whose static objects and
// stage callback write to the log. One test ends a child process instead, to watch how static
// objects are destroyed.
struct tCommon : virtual Object {};  // as in refusing.cc

namespace {
// The path is relative to the running program, not to the working directory: for /build/bin/load
// it gives /build/lib/ and the file.
std::string inLibraries(const char* file) {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "lib" / file;
}
using tNames = std::vector<std::string>;
bool isKnown(std::string_view className) {
  i32 code = 0;
  return !Class::forName(className, code).isEmpty();
}

TEST(Component, TakesItsClassesAlong) {
  // Taken before the load, so that classes the program registers itself do not count as
  // differences.
  const tNames ofHost = nQXORB100::getClassNames();
  tNames all = ofHost;
  all.insert(all.end(), std::begin(kConcreteClasses), std::end(kConcreteClasses));
  all.insert(all.end(), std::begin(kAbstractClasses), std::end(kAbstractClasses));
  // set_symmetric_difference needs both ranges sorted and counts duplicates: a name that is twice
  // in here but once in the registry is reported, too.
  std::ranges::sort(all);
  // The component goes at the end of a round, so the second round shows that a load after an
  // unload registers the same classes again.
  for (int round = 0; round < 2; ++round) {
    const auto begun = std::chrono::steady_clock::now();
    const os::tComponent component(inLibraries("libdedoza.so"));
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begun;
    ASSERT_TRUE(component.isLoaded()) << component.getError();
    std::printf("%zu classes, loaded in %.2f ms\n", all.size() - ofHost.size(), taken.count());
    tNames differing;
    std::ranges::set_symmetric_difference(nQXORB100::getClassNames(), all, std::back_inserter(differing));
    EXPECT_EQ(differing, tNames()) << "registered or in classNames.h, but not both";
  }
  EXPECT_EQ(nQXORB100::getClassNames(), ofHost);
}

TEST(Component, MakesAndDestroysEachOfItsClasses) {
  const os::tComponent component(inLibraries("libdedoza.so"));
  for (const std::string_view name : kConcreteClasses) {
    SCOPED_TRACE(name);
    i32 code = 0;
    const Class type = Class::forName(name, code);
    Object* object = type.newInstance(code);
    // This must stop the test, as the next line goes through the pointer.
    ASSERT_EQ(code, 0);
    EXPECT_EQ(object->getClass(code), type);
    type.deleteInstance(object, code);
    EXPECT_EQ(code, 0);
  }
  for (const std::string_view name : kAbstractClasses) {
    SCOPED_TRACE(name);
    i32 code = 0;
    EXPECT_EQ(Class::forName(name, code).newInstance(code), nullptr);
    EXPECT_EQ(code, code::abstractClass);
  }
}

TEST(Component, LetsOthersLinkToSomeOfItsClasses) {
  const std::string path = inLibraries("libdedoza.so");
  const os::tComponent component(path);
  // RTLD_NOLOAD yields a handle only if the library is already in the process, so this finds the
  // copy that the component loaded. The handle is declared after the component and therefore
  // closed before it.
  const std::unique_ptr<void, int (*)(void*)> library(dlopen(path.c_str(), RTLD_NOW | RTLD_NOLOAD), dlclose);
  ASSERT_TRUE(library);
  const auto mangle = [](std::string_view word) { return std::to_string(word.size()).append(word); };
  for (const std::string_view name : kLinkedClasses) {
    const std::size_t colons = name.find("::");
    // Builds the start of a nested name as the Itanium C++ ABI mangles it, each part behind its
    // length: nQXORB100::tObject becomes _ZN9nQXORB1007tObject. The names must have exactly one
    // namespace; the E that closes the nested name comes with the member.
    const std::string type = "_ZN" + mangle(name.substr(0, colons)) + mangle(name.substr(colons + 2));
    for (const char* member :
         {"10___classIDE", "14staticGetClassERi", "13___CPPKRLCastEPN9nQXORB1007tObjectERKNS1_8tClassIDE"}) {
      EXPECT_TRUE(dlsym(library.get(), (type + member).c_str())) << type << member;
    }
  }
}

TEST(Component, GoesInTheReverseOrderOfItsComing) {
  using tJournal = std::vector<std::string>;
  const tJournal comes = {"first comes", "second comes", "package event 0", "stage 0", "package event 2", "stage 2"};
  const tJournal goes = {"stage 3", "package event 3", "stage 1", "package event 1", "second goes", "first goes"};
  // A refused stage has been entered but is not left. With "2" all 6 steps in are seen, and the
  // way out starts at index 2 with "stage 1"; with "0" there are 4 steps in, and only the two
  // static objects go, from index 4. A way out from 0 also marks the one case that loads.
  const struct {
    const char* refused;
    std::size_t came;  // steps of the way in
    std::size_t from;  // first step of the way out
  } cases[] = {{"none", 6, 0}, {"2", 6, 2}, {"0", 4, 4}};

  tJournal journal;
  // The text from " of " on is dropped; a line without it stays whole, since find then returns
  // npos. Errors become one fixed word, so that their wording does not matter here.
  setLogSink([&](std::string_view, i32 severity, std::string_view line) {
    journal.emplace_back(severity == 10 ? "error" : line.substr(0, line.find(" of ")));
  });
  for (const auto& [refused, came, from] : cases) {
    SCOPED_TRACE(refused);
    // Has to be set before the component is made, because the callback reads it during the load.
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
  // The sink refers to the local journal and must not outlive it.
  setLogSink(nullptr);
}

TEST(Component, LeavesTheClassesThatOthersHaveInCommonWithIt) {
  auto component = std::make_unique<os::tComponent>(inLibraries("librefusing.so"));
  // The library has registered the same name before, so two registrations exist until the
  // component goes. The one of the program has to survive that.
  const nQXORB100::tClassImplementation own = registered<tCommon>("test::tCommon");
  ASSERT_TRUE(component->isLoaded());
  component.reset();
  i32 code = 0;
  EXPECT_EQ(tCommon().getClass(code), nQXORB100::classOf<tCommon>());
  EXPECT_TRUE(isKnown("test::tCommon"));
  EXPECT_EQ(code, 0);
}

TEST(Component, StaysAsLongAsItIsShared) {
  auto component = std::make_unique<os::tComponent>(inLibraries("librefusing.so"));
  std::shared_ptr<void> shared = os::tComponent::share();
  // Only the shared pointer holds the library from here on.
  component.reset();
  EXPECT_TRUE(isKnown("test::tGuest"));
  shared.reset();
  EXPECT_FALSE(isKnown("test::tGuest"));
  EXPECT_EQ(os::tComponent::share(), nullptr);
}

// The static objects of the library go before the global ones of a program that loads it.
TEST(Component, ServesGlobalModulesUntilTheyAreGone) {
  static std::shared_ptr<void> shared;  // first made, last gone
  static std::optional<modules::tPlugged> module;
  static std::optional<nQXMRL120::tDeviceHost> host;
  const auto forgetThem = [] {
    mallopt(M_PERTURB, 1);  // freed memory loses its content
    // Made after the three static objects above, so std::exit destroys it first. The host and the
    // module go next, while only shared still keeps the library that they need.
    static const os::tComponent component(inLibraries("libdedoza.so"));
    shared = os::tComponent::share();
    Status status;
    module.emplace("PXIe-R812");
    host.emplace(module->module->getGUID(), status);
    std::exit(status.code == 0 ? 0 : 1);
  };
  // The function runs in a child process, as it ends with std::exit to get the static objects
  // destroyed. A crash among the destructors would spoil the expected exit code 0.
  EXPECT_EXIT(forgetThem(), testing::ExitedWithCode(0), "");
}

TEST(Component, TellsWhyItIsNotThere) {
  const os::tComponent component("/nowhere/libdedoza.so");
  EXPECT_FALSE(component.isLoaded());
  EXPECT_NE(component.getError().find("/nowhere"), std::string::npos);
}
}  // namespace
