// The sticks that control a player. The inputs that they send return as the inputs of a confirmed frame.
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/data/DataTypes.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/Types.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/MessengerEvents.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Types.h"
#include "engine/ui/input/PointerCamera.h"
#include "engine/ui/input/Pointers.h"
#include "interface/Types.h"
#include "interface/controls/PlayerController.h"
#include "interface/widgets/UIForwardAllEvents.h"
#include "launcher/GameManager.h"
#include "launcher/identity/GameSettings.h"
#include "tests/battle/Table.h"
#include "tests/lockstep/TestBattle.h"

namespace interface {
namespace {

using battle::BattleKeyState;
using battle::BattleKeyType;
using battle::LVector3;
using battle::Player;
using engine::SceneObject;
using engine::Value;
using engine::Vector2;
using testing::ElementsAre;
using testing::IsEmpty;

// Runs a lockstep battle with one local player and sends touches through it. A touch reaches a
// stick, the controls turn it into inputs, and these come back to OnePlayer in a confirmed frame,
// where they are written down as text. Tests can thus check two results: the texts from Heard and
// the keys that the player's input manager holds. What a touch causes shows up after some time has
// passed, hence the calls of Heard between the steps.
class SticksTest : public battle::LockstepTest {
 protected:
  // Is both the simulation and the room of the battle. The static Battlefield::current points to
  // it while it lives, so there must not be two of them at once.
  struct OnePlayer final : battle::TestBattle, battle::Battlefield {
    OnePlayer() { battle::Battlefield::current = this; }
    ~OnePlayer() override { battle::Battlefield::current = nullptr; }
    bool IsInBattleRoom() const override { return true; }
    Player* GetPlayer(int32_t playerID) const override { return playerID == 1 ? player : nullptr; }
    bool ApplyInputs(int32_t, std::span<const battle::LockstepInput> inputs) override {
      for (const auto& input : inputs) {
        const char* const keys[] = {"attack", "move", "skill", "turn", "aim"};
        // An event hides the name of its key. A plus stands for KeyDown, a minus for KeyUp, and no
        // sign for another state; a direction follows if it isn't zero. So a press without an aim
        // reads attack+, and a skill that was neither pressed nor released reads skill.
        std::string text = input.eventID != 0 ? "event" : keys[static_cast<size_t>(input.key)];
        if (input.state == BattleKeyState::KeyDown) text += "+";
        if (input.state == BattleKeyState::KeyUp) text += "-";
        if (input.dir != LVector3()) text += input.dir.ToString();
        heard.push_back(text);
      }
      player->GetInputManager().ApplyInputs(inputs, 1);
      return true;
    }
    void OnFixedUpdate() override {
      if (player->GetInputManager().IsBattleKeyDown(BattleKeyType::Attack)) ++ticksAttacking;
    }
    Player* player = nullptr;
    std::vector<std::string> heard;
    int32_t ticksAttacking = 0;  // ticks with the attack key down
  };

  SticksTest() {
    auto& camera = world.CreateObject("camera").AddComponent<engine::Camera>();
    camera.GetSceneObject().AddComponent<engine::ui::PointerCamera>().eventMode =
        engine::ui::PointerCamera::EventMode::World;
    camera.settings.orthographic = true;
    // The view is 2 units high, so on a screen of 720 pixels one unit takes 360 of them, which
    // Touch relies on.
    camera.settings.orthographicSize = 1;
    camera.settings.nearClipPlane = -10;
    player.playerData.playerID = 1;
    // The player has to be in place before Start, because ApplyInputs and OnFixedUpdate follow
    // this pointer without a check.
    one.player = &player;
    one.players = 1;
    Start();
  }
  ~SticksTest() override { battle::SkillDataManager::Clear(); }

  // Takes touches on a square around its place.
  template <class Stick>
  Stick& Make(UIJoystick::Mode mode = UIJoystick::Mode::Pinned, float x = 0, float size = 4) {
    SceneObject& object = world.CreateObject("stick", &controls.GetTransform());
    object.GetTransform().SetPosition({x, 0, 0});
    object.AddComponent<engine::BoxCollider>().size = {size, size, 0};
    SceneObject& pad = world.CreateObject("pad", &object.GetTransform());
    SceneObject& thumb = world.CreateObject("thumb", &pad.GetTransform());
    for (const char* const part : {"CDMask", "AmmoMask", "CallMount"}) {
      world.CreateObject(part, &object.GetTransform()).AddComponent<engine::ui::Sprite>();
    }
    return static_cast<Stick&>(object.AddComponent(engine::TypeOf<Stick>(), [&](engine::Component& made) {
      auto& stick = static_cast<UIJoystick&>(made);
      stick.mode = mode;
      stick.joystick = &pad.GetTransform();
      stick.thumb = &thumb.GetTransform();
    }));
  }
  // A skill stick whose player has a skill.
  void MakeSkill(float size = 4) {
    using battle::SkillDataManager;
    using battle::Table;
    world.CreateObject("scripts").AddComponent<VTPackSystem::LuaManager>();
    // Player 1 gets skill 3 at level 1. The basic data and the data of that level go in first, as
    // the player's list names both numbers.
    SkillDataManager::InitBasicData(Table("{{skillID = 3, stateName = 'Roll'}}"));
    SkillDataManager::InitInitiativeData(Table("{{skillID = 3, level = 1, cdTime = 50000}}"));
    SkillDataManager::InitPlayerSkillCache(1, Table("{skillIDs = {{skillID = 3, level = 1}}}"));
    Make<UIJoystickSkill>(UIJoystick::Mode::Pinned, 0, size);
    controller.OnSelfPlayerInitialize(player, false);
  }
  void Frame(int32_t ms) {
    input.BeginFrame();
    Pass(ms);
  }
  void Touch(engine::TouchPhase phase, Vector2 place, int32_t finger = 0) {
    // The middle of the screen is the origin: a place of (0.5, 0) becomes pixel (820, 360). The
    // frame that follows lasts 1 ms, so a press and its release can both fall between two ticks.
    input.ReportTouch(finger, phase, Vector2{640, 360} + place * 360);
    Frame(1);
  }
  void Down(Vector2 place = {}, int32_t finger = 0) { Touch(engine::TouchPhase::Began, place, finger); }
  void Drag(Vector2 place, int32_t finger = 0) { Touch(engine::TouchPhase::Moved, place, finger); }
  void Up(Vector2 place = {}, int32_t finger = 0) { Touch(engine::TouchPhase::Ended, place, finger); }
  // Lets time pass in frames of 50 ms, 200 ms by default, and returns what the simulation got. The
  // list is emptied, so the next call reports new inputs alone.
  std::vector<std::string> Heard(int32_t frames = 4) {
    for (; frames > 0; --frames) Frame(50);
    return std::exchange(one.heard, {});
  }

