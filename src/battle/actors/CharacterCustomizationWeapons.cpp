// The part of `CharacterCustomization` for weapons, the scroll of a mount and the mount itself.
#include "battle/actors/CharacterCustomization.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/ports/LocalControls.h"
#include "collision/SimulatedPose.h"
#include "core/SceneOperations.h"
#include "core/ScriptTableAccess.h"
#include "engine/LifeRef.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

using CommonExtern::SafeCall;
using core::Messenger;

namespace {

// Null unless `player` is this device's own.
LocalControls* ControlsOf(const engine::Ref<Player>& player) {
  // The result can be null even for this device's own player, as `current` may be unset, so
  // callers test it before use.
  return player && player->isSelf() ? LocalControls::current : nullptr;
}

// Takes back the carried flag and the position lock that `SetPlayerPosInMount` put on the rider.
// The weapon isn't returned here: `LoadCharacterAIs` fills the empty hand once the player is no
// longer carried.
void LeaveSeat(Player& rider) {
  rider.IsCarried(false);
  rider.transform3D()->canSetPostion = true;
  // The rider still has the keys from before the ride. Sticks that are held press them again.
  rider.GetInputManager().ClearBattleKeys();
  // Only states of a weapon would lead out of the state "RideIdle".
  if (!rider.isDead) rider.ChangeToIdleState(false);
}

}  // namespace

void EquipObjInfo::Destroy() {
  for (auto* const part : {&main, &secondary}) {
    // The reference is cleared before the object is destroyed, so a second call finds nothing to
    // do. Names, template and component references in the record are left as they are.
    if (const auto object = std::exchange(*part, nullptr)) engine::Service<engine::World>().Destroy(*object);
  }
}

// ---- Weapons

void CharacterCustomization::ChangeWeapon(int32_t weaponID, int32_t slot, Callback done) {
  const WeaponData* const row = WeaponDataManager::GetWeaponData(weaponID);
  if (!row) {
    engine::Log::Error("Cannot find weaponData weaponID:{0}", weaponID);
    SafeCall(done);
    return;
  }
  // The same weapon in the same slot is reset in place instead of being built again, so neither
  // its objects nor its AI states are reloaded.
  if (Weapon* const held = GetWeapon(slot); held && held->weaponID == weaponID) {
    data.weapons[static_cast<size_t>(slot)].wanted = row->prefab;  // cancels a weapon that is still loading
    held->Reset();
    SafeCall(done);
    return;
  }
  ChangeWeapon(row->prefab, slot, weaponID, std::move(done));
}

void CharacterCustomization::ChangeWeapon(const std::string& resName, int32_t slot, int32_t weaponID,
                                          Callback done) {
  // Used on each way out of this method, even for a bad slot or a failed load. `OnWeaponLoaded`
  // has to run each time, because the second slot's completion is what ends a set-up in battle.
  const auto finish = [this, slot, done = std::move(done)] {
    OnWeaponLoaded(slot);
    SafeCall(done);
  };
  if (slot < 0 || slot >= static_cast<int32_t>(data.weapons.size())) return finish();
  WeaponInfo& info = data.weapons[static_cast<size_t>(slot)];
  info.wanted = resName;
  // Nothing needs loading, but the light is set again because the weapon's star level may have
  // changed.
  if (info.IsSame(resName, weaponID)) {
    SetupWeaponFlowLighting(info, slot);
    return finish();
  }
  LoadResource(resName, ResourceType::Equipment,
               [this, &info, slot, weaponID, resName, finish](engine::SceneObject* prefab) {
                 // If loading failed, the old weapon stays.
                 if (prefab && info.wanted == resName) {
                   // The first slot holds the player's current weapon, whose reload bar has to go
                   // before its object is destroyed.
                   if (slot == 0) HideRefill();
                   info.Destroy();
                   info.resName = resName;
                   info.prefab = prefab;
                   // Attached to the previous weapon's root for now. Which root the new weapon
                   // wants is known only from its component, so `EquipWeapon` moves it afterwards.
                   info.main = NewCharacterPart(*prefab, curMainWeaponRoot.Get());
                   EquipWeapon(info, slot, weaponID);
                   ShowHeld();
                 }
                 finish();
               });
}

