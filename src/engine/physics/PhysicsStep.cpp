#include "engine/physics/PhysicsStep.h"

#include "engine/World.h"
#include "engine/physics/BulletWorld.h"

namespace engine {

void PhysicsStep::Describe(TypeBuilder<PhysicsStep>& type) {
  type.Name("Engine.PhysicsStep").Base<Component>();
}

PhysicsStep::PhysicsStep() = default;
PhysicsStep::~PhysicsStep() = default;

void PhysicsStep::OnCreated() {
  world_ = std::make_unique<BulletWorld>();
  PhysicsWorld::current = world_.get();
}

void PhysicsStep::OnFixedStep() {
  world_->Step(World::Get().GetTime().fixed_delta);
}

void PhysicsStep::OnDestroyed() {
  if (PhysicsWorld::current == world_.get()) PhysicsWorld::current = nullptr;
}

}  // namespace engine
