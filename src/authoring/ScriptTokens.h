// Splits a Lua script into words, texts and signs, and skips comments.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace authoring {

struct ScriptToken {
  enum class Kind { Word, Text, Sign };
  Kind kind = Kind::Sign;
  std::string_view text;  // without quotes; escapes are unchanged
  size_t line = 1;

  bool Is(Kind wanted, std::string_view what) const { return kind == wanted && text == what; }
};

// The tokens refer to `script`, which must outlive them.
std::vector<ScriptToken> ReadTokens(std::string_view script);

}  // namespace authoring
