/*
 * Drives the path follower tick by tick against bodies that walk, stand still, tremble or hit
 * walls the mesh doesn't know. The fixture loads a small room into the static mesh manager and
 * replaces the simulation clock, so time passes only in Tick. Each walk reports its end through a
 * callback, which the fixture collects in a list: true for reached, false for stopped or given up.
 * Further tests cover waypoint lines and how long a loaded mesh lasts.
 */
#include "navigation/PathFollower.h"

#include <gmock/gmock.h>

#include "core/SimulationClock.h"
#include "core/UtilExRandom.h"
#include "engine/World.h"
#include "navigation/MoveLine.h"
#include "navigation/NavMeshManager.h"
#include "navigation/RecastGraphLoader.h"
#include "tests/navigation/Meshes.h"
#include "tests/navigation/Values.h"

namespace navigation {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Body final : WalkingBody {
  LVector3 GetPosition() const override { return position; }
  void LookTo(const LVector3& direction) override { facing = direction; }
  void Move(const LVector3& way) override {
    // Moves x between 1 and 1.1 whatever step is asked for: the body is in motion but comes no
    // nearer to its goal.
    if (trembles) {
      position.x += position.x > F(1) ? F(-0.1) : F(0.1);
    } else if (!held && (position + way).z <= wall) {
      position += way;
    }
  }
  LVector3 position = V(1, 0, 1), facing;
  LFloat wall = F(100);  // at this z; the mesh doesn't know it
  bool held = false;
  bool trembles = false;
};

// A room with a wall in the middle. Paths from one side to the other lead around its end at z = 4.
class PathFollowerTest : public testing::Test {
 protected:
  PathFollowerTest() {
    Floor floor{3, 3};
    floor.isWall = [](int32_t x, int32_t z) { return x == 1 && z < 2; };
    NavMeshManager::DoInit(MakeFloor(floor).ToText());
    now_ = F(1);
    // The source captures nothing, which is why now_ is static. The destructor removes it again so
    // that later tests don't read this clock.
    core::SimulationClock::SetSource([] { return now_; });
  }
  ~PathFollowerTest() override { core::SimulationClock::SetSource(nullptr); }

  // At speed 4, a tick of 0.05 seconds covers 0.2 units.
  void Ask(const LVector3& goal) {
    follower.MoveTo(goal, F(4), [this](bool reached) { ends.push_back(reached); });
  }
  // As states do: the goal is told anew before each tick.
  int32_t WalkTo(const LVector3& goal, int32_t ticks) {
    for (int32_t tick = 1; tick <= ticks; ++tick) {
      Ask(goal);
      Tick();
      if (!ends.empty()) return tick;
    }
    return 0;
  }
  void Tick(int32_t ticks = 1) {
    for (; ticks > 0; --ticks) {
      // The update comes before the clock moves, so the first update after an Ask still sees the
      // time of the Ask.
      follower.DoUpdate(F(0.05));
      now_ += F(0.05);
    }
  }

  static inline LFloat now_;
  Body body;
  PathFollower follower{body};
  std::vector<bool> ends;
};

}  // namespace

TEST_F(PathFollowerTest, WalksAroundTheWall) {
  LFloat highest;
  for (int32_t tick = 0; tick < 200 && ends.empty(); ++tick) {
    WalkTo(V(5, 0, 1), 1);
    highest = LMath::Max(highest, body.position.z);
    // The body may cut the wall's corners a little, hence the tolerance of 0.3 at the sides and
    // 0.5 at the end.
    EXPECT_FALSE(body.position.x > F(2.3) && body.position.x < F(3.7) && body.position.z < F(3.5));
  }
  EXPECT_THAT(ends, ElementsAre(true));
  EXPECT_GT(highest, F(3.5));
  EXPECT_LE((body.position - V(5, 0, 1)).magnitude(), F(0.5));
  // The last leg runs from (4, 4) to (5, 1), a direction of about (0.32, -0.95).
  EXPECT_LT(body.facing.z, F(-0.9));
}

