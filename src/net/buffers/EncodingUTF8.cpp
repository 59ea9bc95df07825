#include "net/buffers/EncodingUTF8.h"

#include <algorithm>

#include "engine/base/Utf8.h"
#include "net/buffers/MemoryPool.h"

namespace Pomelo::Common::EncodingUTF8 {

BytesPtr GetBytes(std::string_view text) {
  std::string mended;
  text = engine::MendUtf8(text, mended);
  BytesPtr bytes = MemoryPool::Instance->Alloc(text.size());
  std::copy(text.begin(), text.end(), bytes->Used().begin());
  return bytes;
}

std::string GetString(std::string_view bytes) {
  std::string mended;
  return std::string(engine::MendUtf8(bytes, mended));
}

std::string GetString(std::span<const uint8_t> bytes) {
  return GetString(std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
}

size_t CharacterCount(std::string_view text) {
  size_t count = 0;
  for (const char c : text) {
    const auto byte = static_cast<uint8_t>(c);
    if ((byte & 0xC0) != 0x80) count += byte >= 0xF0 ? 2 : 1;
  }
  return count;
}

}  // namespace Pomelo::Common::EncodingUTF8
