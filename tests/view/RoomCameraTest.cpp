/*
 * Tests how a room's camera plays its entrance clips one after another, and how the victory camera
 * poses the local player. The fixture puts one RoomCamera with a one-second clip into the arena's
 * world and fills the script slots for the black screen and the battle interface with lambdas that
 * write to `black` and `interface`. A test requests entrances, lets frames pass with Wait, and
 * reads from `story` which callbacks have run and in what order. Between those steps it checks
 * that the interface stays hidden while an entrance is pending and comes back when the last one
 * finishes, fails, is ended or loses its object.
 */
#include "battle/fighters/ports/LocalControls.h"
#include "core/MessengerEvents.h"
#include "engine/Instantiate.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/LegacyAnimation.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/battle/Arena.h"
#include "tests/lockstep/TestBattle.h"
#include "view/BattleView.h"
#include "view/Types.h"
#include "view/camera/RoomCamera.h"
#include "view/camera/RoomWinCamera.h"
#include "view/looks/Shadow.h"

namespace battle {
namespace {

class RoomCameraTest : public Arena {
 protected:
  RoomCameraTest() {
    engine::RegisterSceneTypes();
    RegisterViewTypes();
    BattleView::Install();
    // Calls `dark` at once, so an entrance need not wait for a fade. `black` is a balance: one up
    // for each fade to black, one down for each fade back, so a value above zero means that the
    // screen was left dark.
    script_slots::LuaFunctionHelper::FadeInBlackScreen =
        [this](script_slots::LuaFunctionHelper::Action dark) {
          ++black;
          dark();
        };
    script_slots::LuaFunctionHelper::FadeOutBlackScreen = [this](script_slots::LuaFunctionHelper::Action) {
      --black;
    };
    script_slots::LuaFunctionHelper::EnableBattleUIs = [this](bool shown) { interface = shown; };
    clip.name = "Roar";
    clip.length = 1;
    engine::SceneObject& object = world.CreateBlank("Entrance");
    auto& player = object.AddComponent<engine::LegacyAnimation>();
    // The clip may only start when the camera asks for it, not when the object becomes active.
    player.playAutomatically = false;
    // The player holds a pointer to the fixture's own clip, so a test can still change it after
    // the camera has been placed.
    player.clips = {&clip};
    object.AddComponent<RoomCamera>();
    camera = &Place(object);
  }
  ~RoomCameraTest() override {
    // The slots are static and their lambdas capture this fixture, so they must be emptied before
    // it goes.
    script_slots::LuaFunctionHelper::Clear();
    BattleView::Uninstall();
  }
  RoomCamera& Place(engine::SceneObject& object) {
    world.Place(object);
    return *object.GetComponent<RoomCamera>();
  }
  void Play(const std::string& name) {
    // The name is captured by value because the callback usually runs many frames after Play has
    // returned.
    camera->Play("Roar", [this, name] { story += name; });
  }
  // Runs frames of a tenth of a second until the time is reached. The tests leave a margin around
  // the clip's one second, as in Wait(1.3f), because starting and ending an entrance may take
  // frames of their own.
  void Wait(float seconds) {
    for (float passed = 0; passed < seconds; passed += 0.1f) world.Frame(0.1);
  }

