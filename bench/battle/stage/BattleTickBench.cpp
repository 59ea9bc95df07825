// Ticks of a battle, and the memory that they allocate.
//   Characters/40      40 players run to and fro between 500 crates
//   Projectiles/50     50 arrows fly among 40 fighters
//   StatusEffects/200  only the updates of five status effects on each of 40 fighters
//   BattleTick/full    a whole room: 10 running players, 30 attacking monsters, five status effects on each
//                      fighter, 50 arrows and 40 pieces of food
#include <benchmark/benchmark.h>

#include "battle/actors/states/RunState.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/combat/projectiles/ProjectileState.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/effects/BuffActions.h"
#include "battle/effects/EnhancementLogics.h"
#include "battle/effects/LogicConditions.h"
#include "battle/effects/ShieldLogic.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/TriggerActionLogic.h"
#include "battle/effects/Types.h"
#include "battle/effects/ValueLogics.h"
#include "battle/stage/Types.h"
#include "tests/battle/RoomArena.h"
#include "tests/collision/AllocationCount.h"

namespace battle {
namespace {

// Five effects on each of 40 fighters give the 200 in the name of `StatusEffects/200`.
constexpr int32_t kEffects = 5;
constexpr int32_t kPeople = 40;
// All players and arrows turn round after this number of ticks.
constexpr int32_t kTurn = 40;

// A battle that the benchmarks fill and then drive. They add crates and fighters, call `Open()`,
// give effects and launch arrows, and then call `Step()` for each tick. The effects and the arrow
// are templates that the constructor makes, so they are ready before the first fighter is added.
class BenchRoom : public RoomArena {
 public:
  BenchRoom() {
    // The types are registered before `MakeEffects()` and `MakeArrow()` add components of them.
    RegisterEffectTypes();
    RegisterStageTypes();
    MakeEffects();
    MakeArrow();
  }
  // The base class is a test fixture. This empty body makes the class concrete, so that a
  // benchmark can create a room itself.
  void TestBody() override {}
  using Arena::AddState;
  using Arena::world;

  // Press the keys after the room has opened, because opening it releases all keys.
  void Open() {
    RoomArena::Open();
    for (const auto& player : players) {
      InputManager& input = player->GetInputManager();
      input.OnBattleKeyLocal(BattleKeyType::Move, BattleKeyState::KeyDown);
      // Players whose number is divisible by three run to the right, the others forward, so their
      // paths cross.
      input.SetRawMoveDir(player->playerID() % 3 == 0 ? LVector3::right : LVector3::forward);
    }
  }

  void Step() {
    // The counter rises first, so the turns come in ticks 40, 80 and so on, before the tick
    // itself. Runners and arrows therefore stay in the same area however long the benchmark runs.
    if (++tick_ % kTurn == 0) TurnRound();
    Tick();
  }

  void AddRunner(const LVector3& at) {
    // The last argument is 1 for the first fighter, 2 for the second and so on in turn, because
    // `fighters` doesn't contain the new player yet.
    Player& player = AddPlayer(NextName("Player"), at, 1 + static_cast<int32_t>(fighters.size()) % 2);
    player.playerData.maxHP = 1000000;
    player.curHP(1000000);
    AddState<RunState>(player, "Run", 16, "Loop");
  }
  ArenaFighter& AddMonster(const LVector3& at) {
    ArenaFighter& monster = AddFighter(NextName("Monster"), at, 9);
    // With a million points a fighter survives the attacks of a long run, so the load doesn't
    // shrink with time.
    monster.maxHP(1000000);
    monster.curHP(1000000);
    return monster;
  }
  void AddCrate(const LVector3& at) {
    VTColliderProxy& crate =
        Lockstep::Collision::MakeCollider("Crate", at, Lockstep::Collision::BoxInfo(LVector3::one), true);
    collision::VTPhysicsManager::instance->AddCollider(crate);
  }
  void GiveEffects() {
    for (const auto& fighter : fighters) {
      // These names must be the ones that `MakeEffects()` gives to its templates, from "Effect0"
      // to "Effect4".
      for (int32_t i = 0; i < kEffects; ++i) fighter->AddStatusEffect("Effect" + std::to_string(i), nullptr);
    }
  }
  // Each arrow hits all fighters in its way that aren't on its owner's side.
  void LaunchArrows(int32_t count) {
    for (int32_t i = 0; i < count; ++i) {
      // The last 30 fighters are monsters. Unlike players, they can shoot without a skill.
      const auto& owner = fighters[fighters.size() - 1 - static_cast<size_t>(i) % 30];
      engine::SceneObject* const arrow =
          ProjectileLauncher::Generate(arrow_, *owner->transform3D(), {owner, {}, {}, "Shot", 0});
      arrows_.emplace_back(arrow->GetComponent<GameplayObject>());
      // Spreads the arrows over 15 directions. z is -1.5, -0.5 or 0.5 and never zero, so the
      // direction always has a length, even where x is 0, as for arrow 7.
      arrows_.back()->transform3D()->LookRotation(V(i % 5 - 2, 0, i % 3 - 1.5));
    }
  }
  // Calls the controllers directly, without the rest of the tick, so that their share can be
  // measured alone.
  void StepEffects() {
    for (const auto& fighter : fighters) fighter->statusController()->OnFixedUpdate();
  }

