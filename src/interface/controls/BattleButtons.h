// The panel that contains the battle buttons. While there is no panel, its static functions do nothing.
#pragma once

#include "interface/controls/BattleButton.h"

namespace interface {

class BattleButtons final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BattleButtons>& type);

  static inline engine::Ref<BattleButtons> instance;
  engine::Ref<engine::SceneObject> attack;

  static bool HasInstance() { return static_cast<bool>(instance); }
  // Only sets the value that `IsLocked` returns; the buttons still work.
  static void Lock(bool lock);
  static bool IsLocked() { return instance && instance->locked_; }
  static void OnSelfPlayerReady(battle::Player* player);
  static void OnSelfWeaponChange(int32_t slot);
  static void OnSelfPlayerCastSkill(int32_t skillID);
  static bool IsBattleButton(std::string_view name);
  static bool IsSkillCastable(battle::BattleKeyType type);
  static bool IsButtonAvailable(battle::BattleKeyType type);
  static void SetButtonsEnable(bool enabled);

  void Setup(battle::Player* targetPlayer);
  // Shows the button that changes between two weapons.
  void SetChangeWeaponEnable(bool enabled);

  void OnCreated() override;
  void OnFrame() override;
  // The match goes on while the program is paused, so held keys are released before.
  void OnPaused(bool paused) override {
    if (paused) OnDisabled();
  }
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  template <class F>
  static void ForEach(F&& call);

  std::vector<std::unique_ptr<BattleButton>> buttons_;
  bool initialized_ = false;
  bool locked_ = false;
};

}  // namespace interface
