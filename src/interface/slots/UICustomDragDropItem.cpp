/*
 * Moves a value from the drag's source to the slot below, and the slot's old value back if the
 * source is itself a slot.
 */
#include "interface/slots/UICustomDragDropItem.h"

namespace interface {

void UICustomDragDropItem::Describe(engine::TypeBuilder<UICustomDragDropItem>& type) {
  using Self = UICustomDragDropItem;
  type.Base<DragDropItem>().Fields<&Self::isSlot>();
  type.Properties<&Self::isSlot>().Property("itemData", &Self::GetItemData);
  type.Properties<&Self::onItemDataUpdated>();
  type.Methods<&Self::SetItemData, &Self::SetInteractable>();
}

void UICustomDragDropItem::SetItemData(const engine::Value& data) {
  itemData_ = data;
  if (const auto updated = onItemDataUpdated) updated(itemData_);
}

void UICustomDragDropItem::OnReleased(engine::SceneObject* surface) {
  const engine::Ref slot = surface ? surface->GetComponent<UICustomDragDropItem>() : nullptr;
  if (cloneOnDrag && origin_ && slot && slot->isSlot) {
    // Copy this first, because the next call overwrites it.
    const engine::Value old = slot->itemData_;
    slot->SetItemData(engine::Value(origin_->itemData_));
    // Test origin_ again, because the callback in SetItemData may have destroyed the source.
    if (origin_ && origin_->isSlot) origin_->SetItemData(old);
  }
  DragDropItem::OnReleased(surface);
}

}  // namespace interface
