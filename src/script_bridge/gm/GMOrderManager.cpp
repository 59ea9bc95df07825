#include "script_bridge/gm/GMOrderManager.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/Monster.h"
#include "battle/data/GameLayer.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/room/Room.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "engine/ObjectPool.h"
#include "engine/scene/rendering/ParticleSystem.h"
#include "launcher/GameManager.h"
#include "launcher/identity/GameSettings.h"
#include "math/LMathExtension.h"
#include "script_bridge/characters/CharacterHelper.h"
#include "script_bridge/gm/SceneSwitches.h"

namespace script_bridge {

using battle::LFloat;
using battle::LVector3;
using Lockstep::Math::LMathExtension;
using Lockstep::Math::MathHelper;
using VTPackSystem::ResourceManager;

namespace {

constexpr const char* kOrderManager = "GMOrderManager";

LVector3 FindPlaceForMonster() {
  const Player* const self = SelfPlayer();
  if (!self) return LVector3::zero;
  const LVector3 direction = MathHelper::LRandomForward();
  const LFloat distance = UtilEx::RandomRange(LFloat(3), LFloat(5));
  return self->transform3D()->position() + direction * distance + LVector3::up;
}

void Place(const SceneObject& original, LVector3 position, const battle::MonsterData& data, int32_t level,
           int32_t networkID) {
  engine::ObjectPool* const pool = engine::ObjectPool::Find(battle::PoolKey::MONSTER);
  SceneObject* const object =
      pool ? pool->Spawn(&original, LMathExtension::ToVector3(position), engine::Quaternion()) : nullptr;
  if (!object) return;
  auto* const monster = object->GetComponent<battle::Monster>();
  if (!monster) {
    pool->Despawn(*object);
    return;
  }
  object->SetTag(original.GetTag());
  battle::Battlefield::current->NameSpawned(*object);
  monster->transform3D()->position(position);
  monster->transform3D()->rotation(Lockstep::Math::LQuaternion::identity);
  monster->initialPosition = position;
  monster->InitLocally(data, level, 1, networkID);
  // Add the monster's collider. Without it, nothing can touch or hit the monster.
  monster->InitController();
}

}  // namespace

void GMOrderManager::Describe(engine::TypeBuilder<GMOrderManager>& type) {
  type.Name(kOrderManager);
  type.StaticMethods<&ToggleSelfPlayerAI, &ShowSelfPlayer, &SpawnMonster, &EnableFX, &EnableUICamera>();
  type.StaticMethod("EnableGameLogic", [](bool enabled) { EnableGameLogic(kOrderManager, enabled); });
  type.StaticMethods<&EnableFog, &EnableAnimation, &EnableMeshRenderer, &EnableSkinnedMeshRenderer>();
  type.StaticProperty("logEnabled", &engine::Log::Enabled).StaticProperty("fogEnabled", &IsFogEnabled);
  type.StaticProperty("fxEnabled", [] { return launcher::GameSettings::playFX; });
  // Register functions that scripts call, but that do nothing in this client.
  for (const char* const name : {"InvokeGMOrder", "InvokeDamage", "ResetDamage"})
    type.StaticMethod(name, [](engine::ScriptFunction) {});
  for (const char* const name : {"KillAllMonster", "KillSelf", "RecoverAllHP"})
    type.StaticMethod(name, [] {});
  for (const char* const name : {"ShowScene", "EnableCameraRotation"}) type.StaticMethod(name, [](bool) {});
  type.StaticMethod("KillPlayers", [](Table) {});
}

void GMOrderManager::ToggleSelfPlayerAI() {
  Player* const self = SelfPlayer();
  if (self && !RefuseOnline(kOrderManager, "ToggleSelfPlayerAI")) self->EnableAI(!self->aiEnabled());
}

void GMOrderManager::ShowSelfPlayer(bool show) {
  Player* const self = SelfPlayer();
  if (self && !RefuseOnline(kOrderManager, "ShowSelfPlayer")) self->GetSceneObject().SetActive(show);
}

void GMOrderManager::SpawnMonster(int32_t monsterID, int32_t level, int32_t networkID) {
  if (!battle::Room::current || RefuseOnline(kOrderManager, "SpawnMonster")) return;
  const battle::MonsterData* const data = battle::MonsterDataManager::GetMonsterData(monsterID, level);
  const std::string* const prefab = battle::MonsterDataManager::GetMonsterPrefab(monsterID);
  if (!data || !prefab) return;
  const LVector3 position = FindPlaceForMonster();
  const auto place = [=](const SceneObject* original) {
    if (original) Place(*original, position, *data, level, networkID);
  };
  // `InThisRoom` drops the request if the room ends while the monster is loading: the next match may be
  // online, where this order is refused.
  ResourceManager::Instance->LoadForBattle(*prefab, VTPackSystem::ResourceType::Character,
                                           ResourceManager::InThisRoom(place));
}

void GMOrderManager::EnableFX(bool enabled) {
  launcher::GameSettings::playFX = enabled;
  for (auto* const particles : engine::Service<engine::World>().FindComponents<engine::ParticleSystem>())
    particles->emission = enabled;
}

void GMOrderManager::EnableUICamera(bool enabled) {
  if (Vantorel::GameManager::Instance) Vantorel::GameManager::Instance->EnableGUI(enabled);
}

}  // namespace script_bridge
