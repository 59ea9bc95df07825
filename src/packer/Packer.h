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

#include "packer/check/Content.h"
#include "packer/check/ContentCheck.h"

namespace packer {

// What the program that will play the content knows of it. Its types are registered by then.
struct GameRules {
  struct Need {
    std::string name;
    const engine::Type* type;  // a record's, or that of a component which the object has
    bool isBuiltIn;            // below Resources/
  };
  // Nothing starts without these.
  std::vector<Need> needs;
  std::vector<std::string> scripts;
  const engine::Type* sceneSettings = nullptr;  // the record that a scene's settings are
  LookOver lookOver;
  // What only shows when all is there.
  std::function<void(Content& content)> check;
};

// Hands over each bundle as it is ready, with its path in the packed folder. The same files give the same
// bytes in the same order. What cannot be packed is left out. With `rules` everything is also read as the
// game will read it.
Findings Pack(const std::filesystem::path& source,
              const std::function<void(const std::string& path, const std::string& bytes)>& emit,
              const GameRules* rules = nullptr);

struct PackResult : Findings {
  size_t bundles = 0;
  size_t written = 0;
};
// Writes the bundles that differ from those in `target`. Without errors, older bundles that no file makes any
// more are removed there.
PackResult PackFolder(const std::filesystem::path& source, const std::filesystem::path& target,
                      const GameRules* rules = nullptr);

}  // namespace packer
