// What players were before they changed, as into a mount, kept until they change back.
#pragma once

#include <map>

#include "battle/effects/StatusController.h"
#include "battle/fighters/Player.h"
#include "engine/LifeRef.h"

namespace battle {

class SavedPlayers {
 public:
  void Save(const Player& player);
  // Nothing for one that was never saved.
  void Restore(Player& player) const;

 private:
  struct FoodBuff {
    std::string name;
    LFloat remainDuration;
    StatusEffectData* effectData;
    engine::LifeRef<engine::SceneObject> maker;
  };
  struct State {
    LVector3 position;
    Lockstep::Math::LQuaternion rotation;
    int32_t curHP;
    int32_t maxHP;
    int32_t curSP;
    LVector3 moveDir;
    InputManager::KeyStates keys;
    bool movable;
    std::vector<FoodBuff> foodBuffs;
    bool isMount;
    engine::LifeRef<Player> lastPlayer;
    std::vector<SaveWeapon> lastWeaponInfos;
    bool invisibleInGrass;
  };
  std::map<int32_t, State> states_;
};

// As much HP and SP as before, in proportion where the maximum is another one now.
void UpdatePlayerHPSP(Player* player, int32_t oldSP, int32_t oldHP, int32_t oldMaxHP, bool mountToPlayer);

}  // namespace battle
