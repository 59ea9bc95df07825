/*
 * Runs short Lua scripts against a small battle room and checks what they leave behind in
 * characters, scenes, logs and the collision world. The fixture prepares the registry, the script
 * types and one own player, Ann; a test then adds its actors and, where it needs a match, a
 * lockstep loop, before Open starts the room. Code handed to Open runs while the match still
 * loads, which several tests use to compare loading with playing. Scripts run either straight from
 * the test, as something one device does alone, or from a delegate hung on the static onTick for
 * one frame, as something that belongs to the match. A second fixture builds on the first and
 * loads a dressed avatar from a bundle, to show that such avatars leave the match untouched.
 */
#include "script_bridge/characters/CharacterHelper.h"

#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/WeaponManager.h"
#include "battle/actors/states/MoveToState.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Weapon.h"
#include "battle/room/RoomStatic.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/events/EventTrigger.h"
#include "battle/stage/events/SceneEvents.h"
#include "collision/SimulatedPose.h"
#include "core/ScriptTypes.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/states/TimerTriggers.h"
#include "script_bridge/UtilExForScripts.h"
#include "script_bridge/framework/LuaHelper.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/battle/RoomArena.h"

namespace script_bridge {
namespace {

// Records what scripts do with a face.
class Face final : public battle::FaceAnimation {
 public:
  // Declaring FaceAnimation as the base lets a search for that type find this one, since the
  // helper cannot know a type that exists only in the tests.
  static void Describe(engine::TypeBuilder<Face>& type) { type.Name("Test.Face").Base<FaceAnimation>(); }
  // Each call appends to the same string, so a test sees the order of the calls as well as their
  // values. The flag is dropped and therefore stays unchecked.
  void Play(int32_t index, bool) override { heard += engine::Format("play {0};", index); }
  void PlayDefault() override {}
  void SetDefault(int32_t index) override { heard += engine::Format("default {0};", index); }
  void SetMouthAnimSpeed(float speed) override { heard += engine::Format("speed {0};", speed); }
  std::string heard;
};

class CharacterHelpers : public battle::RoomArena {
 protected:
  // Ann is created in the initializer because the reference member must be bound there. She stands
  // at x = 1 in faction 1, and the tests count on her having player ID 1. Her ID also becomes the
  // own player's, so calls about "self" act on her.
  CharacterHelpers() : ann(AddPlayer("Ann", battle::V(1, 0, 0), 1)) {
    engine::Registry::Add<CharacterHelper>();
    core::RegisterScriptTypes();
    // Gives scripts a short global name for the fixed-point type, which many of the snippets below
    // use without its namespace.
    lua.DoString("LFloat = Lockstep.Math.LFloat", "test");
    battle::battleValues.selfPlayerID = ann.playerID();
    // The expected numbers of the HP and food cases rest on this maximum of 200 and on the food
    // bonus of a quarter.
    ann.playerData.maxHP = 200;
    ann.enhancement.foodExpEnh = battle::F(0.25);
  }
  // Turns the first result into text, so a script has to return something. This is why snippets
  // run only for their effect end in a return of '' or 0.
  std::string Run(const std::string& script) { return lua.DoString(script, "test").at(0).ToText(); }
  Player& ann;
};

TEST_F(CharacterHelpers, ScriptsReadAndSetWhatCharactersHave) {
  // Wolf is a fighter but no player: asking for its player ID gives 0, while its faction is still
  // found as 2.
  AddFighter("Wolf", battle::V(3, 0, 0), 2).curHP(50);
  Open();
  struct Case {
    const char* script;
    const char* answer;
  };
  // Ann has 120 of 200 HP before each case. Setting by ratio 0.5 halves what she has, to 60; the
  // change by ratio 0.5 sets her to half of her maximum, 100; adding a ratio of 0.1 takes a tenth
  // of the maximum, so 120 + 20 = 140. Food worth 10 grows by a quarter to 12.5 and is cut to 12,
  // while the unknown player 7 gets the plain 10.
  const Case cases[] = {
      {"GetPlayerID('Ann')", "1"},
      {"GetPlayerID('Wolf')", "0"},
      {"GetCharacterFaction('Wolf')", "2"},
      {"GetCharacterFaction('Nobody')", "-1"},
      {"GetPlayerObjNameByID(7)", ""},
      {"IsBoss(CharacterHelper.GetPlayerByID(1))", "False"},
      {"GetMonsterHPRatio(CharacterHelper.GetPlayerByID(1))", "0"},
      {"CalcPlayerFoodExp(LFloat(10), 1)", "12"},
      {"CalcPlayerFoodExp(LFloat(10), 7)", "10"},
      // Of what it has; of its maximum.
      {"SetPlayerHPByRatio(LFloat(0.5))", "60"},
      {"ChangeCharacterHPByRatio('Ann', 0.5)", "100"},
      {"ChangePlayerHP('Ann', LFloat(0.1), true)", "140"},
      {"IncreaseSelfHPByRatio(0.1)", "140"},
      {"SetPlayerHP(0)", "0"},
      // Staging.
      {"PlaySound('Ann', 'Bell', 1)", "120"},
      {"SetMouthAnimSpeed(nil, 2)", "120"},
      {"SetDefaultFaceAnimIndexByCharacter(nil, 2)", "120"},
  };
  for (const Case& one : cases) {
    // Cases change HP and one sets it to 0, so life and HP are put back before each of them.
    // Without this the results would depend on the order of the table.
    ann.isDead = false;
    ann.curHP(120);
    // A call that returns nil is answered with Ann's HP instead, so functions without a result can
    // share the table. Only nil is replaced; false stays an answer. For the staging cases, 120
    // means that the call raised no error, even with a nil character, and left her HP alone.
    EXPECT_EQ(
        Run(std::string("local answer = CharacterHelper.") + one.script +
            " if answer == nil then answer = CharacterHelper.GetPlayerHPByPlayerID(1) end return answer"),
        one.answer)
        << one.script;
  }
}

TEST_F(CharacterHelpers, ScriptsFindFacesOnChildren) {
  engine::Registry::Add<Face>();
  Open();
  // A plain object without a Player, since the face helpers must work on whatever body they get
  // and not just on fighters.
  engine::SceneObject& avatar = world.CreateObject("Avatar");
  for (engine::SceneObject* const body : {&ann.GetSceneObject(), &avatar}) {
    // The face sits on a child and not on the body itself, so the helpers must search below the
    // object. Each body gets its own face with an empty record.
    const auto& face = world.CreateObject("Head", &body->GetTransform()).AddComponent<Face>();
    const engine::Value arguments[] = {engine::Value::Of(body)};
    lua.DoString(R"(
      return function(body)
        CharacterHelper.ChangeFaceAnimIndexByCharacter(body, 3, true)
        CharacterHelper.SetDefaultFaceAnimIndexByCharacter(body, 4)
        CharacterHelper.SetMouthAnimSpeed(body, 2)
      end)",
                 "test")
        .at(0)
        .To<engine::ScriptFunction>()
        .CallOne(arguments);
    EXPECT_EQ(face.heard, "play 3;default 4;speed 2;");
  }
}

TEST_F(CharacterHelpers, WhoeverAsksForTheDistanceGetsItToo) {
  engine::Registry::Add<UtilExForScripts>();
  Open();
  // The distance is returned only if a fourth argument is passed, even if it is nil; select('#')
  // counts the results to tell the two apart. Ann is at x = 1 and the point at x = 4, so the
  // distance is 3 and she is outside radius 1. Without a character the distance is 0. Joined, this
  // reads "1 false 3 0".
  const auto ask = lua.DoString(R"(
    return function(ann)
      local from = Lockstep.Math.LVector3(LFloat(4), LFloat(0), LFloat(0))
      local plain = select('#', UtilEx.IsCharacterInRadius(ann, from, LFloat(1)))
      local near, distance = UtilEx.IsCharacterInRadius(ann, from, LFloat(1), nil)
      local _, none = UtilEx.IsLCharacterInRadius(nil, from, LFloat(1), nil)
      return table.concat({plain, tostring(near), tostring(distance), tostring(none)}, " ")
    end)",
                                "test")
                       .at(0)
                       .To<engine::ScriptFunction>();
  const engine::Value arguments[] = {engine::Value::Of(&ann)};
  EXPECT_EQ(ask.CallOne(arguments).ToText(), "1 false 3 0");
}

