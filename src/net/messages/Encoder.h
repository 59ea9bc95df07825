// Writes the numbers and texts of the wire format into a pooled buffer that grows as needed.
#pragma once

#include <span>
#include <string_view>

#include "engine/base/Json.h"
#include "net/buffers/Bytes.h"

namespace Pomelo::Protobuf {

class Encoder {
 public:
  // `expected` sizes the first buffer.
  explicit Encoder(size_t expected);
  // Gives the buffer back when it was not finished.
  ~Encoder();
  Encoder(const Encoder&) = delete;
  Encoder& operator=(const Encoder&) = delete;

  void encodeByte(uint8_t n);
  void encodeBytes(std::span<const uint8_t> bytes);
  // Seven bits a byte, lowest first, bit 7 set on all but the last.
  void encodeUInt32(uint32_t n);
  // Zigzag: 0, -1, 1, -2 ... become 0, 1, 2, 3 ...
  void encodeSInt32(int32_t n);
  // A value that does not convert throws engine::ConversionError.
  void encodeUInt32(const engine::Json& value);
  void encodeSInt32(const engine::Json& value);
  // Little-endian, whatever the processor.
  void encodeFloat(float n);
  void encodeDouble(double n);
  // Byte count, then the bytes, with U+FFFD for what is no UTF-8.
  void encodeString(std::string_view text);

  // How much was written.
  size_t offset() const { return offset_; }
  // Puts the number of bytes written since `start` in front of them.
  void insertLength(size_t start);

  // Hands over the buffer, its length set to what was written; nothing can be written after.
  Common::BytesPtr finish();

 private:
  uint8_t* Room(size_t count);

  Common::BytesPtr bytes_;
  std::span<uint8_t> items_;
  size_t offset_ = 0;
};

}  // namespace Pomelo::Protobuf
