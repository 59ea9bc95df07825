// The downloaded content on disk. It is always one complete version, even if the process ends during an
// update. New files are collected in a staging folder. When all are verified, the file "pending" is written,
// and only then are they moved into place one by one. If the process ends meanwhile, the next start finds
// "pending" and completes the moves before anything is read. Disk space for the moves is reserved in advance.
// Deleting starts with the version file, without which the rest is ignored.
//
// The folder contains the live files ("version.xml", "filelist.txt", "android/...") and during an update
// "tmp" with the downloads, "unpacked" with the unpacked archive, and "pending".
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "engine/base/Thread.h"

namespace launcher {

class InstalledContent {
 public:
  using Path = std::filesystem::path;

  // File with the checksum of the archive that belongs to the installed version; empty if there is none.
  static constexpr const char* kUnpackedArchive = "assets.zip.md5";
  // File with the checksum of the version file that was shipped with the application. Files that an update
  // doesn't contain come from the shipped content, so another application can't use the update.
  static constexpr const char* kShippedVersion = "shipped.md5";

  struct Download {
    int64_t len;
    std::string md5;
  };

  explicit InstalledContent(Path folder) : folder_(std::move(folder)) {}

  // Completes an interrupted installation. Call before anything else reads the folder.
  void Recover() const;

  // Path to which a file is downloaded.
  Path GetStaged(std::string_view name) const { return folder_ / "tmp" / name; }
  // Folder into which the archive is unpacked; its content moves to "android".
  Path GetUnpacked() const { return folder_ / "unpacked"; }
  // Prepares the staging folder for an update with this id, which downloads `files`. If the folder belongs to
  // another update, keeps only the files that have the right checksum, and the parts of files that had the
  // same checksum in that update. Reads all files for that. Throws when `stop` is requested.
  void BeginStaging(std::string_view version, const std::map<std::string, Download>& files,
                    const engine::StopToken& stop = {}) const;
  void DropUnpacked() const;

  // Installs the staged files named in `names` and the unpacked ones. Deletes other staged files, and
  // `archive` at the end. Throws on disk errors before anything is installed; the old version remains then.
  void Install(const std::set<std::string>& names, const std::string& archive) const;

  // Deletes everything in the folder.
  void Empty() const;
  // For content whose version file is missing or invalid, or that belongs to another application: no file is
  // live any more, but the next update uses those whose checksums are right. Staged downloads remain.
  void DropLive() const;

  // Whether an update may install a file with this name.
  static bool MayContain(std::string_view name);

 private:
  void RemoveScraps() const;
  void FinishInstall(const std::string& archive) const;

  const Path folder_;
};

}  // namespace launcher
