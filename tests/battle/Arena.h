// A small battle for tests: fighters on a floor, stepped like the real one. Their animations are only
// lengths.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/combat/AttackBoxPool.h"
#include "battle/combat/CharacterAttackBox.h"
#include "battle/combat/Damage.h"
#include "battle/combat/Types.h"
#include "battle/data/DataTypes.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Types.h"
#include "battle/fighters/VTMoveAgentAI.h"
#include "battle/fighters/ports/Battlefield.h"
#include "collision/VTPhysicsManager.h"
#include "core/Messenger.h"
#include "core/UtilExRandom.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "tests/collision/Colliders.h"
#include "tests/collision/Values.h"
#include "tests/lockstep/BattleTime.h"

namespace battle {

using Lockstep::Collision::F;
using Lockstep::Collision::Real;
using Lockstep::Collision::V;

// Finds a clip for every name. Clips whose names begin with "Loop" are played in a loop.
class ArenaClips final : public AnimationClips {
 public:
  static void Describe(engine::TypeBuilder<ArenaClips>& type) {
    type.Name("Test.ArenaClips").Base<AnimationClips>();
  }
  std::optional<Clip> FindClip(std::string_view name, int32_t) const override {
    return Clip{name.starts_with("Loop")};
  }
  void SetTime(std::string_view, int32_t, float) override {}
  void SetSpeed(std::string_view, int32_t, float) override {}
  float GetSpeed(std::string_view, int32_t) const override { return 1; }
};

class ArenaReceiver final : public LayeredAnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<ArenaReceiver>& type) {
    type.Name("Test.ArenaReceiver").Base<LayeredAnimationReceiver>();
  }
  void OnAnimationState(const AIAnimationState& animation) override { shown = animation.name; }
  void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) override {
    shown = animations.front()->name;
  }
  std::string shown;
};

// Stands in for monsters and other fighters that no player controls.
class ArenaFighter final : public FightableCharacter {
 public:
  static void Describe(engine::TypeBuilder<ArenaFighter>& type) {
    type.Name("Test.ArenaFighter").Base<FightableCharacter>();
  }
  bool isMonster() const override { return true; }
  void Clone(const LVector3& position, const std::string& defaultState) override {
    clones.emplace_back(position, defaultState);
  }
  void OnDeadStateBegin() override { notes.push_back("dead state"); }
  void OnDeadStateEnd() override { notes.push_back("dead state over"); }
  std::vector<std::pair<LVector3, std::string>> clones;
  std::vector<std::string> notes;
};

// A state that does nothing and never ends by itself.
class ArenaIdle final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<ArenaIdle>& type) {
    type.Name("Test.ArenaIdle").Base<CharacterBaseState>();
  }
  StateKind GetKind() const override { return StateKind::Idle; }
};

class Arena : public testing::Test, public Battlefield {
 protected:
  Arena() {
    using N = GameLayer::Name;
    engine::Layers::SetNames(
        {N::Default, N::Float, N::Player, N::SelfPlayer, N::Monster, N::AttackBox, N::Ground, N::Wall});
    collision::VTPhysicsManager::New().Clear();
    UtilEx::ResetSeed();
    battleValues = {};
    RegisterDataTypes();
    RegisterFighterTypes();
    RegisterCombatTypes();
    engine::AddTypes<ArenaClips, ArenaReceiver, ArenaFighter, ArenaIdle, VTMoveAgentAI>();
    Battlefield::current = this;
    settings = &world.CreateObject("Settings").AddComponent<GameGlobalSettings>();
    GameGlobalSettings::Instance = settings;
    MakeAttackBoxes();
    VTColliderProxy& floor = Lockstep::Collision::MakeCollider(
        "Floor", V(0, -0.5, 0), Lockstep::Collision::BoxInfo(V(200, 1, 200)), true);
    floor.GetSceneObject().SetLayer(GameLayer::ID::Ground());
    collision::VTPhysicsManager::instance->AddCollider(floor);
  }
  ~Arena() override {
    AttackBoxPool::Uninit();
    Battlefield::current = nullptr;
    collision::VTPhysicsManager::instance->Clear();
    SkillDataManager::Clear();
    core::Messenger::Cleanup();
    engine::Layers::SetNames({});
    battleValues = {};
  }

  // ---- Who is there

