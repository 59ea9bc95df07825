/*
 * Copies colliders and bodies into a Bullet world, lets Bullet simulate or query it, and copies
 * the results back. Sync comes before the simulation, a ray cast and a character move: it
 * refreshes one entry per live collider, then groups the colliders of moving bodies into movers,
 * whose rigid bodies Bullet moves. The other colliders are static objects that follow their
 * transforms. Bullet's objects point back to entries and movers, through which ColliderOf finds
 * the collider that was hit.
 */
#include "engine/physics/BulletWorld.h"

#include <algorithm>
#include <cmath>

#include "engine/Guard.h"

namespace engine {
namespace {

// Distance that character controllers keep from obstacles.
constexpr float kSkin = 0.01f;

constexpr int kResting = btBroadphaseProxy::StaticFilter;
constexpr int kMoving = btBroadphaseProxy::DefaultFilter;
constexpr int kAll = btBroadphaseProxy::AllFilter;

btTransform PoseOf(const Transform& transform) {
  return btTransform(ToBullet(transform.GetRotation()), ToBullet(transform.GetPosition()));
}

}  // namespace

BulletWorld::BulletWorld() {
  world_.setForceUpdateAllAabbs(false);
}

BulletWorld::~BulletWorld() {
  // The world still refers to these objects and is destroyed after both maps, as it is declared
  // before them, so they have to be taken out first.
  for (auto& [id, mover] : movers_) world_.removeRigidBody(mover.object.get());
  for (auto& [id, entry] : entries_) Remove(entry);
}

EngineCollider* BulletWorld::ColliderOf(const btCollisionObject& object, int child) {
  if (!btRigidBody::upcast(&object)) return static_cast<Entry*>(object.getUserPointer())->collider.Get();
  const auto& parts = static_cast<Mover*>(object.getUserPointer())->parts;
  // Bullet passes -1 where there is no child index, which becomes 0 here. A mover has at least one
  // part, so size() - 1 doesn't wrap around.
  return parts[std::min(static_cast<size_t>(std::max(child, 0)), parts.size() - 1)].entry->collider.Get();
}

// ---- Colliders

void BulletWorld::Sync() {
  for (auto& [id, entry] : entries_) entry.seen = false;
  // The list still holds colliders that were destroyed in this frame.
  for (EngineCollider* const collider : EngineCollider::Get()) {
    if (collider->IsAlive()) Sync(*collider);
  }
  for (auto at = entries_.begin(); at != entries_.end();) {
    if (at->second.seen) {
      ++at;
      continue;
    }
    Remove(at->second);
    at = entries_.erase(at);
  }
  // Has to follow the clean-up: movers may still hold pointers to entries that were just erased,
  // and such movers are removed here.
  SyncMovers();
}

void BulletWorld::Sync(EngineCollider& collider) {
  // Creates the entry on first sight. Nodes of a std::map don't move, so Bullet's user pointers
  // and Part::entry stay valid until the entry is erased.
  Entry& entry = entries_[collider.GetInstanceID()];
  entry.seen = true;
  entry.collider = &collider;
  entry.body = collider.GetSceneObject().GetComponentInParent<Rigidbody>();
  const auto measures = BulletShape::Measure(collider);
  if (!entry.shape || entry.measures != measures) {
    // The old object refers to the old shape, so it goes first. A mover may share the old shape
    // and keeps it alive until SyncMovers replaces the mover.
    Remove(entry);
    entry.measures = measures;
    entry.shape = std::make_shared<BulletShape>(collider, measures);
    entry.poseVersion = 0;
  }
  // The colliders of a moving body, except triggers, become parts of the body's own shape (see Mover).
  const bool carried = entry.body && !entry.body->isKinematic && !collider.isTrigger;
  const bool walks = dynamic_cast<const CharacterController*>(&collider) != nullptr;
  // Group 0 means that the collider has no object of its own. A trigger on a body or a kinematic
  // body's collider counts as moving, a wall without a body as resting.
  const int32_t group = carried ? 0 : entry.body || walks ? kMoving : kResting;
  if (group != entry.group) Remove(entry);
  if (group == 0) return;
  if (!entry.object) {
    entry.object = std::make_unique<btCollisionObject>();
    entry.object->setCollisionShape(entry.shape->Get());
    entry.object->setUserPointer(&entry);
    entry.object->setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT);
    entry.object->setActivationState(DISABLE_DEACTIVATION);
    entry.poseVersion = 0;
  }
  const int flags = entry.object->getCollisionFlags() & ~btCollisionObject::CF_NO_CONTACT_RESPONSE;
  entry.object->setCollisionFlags(flags |
                                  (collider.isTrigger ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0));
  Place(entry);
  // Added only after Place, so that Bullet starts with bounds at the right pose. Resting objects
  // leave their own group out of the mask, so they never pair up: a trigger without a body doesn't
  // notice a wall.
  if (entry.group == 0) {
    entry.group = group;
    world_.addCollisionObject(entry.object.get(), group, group == kResting ? kAll ^ kResting : kAll);
  }
}

