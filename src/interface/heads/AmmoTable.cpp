/*
 * Switches between two tables, of which only one is visible. Ordinary weapons use the pieces of
 * `SliderTable`; weapons that recover round by round use a second table with one piece per round.
 * `UpdateRecover` draws the finished rounds and leaves the next one to `UpdateCharingSlider`,
 * which scripts or the battle may also call between updates. Both share `lastValue_`, the charge
 * of that next round.
 */
#include "interface/heads/AmmoTable.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/EquipData.h"
#include "battle/fighters/Weapon.h"
#include "core/SceneOperations.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/settings/UIGlobalSettings.h"

namespace interface {

using battle::Weapon;

namespace {

// Copies made in the constructor, so that weapons with up to 12 rounds need no new objects later.
constexpr size_t kRoundsMadeAhead = 12;

int32_t GetAmmoPerGrid() {
  const auto* const settings = UIGlobalSettings::Instance.Get();
  return settings ? settings->uiOptions.commonBattleUISetting.ammoValuePerGrid : 1;
}

}  // namespace

AmmoTable::AmmoTable(engine::SceneObject& go)
    : SliderTable(go, {"AmmoTable", "AmmoCtrl", "AmmoMaskCtrl", nullptr}, GetAmmoPerGrid()) {
  tableRecoverGO_ = CommonExtern::FindChild(&go, "AmmoRecoverTable");
  if (!tableRecoverGO_) return;
  uiRecoverTable_ = tableRecoverGO_->GetComponent<engine::ui::Table>();
  recoverTemplate_ = CommonExtern::FindChild(tableRecoverGO_.Get(), "AmmoRecoverCtrl");
  if (!recoverTemplate_) return;
  recoverTemplate_->SetActive(false);
  UseRound(kRoundsMadeAhead - 1);
}

// Needs `recoverTemplate_`. The reference is valid only until a higher index makes the list grow.
AmmoTable::Round& AmmoTable::UseRound(size_t index) {
  while (ctrlRecoverList_.size() <= index) ctrlRecoverList_.push_back({Copy(*recoverTemplate_)});
  return ctrlRecoverList_[index];
}

// Turns the round's sprite grey or coloured. Does nothing if it is so already, as the change loads an atlas.
void AmmoTable::Round::SetGray(bool gray) {
  if (std::exchange(isGray, gray) != gray && VTPackSystem::ResourceManager::isValid())
    UILuaHelper::SetSpriteGray(sprite.Get(), gray);
}

void AmmoTable::Update() {
  const Weapon* const weapon = player ? player->weapon.Get() : nullptr;
  if (!weapon || weapon->hasInfiniteAmmo || !weapon->weaponData) return;
  // Replaces the value from the global settings, which only served for the constructor.
  valuePerGrid = weapon->weaponData->ammoPerFloatingGrid;
  const bool recovering = weapon->IsImmediatelyRecovering();
  if (tableRecoverGO_) tableRecoverGO_->SetActive(recovering);
  if (GetTable()) GetTable()->SetActive(!recovering);
  if (recovering) {
    UpdateRecover(*weapon);
  } else {
    SliderTable::Update(weapon->ammo, weapon->maxAmmo);
  }
}

void AmmoTable::UpdateRecover(const Weapon& weapon) {
  if (!recoverTemplate_) return;
  // The limit keeps a huge amount from a script from creating thousands of objects.
  const auto all = static_cast<size_t>(std::clamp(weapon.maxAmmo, 0, heads::kMostMarks));
  const auto left = static_cast<size_t>(std::max(weapon.ammo, 0));
  // With 6 rounds at most and 2 left, pieces 0 and 1 are full and 2 to 5 are empty at first; piece
  // 2 then gets its charge below.
  for (size_t i = 0; i < all; ++i) {
    Round& round = UseRound(i);
    round.object->SetActive(true);
    // The next round keeps its colour here, as turning it coloured and grey again would load an
    // atlas twice per update.
    if (i != left) round.SetGray(false);
    round.Show(i < left ? std::optional(1.0f) : std::nullopt);
  }
  for (size_t i = all; i < ctrlRecoverList_.size(); ++i) ctrlRecoverList_[i].object->SetActive(false);
  // Restores the remembered charge, which the loop has just cleared.
  UpdateCharingSlider(-1);
  Reposition(uiRecoverTable_.Get(), later_);
}

void AmmoTable::UpdateCharingSlider(float value) {
  const Weapon* const weapon = player ? player->weapon.Get() : nullptr;
  if (!weapon) return;
  const float charge = value < 0 ? lastValue_ : value;
  // A complete round is still shown with its full charge in this call, but the following round
  // starts from 0.
  lastValue_ = charge >= 1 ? 0 : charge;
  // A full weapon has no next round to charge.
  if (weapon->ammo < 0 || weapon->ammo >= weapon->maxAmmo ||
      static_cast<size_t>(weapon->ammo) >= ctrlRecoverList_.size())
    return;
  Round& next = ctrlRecoverList_[static_cast<size_t>(weapon->ammo)];
  next.object->SetActive(true);
  next.Show(charge);
  next.SetGray(charge <= 0.99f);
}

}  // namespace interface
