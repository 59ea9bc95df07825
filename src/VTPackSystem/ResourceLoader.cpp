/*
 * Turns requests for resources into opened bundles. A request creates an entry, queues its
 * dependencies and then the entry itself; each frame opens queued files while slots are free and
 * completes those that are done. Tables keyed by name let requests share entries, and for each
 * bundle name one entry in `cachedABFiles_` owns the open file while others refer to it. Entries
 * found to have failed are removed from the tables, so that a later request starts afresh. The
 * check for unused bundles does nothing until the queue is empty.
 */
#include "VTPackSystem/ResourceLoader.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "VTPackSystem/ResourcePathUtil.h"
#include "core/ObjectPool.h"
#include "engine/base/Json.h"

namespace VTPackSystem {
namespace {

// A bundle with an empty list gets no entry, which LoadDependencies treats as having no
// dependencies. Damage is reported and the exception passed on, so that LoadResource ends the
// request as failed.
ResourceLoader::Manifest ReadManifest(const std::string& path) try {
  const auto bundle = AssetBundle::Open(path);
  const AssetBundle::Entry* const asset = bundle->Find("AssetBundleManifest", engine::ContentKind::Text);
  if (!asset) throw BundleError(engine::Format("The bundle {0} holds no manifest", path));
  ResourceLoader::Manifest manifest;
  const engine::Json json = engine::Json::Parse(bundle->Read(*asset));
  for (const auto& [name, needed] : json.Members()) {
    for (const engine::Json& dependency : needed.Elements()) manifest[name].push_back(dependency.String());
  }
  return manifest;
} catch (const DamagedBundle&) {
  ResourcePathUtil::OnDamaged(path);
  throw;
}

}  // namespace

void ResourceLoader::OnCreated() {
  CallRepeatedly([this] { CheckUnusedBundles(); }, 0, 5);
}

// ---- Requests

ResourcePtr ResourceLoader::LoadResource(const std::string& resName, ResourceType type, ResourceLoaded loaded,
                                         bool isAwaited) {
  if (resName.empty()) return nullptr;
  const auto add = [&](Resource& resource) {
    if (isAwaited) {
      resource.AddLoadCompleteHandler(std::move(loaded));
    } else {
      resource.AddHandler(std::move(loaded));
    }
  };
  if (const auto known = resourceDatabase_.find(resName); known != resourceDatabase_.end()) {
    const ResourcePtr resource = known->second;
    if (!resource->loadCompleted || !resource->HasFailed()) {
      add(*resource);
      return resource;
    }
    // The entry has completed but failed, so a new one replaces it. `resource` is a copy of the
    // pointer and keeps the object alive while the tables drop it.
    GiveUp(*resource);
  }
  const ResourcePtr resource = type == ResourceType::Scene
                                   ? std::make_shared<SceneResource>(*this, resName, type)
                                   : std::make_shared<Resource>(*this, resName, type);
  add(*resource);
  resourceDatabase_[resName] = resource;
  try {
    LoadDependencies(*resource);
  } catch (const std::exception& error) {
    engine::Log::Error("{0}", error.what());
    // The entry leaves the tables before the load is completed, so a callback that requests the
    // same name again gets a new entry instead of this failed one.
    GiveUp(*resource);
    resource->LoadComplete();
    return resource;
  }
  Enqueue(resource);
  Trace("load resource:{0}, reference:{1}", resName, resource->refCount);
  return resource;
}

ResourcePtr ResourceLoader::FindResource(const std::string& resName) const {
  const auto known = resourceDatabase_.find(resName);
  return known == resourceDatabase_.end() ? nullptr : known->second;
}

// Closes a bundle whose loading has failed and removes it from the tables, so that the next request tries
// again. Callers may still hold the object.
void ResourceLoader::GiveUp(ABFile& file) {
  file.ReleaseDependencies();
  // The file may merely refer to the entry that owns the bundle. The owner must go too, or the
  // next request would find it in `cachedABFiles_` and be tied to the failed bundle again.
  if (file.refABFile) GiveUp(*file.refABFile);
  file.UnloadBundle();
  Forget(file);
}

void ResourceLoader::LoadDependencies(Resource& resource) {
  const std::string folder = ResourcePathUtil::GetResFolderName(resource.type);
  if (folder.empty()) return;
  const Manifest& manifest = GetManifest(resource.type, folder);
  const auto needed = manifest.find(resource.abName);
  if (needed == manifest.end()) return;
  for (const std::string& abName : needed->second)
    resource.AddDependency(LoadDependency(abName, resource.type));
}

const ResourceLoader::Manifest& ResourceLoader::GetManifest(ResourceType type, const std::string& folder) {
  const std::string path = ResourcePathUtil::GetManifestPath(folder);
  std::error_code error;
  const auto written = std::filesystem::last_write_time(path, error);
  const auto known = resourceTypeManifests_.find(type);
  if (known != resourceTypeManifests_.end() && known->second.path == path && known->second.written == written)
    return known->second.manifest;
  // The manifest is read before the table is changed. If reading throws, the table keeps what it
  // had.
  return (resourceTypeManifests_[type] = {path, written, ReadManifest(path)}).manifest;
}

std::shared_ptr<ABDependency> ResourceLoader::LoadDependency(const std::string& abName, ResourceType type) {
  if (const auto known = abDependencies_.find(abName); known != abDependencies_.end()) {
    const auto dependency = known->second;
    if (!dependency->loadCompleted || !dependency->HasFailed()) return dependency;
    GiveUp(*dependency);
  }
  const auto dependency = std::make_shared<ABDependency>(*this, abName, type);
  abDependencies_[abName] = dependency;
  Enqueue(dependency);
  return dependency;
}

// ---- The queue

void ResourceLoader::Enqueue(const std::shared_ptr<ABFile>& file) {
  loadRequestQueue_.push_back(file);
  // The first entry with a bundle name becomes the owner. If A and then B need the same bundle,
  // the queue gets A, B, A, and B refers to A. The second A is skipped if A is loading or complete
  // by then.
  const std::shared_ptr<ABFile>& first = cachedABFiles_.try_emplace(file->abName, file).first->second;
  if (first == file) return;
  file->refABFile = first;
  first->parentABFiles.push_back(file);
  loadRequestQueue_.push_back(first);
}

void ResourceLoader::CheckLoadRequestQueue() {
  while (loadRequestRemain_ > 0 && !loadRequestQueue_.empty()) {
    const std::shared_ptr<ABFile> file = loadRequestQueue_.front();
    loadRequestQueue_.pop_front();
    // An entry may be queued twice, or disposed while it waits. Dropping it here takes no slot.
    if (file->isLoading || file->loadCompleted || file->disposed_) continue;
    file->LoadBundle();
  }
}

void ResourceLoader::AwaitBundle(const std::shared_ptr<ABFile>& file) {
  // The slot comes back in OnBundleLoaded, or in CompleteOpened if the file was disposed
  // meanwhile.
  --loadRequestRemain_;
  opening_.push_back(file);
}

bool ResourceLoader::CompleteOpened() {
  const auto opened = std::ranges::find_if(opening_, [](const auto& file) { return file->IsDone(); });
  if (opened == opening_.end()) return false;
  const std::shared_ptr<ABFile> file = *opened;
  // Erased before the completion below, which may start further loads; those append to `opening_`
  // and would invalidate the iterator.
  opening_.erase(opened);
  if (file->disposed_) {
    ReturnSlot();
  } else if (!file->loadABCompleted) {
    file->LoadABCompleted();
  }
  return true;
}

// Completed loads often start further ones. If only one step were made in each frame, the frame rate would
// limit the speed of loading. So up to half of a frame's time is spent here on loads that follow from
// completed ones. `GetPlayedDelta` leaves out a long first frame after a pause. The longest load, such as
// that of a scene, gives as much time again to those after it: otherwise the whole scene would be drawn
// behind the loading page first.
void ResourceLoader::OnFrame() {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::microseconds kPause(50);
  using Seconds = std::chrono::duration<double>;
  const engine::FrameTime& time = engine::Service<engine::World>().GetTime();
  const Seconds mostAgain(time.longestDelta / 2);
  Seconds again(0);
  auto end = Clock::now() + Seconds(time.GetPlayedDelta() / 2);
  const auto completeOne = [&] {
    const auto begin = Clock::now();
    if (!CompleteOpened()) return false;
    const auto now = Clock::now();
    const Seconds took = std::min<Seconds>(now - begin, mostAgain);
    // The extension grows only when a load takes longer than the earlier ones in this frame. With
    // a cap of 8 ms, a load of 4 ms moves the end to at least 4 ms from now, a following one of 3
    // ms changes nothing, and one of 30 ms counts as 8.
    if (took > again) end = std::max(end, now + (again = took));
    return true;
  };
  CheckLoadRequestQueue();
  // This loop ignores the time limit, but its number of steps is fixed beforehand, so loads
  // started by completions can't prolong it.
  for (size_t due = opening_.size(); due > 0 && completeOne(); --due) continue;
  CheckLoadRequestQueue();
  while (!opening_.empty() && Clock::now() < end) {
    if (!completeOne()) std::this_thread::sleep_for(kPause);
    CheckLoadRequestQueue();
  }
}

void ResourceLoader::OnBundleLoaded(ABFile& file) {
  ReturnSlot();
  if (file.abRequest && file.abRequest->bundle) assets_.Add(file.abRequest->bundle);
  const auto first = cachedABFiles_.find(file.abName);
  if (first != cachedABFiles_.end()) {
    loadedABFiles_[file.abName] = first->second;
  } else {
    loadedABFiles_.try_emplace(file.abName, file.shared_from_this());
  }
}

// ---- Closing bundles

int32_t ResourceLoader::CheckUnusedBundles() {
  if (HaveLoadBundleRequest()) return 0;
  constexpr int32_t kMostRemovals = 20;
  std::vector<std::string>& names = ListPool<std::string>::Get();
  for (const auto& [name, file] : loadedABFiles_) names.push_back(name);
  int32_t removed = 0;
  // Closing a bundle may leave its dependencies unused; the next pass closes those.
  for (int32_t before = -1; removed != before && removed < kMostRemovals;) {
    before = removed;
    std::erase_if(names, [&](const std::string& name) {
      const auto found = loadedABFiles_.find(name);
      if (removed == kMostRemovals || found == loadedABFiles_.end()) return false;
      // This copy keeps the file alive while Dispose runs, even if its table entry goes.
      const std::shared_ptr<ABFile> file = found->second;
      if (file->isLoading || !file->IsUnused()) return false;
      file->Dispose();
      ++removed;
      return true;
    });
  }
  ListPool<std::string>::Release(names);
  return removed;
}

void ResourceLoader::ClearScene(const ResourcePtr& resource) {
  if (resource) resource->Dispose();
  if (EnableLog) engine::Log::Warning("ClearScene");
}

// An entry is erased only if it holds this very object, since a newer one may have taken the name.
// The caller must hold a shared pointer to `file`: the tables may drop the last other one while
// the name is still being read here.
void ResourceLoader::Forget(const ABFile& file) {
  const auto drop = [&file](auto& table, const std::string& name) {
    const auto found = table.find(name);
    if (found != table.end() && found->second.get() == &file) table.erase(found);
  };
  drop(resourceDatabase_, file.resName);
  drop(abDependencies_, file.abName);
  drop(loadedABFiles_, file.abName);
  drop(cachedABFiles_, file.abName);
}

void ResourceLoader::Replace(const ABFile& file, const std::shared_ptr<ABFile>& heir) {
  for (auto* const table : {&cachedABFiles_, &loadedABFiles_}) {
    const auto found = table->find(file.abName);
    if (found != table->end() && found->second.get() == &file) found->second = heir;
  }
}

void ResourceLoader::OnDestroyed() {
  // The table is emptied first, so that changes which Dispose makes to it can't disturb this loop.
  for (const auto& [name, file] : std::exchange(loadedABFiles_, {})) file->Dispose();
  loadRequestQueue_.clear();
  opening_.clear();
  resourceDatabase_.clear();
  abDependencies_.clear();
  cachedABFiles_.clear();
}

}  // namespace VTPackSystem
