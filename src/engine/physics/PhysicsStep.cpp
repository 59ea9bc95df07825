/*
 * Advances a BulletWorld at each fixed step and turns a press of mouse button 0 into OnMouseClick
 * calls. OnCreated publishes the world through PhysicsWorld::current, which OnDestroyed withdraws.
 * In between, OnFrame asks FindClicked for the collider under the pointer and calls the
 * ClickListener components on that collider's own object.
 */
#include "engine/physics/PhysicsStep.h"

#include <ranges>

#include "engine/As.h"
#include "engine/Guard.h"
#include "engine/Input.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/physics/BulletWorld.h"
#include "engine/scene/rendering/Camera.h"

namespace engine {
namespace {

EngineCollider* FindClicked(Vector2 pixel) {
  const std::vector<Camera*> cameras = Camera::GetActive();
  // The last camera of the list gets the first try. If its ray hits nothing, the camera before it
  // is asked.
  for (const Camera* const camera : std::views::reverse(cameras)) {
    const Rect area = camera->GetPixelRect();
    // The far edges are exclusive: with x 0 and width 100, pixel 99 is inside and pixel 100 is
    // not.
    if (camera->settings.targetTexture || pixel.x < area.x || pixel.y < area.y ||
        pixel.x >= area.x + area.width || pixel.y >= area.y + area.height)
      continue;
    const auto hit =
        Physics::Raycast(camera->ScreenPointToRay(pixel), Physics::kUnlimited, camera->settings.cullingMask);
    if (hit) return hit->collider.Get();
  }
  return nullptr;
}

}  // namespace

void PhysicsStep::Describe(TypeBuilder<PhysicsStep>& type) {
  type.In("Engine").Base<Component>();
}

PhysicsStep::PhysicsStep() = default;
PhysicsStep::~PhysicsStep() = default;

void PhysicsStep::OnCreated() {
  world_ = std::make_unique<BulletWorld>();
  PhysicsWorld::current = world_.get();
}

void PhysicsStep::OnFixedStep() {
  world_->Step(Service<World>().GetTime().fixedDelta);
}

void PhysicsStep::OnFrame() {
  const Input& input = Service<Input>();
  if (!input.ButtonWentDown(0)) return;
  const EngineCollider* const clicked = FindClicked(input.GetMousePosition());
  if (!clicked) return;
  // A listener may destroy other listeners, so keep handles to them.
  std::vector<Ref<Component>> listeners;
  for (Component* const component : clicked->GetSceneObject().GetComponents()) {
    if (As<ClickListener>(component)) listeners.emplace_back(component);
  }
  for (const auto& listener : listeners) {
    // Tested right before the call, since an earlier listener may have disabled this one.
    if (!listener || !listener->IsActiveAndEnabled()) continue;
    Guard(*listener, [&] { As<ClickListener>(listener.Get())->OnMouseClick(); });
  }
}

void PhysicsStep::OnDestroyed() {
  // If another world has been published since, it stays current.
  if (PhysicsWorld::current == world_.get()) PhysicsWorld::current = nullptr;
}

}  // namespace engine
