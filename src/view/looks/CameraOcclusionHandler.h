// Lets scenery and characters fade that stand between the camera and what it follows.
#pragma once

#include <optional>

#include "engine/stage/physics/EngineCollider.h"
#include "view/looks/RendererHolder.h"

namespace battle {

class CameraOcclusionHandler final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraOcclusionHandler>& type);

  std::string shader = "Custom/OcclusionTransparent";
  std::string characterShader = "Custom/OcclusionTransparentCharacter";
  float destAlpha = 0.5f;
  float smoothTime = 0.3f;  // seconds of a clock that moves once in five frames
  float heightOffset = 0;   // of the point to be seen, above the target's own
  engine::LayerMask handleLayer;

  void SetTarget(engine::Transform* target) { target_ = target; }

  void OnFrame() override;
  void OnDisabled() override { Forget(); }

 private:
  struct HandleingObject {
    engine::Ref<engine::EngineCollider> obj;
    std::shared_ptr<RendererHolder::RendererOperator> occOp;  // null when something stronger was on
    bool handling = true;                                     // in the way at the last look
    float curTime = 0;
    float curAlpha = 0;
  };
  void Forget();
  // Whether the view has jumped since the last frame, or begins with this one.
  bool IsCut();
  void Fade(HandleingObject& object, float delta) const;
  void Look();
  void Handle(engine::EngineCollider& collider);

  engine::Ref<engine::Transform> target_;
  std::vector<HandleingObject> handlingObjects_;
  int32_t times_ = 0;
  std::optional<engine::Vector3> seenFrom_;  // in the last frame
};

}  // namespace battle
