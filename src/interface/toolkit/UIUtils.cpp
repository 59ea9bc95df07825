/*
 * Finds interface objects by name, picks cameras for layers, and converts positions between what
 * two cameras see. Both searches walk through LoadedRoots and return the first match. The position
 * functions get their cameras from GetCamera, which remembers one for each layer it was asked
 * about. The remaining functions are short helpers for layouts, tweens and texts.
 */
#include "interface/toolkit/UIUtils.h"

#include "battle/data/GameLayer.h"
#include "core/UtilExTools.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/Root.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/Table.h"
#include "engine/ui/tween/Tweener.h"
#include "interface/heads/CharacterHeadInfo.h"
#include "launcher/files/ResourceUtil.h"
#include "script_slots/LuaFunctionHelper.h"
#include "view/ScenePath.h"

namespace interface {

using engine::Camera;
using engine::SceneObject;
using engine::Vector3;

namespace {

// Once GetLoadedUIObjects is set, only its table counts: if that is empty or missing, the result
// is empty and the world isn't searched.
std::vector<SceneObject*> LoadedRoots() {
  std::vector<SceneObject*> roots;
  if (script_slots::LuaFunctionHelper::GetLoadedUIObjects) {
    const engine::ScriptTable table =
        script_slots::LuaFunctionHelper::TableOf(script_slots::LuaFunctionHelper::GetLoadedUIObjects());
    const int64_t count = table ? table->Length() : 0;
    // Script tables count from 1, so the last index equals the length. Entries without a
    // SceneObject are skipped.
    for (int64_t i = 1; i <= count; ++i) {
      if (auto* const root = table->Get(i).Find<SceneObject>()) roots.push_back(root);
    }
    return roots;
  }
  for (const auto* root : engine::Service<engine::World>().FindComponents<engine::ui::Root>(true))
    roots.push_back(&root->GetSceneObject());
  return roots;
}

// Only the object's name loses its clone postfix, so callers must pass the name without one.
bool IsRootNamed(const SceneObject& object, std::string_view name, bool ignoreInactive) {
  if (ignoreInactive && !object.IsActiveSelf()) return false;
  return UtilEx::RemoveClonePostfix(object.GetName()) == name;
}

SceneObject* LogMissing(std::string_view what, bool log) {
  if (log) engine::Log::Error("[UI] Cannot find ui: {0}", what);
  return nullptr;
}

}  // namespace

void UIUtils::Describe(engine::TypeBuilder<UIUtils>& type) {
  type.StaticMethods<&FindRootUI, &FindUIObject, &ClearCaches, &HumanReadableSize>();
}

// An empty name is a miss here, whereas FindUIObject takes an empty root to mean all roots.
SceneObject* UIUtils::FindRootUI(std::string_view root, bool ignoreInactive, bool logErrorOnMiss) {
  if (!root.empty()) {
    for (SceneObject* object : LoadedRoots()) {
      if (IsRootNamed(*object, root, ignoreInactive)) return object;
    }
  }
  return LogMissing(root, logErrorOnMiss);
}

SceneObject* UIUtils::FindUIObject(std::string_view root, std::string_view path, bool ignoreInactive,
                                   bool logErrorOnMiss) {
  if (path.empty()) return nullptr;
  for (const SceneObject* object : LoadedRoots()) {
    const bool any = root.empty() && (!ignoreInactive || object->IsActiveSelf());
    if (!any && !IsRootNamed(*object, root, ignoreInactive)) continue;
    // A root without this path doesn't end the search, since a later root may match too.
    // ignoreInactive concerns the root alone; the object found below it may be inactive.
    if (const auto* found = object->GetTransform().Find(path)) return &found->GetSceneObject();
  }
  return LogMissing(path, logErrorOnMiss);
}

std::string UIUtils::GetFullPath(const SceneObject& go, int32_t limitedLayers) {
  return battle::GetScenePath(go, limitedLayers);
}

CharacterHeadInfo* UIUtils::GetLoadedCharacterHeadInfo(const SceneObject& object) {
  auto* const info = object.GetComponent<CharacterHeadInfo>();
  if (info) info->Load();
  return info;
}

Camera* UIUtils::GetCamera(const SceneObject& obj) {
  return GetCamera(obj.GetLayer());
}

Camera* UIUtils::GetCamera(int32_t layer) {
  // This is a reference into the map, so the assignment below also updates the cache. If no camera
  // is found, the entry stays empty and the next call searches again.
  auto& cached = cachedCameras[layer];
  // A camera that draws into a texture was found while the one for the screen was off.
  if (!cached || cached->settings.targetTexture) cached = Camera::FindForLayer(layer);
  return cached.Get();
}

bool UIUtils::IsUILayer(int32_t layer) {
  return layer == battle::GameLayer::ID::UI();
}

Vector3 UIUtils::CalcPosAtSameCameraSpace(const engine::Transform& target,
                                          const engine::Transform& reference) {
  const SceneObject &seen = target.GetSceneObject(), &wanted = reference.GetSceneObject();
  if (seen.GetLayer() == wanted.GetLayer()) return target.GetPosition();
  const Camera *const from = GetCamera(seen), *const to = GetCamera(wanted);
  // Without two different cameras there is nothing to convert, and the position is returned
  // unchanged.
  if (from == to || !from || !to) return target.GetPosition();
  return to->ScreenToWorldPoint(from->WorldToScreenPoint(target.GetPosition()));
}

bool UIUtils::TryGetFXPos(const SceneObject& fxObj, const Plane& fxPlane, const SceneObject& uiObj,
                          Vector3& pos) {
  return TryGetFXPos(fxObj, fxPlane, uiObj.GetTransform().GetPosition(), uiObj.GetLayer(), pos);
}

bool UIUtils::TryGetFXPos(const SceneObject& fxObj, const Plane& fxPlane, Vector3 seen, int32_t uiLayer,
                          Vector3& pos) {
  // Two objects on the interface's layer share a camera, so the widget's position is used as it is
  // and the plane plays no part.
  if (IsUILayer(fxObj.GetLayer()) && IsUILayer(uiLayer)) {
    pos = seen;
    return true;
  }
  // From here on, a failure leaves pos at zero, so callers must check the result before using it,
  // as PlaceEffect does.
  pos = {};
  const Camera *const fxCamera = GetCamera(fxObj), *const uiCamera = GetCamera(uiLayer);
  if (!fxCamera || !uiCamera) return false;
  const Vector3 screen = uiCamera->WorldToScreenPoint(seen);
  const auto met = fxPlane.Meet(fxCamera->ScreenPointToRay({screen.x, screen.y}));
  if (met) pos = *met;
  return met.has_value();
}

engine::ui::Layout* UIUtils::GetLayout(const SceneObject& uiObj) {
  // If an object has both a Table and a Grid, the Table wins.
  if (auto* const table = uiObj.GetComponent<engine::ui::Table>()) return table;
  return uiObj.GetComponent<engine::ui::Grid>();
}

bool UIUtils::Reposition(const SceneObject& uiObj, const engine::Delegate<void()>& onReposition,
                         bool immediately) {
  engine::ui::Layout* const layout = GetLayout(uiObj);
  if (!layout) return false;
  // Set this before the layout runs, or an immediate Reposition would still use the old delegate.
  // An empty onReposition removes the earlier one.
  layout->onReposition = onReposition;
  immediately ? layout->Reposition() : layout->RepositionLater();
  return true;
}

void UIUtils::ReplayTween(const SceneObject& uiObj) {
  for (auto* tween : uiObj.GetComponentsInChildren<engine::ui::Tweener>()) {
    // Go back to the start first, so that a tween that has already run plays in full again.
    tween->ResetToBeginning();
    tween->PlayForward();
  }
}

std::string UIUtils::HumanReadableSize(double size) {
  return VTPackSystem::ResourceUtil::HumanReadableFilesize(size);
}

}  // namespace interface
