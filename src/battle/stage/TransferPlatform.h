// Takes players to the places below it, while the screen is dark.
#pragma once

#include "battle/fighters/Player.h"

namespace battle {

class TransferPlatform final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TransferPlatform>& type);

  engine::Ref<engine::SceneObject> reloadLightMap;  // whose lightmaps count afterwards
  engine::Ref<engine::SceneObject> currentScene;    // told with the end

  // `dark` comes once this client's screen is.
  void Begin(std::function<void()> dark);
  // One player, or all of them.
  void Transfer(Player* player);
  void Complete();

 private:
  void TransferToDest(Player& player, size_t index) const;
};

}  // namespace battle
