// Cuts a Lua script into its words, texts and signs, without comments.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace authoring {

struct ScriptToken {
  enum class Kind { Word, Text, Sign };
  Kind kind = Kind::Sign;
  std::string_view text;  // of a text what stands between its quotes, as written
  size_t line = 1;

  bool Is(Kind wanted, std::string_view what) const { return kind == wanted && text == what; }
};

// They point into `script`, which must outlive them.
std::vector<ScriptToken> ReadTokens(std::string_view script);

}  // namespace authoring
