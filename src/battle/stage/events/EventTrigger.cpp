/*
 * Keeps a list of the fighters inside a volume made of the object's colliders and broadcasts the
 * trigger's ID whenever one enters or leaves. Each fixed update first reports those who have
 * vanished from the match, then tests every remaining fighter of the wanted kind and compares the
 * result with the list. The overlap test is done with geometry on simulated poses, by finding the
 * point of each collider nearest to the fighter's body.
 */
#include "battle/stage/events/EventTrigger.h"

#include <algorithm>

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "collision/SimulatedPose.h"
#include "core/MessengerEvents.h"
#include "engine/As.h"

namespace battle {

using engine::Bounds;
using engine::Vector3;
using Lockstep::Collision::SimulatedPose;

namespace {

Vector3 ClampTo(const Bounds& box, Vector3 point) {
  const Vector3 low = box.GetMin();
  const Vector3 high = box.GetMax();
  return {std::clamp(point.x, low.x, high.x), std::clamp(point.y, low.y, high.y),
          std::clamp(point.z, low.z, high.z)};
}

Vector3 ClampTo(Vector3 center, float radius, Vector3 point) {
  const Vector3 way = point - center;
  const float length = way.Length();
  // A point within the radius is its own nearest point, and returning it early also avoids a
  // division by zero at the centre. With radius 2 and a point 5 away, the way is scaled by 0.4.
  return length <= radius ? point : center + way * (radius / length);
}

// The point of the shape nearest to `point`, both in the shape's local coordinates.
Vector3 Nearest(const engine::EngineCollider& shape, Vector3 point) {
  if (const auto* const box = engine::As<engine::BoxCollider>(&shape)) {
    return ClampTo(Bounds{box->center, box->size}, point);
  }
  if (const auto* const sphere = engine::As<engine::SphereCollider>(&shape)) {
    return ClampTo(sphere->center, sphere->radius, point);
  }
  if (const auto* const capsule = engine::As<engine::CapsuleCollider>(&shape)) {
    // A capsule is a line with a radius around it. With height 4 and radius 1 the line is 2 long;
    // a capsule lower than its two caps shrinks to a sphere. The line is passed as a box without
    // thickness, and the point is then clamped to the radius around the nearest spot on it.
    const float length = std::max(0.0f, capsule->height - 2 * capsule->radius);
    const Vector3 axes[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
    const Vector3 line = axes[static_cast<size_t>(capsule->direction)] * length;
    return ClampTo(ClampTo(Bounds{capsule->center, line}, point), capsule->radius, point);
  }
  const auto* const mesh = engine::As<engine::MeshCollider>(&shape);
  // Other shapes, and a mesh collider without a mesh, yield a point so far off that it doesn't
  // count as touched.
  if (!mesh || !mesh->sharedMesh) return Vector3::One() * std::numeric_limits<float>::max();
  // A mesh is treated as its bounding box, so hollows and gaps in it belong to the volume.
  return ClampTo(mesh->sharedMesh->bounds, point);
}

}  // namespace

void EventTrigger::Describe(engine::TypeBuilder<EventTrigger>& type) {
  type.Base<StageMachine>().Fields<&EventTrigger::triggerID, &EventTrigger::triggerCharacterType>();
}

void EventTrigger::OnCreated() {
  for (engine::EngineCollider* const shape : GetSceneObject().GetComponents<engine::EngineCollider>()) {
    shapes_.emplace_back(shape);
  }
}

void EventTrigger::OnFixedUpdate() {
  // Must be separate from the loop below, which visits only fighters still in the match and would
  // never report the exit of the others.
  ReportLeavers();
  const auto& fighters = Battlefield::current->GetFightableCharacters();
  // Iterate by index: a listener may remove fighters.
  for (size_t i = 0; i < fighters.size(); ++i) {
    FightableCharacter* const fighter = fighters[i].Get();
    if (!fighter || !IsMeant(*fighter)) continue;
    const auto known = std::ranges::find(inside_, fighter);
    const bool wasInside = known != inside_.end();
    // A dead body may be thrown into the volume, but doesn't enter it.
    if (wasInside == (Touches(*fighter) && (wasInside || !fighter->isDead))) continue;
    if (wasInside) {
      inside_.erase(known);
    } else {
      inside_.emplace_back(fighter);
    }
    // The list is updated before the broadcast, and `known` isn't used after it, so a listener may
    // disable this trigger and thereby clear `inside_`.
    core::Messenger::Broadcast(
        wasInside ? MessengerEvents::ON_TRIGGER_EXIT : MessengerEvents::ON_TRIGGER_ENTER, triggerID);
  }
}

// Reports the exit of fighters who have left the match inside the volume.
void EventTrigger::ReportLeavers() {
  // Removes all leavers before the first broadcast, so listeners can't disturb the removal. Each
  // leaver still gets an exit of its own.
  size_t left = std::erase_if(
      inside_, [](const auto& fighter) { return !fighter || !Battlefield::current->HasCharacter(*fighter); });
  for (; left > 0; --left) core::Messenger::Broadcast(MessengerEvents::ON_TRIGGER_EXIT, triggerID);
}

bool EventTrigger::IsMeant(const FightableCharacter& fighter) const {
  if (triggerCharacterType == TriggerCharacterType::Monster) return engine::As<Monster>(&fighter) != nullptr;
  const auto* const player = engine::As<Player>(&fighter);
  // Players marked as NPC set off neither kind of trigger.
  return player && !player->playerData.isNPC;
}

// Tests a sphere of the body's radius that stands at the fighter's feet.
bool EventTrigger::Touches(const FightableCharacter& fighter) const {
  const float radius = std::max(fighter.bodyRadius, 0.1f);
  // Raising the centre by the radius puts the sphere's lowest point at the feet. With radius 0.5
  // and feet at height 0, the centre is at 0.5 and a box whose top is at 0 is just touched.
  const Vector3 body = fighter.SimulatedPosition() + Vector3::Up() * radius;
  return std::ranges::any_of(shapes_, [&](const auto& shape) {
    // The colliders are collected once, so one that has since been destroyed or switched off is
    // skipped here.
    if (!shape || !shape->IsActiveAndEnabled()) return false;
    const engine::Matrix place = SimulatedPose(shape->GetTransform()).GetLocalToWorld();
    // The nearest point is sought in the collider's own space, where boxes are aligned with the
    // axes, and is then taken back to the world, so that the distance is in the same units as the
    // body's radius.
    const Vector3 nearest = Nearest(*shape, place.Inverse().Point(body));
    const Vector3 way = place.Point(nearest) - body;
    return way.SquaredLength() <= radius * radius;
  });
}

}  // namespace battle