  // Members are initialised in the order in which they stand, so this one registers the types
  // before player, controls and controller are made.
  struct WithTypes {
    WithTypes() {
      engine::RegisterSceneTypes();
      VTPackSystem::RegisterTypes();
      battle::RegisterDataTypes();
      battle::RegisterFighterTypes();
      engine::ui::RegisterTypes();
      RegisterTypes();
    }
  } types;
  engine::Screen screen;
  engine::Input input;
  engine::ServiceStandIn<engine::Screen> withScreen{screen};
  engine::ServiceStandIn<engine::Input> withInput{input};
  engine::ui::Pointers pointers;
  engine::ServiceStandIn<engine::ui::Pointers> withPointers{pointers};
  OnePlayer one;
  Player& player = world.CreateBlank("player").AddComponent<Player>();
  SceneObject& controls = world.CreateObject("controls");
  PlayerController& controller = controls.AddComponent<PlayerController>();
};

TEST_F(SticksTest, ThePlayerRunsWhereTheStickPoints) {
  Make<UIJoystickMove>();
  Down({0.5f, 0});
  EXPECT_THAT(Heard(), IsEmpty()) << "a tap goes nowhere";
  Drag({0.9f, 0});
  EXPECT_THAT(Heard(), testing::IsSupersetOf({std::string("move+"), "turn" + LVector3::right.ToString()}));
  EXPECT_EQ(player.GetInputManager().MoveDir(), LVector3::right);
  EXPECT_THAT(Heard(), IsEmpty()) << "what is confirmed isn't sent again";
  Up({0.9f, 0});
  EXPECT_THAT(Heard(), testing::Contains("move-"));
  EXPECT_EQ(player.GetInputManager().MoveDir(), LVector3());
}

// Its camera alone goes, so that the stick itself stays active.
TEST_F(SticksTest, AHiddenInterfaceEndsWhatTheFingerBegan) {
  Make<UIJoystickMove>();
  Down();
  Drag({0.9f, 0});
  EXPECT_THAT(Heard(), testing::Contains("move+"));
  SceneObject& camera = *world.Find("camera");
  camera.SetActive(false);
  EXPECT_THAT(Heard(), testing::Contains("move-"));
  // The touch is still the old one. After the release its movements must not start another run.
  camera.SetActive(true);
  Drag({0.5f, 0});
  EXPECT_THAT(Heard(), IsEmpty());
}

// Two pixels. A tap that trembles that much still isn't aimed.
TEST_F(SticksTest, TheFirstMovementCounts) {
  // With 360 pixels to a unit this is 2.16 pixels. The 0.03 further down is 10.8 pixels and aims
  // the attack, while the move stick already turns the player at the smaller distance.
  const Vector2 trembling{0.006f, 0};
  SceneObject& move = Make<UIJoystickMove>().GetSceneObject();
  Down();
  Drag(trembling);
  EXPECT_THAT(Heard(), testing::Contains("turn" + LVector3::right.ToString()));
  Up();
  world.Destroy(move);
  Heard();
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  Drag(trembling);
  EXPECT_THAT(Heard(), ElementsAre("attack+"));
  Drag({0.03f, 0});
  // An aim is sent as the same key state with a direction, so a second attack+ here is not a
  // second press.
  EXPECT_THAT(Heard(), ElementsAre("attack+" + LVector3::right.ToString()));
}

TEST_F(SticksTest, TheAttackButtonShowsNothingOfALostWeapon) {
  const engine::Transform& button = Make<UIJoystickAttack>().GetTransform();
  const auto shown = [&] {
    std::string parts;
    for (const char* const part : {"CDMask", "AmmoMask"}) {
      if (button.Find(part)->GetSceneObject().IsActiveSelf()) parts += part;
    }
    return parts;
  };
  auto& bow = world.CreateObject("bow").AddComponent<battle::Weapon>();
  bow.cooldownable = true;
  bow.cdTime = bow.maxCDTime = battle::LFloat(3);
  // A weapon can go in two ways: during the match, with OnClearWeapon, or between matches, when
  // the controller merely gets its player again. Both have to hide the masks.
  for (const bool isNextMatch : {false, true}) {
    player.weapon = &bow;
    controller.OnSelfPlayerInitialize(player, false);
    Frame(50);
    EXPECT_EQ(shown(), "CDMaskAmmoMask");
    player.weapon = nullptr;
    if (isNextMatch) {
      controller.OnSelfPlayerInitialize(player, false);
    } else {
      controller.OnClearWeapon();
    }
    Frame(50);
    EXPECT_EQ(shown(), "") << isNextMatch;
  }
}

TEST_F(SticksTest, WhoeverFellLastAttacksInTheNextBattle) {
  const SceneObject& attack = Make<UIJoystickAttack>().GetSceneObject();
  controller.OnSelfPlayerInitialize(player, false);
  player.onDead(nullptr, player);
  EXPECT_FALSE(attack.IsActiveSelf());
  core::Messenger::Broadcast(MessengerEvents::ON_STAGE_COMPLETE);
  core::Messenger::Broadcast(MessengerEvents::ON_BATTLE_START);
  EXPECT_TRUE(attack.IsActiveSelf());
}

TEST_F(SticksTest, TheDeadHaveNoSkillStick) {
  // Set before MakeSkill, whose last step hands the player to the controller. The death must be
  // noticed there, as onDead isn't called.
  player.isDead = true;
  MakeSkill();
  EXPECT_FALSE(PlayerController::curSkillJoystick->GetSceneObject().IsActiveSelf());
}

TEST_F(SticksTest, WhoeverIsLockedOrHiddenStandsStill) {
  Make<UIJoystickMove>();
  for (const bool locks : {true, false}) {
    Down();
    Drag({0, 0.5f});
    Heard();
    EXPECT_TRUE(player.GetInputManager().IsDirectionArrowDown());
    if (locks) {
      controller.Lock(true);
    } else {
      controls.SetActive(false);
    }
    Heard();
    EXPECT_FALSE(player.GetInputManager().IsDirectionArrowDown());
    EXPECT_EQ(player.GetInputManager().MoveDir(), LVector3());
    controller.Lock(false);
  }
}

TEST_F(SticksTest, AHeldStickRunsOnAfterAllKeysWereLetGo) {
  Make<UIJoystickMove>();
  Down();
  Drag({0, 0.5f});
  Heard();
  // The finger stays where it is and reports nothing new, so the stick must notice that the
  // player's keys are up and send the direction again by itself.
  player.LockCharacterAI(true);
  player.LockCharacterAI(false);
  Heard();
  EXPECT_TRUE(player.GetInputManager().IsDirectionArrowDown());
}

// As when new data arrive, or when the controls load late.
TEST_F(SticksTest, TheAttackButtonOffersTheMountAlsoWithoutAWeapon) {
  auto& scroll = world.CreateObject("Scroll").AddComponent<battle::Scroll>();
  const auto& attack = Make<UIJoystickAttack>();
  for (const bool hasScroll : {true, false}) {
    player.scroll = hasScroll ? &scroll : nullptr;
    player.equipObj = player.scroll.Get();
    controller.OnSelfPlayerInitialize(player, false);
    EXPECT_EQ(attack.GetTransform().Find("CallMount")->GetSceneObject().IsActiveSelf(), hasScroll);
  }
}

// The players' choice holds from the next battle on, or at once.
TEST_F(SticksTest, TheyStandAsThePlayerWants) {
  auto& move = Make<UIJoystickMove>();
  auto& attack = Make<UIJoystickAttack>();
  // The setting is read when either message arrives: 2 gives Follow at the start of a battle, and
  // 0 gives Fixed at once.
  launcher::GameSettings::joystickMode = 2;
  core::Messenger::Broadcast(MessengerEvents::ON_BATTLE_START);
  EXPECT_EQ(move.mode, UIJoystick::Mode::Follow);
  launcher::GameSettings::joystickMode = 0;
  core::Messenger::Broadcast(MessengerEvents::ON_APPLY_JOYSTICK_MODE);
  EXPECT_EQ(move.mode, UIJoystick::Mode::Fixed);
  EXPECT_EQ(attack.mode, UIJoystick::Mode::Pinned) << "it chooses by the weapon";
}

TEST_F(SticksTest, WhoLeavesWhileABattleLoadsCanTouchTheInterface) {
  engine::Registry::Add<Vantorel::GameManager>();
  SceneObject& gui = world.CreateObject("GUI");
  gui.AddComponent<engine::Camera>();
  const auto& touched = gui.AddComponent<engine::ui::PointerCamera>();
  auto& manager = world.CreateBlank("manager").AddComponent<Vantorel::GameManager>();
  Vantorel::GameManager::Instance = &manager;
  manager.InitGui();
  core::Messenger::Broadcast(MessengerEvents::ON_LODING_COMPLETEED);
  // An empty mask keeps touches from the interface while the battle loads. Leaving the stage and
  // destroying the controls must both fill it again, which is why the message is sent a second
  // time before the controls go.
  EXPECT_EQ(touched.eventMask.bits, 0);
  core::Messenger::Broadcast(MessengerEvents::ON_EXIT_STAGE);
  EXPECT_NE(touched.eventMask.bits, 0);
  core::Messenger::Broadcast(MessengerEvents::ON_LODING_COMPLETEED);
  world.Destroy(controls);
  Frame(50);
  EXPECT_NE(touched.eventMask.bits, 0);
}

TEST_F(SticksTest, AFollowingStickKeepsItsAxisWithinOne) {
  struct Noting final : UIJoystick {
    static void Describe(engine::TypeBuilder<Noting>& type) { type.Name("Test.Noting").Base<UIJoystick>(); }
    void OnMoveStart() override { said += "start "; }
    void OnMove(Vector2 axis) override { last = axis; }
    void OnMoveEnd(Vector2) override { said += "end "; }
    std::string said;
    Vector2 last;
  };
  engine::Registry::Add<Noting>();
  auto& stick = Make<Noting>(UIJoystick::Mode::Follow);
  Down({-0.5f, 0});
  Drag({0.5f, 0});
  Frame(50);
  EXPECT_EQ(stick.last, (Vector2{1, 0}));
  for (int i = 0; i < 40; ++i) Frame(50);
  // Its centre has come after the finger, so that a short way back turns it round.
  Drag({0.3f, 0});
  Frame(50);
  // The finger is at 0.3, still to the right of its start at -0.5. A negative x is possible only
  // if the centre has moved beyond 0.3 in the 2 seconds before.
  EXPECT_LT(stick.last.x, 0);
  stick.Stop();
  stick.Stop();
  EXPECT_EQ(stick.said, "start end ");
}

TEST_F(SticksTest, AnAttackIsPressedAimedAndLetGo) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  Up();
  const auto tap = Heard();
  EXPECT_THAT(tap, ElementsAre("attack+", testing::StartsWith("attack-"))) << "also when it is short";
  Down();
  Drag({0, 0.5f});
  EXPECT_EQ(Heard().back(), "attack+" + LVector3::forward.ToString());
  Up({0, 0.5f});
  EXPECT_THAT(Heard(), ElementsAre("attack-" + LVector3::forward.ToString()));
  Down();
  Heard();
  controls.SetActive(false);
  EXPECT_THAT(Heard(), ElementsAre("attack-"));
  controls.SetActive(true);
  controller.Lock(true);
  Down();
  Up();
  EXPECT_THAT(Heard(), IsEmpty());
}

// Also the second of two quick ones, while the first is still on its way.
TEST_F(SticksTest, EachTapIsAnAttack) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  // All four touches fall into 4 ms. The second press means nothing while the key is still down
  // from the first, so it has to wait for that release. The 20 frames give the sticks a second to
  // work all this off.
  for (int i = 0; i < 2; ++i) {
    Down();
    Up();
  }
  const auto released = testing::StartsWith("attack-");
  EXPECT_THAT(Heard(20), ElementsAre("attack+", released, "attack+", released));
}

