// Paths of the folders in which the program finds and keeps its files. Set them before a service first reads
// them.
#pragma once

#include <filesystem>
#include <memory>

namespace engine {

struct Folders {
  // Uses this user's XDG folders, and the folder "assets" beside the program.
  static std::unique_ptr<Folders> Make();

  std::filesystem::path applicationData;  // folder of the installed program
  std::filesystem::path shippedAssets;    // content shipped with the program; read only
  std::filesystem::path persistentData;   // downloaded content; an update may empty it
  std::filesystem::path preferences;      // files that updates keep, such as settings
};

}  // namespace engine
