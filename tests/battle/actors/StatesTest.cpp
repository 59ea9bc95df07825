/*
 * Plays actor states tick by tick in a small arena and checks where they lead their fighters. The
 * fixture puts a player and a monster of different factions on a floor mesh and gives both an idle
 * state. A test adds the state it examines, sets its fields, enters it by name and ticks, then
 * reads positions, movement flags, `isFinished` or the name of the current state. Expected values
 * are counted in ticks of 0.05 seconds, so that a speed of 4 makes 0.2 units a tick.
 */
#include "battle/actors/Types.h"
#include "battle/actors/states/MoveToState.h"
#include "battle/actors/states/PlayerStates.h"
#include "battle/actors/states/RunState.h"
#include "battle/actors/states/SatelliteState.h"
#include "battle/actors/states/SplitState.h"
#include "battle/actors/states/StorageState.h"
#include "battle/actors/states/TeleportState.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/Weapon.h"
#include "navigation/NavMeshManager.h"
#include "tests/battle/Arena.h"
#include "tests/navigation/Meshes.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ActorStates : public Arena {
 protected:
  // The floor spans 0 to 8 on both axes. The two fighters start about 2.83 units apart, the player
  // in faction 1 and the monster in faction 2, and the tests' distances and tick counts build on
  // these places.
  ActorStates() {
    RegisterActorTypes();
    // Four by four squares of two units, from the origin on.
    navigation::NavMeshManager::DoInit(navigation::MakeFloor({4, 4}).ToText());
    player = &AddPlayer("Player", V(1, 0, 1), 1);
    monster = &AddFighter<VTMoveAgentAI>("Monster", V(3, 0, 3), 2);
    AddState<ArenaIdle>(*player, "Idle", 20, "Loop");
    AddState<ArenaIdle>(*monster, "Idle", 20, "Loop");
    Tick();
  }
  InputManager& Input() { return player->GetInputManager(); }
  static double Distance(const FightableCharacter& a, const LVector3& b) {
    return Real((At(a) - b).magnitude());
  }

  // With an animation for each direction.
  SatelliteState& AddHop() {
    // The state is created with the forward clip alone. The other three are appended as further
    // animation states, one second long each, so that the hop has a clip to choose for each way it
    // can go.
    auto& hop = AddState<SatelliteState>(*monster, "Hop", 20, "LoopFront", LFloat(4));
    for (const char* const clip : {"LoopBack", "LoopLeft", "LoopRight"}) {
      auto& animation = monster->GetSceneObject().AddComponent<AIAnimationState>();
      animation.name = clip;
      animation.length = LFloat::one;
      hop.animationStates.emplace_back(&animation);
    }
    return hop;
  }
  // Returns a reference to the receiver's own string, so a test can fetch it once and read the
  // current clip after each later entry.
  const std::string& GetShownClip() const { return monster->GetComponent<ArenaReceiver>()->shown; }

  engine::Ref<Player> player;
  engine::Ref<ArenaFighter> monster;
};

// An object to interact with that accepts everybody and doesn't complete a use by itself. It
// stores the completion callbacks, so the test decides when, and in which order, the uses end.
class Chest final : public engine::Component, public Interactive {
 public:
  static void Describe(engine::TypeBuilder<Chest>& type) { type.Name("Test.Chest").Base<Component>(); }
  bool available() const override { return true; }
  bool IsReadyToInteract(Player&) const override { return true; }
  void Interact(Player&, std::function<void()> completed) override {
    callbacks.push_back(std::move(completed));
  }
  std::string ClassName() const override { return "Chest"; }
  // One entry for each call of `Interact`, oldest first. Nothing removes them, so an outdated
  // callback can still be called.
  std::vector<std::function<void()>> callbacks;
};

}  // namespace

