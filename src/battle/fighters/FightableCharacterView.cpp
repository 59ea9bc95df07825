// A fighter's bars and texts, and its lines in the dumps that clients compare when they disagree.
#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "engine/As.h"
#include "engine/base/Format.h"

namespace battle {

using core::Messenger;
using engine::Format;

void FightableCharacter::InitUI() {
  Character::InitUI();
  Messenger::Broadcast(MessengerEvents::ON_ADD_FLOATING_TEXT, this, &GetFloatingPivot("FloatingTextPivot"));
  // UnintUI tests the same flag, so it must not change between the two calls, or the add and
  // remove messages won't pair up.
  if (isFloatingCharInfoEnabled) {
    Messenger::Broadcast(MessengerEvents::ON_ADD_FLOATING_CHAR_INFO, this,
                         &GetFloatingPivot("FloatingCharInfoPivot"));
  }
}

void FightableCharacter::UnintUI() {
  Character::UnintUI();
  Messenger::Broadcast(MessengerEvents::ON_REMOVE_FLOATING_TEXT, this);
  if (isFloatingCharInfoEnabled) Messenger::Broadcast(MessengerEvents::ON_REMOVE_FLOATING_CHAR_INFO, this);
}

void FightableCharacter::SetHeadInfo(engine::Transform* headInfoTR, bool ignoreLvFmt) {
  if (!headInfoTR || !CharacterView::current) return;
  headInfo_ = CharacterView::current->GetLoadedHeadInfo(headInfoTR->GetSceneObject());
  if (!headInfo_) return;
  // Claim the head info first: SetHeadIcon below goes through headInfo(), which returns null while
  // another fighter is the bearer.
  headInfo_->bearer = this;
  headInfo_->ignoreLvFmt = ignoreLvFmt;
  // Applies the icon remembered from calls made before there was a head info.
  SetHeadIcon(headIcon_);
  headInfo_->SetHP(curHP(), maxHP(), *this);
  headInfo_->SetResilience(resilience, maxResilience);
  headInfo_->SetTP(curTP(), maxTP());
}

HeadInfo* FightableCharacter::headInfo() const {
  // A head info may pass to another fighter while this one still refers to it. Checking the bearer
  // keeps this fighter from writing on the other's bars; one without a bearer still counts as
  // ours.
  const bool isOurs = headInfo_ && (!headInfo_->bearer || headInfo_->bearer == this);
  return isOurs ? headInfo_.Get() : nullptr;
}

void FightableCharacter::SetHeadIcon(const std::string& icon) {
  if (headInfo()) headInfo()->SetHeadIcon(icon);
  // Remembered even without a head info, for SetHeadInfo to apply later. The address test skips
  // the self-assignment when that method passes headIcon_ itself.
  if (&icon != &headIcon_) headIcon_ = icon;
}

void FightableCharacter::OnResilienceChanged(float) {
  // The argument is ignored, so resilience must already hold its new value.
  if (headInfo()) headInfo()->SetResilience(resilience, maxResilience);
  Messenger::Broadcast(MessengerEvents::ON_SELF_CHARACRER_RESILIENCE_CHANGED, this);
}

bool FightableCharacter::IgnoreHPFloatingText(const FightableCharacter* maker) const {
  const auto* const player = engine::As<Player>(this);
  // True only for changes without a maker on anyone but this device's own player.
  return !maker && !(player && player->isSelf());
}

void FightableCharacter::Dump(engine::JsonObject& json) {
  Character::Dump(json);
  json.Set("curHP", curHP());
  json.Set("maxHP", maxHP());
  json.Set("attack", attack());
  json.Set("defence", defence());
  // Reading resets the counter, so it covers the time since the last dump. DumpBuffer shares it:
  // whichever runs second prints 0.
  json.Set("lockOppTimes", std::exchange(values_.lockOppTimes, 0));
}

void FightableCharacter::DumpBuffer(std::string& text) {
  // Clients compare this text, so it must hold only values that should agree on all of them.
  text += Format("id:{0} go:{1} isMount:{2} ", networkID(), GetSceneObject().GetName(), isMount);
  Character::DumpBuffer(text);
  text += Format("curHP:{0} maxHP:{1} attack:{2} defence:{3} ", curHP(), maxHP(), attack(), defence());
  text += Format("foodRadius:{0} ", GetAdjustedFoodPickRadius(LFloat::zero));
  // Cleared on reading, so a name appears in one dump only.
  text += Format("atkerName: {0} ", std::exchange(attackerName, {}));
  if (flinch != LFloat::zero) {
    // Raw values reveal small differences that a rounded number could hide.
    text += Format("flinch: {0} atkFlinch: {1} ", flinch.RawValue(), attackFlinch.RawValue());
    text += Format("fMoveTo:({0},{1},{2}) ", flinchMoveTo.x.RawValue(), flinchMoveTo.y.RawValue(),
                   flinchMoveTo.z.RawValue());
    text += Format("fDir:({0},{1},{2}) ", flinchDirection.x.RawValue(), flinchDirection.y.RawValue(),
                   flinchDirection.z.RawValue());
  }
  text += Format("locks:{0} ", std::exchange(values_.lockOppTimes, 0));
  if (const FightableCharacter* const opponent = lockedOpponent()) {
    const std::string& name = opponent->GetSceneObject().GetName();
    // Cuts the name at the first bracket: "Boar(Clone)" with id 12 prints "lock:Boar12". Without a
    // bracket find returns npos, and substr keeps the whole name.
    text += Format("lock:{0}{1} ", name.substr(0, name.find('(')), opponent->networkID());
  } else {
    text += "lock:false ";
  }
  if (moveAgent()) moveAgent()->DumpBuffer(text);
  if (statusController()) statusController()->DumpBuffer(text);
}

}  // namespace battle
