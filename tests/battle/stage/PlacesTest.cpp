// Places of a stage that have no simulated pose of their own: what one device moves or adds there must not
// change the match.
#include "battle/room/RoomPlayerPlacer.h"
#include "battle/stage/SpawnPoints.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/Types.h"
#include "battle/stage/conditions/RadiusConditions.h"
#include "collision/SimulatedPose.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

class Places : public RoomArena {
 protected:
  Places() { RegisterStageTypes(); }
  ~Places() override { script_slots::LuaFunctionHelper::Clear(); }
  static LVector3 PlaceOf(const engine::SceneObject& object) {
    return Lockstep::Collision::SimulatedPose(object.GetTransform()).GetPosition();
  }
  // As UIFollowTargetEx does.
  engine::SceneObject& HangPivot(engine::Component& below) {
    engine::SceneObject& pivot = world.CreateObject("UIPivot", &below.GetTransform());
    pivot.GetTransform().SetLocalPosition({50, 0, 0});
    return pivot;
  }
};

}  // namespace

TEST_F(Places, StayWhereTheirConfigurationStarted) {
  engine::SceneObject& lift = world.CreateBlank("Lift", &stage->GetTransform());
  engine::SceneObject& area = world.CreateBlank("Area", &lift.GetTransform());
  area.GetTransform().SetLocalPosition({3, 0, 0});
  auto& near = area.AddComponent<RbcRadius>();
  near.activeRadius = 1;
  AddPlayer("Ann", V(3, 0, 0), 1);
  Open();
  lift.GetTransform().SetLocalPosition({20, 0, 0});
  area.GetTransform().SetLocalPosition({4, 0, 0});
  EXPECT_EQ(PlaceOf(area), V(3, 0, 0));
  EXPECT_TRUE(near.Evaluate());
}

TEST_F(Places, MoveWithTheSimulatedObjectAboveThem) {
  auto& cart = AddPlace<RoomPlayerPlacer>("Cart", V(10, 0, 0));
  engine::SceneObject& deck = world.CreateBlank("Deck", &cart.GetTransform());
  engine::SceneObject& seat = world.CreateBlank("Seat", &deck.GetTransform());
  seat.GetTransform().SetLocalPosition({0, 0, 2});
  Open();
  cart.GetComponent<VTTransform>()->position(V(30, 0, 0));
  EXPECT_EQ(PlaceOf(seat), V(30, 0, 2));
}

TEST_F(Places, AreNotWhatPagesHangThere) {
  auto& point = AddPlace<RoomCommandHandler>("Point", V(5, 0, 0));
  auto& placer = AddPlace<RoomPlayerPlacer>("Placer", V(6, 0, 0));
  auto& platform = AddPlace<TransferPlatform>("Platform", V(7, 0, 0));
  const Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  HangPivot(point);
  // Avatars have simulated poses, too.
  HangPivot(point).AddComponent<VTTransform>();
  HangPivot(placer);
  HangPivot(platform);
  SpawnPoints points;
  points.Reset(point.GetTransform(), SpawnPoints::Kind::Monster);
  for (int32_t i = 0; i < 2; ++i) {
    ASSERT_TRUE(points.Take());
    EXPECT_EQ(points.Take()->position(), V(5, 0, 0));
  }
  placer.Execute(*players.front());
  EXPECT_EQ(At(ann), V(6, 0, 0));
  platform.OnActive(true, {});
  EXPECT_EQ(At(ann), V(7, 0, 0));
}

}  // namespace battle
