// Unused: the program walks folders with the standard library.
// Finds files by their extensions.
#pragma once

#include <functional>
#include <string>

namespace core {

class PathUtil {
 public:
  // Calls `callback` for each file below `path`, or for `path` itself, that has one of the extensions. `exts`
  // is like "*.png|*.jpg", or "*" for all files; letter case is ignored. Files are sorted by name.
  static void Walk(const std::string& path, const std::string& exts,
                   const std::function<void(const std::string&)>& callback, bool isAllDirectories = false);
};

}  // namespace core
