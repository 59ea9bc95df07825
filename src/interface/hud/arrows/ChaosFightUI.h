// Arrows to players who are off screen: the friends of this device's player, and the player who plays the
// devil. If nobody plays the devil, the devil's arrow can point to the crown on the ground.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Pickup.h"
#include "engine/LifeRef.h"

namespace engine {
class Camera;
}

namespace interface {

class ChaosFightUI final : public engine::Component {
 public:
  using Player = battle::Player;

  static void Describe(engine::TypeBuilder<ChaosFightUI>& type);
  static inline engine::Ref<ChaosFightUI> Instance;

  engine::Ref<engine::SceneObject> devilsArrow;
  engine::Ref<engine::SceneObject> friendArrow;  // the template: each friend gets a copy beside it
  bool updateCrown = false;  // if nobody plays the devil, `devilsArrow` points to the crown

  bool CheckPlayerIsDevils(const Player* player) const;
  static bool CheckTargetVisibleInView(const engine::Camera& camera, engine::Vector3 screenPoint);

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  struct FriendArrow {
    int32_t playerID;
    engine::LifeRef<Player> player;
    engine::Ref<engine::SceneObject> arrow;
  };

  void OnDevilsChanged(std::string newDevilsPlayerID);
  void OnPlayerInitialize(Player* player);
  void OnBattleStart();
  void AddFriendArrow(Player& player);
  void UpdateArrow(engine::SceneObject* arrow, const Player* target, bool orCrown);
  std::optional<engine::Vector3> FindCrown();
  static void Point(engine::SceneObject& arrow, engine::Vector3 place, const Player* self);

  int32_t devilsPlayerID_ = 0;  // id of the player who plays the devil; 0 for none
  engine::LifeRef<Player> devilsPlayer_;
  std::vector<FriendArrow> friendArrows_;
  std::vector<battle::Pickup*> crowns_;  // reused to avoid allocations
};

}  // namespace interface
