// Script functions for the layout of widgets, searches among them and data attached to them.
#include "battle/fighters/SceneParts.h"
#include "core/SceneOperations.h"
#include "engine/World.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/layout/ScrollView.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/toolkit/UIUtils.h"
#include "interface/widgets/Markers.h"
#include "view/sound/RoomSounds.h"

namespace interface {

using engine::SceneObject;
using engine::Transform;
using engine::ui::Panel;
using engine::ui::ScrollView;
using engine::ui::Widget;
using scripts::Action;
using scripts::On;

namespace {

// Returns `place` as a fraction of `length`, from 0 to 1. A fraction closer than `threshold` to 0 or 1 is
// rounded to it.
float Snap(float place, float length, float threshold) {
  if (length <= 0) return 0;
  const float part = (place + length * 0.5f) / length;
  if (part - threshold <= 0) return 0;
  return part + threshold >= 1 ? 1 : part;
}

void EnsureVisibleInScrollView(Transform* svObj, Transform* sizeObj, Transform* targetObj, float threshold) {
  auto* const view = On<ScrollView>(svObj);
  const auto* const area = On<Widget>(sizeObj);
  if (!view || !area || !targetObj) return;
  const engine::Vector3 place = sizeObj->GetWorldToLocal().Point(targetObj->GetPosition());
  const float across =
      view->CanMoveHorizontally() ? Snap(place.x, static_cast<float>(area->GetWidth()), threshold) : 0;
  // Scroll views measure downwards from the top, but y points up: change the sign.
  const float down =
      view->CanMoveVertically() ? Snap(-place.y, static_cast<float>(area->GetHeight()), threshold) : 0;
  view->SetDragAmount(across, down, false);
}

Transform* MoveToEnd(Transform* child) {
  Transform* const parent = child ? child->GetParent() : nullptr;
  if (!parent) return child;
  // Move the child to another parent and back: this puts it at the end. The other parent is a new object in
  // the same list. Below an active object elsewhere, the children of a hidden list would be enabled.
  SceneObject& shelf = engine::Service<engine::World>().CreateObject("Shelf", parent);
  child->SetParent(&shelf.GetTransform(), false);
  child->SetParent(parent, false);
  engine::Service<engine::World>().Destroy(shelf);
  return child;
}

Transform* MoveFirstActiveChildToEnd(Transform* go) {
  if (!go || go->GetChildCount() == 0) return nullptr;
  const auto children = go->GetChildren();
  const auto first =
      std::ranges::find_if(children, [](auto* child) { return child->GetSceneObject().IsActiveSelf(); });
  return MoveToEnd(first == children.end() ? children.back() : *first);
}

using Found = engine::Delegate<void(Transform*)>;

void GetChildrenByNamePrefix(Transform* root, const std::string& prefix, const Found& callback) {
  if (!root || prefix.empty() || !callback || !root->GetSceneObject().IsActiveInHierarchy()) return;
  if (root->GetSceneObject().GetName().starts_with(prefix)) return callback(root);
  // Copy the list of children, as the script may move them.
  std::vector<engine::Ref<Transform>> children;
  for (Transform* const child : root->GetChildren()) children.emplace_back(child);
  for (const auto& child : children) GetChildrenByNamePrefix(child.Get(), prefix, callback);
}

void DescribeNotes(engine::TypeBuilder<UILuaHelper>& type) {
  type.StaticMethod("AttachExtraInfo", [](Transform* trans, engine::Value info) {
    if (trans) trans->GetSceneObject().GetOrAddComponent<battle::ExtraInfo>().info = std::move(info);
  });
  type.StaticMethod("GetExtraInfo", [](Transform* trans) {
    const auto* const extra = On<battle::ExtraInfo>(trans);
    return extra ? extra->info : engine::Value();
  });
  type.StaticMethod("AddButtonSoundSafe", [](Transform* tr) {
    if (tr && !On<engine::ui::Button>(tr)) tr->GetSceneObject().GetOrAddComponent<battle::ButtonSound>();
  });
  type.StaticMethod("AddTabComponentSafe", [](Transform* tr) {
    if (tr) tr->GetSceneObject().GetOrAddComponent<Tab>();
  });
}

}  // namespace

int32_t UILuaHelper::GetMaxDepthInChildren(const Transform* root) {
  int32_t deepest = 0;
  if (!root) return deepest;
  for (const auto* widget : root->GetSceneObject().GetComponentsInChildren<Widget>())
    deepest = std::max(deepest, widget->GetDepth());
  return deepest;
}

void UILuaHelper::DescribeLayout(Builder& type) {
  type.StaticMethod("Reposition", [](SceneObject* uiObj, Action onReposition) {
    if (uiObj) UIUtils::Reposition(*uiObj, onReposition, false);
  });
  type.StaticMethod("RepositionImmediately", [](SceneObject* uiObj, Action onReposition) {
    if (uiObj) UIUtils::Reposition(*uiObj, onReposition, true);
  });
  type.StaticMethod("FullAnchorToOwnerPanel", [](Transform*) {});
  type.StaticMethod("SetAnchor", [](Transform* self, Transform* target, int32_t left, int32_t bottom,
                                    int32_t right, int32_t top) {
    if (auto* const widget = On<Widget>(self)) widget->SetAnchor(target, left, bottom, right, top);
  });
  type.StaticMethod("SetPanelClipHeight", [](Transform* go, float height) {
    auto* const panel = On<Panel>(go);
    if (!panel) return;
    engine::Vector4 region = panel->GetBaseClipRegion();
    region.w = height;
    panel->SetBaseClipRegion(region);
  });
  type.StaticMethod("GetParentScrollView", [](Transform* go) {
    return go ? go->GetSceneObject().GetComponentInParent<ScrollView>(true) : nullptr;
  });
  type.StaticMethods<&GetMaxDepthInChildren, &EnsureVisibleInScrollView>();
  type.StaticMethod("MoveObjectAsLastChild", &MoveToEnd);
  type.StaticMethods<&MoveFirstActiveChildToEnd, &GetChildrenByNamePrefix>();
  DescribeNotes(type);
}

}  // namespace interface
