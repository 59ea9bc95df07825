/*
 * Checks when the hit windows of an attack open and close, whom they hit, and that leaving,
 * looping or being interrupted puts everything back. The fixture sets a victim 1.5 in front of the
 * attacker and gives the attack one window, from frame 10 to 14. A test adjusts the attack, enters
 * it and ticks, one frame a tick unless the speed is changed. NotedAttack notes the frames with
 * the first window open, while lost health shows the hits. Hits may be resolved while the state is
 * being left, so hooks on the victim can change the attacker's state in the middle of another
 * change.
 */
#include "battle/combat/AttackStateEx.h"

#include "battle/combat/states/LifeStates.h"
#include "battle/fighters/Weapon.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Records the animation frames in which the first attack box is open.
class NotedAttack final : public AttackStateEx {
 public:
  static void Describe(engine::TypeBuilder<NotedAttack>& type) {
    type.Name("Test.NotedAttack").Base<AttackStateEx>();
  }
  // The base runs first, so the frame and the window are those after this tick's work. At least
  // one window must exist, which the fixture sees to.
  void DoAction(AIBehaviors& fsm) override {
    AttackStateEx::DoAction(fsm);
    if (attackInfos.front().executing) open.push_back(curAnimFrame);
  }
  std::vector<int32_t> open;
};

class AttackState : public Arena {
 protected:
  AttackState() {
    // The type has to be registered before AddState makes a component of it.
    engine::Registry::Add<NotedAttack>();
    attacker = &AddFighter("Attacker", V(0, 0, 0), 1);
    victim = &AddFighter("Victim", V(0, 0, 1.5), 2);
    AddState<ArenaIdle>(*attacker, "Idle", 20, "Loop");
    AddState<ArenaIdle>(*victim, "Idle", 20, "Loop");
    attack = &AddState<NotedAttack>(*attacker, "Attack01", 40);
    AddWindow(10, 14);
    Tick();
  }
  AttackInfo& AddWindow(int32_t start, int32_t end) {
    AttackInfo& window = attack->attackInfos.emplace_back();
    window.startFrame = start;
    window.endFrame = end;
    window.boxSize = V(2, 2, 2);
    window.attackLockedOpponentOnce = false;
    return window;
  }
  void SetSpeed(int32_t speed) { attack->animationStates.front()->speed = LFloat(speed); }
  int32_t Lost() const { return victim->maxHP() - victim->curHP(); }

  engine::Ref<ArenaFighter> attacker;
  engine::Ref<ArenaFighter> victim;
  engine::Ref<NotedAttack> attack;
};

}  // namespace

TEST_F(AttackState, AWindowHitsOnceWhoeverStandsInIt) {
  Enter(*attacker, "Attack01");
  Tick(10);
  // The box opens in the tenth tick, but its hit is not yet resolved then. Later tests rely on
  // this to leave the attack with a hit pending.
  EXPECT_EQ(Lost(), 0);
  Tick(10);
  const int32_t once = Lost();
  EXPECT_GT(once, 0);
  // The end frame is not part of the window, and four open ticks still make a single hit.
  EXPECT_THAT(attack->open, ElementsAre(10, 11, 12, 13));
  EXPECT_EQ(victim->lastAttackedContext.character, attacker.Get());
  // The victim now belongs to the attacker's own faction and is spared.
  victim->faction(1);
  Enter(*attacker, "Attack01");
  Tick(20);
  EXPECT_EQ(Lost(), once);
}

TEST_F(AttackState, WindowsOpenAgainAndAgain) {
  AttackInfo& window = attack->attackInfos.front();
  window.maxLoopTimes = 2;
  window.loopIntervalFrame = 6;
  Enter(*attacker, "Attack01");
  Tick(39);
  // The interval runs from start to start: 10, 16 and 22. Two loops come on top of the first
  // opening, which makes three.
  EXPECT_THAT(attack->open, ElementsAre(10, 11, 12, 13, 16, 17, 18, 19, 22, 23, 24, 25));
}

