// Reads whole numbers that files and packages hold with their lowest byte first.
#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

// Reads a number from the first bytes of a span or a text, which the caller knows to be long enough.
template <class Int, class Bytes>
constexpr Int ReadLittleEndian(const Bytes& bytes) {
  Int value = 0;
  for (size_t i = 0; i < sizeof(Int); ++i)
    value = static_cast<Int>(value | static_cast<Int>(static_cast<uint8_t>(bytes[i])) << 8 * i);
  return value;
}

}  // namespace engine
