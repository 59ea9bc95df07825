// An item with data of any kind, which the player drags into slots. If it comes from another slot, the two
// slots exchange their data. An item outside of slots keeps its data.
#pragma once

#include "engine/ui/input/DragDropItem.h"

namespace interface {

class UICustomDragDropItem final : public engine::ui::DragDropItem {
 public:
  static void Describe(engine::TypeBuilder<UICustomDragDropItem>& type);
  UICustomDragDropItem() { cloneOnDrag = true; }

  bool isSlot = false;
  engine::Delegate<void(engine::Value)> onItemDataUpdated;

  const engine::Value& GetItemData() const { return itemData_; }
  void SetItemData(const engine::Value& data);
  void SetInteractable(bool val) { interactable = val; }

 protected:
  void OnCloned(DragDropItem& original) override { origin_ = static_cast<UICustomDragDropItem*>(&original); }
  void OnReleased(engine::SceneObject* surface) override;

 private:
  engine::Value itemData_;
  engine::Ref<UICustomDragDropItem> origin_;  // a drag moves a copy: this is the item it was copied from
};

}  // namespace interface
