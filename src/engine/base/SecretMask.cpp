#include "engine/base/SecretMask.h"

#include <algorithm>
#include <iterator>

namespace engine {
namespace {

constexpr std::string_view kSpaces = " \t\r\n";

char ToLower(char c) {
  return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}
bool IsWordCharacter(char c) {
  const char lower = ToLower(c);
  return (lower >= 'a' && lower <= 'z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
}

// Returns the last word of `text` in lower case, with a '_' before each of its parts: "_client_secret" for
// clientSecret, client_secret and client-secret. Quotes and blanks may follow the word; after anything else
// the result is empty.
std::string LastWord(std::string_view text) {
  while (!text.empty() && !IsWordCharacter(text.back())) {
    if (text.back() != '"' && text.back() != '\\' && kSpaces.find(text.back()) == std::string_view::npos)
      return {};
    text.remove_suffix(1);
  }
  size_t start = text.size();
  while (start > 0 && IsWordCharacter(text[start - 1])) --start;
  std::string word;
  bool inPart = false;
  bool afterCapital = false;
  for (const char c : text.substr(start)) {
    const bool separates = c == '_' || c == '-';
    const bool capital = ToLower(c) != c;
    if (!separates && (!inPart || (capital && !afterCapital))) word += '_';
    if (!separates) word += ToLower(c);
    inPart = !separates;
    afterCapital = capital;
  }
  return word;
}

// A bit for each letter in `name`.
constexpr uint32_t LettersOf(std::string_view name) {
  uint32_t letterMask = 0;
  for (const char c : name) {
    if (c >= 'a' && c <= 'z') letterMask |= 1U << (c - 'a');
  }
  return letterMask;
}

struct Secret {
  constexpr Secret(const char* text) : name(text), letterMask(LettersOf(name)) {}
  std::string_view name;
  uint32_t letterMask;
};

// Names of secret values, found anywhere in a word. With a '_' in front the name must begin a part of the
// word, with a '$' at the end it must end the word: "secretCd" is a cooldown and "signInDays" a count.
constexpr Secret kSecrets[] = {
    // Proofs of identity.
    "token", "password", "passwd", "pwd", "credential", "signature", "_sign$", "ticket$", "secret$",
    "secrets$", "secretkey", "sessionkey", "privatekey", "accesskey", "apikey", "encryptkey", "authcode",
    "authorization", "verifycode", "smscode", "jwt", "cookie$", "cookies$", "_session$", "sessionid", "_sid$",
    // Personal data and device ids.
    "_idcard", "_id_card", "realname$", "_phone$", "phonenum", "_mobile$", "_email$", "_birthday$", "_imei$",
    "_idfa$", "_oaid$", "openid$", "deviceid$"};

bool NamesSecret(const std::string& word) {
  const uint32_t letterMask = LettersOf(word);
  std::string joined;
  return std::ranges::any_of(kSecrets, [&](const Secret& secret) {
    // Quick test that rules out nearly all words, as every line of the log is masked.
    if ((secret.letterMask & ~letterMask) != 0) return false;
    const std::string_view name = secret.name;
    if (joined.empty())
      std::ranges::copy_if(word, std::back_inserter(joined), [](char c) { return c != '_'; });
    const std::string& text = name.starts_with('_') ? word : joined;
    if (!name.ends_with('$')) return text.find(name) != std::string::npos;
    return text.ends_with(name.substr(0, name.size() - 1));
  });
}

struct Range {
  size_t begin;
  size_t end;
};

size_t SkipSpaces(std::string_view text, size_t start) {
  return std::min(text.find_first_not_of(kSpaces, start), text.size());
}

// The quoted text at `start`, without its quotes; empty when another value stands there.
Range QuotedText(std::string_view text, size_t start) {
  const size_t quote = std::min(text.find_first_not_of('\\', start), text.size());
  if (quote == text.size() || text[quote] != '"') return {start, start};
  // JSON that is itself inside a text has its quotes escaped, and quotes within a value escaped once more.
  const size_t escapes = quote - start;
  for (size_t end = text.find('"', quote + 1); end != std::string_view::npos; end = text.find('"', end + 1)) {
    size_t before = end;
    while (before > quote + 1 && text[before - 1] == '\\') --before;
    if (end - before <= escapes) return {quote + 1, before};
  }
  return {quote + 1, text.size()};
}

// The list or object at `start`, with its brackets.
Range Container(std::string_view text, size_t start) {
  int depth = 0;
  for (size_t i = start; i < text.size(); ++i) {
    if (text[i] == '[' || text[i] == '{') ++depth;
    if ((text[i] == ']' || text[i] == '}') && --depth == 0) return {start, i + 1};
    if (text[i] != '"' && text[i] != '\\') continue;
    const Range quoted = QuotedText(text, i);
    if (quoted.begin == i) {  // no quote behind the backslashes
      i = std::min(text.find_first_not_of('\\', i), text.size()) - 1;
      continue;
    }
    i = text.find('"', quoted.end);  // the closing quote
    if (i == std::string_view::npos) break;
  }
  return {start, text.size()};
}

// The text, number, list or object of a JSON member, empty for other values.
Range MemberValue(std::string_view text, size_t start) {
  start = SkipSpaces(text, start);
  if (start == text.size()) return {start, start};
  if (text[start] == '[' || text[start] == '{') return Container(text, start);
  if (text[start] == '-' || (text[start] >= '0' && text[start] <= '9'))
    return {start, std::min(text.find_first_not_of("+-.0123456789eE", start), text.size())};
  return QuotedText(text, start);
}

// "name:password" in "https://name:password@server/", from the colon on; empty where an address has none.
Range AddressLogin(std::string_view text, size_t colon) {
  if (!text.substr(colon).starts_with("://")) return {colon, colon};
  const size_t begin = colon + 3;
  const std::string_view server = text.substr(begin, text.find_first_of("/?#\"'\\<> \t\r\n", begin) - begin);
  const size_t end = server.rfind('@');
  return {begin, end == std::string_view::npos ? begin : begin + end};
}

size_t EndOfWord(std::string_view text, size_t start) {
  return std::min(text.find_first_of("&#\"'\\ \t\r\n", start), text.size());
}

// The value after "token=" in an address or a script.
Range AssignedValue(std::string_view text, size_t start) {
  start = std::min(text.find_first_not_of(" \t", start), text.size());
  const Range quoted = QuotedText(text, start);
  return quoted.begin == start ? Range{start, EndOfWord(text, start)} : quoted;
}

// The value after "token: " in plain text. It counts as a secret only if it has digits, unlike in "Cookie:
// there is no template". After the name of a password any value counts.
Range SaidValue(std::string_view text, size_t start, bool isPassword) {
  constexpr size_t kGlance = 64;
  const Range begin = AssignedValue(text.substr(0, start + kGlance), start);
  const std::string_view word = text.substr(begin.begin, begin.end - begin.begin);
  // Skip the scheme before the secret, as in "Bearer abc123".
  if (word == "Bearer" || word == "Basic")
    return {begin.begin, EndOfWord(text, std::min(begin.end + 1, text.size()))};
  const bool isSecret = isPassword || word.find_first_of("0123456789") != word.npos;
  if (!isSecret || word.starts_with(':')) return {start, start};  // a name in code, as "Session::Open2"
  return AssignedValue(text, start);
}

}  // namespace

std::string MaskSecrets(std::string_view text) {
  std::string masked;
  size_t copied = 0;
  for (size_t i = text.find_first_of(":="); i != std::string_view::npos;
       i = text.find_first_of(":=", std::max(i + 1, copied))) {
    Range value = AddressLogin(text, i);
    if (value.begin == value.end) {
      const std::string name = LastWord(text.substr(0, i));
      if (!NamesSecret(name)) continue;
      value = text[i] == '=' ? AssignedValue(text, i + 1) : MemberValue(text, i + 1);
      if (value.begin == value.end && text[i] == ':' && IsWordCharacter(text[i - 1]))
        value = SaidValue(text, i + 1, name.find("passw") != name.npos || name.find("pwd") != name.npos);
    }
    if (value.begin == value.end) continue;
    masked.append(text.substr(copied, value.begin - copied)).append("***");
    copied = value.end;
  }
  return masked.append(text.substr(copied));
}

}  // namespace engine
