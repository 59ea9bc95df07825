#include <gtest/gtest.h>

#include "core/ScriptTypes.h"
#include "core/UtilExRandom.h"
#include "engine/lua/LuaState.h"

namespace core {
namespace {

TEST(CoreTypes, ScriptsCalculateInFixedPoint) {
  RegisterScriptTypes();
  engine::LuaState lua;
  const auto run = [&](const char* chunk) { return lua.DoString(chunk, "test").at(0); };
  EXPECT_EQ(run("local L = Lockstep.Math.LFloat; return (L(1.5) * L(2) + 1) / 2")
                .As<Lockstep::Math::LFloat>()
                .RawValue(),
            20000);
  EXPECT_EQ(run("return (0.5 * Lockstep.Math.LFloat.three):ToInt()").ToInt32(), 1);
  EXPECT_TRUE(run("local L = Lockstep.Math.LFloat; return L.half < L.one and L(3) == L.three").ToBool());
  EXPECT_EQ(run("return Lockstep.Math.LFloat.MaxValue._val").ToInt64(), INT64_MAX);
  UtilEx::intSeed = 1;
  const int32_t draw = UtilEx::RandomRange(0, 99);
  EXPECT_EQ(run("UtilEx.intSeed = 1; return UtilEx.RandomRange(0, 99)").ToInt32(), draw);
  EXPECT_EQ(run("local q = QueueHelper.Create(1); QueueHelper.Enqueue(q, 'a'); QueueHelper.Enqueue(q, 'b'); "
                "return QueueHelper.Dequeue(q)")
                .ToText(),
            "b");
}

}  // namespace
}  // namespace core
