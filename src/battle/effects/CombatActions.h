// Actions that launch projectiles, play effects, call mounts, send commands, strengthen attacks and set
// marks.
#pragma once

#include "battle/data/ProjectileInfo.h"
#include "battle/effects/LogicActionBase.h"
#include "battle/fighters/GlobalActions.h"

namespace battle {

// Launches projectiles.
class GenerateProjectailAction final : public LogicActionBase {
 public:
  // Templates that replace those of `projectiles` at one level of the effect.
  struct ProjectileOverrideInfo {
    static void Describe(engine::TypeBuilder<ProjectileOverrideInfo>& type);
    int32_t level = 0;
    std::vector<engine::Ref<engine::SceneObject>> projectiles;
  };
  static void Describe(engine::TypeBuilder<GenerateProjectailAction>& type);

  std::vector<ProjectileInfo> projectiles;
  std::vector<ProjectileOverrideInfo> projectileOverrideInfos;

  // `name` is stored as the state that launched the projectile.
  static void Launch(const ProjectileInfo& info, FightableCharacter& self, FightableCharacter* target,
                     const std::string& name);

 protected:
  bool needTarget() const override { return false; }
  void Init(FightableCharacter& character) override;
  void Execute(FightableCharacter* self, FightableCharacter* target, const ActionArgs& args) override;

 private:
  // `overridden_[i]` replaces the template of `projectiles[i]`. Kept if an effect level has no overrides.
  std::vector<engine::Ref<engine::SceneObject>> overridden_;
};

// Shows a visual effect on a fighter.
class AddFXAction final : public LogicActionBase {
 public:
  static void Describe(engine::TypeBuilder<AddFXAction>& type);
  BaseFX fx;

 protected:
  void Execute(FightableCharacter& character, const ActionArgs& args) override;
};

// Asks the scripts for a mount when the effect starts.
class CallMountAction final : public LogicActionBase {
 public:
  struct MoveCameraInfo {
    static void Describe(engine::TypeBuilder<MoveCameraInfo>& type);
    float cameraDis = 0;
    float cameraMoveSpeed = 0;
  };
  static void Describe(engine::TypeBuilder<CallMountAction>& type);
  BaseFX startFX;
  BaseFX endFX;
  MoveCameraInfo moveCameraInfo;

 protected:
  void Init(FightableCharacter& character) override;

 private:
  void OnMountGone();
  engine::Ref<FightableCharacter> player_;
};

// Sends a command to the fighter's followers, or to the one that it follows.
class CharacterCommandAction final : public LogicActionBase {
 public:
  static void Describe(engine::TypeBuilder<CharacterCommandAction>& type);
  CharacterCommand command;

 protected:
  void Execute(FightableCharacter& character, const ActionArgs& args) override;
};

// Strengthens the attack that is going on.
class EnhanceAttackingAction final : public LogicActionBase {
 public:
  static void Describe(engine::TypeBuilder<EnhanceAttackingAction>& type);
  CharacterEnhancement enhancement;

 protected:
  void Init(FightableCharacter& character) override;
  void Execute(FightableCharacter& character, const ActionArgs& args) override;

 private:
  std::optional<CharacterEnhancement> fromData_;
};

// Sets or clears global marks, which triggers of state machines test.
class GlobalMarkLogicAction final : public LogicActionBase {
 public:
  static void Describe(engine::TypeBuilder<GlobalMarkLogicAction>& type);
  std::vector<GlobalMarkActionEx> globalMarkActions;

 protected:
  void Execute(FightableCharacter& character, const ActionArgs& args) override;
};

}  // namespace battle
