// An object of the scene that reacts to taps, unless a widget lies in front of it.
#pragma once

#include "engine/scene/physics/EngineCollider.h"

namespace interface {

class UIClickableCollider : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIClickableCollider>& type);

  engine::Ref<engine::EngineCollider> collider;  // if unset, its own object's collider
  engine::Delegate<void()> onClick;

  bool RayHit(engine::Vector2 screen) const;
  virtual void Execute();

  void OnStarted() override;
  void OnFrame() override;

 private:
  bool pressed_ = false;
};

}  // namespace interface
