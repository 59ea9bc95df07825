/*
 * Launches projectiles from a template and checks where they fly, when their attack windows open,
 * what they bounce off and what ends them. A test first changes the template through `state`, then
 * launches: the launcher takes a copy from the pool, and `AddProjectileObject` collects it in
 * `flying`. `Fly` then steps the collected copies together with the arena, 20 ticks to the second.
 * Whatever happens in flight has to be read from the copy, since the template never flies. Tests
 * that launch repeatedly clear `flying` first, so that only the new shots move.
 */
#include "battle/combat/projectiles/ProjectileState.h"

#include "battle/combat/AttackStateEx.h"
#include "battle/combat/projectiles/ProjectileCurveState.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/combat/triggers/CollisionControllerTrigger.h"
#include "battle/fighters/Weapon.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

using Move = ProjectileState::MoveMode;
using testing::ElementsAre;

// A fighter at the origin, who faces along z and launches projectiles at a victim. All of them are copies
// of one template.
class Projectiles : public Arena {
 protected:
  Projectiles() {
    owner = &AddFighter("Owner", V(0, 0, 0), 1);
    // The victim is 5 units away (3, 4, 5), so a shot of speed 5 reaches it after exactly one
    // second, or 20 ticks.
    victim = &AddFighter("Victim", V(3, 0, 4), 2);
    pool = &engine::ObjectPool::Create(PoolKey::PROJECTILE);
    original = &world.CreateBlank("Arrow");
    original->AddComponent<VTTransform>();
    original->AddComponent<ProjectileController>();
    auto& machine = original->AddComponent<AIBehaviors>();
    state = &original->AddComponent<ProjectileState>();
    state->speed = LFloat(5);
    // Two seconds are 40 ticks.
    state->duration = LFloat(2);
    machine.states = {state};
    machine.initialState = state;
    original->AddComponent<Projectile>();
  }
  void AddProjectileObject(GameplayObject& projectile) override { flying.emplace_back(&projectile); }
  // Ended shots go back to the pool rather than being destroyed, so a later launch may get an
  // object that has flown before.
  void DestoryProjectileReal(engine::SceneObject& projectile) override { pool->Despawn(projectile); }

  // Takes the owner's pose and the victim's position at the time of the call, so a test that moves
  // or turns the owner must do so before it launches.
  GameplayObject& Launch() {
    const ProjectileController::Launch launch{owner, victim, At(*victim), "Attack01", 0};
    return *ProjectileLauncher::Generate(original.Get(), *owner->transform3D(), launch)
                ->GetComponent<GameplayObject>();
  }
  void Fly(int32_t ticks) {
    for (; ticks > 0; --ticks) {
      for (const auto& projectile : flying) projectile->OnFixedUpdate();
      Tick();
    }
  }
  // The state of the flying copy, as opposed to `state`, which belongs to the template.
  static ProjectileState& StateIn(GameplayObject& projectile) {
    return *projectile.GetComponent<ProjectileState>();
  }

  engine::Ref<ArenaFighter> owner;
  engine::Ref<ArenaFighter> victim;
  engine::Ref<engine::ObjectPool> pool;
  engine::Ref<engine::SceneObject> original;
  engine::Ref<ProjectileState> state;
  std::vector<engine::Ref<GameplayObject>> flying;
};

// In degrees. A turn to the left comes out as a large angle, such as 340 for -20.
double Yaw(const VTTransform& pose) {
  return pose.rotation().eulerAngles().y.ToFloat();
}

}  // namespace

// Speed 5 for one second gives 5 units: straight ahead that is (0, 5), towards the victim it is
// (3, 4), the victim's own place. Modes that put the shot on the victim or the owner end at that
// fighter's position.
TEST_F(Projectiles, EachModeHasItsOwnWay) {
  const struct {
    Move mode;
    double x, z;  // after a second
  } cases[] = {{Move::MoveForward, 0, 5},
               {Move::FollowTarget, 3, 4},
               {Move::AttachToTargetOnce, 3, 4},
               {Move::MoveForwardToTarget, 3, 4},
               {Move::MoveForwardToTargetInitPos, 3, 4},
               {Move::PlaceToTargetInitPos, 3, 4},
               {Move::AttachToTarget, 3, 4},
               {Move::AttachToOwner, 0, 0}};
  for (const auto& [mode, x, z] : cases) {
    state->moveMode = mode;
    flying.clear();
    GameplayObject& arrow = Launch();
    Fly(20);
    const engine::Vector3 at = arrow.transform3D()->FloatPosition();
    // The tolerance of 0.3 is a little more than one tick of flight, 5 / 20 = 0.25.
    EXPECT_NEAR(at.x, x, 0.3) << static_cast<int>(mode);
    EXPECT_NEAR(at.z, z, 0.3) << static_cast<int>(mode);
  }
}