  // ---- Values by which the benchmarks check that the battle runs as intended

  size_t CountFlying() const {
    // An arrow that has ended may be gone or merely inactive, so both are checked.
    return static_cast<size_t>(std::ranges::count_if(
        arrows_, [](const auto& arrow) { return arrow && arrow->GetSceneObject().IsActiveInHierarchy(); }));
  }
  size_t CountEffects() const {
    std::vector<std::string> names;
    for (const auto& fighter : fighters) fighter->GetAllStatusEffectNames(names);
    return names.size();
  }
  // Fighters come first and arrows after them. `Projectiles` relies on this order to find the
  // arrows, and comparing two lists by index works only if nothing was added in between.
  std::vector<LVector3> Places() const {
    std::vector<LVector3> places;
    for (const auto& fighter : fighters) places.push_back(At(*fighter));
    for (const auto& arrow : arrows_) places.push_back(arrow->transform3D()->position());
    return places;
  }

 protected:
  // `StepEffects()` uses this component of each fighter without checking for it.
  void Prepare(engine::SceneObject& fighter) override { fighter.AddComponent<StatusController>(); }

 private:
  std::string NextName(const char* kind) const { return kind + std::to_string(fighters.size()); }

  // Reverses whatever direction each one has now, so two turns restore the first direction. Arrows
  // that no longer exist are skipped.
  void TurnRound() {
    for (const auto& player : players) {
      player->GetInputManager().SetRawMoveDir(-player->GetInputManager().MoveDir());
    }
    for (const auto& arrow : arrows_) {
      if (arrow) arrow->transform3D()->LookRotation(-arrow->transform3D()->forward());
    }
  }

  // Puts the logic on the shared template object and links it to its effect. The caller then sets
  // its values through the returned reference.
  template <class Logic>
  Logic& AddLogic(engine::SceneObject& templates, StatusEffectEx& effect) {
    auto& logic = templates.AddComponent<Logic>();
    effect.subLogics.emplace_back(&logic);
    return logic;
  }

