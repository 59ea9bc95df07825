// The time for filling the data tables, which happens once at the start, and for finding rows during the
// simulation.
#include <benchmark/benchmark.h>

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "engine/World.h"

namespace battle {
namespace {

// Rows with the same columns and kinds of values as in real tables.
constexpr const char* kRows = R"(
local skills, monsters, effects = {}, {}, {}
for i = 0, 4999 do
  skills[#skills + 1] = {skillID = 100 + math.floor(i / 5), level = i % 5 + 1, toSkillID = 0, spRequirement = 30,
    storagePowerType = 0, storageCanBreak = false, maxStoreTimes = 0, cdTime = 80000, attackDistance = 35000,
    attackRangeType = 0, effectIDs = "1;1;3", statusEffects = "0~1~Haste", efficiencies = {8000, 8000, 15000}}
end
for i = 1, 1000 do
  monsters[i] = {monsterID = i, tag = "tag" .. i % 50, prefab = "Monster" .. i, name = "A monster", icon = "head",
    skillIDs = "101;201", fxScale = "2;2.5;2", race = "Demon", weight = "Max", buffTimeBonuses = "Poison~-5000"}
end
for i = 1, 2000 do
  effects[i] = {name = "Effect" .. math.floor(i / 5), level = i % 5 + 1, time = 40000, changeHP = -50000, minHP = 1,
    moveSpeedEnh = 2000, attackEnh = 1000, extraImmnueBuffs = "Poison;Slow", showForEnemy = 1}
end
return skills, monsters, effects)";

void Clear() {
  SkillDataManager::Clear();
  MonsterDataManager::Clear();
  StatusEffectDataManager::Clear();
}

class Tables {
 public:
  Tables() {
    VTPackSystem::RegisterTypes();
    world.CreateObject("GameManager").AddComponent<VTPackSystem::LuaManager>();
    rows = engine::LuaState::current->DoString(kRows, "bench");
  }
  ~Tables() { Clear(); }
  void Fill() const {
    SkillDataManager::InitInitiativeData(rows[0].As<engine::ScriptTable>());
    MonsterDataManager::InitMonsterData(rows[1].As<engine::ScriptTable>());
    StatusEffectDataManager::Init(rows[2].As<engine::ScriptTable>());
  }

 private:
  engine::World world;
  std::vector<engine::Value> rows;
};

// Fills tables with 5,000 skills, 1,000 monsters and 2,000 status effects.
void Fill(benchmark::State& state) {
  const Tables tables;
  for (auto _ : state) {
    tables.Fill();
    state.PauseTiming();
    Clear();
    state.ResumeTiming();
  }
}
BENCHMARK(Fill)->Name("Tables/Fill")->Unit(benchmark::kMillisecond);

constexpr int32_t kStep = 389;  // rows are read in steps of this size, not in order

void Find(benchmark::State& state) {
  const Tables tables;
  tables.Fill();
  int32_t at = 0;
  for (auto _ : state) {
    at = (at + kStep) % 5000;
    benchmark::DoNotOptimize(SkillDataManager::FindSkillInitiativeData(100 + at / 5, at % 5 + 1));
  }
}
BENCHMARK(Find)->Name("SkillData/Find");

// Finds a row and copies it, as most callers do.
void Copy(benchmark::State& state) {
  const Tables tables;
  tables.Fill();
  SkillInitiativeData data;
  int32_t at = 0;
  for (auto _ : state) {
    at = (at + kStep) % 5000;
    benchmark::DoNotOptimize(SkillDataManager::GetSkillInitiativeData(100 + at / 5, at % 5 + 1, data));
  }
}
BENCHMARK(Copy)->Name("SkillData/Copy");

}  // namespace
}  // namespace battle