// The input keeps the charge and the aim of the last attack, which skills and status effects don't share.
TEST_F(Projectiles, OnlyShotsOfTheAttackFlyByItsChargeAndAim) {
  engine::Registry::Add<AnimCurveManager>();
  const engine::LogCapture log;
  // From here the victim at (3, 0, 4) is about 13.3 units away, outside the curve's search radius
  // of 10. Curved shots therefore find no target, and their length depends on the aim alone.
  Player& archer = AddPlayer("Archer", V(0, 0, -9), 1);
  AddState<ArenaIdle>(archer, "Idle", 20, "Loop");
  auto& bow = world.CreateObject("Bow").AddComponent<Weapon>();
  bow.player = &archer;
  archer.weapon = &bow;
  SkillInitiativeData& skill = *bow.weaponSkills.emplace_back(std::make_shared<SkillInitiativeData>());
  skill.stateName = "Attack01";
  skill.attackRangeType = AttackRangeType::Circle;
  skill.storagePowerType = StoragePowerType::Range;
  // A full charge (`storageValue` of one) makes the flight three times as long.
  skill.maxStoreMultiple = LFloat(3);
  bow.attackSkillData = bow.weaponSkills.front();
  LockstepInput release;
  release.key = BattleKeyType::Attack;
  release.state = BattleKeyState::KeyUp;
  release.storageValue = LFloat::one;
  // Half of the full aim, which puts the end of a curved attack shot at half the radius.
  release.dir = V(0, 0, 0.5);
  archer.GetInputManager().ApplyInputs({&release, 1}, archer.playerID());

  // Half a second is 10 ticks. The charged attack stretches it to 30; the skill and the effect
  // keep 10.
  state->duration = F(0.5);
  auto& curve = original->AddComponent<ProjectileCurveState>();
  original->AddComponent<AnimCurveManager>();
  curve.speed = LFloat(5);
  curve.targetFindRadius = LFloat(10);
  // The time of a curved flight is its distance divided by its speed. Without an aim it covers the
  // radius, 10 / 5 = 2 s or 40 ticks; with the aim of 0.5 it covers 5 units in 20 ticks.
  curve.calculateDurationBySpeed = true;
  for (const char* const name : {"Attack01", "Skill01"}) {
    AddState<AttackStateEx>(archer, name, 60).projectiles.emplace_back().projectile = original;
  }
  Tick();
  const struct {
    const char* launcher;
    int32_t straight, curved;  // ticks in flight
  } cases[] = {{"Attack01", 30, 20}, {"Skill01", 10, 40}, {"Blessing", 10, 40}};
  for (const auto& [launcher, straight, curved] : cases) {
    for (const bool isCurved : {false, true}) {
      // The template carries both states, and the one named here is the one in which the next copy
      // starts.
      original->GetComponent<AIBehaviors>()->initialState = isCurved ? &curve : state.Get();
      flying.clear();
      // "Attack01" and "Skill01" are states of the archer and launch the shot themselves.
      // "Blessing" is no state, so it stands for a status effect and the shot is launched directly
      // under that name.
      if (archer.GetStateByName(launcher)) {
        Enter(archer, launcher);
        Tick();
      } else {
        ProjectileLauncher::Generate(original.Get(), *archer.transform3D(),
                                     {&archer, nullptr, UtilEx::INVALID_POS, launcher, 0});
      }
      ASSERT_EQ(flying.size(), 1u);
      const auto& flight = *engine::As<ProjectileState>(flying.front()->fsm()->GetCurrentState());
      int32_t ticks = -1;  // the last one only ends it
      // The limit of 200 keeps a flight that never finishes from hanging the test.
      for (; !flight.isFinished && ticks < 200; ++ticks) Fly(1);
      EXPECT_EQ(ticks, isCurved ? curved : straight) << launcher;
    }
  }
}

