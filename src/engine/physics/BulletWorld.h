// Mirrors the engine's colliders and bodies in the physics library. BulletWorld reads them before each step
// and each ray cast, so the components themselves only hold values.
#pragma once

#include <btBulletDynamicsCommon.h>

#include <map>

#include "engine/physics/BulletShape.h"
#include "engine/scene/physics/Physics.h"

namespace engine {

class BulletWorld final : public PhysicsWorld {
 public:
  BulletWorld();
  ~BulletWorld() override;

  // Moves bodies, and tells listeners which colliders touch which triggers.
  void Step(float seconds);
  std::vector<RaycastHit> Cast(const Ray& ray, float length, LayerMask layers) override;
  int32_t Move(CharacterController& controller, Vector3 displacement) override;

 private:
  // A collider with its shape and object in the physics library.
  struct Entry {
    Ref<EngineCollider> collider;
    BulletShape::Measures measures;
    std::shared_ptr<BulletShape> shape;  // also used by the Mover that carries the collider
    std::unique_ptr<btCollisionObject> object;
    Ref<Rigidbody> body;
    uint64_t poseVersion = 0;
    int32_t group = 0;
    bool seen = false;
  };
  struct Part {
    const Entry* entry;
    std::shared_ptr<BulletShape> shape;
    bool operator==(const Part&) const = default;
  };
  // A body that the physics library moves, with the colliders that it carries.
  struct Mover {
    Ref<Rigidbody> body;
    std::unique_ptr<btCompoundShape> shape;
    std::unique_ptr<btRigidBody> object;
    std::vector<Part> parts;
    uint64_t poseVersion = 0;
  };
  using Pair = std::pair<int32_t, int32_t>;  // instance ids: the trigger's, then the other collider's
  struct Contact {
    Ref<EngineCollider> trigger;
    Ref<EngineCollider> other;
  };

  // Returns the collider behind an object of the physics library. For the object of a Mover, `child` is the
  // collider's index in `Mover::parts`.
  static EngineCollider* ColliderOf(const btCollisionObject& object, int child);
  void Sync();
  void Sync(EngineCollider& collider);
  void Place(Entry& entry);
  void Remove(Entry& entry);
  void SyncMovers();
  void MakeMover(Rigidbody& body, std::vector<Part> parts);
  void ReportTriggers();
  std::map<Pair, Contact> FindContacts() const;
  // Returns how far the CharacterController `walker` gets along `way` before an obstacle stops it, as a
  // fraction from 0 to 1. If stopped, sets `normal` to the normal of the obstacle's surface.
  float Sweep(const Entry& walker, Vector3 way, Vector3& normal);
  // Moves the walker along `way`, sliding along obstacles. Returns the CharacterController::Touches of the
  // move.
  int32_t Slide(Entry& walker, Vector3 way);

  btDefaultCollisionConfiguration configuration_;
  btCollisionDispatcher dispatcher_{&configuration_};
  btDbvtBroadphase broadphase_;
  btSequentialImpulseConstraintSolver solver_;
  btDiscreteDynamicsWorld world_{&dispatcher_, &broadphase_, &solver_, &configuration_};
  std::map<int32_t, Entry> entries_;  // colliders by their instance id
  std::map<int32_t, Mover> movers_;   // movers by the instance id of their body
  std::map<Pair, Contact> contacts_;
};

}  // namespace engine