void CharacterCustomization::EquipWeapon(WeaponInfo& info, int32_t slot, int32_t weaponID) {
  info.weapon = info.main->GetComponent<Weapon>();
  // The object stays in the slot without a `Weapon`, so `GetWeapon` gives null for it and the
  // player's hand isn't changed.
  if (!info.weapon) {
    engine::Log::Error("Component [{0}] is required for [{1}]", "Weapon", info.resName);
    return;
  }
  Weapon& weapon = *info.weapon;
  const std::array roots = {mainWeaponRoot, mainWeaponRoot2, mainWeaponRoot3};
  // The remainder keeps the index within the three roots: 1 picks `mainWeaponRoot2`, while 4 wraps
  // around to 4 % 3 = 1 and picks the same one.
  curMainWeaponRoot = roots[static_cast<size_t>(weapon.mainWeaponRoot) % roots.size()];
  if (curMainWeaponRoot) {
    engine::Transform& main = info.main->GetTransform();
    main.SetParent(curMainWeaponRoot.Get(), false);
    // Clears the offset left from the former root, so that the new root alone decides where the
    // weapon sits.
    main.SetLocalPosition({});
    main.SetLocalRotation({});
  }
  weapon.weaponID = weaponID;
  weapon.slot = slot;
  weapon.player = player_;
  if (player_) {
    player_->GetInputManager().OnNewWeapon();
    weapon.playerID = player_->playerID();
    // The first slot is the weapon in use, so it goes straight into the hand, even in place of a
    // scroll. A weapon for the second slot leaves the hand alone.
    if (slot == 0) {
      player_->weapon = &weapon;
      // The hands of a rider on a mount stay empty.
      if (!player_->IsCarried()) player_->equipObj = &weapon;
    }
  }
  // Runs after id, slot and owner are filled in, and before the second part and the name shown to
  // the player are looked up.
  weapon.Init();
  if (weapon.secondaryPrefab) {
    info.secondary = NewCharacterPart(*weapon.secondaryPrefab, secondaryWeaponRoot.Get());
    weapon.secondary = info.secondary;
  }
  SetupWeaponFlowLighting(info, slot);
  TellHeld();
}

// Tells the interface of this device's player which weapon or scroll is in hand.
void CharacterCustomization::TellHeld() {
  if (!player_ || !player_->isSelf()) return;
  if (LocalControls::current) LocalControls::current->OnChangeWeapon();
  AllowChange();
  // A scroll in hand takes precedence over the weapon. Without data for the held item no message
  // is sent.
  const EquipObjData* held = player_->weapon ? player_->weapon->weaponData : nullptr;
  if (HoldsScroll()) held = data.scroll.scroll->scrollData;
  if (held) Messenger::Broadcast(MessengerEvents::ON_PLAYER_CHANGE_WEAPON_TIPS, player_.Get(), held->name);
}

void CharacterCustomization::OnWeaponLoaded(int32_t slot) {
  // A mount keeps its current states, even if it receives a weapon during the ride. `MountDead`
  // loads the weapon's states afterwards.
  if (player_ && !player_->isMount) LoadCharacterAIs([this] { EnterHeldState(); });
  // Outside a set-up no callback is waiting, so later changes of the second weapon pass through
  // here without effect.
  if (slot == 1) OnCompleted();
}

// Enters the initial state of the equipment in hand. Dead players stay in the dead state, as nothing would
// bring them back into it.
void CharacterCustomization::EnterHeldState() {
  if (!player_ || player_->isMount || player_->isDead || !player_->equipObj) return;
  const auto detail = player_->equipObj->aiDetail;
  // Until the item's AI template has been handed to the state machine there is no state to enter,
  // and the player stays in the present one. After a weapon is loaded, `OnWeaponLoaded` comes back
  // here when the merge is done.
  if (!detail || !detail->isValid()) return;
  player_->orders.Repeat();
  player_->ChangeStateByName(detail->initialStateName);
}

void CharacterCustomization::ChangeWeapon() {
  if (!player_) return;
  Scroll* const scroll = GetScroll();
  const bool isScrollHeld = HoldsScroll();
  // True if the change is between scroll and weapon, which needs no swap. With a weapon in hand
  // the scroll is drawn; with the scroll in hand the first weapon is. If the scroll is held and
  // slot 0 is empty, this is false, and a weapon in slot 1 is swapped forward and drawn.
  const bool keepsSlots = scroll && (!isScrollHeld || GetWeapon(0));
  if (!keepsSlots && !GetWeapon(1)) {
    engine::Log::Warning("Player {0} has no other weapon to change to", player_->playerID());
    return;
  }
  // Has to come before the swap, which makes `player_->weapon` point to the other weapon.
  if (player_->weapon) player_->weapon->InterruptAmmoRecover(true);
  if (!keepsSlots) SwapWeapons();
  player_->equipObj = player_->weapon;
  if (scroll && !isScrollHeld) player_->equipObj = scroll;
  OnHeldChanged();
}

