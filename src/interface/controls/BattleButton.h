// A battle button: sends one key while pressed, and shows the cooldown of its action.
#pragma once

#include "battle/data/SkillInitiativeData.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "interface/controls/KeyPress.h"

namespace interface {

class BattleButton {
 public:
  // `panel` owns the listener for presses: the listener ends when `panel` is destroyed.
  BattleButton(engine::Component& panel, engine::SceneObject* object, battle::BattleKeyType key)
      : obj(object), battleKey(key), panel_(panel), press_(key) {}
  virtual ~BattleButton() = default;

  void Setup(battle::Player* player);
  void Update();
  // Releases the key if it is held: a hidden button doesn't learn that the finger was lifted.
  void OnHidden() { press_.Cancel(); }

  virtual void OnWeaponChanged(int32_t /*slot*/) {}
  virtual void OnCastSkill(int32_t /*skillID*/) {}
  bool IsCastable() const { return true; }
  // Returns whether the button can be pressed, that is, shows no cooldown.
  bool IsAvailable() const;

  engine::Ref<engine::SceneObject> obj;
  const battle::BattleKeyType battleKey;
  float cdTime = 0;  // remaining cooldown in seconds

 protected:
  virtual void OnSetup();
  virtual void OnUpdate() { UpdateReleaseMask(); }
  void OnButtonPressed(bool pressed);
  // Remaining part of the cooldown: 1 at its start, 0 when it is over.
  virtual float GetReleaseMaskValue() const { return 0; }
  void UpdateReleaseMask();

  engine::Ref<battle::Player> targetPlayer;

 private:
  engine::Component& panel_;
  engine::Ref<engine::ui::Sprite> releaseMask_;
  engine::Ref<engine::SceneObject> skillReadyFx_;
  engine::Ref<engine::ui::Label> cdText_;
  KeyPress press_;
};

// A button that casts one of the player's skills.
class SkillButton final : public BattleButton {
 public:
  SkillButton(engine::Component& panel, engine::SceneObject* object, battle::BattleKeyType key, int32_t index)
      : BattleButton(panel, object, key), skillIndex_(index) {}
  void OnCastSkill(int32_t skillID) override;

 protected:
  void OnSetup() override;
  void OnUpdate() override;
  float GetReleaseMaskValue() const override;

 private:
  const int32_t skillIndex_;
  battle::SkillInitiativeData skillData_;
  battle::SkillInitiativeData runSkillData_;
};

}  // namespace interface
