// Makes a player's character a monster. Sits beside `Player` on the template, has the scripts set the player
// up from the monster tables, and reports its death as a monster's.
#pragma once

#include "battle/actors/BaseEffects.h"
#include "battle/actors/SpawnBond.h"
#include "battle/fighters/Player.h"

namespace battle {

// Lives as long as the pooled object, not as long as one monster: `OnCreated` finds the player
// once, while `Init` or `InitLocally` fills the rest for each spawn.
class MonsterPlayer final : public engine::Component, public IMonster {
 public:
  static void Describe(engine::TypeBuilder<MonsterPlayer>& type);

  static constexpr float ARMOR_DAMAGE_COEFFICIENT = 1;

  bool Init(MonsterSource& source, const MonsterSpawnInfo& info, const MonsterBonusInfo& bonusInfo) override;
  void InitLocally(const MonsterData& data, int32_t monsterLevel, int32_t strategyLevel,
                   int32_t networkID) override;
  FightableCharacter* GetCharacter() override { return player_.Get(); }
  int32_t GetNetworkID() const override { return networkID_; }
  int32_t GetMonsterID() const override { return monsterID_; }
  int32_t GetLevel() const override { return level_; }
  // Null after `InitLocally` on a fresh object, and again once the bond is cut.
  const MonsterSpawnInfo* GetSpawnInfo() const override { return bond_.info(); }
  // Does nothing, as the object goes back to its pool through `OnDeadStateEnd`.
  void Release() override {}

  // Without a `Player` on the object the reference stays null; `Init` then fails and `InitLocally`
  // returns at once.
  void OnCreated() override { player_ = GetComponent<Player>(); }
  void OnDespawned(engine::ObjectPool& pool) override;
  // Covers an object destroyed without a despawn. After a despawn the source is already gone from
  // the bond, so it isn't told twice.
  void OnDestroyed() override { bond_.Cut(*this); }

 private:
  void BindPlayerEvents();
  void BuildPlayerInfo(const MonsterData& data, int32_t faction, int32_t strategyLevel);
  void OnDead(FightableCharacter* attacker, FightableCharacter& defender);
  void OnDeadStateEnd();
  void OnEnableBaseFXs(bool enabled) { baseFXInstances_.Enable(enabled); }
  void OnAttacked(const FightContext& context);

  engine::Ref<Player> player_;
  int32_t networkID_ = 0;
  int32_t monsterID_ = 0;
  int32_t level_ = 0;
  SpawnBond bond_;
  BaseEffects baseFXInstances_;
};

}  // namespace battle
