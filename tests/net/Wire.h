// Converts bytes to hexadecimal texts for comparisons, joins them, and copies them into pooled buffers.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "net/buffers/MemoryPool.h"

namespace net_test {

// Puts a space between bytes and none at the ends: 10 and 255 give "0A FF", and no bytes give an
// empty text.
inline std::string Hex(std::span<const uint8_t> bytes) {
  constexpr std::string_view digits = "0123456789ABCDEF";
  std::string text;
  for (const uint8_t byte : bytes) {
    if (!text.empty()) text += ' ';
    text += digits[byte >> 4];
    text += digits[byte & 15];
  }
  return text;
}
inline std::string Hex(const Pomelo::Common::BytesPtr& bytes) {
  return Hex(bytes->Used());
}

// Reads two digits and skips one separator, so "0A FF" is read at 0 and 3. A lone last digit is
// dropped, and stoi throws where no digit stands.
inline std::vector<uint8_t> FromHex(std::string_view text) {
  std::vector<uint8_t> bytes;
  for (size_t i = 0; i + 1 < text.size(); i += 3)
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
  return bytes;
}

inline std::vector<uint8_t> Join(std::initializer_list<std::vector<uint8_t>> parts) {
  std::vector<uint8_t> all;
  for (const auto& part : parts) all.insert(all.end(), part.begin(), part.end());
  return all;
}

// Copies the bytes, so the source may go away afterwards. Used() of the new buffer must span at
// least the size asked for.
inline Pomelo::Common::BytesPtr Pooled(std::span<const uint8_t> bytes) {
  const auto buffer = Pomelo::Common::MemoryPool::Instance->Alloc(bytes.size());
  std::copy(bytes.begin(), bytes.end(), buffer->Used().begin());
  return buffer;
}
inline Pomelo::Common::BytesPtr Pooled(std::string_view text) {
  return Pooled(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

}  // namespace net_test
