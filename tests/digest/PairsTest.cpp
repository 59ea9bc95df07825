/*
 * Lets two events overlap on one fighter, the hero, and demands that he can do afterwards exactly
 * what he could before. Describe turns his abilities into a text by letting him and his foe
 * strike, search and run. The test takes that text once at the start and compares it after every
 * pair of events. The same battle goes on while the texts agree, and a new one begins after a
 * mismatch, so that one fault isn't counted again in later pairs.
 */
#include <gmock/gmock.h>

#include "battle/actors/WeaponManager.h"
#include "battle/actors/states/StorageState.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/effects/ControlLogics.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Weapon.h"
#include "collision/VTPhysicsManager.h"
#include "digest/Brawl.h"
#include "tests/collision/Colliders.h"
#include "tests/digest/MoreEffects.h"

namespace digest {
namespace {

using namespace battle;
using Key = BattleKeyType;
using State = BattleKeyState;

// Two players of the sample who fight with swords. There is nobody else in the battle.
class Pairs : public testing::Test {
 protected:
  // Both functions get called for every event, so one that ends by itself needs an empty function
  // as its end.
  struct Event {
    const char* name;
    std::function<void()> begin, end;  // some end by themselves
  };

  // The effects are made once, while Begin runs again after each mismatch.
  Pairs() {
    MakeEffects();
    Begin();
  }
  ~Pairs() override { brawl.End(); }

  // The 99 seconds leave the ending of an effect to the test instead of the clock.
  static void MakeEffects() {
    MoreEffects effects;
    effects.Add<FreezeLogic>("Freeze", 99);
    effects.Add<InvisibilityLogic>("Cloak", 99);
    effects.Add<CharacterStatusLogic>("Ghost", 99).statusMask = CharacterStatusMask::IgnoreAttackDetection;
    effects.Add<OverrideInvincibleLogic>("Blessing", 99).invincibleStatus = InvincibleStatusMask::Invincible;
  }
  // Sets up everything that belongs to one battle. The hero is player 2 and the foe player 1.
  void Begin() {
    brawl.Begin(1, 2, 0);
    room = Room::current;
    foe = room->GetPlayer(1);
    hero = room->GetPlayer(2);
    // The protection of who comes back would last longer than the looks at what his death has left.
    hero->statusEffectOnRelive.clear();
    WeaponManager::ChangeWeapon(1);
    // The sword can be charged, too.
    auto& skills = hero->weapon->weaponSkills;
    // A copy of the first skill, so that changing it leaves the normal stroke alone. The copy is
    // complete before the list grows.
    SkillInitiativeData& heavy = *skills.emplace_back(std::make_shared<SkillInitiativeData>(*skills.front()));
    heavy.attackRangeType = 1;
    heavy.storagePowerType = StoragePowerType::Hurt;
    // The grass has radius 1 around (3, 4). The hero's usual place (0, 0) is 5 away, so he is
    // hidden only if he goes there.
    VTColliderProxy& area =
        Lockstep::Collision::MakeCollider("Grass", At(3, 4), Lockstep::Collision::SphereInfo(LFloat::one));
    area.IsTrigger = true;
    area.GetTransform().SetParent(&room->GetTransform());
    area.GetSceneObject().AddComponent<CloakGrass>();
    collision::VTPhysicsManager::instance->AddCollider(area);
    // A dodge: nothing finds or hurts him, and his body has another size and layer.
    auto& dodge = static_cast<AttackStateEx&>(*hero->GetStateByName("Whirlwind"));
    dodge.ignoreAttackDetectionInfos = {{0, 0}};
    dodge.overrideInvincibleStatus = dodge.overrideLayer = dodge.collisionSize = true;
    dodge.invincibleStatus = InvincibleStatusMask::Invincible;
    dodge.overrideScale = LFloat::half;
    if (hero->GetStateByName("StoragePre")) return;  // its object's last life had it too
    // The charging state borrows the animations of Idle, and its end trigger leads back to Idle.
    BaseState& idle = *hero->GetStateByName("Idle");
    auto& charge = idle.GetSceneObject().AddComponent<StorageState>();
    charge.name = "StoragePre";
    charge.animationStates = static_cast<CharacterBaseState&>(idle).animationStates;
    auto& end = idle.GetSceneObject().AddComponent<StateEndTrigger>();
    end.transitionState = &idle;
    charge.triggers = {&end};
    hero->fsm()->states.emplace_back(&charge);
  }

