// The version file "version.xml": identifies a build of the content. For minimal packages it also names the
// archive with the remaining content.
#pragma once

#include <array>
#include <optional>

#include "engine/base/Json.h"
#include "launcher/update/WebRequestFile.h"

namespace VTPackSystem {

// Attributes of the version file as texts; empty if missing in the file.
struct BuildVersionInfo {
  std::string Time;
  std::string TimeStamp;
  std::string MainVersion;
  std::string FullVersion;
  std::string Lang;
  std::string UpdateZipName;
  std::string UpdateZipLen;
  std::string UpdateZipMD5;
  std::string PackageMode;
  // Folders whose files are in the update archive, separated by commas: all if empty, none without a value.
  std::optional<std::string> UpdateZipFolders;
  // Checksums of the texts of filelist.txt and scene.txt. A client refuses other lists, which belong to
  // another version. Empty in older version files; all lists are accepted then.
  std::string filelistMD5;
  std::string sceneMD5;

  static BuildVersionInfo Read(const engine::Json& info);
  // 0 if missing; throws if it isn't a number.
  int64_t GetTimeStamp() const;
  // The first two parts of `MainVersion`: "1" and "4" of "1.4.0". The second one may be missing.
  std::array<std::string, 2> GetMainParts() const;
};

class BuildVersion final : public WebRequestFile {
 public:
  explicit BuildVersion(std::string path) : WebRequestFile(std::move(path)) {}
  BuildVersion(const std::string& path, const std::string& remoteUrl);

  std::optional<BuildVersionInfo> versionInfo;
  engine::Json info = engine::Json::Object();

 private:
  void ProcessContent() override;
  std::string_view GetTypeName() const override { return "BuildVersion"; }
};

}  // namespace VTPackSystem
