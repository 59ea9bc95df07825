// The version file "version.xml": which build some content is and, for a package that was shipped without
// most of it, which archive completes it.
#pragma once

#include <optional>

#include "engine/base/Json.h"
#include "launcher/update/WebRequestFile.h"

namespace VTPackSystem {

// As the file has it; empty for what it lacks.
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
  // An empty list is one folder without a name: all there is.
  std::optional<std::string> UpdateZipFolders;

  static BuildVersionInfo Read(const engine::Json& info);
  // 0 for a file without one; throws for a text that is no number.
  int64_t GetTimeStamp() const;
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
