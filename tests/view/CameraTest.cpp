/*
 * Drives the main camera through frames and checks where it stands, whether it is enabled and how
 * often the end of a movement is told. The fixture puts one camera with a CameraPositioner above a
 * player and binds it to the one GameMainCamera, which the tests reach through Main(). Positions
 * can be worked out by hand because the camera looks straight down: over a target at (1, 0, 2) it
 * stands at (1, 10, 2). A binding has to come before following, and a test that binds again also
 * sets startFollow again.
 */
#include "battle/fighters/ports/MainCamera.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/RenderSettings.h"
#include "tests/battle/Arena.h"
#include "view/BattleView.h"
#include "view/Types.h"
#include "view/camera/GameMainCamera.h"

namespace battle {
namespace {

using engine::Quaternion;
using engine::Vector3;

class CameraTest : public Arena {
 protected:
  // Types and view are installed before the first object is made. The camera is bound before it
  // gets its target, and the player's own placing is switched off so that MoveTo decides alone
  // where the target is.
  CameraTest() {
    engine::RegisterSceneTypes();
    RegisterViewTypes();
    BattleView::Install();
    engine::SceneObject& object = world.CreateObject("Camera");
    lens = &object.AddComponent<engine::Camera>();
    rig = &object.AddComponent<CameraPositioner>();
    rig->originEuler = {90, 0, 0};  // straight down: the offset is its distance upwards
    player = &AddPlayer("Hero", V(1, 0, 2), 1);
    player->transform3D()->canSetPostion = false;  // stands where the test puts it
    player->GetTransform().SetPosition({1, 0, 2});
    battleValues.selfPlayerID = player->playerID();
    Main().SetGameMainCamera(lens, nullptr);
    Main().SetFollowTarget(&player->GetTransform());
    Main().startFollow = true;
  }
  ~CameraTest() override { BattleView::Uninstall(); }

  static GameMainCamera& Main() { return *GameMainCamera::Instance; }
  // The world goes first, so the camera is updated from the positions of this frame and not of the
  // last.
  void Frame(float seconds = 0.1f) {
    world.Frame(seconds);
    BattleView::UpdateCamera(false);
  }
  Vector3 At() const { return lens->GetTransform().GetPosition(); }
  void MoveTo(Vector3 place) { player->GetTransform().SetPosition(place); }

