// Texts to and from packet buffers.
#pragma once

#include <string>
#include <string_view>

#include "net/buffers/Bytes.h"

namespace Pomelo::Common::EncodingUTF8 {

// A pooled buffer that holds the text's bytes.
BytesPtr GetBytes(std::string_view text);
// The text of received bytes; what is no UTF-8 becomes U+FFFD.
std::string GetString(std::span<const uint8_t> bytes);
std::string GetString(std::string_view bytes);
// Length in UTF-16 units, the measure of the size estimates.
size_t CharacterCount(std::string_view text);

}  // namespace Pomelo::Common::EncodingUTF8