TEST_F(Projectiles, AThrowComesDownWhereItWasAimed) {
  state->moveMode = Move::ParabolicMotion;
  state->parabolaInfo.moveRange = LFloat(10);
  state->parabolaInfo.totalMoveTime = LFloat(2);
  GameplayObject& bomb = Launch();
  Fly(20);
  EXPECT_NEAR(bomb.transform3D()->FloatPosition().y, 2.5, 0.05);  // 45 degrees
  Fly(20);
  EXPECT_NEAR(bomb.transform3D()->FloatPosition().y, 0, 0.05);
  EXPECT_NEAR(bomb.transform3D()->FloatPosition().z, 10, 0.05);
}

// One tick is 0.05 s. The first round runs from 0.1 up to but not including 0.2, which is ticks 2
// and 3. The interval counts from start to start, so the second round begins at 0.4 and covers
// ticks 8 and 9. A third would begin at 0.7, after `loopEndTime`.
TEST_F(Projectiles, WindowsOpenAgainUntilTheirLoopEnds) {
  ProjectileAttackInfo& window = state->attackInfos.emplace_back();
  window.startTime = 0.1f;
  window.endTime = 0.2f;
  window.loopIntervalTime = 0.3f;
  window.loopEndTime = 0.45f;
  window.boxSize = V(1, 1, 1);
  GameplayObject& arrow = Launch();
  std::vector<int32_t> open;
  // 24 ticks are 1.2 s, long enough for a third round at tick 14 to show up if the loop failed to
  // end.
  for (int32_t tick = 1; tick <= 24; ++tick) {
    Fly(1);
    if (!StateIn(arrow).attackInfos.front().executing) continue;
    open.push_back(tick);
    // Dumps name who has launched the projectile.
    const auto* const box = arrow.GetSceneObject().GetComponentInChildren<CharacterAttackBox>();
    ASSERT_TRUE(box);
    EXPECT_EQ(box->GetOwnerState()->owner, "Owner");
  }
  EXPECT_THAT(open, ElementsAre(2, 3, 8, 9));
}

// The first round starts at -2, the second at -2 + 2.3 = 0.3. After 5 ticks (0.25 s) the window is
// still closed, after 7 (0.35 s) it is open. A `loopEndTime` of -1 does not stop the second round,
// although it lies before the launch.
TEST_F(Projectiles, AWindowOpensInItsSecondRoundIfTheFirstBeganBeforeTheFlight) {
  ProjectileAttackInfo& window = state->attackInfos.emplace_back();
  window.startTime = -2;
  window.endTime = 0.2f;
  window.loopIntervalTime = 2.3f;
  window.loopEndTime = -1;
  GameplayObject& arrow = Launch();
  Fly(5);
  EXPECT_FALSE(StateIn(arrow).attackInfos.front().executing);
  Fly(2);
  EXPECT_TRUE(StateIn(arrow).attackInfos.front().executing);
}

// The floor ends at 100.
TEST_F(Projectiles, OnlyWhereThereIsGroundDoTheyStandOnIt) {
  ProjectileInfo info;
  info.projectile = original;
  info.placeOnGround = true;
  // Two units above the owner, so a shot that was put on the ground can be told from one that kept
  // its offset.
  info.offset = V(0, 2, 0);
  const ProjectileController::Launch launch{owner, nullptr, {}, "Attack01", 0};
  const auto placed = [&] {
    return ProjectileLauncher::Generate(info, *owner->transform3D(), launch)
        ->GetComponent<VTTransform>()
        ->position();
  };
  EXPECT_LT(placed().y, F(0.1));
  // Beyond the edge of the floor there is nothing to stand on, and the offset stays exactly as
  // given.
  owner->transform3D()->position(V(150, 0, 0));
  EXPECT_EQ(placed(), V(150, 2, 0));
}

