// Converts texts to and from packet buffers. Invalid UTF-8 becomes U+FFFD in both directions: strict servers
// close a connection that sends invalid bytes.
#pragma once

#include <string>
#include <string_view>

#include "net/buffers/Bytes.h"

namespace Pomelo::Common::EncodingUTF8 {

// Returns a pooled buffer.
BytesPtr GetBytes(std::string_view text);
std::string GetString(std::span<const uint8_t> bytes);
std::string GetString(std::string_view bytes);
// Number of UTF-16 code units that the text would have. Estimates of message sizes are based on it.
size_t CharacterCount(std::string_view text);

}  // namespace Pomelo::Common::EncodingUTF8
