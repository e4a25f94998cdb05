#pragma once
// Lets memory run out at a place that a test chooses. One source file of a test program can include it.
#include <atomic>
#include <cstdlib>
#include <new>

#include "platform/types.h"

static std::atomic<i64> untilOutOfMemory = -1;  // allocations; negative: there is enough
// Inlined into their callers they would look like a mismatch to the compiler.
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  const bool isRefused = untilOutOfMemory >= 0 && untilOutOfMemory-- == 0;
  return isRefused ? nullptr : std::malloc(size);
}
[[gnu::noinline]] void* operator new(std::size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