TEST_F(Projectiles, AFanSpreadsToBothSides) {
  BatchProjectileInfo fan;
  fan.projectile = original;
  fan.count = 5;
  fan.deltaAngle = LFloat(20);
  // Equal limits leave no room for variation in distance.
  fan.distanceMin = fan.distanceMax = LFloat(1);
  fan.directionMode = BatchProjectileInfo::DirectionMode::SymmetricalAngle;
  fan.facingMode = BatchProjectileInfo::FacingMode::Emanative;
  ProjectileLauncher::GenerateBatch(fan, *owner->transform3D(), {owner, nullptr, {}, "Attack01", 0});
  std::vector<int64_t> yaws;
  for (const auto& arrow : flying) yaws.push_back(std::lround(Yaw(*arrow->transform3D())));
  // In the order of launch: the middle first, then one step to each side in turn, so 0, +20, -20,
  // +40, -40.
  EXPECT_THAT(yaws, ElementsAre(0, 20, 340, 40, 320));
}

// Walls throw it back; the next flight of the same object knows nothing of that.
TEST_F(Projectiles, BouncesOffAWallsLongSide) {
  auto& trigger = original->AddComponent<CollisionControllerTrigger>();
  trigger.reBoundCollisionMask = CollisionAttackController::CollisionMask::Wall;
  state->triggers = {&trigger};
  // Attached to its owner, the shot would stay at the origin for good. That it moves at all later
  // on is due to the bounce.
  state->moveMode = Move::AttachToOwner;
  auto& side = world.CreateObject("Wall").AddComponent<VTTransform>();
  side.scale(V(1, 1, 5));
  // The wall's long side, 5 units along z, now lies along x, so it must throw shots back along z.
  side.Rotate(V(0, 90, 0));
  // The second round launches the object that the first has returned. It must start out attached
  // to the owner again, not still flying away from a wall.
  for (int32_t life = 0; life < 2; ++life) {
    GameplayObject& arrow = Launch();
    Fly(1);
    EXPECT_EQ(arrow.transform3D()->position(), At(*owner));
    arrow.transform3D()->Rotate(V(0, 30, 0));
    ASSERT_TRUE(StateIn(arrow).Rebound(CollisionAttackController::CollisionMask::Wall, side));
    // A yaw of 30 points to (0.5, 0.87) in x and z. Mirrored in z it becomes (0.5, -0.87), a yaw
    // of 150. Mirroring at the short side would give 330 instead.
    EXPECT_NEAR(Yaw(*arrow.transform3D()), 150, 1);
    Lockstep::Math::LQuaternion unit = arrow.transform3D()->rotation();
    unit.Normalize();
    // Compared exactly: the bounce has to leave a rotation that normalizing doesn't change any
    // more.
    EXPECT_EQ(arrow.transform3D()->rotation(), unit);
    Fly(10);
    // Ten ticks at speed 5 are 2.5 units, of which about 2.2 go along -z.
    EXPECT_LT(arrow.transform3D()->FloatPosition().z, -1);
    flying.clear();
    pool->Despawn(arrow.GetSceneObject());
  }
}

// Both colliders of a contact report it if both move, and an `Exit` may never come.
TEST_F(Projectiles, BounceOnceForEachContact) {
  using Event = Lockstep::Collision::ECollisionEvent;
  using Mask = CollisionAttackController::CollisionMask;
  auto& trigger = original->AddComponent<CollisionControllerTrigger>();
  trigger.reBoundCollisionMask = Mask::Wall | Mask::Monster;
  state->triggers = {&trigger};
  state->historyTargetsFilterMode = ProjectileState::HistoryTargetsFilterMode::ExcludeLastHistoryTargets;
  ProjectileAttackInfo& window = state->attackInfos.emplace_back();
  // Longer than the flight, so the attack box stays open while the contacts are reported.
  window.endTime = 9;
  window.attackLockedOpponentOnce = false;
  ArenaFighter& second = AddFighter("Second", V(9, 0, 0), 2);
  VTColliderProxy& wall = Lockstep::Collision::MakeCollider("Wall", V(20, 0, 0), {}, true);
  wall.GetSceneObject().SetLayer(GameLayer::ID::Wall());
  const std::map<char, VTColliderProxy*> others = {{'w', &wall},
                                                   {'a', victim->GetComponent<VTColliderProxy>()},
                                                   {'b', second.GetComponent<VTColliderProxy>()}};
  // The trigger's mask tells walls from monsters, so the fighters need a layer that it includes.
  for (const char fighter : {'a', 'b'})
    others.at(fighter)->GetSceneObject().SetLayer(GameLayer::ID::Monster());
  const std::map<char, Event> events = {{'>', Event::Enter}, {'=', Event::Stay}, {'<', Event::Exit}};
  // Spaces separate ticks.
  const std::pair<const char*, int32_t> cases[] = {{"w>w>", 1},
                                                   {"w> w= w< w>", 2},
                                                   {"w> w= w>", 1},
                                                   {"w> w=   w>", 2},  // the window was closed meanwhile
                                                   {"a> a= a< b> b< a>", 3}};
  for (const auto& [contacts, bounces] : cases) {
    flying.clear();
    GameplayObject& arrow = Launch();
    // The box to which the events are sent exists only once the window has opened.
    Fly(2);
    auto& box =
        *arrow.GetSceneObject().GetComponentInChildren<CharacterAttackBox>()->GetComponent<VTColliderProxy>();
    for (const char* next = contacts; *next != 0; ++next) {
      if (*next == ' ') {
        // Only the clock advances here. The arrow and the world stand still, so the contacts in
        // the string are the only ones.
        BattleTime::Tick();
      } else {
        box.OnTriggerEvent(*others.at(next[0]), events.at(next[1]));
        ++next;
      }
    }
    // Read from the copy; the count of the template's own trigger says nothing about this flight.
    EXPECT_EQ(arrow.GetComponent<CollisionControllerTrigger>()->reboundCount, bounces) << contacts;
  }
}

