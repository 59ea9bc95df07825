// Fades scenery and characters that stand between the camera and its target.
#pragma once

#include <optional>

#include "engine/scene/physics/EngineCollider.h"
#include "view/looks/RendererHolder.h"

namespace battle {

class CameraOcclusionHandler final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraOcclusionHandler>& type);

  std::string shader = "Custom/OcclusionTransparent";
  std::string characterShader = "Custom/OcclusionTransparentCharacter";
  float destAlpha = 0.5f;
  float smoothTime = 0.3f;  // seconds, but time is counted only in every fifth frame
  float heightOffset = 0;   // height above the target's position that must be visible
  engine::LayerMask handleLayer;

  void SetTarget(engine::Transform* target) { target_ = target; }

  void OnFrame() override;
  void OnDisabled() override { Forget(); }

 private:
  struct HandleingObject {
    engine::Ref<engine::EngineCollider> obj;
    // Makes the object transparent. Null if another part of the game had changed its look with higher
    // priority.
    std::shared_ptr<RendererHolder::RendererOperator> occOp;
    bool handling = true;  // the object was in the way at the last test
    float curTime = 0;
    float curAlpha = 0;
  };
  void Forget();
  // Whether the camera has jumped since the last frame, or this is its first frame.
  bool IsCut();
  void Fade(HandleingObject& object, float delta) const;
  void Look();
  void Handle(engine::EngineCollider& collider);

  engine::Ref<engine::Transform> target_;
  std::vector<HandleingObject> handlingObjects_;
  int32_t times_ = 0;
  std::optional<engine::Vector3> seenFrom_;  // camera position in the last frame
};

}  // namespace battle
