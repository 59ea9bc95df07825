// A requested resource: its bundle, the bundles it depends on, and the callbacks waiting for it.
#pragma once

#include "VTPackSystem/ABFile.h"
#include "VTPackSystem/ResourceType.h"
#include "engine/World.h"
#include "engine/base/Delegate.h"

namespace VTPackSystem {

class ABDependency;
class Resource;
// Callers may keep a resource after the loader has disposed it. It is empty then, and a new request creates
// another one.
using ResourcePtr = std::shared_ptr<Resource>;
using ResourceLoaded = engine::Delegate<void(ResourcePtr)>;

class Resource : public ABFile {
 public:
  static void Describe(engine::TypeBuilder<Resource>& type);
  Resource(ResourceLoader& loader, std::string resName, ResourceType type);

  ResourceType type;

  // Calls `loaded` once, immediately if loading is complete.
  void AddLoadCompleteHandler(ResourceLoaded loaded);
  // Loads what is missing of this resource, and blocks until that is done.
  void CompleteNow();
  // 0 to 1: half for the resource's own bundle, half for its dependencies.
  float LoadProgress() const;
  // The loaded scene; null before it is loaded and for resources of other types.
  engine::Scene* scene() const;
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
  // While the resource loads, each call takes back one waiting callback; the last one ends the load.
  void Dispose() override;

  void ReleaseDependencies() override;
  // Like `AddLoadCompleteHandler`, but doesn't keep the load going: `Dispose` needn't take this one back.
  void AddHandler(ResourceLoaded loaded);

  std::vector<ResourceLoaded> loadCompleteHandlers;
  std::vector<std::shared_ptr<ABDependency>> dependencies;
  int32_t loadingDepCount = 0;
  std::string sceneName_;

 private:
  int32_t waitingCount_ = 0;  // callbacks that `Dispose` hasn't taken back
};

// A bundle that resources depend on, shared by all of them.
class ABDependency final : public ABFile {
 public:
  static void Describe(engine::TypeBuilder<ABDependency>& type);
  ABDependency(ResourceLoader& loader, std::string abName, ResourceType type);

 private:
  friend class Resource;
  std::string_view GetClassName() const override { return "VTPackSystem.ABDependency"; }
  void AddResource(const ResourcePtr& resource);
  void RemoveResource(const Resource& resource);
  void LoadABCompleted() override;

  std::vector<std::weak_ptr<Resource>> resourceList_;
};

// A loaded scene, as scripts get it. It contains only the scene's name, as the scene may be unloaded at any
// time.
struct LoadedScene {
  static void Describe(engine::TypeBuilder<LoadedScene>& type);
  bool isLoaded() const { return engine::Service<engine::World>().FindScene(name) != nullptr; }
  std::string name;
};

// The resource of a scene. Its loading is complete when the scene has been added to the world.
class SceneResource final : public Resource {
 public:
  static void Describe(engine::TypeBuilder<SceneResource>& type);
  using Resource::Resource;
  bool isSceneAssets = false;  // the opened bundle holds scenes

 private:
  std::string_view GetClassName() const override { return "VTPackSystem.SceneResource"; }
  void LoadABCompleted() override;
  void CheckLoadCompleted() override;
  void LoadScene();

  bool tried_ = false;
};

}  // namespace VTPackSystem
