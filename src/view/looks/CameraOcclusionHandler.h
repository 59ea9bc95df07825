// Fades scenery and characters that hide the camera's target.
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
  float smoothTime = 0.3f;  // seconds; as only every fifth frame counts, fading takes five times as long
  float heightOffset = 0;   // the point that must be visible is this much above the target's position
  engine::LayerMask handleLayer;

  void SetTarget(engine::Transform* target) { target_ = target; }

  void OnFrame() override;
  void OnDisabled() override { Forget(); }

 private:
  struct HandleingObject {
    engine::Ref<engine::EngineCollider> obj;
    // Draws the object transparent. Null if something else, with a higher priority, has changed how it is
    // drawn.
    std::shared_ptr<RendererHolder::RendererOperator> occOp;
    bool handling = true;  // whether the object hid the target in the last test
    float curTime = 0;
    float curAlpha = 0;
  };
  void Forget();
  // Returns whether the camera shows another view than in the last frame. Also true in the first frame.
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
