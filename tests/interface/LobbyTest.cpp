// The world map, and creatures that are shown outside battles.
#include "interface/lobby/WorldMap.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/actors/LobbyAvatar.h"
#include "core/MessengerEvents.h"
#include "engine/ui/layout/ScrollView.h"
#include "interface/Types.h"
#include "interface/lobby/ClickableCreature.h"
#include "interface/lobby/UIMoveToNpc.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using core::Messenger;
using engine::SceneObject;
using engine::Vector3;
using testing::ElementsAre;

// Holds what the tests of map, camera and creatures share. The messenger and the main camera
// outlive a single test, so the destructor clears both.
class LobbyTest : public testing::Test, protected engine::ui::Page {
 protected:
  LobbyTest() { RegisterTypes(); }
  ~LobbyTest() override {
    // Listeners refer to locals of the finished test, and a later broadcast would still call them.
    Messenger::Cleanup();
    battle::GameMainCamera::Instance.Release();
  }
  // The place is relative to the parent, or to the world if there is none.
  SceneObject& Make(const char* name, SceneObject* parent = nullptr, Vector3 place = {}) {
    SceneObject& made = world.CreateObject(name, parent ? &parent->GetTransform() : nullptr);
    made.GetTransform().SetLocalPosition(place);
    return made;
  }
};

TEST_F(LobbyTest, TheCameraTurnsWithTheDraggedList) {
  engine::Registry::Add<battle::LobbyCameraController>();
  auto& eye = Make("eye").AddComponent<battle::LobbyCameraController>();
  auto& view = panel.GetSceneObject().AddComponent<engine::ui::ScrollView>();
  auto& bar = MakeArea("bar", {}, {100, 10}).GetSceneObject().AddComponent<engine::ui::ScrollBar>();
  eye.lobbyUIScrollView = &view;
  eye.lobbyUIScrollBar = &bar;
  bar.SetValue(0.5f);
  // Rounded to whole degrees, so small errors of the rotation don't matter.
  const auto turned = [&] { return std::round(eye.GetTransform().GetEulerAngles().y); };
  Step();
  EXPECT_EQ(turned(), 0);
  MakeTarget("row", {0, 200}, {100, 100});
  Down({0, 200});
  // The view has to be pressed before the finger moves, or the movement wouldn't count as a drag
  // of the list.
  view.Press(true);
  Move({60, 200});
  Step();
  EXPECT_EQ(turned(), 175);
}

// Sets up two maps, of which only "green" has stages. These span -10 to 30 in x and 5 to 45 in z,
// and the two bars move the camera's rig within that range. Every test starts with "green" already
// chosen.
class WorldMapTest : public LobbyTest {
 protected:
  WorldMapTest() {
    // The first stage stands at height 1, which shows that the rig takes only x and z from a stage
    // and stays at 0. Each stage gets its mark as its first child.
    for (const Vector3 place : {Vector3{-10, 1, 45}, Vector3{10, 0, 25}, Vector3{30, 0, 5}})
      Make("ChooseEffect", &Make("stage", &stages, place));
    eye.AddComponent<engine::Camera>();
    map = static_cast<WorldMap*>(
        &Make("world").AddComponent(engine::TypeOf<WorldMap>(), [&](engine::Component& made) {
          auto& fields = static_cast<WorldMap&>(made);
          fields.mapRoot = &maps.GetTransform();
          fields.cameraRoot = &rig.GetTransform();
        }));
    map->InitMap("green", &across.GetTransform(), &up.GetTransform());
  }
  engine::Transform* Stage(size_t index) const { return map->stages[index].Get(); }
  Vector3 Rig() const { return rig.GetTransform().GetPosition(); }

  // The order of these members matters: each object is made as a child of one declared before it.
  SceneObject &maps = Make("maps"), &green = Make("green", &maps), &stages = Make("StageRoot", &green),
              &desert = Make("desert", &maps);
  SceneObject &rig = Make("rig"), &eye = Make("eye", &rig, {0, 18, -24});
  engine::ui::ScrollBar &across = Make("h").AddComponent<engine::ui::ScrollBar>(),
                        &up = Make("v").AddComponent<engine::ui::ScrollBar>();
  engine::Ref<WorldMap> map;
};

TEST_F(WorldMapTest, BarsMoveTheCameraOverTheStages) {
  EXPECT_TRUE(green.IsActiveSelf() && !desert.IsActiveSelf());
  Step();
  EXPECT_EQ(Rig(), Vector3(-10, 0, 45));
  across.SetValue(0.5f);
  up.SetValue(1);
  Step();
  // Half of the way from -10 to 30 is 10. The upright bar runs the other way: 0 is at z = 45 and 1
  // at z = 5.
  EXPECT_EQ(Rig(), Vector3(10, 0, 5));
  // Taken while "green" is shown, to be offered to a map that doesn't have it.
  const engine::Transform* const stage = Stage(0);
  map->InitMap("desert", &across.GetTransform(), &up.GetTransform());
  Step();
  EXPECT_TRUE(!green.IsActiveSelf() && desert.IsActiveSelf());
  EXPECT_FALSE(map->SetCameraRootPos(stage, false, {})) << "it has no stages to go to";
}

