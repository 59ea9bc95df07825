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

}  // namespace engine::detail
