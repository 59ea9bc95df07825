/*
 * Reads a Lua script in one pass. Each round of `ReadTokens` takes one comment, text, word, space
 * or sign and sets `next` behind it. Texts and comments that are never closed end with the line or
 * the script instead of failing.
 */
#include "authoring/ScriptTokens.h"

#include <algorithm>
#include <cctype>
#include <optional>

namespace authoring {
namespace {

// Digits count too, so a number becomes a word. The cast is needed as `isalnum` is undefined for
// negative values, which bytes beyond ASCII can have.
bool IsLetter(char letter) {
  return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_';
}

struct LongText {
  size_t begin, end;
  size_t after;  // position after the closing brackets
};
// The long text that starts at `at` with "[[" or "[==["; nullopt if there is none.
std::optional<LongText> FindLongText(std::string_view script, size_t at) {
  if (at >= script.size() || script[at] != '[') return {};
  const size_t second = script.find_first_not_of('=', at + 1);
  if (second == script.npos || script[second] != '[') return {};
  // For "[==[ab]==]" at 0, `second` is 3, so the end is "]==]" with two signs; the text is 4 to 6
  // and `after` is 10.
  const std::string last = "]" + std::string(second - at - 1, '=') + "]";
  const size_t end = std::min(script.find(last, second + 1), script.size());
  return LongText{second + 1, end, std::min(end + last.size(), script.size())};
}

// Position of the closing quote, or of the end of the line if it is missing.
size_t FindQuote(std::string_view script, size_t at) {
  const char quote = script[at++];
  while (at < script.size() && script[at] != quote && script[at] != '\n') at += script[at] == '\\' ? 2 : 1;
  // A backslash skips two characters, which can lead past the end.
  return std::min(at, script.size());
}

}  // namespace

std::vector<ScriptToken> ReadTokens(std::string_view script) {
  using Kind = ScriptToken::Kind;
  std::vector<ScriptToken> tokens;
  size_t line = 1;
  const auto add = [&](Kind kind, size_t begin, size_t end) {
    tokens.push_back({kind, script.substr(begin, end - begin), line});
  };
  for (size_t at = 0, next = 0; at < script.size(); at = next) {
    const char letter = script[at];
    // Comes before the signs, or "--" would become two of them.
    if (script.substr(at, 2) == "--") {
      const auto comment = FindLongText(script, at + 2);
      next = comment ? comment->after : std::min(script.find('\n', at), script.size());
    } else if (const auto text = FindLongText(script, at)) {
      add(Kind::Text, text->begin, text->end);
      next = text->after;
    } else if (letter == '"' || letter == '\'') {
      const size_t end = FindQuote(script, at);
      add(Kind::Text, at + 1, end);
      next = std::min(end + 1, script.size());
    } else if (IsLetter(letter)) {
      next = at + 1;
      while (next < script.size() && IsLetter(script[next])) ++next;
      add(Kind::Word, at, next);
    } else if (std::isspace(static_cast<unsigned char>(letter))) {
      next = at + 1;
    } else {
      next = at + 1;
      // Joins ".." and "==", so that `ScriptCheck.cpp` can tell them from "." and "=".
      const bool isDouble =
          next < script.size() && script[next] == letter && (letter == '.' || letter == '=');
      if (isDouble) ++next;
      add(Kind::Sign, at, next);
    }
    // Counted after adding, so a token has the line it starts on.
    line += static_cast<size_t>(std::ranges::count(script.substr(at, next - at), '\n'));
  }
  return tokens;
}

}  // namespace authoring