// A change of the weapon clears the key.
TEST_F(SticksTest, AReleaseDoesNotWaitForAKeyThatWasCleared) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  EXPECT_THAT(Heard(), ElementsAre("attack+"));
  // From here the key reads as up although the finger is still down. A release that waited to see
  // the key down would not be sent.
  player.GetInputManager().ClearBattleKeys();
  Up();
  EXPECT_THAT(Heard(2), ElementsAre(testing::StartsWith("attack-")));
}

// The next press must not replace the release, which waits until time goes on.
TEST_F(SticksTest, ALateReleaseDoesNotSwallowTheNextTap) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  Heard();
  world.GetTime().scale = 0;  // no ticks
  Up();
  Down();
  Up();
  Heard(12);
  world.GetTime().scale = 1;
  const auto released = testing::StartsWith("attack-");
  EXPECT_THAT(Heard(), ElementsAre(released, "attack+", released));
}

// A match on a server whose messages take their time.
class SlowLinkTest : public SticksTest {
 protected:
  using Json = engine::Json;
  SlowLinkTest() {
    // SticksTest has already started a battle. It is completed and then started again with two
    // players and a registered frame receiver, so that the frames that Play pushes drive it.
    Complete();
    one.players = 2;
    manager->RegisterFrameReceiver();
    Start();
  }
  // Lets the client show frames for some time. The server makes one of its own every 50 ms.
  void Play(int32_t ms) {
    // The order within a pass matters: the server makes its frames up to the new time, those that
    // have travelled long enough are pushed, the client shows a frame, and its uploads are
    // collected afterwards. With a delay of 200 ms, frame 10 is made at 500 and pushed at 700.
    // Whole steps can overshoot: Play(1000) with steps of 300 lasts 1200.
    for (const int64_t end = now_ + ms; now_ < end;) {
      now_ += frameMs;
      while (static_cast<int64_t>(frames_.size()) * 50 <= now_) frames_.push_back(MakeFrame());
      for (; pushed_ < frames_.size() && static_cast<int64_t>(pushed_) * 50 + delayMs <= now_; ++pushed_) {
        // A frame counts as pushed even if nobody listens. The client then gets it through
        // AnswerFetches, once it asks.
        if (connection->push) connection->push(frames_[pushed_]);
      }
      Frame(frameMs);
      TakeUploads();
      AnswerFetches();
    }
  }
  void Tap() {
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
      input.ReportTouch(0, phase, {640, 360});
      Play(frameMs);
    }
  }
  int32_t frameMs = 10;   // how long the client needs for a frame
  int32_t delayMs = 200;  // how long a message travels

 private:
  void TakeUploads() {
    for (const Json& upload : std::exchange(connection->uploads, {}))
      underWay_.emplace_back(now_ + delayMs, upload["inputs"]);
  }
  void AnswerFetches() {
    // The list is emptied before the answers are given, so that a request made by an answer is
    // kept for the next call.
    for (const auto& [request, answer] : std::exchange(connection->fetches, {})) {
      Json missed = Json::Array();
      // Ends before the frames that are still on their way, since Play will push those.
      for (auto i = static_cast<size_t>(request["frameID"].ToInt32()); i < pushed_; ++i)
        missed.Elements().Add(frames_[i]);
      answer(Json::Object({{"frames", missed}}));
    }
  }
  Json MakeFrame() {
    Json inputs = Json::Array();
    const auto start = static_cast<int64_t>(frames_.size()) * 50;
    // Takes what has arrived by the time this frame begins. An upload sent at 310 with a delay of
    // 200 arrives at 510, misses frame 10, which begins at 500, and goes into frame 11 at 550.
    // Looking at the front is enough as long as delayMs isn't lowered between uploads, because the
    // list is then in order of arrival.
    for (; !underWay_.empty() && underWay_.front().first <= start; underWay_.pop_front()) {
      for (const Json& sent : underWay_.front().second.Elements().Items()) inputs.Elements().Add(sent);
    }
    Json frame = battle::EmptyFrame(static_cast<int32_t>(frames_.size()));
    frame["playerInputs"].Elements().Add(Json::Object({{"playerID", 1}, {"inputs", inputs}}));
    return frame;
  }

  int64_t now_ = 0;
  std::vector<Json> frames_;
  size_t pushed_ = 0;
  std::deque<std::pair<int64_t, Json>> underWay_;  // inputs, with the time at which the server gets them
};

