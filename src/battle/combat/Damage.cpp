/*
 * Turns one hit into its consequences for the fighter of this component. OnCreated caches the
 * fighter, the effects and two sector cosines. OnAttacked then looks up the attacker's skill,
 * computes the damage, changes rage and HP, and goes on to the status effect, the next state and
 * the push. A skill with a negative factor takes a short path without damage. Listeners run
 * between these steps, so later ones first check that both fighters are still in play.
 * OnResilienceDamage is a separate entry that can break the fighter's balance without a hit.
 */
#include "battle/combat/Damage.h"

#include "battle/combat/CharacterAttackController.h"
#include "battle/combat/DamageFormula.h"
#include "battle/data/AttackInfo.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/LandedHit.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/StatusEffectShowData.h"
#include "battle/fighters/Player.h"
#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

// Effect and damage factor of the attacker's skill.
struct Damage::Skill {
  const AttackEffectItem& effect;
  LFloat efficiency;
};

namespace {

// For attacks without a skill: no status effect, no push.
const AttackEffectItem& DefaultEffect() {
  static const AttackEffectItem effect = [] {
    AttackEffectItem item;
    item.statusEffectProbability = LFloat::zero;
    return item;
  }();
  return effect;
}

// Whether the status effect of `data` is shown for a hit with the flags `status`: some effects only show for
// critical hits or hits from behind.
bool IsAffectedByBuff(const StatusEffectShowData* data, ChangeStatus status) {
  using Kind = StatusEffectShowData::DamageStatus;
  if (!data) return false;
  if (data->damageStatus == Kind::None) return true;
  return (data->damageStatus == Kind::Crit && HasAny(status, ChangeStatus::Crit)) ||
         (data->damageStatus == Kind::Back && HasAny(status, ChangeStatus::BackAttack));
}

// Returns the least cosine of a direction inside the sector. No direction reaches that of 0 degrees, and all
// reach that of 360, however cosines are rounded.
LFloat GetCosOfSector(LFloat degrees) {
  if (degrees <= LFloat::zero) return LFloat::two;
  if (degrees >= LFloat(360)) return -LFloat::two;
  // The sector spreads evenly to both sides, so half of it is compared: 120 degrees give the
  // cosine of 60, about 0.5.
  return Lockstep::Math::MathHelper::CosDegree(degrees * LFloat::half);
}

void Play(FightableCharacter& on, std::span<const BaseFX> fxs, std::span<const BaseAudioInfo> sounds) {
  StateComponent::PlayFXOnce(on.GetSceneObject(), fxs);
  // PlayAudioOnce gets copies, so the configured sounds stay as they are.
  std::vector<BaseAudioInfo> copies(sounds.begin(), sounds.end());
  StateComponent::PlayAudioOnce(on.GetSceneObject(), copies);
}

}  // namespace

void ParryData::Describe(engine::TypeBuilder<ParryData>& type) {
  using Self = ParryData;
  type.Fields<&Self::parryAngle, &Self::affectedTarget, &Self::fxOnAttacker, &Self::fxOnSelf,
              &Self::audioOnAttacker, &Self::audioOnSelf>();
}

void Damage::Describe(engine::TypeBuilder<Damage>& type) {
  using Self = Damage;
  type.Base<DamageReceiver>()
      .Fields<&Self::damageEffectProvider, &Self::defaultDeadStateName, &Self::backAttackAngle,
              &Self::parry>()
      .Methods<&Self::OnResilienceDamage>();
}

void Damage::OnCreated() {
  character_ = GetComponent<FightableCharacter>();
  const auto* const provider = damageEffectProvider ? damageEffectProvider->GetComponent<HitOnFX>() : nullptr;
  if (provider) damageFXs_ = provider->FXs;
  // Both angles are converted once here. Changing backAttackAngle or parry.parryAngle later has no
  // effect on hits until this runs again.
  cosBackAttAngle_ = GetCosOfSector(backAttackAngle);
  cosParryAngle_ = GetCosOfSector(parry.parryAngle);
}

// ---- One hit

