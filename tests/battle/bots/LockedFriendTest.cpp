// Healers lock friends. Whoever then looks for an opponent must not get the friend.
#include "battle/actors/states/SatelliteState.h"
#include "battle/actors/states/TeleportState.h"
#include "battle/bots/AIStates.h"
#include "battle/bots/Types.h"
#include "battle/combat/projectiles/ProjectileController.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/combat/projectiles/ProjectileStatusEffectState.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffectState.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/Types.h"
#include "battle/stage/Types.h"
#include "battle/stage/events/StageRandomEffect.h"
#include "battle/stage/props/BlockState.h"
#include "navigation/NavMeshManager.h"
#include "tests/battle/RoomArena.h"
#include "tests/navigation/Meshes.h"

namespace battle {
namespace {

// The healer stands between a patient of its own faction and an enemy, 0.9 from each, so distance
// cannot decide between them. The tests lock the patient and then see whom a state or an effect
// picks.
class LockedFriend : public RoomArena {
 protected:
  LockedFriend() {
    RegisterEffectTypes();
    RegisterStageTypes();
    RegisterBotTypes();
    navigation::NavMeshManager::DoInit(navigation::MakeFloor({9, 9}).ToText());
    AddPlace<RoomPlayerPlacer>("Elsewhere", V(0, 0, 0)).limitedFaction = 9;
    engine::SceneObject& effects = world.CreateBlank("Effects");
    auto& poison = effects.AddComponent<StatusEffectEx>();
    poison.name = "Poison";
    // A minute outlasts every test here, so a fighter that has lost the effect did not lose it
    // through time.
    poison.duration = LFloat(60);
    effects.AddComponent<StatusEffectManager>().statusEffects = {&poison};
    world.CreateObject("StatusEffects").AddComponent<StatusEffects>().commonEffectPrefabs = {&effects};
    StatusEffectDataManager::Init(Table("{{name = 'Poison', level = 1}}"));
    // The effect of the stage is described apart from the status effect itself, and the two are
    // joined by name and level.
    StatusEffectDataManager::InitStagerandomEffect(Table("{{name = 'Poison', level = 1, targetType = 1}}"));
    healer = &AddPlayer<VTMoveAgentAI>("Healer", V(9, 0, 9), 1);
    patient = &AddPlayer("Patient", V(9, 0, 9.9), 1);
    enemy = &AddPlayer("Enemy", V(9, 0, 8.1), 2);
    for (const auto& player : players) AddState<ArenaIdle>(*player, "Idle", 20, "Loop");
  }
  ~LockedFriend() override {
    // The mesh and the effect tables are set through static calls and would outlive the fixture,
    // so both are emptied for the tests that follow.
    navigation::NavMeshManager::DoInit("{}");
    StatusEffectDataManager::Clear();
  }
  // A virtual call made while the constructor's body runs already lands here, since the object is
  // a LockedFriend by then. An override in a class derived from this one would not be reached that
  // early.
  void Prepare(engine::SceneObject& fighter) override { fighter.AddComponent<StatusController>(); }

  // The names come in the order of the players, each followed by a space. With both others
  // poisoned the result is "Patient Enemy ".
  std::string GetPoisoned() const {
    std::string names;
    for (const auto& player : players) {
      if (player->ContainsStatusEffect("Poison")) names += player->GetSceneObject().GetName() + " ";
    }
    return names;
  }

