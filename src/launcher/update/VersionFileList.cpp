/*
 * Turns the text of a file list into VersionFileInfo entries. The constructors choose a local file
 * or a server address, and WebRequestFile loads it and then calls `ProcessContent`. That unzips a
 * server's list in zip mode and passes the text to `ReadList`, which splits it into lines, checks
 * them and stores the entries. Exceptions on this path are caught by WebRequestFile and become its
 * error. `zipMode` must not change between construction and the end of loading, because both the
 * address and the decision to unzip depend on it.
 */
#include "launcher/update/VersionFileList.h"

#include <array>
#include <stdexcept>

#include "VTPackSystem/ResourcePathUtil.h"
#include "core/UtilExTools.h"
#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ResourceUtil.h"
#include "launcher/update/InstalledContent.h"
#include "launcher/update/PatchServer.h"

namespace VTPackSystem {
namespace {

namespace fs = std::filesystem;

// 2^40 bytes, or 1 TiB. `ReadList` applies this limit to a server's list only.
constexpr int64_t kLongestFile = int64_t{1} << 40;

using engine::SecondsSince;

// In zip mode "android/scene/scene.txt" becomes "android/scene/scene.zip".
std::string RemotePath(const std::string& path) {
  return VersionFileList::zipMode ? fs::path(path).replace_extension(".zip").string() : path;
}

// In the folder "android", the line "a/b.ab|120|9f" gives the name "a/b.ab", the length 120 and
// the checksum "9f".
VersionFileInfo ReadLine(std::string_view line, const std::string& folder) {
  std::array<std::string_view, 3> fields;
  for (size_t i = 0; i < fields.size(); ++i) {
    const size_t end = line.find('|');
    // The last field needs no bar after it. If there is one, the rest of the line is ignored.
    if (end == line.npos && i + 1 < fields.size())
      throw std::runtime_error("a line of the list has fewer than three fields");
    fields[i] = line.substr(0, end);
    if (end != line.npos) line.remove_prefix(end + 1);
  }
  // With Windows line ends the carriage return would otherwise become part of the checksum, which
  // would then never match.
  if (fields[2].ends_with('\r')) fields[2].remove_suffix(1);
  return {folder, std::string(fields[0]), engine::ParseInt64(std::string(fields[1])), std::string(fields[2])};
}

}  // namespace

void VersionFileInfo::Describe(engine::TypeBuilder<VersionFileInfo>& type) {
  using Self = VersionFileInfo;
  type.Constructor([](std::string path, std::string name, int64_t len, std::string md5) {
    return VersionFileInfo{std::move(path), std::move(name), len, std::move(md5)};
  });
  type.Properties<&Self::path, &Self::name, &Self::len, &Self::md5, &Self::AssetPath>()
      .Methods<&Self::ToString>();
}

std::string VersionFileInfo::AssetPath() const {
  return FilePathUtil::CombinePath(path, name);
}

std::string VersionFileInfo::ToString() const {
  return engine::Format("{0},{1},{2}", AssetPath(), len, md5);
}

// The base class gets the full location, but `folder_` comes from the relative path, so that
// `AssetPath` stays relative to the content's folder.
VersionFileList::VersionFileList(const std::string& path)
    : WebRequestFile(FindLocal(path)), folder_(fs::path(path).parent_path().string()) {}

VersionFileList::VersionFileList(const std::string& path, const std::string& remoteUrl)
    : WebRequestFile(RemotePath(path), launcher::PatchServer::AddTimeStamp(
                                           ResourceUtil::CombineUrl({remoteUrl, RemotePath(path)}))),
      folder_(fs::path(path).parent_path().string()) {}

std::string VersionFileList::FindLocal(const std::string& path) {
  const fs::path downloaded = ResourcePathUtil::PersistentPath() / path;
  // The shipped path is returned without checking that the file exists.
  return (fs::is_regular_file(downloaded) ? downloaded : ResourcePathUtil::StreamingPath() / path).string();
}

// `fileName` ends in ".zip" for a zipped list, so "scene.zip" in "android/scene" gives
// "android/scene/scene.txt".
std::string VersionFileList::GetTextPath() const {
  return FilePathUtil::CombinePath(folder_, fs::path(fileName).replace_extension(".txt").string());
}

void VersionFileList::AddVersionFile(const VersionFileInfo& info) {
  // A 64-bit system drops names containing "lua.ab" and keeps "lua64.ab", which does not contain
  // that text. A 32-bit system does the reverse.
  if (info.name.find(UtilEx::Is64BitOS() ? "lua.ab" : "lua64.ab") != std::string::npos) return;
  versionFileInfoList.push_back(info);
}

void VersionFileList::ReadList(std::string_view text) {
  // A UTF-8 byte order mark would otherwise become part of the first file's name.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  while (!text.empty()) {
    // The last line may lack a line break. `end` is then the size of the text, and the second
    // `min` keeps the removal within it, which ends the loop.
    const size_t end = std::min(text.find('\n'), text.size());
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.empty() || line == "\r") continue;
    const VersionFileInfo info = ReadLine(line, folder_);
    // Runs before `AddVersionFile`, so even an entry that would be dropped for its word size must
    // be valid. Entries added before a throw stay in the list.
    if (!isLocal && (info.len < 0 || info.len > kLongestFile ||
                     !launcher::InstalledContent::MayContain(info.AssetPath())))
      throw std::runtime_error(
          engine::Format("the list names {0}, which is no file of the content", info.ToString()));
    AddVersionFile(info);
  }
}

std::string VersionFileList::Unzip() const {
  const auto start = engine::Service<engine::Clock>().Monotonic();
  const fs::path archive = ResourcePathUtil::PersistentPath() / fileName;
  // `FindEntry` reads from a path, so the downloaded bytes are first written to a temporary file.
  engine::WriteFile(archive, fileContent);
  const std::string entry = fs::path(fileName).replace_extension(".txt").string();
  const std::optional<std::string> text = ZipHelper::FindEntry(archive, entry);
  // Deleted before the result is tested, so the archive also goes when the entry is missing.
  FilePathUtil::DeleteFile(archive);
  engine::Log::Info("----- UpdateFileList write file {0} cost time：{1}s", fileName, SecondsSince(start));
  if (!text) throw std::runtime_error("the archive holds no readable " + entry);
  return *text;
}

void VersionFileList::ProcessContent() {
  // Text that was not zipped is moved out of `fileContent`, so it must be read from `listText`
  // from here on.
  listText = zipMode && !isLocal ? Unzip() : std::move(fileContent);
  const auto start = engine::Service<engine::Clock>().Monotonic();
  ReadList(listText);
  engine::Log::Info("----- VersionFileList loadtxt file {0}, {1} cost time：{2}s, {3}s, isLocal:{4}", path,
                    pathName, SecondsSince(start), SecondsSince(startTime), isLocal);
}

}  // namespace VTPackSystem
