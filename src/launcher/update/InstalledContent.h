// The downloaded content: at any moment one whole version, whenever the process ends. New files gather beside
// the live ones. Once all are there and verified, a mark says so; only then do they move in, one by one, and
// a start that finds the mark finishes the moves before anything is read. What follows the mark needs no more
// room on the disk than was kept for it. Emptying begins with the version file, which vouches for the rest.
//
// Below the folder lie the live files ("version.xml", "filelist.txt", "android/...") and, while an update
// runs, "tmp" with what was downloaded, "unpacked" with what its archive held, and the mark "pending".
#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <string_view>

namespace launcher {

class InstalledContent {
 public:
  using Path = std::filesystem::path;

  // The checksum of the archive that was unpacked last.
  static constexpr const char* kUnpackedArchive = "assets.zip.md5";
  // The time stamp of the shipped content that the downloaded replaced, though it may be newer.
  static constexpr const char* kReplacedVersion = "replaced.txt";

  explicit InstalledContent(Path folder) : folder_(std::move(folder)) {}

  // Finishes what an earlier process had decided. To be called before anything else reads the folder.
  void Recover() const;

  // Where the file is downloaded to.
  Path GetStaged(std::string_view name) const { return folder_ / "tmp" / name; }
  // What the archive unpacks into; becomes "android".
  Path GetUnpacked() const { return folder_ / "unpacked"; }
  // Downloads made for another version would be taken for parts of this one. Drops them.
  void BeginStaging(std::string_view version) const;
  void DropUnpacked() const;

  // Makes the staged files live, and those that were unpacked. Others that lie there are dropped, and so is
  // `archive` once the rest is live. Throws when the disk refuses; the old version stays then.
  void Install(const std::set<std::string>& names, const std::string& archive) const;

  // Drops everything in the folder.
  void Empty() const;
  // Drops live files that no version file vouches for; downloads stay.
  void DropLive() const;

  // Whether a file of that name may become live content.
  static bool MayContain(std::string_view name);

 private:
  void RemoveScraps() const;
  void FinishInstall(const std::string& archive) const;

  const Path folder_;
};

}  // namespace launcher
