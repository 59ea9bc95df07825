// One bundle that somebody needs, from the request until nobody holds it any more.
#pragma once

#include "VTPackSystem/AssetBundle.h"
#include "core/Counted.h"
#include "engine/SceneObject.h"

namespace VTPackSystem {

class ResourceLoader;

class ABFile : public core::Counted, public std::enable_shared_from_this<ABFile> {
 public:
  static void Describe(engine::TypeBuilder<ABFile>& type);
  ~ABFile() override;
  ABFile(const ABFile&) = delete;

  std::string resName;  // empty for a dependency
  std::string abPath;
  std::string abName;
  bool isLoading = false;
  bool loadABCompleted = false;  // the bundle has opened, or failed to
  bool loadCompleted = false;    // with all its dependencies
  int32_t refCount = 0;          // holders that release by count
  float minLifeTime = 5;         // for scripts; nothing here reads it
  // The copy of the main asset that was made last.
  engine::Ref<engine::SceneObject> gameObject;

  // The bundle's first asset, loaded when first asked for; null when there is none. It outlives the bundle.
  engine::Object* mainObject();
  // Any of the bundle's templates, as long as the bundle is loaded; null when there is none.
  engine::SceneObject* FindTemplate(const std::string& name);
  // A new copy of the main asset; null when that is no template.
  engine::SceneObject* GetObject();

  // What is held stays loaded: by count, or as long as one of its owners exists.
  void Retain() { ++refCount; }
  void Release() override;
  void Retain(engine::Object* owner);
  void Release(engine::Object* owner);
  bool IsUnused();
  // Forgets owners that are gone and counts the others.
  int32_t UpdateReference();
  // Who holds it as an owner.
  std::vector<engine::Object*> GetOwners() const;

  float GetProgress() const;
  bool IsDone() const;
  virtual std::string ToString() const;

 protected:
  virtual std::string_view GetClassName() const { return "VTPackSystem.ABFile"; }
  friend class ResourceLoader;
  explicit ABFile(ResourceLoader& loader);

  // Begins, unless it has begun before; from another file than its own where one is named.
  void LoadBundle() { LoadBundle(abPath); }
  void LoadBundle(const std::string& path);
  // The same, done when it returns.
  void OpenNow();
  virtual void LoadABCompleted();
  virtual void Dispose();
  virtual void ReleaseDependencies() {}
  void UnloadBundle();
  // To the entries that still need it; the others are disposed.
  void HandOverBundle();
  AssetBundle* GetBundle() const;
  // Nothing can come of it any more, so the next request begins anew.
  bool HasFailed() const { return failed_ || (refABFile && refABFile->HasFailed()); }

  engine::Ref<ResourceLoader> loader_;
  std::shared_ptr<BundleRequest> abRequest;
  // The entry that really opens this bundle, when another one asked for it first.
  std::shared_ptr<ABFile> refABFile;
  // The entries whose refABFile is this one.
  std::vector<std::weak_ptr<ABFile>> parentABFiles;
  bool failed_ = false;
  bool disposed_ = false;

 private:
  void ReturnReferences();

  engine::Ref<engine::Object> mainObject_;
  std::vector<engine::Ref<engine::Object>>* references_ = nullptr;  // from the list pool
};

// For logs.
inline std::string ToText(const ABFile& file) {
  return file.ToString();
}

}  // namespace VTPackSystem