TEST_F(ActorStates, TheStickMovesARunner) {
  AddState<RunState>(*player, "Run", 20, "Loop");
  // The key is held and the stick points along x from here on. The first five ticks pass in "Idle"
  // and must leave the player at x = 1, as only the run state turns this input into movement. Five
  // ticks of running then add one unit.
  Input().SetBattleKey(BattleKeyType::Move, BattleKeyState::KeyDown);
  Input().SetRawMoveDir(V(1, 0, 0));
  Tick(5);
  EXPECT_EQ(Real(At(*player).x), 1);
  Enter(*player, "Run");
  Tick(5);
  EXPECT_NEAR(Real(At(*player).x), 2, 0.01);
  Enter(*player, "Idle");
  Tick(5);
  EXPECT_NEAR(Real(At(*player).x), 2, 0.01);

  engine::LogCapture log;
  // The monster is no `Player`, so the state has no stick to read. It has to report that on entry
  // and finish by the next tick instead of running on without input.
  auto& wrong = AddState<RunState>(*monster, "Run", 20);
  Enter(*monster, "Run");
  EXPECT_TRUE(log.Contains("Player is needed for RunState of object Monster"));
  Tick();
  EXPECT_TRUE(wrong.isFinished);
}

TEST_F(ActorStates, AFrogMovesInItsLeapsOnly) {
  // The clip has 10 frames, and the windows are counted anew in each pass. The start frame belongs
  // to a window and the end frame doesn't: moving from 4 to 10 gives ticks 4 to 9, turning from 1
  // to 3 gives ticks 1 and 2. Each character of the strings below stands for one tick, so the
  // pattern repeats after ten characters.
  auto& frog = AddState<RunStateFrog>(*player, "Run", 10, "Loop");
  frog.durationMove = true;
  frog.moveStartFrame = 4;
  frog.moveEndFrame = 10;
  frog.durationRotates = {{1, 3}};
  Enter(*player, "Run");
  std::string moves;
  std::string turns;
  for (int32_t i = 0; i < 24; ++i) {
    Tick();
    moves += player->movable ? '1' : '0';
    turns += player->rotable ? '1' : '0';
  }
  EXPECT_EQ(moves, "000111111000011111100001");
  EXPECT_EQ(turns, "110000000011000000001100");
  // Leaving the state has to take back both flags at once, without a tick, or the next state would
  // inherit an open window.
  Enter(*player, "Idle");
  EXPECT_FALSE(player->movable || player->rotable);
}

TEST_F(ActorStates, WalksToATargetAndTellsOnce) {
  auto& state = AddState<PlayerMoveToState>(*monster, "MoveTo", 20, "Loop", LFloat(4));
  ASSERT_EQ(PlayerMoveToState::Of(*monster), &state);
  int32_t arrivals = 0;
  // The callback counts, so a second report of the same arrival would show. Three ticks cover 0.6
  // of the 2.83 units, too little to arrive; the next twenty are more than enough to come within
  // about 1.35.
  state.Setup(monster->GetTransform(), player->GetTransform(), [&] { ++arrivals; });
  Enter(*monster, "MoveTo");
  EXPECT_EQ(state.initParam.GetInt(), player->networkID());
  Tick(3);
  EXPECT_EQ(arrivals, 0);
  Tick(20);
  EXPECT_EQ(arrivals, 1);
  EXPECT_TRUE(state.isFinished);
  EXPECT_NEAR(Distance(*monster, At(*player)), 1.35, 0.15);
  // A finished walk must not creep on, although the monster remains in the state.
  const LVector3 end = At(*monster);
  Tick(5);
  EXPECT_EQ(At(*monster), end);
}

// Each device hides and shows its scenery as it likes.
TEST_F(ActorStates, OnlyASimulatedTargetEndsAWalkByBeingSwitchedOff) {
  auto& state = AddState<PlayerMoveToState>(*monster, "MoveTo", 20, "Loop", LFloat(4));
  engine::SceneObject& well = world.CreateObject("Well");
  // Far beyond the floor, so that the walk can't end by arrival within these three ticks. Whether
  // it is finished then depends on the switching off alone.
  well.GetTransform().SetPosition({30, 0, 0});
  for (engine::SceneObject* const target : {&well, &player->GetSceneObject()}) {
    state.Setup(monster->GetTransform(), target->GetTransform(), {});
    Enter(*monster, "MoveTo");
    Tick();
    target->SetActive(false);
    Tick(2);
    EXPECT_EQ(state.isFinished, target != &well) << target->GetName();
  }
}

