// Random matches in which scripts send fighters to places and give them other orders, while hits, status
// effects, locks, rides and more disturb them. Everybody must arrive, and scripts must hear of it once. Two
// devices, of which one draws, play each match and must end alike. With ORDERS=500 in the environment the
// test plays that many matches, with ORDERS=13-13 only the 13th.
#include <gmock/gmock.h>

#include "battle/actors/WeaponManager.h"
#include "battle/actors/states/MoveToState.h"
#include "battle/bots/AIStates.h"
#include "battle/combat/Damage.h"
#include "battle/combat/states/HitBaseState.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/effects/ControlLogics.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/stage/TransferPlatform.h"
#include "core/TimeInfoManager.h"
#include "digest/Brawl.h"
#include "engine/base/Scoped.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/animation/CutscenePlayer.h"
#include "math/LMathExtension.h"
#include "navigation/RecastGraphLoader.h"
#include "script_bridge/characters/CharacterHelper.h"
#include "tests/app/OrderBook.h"
#include "tests/app/TwoDevices.h"
#include "tests/digest/MoreEffects.h"
#include "tests/digest/Ride.h"
#include "tests/navigation/Meshes.h"
#include "tests/support/Seeds.h"
#include "view/BattleView.h"
#include "view/Types.h"

namespace battle {
namespace {

using engine::Format;
using engine::SceneObject;
using engine::Transform;

// A Match sets up a room, feeds it network frames and, by a timer of the simulation, hands out
// random orders and troubles until tick 200. Orders reach the fighters through Lua, whose
// callbacks bring the order's number back to Hear(), and the OrderBook compares what was ordered,
// begun and heard. Then the room is calmed and runs on until no order is lost or the time is up.
// What must be equal on both devices is drawn from `events_`, what may differ from `own_`. At the
// end the courses of both matches are compared.
constexpr int32_t kPlayers = 3;
constexpr int32_t kWolves = 2;
constexpr int32_t kTroubleTicks = 200;
constexpr int32_t kQuietTicks = 1000;  // enough for every way, also around others who stand in it
constexpr int64_t kTickUnits = 500;    // of timers
constexpr const char* kPlaces[] = {"Well", "Gate", "Mill", "Oak"};
constexpr const char* kEffects[] = {"Stun", "Root", "Silence", "Freeze", "Ice"};

constexpr Command kWalk{"MoveTo", true, true};
// Four of the eleven entries are walks to a random place, so these come up most often. The book
// keeps references to the entries, which therefore have to outlive it.
constexpr Command kCommands[] = {kWalk,
                                 kWalk,
                                 kWalk,
                                 kWalk,
                                 {"Patrol", true, true},
                                 {"Show", false, true},
                                 {"Talk", false, true},
                                 {"Show", false, false},
                                 {"Talk", false, false},
                                 {"Whirlwind", false, false},
                                 {"Idle", false, false}};

// The chunk returns a function, so that each match can pass in its own `hear`; calling it defines
// the two globals anew. The callbacks carry the number with them and so can tell which order has
// ended.
constexpr const char* kScripts = R"(
  return function(hear)
    function MoveTo(name, place, number)
      CharacterHelper.MoveToNPC(name, place, function() hear(number) end)
    end
    function EnterAndHear(character, state, number)
      CharacterHelper.ChangeStateByNameByCharacter(character, state, function() hear(number) end)
    end
  end)";

class Match final {
 public:
  Match(int32_t seed, bool draws)
      : draws_(draws),
        seed_(static_cast<uint32_t>(seed)),
        events_(seed_),
        own_(2 * seed_ + (draws ? 1 : 0)),
        clock_(1'700'000'000'000),
        replace_(clock_) {
    engine::Registry::Add<script_bridge::CharacterHelper>();
    RegisterViewTypes();
    AddStates();
    AddEffects();
    film_.length = 0.5f;
    if (draws_) BattleView::Install();
    battleValues = {};
    // The devices play as different players of one match, so anything in the simulation that
    // depends on who is looking shows up as a difference between the courses.
    battleValues.selfPlayerID = draws_ ? 1 : 2;
    battleValues.connectReplicationRoomForDebug = true;
    LockstepManager::Instance->SetReplicator(connection_);
    const engine::Value hear =
        engine::Value::Of(engine::Delegate<void(int32_t)>([this](int32_t number) { Hear(number); }));
    const engine::Value begin = engine::LuaState::current->DoString(kScripts, "orders").at(0);
    begin.To<engine::ScriptFunction>().CallOne({&hear, 1});
  }
  ~Match() {
    if (draws_) BattleView::Uninstall();
    battleValues = {};
  }