TEST_F(PathFollowerTest, AGoalBesideTheMeshIsReachedWhereTheMeshEnds) {
  // The floor ends at z = 6, so the walk has to end there instead of pushing on towards 9.
  EXPECT_GT(WalkTo(V(1, 0, 9), 100), 0);
  EXPECT_THAT(ends, ElementsAre(true));
  EXPECT_LE((body.position - V(1, 0, 6)).magnitude(), F(0.5));
}

TEST_F(PathFollowerTest, AGoalWithinReachIsReachedAtOnce) {
  Ask(V(1.3, 0, 1));
  Tick();
  EXPECT_THAT(ends, ElementsAre(true));
  EXPECT_EQ(body.position, V(1, 0, 1));
}

TEST_F(PathFollowerTest, SearchesTwiceASecondAtMost) {
  Ask(V(1, 0, 5));
  Tick();
  Ask(V(5, 0, 5));
  // These updates run at 0.05 to 0.45 seconds after the first search, too early for another. The
  // next two reach half a second, and the body turns towards the new goal.
  Tick(9);
  EXPECT_EQ(body.position.x, F(1)) << "it still follows the first way";
  Tick(2);
  EXPECT_GT(body.position.x, F(1));
}

TEST_F(PathFollowerTest, ANewWalkSearchesItsRouteAtOnce) {
  Ask(V(1, 0, 5));
  Tick();
  follower.Stop();
  const LVector3 place = body.position;
  Ask(V(1, 0, 5));
  Tick();
  // A full step in the first tick. If Stop kept the waiting time of the last search, the body
  // would stand still here.
  EXPECT_EQ(body.position, place + V(0, 0, 0.2));
}

TEST_F(PathFollowerTest, GivesUpWhereItCannotGo) {
  body.held = true;
  Ask(V(1, 0, 5));
  // Twenty ticks are one second. The walk is given up in the tick after it.
  Tick(20);
  EXPECT_THAT(ends, IsEmpty());
  Tick();
  EXPECT_THAT(ends, ElementsAre(false));

  // And when no way leads there.
  NavMeshManager::DoInit("{}");
  // Lets half a second pass before the walk without a way is asked for.
  Tick(10);
  Ask(V(1, 0, 5));
  Tick();
  EXPECT_THAT(ends, ElementsAre(false, false));
}

// Somebody stands at the goal, and the body slides to and fro.
TEST_F(PathFollowerTest, GivesUpWhereItGetsNoFurtherUnlessItStepsBack) {
  for (const bool givesWay : {false, true}) {
    ends.clear();
    follower.givesWay = givesWay;
    body.trembles = true;
    Ask(V(1, 0, 5));
    // Slightly more than a second without getting nearer, enough to give up unless the body gives
    // way.
    Tick(22);
    EXPECT_EQ(ends.empty(), givesWay);
    follower.Stop();
  }
  // A slow walk isn't held up.
  ends.clear();
  follower.givesWay = body.trembles = false;
  // Only 0.025 units per tick. In five seconds the body covers 2.5 of the 4 units, so it neither
  // arrives nor counts as held up.
  follower.MoveTo(V(1, 0, 5), F(0.5), [this](bool reached) { ends.push_back(reached); });
  Tick(100);
  EXPECT_THAT(ends, IsEmpty());
}

TEST_F(PathFollowerTest, WithoutAWaySearchesTwiceASecondAtMost) {
  NavMeshManager::DoInit("{}");
  for (int32_t tick = 0; tick < 20; ++tick) {
    Ask(V(1, 0, 5));
    Tick();
  }
  // One second holds two searches. Each of them fails and ends its walk, while the asks between
  // them report nothing.
  EXPECT_EQ(ends.size(), 2u);
}

