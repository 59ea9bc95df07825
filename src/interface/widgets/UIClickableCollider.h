// Lets an object of the scene react to taps. A widget in front of the object keeps the taps off.
#pragma once

#include "engine/scene/physics/EngineCollider.h"

namespace interface {

class UIClickableCollider : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIClickableCollider>& type);

  // The part that can be tapped; if unset, the collider on the same object.
  engine::Ref<engine::EngineCollider> collider;
  engine::Delegate<void()> onClick;

  bool RayHit(engine::Vector2 screen) const;
  virtual void Execute();

  void OnStarted() override;
  void OnFrame() override;

 private:
  bool pressed_ = false;
};

}  // namespace interface