// A fighter is shown behind its simulated place, each device in its own way.
TEST_F(CharacterHelpers, ScriptsMeasureAndCopySimulatedPlaces) {
  // MoveToNPC needs a state that can walk, so Ann gets one before the room opens.
  AddState<battle::PlayerMoveToState>(ann, "MoveTo", 100, "Loop");
  battle::Player& ben = AddPlayer("Ben", battle::V(2, 0, 0), 1);
  battle::Player& cleo = AddPlayer("Cleo", battle::V(9, 0, 0), 1);
  Open([&] {
    for (battle::Player* const player : {&ann, &ben, &cleo}) room->AttachToScene(player->GetSceneObject());
  });
  // Swaps only where the two are drawn. In the simulation Ben stays at x = 2, next to Ann at x =
  // 1, and Cleo at x = 9. A helper that read the drawn transforms would give the opposite answers
  // below.
  ben.GetTransform().SetPosition({9, 0, 0});
  cleo.GetTransform().SetPosition({2, 0, 0});
  // The callback sets a local that the same script returns, so "yes" means that Ann counted as
  // arrived at once, within the call, and "no" that she still has to walk.
  const std::string walk =
      "local met = 'no' CharacterHelper.MoveToNPC('Ann', '{0}', function() met = 'yes' end) return met";
  EXPECT_EQ(Run(engine::Format(walk, "Cleo")), "no");
  EXPECT_EQ(Run(engine::Format(walk, "Ben")), "yes");
  Run("CharacterHelper.SetTransform(CharacterHelper.GetPlayerObjByID(1), 'Cleo') return ''");
  EXPECT_EQ(At(ann), At(cleo));
}

TEST_F(CharacterHelpers, AStatesEndIsToldOnceAndOnlyOfTheRunThatWasAskedFor) {
  AddState<battle::ArenaIdle>(ann, "Idle", 100, "Loop");
  battle::ArenaIdle& show = AddState<battle::ArenaIdle>(ann, "Show", 100, "Loop");
  Open();
  Tick();
  // The counter is a global that survives between runs, so the same script can be run twice and
  // still add up. It returns the count before the state has ended, hence "0" at first.
  const std::string ask = R"(
    told = told or 0
    CharacterHelper.ChangeStateByNameByCharacter(CharacterHelper.GetPlayerObjByID(1), 'Show',
                                                 function() told = told + 1 end)
    return told)";
  EXPECT_EQ(Run(ask), "0");
  EXPECT_EQ(StateOf(ann), "Show");
  // The end is signalled twice for one request. The script's function must have removed itself
  // after the first, or the count would be 2.
  show.onStateFinished();
  show.onStateFinished();
  EXPECT_EQ(Run("return told"), "1");
  // Refused.
  ann.fsm()->ChangeActiveStateByName("Idle", nullptr);
  // The returned optional is filled but holds a null state, which turns the change down; Ann
  // therefore remains in Idle.
  ann.fsm()->stateChangeHandler = [](battle::BaseState*, battle::BaseState&) {
    return std::optional<battle::BaseState*>(nullptr);
  };
  Run(ask);
  EXPECT_EQ(StateOf(ann), "Idle");
  // A refused request must leave nothing behind. If its function were still attached, this later
  // end of Show would be reported for a run that never began, and the count would rise to 2.
  show.onStateFinished();
  EXPECT_EQ(Run("return told"), "1");
  EXPECT_TRUE(show.onStateFinished.Empty());
}

TEST_F(CharacterHelpers, FightersThatWereNeverActiveDoNotJoin) {
  engine::Registry::Add<battle::RoomStatic>();
  Open();
  engine::SceneObject& sleeper = world.CreateBlank("Sleeper");
  // Switched off before the component is added, so that the Player has never been active by the
  // time it is placed and asked to join.
  sleeper.SetActive(false);
  sleeper.AddComponent<Player>();
  world.Place(sleeper);
  const engine::LogCapture log;
  lua.DoString("return RoomStatic.AddCharacter", "test")
      .at(0)
      .To<engine::ScriptFunction>()
      .CallOne(std::array{engine::Value::Of(sleeper.GetComponent<Player>())});
  EXPECT_TRUE(log.Contains("[Sleeper] can't join"));
  // A tick after the refusal shows that the room still runs, with nothing half added to it.
  Tick();
}

TEST_F(CharacterHelpers, AFailingScriptLeavesAStateItsOwnEnd) {
  AddState<battle::ArenaIdle>(ann, "Idle", 100, "Loop");
  battle::ArenaIdle& show = AddState<battle::ArenaIdle>(ann, "Show", 100, "Loop");
  Open();
  Tick();
  const engine::LogCapture log;
  // The script's function is attached first and raises an error when the state ends.
  Run(R"(CharacterHelper.ChangeStateByNameByCharacter(CharacterHelper.GetPlayerObjByID(1), 'Show',
                                                      function() error('broken') end)
         return '')");
  int32_t ends = 0;
  // Added after the script's function, so it is called after it. If the error escaped from the
  // first listener, this one would be skipped and the count would stay 0.
  show.onStateFinished.Add([&] { ++ends; });
  show.onStateFinished();
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(log.Contains("broken"));
}

TEST_F(CharacterHelpers, WhatScriptsDoWithTheDressedStays) {
  engine::Registry::Add<battle::WeaponManager>();
  Open();
  // The function given to the setup clears the weapons that the setup has just put on. The count
  // must stay 0 afterwards, so the setup may not write its own count once that function has run.
  Run(R"(
    CharacterHelper.SetupCustomizationByCharacter(CharacterHelper.GetPlayerObjByID(1), {weapons = {1, 2}}, function()
      WeaponManager.ClearPlayerWeapons(1)
    end)
    return '')");
  EXPECT_EQ(ann.weaponCount, 0);
}

