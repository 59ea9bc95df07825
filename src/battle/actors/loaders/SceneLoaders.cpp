/*
 * Copies templates into the scene and attaches them to objects that are already there. The dynamic
 * loader does so once, on creation, at the start or on request, and its avatar variant then sets
 * the camera's depth. The ornament loader handles its whole list on creation. The camera effect
 * has to wait, frame by frame, until a main camera exists.
 */
#include "battle/actors/loaders/SceneLoaders.h"

#include "battle/fighters/Character.h"
#include "battle/fighters/ports/MainCamera.h"
#include "engine/Instantiate.h"
#include "engine/base/Format.h"
#include "engine/scene/rendering/Camera.h"

namespace battle {

using CommonExtern::AttachToParent;

// ---- GameObjectDynamicLoader

void DescribeType(engine::TypeBuilder<GameObjectDynamicLoader::InstantiationMode>& type) {
  type.Name("InstantiationMode");
}

void DescribeType(engine::TypeBuilder<GameObjectDynamicLoader::AutoLoadMode>& type) {
  type.Name("AutoLoadMode");
}

void GameObjectDynamicLoader::Describe(engine::TypeBuilder<GameObjectDynamicLoader>& type) {
  using Self = GameObjectDynamicLoader;
  engine::AddTypes<InstantiationMode, AutoLoadMode, core::AttachScaleMode>();
  type.Base<Component>()
      .Fields<&Self::prefab, &Self::mode, &Self::alias, &Self::syncLayer, &Self::autoLoad,
              &Self::autoLoadMode, &Self::scaleMode>();
}

void GameObjectDynamicLoader::OnCreated() {
  if (autoLoad && autoLoadMode == AutoLoadMode::OnAwake) Load();
}

void GameObjectDynamicLoader::OnStarted() {
  // If `Load` has already run by the time of the start, `loaded_` keeps this call from adding a
  // second set of copies.
  if (autoLoadMode == AutoLoadMode::OnStart) Load();
}

void GameObjectDynamicLoader::Load() {
  // The flag is set even if no template is assigned, so assigning one after the first call has no
  // effect.
  if (std::exchange(loaded_, true) || !prefab) return;
  // Collect the children first, as the copy for the object itself becomes another child.
  const std::vector<engine::Transform*> children(GetTransform().GetChildren().begin(),
                                                 GetTransform().GetChildren().end());
  if (mode != InstantiationMode::InstantiateForChildren) InstantiatePrefab(GetTransform(), 0);
  if (mode == InstantiationMode::InstantiateForSelf) return;
  // Index 0 belongs to the object's own copy, so children count from 1 even when the object itself
  // gets none.
  for (size_t i = 0; i < children.size(); ++i) InstantiatePrefab(*children[i], i + 1);
}

void GameObjectDynamicLoader::InstantiatePrefab(engine::Transform& parent, size_t index) {
  // Set the copy up before attaching it, which starts its components.
  engine::SceneObject& copy = engine::CopyTree(*prefab);
  const engine::SceneObject& owner = parent.GetSceneObject();
  // For a template "Glow", the object "Door" gets "Door+Glow+0" and its second child "Knob" gets
  // "Knob+Glow+2". With an alias, all copies share one name.
  copy.SetName(alias.empty() ? engine::Format("{0}+{1}+{2}", owner.GetName(), prefab->GetName(), index)
                             : alias);
  // The layer comes from the object the copy is attached to, which for a child may differ from the
  // loader's own.
  if (syncLayer) CommonExtern::SetLayerIncludeChildren(copy, owner.GetLayer());
  AttachToParent(copy.GetTransform(), parent, scaleMode);
}

void AvatarCameraDynamicLoader::Describe(engine::TypeBuilder<AvatarCameraDynamicLoader>& type) {
  type.Base<GameObjectDynamicLoader>();
  type.Fields<&AvatarCameraDynamicLoader::cameraDepth>();
}

void AvatarCameraDynamicLoader::Load() {
  // The base must attach the copy first, as the camera is searched for below this object. A
  // repeated call adds no copy but applies `cameraDepth` again.
  GameObjectDynamicLoader::Load();
  if (auto* const camera = GetSceneObject().GetComponentInChildren<engine::Camera>()) {
    camera->settings.depth = static_cast<float>(cameraDepth);
  }
}

// ---- Ornaments

void SimpleOrnamentLoader::OrnamentInfo::Describe(engine::TypeBuilder<OrnamentInfo>& type) {
  type.Fields<&OrnamentInfo::ornament, &OrnamentInfo::root>();
}

void SimpleOrnamentLoader::Describe(engine::TypeBuilder<SimpleOrnamentLoader>& type) {
  engine::Registry::Add<OrnamentInfo>();
  type.Base<Component>().Fields<&SimpleOrnamentLoader::ornaments>();
}

void SimpleOrnamentLoader::OnCreated() {
  for (const OrnamentInfo& info : ornaments) LoadOrnament(info);
}

void SimpleOrnamentLoader::LoadOrnament(const OrnamentInfo& info) {
  if (!info.ornament) return;
  engine::SceneObject& copy = engine::CopyTree(*info.ornament);
  AttachToParent(copy.GetTransform(), info.root ? *info.root : GetTransform(),
                 core::AttachScaleMode::Identify);
  auto* const character = GetComponent<Character>();
  // The character is looked up on the loader's own object, even if the ornament hangs elsewhere.
  // It is told only of ornaments that bring a renderer.
  if (character && copy.GetComponentInChildren<engine::Renderer>()) character->OnRendererUpdated();
}

// ---- Effects on the camera

void CameraFXLoader::Describe(engine::TypeBuilder<CameraFXLoader>& type) {
  using Self = CameraFXLoader;
  type.Base<Component>().Fields<&Self::fxObject, &Self::localPosition, &Self::localRotation>();
}

void CameraFXLoader::OnFrame() {
  // `root_` also marks the work as done: while it is set, no further effect is created.
  if (root_ || !fxObject) return;
  engine::Transform* const camera = MainCamera::current ? MainCamera::current->GetCamera() : nullptr;
  if (!camera) return;
  root_ = &engine::Service<engine::World>().CreateObject(fxObject->GetName() + "_Root").GetTransform();
  AttachToParent(engine::Instantiate(*fxObject).GetTransform(), *root_, core::AttachScaleMode::Identify);
  // The effect hangs below a root of its own, so the offset can change without touching the copy.
  // It is applied after attaching, as it is relative to the camera.
  AttachToParent(*root_, *camera, core::AttachScaleMode::Identify);
  UpdateFXRoot();
}

void CameraFXLoader::UpdateFXRoot() {
  // Calling this before the effect exists is harmless: `OnFrame` applies the current values when
  // it creates the root.
  if (!root_) return;
  root_->SetLocalPosition(localPosition);
  root_->SetLocalEulerAngles(localRotation);
}

}  // namespace battle
