/*
 * Turns a folder of packed content into a release. CheckRelease completes the settings and rejects
 * those that clients couldn't use; Publish then writes a list of files, a separate list of scenes,
 * an archive if one is wanted, and a version file with the checksums of them all. Each result is
 * first written to a folder for unfinished files and then moved into place, the version file last,
 * because it describes the others. ShipWhole copies content and publishes the copy with default
 * settings.
 */
#include "launcher/publish/Publish.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Split.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/Md5.h"
#include "launcher/files/ZipHelper.h"
#include "launcher/identity/Const.h"
#include "launcher/update/BuildVersion.h"
#include "launcher/update/InstalledContent.h"

namespace launcher {
namespace {

namespace fs = std::filesystem;

constexpr const char* kArchive = "assets.zip";
constexpr const char* kMinimal = "2";  // `PackageMode` of an application that is shipped with little content

// Folder for unfinished files. If publishing breaks off, they remain there, where no list names them.
constexpr const char* kUnfinished = "publish.tmp";

// Moves a finished file to its place, where a web server of another user can read it.
void Place(const fs::path& finished, const fs::path& target) {
  constexpr fs::perms kAllRead = fs::perms::owner_read | fs::perms::group_read | fs::perms::others_read;
  // Permissions are set before the move, so the file is never at its place without them.
  fs::permissions(finished, kAllRead | fs::perms::owner_write);
  // A rename works only within one file system, which is why the unfinished folder lies inside the
  // published one.
  fs::rename(finished, target);
}

// Throws for a file that clients would refuse together with its whole list.
void CheckName(const std::string& name) {
  // "|" separates the fields of a list and a line break its entries, so a name with either would
  // be read as something else: "a|b" would give four fields instead of three.
  if (!InstalledContent::MayContain(name) || name.find_first_of("|\r\n") != name.npos)
    throw std::runtime_error("No list can name the file " + name + "; rename it");
}

// Returns the checksum of the list.
std::string WriteList(const fs::path& list, const std::vector<fs::path>& files, const fs::path& folder,
                      const fs::path& unfinished) {
  std::string text;
  for (const fs::path& file : files) {
    // Each line has path, size and checksum, with the path relative to `folder` and with forward
    // slashes on every platform. The same scene would be "android/scene/a" relative to the root,
    // but is "a" in the list of scenes.
    text += engine::Format("{0}|{1}|{2}\n", file.lexically_relative(folder).generic_string(),
                           fs::file_size(file), Md5::OfFile(file));
  }
  // replace_extension changes its object, so it works on a copy: "filelist.txt" stays and
  // "filelist.zip" is added.
  const fs::path plain = unfinished / list.filename(), zipped = fs::path(plain).replace_extension(".zip");
  engine::WriteFile(plain, text);
  if (!ZipHelper::ZipFile(plain, zipped, {}, ZipHelper::EntryTimes::Same))
    throw std::runtime_error("Could not write " + zipped.string());
  // Moves the plain list away, so the zip file must have been made from it by now.
  Place(plain, list);
  Place(zipped, fs::path(list).replace_extension(".zip"));
  // Covers the plain text, not the zip file.
  return Md5::Of(text);
}

// Entry names in the archive are relative to "android".
void WriteArchive(const fs::path& android, const std::vector<std::string>& folders,
                  const fs::path& unfinished) {
  const fs::path gathered = unfinished / "android", archive = unfinished / kArchive;
  fs::create_directories(gathered);
  // For the single empty name, `android / folder` is "android" itself, so everything is copied.
  for (const std::string& folder : folders)
    FilePathUtil::CopyDirectory(android / folder, gathered / folder, FilePathUtil::Texts(), true);
  ZipHelper::ZipDirectory(gathered, archive, false, {}, ZipHelper::EntryTimes::Same);
  Place(archive, android / kArchive);
}

// Folders in the archive; a single empty name stands for all of them.
std::vector<std::string> GetArchiveFolders(const Release& release) {
  // {"ui,fx", "audio"} becomes ui, fx, audio and scene.
  std::vector<std::string> folders;
  for (const std::string& names : release.UpdateZipFolders) {
    for (const std::string& name : engine::Split(names, ',')) folders.push_back(name);
  }
  // One empty name already covers the others, so they are dropped.
  if (std::ranges::find(folders, "") != folders.end()) return {""};
  // Clients that load the archive never read the list of scenes.
  if (std::ranges::find(folders, "scene") == folders.end()) folders.emplace_back("scene");
  return folders;
}

std::string Join(const std::vector<std::string>& texts) {
  std::string joined;
  // An empty result counts as the start, so an empty first name would get no comma after it.
  // GetArchiveFolders returns an empty name only on its own.
  for (const std::string& text : texts) joined += (joined.empty() ? "" : ",") + text;
  return joined;
}

// The present time in seconds, but later than the folder's last version, as that may come from a clock that
// was ahead.
int64_t GetNextTimeStamp(const fs::path& version) {
  const int64_t now = engine::Service<engine::Clock>().UtcMilliseconds() / 1000;
  pugi::xml_document last;
  if (!last.load_file(version.c_str())) return now;
  // With a present time of 1000, a last version of 1005 gives 1006 and one of 900 gives 1000. A
  // missing attribute reads as 0, so the present time wins.
  return std::max(now,
                  int64_t{last.document_element().child("version").attribute("TimeStamp").as_llong()} + 1);
}

}  // namespace

Release CheckRelease(const fs::path& packed, Release release) {
  const fs::path file = packed / Const::BuildVersionFile;
  pugi::xml_document document;
  // The result isn't checked: if loading fails for lack of a file, `last` is a null node, its
  // attributes read as empty or 0, and the comparison of times below is skipped.
  document.load_file(file.c_str());
  const pugi::xml_node last = document.document_element().child("version");
  // 1.0.0 is only for a folder without a version file. If there is a file but no MainVersion can
  // be read from it, the text stays empty and the check below throws, instead of quietly starting
  // over at 1.0.0.
  if (release.MainVersion.empty())
    release.MainVersion = fs::exists(file) ? last.attribute("MainVersion").as_string() : "1.0.0";

  // Read the values as clients do.
  VTPackSystem::BuildVersionInfo info;
  info.MainVersion = release.MainVersion;
  info.TimeStamp = release.TimeStamp;
  const auto [first, second] = info.GetMainParts();
  if (first.empty() || second.empty())
    throw std::runtime_error("MainVersion needs two parts, such as 1.0, and is \"" + info.MainVersion + '"');
  // The number isn't used; the call is here to stop at a text that isn't one.
  engine::ParseInt32(release.PackageMode);
  const int64_t time = info.GetTimeStamp(), lastTime = last.attribute("TimeStamp").as_llong();
  // An equal time is refused too: after 1005, 1006 is the first that passes. An empty TimeStamp is
  // left for Publish to fill in.
  if (last && !info.TimeStamp.empty() && time <= lastTime) {
    throw std::runtime_error(
        engine::Format("TimeStamp={0} would reach nobody, as the last one is {1}", info.TimeStamp, lastTime));
  }
  return release;
}

void Publish(const fs::path& packed, const Release& release) {
  if (!fs::is_directory(packed)) throw std::runtime_error("There is no folder " + packed.string());
  // Appending "" first makes "out" and "out/" alike: both end in a slash, and parent_path removes
  // just that. Without it, "out" would lead to the folder above.
  const fs::path root = fs::absolute(packed / "").parent_path();
  const fs::path android = root / "android";
  const fs::path scenes = android / "scene";
  const fs::path unfinished = root / kUnfinished;
  // Check all names before anything of the last release is deleted.
  for (const std::string& file : FilePathUtil::GetFileList(android))
    CheckName(fs::path(file).lexically_relative(root).generic_string());
  // Leftovers of the last release must go before the files are listed, or the new list would
  // contain checksums of files that are about to be replaced.
  for (const char* made : {"scene/scene.txt", "scene/scene.zip", kArchive, "archive.tmp"})
    fs::remove_all(android / made);
  fs::remove_all(unfinished);

  // Both groups are collected before any list is written, as the list of scenes is placed in the
  // scene folder itself. Only files directly in "scene" are scenes; those in its subfolders go
  // into the main list.
  std::vector<fs::path> files, sceneFiles;
  for (const std::string& file : FilePathUtil::GetFileList(android))
    (fs::path(file).parent_path() == scenes ? sceneFiles : files).emplace_back(file);
  const std::string filelistMD5 = WriteList(root / "filelist.txt", files, root, unfinished);
  // Content without scenes may lack this folder, but its empty list is still placed there.
  fs::create_directories(scenes);
  const std::string sceneMD5 = WriteList(scenes / "scene.txt", sceneFiles, scenes, unfinished);

  pugi::xml_document document;
  pugi::xml_node version = document.append_child("root").append_child("version");
  const auto add = [&](const char* name, const std::string& value) {
    version.append_attribute(name).set_value(value.c_str());
  };
  // Reads the last version file, so this must happen before that file is replaced below.
  add("TimeStamp", release.TimeStamp.empty()
                       ? std::to_string(GetNextTimeStamp(root / Const::BuildVersionFile))
                       : release.TimeStamp);
  add("MainVersion", release.MainVersion);
  add("FullVersion", release.FullVersion);
  add("Lang", release.Lang);
  add("PackageMode", release.PackageMode);
  add("filelistMD5", filelistMD5);
  add("sceneMD5", sceneMD5);
  // PackageMode 2 gets an archive even if no folders were named; GetArchiveFolders then returns
  // just "scene".
  if (!release.UpdateZipFolders.empty() || release.PackageMode == kMinimal) {
    const std::vector<std::string> folders = GetArchiveFolders(release);
    WriteArchive(android, folders, unfinished);
    add("UpdateZipName", kArchive);
    add("UpdateZipLen", std::to_string(fs::file_size(android / kArchive)));
    add("UpdateZipMD5", Md5::OfFile(android / kArchive));
    add("UpdateZipFolders", Join(folders));
  }
  std::ostringstream text;
  document.save(text, "  ");
  engine::WriteFile(unfinished / Const::BuildVersionFile, text.str());
  // Comes last, so the new version file never announces a list or an archive that isn't in place
  // yet.
  Place(unfinished / Const::BuildVersionFile, root / Const::BuildVersionFile);
  fs::remove_all(unfinished);
}

void ShipWhole(const std::filesystem::path& content, const std::filesystem::path& shipped) {
  // Files left from an earlier copy would otherwise end up in the new lists.
  std::filesystem::remove_all(shipped);
  std::filesystem::create_directories(shipped.parent_path());
  std::filesystem::copy(content, shipped, std::filesystem::copy_options::recursive);
  // Doesn't pass through CheckRelease, so MainVersion is the default of Release, even if a version
  // file was copied along.
  Publish(shipped, {});
  // Lies beside "android", so no list names it.
  engine::WriteFile(shipped / "app.dat", "requestChannelAPIUrl: false\ndefaultLang: en\nlanguages: [en]\n");
}

}  // namespace launcher
