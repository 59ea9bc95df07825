// Reads the numbers and texts of the wire format. Every read is checked against the end of the bytes.
#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

namespace Pomelo::Protobuf {

// Thrown for malformed bytes; the position of the next value is unknown then.
class FormatFault : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Decoder {
 public:
  explicit Decoder(std::span<const uint8_t> bytes) : rest_(bytes) {}

  // A number above 32 bits throws engine::ConversionError; reading can continue after it.
  uint32_t decodeUInt32();
  int32_t decodeSInt32();
  float decodeFloat();
  double decodeDouble();
  uint8_t decodeByte() { return decodeBytes(1)[0]; }
  std::span<const uint8_t> decodeBytes(size_t count);
  // Reads a byte count and returns that many bytes.
  std::span<const uint8_t> decodeCounted();
  std::string decodeString();
  // Skips a value of which only the wire type is known.
  void skip(uint32_t wireType);

  size_t left() const { return rest_.size(); }
  std::span<const uint8_t> rest() const { return rest_; }

 private:
  uint64_t decodeVarint();

  std::span<const uint8_t> rest_;
};

}  // namespace Pomelo::Protobuf