// The next pickup goes into the slot with this number, or into the first one if both are counted.
TEST_F(CharacterHelpers, SlotsCountUpToTheLastWeapon) {
  Open();
  // "0, 7" counts as 2 although the first slot is empty, because the second is the last one
  // filled; "1, 0" counts as 1. Only the first entry names std::pair, and the list takes its
  // element type from it. The weapons of one round are replaced by the next on the same character.
  for (const auto& [weapons, count] : {std::pair("1, 0", 1), {"0, 7", 2}, {"1, 7", 2}, {"0, 0", 0}}) {
    // Doubled braces stand for single ones in the format, so with "1, 0" the script receives
    // {weapons = {1, 0}}.
    Run(
        engine::Format("CharacterHelper.SetupCustomizationByCharacter(CharacterHelper.GetPlayerObjByID(1), "
                       "{{weapons = {{{0}}}}}) return ''",
                       weapons));
    EXPECT_EQ(ann.weaponCount, count) << weapons;
  }
}

TEST_F(CharacterHelpers, ScriptsPutTogetherWhatTheServerIsAskedForAPuppet) {
  engine::Registry::Add<battle::RoomStatic>();
  Open();
  // The request comes back as JSON text. The 7 becomes the request ID, player 1 the owner, and the
  // boolean is written as 1. The second function returns a place and a direction, which are split
  // into single numbers. Substrings are compared, so fields that are not listed may change, but
  // the order inside a listed piece may not.
  EXPECT_THAT(Run(R"(
    local info = PuppetInfo()
    info.puppetID, info.dieWithOwner = 3, true
    return tostring(RoomStatic.RequestPuppet(info, 7, RoomStatic.GetPlayer(1), function() return 5 end, function()
      return {Engine.Vector3(1, 0, 2.5), Engine.Vector3(0, 0, 1)}
    end, 4)))"),
              testing::AllOf(testing::HasSubstr(R"("puppetRequestID":7,"ownerNetworkID":1,"puppetID":3,)"),
                             testing::HasSubstr(R"("dieWithOwner":1,)"),
                             testing::HasSubstr(R"("posX":1,"posY":0,"posZ":2.5,"dirX":0,)")));
}

// Others go on fighting whom one device alone doesn't show.
TEST_F(CharacterHelpers, WhoIsHiddenForThePictureStaysInTheMatch) {
  battle::LockstepManager& loop = AddLoop();
  Open();
  // Hiding is kept out of the match only while others take part, so the checks below would mean
  // nothing if the loop were not online.
  ASSERT_TRUE(loop.IsOnline());
  // Switches the drawing of Ann and reports whether she still counts for the match, which is not
  // the same as whether she is seen.
  const auto show = [&](const char* enabled) {
    Run(std::string(
            "CharacterHelper.EnableCharacterRenderByCharacter(CharacterHelper.GetPlayerObjByID(1), ") +
        enabled + ") return 0");
    return ann.IsValid();
  };
  EXPECT_TRUE(show("false"));
  Run("CharacterHelper.SetSelfPlayerActive(false) return 0");
  EXPECT_TRUE(ann.IsValid());
  // No script runs between this line and the next check, yet the answer changes: whether a hidden
  // character counts is worked out when asked, from whether the match is played on this device
  // alone.
  loop.isLocalPlaying = true;
  EXPECT_FALSE(ann.IsValid());
  EXPECT_TRUE(show("true"));
}

// While a match loads, scripts don't know yet whether others take part.
TEST_F(CharacterHelpers, WhoIsHiddenWhileLoadingIsBackInTheMatch) {
  AddLoop();
  // The script runs inside Open, before the match has started. Once it has, Ann must be valid and
  // her object active again, or this device would begin without a fighter that the others have.
  Open([&] { Run("CharacterHelper.SetSelfPlayerActive(false) return 0"); });
  EXPECT_TRUE(ann.IsValid());
  EXPECT_TRUE(ann.GetSceneObject().IsActiveSelf());
  Run("CharacterHelper.SetSelfPlayerActive(true) return 0");
  EXPECT_TRUE(ann.IsValid());
}

// They take no part in the match.
TEST_F(CharacterHelpers, AvatarsMayBeDressedAtAnyTime) {
  battle::LockstepManager& loop = AddLoop();
  Open();
  // Moves the loop past its start, so that the match counts as running and the warning could
  // appear at all.
  loop.frameID = 1;
  auto& avatar = MakeFighter<battle::Player>("Avatar");
  world.Place(avatar.GetSceneObject());
  const engine::LogCapture log;
  lua.DoString("return CharacterHelper.SetupCustomizationByCharacter", "test")
      .at(0)
      .To<engine::ScriptFunction>()
      .CallOne(std::array{engine::Value::Of(&avatar.GetSceneObject()), engine::Value::Of(lua.NewTable())});
  EXPECT_FALSE(log.Contains("changes a running match"));
}

// Clients would part without a word.
TEST_F(CharacterHelpers, WhatOnlyOneClientDoesToAMatchIsLogged) {
  engine::Registry::Add<battle::LockstepManager>();
  engine::Registry::Add<battle::RoomStatic>();
  engine::Registry::Add<battle::WeaponManager>();
  engine::Registry::Add<battle::ScrollManager>();
  engine::Registry::Add<core::TimeInfoManager>();
  engine::Registry::Add<UtilExForScripts>();
  auto& loop = world.CreateObject("Loop").AddComponent<battle::LockstepManager>();
  battle::battleValues.connectReplicationRoomForDebug = true;
  Open();
  loop.frameID = 1;
  // Kept as a global because the last cases of the table refer to it by this name.
  lua.DoString("ann = CharacterHelper.GetPlayerObjByID(1)", "test");
  // Calls are expected to be logged when made outside a tick and to be silent inside one.
  // IncreaseSelfHPByRatio is the exception: "self" is another player on each device, so even in a
  // tick it would heal someone else on each of them.
  const struct {
    const char* call;
    bool inTicksToo;
  } cases[] = {{"CharacterHelper.ReceiveCustomRoomMessage({})", false},
               {"CharacterHelper.MoveToNPC('Ann', 'Nobody', nil)", false},
               {"RoomStatic.PlacePlayer(RoomStatic.GetPlayer(1))", false},
               {"RoomStatic.SortFoods(function() return 0 end)", false},
               {"RoomStatic.AddCharacter(RoomStatic.GetPlayer(1))", false},
               {"RoomStatic.GenerateNextMonsterPlayerID()", false},
               {"WeaponManager.ChangeWeapon(7)", false},
               {"ScrollManager.CallMount(7)", false},
               {"TimeInfoManager.StartLTimer(5, function() end)", false},
               {"UtilEx.RandomRange(1, 2)", false},
               {"UtilEx.RandomRatio()", false},
               {"UtilEx.FindCharacter({}, Lockstep.Math.LVector3.zero, nil, 2)", false},
               {"CharacterHelper.IncreaseSelfHPByRatio(0.1)", true},
               {"CharacterHelper.SetPlayerInfo('Ann', {playerID = 1}, {})", false},
               {"CharacterHelper.SetPlayerInfoByCharacter(ann, {playerID = 1}, {})", false},
               {"CharacterHelper.SetupCustomizationByCharacter(ann, {})", false}};
  for (const auto& one : cases) {
    // Cuts the call at its first parenthesis, so "UtilEx.RandomRatio()" gives
    // "UtilEx.RandomRatio". An entry of the table must contain one.
    const std::string member(one.call, std::string_view(one.call).find('('));
    // Makes the call once, in a tick or outside, and tells whether it was logged. The capture is
    // created anew here, so messages of earlier calls don't count.
    const auto isLogged = [&](bool inTick) {
      const engine::LogCapture log;
      const engine::Delegate<void(int32_t)> run = [&](int32_t) { lua.DoString(one.call, "test"); };
      if (inTick) {
        battle::LockstepManager::onTick.Add(run);
        loop.ExecuteOneDefaultFrame();
        // onTick is static and outlives this call, while the delegate refers to locals. It has to
        // be removed before they go out of scope.
        battle::LockstepManager::onTick.Remove(run);
      } else {
        run(0);
      }
      return log.Contains(member + " changes a running match");
    };
    // The tick comes first on purpose. A warning is given once for a member, so one already logged
    // in the tick is missing outside it, and the two expectations are exact opposites. With the
    // order reversed, the one exception would fail.
    EXPECT_EQ(isLogged(true), one.inTicksToo) << one.call;
    // Once for each.
    EXPECT_EQ(isLogged(false), !one.inTicksToo) << one.call;
  }
}

