// The terminals of each family, which all its users share.
#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmru2u/routing.h"

static thread_local bool isMemoryGone = false;
void* operator new(std::size_t size) {
  void* memory = isMemoryGone ? nullptr : std::malloc(size ? size : 1);
  return memory ? memory : throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

// Takes the place of the host's, which never fails.
static i32 cleanUpFailure = 0;
void nQXMRU230::tDecompressor::cleanupTopographyDecompression(const nQXMRU210::tTopographyInformation*& topography,
                                                              void*& handle, i32& code) {
  delete std::exchange(topography, nullptr);
  handle = nullptr;
  if (cleanUpFailure) code = cleanUpFailure;
}

namespace {
std::unique_ptr<nQXMRU230::iReferenceCountingTopography> create(std::string_view name) {
  Status status;
  auto topography = createAs<nQXMRU230::iReferenceCountingTopography>(name, status);
  EXPECT_EQ(status.code, 0) << name;
  return topography;
}
}  // namespace

TEST(Topographies, FamiliesCountApartAndTheirObjectsTogether) {
  const struct {
    const char* name;
    size_t side;
    std::vector<std::string> sets;
  } families[] = {{"nCorvik::tTopography", 22, {"AI", "CTR0"}},    {"nTesk::tTopography", 22, {"AI", "CTR0"}},
                  {"nVondra::tTopography", 22, {"AI", "CTR0"}},    {"nHalvek::tTopography", 22, {"AI", "CTR0"}},
                  {"nOrlin::tTopography", 22, {"AI", "CTR0"}},     {"nYurek::tTopography", 22, {"AI", "CTR0"}},
                  {"nSarnix::tTopography", 22, {"AO", "CTR0"}},    {"nZaphel::tTopography", 12, {"AO", "TRIGBUS"}},
                  {"nMezzik::tTopography", 12, {"AI", "TRIGBUS"}}, {"nLumik::tTopography", 12, {"AI", "TRIGBUS"}},
                  {"nFendra::tTopography", 12, {"AI", "TRIGBUS"}}, {"nGrolt::tTopography", 12, {"AI", "TRIGBUS"}},
                  {"nNessik::tTopography", 12, {"AI", "TRIGBUS"}}, {"nPXIe_R573::tTopography", 12, {"AI", "AO"}}};
  for (const auto& family : families) {
    SCOPED_TRACE(family.name);
    const auto first = create(family.name), second = create(family.name);
    i32 code = code::endOfData;  // a warning stays
    ASSERT_EQ(first->getTopographyInformation(), nullptr);
    first->addRef(code);
    const auto* information = first->getTopographyInformation();
    ASSERT_NE(information, nullptr);
    EXPECT_EQ(information->sideTable.size(), family.side);
    EXPECT_EQ(information->terminalSets[0], family.sets[0]);
    EXPECT_EQ(information->terminalSets[1], family.sets[1]);
    EXPECT_EQ(information->terminalSets[30], "MRUSTARTRIG");

    second->addRef(code);
    EXPECT_EQ(second->getTopographyInformation(), information);
    first->release(code);
    EXPECT_EQ(second->getTopographyInformation(), information);
    second->release(code);
    EXPECT_EQ(second->getTopographyInformation(), nullptr);
    second->release(code);  // one too many
    second->addRef(code);
    EXPECT_NE(second->getTopographyInformation(), nullptr);
    second->release(code);
    EXPECT_EQ(code, code::endOfData);
  }
}

TEST(Topographies, NextUserTriesAgainAfterAFailure) {
  const auto topography = create("nVondra::tTopography");
  i32 failed = 0, code = 0;
  isMemoryGone = true;
  topography->addRef(failed);
  isMemoryGone = false;
  EXPECT_EQ(failed, code::outOfMemory);
  EXPECT_EQ(topography->getTopographyInformation(), nullptr);
  topography->addRef(code);
  EXPECT_NE(topography->getTopographyInformation(), nullptr);
  topography->release(code);  // that of the failure counts, too
  EXPECT_NE(topography->getTopographyInformation(), nullptr);
  topography->release(code);
  EXPECT_EQ(topography->getTopographyInformation(), nullptr);
  EXPECT_EQ(code, 0);
}

TEST(Topographies, AFailedCleanUpIsReported) {
  const auto topography = create("nVondra::tTopography");
  i32 code = 0;
  topography->addRef(code);
  cleanUpFailure = -123;
  topography->release(code);
  cleanUpFailure = 0;
  EXPECT_EQ(std::exchange(code, 0), -123);
  topography->addRef(code);  // the count is right nevertheless
  EXPECT_NE(topography->getTopographyInformation(), nullptr);
  topography->release(code);
  EXPECT_EQ(topography->getTopographyInformation(), nullptr);
  EXPECT_EQ(code, 0);
}

TEST(Topographies, ThreadsShareOneDescription) {
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i) {
    threads.emplace_back([] {
      const auto topography = create("nOrlin::tTopography");
      for (int round = 0; round < 500; ++round) {
        i32 code = 0;
        topography->addRef(code);
        const auto* information = topography->getTopographyInformation();
        ASSERT_NE(information, nullptr);
        ASSERT_EQ(information->sideTable.size(), 22u);
        topography->release(code);
      }
    });
  }
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(create("nOrlin::tTopography")->getTopographyInformation(), nullptr);
}
