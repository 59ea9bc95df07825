#include "launcher/update/InstalledContent.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <system_error>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ForEachInParallel.h"
#include "launcher/files/Md5.h"
#include "launcher/files/RelativeName.h"

namespace launcher {

namespace fs = std::filesystem;

namespace {

constexpr const char* kMark = "pending";
// File that reserves disk space for moving files. `Recover` deletes it if an interrupted update has left it.
constexpr const char* kRoom = "pending.room";
constexpr std::string_view kInstall = "install ";
constexpr const char* kVersion = "version.xml";
// File that tells to which update the staged files belong: its id, then a line for each of its files.
constexpr const char* kStagedFor = "for";

// Writes all buffered data to disk, so that no later change reaches the disk before it.
void Flush(const fs::path& folder) {
  const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const bool flushed = file >= 0 && syncfs(file) == 0;
  const int error = errno;
  if (file >= 0) close(file);
  if (!flushed) throw std::system_error(error, std::generic_category(), "Could not write " + folder.string());
}

// Moves everything in `from` to `to` and replaces what exists, also files by folders and folders by files.
// Can be repeated after an interruption.
void MoveTree(const fs::path& from, const fs::path& to) {
  if (!fs::is_directory(from)) return;
  std::vector<fs::path> entries;
  for (const auto& entry : fs::directory_iterator(from)) entries.push_back(entry.path());
  for (const fs::path& entry : entries) {
    const fs::path target = to / entry.filename();
    const bool folder = fs::is_directory(entry), there = fs::is_directory(fs::symlink_status(target));
    if (folder && there) {
      MoveTree(entry, target);
      continue;
    }
    if (folder != there) fs::remove_all(target);
    fs::rename(entry, target);
  }
  fs::remove_all(from);
}

// False also for a file that can't be read. Throws when `stop` is requested.
bool HasChecksum(const fs::path& file, const std::string& md5, const engine::StopToken& stop) {
  try {
    return Md5::OfFile(file, stop) == md5;
  } catch (const std::exception&) {
    if (stop.IsStopRequested()) throw;
    return false;
  }
}

// The line of a staged file in `kStagedFor`.
std::string MakeLine(const std::string& name, const std::string& md5) {
  return md5 + " " + name + "\n";
}

void RemoveEmptyFolders(const fs::path& root) {
  if (!fs::is_directory(root)) return;
  std::vector<fs::path> folders;
  for (const auto& entry : fs::recursive_directory_iterator(root)) {
    if (entry.is_directory()) folders.push_back(entry.path());
  }
  // Inner folders come after the folders that hold them. `remove` fails for a folder that isn't empty.
  std::error_code ignored;
  for (auto folder = folders.rbegin(); folder != folders.rend(); ++folder) fs::remove(*folder, ignored);
}

// Estimates by how many bytes folders grow when the files below `folder` are moved into them.
size_t RoomForNames(const fs::path& folder) {
  size_t room = size_t{64} << 10;
  if (!fs::is_directory(folder)) return room;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    room += entry.is_directory() ? 4096 : 2 * entry.path().filename().string().size() + 32;
  return room;
}

}  // namespace

void InstalledContent::Recover() const {
  RemoveScraps();
  const Path mark = folder_ / kMark;
  if (!fs::is_regular_file(mark)) return;
  const std::string what = engine::ReadFile(mark);
  engine::Log::Info("The content's last change is finished now: {0}", what);
  FinishInstall(what.substr(std::min(what.size(), kInstall.size())));
}

// Deletes temporary files that were left when the program ended while writing.
void InstalledContent::RemoveScraps() const {
  if (!fs::is_directory(folder_)) return;
  std::vector<Path> scraps;
  for (const auto& entry : fs::directory_iterator(folder_)) {
    const std::string name = entry.path().filename().string();
    const auto begins = [&](std::string_view text) { return name.starts_with(text); };
    if (begins("pending.") || begins("filelist.zip") || begins("scene.zip")) scraps.push_back(entry.path());
  }
  for (const Path& scrap : scraps) fs::remove_all(scrap);
}

void InstalledContent::BeginStaging(std::string_view version, const std::map<std::string, Download>& files,
                                    const engine::StopToken& stop) const {
  const Path note = GetStaged(kStagedFor);
  std::string text = std::string(version) + "\n";
  for (const auto& [name, file] : files) text += MakeLine(name, file.md5);
  const std::string last = fs::is_regular_file(note) ? engine::ReadFile(note) : std::string();
  if (last == text) return;
  const auto isUseful = [&](const std::string& path, const std::string& name) {
    const auto wanted = files.find(name);
    if (wanted == files.end()) return false;
    const auto& [len, md5] = wanted->second;
    const bool isPart = static_cast<int64_t>(fs::file_size(path)) < len;
    return (isPart && last.find("\n" + MakeLine(name, md5)) != last.npos) || HasChecksum(path, md5, stop);
  };
  const Path staging = fs::absolute(folder_ / "tmp");
  const std::vector<std::string> staged = FilePathUtil::GetFileList(staging);
  ForEachInParallel(staged.size(), [&](size_t i) {
    if (!isUseful(staged[i], Path(staged[i]).lexically_relative(staging).generic_string()))
      fs::remove(staged[i]);
  });
  RemoveEmptyFolders(staging);
  engine::WriteFile(note, text);
}

void InstalledContent::DropUnpacked() const {
  fs::remove_all(GetUnpacked());
}

void InstalledContent::Install(const std::set<std::string>& names, const std::string& archive) const {
  const Path staging = fs::absolute(folder_ / "tmp");
  for (const std::string& file : FilePathUtil::GetFileList(staging)) {
    const std::string name = Path(file).lexically_relative(staging).generic_string();
    if (!names.contains(name) && name != archive && name != kStagedFor) fs::remove(file);
  }
  fs::create_directories(folder_ / "android");
  engine::WriteFile(folder_ / kRoom, std::string(RoomForNames(staging) + RoomForNames(GetUnpacked()), '\0'));
  Flush(folder_);
  engine::WriteFile(folder_ / kMark, std::string(kInstall) + archive);
  fs::remove(folder_ / kRoom);
  FinishInstall(archive);
}

void InstalledContent::FinishInstall(const std::string& archive) const {
  fs::remove(GetStaged(kStagedFor));
  if (!archive.empty()) fs::remove(GetStaged(archive));
  MoveTree(folder_ / "tmp", folder_);
  MoveTree(GetUnpacked(), folder_ / "android");
  fs::remove(folder_ / kMark);
}

void InstalledContent::Empty() const {
  if (!fs::is_directory(folder_)) return;
  // Delete the version file first. Without it the other files are ignored, so an interruption does no harm.
  // Deleting also works on a full disk.
  fs::remove(folder_ / kVersion);
  Flush(folder_);
  FilePathUtil::ClearDirectory(folder_, {});
}

void InstalledContent::DropLive() const {
  for (const char* name : {kVersion, "filelist.txt", kUnpackedArchive, kShippedVersion})
    fs::remove_all(folder_ / name);
  const Path live = folder_ / "android";
  if (!fs::exists(live)) return;
  Flush(folder_);  // the version file must be gone before any other file
  // Without the note the next update checks all staged files. Delete it first: it promises that they belong
  // to its update.
  fs::remove(GetStaged(kStagedFor));
  try {
    fs::create_directories(GetStaged("android"));
    MoveTree(live, GetStaged("android"));
  } catch (const fs::filesystem_error& full) {
    engine::Log::Warning("The downloaded files can't be kept for the next update: {0}", full.what());
    fs::remove_all(live);
  }
}

bool InstalledContent::MayContain(std::string_view name) {
  const Path relative = RelativeName(name);
  if (relative.empty() || relative.string() != name) return false;
  const std::string first = relative.begin()->string();
  return std::ranges::none_of(std::vector<std::string>{"tmp", "unpacked", kMark, kStagedFor, kVersion,
                                                       kUnpackedArchive, kShippedVersion},
                              [&](const std::string& own) { return first == own; });
}

}  // namespace launcher
