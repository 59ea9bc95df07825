// BattleTick/full: a tick of a whole room with the memory it takes: 10 players who run, 30 monsters who
// attack, five status effects on each, 50 projectiles in flight and 40 pieces of food.
#include <benchmark/benchmark.h>

#include "battle/actors/states/RunState.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/combat/projectiles/ProjectileState.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/effects/EnhancementLogics.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/Types.h"
#include "battle/effects/ValueLogics.h"
#include "battle/stage/Types.h"
#include "tests/battle/RoomArena.h"
#include "tests/collision/AllocationCount.h"

namespace battle {
namespace {

constexpr int32_t kEffects = 5;

class FullRoom final : public RoomArena {
 public:
  FullRoom() {
    RegisterEffectTypes();
    RegisterStageTypes();
    MakeEffects();
    MakeProjectile();
    FoodDataManager::InitFoodDataMap(Table("{{foodID = 1, foodType = 1, foodPickRadius = 1}}"));
    for (int32_t i = 0; i < 10; ++i) AddRunner(i);
    for (int32_t i = 0; i < 30; ++i) AddBiter(i);
    Open();
    for (int32_t i = 0; i < 40; ++i) PlaceFood(i);
    for (const auto& fighter : fighters) {
      for (int32_t i = 0; i < kEffects; ++i) fighter->AddStatusEffect("Effect" + std::to_string(i), nullptr);
    }
    for (int32_t i = 0; i < 50; ++i) {
      ProjectileLauncher::Generate(projectile_, *fighters[static_cast<size_t>(i % 40)]->transform3D(),
                                   {fighters[static_cast<size_t>(i % 40)], {}, {}, "Bite", 0});
    }
  }
  ~FullRoom() override { ClearItemTables(); }
  void TestBody() override {}
  using RoomArena::Tick;

 protected:
  void Prepare(engine::SceneObject& fighter) override { fighter.AddComponent<StatusController>(); }

 private:
  static LVector3 Place(int32_t index) { return V(index % 8 * 4 - 16, 0, index / 8 * 4 - 12); }

  void MakeEffects() {
    engine::SceneObject& templates = world.CreateBlank("Templates");
    auto& manager = templates.AddComponent<StatusEffectManager>();
    for (int32_t i = 0; i < kEffects; ++i) {
      auto& effect = templates.AddComponent<StatusEffectEx>();
      effect.name = "Effect" + std::to_string(i);
      effect.duration = LFloat::zero;
      auto& logic = templates.AddComponent<ChangeHPLogic>();
      logic.value = F(0.001);
      logic.interval = F(0.5);
      effect.subLogics.emplace_back(&logic);
      manager.statusEffects.emplace_back(&effect);
    }
    world.CreateObject("StatusEffects").AddComponent<StatusEffects>().commonEffectPrefabs = {&templates};
  }

  // Round and round, so that it is always in flight.
  void MakeProjectile() {
    projectile_ = &world.CreateBlank("Projectile");
    projectile_->AddComponent<VTTransform>();
    auto& flight = projectile_->AddComponent<ProjectileState>();
    flight.name = "Fly";
    flight.duration = LFloat(100000);
    flight.speed = F(0.01);
    auto& machine = projectile_->AddComponent<AIBehaviors>();
    machine.states = {&flight};
    machine.initialState = &flight;
    projectile_->AddComponent<Projectile>();
    projectile_->AddComponent<ProjectileController>();
  }

  void AddRunner(int32_t index) {
    Player& player = AddPlayer("Player" + std::to_string(index), Place(index), 1 + index % 2);
    player.playerData.maxHP = 1000000;
    AddState<RunState>(player, "Run", 16, "Loop");
    player.GetInputManager().OnBattleKeyLocal(BattleKeyType::Move, BattleKeyState::KeyDown);
    player.GetInputManager().SetRawMoveDir(index % 2 == 0 ? V(0, 0, 0.1) : V(0, 0, -0.1));
  }

  void AddBiter(int32_t index) {
    ArenaFighter& monster = AddFighter("Monster" + std::to_string(index), Place(10 + index), 9);
    monster.maxHP(1000000);
    monster.curHP(1000000);
    auto& bite = AddState<AttackStateEx>(monster, "Bite", 14, "Loop");
    bite.attackInfos.resize(1);
    bite.attackInfos[0].startFrame = 2;
    bite.attackInfos[0].endFrame = 10;
    bite.attackInfos[0].attackBoxType = AttackBoxType::Sphere;
  }

  void PlaceFood(int32_t index) {
    engine::SceneObject& object = world.CreateBlank("Food");
    object.AddComponent<VTTransform>();
    object.AddComponent<Food>();
    world.Place(object);
    Food& food = *object.GetComponent<Food>();
    food.transform3D()->position(V(index - 20, 0, 30));
    food.Init(PartRef<FoodSource>(), {1, 5000 + index});
  }

  engine::SceneObject* projectile_ = nullptr;
};

void Full(benchmark::State& state) {
  FullRoom room;
  // Until every list has found its size.
  room.Tick(400);
  const uint64_t before = Lockstep::Collision::CountAllocations();
  for (auto _ : state) room.Tick();
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Lockstep::Collision::CountAllocations() - before),
                         benchmark::Counter::kAvgIterations);
}
BENCHMARK(Full)->Name("BattleTick/full");

}  // namespace
}  // namespace battle