  engine::Camera* lens;
  CameraPositioner* rig;
  Player* player;
};

TEST_F(CameraTest, ASceneWithUnreadableSettingsHasItsCamera) {
  // A light of two numbers can't be read as a colour. That costs a log entry, but the camera is
  // bound all the same.
  world.SetActiveScene(world.CreateScene("Odd", engine::Json::Parse(R"({"ambientLight": [0.5, 0.5]})")));
  auto& eye = world.CreateObject("Eye").AddComponent<engine::Camera>();
  const engine::LogCapture log;
  Main().SetGameMainCamera(&eye, nullptr);
  EXPECT_EQ(Main().camera(), &eye);
  EXPECT_TRUE(log.Contains("Scene settings: "));
}

TEST_F(CameraTest, TheLightIsThatOfItsScene) {
  const auto& light = engine::Service<engine::RenderSettings>().ambientLight;
  const engine::Color plain = light;
  const auto own = engine::Json::Parse(R"({"ambientLight": [0.5, 0.25, 0.125]})");
  // The scene without settings comes second on purpose: it must bring back the plain light instead
  // of keeping that of the scene before. Three numbers give a colour with alpha 1.
  for (const auto& [settings, color] : {std::pair{own, engine::Color(0.5f, 0.25f, 0.125f, 1)}, {{}, plain}}) {
    world.SetActiveScene(world.CreateScene("map", settings));
    Main().SetGameMainCamera(&world.CreateObject("Eye").AddComponent<engine::Camera>(), nullptr);
    EXPECT_EQ(light, color);
  }
}

TEST_F(CameraTest, FollowsAndStaysWhereItsTargetLeftTheBounds) {
  Frame();
  EXPECT_EQ(At(), (Vector3{1, 10, 2}));

  auto& bounds = lens->GetSceneObject().AddComponent<CameraBonus>();
  bounds.leftUpCorner = {-5, 0, 5};
  bounds.rightUpCorner = {5, 0, 5};
  bounds.rightDownCorner = {5, 0, -5};
  bounds.leftDownCorner = {-5, 0, -5};
  bounds.ResetBonus();
  // Bound once more, because the bounds were added to the camera's object after the fixture had
  // bound it.
  Main().SetGameMainCamera(lens, nullptr);
  Main().startFollow = true;
  MoveTo({-5, 0, 0});  // on the edge is outside
  Frame();
  MoveTo({-8, 0, 3});
  Frame();
  // The target left at x = -5 and went on to -8. The camera keeps x = -5, while z still follows to
  // 3.
  EXPECT_EQ(At(), (Vector3{-5, 10, 3}));
  MoveTo({4, 0, 7});
  Frame();
  // x = 4 lies between the corners again and is followed. z = 7 is past their 5 and is followed
  // too, so the corners hold x alone.
  EXPECT_EQ(At(), (Vector3{4, 10, 7}));

  // A pan that would rise too high doesn't move it at all; one that leaves sideways keeps its x.
  bounds.yMin = 0;
  // In the camera's own axes z points down, so -60 would lift it from 10 to 70. The step of 1
  // along x is dropped with the rest.
  Main().MoveDirectly({1, 0, -60}, GameMainCamera::Space::Self, false);
  EXPECT_EQ(At(), (Vector3{4, 10, 7}));
  // x would become 4 + 9 = 13 and stays 4; z becomes 7 - 4 = 3.
  Main().MoveDirectly({9, 0, -4}, GameMainCamera::Space::World, false);
  EXPECT_EQ(At(), (Vector3{4, 10, 3}));

  // The next scene may begin outside its bounds too.
  Main().SetGameMainCamera(lens, nullptr);
  Main().startFollow = true;
  MoveTo({4, 0, 20});
  Frame();
  EXPECT_EQ(At(), (Vector3{4, 10, 20}));
}

TEST_F(CameraTest, TellsTheEndOfARecoveryOnceHoweverItEnds) {
  int32_t told = 0;
  const auto recover = [&] {
    Main().RecoverFrom({1, 30, 2}, Quaternion::Euler({90, 0, 0}), [&] { ++told; });
  };
  Frame();
  recover();
  EXPECT_EQ(At(), (Vector3{1, 30, 2}));
  EXPECT_FALSE(Main().isValid());
  Frame(0.4f);
  // From 30 down to 10, height 20 is half of the way after 0.4 s. The next frame brings the sum to
  // 0.81 s, past the end.
  EXPECT_NEAR(At().y, 20, 0.01f);
  EXPECT_EQ(told, 0);
  MoveTo({3, 0, 2});
  Frame(0.41f);
  // The target moved during the recovery, and the camera arrives above its new place.
  EXPECT_EQ(At(), (Vector3{3, 10, 2}));
  EXPECT_EQ(told, 1);

  recover();
  // Whatever breaks a recovery off has to tell its end too, or whoever waits for the callback
  // would wait for good. The count shows that it comes exactly once each time.
  Main().StartFreeMove(&player->GetTransform(), 1, false);
  EXPECT_EQ(told, 2);
  recover();
  Main().StopFreeMove(1);
  EXPECT_EQ(told, 3);
  recover();
  Main().SetGameMainCamera(nullptr, nullptr);
  EXPECT_EQ(told, 4);
  recover();  // without a camera
  EXPECT_EQ(told, 5);
  Frame();
  EXPECT_EQ(told, 5);
}

TEST_F(CameraTest, APauseHoldsNoRecoveryUp) {
  bool told = false;
  Main().RecoverFrom({1, 30, 2}, Quaternion::Euler({90, 0, 0}), [&] { told = true; });
  world.GetTime().scale = 0;
  // Nine frames of 0.1 s are longer than the recovery takes, so it must run on time that the scale
  // of 0 doesn't stop.
  for (int i = 0; i < 9; ++i) Frame();
  EXPECT_TRUE(told);
}

TEST_F(CameraTest, HeldOffItStaysOffWhoeverIsBound) {
  auto& other = world.CreateObject("Other").AddComponent<engine::Camera>();
  std::shared_ptr<void> hold = Main().HoldOff();
  Main().SetGameMainCamera(lens, nullptr);
  EXPECT_FALSE(lens->IsEnabled());
  Main().SetGameMainCamera(&other, nullptr);
  // The hold belongs to the bound camera, whichever that is: the one replaced is enabled again and
  // the new one goes off.
  EXPECT_TRUE(lens->IsEnabled());
  EXPECT_FALSE(other.IsEnabled());
  hold.reset();
  EXPECT_TRUE(other.IsEnabled());
}

TEST_F(CameraTest, TheFirstScriptedCameraEndsWithAPictureOfTheMainCamera) {
  for (const bool scriptsHideIt : {false, true}) {
    lens->SetEnabled(false);
    Main().SetGameMainCamera(lens, nullptr);
    EXPECT_FALSE(lens->IsEnabled());
    if (scriptsHideIt) Main().SetEnabled(false);
    // The returned hold is dropped at once, so it begins and ends in this statement. Its end
    // enables even a camera that was bound disabled, unless SetEnabled(false) was called before.
    Main().HoldOff();
    EXPECT_EQ(lens->IsEnabled(), !scriptsHideIt);
  }
}

TEST_F(CameraTest, AGlideMayStartTheNext) {
  GameMainCamera::FreeMoveInfo there;
  there.moveDuration = 0.1f;
  there.targetPos = {0, 5, 0};
  bool returned = false;
  // The second glide starts inside the callback of the first, so the first must be finished with
  // its own state before it calls.
  Main().FreeMoveToTarget(there, [&] {
    GameMainCamera::FreeMoveInfo back = there;
    back.targetPos = {9, 5, 0};
    Main().FreeMoveToTarget(back, [&] { returned = true; });
  });
  Frame(0.2f);
  // The first glide took 0.1 s of this frame's 0.2 s. The rest isn't given to the second, which is
  // halfway to 9 only after another 0.05 s.
  EXPECT_EQ(At(), (Vector3{0, 5, 0}));
  EXPECT_FALSE(returned);
  Frame(0.05f);
  EXPECT_EQ(At(), (Vector3{4.5f, 5, 0}));
  Frame(0.1f);
  EXPECT_TRUE(returned);
}

TEST_F(CameraTest, TheRigGoesOffInBattleAndComesBack) {
  rig->resetTimerInBattle = 1;
  rig->StartBattleCamera({});
  Frame(0.5f);
  // The distance grows by 10 a second: from 10 to 15 in 0.5 s, then to 24 in another 0.9 s.
  EXPECT_NEAR(rig->GetDistance(), 15, 0.001f);
  rig->StartBattleCamera({});  // holds a second more
  Frame(0.9f);
  EXPECT_NEAR(rig->GetDistance(), 24, 0.001f);
  // 1.1 s after the second start its second is over, and the rig returns at the same speed: 24 - 2
  // = 22. The long frame after that stops at 10 and doesn't overshoot.
  Frame(0.2f);
  EXPECT_NEAR(rig->GetDistance(), 22, 0.001f);
  Frame(2);
  EXPECT_EQ(rig->GetDistance(), 10);

  int32_t ended = 0;
  rig->StartStageEndCamera([&] { ++ended; });
  // Neither stopping the current action nor a battle camera breaks off the glide at the end of a
  // stage: it still reaches 40 and tells its end once.
  rig->StopCurrentAction();
  rig->StartBattleCamera({});  // too late
  Frame(2);
  EXPECT_EQ(ended, 0);
  Frame(2);
  Frame();
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(rig->GetDistance(), 40);
}

TEST_F(CameraTest, WhoHidesItInItsLastGlideEndsThat) {
  int32_t ended = 0;
  rig->StartStageEndCamera([&] { ++ended; });
  Frame();
  EXPECT_EQ(ended, 0);
  Main().SetVisible(false);
  EXPECT_EQ(ended, 1);
  // A hidden one doesn't even begin.
  auto& other = lens->GetSceneObject().AddComponent<CameraPositioner>();
  other.SetTarget(&player->GetTransform());
  other.StartStageEndCamera([&] { ++ended; });
  EXPECT_EQ(ended, 2);
}

TEST_F(CameraTest, OnlyARunningShakeMovesIt) {
  auto& shaker = lens->GetSceneObject().AddComponent<CameraShaker>();
  // The shaker is new on the object, so the camera is bound again before it is asked to shake.
  Main().SetGameMainCamera(lens, nullptr);
  Main().startFollow = true;
  MainCamera::current->Shake(CameraShakeIntensity::Strong);
  Frame(0.05f);
  EXPECT_FALSE(At() == (Vector3{1, 10, 2}));
  EXPECT_LT((At() - Vector3{1, 10, 2}).Length(), 0.7f);
  Frame(0.06f);
  EXPECT_FALSE(shaker.isShaking());
  // The comparison is exact: a finished shake may leave no offset behind.
  EXPECT_EQ(At(), (Vector3{1, 10, 2}));
}

}  // namespace
}  // namespace battle
