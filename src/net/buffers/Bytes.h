// A byte array for building and reading packets. Only its first bytes, up to the used length, contain data.
// Buffers come from MemoryPool, which reuses them; using one after its release is logged.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace Pomelo::Common {

class Bytes;
using BytesPtr = std::shared_ptr<Bytes>;

class Bytes {
 public:
  enum class State { Init, Freed, InUse };

  Bytes() = default;
  explicit Bytes(size_t size);
  Bytes(const Bytes&) = delete;
  Bytes& operator=(const Bytes&) = delete;

  // Wraps memory owned by the caller, who must keep it alive. The pool never takes it.
  static BytesPtr Attach(std::span<uint8_t> data);
  // The shared empty buffer.
  static const BytesPtr& Empty();

  // Throws std::out_of_range for an index beyond the array.
  uint8_t& operator[](size_t index);
  // Appends a byte. Throws std::out_of_range if the array is full.
  void Add(uint8_t value);
  // Sets the used length. Throws std::out_of_range if the array is too small; it is never reallocated.
  void Resize(size_t size);
  void Clear() { size_ = 0; }

  size_t Length() const;
  size_t Count() const { return Length(); }
  // Buffer() is the whole array, Used() its used part.
  std::span<uint8_t> Buffer() const;
  std::span<uint8_t> Used() const;
  bool valid() const;

  void SetFreed();
  // Frees the array.
  void Release();

  State state = State::Init;
  // Call stacks of the last allocation and release; recorded only while MemoryPool::debug is set.
  std::string allocStack;
  std::string freeStack;

 private:
  friend class MemoryPool;
  void CheckState() const;
  size_t Capacity() const { return items_.size(); }

  std::unique_ptr<uint8_t[]> own_;
  std::span<uint8_t> items_;
  size_t size_ = 0;
};

}  // namespace Pomelo::Common