bool Damage::OnAttacked(const Hit& hit, std::optional<DamageResult>& result) {
  // Emptied before any return, so that a value left from an earlier hit can't be taken for this
  // one's.
  result.reset();
  FightableCharacter& self = *character_;
  if (self.isDead || self.ContainsInvincibleStatus(InvincibleStatusMask::Invincible)) return false;
  // Listeners may return either fighter to its pool. The hit must not affect a returned one.
  const auto bothGoOn = [&] { return self.Lives() && hit.attacker.Lives(); };
  const auto [effect, efficiency] = FindSkill(hit);
  // Decided once, before damage and listeners can change where the fighters stand or look. The
  // default of 180 degrees gives a cosine of about 0, so the whole front half parries.
  const bool parried = hit.attacker.IsInFrontOf(self, cosParryAngle_);
  // A negative factor means a hit without damage, rage or hit effects. A parry prevents its push
  // but not its status effect. A factor of 0 doesn't come here, because FindSkill turns it into 1.
  if (efficiency < LFloat::zero) {
    const LandedHit touch{.attacker = hit.attacker,
                          .defender = self,
                          .attackStateName = hit.controller.GetCurrentCharacterStateName(),
                          .attackType = hit.info.attackType,
                          .attackSkillType = hit.info.attackSkillType};
    ApplyStatusEffect(hit.attacker, effect, hit.attacker.GetAttackingContext(touch));
    if (!parried && bothGoOn()) ApplyFlinch(hit, effect);
    return true;
  }

  DamageResult data;
  CalcDamage(hit, efficiency, data);
  ChangeRage(hit, efficiency);
  PlayHitOnData(hit, data.status);
  int32_t resisted = 0;
  const int32_t corrected = self.CorrectDamage(data.damage, resisted);
  if (corrected > 0) {
    StateComponent::PlayFXOnce(self.GetSceneObject(), damageFXs_);
    data.hited = true;
  }
  ChangeStatus status = data.status;
  // Fighters with a maximum below 1 are left out, or their 0 TP would count as broken. The flag
  // goes into the local copy, so the HP change and the listeners see it while `data.status` stays
  // as it was.
  if (self.curTP() <= 0 && self.maxTP() >= 1) status |= ChangeStatus::BreakTP;
  // The change comes back with its sign, so it is negated for `landed`: a change of -40 is an
  // actual damage of 40.
  const int32_t change = self.ChangeHPDefensively(-corrected, &hit.attacker, status, data.buffName, true, 0);
  const LandedHit landed{.attacker = hit.attacker,
                         .defender = self,
                         .attackStateName = hit.controller.GetCurrentCharacterStateName(),
                         .attackType = hit.info.attackType,
                         .attackSkillType = hit.info.attackSkillType,
                         .damage = corrected,
                         .actualDamage = -change,
                         .status = status};
  const FightContext attacking = bothGoOn() ? hit.attacker.OnAttacking(landed) : FightContext();
  // Both contexts are taken before self.OnAttacked, so what its listeners do can't alter how they
  // are built. `attacking` serves the status effect further down, `attacked` the parry.
  const FightContext attacked = parried ? self.GetAttackedContext(landed) : FightContext();
  if (bothGoOn()) self.OnAttacked(landed);
  if (parried && bothGoOn()) {
    self.OnParried(attacked);
    if (bothGoOn()) ApplyParryEffect(hit, effect);
  }
  // Stored before the early returns below, so the caller gets the damage even if a fighter has
  // left play. `hitBlock` stays false on those paths, since it is set only after the flinch.
  result = data;
  if (!self.Lives()) return true;
  if (self.isDead) {
    // Enter the dead state even if the attacker is gone: nothing else does it.
    if (!TransitToState(effect.deadStateName)) TransiteToDefaultDeadState();
    if (parried || !bothGoOn()) return true;
  } else {
    if (bothGoOn()) ApplyStatusEffect(hit.attacker, effect, attacking);
    // A parried hit has had its push in ApplyParryEffect, so it skips both the injured state and
    // the flinch.
    if (parried || !bothGoOn()) return true;
    ApplyInjureState(hit.info, effect);
    if (!bothGoOn()) return true;
  }
  // A fighter that has just died comes here too, so its body can still be pushed.
  result->hitBlock = !ApplyFlinch(hit, effect);
  return true;
}

