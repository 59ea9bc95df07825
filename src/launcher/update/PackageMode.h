// How much content was shipped with the application, according to its version file.
#pragma once

#include <string>
#include <vector>

#include "launcher/update/BuildVersion.h"

namespace VTPackSystem {

enum class PackageModeEnum : int32_t { Full = 1, Minimal = 2, OBB = 3, AABAP = 4, AABMinimal = 5, AAB = 6 };

class PackageMode {
 public:
  static void Init(const BuildVersionInfo& buildVersion);
  // 0 if the version file contains none.
  static int32_t GetPackageMode();
  // Whether most content is downloaded as one archive.
  static bool IsMinimalPackage() { return CheckPackagMode(PackageModeEnum::Minimal); }
  static bool CheckPackagMode(PackageModeEnum packageMode) {
    return GetPackageMode() == static_cast<int32_t>(packageMode);
  }
  // Folders whose files are in the archive of this version; empty without an archive.
  static std::vector<std::string> UpdateZipFoldersPathList(const BuildVersionInfo& buildVersion);

 private:
  static inline BuildVersionInfo localBuildVersion;
};

}  // namespace VTPackSystem