TEST_F(CharacterHelpers, ScriptsMayChangeAMatchThatThisDeviceHasLeft) {
  // A connection that does nothing. Its presence alone is what the loop needs here to count as
  // connected.
  class Connection final : public battle::ReplicatorConnection {
    int32_t GetClientGuid() const override { return 1; }
    bool SimulatesLag() const override { return false; }
    void Notify(const char*, const engine::Json&) override {}
    void RequestRaw(const char*, const engine::Json&, TimedHandler) override {}
    uint32_t RegisterNetEventRaw(const char*, Handler) override { return 1; }
    void UnregisterNetEvent(const char*, uint32_t) override {}
  };
  battle::LockstepManager& loop = AddLoop();
  Open();
  loop.frameID = 1;
  // As a warning is given once for a member, this can be true only one time. The silent calls come
  // first for that reason, and the one that should warn comes last.
  const auto warns = [&] {
    const engine::LogCapture log;
    lua.DoString("TimeInfoManager.StopLTimer(7)", "test");
    return log.Contains("StopLTimer changes a running match");
  };
  loop.SetReplicator(std::make_shared<Connection>());
  // Taking the connection away twice checks that the device still counts as having left when
  // nothing was connected in between.
  for (int i = 0; i < 2; ++i) {
    loop.SetReplicator(nullptr);
    EXPECT_FALSE(warns());
  }
  // Connecting again ends the exemption: the match is shared once more, and the same call has to
  // be logged.
  loop.SetReplicator(std::make_shared<Connection>());
  EXPECT_TRUE(warns());
}

// A page may show an avatar at a place of the stage.
TEST_F(CharacterHelpers, AvatarsShownWhileLoadingStopNobody) {
  VTPackSystem::BattleBundles bundles(world);
  // The sphere is what could get in the way: an ordinary character built from this would have its
  // collider in the simulation.
  bundles.Add(VTPackSystem::ResourceType::Character, "Statue", R"({"name": "Statue", "components": [
    {"type": "Lockstep.Collision.VTTransform"},
    {"type": "Lockstep.Collision.VTColliderProxy", "fields": {"allColliderInfos": [{"colType": "Sphere"}]}}]})");
  engine::SceneObject* statue = nullptr;
  Open([&] {
    lua.DoString("return CharacterHelper.CreateUIAvatar", "test")
        .at(0)
        .To<engine::ScriptFunction>()
        .CallOne(std::array{engine::Value::Of(&stage->GetTransform()),
                            engine::Value::Of(std::string("Statue")), engine::Value::Of(0)});
    // Loading takes some frames, so the avatar is there only after the world has run a few. They
    // pass inside Open, while the match is not yet running.
    for (int32_t i = 0; i < 5; ++i) world.Frame(0.02);
    statue = room->FindSceneObject("Statue");
  });
  ASSERT_TRUE(statue);
  const auto& colliders = collision::VTPhysicsManager::New().collisionSystem;
  const auto& collider = *statue->GetComponent<battle::VTColliderProxy>();
  // Compares pointers and doesn't ask for null, because the ID of a collider that was never
  // registered might belong to another one.
  EXPECT_NE(colliders.GetCollider(collider.ID()), &collider);
}

// Pages show the own player's fighter during a match, with the player's own data.
TEST_F(CharacterHelpers, AvatarsWithThePlayersOwnDataTakeNoPartInTheMatch) {
  VTPackSystem::BattleBundles bundles(world);
  engine::Registry::Add<battle::TimerTrigger>();
  // The avatar carries what a real fighter has: a collider, movement, a timer, behaviours and a
  // Player. Each of these could reach into the match if it were treated like a member of it.
  bundles.Add(VTPackSystem::ResourceType::Character, "Twin", R"({"name": "Twin", "components": [
    {"type": "Lockstep.Collision.VTTransform"},
    {"type": "Lockstep.Collision.VTColliderProxy", "fields": {"allColliderInfos": [{"colType": "Sphere"}]}},
    {"type": "SCharacterController"}, {"type": "VTCharacterMoveAgent"}, {"type": "Test.ArenaClips"},
    {"type": "Test.ArenaReceiver"}, {"type": "TimerTrigger"},
    {"type": "AIBehaviors", "fields": {"states": ["."], "triggers": ["."]}},
    {"type": "Test.ArenaIdle", "fields": {"name": "Pose"}},
    {"type": "Player"}]})");
  settings->characterOptions.factionEffects.enableFactionEffect = true;
  AddLoop();
  Open();
  // Ann's place and the shared random seed are noted before the avatar exists, to compare them
  // once it has been made, given data and initialized again.
  const auto place = At(ann);
  const uint64_t seed = UtilEx::intSeed;
  engine::SceneObject& page = world.CreateObject("Page", &stage->GetTransform());
  page.GetTransform().SetPosition({5, 1, 0});
  std::vector<std::string> heard;
  // Makes a listener that takes arguments of whatever number and type, so one helper serves
  // messages with different signatures. It writes down its label alone.
  const auto note = [&](const char* what) { return [&heard, what](auto&&...) { heard.emplace_back(what); }; };
  using Character = battle::FightableCharacter*;
  using core::Messenger;
  Messenger::AddListener(MessengerEvents::ON_ADD_FLOATING_CHAR_INFO,
                         core::Callback<Character, engine::Transform*>(note("bars")));
  Messenger::AddListener(MessengerEvents::ON_PLAYER_RELIVE, core::Callback<int32_t>(note("revival")));
  const engine::Value argument = engine::Value::Of(&page.GetTransform());
  // The avatar receives Ann's player ID and asks for AI, as a page would when it passes on the own
  // player's data. The function runs once loading is done, so its effects are visible only after
  // the frames below.
  lua.DoString(R"(return function(page)
      CharacterHelper.CreateUIAvatar(page, 'Twin', 0, function(made)
        avatar = made
        local info = {playerID = 1, maxHP = 100, aiEnabled = true}
        CharacterHelper.SetPlayerInfoByCharacter(made, info, {})
        CharacterHelper.ChangeStateByNameByCharacter(made, 'Pose')
      end)
    end)",
               "test")
      .at(0)
      .To<engine::ScriptFunction>()
      .CallOne({&argument, 1});
  for (int32_t i = 0; i < 5; ++i) world.Frame(0.02);

  ASSERT_GT(page.GetTransform().GetChildCount(), 0u);
  const engine::SceneObject& object = page.GetTransform().GetChild(0).GetSceneObject();
  Player& avatar = *object.GetComponent<Player>();
  EXPECT_EQ(avatar.maxHP(), 100);
  EXPECT_EQ(avatar.GetCurrentStateName(), "Pose");
  // It stands where the page stands, at (5, 1, 0), and not at a place of the simulation.
  EXPECT_EQ(object.GetTransform().GetPosition(), page.GetTransform().GetPosition());
  EXPECT_FALSE(room->HasCharacter(avatar));
  // Sharing the ID is not enough to be the own player: Ann stays "self", the avatar doesn't become
  // it, and its AI stays off although the data asked for it.
  EXPECT_FALSE(avatar.isSelf());
  EXPECT_TRUE(ann.isSelf());
  EXPECT_FALSE(avatar.aiEnabled());
  // A number drawn for the avatar would shift the random sequence on this device alone and make it
  // part from the others.
  EXPECT_EQ(UtilEx::intSeed, seed);

  // Initializing someone dead is where a revival could be announced or the player with this ID be
  // moved. For the avatar neither may happen, so Ann stays in place and the listeners have heard
  // nothing.
  avatar.isDead = true;
  avatar.Initialize(battle::Table("{playerID = 1}"), {});
  EXPECT_EQ(At(ann), place);
  EXPECT_THAT(heard, testing::IsEmpty());
}

