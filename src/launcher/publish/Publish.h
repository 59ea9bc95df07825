// Makes packed content ready to be shipped with an application and to be served as its update: the version
// file and the lists with every checksum.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace launcher {

struct Release {
  std::string TimeStamp;  // later content has a greater one; the present time when it is empty
  std::string MainVersion = "1.0.0";
  std::string FullVersion = "1.0.0";
  std::string Lang = "zh-CN";
  std::string PackageMode = "1";
  // Folders below "android" that a minimal package gets as one archive.
  std::vector<std::string> UpdateZipFolders = {};
};

// Writes them into the folder, each list also zipped. Files that are the same give the same lists.
void Publish(const std::filesystem::path& packed, const Release& release);

}  // namespace launcher