// A quick weapon strikes again while its key is held.
TEST_F(SlowLinkTest, ATapHoldsTheKeyForTwoTicksAtMost) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  for (const int32_t ms : {10, 50, 100, 300}) {
    SCOPED_TRACE(ms);
    frameMs = ms;
    Play(1000);
    one.heard.clear();
    one.ticksAttacking = 0;
    // Press and release take one client frame each, so at 300 ms per frame the tap itself lasts
    // 600 ms, the time of twelve server frames.
    Tap();
    Play(3000);
    EXPECT_THAT(one.heard, ElementsAre("attack+", testing::StartsWith("attack-")));
    EXPECT_LE(one.ticksAttacking, 2);
  }
}

// Some weapons take the next tap only in the last frames of their attack.
TEST_F(SlowLinkTest, ATapHoldsTheKeyForTwoTicksOnAQuickLink) {
  delayMs = 20;
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  for (int32_t phase = 0; phase < 50; phase += 10) {
    SCOPED_TRACE(phase);
    Play(1000 + phase);
    one.ticksAttacking = 0;
    Tap();
    // The two client frames of the tap, 20 ms, are taken off. A round thus lasts 2000 ms plus its
    // phase, and the phases alone shift the taps against the server's frames of 50 ms.
    Play(1000 - 2 * frameMs);
    EXPECT_EQ(one.ticksAttacking, 2);
  }
}