// Two meet in a passage too narrow for both.
TEST_F(PathFollowerTest, WhoGivesWayLetsOthersThrough) {
  struct Walker final : WalkingBody {
    LVector3 GetPosition() const override { return position; }
    void LookTo(const LVector3&) override {}
    void Move(const LVector3& way) override {
      const LVector3 next = position + way;
      const bool narrow = next.z > F(2) && next.z < F(4);
      // The passage lets one through at a time, and IsInPassage reaches half a unit beyond both
      // mouths. Walking straight on, the two stop near z = 1.9 and z = 4.1, each blocking the
      // other, until one steps back.
      if (narrow && (LMath::Abs(next.x - F(1)) > F(0.5) || other->IsInPassage())) return;
      if ((next - other->position).magnitude() >= F(1)) position = next;
    }
    bool IsInPassage() const { return position.z > F(1.5) && position.z < F(4.5); }
    LVector3 position;
    const Walker* other = nullptr;
  };
  for (const bool givesWay : {false, true}) {
    // The random numbers are shared by the process. Both rounds start from the same seed, so their
    // results can be repeated.
    UtilEx::ResetSeed();
    Walker walkers[2];
    walkers[0].position = V(1, 0, 0.5);
    walkers[1].position = V(1, 0, 5.5);
    walkers[0].other = &walkers[1];
    walkers[1].other = &walkers[0];
    PathFollower followers[] = {PathFollower(walkers[0]), PathFollower(walkers[1])};
    int32_t arrived = 0;
    for (int32_t tick = 0; tick < 300 && arrived != 3; ++tick) {
      for (const int32_t i : {0, 1}) {
        followers[i].givesWay = givesWay;
        // Whoever has arrived is no longer updated but still stands in the other's way.
        if ((arrived & (1 << i)) != 0) continue;
        followers[i].MoveTo(i == 0 ? V(1, 0, 5.7) : V(1, 0, 0.3), F(4),
                            [&, i](bool reached) { arrived |= reached ? 1 << i : 0; });
        followers[i].DoUpdate(F(0.05));
      }
      now_ += F(0.05);
    }
    EXPECT_EQ(arrived != 0, givesWay);
  }
}

TEST_F(PathFollowerTest, WhoGivesWayToAWallGivesUpAfterAFewTries) {
  follower.givesWay = true;
  body.wall = F(3);
  // The way leads past z = 4, but the body can't get beyond 3. More than 100 ticks, or five
  // seconds, show that it tried again instead of giving up after the first second; 0 would mean
  // that it never gave up.
  EXPECT_GT(WalkTo(V(5, 0, 1), 600), 100);
  EXPECT_THAT(ends, ElementsAre(false));
}

TEST_F(PathFollowerTest, StopsOnceAndStaysFrozen) {
  Ask(V(1, 0, 5));
  Tick(3);
  follower.Stop();
  follower.Stop();
  // The second Stop finds no walk and must not report an end again.
  EXPECT_THAT(ends, ElementsAre(false));
  const LVector3 place = body.position;
  Tick(20);
  EXPECT_EQ(body.position, place);

  follower.movable = false;
  // A walk asked for while the body isn't movable is dropped, not put off: it doesn't begin later,
  // and Stop has no end to report.
  Ask(V(1, 0, 5));
  follower.movable = true;
  Tick(20);
  follower.Stop();
  EXPECT_EQ(body.position, place);
  EXPECT_THAT(ends, ElementsAre(false));
}

TEST_F(PathFollowerTest, AStopWhoseCallbackFailsIsOverAllTheSame) {
  follower.MoveTo(V(1, 0, 5), F(4), [](bool) { throw std::runtime_error("no"); });
  EXPECT_THROW(follower.Stop(), std::runtime_error);
  // Holds even though the callback's exception has left Stop.
  EXPECT_FALSE(follower.WasStopped());
}

TEST_F(PathFollowerTest, TheEndOfAWalkMayBeginTheNext) {
  // The first goal is within reach, so the callback asks for the next walk from inside the update.
  // Whatever the follower cleared after calling back would wipe out that new walk.
  follower.MoveTo(V(1, 0, 1.2), F(4), [this](bool) { Ask(V(1, 0, 5)); });
  Tick(2);
  EXPECT_GT(body.position.z, F(1));
}

