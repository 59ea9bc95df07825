/*
 * Runs the hot update as routines of one component: InitAsync first, then a check, then an update.
 * The check compares version files and file lists and leaves its results in members; the update
 * downloads those files in batches to the staging folder, verifies them, unpacks the archive and
 * installs everything. As both phases use the same members, a check waits while `updating_` is
 * set, and an update requested during a check starts only after its result. Slow file work runs in
 * background jobs that the routines wait for.
 */
#include "launcher/update/ResourceUpdater.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_set>

#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/Md5.h"
#include "launcher/files/ResourceUtil.h"
#include "launcher/identity/Const.h"
#include "launcher/update/BackgroundJob.h"
#include "launcher/update/PackageMode.h"
#include "launcher/update/PatchServer.h"
#include "launcher/update/ResourceUpdaterHelper.h"
#include "net/http/HttpHelper.h"

namespace VTPackSystem {
namespace {

namespace fs = std::filesystem;
using engine::Log;
using launcher::BackgroundJob;
using launcher::InstalledContent;

const std::string kSceneList = "android/scene/scene.txt";

// Reads a small file in the folder of downloaded content; empty when it is missing.
std::string ReadRemembered(const char* name) {
  const fs::path file = ResourcePathUtil::PersistentPath() / name;
  return fs::is_regular_file(file) ? engine::ReadFile(file) : std::string();
}

std::chrono::nanoseconds Now() {
  return engine::Service<engine::Clock>().Monotonic();
}

// Sets `version` to null if the file is missing or invalid.
engine::Routine ReadVersion(fs::path file, std::shared_ptr<BuildVersion>& version) {
  // With an error code, a failing query doesn't throw; the file then counts as missing.
  std::error_code error;
  if (!fs::is_regular_file(file, error)) co_return;
  const auto reader = std::make_shared<BuildVersion>(file.string());
  co_await *reader;
  if (!reader->exist) co_return;
  try {
    // The result is dropped. The call is made so that an unusable time stamp throws here and not
    // later, when InitAsync compares the stamps.
    reader->versionInfo->GetTimeStamp();
    version = reader;
  } catch (const std::exception& noNumber) {
    Log::Error("{0} cannot be used: {1}", file.string(), noNumber.what());
  }
}

// Escapes each part of the path for a URL.
std::string EscapePath(const std::string& path) {
  // The path is split before escaping, so the slashes between its parts stay as they are:
  // `android/scene` becomes `/android/scene`, with a leading slash.
  std::string address;
  for (const fs::path& part : fs::path(path)) address += "/" + net::HttpHelper::EscapeURL(part.string());
  return address;
}

bool StepAll(std::vector<std::unique_ptr<Downloader>>& batch) {
  const auto seconds = static_cast<float>(engine::Service<engine::World>().GetTime().realDelta);
  bool busy = false;
  // Step must stand before `|| busy`. With the operands swapped, the files after the first busy
  // one would be skipped and would load one after another instead of in parallel.
  for (const auto& file : batch) busy = file->Step(seconds) || busy;
  return busy;
}

void Report(launcher::UpdateState state) {
  if (ResourceUpdater::onState) ResourceUpdater::onState(state);
}

}  // namespace

void ResourceUpdater::Describe(engine::TypeBuilder<ResourceUpdater>& type) {
  using Self = ResourceUpdater;
  type.Base<Component>();
  type.StaticProperty("Instance", [] { return &*Instance; });
  type.StaticProperties<&totalAssetCount, &completedAssetCount, &totalAssetSize, &completedAssetSize>();
  type.Properties<&Self::enableCheckUpdate, &Self::CurrentMainVersion, &Self::RemoteMainVersion>();
  type.Methods<&Self::SetRemoteUrl, &Self::StartUpdate, &Self::StartCheckBuildVersion>();
}

bool ResourceUpdater::isValid() {
  return static_cast<bool>(Instance);
}

void ResourceUpdater::OnCreated() {
  Instance = this;
  inited = true;
  // Without an instance the shipped content is used, which agrees with the initial value of the
  // member until InitAsync has compared the versions.
  ResourcePathUtil::streamingVersionNewer = [] { return !Instance || Instance->streamingVersionNewer; };
}

launcher::InstalledContent ResourceUpdater::GetContent() const {
  return launcher::InstalledContent(ResourcePathUtil::PersistentPath());
}

bool ResourceUpdater::IsDiskFull() {
  std::error_code error;
  const fs::space_info space = fs::space(ResourcePathUtil::PersistentPath(), error);
  // At least 1 MiB must be free, so that a full disk is noticed even when the remaining download
  // is 0. With 50 of 200 MiB completed, less than 150 MiB of free space counts as full. If the
  // space can't be queried, the disk counts as not full.
  constexpr int64_t kLeast = int64_t{1} << 20;
  return !error &&
         static_cast<int64_t>(space.available) < std::max(totalAssetSize - completedAssetSize, kLeast);
}

// ---- Finding the version of the installed content

engine::Routine ResourceUpdater::InitAsync() {
  enableCheckUpdate = true;
  Log::Info("----- ResourceUpdater.Init enableCheckUpdate:{0}", enableCheckUpdate);
  GetContent().Recover();

  // ReadVersion assigns only when it succeeds, so a version from an earlier call has to be cleared
  // first.
  localBuildVersion = streamingBuildVersion = nullptr;
  co_await ReadVersion(ResourcePathUtil::PersistentPath() / launcher::Const::BuildVersionFile,
                       localBuildVersion);
  const auto shipped = std::make_shared<BuildVersion>(
      (ResourcePathUtil::StreamingPath() / launcher::Const::BuildVersionFile).string());
  co_await *shipped;
  if (!shipped->exist) throw std::runtime_error("The application was shipped without its version file");
  streamingBuildVersion = shipped;

  // Downloaded content is incomplete without its version file, and without the application that it was
  // downloaded for.
  const bool fits =
      localBuildVersion && ReadRemembered(InstalledContent::kShippedVersion) == GetShippedChecksum();
  // Chooses how downloaded content that doesn't fit is discarded. If the shipped stamp is 200 and
  // the local one 150, everything is deleted, staged downloads included. If it is 100 against 150,
  // or no local version can be read, DropLive runs instead, and the next update can reuse files.
  streamingVersionNewer =
      localBuildVersion && !fits &&
      streamingBuildVersion->versionInfo->GetTimeStamp() > localBuildVersion->versionInfo->GetTimeStamp();
  if (streamingVersionNewer) {
    GetContent().Empty();
    Log::Info("----- GetBuildVersion UtilEx.ClearDirectory as streamingVersionNewer is true");
  } else if (!fits) {
    GetContent().DropLive();
  }
  // After this line `localBuildVersion` isn't null: either it fits, which implies that it exists,
  // or it is the shipped one. PackageMode and the later checks rely on that.
  if (!fits) localBuildVersion = streamingBuildVersion;
  PackageMode::Init(*localBuildVersion->versionInfo);
}

std::string ResourceUpdater::GetShippedChecksum() const {
  // InitAsync compares this value and Install stores it, so both have to hash the same unchanged
  // text. Needs `streamingBuildVersion`, which InitAsync sets.
  return launcher::Md5::Of(streamingBuildVersion->fileContent);
}

// ---- Checking for an update

void ResourceUpdater::StartCheckBuildVersion(Checked checked) {
  checked_.push_back(std::move(checked));
  // Stopping the old routine leaves `checked_` as it is, because only TellChecked empties it. The
  // new routine therefore also answers the callers of the stopped one.
  StopRoutine("check");
  StartRoutine(CheckBuildVersion(), "check", engine::RoutineLife::WhileItExists);
}

engine::Routine ResourceUpdater::CheckBuildVersion() {
  // Wait for a running update, which still uses the results of the last check.
  while (updating_) co_await engine::NextFrame();
  // Nothing of an earlier check may remain: the lists are appended to, and `updateZipAsset_` is
  // set only when an archive is needed.
  patchAssetList_.clear();
  remoteLists_.clear();
  updateZipAsset_.reset();
  checkSceneAssetList_ = true;
  totalAssetCount = completedAssetCount = 0;
  totalAssetSize = completedAssetSize = Downloader::totalCompletedLen = 0;

  // This stays the result, without any request, when checking is switched off or no server address
  // is set.
  auto result = VersionCheckResult::IsLatestVersion;
  if (enableCheckUpdate && !remoteUrl.empty()) {
    remoteBuildVersion = std::make_shared<BuildVersion>(launcher::Const::BuildVersionFile, remoteUrl);
    co_await *remoteBuildVersion;
    if (!remoteBuildVersion->exist) {
      Log::Error("{0} not contains file {1}", remoteUrl, launcher::Const::BuildVersionFile);
      result = VersionCheckResult::RemoteVersionFileNotAvailable;
    } else {
      result = DoCheckVersion();
    }
    if (result == VersionCheckResult::HasNewPatch) {
      try {
        co_await CheckPatchAssetList();
        // A minimal package gets here at each successful check, as its time stamps aren't
        // compared. For it, only the absence of changes shows that the content is current.
        if (totalAssetSize == 0) result = VersionCheckResult::IsLatestVersion;
      } catch (const std::exception& error) {
        Log::Error("check version failed:{0}", error.what());
        result = VersionCheckResult::RemoteVersionFileNotAvailable;
      }
    }
  }
  // Stored before the callbacks run, as one of them may call StartUpdate, which reads it.
  found_ = result;
  TellChecked(result);
  // The flag is cleared so that the next check doesn't start an update by itself. If a callback
  // has already started one, this call returns at once.
  if (std::exchange(updatesAfterCheck_, false)) StartUpdate();
}

void ResourceUpdater::TellChecked(VersionCheckResult result) {
  const int64_t totalSize = totalAssetSize;  // copied, as a callback may start the next check
  // The list is emptied before the first call. Otherwise StartUpdate, called from a callback,
  // would assume that a check is still running and postpone the update. An exception from one
  // callback doesn't keep the others from being told.
  for (const Checked& checked : std::exchange(checked_, {})) {
    try {
      if (checked) checked(result, totalSize);
    } catch (const std::exception& error) {
      Log::Error("Who asked for the version check failed at its result: {0}", error.what());
    }
  }
}

VersionCheckResult ResourceUpdater::DoCheckVersion() {
  try {
    // `value()` throws if there is no parsed content, which leads to the handler below.
    const BuildVersionInfo& local = localBuildVersion->versionInfo.value();
    const BuildVersionInfo& remote = remoteBuildVersion->versionInfo.value();
    const int64_t localTime = local.GetTimeStamp();
    const int64_t remoteTime = remote.GetTimeStamp();
    // Both are set before the comparisons return, so they are current even when the result is
    // MajorVersionOutdated.
    CurrentMainVersion = local.MainVersion;
    RemoteMainVersion = remote.MainVersion;
    // Something else was served in place of the version file, such as a web page.
    if (remote.MainVersion.empty()) throw std::runtime_error("the server's version file has no MainVersion");
    const auto [localMain, localSecond] = local.GetMainParts();
    const auto [remoteMain, remoteSecond] = remote.GetMainParts();
    if (localMain != remoteMain) {
      Log::Info("Main version mismatch: local {0} != latest {1}", local.MainVersion, remote.MainVersion);
      return VersionCheckResult::MajorVersionOutdated;
    }
    for (const std::string* version : {&local.MainVersion, &remote.MainVersion}) {
      if (version->find('.') == version->npos)
        throw std::runtime_error("the main version " + *version + " has no second part");
    }
    if (launcher::Const::EnableGotoUpdate && localSecond != remoteSecond) {
      Log::Info("Second version mismatch: local {0} != latest {1}", local.MainVersion, remote.MainVersion);
      return VersionCheckResult::MajorVersionOutdated;
    }
    Log::Info("updating checking: localBuildTimeStamp={0},remoteBuildTimeStamp={1}", localTime, remoteTime);
    // The time stamps say nothing here: the shipped version may equal the server's while most of
    // the content still has to be downloaded.
    if (PackageMode::IsMinimalPackage()) {
      FindUpdateZip(remote);
      checkSceneAssetList_ = remote.UpdateZipName.empty();  // an archive contains all scenes
    } else if (remoteTime <= localTime) {
      return VersionCheckResult::IsLatestVersion;
    }
    return VersionCheckResult::HasNewPatch;
  } catch (const std::exception& error) {
    Log::Error("check version failed:{0}", error.what());
    return VersionCheckResult::UnknownError;
  }
}

std::vector<std::string> ResourceUpdater::GetArchiveFolders() const {
  if (!PackageMode::IsMinimalPackage()) return {};
  // A server's version file without parsed content counts like none, so the installed version
  // decides. That one must exist, so InitAsync has to run first.
  const bool checked = remoteBuildVersion && remoteBuildVersion->versionInfo;
  return PackageMode::UpdateZipFoldersPathList(
      *(checked ? remoteBuildVersion : localBuildVersion)->versionInfo);
}

void ResourceUpdater::FindUpdateZip(const BuildVersionInfo& remote) {
  if (remote.UpdateZipName.empty()) return;
  // The server's checksum must not be empty for this shortcut. A missing local file also reads as
  // empty, so the two would match and the archive would be skipped although it was never unpacked.
  if (!remote.UpdateZipMD5.empty() &&
      ReadRemembered(InstalledContent::kUnpackedArchive) == remote.UpdateZipMD5)
    return;
  updateZipAsset_ = {"android", remote.UpdateZipName, engine::ParseInt64(remote.UpdateZipLen),
                     remote.UpdateZipMD5};
  // The name comes from the server and later becomes a path in the staging folder. The exception
  // ends the check with UnknownError, so StartUpdate won't use the entry that was just set.
  if (!InstalledContent::MayContain(updateZipAsset_->AssetPath()))
    throw std::runtime_error("the archive's name leads out of the content: " + remote.UpdateZipName);
}

engine::Routine ResourceUpdater::CheckPatchAssetList() {
  const auto start = Now();
  std::vector<VersionFileInfo> extra;
  // The archive is handled like a listed file, so it is counted, downloaded and verified with the
  // others. Only UnzipUpdateZip and Install treat it differently.
  if (updateZipAsset_) extra.push_back(*updateZipAsset_);
  const BuildVersionInfo& remote = *remoteBuildVersion->versionInfo;
  co_await ComparePatchList(launcher::Const::VersionFilelistFile, remote.filelistMD5, std::move(extra));
  if (checkSceneAssetList_) co_await ComparePatchList(kSceneList, remote.sceneMD5, {});

  // A scene may be listed both in filelist.txt and in scene.txt; download it only once.
  std::unordered_set<std::string> names;
  // `insert` reports false for a name it already holds, so a repeated entry is removed before the
  // sizes are added up.
  std::erase_if(patchAssetList_, [&](const auto& file) { return !names.insert(file.AssetPath()).second; });
  for (const VersionFileInfo& file : patchAssetList_) {
    // Without a checksum the download couldn't be verified. The exception ends the check with
    // RemoteVersionFileNotAvailable before any listed file is loaded.
    if (file.md5.empty()) throw std::runtime_error(file.AssetPath() + " has no checksum");
    totalAssetSize += file.len;
  }
  totalAssetCount = static_cast<int32_t>(patchAssetList_.size());
  Log::Info("----- ResourceUpdater CheckUpdateAssetList, total cost time：{0}s", engine::SecondsSince(start));
}

engine::Routine ResourceUpdater::ComparePatchList(std::string path, std::string md5,
                                                  std::vector<VersionFileInfo> extra) {
  const auto local = std::make_shared<VersionFileList>(path);
  co_await *local;
  const auto remote = std::make_shared<VersionFileList>(path, remoteUrl);
  co_await *remote;
  if (!remote->exist) throw std::runtime_error(path + " could not be fetched");
  // While a new version is being published, the server may deliver a version file and a list that
  // don't belong together. If the version file has no checksum for the list, this can't be noticed
  // here.
  if (!md5.empty() && launcher::Md5::Of(remote->listText) != md5)
    throw std::runtime_error(path + " doesn't belong to the server's version file");
  // The whole list is kept, as GetUpdateId hashes its text and Install writes it to disk.
  remoteLists_.push_back(remote);
  extra.insert(extra.end(), remote->versionFileInfoList.begin(), remote->versionFileInfoList.end());
  // `folders` is computed here, on the routine's own thread, and not within the job. The other
  // variables are captured by reference, so the routine must not go on before the job has ended.
  BackgroundJob comparison([&, folders = GetArchiveFolders()](const engine::StopToken&) {
    // The shipped list may also name files that were deleted from the application, as an archive brings them.
    std::erase_if(local->versionFileInfoList, [](const VersionFileInfo& file) {
      return !fs::is_regular_file(VersionFileList::FindLocal(file.AssetPath()));
    });
    ResourceUpdaterHelper::AnalyzeVersionFileList(patchAssetList_, local->versionFileInfoList, extra,
                                                  folders);
  });
  co_await comparison;
}

// ---- Downloading and installing the update

void ResourceUpdater::StartUpdate() {
  if (updating_) return;
  // Someone waits for a check, so the last result is out of date.
  if (!checked_.empty()) {
    updatesAfterCheck_ = true;
    return;
  }
  // Scripts may call this without an available update.
  if (found_ != VersionCheckResult::HasNewPatch) {
    return Report(found_ == VersionCheckResult::IsLatestVersion ? launcher::UpdateState::Completed
                                                                : launcher::UpdateState::CheckVersionFailed);
  }
  // Set before the event is raised, so a handler that calls StartUpdate again has no effect, and a
  // check started by it waits.
  updating_ = true;
  onAssetPatchStart();
  StartRoutine(DownLoadFiles(), "update", engine::RoutineLife::WhileItExists);
}

engine::Routine ResourceUpdater::DownLoadFiles() {
  const auto start = Now();
  // These flags hold the outcome, as an exception can end the work at any step. A lost connection
  // clears `complete` and gives CheckVersionFailed. A wrong checksum gives CheckSumFailed if the
  // server still offers the same version, but CheckVersionFailed if it offers another one, because
  // `changed` is then true.
  bool installed = false, complete = true, joined = false, changed = false;
  try {
    co_await Download(complete, joined);
    Log::Info("----- DownLoadFiles done cost time:{0}", engine::SecondsSince(start));
    if (complete) {
      engine::Seconds pause(0.5);
      co_await pause;
      co_await DownLoadFinished(installed);
    }
  } catch (const std::exception& error) {
    Log::Error("The update failed: {0}", error.what());
  }
  if (!installed && complete && !IsDiskFull()) {
    // A lost connection or a full disk already explains the failure. Otherwise the server may have
    // published another version during the download.
    co_await CheckServerVersion(changed);
    changed |= joined;  // the check has deleted such a file, so the next update loads it whole
  }
  // Cleared before the report, since its receiver may start the next update at once, and
  // StartUpdate would ignore that call.
  updating_ = false;
  launcher::PatchServer::SetConnections(0);
  if (installed) Log::Info("----- DownLoadFiles all done cost time:{0}", engine::SecondsSince(start));
  // The launcher offers a retry only after CheckVersionFailed.
  Report(installed              ? launcher::UpdateState::Completed
         : !complete || changed ? launcher::UpdateState::CheckVersionFailed
                                : launcher::UpdateState::CheckSumFailed);
  if (std::exchange(unpackedInPart_, false)) GetContent().DropUnpacked();
}

engine::Routine ResourceUpdater::CheckServerVersion(bool& changed) {
  const auto present = std::make_shared<BuildVersion>(launcher::Const::BuildVersionFile, remoteUrl);
  co_await *present;
  // A version file that can't be fetched counts as changed, so the player is offered a retry. The
  // raw text is compared, so any difference counts.
  changed = !present->exist || present->fileContent != remoteBuildVersion->fileContent;
}

engine::Routine ResourceUpdater::Download(bool& complete, bool& joined) {
  const int32_t doubled = 2 * engine::Service<engine::Device>().GetProcessorCount();
  Log::Info("Environment.ProcessorCount:{0}", doubled);
  // This can only lower the limit: with 4 processors 8 files are loaded at once, with 8 processors
  // it stays at 10.
  MaxDownloadCount = std::min(MaxDownloadCount, doubled);
  std::map<std::string, InstalledContent::Download> files;
  for (const VersionFileInfo& file : patchAssetList_)
    files.emplace(file.AssetPath(), InstalledContent::Download{file.len, file.md5});
  BackgroundJob staging(
      [&](const engine::StopToken& stop) { GetContent().BeginStaging(GetUpdateId(), files, stop); });
  // Staging has to be finished before the first download starts, because it removes files of
  // another update from the folder that the downloads write to.
  co_await staging;
  launcher::PatchServer::SetConnections(MaxDownloadCount);

  const auto onProgress = [this](const Downloader& file) {
    // The static sum covers all files loading in parallel, not only the one that reports.
    completedAssetSize = Downloader::totalCompletedLen;
    onDownloadProgress(completedAssetSize, totalAssetSize);
    onDownloadDetailProgress(&file);
  };
  const auto batchSize = static_cast<size_t>(MaxDownloadCount);
  // With 25 files and a limit of 10, the batches hold 10, 10 and 5 files.
  for (size_t begin = 0; begin < patchAssetList_.size(); begin += batchSize) {
    std::vector<std::unique_ptr<Downloader>> batch;
    for (size_t i = begin; i < std::min(begin + batchSize, patchAssetList_.size()); ++i) {
      const std::string path = patchAssetList_[i].AssetPath();
      const fs::path savePath = GetContent().GetStaged(path);
      FilePathUtil::CheckFolder(savePath.parent_path());
      batch.push_back(std::make_unique<Downloader>(
          launcher::PatchServer::AddTimeStamp(ResourceUtil::CombineUrl({remoteUrl, EscapePath(path)})),
          patchAssetList_[i].len, savePath, onProgress, [] { ++completedAssetCount; }));
      batch.back()->Start();
    }
    // The next batch starts when all files of this one are finished.
    while (StepAll(batch)) co_await engine::NextFrame();
    // Each batch may overwrite `complete`, as false ends the routine at once. `joined` has to
    // accumulate, since a file of the first batch still matters after the last one. Only a lost
    // connection stops the remaining batches; damaged files show up when the checksums are
    // verified.
    complete = std::ranges::none_of(batch, [](const auto& file) { return file->connectionLost; });
    joined |= std::ranges::any_of(batch, [](const auto& file) { return file->MayMixVersions(); });
    if (!complete) co_return;
  }
}

std::string ResourceUpdater::GetUpdateId() const {
  launcher::Md5 md5;
  md5.Add(remoteBuildVersion->fileContent);
  // CheckPatchAssetList adds the lists in a fixed order, so the same server content gives the same
  // id after a restart, and BeginStaging recognises the downloads of an interrupted update.
  for (const auto& list : remoteLists_) md5.Add(list->listText);
  return md5.Finish();
}

engine::Routine ResourceUpdater::DownLoadFinished(bool& installed) {
  Report(launcher::UpdateState::CheckFileSum);
  bool good = false;
  BackgroundJob check([&](const engine::StopToken& stop) {
    good = ResourceUpdaterHelper::CheckPatchFilesMD5(patchAssetList_, GetContent().GetStaged(""), stop);
  });
  co_await check;
  Log::Info("----- DownLoadFiles isAllMD5CheckOK:{0}", good);
  if (!good) co_return;

  // Files left from an earlier attempt would otherwise be installed together with the new ones.
  // This is done even if no archive follows.
  GetContent().DropUnpacked();
  if (PackageMode::IsMinimalPackage()) {
    Report(launcher::UpdateState::UnzipUpdateZip);
    BackgroundJob unpacking([&](const engine::StopToken& stop) { good = UnzipUpdateZip(stop); });
    co_await unpacking;
    if (!good) co_return;
  }
  BackgroundJob installing([&](const engine::StopToken&) { Install(); });
  co_await installing;

  // The members switch to the new version only after the job has installed the files; until then
  // they describe the old content.
  installed = true;
  // A further StartUpdate now reports Completed instead of downloading the same list again.
  found_ = VersionCheckResult::IsLatestVersion;
  localBuildVersion = remoteBuildVersion;
  PackageMode::Init(*localBuildVersion->versionInfo);
  streamingVersionNewer = false;
  onAssetPatchDone();
}

// There are three outcomes. After success the unpacked folder is ready for Install. If a file
// couldn't be written, the archive and the partly filled folder both remain for now. After an
// exception the folder is dropped, and the archive is deleted as well, so that the next update
// downloads it again.
bool ResourceUpdater::UnzipUpdateZip(const engine::StopToken& stop) {
  // The server offers no archive, or its content is already installed; the single files are
  // enough.
  if (!updateZipAsset_) return true;
  const fs::path archive = GetContent().GetStaged(updateZipAsset_->AssetPath());
  ResourceUpdaterHelper::updateZipFileLen = FilePathUtil::GetFileLen(archive);
  // The counter is static and would otherwise start with the value of an earlier attempt.
  ResourceUpdaterHelper::extractProc = 0;
  try {
    // False means that a file couldn't be written; the archive remains for the next try.
    unpackedInPart_ =
        !ZipHelper::UnZip(archive, GetContent().GetUnpacked(), {}, &ResourceUpdaterHelper::extractProc, stop);
    return !unpackedInPart_;
  } catch (const std::exception& error) {
    Log::Error("The update's archive cannot be unpacked: {0}", error.what());
    // An exception after a requested stop says nothing about the archive, so it is kept and
    // needn't be downloaded again.
    if (!stop.IsStopRequested()) FilePathUtil::DeleteFile(archive);
  }
  GetContent().DropUnpacked();
  return false;
}

// Adds the files that describe the new version to the staged downloads, so that they are installed
// together with the content and never describe files that aren't there yet. Runs in a background
// job after verification and unpacking.
void ResourceUpdater::Install() const {
  const InstalledContent content = GetContent();
  std::set<std::string> names;
  for (const VersionFileInfo& file : patchAssetList_) names.insert(file.AssetPath());
  const auto add = [&](const std::string& name, const std::string& text) {
    engine::WriteFile(content.GetStaged(name), text);
    names.insert(name);
  };
  std::string archive;
  if (updateZipAsset_) {
    archive = updateZipAsset_->AssetPath();
    // Only the unpacked content becomes live; if the archive stayed in `names`, it would be
    // installed as a file too.
    names.erase(archive);
  }
  // The content is now that of the server's archive, even if its files came one by one.
  add(InstalledContent::kUnpackedArchive, remoteBuildVersion->versionInfo->UpdateZipMD5);
  // InitAsync looks for this checksum at the next start and would drop the new content without it.
  add(InstalledContent::kShippedVersion, GetShippedChecksum());
  // The next check needs these lists as the local side of its comparison.
  for (const auto& list : remoteLists_) add(list->GetTextPath(), list->listText);
  add(launcher::Const::BuildVersionFile, remoteBuildVersion->fileContent);
  content.Install(names, archive);
}

}  // namespace VTPackSystem
