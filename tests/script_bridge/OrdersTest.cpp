// Orders of scripts to fighters who are stopped, or haven't taken their first step.
#include "battle/actors/states/MoveToState.h"
#include "battle/actors/states/RunState.h"
#include "battle/bots/AIStates.h"
#include "battle/bots/Types.h"
#include "battle/combat/states/PlainStates.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/Types.h"
#include "core/ScriptTypes.h"
#include "navigation/NavMeshManager.h"
#include "script_bridge/characters/CharacterHelper.h"
#include "tests/battle/RoomArena.h"
#include "tests/navigation/Meshes.h"

namespace script_bridge {
namespace {

using battle::V;

// A battle with one guide whom scripts send about, and a Lua global `story` that collects the
// words of the callbacks. A test gives an order, disturbs the guide by a lock, a freeze, a rule or
// a hit, and then reads the story: a word that is missing, doubled or too early shows an awaited
// order that was lost, repeated or ended too soon.
class Orders : public battle::RoomArena {
 protected:
  // The members are references, so they must be bound in this list. The stage types are registered
  // within it because the platform can't be added before its type is known.
  Orders()
      : guide(AddPlayer<battle::VTMoveAgentAI>("Guide", V(2, 0, 2), 1)),
        platform(
            (battle::RegisterStageTypes(), AddPlace<battle::TransferPlatform>("Platform", V(14, 0, 14)))) {
    engine::Registry::Add<CharacterHelper>();
    core::RegisterScriptTypes();
    navigation::NavMeshManager::DoInit(navigation::MakeFloor({10, 10}).ToText());
    // The only states that may begin while the room is locked. The tests use "Talk" and "Injury"
    // as the exceptions and "Show" as a state that has to wait.
    settings->characterOptions.allowedStatesOnLock = {"Idle", "Talk", "Injury"};
    // "Idle" comes first because AddDeed looks it up as the state that follows a deed.
    AddState<battle::ArenaIdle>(guide, "Idle", 20, "Loop");
    AddState<battle::ArenaIdle>(guide, "RideIdle", 20, "Loop");
    AddState<battle::PlayerMoveToState>(guide, "MoveTo", 20, "Loop");
    AddState<battle::RunState>(guide, "Run", 20, "Loop");
    AddState<battle::BlankState>(guide, "Stand", 20, "Loop");
    AddDeed<battle::GotHitStateEx>("Injury");
    for (const char* const name : {"Talk", "Show", "Eat", "Stunned"}) AddDeed<battle::BlankState>(name);
    // Three marks in a line: "Start" where the guide stands, "Gate" 6 further on and "Well" 12.
    for (const auto& [name, x] : {std::pair("Start", 2.0f), {"Gate", 8.0f}, {"Well", 14.0f}}) {
      world.CreateBlank(name, &stage->GetTransform()).GetTransform().SetPosition({x, 0, 2});
    }
    // Tell makes a callback that adds a word and a blank, so two arrivals read "Gate Well ". Go
    // tells the name of the place unless it gets a callback of its own. Enter awaits nothing,
    // while EnterAndTell does; several tests depend on that difference.
    lua.DoString(R"(
      story = ''
      function Tell(what) return function() story = story .. what .. ' ' end end
      function Go(place, arrived) CharacterHelper.MoveToNPC('Guide', place, arrived or Tell(place)) end
      function Enter(state) CharacterHelper.ChangeStateByName('Guide', state) end
      function EnterAndTell(state)
        CharacterHelper.ChangeStateByNameByCharacter(CharacterHelper.GetPlayerObjByID(1), state, Tell(state))
      end)",
                 "test");
    Open();
    Tick();
  }
  ~Orders() override { navigation::NavMeshManager::DoInit("{}"); }

