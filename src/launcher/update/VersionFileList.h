// The file lists "filelist.txt" and "android/scene/scene.txt": each file with length and checksum. The patch
// server stores them zipped.
#pragma once

#include <vector>

#include "launcher/update/WebRequestFile.h"

namespace VTPackSystem {

struct VersionFileInfo {
  static void Describe(engine::TypeBuilder<VersionFileInfo>& type);

  std::string path;  // folder of the list; `name` is relative to it
  std::string name;
  int64_t len = 0;
  std::string md5;

  // Path relative to the content's folder.
  std::string AssetPath() const;
  std::string ToString() const;
};

class VersionFileList final : public WebRequestFile {
 public:
  // Reads the list of the downloaded content, or of the shipped content if nothing was downloaded.
  explicit VersionFileList(const std::string& path);
  VersionFileList(const std::string& path, const std::string& remoteUrl);

  // Adds a file to the list, unless it contains scripts compiled for the other word size (32 or 64 bits).
  void AddVersionFile(const VersionFileInfo& info);
  // Parses a list. Throws for a malformed line. In a server's list also throws for names that leave the
  // content's folder or overwrite the update's own files.
  void ReadList(std::string_view text);

  // Path of the downloaded copy of a file, or of the shipped one if there is none.
  static std::string FindLocal(const std::string& path);
  // Path of the unzipped list, relative to the content's folder.
  std::string GetTextPath() const;

  std::vector<VersionFileInfo> versionFileInfoList;
  // The unzipped text of the list.
  std::string listText;
  static inline bool zipMode = true;

 private:
  void ProcessContent() override;
  std::string_view GetTypeName() const override { return "VersionFileList"; }
  std::string Unzip() const;

  const std::string folder_;
};

}  // namespace VTPackSystem
