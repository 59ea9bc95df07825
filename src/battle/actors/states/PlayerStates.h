// Small states of players: a dodge that shows where it goes, a scripted view, the use of things.
#pragma once

#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/ports/PartRef.h"

namespace battle {

class Interactive;

// The stick blends its animation.
class LockDodgeState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<LockDodgeState>& type) { type.Base<CharacterBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
};

// Everybody's AI stands still while a camera of the designers shows the scene.
class CustomizeCameraState final : public GameObjectBaseState {
 public:
  static void Describe(engine::TypeBuilder<CustomizeCameraState>& type);
  engine::Ref<engine::SceneObject> customizedCamera;
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void OnDestroyed() override;

 private:
  CustomizedCamera camera_;
};

// Uses the thing that the player stands at.
class PlayerInteractState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<PlayerInteractState>& type);
  bool endOnCompleted = false;
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;

 private:
  PartRef<Interactive> interObj_;
  bool completed_ = false;
};

}  // namespace battle
