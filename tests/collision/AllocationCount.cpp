/*
 * Replaces the global new and delete with malloc and free and counts the requests. The throwing
 * form calls the nothrow form, so a request counts once, even if it fails.
 */
#include "tests/collision/AllocationCount.h"

#include <cstdlib>
#include <new>

namespace {

uint64_t count = 0;

}  // namespace

uint64_t Lockstep::Collision::CountAllocations() {
  return count;
}

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++count;
  return std::malloc(size);
}
void* operator new(std::size_t size) {
  if (void* const memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}