  // A state that leads to "Idle" after half a second.
  template <class State>
  void AddDeed(const char* name) {
    // The trigger leads back to "Idle" when the state ends, so a deed is over without further
    // orders.
    auto& end = guide.GetSceneObject().AddComponent<battle::StateEndTrigger>();
    end.transitionState = guide.GetStateByName("Idle");
    AddState<State>(guide, name, 10).triggers = {&end};
  }
  void Run(const std::string& script) { lua.DoString(script, "test"); }
  // Reads and empties the story in one go, so the next call returns only what was told in between.
  std::string TakeStory() {
    return lua.DoString("local told = story story = '' return told", "test").at(0).ToText();
  }
  // Status effects allow no change but one to `state`.
  void Bind(const char* state) { guide.fsm()->transitionRules = {{{"*"}, {state}}}; }
  // Removes every rule, not only the one that Bind set.
  void Free() { guide.fsm()->transitionRules.clear(); }
  // Locks the whole room. LockCharacter, which some tests call a freeze, holds the guide alone,
  // and the two may overlap.
  void Lock() { room->LockAllCharactersAI(); }
  void Unlock() { room->UnlockAllCharactersAI(); }
  // Brings the guide back to the start, alive, with full health and without an order, so that
  // cases can run one after another in the same battle. The story is emptied last because the
  // steps before may still add to it. Rules of the state machine and settings are not reset here.
  void Restart() {
    guide.isDead = false;
    guide.curHP(guide.maxHP());
    Run("CharacterHelper.StopMove('Guide')");
    guide.moveAgent()->TeleportSimple(V(2, 0, 2));
    Tick();
    ASSERT_EQ(StateOf(guide), "Idle");
    TakeStory();
  }

  // Remembers a single wall, so TakeWall must follow before the next one is put up.
  void PutWall(int32_t x) { wall = &AddWall(V(x, 0, 2), V(1, 9, 30)); }
  void TakeWall() { world.DestroyNow(wall->GetSceneObject()); }

  Player& guide;
  battle::TransferPlatform& platform;
  engine::Ref<battle::VTColliderProxy> wall;
};

}  // namespace

// Each disturbance interrupts a walk to the gate in its own way. The script must not hear of the
// arrival early, must hear of it once, and the guide must really have walked there.
TEST_F(Orders, AWalkWhoseEndAScriptAwaitsGoesOn) {
  const struct {
    const char* name;
    std::function<void()> disturb;
  } cases[] = {
      {"a lock", [&] { Lock(), Tick(5), Unlock(); }},
      {"two locks in a row", [&] { Lock(), Tick(), Unlock(), Lock(), Tick(5), Unlock(); }},
      {"a lock that allows no state",
       [&] {
         // Empties the list for the length of this lock and puts it back at once, since Restart
         // doesn't touch the settings.
         const auto allowed = std::exchange(settings->characterOptions.allowedStatesOnLock, {});
         Lock(), Tick(5), Unlock();
         settings->characterOptions.allowedStatesOnLock = allowed;
       }},
      {"a lock and a freeze",
       [&] { Lock(), Tick(), guide.LockCharacter(true), Unlock(), Tick(5), guide.LockCharacter(false); }},
      {"a freeze and a lock",
       [&] { guide.LockCharacter(true), Lock(), Tick(5), guide.LockCharacter(false), Tick(), Unlock(); }},
      {"a hit during the lock", [&] { Lock(), Tick(), Enter(guide, "Injury"), Tick(3), Unlock(); }},
      {"a gesture during the lock", [&] { Lock(), Run("Enter('Talk')"), Tick(3), Unlock(); }},
      {"a lock and an effect that roots",
       [&] {
         // The rule comes before the unlocking, so the walk can't resume when the lock ends and
         // must wait until the rule is gone as well.
         Lock();
         Bind("Idle");
         Unlock();
         Tick(5);
         Free();
       }},
      {"a teleport during the lock",
       [&] { Lock(), Tick(), guide.moveAgent()->TeleportSimple(V(3, 0, 3)), Tick(), Unlock(); }},
      {"a hit", [&] { Enter(guide, "Injury"); }},
      {"a stun", [&] { Enter(guide, "Stunned"), Bind("Dead"), Tick(20), Free(); }},
      {"a root", [&] { Enter(guide, "Idle"), Bind("Idle"), Tick(20), Free(); }},
      {"a root during which the fighter's AI strikes, and then hunts",
       [&] {
         // The rule lets only "Show" through. The walk is then displaced twice, by a strike and by
         // a hunt, and still has to come back.
         Enter(guide, "Idle"), Bind("Show"), Tick(), Enter(guide, "Show"), Tick(3), Free();
         Enter(guide, "Run"), Tick();
       }},
      {"a loss of balance",
       [&] { guide.resilience = 1, guide.GetComponent<battle::Damage>()->OnResilienceDamage(2, nullptr); }},
      {"the states of a new weapon", [&] { Enter(guide, "Eat"); }},
      {"a ride", [&] { guide.IsCarried(true), Enter(guide, "RideIdle"), Tick(20), guide.IsCarried(false); }},
      {"a bot that takes over", [&] { guide.EnableAI(true), Tick(), guide.EnableAI(false); }},
      {"a wall", [&] { PutWall(5), Tick(60), TakeWall(); }},
      {"a closed door beside the goal", [&] { PutWall(7), Tick(100), TakeWall(); }},
      {"a hit after which the fighter stands without a state named Idle",
       [&] { guide.fsm()->initialState = guide.GetStateByName("Stand"), Enter(guide, "Stand"); }},
      {"the end of the animation",
       [&] { battle::PlayerMoveToState::Of(guide)->maxAnimLoopTimes = battle::LFloat::FromRaw(2000); }},
  };
  for (const auto& [name, disturb] : cases) {
    // The same order given twice must tell only one arrival.
    for (const char* const order : {"Go('Gate')", "Go('Gate') Go('Gate')"}) {
      // With 0 the disturbance comes before the walk has made a step, with 5 in the middle of it.
      for (const int32_t delay : {0, 5}) {
        Restart();
        Run(order);
        Tick(delay);
        disturb();
        EXPECT_EQ(TakeStory(), "") << name << delay;
        Tick(60);
        EXPECT_EQ(TakeStory(), "Gate ") << name << delay;
        // The story alone could come from a callback that fired without a walk. From x = 2 the
        // guide must have passed 5 on its way to 8.
        EXPECT_GT(At(guide).x, battle::F(5)) << name << delay;
      }
    }
  }
}