TEST_F(ActorStates, PatrolsAboutACentre) {
  auto& patrol = AddState<PatrolStateEx>(*monster, "Patrol", 20, "Loop", LFloat(4));
  patrol.patrolRadiusMin = F(1.5);
  for (int32_t i = 0; i < 5; ++i) {
    // Counts the random draws, because an additional one would shift all later results of the same
    // sequence. A successful entry takes three.
    const int32_t draws = UtilEx::rndCalls;
    Enter(*monster, "Patrol");
    EXPECT_EQ(UtilEx::rndCalls, draws + 3);
    Tick(60);
    EXPECT_TRUE(patrol.isFinished);
    // The bounds are wider than the radius of 1.5 to allow for stopping a little short of the
    // chosen point or beyond it. The centre is the monster's initial position, not where the last
    // patrol left it, so five patrols in a row stay about (3, 0, 3).
    EXPECT_GT(Distance(*monster, V(3, 0, 3)), 1);
    EXPECT_LT(Distance(*monster, V(3, 0, 3)), 2.1);
  }
  // No ground anywhere: three tries, and it is over.
  monster->initialPosition = V(500, 0, 0);
  // The centre now lies far off the mesh, so each try fails after its three draws: 3 times 3 makes
  // 9. The number of tries has to be bounded, or the entry would never return.
  const int32_t draws = UtilEx::rndCalls;
  Enter(*monster, "Patrol");
  EXPECT_EQ(UtilEx::rndCalls, draws + 9);
  Tick();
  EXPECT_TRUE(patrol.isFinished);
}

TEST_F(ActorStates, ASatelliteKeepsItsEyesOnTheTarget) {
  SatelliteState& hop = AddHop();
  const std::string& shown = GetShownClip();
  std::set<std::string> seen;
  hop.patrolAngleMin = LFloat::zero;
  player->transform3D()->position(V(4, 0, 4));
  // Without its collider the player's body can't stand in the way of a hop to its other side.
  player->EnableCollider(false);
  for (int32_t i = 0; i < 40; ++i) {
    monster->transform3D()->position(V(4.7, 0, 4.7));
    Enter(*monster, "Hop");
    const LVector3 from = At(*monster);
    // The target travels in the state's parameter as a float, so its network ID has to come back
    // unchanged from that conversion.
    EXPECT_EQ(hop.initParam.GetFloat(), static_cast<float>(player->networkID()));
    // Waits for the first tick that moves the monster, for 20 ticks at most. The direction of that
    // first step is then compared with the view and with the clip.
    for (int32_t tick = 0; At(*monster) == from && tick < 20; ++tick) Tick();
    if (At(*monster) == from) continue;  // it stood there already
    const LVector3 eyes = monster->transform3D()->forward();
    // A dot product above 0.95 allows about 18 degrees between the view and the target.
    EXPECT_GT(Real(LVector3::Dot(eyes, (At(*player) - At(*monster)).normalized())), 0.95);
    const LVector3 way = (At(*monster) - from).normalized();
    const double ahead = Real(LVector3::Dot(way, eyes));
    const double right = Real(LVector3::Dot(way, monster->transform3D()->right()));
    seen.insert(shown);
    // The clip has to suit the way relative to the eyes, not to the world. The limits overlap,
    // since a diagonal step may fit two clips: with 0.7 ahead and 0.7 to the right both
    // "LoopFront" and "LoopRight" pass.
    const bool fits = shown == "LoopFront"   ? ahead > 0.6
                      : shown == "LoopBack"  ? ahead < -0.4
                      : shown == "LoopRight" ? right > 0.5
                                             : right < -0.5;
    EXPECT_TRUE(fits) << shown << " " << ahead << " " << right;
  }
  // Forty random hops have to show all four clips; otherwise some branches above would have gone
  // unchecked.
  EXPECT_EQ(seen.size(), 4u);
  EXPECT_EQ(hop.rotationSpeed, LFloat(360));
}

