// Names that come from outside and are joined to a folder of ours.
#pragma once

#include <filesystem>
#include <string_view>

namespace launcher {

// The name as a path below some folder. Empty for one that would lead out of it, such as "../x" or "/x", or
// that names no file.
std::filesystem::path RelativeName(std::string_view name);

}  // namespace launcher
