#pragma once
// How many threads the process has, to see that none is left behind.
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

inline std::size_t countThreads() {
  static const bool isWarm = (std::thread([] {}).join(), true);  // sanitizers add one of their own to the first
  EXPECT_TRUE(isWarm);
  return static_cast<std::size_t>(std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}));
}
