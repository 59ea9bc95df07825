// Random fights that are run twice: with the collision world and with PlainCollisionSystem. All events must
// be the same and in the same order, even if listeners change the world during the search.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "tests/collision/Colliders.h"
#include "tests/collision/PlainCollisionSystem.h"

namespace Lockstep::Collision {
namespace {

using engine::Format;
using engine::Ref;

// The logs of two runs are compared line by line, while the number of contacts shows that the
// fights were not empty.
struct Outcome {
  std::vector<std::string> log;
  size_t contacts = 0;
};

// Plays one fight from a seed. Listeners draw from the same random numbers as the main loop, so
// the order of events steers what happens next. Two systems give equal logs as long as they report
// the same; after a first difference the rest may drift apart, so that first line is the one to
// look at.
template <class System>
class Fight {
 public:
  Fight(uint64_t seed, size_t size, double reach) : draws_(seed), size_(size), reach_(reach) {
    engine::Registry::Add<VTColliderProxy>();
    engine::Layers::SetNames({"Default", "Float", "Wall"});
    system_.funcGlobalOnTriggerEvent = [this](VTColliderProxy& a, VTColliderProxy& b, ECollisionEvent type) {
      ++outcome_.contacts;
      Say("{0} {1} {2}", a.GetSceneObject().GetName(), b.GetSceneObject().GetName(), type);
    };
    while (colliders_.size() < size_) Spawn();
  }

  // Each tick moves and changes colliders before DoUpdate, then looks at the result with a query
  // and rays. AddCollider may get a collider that is in the system already, so repeated adds are
  // covered as well. The outcome is moved out at the end, so a fight can be run once.
  Outcome Run(int ticks) {
    for (int tick = 0; tick < ticks; ++tick) {
      Say("tick {0}", tick);
      for (size_t i = 0; i < size_ / 6; ++i) Move(Any());
      for (int i = 0; i < 2; ++i) Act(Any());
      for (int i = 0; i < 2; ++i) system_.AddCollider(Any());
      while (colliders_.size() < size_) Spawn();
      system_.DoUpdate();
      Query();
      for (int i = 0; i < 5; ++i) Look();
      if (Chance(0.01)) system_.SortColliders({});
      if (Chance(0.005)) Restart();
      // Memory of destroyed objects goes some ticks later.
      if (Chance(0.3)) world_.Frame(0.1);
    }
    return std::move(outcome_);
  }

 private:
  template <class... Args>
  void Say(std::string_view format, const Args&... args) {
    outcome_.log.push_back(Format(format, args...));
  }
  bool Chance(double share) { return draws_.Between(0, 1) < F(share); }

  VTColliderProxy& Any() {
    // References to destroyed colliders compare equal to null and are dropped before the choice,
    // which may leave none.
    std::erase(colliders_, nullptr);
    if (colliders_.empty()) Spawn();
    // The range ends just below the size, so that rounding down can't give an index past the end:
    // with 70 colliders the highest value is 69.999, thus index 69.
    const LFloat at = draws_.Between(0, static_cast<double>(colliders_.size()) - 0.001);
    return *colliders_[static_cast<size_t>(at.Floor())];
  }

  // This also brings back living colliders that were removed from the system, because colliders_
  // still has them.
  void Restart() {
    system_.Clear();
    std::erase(colliders_, nullptr);
    for (const auto& collider : colliders_) system_.AddCollider(*collider);
  }

  void Spawn() {
    const LVector3 place = Place();
    const ColliderInfo info = DrawInfo(draws_);
    const bool isStatic = Chance(0.25);
    VTTransform* const parent = !colliders_.empty() && Chance(0.2) ? Any().VTTransform() : nullptr;
    // The running number makes names unique, so a log line tells which collider it means.
    VTColliderProxy& collider = MakeCollider(Format("c{0}", ++spawned_), place, info, isStatic, parent);
    // The listener changes the world in about 2 of 100 events, while the system is still
    // reporting. It may act on its own collider, on the other one or on any.
    collider.OnTriggerEvent.Add(
        [this, self = Ref<VTColliderProxy>(&collider)](VTColliderProxy& other, ECollisionEvent type) {
          Say("heard by {0} of {1} {2}", self->GetSceneObject().GetName(), other.GetSceneObject().GetName(),
              type);
          if (Chance(0.02)) Act(Chance(0.3) ? *self : Chance(0.3) ? other : Any());
        });
    system_.AddCollider(collider);
    colliders_.emplace_back(&collider);
  }