  // Creates five status effects of the kinds that are most common in real content.
  void MakeEffects() {
    engine::SceneObject& templates = world.CreateBlank("Templates");
    auto& manager = templates.AddComponent<StatusEffectManager>();
    std::array<StatusEffectEx*, kEffects> effects;
    for (int32_t i = 0; i < kEffects; ++i) {
      auto& effect = templates.AddComponent<StatusEffectEx>();
      effect.name = "Effect" + std::to_string(i);
      // Long enough to outlast the benchmark. `Effects` checks at its end that none has run out.
      effect.duration = LFloat(100000);
      manager.statusEffects.emplace_back(&effect);
      effects[static_cast<size_t>(i)] = &effect;
    }
    auto& poison = AddLogic<ChangeHPLogic>(templates, *effects[0]);
    // Takes one point at each interval, as a plain number and not as a share of the health.
    poison.value = -LFloat::one;
    poison.valueAsPercentage = false;
    poison.interval = LFloat::half;
    AddLogic<ShieldLogic>(templates, *effects[1]).value = LFloat::half;
    AddLogic<EnhancementLogic>(templates, *effects[2]).enhancement.moveSpeedEnh = F(0.1);
    auto& courage = AddLogic<AlterAttributeLogic>(templates, *effects[3]);
    courage.targetAttrItems = {{AlterAttributeLogic::Attr::attackEnh, F(0.5), LFloat::one, {}}};
    courage.valueSource = AlterAttributeLogic::ValueSource::Changed;
    courage.valueType = AlterAttributeLogic::ValueType::Ratio;
    auto& revenge = AddLogic<TriggerActionLogic>(templates, *effects[4]);
    auto& condition = templates.AddComponent<LogicBattleEventCondition>();
    condition.eventType = BattleEventFlag::OnDamaged;
    auto& action = templates.AddComponent<AddBuffAction>();
    // Damage to the fighter gives it "Effect2" again, the faster movement from above. The two are
    // linked only by this name.
    action.buffNames = {"Effect2"};
    revenge.conditions = {&condition};
    revenge.actions = {&action};
    world.CreateObject("StatusEffects").AddComponent<StatusEffects>().commonEffectPrefabs = {&templates};
  }

  // The template that `LaunchArrows()` copies. Its state machine has a single state, which is also
  // the initial one, so a launched arrow flies until it ends.
  void MakeArrow() {
    arrow_ = &world.CreateBlank("Arrow");
    arrow_->AddComponent<VTTransform>();
    auto& flight = arrow_->AddComponent<ProjectileState>();
    flight.name = "Fly";
    flight.duration = LFloat(100000);
    flight.speed = LFloat(8);
    flight.attackInfos.resize(1);
    flight.attackInfos[0].attackBoxType = AttackBoxType::Sphere;
    flight.attackInfos[0].sphereRadius = F(0.3);
    flight.attackInfos[0].endTime = 90000;
    auto& machine = arrow_->AddComponent<AIBehaviors>();
    machine.states = {&flight};
    machine.initialState = &flight;
    arrow_->AddComponent<Projectile>();
    arrow_->AddComponent<ProjectileController>();
  }

  engine::SceneObject* arrow_ = nullptr;
  std::vector<engine::Ref<GameplayObject>> arrows_;
  int32_t tick_ = 0;
};

// Rows of eight, 4 apart, by integer division. Index 13 is in column 5 of row 1: x = 5 * 4 - 16 =
// 4 and z = 1 * 4 - 12 = -8.
LVector3 InRows(int32_t index) {
  return V(index % 8 * 4 - 16, 0, index / 8 * 4 - 12);
}

// The counter of allocations is a running total, so its value from before the loop is subtracted.
// `kAvgIterations` divides the rest by the number of rounds, which gives the allocations of one
// step.
template <class Step>
void Measure(benchmark::State& state, Step step) {
  const uint64_t before = Lockstep::Collision::CountAllocations();
  for (auto _ : state) step();
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Lockstep::Collision::CountAllocations() - before),
                         benchmark::Counter::kAvgIterations);
}

// Runs the room until all its containers have reached their final size, so that they don't allocate any
// more.
void WarmUp(BenchRoom& room) {
  // 400 ticks contain ten turns. That is an even number, so everything moves in its first
  // direction again when the measurement starts.
  for (int32_t i = 0; i < 10 * kTurn; ++i) room.Step();
}

