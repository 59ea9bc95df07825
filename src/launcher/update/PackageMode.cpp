#include "launcher/update/PackageMode.h"

#include <algorithm>

#include "engine/base/Split.h"
#include "launcher/files/FilePathUtil.h"

namespace VTPackSystem {

void PackageMode::Init(const BuildVersionInfo& buildVersion) {
  localBuildVersion = buildVersion;
  _updateZipFoldersPathList.clear();
  if (!buildVersion.UpdateZipFolders) return;
  for (const std::string& folder : engine::Split(*buildVersion.UpdateZipFolders, ',')) {
    std::string path = FilePathUtil::CombinePath("android", folder);
    std::ranges::replace(path, '\\', '/');
    _updateZipFoldersPathList.push_back(std::move(path));
  }
}

int32_t PackageMode::GetPackageMode() {
  const std::string& mode = localBuildVersion.PackageMode;
  return mode.empty() ? 0 : engine::ParseInt32(mode);
}

}  // namespace VTPackSystem