void CharacterCustomization::SwapWeapons() {
  auto& [first, second] = data.weapons;
  // Swaps the whole records, so template names, objects and components move together.
  std::swap(first, second);
  player_->weapon = first.weapon;
  if (!GetWeapon(1)) player_->weaponCount = 1;  // the empty slot is the second one now
  for (size_t i = 0; i < data.weapons.size(); ++i) {
    // Each weapon stores its own slot number, which the swap doesn't touch. It has to match the
    // new position.
    if (data.weapons[i].weapon) data.weapons[i].weapon->slot = static_cast<int32_t>(i);
  }
}

// Changes the player's state, its attack key and the interface to what it holds now.
void CharacterCustomization::OnHeldChanged() {
  ShowHeld();
  if (player_->equipObj) {
    EnterHeldState();
  } else {
    player_->orders.Repeat();
    // With nothing in hand there is no initial state to enter, so the player goes back to idle.
    player_->ChangeToIdleState(false);
  }
  player_->GetInputManager().OnChangeWeapon();
  TellHeld();
  if (player_->isSelf()) Messenger::Broadcast(MessengerEvents::ON_UPDATE_AMMO_FLOATING_INFO, player_.Get());
  // Collects the states again because the first slot is treated differently and may hold another
  // weapon now. No callback is passed, as the held state has already been entered above.
  LoadCharacterAIs();
}

// Whether the player's current state comes with one of the weapons.
bool CharacterCustomization::IsInStateOfWeapon() const {
  const BaseState* const state = player_ ? player_->GetCurrentState() : nullptr;
  return std::ranges::any_of(data.weapons, [&](const WeaponInfo& info) {
    // A weapon whose states aren't loaded yet counts as no match. States are compared by identity,
    // not by name.
    const auto detail = info.weapon ? info.weapon->aiDetail : nullptr;
    return detail && std::ranges::any_of(detail->states, [=](const auto& own) { return own == state; });
  });
}

void CharacterCustomization::ClearWeapons() {
  // Asked before the weapons are destroyed, because afterwards the records no longer hold the
  // state lists to compare with.
  const bool endsState = IsInStateOfWeapon();
  DestroyWeapons();
  LocalControls* const controls = ControlsOf(player_);
  if (controls) {
    controls->SetChangeWeaponEnable(false);
    controls->OnClearWeapon();
  }
  // Destroying the weapons has emptied the hand unless it held the scroll. A scroll that was only
  // carried is drawn now; one already in hand needs no change of state.
  const bool drawsScroll = player_ && GetScroll() && !HoldsScroll();
  if (drawsScroll) player_->equipObj = GetScroll();
  if (drawsScroll || endsState) {
    OnHeldChanged();
    if (drawsScroll && controls) controls->BuyMount();
  } else if (player_ && player_->isSelf()) {
    Messenger::Broadcast(MessengerEvents::ON_UPDATE_AMMO_FLOATING_INFO, player_.Get());
  }
}

void CharacterCustomization::DestroyWeapons() {
  HideRefill();
  if (player_) {
    player_->weapon = nullptr;
    // A scroll in hand isn't a weapon and stays there.
    if (!HoldsScroll()) player_->equipObj = nullptr;
  }
  for (WeaponInfo& info : data.weapons) {
    // Empties the slot before its objects are destroyed, so a query in between finds no
    // half-removed weapon. This also drops `wanted`, so a weapon that is still loading no longer
    // matches and isn't put into the slot.
    WeaponInfo gone = std::exchange(info, {});
    gone.Destroy();
  }
}

// Hides the reload bar over the player's head. Call it before the weapon in use is replaced.
void CharacterCustomization::HideRefill() const {
  if (player_ && player_->weapon) player_->weapon->HideRecoverSlider();
}

// ---- Queries during fights

