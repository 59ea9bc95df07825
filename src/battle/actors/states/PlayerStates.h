// Small states of players: a dodge, a scene shown by a special camera, the use of an interactive object.
#pragma once

#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/ports/PartRef.h"

namespace battle {

class Interactive;

// A dodge whose animation blends by the direction of the stick.
class LockDodgeState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<LockDodgeState>& type) { type.Base<CharacterBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
};

// Shows the scene through the camera `customizedCamera`, and locks the AI of all characters meanwhile.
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

// Uses the interactive object that the player stands at.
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