  // Returns the state after each tick.
  std::vector<std::string> Play(SharedFrames& frames) {
    using core::Callback;
    using core::Messenger;
    const Callback<Player*> onInit(this, &Match::OnPlayerInit);
    const Callback<FightableCharacter*, FightableCharacter*, int32_t> onDamaged(this, &Match::OnDamaged);
    // Listening starts before Begin(), as players are initialized while it loads. The callbacks
    // for states further down need the fighters that it creates and so come after it.
    Messenger::AddListener(MessengerEvents::ON_PLAYER_INIT, onInit);
    Messenger::AddListener(MessengerEvents::ON_CHARACTER_DAMAGED, onDamaged);
    brawl_.Begin(seed_, kPlayers, kWolves, [this](Transform& stage) { Furnish(stage); });
    for (const auto& fighter : Room::current->GetFightableCharacters()) {
      // The lambda refers to the fighter itself and not to the loop variable, which is gone by the
      // time states change.
      fighter->fsm()->onStateChanged.Add([this, &fighter = *fighter](BaseState* state, BaseState* previous) {
        book_.OnState(fighter, state, previous, isArming_);
      });
    }
    for (const auto& player : RefList<Player>(Room::current->GetRealPlayers())) {
      if (events_.Pick(2) == 0) Give(*player, "at the start");
    }
    const int64_t timer = core::TimeInfoManager::StartLTimer(0, kTickUnits, [this] { Meddle(); });
    if (draws_) Show(0.3f);  // the others are still loading
    std::vector<std::string> course;
    const engine::Delegate<void(int32_t)> onTick = [&](int32_t) {
      // The order matters: deaths close their orders first, and the number goes up last, so that
      // what is noted during a tick carries its number. `heard_` keeps growing and is part of each
      // entry, so a callback that comes a tick later on one device makes the courses differ.
      book_.NoteDeaths();
      course.push_back(brawl_.Dump() + heard_);
      ++book_.tick;
    };
    LockstepManager::onTick.Add(onTick);
    const auto isOver = [&] {
      // Ends after tick 200 as soon as no order counts as lost, and at the latest after tick 1200,
      // when those still open are blamed.
      return book_.tick > kTroubleTicks + kQuietTicks || (book_.tick > kTroubleTicks && !book_.HasLost());
    };
    for (int32_t frame = 0; !isOver(); ++frame) {
      frames.Send(*connection_, frame);
      Show(0.05f);
    }
    // Has to come before End(), as the text of a fault reads the fighters' states and their
    // distances in the current room.
    book_.BlameLost();
    core::TimeInfoManager::StopLTimer(timer);
    LockstepManager::onTick.Remove(onTick);
    Messenger::RemoveListener(MessengerEvents::ON_PLAYER_INIT, onInit);
    Messenger::RemoveListener(MessengerEvents::ON_CHARACTER_DAMAGED, onDamaged);
    brawl_.End();
    return course;
  }

  const std::vector<std::string>& GetFaults() const { return book_.faults; }

 private:
  // ---- Content

