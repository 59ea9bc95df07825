// Base of tests for data tables. It provides the script runtime in which the rows are written, and clears
// the tables before and after each test.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/data/DataTypes.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "tests/battle/Table.h"

namespace battle {

class TablesTest : public testing::Test {
 protected:
  TablesTest() {
    VTPackSystem::RegisterTypes();
    RegisterDataTypes();
    world.CreateObject("GameManager").AddComponent<VTPackSystem::LuaManager>();
  }
  ~TablesTest() override {
    SkillDataManager::Clear();
    MonsterDataManager::Clear();
    StatusEffectDataManager::Clear();
    ClearItemTables();
  }

  template <class Record>
  static Record Read(const std::string& expression) {
    Record record;
    record.From(TableRow(Table(expression), "test", 1));
    return record;
  }
  size_t Errors() const {
    size_t count = 0;
    for (const auto& line : log.Lines()) count += line.level == engine::LogLevel::Error;
    return count;
  }

  engine::World world;
  engine::LogCapture log;
};

}  // namespace battle
