// A requested resource: its own bundle, the bundles that one needs, and who waits for them.
#pragma once

#include "VTPackSystem/ABFile.h"
#include "VTPackSystem/ResourceType.h"
#include "engine/World.h"
#include "engine/base/Delegate.h"

namespace VTPackSystem {

class ABDependency;
class Resource;
// May outlive its place in the loader: it then holds nothing and a new request makes another one.
using ResourcePtr = std::shared_ptr<Resource>;
using ResourceLoaded = engine::Delegate<void(ResourcePtr)>;

class Resource : public ABFile {
 public:
  static void Describe(engine::TypeBuilder<Resource>& type);
  Resource(ResourceLoader& loader, std::string resName, ResourceType type);

  const ResourceType type;

  // Called once, in this call when it is complete already.
  void AddLoadCompleteHandler(ResourceLoaded loaded);
  // Waits for what is still missing.
  void CompleteNow();
  // From 0 to 1, half for its own bundle and half for those it needs.
  float LoadProgress() const;
  // The loaded scene, or null; only scene resources have one.
  virtual engine::Scene* scene() const { return nullptr; }
  bool SceneLoadComplete() const { return scene() != nullptr; }
  std::string ToString() const override;

 protected:
  std::string_view GetClassName() const override { return "VTPackSystem.Resource"; }
  friend class ABDependency;
  friend class ResourceLoader;
  void AddDependency(const std::shared_ptr<ABDependency>& dependency);
  void DepLoadCompleted(const ABDependency& dependency);
  void LoadABCompleted() override;
  virtual void CheckLoadCompleted();
  void LoadComplete();
  void Dispose() override;

  void ReleaseDependencies() override;

  std::vector<ResourceLoaded> loadCompleteHandlers;
  std::vector<std::shared_ptr<ABDependency>> dependencies;
  int32_t loadingDepCount = 0;

 private:
  int32_t requestCount_ = 1;
};

// A bundle that resources need beside their own, shared by all of them.
class ABDependency final : public ABFile {
 public:
  ABDependency(ResourceLoader& loader, std::string abName, ResourceType type);

 private:
  friend class Resource;
  std::string_view GetClassName() const override { return "VTPackSystem.ABDependency"; }
  void AddResource(const ResourcePtr& resource);
  void RemoveResource(const Resource& resource);
  void LoadABCompleted() override;

  std::vector<std::weak_ptr<Resource>> resourceList_;
};

// A scene as scripts keep it: it may end at any time.
struct LoadedScene {
  static void Describe(engine::TypeBuilder<LoadedScene>& type);
  bool isLoaded() const { return engine::World::Get().FindScene(name) != nullptr; }
  std::string name;
};

// Complete once the bundle's scene stands beside those that are loaded.
class SceneResource final : public Resource {
 public:
  static void Describe(engine::TypeBuilder<SceneResource>& type);
  using Resource::Resource;
  engine::Scene* scene() const override;

 private:
  std::string_view GetClassName() const override { return "VTPackSystem.SceneResource"; }
  void CheckLoadCompleted() override;
  void LoadScene();

  bool tried_ = false;
  std::string sceneName_;
};

}  // namespace VTPackSystem