  // A state of half a second or more that leads back to "Idle".
  template <class State>
  static State& AddState(SceneObject& fighter, const char* name, const char* clip, LFloat speed = {}) {
    auto& machine = *fighter.GetComponent<AIBehaviors>();
    SceneObject& states = fighter.GetTransform().Find("States")->GetSceneObject();
    auto& animation = states.AddComponent<AIAnimationState>();
    animation.name = clip;
    animation.length = kTick * 16;
    auto& end = states.AddComponent<StateEndTrigger>();
    end.transitionState = machine.GetStateByName("Idle");
    auto& state = states.AddComponent<State>();
    state.name = name;
    state.movementSpeed = speed;
    state.animationStates = {&animation};
    state.triggers = {&end};
    machine.states.emplace_back(&state);
    return state;
  }
  void AddStates() {
    constexpr LFloat kSpeed(4);
    for (const auto& [name, loop] : {std::pair("Hero", "Walk"), {"Wolf", "Stand"}}) {
      SceneObject& fighter = brawl_.GetContent().Template(name);
      // Patrols have this one goal, which is why Give() draws no place for them and records the
      // first.
      AddState<PatrolPointStateEx>(fighter, "Patrol", loop, kSpeed).targetName = kPlaces[0];
      AddState<CharacterBaseState>(fighter, "Show", "Flinch");
      AddState<CharacterBaseState>(fighter, "Talk", "Flinch");
      AddState<HitBaseState>(fighter, "Thrown", "Flinch");
    }
    // Wolves don't get this state, so Give() drops a "MoveTo" that is drawn for one of them.
    AddState<PlayerMoveToState>(brawl_.GetContent().Template("Hero"), kWalk.state, "Walk", kSpeed);
    // Sets the two gestures apart, as "Show" isn't added to the states allowed during a lock.
    GameGlobalSettings::Instance->characterOptions.allowedStatesOnLock.push_back("Talk");
  }
  static void AddEffects() {
    digest::MoreEffects effects;
    effects.Add<FreezeLogic>("Freeze", 2);
    effects.Add<FreezeLogic>("Ice", 2).transitionRules = {{{"Idle"}, {"Idle"}}};
    // `allowed` is a copy, filled up with the states that both effects permit. The rest is split
    // between them: "Root" permits "Whirlwind" and "Bite" but neither kind of walk, "Silence"
    // permits the walks but not those two.
    const auto bind = [&](const char* name, std::vector<std::string> allowed) {
      for (const char* const state : {"Idle", "Show", "Talk", "Injury", "Thrown", "Dead"}) {
        allowed.emplace_back(state);
      }
      auto& logic = effects.Add<StunLogic>(name, 2);
      logic.stunState = "Idle";
      logic.transitionRules = {{{"*"}, allowed}};
    };
    bind("Root", {"Whirlwind", "Bite"});
    bind("Silence", {"Run", "Hunt", "MoveTo", "Patrol"});
  }

  void Furnish(Transform& stage) {
    auto& world = engine::Service<engine::World>();
    SceneObject& room = Room::current->GetSceneObject();
    // Clears away what could stand in a walker's way, since the plain floor set as the navigation
    // mesh below knows nothing of it.
    for (const auto* const body : room.GetComponentsInChildren<VTColliderProxy>()) {
      if (body->GetSceneObject().GetName() != "Floor") world.Destroy(body->GetSceneObject());
    }
    const auto place = [&](const char* name, Transform& parent) -> SceneObject& {
      SceneObject& object = world.CreateObject(name, &parent);
      object.GetTransform().SetPosition(events_.Place());
      return object;
    };
    for (const char* const name : kPlaces) {
      Transform& goal = place(name, stage).GetTransform();
      // 0, 3 or 6 m up. GetWayLeft() leaves the height out, so a walk to a raised goal is measured
      // along the ground.
      const float height = 3.0f * static_cast<float>(events_.Pick(3));
      goal.SetPosition(goal.GetPosition() + engine::Vector3{0, height, 0});
    }
    platform_ = &place("Platform", stage).AddComponent<TransferPlatform>();
    for (int32_t i = 0; i < kPlayers; ++i) place("Landing", platform_->GetTransform());
    place("CutsceneRoot", stage).AddComponent<engine::CutscenePlayer>().clip = &film_;
    room.GetComponentInChildren<navigation::RecastGraphLoader>()->recastNavMesh2 = &floor_;
  }
  // 40 m wide, around the middle.
  static std::string MakeFloor() {
    navigation::Mesh floor = navigation::MakeFloor({20, 20});
    // Shifts the mesh by half its width on both axes, which puts its middle at the origin.
    for (auto& vertex : floor.vertices) vertex[0] -= 200000, vertex[2] -= 200000;
    return floor.ToText();
  }

  // ---- Orders

