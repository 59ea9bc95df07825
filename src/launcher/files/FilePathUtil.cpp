/*
 * Finds the project's folders and lists, copies, moves and deletes files. The project paths are
 * derived from the engine's application data folder, by text alone and without checking that they
 * exist. Listing functions go through List, which reads a folder completely and sorts it, so
 * results come in a stable order and the folder may change while they are processed. Filters name
 * what to leave out, and file system errors mostly surface as exceptions.
 */
#include "launcher/files/FilePathUtil.h"

#include <fcntl.h>
#include <fnmatch.h>
#include <sys/stat.h>

#include <algorithm>
#include <stdexcept>
#include <system_error>

#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Split.h"
#include "launcher/files/Md5.h"

namespace FilePathUtil {

namespace fs = std::filesystem;
using engine::Split;

namespace {

// Resolves ".." in the text without looking at links: "../../" applied to "/p/client/Assets" gives
// "/p/".
Path FromData(const char* relative) {
  return fs::absolute(engine::Service<engine::Folders>().applicationData / relative).lexically_normal();
}

struct Entries {
  std::vector<Path> files;
  std::vector<Path> folders;
};

// Lists a folder in sorted order. Links to folders count as folders.
Entries List(const Path& folder) {
  Entries entries;
  for (const auto& entry : fs::directory_iterator(folder))
    (entry.is_directory() ? entries.folders : entries.files).push_back(entry.path());
  std::ranges::sort(entries.files);
  std::ranges::sort(entries.folders);
  return entries;
}

// Without `overwrite` an existing target is an error, and copy_file throws.
void Copy(const Path& from, const Path& to, bool overwrite) {
  fs::copy_file(from, to, overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none);
}

}  // namespace

Path ProjectRootPath() {
  return FromData("../../");
}

std::string ProjectName() {
  const Texts parts = Split(engine::Service<engine::Folders>().applicationData.generic_string(), '/');
  // The project is two levels above the data folder: "/p/client/Assets" gives "p". Paths with
  // fewer than three parts have no such folder and give an empty text.
  return parts.size() < 3 ? std::string() : parts[parts.size() - 3];
}

std::string ProjectDriver() {
  return ProjectRootPath().root_path().string();
}

std::string GitBranch() {
  // HEAD usually reads like "ref: refs/heads/main", where the text after the last '/' is the
  // branch. With a detached head it holds a bare hash without '/', which is returned whole.
  return Split(engine::ReadFile(ProjectRootPath() / ".git" / "HEAD"), '/').back();
}

Path ClientRootPath() {
  return FromData("../");
}

Path ServerRootPath() {
  return ProjectRootPath() / "server";
}

Path ToolsRootPath() {
  return ProjectRootPath() / "tools";
}

Path SharedPath() {
  return ProjectRootPath() / "shared";
}

Path LuaPath() {
  return engine::Service<engine::Folders>().applicationData / "Lua";
}

Path ScenePath() {
  return engine::Service<engine::Folders>().applicationData / "Builds/Scene";
}

std::string GetRelatviePath(std::string parentPath, std::string absolutePath) {
  // With the final slash, parent_path below turns "/a/b/" into "/a/b"; without it, it would go one
  // level too high, to "/a".
  if (!parentPath.ends_with('/')) parentPath += '/';
  const Path relative = Path(absolutePath)
                            .lexically_normal()
                            .lexically_relative(Path(parentPath).lexically_normal().parent_path());
  // Both paths name the same folder, or no relative path exists.
  if (relative.empty() || relative == ".") return {};
  constexpr std::string_view kScheme = "file://";
  std::string uri = VTPackSystem::ResourcePathUtil::GetAbsoluteUri(relative.generic_string());
  uri.erase(0, kScheme.size());
  return uri.ends_with('/') ? uri : uri + '/';
}

// Leads from the folder `absolutePath` to `relativeTo`, both with backslashes. From "C:\a\b" to
// "C:\a\c\d.txt" two parts are common, "b" costs one "..\", and the result is "..\c\d.txt". Parts
// are compared exactly, including case.
std::string RelativePath(std::string_view absolutePath, std::string_view relativeTo) {
  const Texts from = Split(absolutePath, '\\');
  const Texts to = Split(relativeTo, '\\');
  const auto common = static_cast<size_t>(std::ranges::mismatch(from, to).in1 - from.begin());
  if (common == 0) throw std::invalid_argument("Paths do not have a common base");
  std::string path;
  for (size_t i = common; i < from.size(); ++i) {
    // A backslash at the end leaves an empty part, which is no folder to climb out of.
    if (!from[i].empty()) path += "..\\";
  }
  for (size_t i = common; i + 1 < to.size(); ++i) path += to[i] + '\\';
  return path + to.back();
}

std::string ReplaceDirSepChar(std::string_view path, char newChar) {
  // Drops leading slashes, so "/a/b" with '.' becomes "a.b". A path of slashes only becomes empty.
  std::string text(path.substr(std::min(path.find_first_not_of('/'), path.size())));
  std::ranges::replace(text, '/', newChar);
  return text;
}

std::string GetFileExtention(std::string_view fpath) {
  // Searching for both characters keeps a dot in a folder's name from counting: "v1.2/readme" has
  // no extension. The result comes without its dot, as in "lua".
  const size_t dot = fpath.find_last_of("./");
  return dot == fpath.npos || fpath[dot] == '/' ? std::string() : std::string(fpath.substr(dot + 1));
}

// Without a list every file passes, while an empty list lets none pass. Extensions in the list
// have no dot.
bool CheckExtension(const std::optional<Texts>& exts, std::string_view path) {
  return !exts || std::ranges::find(*exts, GetFileExtention(path)) != exts->end();
}

// True means that the text may stay: none of the parts occurs anywhere in it. An empty filter
// keeps everything, but an empty part occurs in every text and rejects all.
bool CheckFilter(std::string_view str, const Texts& filter) {
  return std::ranges::none_of(filter, [&](const std::string& part) { return str.find(part) != str.npos; });
}

bool CheckList(const Texts& list, std::string_view fpath) {
  return std::ranges::find(list, fpath) != list.end();
}

Texts GetFileList(const Path& path, const Texts& fileFilter, const Texts& directoryFilter) {
  Texts list;
  // Anything but an existing folder gives an empty list. The paths found are absolute, which
  // CopyDirectory relies on.
  if (fs::is_directory(path)) GetTotalFiles(fs::absolute(path), list, fileFilter, directoryFilter);
  return list;
}

// Appends to `list`, a folder's own files before those of its subfolders. Filters see the whole
// path, not just the last name, and a rejected folder is skipped with all that it contains.
void GetTotalFiles(const Path& path, Texts& list, const Texts& fileFilter, const Texts& dirFilter) {
  const Entries entries = List(path);
  for (const Path& file : entries.files) {
    if (CheckFilter(file.string(), fileFilter)) list.push_back(file.string());
  }
  for (const Path& folder : entries.folders) {
    if (CheckFilter(folder.string(), dirFilter)) GetTotalFiles(folder, list, fileFilter, dirFilter);
  }
}

// Appends to both lists without clearing them. Each folder comes before its contents, so creating
// folders in the order of `paths` works.
void Recursive(const Path& path, Texts& files, Texts& paths) {
  const Entries entries = List(path);
  const auto add = [](Texts& list, const Path& found) {
    list.push_back(found.string());
    std::ranges::replace(list.back(), '\\', '/');
  };
  for (const Path& file : entries.files) {
    if (GetFileExtention(file.string()) != "meta") add(files, file);
  }
  for (const Path& folder : entries.folders) {
    add(paths, folder);
    Recursive(folder, files, paths);
  }
}

void WalkDir(const Path& dir, const std::function<void(const Path&)>& action,
             const std::string& searchPattern) {
  const Entries entries = List(dir);
  for (const Path& file : entries.files) {
    // The pattern applies to the file name alone; subfolders are searched whatever their name. As
    // the listing is complete by now, `action` may delete or move the file it gets.
    if (fnmatch(searchPattern.c_str(), file.filename().c_str(), 0) == 0) action(file);
  }
  for (const Path& folder : entries.folders) WalkDir(folder, action, searchPattern);
}

// Creates missing parents too, and accepts a folder that already exists.
void CheckFolder(const Path& path) {
  fs::create_directories(path);
}

void CopyDirectory(const Path& srcPath, const Path& destPath, const Texts& dirFilter, bool containMetaFile) {
  // Must be absolute like the listed files, or their relative part couldn't be computed. With
  // source "/s", the file "/s/a/b.txt" goes to "a/b.txt" under the target. Only files are listed,
  // so empty folders aren't created.
  const Path source = fs::absolute(srcPath);
  for (const std::string& file : GetFileList(source, containMetaFile ? Texts() : Texts{".meta"})) {
    if (!CheckFilter(file, dirFilter)) continue;
    const Path target = destPath / Path(file).lexically_relative(source);
    CheckFolder(target.parent_path());
    Copy(file, target, true);
  }
}

// Unlike the overload above, this one throws if the source is missing, and it creates empty
// folders as well. Without `overwrite` the first file that already exists stops the copy with an
// exception, and what was copied before stays.
void CopyDirectory(const Path& sourceDirName, const Path& destDirName, bool copySubDirs, bool overwrite) {
  if (!fs::is_directory(sourceDirName)) {
    throw std::runtime_error("Source directory does not exist or could not be found: " +
                             sourceDirName.string());
  }
  CheckFolder(destDirName);
  const Entries entries = List(sourceDirName);
  for (const Path& file : entries.files) Copy(file, destDirName / file.filename(), overwrite);
  if (!copySubDirs) return;
  for (const Path& folder : entries.folders)
    CopyDirectory(folder, destDirName / folder.filename(), true, overwrite);
}

void DeleteDirectory(const Path& path) {
  if (!fs::is_directory(path)) return;
  // Only a read-only folder, not a read-only file, prevents deletion.
  const auto unlock = [](const Path& folder) {
    fs::permissions(folder, fs::perms::owner_all, fs::perm_options::add);
  };
  // Must come first, as removing entries needs write permission for the folder that contains them.
  unlock(path);
  for (const auto& entry : fs::directory_iterator(path)) {
    // is_directory follows links, so the second test is needed: a link to a folder is removed
    // itself, and the folder it points to keeps its files.
    if (entry.is_directory() && !entry.is_symlink()) {
      DeleteDirectory(entry.path());
    } else {
      fs::remove(entry.path());
    }
  }
  fs::remove(path);
}

// Empties the folder but keeps the folder itself. The exclusions are plain file names and protect
// only files directly inside; subfolders go with everything in them.
void ClearDirectory(const Path& path, const Texts& excludedFiles) {
  if (!fs::is_directory(path)) return;
  const Entries entries = List(path);
  for (const Path& file : entries.files) {
    if (!CheckList(excludedFiles, file.filename().string())) fs::remove(file);
  }
  for (const Path& folder : entries.folders) fs::remove_all(folder);
}

void DeleteFile(const Path& path) {
  if (fs::is_regular_file(path)) fs::remove(path);
}

void MoveFile(const Path& sourceFileName, const Path& destFileName) {
  if (!fs::is_regular_file(sourceFileName)) return;
  // A bare file name has an empty parent, which can't be created.
  if (destFileName.has_parent_path()) CheckFolder(destFileName.parent_path());
  std::error_code error;
  fs::rename(sourceFileName, destFileName, error);
  // A rename can't cross file systems; only that error leads to the copy below. Success also
  // enters this branch and returns. An existing target is replaced either way.
  if (error != std::errc::cross_device_link) {
    if (error) throw fs::filesystem_error("Could not move", sourceFileName, destFileName, error);
    return;
  }
  Copy(sourceFileName, destFileName, true);
  // Reached only after a complete copy, since Copy throws on failure; the source isn't lost then.
  fs::remove(sourceFileName);
}

// False means only that the source isn't a regular file. Other failures throw, including an
// existing target without `overwrite`.
bool CopyFile(const Path& sourceFileName, const Path& destFileName, bool overwrite) {
  if (!fs::is_regular_file(sourceFileName)) {
    engine::Log::Info("FilePathUtil.CopyFile srcFile:{0} not exists", sourceFileName.string());
    return false;
  }
  if (destFileName.has_parent_path()) CheckFolder(destFileName.parent_path());
  Copy(sourceFileName, destFileName, overwrite);
  return true;
}

std::string MD5File(const Path& file) {
  // An empty text stands for a missing file, whereas GetFileLen and GetFileTime throw in that
  // case.
  return fs::is_regular_file(file) ? launcher::Md5::OfFile(file) : std::string();
}

int64_t GetFileLen(const Path& fpath) {
  return static_cast<int64_t>(fs::file_size(fpath));
}

// Time of creation where the system provides it, otherwise that of the last change; on Android it
// is the last change.
std::chrono::system_clock::time_point GetFileTime(const Path& fpath) {
#ifdef __ANDROID__  // statx would need a newer system than the rest of the game
  struct stat facts {};
  if (stat(fpath.c_str(), &facts) != 0)
    throw std::system_error(errno, std::generic_category(), "Could not read " + fpath.string());
  const timespec& time = facts.st_mtim;
#else
  struct statx facts {};
  if (statx(AT_FDCWD, fpath.c_str(), 0, STATX_BTIME | STATX_MTIME, &facts) != 0)
    throw std::system_error(errno, std::generic_category(), "Could not read " + fpath.string());
  // Some file systems don't store the time of creation.
  const statx_timestamp& time = facts.stx_mask & STATX_BTIME ? facts.stx_btime : facts.stx_mtime;
#endif
  // Both sides count from the Unix epoch. The cast is needed because the clock's unit may be
  // coarser than nanoseconds.
  return std::chrono::system_clock::time_point(
      std::chrono::duration_cast<std::chrono::system_clock::duration>(
          std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec)));
}

}  // namespace FilePathUtil
