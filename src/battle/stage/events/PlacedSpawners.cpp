#include "battle/stage/events/PlacedSpawners.h"

namespace battle {

void PlacedSpawners::Follow(engine::Component& owner,
                            std::span<const engine::Ref<engine::SceneObject>> objects) {
  for (const auto& object : objects) {
    if (!object) continue;
    if (auto* const spawner = object->GetComponent<MonsterSpawner>()) spawners_.emplace_back(spawner);
    auto* const handler = object->GetComponent<RoomCommandHandler>();
    if (!handler) continue;
    unanswered_.push_back(handler);
    const auto remember = [this, handler](const RoomCommandHandler::Implementer& implementer) {
      auto* const spawner = dynamic_cast<MonsterSpawner*>(implementer.Get());
      if (!spawner) return;
      spawners_.emplace_back(spawner);
      std::erase(unanswered_, handler);
    };
    handler->onImplementerCreated.Add({&owner, remember});
  }
}

}  // namespace battle
