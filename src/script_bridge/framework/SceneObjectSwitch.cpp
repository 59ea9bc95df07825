#include "script_bridge/framework/SceneObjectSwitch.h"

#include "battle/fighters/CloakGrass.h"
#include "battle/room/CaptureCenter.h"
#include "battle/room/HiddenObjects.h"
#include "battle/room/Room.h"
#include "battle/room/RoomPlayerPlacer.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/shop/WeaponStore.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/objects/GameplayObject.h"
#include "navigation/MoveLine.h"

namespace script_bridge {
namespace {

using engine::SceneObject;

template <class... Parts>
bool HasAny(const SceneObject& object) {
  return (!object.GetComponentsInChildren<Parts>(true).empty() || ...);
}

// Whether ticks ask if the object, or one below it, is active.
bool IsReadByTicks(const SceneObject& object) {
  return HasAny<battle::VTColliderProxy, battle::GameplayObject, battle::StageMachine, battle::RoomNode,
                battle::AIMoveTargetBase, battle::RoomPlayerPlacer, battle::CloakGrass, battle::CaptureCenter,
                battle::WeaponStoreNPC, battle::TransferPlatform, navigation::MoveLine>(object);
}

}  // namespace

void EnableSceneObject(const std::string& objName, bool enabled) {
  SceneObject* const found =
      battle::Room::current ? battle::Room::current->FindSceneObject(objName) : nullptr;
  if (!found) return;
  const auto* const loop = battle::LockstepManager::Instance.Get();
  if (!battle::Room::IsOnline() || loop->IsInTick()) {
    battle::Room::EnableObjects({found}, enabled);
  } else if (!IsReadByTicks(*found)) {
    found->SetActive(enabled);
  } else if (enabled) {
    battle::ShowOnThisDevice(*found);
    if (!found->IsActiveSelf()) {
      engine::Log::Warning("EnableSceneObject can't activate [{0}] in a running match outside of its ticks",
                           objName);
    }
  } else {
    battle::HideOnThisDevice(*found);
  }
}

}  // namespace script_bridge
