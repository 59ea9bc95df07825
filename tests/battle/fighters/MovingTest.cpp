/*
 * Moves agents by hand, one fixed tick at a time, among a few box colliders, and checks where they
 * end up, which trigger events fire and when their bodies collide. A test adds walls with Add and
 * characters with AddCharacter. Plain moves act at once, while moves spread over time and ways
 * over the nav mesh go on in Tick. Trigger events need the physics manager's own DoUpdate after a
 * move. Layers, physics and the clock are shared static state, so they are put back at the end.
 */
#include <gmock/gmock.h>

#include "battle/data/GameLayer.h"
#include "battle/fighters/VTMoveAgentAI.h"
#include "collision/VTPhysicsManager.h"
#include "core/SimulationClock.h"
#include "engine/base/Log.h"
#include "navigation/NavMeshManager.h"
#include "tests/collision/Colliders.h"
#include "tests/collision/Values.h"
#include "tests/navigation/Meshes.h"

namespace battle {
namespace {

using namespace Lockstep::Collision;
using testing::ElementsAre;

// A raw value with four decimal digits: 500 means 0.05 seconds.
constexpr LFloat kTick{true, 500};

// A character with a radius of 0.5, which moves between other colliders.
class MovingTest : public testing::Test {
 protected:
  MovingTest() {
    engine::Layers::SetNames({"Default", "Ground"});
    collision::VTPhysicsManager::New().Clear();
    engine::Registry::Add<VTMoveAgentAI>();
  }
  // This runs before world_ is destroyed, so the manager lets go of the colliders while their
  // objects still exist.
  ~MovingTest() override {
    collision::VTPhysicsManager::instance->Clear();
    engine::Layers::SetNames({});
  }

  VTColliderProxy& Add(const LVector3& position, const ColliderInfo& info, bool isStatic = true) {
    VTColliderProxy& collider = MakeCollider("Thing", position, info, isStatic);
    collision::VTPhysicsManager::instance->AddCollider(collider);
    return collider;
  }
  // No frame of the world runs here, so the agent is woken and started by hand, in that order. The
  // body isn't passed to AddCollider, as DoInit registers it.
  template <class Agent = VTCharacterMoveAgent>
  Agent& AddCharacter(const LVector3& position) {
    VTColliderProxy& body = MakeCollider("Character", position, CapsuleInfo(F(0.5), F(2)));
    body.GetSceneObject().AddComponent<SCharacterController>();
    auto& agent = body.GetSceneObject().AddComponent<Agent>();
    agent.DoAwake();
    agent.DoInit();
    return agent;
  }
  static LVector3 At(const VTCharacterMoveAgent& agent) {
    return agent.controller()->transform3D()->position();
  }
  static void ExpectNear(const VTCharacterMoveAgent& agent, double x, double z) {
    EXPECT_NEAR(Real(At(agent).x), x, 0.002);
    EXPECT_NEAR(Real(At(agent).z), z, 0.002);
    EXPECT_EQ(At(agent).y, SCharacterController::groundY);
  }
  void Tick(VTCharacterMoveAgent& agent, int32_t ticks = 1) {
    for (; ticks > 0; --ticks) agent.DoUpdate(kTick);
  }

