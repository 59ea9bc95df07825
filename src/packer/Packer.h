// Makes the bundles of a content folder. docs/content.md tells people how such a folder is laid out.
//
// Each file that a rule of Resources/ResourceConfig.json names becomes a bundle of its own, except that the
// tables and the scripts make one bundle each. What a file refers to as {"asset": name} is found by name: a
// resource of the same bundle folder becomes a dependency, anything else is packed along. What other tools
// wrote
// - models, pictures, fonts, sounds - becomes the assets that the client works with.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace packer {

// Hands over each bundle as it is ready, with its path in the packed folder. The same files give the same
// bytes in the same order. Returns what is wrong, with file and line; what has a fault is left out.
std::vector<std::string> Pack(
    const std::filesystem::path& source,
    const std::function<void(const std::string& path, const std::string& bytes)>& emit);

struct PackResult {
  size_t bundles = 0;
  size_t written = 0;
  std::vector<std::string> errors;
};
// Writes the bundles that differ from those in `target`. Without errors, older bundles that no file makes any
// more are removed there.
PackResult PackFolder(const std::filesystem::path& source, const std::filesystem::path& target);

}  // namespace packer
