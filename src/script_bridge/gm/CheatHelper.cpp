#include "script_bridge/gm/CheatHelper.h"

#include "battle/room/Room.h"
#include "engine/As.h"
#include "engine/Folders.h"
#include "engine/Instantiate.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/scene/rendering/Projector.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameSettings.h"
#include "script_bridge/gm/SceneSwitches.h"

namespace script_bridge {
namespace {

using Text = const std::string&;
constexpr const char* kCheatHelper = "CheatHelper";

// Registers functions that scripts call, but that do nothing in this client.
void DescribeEmpty(engine::TypeBuilder<CheatHelper>& type) {
  for (const char* const name : {"KillAllMonster", "KillSelf", "RecoverAllHP", "RecoverAllArmor",
                                 "ToggleSelfPlayerAI", "UpdateDebugInfoPanel"})
    type.StaticMethod(name, [] {});
  for (const char* const name : {"LockAllAIExcludeSelf", "ShowSelfPlayer", "EnablePlanarReflection"})
    type.StaticMethod(name, [](bool) {});
  type.StaticMethod("OnToggleCheat", [](engine::ScriptFunction) {});
  type.StaticMethod("KillPlayers", [](engine::ScriptTable) {});
  type.StaticMethod("SetBossValue", [](int32_t) {});
  type.StaticMethod("SpawnMonster", [](int32_t, int32_t, int32_t, int32_t) {});
  type.StaticMethod("AddBuff", [](Text, int32_t, Text) {});
  type.StaticMethod("AddBuffToOpponent", [](Text, int32_t) {});
  type.StaticMethod("ClearBuff", [](Text, Text) {});
  for (const char* const name : {"ClearOpponentBuff", "SaveRecent"}) type.StaticMethod(name, [](Text) {});
  type.StaticMethod("GetFightableCharacterInfos", [](Text) { return engine::Value(); });
  for (const char* const name : {"GetSceneObjectsInfo", "GetRecent"})
    type.StaticMethod(name, [] { return engine::Value(); });
}

}  // namespace

void CheatHelper::Describe(engine::TypeBuilder<CheatHelper>& type) {
  type.Name(kCheatHelper).StaticProperties<&enableSkillShow>();
  type.StaticProperty("logEnabled", &engine::Log::Enabled).StaticProperty("fogEnabled", &IsFogEnabled);
  type.StaticProperty("fxEnabled", [] { return launcher::GameSettings::playFX; });
  type.StaticMethods<&EnableRealtimeShadow, &EnablePlayers, &EnableNewBloom, &EnablePerformanceDebug,
                     &DumpGameObjects>();
  type.StaticMethod("EnableGameLogic", [](bool enabled) { EnableGameLogic(kCheatHelper, enabled); });
  type.StaticMethod("EnableFX", [](bool enabled) { launcher::GameSettings::playFX = enabled; });
  type.StaticMethods<&EnableFog, &EnableAnimation, &EnableMeshRenderer, &EnableSkinnedMeshRenderer>();
  DescribeEmpty(type);
}

void CheatHelper::EnableRealtimeShadow(bool enabled) {
  if (!battle::Room::current) return;
  const engine::SceneObject& root = battle::Room::current->GetSceneRoot().GetSceneObject();
  for (auto* const projector : root.GetComponentsInChildren<engine::Projector>(true))
    projector->GetSceneObject().SetActive(enabled);
}

void CheatHelper::EnablePlayers(bool enabled) {
  if (!battle::Room::current || RefuseOnline(kCheatHelper, "EnablePlayers")) return;
  std::vector<battle::BattleObjectRef> players;
  battle::Room::current->GetObjects(battle::BattleList::Players, players);
  for (const auto& entry : players) {
    auto* const player = engine::As<battle::Player>(entry.component.Get());
    if (player && !player->isDead) player->GetSceneObject().SetActive(enabled);
  }
}

void CheatHelper::EnableNewBloom(bool enabled) {
  // Find the component by the name of its class: this layer must not include headers of the view.
  const engine::Type* const bloom = engine::Registry::Find("NewBloom");
  if (!bloom) return;
  for (auto* const component : engine::Service<engine::World>().FindComponents<engine::Component>()) {
    if (component->GetType().Is(*bloom)) component->SetEnabled(enabled);
  }
}

void CheatHelper::EnablePerformanceDebug(bool enabled) {
  launcher::Const::DebugPerformance = enabled;
  launcher::Const::DebugBuild = !enabled;
  engine::Log::SetFilter(enabled ? engine::LogLevel::Error : engine::LogLevel::Info);
}

void CheatHelper::DumpGameObjects() {
  auto objects = engine::Service<engine::World>().FindComponents<engine::Transform>(true);
  for (const engine::Transform* const root : engine::GetBlanks())
    root->GetSceneObject().CollectBelow(objects, true);
  std::string text = engine::Format("total objs length = {0}\n", objects.size());
  for (const engine::Transform* const transform : objects) {
    const engine::SceneObject& object = transform->GetSceneObject();
    text += engine::Format("name = {0}, type = {1}\n", object.GetName(), object.GetType().GetName());
  }
  engine::WriteFile(engine::Service<engine::Folders>().persistentData / "logs.txt", text);
}

}  // namespace script_bridge
