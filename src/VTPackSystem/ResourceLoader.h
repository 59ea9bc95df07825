// Opens the bundles of resources and their dependencies, each only once, and closes unused ones. Use it
// through ResourceManager, which owns the only loader.
#pragma once

#include <deque>

#include "VTPackSystem/BundleAssets.h"
#include "VTPackSystem/Resource.h"
#include "engine/base/Log.h"

namespace VTPackSystem {

class ResourceLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceLoader>& type);

  // Requests a resource. `loaded` is called when the resource is complete, immediately if it is already. A
  // resource that can't be loaded completes without a main asset, and the next request tries again. Returns
  // null for an empty name. If `isAwaited` is false, `loaded` doesn't keep the load going when all others
  // have cancelled theirs.
  ResourcePtr LoadResource(const std::string& resName, ResourceType type, ResourceLoaded loaded,
                           bool isAwaited = true);
  // Null if the resource was never requested, or was disposed since.
  ResourcePtr FindResource(const std::string& resName) const;

  bool HaveLoadBundleRequest() const { return !loadRequestQueue_.empty(); }
  // Closes up to 20 unused bundles and returns their number. Does nothing while load requests are queued.
  int32_t CheckUnusedBundles();
  // Disposes a scene's resource immediately.
  void ClearScene(const ResourcePtr& resource);

  // The dependencies of each bundle in a folder.
  using Manifest = std::map<std::string, std::vector<std::string>>;

  BundleAssets& GetAssets() { return assets_; }
  // Writes detailed logs.
  bool EnableLog = false;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  friend class ABFile;
  friend class ABDependency;
  friend class Resource;
  static constexpr int32_t MaxLoadRequest = 100;

  template <class... A>
  void Trace(std::string_view format, const A&... arguments) const {
    if (EnableLog) engine::Log::Info(format, arguments...);
  }

  void LoadDependencies(Resource& resource);
  const Manifest& GetManifest(ResourceType type, const std::string& folder);
  std::shared_ptr<ABDependency> LoadDependency(const std::string& abName, ResourceType type);
  void Enqueue(const std::shared_ptr<ABFile>& file);
  void CheckLoadRequestQueue();
  // Registers a file whose bundle is being opened. Until that is done, the file counts for the limit
  // `MaxLoadRequest`.
  void AwaitBundle(const std::shared_ptr<ABFile>& file);
  bool CompleteOpened();
  void OnBundleLoaded(ABFile& file);
  void ReturnSlot() { loadRequestRemain_ = std::min(loadRequestRemain_ + 1, MaxLoadRequest); }
  void GiveUp(ABFile& file);
  // Makes `heir` the entry that owns the bundle of `file`.
  void Replace(const ABFile& file, const std::shared_ptr<ABFile>& heir);
  // Removes the entry from all tables.
  void Forget(const ABFile& file);

  BundleAssets assets_;
  std::map<std::string, ResourcePtr> resourceDatabase_;
  // A manifest with the path of its file and the time when that was written. An update may replace the file
  // while the program runs; the manifest is then read again.
  struct KnownManifest {
    std::string path;
    std::filesystem::file_time_type written;
    Manifest manifest;
  };
  std::map<ResourceType, KnownManifest> resourceTypeManifests_;
  std::map<std::string, std::shared_ptr<ABDependency>> abDependencies_;
  std::map<std::string, std::shared_ptr<ABFile>> loadedABFiles_;
  // For each bundle name the entry that owns the open file.
  std::map<std::string, std::shared_ptr<ABFile>> cachedABFiles_;
  std::deque<std::shared_ptr<ABFile>> loadRequestQueue_;
  std::vector<std::shared_ptr<ABFile>> opening_;
  // How many more bundles may be opened at the same time.
  int32_t loadRequestRemain_ = MaxLoadRequest;
};

}  // namespace VTPackSystem