TEST_F(Projectiles, AimedAtOneOpponentTheyStillMeetWallsAndBlades) {
  auto& trigger = original->AddComponent<CollisionControllerTrigger>();
  trigger.destroyCollisionMask = CollisionAttackController::CollisionMask::Wall;
  state->triggers = {&trigger};
  ProjectileAttackInfo& window = state->attackInfos.emplace_back();
  window.endTime = 9;
  window.boxSize = V(1, 1, 1);
  window.isBlock = true;
  Player& guard = AddPlayer("Guard", V(0, 0, 5), 2);
  AttackInfo& parry = AddState<AttackStateEx>(guard, "Parry", 99).attackInfos.emplace_back();
  parry.boxSize = V(2, 2, 2);
  VTColliderProxy& wall =
      Lockstep::Collision::MakeCollider("Wall", V(0, 0, -5), Lockstep::Collision::BoxInfo(V(4, 4, 1)), true);
  wall.GetSceneObject().SetLayer(GameLayer::ID::Wall());
  // This wall has to be met in flight, so physics must know it. The test of single contacts sends
  // its events by hand and needs no such step.
  collision::VTPhysicsManager::instance->AddCollider(wall);
  // The lock names the victim, who stands off the line of flight. Neither the wall nor the guard
  // is the locked opponent, yet both must stop the shot.
  owner->lockedOpponent(victim.Get());
  Tick(3);
  for (const bool toWall : {true, false}) {
    owner->transform3D()->LookRotation(toWall ? LVector3::back : LVector3::forward);
    flying.clear();
    const GameplayObject& arrow = Launch();
    // 30 ticks would carry the shot 7.5 units, past the wall at -5 or the guard at 5, if nothing
    // stopped it.
    Fly(30);
    const bool isStopped = std::abs(arrow.transform3D()->FloatPosition().z) < 5;
    EXPECT_TRUE(isStopped || arrow.IsDestroy) << (toWall ? "wall" : "blade");
  }
}