class Avatars : public CharacterHelpers {
 protected:
  Avatars() {
    engine::Registry::Add<battle::TimerTrigger>();
    // Pose sits on the root, Film and Cheer on children named in the list of states. Film is a
    // camera state, Cheer sends "OnCheer" as soon as it begins, and the timer leads to Cheer after
    // a wait that varies. So each state has a side effect that could leak into a match.
    bundles.Add(VTPackSystem::ResourceType::Character, "Twin", R"({"name": "Twin", "components": [
      {"type": "Lockstep.Collision.VTTransform"}, {"type": "Test.ArenaClips"}, {"type": "Test.ArenaReceiver"},
      {"type": "TimerTrigger", "fields": {"transitionState": "Cheer", "plusOrMinusDuration": 2}},
      {"type": "AIBehaviors", "fields": {"states": [".", "Film", "Cheer"], "triggers": ["."]}},
      {"type": "Test.ArenaIdle", "fields": {"name": "Pose"}},
      {"type": "AIBehaviorManager"}, {"type": "ExternalAILoader"},
      {"type": "CharacterCustomization", "fields": {"faceRoot": "."}}, {"type": "Player"}],
      "children": [
        {"name": "Film", "components": [
          {"type": "CustomizeCameraState", "fields": {"name": "Film", "customizedCamera": "Camera"}}]},
        {"name": "Cheer", "components": [
          {"type": "SendEventState", "fields": {"name": "Cheer", "eventName": "OnCheer", "sendOnInit": true}}]},
        {"name": "Camera"}]})");
  }
  // Asks for the avatar on a new page and runs a few frames until it is loaded. The result is
  // dereferenced without a check, so the bundle must have been added before. It works with or
  // without an open room.
  battle::Player& Show() {
    engine::SceneObject& page = world.CreateObject("Page");
    lua.DoString("return CharacterHelper.CreateUIAvatar", "test")
        .at(0)
        .To<engine::ScriptFunction>()
        .CallOne(std::array{engine::Value::Of(&page.GetTransform()), engine::Value::Of(std::string("Twin")),
                            engine::Value::Of(0)});
    for (int32_t i = 0; i < 5; ++i) world.Frame(0.02);
    return *page.GetComponentInChildren<battle::Player>();
  }
  static void Enter(battle::Player& avatar, const char* state) {
    avatar.ChangeStateByName(state);
    EXPECT_EQ(avatar.GetCurrentStateName(), state);
  }

  // Members are built before the constructor's body, which already adds to the bundles, and after
  // the base class, whose world they need. They are also destroyed before that world.
  VTPackSystem::BattleBundles bundles{world};
};

TEST_F(Avatars, StatesOfAvatarsLeaveARunningMatchAlone) {
  Open();
  int32_t heard = 0;
  core::Messenger::AddListener(core::Message<>{"OnCheer"}, core::Callback<>([&] { ++heard; }));
  battle::Player& avatar = Show();
  // Holds both the seed and the number of draws, so that any draw by the avatar is noticed in
  // either of them.
  const std::pair random(UtilEx::intSeed, UtilEx::rndCalls);
  for (const char* const state : {"Pose", "Film", "Cheer"}) {
    Enter(avatar, state);
    EXPECT_EQ(std::pair(UtilEx::intSeed, UtilEx::rndCalls), random) << state;
    // A camera state may hold the player in place while it runs; started by an avatar, it must not
    // lock Ann.
    EXPECT_FALSE(ann.locked) << state;
  }
  EXPECT_EQ(heard, 0);
  // The page with the result shows them as the lobby does.
  room->Finish();
  // Entering Pose again starts the timer anew, this time with the match over. Nothing enters Cheer
  // by hand now; the timer has to lead there, and the event that was held back before must be
  // sent.
  Enter(avatar, "Pose");
  // Time and the avatar's updates are advanced by hand. The loop ends as soon as the event is
  // heard; the limit of 80 only keeps a failure from running forever, and the checks below then
  // report it.
  for (int32_t i = 0; i < 80 && heard == 0; ++i) {
    battle::BattleTime::Tick();
    avatar.OnFixedUpdate();
  }
  EXPECT_EQ(avatar.GetCurrentStateName(), "Cheer");
  EXPECT_GT(heard, 0);
}

// With the same numbers each time all avatars would wait equally long between two gestures.
TEST_F(Avatars, OutsideMatchesAvatarsDrawNewNumbers) {
  // The room is never opened here, so there is no match whose random sequence the avatar could
  // disturb, and the wait of its timer may be drawn freely.
  battle::Player& avatar = Show();
  const uint64_t seed = UtilEx::intSeed;
  Enter(avatar, "Pose");
  EXPECT_NE(UtilEx::intSeed, seed);
}

// No tick would move the projectiles.
TEST_F(Avatars, AvatarsLaunchNoProjectiles) {
  battle::Player& avatar = Show();
  const engine::SceneObject& arrow = world.CreateBlank("Arrow");
  const battle::VTTransform& hand = *avatar.transform3D();
  // The launcher is asked with the avatar as the one who shoots. A result that converts to false
  // means that nothing was launched.
  EXPECT_FALSE(battle::ProjectileLauncher::Generate(&arrow, hand, {&avatar, nullptr, {}, "", 0}));
}

