// An arena with a real `Room`: a scene with one battle configuration, which runs complete ticks of the
// battle.
#pragma once

#include "battle/actors/Types.h"
#include "battle/pickups/Food.h"
#include "battle/pickups/Types.h"
#include "battle/room/Room.h"
#include "battle/room/Types.h"
#include "core/ScriptHost.h"
#include "engine/lua/LuaState.h"
#include "lockstep/loop/LockstepManager.h"
#include "math/LMathExtension.h"
#include "tests/battle/Arena.h"
#include "tests/battle/Table.h"

namespace battle {

class RoomArena : public Arena, core::ScriptHost {
 protected:
  engine::LuaState lua;

  RoomArena() {
    core::ScriptHost::current = this;
    // The scripts' text of a table; any will do that comes back the same.
    lua.DoString(R"(
        function jsonEncode(value)
          if type(value) ~= 'table' then return string.format('%q', value) end
          local parts = {}
          for key, part in pairs(value) do
            parts[#parts + 1] = ('[%s] = %s'):format(type(key) == 'number' and key or ('%q'):format(key),
                                                     jsonEncode(part))
          end
          return '{' .. table.concat(parts, ', ') .. '}'
        end
        function jsonDecode(text) return load('return ' .. text)() end)",
                 "test");
    RegisterActorTypes();
    RegisterPickupTypes();
    RegisterRoomTypes();
    BuildStage();
  }
  ~RoomArena() override {
    core::ScriptHost::current = nullptr;
    if (room) world.DestroyNow(room->GetSceneObject());
  }

  std::vector<engine::Value> CallFunction(std::string_view name,
                                          std::span<const engine::Value> arguments) override {
    return lua.FindFunction(name)(arguments);
  }
  engine::ScriptTable NewTable(int32_t /*narr*/, int32_t /*nrec*/) override { return lua.NewTable(); }
  engine::Value DoString(std::string_view chunk, std::string_view chunkName) override {
    return lua.DoString(chunk, chunkName).at(0);
  }

  // An empty one.
  void BuildStage() {
    root = &world.CreateBlank("Room");
    engine::SceneObject& configs = world.CreateBlank("BattleConfigs", &root->GetTransform());
    stage = &world.CreateBlank("Stage", &configs.GetTransform());
  }
  // Once the stage is built: `stage` holds what designers put there.
  void Open(const std::function<void()>& whileLoading = {}) {
    Load(whileLoading);
    room->Begin();
  }
  void Load(const std::function<void()>& whileLoading = {}) {
    root->AddComponent<Room>();
    world.Place(*root);
    room = root->GetComponent<Room>();
    world.Settle();
    room->InitRoom(Table("{battleConfig = 'Stage'}"));
    for (const auto& fighter : fighters) room->AddCharacter(*fighter);
    if (whileLoading) whileLoading();
    room->FirstLoadBegin({});
  }
  // `place` is the middle of the wall.
  VTColliderProxy& AddWall(const LVector3& place, const LVector3& size) {
    VTColliderProxy& wall =
        Lockstep::Collision::MakeCollider("Wall", place, Lockstep::Collision::BoxInfo(size));
    wall.GetSceneObject().SetLayer(GameLayer::ID::Wall());
    collision::VTPhysicsManager::instance->AddCollider(wall);
    return wall;
  }
  template <class Part>
  Part& AddPlace(const std::string& name, const LVector3& position) {
    engine::SceneObject& place = world.CreateBlank(name, &stage->GetTransform());
    place.GetTransform().SetPosition(Lockstep::Math::LMathExtension::ToVector3(position));
    place.AddComponent<VTTransform>();
    return place.AddComponent<Part>();
  }

  void Tick(int32_t ticks = 1) {
    const auto stepAll = [&](BattleList list) {
      stepped.clear();
      room->GetObjects(list, stepped);
      for (const auto& entry : stepped) {
        if (entry.GoesOn()) entry.object->OnFixedUpdate();
      }
    };
    for (; ticks > 0; --ticks) {
      BattleTime::Tick();
      core::TimeInfoManager::DoUpdate();
      room->OnFixedUpdate();
      stepAll(BattleList::Fighters);
      collision::VTPhysicsManager::instance->DoUpdate();
      for (const BattleList list :
           {BattleList::Foods, BattleList::Weapons, BattleList::WeaponBoxes, BattleList::CaptureCenter}) {
        stepAll(list);
      }
      world.Settle();
    }
  }

  // Of a match with others, unless told otherwise.
  LockstepManager& AddLoop(bool isOnline = true) {
    engine::Registry::Add<LockstepManager>();
    battleValues.connectReplicationRoomForDebug = isOnline;
    return world.CreateObject("Loop").AddComponent<LockstepManager>();
  }
  template <class Pickup>
  Pickup& PlacePickup(const char* name, const LVector3& position) {
    engine::SceneObject& object = world.CreateBlank(name);
    object.AddComponent<VTTransform>();
    object.AddComponent<Pickup>();
    world.Place(object);
    Pickup& pickup = *object.GetComponent<Pickup>();
    pickup.transform3D()->position(position);
    return pickup;
  }
  Food& PlaceFood(const LVector3& position, int32_t networkID, int32_t foodID = 1) {
    Food& food = PlacePickup<Food>("Food", position);
    food.Init(PartRef<FoodSource>(), {foodID, networkID});
    return food;
  }

  engine::SceneObject* root;
  engine::SceneObject* stage;
  engine::Ref<Room> room;
  std::vector<BattleObjectRef> stepped;  // kept for its room
};

}  // namespace battle
