// A requested asset bundle, from the first request until it is unused and closed. Base class of `Resource`
// and `ABDependency`.
#pragma once

#include "VTPackSystem/AssetBundle.h"
#include "core/CountedLoad.h"
#include "engine/SceneObject.h"

namespace VTPackSystem {

class ResourceLoader;

class ABFile : public core::CountedLoad, public std::enable_shared_from_this<ABFile> {
 public:
  static void Describe(engine::TypeBuilder<ABFile>& type);
  ~ABFile() override;
  ABFile(const ABFile&) = delete;

  std::string resName;  // empty for a dependency
  std::string abPath;
  std::string abName;
  bool isLoading = false;
  bool loadABCompleted = false;  // the bundle was opened, or opening failed
  bool loadCompleted = false;    // true once all dependencies are loaded too
  int32_t refCount = 0;          // number of `Retain()` calls not yet released
  float minLifeTime = 5;         // stored for scripts; not used here
  // The newest copy made by `GetObject`.
  engine::Ref<engine::SceneObject> gameObject;
  // `onBundleLoaded` is called when the bundle has opened or failed to open, `onUnloaded` after Dispose.
  using Callback = engine::Delegate<void(std::shared_ptr<ABFile>)>;
  Callback onBundleLoaded, onUnloaded;

  // The bundle's first asset, loaded on first use; null without one. Stays valid after the bundle is closed.
  engine::Object* mainObject();
  void SetMainObject(engine::Object* object) { (refABFile ? *refABFile : *this).mainObject_ = object; }
  // A template of the bundle by name; null without one, or when the bundle is closed.
  engine::SceneObject* FindTemplate(const std::string& name);
  // A new copy of the main asset; null when that isn't a template.
  engine::SceneObject* GetObject();

  // `Retain()` increases a count, `Retain(owner)` remembers an owner. The bundle stays loaded while the count
  // is above 0 or one of the owners exists.
  void Retain() { ++refCount; }
  void Release() override;
  void Retain(engine::Object* owner);
  void Release(engine::Object* owner);
  bool IsUnused();
  // Removes destroyed owners and returns the number of the others.
  int32_t UpdateReference();
  // Owners passed to `Retain(owner)` that still exist.
  std::vector<engine::Object*> GetOwners() const;

  float GetProgress() const;
  bool IsDone() const;
  virtual std::string ToString() const;

 protected:
  virtual std::string_view GetClassName() const { return "VTPackSystem.ABFile"; }
  friend class ResourceLoader;
  explicit ABFile(ResourceLoader& loader);

  // Begins to open the bundle file, at `abPath` unless another path is given. Does nothing if the opening has
  // begun already.
  void LoadBundle() { LoadBundle(abPath); }
  void LoadBundle(const std::string& path);
  // Opens the bundle and waits for it.
  void OpenNow();
  virtual void LoadABCompleted();
  virtual void Dispose();
  virtual void ReleaseDependencies() {}
  void UnloadBundle();
  // Called before this entry is disposed: passes the open bundle to another entry that shares it and is still
  // in use. Entries that share it and are unused are disposed too.
  void HandOverBundle();
  AssetBundle* GetBundle() const;
  // Whether loading failed; the next request then starts again.
  bool HasFailed() const { return failed_ || (refABFile && refABFile->HasFailed()); }

  engine::Ref<ResourceLoader> loader_;
  std::shared_ptr<BundleRequest> abRequest;
  // The ABFile that opens the same bundle for this one too; null if this one opens it.
  std::shared_ptr<ABFile> refABFile;
  // Other ABFiles that use this one's bundle: their `refABFile` points here.
  std::vector<std::weak_ptr<ABFile>> parentABFiles;
  bool failed_ = false;
  bool disposed_ = false;

 private:
  void Tell(const Callback& callback);
  void ReturnReferences();

  engine::Ref<engine::Object> mainObject_;
  // Objects that were passed to `Retain(owner)`. The list comes from a pool; null until it is needed.
  std::vector<engine::Ref<engine::Object>>* references_ = nullptr;
};

// Used by engine::Format.
inline std::string ToText(const ABFile& file) {
  return file.ToString();
}

}  // namespace VTPackSystem
