// The hot update: checks whether the content is current, downloads changed files, verifies and installs them.
// It has no user interface; the launcher starts each phase.
#pragma once

#include <memory>
#include <vector>

#include "core/ManagerRef.h"
#include "engine/Component.h"
#include "engine/base/Thread.h"
#include "launcher/UpdateState.h"
#include "launcher/update/BuildVersion.h"
#include "launcher/update/Downloader.h"
#include "launcher/update/InstalledContent.h"
#include "launcher/update/VersionFileList.h"

namespace VTPackSystem {

enum class VersionCheckResult : int32_t {
  UnknownError = 0,
  LocalVersionFileNotFound = 1,
  RemoteVersionFileNotAvailable = 2,
  IsLatestVersion = 3,
  HasNewPatch = 4,
  MajorVersionOutdated = 5,
};

class ResourceUpdater final : public engine::Component {
 public:
  using Checked = engine::Delegate<void(VersionCheckResult result, int64_t totalSize)>;

  static void Describe(engine::TypeBuilder<ResourceUpdater>& type);
  static inline core::ManagerRef<ResourceUpdater> Instance{"ResourceUpdater is not ready"};
  static bool isValid();
  static inline bool inited = false;

  // Completes an interrupted installation and finds the current version. Throws if the application was
  // shipped without a version file.
  engine::Routine InitAsync();
  void SetRemoteUrl(std::string url) { remoteUrl = std::move(url); }
  // Looks for an update and calls `checked` once with the result. If another check starts before that, both
  // callers get the result of the later one. While an update is running, the check waits for its end.
  void StartCheckBuildVersion(Checked checked);
  // Downloads, verifies and installs the changes that the last check found. Reports the outcome to `onState`,
  // which is `Completed` if there are no changes and `CheckVersionFailed` if the check failed. While a check
  // is running, the update waits for its result.
  void StartUpdate();
  // Folders whose files this application gets as one archive, according to the server's version file, or to
  // the installed one before a check. Empty for a whole application.
  std::vector<std::string> GetArchiveFolders() const;

  // Called with the new state when a phase of the update begins or ends.
  static inline std::function<void(launcher::UpdateState)> onState;
  // Whether the disk lacks space for the remaining download.
  static bool IsDiskFull();

  bool enableCheckUpdate = true;
  std::string remoteUrl;
  std::string RemoteMainVersion;
  std::string CurrentMainVersion;
  std::shared_ptr<BuildVersion> localBuildVersion;      // version of the content in use
  std::shared_ptr<BuildVersion> streamingBuildVersion;  // version of the shipped content
  std::shared_ptr<BuildVersion> remoteBuildVersion;
  // Whether the shipped content is used instead of the downloaded one.
  bool streamingVersionNewer = true;

  engine::Event<> onAssetPatchStart;
  // Raised when the new content is in use.
  engine::Event<> onAssetPatchDone;
  engine::Event<int64_t, int64_t> onDownloadProgress;  // arguments: bytes on disk, bytes in total
  engine::Event<const Downloader*> onDownloadDetailProgress;

  static inline int32_t totalAssetCount = 0;
  static inline int32_t completedAssetCount = 0;
  static inline int64_t totalAssetSize = 0;
  static inline int64_t completedAssetSize = 0;
  static inline int32_t MaxDownloadCount = 10;

  void OnCreated() override;

 private:
  engine::Routine CheckBuildVersion();
  void TellChecked(VersionCheckResult result);
  VersionCheckResult DoCheckVersion();
  // Throws when a file list can't be loaded.
  engine::Routine CheckPatchAssetList();
  // `md5` is the list's checksum according to the version file; empty if that contains none.
  engine::Routine ComparePatchList(std::string path, std::string md5, std::vector<VersionFileInfo> extra);
  void FindUpdateZip(const BuildVersionInfo& remote);

  engine::Routine DownLoadFiles();
  // Sets `complete` to false if the connection was lost, and `joined` to true if the server may have changed
  // a file while it was downloaded.
  engine::Routine Download(bool& complete, bool& joined);
  engine::Routine DownLoadFinished(bool& installed);
  // Whether the server no longer offers the version that this update installs. The files then didn't fit
  // together, and a new check finds the present version.
  engine::Routine CheckServerVersion(bool& changed);
  // Checksum of the version file and the file lists; different for each update.
  std::string GetUpdateId() const;
  bool UnzipUpdateZip(const engine::StopToken& stop);
  void Install() const;
  launcher::InstalledContent GetContent() const;
  // Checksum of the version file that was shipped with the application.
  std::string GetShippedChecksum() const;

  std::vector<Checked> checked_;  // callbacks waiting for the check
  std::vector<VersionFileInfo> patchAssetList_;
  std::vector<std::shared_ptr<VersionFileList>> remoteLists_;
  std::optional<VersionFileInfo> updateZipAsset_;
  bool checkSceneAssetList_ = true;
  // Result of the last check; `IsLatestVersion` before the first one and once its changes are installed.
  VersionCheckResult found_ = VersionCheckResult::IsLatestVersion;
  bool updating_ = false;
  // Unpacking the archive stopped as a file couldn't be written. What was unpacked is deleted only after the
  // update's end is reported: the launcher then still finds the disk full and tells the player.
  bool unpackedInPart_ = false;
  bool updatesAfterCheck_ = false;  // `StartUpdate` was called during the running check
};

}  // namespace VTPackSystem
