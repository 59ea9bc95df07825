// Random fights with all that may happen to a fighter. Afterwards everybody alive must move, strike, be seen
// and be hit as before, and everybody who died must be gone. With FIGHTS=5000 in the environment it plays
// that many, with FIGHTS=13-13 only the 13th.
#include <gmock/gmock.h>

#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/PlayerResourceCache.h"
#include "battle/actors/WeaponManager.h"
#include "battle/combat/Damage.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/effects/ControlLogics.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "digest/Brawl.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "engine/lua/LuaState.h"
#include "tests/digest/MoreEffects.h"
#include "tests/digest/Ride.h"
#include "tests/support/Seeds.h"

namespace digest {
namespace {

using namespace battle;
using Key = BattleKeyType;
using State = BattleKeyState;

// These names must match the effects that the fixture's constructor adds.
constexpr const char* kEffects[] = {"Freeze", "Ice", "Root", "Silence", "Cloak", "Ghost"};
constexpr int32_t kSword = 1;
// Must equal the scrollID in the table that the constructor loads.
constexpr int32_t kScroll = 4;
// The expression kPlayers + 1 - id, used for "the other player", works for exactly two: 1 gives 2,
// and 2 gives 1.
constexpr int32_t kPlayers = 2;
constexpr int32_t kMonsters = 3;
constexpr int32_t kTroubleTicks = 200;
// Time for what the trouble started to run out by itself before anybody is examined.
constexpr int32_t kQuietTicks = 200;
constexpr int32_t kDyingTicks = 60;  // longer than anybody lies dead

// A fight has two phases: ticks with random trouble, then quiet ticks after the lasting trouble
// has been undone. The test then examines the survivors with the helpers below, which return a
// fault as text.
class RandomFights : public testing::Test {
 protected:
  RandomFights() {
    MoreEffects effects;
    effects.Add<FreezeLogic>("Freeze", 2);
    // Ice, Root and Silence bring transition rules with them. Examine later demands that none of
    // these are left in the state machine.
    effects.Add<FreezeLogic>("Ice", 2).transitionRules = {{{"Idle"}, {"Idle"}}};
    auto& root = effects.Add<StunLogic>("Root", 2);
    root.stunState = "Idle";
    root.transitionRules = {{{"*"}, {"Idle", "Bite", "Whirlwind", "Injury"}}};
    auto& silence = effects.Add<StunLogic>("Silence", 2);
    silence.stunState = "Idle";
    silence.transitionRules = {{{"*"}, {"Idle", "Run", "Hunt", "Stunned"}}};
    effects.Add<InvisibilityLogic>("Cloak", 2);
    effects.Add<CharacterStatusLogic>("Ghost", 2).statusMask = CharacterStatusMask::IgnoreAttackDetection;
    CustomizationData kept;
    kept.face = {
        "", "Scroll",
        &engine::Service<engine::World>().CreateBlank("Scroll").AddComponent<Scroll>().GetSceneObject(),
        nullptr};
    PlayerResourceCache::RegisterCache(-2, kept);
    // This text doesn't go through Format, so both braces reach Lua and make a list with one row.
    ScrollDataManager::InitScrollDataMap(MakeTable("{{scrollID = 4, prefab = 'Scroll'}}"));
  }

  // Runs the expression as a Lua chunk and takes its first result, so it must yield a table.
  static engine::ScriptTable MakeTable(const std::string& expression) {
    return engine::LuaState::current->DoString("return " + expression, "fights")
        .at(0)
        .As<engine::ScriptTable>();
  }
  // Gives 0 to count - 1, so count must be above 0. Pick(7) - 3, for example, lies between -3 and
  // 3. The remainder is taken by hand because the standard fixes the numbers of mt19937, but not
  // those of its distributions.
  int32_t Pick(int32_t count) { return static_cast<int32_t>(random_() % static_cast<uint32_t>(count)); }
  static LVector3 At(int32_t x, int32_t z) { return {LFloat(x), LFloat::zero, LFloat(z)}; }
  static void Tick(int32_t ticks) {
    for (; ticks > 0; --ticks) LockstepManager::Instance->ExecuteOneDefaultFrame();
  }
  // Looked up anew on each call, because ChangeBody replaces the player's object.
  static Player& GetPlayer(int32_t id) { return *Room::current->GetPlayer(id); }
  // Returns a copy, so callers may kill or move monsters while they walk through it.
  static std::vector<engine::Ref<FightableCharacter>> GetMonsters() {
    auto found = Room::current->GetFightableCharacters();
    std::erase_if(found, [](const auto& fighter) { return !fighter || !fighter->isMonster(); });
    return found;
  }
  static void Press(const Player& player, Key key, State state, const LVector3& dir = {}) {
    const LockstepInput input{key, state, dir, {}, 0, {}};
    Room::current->ApplyInputs(player.playerID(), {&input, 1});
  }
  static void Place(const FightableCharacter& fighter, const LVector3& place, const LVector3& direction) {
    fighter.moveAgent()->TeleportAnyway(place);
    fighter.moveAgent()->LookTo(direction);
  }

