// Places of a stage that have no simulated pose of their own: what one device moves or adds there must not
// change the match.
#include "battle/actors/loaders/SceneLoaders.h"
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

// The tests move engine transforms, which stand for what one device draws, and read the simulated
// pose through PlaceOf. Where the two differ, the match has kept its own place.
class Places : public RoomArena {
 protected:
  Places() { RegisterStageTypes(); }
  ~Places() override { script_slots::LuaFunctionHelper::Clear(); }
  // Builds the pose from the transform on each call, so the object needs no VTTransform of its
  // own.
  static LVector3 PlaceOf(const engine::SceneObject& object) {
    return Lockstep::Collision::SimulatedPose(object.GetTransform()).GetPosition();
  }
  // As UIFollowTargetEx does.
  engine::SceneObject& HangPivot(engine::Component& below) {
    engine::SceneObject& pivot = world.CreateObject("UIPivot", &below.GetTransform());
    // The offset is large, so a pivot mistaken for a place shows at once in the expected
    // positions.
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
  // The area is now drawn at 20 + 4 = 24, but it is still simulated at 3, where Ann stands within
  // the radius of 1.
  lift.GetTransform().SetLocalPosition({20, 0, 0});
  area.GetTransform().SetLocalPosition({4, 0, 0});
  EXPECT_EQ(PlaceOf(area), V(3, 0, 0));
  EXPECT_TRUE(near.Evaluate());
}

// As after a lost connection. Animations play while the match loads.
TEST_F(Places, StayWhenTheRoomIsSetUpAgain) {
  engine::SceneObject& area = world.CreateBlank("Area", &stage->GetTransform());
  area.GetTransform().SetLocalPosition({3, 0, 0});
  Open([&] {
    // The stage is chosen, left for another and chosen again. Its area is moved in between, so a
    // pose taken anew from the transform would give 20 and not 3.
    for (const char* const name : {"Stage", "Other", "Stage"}) {
      if (stage->IsActiveSelf()) area.GetTransform().SetLocalPosition({20, 0, 0});
      room->InitRoom(Table("{battleConfig = '" + std::string(name) + "'}"));
      EXPECT_EQ(PlaceOf(area), V(3, 0, 0)) << name;
    }
  });
}

TEST_F(Places, StandWhereScriptsHavePutThemBeforeTheStageIsChosen) {
  engine::SceneObject& loaded = world.CreateBlank("Loaded");
  loaded.GetTransform().SetLocalPosition({2, 0, 0});
  engine::SceneObject& group = world.CreateBlank("Group", &stage->GetTransform());
  auto& loader = group.AddComponent<GameObjectDynamicLoader>();
  loader.prefab = &loaded;
  loader.scaleMode = core::AttachScaleMode::KeepSelfScale;
  loader.alias = "Added";
  engine::SceneObject& place = world.CreateBlank("Place", &group.GetTransform());
  place.GetTransform().SetLocalPosition({1, 0, 0});
  place.AddComponent<VTTransform>();
  // Set up by hand and not through Open, because the group has to move after the world has settled
  // and before InitRoom chooses the stage.
  root->AddComponent<Room>();
  world.Place(*root);
  room = root->GetComponent<Room>();
  world.Settle();
  group.GetTransform().SetLocalPosition({20, 0, 0});
  room->InitRoom(Table("{battleConfig = 'Stage'}"));
  // The move of the group counts, as it came before the choice: 20 + 1 = 21.
  EXPECT_EQ(PlaceOf(place), V(21, 0, 0));
  engine::SceneObject& added = group.GetTransform().Find("Added")->GetSceneObject();
  added.GetTransform().SetLocalPosition({9, 0, 0});
  // The loaded object stands at the origin of its group: neither the prefab's own offset of 2 nor
  // the later move to 9 counts.
  EXPECT_EQ(PlaceOf(added), V(20, 0, 0));
}

// An animation or a page of this device may have moved it while it was hidden.
TEST_F(Places, APartThatIsSwitchedOnLateStandsWhereItWasDesigned) {
  engine::SceneObject& lift = world.CreateBlank("Lift", &stage->GetTransform());
  engine::SceneObject& chest = world.CreateBlank("Chest", &lift.GetTransform());
  chest.GetTransform().SetLocalPosition({3, 0, 0});
  chest.AddComponent<VTTransform>();
  chest.SetActive(false);
  Open();
  // Both moves together draw the hidden chest at 40. Once switched on it has to be simulated at
  // the 3 it was designed with.
  for (engine::SceneObject* const object : {&lift, &chest})
    object->GetTransform().SetLocalPosition({20, 0, 0});
  Room::EnableObjects({&chest}, true);
  EXPECT_EQ(chest.GetComponent<VTTransform>()->position(), V(3, 0, 0));
}

TEST_F(Places, MoveWithTheSimulatedObjectAboveThem) {
  auto& cart = AddPlace<RoomPlayerPlacer>("Cart", V(10, 0, 0));
  engine::SceneObject& deck = world.CreateBlank("Deck", &cart.GetTransform());
  engine::SceneObject& seat = world.CreateBlank("Seat", &deck.GetTransform());
  seat.GetTransform().SetLocalPosition({0, 0, 2});
  Open();
  // Moves the simulated pose, not the drawn one, and this has to reach the seat through a deck
  // without a pose of its own: 30 along x, and still 2 along z.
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
  // A handler's children can serve as spawn points. A pivot taken for one would give 55 along x in
  // place of the 5 of the handler itself.
  SpawnPoints points;
  points.Reset(point.GetTransform(), SpawnPoints::Kind::Monster);
  // Takes two points in each round, so the check is repeated after the choice has moved on.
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
