// Script functions for effects over the interface and textures on renderers.
#include "VTPackSystem/ResourceManager.h"
#include "engine/Instantiate.h"
#include "engine/scene/rendering/Renderer.h"
#include "engine/ui/AddChild.h"
#include "engine/ui/Picture.h"
#include "interface/lobby/CreatureLandUI.h"
#include "interface/materials/CharactorImageMask.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/toolkit/CombatTextRoot.h"
#include "interface/toolkit/UIUtils.h"

namespace interface {

using engine::Renderer;
using engine::SceneObject;
using engine::Texture;
using engine::Transform;
using scripts::Action;
using scripts::On;

namespace {

using Arrived = engine::Delegate<void(SceneObject*)>;

// A null `pos` is passed on as a null object. The callback gets the instance of the effect that
// was played.
void PlayUIFX(const std::string& fxName, int32_t depth, Transform* pos, bool follow, const Arrived& cb) {
  UIUtils::PlayUIFX(fxName, depth, pos ? &pos->GetSceneObject() : nullptr, follow,
                    [cb](const battle::PlayedFX& played) {
                      if (cb) cb(played.instance.Get());
                    });
}

// Loads the prefab of an effect and gives the callback a new instance of it, not the prefab
// itself. If loading yields nothing, the callback still runs, with null, so a waiting script can
// go on.
void LoadFX(const std::string& fxName, const Arrived& callback) {
  VTPackSystem::ResourceManager::Instance->LoadEffect(fxName, [callback](SceneObject* prefab) {
    SceneObject* const instance = prefab ? &engine::Instantiate(*prefab) : nullptr;
    if (callback) callback(instance);
  });
}

// Puts a copy of the prefab below the root of the combat texts and returns the transform of the
// copy. The result is null if the prefab or that root is missing.
Transform* AddHUDChild(Transform* prefab) {
  SceneObject* const root = CombatTextRoot::go.Get();
  if (!prefab || !root) return nullptr;
  return &engine::ui::AddChild(root->GetTransform(), prefab->GetSceneObject()).GetTransform();
}

void SetShaderTexture(Transform* tr, const std::string& propName, Texture* texture) {
  auto* const renderer = On<Renderer>(tr);
  // The value is held but not read. As a local variable it lives until the function ends, so the
  // material is fetched and changed before it is destroyed. Keep this line ahead of GetMaterial.
  const auto uncovered = renderer ? battle::RendererHolder::Uncover(tr->GetSceneObject()) : nullptr;
  engine::Material* const material = renderer ? renderer->GetMaterial() : nullptr;
  if (material) material->SetTexture(propName, texture);
}

// Takes the main texture of the Picture on a loaded interface object and sets it on the renderer.
// `cb` is called on each path, also if there is no renderer or the resource has no picture, so it
// tells that the work has ended, not that it succeeded.
void LoadShaderTexture(Transform* tr, const std::string& propName, const std::string& resName,
                       const Action& cb) {
  if (!On<Renderer>(tr)) return scripts::Call(cb);
  VTPackSystem::ResourceManager::Instance->LoadUITexture(
      resName, [shown = engine::Ref(tr), propName, cb](SceneObject* loaded) {
        const auto* const picture = loaded ? loaded->GetComponent<engine::ui::Picture>() : nullptr;
        // The transform may be gone when the resource arrives. SetShaderTexture accepts null and
        // then does nothing.
        if (picture) SetShaderTexture(shown.Get(), propName, picture->GetMainTexture());
        scripts::Call(cb);
      });
}

void GetCreatureTipUIRoot(int32_t treeID, int32_t creatureID, const CreatureLandUI::Found& cb) {
  if (const auto* const land = CreatureLandUI::Instance.Get())
    return land->GetTipUIRoot(treeID, creatureID, cb);
  // Without a land the callback gets null at once, so the script isn't left waiting.
  if (cb) cb(nullptr);
}

}  // namespace

void UILuaHelper::DescribeEffects(Builder& type) {
  // The short form for scripts: depth 1, no following and no callback.
  type.StaticMethod("PlayUIFX",
                    [](std::string fxName, Transform* pos) { PlayUIFX(fxName, 1, pos, false, {}); });
  type.StaticMethods<&PlayUIFX>();
  type.StaticMethod("StopUIFX", [](SceneObject* instance) { UIUtils::StopUIFX(instance); });
  type.StaticMethods<&LoadFX, &AddHUDChild>();
  type.StaticMethod("SetCharacterTexture", [](Transform* tr, Texture* texture) {
    if (auto* const mask = On<CharactorImageMask>(tr)) mask->SetCharactorTex(texture);
  });
  type.StaticMethods<&GetCreatureTipUIRoot, &SetShaderTexture>();
  // Shares its name with the function registered above. That one takes a texture that is already
  // there, this one the name of a resource and a callback.
  type.StaticMethod("SetShaderTexture", &LoadShaderTexture);
}

}  // namespace interface
