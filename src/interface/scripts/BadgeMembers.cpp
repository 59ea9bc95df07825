// Script functions for marks on widgets: locks on game functions that the player can't use yet, and badges
// that show how many news there are.
#include "core/SceneOperations.h"
#include "core/UtilExTools.h"
#include "engine/Instantiate.h"
#include "engine/base/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/settings/UIGlobalSettings.h"

namespace interface {

using engine::Log;
using engine::SceneObject;
using engine::Transform;
using engine::ui::Panel;
using engine::ui::Widget;
using scripts::On;

namespace {

// Returns the template `lockName` of a lock, an overlay on a control that the player can't use. Logs an error
// and returns null if designers haven't made one.
const Transform* FindLock(const std::string& lockName) {
  // The checks below run from the cause nearest the caller to the most specific one, so that the
  // log names the first thing to put right.
  const auto* const settings = UIGlobalSettings::Instance.Get();
  const SceneObject* const locks = settings ? settings->functionOptions.functionLockRoot.Get() : nullptr;
  if (lockName.empty()) {
    Log::Error("Cannot add function lock with empty lockName");
  } else if (!locks) {
    Log::Error("FunctionLockRoot is not been set in UIGlobalSettings");
  } else if (const Transform* const found = locks->GetTransform().Find(lockName)) {
    return found;
  } else {
    Log::Error("Cannot find function lock: {0}", lockName);
  }
  return nullptr;
}

// Draws the lock in front of the panel that contains `target`.
void RaiseLock(SceneObject& lock, const SceneObject& target) {
  const auto* const panel = target.GetComponentInParent<Panel>(true);
  if (!panel) Log::Error("Cannot find panel in any parent of : {0}", target.GetName());
  // Without a panel the lock takes the target's own layer and keeps the depth of its template.
  CommonExtern::SetLayerIncludeChildren(lock, panel ? panel->GetSceneObject().GetLayer() : target.GetLayer());
  auto* const own = lock.GetComponent<Panel>();
  if (panel && own) own->SetDepth(panel->GetDepth() + UILuaHelper::PlusDepth);
}

Transform* AddFunctionLock(Transform* target, const std::string& lockName) {
  if (!target) return nullptr;
  // A target has at most one lock from here: a second call returns the first lock, even if
  // `lockName` is different.
  if (Transform* const there = target->Find(UILuaHelper::FunctionLockName)) return there;
  const Transform* const prefab = FindLock(lockName);
  if (!prefab) return nullptr;
  SceneObject& lock = engine::Instantiate(prefab->GetSceneObject());
  // The check above finds the lock by this name. Under its template's name, each call would add
  // another one.
  lock.SetName(UILuaHelper::FunctionLockName);
  CommonExtern::AttachToParent(lock.GetTransform(), *target, core::AttachScaleMode::Identify);
  RaiseLock(lock, target->GetSceneObject());
  // The mask is optional. Anchored with four zero offsets, it covers the target exactly, and the
  // anchors are applied first so that the collider gets the final size.
  if (auto* const mask = On<Widget>(lock.GetTransform().Find("Mask"))) {
    mask->SetAnchor(target, 0, 0, 0, 0);
    mask->UpdateAnchors();
    if (mask->GetSceneObject().IsActiveInHierarchy()) mask->ResizeCollider();
  }
  return &lock.GetTransform();
}

// Places the badge at the upper right corner of `root`, above all its widgets. The badge's own widgets keep
// their order.
void PlaceReminder(const Transform& root, Transform& reminder, int32_t depthDiff, int32_t paddingX,
                   int32_t paddingY) {
  // If either object has no widget, the badge stays where its prefab puts it.
  const auto* const below = On<Widget>(&root);
  auto* const badge = On<Widget>(&reminder);
  if (!below || !badge) return;
  badge->SetPivot(Widget::Pivot::TopRight);
  const engine::Vector2 pivot = below->GetPivotOffset();
  // For a widget of 100 x 40 with its pivot in the middle and paddings of 2, the badge's corner
  // goes to x = 50 - 2 = 48 and y = 20 - 2 = 18.
  reminder.SetLocalPosition(
      {(1 - pivot.x) * static_cast<float>(below->GetWidth()) - static_cast<float>(paddingX),
       (1 - pivot.y) * static_cast<float>(below->GetHeight()) - static_cast<float>(paddingY), 0});
  // A `depthDiff` other than 0 counts from the depth of `root` itself and may be negative; 0 means
  // one above the highest depth found.
  const int32_t depth =
      depthDiff != 0 ? depthDiff + below->GetDepth() : UILuaHelper::GetMaxDepthInChildren(&root) + 1;
  // If the badge has depth 5 and its label 6, and the badge must go to 12, both move by 7, to 12
  // and 13.
  const int32_t shift = depth - badge->GetDepth();
  for (auto* const widget : reminder.GetSceneObject().GetComponentsInChildren<Widget>(true))
    widget->SetDepth(widget->GetDepth() + shift);
}

Transform* AddReminder(Transform& root, int32_t depthDiff, int32_t paddingX, int32_t paddingY) {
  const auto* const settings = UIGlobalSettings::Instance.Get();
  const SceneObject* const prefab = settings ? settings->uiOptions.reminderSetting.prefab.Get() : nullptr;
  if (!prefab) return nullptr;
  SceneObject& reminder = engine::Instantiate(*prefab);
  reminder.GetTransform().SetParent(&root, false);
  // EnableReminder looks for a child named "Reminder", so the prefab must have this name once the
  // postfix is gone. Otherwise each call that enables the badge would add another.
  reminder.SetName(UtilEx::RemoveClonePostfix(reminder.GetName()));
  PlaceReminder(root, reminder.GetTransform(), depthDiff, paddingX, paddingY);
  return &reminder.GetTransform();
}

void EnableReminder(Transform* root, bool enabled, int32_t depthDiff, int32_t paddingX, int32_t paddingY,
                    int32_t count) {
  if (!root) return;
  Transform* reminder = root->Find("Reminder");
  // The badge is made when it is first enabled. Depth and paddings count only then; later calls
  // don't move it.
  if (!reminder && enabled) reminder = AddReminder(*root, depthDiff, paddingX, paddingY);
  if (!reminder) return;
  // A disabled badge is hidden but kept, and is used again next time.
  reminder->GetSceneObject().SetActive(enabled);
  auto* const label = On<engine::ui::Label>(reminder->Find("Label"));
  // A count of 0 or less leaves the label's text as it was.
  if (enabled && label && count > 0) label->SetText(engine::ToText(int64_t{count}));
}

}  // namespace

void UILuaHelper::DescribeBadges(Builder& type) {
  type.StaticMethods<&AddFunctionLock>();
  // The short form for scripts: the badge goes above all widgets of `root` with paddings of 2, and
  // its text stays unchanged.
  type.StaticMethod("EnableReminder",
                    [](Transform* root, bool enabled) { EnableReminder(root, enabled, 0, 2, 2, 0); });
  type.StaticMethods<&EnableReminder>();
}

}  // namespace interface