// During a match nothing reloads them, and empty weapons may be hidden.
TEST_F(Avatars, WeaponsOfAvatarsDontRunEmpty) {
  Open();
  battle::Player& avatar = Show();
  auto& bow = world.CreateObject("Bow").AddComponent<battle::Weapon>();
  // One round and a skill that costs one: an ordinary shot would bring the ammunition from 1 to 0.
  // The bow and the avatar must know each other for the cast to reach it.
  bow.ammo = bow.maxAmmo = 1;
  bow.player = &avatar;
  avatar.weapon = &bow;
  avatar.equipObj = &bow;
  battle::SkillDataManager::InitBasicData(battle::Table("{{skillID = 4, stateName = 'Shot'}}"));
  battle::SkillDataManager::InitInitiativeData(battle::Table("{{skillID = 4, level = 1, ammoCost = 1}}"));
  // The cache is filled for ID 0, as the avatar has been given no player data in this test.
  battle::SkillDataManager::InitPlayerSkillCache(0, battle::Table("{skillIDs = {{skillID = 4, level = 1}}}"));
  avatar.OnCastSkill("Shot", false);
  EXPECT_EQ(bow.ammo, 1);
}

TEST_F(Avatars, NewPartsOfAvatarsStopNoMatch) {
  // Both parts can be loaded but were never asked for before the match opened, so loading them for
  // a fighter could be reported as "was not preloaded".
  bundles.Add(VTPackSystem::ResourceType::Equipment, "Mask", R"({"name": "Mask"})");
  bundles.Add(VTPackSystem::ResourceType::WeaponAI, "Gestures", R"({"name": "Gestures"})");
  Open();
  battle::Player& avatar = Show();
  auto& model = *avatar.GetComponent<battle::CharacterCustomization>();
  const engine::LogCapture log;
  model.ChangeFace("Mask", {});
  lua.DoString("return function(avatar) CharacterHelper.LoadExternalAI(avatar, {'Gestures'}, nil) end",
               "test")
      .at(0)
      .To<engine::ScriptFunction>()
      .CallOne(std::array{engine::Value::Of(&avatar.GetSceneObject())});
  // The mask and the gestures load over several frames; both have to arrive, and without that
  // warning.
  for (int32_t i = 0; i < 5; ++i) world.Frame(0.02);
  EXPECT_TRUE(model.data.face.resObj);
  EXPECT_TRUE(avatar.GetTransform().Find("Gestures(Clone)"));
  EXPECT_FALSE(log.Contains("was not preloaded"));
}

TEST_F(CharacterHelpers, GroupsHiddenByScriptsInATickLoseTheirWalls) {
  engine::Registry::Add<ScriptFramework::LuaHelper>();
  engine::SceneObject& gate = world.CreateBlank("Gate", &stage->GetTransform());
  engine::SceneObject& wall = world.CreateBlank("Wall", &gate.GetTransform());
  wall.SetLayer(battle::GameLayer::ID::Wall());
  // The wall is a box across the x axis at x = 5, so a ray from the origin along x with a length
  // of 9 meets it as long as it is in the simulation.
  wall.GetTransform().SetPosition({5, 0, 0});
  wall.AddComponent<battle::VTTransform>();
  auto& shape = wall.AddComponent<battle::VTColliderProxy>();
  shape.allColliderInfos = {Lockstep::Collision::BoxInfo(battle::V(1, 4, 4))};
  shape.IsStatic(true);
  battle::LockstepManager& loop = AddLoop();
  Open();
  // The same call is used twice, first straight from the test and then in a tick, so the
  // difference in the result comes only from where it was made.
  const engine::Delegate<void(int32_t)> run = [&](int32_t) {
    lua.DoString("ScriptFramework.LuaHelper.EnableSceneObject('Gate', false)", "test");
  };
  const auto isBlocked = [] {
    return collision::VTPhysicsManager::New().Raycast({}, battle::V(1, 0, 0), battle::F(9),
                                                      battle::GameLayer::ID::Wall());
  };
  run(0);
  EXPECT_TRUE(isBlocked()) << "other clients still have it";
  // Switching the stage on as a whole goes through the groups again. This must not carry over to
  // the simulation what one device did to its gate.
  battle::Room::EnableObjects({stage}, true);
  EXPECT_TRUE(isBlocked()) << "other clients have it after their stage has switched on its group, too";
  battle::LockstepManager::onTick.Add(run);
  loop.ExecuteOneDefaultFrame();
  battle::LockstepManager::onTick.Remove(run);
  EXPECT_FALSE(isBlocked());
}

TEST_F(CharacterHelpers, WhatOneDeviceHidesStaysInTheMatch) {
  engine::Registry::Add<ScriptFramework::LuaHelper>();
  engine::Registry::Add<engine::MeshRenderer>();
  engine::Registry::Add<battle::TransferPlatform>();
  // Gives every object a renderer, so that hiding can be seen even where the object itself has to
  // remain active.
  const auto add = [&](const char* name) -> engine::SceneObject& {
    engine::SceneObject& object = world.CreateBlank(name, &stage->GetTransform());
    object.AddComponent<engine::MeshRenderer>();
    return object;
  };
  engine::SceneObject& grass = add("Grass");
  grass.AddComponent<battle::CloakGrass>();
  engine::SceneObject& flag = add("Flag");
  engine::SceneObject& platform = add("Platform");
  platform.AddComponent<battle::TransferPlatform>();
  engine::Registry::Add<battle::EventHandlerHandlerEx>();
  engine::Registry::Add<battle::EventTrigger>();
  engine::Registry::Add<engine::BoxCollider>();
  engine::SceneObject& event = add("Event");
  event.AddComponent<battle::EventHandlerHandlerEx>();
  engine::SceneObject& area = add("Area");
  area.AddComponent<engine::BoxCollider>();
  // The collider's object is hung below the trigger after both exist. The area has no match
  // component of its own and is protected only because of what stands above it.
  area.GetTransform().SetParent(&add("Trigger").AddComponent<battle::EventTrigger>().GetTransform());
  battle::LockstepManager& loop = AddLoop();
  Open();
  const auto enable = [&](const std::string& name, bool enabled) {
    lua.DoString(
        "ScriptFramework.LuaHelper.EnableSceneObject('" + name + "', " + (enabled ? "true" : "false") + ")",
        "test");
  };
  // Hiding may switch off the object or just its renderer, so both are asked.
  const auto isDrawn = [](const engine::SceneObject& object) {
    return object.IsActiveInHierarchy() && object.GetComponent<engine::MeshRenderer>()->IsEnabled();
  };
  // One call, different results: the grass loses its picture but stays in the room's list, the
  // flag has no part in the match and is simply switched off, Ann stays valid, and the platform,
  // the event and the area remain active.
  for (const char* const name : {"Grass", "Flag", "Ann", "Platform", "Event", "Area"}) enable(name, false);
  EXPECT_FALSE(isDrawn(grass));
  EXPECT_EQ(room->GetGrasses().size(), 1u);
  EXPECT_FALSE(flag.IsActiveSelf());
  EXPECT_TRUE(ann.IsValid());
  for (const auto* const object : {&platform, &event, &area})
    EXPECT_TRUE(object->IsActiveSelf()) << object->GetName();
  enable("Grass", true);
  EXPECT_TRUE(isDrawn(grass));
  enable("Grass", false);
  // The grass is hidden by this device when the tick shows it. The tick's call must also undo the
  // local hiding, or the grass would be in the match but invisible here.
  const engine::Delegate<void(int32_t)> run = [&](int32_t) { enable("Grass", true); };
  battle::LockstepManager::onTick.Add(run);
  loop.ExecuteOneDefaultFrame();
  battle::LockstepManager::onTick.Remove(run);
  EXPECT_TRUE(isDrawn(grass));
}