  template <class Agent = VTCharacterMoveAgent>
  ArenaFighter& AddFighter(const std::string& name, const LVector3& position, int32_t faction) {
    return Add<ArenaFighter, Agent>(name, position, faction);
  }
  template <class Agent = VTCharacterMoveAgent>
  Player& AddPlayer(const std::string& name, const LVector3& position, int32_t faction) {
    Player& player = Add<Player, Agent>(name, position, faction);
    player.playerData.playerID = player.networkID();
    player.playerData.moveSpeed = LFloat(4);
    player.playerData.maxHP = 100;
    player.playerData.attack = 10;
    return player;
  }
  // For components that a fighter needs from its creation on.
  virtual void Prepare(engine::SceneObject& /*fighter*/) {}
  // A state with one animation of so many ticks; the first one is entered in the first tick.
  template <class State>
  State& AddState(FightableCharacter& fighter, const std::string& name, int32_t ticks,
                  const std::string& clip = "Once", LFloat speed = LFloat::one) {
    engine::SceneObject& object = fighter.GetSceneObject();
    auto& animation = object.AddComponent<AIAnimationState>();
    animation.name = clip;
    animation.length = kTick * ticks;
    engine::Component& added = object.AddComponent(engine::TypeOf<State>(), [&](engine::Component& state) {
      static_cast<State&>(state).name = name;
      static_cast<State&>(state).movementSpeed = speed;
      static_cast<State&>(state).animationStates = {&animation};
    });
    AIBehaviors& machine = *object.GetComponent<AIBehaviors>();
    machine.states.emplace_back(&static_cast<State&>(added));
    if (!machine.initialState) machine.initialState = machine.states.back();
    return static_cast<State&>(added);
  }

  // ---- Time

  void Tick(int32_t ticks = 1) {
    for (; ticks > 0; --ticks) {
      BattleTime::Tick();
      const auto walked = fighters;
      for (const auto& fighter : walked) {
        if (fighter && fighter->GetSceneObject().IsActiveSelf()) fighter->OnFixedUpdate();
      }
      collision::VTPhysicsManager::instance->DoUpdate();
      world.Settle();
    }
  }
  static void Enter(FightableCharacter& fighter, const std::string& state) {
    fighter.fsm()->ChangeActiveStateByName(state, nullptr);
  }
  static std::string StateOf(const FightableCharacter& fighter) { return fighter.GetCurrentStateName(); }
  static LVector3 At(const FightableCharacter& fighter) { return fighter.transform3D()->position(); }

  // ---- The battle, as fighters ask for it

  bool IsInBattleRoom() const override { return true; }
  const std::vector<engine::Ref<FightableCharacter>>& GetFightableCharacters() const override {
    return fighters;
  }
  const std::vector<engine::Ref<Player>>& GetRealPlayers() override { return players; }
  bool HasCharacter(const Character& character) const override {
    return std::ranges::any_of(fighters, [&](const auto& fighter) { return fighter.Get() == &character; });
  }
  battle::Player* GetPlayer(int32_t playerID) const override {
    for (const auto& player : players) {
      if (player && player->playerID() == playerID) return player.Get();
    }
    return nullptr;
  }

  BattleTime time;
  engine::World world;
  engine::Ref<GameGlobalSettings> settings;
  std::vector<engine::Ref<FightableCharacter>> fighters;
  std::vector<engine::Ref<Player>> players;

 protected:
  // Outside the arena still, or for good as a template.
  template <class Fighter, class Agent = VTCharacterMoveAgent>
  Fighter& MakeFighter(const std::string& name) {
    engine::SceneObject& object = world.CreateBlank(name);
    object.AddComponent<VTTransform>();
    object.AddComponent<VTColliderProxy>().allColliderInfos = {
        Lockstep::Collision::CapsuleInfo(LFloat::half, LFloat::two)};
    object.AddComponent<SCharacterController>();
    object.AddComponent<Agent>();
    auto& machine = object.AddComponent<AIBehaviors>();
    object.AddComponent<ArenaClips>();
    machine.animationCallbackComponent = &object.AddComponent<ArenaReceiver>();
    object.AddComponent<CharacterAttackController>();
    object.AddComponent<Damage>();
    Prepare(object);
    return object.AddComponent<Fighter>();
  }

 private:
  template <class Fighter, class Agent>
  Fighter& Add(const std::string& name, const LVector3& position, int32_t faction) {
    Fighter& fighter = MakeFighter<Fighter, Agent>(name);
    world.Place(fighter.GetSceneObject());
    fighter.transform3D()->position(position);
    fighter.networkID(static_cast<int32_t>(fighters.size()) + 1);
    fighter.faction(faction);
    static_cast<FightableCharacter&>(fighter).attack(10);
    fighters.emplace_back(&fighter);
    if constexpr (std::is_same_v<Fighter, Player>) players.emplace_back(&fighter);
    fighter.InitController();
    return fighter;
  }

  void MakeAttackBoxes() {
    const auto make = [&](const char* name, const Lockstep::Collision::ColliderInfo& shape) {
      engine::SceneObject& box = world.CreateBlank(name);
      box.SetLayer(GameLayer::ID::AttackBox());
      box.AddComponent<VTTransform>();
      auto& collider = box.AddComponent<VTColliderProxy>();
      collider.allColliderInfos = {shape};
      collider.IsTrigger = true;
      box.AddComponent<CharacterAttackBox>();
      return &box;
    };
    auto& options = settings->characterOptions;
    options.attackBoxCube =
        make("Cube", Lockstep::Collision::BoxInfo(V(1, 1, 1), Lockstep::Collision::EColType::OBB));
    options.attackBoxSphere = make("Sphere", Lockstep::Collision::SphereInfo(LFloat::one));
    AttackBoxPool::Init(engine::ObjectPool::Create(PoolKey::AttackBox));
  }
};

}  // namespace battle
