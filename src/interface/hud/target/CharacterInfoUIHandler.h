// A panel for scripts that shows one fighter: health in layers, shield and status effects. Reads the
// fighter's values in every frame and redraws what changed.
#pragma once

#include <optional>

#include "battle/fighters/FightableCharacter.h"
#include "engine/LifeRef.h"
#include "engine/Script.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/ProgressBar.h"
#include "interface/lists/UIDynamicContainer.h"

namespace battle {
class StatusController;
class StatusEffect;
}  // namespace battle

namespace interface {

class HpBar;

class CharacterInfoUIHandler final : public engine::Component {
 public:
  using FightableCharacter = battle::FightableCharacter;

  // The fighter's values in the last frame; -1 before the first frame.
  struct CharData {
    int32_t curHP = -1, maxHP = -1;
    int32_t curArmor = -1, maxArmor = -1;
    float armorCDTime = 0, armorCDRemainTime = 0;
    int32_t fear = 0, maxFear = 0;
    int32_t curSP = -1, maxSP = -1;
    void Reset();
    void From(const FightableCharacter& character);
  };
  // Text for a number of stacked effects: "x3", or empty for 0.
  struct FormattedCount {
    static const std::string& Get(int32_t count);
  };

  static void Describe(engine::TypeBuilder<CharacterInfoUIHandler>& type);

  bool disableColorEffect = false;

  // The panel calls `handler`'s function "OnSetPlayer", "OnSetMonster" or "OnSetPuppet" when it shows another
  // character.
  void SetLuaHandler(engine::ScriptTable handler) { luaHandler_ = std::move(handler); }
  void SetCharacter(FightableCharacter* character);
  // Sets the health points of one layer. With 0 the health is shown in a single layer.
  void SetHPBarBase(float hpBase);
  void SetPlayerHpColorByFaction();
  // Returns whether the values have changed.
  bool UpdateHPValue(int32_t cur, int32_t max);
  bool UpdateHPShieldValue(int32_t shield);

  void OnCreated() override { FindParts(); }
  void OnFrame() override;

 private:
  template <class T>
  using Part = engine::Ref<T>;
  using ProgressBar = engine::ui::ProgressBar;

  void FindParts();
  void TellHandler(const FightableCharacter& character);
  template <class... A>
  void CallHandler(const char* function, const A&... arguments);
  void Reset();
  void CheckDiff();
  void OnHPChanged();
  void ShowColors(std::optional<size_t> belowColor, size_t color);
  void OnArmorChanged();
  void OnSPChanged();
  void UpdateBuffs();
  void FillBuffs(const UIDynamicContainer::CtrlGetter& next);
  static void SetBuffCtrl(const engine::Transform& icon, const battle::StatusEffect& effect);
  void UpdateHPDisplay();

  bool found_ = false;
  engine::LifeRef<FightableCharacter> character_;  // null when the fighter has returned to its pool
  engine::ScriptTable luaHandler_;
  CharData prevData_, currData_;
  int32_t hpBarBase_ = 0;
  int32_t curHP_ = 0, curShield_ = 0, curMaxHP_ = 0;
  bool isHPBarDirty_ = false;

  Part<HpBar> hpBar_;
  Part<engine::ui::Label> hpLabel_, hpBarAmount_, spLabel_;
  Part<ProgressBar> hpProBar_, hpShieldProBar_, armorProgress_, armorCDProgress_, spProgress_;
  Part<engine::ui::Sprite> hpProSprite_, hpProBarBg_;
  Part<engine::Transform> armorRoot_, spRoot_;
  std::optional<UIDynamicContainer> buffContainer_;
  const battle::StatusController* buffs_ = nullptr;       // valid only while `buffContainer_` isn't empty
  std::vector<const battle::StatusEffect*> sortedBuffs_;  // reused to avoid allocations
};

}  // namespace interface