TEST_F(Orders, AWalkOrderedDuringARideBeginsAfterwards) {
  Restart();
  guide.IsCarried(true);
  Enter(guide, "RideIdle");
  Run("Go('Gate')");
  Tick(20);
  // The order must not pull the guide out of the ride; it is kept until the guide is no longer
  // carried.
  EXPECT_EQ(StateOf(guide), "RideIdle");
  guide.IsCarried(false);
  Tick(60);
  EXPECT_EQ(TakeStory(), "Gate ");
}

TEST_F(Orders, AWalkEndsBesideWhatStandsOnItsGoal) {
  battle::RegisterBotTypes();
  AddState<battle::PatrolPointStateEx>(guide, "Patrol", 20, "Loop").targetName = "Gate";
  // The wall stands at x = 8, on the gate itself, and stays there. Waiting would never help, so
  // the walk counts as finished beside it, unlike the walk above that waits for a door at 7.
  PutWall(8);
  Run("EnterAndTell('Patrol')");
  Tick(100);
  EXPECT_EQ(TakeStory(), "Patrol ");
}

// The script would wait for ever otherwise.
TEST_F(Orders, AWalkEndsWithItsTarget) {
  for (const bool isHit : {false, true}) {
    Restart();
    engine::SceneObject& coin = world.CreateBlank("Coin", &stage->GetTransform());
    coin.GetTransform().SetPosition({14, 0, 2});
    Run("Go('Coin')");
    Tick(5);
    // After a hit the walk is only waiting to resume when its target vanishes, and it must end in
    // that case too.
    if (isHit) Enter(guide, "Injury");
    world.DestroyNow(coin);
    Tick(20);
    EXPECT_EQ(TakeStory(), "Coin ") << isHit;
    // The coin lay at 14. The guide stops near the start instead of walking on to where it was.
    EXPECT_LT(At(guide).x, battle::F(4));
  }
}

