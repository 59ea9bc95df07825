#include "launcher/publish/Publish.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/Md5.h"
#include "launcher/files/ResourceUtil.h"

namespace launcher {
namespace {

namespace fs = std::filesystem;

constexpr const char* kArchive = "assets.zip";
constexpr const char* kMinimal = "2";  // `PackageMode` of an application that is shipped with little content

// Writes a file that a web server of another user can read.
void WritePublic(const fs::path& file, const std::string& text) {
  engine::WriteFile(file, text);
  constexpr fs::perms kAllRead = fs::perms::owner_read | fs::perms::group_read | fs::perms::others_read;
  fs::permissions(file, kAllRead | fs::perms::owner_write);
}

// Returns the checksum of the list.
std::string WriteList(const fs::path& list, const std::vector<fs::path>& files, const fs::path& folder) {
  std::string text;
  for (const fs::path& file : files) {
    text += engine::Format("{0}|{1}|{2}\n", file.lexically_relative(folder).generic_string(),
                           fs::file_size(file), Md5::OfFile(file));
  }
  WritePublic(list, text);
  VTPackSystem::ResourceUtil::ZipFile(list, fs::path(list).replace_extension(".zip"));
  return Md5::Of(text);
}

// Entry names in the archive are relative to "android".
void WriteArchive(const fs::path& android, const std::vector<std::string>& folders) {
  const fs::path gathered = android / "archive.tmp";
  fs::create_directories(gathered);
  for (const std::string& folder : folders) FilePathUtil::CopyDirectory(android / folder, gathered / folder);
  ZipHelper::ZipDirectory(gathered, android / kArchive, false);
  fs::remove_all(gathered);
}

std::string Join(const std::vector<std::string>& texts) {
  std::string joined;
  for (const std::string& text : texts) joined += (joined.empty() ? "" : ",") + text;
  return joined;
}

}  // namespace

void Publish(const fs::path& packed, const Release& release) {
  const fs::path root = fs::absolute(packed / "").parent_path();
  const fs::path android = root / "android";
  const fs::path scenes = android / "scene";
  for (const char* made : {"scene/scene.txt", "scene/scene.zip", kArchive}) fs::remove(android / made);

  std::vector<fs::path> files, sceneFiles;
  for (const std::string& file : FilePathUtil::GetFileList(android))
    (fs::path(file).parent_path() == scenes ? sceneFiles : files).emplace_back(file);
  const std::string filelistMD5 = WriteList(root / "filelist.txt", files, root);
  fs::create_directories(scenes);
  const std::string sceneMD5 = WriteList(scenes / "scene.txt", sceneFiles, scenes);

  pugi::xml_document document;
  pugi::xml_node version = document.append_child("root").append_child("version");
  const auto add = [&](const char* name, const std::string& value) {
    version.append_attribute(name).set_value(value.c_str());
  };
  const int64_t now = engine::Service<engine::Clock>().UtcMilliseconds() / 1000;
  add("TimeStamp", release.TimeStamp.empty() ? std::to_string(now) : release.TimeStamp);
  add("MainVersion", release.MainVersion);
  add("FullVersion", release.FullVersion);
  add("Lang", release.Lang);
  add("PackageMode", release.PackageMode);
  add("filelistMD5", filelistMD5);
  add("sceneMD5", sceneMD5);
  if (!release.UpdateZipFolders.empty() || release.PackageMode == kMinimal) {
    std::vector<std::string> folders = release.UpdateZipFolders;
    // Clients that load the archive never read the list of scenes. An empty name stands for all folders.
    if (std::ranges::none_of(folders, [](const auto& name) { return name.empty() || name == "scene"; }))
      folders.emplace_back("scene");
    WriteArchive(android, folders);
    add("UpdateZipName", kArchive);
    add("UpdateZipLen", std::to_string(fs::file_size(android / kArchive)));
    add("UpdateZipMD5", Md5::OfFile(android / kArchive));
    add("UpdateZipFolders", Join(folders));
  }
  std::ostringstream text;
  document.save(text, "  ");
  WritePublic(root / "version.xml", text.str());
}

void ShipWhole(const std::filesystem::path& content, const std::filesystem::path& shipped) {
  std::filesystem::remove_all(shipped);
  std::filesystem::create_directories(shipped.parent_path());
  std::filesystem::copy(content, shipped, std::filesystem::copy_options::recursive);
  Publish(shipped, {});
  engine::WriteFile(shipped / "app.dat", "requestChannelAPIUrl: false\ndefaultLang: en\nlanguages: [en]\n");
}

}  // namespace launcher