// Fast animations step over whole windows.
TEST_F(AttackState, EveryWindowIsOpenForATickAtLeast) {
  // At speed 5 the frames are 5, 10, 15 and so on, so a window from 11 to 14 falls between two of
  // them and opens late, at 15. With two more rounds, due at 16 and 22, the openings come at 20
  // and 30, with a closed tick between. An end of 0 means no end.
  const struct {
    int32_t speed, start, end, rounds;
    std::vector<int32_t> open;
  } cases[] = {{5, 11, 14, 0, {15}}, {5, 10, 14, 2, {10, 20, 30}}, {3, 10, 0, 0, {12, 15, 18, 21, 24}}};
  for (const auto& [speed, start, end, rounds, open] : cases) {
    AttackInfo& window = attack->attackInfos.front();
    SetSpeed(speed);
    window.startFrame = start;
    window.endFrame = end;
    window.maxLoopTimes = rounds;
    window.loopIntervalFrame = 6;
    attack->open.clear();
    Enter(*attacker, "Attack01");
    Tick(8);
    EXPECT_EQ(attack->open, open) << start;
    EXPECT_GT(Lost(), 0);
    Enter(*attacker, "Idle");
    EXPECT_FALSE(window.executing);
    // Full health again, or the loss of an earlier case would pass for a hit in this one.
    victim->curHP(victim->maxHP());
  }
}

TEST_F(AttackState, ALoopEntersWithoutWhatLiesBehindIt) {
  attack->allowLoop = true;
  attack->loopBeginFrame = 20;
  attack->loopEndFrame = 30;
  attack->maxLoopTimes = 9;
  AddWindow(18, 24);
  Enter(*attacker, "Attack01");
  Tick(25);
  attack->open.clear();
  victim->curHP(victim->maxHP());
  // Entering the attack from itself counts as a loop and starts at frame 20. The window from 10 to
  // 14 is then behind it and must not be opened late, while the one from 18 to 24 is under way at
  // frame 21.
  Enter(*attacker, "Attack01");
  EXPECT_EQ(attack->curAnimFrame, 20);
  Tick();
  EXPECT_THAT(attack->open, IsEmpty());
  EXPECT_TRUE(attack->attackInfos[1].executing);
}

// Nobody leaves a state that loops in place, yet nothing of the last round may stay behind.
TEST_F(AttackState, ALoopInPlacePutsEverythingBack) {
  attack->loopChangeState = false;
  attack->allowLoop = true;
  // At frame 11 both windows and the invincibility are active, so each loop interrupts all three.
  attack->loopEndFrame = 11;
  attack->overrideLayer = true;
  attack->collisionSize = true;
  attack->overrideScale = LFloat::two;
  attack->ignoreAttackDetectionInfos = {{0, 0}};
  attack->overrideInvincibleStatus = true;
  attack->invincibleStatus = InvincibleStatusMask::Invincible;
  attack->invincibleFrameInfo = {5, 20};
  // The single entry for a pass serves all three rounds.
  AttackInfo& ofThePass = attack->stateLoopInfos.emplace_back().attackInfos.emplace_back();
  ofThePass.startFrame = 3;
  ofThePass.endFrame = 20;
  attacker->GetSceneObject().SetLayer(GameLayer::ID::Monster());
  Enter(*attacker, "Attack01");
  for (int32_t round = 0; round < 3; ++round) {
    Tick(11);
    EXPECT_TRUE(attack->attackInfos.front().executing && ofThePass.executing) << round;
    // The flag is set by hand because the loop is called directly here.
    attack->loopState = true;
    attack->DoLoop(*attacker->fsm());
    EXPECT_FALSE(attack->attackInfos.front().executing || ofThePass.executing);
    EXPECT_FALSE(attacker->ContainsInvincibleStatus(InvincibleStatusMask::Invincible));
  }
  Enter(*attacker, "Idle");
  EXPECT_EQ(attacker->GetComponent<VTColliderProxy>()->Layer(), GameLayer::ID::Monster());
  // Had a later round taken the enlarged body for the original one, its size would show here.
  EXPECT_EQ(attacker->GetComponent<VTColliderProxy>()->radius(), LFloat::half);
  EXPECT_FALSE(attacker->ContainsStatus(CharacterStatusMask::IgnoreAttackDetection));
}