  void Give(FightableCharacter& fighter, const char* how) {
    // A rider is missing from the room during a ride and gets no orders then.
    if (fighter.isDead || !Room::current->HasCharacter(fighter)) return;
    const Command& command = events_.Of(kCommands);
    const std::string_view state = command.state;
    if (!fighter.GetStateByName(state)) return;
    const char* const place = state == kWalk.state ? events_.Of(kPlaces) : kPlaces[0];
    // Only a lock and the first step delay orders that no script awaits.
    const bool mayWait = fighter.IsHeldIdle() || !fighter.fsm()->InitStated;
    // Recorded before any script runs: the call may change the state or call back at once, and
    // OnState() and Hear() then look for the order in the book. `mayWait` is read even earlier,
    // because the call can change what it depends on.
    GivenOrder& order = book_.Add(fighter, command, place, how);
    SceneObject& object = fighter.GetSceneObject();
    if (state == "Idle") return Run("CharacterHelper.StopMove('{0}')", object.GetName());
    if (state == kWalk.state) return Run("MoveTo('{0}', '{1}', {2})", object.GetName(), place, order.number);
    const engine::Value arguments[] = {engine::Value::Of(&object), engine::Value::Of(std::string(state)),
                                       engine::Value::Of(static_cast<double>(order.number))};
    auto& scripts = *engine::LuaState::current;
    if (command.isAwaited) return void(scripts.FindFunction("EnterAndHear")(arguments));
    // An order that no script awaits may be refused, so it must not count as lost. If the call
    // hasn't begun it and there was no cause for delay, it is over, and a later beginning is
    // blamed.
    order.fate = GivenOrder::Fate::Maybe;
    scripts.FindFunction("CharacterHelper.ChangeStateByNameByCharacter")(std::span(arguments).first(2));
    if (order.begun == 0 && !mayWait) order.fate = GivenOrder::Fate::Over;  // refused for good
  }
  template <class... A>
  static void Run(const char* script, const A&... arguments) {
    engine::LuaState::current->DoString(Format(script, arguments...), "orders");
  }

  void Hear(int32_t number) {
    heard_ += Format("{0} ", number);
    GivenOrder& order = book_.Get(number);
    // Closes the order before Give() may add another, which would otherwise find it still open and
    // mark it as replaced.
    book_.Hear(order);
    if (book_.tick < kTroubleTicks && events_.Pick(3) == 0) Give(*order.who, "on hearing");
  }

  // Called while loading, when each device draws other random numbers.
  void OnPlayerInit(Player* player) {
    // Uses up 0 to 3 of the game's own random numbers, a count drawn separately on each device.
    // The course of the match must not depend on it. The order below is drawn from `events_` and
    // so is the same on both.
    for (int32_t i = own_.Pick(4); i > 0; --i) UtilEx::RandomValue();
    if (player->playerID() == 2) Give(*Room::current->GetPlayer(1), "while loading");
  }
  void OnDamaged(FightableCharacter*, FightableCharacter* victim, int32_t) {
    if (book_.tick < kTroubleTicks && events_.Pick(3) == 0) Give(*victim, "when hit");
  }

  // ---- Troubles

  // Runs frames for so many seconds.
  void Show(float seconds) {
    // The drawing device cuts the time into 1 to 4 frames: 0.05 s in 2 parts makes 25 ms on the
    // clock and 0.025 s for the world, twice. The match must end alike however many frames are
    // shown.
    const int32_t count = draws_ ? 1 + own_.Pick(4) : 1;
    for (int32_t i = 0; i < count; ++i) {
      clock_.Advance(std::chrono::milliseconds(static_cast<int32_t>(seconds * 1000) / count));
      engine::Service<engine::World>().Frame(seconds / static_cast<float>(count));
      if (!draws_) continue;
      BattleView::UpdateEffects();
      BattleView::UpdateCamera(false);
    }
  }

