/*
 * Runs a collision world for 2000 ticks and hashes its contact events, region queries and
 * raycasts. `Tick` moves colliders, puts removed ones back, updates the world and then queries it.
 * Events arrive in `Hear`, which hashes them and now and then changes the world from inside the
 * callback. Moves, reactions and queries draw from one random sequence, so one event more or less
 * changes what follows.
 */
#include "collision/VTPhysicsManager.h"
#include "digest/Groups.h"
#include "math/LMathExtension.h"

namespace digest {
namespace {

using namespace Lockstep::Collision;

// A collision world with 300 colliders: a third is static, some are carried by others, and contacts make them
// move, grow, leave and return.
class Battle {
 public:
  explicit Battle(Digest& digest) : digest_(digest) {
    engine::Registry::Add<VTColliderProxy>();
    for (int i = 0; i < 300; ++i) colliders_.push_back(&Make(i));
    world_.Init();
    world_.SortColliders();
  }
  ~Battle() { world_.Clear(); }

  void Tick() {
    for (int i = 0; i < 60; ++i) {
      VTTransform& pose = *Any().VTTransform();
      pose.position(pose.position() + Place() * LFloat::EN2);
      pose.Rotate(operands_.Vector3(true));
    }
    // Brings back colliders that `Hear` has disabled; for an enabled one nothing changes.
    for (int i = 0; i < 5; ++i) Any().SetEnabled(true);
    for (VTColliderProxy* collider : gone_) world_.AddCollider(*collider);
    gone_.clear();
    world_.DoUpdate();
    Query();
  }

 private:
  VTColliderProxy& Any() { return *colliders_[operands_.Index(colliders_.size())]; }
  LVector3 Place() {
    const LVector3 place = operands_.Vector3(true) / LFloat(4);
    // The small factor for y puts the colliders at nearly the same height, so that they meet
    // mostly by x and z.
    return {place.x, place.y * LFloat::EN3, place.z};
  }

  VTColliderProxy& Make(int index) {
    // `Make` runs before its result is added to the list, so `back()` is the collider before: 8
    // carries 9, and 18 carries 19. Collider 9 is also a static AABB, by 9 % 4 = 1 and 9 % 3 = 0.
    const bool carried = index % 10 == 9;
    engine::Transform* const parent = carried ? &colliders_.back()->GetTransform() : nullptr;
    engine::SceneObject& object = engine_.CreateObject(engine::Format("{0}", index % 100), parent);
    // VTTransform takes its initial pose from the engine's transform.
    object.GetTransform().SetLocalPosition(Lockstep::Math::LMathExtension::ToVector3(Place()));
    object.AddComponent<VTTransform>();
    VTColliderProxy& collider = object.AddComponent<VTColliderProxy>();
    constexpr EColType kKinds[] = {EColType::Sphere, EColType::AABB, EColType::Capsule, EColType::OBB};
    const LVector3 size = (operands_.Vector3(true) / LFloat(40)).abs();
    collider.allColliderInfos = {{size * LFloat::EN3, size.x, size, size.y * 3, kKinds[index % 4]}};
    collider.IsStatic(index % 3 == 0);
    collider.OnTriggerEvent.Add(
        [this, &collider](VTColliderProxy& other, ECollisionEvent type) { Hear(collider, other, type); });
    return collider;
  }

  void Hear(VTColliderProxy& self, VTColliderProxy& other, ECollisionEvent type) {
    digest_.Add(self.ID(), other.ID(), static_cast<int32_t>(type));
    // The remainder keeps the sign of the raw value, so a negative one can only lead to case 0:
    // -400 gives 0, but -399 stays -399.
    const int64_t chance = operands_.Usual()._val % 400;
    if (chance == 0) {
      self.ScaleCollider(self.radius() > LFloat::one ? LFloat::half : LFloat::two);
    } else if (chance == 1) {
      other.SetEnabled(false);
    } else if (chance == 2) {
      world_.RemoveCollider(self);
      gone_.push_back(&self);
    } else if (chance == 3) {
      self.VTTransform()->position(Place());
    }
  }

  void Query() {
    std::vector<engine::Ref<VTColliderProxy>> near;
    world_.QueryRegion(Any(), near);
    for (const auto& collider : near) digest_.Add(collider->ID(), collider->BoundSphere().c);
    LVector3 point;
    // Drawn in a statement of its own, as the order in which arguments are evaluated is open.
    const LVector3 from = Place();
    const bool hit = world_.Raycast(from, Place(), point, LFloat::zero, 0);
    // After a miss zero is hashed, so what `Raycast` leaves in `point` doesn't count.
    digest_.Add(hit, hit ? point : LVector3::zero);
  }

  Digest& digest_;
  Operands operands_{8};
  engine::World engine_;
  collision::VTPhysicsManager world_;
  std::vector<VTColliderProxy*> colliders_, gone_;
};

}  // namespace

void DigestWorld(Digest& digest) {
  Battle battle(digest);
  for (int tick = 0; tick < 2000; ++tick) battle.Tick();
}

}  // namespace digest