TEST_F(AttackState, ABodyOfAnotherSizeIsAsDesignedAfterwards) {
  VTColliderProxy& body = *attacker->GetComponent<VTColliderProxy>();
  // Doubling the fighter makes its radius of one half 1, and the attack makes that 1.5. Leaving
  // must lead back to 1, even if the controller was set up anew while the body was enlarged.
  attacker->transform3D()->globalScale(V(2, 2, 2));
  attack->collisionSize = true;
  attack->overrideScale = F(1.5);
  for (const bool isPlacedAnew : {false, true}) {
    Enter(*attacker, "Attack01");
    EXPECT_EQ(body.radius(), F(1.5));
    if (isPlacedAnew) attacker->InitController();
    Enter(*attacker, "Idle");
    EXPECT_EQ(body.radius(), LFloat::one) << isPlacedAnew;
    EXPECT_EQ(body.Height(), LFloat(4)) << isPlacedAnew;
  }
}

// The input keeps the charge of the last attack.
TEST_F(AttackState, OnlyAChargedAttackHitsHarder) {
  Player& player = AddPlayer("Player", V(9, 0, 0), 1);
  auto& weapon = world.CreateObject("Hammer").AddComponent<Weapon>();
  weapon.player = &player;
  player.weapon = &weapon;
  for (const char* const state : {"Smash", "Kick"}) {
    auto& skill = *weapon.weaponSkills.emplace_back(std::make_shared<SkillInitiativeData>());
    skill.stateName = state;
    skill.storagePowerType = skill.stateName == "Smash" ? 1 : 0;
    skill.maxStoreMultiple = LFloat(skill.storagePowerType * 3);
  }
  LockstepInput release;
  release.key = BattleKeyType::Attack;
  release.state = BattleKeyState::KeyUp;
  // The half charge stays in the input for all four states, so an uncharged attack has to ignore
  // it by itself.
  release.storageValue = LFloat::half;
  player.GetInputManager().ApplyInputs({&release, 1}, player.playerID());
  const engine::LogCapture log;
  AddState<ArenaIdle>(player, "Idle", 20, "Loop");
  // Content may end the charge in a state of any name.
  for (const auto& [name, multiple] : {std::pair("Smash", 3), {"Kick", 0}, {"Skill01", 0}, {"Release", 3}}) {
    auto& state = AddState<AttackStateEx>(player, name, 40);
    AttackInfo& window = state.attackInfos.emplace_back();
    Tick();
    Enter(player, name);
    Tick();
    // Release and Skill01 both lack an entry among the weapon's skills, yet Release takes the
    // charge and Skill01 does not.
    EXPECT_EQ(window.maxStoreMultiple, LFloat(multiple)) << name;
    EXPECT_EQ(window.storageValue, multiple > 0 ? LFloat::half : LFloat::zero) << name;
  }
}

TEST_F(AttackState, NothingBeginsOnceAHookHasEndedIt) {
  AddWindow(10, 20);
  attacker->onAttackBoxTriggered.Clear();
  struct Leaver {
    static void Leave(FightableCharacter& fighter) { Enter(fighter, "Idle"); }
  };
  // The command falls on frame 10, where both windows are due. Its hook leaves the attack before
  // they open, and the rest of that tick must not open them in a state already left.
  attack->characterCommands = {{{CharacterCommand::Target::Superior, "leave"}, 10}};
  attacker->onCharacterCommand.Add([&](const std::string&) { Leaver::Leave(*attacker); });
  Enter(*attacker, "Attack01");
  Tick(12);
  EXPECT_EQ(StateOf(*attacker), "Idle");
  for (const AttackInfo& window : attack->attackInfos) EXPECT_FALSE(window.executing);
  EXPECT_EQ(Lost(), 0);
}

