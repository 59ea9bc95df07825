// Opens the bundles that resources need, each once however many ask for it, and closes those that nobody
// holds. Everybody loads through the ResourceManager, which owns the one loader.
#pragma once

#include <deque>

#include "VTPackSystem/BundleAssets.h"
#include "VTPackSystem/Resource.h"
#include "engine/base/Log.h"

namespace VTPackSystem {

class ResourceLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceLoader>& type);

  // `loaded` gets the resource once it is complete, in this call when it is already. A resource that cannot
  // be loaded completes without a main asset, and the next request tries again. Null for an empty name.
  ResourcePtr LoadResource(const std::string& resName, ResourceType type, ResourceLoaded loaded);
  // Null unless it was requested and not disposed since.
  ResourcePtr FindResource(const std::string& resName) const;

  bool HaveLoadBundleRequest() const { return !loadRequestQueue_.empty(); }
  // Closes bundles that nobody holds, at most 20 a call, and none while a load waits.
  void CheckUnusedBundles();
  // Drops a scene's resource at once.
  void ClearScene(const ResourcePtr& resource);

  // The bundles that each bundle of a folder needs.
  using Manifest = std::map<std::string, std::vector<std::string>>;

  BundleAssets& GetAssets() { return assets_; }
  // Detailed logs.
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
  // Takes one of the slots for loads until its bundle has opened.
  void AwaitBundle(const std::shared_ptr<ABFile>& file);
  bool CompleteOpened();
  void OnBundleLoaded(ABFile& file);
  void ReturnSlot() { loadRequestRemain_ = std::min(loadRequestRemain_ + 1, MaxLoadRequest); }
  void GiveUp(ABFile& file);
  // `heir` opens the bundle from now on, or has it.
  void Replace(const ABFile& file, const std::shared_ptr<ABFile>& heir);
  // Takes the entry out of all tables.
  void Forget(const ABFile& file);

  BundleAssets assets_;
  std::map<std::string, ResourcePtr> resourceDatabase_;
  // With the file that was read: an update may bring a newer one while the program runs.
  struct KnownManifest {
    std::string path;
    std::filesystem::file_time_type written;
    Manifest manifest;
  };
  std::map<ResourceType, KnownManifest> resourceTypeManifests_;
  std::map<std::string, std::shared_ptr<ABDependency>> abDependencies_;
  std::map<std::string, std::shared_ptr<ABFile>> loadedABFiles_;
  // The first entry of each bundle name: the one that opens the file.
  std::map<std::string, std::shared_ptr<ABFile>> cachedABFiles_;
  std::deque<std::shared_ptr<ABFile>> loadRequestQueue_;
  std::vector<std::shared_ptr<ABFile>> opening_;
  // Loads that may still start now.
  int32_t loadRequestRemain_ = MaxLoadRequest;
};

}  // namespace VTPackSystem