// With 10 resilience left, a damage of 4 leaves 6 and returns false; another 6 reaches 0, starts
// the break state and returns true. A fighter already at 0 is skipped, so the break can't start
// again until its resilience has come back.
bool Damage::OnResilienceDamage(float resilienceDamage, const engine::EngineCollider* attackCollider) {
  FightableCharacter& self = *character_;
  if (resilienceDamage == 0 || self.resilience <= 0) return false;
  self.resilience -= resilienceDamage;
  if (attackCollider && attackCollider->isTrigger) self.ResetResilienceRevertTime();
  self.OnResilienceChanged(resilienceDamage);
  if (self.resilience > 0) return false;
  BaseState* const own = FindState(self.breakResilienceState);
  // Injury stands in when breakResilienceState is empty or unknown to the fighter.
  BaseState* const broken = own ? own : FindState("Injury");
  const bool isRefused = broken && !self.fsm()->ChangeActiveState(broken, nullptr);
  // The state change may have taken the fighter out of play. It is then left alone, but the break
  // still counts.
  if (!self.Lives()) return true;
  self.ExitChangeResilienceState();
  // Otherwise the resilience comes back at the end of that state.
  if (isRefused) self.RestoreResilience();
  return true;
}

Damage::Skill Damage::FindSkill(const Hit& hit) {
  const AttackInfo& info = hit.info;
  // Shared by all calls, so after a failed search it may still hold an earlier skill. It is read
  // only if `found`.
  static SkillInitiativeData skill;
  const bool found = info.skillID > 0 ? hit.attacker.FindSkillData(info.skillID, skill)
                                      : hit.attacker.FindSkillData(info.stateName, skill);
  const AttackEffectItem* effect = nullptr;
  LFloat efficiency = LFloat::one;
  if (found) {
    // A number that gives a negative index picks the first entry instead.
    const auto pick = [](int32_t number) { return std::max(0, UtilEx::GetIndexToArray(number)); };
    efficiency = UtilEx::GetValueByIndex(skill.efficiencies, pick(info.specifiedAttackIndex), LFloat::zero);
    effect = SkillDataManager::GetAttackEffectItem(
        UtilEx::GetValueByIndex(skill.effectIDs, pick(info.effectID), core::EncryptedInt()));
  }
  if (const auto* const player = engine::As<Player>(&hit.attacker)) {
    if (player->projectileFollowData) efficiency *= player->projectileFollowData->followTargetCoefficient;
    // The factors multiply: 1.5 from the skill and a duoAmmoCoefficient of 0.5 give 0.75.
    if (player->doubleAttack && player->weaponDoubleAttackData) {
      efficiency *= player->weaponDoubleAttackData->duoAmmoCoefficient;
    }
  }
  // A factor of 0, whether from the skill's fallback value or from a coefficient, becomes 1, so
  // the hit counts in full.
  return {effect ? *effect : DefaultEffect(), efficiency == LFloat::zero ? LFloat::one : efficiency};
}

