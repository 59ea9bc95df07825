// Files and folders for the hot update, the script reloader and development tools. What the file system
// refuses throws, unless a function says otherwise.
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

// --- Places of a development checkout, counted from the program's data folder ---

Path ProjectRootPath();
std::string ProjectName();
std::string ProjectDriver();
std::string GitBranch();
Path ClientRootPath();
Path ServerRootPath();
Path ToolsRootPath();
Path SharedPath();
Path LuaPath();
Path ScenePath();

// --- Paths as texts ---

// Empty parts are skipped; a rooted part starts anew.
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
// From folder to folder, as the end of an address.
std::string GetRelatviePath(std::string parentPath, std::string absolutePath);
// From `absolutePath` to `relativeTo`; both use '\'.
std::string RelativePath(std::string_view absolutePath, std::string_view relativeTo);
std::string ReplaceDirSepChar(std::string_view path, char newChar);
// "gz" for "a/b.tar.gz".
std::string GetFileExtention(std::string_view fpath);
bool CheckExtension(const std::optional<Texts>& exts, std::string_view path);
// True when the text contains none of the filter's.
bool CheckFilter(std::string_view str, const Texts& filter);
bool CheckList(const Texts& list, std::string_view fpath);

// --- Walks, in the order of names: a folder's files before its sub-folders ---

// The filters are looked for in whole paths. A missing folder has no files.
Texts GetFileList(const Path& path, const Texts& fileFilter = {}, const Texts& directoryFilter = {});
void GetTotalFiles(const Path& path, Texts& list, const Texts& fileFilter = {}, const Texts& dirFilter = {});
// All but ".meta" files.
void Recursive(const Path& path, Texts& files, Texts& paths);
// `searchPattern` is like "*.lua".
void WalkDir(const Path& dir, const std::function<void(const Path&)>& action,
             const std::string& searchPattern);

// --- Changes ---

void CheckFolder(const Path& path);
void CopyDirectory(const Path& srcPath, const Path& destPath, const Texts& dirFilter = {},
                   bool containMetaFile = false);
// Throws when there is no such source.
void CopyDirectory(const Path& sourceDirName, const Path& destDirName, bool copySubDirs, bool overwrite);
void DeleteDirectory(const Path& path);
// The folder itself stays, and so do excluded files directly in it.
void ClearDirectory(const Path& path, const Texts& excludedFiles = {});
void DeleteFile(const Path& path);
// Nothing happens without a source.
void MoveFile(const Path& sourceFileName, const Path& destFileName);
// False, with a line in the log, without a source.
bool CopyFile(const Path& sourceFileName, const Path& destFileName, bool overwrite);

// --- Facts ---

// Empty when there is no such file.
std::string MD5File(const Path& file);
inline std::string GetFileMD5(const Path& fpath) {
  return MD5File(fpath);
}
int64_t GetFileLen(const Path& fpath);
// When it was created.
std::chrono::system_clock::time_point GetFileTime(const Path& fpath);

}  // namespace FilePathUtil
