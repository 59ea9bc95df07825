/*
 * Hands out raw byte blocks from the heap and keeps returned ones for reuse, in one pool per block
 * size. ForceGet asks Get for a free block and allocates only when there is none; Return pushes
 * the block onto the stack from which the next Get takes it. A pool with automatic ownership also
 * records the blocks it allocates, and Clear frees from that record. NativeFactory shares its
 * pools through a static map, without locking.
 */
#include "core/unused/NativePool.h"

#include <algorithm>
#include <cstring>

#include "engine/base/Log.h"

namespace Lockstep::Util {

std::byte* NativeHelper::Alloc(int32_t size) {
  return new std::byte[static_cast<size_t>(size)];
}
std::byte* NativeHelper::AllocAndZero(int32_t size) {
  // The trailing parentheses set all bytes to zero; without them the content would be
  // indeterminate, as in Alloc.
  return new std::byte[static_cast<size_t>(size)]();
}

void NativeHelper::Free(std::byte* ptr) {
  if (!ptr) throw std::invalid_argument("");
  delete[] ptr;
}

void NativeHelper::Zero(std::byte* ptr, int32_t size) {
  std::memset(ptr, 0, static_cast<size_t>(size));
}
void NativeHelper::Copy(std::byte* dest, const std::byte* src, int32_t size) {
  std::memcpy(dest, src, static_cast<size_t>(size));
}

std::byte* NativeHelper::Resize(std::byte* src, int32_t srcSize, int32_t dstSize) {
  std::byte* const block = AllocAndZero(dstSize);
  // The smaller size bounds the copy: growing from 8 to 12 bytes copies 8 and leaves 4 zeros,
  // shrinking from 12 to 8 copies 8.
  Copy(block, src, std::min(srcSize, dstSize));
  Free(src);
  return block;
}

void NativeHelper::NullPointer() {
  throw std::invalid_argument("Method invoked on null pointer.");
}
void NativeHelper::ArrayOutOfRange() {
  throw std::out_of_range("Array index out of range");
}
void NativeHelper::BufferSizeMissMatch(const std::string& info) {
  throw BufferSizeMissMatchException(info);
}

std::byte* NativePool::Get() {
  if (allPtrs_.empty()) return nullptr;
  std::byte* const block = allPtrs_.back();
  allPtrs_.pop_back();
  // Return leaves the last user's data in the block, so it is wiped here.
  NativeHelper::Zero(block, typeSize_);
  return block;
}

std::byte* NativePool::ForceGet() {
  if (std::byte* const block = Get()) return block;
  std::byte* const block = NativeHelper::AllocAndZero(typeSize_);
  if (isAutoPtr_) autoRefPtrs_.push_back(block);
  return block;
}

void NativePool::Return(std::byte* ptr) {
  if (!ptr) NativeHelper::NullPointer();
  // A second entry would let two later calls of Get hand out the same block. The search is linear,
  // so its cost grows with the number of free blocks.
  if (std::find(allPtrs_.begin(), allPtrs_.end(), ptr) != allPtrs_.end()) {
    engine::Log::Error("A memory block was returned twice");
    return;
  }
  allPtrs_.push_back(ptr);
}

void NativePool::Clear() {
  // The record of an automatic pool holds its blocks whether free or in use, so freeing both lists
  // would delete some twice. Pointers that callers still hold dangle afterwards. Without automatic
  // ownership, blocks in use stay with the callers, who must free or return them.
  for (std::byte* block : isAutoPtr_ ? autoRefPtrs_ : allPtrs_) NativeHelper::Free(block);
  autoRefPtrs_.clear();
  allPtrs_.clear();
}

NativePool& NativeFactory::GetPool(int32_t size, bool isAutoPtr) {
  // Builds the pool in place, and only if the size is new. Adding other sizes to the map leaves
  // the returned reference valid.
  return pools.try_emplace(size, size, isAutoPtr).first->second;
}

int64_t NativeFactory::MemSize() {
  int64_t sum = 0;
  for (const auto& [size, pool] : pools) sum += pool.MemSize();
  return sum;
}

void NativeFactory::Clear() {
  for (auto& [size, pool] : pools) pool.Clear();
}

}  // namespace Lockstep::Util
