#include "interface/slots/UISkillItem.h"

#include "engine/ui/Sprite.h"

using engine::ui::Sprite;

void UISkillDragDropItem::Describe(engine::TypeBuilder<UISkillDragDropItem>& type) {
  type.Name("UISkillDragDropItem").Base<DragDropItem>();
}

void UISkillDragDropItem::OnReleased(engine::SceneObject* surface) {
  auto* const item = GetComponent<UISkillItem>();
  auto* const slot = surface ? surface->GetComponent<UISkillSlotItem>() : nullptr;
  if (cloneOnDrag && item && slot) slot->SetSkillItem(item);
  DragDropItem::OnReleased(surface);
}

void UISkillItem::Describe(engine::TypeBuilder<UISkillItem>& type) {
  using Self = UISkillItem;
  type.Name("UISkillItem").Base<engine::Component>();
  type.Field("skillID", &Self::skillID).Field("lockObject", &Self::lockObject);
  type.Property("skillID", &Self::skillID).Property("lockObject", &Self::lockObject);
  type.Property("locked", &Self::IsLocked, &Self::SetLocked).Method("SetSprite", &Self::SetSprite);
}

void UISkillItem::OnCreated() {
  const engine::Transform* const parent = GetTransform().GetParent();
  if (!lockObject && parent) lockObject = parent->Find("Lock");
  dragDropItem = GetComponent<UISkillDragDropItem>();
  SetLocked(false);
}

void UISkillItem::SetLocked(bool locked) {
  if (_locked == locked) return;
  _locked = locked;
  if (dragDropItem) dragDropItem->SetEnabled(!locked);
  if (lockObject) lockObject->GetSceneObject().SetActive(locked);
}

void UISkillItem::SetSprite(const std::string& spriteName) {
  if (auto* const sprite = GetComponent<Sprite>()) sprite->SetSpriteName(spriteName);
}

void UISkillSlotItem::Describe(engine::TypeBuilder<UISkillSlotItem>& type) {
  using Self = UISkillSlotItem;
  type.Name("UISkillSlotItem").Base<engine::Component>();
  type.Property("skillID", &Self::GetSkillID).Property("onSetItem", &Self::onSetItem);
  type.Method("SetSkillItem", &Self::SetSkillItem).Method("SetSkillItemObject", &Self::SetSkillItemObject);
}

void UISkillSlotItem::SetSkillItem(UISkillItem* item) {
  skillID = item ? item->skillID : 0;
  if (item) {
    if (const auto set = onSetItem) set(item);
    return;
  }
  for (Sprite* sprite : GetSceneObject().GetComponentsInChildren<Sprite>(true)) sprite->SetSpriteName({});
}

void UISkillSlotItem::SetSkillItemObject(const engine::Transform* skill) {
  SetSkillItem(skill ? skill->GetSceneObject().GetComponentInChildren<UISkillItem>(true) : nullptr);
}