Weapon* CharacterCustomization::GetWeapon(int32_t slot) const {
  if (slot < 0 || slot >= static_cast<int32_t>(data.weapons.size())) return nullptr;
  const WeaponInfo& info = data.weapons[static_cast<size_t>(slot)];
  // Tests the object as well as the component: a record whose object is gone counts as an empty
  // slot.
  return info.main ? info.weapon.Get() : nullptr;
}

// Appends in slot order and skips empty slots. The vector isn't cleared first, so earlier entries
// stay.
void CharacterCustomization::GetAllWeapon(std::vector<Weapon*>& weapons) const {
  for (int32_t slot = 0; slot < static_cast<int32_t>(data.weapons.size()); ++slot) {
    if (Weapon* const weapon = GetWeapon(slot)) weapons.push_back(weapon);
  }
}

// If both slots hold a weapon with this id, both recover.
void CharacterCustomization::WeaponRecoverInState(int32_t weaponID, int32_t recoverCount) {
  for (const WeaponInfo& info : data.weapons) {
    if (info.weapon && info.weapon->weaponID == weaponID) info.weapon->RecoverInState(recoverCount);
  }
}

// ---- Visibility

// Shows the weapon or scroll in hand and hides the others.
void CharacterCustomization::ShowHeld() {
  if (data.scroll.main) data.scroll.main->SetActive(HoldsScroll());
  EnableSkillWeapon(0);
  if (player_) player_->stealth.OnChangeWeapon();
}

void CharacterCustomization::EnableMainWeapon(bool enabled) {
  SetWeaponAvtice(enabled);
}

void CharacterCustomization::SetWeaponAvtice(bool active) {
  if (Weapon* const weapon = GetWeapon(0)) weapon->Show(active);
}

// Also sets the attacking weapon, which becomes null if the chosen slot is empty. A slot outside
// the range, such as -1, hides both weapons and leaves the attacking weapon unchanged.
void CharacterCustomization::EnableSkillWeapon(int32_t slot) {
  for (size_t i = 0; i < data.weapons.size(); ++i) {
    const bool chosen = static_cast<int32_t>(i) == slot;
    const auto& weapon = data.weapons[i].weapon;
    if (weapon) weapon->Show(chosen);
    if (chosen) attackingWeapon = weapon;
  }
}

// Sets the strength and look of the light that flows over a weapon's materials, by the weapon's star level.
void CharacterCustomization::SetupWeaponFlowLighting(const WeaponInfo& info, int32_t slot) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!player_ || !settings || !script_slots::LuaFunctionHelper::GetWeaponStarLevel) return;
  // Keeps the value 0 if the script fails, so the look for level 0 is used.
  int32_t star = 0;
  // The look must not stop the change of weapons.
  GuardStep(*this, [&] {
    star =
        script_slots::LuaFunctionHelper::GetWeaponStarLevel(slot, player_->playerData.luaData).To<int32_t>();
  });
  const auto* const args = settings->GetEquipFlowLighting(star);
  if (!args) return;
  // The second part is lit like the first, so a pair of weapons looks the same in both hands.
  // Either part may be absent.
  for (const auto& part : {info.main, info.secondary}) {
    if (!part) continue;
    const auto uncovered = CharacterView::Uncover(*part);
    for (engine::MeshRenderer* const renderer : part->GetComponentsInChildren<engine::MeshRenderer>(true)) {
      for (const auto& material : renderer->GetMaterials()) {
        if (!material) continue;
        material->SetFloat("_Power", args->alpha);
        material->SetFloat("_Power2", args->power);
        material->SetFloat("_Speed", args->speed);
        material->SetColor("_Color", args->color);
        material->SetColor("_Color3", args->color3);
        material->SetColor("_Color4", args->color4);
      }
    }
  }
}

// ---- The scroll

// Shows the button that changes between weapon and scroll, if the player has both.
void CharacterCustomization::AllowChange() const {
  LocalControls* const controls = ControlsOf(player_);
  // This turns the button on but not off; `ClearWeapons` disables it when the weapons go.
  if (controls && player_->weapon && GetScroll()) controls->SetChangeWeaponEnable(true);
}

bool CharacterCustomization::HoldsScroll() const {
  // The null tests matter: with empty hands and no scroll, both sides of the comparison would be
  // null and count as equal.
  return player_ && player_->equipObj && data.scroll.scroll && player_->equipObj == data.scroll.scroll.Get();
}

