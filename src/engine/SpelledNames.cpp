#include "engine/SpelledNames.h"

#include <algorithm>

namespace engine::detail {

std::string OutsideName(std::string_view spelledType) {
  std::string name;
  while (!spelledType.empty()) {
    const size_t end = std::min(spelledType.find("::"), spelledType.size());
    const std::string_view part = spelledType.substr(0, end);
    spelledType.remove_prefix(std::min(end + 2, spelledType.size()));
    const bool isInside = !spelledType.empty() && !(part[0] >= 'A' && part[0] <= 'Z');
    if (isInside) continue;
    if (!name.empty()) name += '.';
    name += part;
  }
  return name;
}

std::string_view ReadMemberName(std::string_view spelledMember) {
  std::string_view text = LastName(ArgumentIn(spelledMember, "kMember = "));
  if (text.ends_with(')')) text.remove_suffix(1);
  if (text.ends_with('_')) text.remove_suffix(1);
  return text;
}

std::vector<EnumName> ReadEnumerators(std::string_view spelledValues, bool (*fits)(int64_t)) {
  std::vector<EnumName> enumerators;
  // `spelledValues` ends in "kValues = <Color::Red, (Color)7>]" for an enum Color, or has {} in place of <>.
  std::string_view rest = spelledValues.substr(spelledValues.find("kValues = ") + 11);
  rest.remove_suffix(2);
  for (const int64_t number : kNumbers) {
    const std::string_view spelled = rest.substr(0, rest.find(", "));
    rest.remove_prefix(std::min(spelled.size() + 2, rest.size()));
    // The compiler writes a number that no enumerator has as a cast, such as "(Color)7".
    const std::string_view name = LastName(spelled);
    if (name.find(')') == name.npos && fits(number)) enumerators.push_back({std::string(name), number});
  }
  return enumerators;
}

}  // namespace engine::detail
