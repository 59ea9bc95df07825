/*
 * Answers questions about package type and archive folders from a version file. Init stores a copy
 * in static state, so it must run before the mode is asked for, and again whenever other content
 * comes into use.
 */
#include "launcher/update/PackageMode.h"

#include <algorithm>

#include "engine/base/Split.h"
#include "launcher/files/FilePathUtil.h"

namespace VTPackSystem {

void PackageMode::Init(const BuildVersionInfo& buildVersion) {
  localBuildVersion = buildVersion;
}

std::vector<std::string> PackageMode::UpdateZipFoldersPathList(const BuildVersionInfo& buildVersion) {
  std::vector<std::string> paths;
  if (buildVersion.UpdateZipName.empty() || !buildVersion.UpdateZipFolders) return paths;
  for (const std::string& folder : engine::Split(*buildVersion.UpdateZipFolders, ',')) {
    // The version file may separate folders with backslashes; a folder `a\b` comes out with
    // forward slashes only.
    std::string path = FilePathUtil::CombinePath("android", folder);
    std::ranges::replace(path, '\\', '/');
    paths.push_back(std::move(path));
  }
  return paths;
}

int32_t PackageMode::GetPackageMode() {
  const std::string& mode = localBuildVersion.PackageMode;
  return mode.empty() ? 0 : engine::ParseInt32(mode);
}

}  // namespace VTPackSystem
