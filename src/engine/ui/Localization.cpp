/*
 * Keeps the texts of one language at a time in a static map, which SetLanguage refills and the
 * other methods read. The whole table comes from loadFunction as one string and is cut into lines
 * here.
 */
#include "engine/ui/Localization.h"

#include "engine/base/Log.h"

namespace engine::ui {
namespace {

std::string Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool lineBreak = text.substr(i).starts_with("\\n");
    plain += lineBreak ? '\n' : text[i];
    // Steps onto the n of the mark; the loop's own ++i then moves past it.
    if (lineBreak) ++i;
  }
  return plain;
}

}  // namespace

void Localization::Describe(TypeBuilder<Localization>& type) {
  using Self = Localization;
  type.In("Engine.UI");
  type.StaticProperty("language", &Self::GetLanguage, &Self::SetLanguage);
  type.StaticMethods<&Self::Exists>();
  type.StaticMethod("Get", [](const std::string& key) { return Get(key); });
}

void Localization::SetLanguage(const std::string& language) {
  language_ = language;
  texts_.clear();
  const std::string table = loadFunction ? loadFunction(language) : std::string();
  for (std::string_view rest = table; !rest.empty();) {
    const size_t end = std::min(rest.find('\n'), rest.size());
    std::string_view line = rest.substr(0, end);
    // The last line may lack a line break; the inner min then keeps the removal within the view.
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    const size_t comma = line.find(',');
    // Only the first comma separates, so a text may contain commas. A repeated key keeps its last
    // text.
    if (comma != line.npos) texts_[std::string(line.substr(0, comma))] = Unescape(line.substr(comma + 1));
  }
}

bool Localization::Exists(const std::string& key) {
  return texts_.contains(key);
}

std::string Localization::Get(const std::string& key) {
  const auto found = texts_.find(key);
  if (found != texts_.end()) return found->second;
  Log::Warning("The texts of the interface have no \"{0}\"", key);
  return key;
}

}  // namespace engine::ui