  static LVector3 At(int32_t x, int32_t z) { return {LFloat(x), LFloat::zero, LFloat(z)}; }
  static void Tick(int32_t ticks) {
    for (; ticks > 0; --ticks) LockstepManager::Instance->ExecuteOneDefaultFrame();
  }
  void Press(const Player& player, Key key, State state, const LVector3& dir = {}) {
    const LockstepInput input{key, state, dir, {}, 0, {}};
    room->ApplyInputs(player.playerID(), {&input, 1});
  }
  // One unit apart and looking at each other, so that a sword reaches.
  void StandFaceToFace() {
    hero->moveAgent()->TeleportAnyway(At(0, 0));
    hero->moveAgent()->LookTo(LVector3::forward);
    foe->moveAgent()->TeleportAnyway(At(0, 1));
    foe->moveAgent()->LookTo(LVector3::back);
    Tick(1);
  }
  // What the victim loses.
  int32_t Strike(const Player& attacker, Player& victim) {
    StandFaceToFace();
    // Full health before the blow makes the difference the whole loss: 370 left of 400 gives 30.
    // Filling it up again afterwards keeps one measurement from affecting the next.
    victim.ChangeHP(victim.maxHP(), nullptr, ChangeStatus::None);
    Press(attacker, Key::Attack, State::KeyDown);
    Tick(1);
    Press(attacker, Key::Attack, State::KeyUp);
    Tick(40);
    const int32_t lost = victim.maxHP() - victim.curHP();
    victim.ChangeHP(victim.maxHP(), nullptr, ChangeStatus::None);
    return lost;
  }
  // What the hero can do, and what can be done to him.
  std::string Describe() {
    Tick(40);  // attacks and falls end by themselves
    std::string text = hero->GetCurrentStateName();
    text += engine::Format(", hurt by {0}", Strike(*foe, *hero));
    text += engine::Format(", hits for {0}", Strike(*hero, *foe));
    // The strikes may have moved them, so the search for an opponent starts from the known places
    // again.
    StandFaceToFace();
    const FightableCharacter* const found =
        FactionManager::Instance->FindLOpponent(foe.Get(), {}, {}, CharacterFindMode::Closest);
    text += engine::Format(", {0}, {1}", found == hero.Get() ? "found" : "not found",
                           hero->IsVisible() && !hero->IsInCloakGrass() ? "seen" : "hidden");
    // An inactive weapon counts as none and gives 0, like a missing one.
    text += engine::Format(", with {0}", hero->weapon && hero->weapon->GetSceneObject().IsActiveInHierarchy()
                                             ? hero->weapon->weaponID
                                             : 0);
    // The direction has to be there before the key for moving goes down.
    Press(*hero, Key::ChangeDir, State::KeyNone, LVector3::right);
    Press(*hero, Key::Move, State::KeyDown);
    Tick(10);
    text += engine::Format(", in {0}", hero->GetCurrentStateName());
    Press(*hero, Key::Move, State::KeyUp);
    Tick(1);
    // Position and state are read a tick after the key went up, so a hero who keeps running shows
    // in the text.
    const auto& body = *hero->GetComponent<VTColliderProxy>();
    return text + engine::Format(" to {0}, then in {1}; body {2} on layer {3}",
                                 hero->transform3D()->position().x, hero->GetCurrentStateName(),
                                 body.radius(), body.Layer());
  }