TEST_F(SlowLinkTest, QuickTapsArriveOneAfterTheOther) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Play(1000);
  // Both taps together take 40 ms, less than one server frame, so the second has to be held back
  // until the first is through.
  for (int32_t i = 0; i < 2; ++i) Tap();
  Play(3000);
  const auto released = testing::StartsWith("attack-");
  EXPECT_THAT(one.heard, ElementsAre("attack+", released, "attack+", released));
  EXPECT_GE(one.ticksAttacking, 2) << "each press reaches a tick before its release";
}

// The press waits for the new connection, and the release for the press.
TEST_F(SlowLinkTest, ATapDuringAnOutageArrivesAfterwards) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Play(1000);
  Tap();
  Play(3000);
  one.heard.clear();
  // Nothing can be uploaded without a replicator. The outage lasts far longer than the delay of
  // 200 ms, so an input that was thrown away would be missing at the end.
  manager->SetReplicator(nullptr);
  Tap();
  Play(2000);
  manager->SetReplicator(connection);
  Play(3000);
  EXPECT_THAT(one.heard, ElementsAre("attack+", testing::StartsWith("attack-")));
}

// A call pauses the program, for example. No frame follows in which the releases could be sent.
TEST_F(SlowLinkTest, APauseOfTheProgramReleasesTheSticksBefore) {
  // The three sticks don't overlap: move covers x from -1.75 to -0.25, attack from 0.25 to 1.75,
  // and skill from -0.1 to 0.1. Each of the three fingers thus holds one of them.
  Make<UIJoystickMove>(UIJoystick::Mode::Pinned, -1, 1.5f);
  Make<UIJoystickAttack>(UIJoystick::Mode::Pinned, 1, 1.5f);
  MakeSkill(0.2f);
  Play(1000);
  Down({0, 0}, 1);
  Down({-1, 0}, 2);
  Drag({-0.5f, 0}, 2);
  Down({1, 0}, 3);
  Play(1000);
  const battle::InputManager& keys = player.GetInputManager();
  EXPECT_TRUE(keys.IsDirectionArrowDown() && keys.IsBattleKeyDown(BattleKeyType::Attack));
  world.Pause(true);
  std::vector<std::string> sent;
  // Play has collected all earlier uploads, so what lies here was sent during Pause itself.
  for (const Json& upload : connection->uploads) {
    for (const Json& key : upload["inputs"].Elements().Items())
      sent.push_back(key["key"].ToText() + ":" + key["state"].ToText());
  }
  // The first number of a pair is the key, counted as in ApplyInputs: 0 attack, 1 move, 2 skill, 3
  // turn.
  EXPECT_THAT(sent, testing::UnorderedElementsAre("0:2", "1:2", "2:0", "3:0"));
  world.Pause(false);
  Play(1000);
  EXPECT_EQ(keys.MoveDir(), LVector3()) << "the old touches are over";
  EXPECT_FALSE(keys.IsDirectionArrowDown() || keys.IsBattleKeyDown(BattleKeyType::Attack));
}

TEST_F(SticksTest, SticksThatLoadAfterTheirPlayerControlHim) {
  const SceneObject& attack = Make<UIJoystickAttack>().GetSceneObject();
  // Nobody hands the player to the controller here. The start of the battle alone must connect
  // them, and the death further down shows that the controls listen to him, too.
  core::Messenger::Broadcast(MessengerEvents::ON_BATTLE_START);
  Down();
  EXPECT_THAT(Heard(), ElementsAre("attack+"));
  player.onDead(nullptr, player);
  EXPECT_FALSE(attack.IsActiveSelf());
}

// Arms the player with a weapon that charges while the attack key is held. In the recorded texts
// the charge is the event that follows attack+. Some tests change the weapon's data, so that a tap
// does something else.
class HammerTest : public SticksTest {
 protected:
  struct Standing final : battle::CharacterBaseState {
    static void Describe(engine::TypeBuilder<Standing>& type) {
      type.Name("Test.Standing").Base<CharacterBaseState>();
    }
    battle::StateKind GetKind() const override { return battle::StateKind::Idle; }
  };

  HammerTest() {
    engine::Registry::Add<Standing>();
    data.attackIDs = {1};
    Arm(player);
    Make<UIJoystickAttack>();
  }
  // Gives the player a weapon that can be charged.
  void Arm(Player& owner) {
    SceneObject& object = owner.GetSceneObject();
    auto& machine = object.AddComponent<battle::AIBehaviors>();
    machine.initialState = &object.AddComponent<Standing>();
    machine.states = {machine.initialState};
    world.Place(object);
    machine.ChangeActiveState(machine.initialState.Get(), nullptr);
    auto& hammer = world.CreateObject("Hammer").AddComponent<battle::Weapon>();
    hammer.hasInfiniteAmmo = true;
    // The weapon gets the address of data, so a test can still change attackIDs afterwards, as
    // long as it does so before the controller gets the player.
    hammer.weaponData = &data;
    auto& skill = *hammer.weaponSkills.emplace_back(std::make_shared<battle::SkillInitiativeData>());
    skill.attackRangeType = battle::AttackRangeType::Circle;
    skill.storagePowerType = battle::StoragePowerType::Hurt;
    owner.weapon = &hammer;
  }

