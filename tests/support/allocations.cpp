#include "support/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> count = 0;  // worker threads ask too

size_t Allocations() { return count; }

// All plain forms, since graphics drivers use them too and free with any of them.
void* operator new(size_t size, const std::nothrow_t&) noexcept {
  count.fetch_add(1, std::memory_order_relaxed);
  return std::malloc(size);
}
void* operator new(size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
