// Reads the numbers and texts of the wire format. Every read is checked against the end of the bytes.
#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

namespace Pomelo::Protobuf {

// Bytes that cannot be read as what they should be; where the next value begins is then unknown.
class FormatFault : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Decoder {
 public:
  explicit Decoder(std::span<const uint8_t> bytes) : rest_(bytes) {}

  // A number above 32 bits throws engine::ConversionError and counts as read.
  uint32_t decodeUInt32();
  int32_t decodeSInt32();
  float decodeFloat();
  double decodeDouble();
  uint8_t decodeByte() { return decodeBytes(1)[0]; }
  std::span<const uint8_t> decodeBytes(size_t count);
  // A byte count, then that many bytes.
  std::span<const uint8_t> decodeCounted();
  std::string decodeString();
  // Passes over a value of which only the wire type is known.
  void skip(uint32_t wireType);

  size_t left() const { return rest_.size(); }
  std::span<const uint8_t> rest() const { return rest_; }

 private:
  uint64_t decodeVarint();

  std::span<const uint8_t> rest_;
};

}  // namespace Pomelo::Protobuf
