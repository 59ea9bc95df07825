#include "launcher/update/ResourceUpdaterHelper.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ForEachInParallel.h"
#include "launcher/files/Md5.h"
#include "launcher/update/BackgroundJob.h"
#include "launcher/update/InstalledContent.h"
#include "launcher/update/PackageMode.h"
#include "launcher/update/PatchServer.h"
#include "launcher/update/ResourceUpdater.h"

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

// --- Functions for scripts ---

using Files = ResourceUpdaterHelper::Files;

void Append(const engine::ScriptTable& list, const Files& files) {
  for (const VersionFileInfo& file : files) list->Set(list->Length() + 1, engine::Value::Of(file));
}

// Runs `work` on another thread, then `done` on the main thread.
engine::Routine RunBeside(std::function<void(const std::stop_token&)> work, std::function<void()> done) {
  launcher::BackgroundJob job(std::move(work));
  co_await job;
  done();
}

void StartBeside(std::function<void(const std::stop_token&)> work, std::function<void()> done) {
  ResourceUpdater::Instance().StartRoutine(RunBeside(std::move(work), std::move(done)), {},
                                           engine::RoutineLife::WhileItExists);
}

void Analyze(const engine::ScriptTable& versionFileList, const Files& local, const Files& remote) {
  Files found;
  ResourceUpdaterHelper::AnalyzeVersionFileList(found, local, remote);
  Append(versionFileList, found);
}

void AnalyzeBeside(const engine::ScriptTable& versionFileList, const Files& local, const Files& remote,
                   const engine::Delegate<void()>& cb) {
  const auto found = std::make_shared<Files>();
  StartBeside(
      [=](const std::stop_token&) { ResourceUpdaterHelper::AnalyzeVersionFileList(*found, local, remote); },
      [=] {
        Append(versionFileList, *found);
        if (cb) cb();
      });
}

void CheckBeside(const Files& assetList, const engine::Delegate<void(bool)>& onCompleted) {
  const auto good = std::make_shared<bool>(false);
  const fs::path staging = launcher::InstalledContent(ResourcePathUtil::PersistentPath()).GetStaged("");
  StartBeside(
      [=](const std::stop_token& stop) {
        *good = ResourceUpdaterHelper::CheckPatchFilesMD5(assetList, staging, stop);
      },
      [=] {
        if (onCompleted) onCompleted(*good);
      });
}

}  // namespace

void ResourceUpdaterHelper::Describe(engine::TypeBuilder<ResourceUpdaterHelper>& type) {
  type.StaticMethods<&launcher::PatchServer::GetNowTimeStamp>();
  type.StaticMethod("GetTimeStampUrlFormat",
                    [](std::string rawName) { return launcher::PatchServer::AddTimeStamp(rawName); });
  type.StaticMethod("CheckUpdateZip", [] {
    return fs::exists(ResourcePathUtil::PersistentPath() / "tmp" / "android" / "assets.zip");
  });
  type.StaticMethod("AnalyzeVersionFileList", &Analyze)
      .StaticMethod("AnalyzeVersionFileList", &AnalyzeBeside);
  type.StaticMethod("CheckPatchFilesMD5", &CheckBeside);
  // Scripts expect arrays with one number. The first contains the bytes unpacked so far.
  type.StaticProperty("extractProc", [] { return std::vector<int64_t>{extractProc.load()}; });
  type.StaticProperty("extractProgress", [] { return std::vector<int64_t>{0}; });
  type.StaticProperty("updateZipFileLen", [] { return updateZipFileLen.load(); });
  // An update always unpacks its archive itself, so nothing is left to do.
  type.StaticMethod("UnzipUpdateZip", [](const engine::Delegate<void()>& onCompleted) {
    if (onCompleted) onCompleted();
  });
  // Functions of a former way of loading; scripts still call them.
  type.StaticMethod("SetRemoteUrl", [](const std::string&) {});
  type.StaticMethod("CheckBuildInfo", [](const engine::Value&) {});
  type.StaticMethod("StartDownload", [](const engine::Value&, const engine::Value&) {});
  type.StaticMethod("CheckStoreyRes", [](const engine::Value&) { return true; });
  type.StaticMethod("DownloadStorey", [](const engine::Value&, const engine::Value&) { return false; });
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