  engine::AnimationClip clip;
  engine::Ref<RoomCamera> camera;
  int32_t black = 0;
  bool interface = true;
  std::string story;
};

TEST_F(RoomCameraTest, EntrancesFollowOneAnother) {
  EXPECT_FALSE(camera->GetSceneObject().IsActiveSelf());
  Play("a");
  Play("b");
  EXPECT_TRUE(camera->GetSceneObject().IsActiveSelf());
  EXPECT_FALSE(interface);
  // After 1.3 seconds only the first clip can be over. Had both played at the same time, the story
  // would already be "ab".
  Wait(1.3f);
  EXPECT_EQ(story, "a");
  EXPECT_FALSE(interface);
  Wait(1.5f);
  EXPECT_EQ(story, "ab");
  EXPECT_TRUE(interface);
  // More fades back than fades to black are harmless here; only a positive balance would mean a
  // dark screen.
  EXPECT_LE(black, 0);
  EXPECT_FALSE(camera->GetSceneObject().IsActiveSelf());
}

// Another client has ended them. Those that nobody sees yet just go.
TEST_F(RoomCameraTest, EntrancesCanBeEnded) {
  const auto play = [this] { return camera->Play("Roar", [this] { story += "over"; }); };
  const int32_t first = play();
  const int32_t second = play();
  Wait(0.3f);
  // Ending the waiting entrance must not give the interface back, since the first one is still
  // playing.
  camera->End(second);
  EXPECT_FALSE(interface);
  camera->End(first);
  EXPECT_TRUE(interface);
  script_slots::LuaFunctionHelper::Action dark;
  // From here the fade does not finish by itself: its continuation is kept in `dark`, so that the
  // entrance can be ended while the screen is still darkening.
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](script_slots::LuaFunctionHelper::Action done) {
    ++black;
    dark = done;
  };
  camera->End(play());
  EXPECT_LE(black, 0);
  // The fade finishes after its entrance has been ended. The late continuation must neither start
  // the clip nor hide the interface again.
  dark();
  EXPECT_TRUE(interface);
  EXPECT_LE(black, 0);
  EXPECT_FALSE(LocalControls::AreHeld());
  // End drops an entrance without running its callback, unlike EndAll, which runs them.
  EXPECT_EQ(story, "");
}

TEST_F(RoomCameraTest, AnEntranceRequestedAtTheEndOfAnotherIsSeen) {
  // The callback requests the next entrance while the first is still being finished. The cleanup
  // of the first must not hide the camera or give back the interface under the second.
  camera->Play("Roar", [this] { Play("b"); });
  Wait(1.3f);
  EXPECT_FALSE(interface);
  EXPECT_EQ(black, 0);
  Wait(1);
  EXPECT_EQ(story, "b");
  EXPECT_TRUE(interface);
}

TEST_F(RoomCameraTest, TheLastOfTwoPlacesGivesBackTheInterface) {
  // The copy is made before anything plays, so it starts with no entrances of its own.
  engine::SceneObject& object = engine::Instantiate(camera->GetSceneObject());
  Play("a");
  Wait(0.5f);
  object.GetComponent<RoomCamera>()->Play("Roar", [this] { story += "b"; });
  // At 1.3 seconds the first camera is done, but the copy began at 0.5 and plays until about 1.5.
  // Interface and controls are shared by both cameras, so they have to stay held until then.
  Wait(0.8f);
  EXPECT_EQ(story, "a");
  EXPECT_FALSE(interface);
  EXPECT_TRUE(LocalControls::AreHeld());
  Wait(1);
  EXPECT_EQ(story, "ab");
  EXPECT_TRUE(interface);
  EXPECT_FALSE(LocalControls::AreHeld());
}

TEST_F(RoomCameraTest, AnEntranceGoesOnWhenScriptsFail) {
  // Both kinds of script call throw here: the one that switches the interface and the callback of
  // the first entrance. Neither may stop the queue, so "b" still has to play and the controls have
  // to be released.
  script_slots::LuaFunctionHelper::EnableBattleUIs = [](bool) { throw std::runtime_error("no page"); };
  camera->Play("Roar", [this] {
    story += "a";
    throw std::runtime_error("no");
  });
  Play("b");
  Wait(3);
  EXPECT_EQ(story, "ab");
  EXPECT_EQ(black, 0);
  EXPECT_FALSE(LocalControls::AreHeld());
}

TEST_F(RoomCameraTest, AnEntranceLastsAsLongAsItsClipAlsoIfThatLoops) {
  // A looping clip never stops by itself, so the end must come from its length of one second:
  // nothing at 0.7, "a" at 1.3 and "ab" at 2.6.
  clip.isLooping = true;
  Play("a");
  Play("b");
  Wait(0.7f);
  EXPECT_EQ(story, "");
  Wait(0.6f);
  EXPECT_EQ(story, "a");
  Wait(1.3f);
  EXPECT_EQ(story, "ab");
  EXPECT_TRUE(interface);
}

TEST_F(RoomCameraTest, AnEntranceThatCannotPlayEndsAtOnce) {
  engine::SceneObject& object = world.CreateBlank("Hall");
  // The animation sits on a child here, so it can be switched off while the camera's own object is
  // left alone.
  engine::SceneObject& rig = world.CreateBlank("Rig", &object.GetTransform());
  auto& player = rig.AddComponent<engine::LegacyAnimation>();
  player.clips = {&clip};
  object.AddComponent<RoomCamera>();
  camera = &Place(object);
  rig.SetActive(false);
  Play("off");
  // No frame has passed: the callback runs inside Play when the animation is inactive. The same
  // holds below for a clip name that the player does not have.
  EXPECT_EQ(story, "off");
  EXPECT_TRUE(interface);
  rig.SetActive(true);
  camera->Play("Unknown", [this] { story += " unknown"; });
  EXPECT_EQ(story, "off unknown");
  // Switched off in the middle of the clip.
  Play(" stopped");
  Wait(0.3f);
  EXPECT_FALSE(interface);
  rig.SetActive(false);
  Wait(0.1f);
  EXPECT_EQ(story, "off unknown stopped");
  EXPECT_TRUE(interface);
}

// Each client sees it at its own pace; what its player does changes in ticks, for everybody.
TEST_F(RoomCameraTest, OnlineAnEntranceLeavesTheSimulationAlone) {
  engine::Registry::Add<LockstepManager>();
  auto& loop = world.CreateObject("Loop").AddComponent<LockstepManager>();
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  battleValues.selfPlayerID = ann.playerID();
  auto& won = world.CreateObject("Won").AddComponent<RoomWinCamera>();
  won.playerPos = &won.GetTransform();
  // Offline, an entrance clears the attack key that the player holds down; online, the key must
  // survive, because the moment at which a client shows the entrance is not the same for all.
  for (const bool isOnline : {false, true}) {
    battleValues.connectReplicationRoomForDebug = isOnline;
    core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
    ann.GetInputManager().SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyDown);
    Play("a");
    EXPECT_EQ(ann.GetInputManager().IsBattleKeyDown(BattleKeyType::Attack), isOnline);
    Wait(3);
    // Pressed again because the offline round has just lost it. The victory camera must leave the
    // key alone in both rounds.
    ann.GetInputManager().SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyDown);
    won.Play({});
    EXPECT_TRUE(ann.GetInputManager().IsBattleKeyDown(BattleKeyType::Attack));
    core::Messenger::Broadcast(MessengerEvents::ON_STAGE_COMPLETE);
  }
  world.DestroyNow(loop.GetSceneObject());
}