void Characters(benchmark::State& state) {
  BenchRoom room;
  // 20 rows of 25 crates, 3 apart: x goes from -36 to 36 and z from -30 to 27, which covers the
  // runners' places.
  for (int32_t i = 0; i < 500; ++i) room.AddCrate(V(i % 25 * 3 - 36, 0.5, i / 25 * 3 - 30));
  for (int32_t i = 0; i < kPeople; ++i) room.AddRunner(InRows(i) + V(1.5, 0, 1.5));
  room.Open();
  WarmUp(room);
  const auto before = room.Places();
  room.Step();
  const auto after = room.Places();
  size_t still = 0;
  // Compares the places before and after one tick. The number of fighters that didn't move is only
  // reported, because a runner may be stopped by a crate.
  for (size_t i = 0; i < after.size(); ++i) still += after[i] == before[i] ? 1 : 0;
  state.counters["still"] = static_cast<double>(still);
  Measure(state, [&] { room.Step(); });
}
BENCHMARK(Characters)->Name("Characters/40");

void Projectiles(benchmark::State& state) {
  BenchRoom room;
  for (int32_t i = 0; i < kPeople; ++i)
    room.AddState<ArenaIdle>(room.AddMonster(InRows(i)), "Idle", 20, "Loop");
  room.Open();
  room.LaunchArrows(50);
  WarmUp(room);
  const auto before = room.Places();
  room.Step();
  const auto after = room.Places();
  // The first 40 places are those of the monsters, which stand idle. Only the arrows after them
  // have to move.
  for (size_t i = kPeople; i < after.size(); ++i) {
    if (after[i] == before[i]) return state.SkipWithError("an arrow stands still");
  }
  Measure(state, [&] { room.Step(); });
  // Checked after the loop, because an arrow that ended on the way would have made the later ticks
  // cheaper.
  if (room.CountFlying() != 50) state.SkipWithError("arrows ended");
}
BENCHMARK(Projectiles)->Name("Projectiles/50");

void Effects(benchmark::State& state) {
  BenchRoom room;
  for (int32_t i = 0; i < kPeople; ++i)
    room.AddState<ArenaIdle>(room.AddMonster(InRows(i)), "Idle", 20, "Loop");
  room.Open();
  room.GiveEffects();
  // Warms up with whole ticks, although only the effects' part of a tick is measured afterwards.
  WarmUp(room);
  Measure(state, [&] { room.StepEffects(); });
  if (room.CountEffects() != kEffects * kPeople) state.SkipWithError("effects ended");
}
BENCHMARK(Effects)->Name("StatusEffects/200");

void PlaceFood(BenchRoom& room, int32_t index) {
  engine::SceneObject& object = room.world.CreateBlank("Food");
  object.AddComponent<VTTransform>();
  object.AddComponent<Food>();
  room.world.Place(object);
  Food& food = *object.GetComponent<Food>();
  // The food lies in a row at z = 30, with x from -20 to 19. The fighters start at z = 4 or less,
  // so the food is still there while they run.
  food.transform3D()->position(V(index - 20, 0, 30));
  food.Init(PartRef<FoodSource>(), {1, 5000 + index});
}

void Full(benchmark::State& state) {
  BenchRoom room;
  // The table must be filled before `PlaceFood()` makes food of kind 1. It isn't part of the room,
  // so it is cleared at the end and doesn't reach later benchmarks.
  FoodDataManager::InitFoodDataMap(Table("{{foodID = 1, foodType = 1, foodPickRadius = 1}}"));
  for (int32_t i = 0; i < 10; ++i) room.AddRunner(InRows(i));
  // The ten players come first, so that the last 30 fighters are monsters, as `LaunchArrows()`
  // requires.
  for (int32_t i = 10; i < kPeople; ++i) {
    auto& bite = room.AddState<AttackStateEx>(room.AddMonster(InRows(i)), "Bite", 14, "Loop");
    bite.attackInfos.resize(1);
    bite.attackInfos[0].startFrame = 2;
    bite.attackInfos[0].endFrame = 10;
    bite.attackInfos[0].attackBoxType = AttackBoxType::Sphere;
  }
  room.Open();
  for (int32_t i = 0; i < 40; ++i) PlaceFood(room, i);
  room.GiveEffects();
  room.LaunchArrows(50);
  WarmUp(room);
  Measure(state, [&] { room.Step(); });
  if (room.CountFlying() != 50) state.SkipWithError("arrows ended");
  ClearItemTables();
}
BENCHMARK(Full)->Name("BattleTick/full");

}  // namespace
}  // namespace battle
