#include "battle/actors/LobbyAvatar.h"

#include "battle/actors/ports/LobbyScroll.h"
#include "core/Messenger.h"
#include "core/SceneOperations.h"
#include "engine/As.h"

namespace battle {

// ---- The avatar

void AvatarIdleState::EffectObj::Describe(engine::TypeBuilder<EffectObj>& type) {
  type.Name("AvatarIdleState.EffectObj").Field("effectObj", &EffectObj::effectObj);
  type.Field("keepOnEnd", &EffectObj::keepOnEnd).Field("bornPos", &EffectObj::bornPos);
  type.Field("startFrame", &EffectObj::startFrame);
}

void AvatarIdleState::Describe(engine::TypeBuilder<AvatarIdleState>& type) {
  engine::Registry::Add<EffectObj>();
  type.Name("AvatarIdleState").Base<CooldownBaseState>().Field("effectObjs", &AvatarIdleState::effectObjs);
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
  type.Name("LobbyCameraController").Base<Component>();
  type.Field("lobbyUIScrollBar", &Self::lobbyUIScrollBar);
  type.Field("lobbyUIScrollView", &Self::lobbyUIScrollView);
  type.Property("lobbyUIScrollBar", &Self::lobbyUIScrollBar);
  type.Property("lobbyUIScrollView", &Self::lobbyUIScrollView);
}

void LobbyCameraController::OnFrame() {
  const auto* const view = engine::As<LobbyScrollView>(lobbyUIScrollView.Get());
  const auto* const bar = engine::As<LobbyScrollBar>(lobbyUIScrollBar.Get());
  if (!view || !bar || !view->IsDragging()) return;
  engine::Vector3 angles = GetTransform().GetEulerAngles();
  angles.y = LOBBY_CAMERA_INIT_ANGLE + bar->GetScrollValue() * LOBBY_CAMERA_ANGLE_RANGE;
  GetTransform().SetEulerAngles(angles);
}

// ---- The camera of character creation

const engine::Curve CharacterCreation::kSwing({{0, 0, 0, 1}, {1, 1, 1, 0}});

void CharacterCreation::Describe(engine::TypeBuilder<CharacterCreation>& type) {
  using Self = CharacterCreation;
  type.Name("CharacterCreation").Base<Component>().Field("cameraRoot", &Self::cameraRoot);
  type.Field("duration", &Self::duration).Field("positionCurve", &Self::positionCurve);
  type.Field("rotationCurve", &Self::rotationCurve);
}

void CharacterCreation::OnCreated() {
  Listen("OnCharacterCreationLookPos", &CharacterCreation::OnCharacterCreationLookPos);
}

void CharacterCreation::OnCharacterCreationLookPos(const std::string& modelName) {
  const engine::SceneObject* const model = CommonExtern::FindChild(&GetSceneObject(), modelName);
  if (!model || !cameraRoot) return;
  isChanging = true;
  time = 0;
  from = PointInfo::From(*cameraRoot);
  to = PointInfo::From(model->GetTransform());
}

void CharacterCreation::OnFrame() {
  if (!cameraRoot || !isChanging) return;
  time += engine::World::Get().GetTime().delta;
  isChanging = time < duration;
  const float t = isChanging ? time / duration : 1;
  const float way = std::clamp(positionCurve.Evaluate(t), 0.f, 1.f);
  cameraRoot->SetPosition(engine::Lerp(from.pos, to.pos, way));
  cameraRoot->SetRotation(engine::Quaternion::Slerp(from.rot, to.rot, rotationCurve.Evaluate(t)));
}

}  // namespace battle
