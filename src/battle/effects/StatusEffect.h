// A status effect on a character: how long it lasts, what becomes of a second one, and the logics that do its
// work. It may run in several stacks, each with its own time and level.
#pragma once

#include "battle/fighters/ports/StatusHolder.h"
#include "engine/LifeRef.h"

namespace battle {

class BaseSubLogic;
class ShieldLogic;

class StatusEffect : public CharacterEffect {
 public:
  // When it ends by itself.
  enum class Lifecycle : int32_t { Duration, Once, Forever, AllLogicDone, DurationOrDone };
  // Whose time counts once a stack joins.
  enum class AccumulateDurationType : int32_t { UseSelfDuration, UseFirstDuration, UseLastDuration };
  enum class EffectDamageType : int32_t { None, Heal, Burn };

  // One stack.
  struct InnerData {
    Lifecycle lifecycle;
    LFloat duration;
    const StatusEffectData* effectData;
    LFloat remainDuration;
    // Whether it goes on after this tick.
    bool Update();
  };

  static void Describe(engine::TypeBuilder<StatusEffect>& type);

  Lifecycle lifecycle = Lifecycle::Duration;
  std::string effectTag;  // two with one tag never run side by side; the name when empty
  EffectDamageType effectDamageType = EffectDamageType::None;
  AccumulateDurationType accumulateDurationType = AccumulateDurationType::UseSelfDuration;
  std::vector<engine::Ref<BaseSubLogic>> subLogics;

  engine::Ref<engine::SceneObject> owner;      // the carrier's object
  engine::LifeRef<engine::SceneObject> maker;  // whose action gave it
  bool isRunning = false;
  bool isFinishing = false;  // inside OnFinish
  LFloat maxDuration;        // over all stacks
  LFloat remainDuration;
  bool markedAsRemoveRemotely = false;
  engine::Event<> onPreFinished;
  engine::Ref<ShieldLogic> shieldLogic;

  virtual bool Validate(engine::SceneObject& carrier);
  bool Setup(engine::SceneObject& carrier, engine::SceneObject* giver);
  // An effect of the same tag comes while this one runs. False: it takes this one's place.
  bool Merge(StatusEffect& other);
  virtual void OnStart();
  // False once it is over.
  virtual bool OnUpdate();
  virtual void OnFinish();
  bool IsAnyLogicAvailable() const;
  // As designers set it.
  void Renew();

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

  std::vector<InnerData> innerDataList_;  // the oldest first
  LFloat templateDuration_;
};
void DescribeType(engine::TypeBuilder<StatusEffect::EffectDamageType>& type);

}  // namespace battle