TEST_F(PathFollowerTest, AClockThatBeginsAgainDoesNotHoldItUp) {
  now_ = F(100);
  Ask(V(1, 0, 5));
  Tick();
  follower.Stop();
  // The time jumps back from 100 to 0.5. Compared with the old time of the last search, the next
  // one would be due only after more than 99 seconds.
  now_ = F(0.5);
  core::SimulationClock::Restart();
  Ask(V(1, 0, 5));
  Tick();
  // The first walk's tick led to 1.2, so only a step of the second walk gets past 1.3.
  EXPECT_GT(body.position.z, F(1.3));
}

TEST_F(PathFollowerTest, WritesItsStepForComparison) {
  Ask(V(1, 0, 5));
  Tick();
  std::string text;
  follower.DumpBuffer(text);
  // The text is compared character by character, including its spelling, double spaces and the
  // space at the end. Values are raw: the step of 2000 is 4 * 0.05 = 0.2.
  EXPECT_EQ(text,
            "moveLen:(0,0,2000) dirX:(0,0,10000) target:(10000,0,50000) canSeach:False canNextSeach:False "
            "oldPos:(10000,0,10000) oldTarget:(10000,0,20000) oldDis:30000 pickDis:10000 "
            "path: (10000,0,10000)  (10000,0,50000) ");
  const engine::Json json = engine::Json::Object();
  follower.Dump(json.Members());
  // The JSON form writes a vector as one member per axis. The text spans two members, so their
  // order is checked as well.
  EXPECT_THAT(json.Write(), HasSubstr(R"("moveLenZ":2000,"dirX":0)"));
}

TEST(MoveLine, LeadsAlongItsChildren) {
  engine::Registry::Add<MoveLine>();
  engine::World world;
  engine::SceneObject& object = world.CreateObject("Line");
  for (const char* name : {"a", "b", "c"}) world.CreateObject(name, &object.GetTransform());
  const MoveLine& line = object.AddComponent<MoveLine>();
  // Waypoints follow the order of the children, so index 1 is "b". From there, one step in either
  // direction leads to an end of the line, and a step past the end gives null.
  const Waypoint* const middle = line.GetWaypoint(1);
  EXPECT_EQ(middle->transform->GetSceneObject().GetName(), "b");
  EXPECT_EQ(line.GetNext(*middle, true), line.GetEndPoint(true));
  EXPECT_EQ(line.GetNext(*middle, false), line.GetEndPoint(false));
  EXPECT_EQ(line.GetNext(*line.GetEndPoint(true), true), nullptr);
  EXPECT_EQ(line.GetWaypoint(-1), nullptr);
  EXPECT_EQ(world.CreateObject("Empty").AddComponent<MoveLine>().GetEndPoint(true), nullptr);
}

TEST(RecastGraphLoader, ItsMeshLastsAsLongAsTheSceneUnlessTheNextOneHasBegun) {
  engine::Registry::Add<RecastGraphLoader>();
  engine::World world;
  engine::TextAsset text("mesh", MakeFloor({1, 1}).ToText());
  const auto begin = [&]() -> engine::SceneObject& {
    engine::SceneObject& object = world.CreateObject("Loader");
    object.AddComponent<RecastGraphLoader>().recastNavMesh2 = &text;
    world.Frame(0.02);
    return object;
  };
  engine::SceneObject& first = begin();
  engine::SceneObject& second = begin();
  // The second loader has already replaced the mesh, so the end of the first must not clear it.
  // Only when the loader of the current mesh goes does the mesh go too.
  world.Destroy(first);
  world.Frame(0.02);
  // One cell makes two triangles, so 1 is the last valid index.
  EXPECT_NE(NavMeshManager::GetTriangle(1), nullptr);
  world.Destroy(second);
  world.Frame(0.02);
  EXPECT_EQ(NavMeshManager::GetTriangle(1), nullptr);
}

}  // namespace navigation