  // Does what scripts and the server do at the beginning of a tick.
  void Meddle() {
    // Comes before the return below, which from this tick on keeps out new troubles, so that
    // nothing is switched on again after the calm.
    if (book_.tick == kTroubleTicks) Calm();
    if (book_.tick >= kTroubleTicks) return;
    // The loop below adds health, so the mount is looked at first.
    if (ride_ && ride_.mount->curHP() <= 0) ToggleRide(*ride_.mount);
    for (const auto& player : RefList<Player>(Room::current->GetRealPlayers())) {
      player->ChangeHP(player->maxHP(), nullptr, ChangeStatus::None);
      if (player->isDead && events_.Pick(20) == 0) Room::current->RelivePlayer(player->playerID());
    }
    // A trouble may be the end of the fighter, so this reference can become empty and is tested
    // before the last order.
    const engine::LifeRef<FightableCharacter> fighter = events_.Of(Room::current->GetFightableCharacters());
    if (events_.Pick(10) == 0) Give(*fighter, "by a timer");
    if (events_.Pick(5) == 0) Trouble(*fighter);
    if (fighter && events_.Pick(20) == 0) Give(*fighter, "after that");
  }
  void Calm() {
    if (ride_) ToggleRide(*ride_.mount);
    if (isLocked_) ToggleLock();
    if (isPaused_) TogglePause();
    // Puts all fighters on one side, so that fights don't keep the walkers from arriving during
    // the quiet ticks.
    for (const auto& fighter : Room::current->GetFightableCharacters()) fighter->faction(1);
  }

  void Trouble(FightableCharacter& victim) {
    auto* const player = engine::As<Player>(&victim);
    const auto enter = [&](const char* state) {
      // Noted first, so that a fault found during the change of state already lists its cause.
      book_.Note(&victim, state);
      victim.GetComponent<Damage>()->TransitToState(state);
    };
    // Wolves draw from 0 to 9, players from 0 to 16. The cases from 10 on may therefore use
    // `player` without a test, and a new case for everybody has to be numbered below them.
    switch (events_.Pick(player ? 17 : 10)) {
      case 0:
      case 1:
        return enter("Injury");
      case 2:
        return enter("Thrown");
      case 3:
      case 4: {
        const char* const effect = events_.Of(kEffects);
        book_.Note(&victim, effect);
        return void(victim.AddStatusEffect(effect, nullptr));
      }
      case 5:
        book_.Note(&victim, "loss of balance");
        // Fighters without resilience get 10 of it, so that the damage of 20 is more than they
        // have.
        if (victim.maxResilience == 0) victim.resilience = victim.maxResilience = 10;
        return void(victim.GetComponent<Damage>()->OnResilienceDamage(20, nullptr));
      case 6:
        return ToggleLock();
      case 7:
        return TogglePause();
      case 8:
        book_.Note(nullptr, "cutscene");
        return Room::current->PlayCutscene();
      case 9:
        // A mount that died here would not return.
        if ((player && ride_) || events_.Pick(2) == 0) return;
        book_.Note(&victim, "death");
        return victim.Kill(false);
      case 10:
      case 11:
        return Arm(*player);
      case 12:
      case 13:
        return ToggleRide(*player);
      case 14:
        hasAI_ = !hasAI_;
        book_.Note(player, hasAI_ ? "AI on" : "AI off");
        return player->EnableAI(hasAI_);
      case 15:
        return Transfer();
      default:
        book_.Note(player, "teleport");
        // Set before the move, so that an arrival heard of during it isn't measured against the
        // goal that the fighter has just been taken away from.
        book_.lastJump = book_.tick;
        return player->SetPositionSafe(Lockstep::Math::LMathExtension::ToLVector3(events_.Place()));
    }
  }

  void ToggleLock() {
    isLocked_ = !isLocked_;
    book_.Note(nullptr, isLocked_ ? "lock" : "unlock");
    isLocked_ ? Room::current->LockAllCharactersAI() : Room::current->UnlockAllCharactersAI();
  }
  void TogglePause() {
    isPaused_ = !isPaused_;
    book_.Note(nullptr, isPaused_ ? "pause" : "resume");
    isPaused_ ? Room::current->Pause() : Room::current->Resume();
  }

