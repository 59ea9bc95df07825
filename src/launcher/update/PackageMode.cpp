#include "launcher/update/PackageMode.h"

#include <algorithm>

#include "launcher/files/FilePathUtil.h"

namespace VTPackSystem {

void PackageMode::Init(const BuildVersionInfo& buildVersion) {
  localBuildVersion = buildVersion;
  _updateZipFoldersPathList.clear();
  if (!buildVersion.UpdateZipFolders) return;
  std::string_view folders = *buildVersion.UpdateZipFolders;
  while (true) {
    const size_t comma = folders.find(',');
    std::string path = FilePathUtil::CombinePath("android", folders.substr(0, comma));
    std::ranges::replace(path, '\\', '/');
    _updateZipFoldersPathList.push_back(std::move(path));
    if (comma == folders.npos) return;
    folders.remove_prefix(comma + 1);
  }
}

int32_t PackageMode::GetPackageMode() {
  const std::string& mode = localBuildVersion.PackageMode;
  return mode.empty() ? 0 : engine::ParseInt32(mode);
}

}  // namespace VTPackSystem