  const engine::LogCapture log;
  battle::WeaponData data;
};

// The simulation takes a charge only while it sees the key down.
TEST_F(HammerTest, APressAfterAQuickTapCharges) {
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  Up();
  Down();
  EXPECT_THAT(Heard(20), ElementsAre("attack+", "event", testing::StartsWith("attack-"), "attack+", "event"));
}

// The attack may heal the friend.
TEST_F(HammerTest, AChargedAttackWithoutAnAimGoesToALockedFriend) {
  battle::SkillInitiativeData& skill = *player.weapon->weaponSkills.front();
  skill.attackRangeType = battle::AttackRangeType::Line;
  skill.maxStoreTimes = battle::LFloat::one;
  controller.OnSelfPlayerInitialize(player, false);
  SceneObject& mate = world.CreateObject("friend");
  mate.GetTransform().SetPosition({3, 0, 0});
  player.lockedOpponent(&mate.AddComponent<Player>());
  Down();
  Heard();
  // Its kind is Idle like that of the other Standing, so the name is what tells that the player is
  // charging.
  auto& charge = player.GetSceneObject().AddComponent<Standing>();
  charge.name = "Storage";
  player.GetComponent<battle::AIBehaviors>()->ChangeActiveState(&charge, nullptr);
  Heard();
  Up();
  EXPECT_THAT(Heard(), ElementsAre("attack-" + LVector3::right.ToString()));
}

// A bow, for example: a tap shoots when the key is released, so the simulation need not see the press.
TEST_F(HammerTest, ATapWithAWeaponThatAlsoShootsIsSentAtOnce) {
  data.attackIDs = {1, 2};
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  Up();
  const auto released = testing::StartsWith("attack-");
  EXPECT_THAT(Heard(1), ElementsAre(released));
  // The first of the three again goes without its press. The others have to wait for it and then
  // arrive whole, so that no tap is lost.
  for (int i = 0; i < 3; ++i) {
    Down();
    Up();
  }
  EXPECT_THAT(Heard(20), ElementsAre(released, "attack+", released, "attack+", released));
}

// The simulation must see the press, too, which begins the attack.
TEST_F(HammerTest, ATapWithAWeaponThatStrikesAtOnceIsSentWhole) {
  data.attackIDs = {1, 2};
  auto& skills = player.weapon->weaponSkills;
  skills.insert(skills.begin(), std::make_shared<battle::SkillInitiativeData>());
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  Up();
  EXPECT_THAT(Heard(20), ElementsAre("attack+", testing::StartsWith("attack-")));
}

TEST_F(HammerTest, ChargesAgainAfterAMatchThatEndedDuringACharge) {
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  EXPECT_THAT(Heard(), ElementsAre("attack+", "event"));
  Player& next = world.CreateBlank("next").AddComponent<Player>();
  next.playerData.playerID = 1;
  // ApplyInputs and OnFixedUpdate follow this plain pointer, so it must leave the old player
  // before he is destroyed.
  one.player = &next;
  Arm(next);
  world.DestroyNow(player.GetSceneObject());
  controls.SetActive(false);
  controls.SetActive(true);
  Up();
  controller.OnSelfPlayerInitialize(next, false);
  Heard();
  Down();
  // The event would be missing if the stick still held on to the charge of the player who is gone.
  EXPECT_THAT(Heard(), ElementsAre("attack+", "event"));
}

// The first touch beside the middle of a pad that stands still would aim there.
TEST_F(SticksTest, WhereAThumbLandsAimsNowhere) {
  Make<UIJoystickAttack>(UIJoystick::Mode::Fixed);
  controller.OnSelfPlayerInitialize(player, false);
  Down({0.3f, 0.2f});
  EXPECT_THAT(Heard(), ElementsAre("attack+"));
}

TEST_F(SticksTest, EachFingerKeepsItsStick) {
  Make<UIJoystickMove>(UIJoystick::Mode::Pinned, -1, 1.5f);
  Make<UIJoystickAttack>(UIJoystick::Mode::Pinned, 1, 1.5f);
  controller.OnSelfPlayerInitialize(player, false);
  Down({-1, 0}, 1);
  Drag({-0.5f, 0}, 1);
  Down({1, 0}, 2);
  // A third one lands on a stick that is held.
  Down({-1, 0.2f}, 3);
  // It pulls to the left, so if the stick listened to it, the player would no longer run to the
  // right.
  Drag({-1.4f, 0.2f}, 3);
  Up({-1.4f, 0.2f}, 3);
  Heard();
  const battle::InputManager& keys = player.GetInputManager();
  EXPECT_EQ(keys.MoveDir(), LVector3::right);
  EXPECT_TRUE(keys.IsBattleKeyDown(BattleKeyType::Attack));
  Up({-0.5f, 0}, 1);
  Heard();
  EXPECT_EQ(keys.MoveDir(), LVector3());
  EXPECT_TRUE(keys.IsBattleKeyDown(BattleKeyType::Attack));
}

