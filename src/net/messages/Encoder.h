// Writes the numbers and texts of the wire format into a pooled buffer that grows as needed.
#pragma once

#include <span>
#include <string_view>

#include "engine/base/Json.h"
#include "net/buffers/Bytes.h"

namespace Pomelo::Protobuf {

class Encoder {
 public:
  // `expected` is the estimated number of bytes; the buffer grows if they are more.
  explicit Encoder(size_t expected);
  // Releases the buffer unless `finish` was called.
  ~Encoder();
  Encoder(const Encoder&) = delete;
  Encoder& operator=(const Encoder&) = delete;

  void encodeByte(uint8_t n);
  void encodeBytes(std::span<const uint8_t> bytes);
  // Writes seven bits in each byte, lowest bits first. Bit 7 is set on all bytes but the last.
  void encodeUInt32(uint32_t n);
  // Zigzag: 0, -1, 1, -2 ... become 0, 1, 2, 3 ...
  void encodeSInt32(int32_t n);
  // Converts a JSON value to the number. Throws engine::ConversionError if that fails or the number is out of
  // range.
  void encodeUInt32(const engine::Json& value);
  void encodeSInt32(const engine::Json& value);
  // Little-endian on every processor.
  void encodeFloat(float n);
  void encodeDouble(double n);
  // Writes the byte count, then the text; invalid UTF-8 is replaced by U+FFFD.
  void encodeString(std::string_view text);

  // The number of bytes written.
  size_t offset() const { return offset_; }
  // Inserts the number of bytes written since `start` at that position.
  void insertLength(size_t start);

  // Returns the buffer with its used length set. Don't write afterwards.
  Common::BytesPtr finish();

 private:
  uint8_t* Room(size_t count);

  Common::BytesPtr bytes_;
  std::span<uint8_t> items_;
  size_t offset_ = 0;
};

}  // namespace Pomelo::Protobuf
