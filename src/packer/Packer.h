// Packs a content folder into bundles. docs/content.md describes the layout of such a folder.
//
// Each file that a rule of Resources/ResourceConfig.json selects becomes a separate bundle, except that all
// tables and all scripts become one bundle each. A reference {"asset": name} is resolved by name: a resource
// of the same bundle folder becomes a dependency, any other asset is included in the bundle. Files of other
// tools - models, pictures, fonts, sounds - are converted to the client's assets.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "packer/check/Content.h"
#include "packer/check/ContentCheck.h"

namespace packer {

// Requirements of the game that will run the content. All its types must be registered before packing.
struct GameRules {
  struct RequiredFile {
    std::string name;
    const engine::Type* type;  // type of the record, or of a component on the object
    bool isBuiltIn;            // the file is below Resources/
  };
  // Assets that the game needs to start.
  std::vector<RequiredFile> needs;
  std::vector<std::string> scripts;
  const engine::Type* sceneSettings = nullptr;  // required type of the records with a scene's settings
  ObjectCheck checkObject;
  // Runs last, for checks that need all of the content.
  std::function<void(Content& content)> check;
};

// Passes each bundle to `emit`, with its path in the packed folder. Equal files produce equal bytes in the
// same order. Files with errors are skipped. With `rules`, the content is also read as the game will read it,
// to find more errors.
Findings Pack(const std::filesystem::path& source,
              const std::function<void(const std::string& path, const std::string& bytes)>& emit,
              const GameRules* rules = nullptr);

struct PackResult : Findings {
  size_t bundles = 0;
  size_t written = 0;
};
// Writes the bundles that differ from those in `target`. If there are no errors, also deletes bundles there
// that no longer belong to the content.
PackResult PackFolder(const std::filesystem::path& source, const std::filesystem::path& target,
                      const GameRules* rules = nullptr);

}  // namespace packer
