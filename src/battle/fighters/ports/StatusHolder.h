// A character's status effects, as the character itself and combat see them.
#pragma once

#include <functional>

#include "battle/data/AttackTypes.h"
#include "battle/data/CharacterTypes.h"
#include "engine/Component.h"
#include "math/LFloat.h"

namespace battle {

class Character;
class FightableCharacter;
struct CharacterEnhancement;
struct StatusEffectData;
using Lockstep::Math::LFloat;

enum class StatusEffectType : int32_t { Buff = 1, Debuff = 2 };

// A status effect of a character. The character has one object for each effect name, which it reuses each
// time it gets that effect.
class CharacterEffect : public engine::Component {
 public:
  // What happens when the effect is added while it already runs.
  enum class DuplicateDealType : int32_t { Discard, ResetDuration, AddDuration, Restart, Accumulate };

  static void Describe(engine::TypeBuilder<CharacterEffect>& type);

  std::string name;
  LFloat duration;  // seconds
  StatusEffectType effectType = StatusEffectType::Buff;
  DuplicateDealType duplicateDealType = DuplicateDealType::Discard;
  int32_t maxAccumulateTimes = 1;
  // A character with one of these kinds of invincibility can't get the effect.
  InvincibleStatusMask uselessOnInvincibleStatus = InvincibleStatusMask::None;

  StatusEffectData* effectData = nullptr;  // the row of the current level; may be null
  BuffType buffType = BuffType::None;      // set each time the effect is given
  int32_t accumulatedTimes = 0;

 protected:
  CharacterEffect() = default;
};
void DescribeType(engine::TypeBuilder<CharacterEffect::DuplicateDealType>& type);

class StatusHolder : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<StatusHolder>& type);

  engine::Ref<Character> owner;

  // True when the effect was started, or merged into the one that already runs.
  virtual bool AddStatus(CharacterEffect& effect, engine::SceneObject* maker,
                         std::string_view triggerBuffName) = 0;
  virtual bool RemoveStatus(std::string_view name, bool removeRemotely) = 0;
  virtual void RemoveAllStatuses() = 0;
  virtual void RemoveAllStatuses(const std::function<bool(const CharacterEffect&)>& check) = 0;
  virtual void RemoveAllDebuffs() = 0;
  virtual void OnFixedUpdate() = 0;
  // The first running effect of that name; null for none.
  virtual CharacterEffect* GetStatusEffect(std::string_view name) const = 0;
  virtual bool IsStatusAvailable(std::string_view name) const = 0;
  virtual bool ContainsDebuff() const = 0;
  virtual void GetAllStatusEffectNames(std::vector<std::string>& names) const = 0;
  virtual void DumpBuffer(std::string& text) const = 0;

  bool ContainsStatus(std::string_view name) const { return GetStatusEffect(name) != nullptr; }

 protected:
  StatusHolder() = default;
};

// The status effects that a character may get, by name.
class CharacterEffects {
 public:
  virtual ~CharacterEffects() = default;
  virtual CharacterEffect* GetStatusEffect(std::string_view name) const = 0;
};

// Creates the status effects of a character, below its object.
class EffectTemplates {
 public:
  // Null in programs without status effects.
  static inline EffectTemplates* current = nullptr;
  // Groups of effects to create, as bits. `ForPuppet` and `StageRandom` are the same bit: it creates both.
  enum Groups : int32_t { Common = 1, ForPlayer = 2, ForPuppet = 4, StageRandom = 4 };

  virtual ~EffectTemplates() = default;
  virtual std::shared_ptr<CharacterEffects> BuildRepository(engine::SceneObject& object, int32_t groups) = 0;
};

// Enhances or weakens single hits of the fighter on which it is registered.
class HitEnhancement {
 public:
  virtual ~HitEnhancement() = default;
  virtual bool EvaluateConditions(bool isAttacking, FightableCharacter* other, AttackType attackType,
                                  AttackSkillType attackSkillType, AttackDetailFlag attackDetailType) = 0;
  virtual void OnAssistChainTriggered() = 0;
  virtual const CharacterEnhancement& accumulatedEnhancement() const = 0;
};

}  // namespace battle