TEST_F(WorldMapTest, TheCameraGlidesToAStageAndTellsOnce) {
  Step();
  int32_t arrived = 0;
  ASSERT_TRUE(map->SetCameraRootPos(Stage(1), true, [&] { ++arrived; }));
  // The bar jumps to its goal at once, (10 + 10) / 40 = 0.5, while the rig stays and then follows.
  EXPECT_EQ(across.GetValue(), 0.5f);
  EXPECT_EQ(Rig(), Vector3(-10, 0, 45));
  Step(0.25);
  // After half of the 0.5 seconds the rig is midway between (-10, 45) and (10, 25).
  EXPECT_EQ(Rig(), Vector3(0, 0, 35));
  EXPECT_EQ(arrived, 0);
  Step(0.25);
  EXPECT_EQ(Rig(), Vector3(10, 0, 25));
  // Further frames leave room for a callback that comes after the arrival, and would reveal a
  // second one.
  for (int i = 0; i < 3; ++i) Step();
  EXPECT_EQ(arrived, 1);
  map->SetCameraRootPos(Stage(2), true, {});
  map->InitMap("green", &across.GetTransform(), &up.GetTransform());
  Step();
  EXPECT_EQ(Rig(), Vector3(-10, 0, 45)) << "another map ends the glide";
}

// The eye starts at a distance of 30, as 18 and 24 are the sides of a right triangle with that
// hypotenuse. At 20 both shrink to two thirds, 12 and 16; halfway, at 25, they are 15 and 20.
TEST_F(WorldMapTest, TheCameraZoomsAlongItsLineOfSight) {
  int32_t done = 0;
  map->ZoomCameraTo(20, 1, [&] { ++done; });
  EXPECT_EQ(eye.GetTransform().GetLocalPosition(), Vector3(0, 18, -24));
  Step(0.5);
  EXPECT_EQ(eye.GetTransform().GetLocalPosition(), Vector3(0, 15, -20));
  Step(0.5);
  // A step past the end must neither overshoot nor call back again.
  Step(0.5);
  EXPECT_EQ(eye.GetTransform().GetLocalPosition(), Vector3(0, 12, -16));
  EXPECT_EQ(done, 1);
  // No duration and no callback are both allowed; the way back is then done within one frame.
  map->ZoomCameraBack(0, {});
  Step();
  EXPECT_EQ(eye.GetTransform().GetLocalPosition(), Vector3(0, 18, -24));
}

TEST_F(WorldMapTest, OneStageIsMarked) {
  map->ShowSelEffect(Stage(2));
  const auto marked = [&](size_t index) { return Stage(index)->GetChild(0).GetSceneObject().IsActiveSelf(); };
  EXPECT_TRUE(!marked(0) && !marked(1) && marked(2));
  // The old scene ends after the new one has begun.
  const auto& next = Make("next").AddComponent<WorldMap>();
  // Destroying the old map may clear the shared instance only if it is still its own, otherwise
  // the new scene would lose its map.
  world.DestroyNow(map->GetSceneObject());
  EXPECT_EQ(WorldMap::Instance, &next);
}

TEST_F(LobbyTest, ATouchedCreatureBringsTheCamera) {
  auto& eye = Make("eye", nullptr, {0, 10, -10}).AddComponent<engine::Camera>();
  battle::GameMainCamera::Instance->SetGameMainCamera(&eye, nullptr);
  SceneObject& object = Make("creature", nullptr, {4, 0, 6});
  const SceneObject& effect = Make("SelectEffect", &object);
  auto& creature = object.AddComponent<ClickableCreature>();
  // The 7 is the id that the messages below have to name.
  creature.Init(1, 7, "");
  std::vector<int32_t> clicked;
  Messenger::AddListener(MessengerEvents::ON_CREATURE_CLICKED,
                         core::Callback<int32_t>([&](int32_t id) { clicked.push_back(id); }));
  // Another creature's id and a text that is no number must both leave this one alone.
  for (const char* id : {"8", "seven"})
    Messenger::Broadcast(MessengerEvents::ON_CLICK_CREATURE_LEVELUP_UI, std::string(id));
  EXPECT_FALSE(effect.IsActiveSelf());
  Messenger::Broadcast(MessengerEvents::ON_CLICK_CREATURE_LEVELUP_UI, std::string("7"));
  creature.Execute();
  // One click came from the message and one from Execute; both report the id.
  EXPECT_THAT(clicked, ElementsAre(7, 7));
  EXPECT_TRUE(effect.IsActiveSelf());
  // The camera travels over several frames, and the test calls its late update itself after each
  // step.
  for (int i = 0; i < 30; ++i) {
    Step();
    battle::GameMainCamera::Instance->UpdateLate();
  }
  EXPECT_EQ(eye.GetTransform().GetPosition(), Vector3(4, 0, 4 - 25));
  Messenger::Broadcast(MessengerEvents::ON_CANCEL_CREATURE_CLICKED, std::string("7"));
  EXPECT_FALSE(effect.IsActiveSelf());
}

TEST_F(LobbyTest, AButtonSendsThePlayerOnceAFrame) {
  auto& way = Make("button").AddComponent<UIMoveToNpc>();
  way.npcName = "smith";
  way.enableUIName = "Forge";
  std::vector<std::string> sent;
  Messenger::AddListener(MessengerEvents::ON_MOVE_TO_NPC,
                         core::Callback<std::string, std::string>([&](const auto& screen, const auto& npc) {
                           sent.push_back(screen + " " + npc);
                         }));
  // Two calls in one frame must send a single message. The steps afterwards show that the second
  // isn't merely delayed.
  way.Run();
  way.Run();
  Step();
  Step();
  EXPECT_THAT(sent, ElementsAre("Forge smith"));
}

}  // namespace
}  // namespace interface