  engine::World world_;
};

}  // namespace

TEST_F(MovingTest, SlidesAlongWallsWithTheWholeLengthOfItsWay) {
  for (const EColType kind : {EColType::AABB, EColType::OBB}) {
    VTColliderProxy& wall = Add(V(2, 1, 0), BoxInfo(V(1, 2, 20), kind));
    VTCharacterMoveAgent& agent = AddCharacter(V(0.9, 0, 0));
    // The wall begins at 2 - 0.5 = 1.5 and the body reaches 0.9 + 0.5 = 1.4, so 0.3 to the right
    // is too far. The way is sqrt(0.09 + 0.16) = 0.5 long, and all of that goes into z, not just
    // 0.4. The height of 7 is ignored.
    agent.Move(V(0.3, 7, 0.4));
    ExpectNear(agent, 0.9, 0.5);
    // Head on there is no side to slide to.
    agent.Move(V(0.5, 0, 0));
    ExpectNear(agent, 0.9, 0.5);
    agent.Move(V(0, 3, 0));
    agent.MoveDirectly(V(0.3, 0, 0));
    ExpectNear(agent, 1.2, 0.5);
    // The next round uses the same spots, where these two would be in the way.
    wall.SetEnabled(false);
    agent.controller()->colliderProxy()->SetEnabled(false);
  }
}

TEST_F(MovingTest, TurnsAsideWhereTheSlideIsBlocked) {
  Add(V(2, 1, 0), BoxInfo(V(1, 2, 20)));
  Add(V(0, 1, 2), BoxInfo(V(20, 2, 1)));
  VTCharacterMoveAgent& agent = AddCharacter(V(0.9, 0, 0.9));
  agent.Move(V(0.3, 0, 0.1));
  // The corner leaves only the ways back; none of those that are tried goes back far enough.
  ExpectNear(agent, 0.9, 0.9);
  agent.Move(V(-0.3, 0, 0.05));
  EXPECT_LT(At(agent).x, F(0.61));
}

TEST_F(MovingTest, WhoStandsInSomethingWalksOut) {
  Add(V(0, 1, 0), BoxInfo(V(2, 2, 2)));
  VTCharacterMoveAgent& stuck = AddCharacter(V(0.3, 0, 0));
  stuck.Move(V(0.2, 0, 0));
  ExpectNear(stuck, 0.5, 0);

  VTCharacterMoveAgent& agent = AddCharacter(V(10, 0, 0));
  // Two radii make 1, so at a distance of 0.6 these two overlap. Characters that overlap already
  // don't block each other, even if the move brings them closer, here to 0.4.
  AddCharacter(V(10.6, 0, 0));
  agent.Move(V(0.2, 0, 0));
  ExpectNear(agent, 10.2, 0);
  // But not through a wall.
  Add(V(10, 1, 2), BoxInfo(V(20, 2, 1)));
  // At (10.2, 0.9) the two characters are still sqrt(0.16 + 0.81) = 0.98 apart and so overlap, but
  // the wall must count nonetheless: it begins at 1.5, and the second move would reach 1.3 + 0.5 =
  // 1.8.
  agent.Move(V(0, 0, 0.9));
  agent.Move(V(0, 0, 0.4));
  EXPECT_LT(At(agent).z, F(1.01));
  // Without an overlap they are in each other's way.
  VTCharacterMoveAgent& third = AddCharacter(V(12, 0, 0));
  // At 11.4 the distance to the character at 10.6 would be 0.8, less than the two radii, so the
  // whole move is refused.
  third.Move(V(-0.6, 0, 0));
  ExpectNear(third, 12, 0);
}

TEST_F(MovingTest, TriggersHearOfWhoWalksIn) {
  VTColliderProxy& area = Add(V(2, 1, 0), BoxInfo(V(2, 2, 2)), false);
  area.IsTrigger = true;
  int32_t entered = 0;
  area.OnTriggerEvent.Add(
      [&](VTColliderProxy&, ECollisionEvent event) { entered += event == ECollisionEvent::Enter; });
  VTCharacterMoveAgent& agent = AddCharacter(V(0, 0, 0));
  collision::VTPhysicsManager::instance->DoUpdate();
  // The area begins at x = 1. The body reaches 0.7 and 0.9 after the first two moves and 1.1 after
  // the third, which alone brings the event.
  for (int32_t tick = 0; tick < 3; ++tick) {
    EXPECT_EQ(entered, 0);
    agent.Move(V(0.2, 0, 0));
    collision::VTPhysicsManager::instance->DoUpdate();
  }
  ExpectNear(agent, 0.6, 0);
  EXPECT_EQ(entered, 1);
}

// Some clients make a new object where others use an old one, perhaps on the very spot where that ended.
TEST_F(MovingTest, APooledBodyBeginsLikeANewOne) {
  int32_t entered = 0;
  Add(V(0, 1, 0), BoxInfo(V(2, 2, 2)), false)
      .OnTriggerEvent.Add(
          [&](VTColliderProxy&, ECollisionEvent event) { entered += event == ECollisionEvent::Enter; });
  collision::VTPhysicsManager::instance->DoUpdate();
  VTCharacterMoveAgent& agent = AddCharacter(V(0, 0, 0));
  VTColliderProxy& body = *agent.controller()->colliderProxy();
  const ColliderInfo made = body.ColliderInfo();
  // RemoveCollider and DoInit stand for the way through the pool. The second life needs an Enter
  // of its own on the same spot, so the area has to forget a body that is removed.
  for (int32_t life = 1; life <= 2; ++life) {
    EXPECT_EQ(body.ColliderInfo(), made);
    collision::VTPhysicsManager::instance->DoUpdate();
    EXPECT_EQ(entered, life);
    agent.OverrideCollider(F(1.5));
    agent.OverrideCollider(LFloat::one);
    collision::VTPhysicsManager::instance->DoUpdate();
    collision::VTPhysicsManager::instance->RemoveCollider(body);
    agent.DoInit();
  }
}

TEST_F(MovingTest, SpreadsMovesOverWholeTicks) {
  // 1.2 in 0.12 seconds is a speed of 10, or 0.5 a tick; 2.4 ticks become 3, which makes 1.5 in
  // all. 0.009 seconds are too short to spread: Move itself goes the whole way, and nothing
  // follows.
  const struct { double time, first, all; } cases[] = {{0.12, 0.5, 1.5}, {0.05, 1.2, 1.2}, {0.009, 0, 0}};
  for (const auto& [time, first, all] : cases) {
    VTCharacterMoveAgent& agent = AddCharacter(V(0, 0, 0));
    agent.Move(V(1.2, 0, 0), F(time), true);
    const double start = Real(At(agent).x);
    EXPECT_NEAR(start, all == 0 ? 1.2 : 0, 0.001);
    Tick(agent);
    EXPECT_NEAR(Real(At(agent).x) - start, first, 0.001);
    Tick(agent, 5);
    EXPECT_NEAR(Real(At(agent).x) - start, all, 0.001);
  }
}

TEST_F(MovingTest, AKnockBackPassesWallsUntilItIsOver) {
  Add(V(2, 1, 0), BoxInfo(V(1, 2, 20)));
  VTCharacterMoveAgent& agent = AddCharacter(V(0, 0, 0));
  const VTColliderProxy& body = *agent.controller()->colliderProxy();
  // 4 in 0.1 seconds makes 2 a tick, so the first tick ends in the middle of the wall. The body is
  // enabled again by the tick after the last step.
  agent.Move(V(4, 0, 0), F(0.1), true);
  Tick(agent, 2);
  ExpectNear(agent, 4, 0);
  EXPECT_FALSE(body.IsEnabled());
  Tick(agent);
  EXPECT_TRUE(body.IsEnabled());

  agent.Move(V(-4, 0, 0), F(0.1), true);
  Tick(agent);
  // Stop drops the second half of the way and enables the body at once, although it stands inside
  // the wall at x = 2.
  agent.Stop();
  EXPECT_TRUE(body.IsEnabled());
  Tick(agent);
  ExpectNear(agent, 2, 0);
}

TEST_F(MovingTest, TurnsTheShorterWay) {
  VTCharacterMoveAgent& agent = AddCharacter(V(0, 0, 0));
  const auto facing = [&] { return Real(agent.controller()->transform3D()->forward()); };
  // 600 degrees a second are 30 a tick. The third turn goes from -20 towards 20 degrees and ends
  // at 10, whose sine is 0.174. The last target is 10 degrees away, and the turn must not go past
  // it.
  const struct {
    LVector3 from, to;
    double x, z;  // after one tick of 600 degrees a second
  } cases[] = {{V(0, 0, 1), V(1, 0, 0), 0.5, 0.866},
               {V(0, 0, 1), V(-1, 0, 0), -0.5, 0.866},
               {V(-0.342, 0, 0.94), V(0.342, 0, 0.94), 0.174, 0.985},
               {V(0, 0, -1), V(-0.174, 0, -0.985), -0.174, -0.985}};
  for (const auto& [from, to, x, z] : cases) {
    agent.LookTo(from);
    agent.RotateTowards(to, F(600));
    EXPECT_NEAR(facing()[0], x, 0.025);
    EXPECT_NEAR(facing()[2], z, 0.025);
  }
  const auto before = agent.controller()->transform3D()->rotation();
  agent.LookTo(V(0, 5, 0));
  agent.RotateTowards(V(0, 5, 0), F(600));
  EXPECT_EQ(agent.controller()->transform3D()->rotation(), before);

  agent.LookTo(V(0, 0, 1));
  for (int32_t i = 0; i < 3; ++i) agent.Rotate(LVector3::up, F(600));
  EXPECT_NEAR(facing()[0], 1, 0.01);
  agent.MoveRelatively(V(0, 0, 1));
  EXPECT_NEAR(Real(At(agent).x), 1, 0.01);
}

TEST_F(MovingTest, TeleportsNeedGround) {
  VTColliderProxy& ground = Add(V(0, -0.5, 0), BoxInfo(V(10, 1, 10)));
  ground.GetSceneObject().SetLayer(GameLayer::ID::Ground());
  VTCharacterMoveAgent& agent = AddCharacter(V(0, 0, 0));
  EXPECT_TRUE(agent.Teleport(V(2, 3, 1)));
  EXPECT_EQ(At(agent), V(2, 3, 1));
  EXPECT_EQ(agent.GetTransform().GetPosition(), (engine::Vector3{2, 3, 1}));
  EXPECT_EQ(agent.controller()->colliderProxy()->BoundSphere().c, V(2, 3, 1));
  EXPECT_FALSE(agent.Teleport(V(20, 0, 0)));
  EXPECT_EQ(At(agent), V(2, 3, 1));

  LVector3 found;
  EXPECT_TRUE(VTCharacterMoveAgent::CalcValidPosition(V(1, 2, 1), found));
  EXPECT_NEAR(Real(found.y), 0.01, 0.01);
  // Fallen beside the edge: the first direction of ten, from ahead on, that has ground.
  agent.TeleportAnyway(V(8, -50, 0));
  agent.LookTo(V(0, 0, 1));
  EXPECT_TRUE(agent.TeleportSafe());
  // Ten directions are 36 degrees apart, and the points tried are 5 away. Straight ahead x is 8,
  // at 36 degrees 5.06, just beyond the edge at 5, and at 72 degrees 3.24.
  EXPECT_NEAR(Real(At(agent).x), 8 - 5 * std::sin(72 * 3.14159 / 180), 0.02);
  EXPECT_NEAR(Real(At(agent).y), 0.01, 0.01);
  agent.TeleportSimple(V(50, 0, 0));
  EXPECT_FALSE(agent.TeleportSafe());
  EXPECT_EQ(At(agent), V(50, 0, 0));
  EXPECT_FALSE(VTCharacterMoveAgent::CalcValidPosition(V(0, 1, 0), F(1), V(0, 0, 1), 0, found));
}

TEST_F(MovingTest, OnlyAgentsOfTheAIFindWays) {
  core::SimulationClock::SetSource([] { return F(10); });
  navigation::NavMeshManager::DoInit(navigation::MakeFloor({4, 4}).ToText());
  std::vector<bool> ends;
  const auto callback = [&](bool reached) { ends.push_back(reached); };

  auto& walker = AddCharacter<VTMoveAgentAI>(V(1, 0, 1));
  // At a speed of 4 a tick covers 0.2, so 19 steps lead from 1 to 4.8, where the last 0.2 no
  // longer matter.
  walker.MoveTo(V(1, 0, 5), F(4), F(0), callback);
  Tick(walker, 30);
  EXPECT_THAT(ends, ElementsAre(true));
  EXPECT_NEAR(Real(At(walker).z), 4.8, 0.01);
  walker.MoveTo(V(1, 0, 1), F(4), F(0), callback);
  walker.Stop();
  EXPECT_THAT(ends, ElementsAre(true, false));

  engine::LogCapture log;
  AddCharacter(V(1, 0, 1)).MoveTo(V(1, 0, 5), F(4), F(0), callback);
  EXPECT_TRUE(log.Contains("MoveTo is not implemented inVTCharacterMoveAgent"));
  core::SimulationClock::SetSource(nullptr);
}

}  // namespace battle
