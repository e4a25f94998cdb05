// Counts what the program allocates. The operators stand apart from their callers, which would otherwise inline them.
#include <atomic>
#include <cstdlib>
#include <new>

#include "platform/types.h"

std::atomic<u64> allocations = 0;

void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
