// Colours a scene object while its 2D collider touches another. Scenes contain this component, but no code
// sets its proxy.
#pragma once

#include "collision/2d/ColliderProxy.h"
#include "engine/scene/rendering/Renderer.h"

namespace Lockstep::Collision2D {

class ColliderProxyMono final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ColliderProxyMono>& type);

  std::shared_ptr<ColliderProxy> proxy;
  bool hasCollided = false;  // touched another collider in this frame
  engine::Color rawColor{1, 0.92f, 0.016f, 1};
  bool IsDebug = false;  // logs contacts

  void OnTriggerEvent(ColliderProxy& other, ECollisionEvent type);

  // Gives the object its own material, so that it can be coloured.
  void OnStarted() override;
  void OnFrame() override;

 private:
  engine::Renderer* FindRenderer() const;

  engine::Ref<engine::Renderer> render_;
  engine::Ref<engine::Material> mat_;
  engine::Ref<engine::Material> rawmat_;
};

}  // namespace Lockstep::Collision2D