void BulletWorld::Place(Entry& entry) {
  const Transform& transform = entry.collider->GetTransform();
  const uint64_t pose = transform.GetPoseVersion();
  if (pose == entry.poseVersion) return;
  entry.poseVersion = pose;
  entry.object->setWorldTransform(PoseOf(transform) * entry.shape->GetOffset());
  // Rays and sweeps may come before the next step, so the bounds are refreshed at once. An object
  // that isn't in the world yet gets its bounds when it is added.
  if (entry.group != 0) world_.updateSingleAabb(entry.object.get());
}

void BulletWorld::Remove(Entry& entry) {
  if (entry.group != 0) world_.removeCollisionObject(entry.object.get());
  entry.group = 0;
  entry.object.reset();
}

// ---- Bodies

void BulletWorld::SyncMovers() {
  std::map<int32_t, std::vector<Part>> parts;
  for (const auto& [id, entry] : entries_) {
    if (entry.group == 0) parts[entry.body->GetInstanceID()].push_back({&entry, entry.shape});
  }
  std::erase_if(movers_, [&](auto& item) {
    const auto found = parts.find(item.first);
    // A mover survives only with the same entries and shapes in the same order. As it shares
    // ownership of its shapes, a new shape can't reuse an old one's address and pass as equal.
    const bool same = item.second.body && found != parts.end() && found->second == item.second.parts;
    if (!same) world_.removeRigidBody(item.second.object.get());
    return !same;
  });
  for (auto& [id, list] : parts) {
    Rigidbody& body = *list.front().entry->body;
    if (!movers_.contains(id)) MakeMover(body, std::move(list));
    Mover& mover = movers_.at(id);
    const uint64_t pose = body.GetTransform().GetPoseVersion();
    // Step stores the version after writing its own result, so only a pose set from elsewhere
    // moves the body here. A new mover starts at version 0 and takes its first pose here.
    if (pose != std::exchange(mover.poseVersion, pose))
      mover.object->setCenterOfMassTransform(PoseOf(body.GetTransform()));
  }
}

void BulletWorld::MakeMover(Rigidbody& body, std::vector<Part> parts) {
  Mover& mover = movers_[body.GetInstanceID()];
  mover.body = &body;
  mover.shape = std::make_unique<btCompoundShape>();
  const btTransform toBody = PoseOf(body.GetTransform()).inverse();
  // Places each collider relative to the body: a body at x = 5 and a collider at x = 7, both
  // unrotated, give x = 2 before the offset. ColliderOf relies on children and parts having the
  // same order.
  for (const Part& part : parts) {
    mover.shape->addChildShape(
        toBody * PoseOf(part.entry->collider->GetTransform()) * part.shape->GetOffset(), part.shape->Get());
  }
  mover.parts = std::move(parts);
  // Bullet takes a mass of 0 for a body that never moves.
  const float mass = std::max(body.mass, 1e-3f);
  btVector3 inertia;
  mover.shape->calculateLocalInertia(mass, inertia);
  mover.object = std::make_unique<btRigidBody>(
      btRigidBody::btRigidBodyConstructionInfo(mass, nullptr, mover.shape.get(), inertia));
  // A sleeping body would ignore the velocity and gravity that Step sets.
  mover.object->setActivationState(DISABLE_DEACTIVATION);
  mover.object->setUserPointer(&mover);
  world_.addRigidBody(mover.object.get(), kMoving, kAll);
}

