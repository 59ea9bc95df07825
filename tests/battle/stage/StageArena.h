// Rooms with stage nodes, whose command points are answered by the test.
#pragma once

#include "battle/data/MonsterDataManager.h"
#include "battle/stage/MonsterSpawner.h"
#include "battle/stage/Types.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/battle/RoomArena.h"

namespace battle {

class Stages : public RoomArena {
 protected:
  Stages() {
    RegisterStageTypes();
    script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest =
        [this](std::string, std::string handlerID, int32_t) { requests.push_back(handlerID); };
  }
  ~Stages() override { script_slots::LuaFunctionHelper::Clear(); }
  void Answer(const std::string& handler, const std::string& values) {
    room->OnReceiveRoomCommand(Table("{handlerID = '" + handler + "', " + values + "}"));
  }
  std::vector<std::string> requests;
};

// Its command points spawn boars.
class Boars : public Stages {
 protected:
  Boars() {
    bundles_.Add(VTPackSystem::ResourceType::Character, "Boar", R"({"name": "Boar", "components": [
      {"type": "Lockstep.Collision.VTTransform"},
      {"type": "Lockstep.Collision.VTColliderProxy", "fields": {"allColliderInfos": [{"colType": "Sphere"}]}},
      {"type": "SCharacterController"}, {"type": "VTCharacterMoveAgent"},
      {"type": "AIBehaviors", "fields": {"states": ["."]}},
      {"type": "Test.ArenaIdle", "fields": {"name": "Dead"}},
      {"type": "Monster"}]})");
    MonsterDataManager::InitMonsterData(Table("{{monsterID = 7, tag = 'A', prefab = 'Boar'}}"));
    MonsterDataManager::InitMonsterDataHP(Table("{{tag = 'A', level1 = 100}}"));
  }
  ~Boars() override { MonsterDataManager::Clear(); }
  RoomCommandHandler& AddPoint(const std::string& name) {
    auto& point = AddPlace<RoomCommandHandler>(name, V(0, 0, 0));
    point.Reactivate();
    return point;
  }
  // Returns all fighters of the arena.
  RefList<FightableCharacter> SpawnTwo(const std::string& point) {
    const std::string boar = "{monsterID = 7, level = 1},";
    Answer(point, "commandType = 1, monsterData = {monsterInfos = {" + boar + boar + "}}");
    return RefList<FightableCharacter>(room->GetFightableCharacters());
  }
  static void Kill(FightableCharacter& boar) {
    boar.ChangeHP(-boar.curHP(), nullptr, ChangeStatus::None, {}, true);
  }

 private:
  VTPackSystem::BattleBundles bundles_{world};
};

}  // namespace battle
