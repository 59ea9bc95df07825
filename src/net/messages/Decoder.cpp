#include "net/messages/Decoder.h"

#include <bit>

#include "engine/base/Convert.h"
#include "engine/base/LittleEndian.h"
#include "net/buffers/EncodingUTF8.h"

namespace Pomelo::Protobuf {

std::span<const uint8_t> Decoder::decodeBytes(size_t count) {
  if (count > rest_.size()) throw FormatFault("The message ends inside a value");
  const auto taken = rest_.first(count);
  rest_ = rest_.subspan(count);
  return taken;
}

uint64_t Decoder::decodeVarint() {
  uint64_t value = 0;
  for (int shift = 0; shift < 70; shift += 7) {
    const uint64_t byte = decodeByte();
    value |= (byte & 0x7F) << shift;
    if (byte < 0x80) return value;
  }
  throw FormatFault("A number has no end");
}

uint32_t Decoder::decodeUInt32() {
  const uint64_t value = decodeVarint();
  if (value > UINT32_MAX)
    throw engine::ConversionError("Failed to cast " + std::to_string(value) + " to UInt32");
  return static_cast<uint32_t>(value);
}

int32_t Decoder::decodeSInt32() {
  const uint32_t n = decodeUInt32();
  return static_cast<int32_t>(n % 2 == 0 ? n >> 1 : ~(n >> 1));
}

float Decoder::decodeFloat() {
  return std::bit_cast<float>(engine::ReadLittleEndian<uint32_t>(decodeBytes(4)));
}

double Decoder::decodeDouble() {
  return std::bit_cast<double>(engine::ReadLittleEndian<uint64_t>(decodeBytes(8)));
}

std::span<const uint8_t> Decoder::decodeCounted() {
  const uint64_t count = decodeVarint();
  if (count > left()) throw FormatFault("The message ends inside a value");
  return decodeBytes(static_cast<size_t>(count));
}

std::string Decoder::decodeString() {
  return Common::EncodingUTF8::GetString(decodeCounted());
}

void Decoder::skip(uint32_t wireType) {
  switch (wireType) {
    case 0:
      decodeVarint();
      return;
    case 1:
      decodeBytes(8);
      return;
    case 2:
      decodeCounted();
      return;
    case 5:
      decodeBytes(4);
      return;
    default:
      throw FormatFault("Unknown wire type " + std::to_string(wireType));
  }
}

}  // namespace Pomelo::Protobuf
