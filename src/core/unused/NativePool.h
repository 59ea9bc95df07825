// Unused: packages of the connection take their memory from MemoryPool.
// Allocates raw memory blocks, and pools blocks of one size.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

namespace Lockstep::Util {

class NativeHelper {
 public:
  class BufferSizeMissMatchException : public std::runtime_error {
   public:
    explicit BufferSizeMissMatchException(const std::string& info)
        : std::runtime_error("Buffer Size miss match!! " + info) {}
  };

  static std::byte* Alloc(int32_t size);
  static std::byte* AllocAndZero(int32_t size);
  // Null throws.
  static void Free(std::byte* ptr);
  static void Zero(std::byte* ptr, int32_t size);
  // The ranges must not overlap.
  static void Copy(std::byte* dest, const std::byte* src, int32_t size);
  // Returns a new block with the old content, truncated or padded with zeros. Frees `src`.
  static std::byte* Resize(std::byte* src, int32_t srcSize, int32_t dstSize);

  [[noreturn]] static void NullPointer();
  [[noreturn]] static void ArrayOutOfRange();
  [[noreturn]] static void BufferSizeMissMatch(const std::string& info);
};

class NativePool {
 public:
  // With `isAutoPtr` the pool owns every block that it created, even those in use.
  NativePool(int32_t typeSize, bool isAutoPtr) : typeSize_(typeSize), isAutoPtr_(isAutoPtr) {}
  ~NativePool() { Clear(); }
  NativePool(const NativePool&) = delete;

  // A zeroed block; null if none is free.
  std::byte* Get();
  // A zeroed block; allocates one if none is free.
  std::byte* ForceGet();
  // Ignores a block that is in the pool already.
  void Return(std::byte* ptr);
  void Clear();
  // Bytes in free blocks.
  int64_t MemSize() const { return int64_t{typeSize_} * static_cast<int64_t>(allPtrs_.size()); }

 private:
  int32_t typeSize_;
  bool isAutoPtr_;
  std::vector<std::byte*> allPtrs_;
  std::vector<std::byte*> autoRefPtrs_;
};

class NativeFactory {
 public:
  // The pool for this block size. `isAutoPtr` only matters when the pool is created.
  static NativePool& GetPool(int32_t size, bool isAutoPtr);
  static int64_t MemSize();
  static void Clear();

 private:
  static inline std::map<int32_t, NativePool> pools;
};

}  // namespace Lockstep::Util
