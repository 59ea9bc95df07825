// Checks file names that come from servers or archives before they are joined to a local folder.
#pragma once

#include <filesystem>
#include <string_view>

namespace launcher {

// Returns `name` as a relative path. Empty for a name that leaves the folder, such as "../x" or "/x", or that
// isn't a file name.
std::filesystem::path RelativeName(std::string_view name);

}  // namespace launcher