// Gathers the bonuses of both sides and feeds them through DamageFormula. Attack 100 against
// defence 40 leaves 60; an uncharged factor of 1.5 makes it 90, and a resistance of 0.5 brings it
// to 45.
void Damage::CalcDamage(const Hit& hit, LFloat efficiency, DamageResult& data) {
  CharacterEnhancement attBatEnh;
  CharacterEnhancement defBatEnh;
  const StatusEffectShowData* attData = nullptr;
  const StatusEffectShowData* attTag = nullptr;
  const StatusEffectShowData* defData = nullptr;
  const StatusEffectShowData* defTag = nullptr;
  FightableCharacter& self = *character_;
  hit.attacker.CalcBattleEnhancement(true, hit.info, &self, {}, attBatEnh, attData, attTag);
  self.CalcBattleEnhancement(false, hit.info, &hit.attacker, {}, defBatEnh, defData, defTag);
  // The bonuses are merged into copies. Merging into the fighters' own enhancements would make
  // them pile up from hit to hit.
  CharacterEnhancement attEnh = hit.attacker.enhancement;
  attEnh.Merge(hit.controller.GetAttackingEnhancement());
  attEnh.Merge(attBatEnh);
  CharacterEnhancement defEnh = self.enhancement;
  defEnh.Merge(defBatEnh);

  namespace Formula = DamageFormula;
  // The ratio comes before the points: 100 with a ratio of 0.5 and 20 points gives 170.
  const int32_t attack = Formula::Enhanced(hit.attacker.attack(), attEnh.attackEnh, attEnh.attackValueEnh);
  const int32_t defence = Formula::Enhanced(self.defence(), defEnh.defenceEnh, defEnh.defenceValueEnh);
  const LFloat charged = Formula::Charged(efficiency, hit.info.storageValue, hit.info.maxStoreMultiple);
  data.baseDamage = Formula::Damage(attack, defence, charged, defEnh.damResistEnh);
  data.damage = data.baseDamage + data.extraDamage;

  // The result has room for one name. The attacker's effect goes first, and the defender's is
  // named only if the attacker's isn't shown.
  if (IsAffectedByBuff(attData, data.status)) {
    data.buffName = attData->name;
  } else if (IsAffectedByBuff(defData, data.status)) {
    data.buffName = defData->name;
  }
  const auto* const player = engine::As<Player>(&hit.attacker);
  if (IsAffectedByBuff(attTag, data.status) && player && player->isSelf())
    hit.attacker.OnBuffTagTriggered(*attTag);
}

void Damage::ChangeRage(const Hit& hit, LFloat efficiency) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!settings) return;
  character_->ChangeRageValue((settings->rageValueOptions.injuredRageValue * efficiency).ToInt());
  hit.attacker.ChangeRageValue((settings->rageValueOptions.attackRageValue * efficiency).ToInt());
}

void Damage::PlayHitOnData(const Hit& hit, ChangeStatus status) {
  const HitOnInfo* const own = hit.info.hitOnInfo();
  const HitOnInfo& info = own ? *own : hit.controller.GetHitOnInfo();
  // A window's own hit effects replace the controller's. If several flags are set, just one group
  // plays: critical goes before back attack, and back attack before break attack.
  const HitOnData& data = HasAny(status, ChangeStatus::Crit)          ? info.crit
                          : HasAny(status, ChangeStatus::BackAttack)  ? info.backAttack
                          : HasAny(status, ChangeStatus::BreakAttack) ? info.breakAttack
                                                                      : info.normal;
  StateComponent::PlayFXOnce(character_->GetSceneObject(), data.FXs);
  if (!data.audio) return;
  BaseAudioInfo sound = *data.audio;
  StateComponent::PlayAudioOnce(character_->GetSceneObject(), {&sound, 1});
}

// ---- Other effects of a hit

void Damage::ApplyStatusEffect(FightableCharacter& attacker, const AttackEffectItem& effect,
                               const FightContext& context) {
  if (effect.statusEffectName.empty()) return;
  const bool fromBehind = effect.applyStatusEffectByDir && attacker.IsInBackOf(*character_, cosBackAttAngle_);
  // The probability for the back needs both an effect that asks for the direction and an attacker
  // in the rear sector. Otherwise the general one counts.
  if (UtilEx::TestRatio(fromBehind ? effect.statusEffectProbabilityAtBack : effect.statusEffectProbability)) {
    character_->AddAttackStatusEffect(effect.statusEffectName, effect.statusEffectLevel,
                                      effect.statusEffectTime, &attacker, context);
  }
}

// A negative distance pulls the fighter towards `flinchCenter`. The pull is one unit shorter, and ends at
// least one unit before the centre.
LFloat Damage::ShortenPull(const Hit& hit, LFloat distance) const {
  if (distance >= LFloat::zero) return distance;
  const LFloat away = (character_->transform3D()->position() - hit.flinchCenter).magnitude();
  // A pull of -5 with the centre 3 units away gives 1 - 3 = -2, which stops one unit short. At 0.5
  // units away it gives 0.5, a small push outwards.
  return LFloat::one - std::min(-distance, away);
}

