// Where the program finds and keeps its files. Set them before the services that read them are first used.
#pragma once

#include <filesystem>
#include <memory>

namespace engine {

struct Folders {
  // This user's XDG folders, and "assets" beside the program.
  static std::unique_ptr<Folders> Make();

  std::filesystem::path applicationData;  // the installed program
  std::filesystem::path shippedAssets;    // content that came with it; read only
  std::filesystem::path persistentData;   // downloaded content; an update may empty it
  std::filesystem::path preferences;      // kept by updates
};

}  // namespace engine