TEST_F(RoomCameraTest, APlaceThatIsHiddenInTheMiddleEndsItsEntrances) {
  engine::SceneObject& hall = world.CreateObject("Hall");
  // Under a parent, the camera can be hidden without anyone touching its own active flag.
  camera->GetTransform().SetParent(&hall.GetTransform());
  Play("a");
  Play("b");
  Wait(0.3f);
  hall.SetActive(false);
  // Both callbacks run during SetActive, in the order of the requests, and also for "b", which
  // never got to play.
  EXPECT_EQ(story, "ab");
  EXPECT_TRUE(interface);
  EXPECT_EQ(black, 0);
  hall.SetActive(true);
  Play("c");
  Wait(1.3f);
  EXPECT_EQ(story, "abc");
}

TEST_F(RoomCameraTest, ACameraShownAgainAfterASkippedEntranceLeavesTheScreenBright) {
  Play("a");
  Wait(0.3f);
  camera->GetSceneObject().SetActive(false);
  EXPECT_EQ(story, "a");
  // The object is shown from outside with no entrance waiting, so nothing may darken the screen
  // again or continue the skipped clip.
  camera->GetSceneObject().SetActive(true);
  Wait(1.3f);
  EXPECT_EQ(black, 0);
}

TEST_F(RoomCameraTest, TheWinnerStandsOnTheMarkUntilTheCameraIsGone) {
  Player& hero = AddPlayer("Hero", V(1, 0, 2), 1);
  AddState<ArenaIdle>(hero, "Idle", 10);
  battleValues.selfPlayerID = hero.playerID();
  engine::SceneObject& stage = world.CreateBlank("Win");
  // Nothing assigns playerPos in this test, so the camera has to find this child by itself.
  engine::SceneObject& mark = world.CreateBlank("PlayerPos", &stage.GetTransform());
  mark.GetTransform().SetPosition({7, 0, 7});
  auto& win = stage.AddComponent<RoomWinCamera>();
  world.Place(stage);
  EXPECT_FALSE(stage.IsActiveSelf());
  auto& body = world.CreateObject("Body", &hero.GetTransform()).AddComponent<engine::MeshRenderer>();
  const auto own = engine::Material::Make(nullptr);
  body.SetMaterial(own.get());
  hero.cloaking = true;
  hero.stealth.StartCloak();
  // Makes sure that the cloak really has replaced the material; otherwise the check after Play
  // would prove nothing.
  EXPECT_NE(body.GetSharedMaterial(), own.get());
  win.Play([this] { story += "won"; });
  EXPECT_EQ(body.GetSharedMaterial(), own.get()) << "no cloak hides the winner";
  world.Frame(0.1);
  EXPECT_TRUE(stage.IsActiveSelf());
  EXPECT_EQ(hero.GetTransform().GetPosition(), (engine::Vector3{7, 0, 7}));
  EXPECT_EQ(story, "");
  // Reports the end of the state by hand instead of waiting for it. The cast is to a reference, so
  // a state of another type would throw and fail the test.
  dynamic_cast<GameObjectBaseState&>(*hero.GetStateByName("Idle")).onStateFinished();
  EXPECT_EQ(story, "won");
  world.DestroyNow(stage);
  // With the camera gone the player can be moved again, and the cloak returns because `cloaking`
  // was never reset.
  EXPECT_TRUE(hero.transform3D()->canSetPostion);
  EXPECT_NE(body.GetSharedMaterial(), own.get());
}

