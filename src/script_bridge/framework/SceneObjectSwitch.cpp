#include "script_bridge/framework/SceneObjectSwitch.h"

#include "battle/room/HiddenObjects.h"
#include "battle/room/Room.h"
#include "battle/stage/events/EventTrigger.h"
#include "core/ReadByTicks.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace script_bridge {
namespace {

using engine::SceneObject;

// Whether ticks ask if the object, or one below it, is active.
bool IsReadByTicks(const SceneObject& object) {
  // The colliders below an `EventTrigger` are its area.
  const bool isArea = object.GetComponentInParent<battle::EventTrigger>(true);
  return std::ranges::any_of(object.GetComponentsInChildren<engine::Component>(true), [=](auto* component) {
    return dynamic_cast<const core::ReadByTicks*>(component) ||
           (isArea && engine::As<engine::EngineCollider>(component));
  });
}

}  // namespace

void EnableSceneObject(const std::string& objName, bool enabled) {
  SceneObject* const found =
      battle::Room::current ? battle::Room::current->FindSceneObject(objName) : nullptr;
  if (!found) return;
  const auto* const loop = battle::LockstepManager::Instance.Get();
  if (!battle::Room::IsOnline() || loop->IsInTick()) {
    battle::Room::EnableObjects({found}, enabled);
  } else if (found->GetComponent<battle::StageShow>() || !IsReadByTicks(*found)) {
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