  Event Effect(const char* name) {
    return {name, [=, this] { hero->AddStatusEffect(name, nullptr); },
            [=, this] { hero->RemoveStatusEffect(name); }};
  }
  Event Hold(const char* name, Key key) {
    return {name, [=, this] { Press(*hero, key, State::KeyDown); },
            [=, this] { Press(*hero, key, State::KeyUp); }};
  }
  Event Enter(const char* name, const char* state) {
    return {name, [=, this] { hero->ChangeStateByName(state); }, [] {}};
  }

  Brawl brawl;
  // The events look at these members when they run, so after another Begin they act on the new
  // battle's hero.
  engine::Ref<Room> room;
  engine::Ref<Player> hero, foe;
};

}  // namespace

// Each begins while another lasts, or as that ends.
TEST_F(Pairs, WhatHappensToAFighterLeavesNoTrace) {
  // Changing twice brings back the first weapon, so the same function serves as beginning and end.
  const auto changeWeapon = [] { WeaponManager::ChangeWeapon(2); };
  const Event events[] = {
      Hold("runs", Key::Move),
      Hold("attacks", Key::Attack),
      {"charges",
       [&] {
         Press(*hero, Key::Attack, State::KeyDown);
         LockstepManager::Instance->InvokeInputNetEvent(10001, {}, 2);
       },
       [&] { Press(*hero, Key::Attack, State::KeyUp); }},
      Enter("dodges", "Whirlwind"),
      Enter("is hit", "Injury"),
      {"is pushed", [&] { hero->moveAgent()->Move(At(0, -1), LFloat::half, true); }, [] {}},
      {"changes weapons", changeWeapon, changeWeapon},
      {"hides in grass", [&] { hero->moveAgent()->Teleport(At(3, 4)); },
       [&] { hero->moveAgent()->Teleport(At(0, 0)); }},
      {"watches a cutscene", [&] { room->Pause(); }, [&] { room->Resume(); }},
      {"dies", [&] { hero->Kill(false); }, [&] { room->RelivePlayer(2); }},
      Effect("Stun"),
      Effect("Freeze"),
      Effect("Slow"),
      Effect("Cloak"),
      Effect("Ghost"),
      Effect("Blessing"),
  };
  // With events A and B, the orders are: A begins, B begins, A ends, B ends; then A begins, B
  // begins, B ends, A ends; and last A begins, A ends, B begins, B ends. In the last one no tick
  // passes between the end of A and the beginning of B.
  enum Order { FirstEndsFirst, SecondEndsFirst, OneAfterTheOther };
  const std::string normal = Describe();
  // Describing must not leave a trace itself, or every later difference would be blamed on the
  // events.
  ASSERT_EQ(Describe(), normal);
  for (const Event& first : events) {
    for (const Event& second : events) {
      for (const Order order : {FirstEndsFirst, SecondEndsFirst, OneAfterTheOther}) {
        // With 0 ticks, all beginnings and ends fall between two frames. The 16 events give 16 *
        // 15 ordered pairs, and with 3 orders and 3 lengths that makes 2160 cases.
        for (const int32_t ticks : {0, 2, 25}) {
          if (&first == &second) continue;
          first.begin();
          Tick(ticks);
          if (order == OneAfterTheOther) first.end();
          second.begin();
          Tick(ticks);
          if (order == FirstEndsFirst) first.end();
          if (order == SecondEndsFirst) second.end();
          Tick(ticks);
          if (order == SecondEndsFirst) first.end();
          if (order != SecondEndsFirst) second.end();
          const std::string now = Describe();
          EXPECT_EQ(now, normal) << first.name << ", then " << second.name << "; order " << order << ", "
                                 << ticks << " ticks each";
          // What went wrong would spoil the following cases too, so they get a fresh battle.
          if (now == normal) continue;
          brawl.End();
          Begin();
        }
      }
    }
  }
}

}  // namespace digest
