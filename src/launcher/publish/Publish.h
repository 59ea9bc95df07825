// Prepares packed content for shipping with an application and for serving as its update: writes the version
// file and the file lists with checksums.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace launcher {

struct Release {
  std::string TimeStamp = {};  // newer content needs a greater one; if empty, the current time or later
  std::string MainVersion = "1.0.0";
  std::string FullVersion = "1.0.0";
  std::string Lang = "zh-CN";
  std::string PackageMode = "1";
  // Folders below "android" that a minimal package downloads as one archive, also several in one text,
  // separated by commas; an empty name for all of them. The scenes are always in it.
  std::vector<std::string> UpdateZipFolders = {};
};

// Returns `release` with the folder's last `MainVersion` in place of an empty one; 1.0.0 for a first release.
// Throws for values that clients can't read, and for a `TimeStamp` that isn't later than the last one.
Release CheckRelease(const std::filesystem::path& packed, Release release);

// Writes version file and lists into the folder `packed`, each list also zipped. Equal files produce equal
// lists and archives. Throws if the folder is missing, and for files that no list can name.
void Publish(const std::filesystem::path& packed, const Release& release);

// Makes a complete application in the folder `shipped` from the packed `content`. Its client contacts no
// server.
void ShipWhole(const std::filesystem::path& content, const std::filesystem::path& shipped);

}  // namespace launcher
