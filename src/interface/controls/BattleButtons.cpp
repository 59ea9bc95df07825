/*
 * Owns the battle buttons and hands frames and battle events on to them. Callers use static
 * functions, which reach the buttons through `instance`: it is set when the panel is created and
 * cleared when it is destroyed. Frames and hiding have an effect on the buttons only after `Setup`
 * has run, which `OnSelfPlayerReady` calls.
 */
#include "interface/controls/BattleButtons.h"

#include "core/SceneOperations.h"

namespace interface {

void BattleButtons::Describe(engine::TypeBuilder<BattleButtons>& type) {
  type.Base<engine::Component>().Fields<&BattleButtons::attack>();
  type.StaticMethods<&HasInstance, &Lock, &IsLocked, &SetButtonsEnable, &OnSelfPlayerReady,
                     &OnSelfWeaponChange, &OnSelfPlayerCastSkill, &IsBattleButton, &IsSkillCastable,
                     &IsButtonAvailable>();
}

void BattleButtons::OnCreated() {
  instance = this;
  // The button must be in the list before `Setup` runs, as `Setup` gives the player only to
  // buttons that are there by then.
  buttons_.push_back(std::make_unique<SkillButton>(*this, attack.Get(), battle::BattleKeyType::Attack, 0));
}

void BattleButtons::OnDestroyed() {
  // Keep `instance` if the next scene's panel has already replaced this one.
  if (instance == this) instance = nullptr;
}

void BattleButtons::OnFrame() {
  if (!initialized_) return;
  for (const auto& button : buttons_) button->Update();
}

// Releases held keys: a hidden panel doesn't learn that fingers were lifted.
void BattleButtons::OnDisabled() {
  if (!initialized_) return;
  for (const auto& button : buttons_) button->OnHidden();
}

void BattleButtons::Setup(battle::Player* targetPlayer) {
  initialized_ = true;
  for (const auto& button : buttons_) button->Setup(targetPlayer);
}

void BattleButtons::SetChangeWeaponEnable(bool enabled) {
  if (auto* const button = CommonExtern::FindChild(&GetSceneObject(), "ChangeWeapon"))
    button->SetActive(enabled);
}

template <class F>
void BattleButtons::ForEach(F&& call) {
  // An event that arrives while there is no panel is dropped, not kept for the next panel.
  if (!instance) return;
  for (const auto& button : instance->buttons_) call(*button);
}

void BattleButtons::Lock(bool lock) {
  if (instance) instance->locked_ = lock;
}

void BattleButtons::OnSelfPlayerReady(battle::Player* player) {
  if (instance) instance->Setup(player);
}

void BattleButtons::OnSelfWeaponChange(int32_t slot) {
  ForEach([=](BattleButton& button) { button.OnWeaponChanged(slot); });
}

void BattleButtons::OnSelfPlayerCastSkill(int32_t skillID) {
  ForEach([=](BattleButton& button) { button.OnCastSkill(skillID); });
}

bool BattleButtons::IsBattleButton(std::string_view name) {
  // Stays false without a panel, because `ForEach` then makes no call. A button without an object
  // matches no name.
  bool found = false;
  ForEach([&](const BattleButton& button) { found |= button.obj && button.obj->GetName() == name; });
  return found;
}

bool BattleButtons::IsSkillCastable(battle::BattleKeyType type) {
  if (!instance) return false;
  const auto found =
      std::ranges::find_if(instance->buttons_, [=](const auto& b) { return b->battleKey == type; });
  // The first button with this key decides. A key that no button has isn't castable.
  return found != instance->buttons_.end() && (*found)->IsCastable();
}

bool BattleButtons::IsButtonAvailable(battle::BattleKeyType /*type*/) {
  return HasInstance();
}

void BattleButtons::SetButtonsEnable(bool enabled) {
  // Switches only the scene objects. The buttons stay in the list that `OnFrame` updates.
  ForEach([=](const BattleButton& button) {
    if (button.obj) button.obj->SetActive(enabled);
  });
}

}  // namespace interface
