// Saves players' state before they change into something else, such as a mount, and restores it when they
// change back.
#pragma once

#include <map>

#include "battle/effects/StatusController.h"
#include "battle/fighters/Player.h"
#include "engine/LifeRef.h"

namespace battle {

class SavedPlayers {
 public:
  void Save(Player& player);
  // Does nothing for a player that was never saved.
  void Restore(Player& player) const;

 private:
  struct FoodBuff {
    std::string name;
    LFloat duration;  // seconds, without bonuses
    LFloat remainDuration;
    StatusEffectData* effectData;  // null for an effect without a row in the table
    engine::LifeRef<engine::SceneObject> maker;
  };
  struct State {
    engine::LifeRef<Player> source;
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
    engine::LifeRef<const Player> walker;
    Order walk;  // of `walker`; a script awaits its end
  };
  std::map<int32_t, State> states_;
};

// Restores SP (spent on skills) and HP. With `mountToPlayer`, for the end of a ride, HP is the same number as
// before. Otherwise it is the same fraction of the maximum, unless the player's data sets `recoverHPRatio`.
void UpdatePlayerHPSP(Player* player, int32_t oldSP, int32_t oldHP, int32_t oldMaxHP, bool mountToPlayer);

}  // namespace battle
