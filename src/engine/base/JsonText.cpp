/*
 * Reads JSON with line comments, and finds the line of a value from a path of keys and indices
 * such as /list/2/name. `ParseReadable` blanks the comments and leaves the rest to `Json::Parse`.
 * `FindJsonLine` builds no values: `Finder` follows the parser with a stack of steps and stops it
 * at the target by returning false.
 */
#include "engine/base/JsonText.h"

#include <rapidjson/reader.h>

#include <algorithm>

namespace engine {
namespace {

// Stops the parser at the value that `path` leads to, which tells the value's position in the text.
class Finder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Finder> {
 public:
  explicit Finder(std::string_view path) : path_(path) {}

  bool Default() { return Enter(); }
  bool RawNumber(const char*, rapidjson::SizeType, bool) { return Enter(); }
  bool String(const char*, rapidjson::SizeType, bool) { return Enter(); }
  bool Key(const char* text, rapidjson::SizeType size, bool) {
    open_.back().step.assign(text, size);
    return !IsThere();
  }
  bool StartObject() { return Open(false); }
  bool StartArray() { return Open(true); }
  bool EndObject(rapidjson::SizeType) { return Close(); }
  bool EndArray(rapidjson::SizeType) { return Close(); }

 private:
  struct Level {
    bool isArray;
    size_t count;
    std::string step;
  };
  bool Enter() {
    // Without an open container this is the root, which only the empty path leads to.
    if (open_.empty()) return !path_.empty();
    // A member of an object was already compared at its key.
    if (!open_.back().isArray) return true;
    open_.back().step = std::to_string(open_.back().count++);
    return !IsThere();
  }
  bool Open(bool isArray) {
    if (!Enter()) return false;
    open_.push_back({isArray, 0, {}});
    return true;
  }
  bool Close() {
    open_.pop_back();
    return true;
  }
  bool IsThere() const {
    std::string_view rest = path_;
    for (const Level& level : open_) {
      if (!rest.starts_with('/') || !rest.substr(1).starts_with(level.step)) return false;
      rest.remove_prefix(1 + level.step.size());
    }
    // A step may match just the start of a longer one: for /a/10, element 1 leaves "0", so it
    // isn't taken for the target.
    return rest.empty();
  }

  std::string_view path_;
  std::vector<Level> open_;
};

}  // namespace

// Comments become spaces, so that error messages name the right line and column.
Json ParseReadable(std::string_view text) {
  std::string plain(text);
  bool inText = false;
  for (size_t i = 0; i < plain.size(); ++i) {
    if (plain[i] == '"') inText = !inText;
    if (inText && plain[i] == '\\') ++i;
    // Two slashes inside a text are content and stay.
    if (inText || plain.compare(i, 2, "//") != 0) continue;
    for (; i < plain.size() && plain[i] != '\n'; ++i) plain[i] = ' ';
  }
  return Json::Parse(plain);
}

size_t FindJsonLine(std::string_view text, std::string_view path) {
  rapidjson::MemoryStream stream(text.data(), text.size());
  rapidjson::Reader reader;
  Finder finder(path);
  constexpr unsigned kFlags =
      rapidjson::kParseIterativeFlag | rapidjson::kParseNumbersAsStringsFlag | rapidjson::kParseCommentsFlag;
  const auto result = reader.Parse<kFlags>(stream, finder);
  // Only a stop by `Finder` gives this code. The result 0 means a missing path or a fault before
  // it, as lines count from 1.
  if (result.Code() != rapidjson::kParseErrorTermination) return 0;
  const std::string_view before = text.substr(0, stream.Tell());
  return static_cast<size_t>(std::ranges::count(before, '\n')) + 1;
}

}  // namespace engine
