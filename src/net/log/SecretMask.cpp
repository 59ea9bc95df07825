#include "net/log/SecretMask.h"

#include <algorithm>
#include <array>

namespace net {
namespace {

constexpr std::string_view kSpaces = " \t\r\n";

char ToLower(char c) {
  return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}
bool IsWordCharacter(char c) {
  const char lower = ToLower(c);
  return (lower >= 'a' && lower <= 'z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
}

// The word that ends before `text` does, apart from quotes and blanks; in lower case and without separators.
std::string LastWord(std::string_view text) {
  while (!text.empty() && !IsWordCharacter(text.back())) {
    if (text.back() != '"' && text.back() != '\\' && kSpaces.find(text.back()) == std::string_view::npos)
      return {};
    text.remove_suffix(1);
  }
  std::string word;
  for (; !text.empty() && IsWordCharacter(text.back()); text.remove_suffix(1)) {
    if (text.back() != '_' && text.back() != '-') word += ToLower(text.back());
  }
  std::reverse(word.begin(), word.end());
  return word;
}

bool NamesSecret(std::string_view word) {
  constexpr std::array<std::string_view, 8> names{"token",      "password",  "passwd",    "pwd",
                                                  "credential", "secretkey", "appsecret", "sessionkey"};
  return std::any_of(names.begin(), names.end(),
                     [&](std::string_view name) { return word.find(name) != std::string_view::npos; });
}

struct Range {
  size_t begin;
  size_t end;
};

// The quoted text at `start`, without its quotes; empty when another value stands there.
Range QuotedText(std::string_view text, size_t start) {
  start = std::min(text.find_first_not_of(kSpaces, start), text.size());
  const size_t quote = std::min(text.find_first_not_of('\\', start), text.size());
  if (quote == text.size() || text[quote] != '"') return {start, start};
  // In JSON inside a text the quotes themselves are escaped; quotes within the value are so once more.
  const size_t escapes = quote - start;
  for (size_t end = text.find('"', quote + 1); end != std::string_view::npos; end = text.find('"', end + 1)) {
    size_t before = end;
    while (before > quote + 1 && text[before - 1] == '\\') --before;
    if (end - before <= escapes) return {quote + 1, before};
  }
  return {quote + 1, text.size()};
}

Range AddressParameter(std::string_view text, size_t start) {
  return {start, std::min(text.find_first_of("&#\"'\\ \t\r\n", start), text.size())};
}

}  // namespace

std::string MaskSecrets(std::string_view text) {
  std::string masked;
  size_t copied = 0;
  for (size_t i = text.find_first_of(":="); i != std::string_view::npos;
       i = text.find_first_of(":=", std::max(i + 1, copied))) {
    if (!NamesSecret(LastWord(text.substr(0, i)))) continue;
    const Range value = text[i] == ':' ? QuotedText(text, i + 1) : AddressParameter(text, i + 1);
    if (value.begin == value.end) continue;
    masked.append(text.substr(copied, value.begin - copied)).append("***");
    copied = value.end;
  }
  return masked.append(text.substr(copied));
}

}  // namespace net
