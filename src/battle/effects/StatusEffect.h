// A status effect on a character: its duration, how it combines with the next one of its kind, and its
// logics. It may run in several stacks, each with its own time and level.
#pragma once

#include "battle/fighters/ports/StatusHolder.h"
#include "engine/LifeRef.h"

namespace battle {

class BaseSubLogic;
class ShieldLogic;

class StatusEffect : public CharacterEffect {
 public:
  // The condition that ends the effect.
  enum class Lifecycle : int32_t { Duration, Once, Forever, AllLogicDone, DurationOrDone };
  // The remaining time of the stacks after one is added: each stack keeps its own, all take the
  // shortest, or all begin again.
  enum class AccumulateDurationType : int32_t { UseSelfDuration, UseFirstDuration, UseLastDuration };
  enum class EffectDamageType : int32_t { None, Heal, Burn };

  // The state of one stack of the effect.
  struct InnerData {
    Lifecycle lifecycle;
    LFloat duration;
    const StatusEffectData* effectData;
    LFloat remainDuration;
    // Runs one tick; false when the stack has ended.
    bool Update();
  };

  static void Describe(engine::TypeBuilder<StatusEffect>& type);

  Lifecycle lifecycle = Lifecycle::Duration;
  std::string effectTag;  // effects with the same tag never run together; if empty, the name is the tag
  EffectDamageType effectDamageType = EffectDamageType::None;
  AccumulateDurationType accumulateDurationType = AccumulateDurationType::UseSelfDuration;
  std::vector<engine::Ref<BaseSubLogic>> subLogics;

  engine::Ref<engine::SceneObject> owner;      // the object that has the effect
  engine::LifeRef<engine::SceneObject> maker;  // the object whose action gave the effect
  bool isRunning = false;
  bool isFinishing = false;  // true while OnFinish runs
  LFloat maxDuration;        // seconds; sum over all stacks
  LFloat remainDuration;
  bool markedAsRemoveRemotely = false;
  engine::Event<> onPreFinished;
  engine::Ref<ShieldLogic> shieldLogic;

  virtual bool Validate(engine::SceneObject& carrier);
  bool Setup(engine::SceneObject& carrier, engine::SceneObject* giver);
  // Combines a new effect of the same tag with this running one. False when the new one must replace it.
  bool Merge(StatusEffect& other);
  virtual void OnStart();
  // False once the effect is over.
  virtual bool OnUpdate();
  virtual void OnFinish();
  bool IsAnyLogicAvailable() const;
  // Goes on with the time that the same effect had left on the character's last body.
  void Resume(LFloat seconds);

  void OnCreated() override;

 protected:
  virtual LFloat GetAdjustedDuration() const { return duration; }
  virtual void OnAccumulate() { ++accumulatedTimes; }
  virtual void OnAccumulationDecrease() { --accumulatedTimes; }

 private:
  InnerData MakeStack() const;
  void Accumulate();
  void AccumulateDuration();
  bool UpdateStacks();

  std::vector<InnerData> innerDataList_;  // stacks, the oldest first
};
void DescribeType(engine::TypeBuilder<StatusEffect::EffectDamageType>& type);

}  // namespace battle
