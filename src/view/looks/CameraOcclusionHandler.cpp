#include "view/looks/CameraOcclusionHandler.h"

#include <algorithm>

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/Character.h"
#include "engine/World.h"
#include "engine/scene/physics/Physics.h"
#include "view/camera/IsAsleep.h"

namespace battle {
namespace {

constexpr int32_t kUpdateInterval = 5;  // number of frames between two tests
// Distance in units. If the camera moves further than this in one frame, it shows another view.
constexpr float kCut = 3;

}  // namespace

void CameraOcclusionHandler::Describe(engine::TypeBuilder<CameraOcclusionHandler>& type) {
  using C = CameraOcclusionHandler;
  type.Base<Component>()
      .Fields<&C::shader, &C::characterShader, &C::destAlpha, &C::smoothTime, &C::heightOffset,
              &C::handleLayer>();
}

void CameraOcclusionHandler::OnFrame() {
  // Make all objects solid again: no target is hidden now.
  if (!target_ || IsAsleep(*this)) return Forget();
  const bool isCut = IsCut();
  if (++times_ % kUpdateInterval != 0 && !isCut) return;
  for (HandleingObject& object : handlingObjects_) {
    Fade(object, engine::Service<engine::World>().GetTime().delta);
    object.handling = false;
  }
  Look();
  // If the camera shows another view, change the objects at once instead of fading them.
  if (isCut) {
    for (HandleingObject& object : handlingObjects_) Fade(object, smoothTime);
  }
  std::erase_if(handlingObjects_, [](const HandleingObject& object) {
    return !object.obj || (!object.handling && (!object.occOp || object.curAlpha >= 1));
  });
}

void CameraOcclusionHandler::Forget() {
  handlingObjects_.clear();
  seenFrom_.reset();
}

bool CameraOcclusionHandler::IsCut() {
  const engine::Vector3 place = GetTransform().GetPosition();
  const auto before = std::exchange(seenFrom_, place);
  return !before || engine::Distance(*before, place) > kCut;
}

void CameraOcclusionHandler::Fade(HandleingObject& object, float delta) const {
  if (!object.occOp) return;
  const float way = object.handling ? 1 : -1;
  object.curTime = std::clamp(object.curTime + way * delta, 0.0f, std::max(smoothTime, 0.0f));
  const float faded = smoothTime > 0 ? object.curTime / smoothTime : object.handling ? 1 : 0;
  object.curAlpha = engine::Lerp(1, destAlpha, faded);
  object.occOp->SetAlpha(object.curAlpha);
}

void CameraOcclusionHandler::Look() {
  const engine::Vector3 from = GetTransform().GetPosition();
  const engine::Vector3 way = target_->GetPosition() + engine::Vector3{0, heightOffset, 0} - from;
  if (way.SquaredLength() == 0) return;
  for (const auto& hit : engine::Physics::RaycastAll({from, way.Normalized()}, way.Length(), handleLayer)) {
    if (hit.collider) Handle(*hit.collider);
  }
}

void CameraOcclusionHandler::Handle(engine::EngineCollider& collider) {
  const auto known = std::ranges::find_if(
      handlingObjects_, [&](const HandleingObject& object) { return object.obj == &collider; });
  if (known != handlingObjects_.end()) {
    known->handling = true;
    return;
  }
  engine::SceneObject& object = collider.GetSceneObject();
  const int32_t priority =
      GameGlobalSettings::GetPart(&GameGlobalSettings::rendererOperatorPriority).occlusionOperator;
  const std::string& look = object.GetComponent<Character>() ? characterShader : shader;
  auto op = RendererHolder::BuildOperator(object, priority, {look, {}, false});
  // While another fading object, such as a wall round a crate, covers all renderers of this one, ask again in
  // each test: this object must stay faded when the other becomes solid.
  if (op && !op->HasCopies()) return;
  handlingObjects_.push_back({&collider, std::move(op)});
}

}  // namespace battle