  // Either player may be the mount, and the other one rides. Nothing happens if one of them is
  // dead.
  void Mount() {
    const int32_t id = 1 + Pick(kPlayers);
    Player& mount = GetPlayer(id);
    Player& rider = GetPlayer(kPlayers + 1 - id);
    if (!mount.isDead && !rider.isDead) ride_ = Ride(mount, rider);
  }

  static void InitWeapons(int32_t id) {
    for (const int32_t slot : {0, 1}) WeaponManager::InitWeaponSkills(id, slot);
  }

  // Gives the player a new body, as scripts do for a change of looks.
  void ChangeBody(int32_t id) {
    if (ride_) return;  // the room doesn't know both
    const engine::Ref<Player> old = &GetPlayer(id);
    if (old->isDead) return;
    // The faction is read and the state saved before the pool takes the old body back. The state
    // is restored last, once the new body is initialized and has its weapons.
    const int32_t faction = old->faction();
    Room::current->SavePlayerState(id);
    engine::ObjectPool::Release(PoolKey::CREATURE, old->GetSceneObject());
    engine::SceneObject& object =
        *engine::ObjectPool::Find(PoolKey::CREATURE)->Spawn(&content_.Template("Hero"));
    Room::current->NameSpawned(object);
    Player& body = *object.GetComponent<Player>();
    // Format makes one brace out of two, so Lua sees a single table here. The slots count from 0,
    // so player 2 gets slot 1.
    body.Initialize(MakeTable(engine::Format("{{playerID = {0}, faction = {1}, slotIndex = {2}, maxHP = 400, "
                                             "maxSP = 100, attack = 30, moveSpeed = 40000}}",
                                             id, faction, id - 1)),
                    {});
    body.SetupComstomization({"", "", "", {1, 2}, 0}, {});
    InitWeapons(id);
    Room::current->ResetPlayerState(id);
  }

  // Something that happens to anybody, also to the dead.
  void Trouble() {
    const auto& fighters = Room::current->GetFightableCharacters();
    const engine::Ref<FightableCharacter> victim =
        fighters[static_cast<size_t>(Pick(static_cast<int32_t>(fighters.size())))];
    // The list can hold empty or inactive fighters. Such a draw simply passes without trouble.
    if (!victim || !victim->GetSceneObject().IsActiveSelf()) return;
    const int32_t id = 1 + Pick(kPlayers);
    // The numbers 0 to 12 have their own cases, so the default stands for 13 alone. Status effects
    // take three of the fourteen.
    switch (Pick(14)) {
      case 0:
      case 1:
      case 2:
        victim->AddStatusEffect(kEffects[static_cast<size_t>(Pick(std::size(kEffects)))], nullptr);
        return;
      case 3:
        return victim->moveAgent()->Move(At(Pick(7) - 3, Pick(7) - 3), LFloat::half, Pick(2) == 0);
      case 4:
        return victim->Kill(false);
      case 5:
        // The flag follows the room's pause, so that the end of the fight knows whether to resume.
        isPaused_ ? Room::current->Resume() : Room::current->Pause();
        isPaused_ = !isPaused_;
        return;
      case 6:
        return WeaponManager::ChangeWeapon(id);
      case 7:
        // A fighter without resilience gets 10 points first, so that damage of 0 to 19 can either
        // leave some or break it.
        if (victim->maxResilience == 0) victim->resilience = victim->maxResilience = 10;
        victim->GetComponent<Damage>()->OnResilienceDamage(static_cast<float>(Pick(20)), nullptr);
        return;
      case 8:
        return ride_ ? ride_.End() : Mount();
      case 9:
        return WeaponManager::ClearPlayerWeapons(id);
      case 10:
        return ScrollManager::BuyMount(id, kScroll, {});
      case 11:
        WeaponManager::PickWeapon(id, kSword + Pick(2), 900, {});
        return InitWeapons(id);
      case 12:
        return ChangeBody(id);
      default:
        // A script, or a late answer of the server. A mount that is killed by it would not return.
        if (ride_ && ride_.mount.Get() == victim.Get()) return;
        const auto& states = victim->fsm()->states;
        victim->ChangeActiveState(
            states[static_cast<size_t>(Pick(static_cast<int32_t>(states.size())))].Get());
    }
  }

