// The sample's script fills the program's tables from the sample's files.
#pragma once

#include <gtest/gtest.h>

#include "VTPackSystem/CSVParser.h"
#include "engine/base/Files.h"
#include "engine/lua/LuaState.h"

namespace battle {

inline void LoadSampleTables() {
  using engine::ScriptTable;
  using engine::Value;
  const auto script =
      engine::LuaState::Current()->DoString(engine::ReadFile("sample/lua/BattleTables.lua"), "sample");
  const auto load = [](std::string name, engine::ScriptFunction done) {
    const std::string file = "sample/config/battle/" + name.substr(name.find('.') + 1) + ".csv";
    const Value rows = Value::Of(VTPackSystem::CSVParser::ParseInLua(engine::ReadFile(file)));
    EXPECT_GT(rows.As<ScriptTable>()->Length(), 0) << file;
    done({&rows, 1});
  };
  const Value argument = Value::Of(engine::Delegate<void(std::string, engine::ScriptFunction)>(load));
  script.at(0).As<ScriptTable>()->Get("Load").As<engine::ScriptFunction>()({&argument, 1});
}

}  // namespace battle
