/*
 * Hashes 2D collision in three parts: a world of colliders with events and queries, thrown bodies,
 * and intersection tests. In the world, Hear hashes each event and now and then takes a collider
 * out, which the next tick adds again. Hear draws from the same operands as the movement, so the
 * number and order of events affect all that follows in that world.
 */
#include "collision/2d/CRigidbody.h"
#include "collision/2d/CollisionSystem.h"
#include "core/Logging.h"
#include "digest/Groups.h"

namespace digest {
namespace {

using namespace Lockstep::Collision2D;

// A 2D world of 300 colliders on three layers. A third is static. The others move far enough for the trees to
// grow and shrink, and some leave and return after contacts.
class Plane {
 public:
  explicit Plane(Digest& digest) : digest_(digest) {
    world_.DoStart({{1}, {0, 2}, {0, 1}});
    // The handler is bound to this object's address, so a Plane must stay where it was built.
    world_.funcGlobalOnTriggerEvent = {this, &Plane::Hear};
    for (int32_t i = 0; i < 300; ++i) {
      all_.push_back(Make(i));
      world_.AddCollider(all_.back());
    }
  }

  void Tick() {
    // Colliders that Hear took out come back before the moves, so they can be moved and hit again
    // in this tick.
    for (const auto& proxy : gone_) world_.AddCollider(proxy);
    gone_.clear();
    // Picks come from all 300 colliders, so one can move more than once in a tick, and those with
    // IsStatic move too.
    for (int32_t i = 0; i < 60; ++i) {
      ColliderProxy& proxy = *Any();
      proxy.deg(proxy.deg() + operands_.Usual());
      // Place() / 10 is at most 5 units on each axis. It is a point in the collider's own frame,
      // so the turn above changes the direction of the step.
      proxy.pos(proxy.Transform2D->TransformPoint(Place() / LFloat(10)));
    }
    // Moves a collider far away for one tick.
    Any()->pos(Place() * LFloat(20));
    world_.DoUpdate();
    Query();
  }

 private:
  const std::shared_ptr<ColliderProxy>& Any() { return all_[operands_.Index(all_.size())]; }
  LVector2 Place() { return operands_.Vector2(true) / LFloat(2); }
  // At most 2.5 on each axis, and possibly zero. Abs is needed because Place() is also negative.
  LVector2 Size() {
    const LVector2 size = Place() / LFloat(20);
    return {LMath::Abs(size.x), LMath::Abs(size.y)};
  }

  // The index fixes shape and layer: 5 is a CAABB on layer 2, 6 a COBB on the static layer 0. As 4
  // and 3 share no factor, each shape occurs on each layer.
  std::shared_ptr<ColliderProxy> Make(int32_t index) {
    std::shared_ptr<CBaseShape> shape;
    if (index % 4 == 0) {
      shape = std::make_shared<CCircle>(Size().x);
    } else if (index % 4 == 1) {
      shape = std::make_shared<CAABB>(Size());
    } else {
      // Drawn in its own statement, as the order in which arguments are evaluated differs between
      // compilers.
      const LVector2 size = Size();
      shape = std::make_shared<COBB>(size, operands_.Usual());
    }
    auto proxy = std::make_shared<ColliderProxy>();
    proxy->Init(std::make_shared<ColliderPrefab>(ColliderPrefab{{{shape, {}}}}), Place());
    proxy->LayerType = index % 3;
    proxy->IsStatic = proxy->LayerType == 0;
    return proxy;
  }

  void Hear(ColliderProxy& a, ColliderProxy& b, ECollisionEvent type) {
    digest_.Add(a.Id, b.Id, static_cast<int32_t>(type));
    // Passes for about one event in 100, when the raw value is a multiple of 100.
    if (operands_.Usual()._val % 100 != 0) return;
    // The event brings a plain reference, but adding the collider again takes its shared pointer,
    // so that is looked up first.
    for (const auto& proxy : all_) {
      if (proxy.get() == &b) gone_.push_back(proxy);
    }
    world_.RemoveCollider(b);
  }

  void Query() {
    // Hashes in the order of the reports, so the order in which the world visits its colliders
    // counts too.
    const auto found = [this](const ColliderProxy& proxy) { digest_.Add(proxy.Id, proxy.pos()); };
    const LVector2 center = Place();
    const LVector2 size = Size() * LFloat(5);
    world_.QueryRegion(0, center, size, Place().normalized(), found);
    world_.QueryRegion(1, center, size.x, found);
    LFloat t;
    // Hashed even if the ray hits nothing, so it needs a defined value.
    int32_t id = 0;
    const bool hit = world_.Raycast(2, {center, Place().normalized()}, t, id, LFloat(30));
    digest_.Add(hit, t, id);
  }

  Digest& digest_;
  Operands operands_{9};
  CollisionSystem world_;
  std::vector<std::shared_ptr<ColliderProxy>> all_, gone_;
};

// Hashes the movement of a body that falls, lands and slides.
void Throw(Digest& digest, Operands& operands) {
  Lockstep::Logic::CRigidbody body(std::make_shared<CTransform2D>());
  body.transform2D->Pos3(operands.Vector3(true) / LFloat(20));
  body.DoStart();
  body.AddImpulse(operands.Vector3(true) / LFloat(5));
  // A raw step of 500 is 0.05, so 60 steps cover a time of 3.
  for (int32_t step = 0; step < 60; ++step) body.DoUpdate(LFloat::FromRaw(500));
  digest.Add(body.transform2D->Pos3(), body.Speed, body.isSleep);
}

// Hashes the intersections of random polygons and lines.
void Cross(Digest& digest, Operands& operands) {
  LVector2 p[5];
  for (LVector2& point : p) point = operands.Vector2(true);
  const std::span<const LVector2> polygon(p, 3);
  LVector2 point;
  LFloat t;
  // Braced initializers are evaluated from left to right, so the last test to write `point` or `t`
  // is the same on every compiler.
  const bool hits[] = {
      Utils::TestRayPolygon(p[3], p[4], polygon, point),
      Utils::IntersectSegment(p[0], p[1], p[2], p[3], point),
      Utils::TestCirclePolygon(p[3], LFloat(10), polygon),
      Utils::IsPointInPolygon(p[4], polygon),
      Utils::TestRayCircle(p[0], LFloat(30), p[1], p[2], t),
      Utils::TestRayOBB(p[0], p[1], p[2], {LFloat(20), LFloat(30)}, p[3].x, t),
  };
  for (bool hit : hits) digest.Add(hit);
  digest.Add(point, t, Utils::TestSegmentSegment(p[0], p[1], p[2], p[3]));
}

}  // namespace

void DigestPlane(Digest& digest) {
  // Switch logging off: the trees would log each growth with a call stack.
  Lockstep::Logging::Logger::LogSeverityLevel = 0;
  Plane plane(digest);
  for (int32_t tick = 0; tick < 2000; ++tick) plane.Tick();
  // A separate sequence, so the operands below don't depend on how many events the world had.
  Operands operands(10);
  for (int32_t i = 0; i < 2000; ++i) Throw(digest, operands);
  for (int32_t i = 0; i < 200000; ++i) Cross(digest, operands);
}

}  // namespace digest