TEST_F(Orders, AWalkEndsAtOnceWithoutARouteToItsGoal) {
  navigation::Floor islands{10, 10};
  // A wall through the whole column 5 cuts the floor in two, with the guide and the well on
  // different sides.
  islands.isWall = [](int32_t x, int32_t) { return x == 5; };
  navigation::NavMeshManager::DoInit(navigation::MakeFloor(islands).ToText());
  const engine::LogCapture log;
  Run("Go('Well')");
  Tick(2);
  // The script is told of the end although the well was not reached; the log carries the reason.
  EXPECT_EQ(TakeStory(), "Well ");
  EXPECT_TRUE(log.Contains("no route for [Guide]"));
}

TEST_F(Orders, OrdersWaitForTheFirstStep) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"Enter('Show')", "Show", ""},
      {"EnterAndTell('Show')", "Show", "Show "},
      {"Go('Gate')", "MoveTo", "Gate "}};
  for (const auto& [order, state, story] : cases) {
    Restart();
    Enter(guide, "Eat");
    // Puts the state machine back to before its first step. An order given now may not change the
    // state at once, only with the next ticks.
    guide.fsm()->InitStated = false;
    Run(order);
    EXPECT_EQ(StateOf(guide), "Eat") << "timers of a state entered while loading draw random numbers";
    Tick(2);
    EXPECT_EQ(StateOf(guide), state);
    Tick(60);
    EXPECT_EQ(TakeStory(), story);
  }
}

TEST_F(Orders, OnlyAwaitedOrdersWaitForTheEndOfAStun) {
  const std::pair<const char*, const char*> cases[] = {
      {"Enter('Show')", ""}, {"EnterAndTell('Show')", "Show "}, {"Go('Gate')", "Gate "}};
  for (const auto& [order, story] : cases) {
    Restart();
    Bind("Idle");
    Run(order);
    Tick(5);
    EXPECT_EQ(StateOf(guide), "Idle");
    Free();
    Tick(2);
    // Without a callback the order is dropped during the stun and the guide stays in "Idle". The
    // expected story is empty just for that order, so its first character being 0 selects this
    // case; for the others the state must have changed.
    EXPECT_EQ(StateOf(guide) == "Idle", story[0] == 0) << order;
    Tick(60);
    EXPECT_EQ(TakeStory(), story);
  }
}

// A fighter who is hit each second would do nothing else.
TEST_F(Orders, ADeedThatAHitBreaksOffIsOver) {
  Restart();
  Run("EnterAndTell('Show')");
  Tick(3);
  Enter(guide, "Injury");
  Tick(20);
  EXPECT_EQ(StateOf(guide), "Idle");
  // The same deed, but not by order of the script. Its end must not set off the callback of the
  // one that was broken off.
  Enter(guide, "Show");
  Tick(20);
  EXPECT_EQ(TakeStory(), "");
  Run("EnterAndTell('Show') EnterAndTell('Show')");
  Tick(20);
  EXPECT_EQ(TakeStory(), "Show Show ") << "several scripts may await the same deed";
}