TEST_F(RoomCameraTest, TheEndOfAMatchEndsAllEntrances) {
  Play("a");
  Play("b");
  Wait(0.3f);
  camera->EndAll();
  EXPECT_EQ(story, "ab");
  EXPECT_TRUE(interface);
  EXPECT_EQ(black, 0);
  EXPECT_FALSE(camera->GetSceneObject().IsActiveSelf());
}

// Scripts may end the match when an entrance is over, and answer with the next one.
TEST_F(RoomCameraTest, AnEntranceWhoseEndEndsTheMatchMayBeFollowedByAnother) {
  // The callback empties the queue while its own entrance is being ended, then adds to it. "b"
  // must survive that EndAll and play in full, so the story is still empty at 1.3 seconds.
  camera->Play("Roar", [this] {
    camera->EndAll();
    Play("b");
  });
  Wait(1.3f);
  EXPECT_EQ(story, "");
  EXPECT_FALSE(interface);
  Wait(1.5f);
  EXPECT_EQ(story, "b");
  EXPECT_TRUE(interface);
  EXPECT_EQ(black, 0);
}

TEST_F(RoomCameraTest, AWinnerWhomAnEntranceHasLockedPosesAfterTheMatch) {
  Player& hero = AddPlayer("Hero", V(1, 0, 2), 1);
  AddState<ArenaIdle>(hero, "Idle", 10);
  AddState<ArenaIdle>(hero, "Victory", 10);
  battleValues.selfPlayerID = hero.playerID();
  hero.LockCharacterAI(true);
  Enter(hero, "Victory");
  // The lock refuses the state, which shows that it is in force before the victory camera has to
  // get past it.
  EXPECT_EQ(StateOf(hero), "Idle");
  // Nothing is handed this object, so it can only take effect by existing, and it must live until
  // after Play.
  struct EndedBattle final : TestBattle {
    bool IsOver() const override { return true; }
  } ended;
  auto& win = world.CreateObject("Win").AddComponent<RoomWinCamera>();
  win.playerPos = &win.GetTransform();
  win.playerState = "Victory";
  win.Play({});
  EXPECT_EQ(StateOf(hero), "Victory");
}

