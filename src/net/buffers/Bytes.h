// A byte array with a used length and a state, as the packet code passes it around.
// Buffers come from MemoryPool; touching one after its release is logged.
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

  // Wraps memory that somebody else owns and keeps alive; the pool never takes it.
  static BytesPtr Attach(std::span<uint8_t> data);
  // The shared buffer without an array.
  static const BytesPtr& Empty();

  // One byte of the array; outside of it throws std::out_of_range.
  uint8_t& operator[](size_t index);
  // Appends a byte; a full array throws std::out_of_range.
  void Add(uint8_t value);
  // Sets the used length; the array stays, and more than it holds throws std::out_of_range.
  void Resize(size_t size);
  void Clear() { size_ = 0; }

  size_t Length() const;
  size_t Count() const { return Length(); }
  // The whole array, and the used part of it.
  std::span<uint8_t> Buffer() const;
  std::span<uint8_t> Used() const;
  bool valid() const;

  void SetFreed();
  // Drops the array.
  void Release();

  State state = State::Init;
  // Where the buffer was taken and released; recorded only while the pool's debug switch is on.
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