  LVector3 Place() {
    const LVector3 place = draws_.Point(reach_);
    // Heights are cut to a fifth, which packs the colliders into a flat layer where more of them
    // meet.
    return {place.x, place.y * F(0.2), place.z};
  }

  void Move(VTColliderProxy& collider) {
    VTTransform& pose = *collider.VTTransform();
    // Now and then to where the arithmetic of distances wraps around.
    const LFloat far = Chance(0.01) ? F(400000) : LFloat::zero;
    const LVector3 to = Place() + LVector3(far, LFloat::zero, LFloat::zero);
    if (Chance(0.5)) {
      pose.position(to);
    } else {
      // Goes a tenth of the way, so these colliders move in steps instead of jumping to the new
      // place.
      pose.position(LVector3::Lerp(pose.position(), to, F(0.1)));
    }
  }

  // One of the things that game code does to colliders.
  void Act(VTColliderProxy& collider) {
    engine::SceneObject& object = collider.GetSceneObject();
    // Gives 0 to 13 with equal chances; 13 has no case of its own and falls to the default, a
    // move.
    const int32_t what = draws_.Between(0, 13.9999).Floor();
    Say("act {0} on {1}", what, object.GetName());
    switch (what) {
      case 0:
        return system_.RemoveCollider(collider);
      case 1:
        return system_.AddCollider(collider);
      case 2:
        system_.RemoveCollider(collider);
        return system_.AddCollider(collider);
      case 3:
        return Spawn();
      case 4:
        return collider.SetEnabled(!collider.IsEnabled());
      case 5:
        return object.SetActive(!object.IsActiveSelf());
      case 6:
        return object.SetLayer(draws_.Between(0, 2.9999).Floor());
      case 7:
        return engine::Service<engine::World>().Destroy(object);
      case 8:
        return engine::Service<engine::World>().DestroyNow(object);
      case 9:
        return collider.radius(draws_.Between(0.1, 2.5));
      case 10:
        return collider.IsStatic(!collider.IsStatic());
      case 11:
        return collider.UpdatePosition(Place(), Chance(0.5));
      case 12:
        // When a listener gets here, the system is cleared in the middle of its own reporting.
        if (Chance(0.1)) Restart();
        return;
      default:
        return Move(collider);
    }
  }

  void Query() {
    std::vector<Ref<VTColliderProxy>> found;
    VTColliderProxy& around = Any();
    // An earlier act may have removed this collider, so it is added again before the query asks
    // for its surroundings.
    system_.AddCollider(around);
    system_.QueryRegion(around, found);
    std::string names;
    // The names are logged in the order in which they were found, so the order of the results has
    // to agree too.
    for (const auto& collider : found) names += collider->GetSceneObject().GetName() + " ";
    Say("near {0}: {1}", around.GetSceneObject().GetName(), names);
  }

  void Look() {
    LVector3 p;
    LFloat t;
    int32_t id = 0;
    const LVector3 from = Place();
    const LVector3 along = draws_.Point(1);
    const LFloat limit = Chance(0.5) ? LFloat::zero : draws_.Between(0, reach_);
    const bool hit = system_.Raycast(from, along, p, t, id, limit, draws_.Between(0, 2.9999).Floor());
    Say("ray {0}", hit ? Format("{0} {1}", p.ToString(), t) : "free");
  }

