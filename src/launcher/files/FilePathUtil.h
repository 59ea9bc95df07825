// Files and folders for the hot update, the script reloader and development tools. File system errors are
// thrown unless a function says otherwise.
#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace FilePathUtil {

using Path = std::filesystem::path;
using Texts = std::vector<std::string>;

// The scripts of a development checkout.
Path LuaPath();

// ---- Paths as texts

// Skips empty parts; an absolute part replaces the parts before it.
template <class... Part>
std::string CombinePath(const Part&... parts) {
  Path path;
  (
      [&](const Path& part) {
        if (!part.empty()) path /= part;
      }(parts),
      ...);
  return path.string();
}
// True when `str` contains none of the filter's texts.
bool CheckFilter(std::string_view str, const Texts& filter);
bool CheckList(const Texts& list, std::string_view fpath);

// ---- Listing, sorted by name: a folder's files before its sub-folders

// Returns all files below `path`; none if the folder is missing. Skips files whose whole path contains a text
// of `fileFilter`, and folders whose path contains a text of `directoryFilter`.
Texts GetFileList(const Path& path, const Texts& fileFilter = {}, const Texts& directoryFilter = {});
void GetTotalFiles(const Path& path, Texts& list, const Texts& fileFilter = {}, const Texts& dirFilter = {});
// Calls `action` for each file below `dir` whose name matches `searchPattern`, such as "*.lua".
void WalkDir(const Path& dir, const std::function<void(const Path&)>& action,
             const std::string& searchPattern);

// ---- Creating, copying and deleting files and folders

void CheckFolder(const Path& path);
void CopyDirectory(const Path& srcPath, const Path& destPath, const Texts& dirFilter = {},
                   bool containMetaFile = false);
// Deletes everything in the folder, except the folder itself and `excludedFiles`, which must be directly in
// it.
void ClearDirectory(const Path& path, const Texts& excludedFiles = {});
void DeleteFile(const Path& path);

// ---- Properties of files

int64_t GetFileLen(const Path& fpath);

// ---- Nothing in the program calls these.
// Folders of a development checkout.
Path ProjectRootPath();
std::string ProjectName();
std::string ProjectDriver();
std::string GitBranch();
Path ClientRootPath();
Path ServerRootPath();
Path ToolsRootPath();
Path SharedPath();
Path ScenePath();
// Path from the folder `parentPath` to `absolutePath`, escaped as in a URL and ending in '/'.
std::string GetRelatviePath(std::string parentPath, std::string absolutePath);
// Path that leads from the folder `absolutePath` to `relativeTo`. Both must use '\' as separator.
std::string RelativePath(std::string_view absolutePath, std::string_view relativeTo);
std::string ReplaceDirSepChar(std::string_view path, char newChar);
// "gz" for "a/b.tar.gz".
std::string GetFileExtention(std::string_view fpath);
bool CheckExtension(const std::optional<Texts>& exts, std::string_view path);
// Appends all files below `path` to `files`, except ".meta" files, and all folders below it to `paths`.
void Recursive(const Path& path, Texts& files, Texts& paths);
// Throws when the source folder is missing.
void CopyDirectory(const Path& sourceDirName, const Path& destDirName, bool copySubDirs, bool overwrite);
void DeleteDirectory(const Path& path);
// Does nothing when the source file is missing.
void MoveFile(const Path& sourceFileName, const Path& destFileName);
// Logs an error and returns false when the source file is missing.
bool CopyFile(const Path& sourceFileName, const Path& destFileName, bool overwrite);
// Checksum of the file's content; empty when the file is missing.
std::string MD5File(const Path& file);
inline std::string GetFileMD5(const Path& fpath) {
  return MD5File(fpath);
}
// Time of creation, or of the last change if the file system doesn't store it.
std::chrono::system_clock::time_point GetFileTime(const Path& fpath);

}  // namespace FilePathUtil