  void Fight(uint32_t seed) {
    // The trouble and the battle both depend on the seed, so a failing fight can be repeated by
    // its number alone.
    random_.seed(seed);
    brawl_.Begin(seed, kPlayers, kMonsters);
    for (int32_t tick = 0; tick < kTroubleTicks; ++tick) {
      brawl_.Tick();
      // Trouble comes in about one tick out of four, so some 50 times in a fight.
      if (Pick(4) == 0) Trouble();
      // Ends the ride before the next tick once the mount has no health left. End also fills its
      // health up again.
      if (ride_ && ride_.mount->curHP() <= 0) ride_.End();
    }
    // The ride ends first, because the room has to know both players again before the loops below
    // ask for them.
    if (ride_) ride_.End();
    // The exchange also resets the flag, since the same fixture plays the next seed.
    if (std::exchange(isPaused_, false)) Room::current->Resume();
    for (int32_t id = 1; id <= kPlayers; ++id) {
      if (GetPlayer(id).isDead) Room::current->RelivePlayer(id);
      // Keys that were still held at the last tick would otherwise keep the players running or
      // striking.
      for (const Key key : {Key::Move, Key::Attack}) Press(GetPlayer(id), key, State::KeyUp);
    }
    for (int32_t id = 1; id <= kPlayers; ++id) {
      // The trouble may have taken or swapped weapons. Afterwards everybody has the sword in slot
      // 0, and whoever holds something else changes to his weapon.
      WeaponManager::EquipWeaponInSlot(id, kSword, 0, {});
      InitWeapons(id);
      if (GetPlayer(id).equipObj != GetPlayer(id).weapon) WeaponManager::ChangeWeapon(id);
    }
    for (int32_t tick = 0; tick < kQuietTicks; ++tick) {
      // Healing before every tick keeps the monsters from killing a player during the quiet time.
      for (int32_t id = 1; id <= kPlayers; ++id) Heal(GetPlayer(id));
      Tick(1);
    }
  }
  static void Heal(FightableCharacter& fighter) {
    fighter.ChangeHP(fighter.maxHP(), nullptr, ChangeStatus::None);
  }

  // ---- What must hold afterwards. Empty if all is well.

  static std::string Examine(FightableCharacter& fighter) {
    // Reports the first fault found. The texts follow the fighter's name in the failure message,
    // so they are written as predicates.
    if (!fighter.IsVisible()) return "isn't seen";
    if (!fighter.IsValid()) return "isn't found";
    if (fighter.locked) return "is locked";
    if (!fighter.fsm()->transitionRules.empty()) return "is bound";
    return "";
  }
  // Whether `attacker` hurts `victim` by pressing its key, while `victim` is held before it.
  static bool Strikes(const Player& attacker, FightableCharacter& victim) {
    bool isHurt = false;
    Heal(victim);
    Press(attacker, Key::Attack, State::KeyDown);
    for (int32_t tick = 0; tick < 60 && !isHurt; ++tick) {
      // Both are put back before each tick, so that neither pushes nor their own steps can carry
      // them out of reach.
      Place(attacker, At(0, 0), LVector3::forward);
      Place(victim, At(0, 1), LVector3::back);
      Tick(1);
      isHurt = victim.curHP() < victim.maxHP();
    }
    Press(attacker, Key::Attack, State::KeyUp);
    // Lets the stroke finish, so that it doesn't run into the next check.
    Tick(20);
    Heal(victim);
    return isHurt;
  }
  std::string ExamineWolf(FightableCharacter& wolf) {
    // The handler stays on the wolf after this method returns, so it counts in a member and not in
    // a local variable. Wolves examined earlier count in the same member, hence the reset.
    bites_ = 0;
    wolf.onAttacking.Add([this](const FightContext&) { ++bites_; });
    Place(wolf, At(3, 6), LVector3::back);
    for (int32_t tick = 0; tick < 300 && bites_ == 0; ++tick) {
      for (int32_t id = 1; id <= kPlayers; ++id) {
        // The players stand at (3, 0) and (4, 0), and the wolf starts at (3, 6). It is placed just
        // once, so it has to come over by itself to bite.
        Place(GetPlayer(id), At(2 + id, 0), LVector3::forward);
        Heal(GetPlayer(id));
      }
      Heal(wolf);
      Tick(1);
    }
    if (bites_ == 0) return "doesn't bite";
    Tick(20);
    return Strikes(GetPlayer(1), wolf) ? "" : "isn't hurt";
  }
  static std::string ExaminePlayer(Player& player, Player& other) {
    if (!Strikes(player, other)) return "doesn't strike";
    if (!Strikes(other, player)) return "isn't hurt";
    Place(player, At(0, 0), LVector3::forward);
    // From x = 0 the player must get beyond x = 1 within 10 ticks and still be in Run. Both are
    // read before the key goes up.
    Press(player, Key::ChangeDir, State::KeyNone, LVector3::right);
    Press(player, Key::Move, State::KeyDown);
    Tick(10);
    const bool runs =
        player.GetCurrentStateName() == "Run" && player.transform3D()->position().x > LFloat::one;
    Press(player, Key::Move, State::KeyUp);
    Tick(2);
    return runs ? "" : "doesn't run";
  }

