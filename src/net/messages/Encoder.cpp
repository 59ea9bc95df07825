#include "net/messages/Encoder.h"

#include <algorithm>
#include <bit>

#include "engine/base/Format.h"
#include "engine/base/Utf8.h"
#include "net/buffers/MemoryPool.h"

namespace Pomelo::Protobuf {

namespace {

using engine::ConversionError;
using engine::Json;

template <class Int>
Int Cast(const Json& value, std::string_view type) {
  const bool container = value.IsArray() || value.IsObject();
  if (!container) {
    try {
      const int64_t number = value.ToInt64();
      if (number >= std::numeric_limits<Int>::min() && number <= std::numeric_limits<Int>::max())
        return static_cast<Int>(number);
    } catch (const ConversionError&) {
      // The value isn't a number; the exception below reports it.
    }
  }
  throw ConversionError(
      engine::Format("Failed to cast {0} to {1}", container ? value.Write() : value.ToText(), type));
}

size_t PutVarint(uint8_t* out, uint32_t n) {
  size_t count = 0;
  for (; n >= 0x80; n >>= 7) out[count++] = static_cast<uint8_t>(n | 0x80);
  out[count++] = static_cast<uint8_t>(n);
  return count;
}

constexpr size_t kMaxVarint = 5;

}  // namespace

Encoder::Encoder(size_t expected)
    : bytes_(Common::MemoryPool::Instance->Alloc(std::max<size_t>(expected, 1))), items_(bytes_->Buffer()) {}

Encoder::~Encoder() {
  Common::MemoryPool::Instance->Free(bytes_);
}

uint8_t* Encoder::Room(size_t count) {
  if (items_.size() - offset_ < count) {
    Common::MemoryPool& pool = *Common::MemoryPool::Instance;
    const Common::BytesPtr larger = pool.Alloc(std::max(items_.size() * 2, offset_ + count));
    std::copy_n(items_.begin(), offset_, larger->Buffer().begin());
    pool.Free(bytes_);
    bytes_ = larger;
    items_ = bytes_->Buffer();
  }
  return items_.data() + offset_;
}

void Encoder::encodeByte(uint8_t n) {
  *Room(1) = n;
  ++offset_;
}

void Encoder::encodeBytes(std::span<const uint8_t> bytes) {
  std::copy(bytes.begin(), bytes.end(), Room(bytes.size()));
  offset_ += bytes.size();
}

void Encoder::encodeUInt32(uint32_t n) {
  offset_ += PutVarint(Room(kMaxVarint), n);
}

void Encoder::encodeSInt32(int32_t n) {
  const uint32_t twice = static_cast<uint32_t>(n) << 1;
  encodeUInt32(n < 0 ? ~twice : twice);
}

void Encoder::encodeUInt32(const Json& value) {
  encodeUInt32(Cast<uint32_t>(value, "UInt32"));
}

void Encoder::encodeSInt32(const Json& value) {
  encodeSInt32(Cast<int32_t>(value, "Int32"));
}

void Encoder::encodeFloat(float n) {
  const auto bits = std::bit_cast<uint32_t>(n);
  uint8_t* out = Room(4);
  for (int i = 0; i < 4; ++i) out[i] = static_cast<uint8_t>(bits >> (8 * i));
  offset_ += 4;
}

void Encoder::encodeDouble(double n) {
  const auto bits = std::bit_cast<uint64_t>(n);
  uint8_t* out = Room(8);
  for (int i = 0; i < 8; ++i) out[i] = static_cast<uint8_t>(bits >> (8 * i));
  offset_ += 8;
}

void Encoder::encodeString(std::string_view text) {
  std::string mended;
  text = engine::MendUtf8(text, mended);
  encodeUInt32(static_cast<uint32_t>(text.size()));
  encodeBytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

void Encoder::insertLength(size_t start) {
  uint8_t length[kMaxVarint];
  const size_t written = offset_ - start;
  const size_t count = PutVarint(length, static_cast<uint32_t>(written));
  Room(count);
  uint8_t* const body = items_.data() + start;
  std::copy_backward(body, body + written, body + written + count);
  std::copy_n(length, count, body);
  offset_ += count;
}

Common::BytesPtr Encoder::finish() {
  bytes_->Resize(offset_);
  return std::move(bytes_);
}

}  // namespace Pomelo::Protobuf
