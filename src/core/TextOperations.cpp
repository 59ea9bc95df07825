/*
 * Cuts text out of a byte buffer and capitalizes a first letter, both byte by byte without regard
 * to multi-byte characters.
 */
#include "core/TextOperations.h"

#include <stdexcept>

namespace CommonExtern {

std::string GetSubString(std::span<const uint8_t> bytes, int32_t start, int32_t length) {
  // Signs are checked before the casts, which would turn -1 into a huge size. Adding as size_t
  // avoids the int32_t overflow of 2000000000 + 2000000000.
  if (start < 0 || length < 0 || static_cast<size_t>(start) + static_cast<size_t>(length) > bytes.size()) {
    throw std::out_of_range("The text has no such part");
  }
  const auto part = bytes.subspan(static_cast<size_t>(start), static_cast<size_t>(length));
  return {part.begin(), part.end()};
}

std::string FirstCharToUpper(std::string str) {
  // Only ASCII letters change: 'b' is 98 - 97 + 65 = 66, 'B'.
  if (!str.empty() && str[0] >= 'a' && str[0] <= 'z') str[0] = static_cast<char>(str[0] - 'a' + 'A');
  return str;
}

}  // namespace CommonExtern
