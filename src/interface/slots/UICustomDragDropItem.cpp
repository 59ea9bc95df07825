#include "interface/slots/UICustomDragDropItem.h"

void UICustomDragDropItem::Describe(engine::TypeBuilder<UICustomDragDropItem>& type) {
  using Self = UICustomDragDropItem;
  type.Name("UICustomDragDropItem").Base<DragDropItem>().Field("isSlot", &Self::isSlot);
  type.Property("isSlot", &Self::isSlot).Property("itemData", &Self::GetItemData);
  type.Property("onItemDataUpdated", &Self::onItemDataUpdated);
  type.Method("SetItemData", &Self::SetItemData).Method("SetInteractable", &Self::SetInteractable);
}

void UICustomDragDropItem::SetItemData(const engine::Value& data) {
  itemData = data;
  if (const auto updated = onItemDataUpdated) updated(itemData);
}

void UICustomDragDropItem::OnReleased(engine::SceneObject* surface) {
  const engine::Ref slot = surface ? surface->GetComponent<UICustomDragDropItem>() : nullptr;
  if (cloneOnDrag && origin && slot && slot->isSlot) {
    const engine::Value old = slot->itemData;
    slot->SetItemData(engine::Value(origin->itemData));
    if (origin && origin->isSlot) origin->SetItemData(old);
  }
  DragDropItem::OnReleased(surface);
}