  Brawl brawl_;
  SampleContent content_;
  std::mt19937 random_;
  bool isPaused_ = false;
  int32_t bites_ = 0;
  Ride ride_;
};

}  // namespace

TEST_F(RandomFights, LeaveNoTraceOnTheLivingAndNoneOfTheDead) {
  // Plays 20 fights unless the environment variable asks for others.
  ForEachSeed("FIGHTS", 20, [this](int32_t seed) {
    Fight(static_cast<uint32_t>(seed));
    // An empty fault means that all is well. A failure is recorded together with the dumps of the
    // fighter and his state machine, and the test goes on.
    const auto expectWell = [&](FightableCharacter& fighter, const std::string& fault) {
      if (fault.empty()) return;
      std::string state;
      fighter.DumpBuffer(state);
      fighter.fsm()->DumpBuffer(state);
      ADD_FAILURE() << fighter.GetSceneObject().GetName() << " " << fault << " after fight " << seed << ": "
                    << state;
    };
    using Wolves = std::vector<engine::LifeRef<FightableCharacter>>;
    // Whoever died must be gone after kDyingTicks, which shows in a reference that has become
    // empty.
    const auto expectGone = [&](const Wolves& dead) {
      Tick(kDyingTicks);
      for (const auto& wolf : dead) {
        if (wolf) expectWell(*wolf, "is dead and still there");
      }
    };
    Wolves living, dead;
    // Sorted before anything else is killed, so that `dead` holds just the victims of the fight
    // itself.
    for (const auto& wolf : GetMonsters()) (wolf->isDead ? dead : living).emplace_back(wolf);
    // Walks through a copy, because killing may change the room's own list.
    for (const auto& fighter : std::vector(Room::current->GetFightableCharacters())) {
      if (engine::As<Puppet>(fighter.Get())) fighter->Kill(false);
    }
    expectGone(dead);
    for (const auto& wolf : living) {
      // A wolf may have vanished or died since the sorting, as ticks have passed.
      if (!wolf || wolf->isDead) continue;
      const auto hold = [&](bool isHeld) {
        int32_t place = 0;
        for (const auto& other : GetMonsters()) {
          if (other == wolf.Get()) continue;
          other->LockCharacterAI(isHeld);
          // The others wait at x = -3, -6 and so on with z = 14, away from the wolf under
          // examination.
          Place(*other, At(--place * 3, 14), LVector3::forward);
        }
      };
      const std::string fault = Examine(*wolf);
      hold(true);
      expectWell(*wolf, fault.empty() ? ExamineWolf(*wolf) : fault);
      // Undone before the next wolf's turn, which has to act by itself.
      hold(false);
    }
    // Leaves the players alone for their own examination, and checks that healthy wolves disappear
    // as well when they die.
    for (const auto& wolf : living) {
      if (wolf) wolf->Kill(false);
    }
    expectGone(living);
    for (int32_t id = 1; id <= kPlayers; ++id) {
      Player& player = GetPlayer(id);
      const std::string fault = Examine(player);
      expectWell(player, fault.empty() ? ExaminePlayer(player, GetPlayer(kPlayers + 1 - id)) : fault);
    }
    EXPECT_THAT(brawl_.End(), testing::IsEmpty()) << "after fight " << seed;
  });
}

}  // namespace digest
