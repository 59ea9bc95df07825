// The hot update: finds out whether the content is current, fetches what has changed, verifies it and
// installs it. It asks nobody and shows nothing; the launcher starts each phase.
#pragma once

#include <memory>
#include <stop_token>
#include <vector>

#include "engine/Component.h"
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
  // Throws when there is none.
  static ResourceUpdater& Instance();
  static bool isValid();
  static inline bool inited = false;

  // Finishes an interrupted update and finds the version in use. Throws when the application was shipped
  // without a version file.
  engine::Routine InitAsync();
  void SetRemoteUrl(std::string url) { remoteUrl = std::move(url); }
  // Calls back once: when another check is asked for meanwhile, with that one's result. While an update runs
  // the check waits for its end.
  void StartCheckBuildVersion(Checked checked);
  // Fetches, verifies and installs what the check has found; without that all is done. What comes of it
  // arrives at `onState`.
  void StartUpdate();

  // Told when a phase begins or ends.
  static inline std::function<void(launcher::UpdateState)> onState;
  // Whether what is still to come has no place.
  static bool IsDiskFull();

  bool enableCheckUpdate = true;
  std::string remoteUrl;
  std::string RemoteMainVersion;
  std::string CurrentMainVersion;
  std::shared_ptr<BuildVersion> localBuildVersion;      // of the content in use
  std::shared_ptr<BuildVersion> streamingBuildVersion;  // of the content that was shipped
  std::shared_ptr<BuildVersion> remoteBuildVersion;
  // Whether the shipped content counts although other content was downloaded.
  bool streamingVersionNewer = true;

  engine::Event<> onAssetPatchStart;
  // The new content is in use.
  engine::Event<> onAssetPatchDone;
  engine::Event<int64_t, int64_t> onDownloadProgress;  // bytes present and in all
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
  // Throws when a list cannot be had.
  engine::Routine CheckPatchAssetList();
  engine::Routine ComparePatchList(std::string path, std::vector<VersionFileInfo> extra);
  void FindUpdateZip(const BuildVersionInfo& remote);

  engine::Routine DownLoadFiles();
  // False in `complete` when the connection was lost.
  engine::Routine Download(bool& complete);
  engine::Routine DownLoadFinished(bool& installed);
  // Another set of files has another id.
  std::string GetUpdateId() const;
  bool UnzipUpdateZip(const std::stop_token& stop) const;
  void Install() const;
  launcher::InstalledContent GetContent() const;

  std::vector<Checked> checked_;  // who waits for the check
  std::vector<VersionFileInfo> patchAssetList_;
  std::vector<std::shared_ptr<VersionFileList>> remoteLists_;
  std::optional<VersionFileInfo> updateZipAsset_;
  bool checkSceneAssetList_ = true;
  bool hasPatch_ = false;  // found by the last check, and not installed yet
  bool updating_ = false;
  static inline engine::Ref<ResourceUpdater> instance;
};

}  // namespace VTPackSystem
