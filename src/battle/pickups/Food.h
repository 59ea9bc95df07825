// Food, buffs, runes and crowns on the ground. Players who come near eat them; a rune has to be captured for
// a while.
#pragma once

#include "battle/data/FoodData.h"
#include "battle/data/SpawnInfo.h"
#include "battle/pickups/FlyingPickup.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class Food;

// The creator of a food. `OnFoodGone` is called when the food disappears, eaten or not.
class FoodSource {
 public:
  virtual ~FoodSource() = default;
  virtual void OnFoodGone(Food& food) = 0;
};

class Food final : public FlyingPickup {
 public:
  static void Describe(engine::TypeBuilder<Food>& type);

  float continueTime = 0;  // seconds until the food disappears; 0 for never

  EFoodType foodType = EFoodType::None;
  int32_t foodID = 0;
  FoodSpawnInfo spawnerInfo;

  // Called by the spawner once the food is in its place.
  void Init(PartRef<FoodSource> foodSpawner, const FoodSpawnInfo& spawnInfo);
  void Init(Character* dropping, const FoodSpawnInfo& spawnInfo);
  void InitOnRuneDrop(const FoodSpawnInfo& spawnInfo);

  void EatFood(Player& player) { OnReceiveCustomRoomMessage(player.playerID(), GetNetWorkID()); }
  void OnReceiveCustomRoomMessage(int32_t eaterID, int32_t netID);
  void Release();
  int32_t GetNetWorkID() const override { return spawnerInfo.networkID; }
  static int32_t GetRageVale(int32_t foodID);

  void OnFixedUpdate() override;
  void DumpBuffer(std::string& text) override;
  void OnCreated() override;

 protected:
  void OnTested(const Player& player, LFloat radius, LFloat sqrDistance) override;

 private:
  void Init(const FoodSpawnInfo& spawnInfo);
  void UpdateFood();
  void UpdateRune(const FoodData& data);
  bool GoOnCapturing(const FoodData& data);
  void ChooseCapturer();
  void Give(Player& player, const FoodData& data);
  // Show the capture of a rune, food that a player takes by staying near it: a line and discs.
  void DrawLine(const Player* player);
  void ShowDisc(engine::SceneObject* disc, bool shown, LFloat diameter);

  PartRef<FoodSource> spawner_;
  LFloat foodTime_;  // seconds on the ground or in flight
  LFloat currentTime_;
  int32_t playerID_ = 0;  // if this food is a rune: the player who stays near to take it; 0 for none
  engine::Ref<engine::LineRenderer> lr_;
  engine::Ref<engine::SceneObject> timeRange_;
  engine::Ref<engine::SceneObject> pickRange_;

  // Results of the last search for players near the food, for state dumps.
  LFloat resRadi_;
  std::vector<LFloat> resRadisList_;  // of this tick's search
  LFloat minddd_;
};

}  // namespace battle
