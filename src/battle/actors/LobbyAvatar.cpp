/*
 * Plays the effects that belong to a character's idle animation and moves two cameras. The idle
 * state hides its effects in Init, shows each one from DoAction when its own frame comes, and
 * hides those not kept in StateEnded. The lobby's camera follows the scroll bar, but only during a
 * drag. The creation camera waits for a message that names a model, stores both ends of the way,
 * and then covers it bit by bit in OnFrame.
 */
#include "battle/actors/LobbyAvatar.h"

#include "core/MessengerEvents.h"
#include "core/SceneOperations.h"
#include "engine/As.h"
#include "engine/InterfaceParts.h"

namespace battle {

// ---- The avatar

void AvatarIdleState::EffectObj::Describe(engine::TypeBuilder<EffectObj>& type) {
  using Self = EffectObj;
  type.Fields<&Self::effectObj, &Self::keepOnEnd, &Self::bornPos, &Self::startFrame>();
}

void AvatarIdleState::Describe(engine::TypeBuilder<AvatarIdleState>& type) {
  engine::Registry::Add<EffectObj>();
  type.Base<CooldownBaseState>().Fields<&AvatarIdleState::effectObjs>();
}

void AvatarIdleState::Init(AIBehaviors& fsm, const InitParam* param) {
  CooldownBaseState::Init(fsm, param);
  for (const EffectObj& info : effectObjs) {
    if (info.effectObj) info.effectObj->SetActive(false);
  }
}

void AvatarIdleState::DoAction(AIBehaviors& fsm) {
  CooldownBaseState::DoAction(fsm);
  for (const EffectObj& info : effectObjs) {
    if (!info.effectObj || !IsFrameJustMatched(info.startFrame)) continue;
    engine::Transform& transform = info.effectObj->GetTransform();
    transform.SetParent(info.bornPos.Get());
    transform.SetPosition({});
    transform.SetRotation({});
    info.effectObj->SetActive(true);
  }
}

void AvatarIdleState::StateEnded(AIBehaviors& fsm) {
  CooldownBaseState::StateEnded(fsm);
  for (const EffectObj& info : effectObjs) {
    if (info.effectObj && !info.keepOnEnd) info.effectObj->SetActive(false);
  }
}

// ---- The lobby's camera

void LobbyCameraController::Describe(engine::TypeBuilder<LobbyCameraController>& type) {
  using Self = LobbyCameraController;
  type.Base<Component>();
  type.Fields<&Self::lobbyUIScrollBar, &Self::lobbyUIScrollView>();
  type.Properties<&Self::lobbyUIScrollBar, &Self::lobbyUIScrollView>();
}

void LobbyCameraController::OnFrame() {
  const auto* const view = engine::As<engine::DraggedView>(lobbyUIScrollView.Get());
  const auto* const bar = engine::As<engine::ShownValue>(lobbyUIScrollBar.Get());
  // A component that lacks the needed interface gives null here, and the camera then stays as it
  // is.
  if (!view || !bar || !view->IsDragging()) return;
  engine::Vector3 angles = GetTransform().GetEulerAngles();
  // With the bar at 0 the camera stands at 140 degrees, at 0.5 at 175 and at 1 at 210.
  angles.y = LOBBY_CAMERA_INIT_ANGLE + bar->GetValue() * LOBBY_CAMERA_ANGLE_RANGE;
  GetTransform().SetEulerAngles(angles);
}

// ---- The camera of character creation

const engine::Curve CharacterCreation::kSwing({{0, 0, 0, 1}, {1, 1, 1, 0}});

void CharacterCreation::Describe(engine::TypeBuilder<CharacterCreation>& type) {
  using Self = CharacterCreation;
  type.Base<Component>()
      .Fields<&Self::cameraRoot, &Self::duration, &Self::positionCurve, &Self::rotationCurve>();
}

void CharacterCreation::OnCreated() {
  Listen(MessengerEvents::ON_CHARACTER_CREATION_LOOK_POS, &CharacterCreation::OnCharacterCreationLookPos);
}

void CharacterCreation::OnCharacterCreationLookPos(const std::string& modelName) {
  const engine::SceneObject* const model = CommonExtern::FindChild(&GetSceneObject(), modelName);
  // An unknown name leaves a move that is already running untouched.
  if (!model || !cameraRoot) return;
  isChanging_ = true;
  time_ = 0;
  // Starts from where the camera is now, so a new choice in mid-move causes no jump.
  from_ = PointInfo::From(*cameraRoot);
  to_ = PointInfo::From(model->GetTransform());
}

void CharacterCreation::OnFrame() {
  if (!cameraRoot || !isChanging_) return;
  time_ += engine::Service<engine::World>().GetTime().delta;
  isChanging_ = time_ < duration;
  // The step that reaches `duration` still runs, with `t` at exactly 1. A duration of 0 goes
  // straight there and is never divided by.
  const float t = isChanging_ ? time_ / duration : 1;
  const float way = std::clamp(positionCurve.Evaluate(t), 0.f, 1.f);
  cameraRoot->SetPosition(engine::Lerp(from_.pos, to_.pos, way));
  cameraRoot->SetRotation(engine::Quaternion::Slerp(from_.rot, to_.rot, rotationCurve.Evaluate(t)));
}

}  // namespace battle