void CharacterCustomization::ChangeScroll(int32_t scrollID, Callback done) {
  const ScrollData* const row = ScrollDataManager::GetScrollData(scrollID);
  if (!row) {
    engine::Log::Warning("Cannot find scrollData scrollID:{0}", scrollID);
    SafeCall(done);
    return;
  }
  EquipScroll(row->prefab, scrollID, [this, done = std::move(done)] {
    // `Setup` calls `EquipScroll` directly and loads the AI states later for all parts together. A
    // scroll that is changed by itself has to load them here.
    LoadCharacterAIs();
    SafeCall(done);
  });
}

void CharacterCustomization::EquipScroll(const std::string& resName, int32_t scrollID, Callback done) {
  data.scroll.wanted = resName;
  // Compares the id, too, as several mounts may share a template.
  const bool isHeld = data.scroll.scroll && data.scroll.scroll->scrollID == scrollID;
  if (isHeld && data.scroll.IsSame(resName)) return SafeCall(done);
  LoadResource(resName, ResourceType::Equipment,
               [this, resName, scrollID, done = std::move(done)](engine::SceneObject* prefab) {
                 // If loading failed or another scroll has been requested since, the present
                 // scroll stays, and the caller is still told.
                 if (!prefab || data.scroll.wanted != resName) return SafeCall(done);
                 data.scroll.Destroy();
                 data.scroll.resName = resName;
                 data.scroll.prefab = prefab;
                 data.scroll.main = NewCharacterPart(*prefab, mainWeaponRoot.Get());
                 data.scroll.scroll = data.scroll.main->GetComponent<Scroll>();
                 if (Scroll* const scroll = data.scroll.scroll.Get()) {
                   scroll->scrollID = scrollID;
                   scroll->player = player_;
                   if (player_) {
                     player_->GetInputManager().OnChangeWeapon();
                     player_->scroll = scroll;
                     // A new scroll goes into the hand at once, in place of the weapon. `ShowHeld`
                     // below depends on this to make it visible.
                     player_->equipObj = scroll;
                   }
                   scroll->Init();
                   if (LocalControls* const controls = ControlsOf(player_)) controls->BuyMount();
                   AllowChange();
                   if (player_ && player_->isSelf() && scroll->scrollData) {
                     Messenger::Broadcast(MessengerEvents::ON_PLAYER_CHANGE_WEAPON_TIPS, player_.Get(),
                                          scroll->scrollData->name);
                   }
                 }
                 ShowHeld();
                 SafeCall(done);
               });
}

// ---- The mount

void CharacterCustomization::CallMount() {
  if (!player_) return;
  data.scroll.Destroy();
  player_->GetInputManager().OnChangeWeapon();
  player_->scroll = nullptr;
  // From here on `LoadCharacterAIs` and `EnterHeldState` leave this player alone, so weapons
  // received during the ride don't replace the mount's states.
  player_->isMount = true;
  // Emptied first because `SaveLastWeaponData` doesn't clear the entries of empty slots, and those
  // of an earlier ride would survive.
  player_->lastWeaponInfos.clear();
  SaveLastWeaponData();
  player_->lastPlayer = player_;
  if (LocalControls* const controls = ControlsOf(player_)) controls->CallMount();
  // Clears the rest of the record, including `wanted`, so a scroll that is still loading isn't put
  // into the hand during the ride.
  data.scroll = {};
}

void CharacterCustomization::MountDead() {
  if (!player_) return;
  player_->GetInputManager().OnChangeWeapon();
  // Has to come before the states are loaded below, since `LoadCharacterAIs` returns early for a
  // mount.
  player_->isMount = false;
  // Scripts may put the rider itself back into the room.
  if (player_->IsCarried()) LeaveSeat(*player_);
  SaveLastWeaponData();
  // Load the weapons' AI states: the state machine still has those of the scroll that called the mount, and
  // a weapon received during the ride has loaded none.
  if (player_->weapon) LoadCharacterAIs([this] { EnterHeldState(); });
}

