/*
 * Hands a skill from a dragged icon to a slot, and lets an icon be dragged only while it is
 * unlocked. On release, the drag item looks up the UISkillItem beside it and passes it to the
 * slot's SetSkillItem, which stores the ID and calls onSetItem. Changes of the lock go through
 * ShowLocked.
 */
#include "interface/slots/UISkillItem.h"

#include "engine/ui/Sprite.h"

namespace interface {

using engine::ui::Sprite;

void UISkillDragDropItem::Describe(engine::TypeBuilder<UISkillDragDropItem>& type) {
  type.Base<DragDropItem>();
}

void UISkillDragDropItem::OnReleased(engine::SceneObject* surface) {
  auto* const item = GetComponent<UISkillItem>();
  auto* const slot = surface ? surface->GetComponent<UISkillSlotItem>() : nullptr;
  if (cloneOnDrag && item && slot) slot->SetSkillItem(item);
  DragDropItem::OnReleased(surface);
}

void UISkillItem::Describe(engine::TypeBuilder<UISkillItem>& type) {
  using Self = UISkillItem;
  type.Base<engine::Component>();
  type.Fields<&Self::skillID, &Self::lockObject>();
  type.Properties<&Self::skillID, &Self::lockObject>();
  type.Property("locked", &Self::IsLocked, &Self::SetLocked).Methods<&Self::SetSprite>();
}

void UISkillItem::OnCreated() {
  const engine::Transform* const parent = GetTransform().GetParent();
  if (!lockObject && parent) lockObject = parent->Find("Lock");
  dragDropItem_ = GetComponent<UISkillDragDropItem>();
  // locked_ starts as true, so an item that nobody has set is unlocked here. A choice made earlier
  // through SetLocked stays.
  if (!isSet_) locked_ = false;
  ShowLocked();
}

void UISkillItem::SetLocked(bool locked) {
  // Note the choice even if the value doesn't change. Otherwise SetLocked(true) on a new item
  // would be undone by OnCreated.
  isSet_ = true;
  if (locked_ == locked) return;
  locked_ = locked;
  ShowLocked();
}

void UISkillItem::ShowLocked() {
  if (dragDropItem_) dragDropItem_->SetEnabled(!locked_);
  if (lockObject) lockObject->GetSceneObject().SetActive(locked_);
}

void UISkillItem::SetSprite(const std::string& spriteName) {
  if (auto* const sprite = GetComponent<Sprite>()) sprite->SetSpriteName(spriteName);
}

void UISkillSlotItem::Describe(engine::TypeBuilder<UISkillSlotItem>& type) {
  using Self = UISkillSlotItem;
  type.Base<engine::Component>();
  type.Property("skillID", &Self::GetSkillID).Properties<&Self::onSetItem>();
  type.Methods<&Self::SetSkillItem, &Self::SetSkillItemObject>();
}

void UISkillSlotItem::SetSkillItem(UISkillItem* item) {
  skillID_ = item ? item->skillID : 0;
  if (item) {
    if (const auto set = onSetItem) set(item);
    return;
  }
  // Only emptying clears the sprites. For an item, showing it is left to onSetItem.
  for (Sprite* sprite : GetSceneObject().GetComponentsInChildren<Sprite>(true)) sprite->SetSpriteName({});
}

void UISkillSlotItem::SetSkillItemObject(const engine::Transform* skill) {
  SetSkillItem(skill ? skill->GetSceneObject().GetComponentInChildren<UISkillItem>(true) : nullptr);
}

}  // namespace interface
