// Reads file lists of a patch server. All files of an accepted list must be inside the content's folder.
#include <cstdlib>
#include <stdexcept>

#include "engine/base/Log.h"
#include "launcher/update/InstalledContent.h"
#include "launcher/update/VersionFileList.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using VTPackSystem::VersionFileInfo;
  engine::Log::SetEnabled(false);
  // Without a server address, the list sends no requests.
  static VTPackSystem::VersionFileList list("android/scene/scene.txt", "");
  list.versionFileInfoList.clear();
  try {
    list.ReadList({reinterpret_cast<const char*>(data), size});
  } catch (const std::runtime_error&) {
    return 0;
  }
  for (const VersionFileInfo& file : list.versionFileInfoList) {
    const std::filesystem::path path =
        ("/root/content" / std::filesystem::path(file.AssetPath())).lexically_normal();
    if (file.len < 0 || !path.string().starts_with("/root/content/")) std::abort();
  }
  return 0;
}