  engine::Ref<Player> healer, patient, enemy;
};

}  // namespace

TEST_F(LockedFriend, IsNeitherFollowedNorAvoidedAsAnOpponent) {
  AddState<FleeStateEx>(*healer, "Flee", 99);
  AddState<FollowStateEx>(*healer, "Follow", 99);
  AddState<TeleportState>(*healer, "Teleport", 99);
  AddState<BlockState>(*healer, "Block", 99);
  auto& satellite = AddState<SatelliteState>(*healer, "Satellite", 99);
  // Four entries, the added ones equal to the first, so AddState must have left at least one
  // animation.
  satellite.animationStates.resize(4, satellite.animationStates.front());
  // Patient and enemy are now 5 to either side of the healer, at x = 4 and x = 14. Turning towards
  // one is turning away from the other.
  patient->transform3D()->position(V(4, 0, 9));
  enemy->transform3D()->position(V(14, 0, 9));
  Open();
  // The result is 1 when the healer looks straight at the other and -1 when it looks straight
  // away. It starts at 0 for both, as the healer first looks along z.
  const auto ahead = [&](const FightableCharacter& other) {
    return LVector3::Dot(healer->transform3D()->forward(), (At(other) - At(*healer)).normalized());
  };
  for (const char* const state : {"Flee", "Follow", "Teleport", "Block", "Satellite"}) {
    // The states move and turn the healer, so place, direction and lock are restored before each
    // one.
    healer->moveAgent()->TeleportSimple(V(9, 0, 9));
    healer->transform3D()->LookRotation(LVector3::forward);
    healer->lockedOpponent(patient.Get());
    Enter(*healer, state);
    Tick(10);
    EXPECT_GT(ahead(*enemy), ahead(*patient)) << state;
  }
}

// A state gives its effect to whoever is locked, as it may be a blessing.
TEST_F(LockedFriend, GetsTheEffectOfAState) {
  auto& state = AddState<StatusEffectState>(*healer, "Bless", 99);
  state.targetType = StatusEffectState::TargetType::Opponent;
  state.detectionRadius = LFloat(5);
  state.effectName = "Poison";
  state.OnCreated();  // takes its settings over
  Open();
  Tick();
  // The order of the rounds matters. With the lock, the patient alone is affected though the enemy
  // is well within the radius of 5. Without it the enemy is found, and the patient still carries
  // the effect from the first round.
  for (const bool isLocked : {true, false}) {
    healer->lockedOpponent(isLocked ? patient.Get() : nullptr);
    Enter(*healer, "Bless");
    Tick(2);
    EXPECT_EQ(GetPoisoned(), isLocked ? "Patient " : "Patient Enemy ");
    Enter(*healer, "Idle");
  }
}

TEST_F(LockedFriend, GetsNoEffectsThatAreForOpponents) {
  Open();
  healer->lockedOpponent(patient.Get());
  // The check must stop the test when it fails, because the component is dereferenced just below.
  ASSERT_TRUE(StageRandomEffectLogic::Start({std::to_string(healer->playerID()) + ",0,0,"},
                                            engine::Json::Object({{"name", "Poison"}, {"level", 1}}),
                                            healer->playerID()));
  healer->GetComponent<StageRandomEffectLogic>()->OnFixedUpdate();
  EXPECT_EQ(GetPoisoned(), "Enemy ");

  // A cloud that takes the effect from those whom it has touched.
  engine::SceneObject& original = world.CreateBlank("Cloud");
  original.AddComponent<VTTransform>();
  original.AddComponent<ProjectileController>();
  auto& state = original.AddComponent<ProjectileStatusEffectState>();
  state.targetType = ProjectileStatusEffectState::TargetType::OwnerOpponent;
  state.duration = LFloat(9);
  state.removeOnEnd = true;
  state.effectName = "Poison";
  auto& machine = original.AddComponent<AIBehaviors>();
  machine.states = {&state};
  machine.initialState = &state;
  original.AddComponent<Projectile>();
  // Now both carry the effect, the enemy from the stage and the patient from this call. The cloud
  // takes it from the enemy alone, which shows whom it has touched.
  patient->AddStatusEffect("Poison", nullptr);
  auto& cloud = *ProjectileLauncher::Generate(&original, *healer->transform3D(), {healer, nullptr, {}, "", 0})
                     ->GetComponent<GameplayObject>();
  cloud.OnFixedUpdate();
  // Retiring the machine ends the state at once, long before its nine seconds are over, and so
  // brings about the removal.
  cloud.fsm()->Retire();
  EXPECT_EQ(GetPoisoned(), "Patient ");
}

}  // namespace battle
