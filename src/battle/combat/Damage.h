// Resolves the hits on a fighter: damage, status effects, flinching and the next state.
#pragma once

#include "battle/combat/Hit.h"
#include "battle/data/AttackEffectItem.h"
#include "battle/data/HitOnInfo.h"
#include "battle/fighters/FightableCharacter.h"
#include "engine/scene/physics/EngineCollider.h"

namespace battle {

struct DamageResult {
  int32_t damage = 0;
  int32_t baseDamage = 0;
  int32_t extraDamage = 0;
  ChangeStatus status = ChangeStatus::None;
  std::string buffName;
  bool hitBlock = false;  // the target did not flinch
  bool hited = false;     // some damage got through shields
};

// How hits from the front are parried.
struct ParryData {
  enum class Target : int32_t { Attacker, Self, Both };
  static void Describe(engine::TypeBuilder<ParryData>& type);

  // Degrees of the sector in front of the fighter. Every hit from there counts as parried.
  LFloat parryAngle = LFloat(180);
  Target affectedTarget = Target::Attacker;
  std::vector<BaseFX> fxOnAttacker;
  std::vector<BaseFX> fxOnSelf;
  std::vector<BaseAudioInfo> audioOnAttacker;
  std::vector<BaseAudioInfo> audioOnSelf;
};

class Damage final : public DamageReceiver {
 public:
  static void Describe(engine::TypeBuilder<Damage>& type);

  engine::Ref<engine::SceneObject> damageEffectProvider;
  std::string defaultDeadStateName = "Dead";
  // Degrees of the sector behind the fighter. For hits from there, a status effect may have another
  // probability.
  LFloat backAttackAngle = LFloat(120);
  ParryData parry;

  // False when the hit is ignored. `result` stays empty for a hit that only gives a status effect.
  bool OnAttacked(const Hit& hit, std::optional<DamageResult>& result);

  // For scripts and messages: reduces the fighter's resilience without a hit. True when it runs out and the
  // fighter loses its balance.
  bool OnResilienceDamage(float resilienceDamage, const engine::EngineCollider* attackCollider);

  // False when the fighter's state machine has no such state.
  bool TransitToState(const std::string& stateName);
  void TransiteToDefaultDeadState() override;
  BaseState* GetDefualtDeadState() const override;

  void OnCreated() override;

 private:
  struct Skill;
  static Skill FindSkill(const Hit& hit);
  void CalcDamage(const Hit& hit, LFloat efficiency, DamageResult& data);
  void ChangeRage(const Hit& hit, LFloat efficiency);
  void PlayHitOnData(const Hit& hit, ChangeStatus status);
  // `context` is that of the attacker's hit.
  void ApplyStatusEffect(FightableCharacter& attacker, const AttackEffectItem& effect,
                         const FightContext& context);
  LFloat ShortenPull(const Hit& hit, LFloat distance) const;
  bool ApplyFlinch(const Hit& hit, const AttackEffectItem& effect);
  void ApplyParryEffect(const Hit& hit, const AttackEffectItem& effect);
  void ApplyInjureState(const AttackInfo& context, const AttackEffectItem& effect);
  BaseState* FindState(const std::string& stateName) const;

  std::vector<BaseFX> damageFXs_;
  engine::Ref<FightableCharacter> character_;
  LFloat cosBackAttAngle_;
  LFloat cosParryAngle_;
};

}  // namespace battle
