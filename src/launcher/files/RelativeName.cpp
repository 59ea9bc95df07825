/*
 * Turns a foreign file name into a normalized relative path, or an empty one if it is unusable.
 */
#include "launcher/files/RelativeName.h"

#include <algorithm>
#include <string>

namespace launcher {

std::filesystem::path RelativeName(std::string_view name) {
  std::string text(name);
  // Before the checks, so that "..\x" is recognized as well.
  std::ranges::replace(text, '\\', '/');
  if (text.find('\0') != text.npos) return {};
  // Moves any remaining ".." to the front: "a/../../x" becomes "../x" and is refused.
  std::filesystem::path path = std::filesystem::path(text).lexically_normal();
  if (path.empty() || path.is_absolute() || path == "." || *path.begin() == "..") return {};
  return path;
}

}  // namespace launcher
