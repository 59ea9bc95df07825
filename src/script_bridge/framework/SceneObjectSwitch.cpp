#include "script_bridge/framework/SceneObjectSwitch.h"

#include "battle/fighters/CloakGrass.h"
#include "battle/room/CaptureCenter.h"
#include "battle/room/Room.h"
#include "battle/room/RoomPlayerPlacer.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/shop/WeaponStore.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "engine/scene/rendering/Renderer.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/objects/GameplayObject.h"
#include "navigation/MoveLine.h"

namespace script_bridge {
namespace {

using engine::SceneObject;

// Renderers and gameplay objects that only this device hides.
std::vector<engine::Ref<engine::Component>> hiddenHere;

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

void HideHere(const SceneObject& object) {
  for (auto* const part : object.GetComponentsInChildren<battle::GameplayObject>(true)) {
    part->ShowOnScreen(false);
    if (std::ranges::find(hiddenHere, part) == hiddenHere.end()) hiddenHere.emplace_back(part);
  }
  for (auto* const renderer : object.GetComponentsInChildren<engine::Renderer>(true)) {
    if (!renderer->IsEnabled()) continue;
    renderer->SetEnabled(false);
    hiddenHere.emplace_back(renderer);
  }
}

void ShowAgain(const SceneObject& object) {
  std::erase_if(hiddenHere, [&](const auto& part) {
    if (!part) return true;
    if (!part->GetTransform().IsChildOf(object.GetTransform())) return false;
    if (auto* const gameplay = engine::As<battle::GameplayObject>(part.Get())) {
      gameplay->ShowOnScreen(gameplay->IsVisible());
    } else {
      part->SetEnabled(true);
    }
    return true;
  });
}

}  // namespace

void EnableSceneObject(const std::string& objName, bool enabled) {
  SceneObject* const found =
      battle::Room::current ? battle::Room::current->FindSceneObject(objName) : nullptr;
  if (!found) return;
  const auto* const loop = battle::LockstepManager::Instance.Get();
  if (!battle::Room::IsOnline() || loop->IsInTick()) {
    ShowAgain(*found);
    battle::Room::EnableObjects({found}, enabled);
  } else if (!IsReadByTicks(*found)) {
    found->SetActive(enabled);
  } else if (enabled) {
    ShowAgain(*found);
    if (!found->IsActiveSelf()) {
      engine::Log::Warning("EnableSceneObject can't activate [{0}] in a running match outside of its ticks",
                           objName);
    }
  } else {
    HideHere(*found);
  }
}

}  // namespace script_bridge