  // Declared first, so that it is built before the system and the references and destroyed after
  // them.
  engine::World world_;
  Draws draws_;
  const size_t size_;
  const double reach_;
  System system_;
  std::vector<Ref<VTColliderProxy>> colliders_;
  int spawned_ = 0;
  Outcome outcome_;
};

template <class System>
Outcome RunFight(uint64_t seed) {
  const engine::LogCapture quiet;
  // One in four fills a large map, the others a small room.
  const bool large = seed % 4 == 0;
  return Fight<System>(seed, large ? 700 : 70, large ? 40 : 10).Run(large ? 60 : 400);
}

// Split into several tests, which can run at the same time, because PlainCollisionSystem is slow.
class CollisionFights : public testing::TestWithParam<uint64_t> {};
// Each value stands for four seeds. Together they cover 1 to 20 without a gap, and each test gets
// exactly one seed divisible by 4, hence one large map.
INSTANTIATE_TEST_SUITE_P(CollisionPassTest, CollisionFights, testing::Values(1, 5, 9, 13, 17));

TEST_P(CollisionFights, ReportWhatThePlainDoubleLoopReports) {
  size_t contacts = 0;
  for (uint64_t seed = GetParam(); seed < GetParam() + 4; ++seed) {
    const Outcome expected = RunFight<PlainCollisionSystem>(seed);
    const Outcome actual = RunFight<VTCollisionSystem>(seed);
    // With both ends given, the search also stops where the shorter log ends. A log that is just
    // the beginning of the other therefore fails, with "the end" in the message.
    const auto [at, other] =
        std::mismatch(expected.log.begin(), expected.log.end(), actual.log.begin(), actual.log.end());
    ASSERT_TRUE(at == expected.log.end() && other == actual.log.end())
        << "seed " << seed << ", line " << at - expected.log.begin() << "\n  expected "
        << (at == expected.log.end() ? "the end" : *at) << "\n  got "
        << (other == actual.log.end() ? "the end" : *other);
    contacts += expected.contacts;
  }
  EXPECT_GT(contacts, 20000u);
}

// Rounding grows with distances, with long and with short directions, and along the edges of long walls.
TEST(CollisionPassTest, RaysHitWhatAPlainWalkHits) {
  engine::Registry::Add<VTColliderProxy>();
  engine::World world;
  Draws draws(3);
  VTCollisionSystem system;
  PlainCollisionSystem plain;
  for (int i = 0; i < 300; ++i) {
    // Every tenth box gets the large size and every fiftieth the far place. Those indexes are
    // even, so the long walls are all turned ones.
    const bool turned = i % 2 == 0;
    const LVector3 size = draws.Point(i % 10 == 0 ? 80 : 3).abs();
    VTColliderProxy& box = MakeCollider("box", draws.Point(i % 50 == 0 ? 3000 : 150),
                                        BoxInfo(size, turned ? EColType::OBB : EColType::AABB), true);
    if (turned) {
      box.VTTransform()->rotation(Math::LQuaternion::Euler(draws.Point(180)));
      // The rotation was set after MakeCollider had called DoInit, so the shapes have to be
      // brought up to date before the systems get the box.
      box.RefreshShapes();
    }
    system.AddCollider(box);
    plain.AddCollider(box);
  }
  int hits = 0;
  for (int i = 0; i < 20000; ++i) {
    const LVector3 from = draws.Point(200);
    LVector3 along = draws.Point(1);
    if (i % 3 == 0) along.y = LFloat::zero;
    // Gives -2 to 2 raw units, so the ray runs exactly or almost at right angles to the x axis,
    // where a quotient by x is huge or undefined.
    if (i % 7 == 0) along.x = LFloat::FromRaw(i % 5 - 2);
    // Normalizing first lets the factor set the length, from 0.01 to 20000, whatever was drawn.
    along = along.normalized() * F(std::array{1.0, 1.0, 0.01, 100.0, 20000.0}[static_cast<size_t>(i % 5)]);
    const LFloat limit = i % 2 == 0 ? LFloat::zero : draws.Between(0, 200);
    LVector3 p, plainP;
    LFloat t, plainT;
    int32_t id = -1, plainID = -1;
    const bool hit = system.Raycast(from, along, p, t, id, limit, 0);
    ASSERT_EQ(hit, plain.Raycast(from, along, plainP, plainT, plainID, limit, 0)) << i;
    // After a miss the outputs have no agreed values, so they are compared for hits alone.
    if (!hit) continue;
    ++hits;
    ASSERT_EQ(id, plainID) << i;
    ASSERT_TRUE(p == plainP && t == plainT) << i;
  }
  // Of the 20000 rays a good share must hit and a good share must miss, or one of the two answers
  // would go almost untested.
  EXPECT_GT(hits, 5000);
  EXPECT_LT(hits, 18000);
}

}  // namespace
}  // namespace Lockstep::Collision