namespace {

// Drag slows a body by the factor exp(-drag) in a second; the library wants the share that is lost.
float ToDamping(float drag) {
  // A drag of 2 gives 0.865. Bullet keeps (1 - 0.865)^t of the speed after t seconds, so half a
  // second leaves 0.368, which is exp(-1). Negative drag counts as 0.
  return 1 - std::exp(-std::max(drag, 0.0f));
}

}  // namespace

void BulletWorld::Step(float seconds) {
  if (EngineCollider::Get().empty() && entries_.empty()) return;
  Sync();
  for (auto& [id, mover] : movers_) {
    const Rigidbody& body = *mover.body;
    mover.object->setGravity(body.useGravity ? ToBullet(Physics::gravity) : btVector3(0, 0, 0));
    mover.object->setDamping(ToDamping(body.drag), ToDamping(body.angularDrag));
    mover.object->setLinearVelocity(ToBullet(body.velocity));
    mover.object->setAngularVelocity(ToBullet(body.angularVelocity));
  }
  // With 0 substeps Bullet makes a single step of exactly this length, without fixed steps or
  // interpolation.
  world_.stepSimulation(seconds, 0);
  for (auto& [id, mover] : movers_) {
    Transform& transform = mover.body->GetTransform();
    transform.SetPosition(FromBullet(mover.object->getCenterOfMassTransform().getOrigin()));
    transform.SetRotation(FromBullet(mover.object->getCenterOfMassTransform().getRotation()));
    mover.poseVersion = transform.GetPoseVersion();
    mover.body->velocity = FromBullet(mover.object->getLinearVelocity());
    mover.body->angularVelocity = FromBullet(mover.object->getAngularVelocity());
  }
  // Comes after the loops over movers_, because a listener may destroy bodies or cause another
  // sync.
  ReportTriggers();
}

// ---- Triggers

std::map<BulletWorld::Pair, BulletWorld::Contact> BulletWorld::FindContacts() const {
  std::map<Pair, Contact> found;
  for (int i = 0; i < dispatcher_.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold =
        *const_cast<btCollisionDispatcher&>(dispatcher_).getManifoldByIndexInternal(i);
    for (int k = 0; k < manifold.getNumContacts(); ++k) {
      const btManifoldPoint& point = manifold.getContactPoint(k);
      // Bullet also keeps points where the shapes are close but still apart; those don't count as
      // touching.
      if (point.getDistance() > 0) continue;
      EngineCollider* const a = ColliderOf(*manifold.getBody0(), point.m_index0);
      EngineCollider* const b = ColliderOf(*manifold.getBody1(), point.m_index1);
      if (!a || !b || !(a->isTrigger || b->isTrigger)) continue;
      EngineCollider* const trigger = a->isTrigger ? a : b;
      EngineCollider* const other = a->isTrigger ? b : a;
      found[{trigger->GetInstanceID(), other->GetInstanceID()}] = {trigger, other};
    }
  }
  return found;
}

void BulletWorld::ReportTriggers() {
  using Call = void (TriggerListener::*)(EngineCollider&);
  // Calls the listeners of both colliders. A listener may destroy any object.
  const auto tell = [](const Contact& contact, Call call) {
    const auto tellOne = [call](const Ref<EngineCollider>& self, const Ref<EngineCollider>& other) {
      if (!self) return;
      const Rigidbody* const body = self->GetSceneObject().GetComponentInParent<Rigidbody>();
      std::vector<Ref<Component>> listeners;
      const auto collect = [&](const SceneObject& object) {
        for (Component* const component : object.GetComponents()) {
          if (component->GetType().Is(TypeOf<TriggerListener>())) listeners.emplace_back(component);
        }
      };
      collect(self->GetSceneObject());
      if (body && &body->GetSceneObject() != &self->GetSceneObject()) collect(body->GetSceneObject());
      for (const auto& listener : listeners) {
        if (!listener || !other) continue;
        auto* const part = static_cast<TriggerListener*>(
            listener->GetType().CastPart(listener.Get(), TypeOf<Component>(), TypeOf<TriggerListener>()));
        Guard(*listener, [&] { (part->*call)(*other); });
      }
    };
    tellOne(contact.trigger, contact.other);
    tellOne(contact.other, contact.trigger);
  };

  // With contacts A and B before and B and C now, A gets an exit, B a stay and C an enter. The
  // loops below use local copies, which stay the same whatever a listener does to contacts_.
  const std::map<Pair, Contact> before = std::exchange(contacts_, FindContacts());
  const std::map<Pair, Contact> now = contacts_;
  for (const auto& [pair, contact] : before) {
    if (!now.contains(pair)) tell(contact, &TriggerListener::OnTriggerExit);
  }
  for (const auto& [pair, contact] : now)
    tell(contact, before.contains(pair) ? &TriggerListener::OnTriggerStay : &TriggerListener::OnTriggerEnter);
}

