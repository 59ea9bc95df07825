/*
 * Measures how long `CSVParser` takes to turn text into script tables. The text is built once and
 * parsed 60 times in each round.
 */
#include <benchmark/benchmark.h>

#include "VTPackSystem/CSVParser.h"
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "engine/World.h"

namespace VTPackSystem {
namespace {

// Reads 60 tables with 50,000 rows altogether. They have as many columns as real tables.
void LoadTables(benchmark::State& state) {
  RegisterTypes();
  engine::World world;
  world.CreateObject("GameManager").AddComponent<LuaManager>();
  std::string text = "id,name,level,hp,speed,skills,__types:name-str;skills-str\n";
  for (int row = 0; row < 50000 / 60; ++row) {
    // Row 61 becomes `61,monster_61,1,610,1.5,"61~1;1~2",`. The quotes keep the skills in one
    // column, and the last column, which holds the types, stays empty.
    text += engine::Format("{0},monster_{0},{1},{2},1.5,\"{0}~1;{1}~2\",\n", row, row % 60, row * 10);
  }
  for (auto _ : state) {
    std::vector<engine::ScriptTable> tables;
    for (int i = 0; i < 60; ++i) tables.push_back(CSVParser::ParseInLua(text));
  }
}
BENCHMARK(LoadTables)->Name("Config/50000Rows")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace VTPackSystem
