/*
 * Converts between texts, numbers, vectors and script tables, and writes long JSON texts to the
 * log in parts. The functions work independently and keep no state, except for three tables of
 * number texts that are filled at first use. Those that need scripts go through the current script
 * host and return an empty result without one.
 */
#include "core/UtilExTools.h"

#include <algorithm>
#include <array>

#include "core/ScriptHost.h"
#include "core/ScriptTableAccess.h"

namespace UtilEx {
namespace {

// In characters, not bytes: a part made of three-byte characters takes 30000 bytes.
constexpr size_t kLogPart = 10000;

// The index of each text is its number, hence 101 entries for 0 to 100.
std::array<std::string, 101> MakeNumbers(std::string_view format) {
  std::array<std::string, 101> texts;
  for (int32_t i = 0; i <= 100; ++i) texts[static_cast<size_t>(i)] = engine::Format(format, i);
  return texts;
}

// Keeps the index inside the tables: -5 gives 0 and 250 gives 100.
size_t Percent(int32_t v) {
  return static_cast<size_t>(std::clamp(v, 0, 100));
}

// End of a part with at most `size` characters, starting at `start`. Never splits a character.
size_t EndOfPart(std::string_view text, size_t start, size_t size) {
  size_t end = start;
  // Each round takes one lead byte and the continuation bytes after it. From the start of a
  // two-byte character at 1, a size of 1 gives the end 3.
  while (end < text.size() && size > 0) {
    ++end;
    while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
    --size;
  }
  return end;
}

}  // namespace

float ToFloat(const std::string& text) {
  return engine::ParseFloat(text);
}
int32_t ToInt(const std::string& text) {
  return text.empty() ? 0 : engine::ParseInt32(text);
}
core::EncryptedInt ToEInt(const std::string& text) {
  return ToInt(text);
}
std::string ToStr(const std::string& text) {
  return text;
}

void GetListLFloat(const engine::ScriptTable& lt, std::vector<Lockstep::Math::LFloat>& list) {
  list.clear();
  const int64_t length = lt->Length();
  // Script tables count from 1. The entries are raw fixed-point numbers, so 15000 becomes 1.5.
  for (int64_t i = 1; i <= length; ++i) list.push_back(Lockstep::Math::LFloat::FromRaw(lt->Get(i).ToInt64()));
}

// With ',' as splitter, "2,3" gives (2, 3, 1) and "2" gives (2, 2, 2). Parts after the third are
// ignored.
engine::Vector3 ParseVector3(std::string_view v, char splitter) {
  if (v.empty()) return {};
  const std::vector<std::string> parts = engine::Split(v, splitter);
  const float first = engine::ParseFloat(parts[0]);
  if (parts.size() == 1) return {first, first, first};
  return {first, engine::ParseFloat(parts[1]), parts.size() > 2 ? engine::ParseFloat(parts[2]) : 1};
}

std::string FormatVector3(engine::Vector3 v) {
  return engine::Format("{0},{1},{2}", v.x, v.y, v.z);
}

bool IsInteger(const engine::Value& value) {
  return value.GetScalar() == engine::Type::Scalar::Signed ||
         value.GetScalar() == engine::Type::Scalar::Unsigned;
}
bool IsFloat(const engine::Value& value) {
  return value.GetScalar() == engine::Type::Scalar::Single ||
         value.GetScalar() == engine::Type::Scalar::Double;
}
bool IsNumberic(const engine::Value& value) {
  return value.IsNumber();
}

const std::string& ConvertIntToStringNoGC_0_To_100(int32_t v) {
  // Filled at the first call and kept until the program ends, so the returned reference stays
  // valid and later calls build no text.
  static const auto intToStr0To100 = MakeNumbers("{0}");
  return intToStr0To100[Percent(v)];
}
const std::string& ConvertIntToStringNoGC_x0_To_x100(int32_t v) {
  static const auto intToStrX0ToX100 = MakeNumbers("x{0}");
  return intToStrX0ToX100[Percent(v)];
}
const std::string& ConvertIntToStringNoGC_0P_To_100P(int32_t v) {
  static const auto intToStr0PTo100P = MakeNumbers("{0}%");
  return intToStr0PTo100P[Percent(v)];
}

std::string RemoveClonePostfix(std::string str) {
  constexpr std::string_view kClone = "(Clone)";
  // Removes the postfix anywhere, not only at the end: "A(Clone)B(Clone)" becomes "AB". The
  // position stays the same after an erase, as the next occurrence may have moved there.
  for (size_t at = 0; (at = str.find(kClone, at)) != str.npos;) str.erase(at, kClone.size());
  return str;
}

std::string toHexString(std::span<const uint8_t> data) {
  constexpr std::string_view kDigits = "0123456789abcdef";
  std::string text;
  for (const uint8_t byte : data) {
    text += kDigits[byte >> 4];
    text += kDigits[byte & 15];
  }
  // Two bytes give 4 digits and thus 28 zeros in front. Texts of 32 digits or more stay as they
  // are.
  return text.size() < 32 ? std::string(32 - text.size(), '0') + text : text;
}

bool ContainChinese(std::string_view input) {
  // The characters U+4E00 to U+9FBB, compared by their three UTF-8 bytes.
  for (size_t i = 0; i + 2 < input.size(); ++i) {
    // Moves on by bytes, and the lead byte test rejects positions inside a character. The views
    // compare as unsigned bytes, which for UTF-8 is the order of the code points: U+4E2D, or E4 B8
    // AD, lies within the range.
    const std::string_view character = input.substr(i, 3);
    if ((character[0] & 0xF0) == 0xE0 && character >= "\xE4\xB8\x80" && character <= "\xE9\xBE\xBB")
      return true;
  }
  return false;
}

// A null object logs the header alone. 25000 ASCII characters are logged as a heading and three
// parts of 10000, 10000 and 5000.
void PrintJsonObject(std::string_view header, const engine::Json& object) {
  if (object.IsNull()) {
    engine::Log::Info("{0}", header);
    return;
  }
  const std::string text = object.Write();
  std::vector<std::string_view> parts;
  for (size_t start = 0; start < text.size();) {
    const size_t end = EndOfPart(text, start, kLogPart);
    // The parts are views into `text`, which must stay unchanged until they are logged.
    parts.push_back(std::string_view(text).substr(start, end - start));
    start = end;
  }
  if (parts.size() == 1) {
    engine::Log::Info("{0}:{1}", header, text);
    return;
  }
  engine::Log::Info("{0}, too large, split {1} parts:", header, parts.size());
  for (size_t i = 0; i < parts.size(); ++i) engine::Log::Info("----[PART{0:D2}]:{1}", i + 1, parts[i]);
}

std::string DumpLuaStack() {
  core::ScriptHost* host = core::ScriptHost::current;
  return host ? host->DoString("return debug.traceback()", "DumpLuaStack").ToText() : std::string();
}

// Without a script host the returned table is empty, so check it before use.
engine::ScriptTable NewLuaTable(int32_t arrayCap, int32_t dictCap) {
  core::ScriptHost* host = core::ScriptHost::current;
  return host ? host->NewTable(arrayCap, dictCap) : engine::ScriptTable();
}

}  // namespace UtilEx
