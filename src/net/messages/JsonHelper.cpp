#include "net/messages/JsonHelper.h"

#include "net/buffers/EncodingUTF8.h"

namespace Pomelo::Common::JsonHelper {

namespace {

using engine::Json;

// Values nested more deeply are not counted. No real message has any, but a message may contain itself.
constexpr int kMaxJsonDepth = 256;

size_t Guess(const Json& container, int depth) {
  if (depth > kMaxJsonDepth) return 0;
  const auto isContainer = [](const Json& value) { return value.IsArray() || value.IsObject(); };
  size_t size = 0;
  if (container.IsObject()) {
    for (const auto& [key, value] : container.Members()) {
      size += EncodingUTF8::CharacterCount(key);
      size += isContainer(value) ? Guess(value, depth + 1) : GuessItemSize(value) + adjust;
    }
  } else {
    for (const Json& value : container.Elements().Items())
      size += (isContainer(value) ? Guess(value, depth + 1) : GuessItemSize(value)) + adjust;
  }
  return size;
}

}  // namespace

size_t GuessItemSize(const Json& value) {
  return value.IsString() ? 3 * EncodingUTF8::CharacterCount(value.String()) : 8;
}

size_t GuessSize(const Json& container) {
  return Guess(container, 0);
}

}  // namespace Pomelo::Common::JsonHelper
