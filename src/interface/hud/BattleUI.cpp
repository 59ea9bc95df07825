// The part of `BattleUI` for bars and names over heads.
#include "interface/hud/BattleUI.h"

#include "battle/actors/loaders/GuideBoardLoader.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/room/Room.h"
#include "battle/stage/loot/InteractiveObject.h"
#include "core/SceneOperations.h"
#include "engine/As.h"
#include "engine/Guard.h"
#include "engine/ui/AddChild.h"
#include "interface/dialogue/UIDialogue3DHandler.h"
#include "interface/heads/CharacterHeadInfo.h"
#include "interface/hud/ListenSafely.h"
#include "interface/toolkit/CombatTextRoot.h"
#include "interface/toolkit/UIUtils.h"

namespace interface {

using battle::Player;
using engine::SceneObject;
using engine::Transform;

void BattleUI::Describe(engine::TypeBuilder<BattleUI>& type) {
  using Self = BattleUI;
  engine::Registry::Add<HPChangeUIConfig>();
  type.Base<Component>()
      .Fields<&Self::hpChangeUIConifg, &Self::comboTextTemplate, &Self::comboTextTarget, &Self::progressBar,
              &Self::floatingTextTemplate, &Self::floatingSelfInfoTemplate, &Self::floatingCharInfoTemplate,
              &Self::floatingMonInfoTemplate, &Self::floatingCharGoldTipsTemplate,
              &Self::floatingCharBattleGoldTipsTemplate, &Self::floatingCharChangeWeaponTemplate,
              &Self::tipTextTemplate, &Self::dialogue3DTemplate, &Self::playerDeadPositionTemplate>();
}

// ---- Creation and end

void BattleUI::OnCreated() {
  Instansce = this;
  hpChangeUIConifg.Cache();
  engine::Guard("BattleUI", [this] {
    GetSceneObject().AddComponent<UIDialogue3DHandler>().Init(dialogue3DTemplate.Get());
  });
  InitHUD();
  ListenToFighters();
  ListenToMatch();
  // Comes last because it calls the same handlers as the messages do, and these need the templates
  // that `InitHUD` has prepared.
  engine::Guard("BattleUI", [this] { AddWhoIsThere(); });
}

void BattleUI::OnDestroyed() {
  // Destroy the widgets one by one: they may be children of the next scene's display, which stays.
  const auto destroy = [](const Object& object) {
    // A widget may already be gone, for example together with its parent, so each reference is
    // checked first.
    if (object) engine::Service<engine::World>().Destroy(*object);
  };
  const auto destroyAll = [&](const auto& widgets) {
    for (const auto& [id, widget] : widgets) destroy(widget.instance);
  };
  destroyAll(infos_);
  destroyAll(floatingTexts_);
  destroyAll(goldTips_);
  destroyAll(tips_);
  std::ranges::for_each(deadPositions_, destroy);
}

void BattleUI::InitHUD() {
  if (comboTextTemplate && comboTextTarget) {
    // The combo text is the template object itself, not a copy. It stays hidden until something
    // shows it.
    comboText = comboTextTemplate;
    comboText->SetActive(false);
    comboText->AddComponent<UIFollowTarget>().target = comboTextTarget;
  }
  // The templates are hidden, as they only serve as originals. `OnAddFloatingCharInfo` therefore
  // activates each copy itself.
  for (const Object& hidden : {floatingSelfInfoTemplate, floatingCharInfoTemplate, floatingMonInfoTemplate,
                               floatingCharGoldTipsTemplate})
    if (hidden) hidden->SetActive(false);
}

void BattleUI::HideComboText() {
  if (comboText) comboText->SetActive(false);
}

// The handlers below that change an existing widget accept a fighter without one: the look-up
// gives null and they return. A message that comes before the widget is added, or after it is
// removed, is thus harmless to them.
void BattleUI::ListenToFighters() {
  ListenSafely(*this, MessengerEvents::ON_ADD_FLOATING_CHAR_INFO, &BattleUI::OnAddFloatingCharInfo);
  ListenSafely(*this, MessengerEvents::ON_REMOVE_FLOATING_CHAR_INFO, &BattleUI::OnRemoveCharInfo);
  ListenSafely(*this, MessengerEvents::ON_ENABLE_FLOATING_CHAR_INFO, &BattleUI::OnEnableFloatingCharInfo);
  ListenSafely(*this, MessengerEvents::ON_ADD_FLOATING_TEXT, &BattleUI::OnAddFloatingText);
  ListenSafely(*this, MessengerEvents::ON_REMOVE_FLOATING_TEXT, &BattleUI::OnRemoveFloatingText);
  ListenSafely(*this, MessengerEvents::ON_CHANGE_SHIELD_FLOATING_TEXT, &BattleUI::OnChangeShieldFloatingText);
  ListenSafely(*this, MessengerEvents::ON_CHANGE_HP_FLOATING_TEXT, &BattleUI::OnChangeHPFloatingText);
  ListenSafely(*this, MessengerEvents::ON_UPDATE_AMMO_FLOATING_INFO, &BattleUI::OnUpdateAmmoFloatingInfo);
  ListenSafely(*this, MessengerEvents::ON_UPDATE_AMMO_CHARGING, &BattleUI::OnUpdateAmmoCharging);
  ListenSafely(*this, MessengerEvents::ON_SELF_CHARACRER_RESILIENCE_CHANGED,
               &BattleUI::OnSelfCharacterResilienceChanged);
  ListenSafely(*this, MessengerEvents::ON_PLAYER_EXP_CHANGED, &BattleUI::OnPlayerExpChanged);
  ListenSafely(*this, MessengerEvents::ON_PLAYER_RELIVE, &BattleUI::OnPlayerRelive);
  ListenSafely(*this, MessengerEvents::ON_PLAYER_INIT, &BattleUI::OnPlayerInit);
  ListenSafely(*this, MessengerEvents::ON_PLAY_CLOAK, &BattleUI::OnPlayCloak);
  ListenSafely(*this, MessengerEvents::ON_SHOW_CHARACTER, &BattleUI::OnShowCharacter);
  ListenSafely(*this, MessengerEvents::ON_SET_CHARACTER_FLOATING_NAMECOLOR,
               &BattleUI::OnSetCharacterFloatingNameColor);
  ListenSafely(*this, MessengerEvents::ON_PLAYER_CAST, &BattleUI::OnPlayerCast);
  ListenSafely(*this, MessengerEvents::ON_CHARACTER_MAXHP_CHANGED, &BattleUI::OnCharacterMaxHpChanged);
  ListenSafely(*this, MessengerEvents::ON_Player_Ammo_Recover, &BattleUI::OnPlayerAmmoRecoverProgress);
  ListenSafely(*this, MessengerEvents::OM_PLAYER_AMMO_RECOVER_PLUS,
               &BattleUI::OnPlayerAmmoRecoverProgressPlus);
}

namespace {

// False for a player whom grass or an effect hides from this device's team.
bool IsFound(const battle::FightableCharacter& fighter) {
  // The cast gives null for a fighter that is not a player. Such a fighter always counts as found.
  const auto* const player = engine::As<Player>(&fighter);
  return !player || !player->stealth.IsInvisible();
}

}  // namespace

// Adds widgets for the fighters that joined the battle before this display existed, and for the tips of
// boards and other objects that were shown.
void BattleUI::AddWhoIsThere() {
  const auto fighters = battle::Battlefield::current->GetFightableCharacters();
  for (const auto& fighter : fighters) {
    if (!fighter) continue;
    // The result is null if the fighter lacks this child. `OnAddFloatingCharInfo` then adds no
    // widget, and the later calls for this fighter find nothing to change.
    const auto anchor = [&](const char* name) { return fighter->GetTransform().Find(name); };
    OnAddFloatingText(fighter.Get(), anchor("FloatingTextPivot"));
    if (fighter->isFloatingCharInfoEnabled)
      OnAddFloatingCharInfo(fighter.Get(), anchor("FloatingCharInfoPivot"));
    OnAddFloatingCharGoldTips(fighter.Get(), anchor("ExpTipsPivotOffset"));
    // Must follow the adding of the widget, because `InitPlayer` shows a player with full health
    // and no shield. These calls replace that with the present health, shield and maximum, which a
    // fighter already in battle may have changed.
    ShowFloatingDetail(*fighter);
    OnChangeShieldFloatingText(fighter.Get());
    OnCharacterMaxHpChanged(fighter.Get(), fighter->maxHP());
  }
  if (!battle::Room::current) return;
  const engine::SceneObject& room = battle::Room::current->GetSceneObject();
  for (auto* const board : room.GetComponentsInChildren<battle::GuideBoardLoader>()) board->ShowAgain();
  for (auto* const object : room.GetComponentsInChildren<battle::InteractiveObject>()) object->ShowAgain();
}

// Without a given parent the child goes under the root of the combat texts, or under this object
// if that root does not exist.
SceneObject& BattleUI::AddHUDChild(const SceneObject& prefab, SceneObject* parent) {
  if (!parent) parent = CombatTextRoot::go ? CombatTextRoot::go.Get() : &GetSceneObject();
  return engine::ui::AddChild(parent->GetTransform(), prefab);
}

// ---- Look-ups

BattleUI::FloatingCharInfo* BattleUI::FindInfo(const FightableCharacter* character) {
  const auto found = character ? infos_.find(character->networkID()) : infos_.end();
  // The id alone is not enough, as a new object of the same player takes over the entry. If object
  // A with id 7 was replaced by B with id 7, a look-up for A gives null, so late messages about A
  // cannot alter the widget of B.
  return found != infos_.end() && found->second.character == character ? &found->second : nullptr;
}

CharacterHeadInfo* BattleUI::FindHead(const FightableCharacter* character) {
  const FloatingCharInfo* const info = FindInfo(character);
  return info ? info->headInfo.Get() : nullptr;
}

// Unlike the look-up by object, this one gives the widget of whichever object holds the id now.
CharacterHeadInfo* BattleUI::FindHead(int32_t playerID) {
  const auto found = infos_.find(playerID);
  return found == infos_.end() ? nullptr : found->second.headInfo.Get();
}

// ---- Adding and removing

SceneObject* BattleUI::ChooseInfoTemplate(const FightableCharacter& character) const {
  // Fighters other than players share one template. This device's player has its own, which
  // differs from that of the other players. A template that is not set gives null, and the fighter
  // then gets no widget.
  const auto* const player = engine::As<Player>(&character);
  if (!player) return floatingMonInfoTemplate.Get();
  return player->isSelf() ? floatingSelfInfoTemplate.Get() : floatingCharInfoTemplate.Get();
}

void BattleUI::OnAddFloatingCharInfo(Character character, Place anchor) {
  if (!character || !anchor) return;
  const auto known = infos_.find(character->networkID());
  // A fighter whose id already has a living widget reuses it, with all its state set again by
  // `Init`. If the widget was destroyed, a new one replaces the entry below.
  if (known != infos_.end() && known->second.instance) return Init(known->second, *character, *anchor);
  const SceneObject* const prefab = ChooseInfoTemplate(*character);
  if (!prefab) return;
  // The copy is placed beside its template if that has a parent. Otherwise `AddHUDChild` chooses
  // the default parent.
  const Transform* const beside = prefab->GetTransform().GetParent();
  FloatingCharInfo info;
  info.instance = &AddHUDChild(*prefab, beside ? &beside->GetSceneObject() : nullptr);
  // Store the widget before its parts are set up. If that fails, the widget can still be removed later.
  FloatingCharInfo& kept = infos_[character->networkID()] = info;
  kept.character = character;
  kept.instance->SetActive(true);
  kept.followTarget = &kept.instance->AddComponent<UIFollowTarget>();
  // `Init` switches the parts on and off, so they must be found before it runs.
  FindParts(kept);
  Init(kept, *character, *anchor);
}

// A part that the template lacks stays null, and `SetShown` skips it. Note that `goExp` refers to
// the child "Level", so switching it shows or hides the level.
void BattleUI::FindParts(FloatingCharInfo& info) {
  const auto find = [&](const char* name) { return CommonExtern::FindChild(info.instance.Get(), name); };
  info.goName = find("Name");
  info.goHP = find("HP");
  info.goHPRoot = find("HPRoot");
  info.goAmmoRoot = find("AmmoRoot");
  info.goHP_Bg = find("HP_Bg");
  info.goCast = find("Cast");
  info.goExp = find("Level");
  if (info.goHP) info.hpTweenAlpha = info.goHP->GetComponent<engine::ui::TweenAlpha>();
}

namespace {

void SetShown(const engine::Ref<SceneObject>& part, bool shown) {
  if (part) part->SetActive(shown);
}

// A count of 0 still shows the bar, so an empty weapon is visible as such; only a negative count
// hides it. Players on a mount, without weapon data or with infinite ammunition have no bar.
bool ShowsAmmo(const Player& player) {
  return !player.isMount && player.weapon && player.weapon->weaponData && !player.weapon->hasInfiniteAmmo &&
         player.weapon->weaponData->ammo >= 0;
}

}  // namespace

// Serves new and reused widgets alike, so it must set everything that an earlier fighter object
// may have left behind. The widget is activated first, but the last step decides whether it stays
// visible.
void BattleUI::Init(FloatingCharInfo& info, FightableCharacter& character, Transform& anchor) {
  info.character = &character;
  info.instance->SetActive(true);
  if (UIFollowTarget* const follower = info.followTarget.Get()) {
    follower->target = &anchor;
    follower->disableIfInvisible = false;
    follower->followInitDir = false;
    follower->UpdateOnce(true);
  }
  if (info.hpTweenAlpha) info.hpTweenAlpha->SetEnabled(false);
  ShowHealth(info, true);
  SetShown(info.goCast, false);

  // Looked up only once; a reused widget keeps the reference.
  if (!info.headInfo) info.headInfo = UIUtils::GetLoadedCharacterHeadInfo(*info.instance);
  if (info.headInfo) {
    info.headInfo->SetExp(0, 1);
    info.headInfo->SetColorInfo(&character);
    info.headInfo->SetFriendTip(&character);
  }
  // Only `InitPlayer` can turn this on, so the name part of other fighters stays hidden.
  // `ShowFloatingDetail` reads the flag again later.
  info.showName = false;
  if (auto* const player = engine::As<Player>(&character)) InitPlayer(info, *player);
  SetShown(info.goName, info.showName);
  // New data of a player in the match neither revive nor reveal anybody.
  info.isEnabled = !character.isDead;
  // Both flags must be current before `ShowIfSeen` combines them. A dead or hidden fighter
  // therefore ends up with an inactive widget, although it was activated above.
  info.isFound = IsFound(character);
  ShowIfSeen(info);
}

void BattleUI::InitPlayer(FloatingCharInfo& info, Player& player) {
  const battle::PlayerData& data = player.playerData;
  info.showName = !data.disableNameOfCharInfo;
  SetShown(info.goExp, !data.disableLevelOfCharInfo);
  // The level part above is switched even without a `CharacterHeadInfo`; everything below needs
  // one.
  if (!info.headInfo) return;
  CharacterHeadInfo& head = *info.headInfo;
  head.player(&player);
  head.SetTitleName("");
  if (info.showName) head.SetName(data.name);
  head.SetLevel(data.level);
  // Starts with full health and no shield, taken from the player's data. The real values arrive
  // through `ShowFloatingDetail` and `OnChangeShieldFloatingText`.
  head.SetHP(data.maxHP, data.maxHP, player);
  head.SetShield(data.maxHP, 0, data.maxHP, false);
  if (!player.isSelf()) return;
  // Reset the ammunition: a new object of the same player reuses the widget, but may have another weapon.
  head.SetAmmoRecoverProgress(1, 1);
  OnUpdateAmmoFloatingInfo(&player);
}

void BattleUI::OnRemoveCharInfo(Character character) {
  // If the fighter was replaced by a new object with the same id, nothing is found here, and the
  // widget of the new object survives.
  const FloatingCharInfo* const info = FindInfo(character);
  if (!info) return;
  // Copy the reference before erasing: `info` points into the map and is invalid afterwards.
  const Object widget = info->instance;
  infos_.erase(character->networkID());
  if (widget) engine::Service<engine::World>().Destroy(*widget);
}

void BattleUI::OnEnableFloatingCharInfo(Character character, bool enabled) {
  FloatingCharInfo* const info = FindInfo(character);
  if (!info) return;
  // Ignore a player object that was replaced by a new one with the same id: the widget now belongs to the new
  // one.
  const auto* const player = engine::As<Player>(character);
  if (player && battle::Battlefield::current->GetPlayer(player->networkID()) != player) return;
  info->isEnabled = enabled;
  ShowIfSeen(*info);
}

// ---- Changes of a fighter

void BattleUI::ShowIfSeen(const FloatingCharInfo& info) {
  // The conditions are kept apart so that one event cannot undo another. If a disabled widget's
  // player is found again, `isFound` becomes true but the widget stays hidden until `isEnabled` is
  // true as well.
  SetShown(info.instance,
           info.isEnabled && info.isFound && info.character && info.character->IsShownOnScreen());
}

void BattleUI::ShowHealth(FloatingCharInfo& info, bool alive) {
  for (const Object& part : {info.goHP, info.goHP_Bg, info.goHPRoot}) SetShown(part, alive);
}

// Brings the widget in line with the fighter's present state. At zero health the name and the
// health parts are hidden and the method ends early, so the bar keeps its last value. A later call
// with health above zero shows them again.
void BattleUI::ShowFloatingDetail(FightableCharacter& character) {
  FloatingCharInfo* const info = FindInfo(&character);
  if (!info) return;
  if (info->followTarget) info->followTarget->UpdateOnce(true);
  CharacterHeadInfo* const head = info->headInfo.Get();
  if (head) head->SetLevel(character.level());
  const bool alive = character.curHP() > 0;
  SetShown(info->goName, alive && info->showName);
  ShowHealth(*info, alive);
  if (!alive) return;
  if (head) head->SetHP(character.curHP(), character.maxHP(), character);
  const auto* const player = engine::As<Player>(&character);
  // Only a player's data can switch the level off; other fighters always show it here.
  SetShown(info->goExp, !player || !player->playerData.disableLevelOfCharInfo);
}

// Splits off the part of the shield that does not fit on the health bar. With 800 health, 300
// shield and a maximum of 1000, the excess is 100 and the result is {100, true}. With 500 health
// the sum is exactly within the maximum at 500 shield, which gives {500, false}. The sum is made
// in double, as two large `int32_t` values could overflow.
BattleUI::ShieldParts BattleUI::ShieldParts::Of(int32_t hp, int32_t shield, int32_t maxHP) {
  const double above = static_cast<double>(hp) + shield - maxHP;
  return above > 0 ? ShieldParts{above, true} : ShieldParts{static_cast<double>(shield), false};
}

void BattleUI::OnChangeShieldFloatingText(Character character) {
  CharacterHeadInfo* const head = FindHead(character);
  if (!head) return;
  const auto shield = ShieldParts::Of(character->curHP(), character->curShield(), character->maxHP());
  // The maximum health is passed as the shield's maximum, because the shield is drawn on the scale
  // of the health bar.
  head->SetShield(character->curHP(), shield.shown, character->maxHP(), shield.overflows);
}

void BattleUI::OnUpdateAmmoFloatingInfo(Character character) {
  const FloatingCharInfo* const info = FindInfo(character);
  if (!info) return;
  if (info->followTarget) info->followTarget->UpdateOnce(true);
  if (info->headInfo && info->headInfo->ammoTableRoot) info->headInfo->ammoTableRoot->Update();
  const auto* const player = engine::As<Player>(character);
  // Hidden for a fighter that is not a player, and while the player has a scroll equipped, even if
  // the weapon has ammunition.
  SetShown(info->goAmmoRoot,
           player && ShowsAmmo(*player) && !engine::As<battle::Scroll>(player->equipObj.Get()));
}

void BattleUI::OnUpdateAmmoCharging(Character character, float value) {
  CharacterHeadInfo* const head = FindHead(character);
  if (head && head->ammoTableRoot) head->ammoTableRoot->UpdateCharingSlider(value);
}

// Not limited to this device's player: each fighter with a widget is updated.
void BattleUI::OnSelfCharacterResilienceChanged(Character character) {
  if (CharacterHeadInfo* const head = FindHead(character))
    head->SetResilience(character->resilience, character->maxResilience);
}

void BattleUI::OnPlayerExpChanged(int32_t playerID, int32_t curExp, int32_t maxExp) {
  // This message carries only an id, and the entry in `infos_` may outlast the player. The
  // battlefield is therefore asked first whether the player is still there.
  if (!battle::Battlefield::current->GetPlayer(playerID)) return;
  if (CharacterHeadInfo* const head = FindHead(playerID)) head->SetExp(curExp, maxExp);
}

void BattleUI::OnPlayerRelive(int32_t playerID) {
  const auto found = infos_.find(playerID);
  if (found == infos_.end()) return;
  FloatingCharInfo& info = found->second;
  if (!info.character) return;
  // Death may have cleared `isEnabled`, and the player may have become hidden or visible
  // meanwhile, so both flags are renewed. `ShowFloatingDetail` then restores the name and bars,
  // provided that the health is already above zero.
  info.isEnabled = true;
  info.isFound = IsFound(*info.character);
  ShowIfSeen(info);
  ShowFloatingDetail(*info.character);
}

// When this device's player is set up, colours all widgets again: only now it is known who is a friend.
void BattleUI::OnPlayerInit(Player* player) {
  if (!player || !player->isSelf()) return;
  // Widgets added earlier were coloured by `Init` already, so each is done again, whatever its
  // fighter's kind.
  for (const auto& [id, info] : infos_) {
    if (!info.headInfo || !info.character) continue;
    info.headInfo->SetColorInfo(info.character.Get());
    info.headInfo->SetFriendTip(info.character.Get());
  }
}

void BattleUI::OnPlayCloak(Character character, bool beFound) {
  FloatingCharInfo* const info = FindInfo(character);
  if (!info) return;
  // Changes only this flag; a dead player who is revealed does not get the widget back.
  info->isFound = beFound;
  ShowIfSeen(*info);
}

// The flag in the message is ignored, as `ShowIfSeen` asks the character itself. A character that
// cannot fight becomes null in the cast and is skipped.
void BattleUI::OnShowCharacter(battle::Character* character, bool) {
  if (const FloatingCharInfo* const info = FindInfo(engine::As<FightableCharacter>(character)))
    ShowIfSeen(*info);
}

void BattleUI::OnSetCharacterFloatingNameColor(Character character, engine::Color color) {
  if (CharacterHeadInfo* const head = FindHead(character)) head->SetColorInfo(color, {}, {}, {});
}

void BattleUI::OnPlayerCast(Character character, int32_t curFrame, int32_t startFrame) {
  if (CharacterHeadInfo* const head = FindHead(character))
    head->SetCast(static_cast<float>(curFrame), static_cast<float>(startFrame));
}

void BattleUI::OnCharacterMaxHpChanged(Character character, int32_t curMaxHP) {
  if (CharacterHeadInfo* const head = FindHead(character)) head->OnMaxHpChanged(curMaxHP);
}

void BattleUI::OnPlayerAmmoRecoverProgress(Character character, float value, float maximum) {
  if (CharacterHeadInfo* const head = FindHead(character)) head->SetAmmoRecoverProgress(value, maximum);
}

void BattleUI::OnPlayerAmmoRecoverProgressPlus(Character character, float value, float change, float end) {
  CharacterHeadInfo* const head = FindHead(character);
  // A change of zero or less has nothing to fill and starts no routine.
  if (head && change > 0) StartRoutine(FillAmmo(head, value, change, end));
}

engine::Routine BattleUI::FillAmmo(engine::Ref<CharacterHeadInfo> head, float value, float change,
                                   float end) {
  // Fills in five steps. With a value of 2 and a change of 1, the step is 0.2 and the bar shows
  // 2.2, 2.4 and so on up to about 3. Rounding can add one more step.
  const float full = value + change, step = change / 5;
  // The second condition ends the loop when the step is too small to alter a float of this size.
  // Without it the value would never reach `full`.
  while (value < full && value + step > value) {
    value += step;
    // The widget can be destroyed during the wait, so the reference is checked before each use.
    if (!head) co_return;
    head->SetAmmoRecoverProgress(value, end);
    co_await engine::Seconds(0.01);
  }
}

void BattleUI::AmmoShark() {
  CharacterHeadInfo* const head = FindHead(battle::Battlefield::current->GetSelfPlayer());
  // Shakes the bar for 0.3 seconds. A call during a shake is ignored, so repeated calls do not
  // prolong it.
  if (head && !head->isShaking()) head->restTime = 0.3f;
}

}  // namespace interface