TEST_F(RoomCameraTest, AVictoryCameraThatEndsEarlyCallsItsCallback) {
  Player& hero = AddPlayer("Hero", V(1, 0, 2), 1);
  AddState<ArenaIdle>(hero, "Idle", 10);
  battleValues.selfPlayerID = hero.playerID();
  const auto play = [&] {
    auto& win = world.CreateObject("Win").AddComponent<RoomWinCamera>();
    win.playerPos = &win.GetTransform();
    win.Play([this] { story += "told "; });
    return engine::Ref(&win);
  };
  const auto left = play();
  EXPECT_EQ(story, "");
  // The first camera is destroyed and the second only hidden. Each must call back exactly once, so
  // that whoever waits for the victory shot can go on.
  world.DestroyNow(left->GetSceneObject());
  EXPECT_EQ(story, "told ");
  const auto hidden = play();
  hidden->GetSceneObject().SetActive(false);
  EXPECT_EQ(story, "told told ");
}

TEST_F(RoomCameraTest, AVictoryShotDuringAMatchLastsAndLeavesThePlayersState) {
  engine::Registry::Add<LockstepManager>();
  auto& loop = world.CreateObject("Loop").AddComponent<LockstepManager>();
  Player& hero = AddPlayer("Hero", V(1, 0, 2), 1);
  AddState<ArenaIdle>(hero, "Idle", 10);
  battleValues.selfPlayerID = hero.playerID();
  core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
  auto& win = world.CreateObject("Win").AddComponent<RoomWinCamera>();
  win.playerPos = &win.GetTransform();
  win.Play([this] { story += "won"; });
  // The hero has not entered a state yet, so a null state shows that the shot did not set one.
  // Finishing "Idle" then must not end the shot either; only its removal does.
  EXPECT_EQ(hero.fsm()->GetCurrentState(), nullptr);
  dynamic_cast<GameObjectBaseState&>(*hero.GetStateByName("Idle")).onStateFinished();
  EXPECT_EQ(story, "");
  world.DestroyNow(win.GetSceneObject());
  EXPECT_EQ(story, "won");
  world.DestroyNow(loop.GetSceneObject());
}

TEST_F(RoomCameraTest, TheWinnerHasItsShadowOnceTheVictoryCameraIsGone) {
  engine::SceneObject& blob = world.CreateBlank("Blob");
  blob.AddComponent<Shadow>();
  // Built by hand instead of with AddPlayer, because the shadow's settings must be in place before
  // Place. The ID and the entry in `players` therefore have to be set here too.
  auto& hero = MakeFighter<Player, VTCharacterMoveAgent>("Hero");
  hero.enablePlanarShadow = false;
  hero.shadowPrefab = &blob;
  world.Place(hero.GetSceneObject());
  hero.playerData.playerID = battleValues.selfPlayerID = 1;
  players.emplace_back(&hero);
  auto& win = world.CreateObject("Win").AddComponent<RoomWinCamera>();
  win.playerPos = &win.GetTransform();
  // An assertion rather than an expectation, since the lines below dereference the shadow.
  ASSERT_TRUE(hero.shadow());
  win.Play({});
  EXPECT_FALSE(hero.shadow()->GetSceneObject().IsActiveSelf());
  world.DestroyNow(win.GetSceneObject());
  EXPECT_TRUE(hero.shadow()->GetSceneObject().IsActiveSelf());
}

TEST_F(RoomCameraTest, ARoomThatGoesInTheMiddleLeavesNobodyWaiting) {
  Play("a");
  Play("b");
  Wait(0.3f);
  // Destroying the camera must run the callback of the playing entrance and that of the waiting
  // one, or scripts would wait for them forever.
  world.DestroyNow(camera->GetSceneObject());
  EXPECT_EQ(story, "ab");
  EXPECT_TRUE(interface);
}

}  // namespace
}  // namespace battle