// Ticks don't ask whether the object of a camera is active.
TEST_F(CharacterHelpers, ScriptsOfOneDeviceMayShowACameraAboveNodes) {
  engine::Registry::Add<ScriptFramework::LuaHelper>();
  engine::Registry::Add<battle::TransferPlatform>();
  engine::SceneObject& camera = world.CreateBlank("Camera", &stage->GetTransform());
  camera.AddComponent<battle::StageShow>();
  camera.AddComponent<battle::TransferPlatform>();
  AddLoop();
  Open();
  // Opening the room has switched the camera off. Without this check the last one would pass even
  // if the script did nothing.
  EXPECT_FALSE(camera.IsActiveSelf());
  lua.DoString("ScriptFramework.LuaHelper.EnableSceneObject('Camera', true)", "test");
  EXPECT_TRUE(camera.IsActiveSelf());
}

// Scripts set up scenes while they load, on all devices alike.
TEST_F(CharacterHelpers, WhatScriptsHideWhileLoadingIsNotInTheMatch) {
  engine::Registry::Add<ScriptFramework::LuaHelper>();
  AddPlace<battle::CloakGrass>("Grass", battle::V(0, 0, 0));
  AddLoop();
  // The same call as in a running match, but made while loading. Here it takes the grass out of
  // the match and not just out of the picture, so the room doesn't list it.
  Open([&] { lua.DoString("ScriptFramework.LuaHelper.EnableSceneObject('Grass', false)", "test"); });
  EXPECT_TRUE(room->GetGrasses().empty());
}

TEST_F(CharacterHelpers, StagesShowWhatOneDeviceHides) {
  engine::Registry::Add<ScriptFramework::LuaHelper>();
  engine::Registry::Add<engine::MeshRenderer>();
  engine::SceneObject& field = world.CreateBlank("Field", &stage->GetTransform());
  engine::SceneObject& grass = world.CreateBlank("Grass", &field.GetTransform());
  grass.AddComponent<battle::CloakGrass>();
  auto& look = grass.AddComponent<engine::MeshRenderer>();
  AddLoop();
  Open();
  // Both the field and the grass inside it are hidden, each by its own call, so each has to be
  // shown again separately.
  lua.DoString(R"(ScriptFramework.LuaHelper.EnableSceneObject('Field', false)
                  ScriptFramework.LuaHelper.EnableSceneObject('Grass', false))",
               "test");
  // Showing the field lifts only its own hiding. The grass comes back when it is named itself, as
  // below.
  battle::Room::EnableObjects({&field}, true);
  EXPECT_FALSE(look.IsEnabled()) << "it is hidden itself, too";
  battle::Room::EnableObjects({&grass}, true);
  EXPECT_TRUE(look.IsEnabled());
}

TEST_F(CharacterHelpers, HiddenPartsAppearWhereATickHasPutThem) {
  engine::SceneObject& mark = world.CreateBlank("Mark", &stage->GetTransform());
  mark.GetTransform().SetLocalPosition({5, 0, 0});
  engine::SceneObject& lift = world.CreateBlank("Lift", &stage->GetTransform());
  const auto add = [&](const char* name) -> engine::SceneObject& {
    engine::SceneObject& chest = world.CreateBlank(name, &lift.GetTransform());
    chest.GetTransform().SetLocalPosition({3, 0, 0});
    chest.AddComponent<battle::VTTransform>();
    // Both chests are inactive when the match opens, so what a tick does to them must be
    // remembered until they appear.
    chest.SetActive(false);
    return chest;
  };
  engine::SceneObject& chest = add("Chest");
  engine::SceneObject& moved = add("Moved");
  battle::LockstepManager& loop = AddLoop();
  Open();
  // This device draws the lift elsewhere.
  lift.GetTransform().SetLocalPosition({0, 0, 8});
  // In the tick one part gets a position directly and the other takes it from the mark at (5, 0,
  // 0). Neither may be shifted by the lift, which is drawn 8 further along z on this device.
  const engine::Delegate<void(int32_t)> run = [&](int32_t) {
    lua.DoString(
        R"(RoomStatic.FindSceneObject('Chest', false, false).transform.position = Engine.Vector3(7, 0, 0)
                    CharacterHelper.SetTransform(RoomStatic.FindSceneObject('Moved', false, false), 'Mark'))",
        "test");
  };
  battle::LockstepManager::onTick.Add(run);
  loop.ExecuteOneDefaultFrame();
  battle::LockstepManager::onTick.Remove(run);
  // This move comes from outside a tick, so it may change the picture only. The chest still has to
  // appear at (7, 0, 0), where the tick put it.
  lua.DoString(
      "RoomStatic.FindSceneObject('Chest', false, false).transform.localPosition = Engine.Vector3(9, 9, 9)",
      "test");
  battle::Room::EnableObjects({&chest, &moved}, true);
  EXPECT_EQ(chest.GetComponent<battle::VTTransform>()->position(), battle::V(7, 0, 0));
  EXPECT_EQ(moved.GetComponent<battle::VTTransform>()->position(), battle::V(5, 0, 0));
}

// Each device draws a part with an animation in another pose.
TEST_F(CharacterHelpers, WhatATickTurnsOrScalesDoesNotDependOnHowItIsDrawn) {
  engine::SceneObject& lift = world.CreateBlank("Lift", &stage->GetTransform());
  lift.GetTransform().SetLocalPosition({0, 0, 1});
  engine::SceneObject& place = world.CreateBlank("Place", &lift.GetTransform());
  // In the simulation the lift is at z = 1 and this point one further, at z = 2. The drawn lift is
  // moved before every tick, but the point is always read through the simulated pose.
  place.GetTransform().SetLocalPosition({0, 0, 1});
  battle::LockstepManager& loop = AddLoop();
  Open();
  const auto poseOf = [](const engine::SceneObject& object) {
    return Lockstep::Collision::SimulatedPose(object.GetTransform());
  };
  const auto tick = [&](const std::string& script) {
    // Pulls the drawn lift away, turns it and enlarges it before the tick, as an animation could.
    // If a script's change started from this pose, the numbers below would be wrong.
    lift.GetTransform().SetLocalPosition({8, 0, 0});
    lift.GetTransform().SetLocalEulerAngles({0, 30, 0});
    lift.GetTransform().SetLocalScale({3, 3, 3});
    const engine::Delegate<void(int32_t)> run = [&](int32_t) {
      lua.DoString("local lift = RoomStatic.FindSceneObject('Lift', false, false) " + script, "test");
    };
    battle::LockstepManager::onTick.Add(run);
    loop.ExecuteOneDefaultFrame();
    battle::LockstepManager::onTick.Remove(run);
  };
  const auto expect = [&](engine::Vector3 expected) {
    EXPECT_LT(engine::Distance(poseOf(place).GetFloatPosition(), expected), 0.001f);
  };
  // The steps build on one another. Turning by 90 degrees swings the offset (0, 0, 1) to (1, 0,
  // 0), so with the lift at z = 1 the point is at (1, 0, 1). Doubling the scale makes it (2, 0,
  // 1). Looking towards z = 9 turns the doubled offset back along z, to (0, 0, 3).
  tick("CharacterHelper.RotateAroundUp(lift, 90)");
  expect({1, 0, 1});
  tick("CharacterHelper.ScaleCharacter(lift, 2)");
  expect({2, 0, 1});
  tick("lift.transform:LookAt(Engine.Vector3(0, 0, 9))");
  expect({0, 0, 3});
}

