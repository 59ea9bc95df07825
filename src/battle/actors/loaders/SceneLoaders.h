// Components that add copies of templates to their object. None of them is simulated.
#pragma once

#include "core/SceneOperations.h"

namespace battle {

// Adds copies of a template to its object, to each of the object's children, or both.
class GameObjectDynamicLoader : public engine::Component {
 public:
  enum class InstantiationMode : int32_t { InstantiateForSelf, InstantiateForChildren, InstantiateForBoth };
  enum class AutoLoadMode : int32_t { OnAwake, OnStart };

  static void Describe(engine::TypeBuilder<GameObjectDynamicLoader>& type);

  // Set by designers.
  engine::Ref<engine::SceneObject> prefab;
  InstantiationMode mode = InstantiationMode::InstantiateForSelf;
  std::string alias;  // name of the copies; empty for a generated one
  bool syncLayer = false;
  bool autoLoad = true;  // false switches off AutoLoadMode::OnAwake; OnStart always loads
  AutoLoadMode autoLoadMode = AutoLoadMode::OnStart;
  core::AttachScaleMode scaleMode = core::AttachScaleMode::Identify;

  // Does nothing after the first call.
  virtual void Load();

  void OnCreated() override;
  void OnStarted() override;

 private:
  void InstantiatePrefab(engine::Transform& parent, size_t index);
  bool loaded_ = false;
};
void DescribeType(engine::TypeBuilder<GameObjectDynamicLoader::InstantiationMode>& type);
void DescribeType(engine::TypeBuilder<GameObjectDynamicLoader::AutoLoadMode>& type);

// Adds the camera that draws a player's figure into a page of the interface. `cameraDepth` sets its place in
// the drawing order.
class AvatarCameraDynamicLoader final : public GameObjectDynamicLoader {
 public:
  static void Describe(engine::TypeBuilder<AvatarCameraDynamicLoader>& type);
  int32_t cameraDepth = 7;
  void Load() override;
};

// Attaches copies of templates to chosen objects, such as ornaments to the bones of a model.
class SimpleOrnamentLoader final : public engine::Component {
 public:
  struct OrnamentInfo {
    static void Describe(engine::TypeBuilder<OrnamentInfo>& type);
    engine::Ref<engine::SceneObject> ornament;
    engine::Ref<engine::Transform> root;  // if unset, the loader's own object
  };
  static void Describe(engine::TypeBuilder<SimpleOrnamentLoader>& type);
  std::vector<OrnamentInfo> ornaments;
  void OnCreated() override;

 private:
  void LoadOrnament(const OrnamentInfo& info);
};

// Attaches a visual effect to the main camera once there is one, and leaves it there.
class CameraFXLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraFXLoader>& type);
  engine::Ref<engine::SceneObject> fxObject;
  engine::Vector3 localPosition;
  engine::Vector3 localRotation;  // degrees
  void UpdateFXRoot();
  void OnFrame() override;

 private:
  engine::Ref<engine::Transform> root_;
};

}  // namespace battle
