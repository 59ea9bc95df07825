/*
 * Keeps a flag that tells whether the object's collider has touched another since the frame began:
 * OnFrame clears it and the contact listener sets it. OnStarted fetches the renderer and its
 * materials.
 */
#include "collision/2d/ColliderProxyMono.h"

#include <array>

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace Lockstep::Collision2D {

void ColliderProxyMono::Describe(engine::TypeBuilder<ColliderProxyMono>& type) {
  using Self = ColliderProxyMono;
  type.Base<Component>();
  type.Fields<&Self::hasCollided, &Self::rawColor, &Self::IsDebug>();
}

engine::Renderer* ColliderProxyMono::FindRenderer() const {
  // Prefers skinned renderers.
  const engine::SceneObject& object = GetSceneObject();
  if (auto* const skinned = object.GetComponentInChildren<engine::SkinnedMeshRenderer>()) return skinned;
  return object.GetComponentInChildren<engine::Renderer>();
}

void ColliderProxyMono::OnStarted() {
  render_ = FindRenderer();
  if (!render_) return;
  // Taken before GetMaterial, which gives the object a material of its own.
  rawmat_ = render_->GetSharedMaterial();
  mat_ = render_->GetMaterial();
}

void ColliderProxyMono::OnFrame() {
  if (proxy) hasCollided = false;
}

void ColliderProxyMono::OnTriggerEvent(ColliderProxy&, ECollisionEvent type) {
  static constexpr std::array kNames = {"Enter", "Stay", "Exit"};
  hasCollided = true;
  // Stay comes again with each pass of a lasting contact, so it is not logged. The event's value
  // is the index of its name: Exit is 2.
  if (type != ECollisionEvent::Stay && IsDebug) engine::Log::Info(kNames.at(static_cast<size_t>(type)));
}

}  // namespace Lockstep::Collision2D
