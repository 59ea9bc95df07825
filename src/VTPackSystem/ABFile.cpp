/*
 * Takes a bundle from the request to open it, through loading its main asset and tracking its
 * users, to disposal. Entries for the same bundle share one opening: one holds `abRequest`, the
 * others point to it with `refABFile`, and it lists them weakly in `parentABFiles`. Questions
 * about the bundle and its main asset are passed along `refABFile`. `LoadBundle` starts the
 * opening and `LoadABCompleted` reports its end to the loader and the callback. `Dispose` first
 * hands the bundle to an entry that still needs it.
 */
#include "VTPackSystem/ABFile.h"

#include <algorithm>

#include "VTPackSystem/ResourceLoader.h"
#include "core/ObjectPool.h"
#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/Service.h"

namespace VTPackSystem {

using engine::Format;
using OwnerLists = ListPool<engine::Ref<engine::Object>>;

ABFile::ABFile(ResourceLoader& loader) : loader_(&loader) {}

ABFile::~ABFile() {
  ReturnReferences();
}

// ---- Opening

void ABFile::LoadBundle(const std::string& path) {
  if (isLoading || loadABCompleted || disposed_ || !loader_) return;
  isLoading = true;
  // An entry that shares a bundle makes no request of its own, but the loader still has to await
  // it.
  if (!refABFile) abRequest = engine::Service<BundleOpener>().Open(path);
  loader_->AwaitBundle(shared_from_this());
}

void ABFile::OpenNow() {
  if (loadABCompleted || disposed_) return;
  if (refABFile) refABFile->OpenNow();
  LoadBundle();
  if (abRequest) {
    engine::Service<BundleOpener>().OpenNext(*abRequest);
    // Blocks only while `done` is false. The request was moved to the front before, so at most the
    // job already running delays it.
    abRequest->done.wait(false);
  }
  // The calls above may run callbacks, and one of these may have completed the loading already.
  if (!loadABCompleted && !disposed_) LoadABCompleted();
}

bool ABFile::IsDone() const {
  // Waits for the other entry's completion, not just for its request, so that entry is completed
  // before those that share its bundle.
  if (refABFile) return refABFile->loadABCompleted;
  return disposed_ || loadABCompleted || (abRequest && abRequest->done);
}

void ABFile::LoadABCompleted() {
  // Set before any callback runs, so that a callback that calls `OpenNow` doesn't complete the
  // loading a second time.
  loadABCompleted = true;
  if (!refABFile && !GetBundle()) failed_ = true;
  loader_->OnBundleLoaded(*this);
  Tell(onBundleLoaded);
  loader_->Trace("LoadABCompleted:{0}", *this);
}

AssetBundle* ABFile::GetBundle() const {
  if (refABFile) return refABFile->GetBundle();
  // `done` must be read before `bundle`: the opening thread writes `bundle` first, and only the
  // finished flag makes it visible here.
  return abRequest && abRequest->done ? abRequest->bundle.get() : nullptr;
}

float ABFile::GetProgress() const {
  return abRequest ? abRequest->progress.load() : 0;
}

// ---- Assets

engine::Object* ABFile::mainObject() {
  if (refABFile) return refABFile->mainObject();
  if (mainObject_) return mainObject_.Get();
  const AssetBundle* const bundle = GetBundle();
  if (!bundle || bundle->HoldsScenes() || failed_ || !loader_) return nullptr;
  mainObject_ = loader_->GetAssets().LoadMainAsset(*bundle);
  // A failed load is remembered, so later calls return null without trying again.
  failed_ = !mainObject_;
  return mainObject_.Get();
}

engine::SceneObject* ABFile::FindTemplate(const std::string& name) {
  const AssetBundle* const bundle = GetBundle();
  // The lookup below gets only the name, so this check is what ties the result to this bundle.
  if (!bundle || !loader_ || !bundle->Find(name, engine::ContentKind::Template)) return nullptr;
  return loader_->GetAssets().GetContent().FindTemplate(name);
}

engine::SceneObject* ABFile::GetObject() {
  if (const auto* original = dynamic_cast<engine::SceneObject*>(mainObject()))
    gameObject = &engine::Instantiate(*original);
  return gameObject.Get();
}

// ---- References

void ABFile::Release() {
  if (refCount > 0) --refCount;
}

void ABFile::Retain(engine::Object* owner) {
  if (!owner) throw std::invalid_argument("Please set the user!");
  if (!references_) references_ = &OwnerLists::Get();
  // An owner is listed once however often it retains, so a single release removes it, unlike with
  // the count.
  if (std::ranges::find(*references_, owner) == references_->end()) references_->emplace_back(owner);
}

void ABFile::Release(engine::Object* owner) {
  if (!references_) return;
  const auto found = std::ranges::find(*references_, owner);
  if (found != references_->end()) references_->erase(found);
  if (references_->empty()) gameObject = nullptr;
}

std::vector<engine::Object*> ABFile::GetOwners() const {
  std::vector<engine::Object*> owners;
  if (!references_) return owners;
  for (const auto& owner : *references_) {
    if (owner) owners.push_back(owner.Get());
  }
  return owners;
}

int32_t ABFile::UpdateReference() {
  if (!references_) return 0;
  // The reference to a destroyed object is null, so owners that never called `Release` don't hold
  // the bundle forever.
  std::erase_if(*references_, [](const auto& owner) { return !owner; });
  return static_cast<int32_t>(references_->size());
}

bool ABFile::IsUnused() {
  if (!loadCompleted || refCount > 0 || UpdateReference() > 0) return false;
  // The bundle stays open while other entries that share it are in use.
  return std::ranges::all_of(parentABFiles, [](const auto& user) {
    const auto file = user.lock();
    return !file || file->IsUnused();
  });
}

// ---- Disposal

void ABFile::Dispose() {
  // Keeps this object alive to the end, even if the loader drops its last pointer in `Forget`.
  const auto self = shared_from_this();
  // Must come before `UnloadBundle`: an heir takes `abRequest` along, which leaves nothing to
  // close here.
  HandOverBundle();
  if (loader_) loader_->Trace("Dispose:{0}", *this);
  UnloadBundle();
  ReturnReferences();
  if (refABFile)
    std::erase_if(refABFile->parentABFiles, [&](const auto& user) { return user.lock() == self; });
  refABFile = nullptr;
  loadCompleted = false;
  loadABCompleted = false;
  disposed_ = true;
  if (loader_) loader_->Forget(*this);
  Tell(onUnloaded);
}

void ABFile::Tell(const Callback& callback) {
  if (callback && loader_) engine::Guard(*loader_, [&] { callback(shared_from_this()); });
}

void ABFile::HandOverBundle() {
  std::shared_ptr<ABFile> heir;
  // The list is moved out first, because each user disposed in the loop erases itself from
  // `parentABFiles` of this entry.
  for (const auto& user : std::exchange(parentABFiles, {})) {
    const auto file = user.lock();
    if (!file) continue;
    if (!loader_ || file->IsUnused()) {
      file->Dispose();
    } else if (heir) {
      // The first user still in use becomes the heir and later ones are attached to it. With users
      // A (unused), B and C, A is disposed, B gets the bundle and C points to B.
      file->refABFile = heir;
      heir->parentABFiles.push_back(file);
    } else {
      heir = file;
    }
  }
  if (!heir) return;
  heir->refABFile = nullptr;
  heir->failed_ = failed_;
  heir->abRequest = std::exchange(abRequest, nullptr);
  // An heir that has begun loading but receives no request would never be done, so a new one is
  // opened.
  if (heir->isLoading && !heir->abRequest) heir->abRequest = engine::Service<BundleOpener>().Open(abPath);
  loader_->Replace(*this, heir);
}

void ABFile::UnloadBundle() {
  if (!abRequest || !abRequest->done || !abRequest->bundle) return;
  if (loader_) loader_->Trace("----- ABFile.UnloadBundle:{0}", *this);
  abRequest = nullptr;
}

void ABFile::ReturnReferences() {
  // The pointer is cleared as the list goes back to the pool, so the destructor doesn't return it
  // again after `Dispose`.
  if (references_) OwnerLists::Release(*std::exchange(references_, nullptr));
}

std::string ABFile::ToString() const {
  return Format("{0} abName:{1}, refCount:{2}, isLoading:{3},loadABCompleted:{4}, loadCompleted:{5}",
                GetClassName(), abName, refCount, isLoading, loadABCompleted, loadCompleted);
}

}  // namespace VTPackSystem
