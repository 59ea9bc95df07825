// Actions that give other status effects or take them away.
#pragma once

#include "battle/effects/LogicActionBase.h"

namespace battle {

// Gives a fighter status effects.
class AddBuffAction final : public LogicActionBase {
 public:
  enum class Mode : int32_t { AddAllSpecifiedBuffs, AddOneOfSpecifiedBuffs };
  enum class BuffLevelFrom : int32_t {
    useNewBuffLevel,
    useSelfLevelAsNewBuffLevel,
    // The level of another effect on the target, which the new effect's data names in `specifiedLevelBuff`.
    useSpecifiedBuffLevel
  };
  struct BuffWithDamage {
    static void Describe(engine::TypeBuilder<BuffWithDamage>& type);
    std::string buffName;
    int32_t buffDamage = 0;
  };
  static void Describe(engine::TypeBuilder<AddBuffAction>& type);

  Mode mode = Mode::AddAllSpecifiedBuffs;
  std::vector<std::string> buffNames;
  std::vector<BuffWithDamage> buffInfos;
  bool enableBuffDamage = false;
  bool loadDataFromConfig = true;
  bool useAddBuffName = false;  // gives the effect whose arrival triggered this action, not `buffNames`
  BuffLevelFrom newBuffLevelFrom = BuffLevelFrom::useSelfLevelAsNewBuffLevel;
  int32_t newBufflevel = 1;

 protected:
  void Execute(FightableCharacter& character, const ActionArgs& args) override;

 private:
  void AddBuff(FightableCharacter& character, const std::string& buffName);
  int32_t GetLevel(const FightableCharacter& character, const std::string& buffName) const;
};

// Takes status effects away from a fighter.
class RemoveBuffAction final : public LogicActionBase {
 public:
  enum class Mode : int32_t { RemoveSpecifiedBuffs, RemoveAllDebuffs, RemoveOneOfSpecifiedBuffs };
  static void Describe(engine::TypeBuilder<RemoveBuffAction>& type);

  Mode mode = Mode::RemoveSpecifiedBuffs;
  std::vector<std::string> buffNames;

 protected:
  void Execute(FightableCharacter& character, const ActionArgs& args) override;
};

}  // namespace battle