TEST_F(SticksTest, NobodyGoesOnWithoutAFinger) {
  // Each pair names a way in which a touch can end without a proper release and holds the code
  // that causes it. Both the move and the attack stick go through all of them.
  const std::pair<const char*, std::function<void(SceneObject & stick)>> ends[] = {
      {"the finger leaves the screen",
       [&](auto&) {
         Touch(engine::TouchPhase::Cancelled, {0.5f, 0});
       }},
      {"the stick is hidden", [](auto& stick) { stick.SetActive(false); }},
      {"the stick is destroyed", [&](auto& stick) { world.Destroy(stick); }},
      {"its page is hidden",
       [&](auto&) {
         controls.SetActive(false);
         controls.SetActive(true);
       }},
      {"the controls are locked",
       [&](auto&) {
         controller.Lock(true);
         controller.Lock(false);
       }},
      {"the end of the touch went elsewhere",
       [&](auto&) {
         // With nothing marked as pressed, the release doesn't get to the stick, which has to find
         // out by itself that its finger is gone.
         engine::Service<engine::ui::Pointers>().GetCurrent()->pressed = nullptr;
         Up({0.5f, 0});
       }},
  };
  for (const auto& [name, end] : ends) {
    for (const bool attacks : {false, true}) {
      SCOPED_TRACE(name);
      UIJoystick& stick =
          attacks ? static_cast<UIJoystick&>(Make<UIJoystickAttack>()) : Make<UIJoystickMove>();
      controller.OnSelfPlayerInitialize(player, false);
      Down();
      Drag({0.5f, 0});
      Heard();
      const BattleKeyType key = attacks ? BattleKeyType::Attack : BattleKeyType::Move;
      EXPECT_TRUE(player.GetInputManager().IsBattleKeyDown(key));
      // One of the ways destroys the stick. The Ref then turns empty, and the cleanup below skips
      // it.
      const engine::Ref<SceneObject> object = &stick.GetSceneObject();
      end(*object);
      Heard();
      EXPECT_FALSE(player.GetInputManager().IsBattleKeyDown(key));
      EXPECT_EQ(player.GetInputManager().MoveDir(), LVector3());
      Up();
      if (object) world.Destroy(*object);
      Frame(1);
    }
  }
}

TEST_F(SticksTest, ASkillThatWasTakenBackIsNotCast) {
  MakeSkill();
  Down();
  EXPECT_THAT(Heard(), ElementsAre("skill+"));
  Up();
  EXPECT_THAT(Heard(), ElementsAre("skill-"));
  Down();
  Heard();
  controller.Lock(true);
  // The sign tells what happened: skill- casts, while skill without a sign takes the press back.
  EXPECT_THAT(Heard(), ElementsAre("skill"));
  Up();
  EXPECT_THAT(Heard(), IsEmpty());
  Down();
  controller.Lock(false);
  Up();
  EXPECT_THAT(Heard(), IsEmpty()) << "a press that nobody took";
}

class AimedSkillTest : public SticksTest {
 protected:
  AimedSkillTest() {
    MakeSkill();
    auto& settings = world.CreateObject("settings").AddComponent<battle::GameGlobalSettings>();
    // With this setting the skill can be aimed, so a tap, an aim and a return to the middle have
    // to be told apart.
    settings.playerControllerSetting.enableChooseSkillDir = true;
    battle::GameGlobalSettings::Instance = &settings;
  }
  // The last state of the skill key that the simulation got.
  std::string Lift(Vector2 place) {
    Up(place);
    std::string last;
    // Later inputs win, and the text stays empty if nothing came for the skill key.
    for (const std::string& input : Heard()) {
      if (input.starts_with("skill")) last = input;
    }
    return last;
  }
  UIJoystickSkill& stick() { return *PlayerController::curSkillJoystick; }
};

// In pixels these are 0, 2.16 and 18 from the middle. The second must still count as the middle,
// and the third as pushed out.
const Vector2 kMiddle, kNearMiddle{0.006f, 0}, kOutside{0.05f, 0};

TEST_F(AimedSkillTest, ATapInTheMiddleCastsHoweverLongItLasts) {
  for (const auto mode : {UIJoystick::Mode::Fixed, UIJoystick::Mode::Pinned, UIJoystick::Mode::Follow}) {
    stick().SetMode(mode);
    for (const Vector2 end : {kMiddle, kNearMiddle}) {
      for (const int32_t ms : {20, 400}) {
        Down();
        if (end != kMiddle) Drag(end);
        Frame(ms / 2);
        Frame(ms / 2);
        EXPECT_EQ(Lift(end), "skill-") << static_cast<int32_t>(mode) << " " << end.x << " " << ms;
      }
    }
    // A finger that trembles, and comes back to the very middle.
    Down();
    Drag(kNearMiddle);
    Frame(300);
    Drag(kMiddle);
    Frame(50);
    EXPECT_EQ(Lift(kMiddle), "skill-");
  }
}

TEST_F(AimedSkillTest, OnlyWhoHasPushedTheStickOutTakesTheSkillBackInTheMiddle) {
  // Follow is missing here, because its centre comes after the finger: where the touch began is
  // then no longer the middle.
  for (const auto mode : {UIJoystick::Mode::Fixed, UIJoystick::Mode::Pinned}) {
    stick().SetMode(mode);
    for (const Vector2 end : {kMiddle, kNearMiddle}) {
      for (const int32_t ms : {100, 400}) {
        Down();
        Drag(kOutside);
        Frame(ms);
        Drag(end);
        Frame(300);
        // Having been outside once is enough. However long the finger stayed there, and whether it
        // ends in the very middle or 2 pixels beside it, the skill is taken back.
        EXPECT_EQ(Lift(end), "skill") << static_cast<int32_t>(mode) << " " << end.x << " " << ms;
      }
    }
  }
  Down();
  Drag(kOutside);
  Frame(400);
  EXPECT_EQ(Lift(kOutside), "skill-");
  EXPECT_GT(player.GetInputManager().SkillAxis().x, battle::LFloat::zero);
  Down();
  EXPECT_EQ(Lift(kMiddle), "skill-");
  EXPECT_EQ(player.GetInputManager().SkillAxis(), LVector3()) << "the last aim is forgotten";
}

TEST_F(AimedSkillTest, ATapDuringWhichTheSticksAreLockedCastsNothing) {
  Down();
  controller.Lock(true);
  controller.Lock(false);
  // Not even a taking back is expected, since the lock came right after the press, before that was
  // sent.
  EXPECT_EQ(Lift(kMiddle), "");
}