TEST_F(ActorStates, WhoWasRootedWhenAPatrolBeganWalksOnAfterwards) {
  AddState<PatrolStateEx>(*monster, "Patrol", 20, "Loop", LFloat(4)).patrolRadiusMin = F(1.9);
  // An enhancement of minus one takes away the whole speed. The state is entered at speed zero and
  // has to take up the new speed later, so it can't rely on what it read on entry. Five ticks at
  // full speed would make one unit, and half of that is asked for.
  monster->enhancement.moveSpeedEnh = -LFloat::one;
  Enter(*monster, "Patrol");
  Tick(5);
  EXPECT_LT(Distance(*monster, V(3, 0, 3)), 0.1);
  monster->enhancement.moveSpeedEnh = LFloat::zero;
  Tick(5);
  EXPECT_GT(Distance(*monster, V(3, 0, 3)), 0.5);
}

TEST_F(ActorStates, HopsToTheSideKeepTheirOwnSpeed) {
  SatelliteState& hop = AddHop();
  hop.moveFactorCrosswise = LFloat::half;
  player->transform3D()->position(V(4, 0, 4));
  player->EnableCollider(false);
  const std::string& shown = GetShownClip();
  int32_t sideways = 0;
  for (int32_t i = 0; i < 40; ++i) {
    monster->transform3D()->position(V(5.5, 0, 5.5));
    Enter(*monster, "Hop");
    // Lets the hop get going, so that the next tick is measured as a full step.
    Tick(2);
    const LVector3 from = At(*monster);
    Tick();
    const double step = Distance(*monster, from);
    if (step == 0 || (shown != "LoopLeft" && shown != "LoopRight")) continue;
    // Speed 4 times the factor of one half times 0.05 seconds makes 0.1 units. Without the factor
    // the step would be 0.2.
    EXPECT_NEAR(step, 0.1, 0.01);
    ++sideways;
  }
  // Hops ahead or back are skipped above, so this makes sure that at least one sideways step was
  // measured.
  EXPECT_GT(sideways, 0);
}

// The mesh ends at 8, where a fence stands. Beyond 12 there is a hill, which no mesh has. The target is a
// statue, as only these stand up there.
TEST_F(ActorStates, TeleportsStayWithinTheFence) {
  auto& state = AddState<TeleportState>(*monster, "Teleport", 100);
  // Equal limits fix the distance to the target at 5, so just the direction is left to chance.
  state.radiusToCenterMin = state.radiusToCenterMax = LFloat(5);
  // The box is 6 wide about x = 15 and 4 high about the ground, so it reaches from x = 12 to 18
  // and its top lies at 2. A target at height 2.1 therefore stands just above it.
  VTColliderProxy& hill = Lockstep::Collision::MakeCollider("Hill", V(15, 0, 4),
                                                            Lockstep::Collision::BoxInfo(V(6, 4, 200)), true);
  hill.GetSceneObject().SetLayer(GameLayer::ID::Ground());
  collision::VTPhysicsManager::instance->AddCollider(hill);
  world.DestroyNow(*player->GetComponent<SCharacterController>());
  const auto arrive = [&](double x, double height) {
    player->transform3D()->position(V(x, height, 4));
    Enter(*monster, "Teleport");
    Tick();
    return Real(At(*monster).x);
  };
  int32_t climbs = 0;
  for (int32_t i = 0; i < 40; ++i) {
    EXPECT_LT(arrive(7, 0), 8.01);
    // From x = 13 a ring of 5 reaches from 8 to 18. The edge of the mesh and the hill are allowed
    // places, while the gap between them has no ground.
    const double x = arrive(13, 2.1);
    EXPECT_TRUE(x < 8.01 || x > 12) << x;
    climbs += x > 12 ? 1 : 0;
  }
  // Shows that the hill is really chosen at times, without which the check above would hold for a
  // monster that never leaves the mesh.
  EXPECT_GT(climbs, 0);
}

TEST_F(ActorStates, TeleportsOnceNextToItsOpponent) {
  auto& state = AddState<TeleportState>(*monster, "Teleport", 100);
  state.preTime = F(0.5);
  state.postTime = F(0.3);
  // The opponent is about 37 units away, so one tick can bring the monster there by a teleport but
  // not by walking.
  player->transform3D()->position(V(40, 0, 0));
  Enter(*monster, "Teleport");
  // Half a second before the jump is ten ticks: nothing has moved after nine, and the tenth
  // carries it over. The 0.3 seconds afterwards are six more, so the state is unfinished after
  // five and finished after the sixth.
  Tick(9);
  EXPECT_EQ(At(*monster), V(3, 0.001, 3));
  Tick();
  EXPECT_NEAR(Distance(*monster, At(*player)), 1.5, 0.51);
  Tick(5);
  EXPECT_FALSE(state.isFinished);
  Tick();
  EXPECT_TRUE(state.isFinished);
}

