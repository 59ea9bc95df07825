/*
 * Drives small scene objects: signs restart their shader animation, loose bodies are dropped in
 * again, a table answers lookups of state names, and an NPC starts its state machine when it is
 * spawned. The components don't call each other. The sign and the loose body look up what they
 * need once, log an error if it is missing, and skip their work from then on.
 */
#include "battle/stage/props/Props.h"

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

using engine::Log;
using engine::Vector3;

// ---- Signs

namespace {

// Puts the name of each parent in front until the root is reached, which gives "Street/Shop/Sign"
// for a Sign in a Shop in a Street.
std::string PathOf(const engine::Transform& place) {
  std::string path = place.GetSceneObject().GetName();
  for (const engine::Transform* above = place.GetParent(); above; above = above->GetParent()) {
    path = above->GetSceneObject().GetName() + "/" + path;
  }
  return path;
}

}  // namespace

void BlockSign::OnCreated() {
  const auto* const renderer = GetComponent<engine::Renderer>();
  if (!renderer) return Log::Error("{0}: have no render", PathOf(GetTransform()));
  mat_ = renderer->GetSharedMaterial();
  if (!mat_) Log::Error("{0}: have no Material", PathOf(GetTransform()));
}

void BlockSign::OnEnabled() {
  const double now = engine::Service<engine::World>().GetTime().sinceSceneLoad;
  if (mat_) mat_->SetFloat("_StartTime", static_cast<float>(now));
}

// ---- Loose bodies

void PhysicsObject::OnStarted() {
  compRigidbody_ = GetComponent<engine::Rigidbody>();
  startY_ = GetTransform().GetLocalPosition().y;
  if (!compRigidbody_) Log::Error("{0} is needed for {1}", "Rigidbody", GetSceneObject().GetName());
}

void PhysicsObject::OnFrame() {
  constexpr float kStill = 0.1f;
  constexpr float maxIdleTimeSecs = 3;
  if (!compRigidbody_) return;
  // Compares the squared speed, so 0.1 stands for a speed of about 0.32.
  const bool rests = compRigidbody_->velocity.SquaredLength() < kStill;
  // Below -1 a body counts as idle even while it falls, so one that has left the ground comes back
  // too. Movement above that height starts the count again.
  if (!rests && GetTransform().GetLocalPosition().y >= -1) {
    idleTime_ = 0;
    return;
  }
  idleTime_ += engine::Service<engine::World>().GetTime().delta;
  if (idleTime_ >= maxIdleTimeSecs) NewPosition();
}

void PhysicsObject::NewPosition() {
  constexpr float kReach = 4.75f;
  auto& random = engine::Service<engine::Random>();
  // Otherwise the body would keep its old fall or spin at the new place.
  compRigidbody_->velocity = compRigidbody_->angularVelocity = {};
  const Vector3 place = random.InsideUnitSphere();
  const Vector3 turn = random.InsideUnitSphere();
  // The body lands within 4.75 units of its parent's origin on each axis, at its starting height.
  // A random point (0.4, 0.9, -0.2) gives x = 1.9 and z = -0.95; its y isn't used.
  GetTransform().SetLocalPosition({kReach * place.x, startY_, kReach * place.z});
  GetTransform().SetLocalRotation(engine::Quaternion::Euler(turn * 180));
  idleTime_ = 0;
}

// ---- States for scripts

std::string BathStateProvider::GetStateName(const std::string& actionName) const {
  const auto found = std::ranges::find(dictionary, actionName, &Data::actionName);
  // If several rows have the same action name, the first one counts.
  return actionName.empty() || found == dictionary.end() ? GetDefaultState() : found->stateName;
}

std::string BathStateProvider::GetDefaultState() const {
  // The first row is also the default, so the order of the table matters.
  return dictionary.empty() ? "Idle" : dictionary.front().stateName;
}

void BathStateProvider::Data::Describe(engine::TypeBuilder<Data>& type) {
  type.Fields<&Data::actionName, &Data::stateName>();
  type.Properties<&Data::actionName, &Data::stateName>();
}

void BathStateProvider::Describe(engine::TypeBuilder<BathStateProvider>& type) {
  using Self = BathStateProvider;
  type.Base<Component>().Fields<&Self::dictionary>();
  type.Methods<&Self::GetStateName, &Self::GetDefaultState>();
  type.Properties<&Self::dictionary>();
}

// ---- NPC

void NPC::OnSpawned(engine::ObjectPool& pool) {
  Character::OnSpawned(pool);
  if (fsm()) fsm()->ChangeInitState();
}

}  // namespace battle