  void Arm(Player& player) {
    const engine::Scoped arming(isArming_, true);
    // A new weapon can make the current deed begin a second time. The allowance goes up before the
    // change because OnState() counts during it. While `isArming_` is set, leaving a state doesn't
    // mark the deed as broken off.
    book_.ForEach([&](GivenOrder& order) { order.mayBegin += order.who == &player ? 1 : 0; });
    const int32_t id = player.playerID();
    const int32_t kind = events_.Pick(3);
    book_.Note(&player, kind == 0 ? "other weapon" : kind == 1 ? "no weapon" : "new weapon");
    if (kind == 0) return WeaponManager::ChangeWeapon(id);
    if (kind == 1) return WeaponManager::ClearPlayerWeapons(id);
    WeaponManager::PickWeapon(id, 1 + events_.Pick(2), 900, {});
    for (const int32_t slot : {0, 1}) WeaponManager::InitWeaponSkills(id, slot);
  }

  // Deeds may begin again, as a ride changes the weapons.
  void ToggleRide(Player& mount) {
    // The room doesn't know a rider during the ride.
    Player* const rider = Room::current->GetPlayer(1 + mount.playerID() % kPlayers);
    // Of the three players, 1 picks 2, 2 picks 3 and 3 picks 1. The conditions hold for the start
    // alone: a running ride is ended whoever was drawn, and `rider` may be null then.
    if (!ride_ && (mount.isDead || !rider || rider->isDead)) return;
    book_.Note(nullptr, ride_ ? "end of a ride" : "ride");
    book_.ForEach([](GivenOrder& order) {
      ++order.mayBegin;
      // The change may cut a deed short for good, so its end is no longer demanded. A walk stays
      // due and has to be finished after the ride.
      if (!order.command.isWalk && order.fate == GivenOrder::Fate::Due) order.fate = GivenOrder::Fate::Maybe;
    });
    if (ride_) return ride_.End();
    ride_ = digest::Ride(mount, *rider);
  }

  // Ends the players' walks, of which scripts hear: nobody walks back.
  void Transfer() {
    book_.Note(nullptr, "transfer");
    // The callback marks the tick in which it is called, which need not be the tick of this call.
    platform_->OnActive(true, [this] { book_.lastJump = book_.tick; });
  }

  const bool draws_;
  // Members are initialized in the order of their declaration: `draws_` and `seed_` come first
  // because the generators are built from them, and `clock_` comes before `replace_`, which puts
  // it in place of the clock service.
  const uint32_t seed_;
  Chance events_;  // in ticks
  // Seed 13 gives 26 or 27 here, depending on the device, while `events_` gets 13 on both.
  Chance own_;     // on this device alone
  engine::SteppedClock clock_;
  const engine::ServiceStandIn<engine::Clock> replace_;
  engine::AnimationClip film_;
  engine::TextAsset floor_{"Floor", MakeFloor()};
  digest::Brawl brawl_;
  std::shared_ptr<TestConnection> connection_ = std::make_shared<TestConnection>();
  engine::Ref<TransferPlatform> platform_;

  OrderBook book_;
  std::string heard_;  // numbers of orders
  digest::Ride ride_;
  bool isLocked_ = false, isPaused_ = false, hasAI_ = false;
  bool isArming_ = false;  // a player is getting a weapon
};

}  // namespace

TEST(RandomOrders, WhoeverIsSentSomewhereArrivesAndScriptsHearOfItOnce) {
  ForEachSeed("ORDERS", 20, [](int32_t seed) {
    engine::LogCapture log;
    // One object for both plays, which ties the two devices to the same frames.
    SharedFrames frames;
    const auto play = [&](bool draws) {
      // The match is destroyed when `play` returns, before the other device begins, as both set
      // the same global values.
      const auto match = std::make_unique<Match>(seed, draws);
      const std::vector<std::string> course = match->Play(frames);
      for (const std::string& fault : match->GetFaults()) ADD_FAILURE() << "match " << seed << ": " << fault;
      return course;
    };
    // Either device may be the one whose changes arrive first.
    const bool leads = seed % 2 == 0;
    // An even seed starts with the drawing device, an odd one with the other. The courses include
    // the numbers of the orders heard of, so the comparison also covers the callbacks.
    const std::vector<std::string> course = play(leads);
    EXPECT_EQ(Compare(course, play(!leads)), "") << "match " << seed;
  });
}

}  // namespace battle