// Neither the sword that sends a shot nor another shot of its fan ends it.
TEST_F(Projectiles, EndAtOpponentsBladesAndShotsOnly) {
  using Mask = CollisionAttackController::CollisionMask;
  auto& trigger = original->AddComponent<CollisionControllerTrigger>();
  trigger.destroyCollisionMask = Mask::AttackBox;
  state->triggers = {&trigger};
  ProjectileAttackInfo& window = state->attackInfos.emplace_back();
  window.endTime = 9;
  window.boxSize = V(1, 1, 1);
  window.isBlock = true;
  window.attackLockedOpponentOnce = false;
  Player& guard = AddPlayer("Guard", V(0, 0, 5), 2);
  AttackInfo& parry = AddState<AttackStateEx>(guard, "Parry", 99).attackInfos.emplace_back();
  parry.boxSize = V(2, 2, 2);
  Tick(3);
  // A contact may be noted in the controller's mask before the object is marked as destroyed, so
  // either one counts as the end.
  const auto isEnded = [](GameplayObject& arrow) {
    return arrow.IsDestroy ||
           HasAny(arrow.GetComponent<ProjectileController>()->collisionMask, Mask::AttackBox);
  };
  // The guard is first on the owner's side, then an opponent. The same blade must spare the shot
  // in the first round and end it in the second.
  for (const int32_t side : {1, 2}) {
    guard.faction(side);
    flying.clear();
    GameplayObject& arrow = Launch();
    Fly(30);
    EXPECT_EQ(isEnded(arrow), side == 2) << "blade";
    // Out of the way, so that from here on only other shots can end this one.
    guard.transform3D()->position(V(50, 0, 5));
    flying.clear();
    GameplayObject& first = Launch();
    // Launched from the same pose in the same tick, the two shots overlap all the way. As they
    // share an owner, neither may end the other.
    Launch();
    if (side == 2) {
      // The same place again, but with the victim as the owner, which makes it an opponent's shot.
      const ProjectileController::Launch launch{victim, owner, At(*owner), "Attack01", 0};
      ProjectileLauncher::Generate(original.Get(), *owner->transform3D(), launch);
    }
    Fly(5);
    EXPECT_EQ(isEnded(first), side == 2) << "shot";
    guard.transform3D()->position(V(0, 0, 5));
  }
}

// Each shot launches the next, and the last one its own kind and the first.
TEST_F(Projectiles, AFighterPreloadsAllThatItsShotsLaunch) {
  settings->resourceOptions.maxAmountToPreloadPerProjectileType = 2;
  std::vector<engine::SceneObject*> shots{original.Get()};
  for (const char* const name : {"Splinter", "Spark", "Ember"}) {
    // Copied before any launch list is filled, so each kind starts with an empty one.
    shots.push_back(&engine::CopyTree(*original));
    shots.back()->SetName(name);
  }
  const auto launch = [](engine::SceneObject& by, engine::SceneObject& shot) {
    by.GetComponent<ProjectileState>()->batchProjectiles.emplace_back().projectile = &shot;
  };
  // The chain runs Arrow, Splinter, Spark, Ember. The two lines below close it into loops, so a
  // preload that follows the links without remembering what it has seen would never end.
  for (size_t i = 1; i < shots.size(); ++i) launch(*shots[i - 1], *shots[i]);
  launch(*shots.back(), *shots.back());
  launch(*shots.back(), *shots.front());
  // The fighter itself names only the arrow; the other three can be found only through the shots.
  AddState<AttackStateEx>(*owner, "Throw", 60).projectiles.emplace_back().projectile = original;
  owner->PreloadProjectileInfos();
  std::map<std::string, int> copies;
  for (const engine::Transform* const copy : pool->GetTransform().GetChildren()) {
    ++copies[copy->GetSceneObject().GetName()];
  }
  // Two copies of each kind, however many links lead to it. The map sorts by name, hence the
  // order.
  EXPECT_THAT(copies, ElementsAre(testing::Pair("Arrow(Clone)", 2), testing::Pair("Ember(Clone)", 2),
                                  testing::Pair("Spark(Clone)", 2), testing::Pair("Splinter(Clone)", 2)));
}

TEST_F(Projectiles, ATargetOfItsOwnSaysWhereAShotFlies) {
  state->overrideTarget = true;
  state->historyTargetsFilterMode = ProjectileState::HistoryTargetsFilterMode::ExcludeLastHistoryTargets;
  state->targetFindRadius = LFloat(9);
  // Three units from the origin against the victim's five, both within the radius of 9. The shot
  // has to choose this fighter although the launch names the victim and its position.
  AddFighter("Near", V(-3, 0, 0), 2);
  for (const Move mode : {Move::MoveForwardToTargetInitPos, Move::PlaceToTargetInitPos}) {
    state->moveMode = mode;
    flying.clear();
    const GameplayObject& arrow = Launch();
    // 12 ticks are 0.6 s, which at speed 5 is just the 3 units to the nearer fighter.
    Fly(12);
    EXPECT_NEAR(arrow.transform3D()->FloatPosition().x, -3, 0.3) << static_cast<int>(mode);
    EXPECT_NEAR(arrow.transform3D()->FloatPosition().z, 0, 0.3) << static_cast<int>(mode);
  }
}

}  // namespace battle