bool Damage::ApplyFlinch(const Hit& hit, const AttackEffectItem& effect) {
  FightableCharacter& self = *character_;
  // Set before the test below, so a fighter that resists still learns its attacker and doesn't
  // keep the push distance of an earlier hit.
  self.attackerName = hit.attacker.GetSceneObject().GetName();
  self.flinch = LFloat::zero;
  if (!self.CanBeFlinched(hit.info.attackType, false)) return false;
  VTCharacterMoveAgent* const agent = self.moveAgent();
  if (effect.turnAround != 0 && !self.IsBlocked() && agent) {
    // A positive turnAround makes the fighter face against the push, a negative one along it.
    agent->LookTo(effect.turnAround > 0 ? -hit.flinchDirection : hit.flinchDirection);
  }
  LVector3 move;
  if (effect.attackFlinch != LFloat::zero && self.flinchFactor != LFloat::zero) {
    const LFloat distance =
        ShortenPull(hit, effect.attackFlinch * self.flinchFactor * hit.attacker.floatFactor);
    // The attacker's floatFactor is used up by this push. Left as it was, it would scale the
    // following ones too.
    hit.attacker.floatFactor = LFloat::one;
    move = hit.flinchDirection * distance;
    if (agent) agent->Move(move, effect.attackFlinchTime, hit.info.isPenetrateWall);
    self.flinch = distance;
  }
  self.flinchDirection = hit.flinchDirection;
  self.attackFlinch = effect.attackFlinch;
  self.flinchMoveTo = move;
  return true;
}

void Damage::ApplyParryEffect(const Hit& hit, const AttackEffectItem& effect) {
  // Unlike in ApplyFlinch, the attacker's floatFactor is neither used nor reset, so it waits for
  // the next flinch.
  const LFloat distance = ShortenPull(hit, effect.attackFlinch * character_->flinchFactor);
  const auto push = [&](FightableCharacter& fighter, const LVector3& way) {
    if (distance != LFloat::zero && fighter.CanBeFlinched(hit.info.attackType, true) && fighter.moveAgent()) {
      fighter.moveAgent()->Move(way, effect.attackFlinchTime, false);
    }
  };
  // Both passes this test and the one below. The attacker's side also needs a melee skill, so a
  // parried shot doesn't throw the shooter back.
  if (parry.affectedTarget != ParryData::Target::Self &&
      hit.info.attackSkillType == AttackSkillType::MeleeSkill) {
    Play(hit.attacker, parry.fxOnAttacker, parry.audioOnAttacker);
    push(hit.attacker,
         -hit.attacker.transform3D()->forward() * (distance < LFloat::zero ? -distance : distance));
  }
  if (parry.affectedTarget != ParryData::Target::Attacker) {
    Play(*character_, parry.fxOnSelf, parry.audioOnSelf);
    push(*character_, hit.flinchDirection * distance);
  }
}

void Damage::ApplyInjureState(const AttackInfo& context, const AttackEffectItem& effect) {
  // If nextStateName is empty or unknown, the fighter stays in its current state.
  if (character_->CanBeInjured(context.attackType, false)) TransitToState(effect.nextStateName);
}

// ---- States

BaseState* Damage::FindState(const std::string& stateName) const {
  return stateName.empty() || !character_ ? nullptr : character_->GetStateByName(stateName);
}

bool Damage::TransitToState(const std::string& stateName) {
  BaseState* const state = FindState(stateName);
  if (state) character_->ChangeActiveState(state);
  // Tells that the state exists, not that the fighter entered it. OnAttacked therefore tries the
  // default dead state only when the skill's own can't be found.
  return state != nullptr;
}

void Damage::TransiteToDefaultDeadState() {
  // A building may do without a dead state, so nothing is logged for it.
  if (TransitToState(defaultDeadStateName) || !character_ || character_->isBuilding()) return;
  engine::Log::Error("Cannot find default dead state [{0}] on character [{1}].", defaultDeadStateName,
                     character_->GetSceneObject().GetName());
}

BaseState* Damage::GetDefualtDeadState() const {
  return character_->GetStateByName(defaultDeadStateName);
}

}  // namespace battle
