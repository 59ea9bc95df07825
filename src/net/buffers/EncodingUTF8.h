// Texts to and from packet buffers. What is no UTF-8 becomes U+FFFD, both ways: strict servers end a
// connection that brings other bytes.
#pragma once

#include <string>
#include <string_view>

#include "net/buffers/Bytes.h"

namespace Pomelo::Common::EncodingUTF8 {

// A pooled buffer.
BytesPtr GetBytes(std::string_view text);
std::string GetString(std::span<const uint8_t> bytes);
std::string GetString(std::string_view bytes);
// Length in UTF-16 units, the measure of the size estimates.
size_t CharacterCount(std::string_view text);

}  // namespace Pomelo::Common::EncodingUTF8
