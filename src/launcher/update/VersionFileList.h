// The patch lists "filelist.txt" and "android/scene/scene.txt": each file with its length and checksum. The
// patch server keeps them zipped.
#pragma once

#include <vector>

#include "launcher/update/WebRequestFile.h"

namespace VTPackSystem {

struct VersionFileInfo {
  static void Describe(engine::TypeBuilder<VersionFileInfo>& type);

  std::string path;  // the folder of its list
  std::string name;
  int64_t len = 0;
  std::string md5;

  // Where it lies below the content's folder.
  std::string AssetPath() const;
  std::string ToString() const;
};

class VersionFileList final : public WebRequestFile {
 public:
  // The downloaded list when there is one, else the shipped one.
  explicit VersionFileList(const std::string& path);
  VersionFileList(const std::string& path, const std::string& remoteUrl);

  // Leaves out the scripts for processors of the other word size.
  void AddVersionFile(const VersionFileInfo& info);
  // Reads the lines of a list. Throws for a line that is no entry and, from a server, for a name that leads
  // out of the content's folder or into the update's own files.
  void ReadList(std::string_view text);

  // Where its text lies below the content's folder.
  std::string GetTextPath() const;

  std::vector<VersionFileInfo> versionFileInfoList;
  // The list as text, also of a zipped one.
  std::string listText;
  static inline bool zipMode = true;

 private:
  void ProcessContent() override;
  std::string_view GetTypeName() const override { return "VersionFileList"; }
  std::string Unzip() const;

  const std::string folder_;
};

}  // namespace VTPackSystem