TEST_F(Orders, ALockedFighterStandsAndObeysAfterwards) {
  // Each row holds the orders given during a lock, the state while it lasts, the state one tick
  // after it, and what the script hears in the end.
  const struct {
    const char* orders;
    const char* during;
    const char* afterwards;
    const char* story;
  } cases[] = {
      {"Go('Gate')", "Idle", "MoveTo", "Gate "},
      {"Enter('Show')", "Idle", "Show", ""},
      {"EnterAndTell('Show')", "Idle", "Show", "Show "},
      {"CharacterHelper.ChangePlayerStateByID(1, 'Show')", "Idle", "Show", ""},
      {"Enter('RideIdle')", "Idle", "RideIdle", ""},
      // States that may begin during a lock.
      {"EnterAndTell('Talk')", "Talk", "Talk", "Talk "},
      // The last of several orders counts.
      {"Go('Gate') EnterAndTell('Show')", "Idle", "Show", "Show "},
      {"EnterAndTell('Show') Go('Gate')", "Idle", "MoveTo", "Gate "},
      {"EnterAndTell('Show') EnterAndTell('Talk')", "Talk", "Talk", "Talk "},
      {"Go('Gate') CharacterHelper.StopMove('Guide')", "Idle", "Idle", ""},
      {"Go('Gate') Enter('Idle')", "Idle", "Idle", ""},
  };
  // The round with a walk comes second because it removes the handler for state changes, which
  // isn't put back.
  for (const bool wasWalking : {false, true}) {
    // The state machine of a player whom a person controls refuses nothing.
    if (wasWalking) guide.fsm()->stateChangeHandler = {};
    for (const auto& [orders, during, afterwards, story] : cases) {
      if (wasWalking && std::string_view(during) == "Talk") continue;  // the walk goes on, as tested above
      Restart();
      // This walk to the well is under way when the lock comes. The expected stories never contain
      // "Well ", so any later order, even one to stand still, must replace it for good.
      if (wasWalking) Run("Go('Well')");
      Tick(5);
      Lock();
      const battle::LVector3 place = At(guide);
      Run(orders);
      Tick(5);
      EXPECT_EQ(StateOf(guide), during) << orders;
      // The place must be exactly the same: a locked guide may gesture but not move.
      EXPECT_EQ(At(guide), place) << orders;
      Unlock();
      Tick();
      EXPECT_EQ(StateOf(guide), afterwards) << orders;
      Tick(100);
      EXPECT_EQ(TakeStory(), story) << orders;
    }
  }
}

TEST_F(Orders, AFighterThatActsWhenTheLockEndsObeysAtOnceUnlessItIsHit) {
  // "Eat" gives way to the waiting order as soon as the lock ends. "Injury" is played to its end
  // first, and the order follows.
  for (const auto& [deed, next] : {std::pair("Eat", "Show"), {"Injury", "Injury"}}) {
    Restart();
    Enter(guide, deed);
    Lock();
    Run("EnterAndTell('Show')");
    Tick(2);
    EXPECT_EQ(StateOf(guide), deed);
    Unlock();
    Tick();
    EXPECT_EQ(StateOf(guide), next);
    Tick(30);
    EXPECT_EQ(TakeStory(), "Show ");
  }
}

// Whenever the lock comes, also between the legs.
TEST_F(Orders, AnEscortInTwoLegsTellsEachEndOnce) {
  // Starts at 0, 3, 6 and so on up to 69, so that some interruptions fall on the first leg, some
  // on the second and some near the change between them.
  for (int32_t start = 0; start < 70; start += 3) {
    for (const bool isFreeze : {false, true}) {
      Restart();
      // The second leg is ordered from within the callback of the first. Ending the first walk
      // must not wipe out the order that its own callback gives.
      Run("Go('Gate', function() Tell('Gate')() Go('Well') end)");
      Tick(start);
      isFreeze ? guide.LockCharacter(true) : Lock();
      Tick(2);
      isFreeze ? guide.LockCharacter(false) : Unlock();
      Tick(100);
      EXPECT_EQ(TakeStory(), "Gate Well ") << start;
    }
  }
}

TEST_F(Orders, WhoeverDiesOrRunsElsewhereDoesNotComeBack) {
  // Both ways unlock the room themselves. Death needs a tick before the guide is revived, so that
  // the battle notices it.
  const std::function<void()> ends[] = {[&] { guide.Kill(true), Tick(), guide.isDead = false, Unlock(); },
                                        [&] { Enter(guide, "Injury"), Unlock(), Enter(guide, "Run"); }};
  for (const auto& end : ends) {
    Restart();
    Run("Go('Gate')");
    Tick(5);
    Lock();
    end();
    Tick();
    // "Idle" is where a suspended walk would resume. Nothing may follow from it here, neither a
    // step nor a word.
    Enter(guide, "Idle");
    Tick(60);
    EXPECT_EQ(StateOf(guide), "Idle");
    EXPECT_EQ(TakeStory(), "");
  }
}