TEST_F(AttackState, LetsNobodyWalkWhoIsLocked) {
  Player& archer = AddPlayer("Archer", V(20, 0, 0), 1);
  AddState<ArenaIdle>(archer, "Idle", 20, "Loop");
  auto& shot = AddState<AttackStateEx>(archer, "Shot", 60);
  shot.enableFreeMove = true;
  shot.freeMove.moveSpeedRatio = LFloat::one;
  Tick();
  Enter(archer, "Shot");
  archer.GetInputManager().SetBattleKey(BattleKeyType::Move, BattleKeyState::KeyDown);
  archer.GetInputManager().SetRawMoveDir(LVector3::right);
  Tick(5);
  const LVector3 place = At(archer);
  EXPECT_GT(place.x, F(20.5));
  // The move key and the direction stay held, so nothing but the lock stops the archer.
  archer.LockCharacter(true);
  Tick(5);
  EXPECT_EQ(At(archer), place);
  EXPECT_EQ(StateOf(archer), "Shot");
}

// The hits that its end still brings may be answered.
TEST_F(AttackState, WhoDiesOfLeavingItStaysDead) {
  AddState<DeadStateEx>(*attacker, "Dead", 20);
  // Leaving resolves the pending hit, and the victim's hook kills the attacker inside that change.
  // The outer change to Idle must then give way, and death must be noted once.
  victim->onAttacked.Add([&](const FightContext&) { attacker->Kill(false); });
  Enter(*attacker, "Attack01");
  Tick(10);
  Enter(*attacker, "Idle");
  EXPECT_EQ(StateOf(*attacker), "Dead");
  Tick(30);
  EXPECT_THAT(attacker->notes, ElementsAre("dead state", "dead state over"));
}

// Also back into itself, while others of its windows are still open.
TEST_F(AttackState, ItsLastHitsMayLeadAnywhere) {
  AddWindow(10, 14);
  attack->allowLoop = true;
  attack->loopChangeState = false;
  attack->loopEndFrame = 10;
  std::string next;
  victim->onAttacked.Add([&](const FightContext&) {
    // The wish is emptied before it is carried out, so the hit of the second window finds nothing
    // to do and cannot start another change.
    if (!next.empty()) Enter(*attacker, std::exchange(next, {}));
  });
  for (const char* const to : {"Idle", "Attack01"}) {
    for (const bool loops : {true, false}) {
      Enter(*attacker, "Attack01");
      Tick(10);
      next = to;
      if (loops) {
        attack->loopState = true;
        attack->DoLoop(*attacker->fsm());
      } else {
        Enter(*attacker, "Idle");
      }
      // An empty wish proves that the hit did come, without which the checks below would mean
      // little.
      EXPECT_EQ(next, "") << "hit";
      EXPECT_THAT(engine::ObjectPool::Find(PoolKey::AttackBox)->GetSpawned(), IsEmpty()) << to << loops;
      // Which state wins is left open here. The flag just has to agree with it.
      EXPECT_EQ(attacker->isAttacking, StateOf(*attacker) == "Attack01") << to << loops;
      Enter(*attacker, "Idle");
    }
  }
}

// The first one ends the attack, which resolves the hit on the second inside its own.
TEST_F(AttackState, EachTargetIsPushedItsOwnWay) {
  ArenaFighter& right = AddFighter("Right", V(0.8, 0, 1), 2);
  AddState<ArenaIdle>(right, "Idle", 20, "Loop");
  victim->transform3D()->position(V(-0.8, 0, 1));
  // The first hit leaves the attack, so the second is resolved within the first. If they shared
  // one direction, both fighters would flinch to the same side instead of left and right.
  victim->onAttacked.Add([&](const FightContext&) { Enter(*attacker, "Idle"); });
  Enter(*attacker, "Attack01");
  Tick(14);
  EXPECT_LT(victim->flinchDirection.x, LFloat::zero);
  EXPECT_GT(right.flinchDirection.x, LFloat::zero);
}

}  // namespace battle
