/*
 * Times calls across the border between C++ and Lua in both directions. RunStatement lets a script
 * use the bound types Target and Point, while the other benchmarks call a Lua function, read a
 * table or open a state from C++. The descriptions of the two types set the names under which the
 * scripts find them, so the names must match the text of the statements.
 */
#include <benchmark/benchmark.h>

#include "engine/lua/LuaState.h"

namespace engine {
namespace {

struct Target : Object {
  static void Describe(TypeBuilder<Target>& type) {
    type.Name("Bench.Target").Base<Object>();
    type.Methods<&Target::Add>().Properties<&Target::number>().StaticProperty("one", &one);
    type.Method("Name", [](Target&, std::string name) { return name; });
  }
  int32_t Add(int32_t a) { return number += a; }
  int32_t number = 1;
  static inline Ref<Target> one;
};

struct Point {
  float x = 0, y = 0;
};
void DescribeType(TypeBuilder<Point>& type) {
  // The constructor given here is what `Bench.Point(1, 2)` calls in the script.
  type.Name("Bench.Point").Copied().Constructor([](float x, float y) { return Point{x, y}; });
  type.StaticMethod("__add", [](const Point& a, const Point& b) { return Point{a.x + b.x, a.y + b.y}; });
}

// Runs `statement` 1,000 times in each call of the script. So the time is that of the access from Lua to
// C++, not that of calling the script.
void RunStatement(benchmark::State& state, const char* statement) {
  Registry::Add<Target>();
  Registry::Add<Point>();
  // `target` owns the object, and `Target::one` makes it reachable for the script. As it is
  // declared before `lua`, it is destroyed only after the state is closed.
  const auto target = TypeOf<Target>().Create();
  Target::one = static_cast<Target*>(target.get());
  LuaState lua;
  // Serves both as the limit of the script's loop and as the size of the batch. If the two
  // differed, the time for one statement would come out wrong.
  constexpr int kRounds = 1000;
  // The outer chunk runs once and keeps `t` and `p` as locals of the returned function, so looking
  // them up by name isn't measured. For "t:Add(1)" the loop becomes `for i = 1, 1000 do t:Add(1)
  // end`.
  const ScriptFunction function = lua.DoString(Format("local t, p = Bench.Target.one, Bench.Point(1, 2)\n"
                                                      "return function() for i = 1, {0} do {1} end end",
                                                      kRounds, statement),
                                               "=bench")[0]
                                      .As<ScriptFunction>();
  while (state.KeepRunningBatch(kRounds)) function({});
}
BENCHMARK_CAPTURE(RunStatement, call, "t:Add(1)")->Name("Lua/CallMethod");
BENCHMARK_CAPTURE(RunStatement, text, "t:Name('a name of some length')")->Name("Lua/CallMethodWithText");
BENCHMARK_CAPTURE(RunStatement, get, "local n = t.number")->Name("Lua/GetProperty");
BENCHMARK_CAPTURE(RunStatement, object, "local o = Bench.Target.one")->Name("Lua/GetObject");
BENCHMARK_CAPTURE(RunStatement, add, "local o = p + p")->Name("Lua/AddRecords");

void CallFunction(benchmark::State& state) {
  LuaState lua;
  const Delegate<double(double, double)> function =
      lua.DoString("return function(a, b) return a + b end", "=bench")[0]
          .To<Delegate<double(double, double)>>();
  for (auto _ : state) benchmark::DoNotOptimize(function(1, 2));
}
BENCHMARK(CallFunction)->Name("Lua/CallFunctionFromCpp");

void ReadTable(benchmark::State& state) {
  LuaState lua;
  const ScriptTable table = lua.DoString("return {level = 3}", "=bench")[0].As<ScriptTable>();
  for (auto _ : state) benchmark::DoNotOptimize(table->Get("level").ToInt32());
}
BENCHMARK(ReadTable)->Name("Lua/ReadTable");

void Open(benchmark::State& state) {
  // The state is also destroyed in each round, so the time includes closing it.
  for (auto _ : state) LuaState lua;
}
BENCHMARK(Open)->Name("Lua/Open")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