// ---- Rays

namespace {

// The nearest hit of each collider on the wanted layers.
class HitsByCollider final : public btCollisionWorld::RayResultCallback {
 public:
  using FindCollider = EngineCollider* (*)(const btCollisionObject&, int child);
  HitsByCollider(const Ray& ray, float length, LayerMask layers, FindCollider find)
      : ray_(ray), length_(length), layers_(layers), find_(find) {
    m_collisionFilterGroup = m_collisionFilterMask = kAll;
  }
  btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool normalInWorld) override {
    EngineCollider* const collider = find_(
        *result.m_collisionObject, result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : 0);
    // Returning 1 leaves the ray at full length, so that colliders behind this one are reported as
    // well.
    if (!collider || !layers_.Has(collider->GetSceneObject().GetLayer())) return 1;
    const float distance = result.m_hitFraction * length_;
    const auto known =
        std::ranges::find(hits, collider, [](const RaycastHit& hit) { return hit.collider.Get(); });
    if (known != hits.end() && known->distance <= distance) return 1;
    const btVector3 normal =
        normalInWorld ? result.m_hitNormalLocal
                      : result.m_collisionObject->getWorldTransform().getBasis() * result.m_hitNormalLocal;
    const RaycastHit hit{collider, ray_.At(distance), FromBullet(normal), distance};
    if (known == hits.end()) {
      hits.push_back(hit);
    } else {
      *known = hit;
    }
    return 1;
  }
  std::vector<RaycastHit> hits;

 private:
  const Ray& ray_;
  float length_;
  LayerMask layers_;
  FindCollider find_;
};

}  // namespace

std::vector<RaycastHit> BulletWorld::Cast(const Ray& asked, float length, LayerMask layers) {
  Sync();
  const Ray ray{asked.origin, asked.direction.Normalized()};
  // Cut off the ray behind the last collider, as distances on a very long ray would be imprecise.
  btVector3 low, high;
  broadphase_.getBroadphaseAabb(low, high);
  const Bounds all = Bounds::Between(FromBullet(low), FromBullet(high));
  // The distance to the middle plus the whole diagonal reaches past every corner: 10 away from
  // bounds with a diagonal of 6 gives 16, even for an infinite length.
  length = std::min(length, Distance(ray.origin, all.center) + all.size.Length());
  // Written as a negation so that NaN is refused as well.
  if (!(length > 0) || ray.direction == Vector3::Zero()) return {};
  HitsByCollider callback(ray, length, layers, &ColliderOf);
  world_.rayTest(ToBullet(ray.origin), ToBullet(ray.At(length)), callback);
  return std::move(callback.hits);
}

// ---- Character controllers

float BulletWorld::Sweep(const Entry& walker, Vector3 way, Vector3& normal) {
  struct Callback final : btCollisionWorld::ClosestConvexResultCallback {
    Callback(const btVector3& from, const btVector3& to, const btCollisionObject& own)
        : ClosestConvexResultCallback(from, to), self(own) {
      m_collisionFilterGroup = m_collisionFilterMask = kAll;
    }
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool normalInWorld) override {
      const btCollisionObject& object = *result.m_hitCollisionObject;
      if (&object == &self || !object.hasContactResponse()) return 1;
      // Ignore surfaces that the walker doesn't move towards, so that it can leave what it touches.
      const btVector3 surface = normalInWorld
                                    ? result.m_hitNormalLocal
                                    : object.getWorldTransform().getBasis() * result.m_hitNormalLocal;
      // On level ground the normal is {0, 1, 0}: walking along x gives a product of 0, so the
      // floor doesn't stop the walker, while falling gives a negative one.
      if (surface.dot(m_convexToWorld - m_convexFromWorld) >= 0) return 1;
      return ClosestConvexResultCallback::addSingleResult(result, normalInWorld);
    }
    const btCollisionObject& self;
  };
  const btTransform from = walker.object->getWorldTransform();
  btTransform to = from;
  to.setOrigin(from.getOrigin() + ToBullet(way));
  Callback callback(from.getOrigin(), to.getOrigin(), *walker.object);
  world_.convexSweepTest(static_cast<const btConvexShape*>(walker.shape->Get()), from, to, callback);
  if (!callback.hasHit()) return 1;
  normal = FromBullet(callback.m_hitNormalWorld).Normalized();
  return callback.m_closestHitFraction;
}

