#include "net/buffers/Bytes.h"

#include <array>
#include <stdexcept>

#include "engine/base/CallStack.h"
#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"

namespace Pomelo::Common {

// The array is not cleared, as users write a buffer before they read it.
Bytes::Bytes(size_t size)
    : own_(std::make_unique_for_overwrite<uint8_t[]>(size)), items_(own_.get(), size), size_(size) {}

BytesPtr Bytes::Attach(std::span<uint8_t> data) {
  auto bytes = std::make_shared<Bytes>();
  bytes->items_ = data;
  bytes->size_ = data.size();
  bytes->state = State::InUse;
  return bytes;
}

const BytesPtr& Bytes::Empty() {
  static const BytesPtr empty = std::make_shared<Bytes>();
  return empty;
}

uint8_t& Bytes::operator[](size_t index) {
  CheckState();
  if (index >= items_.size()) throw std::out_of_range("Byte index outside of the buffer");
  return items_[index];
}

void Bytes::Add(uint8_t value) {
  (*this)[size_] = value;
  ++size_;
}

void Bytes::Resize(size_t size) {
  CheckState();
  if (size > items_.size()) throw std::out_of_range("Length above the buffer's size");
  size_ = size;
}

size_t Bytes::Length() const {
  CheckState();
  return size_;
}

std::span<uint8_t> Bytes::Buffer() const {
  CheckState();
  return items_;
}

std::span<uint8_t> Bytes::Used() const {
  CheckState();
  return items_.first(size_);
}

bool Bytes::valid() const {
  CheckState();
  return !items_.empty();
}

void Bytes::SetFreed() {
  CheckState();
  state = State::Freed;
  if (MemoryPool::Instance->debug) freeStack = engine::CallStack();
}

void Bytes::Release() {
  CheckState();
  size_ = 0;
  items_ = {};
  own_.reset();
  state = State::Freed;
}

void Bytes::CheckState() const {
  if (items_.empty() || state == State::InUse) return;
  constexpr std::array<std::string_view, 3> names{"Init", "Freed", "InUse"};
  engine::Log::Error("[Pomelo][MemPool]invalid state {0}, size:{1}\nAlloc stack:{2}\nFreed stack:{3}",
                     names.at(static_cast<size_t>(state)), size_, allocStack, freeStack);
}

}  // namespace Pomelo::Common
