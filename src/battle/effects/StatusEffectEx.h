// The status effect that templates use. It adds immunity, conflicts with and dependence on other effects,
// looks and sounds.
#pragma once

#include "battle/effects/StatusEffect.h"
#include "battle/fighters/FightableCharacter.h"

namespace battle {

class StatusEffectEx final : public StatusEffect {
 public:
  struct StatusFX : BaseFX {
    static void Describe(engine::TypeBuilder<StatusFX>& type);
    bool keepOnEnd = false;
  };
  struct StatusAudio : BaseAudioInfo {
    static void Describe(engine::TypeBuilder<StatusAudio>& type);
    bool keepOnEnd = false;
  };
  // The visual effect that replaces `statusFX` on characters with the same `fxClass`.
  struct ClassifiedFX {
    static void Describe(engine::TypeBuilder<ClassifiedFX>& type);
    std::string fxClass;
    StatusFX fx;
  };
  static void Describe(engine::TypeBuilder<StatusEffectEx>& type);

  std::vector<std::string> repulsiveStatusEffects;  // effects removed when this one starts
  std::vector<std::string> dependentStatusEffects;  // runs only alongside one of these; empty for always
  StatusFX statusFX;
  std::vector<ClassifiedFX> classifiedFXs;
  StatusAudio statusAudio;
  bool enableAccumulatedTag = false;
  StatusFX accumulatedTagFX;  // shows the number of stacks
  bool isStageRandomEffect = false;

  bool Validate(engine::SceneObject& carrier) override;
  void OnStart() override;
  bool OnUpdate() override;
  void OnFinish() override;

 protected:
  LFloat GetAdjustedDuration() const override;
  void OnAccumulate() override;
  void OnAccumulationDecrease() override;

 private:
  bool CheckDependencies() const;
  void Play(StatusFX& fx);
  void Stop(StatusFX& fx, bool evenKept);
  void RefreshTag();

  engine::Ref<FightableCharacter> character_;
  StatusFX currentFX_;
};

}  // namespace battle