int32_t BulletWorld::Slide(Entry& walker, Vector3 way) {
  constexpr int kMostTurns = 4;
  int32_t touches = CharacterController::kNone;
  Transform& transform = walker.collider->GetTransform();
  for (int turn = 0; turn < kMostTurns && way.SquaredLength() > 1e-12f; ++turn) {
    Vector3 normal;
    const float part = Sweep(walker, way, normal);
    const float length = way.Length();
    // Stops kSkin short of the obstacle: a hit at 0.5 of a way of length 1 gives 0.49, and one
    // nearer than kSkin gives 0.
    const float free = part >= 1 ? 1 : std::max(part - kSkin / length, 0.0f);
    transform.SetPosition(transform.GetPosition() + way * free);
    // Sweep starts from the Bullet object, so it has to follow the transform before the next turn.
    Place(walker);
    if (part >= 1) break;
    touches |= normal.y > 0.5f    ? CharacterController::kBelow
               : normal.y < -0.5f ? CharacterController::kAbove
                                  : CharacterController::kSides;
    const Vector3 rest = way * (1 - free);
    // Removes the part that points into the surface: {1, -1, 0} left over on a floor becomes {1,
    // 0, 0}.
    way = rest - normal * rest.Dot(normal);
  }
  return touches;
}

int32_t BulletWorld::Move(CharacterController& controller, Vector3 displacement) {
  Sync();
  const auto found = entries_.find(controller.GetInstanceID());
  Transform& transform = controller.GetTransform();
  // Without an object of its own, the controller is either unknown to Sync or carried by a moving
  // body, and moves without collisions.
  if (found == entries_.end() || !found->second.object) {
    transform.SetPosition(transform.GetPosition() + displacement);
    return CharacterController::kNone;
  }
  Entry& walker = found->second;
  // Try to get over a low step: move up, ahead and down again.
  const Vector3 ahead{displacement.x, 0, displacement.z};
  const Vector3 start = transform.GetPosition();
  int32_t touches = Slide(walker, ahead);
  const bool stopped = (touches & CharacterController::kSides) != 0;
  if (stopped && controller.stepOffset > 0 && controller.IsGrounded()) {
    const Vector3 reached = transform.GetPosition();
    transform.SetPosition(start);
    Place(walker);
    Slide(walker, {0, controller.stepOffset, 0});
    const int32_t above = Slide(walker, ahead);
    Slide(walker, {0, -controller.stepOffset, 0});
    const auto gone = [&](Vector3 to) { return Vector3{to.x - start.x, 0, to.z - start.z}.SquaredLength(); };
    // Keeps the climb only if it got farther over the ground; height doesn't count. The small
    // margin makes ties and rounding go to the plain move.
    if (gone(transform.GetPosition()) > gone(reached) + 1e-8f) {
      touches = above;
    } else {
      transform.SetPosition(reached);
      Place(walker);
    }
  }
  // Fall straight down on gentle ground, and slide where it is steep.
  Vector3 normal;
  const Vector3 fall{0, displacement.y, 0};
  const float part = displacement.y < 0 ? Sweep(walker, fall, normal) : 1;
  // A slopeLimit of 45 degrees asks for a normal.y of about 0.707. In the next line kSkin /
  // displacement.y is negative: falling 0.5 with a hit at 0.8 gives 0.78, a drop of 0.39. Leaving
  // out the slide keeps the walker from creeping downhill.
  if (part < 1 && normal.y >= std::cos(controller.slopeLimit * kDegreesToRadians)) {
    transform.SetPosition(transform.GetPosition() + fall * std::max(part + kSkin / displacement.y, 0.0f));
    Place(walker);
    return touches | CharacterController::kBelow;
  }
  return touches | Slide(walker, fall);
}

}  // namespace engine
