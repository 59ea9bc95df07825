// The part of `BattleUI` for numbers, tips and marks.
#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/FighterEvents.h"
#include "core/SceneOperations.h"
#include "engine/ui/input/ProgressBar.h"
#include "interface/heads/CharacterHeadInfo.h"
#include "interface/hud/BattleUI.h"
#include "interface/hud/ListenSafely.h"
#include "lockstep/loop/LockstepManager.h"

namespace interface {

using engine::SceneObject;
using engine::Transform;
using engine::ui::Label;
using engine::ui::Tweener;

namespace {

// Rewinds each tween before playing it, so a tip shown again while its last animation still runs
// starts over instead of carrying on from the middle. An empty list does nothing.
void Replay(std::span<Tweener* const> tweens) {
  for (Tweener* const tween : tweens) {
    tween->ResetToBeginning();
    tween->PlayForward();
  }
}

// Gives null if the widget is null, the path leads to no child, or the child lacks a T. Callers
// keep that null and test it before use, so a template may leave parts out. A path such as
// "Gold/Amount" goes down two levels.
template <class T>
T* PartOf(const engine::Ref<SceneObject>& widget, const char* path) {
  const Transform* const part = widget ? widget->GetTransform().Find(path) : nullptr;
  return part ? part->GetComponent<T>() : nullptr;
}

}  // namespace

// The handlers of rising numbers, such as OnAddFloatingText and OnChangeHPFloatingText, are
// defined below but not registered here.
void BattleUI::ListenToMatch() {
  ListenSafely(*this, MessengerEvents::ON_PLAYER_BECOME_DEVILS, &BattleUI::OnPlayerBecomeDevils);
  ListenSafely(*this, MessengerEvents::ON_PLAYER_BECOME_CROWN, &BattleUI::OnPlayerBecomeCrown);
  ListenSafely(*this, MessengerEvents::ON_SHOW_BATTLE_UI, &BattleUI::OnShowBattleUI);
  ListenSafely(*this, MessengerEvents::ON_ADD_TIP_TEXT, &BattleUI::OnAddTipText);
  ListenSafely(*this, MessengerEvents::ON_REMOVE_TIP_TEXT, &BattleUI::OnRemoveTipText);
  ListenSafely(*this, MessengerEvents::ON_SHOW_TIP_TEXT, &BattleUI::OnShowTipText);
  ListenSafely(*this, MessengerEvents::ON_SPAWN_PLAYER_DEAD_POSITION, &BattleUI::OnSpawnPlayerDeadPosition);
  ListenSafely(*this, MessengerEvents::ON_ADD_FLOATING_CHAR_GOLDTIPS, &BattleUI::OnAddFloatingCharGoldTips);
  ListenSafely(*this, MessengerEvents::ON_REMOVE_FLOATING_CHAR_GOLDTIPS, &BattleUI::OnRemoveCharGoldTips);
  ListenSafely(*this, MessengerEvents::ON_SHOW_FLOATING_CHARGOLDTIPS, &BattleUI::OnShowFloatingCharGoldTips);
  ListenSafely(*this, MessengerEvents::ON_HIDE_FLOATING_CHARGOLDTIPS, &BattleUI::OnHideFloatingCharGoldTips);
  ListenSafely(*this, MessengerEvents::ON_PLAYER_CHANGE_WEAPON_TIPS, &BattleUI::OnPlayerChangeWeaponTips);
  ListenSafely(*this, MessengerEvents::ON_FORCE_POWER_TIME, &BattleUI::OnForcePowerTime);
}

// ---- Numbers

void BattleUI::OnAddFloatingText(Character character, Place anchor) {
  if (!character || !anchor || !floatingTextTemplate) return;
  const auto known = floatingTexts_.find(character->networkID());
  // An entry whose widget is gone counts as unknown and gets a new copy. Otherwise the widget is
  // reused, also when another fighter has taken over the network id, so one id never has two live
  // stacks in the map.
  const bool isKnown = known != floatingTexts_.end() && known->second.instance;
  SceneObject& widget = isKnown ? *known->second.instance : AddHUDChild(*floatingTextTemplate, nullptr);
  auto* const stack = widget.GetComponent<CombatTextStack>();
  // Numbers need the stack. A widget without one is destroyed, and no entry is written for it.
  if (!stack) return engine::Service<engine::World>().Destroy(widget);
  widget.SetActive(true);
  UIFollowTarget& follower = widget.GetOrAddComponent<UIFollowTarget>();
  follower.target = anchor;
  // With enableUpdate off, the widget relies on the UpdateOnce call that ShowFloatingText makes
  // before each number.
  follower.enableUpdate = false;
  stack->followTarget = &follower;
  // Replaces the whole entry, so the identity checks in ShowFloatingText and OnRemoveFloatingText
  // now accept this fighter and turn away an earlier one with the same id.
  floatingTexts_[character->networkID()] = {&widget, character, &follower, stack};
  stack->InitObjectsPool();
}

void BattleUI::OnRemoveFloatingText(Character character) {
  const auto found = character ? floatingTexts_.find(character->networkID()) : floatingTexts_.end();
  // A late removal must not hit a successor. If fighters A and B both use id 7 and B was added
  // after A, removing A finds B in the entry and leaves its widget alone.
  if (found == floatingTexts_.end() || found->second.character != character) return;
  // Copied first, because erase destroys the entry that holds the reference.
  const Object widget = found->second.instance;
  floatingTexts_.erase(found);
  if (widget) engine::Service<engine::World>().Destroy(*widget);
}

// Takes `args` by value: the sender reuses its record for the next change of health.
void BattleUI::OnChangeHPFloatingText(Character character, battle::HPChangeArgs args) {
  using Type = battle::HPChangeValueType;
  if (!character) return;
  // Comes before the check for catching up: the bars must be right once the battle has caught up,
  // while the numbers of skipped moments are dropped.
  if (args.type != Type::None && args.type != Type::PlayerTP) ShowFloatingDetail(*character);
  if (battle::LockstepManager::IsCatchingUp()) return;
  // No line means that this change shows no number.
  if (const auto line = hpChangeUIConifg.MakeLine(args))
    ShowFloatingText(*character, line->text, line->fontSize);
}

// Does nothing for a fighter without an entry of its own. The widget is moved to the head before
// the text is added, since it doesn't follow by itself.
void BattleUI::ShowFloatingText(FightableCharacter& character, const std::string& text, int32_t fontSize) {
  const auto found = floatingTexts_.find(character.networkID());
  if (found == floatingTexts_.end() || found->second.character != &character) return;
  if (found->second.followTarget) found->second.followTarget->UpdateOnce(true);
  if (found->second.stack) found->second.stack->Add(text, {}, 0, fontSize);
}

// Wraps the value in color markup, where [-] ends the color: "25" with "FF0000" gives
// "[FF0000]25[-]". The arguments to Format are in the opposite order to the parameters.
std::string BattleUI::GetSimpleText(std::string_view value, std::string_view color) {
  return engine::Format("[{0}]{1}[-]", color, value);
}

// Symbol and damage get a color each: "-" and "30" with "FFFFFF" and "FF0000" give
// "[FFFFFF]-[-][FF0000]30[-]".
std::string BattleUI::GetFullText(std::string_view symbol, std::string_view damage,
                                  std::string_view symbolColor, std::string_view damageColor) {
  return engine::Format("[{0}]{1}[-][{2}]{3}[-]", symbolColor, symbol, damageColor, damage);
}

// ---- Marks over heads

// Shows the mark over a player's head, and hides the one shown last. The devil and the wearer of the crown
// have the same mark.
void BattleUI::Mark(int32_t playerID, Object& last) {
  const auto found = infos_.find(playerID);
  // Leaves the last mark visible if the id has no widget.
  if (found == infos_.end()) return;
  // Must come before the new mark is shown. If the same player is marked twice, both are the same
  // object, and hiding it afterwards would leave no mark.
  if (last) last->SetActive(false);
  const CharacterHeadInfo* const head = found->second.headInfo.Get();
  if (!head || !head->devilsTip) return;
  head->devilsTip->SetActive(true);
  last = head->devilsTip;
}

// The id arrives as text. Text that doesn't parse as a number is dropped, and the last mark stays.
void BattleUI::OnPlayerBecomeDevils(std::string playerID) {
  int32_t id = 0;
  try {
    id = engine::ParseInt32(playerID);
  } catch (const engine::ConversionError&) {
    return;
  }
  Mark(id, lastShowDevilsTip_);
}

void BattleUI::OnPlayerBecomeCrown(double playerID) {
  const auto id = engine::TruncateTo<int32_t>(playerID);
  // Id 0 takes the crown's mark away. Mark alone wouldn't do it, because it returns before hiding
  // anything when no widget has that id.
  if (id == 0 && lastShowCrownTip_) lastShowCrownTip_->SetActive(false);
  Mark(id, lastShowCrownTip_);
}

// ---- Gold

std::vector<Tweener*> BattleUI::FloatingCharGoldTips::goldTweeners() const {
  // Looks only at the object of the gold sprite. Without a sprite the list is empty and Replay has
  // nothing to do.
  return goldSprite ? goldSprite->GetSceneObject().GetComponents<Tweener>() : std::vector<Tweener*>();
}

void BattleUI::OnAddFloatingCharGoldTips(Character character, Place anchor) {
  if (!character || !anchor || !floatingCharBattleGoldTipsTemplate) return;
  // Finds the entry or creates an empty one. The widget and its follower are made only once per
  // entry, while the lines after the block bind them to the current fighter and anchor on every
  // call.
  FloatingCharGoldTips& tips = goldTips_[character->networkID()];
  if (!tips.instance) {
    // The copy goes next to its template, or below the display's root if the template has no
    // parent.
    const Transform* const beside = floatingCharBattleGoldTipsTemplate->GetTransform().GetParent();
    tips.instance =
        &AddHUDChild(*floatingCharBattleGoldTipsTemplate, beside ? &beside->GetSceneObject() : nullptr);
    tips.instance->SetActive(true);
    tips.goldSprite = PartOf<engine::ui::Sprite>(tips.instance, "Gold");
    tips.goldAmount = PartOf<Label>(tips.instance, "Gold/Amount");
    tips.followTarget = &tips.instance->AddComponent<UIFollowTarget>();
  }
  tips.character = character;
  tips.followTarget->target = anchor;
  tips.followTarget->disableIfInvisible = false;
  tips.followTarget->enableUpdate = false;
  // Stays hidden until OnShowFloatingCharGoldTips.
  tips.instance->SetActive(false);
}

void BattleUI::OnRemoveCharGoldTips(Character character) {
  const auto found = character ? goldTips_.find(character->networkID()) : goldTips_.end();
  // As with the numbers, a fighter whose id now belongs to another can't remove the other's tip.
  if (found == goldTips_.end() || found->second.character != character) return;
  const Object widget = found->second.instance;
  goldTips_.erase(found);
  if (widget) engine::Service<engine::World>().Destroy(*widget);
}

void BattleUI::OnShowFloatingCharGoldTips(Character character, std::string spriteName,
                                          std::string goldAmount) {
  const auto found = character ? goldTips_.find(character->networkID()) : goldTips_.end();
  // Any sprite name but "Gold" is ignored and leaves the tip as it was.
  if (found == goldTips_.end() || !found->second.instance || spriteName != "Gold") return;
  const FloatingCharGoldTips tips = found->second;
  // Moved and filled while still hidden, so the tip doesn't appear at its old place or with the
  // old amount.
  if (tips.followTarget) tips.followTarget->UpdateOnce(true);
  if (tips.goldAmount) tips.goldAmount->SetText(std::move(goldAmount));
  tips.instance->SetActive(true);
  Replay(tips.goldTweeners());
}

// Keeps the widget and its entry for the next showing; OnRemoveCharGoldTips destroys them.
void BattleUI::OnHideFloatingCharGoldTips(Character character) {
  const auto found = character ? goldTips_.find(character->networkID()) : goldTips_.end();
  if (found != goldTips_.end() && found->second.instance) found->second.instance->SetActive(false);
}

// ---- Objects and places

void BattleUI::OnAddTipText(SceneObject* object, Place anchor) {
  // Tips belong to scene objects, not fighters. A second announcement of the same object is
  // ignored, so the tip keeps its first anchor.
  if (!object || !anchor || !tipTextTemplate || tips_.contains(object->GetInstanceID())) return;
  TipTextInfo& tip = tips_[object->GetInstanceID()];
  tip.instance = &AddHUDChild(*tipTextTemplate, nullptr);
  tip.instance->SetActive(false);
  tip.lable = tip.instance->GetComponentInChildren<Label>(true);
  tip.followTarget = &tip.instance->AddComponent<UIFollowTarget>();
  tip.followTarget->target = anchor;
}

void BattleUI::OnRemoveTipText(SceneObject* object) {
  const auto found = object ? tips_.find(object->GetInstanceID()) : tips_.end();
  if (found == tips_.end()) return;
  const Object widget = found->second.instance;
  tips_.erase(found);
  if (widget) engine::Service<engine::World>().Destroy(*widget);
}

void BattleUI::OnShowTipText(SceneObject* object, bool display, std::string text) {
  if (!object) return;
  // Add the missing tip: the object may have been announced before this display existed.
  if (display && !tips_.contains(object->GetInstanceID()))
    OnAddTipText(object, object->GetTransform().Find("HudTextPivot"));
  // Looked up again, because OnAddTipText adds nothing if the object has no "HudTextPivot" or the
  // template is missing. A request to hide an unknown tip also ends here.
  const auto found = tips_.find(object->GetInstanceID());
  if (found == tips_.end() || !found->second.instance) return;
  const TipTextInfo& tip = found->second;
  // The text counts only when showing; hiding leaves the old one in the label.
  if (display && tip.lable) tip.lable->SetText(std::move(text));
  if (display && tip.followTarget) tip.followTarget->UpdateOnce(true);
  tip.instance->SetActive(display);
}

void BattleUI::OnSpawnPlayerDeadPosition(engine::Vector3 position, std::string name) {
  if (!playerDeadPositionTemplate) return;
  SceneObject& mark = AddHUDChild(*playerDeadPositionTemplate, nullptr);
  if (auto* const label = mark.GetComponentInChildren<Label>(true)) label->SetText(std::move(name));
  mark.SetActive(true);
  // The follower needs a transform as its target, but the message brings only a position, so an
  // empty object is created to hold it.
  SceneObject& place = engine::Service<engine::World>().CreateObject("DeadPosition");
  place.GetTransform().SetPosition(position);
  // Each death adds two objects, the mark and its place, and both must be kept to be cleaned up.
  deadPositions_.insert(deadPositions_.end(), {&mark, &place});
  UIFollowTarget& follower = mark.AddComponent<UIFollowTarget>();
  follower.target = &place.GetTransform();
  follower.UpdateOnce(false);
}

// The fighter is ignored: one shared tip serves every change of weapon, and a new change
// overwrites the name and restarts the animation.
void BattleUI::OnPlayerChangeWeaponTips(Character, std::string weaponName) {
  const Object& tip = floatingCharChangeWeaponTemplate;
  if (!tip) return;
  const Transform* const name = tip->GetTransform().Find("Name");
  if (auto* const label = PartOf<Label>(tip, "Name")) label->SetText(std::move(weaponName));
  tip->GetTransform().SetLocalPosition({});
  // The tweens are on the "Name" child, not on the tip itself.
  if (name) Replay(name->GetSceneObject().GetComponents<Tweener>());
  tip->SetActive(true);
}

void BattleUI::OnForcePowerTime(bool shown, float amount) {
  if (!progressBar) return;
  progressBar->SetActive(shown);
  // The value is written on hiding too, and passed on without clamping.
  if (auto* const bar = progressBar->GetComponent<engine::ui::ProgressBar>()) bar->SetValue(amount);
}

}  // namespace interface