class RideTest : public SticksTest {
 protected:
  RideTest() {
    MakeSkill(0.5f);
    Make<UIJoystickAttack>(UIJoystick::Mode::Pinned, 1, 0.5f);
    controller.OnSelfPlayerInitialize(player, false);
  }
  // The room knows the mount alone, by its rider's id.
  void Mount() {
    mount = &world.CreateBlank("mount").AddComponent<Player>();
    mount->playerData.playerID = 1;
    mount->isMount = true;
    one.player = mount.Get();
    controller.OnSelfPlayerInitialize(*mount, false);
    Heard();
  }
  // Scripts put the rider's own body back.
  void Dismount() {
    // Set back before the mount is destroyed, since the simulation follows this pointer. The
    // controller isn't told: the sticks have to find the rider again by themselves.
    one.player = &player;
    world.DestroyNow(mount->GetSceneObject());
    Heard();
  }
  // Taps each stick. Returns what the simulation gets.
  std::string Tap() {
    for (const Vector2 place : {Vector2{1, 0}, Vector2{}}) {
      Down(place);
      Frame(50);
      Up(place);
      Frame(50);
    }
    std::string all;
    // Cuts off the direction, if there is one, so that the texts of rider and mount can be
    // compared whatever the aim.
    for (const std::string& input : Heard()) all += input.substr(0, input.find('(')) + " ";
    return all;
  }
  static void SetShown(bool shown) {
    PlayerController::curAttackJoystick->GetSceneObject().SetActive(shown);
    PlayerController::curSkillJoystick->GetSceneObject().SetActive(shown);
  }
  engine::Ref<Player> mount;
};

TEST_F(RideTest, TheSticksObeyTheRiderWhoIsBack) {
  // The taps before the ride are the pattern for those after it. The check that follows makes sure
  // that both sticks sent something, as two empty texts would match as well.
  const std::string both = Tap();
  ASSERT_THAT(both, testing::AllOf(testing::HasSubstr("attack+"), testing::HasSubstr("skill-")));
  for (const bool mountFalls : {false, true}) {
    Mount();
    EXPECT_EQ(Tap(), both);
    if (mountFalls) mount->onDead(nullptr, *mount);
    Dismount();
    EXPECT_EQ(Tap(), both) << mountFalls;
  }
}

TEST_F(RideTest, ASkillThatCooledDownBeforeARideStillDoesAfterwards) {
  // The cooldown belongs to the player who cast the skill. The mount has its own, which is free,
  // and the rider's must still be running after the ride.
  player.cooldown.SetupSkillCoolDownData({3, 1, battle::LFloat(5), false});
  player.cooldown.OnCastSkill(3);
  Mount();
  EXPECT_FALSE(PlayerController::curSkillJoystick->IsCoolingDown());
  Dismount();
  EXPECT_TRUE(PlayerController::curSkillJoystick->IsCoolingDown());
}

TEST_F(RideTest, ARiderWhoHasDiedHasNoSticksUntilTheRevival) {
  Mount();
  player.isDead = true;
  // The rider dies while the mount holds the sticks. It keeps them, but the end of the ride must
  // not give them to a dead rider.
  player.onDead(nullptr, player);
  EXPECT_NE(Tap(), "") << "the mount still has them";
  Dismount();
  EXPECT_EQ(Tap(), "");
  player.isDead = false;
  core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_RELIVE, 1);
  EXPECT_NE(Tap(), "");
}

// A tutorial shows each stick when it explains it.
TEST_F(RideTest, SticksThatScriptsHideStayHiddenAfterARide) {
  player.isInTutorial = true;
  controller.OnSelfPlayerInitialize(player, true);
  SetShown(false);
  Mount();
  Dismount();
  EXPECT_EQ(Tap(), "");
  SetShown(true);
  battle::SkillDataManager::Clear();  // the mount has no skill
  Mount();
  Dismount();
  // During this ride the stick had no skill to offer. That must not be mistaken for scripts hiding
  // it.
  EXPECT_TRUE(PlayerController::curSkillJoystick->GetSceneObject().IsActiveSelf());
}

TEST_F(SticksTest, AHiddenForwarderCancelsTheSkill) {
  MakeSkill(0.2f);
  SceneObject& above = world.CreateObject("above");
  above.GetTransform().SetPosition({1, 0, 0});
  above.AddComponent<engine::BoxCollider>().size = {0.2f, 0.2f, 0};
  // The forwarder lies beside the skill stick, which reaches just 0.1 to either side, so the touch
  // gets to the stick through it alone.
  above.AddComponent<UIForwardAllEvents>().target = &controls.GetTransform().Find("stick")->GetSceneObject();
  Down({1, 0});
  EXPECT_THAT(Heard(), ElementsAre("skill+"));
  // A second finger lands on an empty place and is now the latest touch. Hiding the forwarder must
  // still end the touch of the first one.
  Down({-1, 0}, 1);
  above.SetActive(false);
  EXPECT_THAT(Heard(), ElementsAre("skill"));
  Up({1, 0});
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(SticksTest, ScriptsMaySaveAndRestoreTheLock) {
  engine::LuaState lua;
  std::shared_ptr<void> hold = battle::LocalControls::Hold();
  // The script writes back the value that it reads. If the hold were read as true and then stored
  // as the scripts' own lock, the controls would stay locked after the hold ends.
  lua.DoString("local controls = PlayerController.Instance controls.locked = controls.locked", "test");
  EXPECT_TRUE(PlayerController::IsLocked());
  hold.reset();
  EXPECT_FALSE(PlayerController::IsLocked());
}

TEST_F(SticksTest, WhoeverDiesAimingAttacksAfterHisReturn) {
  Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Down();
  Drag({0, 0.5f});
  Heard();
  player.onDead(nullptr, player);
  EXPECT_THAT(Heard(), ElementsAre("attack-")) << "without an aim";
  // The finger has rested on the screen since before the death. The revival must not turn it into
  // a press, so it is lifted and put down again for the next attack.
  core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_RELIVE, 1);
  EXPECT_THAT(Heard(), IsEmpty()) << "the old touch is over";
  Up({0, 0.5f});
  Down();
  EXPECT_THAT(Heard(), ElementsAre("attack+"));
}

}  // namespace
}  // namespace interface
