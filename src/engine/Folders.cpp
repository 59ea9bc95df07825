/*
 * Builds the paths of the program's folders from the environment and the location of the
 * executable; nothing here creates them. For each user folder the XDG variable wins, then HOME,
 * then the home folder in the user database.
 */
#include "engine/Folders.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>

namespace engine {
namespace {

constexpr const char* kName = "vantorel";

// Reads a folder's path from an environment variable. Empty when it is unset or relative: the XDG rules
// forbid relative paths.
std::filesystem::path Setting(const char* variable) {
  const char* const value = std::getenv(variable);
  std::filesystem::path path = value ? value : "";
  return path.is_absolute() ? path : std::filesystem::path();
}

std::filesystem::path Home() {
  std::filesystem::path home = Setting("HOME");
  if (!home.empty()) return home;
  const passwd* const user = getpwuid(getuid());
  if (!user) throw std::runtime_error("This user has no home folder; set HOME");
  return user->pw_dir;
}

std::filesystem::path FolderBelow(const char* variable, const char* usual) {
  // With XDG_DATA_HOME=/data this gives /data/ plus kName; when that is unset and HOME is /home/u,
  // /home/u/.local/share/ plus kName.
  const std::filesystem::path set = Setting(variable);
  return (set.empty() ? Home() / usual : set) / kName;
}

}  // namespace

std::unique_ptr<Folders> Folders::Make() {
  auto folders = std::make_unique<Folders>();
  std::error_code error;
  // The link leads to the running executable, so the assets are found whatever the working
  // directory is.
  folders->applicationData = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
  folders->shippedAssets = folders->applicationData / "assets";
  folders->persistentData = FolderBelow("XDG_DATA_HOME", ".local/share");
  folders->preferences = FolderBelow("XDG_CONFIG_HOME", ".config");
  return folders;
}

}  // namespace engine
