// Finds files by their endings.
#pragma once

#include <functional>
#include <string>

namespace core {

class PathUtil {
 public:
  // Calls back for each file below `path`, or for `path` itself, that ends in one of the extensions:
  // "*.png|*.jpg", or "*" for all. Letter case does not count. Files come in the order of their names.
  static void Walk(const std::string& path, const std::string& exts,
                   const std::function<void(const std::string&)>& callback, bool isAllDirectories = false);
};

}  // namespace core
