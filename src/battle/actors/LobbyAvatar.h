// The player's character outside battles, and the cameras that show it.
#pragma once

#include "engine/base/Curve.h"
#include "lockstep/states/CooldownBaseState.h"

namespace battle {

// The state in which the player's character stands in the lobby. Shows each of `effectObjs` when the
// animation reaches its frame.
class AvatarIdleState final : public CooldownBaseState {
 public:
  struct EffectObj {
    static void Describe(engine::TypeBuilder<EffectObj>& type);
    engine::Ref<engine::SceneObject> effectObj;
    bool keepOnEnd = false;
    engine::Ref<engine::Transform> bornPos;  // parent of `effectObj` while it shows
    int32_t startFrame = 0;
  };
  static void Describe(engine::TypeBuilder<AvatarIdleState>& type);
  std::vector<EffectObj> effectObjs;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void DoAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;
};

// Turns the lobby's camera with the scroll bar while the player drags the lobby's scroll view.
class LobbyCameraController final : public engine::Component {
 public:
  static constexpr float LOBBY_CAMERA_INIT_ANGLE = 140;
  static constexpr float LOBBY_CAMERA_ANGLE_RANGE = 70;
  static void Describe(engine::TypeBuilder<LobbyCameraController>& type);
  engine::Ref<engine::Component> lobbyUIScrollBar;
  engine::Ref<engine::Component> lobbyUIScrollView;
  void OnFrame() override;
};

// Moves the camera to the model that a new player has selected.
class CharacterCreation final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CharacterCreation>& type);
  engine::Ref<engine::Transform> cameraRoot;
  float duration = 1;  // seconds
  engine::Curve positionCurve = kSwing;
  engine::Curve rotationCurve = kSwing;

  void OnCharacterCreationLookPos(const std::string& modelName);
  void OnCreated() override;
  void OnFrame() override;

 private:
  struct PointInfo {
    static PointInfo From(const engine::Transform& transform) {
      return {transform.GetPosition(), transform.GetRotation()};
    }
    engine::Vector3 pos;
    engine::Quaternion rot;
  };
  static const engine::Curve kSwing;
  bool isChanging_ = false;
  float time_ = 0;
  PointInfo from_;
  PointInfo to_;
};

}  // namespace battle