// Saves the id and ammunition of each weapon. An empty slot doesn't clear its saved entry: a mount has only
// the weapons received during the ride, the others are with its rider.
void CharacterCustomization::SaveLastWeaponData() {
  std::vector<SaveWeapon>& saved = player_->lastWeaponInfos;
  for (size_t slot = 0; slot < data.weapons.size(); ++slot) {
    const Weapon* const weapon = GetWeapon(static_cast<int32_t>(slot));
    if (!weapon) continue;
    // Grows the list but doesn't shrink it. With two saved entries and a new weapon in slot 0
    // only, the size stays max(2, 1) = 2: entry 0 is replaced and entry 1 is kept. From an empty
    // list, a weapon in slot 1 alone leaves a default entry 0.
    saved.resize(std::max(saved.size(), slot + 1));
    saved[slot] = {weapon->weaponID, weapon->ammo};
  }
}

void CharacterCustomization::RefreshWeaponsData(std::span<const SaveWeapon> saved) {
  if (saved.empty() || !player_) return;
  for (size_t slot = 0; slot < std::min(data.weapons.size(), saved.size()); ++slot) {
    Weapon* const weapon = GetWeapon(static_cast<int32_t>(slot));
    if (!weapon) continue;
    // Entries are matched by slot, and the id is checked as well, or a weapon would get the
    // ammunition of a different one. On a mismatch its own ammunition stays.
    if (weapon->weaponID == saved[slot].weaponID) {
      weapon->ammo = saved[slot].ammo;
    } else {
      engine::Log::Error("PlayerID:{0},WeaponID:{1},newPlayerID:{2},ObjName:{3}", player_->playerID(),
                         weapon->weaponID, weapon->playerID, GetSceneObject().GetName());
    }
  }
  if (player_->isSelf()) Messenger::Broadcast(MessengerEvents::ON_UPDATE_AMMO_FLOATING_INFO, player_.Get());
  player_->stealth.OnChangeWeapon();
}

engine::SceneObject* CharacterCustomization::SetPlayerPosInMount(engine::SceneObject& rider) {
  if (!player_ || !player_->isMount || !playerOfMountRoot) return nullptr;
  engine::SceneObject* seated = &rider;
  if (playerOfMountRoot->GetChildCount() > 0) {
    seated = &playerOfMountRoot->GetChild(0).GetSceneObject();
    if (seated != &rider) {
      // The seat is already taken, so the extra rider is returned to the pool, if there is one,
      // hidden and moved to the seat's position. The steps below then apply to the one who sits
      // there.
      if (auto* const pool = engine::ObjectPool::Find(PoolKey::CREATURE)) pool->Despawn(rider);
      rider.SetActive(false);
      rider.GetTransform().SetPosition(
          Lockstep::Collision::SimulatedPose(*playerOfMountRoot).GetFloatPosition());
    }
  }
  // These two settings mark the seated object as carried and stop others from setting its
  // position. `LeaveSeat` reverses both.
  if (auto* const place = seated->GetComponent<VTTransform>()) place->canSetPostion = false;
  if (auto* const body = seated->GetComponent<GameplayObject>()) body->IsCarried(true);
  // Empty the rider's hands, or the riding states would show the weapon.
  if (auto* const player = seated->GetComponent<Player>()) player->equipObj = nullptr;
  engine::Transform& transform = seated->GetTransform();
  transform.SetParent(playerOfMountRoot.Get());
  // Set after the change of parent, so the zero position and rotation are relative to the seat.
  transform.SetLocalPosition({});
  transform.SetLocalRotation({});
  player_->stealth.OnChangeWeapon();
  return seated;
}

// Runs on the mount but loads the states into the rider's own state machine. Both may vanish
// during the load: `LoadResource` watches the mount and `ref` the rider.
void CharacterCustomization::LoadRidePlayerAI(engine::SceneObject& rider, const std::string& aiName) {
  auto* const own = rider.GetComponent<CharacterCustomization>();
  if (!own || !own->player_) return;
  own->player_->isMount = false;
  LoadResource(aiName, ResourceType::RidePlayerAI,
               [this, ref = engine::LifeRef<CharacterCustomization>(own)](engine::SceneObject* prefab) {
                 if (!ref || !ref->player_) return;
                 if (ref->aiMgr_) {
                   if (prefab) ref->aiMgr_->AddCooperatedAi(prefab, false, 0, {});
                   // Refreshed before the change of state, so that the states just added are taken
                   // up first. If the template is missing, the rider is still sent to the riding
                   // state.
                   ref->aiMgr_->GoRefresh();
                 }
                 ref->player_->ChangeStateByName("RideIdle");
                 if (player_ && player_->IsRobot()) player_->ChangeStateByName("RobotIdle");
               });
}

}  // namespace battle
