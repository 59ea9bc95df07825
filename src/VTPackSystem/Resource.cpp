/*
 * Tracks the loading of a bundle together with the bundles it depends on. A resource is complete
 * when its own bundle is done and `loadingDepCount` is 0; both events lead to CheckLoadCompleted,
 * so they may come in either order. LoadComplete then calls the waiting handlers. A resource owns
 * its dependencies, while they refer back to it weakly, so neither side keeps the other alive in a
 * circle. Scene resources load their scene just before completing.
 */
#include "VTPackSystem/Resource.h"

#include <algorithm>

#include "VTPackSystem/ResourceLoader.h"
#include "VTPackSystem/ResourcePathUtil.h"

namespace VTPackSystem {

using engine::Format;

// ---- Resources

Resource::Resource(ResourceLoader& loader, std::string name, ResourceType t) : ABFile(loader), type(t) {
  resName = std::move(name);
  abName = ResourcePathUtil::GetResAssetBundleName(resName);
  abPath = ResourcePathUtil::GetMainResFullPath(resName, type);
}

// Counts the request, so that Dispose knows how many must be taken back. AddHandler alone doesn't
// count.
void Resource::AddLoadCompleteHandler(ResourceLoaded loaded) {
  if (loaded) ++waitingCount_;
  AddHandler(std::move(loaded));
}

void Resource::AddHandler(ResourceLoaded loaded) {
  if (loaded) loadCompleteHandlers.push_back(std::move(loaded));
  // When loading is over, the new handler is called before this function returns.
  if (loadCompleted) LoadComplete();
}

void Resource::AddDependency(const std::shared_ptr<ABDependency>& dependency) {
  dependencies.push_back(dependency);
  dependency->AddResource(std::static_pointer_cast<Resource>(shared_from_this()));
  // A dependency that is loaded already won't report again, so counting it would keep the resource
  // waiting forever.
  if (!dependency->loadCompleted) ++loadingDepCount;
  loader_->Trace("AddDependency: loadingDepCount {0} {1} depName: {2}", loadingDepCount, abName,
                 dependency->abName);
}

void Resource::DepLoadCompleted(const ABDependency& dependency) {
  // The check keeps the count from dropping below 0 when a dependency that wasn't counted reports.
  if (loadingDepCount > 0) --loadingDepCount;
  loader_->Trace("DepLoadCompleted: loadingDepCount {0} {1} depName {2}", loadingDepCount, abName,
                 dependency.abName);
  CheckLoadCompleted();
}

void Resource::LoadABCompleted() {
  ABFile::LoadABCompleted();
  loader_->Trace("LoadABCompleted: loadingDepCount {0} {1}", loadingDepCount, abName);
  CheckLoadCompleted();
}

void Resource::CheckLoadCompleted() {
  if (loadingDepCount == 0 && loadABCompleted) LoadComplete();
}

void Resource::CompleteNow() {
  // A copy, because `dependencies` may change while the bundles open. Dependencies are opened
  // before the bundle that needs them.
  const auto needed = dependencies;
  for (const auto& dependency : needed) dependency->OpenNow();
  OpenNow();
}

void Resource::LoadComplete() {
  isLoading = false;
  // Set before the handlers run: AddHandler then calls a handler added by one of them at once.
  loadCompleted = true;
  // Empty the list before calling the handlers: they may add new ones, which are called separately.
  const auto handlers = std::exchange(loadCompleteHandlers, {});
  if (loader_ && loader_->EnableLog) {
    engine::Log::Warning(
        handlers.empty() ? "LoadComplete err no loadCompleteHandlers {0}" : "LoadComplete {0}", ToString());
  }
  // Keeps the resource alive even if a handler drops the last other reference to it.
  const auto self = std::static_pointer_cast<Resource>(shared_from_this());
  for (const ResourceLoaded& loaded : handlers) {
    if (!loaded) continue;  // the receiver was destroyed
    try {
      // An earlier handler may have disposed the resource.
      if (disposed_ && loader_) {
        // Requests the resource anew, so that this handler doesn't receive the disposed one.
        loader_->LoadResource(resName, type, loaded);
      } else {
        loaded(self);
      }
    } catch (const std::exception& error) {
      // An error in one handler doesn't keep the others from being called.
      engine::Log::Error("After loading {0}: {1}", resName, error.what());
    }
  }
}

// The own bundle makes up one half and the average of the dependencies the other. With the own
// bundle at 1 and dependencies at 0.5 and 1, the result is 0.5 + 0.375 = 0.875. Without
// dependencies it stays at 0.5 or less until completion.
float Resource::LoadProgress() const {
  if (loadCompleted) return 1;
  float progress = GetProgress() / 2;
  float sum = 0;
  for (const auto& dependency : dependencies) sum += dependency->GetProgress();
  if (!dependencies.empty()) progress += sum / static_cast<float>(dependencies.size()) / 2;
  return progress;
}

// Gives back the reference that AddDependency took through AddResource. The list is emptied first,
// so a repeated call releases nothing twice.
void Resource::ReleaseDependencies() {
  for (const auto& dependency : std::exchange(dependencies, {})) {
    dependency->Release();
    dependency->RemoveResource(*this);
  }
}

// Several requests may share this load, and it isn't known which of them is cancelled. So the load goes on
// for all callbacks until each of them was taken back.
void Resource::Dispose() {
  // With three counted requests, the first two calls only lower the count from 3 to 1, and the
  // third one cancels the load. A completed resource is disposed at the first call.
  const bool isPending = loader_ && !loadCompleted && !disposed_;
  if (isPending && waitingCount_ > 1) {
    --waitingCount_;
    return;
  }
  // Held until the function ends, so that whatever the callbacks captured is destroyed after the
  // cleanup.
  const auto dropped = std::exchange(loadCompleteHandlers, {});
  ABFile::Dispose();
  ReleaseDependencies();
}

std::string Resource::ToString() const {
  return Format("{0} resType:{1}", ABFile::ToString(),
                engine::TypeOf<ResourceType>().EnumToName(static_cast<int64_t>(type)));
}

// ---- Dependencies

ABDependency::ABDependency(ResourceLoader& loader, std::string name, ResourceType type) : ABFile(loader) {
  abName = std::move(name);
  abPath = ResourcePathUtil::GetDependencyPath(abName, type);
}

// Retains on each call, even for a resource that is listed already; each call therefore needs its
// own Release.
void ABDependency::AddResource(const ResourcePtr& resource) {
  Retain();
  const bool known =
      std::ranges::any_of(resourceList_, [&](const auto& user) { return user.lock() == resource; });
  if (!known) resourceList_.push_back(resource);
  loader_->Trace("=== ABDependency.AddResource res:{0} <=> {1}, resourceList:{2}, abName:{3}", *resource,
                 *this, resourceList_.size(), abName);
}

// Also drops entries whose resource no longer exists.
void ABDependency::RemoveResource(const Resource& resource) {
  std::erase_if(resourceList_, [&](const auto& user) {
    const ResourcePtr held = user.lock();
    return !held || held.get() == &resource;
  });
}

void ABDependency::LoadABCompleted() {
  if (loadCompleted) return;
  ABFile::LoadABCompleted();
  isLoading = false;
  loadCompleted = true;
  // A copy, because callbacks may add or remove users during the loop.
  const auto users = resourceList_;
  for (const auto& user : users) {
    const ResourcePtr resource = user.lock();
    // A callback may destroy the loader.
    if (resource && loader_) resource->DepLoadCompleted(*this);
  }
}

// ---- Scenes

engine::Scene* Resource::scene() const {
  // Looked up by name each time, so no pointer is kept to a scene that may be unloaded.
  return sceneName_.empty() ? nullptr : engine::Service<engine::World>().FindScene(sceneName_);
}

void SceneResource::LoadABCompleted() {
  const AssetBundle* const bundle = GetBundle();
  // Must be read before the base call, which may load the scene and unload the bundle.
  isSceneAssets = bundle && bundle->HoldsScenes();
  Resource::LoadABCompleted();
}

void SceneResource::CheckLoadCompleted() {
  // `tried_` changes only once both conditions hold, so the scene is loaded at the first complete
  // check and not again at later ones.
  if (loadingDepCount == 0 && loadABCompleted && !std::exchange(tried_, true)) LoadScene();
  Resource::CheckLoadCompleted();
}

void SceneResource::LoadScene() {
  const AssetBundle* const bundle = GetBundle();
  // Without a bundle the resource still completes, and `scene()` returns null.
  if (!bundle) return;
  const auto& entries = bundle->GetEntries();
  // Takes the first scene entry; further ones are ignored.
  const auto path = std::ranges::find(entries, engine::ContentKind::Scene, &AssetBundle::Entry::kind);
  const engine::Scene* loaded = nullptr;
  if (path == entries.end()) {
    engine::Log::Error("The bundle {0} holds no scene", bundle->GetName());
  } else {
    loaded = loader_->GetAssets().GetContent().LoadScene(std::string(path->name));
  }
  if (loaded) sceneName_ = loaded->GetName();
  failed_ = !loaded;
  // Runs after success and failure alike. `bundle`, `entries` and `path` must not be used from
  // here on.
  UnloadBundle();
}

}  // namespace VTPackSystem
