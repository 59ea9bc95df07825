#include "script_bridge/gm/SceneSwitches.h"

#include "battle/fighters/Character.h"
#include "battle/room/Room.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/scene/animation/LegacyAnimation.h"
#include "engine/scene/rendering/RenderSettings.h"
#include "engine/scene/rendering/Renderer.h"
#include "lockstep/states/AIBehaviors.h"

namespace script_bridge {
namespace {

template <class T>
void SwitchRenderers(bool enabled) {
  static std::vector<engine::Ref<T>> hidden;
  if (enabled) {
    for (const auto& renderer : std::exchange(hidden, {})) {
      if (renderer) renderer->SetEnabled(true);
    }
    return;
  }
  for (T* const renderer : engine::Service<engine::World>().FindComponents<T>()) {
    if (!renderer->IsEnabled()) continue;
    renderer->SetEnabled(false);
    hidden.emplace_back(renderer);
  }
}

}  // namespace

bool RefuseOnline(std::string_view owner, std::string_view member) {
  using battle::Room;
  // Also refuse while a room is loading: it isn't known yet whether other players will take part.
  if (!Room::current || !(Room::IsOnline() || Room::IsLoading())) return false;
  engine::Log::Warning("{0}.{1} is refused: it would change the match on this device alone", owner, member);
  return true;
}

void EnableGameLogic(std::string_view owner, bool enabled) {
  if (RefuseOnline(owner, "EnableGameLogic")) return;
  const auto& world = engine::Service<engine::World>();
  for (auto* const machine : world.FindComponents<battle::AIBehaviors>()) machine->SetActive(enabled);
  for (auto* const character : world.FindComponents<battle::Character>()) character->SetEnabled(enabled);
}

void EnableFog(bool enabled) {
  engine::Service<engine::RenderSettings>().fog = enabled;
}

bool IsFogEnabled() {
  return engine::Service<engine::RenderSettings>().fog;
}

void EnableAnimation(bool enabled) {
  for (auto* const animation : engine::Service<engine::World>().FindComponents<engine::LegacyAnimation>())
    animation->SetEnabled(enabled);
}

void EnableMeshRenderer(bool enabled) {
  SwitchRenderers<engine::MeshRenderer>(enabled);
}

void EnableSkinnedMeshRenderer(bool enabled) {
  SwitchRenderers<engine::SkinnedMeshRenderer>(enabled);
}

}  // namespace script_bridge
