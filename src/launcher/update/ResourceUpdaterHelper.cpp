#include "launcher/update/ResourceUpdaterHelper.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ForEachInParallel.h"
#include "launcher/files/Md5.h"
#include "launcher/update/PackageMode.h"
#include "launcher/update/PatchServer.h"

namespace VTPackSystem {

namespace fs = std::filesystem;

namespace {

bool ComesInUpdateZip(const std::string& name) {
  return std::ranges::any_of(PackageMode::UpdateZipFoldersPathList(),
                             [&](const std::string& folder) { return name.find(folder) != name.npos; });
}

bool Check(const VersionFileInfo& asset, const fs::path& staging, const std::stop_token& stop) {
  const fs::path path = staging / asset.AssetPath();
  std::string digest;
  std::error_code none;
  const auto length = static_cast<int64_t>(fs::file_size(path, none));
  try {
    if (!none) digest = launcher::Md5::OfFile(path, stop);
  } catch (const std::exception& error) {
    if (stop.stop_requested()) return false;
    engine::Log::Error("{0}", error.what());
  }
  if (!digest.empty() && digest == asset.md5) return true;
  engine::Log::Error("----- DownLoadFiles md5check failed assetSavePath:{0} md5:{1} assetInfo.md5:{2}",
                     path.string(), digest, asset.md5);
  if (!none && length >= asset.len) fs::remove(path, none);
  return false;
}

}  // namespace

void ResourceUpdaterHelper::Describe(engine::TypeBuilder<ResourceUpdaterHelper>& type) {
  type.Name("VTPackSystem.ResourceUpdaterHelper");
  type.StaticMethod("GetNowTimeStamp", &launcher::PatchServer::GetNowTimeStamp);
  type.StaticMethod(
      "GetTimeStampUrlFormat",
      +[](std::string rawName) { return launcher::PatchServer::AddTimeStamp(rawName); });
  type.StaticMethod(
      "CheckUpdateZip",
      +[] { return fs::exists(ResourcePathUtil::PersistentPath() / "tmp" / "android" / "assets.zip"); });
  // Left from a way of loading that the program no longer has; scripts still call them.
  type.StaticMethod(
      "SetRemoteUrl", +[](const std::string&) {});
  type.StaticMethod(
      "CheckBuildInfo", +[](const engine::Value&) {});
  type.StaticMethod(
      "StartDownload", +[](const engine::Value&, const engine::Value&) {});
  type.StaticMethod(
      "CheckStoreyRes", +[](const engine::Value&) { return true; });
  type.StaticMethod(
      "DownloadStorey", +[](const engine::Value&, const engine::Value&) { return false; });
}

void ResourceUpdaterHelper::AnalyzeVersionFileList(Files& versionFileList, const Files& localVersionFileList,
                                                   const Files& remoteVersionFileList) {
  std::unordered_map<std::string_view, const VersionFileInfo*> local;
  for (const VersionFileInfo& file : localVersionFileList) local.try_emplace(file.name, &file);
  const bool minimal = PackageMode::IsMinimalPackage();
  for (const VersionFileInfo& file : remoteVersionFileList) {
    if (minimal && ComesInUpdateZip(file.name)) continue;
    const auto known = local.find(file.name);
    if (known == local.end() || known->second->md5 != file.md5) versionFileList.push_back(file);
  }
}

bool ResourceUpdaterHelper::CheckPatchFilesMD5(const Files& assetList, const fs::path& staging,
                                               const std::stop_token& stop) {
  std::atomic<bool> good{true};
  launcher::ForEachInParallel(assetList.size(), [&](size_t i) {
    if (!stop.stop_requested() && !Check(assetList[i], staging, stop)) good = false;
  });
  return good && !stop.stop_requested();
}

}  // namespace VTPackSystem