// A hit may throw the dead before they lie down.
TEST_F(Orders, TheDeadDoNotWalk) {
  Restart();
  Enter(guide, "Injury");
  // Only the flag is set, without Kill, so the guide is dead while still in "Injury".
  guide.isDead = true;
  Run("Go('Gate')");
  Tick(20);
  EXPECT_EQ(At(guide), V(2, 0, 2));
  guide.isDead = false;
  // The order was not put off but dropped: after the revival the guide doesn't set out either.
  Tick(60);
  EXPECT_EQ(TakeStory(), "");
}

TEST_F(Orders, OtherWalkersStayInIdleAfterALock) {
  // Entered directly and not by a script's order, so there is nothing to resume after the lock.
  Enter(guide, "Run");
  Tick();
  Lock();
  Tick();
  Unlock();
  Tick(5);
  EXPECT_EQ(StateOf(guide), "Idle");
}

TEST_F(Orders, AnOrderWaitsForTheEndOfARootToo) {
  for (const char* const order : {"EnterAndTell('Show')", "Go('Gate', Tell('Show'))"}) {
    Restart();
    Lock();
    Run(order);
    // The root begins before the lock ends, so the order passes from one hindrance to the next
    // without a tick in which it could start.
    Bind("Idle");
    Unlock();
    Tick(5);
    Free();
    // No tick has passed since Free, so the guide must still be standing.
    EXPECT_EQ(StateOf(guide), "Idle");
    Tick(60);
    EXPECT_EQ(TakeStory(), "Show ");
  }
}

TEST_F(Orders, AHitDoesNotBringBackAWalkThatALaterOrderReplaces) {
  Restart();
  Run("Go('Gate')");
  Tick(5);
  guide.fsm()->transitionRules = {{{"*"}, {"Injury", "Show"}}};  // the guide can't enter "Idle"
  Lock();
  // Takes the place of the walk. The hit that follows then interrupts a guide whose walk is
  // already void, so only "Show " is told.
  Run("EnterAndTell('Show')");
  Enter(guide, "Injury");
  Free();
  Unlock();
  Tick(100);
  EXPECT_EQ(TakeStory(), "Show ");
}

TEST_F(Orders, AWalkToAnObjectBesideTheFighterEndsEarlierWalks) {
  for (const bool isLocked : {false, true}) {
    Restart();
    if (isLocked) Lock();
    Run("Go('Gate')");
    Tick(5);
    // The guide is still close to the start, so this walk ends within the call, without a tick and
    // even under a lock. The earlier walk to the gate is cancelled silently: its word never
    // appears.
    Run("Go('Start')");
    EXPECT_EQ(TakeStory(), "Start ");
    if (isLocked) Unlock();
    Tick(60);
    EXPECT_EQ(TakeStory(), "");
    EXPECT_LT(At(guide).x, battle::F(4));
  }
}

// The walk may have led to the platform.
TEST_F(Orders, ATransferEndsAWalk) {
  for (const bool isLocked : {false, true}) {
    Restart();
    Run("Go('Gate')");
    Tick(5);
    if (isLocked) Lock();
    // The transfer ends the walk and tells the script so, although the guide now stands at the
    // platform and not at the gate.
    platform.OnActive(true, {});
    if (isLocked) Unlock();
    Tick(60);
    EXPECT_EQ(At(guide), V(14, 0, 14));
    EXPECT_EQ(TakeStory(), "Gate ");
    // Orders that the script gives then count.
    Restart();
    // The callback runs because of the transfer and orders the next walk, which must survive it
    // and start from the platform.
    Run("Go('Gate', function() Go('Well') end)");
    Tick(5);
    platform.OnActive(true, {});
    Tick(100);
    EXPECT_EQ(TakeStory(), "Well ");
    // Orders given during the transfer count.
    Restart();
    // Here the order comes from the callback handed to the platform, so the transfer must not
    // cancel it as it does an earlier walk.
    platform.OnActive(true, [&] { Run("Go('Gate')"); });
    Tick(100);
    EXPECT_EQ(TakeStory(), "Gate ");
  }
}

}  // namespace script_bridge