// Pages and effects are there on some devices only.
TEST_F(CharacterHelpers, NamesFindTheStageBeforeFightersAndTheseBeforeWhatWasAdded) {
  const auto add = [&](engine::Transform& below, const char* name) {
    return &world.CreateObject(name, &below);
  };
  // Stands beside the stage and not on it, but is there before the match opens, unlike the effect
  // added later.
  engine::SceneObject& off = world.CreateBlank("Off", stage->GetTransform().GetParent());
  engine::SceneObject& inOff = world.CreateBlank("Far", &off.GetTransform());
  engine::SceneObject& hill = world.CreateBlank("Hill", &stage->GetTransform());
  hill.SetActive(false);
  for (const char* const name : {"Hill", "Wolf"}) world.CreateBlank(name, &off.GetTransform());
  Open();
  engine::SceneObject& effect = *add(*root->GetTransform().Find("BattleConfigs"), "Effect");
  // The effect gets a copy of every name looked for, including its own, so each lookup has a wrong
  // candidate to pass over.
  for (const char* const name : {"Hill", "Wolf", "Far", "Effect"}) add(effect.GetTransform(), name);
  auto& wolf = AddFighter("Wolf", battle::V(3, 0, 0), 2);
  room->AddCharacter(wolf);
  // Hill is found on the stage although it is inactive there. Wolf is the fighter and not the
  // objects of that name beside the stage or in the effect. Far comes from what was there before
  // opening, and Effect is found among the later additions because nothing else bears its name.
  const std::pair<const char*, const engine::SceneObject*> cases[] = {
      {"Hill", &hill}, {"Wolf", &wolf.GetSceneObject()}, {"Far", &inOff}, {"Effect", &effect}};
  for (const auto& [name, expected] : cases) EXPECT_EQ(room->FindSceneObject(name), expected) << name;
}

// As a page's button above his head.
TEST_F(CharacterHelpers, WhatAPageHangsBelowAGuideMakesHimNoWider) {
  engine::Registry::Add<engine::SphereCollider>();
  engine::SceneObject& guide = world.CreateBlank("Guide", &stage->GetTransform());
  guide.GetTransform().SetPosition({9, 0, 0});
  auto& scout = AddFighter("Scout", battle::V(9, 0, 0), 1);
  AddState<battle::PlayerMoveToState>(ann, "MoveTo", 100, "Loop");
  Open();
  for (engine::SceneObject* const object : {&guide, &scout.GetSceneObject()}) {
    // Ann is at x = 1 and both targets are at x = 9, so she is 8 away. A sphere with radius 50
    // would reach far past her, and if it counted towards the target's width she would have
    // arrived at once. It is added after opening, as a page would do it.
    world.CreateObject("Button", &object->GetTransform()).AddComponent<engine::SphereCollider>().radius = 50;
    EXPECT_EQ(Run("local isThere = false CharacterHelper.MoveToNPC('Ann', '" + object->GetName() +
                  "', function() isThere = true end) return isThere"),
              "False")
        << object->GetName();
  }
}

TEST_F(CharacterHelpers, QueriesFindWhatIsBelow) {
  engine::SceneObject& camp = world.CreateBlank("Camp", &root->GetTransform());
  for (const char* const name : {"Camp2", "Tent", "OldCamp"}) world.CreateBlank(name, &camp.GetTransform());
  Open();
  // The part before the slash picks the object to search below, the part after it is matched
  // within names. Camp2 and OldCamp contain "Camp" and Tent doesn't, so the count 2 is followed by
  // the two names in the order of the children.
  EXPECT_EQ(Run(R"(
    local found = CharacterHelper.QueryTransforms(RoomStatic.GetSceneRoot(), 'Camp/Camp')
    return #found .. found[1].gameObject.name .. found[2].gameObject.name)"),
            "2Camp2OldCamp");
  EXPECT_EQ(Run("return #CharacterHelper.QuerySceneTransforms('^Tent$')"), "1");
  engine::LogCapture log;
  // A step that isn't found gives an empty table and not nil, so scripts can take its length; the
  // log names the step that failed.
  EXPECT_EQ(Run("return #CharacterHelper.QuerySceneTransforms('Nowhere/Tent')"), "0");
  EXPECT_TRUE(log.Contains("Unable to locate Nowhere"));
}

TEST_F(CharacterHelpers, NamesFindFightersInUseAndNotReturnedOnes) {
  Open();
  engine::ObjectPool& pool = engine::ObjectPool::Create("Fighters", &root->GetTransform());
  const engine::SceneObject& horse = world.CreateBlank("Horse");
  engine::SceneObject* const returned = pool.Spawn(&horse);
  engine::SceneObject* const rider = pool.Spawn(&world.CreateBlank("Rider"));
  engine::SceneObject& saddle = world.CreateBlank("Saddle", &returned->GetTransform());
  // The rider is in use itself but hangs below an object that is about to be returned. The search
  // must therefore not stop at a returned object, yet has to leave out the saddle, which is just a
  // part of it.
  rider->GetTransform().SetParent(&saddle.GetTransform());
  pool.Despawn(*returned);
  // Adds unused copies with the same name as the returned one, so the first lookup has several
  // wrong ones to pass over and must still find nothing.
  pool.Preload(&horse, 2);
  const auto find = [&](const char* name) { return room->FindSceneObject(name); };
  EXPECT_EQ(find("Horse(Clone)"), nullptr);
  engine::SceneObject* const living = pool.Spawn(&horse);
  EXPECT_EQ(find("Horse(Clone)"), living);
  EXPECT_EQ(find("Rider(Clone)"), rider);
  EXPECT_EQ(find("Saddle"), nullptr);
  // The two matches are the horse spawned last and the rider. The returned and preloaded horses
  // and the saddle are left out, just as when looking up a single name.
  EXPECT_EQ(Run("return #CharacterHelper.QuerySceneTransforms('^Horse|Rider|Saddle')"), "2");
}

}  // namespace
}  // namespace script_bridge
