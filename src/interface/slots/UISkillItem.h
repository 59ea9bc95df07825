// Skills that players drag into slots. Contains the skill's icon, the item that is dragged, and the slot.
#pragma once

#include "engine/ui/input/DragDropItem.h"

namespace interface {

// The item that is dragged, and gives its skill to the slot on which it is dropped.
class UISkillDragDropItem final : public engine::ui::DragDropItem {
 public:
  static void Describe(engine::TypeBuilder<UISkillDragDropItem>& type);
  UISkillDragDropItem() { cloneOnDrag = true; }

 protected:
  void OnReleased(engine::SceneObject* surface) override;
};

class UISkillItem final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UISkillItem>& type);
  int32_t skillID = 0;
  engine::Ref<engine::Transform> lockObject;  // shown while the skill is locked

  bool IsLocked() const { return locked_; }
  void SetLocked(bool locked);
  void SetSprite(const std::string& spriteName);
  void OnCreated() override;

 private:
  void ShowLocked();

  engine::Ref<UISkillDragDropItem> dragDropItem_;
  bool locked_ = true;
  bool isSet_ = false;  // scripts have chosen `locked_`, perhaps before the item was first shown
};

// A slot that holds a skill.
class UISkillSlotItem final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UISkillSlotItem>& type);
  using OnSetItemDelegate = engine::Delegate<void(UISkillItem*)>;
  OnSetItemDelegate onSetItem;

  int32_t GetSkillID() const { return skillID_; }
  // Puts a skill into the slot. Null empties the slot.
  void SetSkillItem(UISkillItem* item);
  void SetSkillItemObject(const engine::Transform* skill);

 private:
  int32_t skillID_ = 0;
};

}  // namespace interface