TEST_F(ActorStates, OnlyMonstersSplit) {
  auto& split = AddState<SplitState>(*monster, "Split", 20);
  // The clone appears after the delay and just once, though the ticks below go on well beyond it.
  // It stands one unit from the monster and starts in `defaultState`.
  split.delayFrame = 5;
  split.defaultState = "Born";
  Enter(*monster, "Split");
  Tick(4);
  EXPECT_THAT(monster->clones, IsEmpty());
  Tick(10);
  ASSERT_EQ(monster->clones.size(), 1u);
  EXPECT_NEAR(Distance(*monster, monster->clones[0].first), 1, 0.02);
  EXPECT_EQ(monster->clones[0].second, "Born");
}

TEST_F(ActorStates, AChargeThatComesToNothingLeadsToIdle) {
  auto& charge = AddState<StorageState>(*player, "Storage", 100);
  AddState<ArenaIdle>(*player, "BowIdle", 20, "Loop");
  auto& bow = world.CreateObject("Bow").AddComponent<Weapon>();
  // The weapon keeps a pointer to this local, so changing `attackIDs` in the loop takes effect
  // without assigning the data again.
  WeaponData data;
  bow.weaponData = &data;
  bow.aiDetail = std::make_shared<AIDetail>();
  bow.aiDetail->idleStateName = "BowIdle";
  bow.attackSkillData = std::make_shared<SkillInitiativeData>();
  player->equipObj = &bow;
  player->weapon = &bow;
  const struct {
    bool canBreak;
    size_t attacks;
    double charge;
    // "BowIdle" means that the release was dropped, "Storage" that the state went on. An empty
    // charge is dropped with a single attack but not with two. A partial charge of 0.4 is dropped
    // only if the skill may break, and a full one is kept even then.
    const char* next;
  } cases[] = {{false, 1, 0, "BowIdle"},
               {false, 2, 0, "Storage"},
               {true, 2, 0.4, "BowIdle"},
               {false, 1, 0.4, "Storage"},
               {true, 1, 1, "Storage"}};
  for (const auto& [canBreak, attacks, power, next] : cases) {
    bow.attackSkillData->storageCanBreak = canBreak;
    data.attackIDs.assign(attacks, 1);
    Input().SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyDown);
    Enter(*player, "Storage");
    Tick(5);
    EXPECT_FALSE(charge.isFinished);
    LockstepInput release;
    release.key = BattleKeyType::Attack;
    release.state = BattleKeyState::KeyUp;
    release.storageValue = F(power);
    // The release arrives as a lockstep input because it carries the charge value, which the plain
    // key call above doesn't.
    Input().ApplyInputs({&release, 1}, 1);
    Tick();
    EXPECT_EQ(StateOf(*player), next) << canBreak << attacks << power;
  }
  EXPECT_TRUE(charge.isFinished);
}

TEST_F(ActorStates, UsesAThingUntilItIsDone) {
  engine::Registry::Add<Chest>();
  auto& chest = world.CreateObject("Chest").AddComponent<Chest>();
  auto& state = AddState<PlayerInteractState>(*player, "Open", 100);
  state.endOnCompleted = true;
  Enter(*player, "Open");
  Tick();
  EXPECT_TRUE(state.isFinished) << "nothing there";
  player->RegisterInteractiveObject(PartRef<Interactive>(chest));
  Enter(*player, "Open");
  // Entering again starts a second use while the first is still open. Its late completion must not
  // end the state, so the state has to tell its current use from an earlier one.
  Enter(*player, "Open");
  ASSERT_EQ(chest.callbacks.size(), 2u);
  chest.callbacks[0]();
  Tick();
  EXPECT_FALSE(state.isFinished) << "that was the first use";
  chest.callbacks[1]();
  Tick();
  EXPECT_TRUE(state.isFinished);
}

}  // namespace battle
