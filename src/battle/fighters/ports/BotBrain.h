// Controls a player in place of a person.
#pragma once

#include "engine/Component.h"

namespace battle {

class CloakGrass;

class BotBrain : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BotBrain>& type);

  // Returns the object's brain, and adds one if it has none. Set by battle/bots.
  static inline BotBrain* (*add)(engine::SceneObject& player) = nullptr;

  virtual void InitRobotSkillData() = 0;
  virtual void StartRobotAI() = 0;
  virtual void Clear() = 0;
  virtual void ResetSkillData() = 0;
  virtual void OnRelive() = 0;
  virtual void OnPlayExitGrass(CloakGrass& grass) = 0;
  virtual void OnUnlocked() = 0;
  // Called after each step of the player's state machine.
  virtual void OnStepped() = 0;
  virtual void OnBrainDespawned() = 0;

 protected:
  BotBrain() = default;
};

}  // namespace battle
