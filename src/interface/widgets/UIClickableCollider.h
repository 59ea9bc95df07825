// A thing in the scene that can be tapped, as long as no widget lies before it.
#pragma once

#include "engine/stage/physics/EngineCollider.h"

namespace interface {

class UIClickableCollider : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIClickableCollider>& type);

  engine::Ref<engine::EngineCollider> collider;  // else its object's own
  engine::Delegate<void()> onClick;

  bool RayHit(engine::Vector2 screen) const;
  virtual void Execute();

  void OnStarted() override;
  void OnFrame() override;

 private:
  bool pressed_ = false;
};

}  // namespace interface
