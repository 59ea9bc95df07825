// The display over and around a battle: bars and names over heads, rising numbers, tips over boxes and gates.
// Messages tell it what to show. Most of them are sent inside the battle's tick, so an error of this display
// must never reach the sender.
#pragma once

#include <map>

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/tween/Tweens.h"
#include "interface/followers/UIFollowTarget.h"
#include "interface/hud/combat/CombatTextStack.h"
#include "interface/hud/combat/HPChangeUIConfig.h"

namespace battle {
class Character;
class FightableCharacter;
class Player;
}  // namespace battle

namespace interface {

class CharacterHeadInfo;

class BattleUI final : public engine::Component {
 public:
  using FightableCharacter = battle::FightableCharacter;
  using Object = engine::Ref<engine::SceneObject>;

  // The widget over a head. Parts that its template lacks are null and skipped.
  struct FloatingCharInfo {
    Object instance;
    // The fighter below the widget; replaced when another fighter gets the same network id.
    engine::Ref<FightableCharacter> character;
    engine::Ref<UIFollowTarget> followTarget;
    engine::Ref<CharacterHeadInfo> headInfo;
    Object goName, goHP, goHPRoot, goAmmoRoot, goHP_Bg, goCast, goExp;
    engine::Ref<engine::ui::TweenAlpha> hpTweenAlpha;
    bool showName = false;
    // The widget is shown while both are true and the fighter itself is shown.
    bool isEnabled = true;
    bool isFound = true;  // no cloak hides the fighter from this device's player
  };
  struct FloatingCharGoldTips {
    Object instance;
    engine::Ref<FightableCharacter> character;
    engine::Ref<UIFollowTarget> followTarget;
    engine::Ref<engine::ui::Sprite> goldSprite;
    engine::Ref<engine::ui::Label> goldAmount;
    std::vector<engine::ui::Tweener*> goldTweeners() const;
  };
  struct TipTextInfo {
    Object instance;
    engine::Ref<UIFollowTarget> followTarget;
    engine::Ref<engine::ui::Label> lable;
  };
  // How to show a shield: on top of the health in the first bar, and the part that doesn't fit there in a
  // second one.
  struct ShieldParts {
    double shown = 0;
    bool overflows = false;
    static ShieldParts Of(int32_t hp, int32_t shield, int32_t maxHP);
  };

  static void Describe(engine::TypeBuilder<BattleUI>& type);
  static inline engine::Ref<BattleUI> Instansce;

  HPChangeUIConfig hpChangeUIConifg;
  Object comboTextTemplate;
  engine::Ref<engine::Transform> comboTextTarget;
  Object comboText;
  Object progressBar;  // shows the charge of an attack
  Object floatingTextTemplate;
  Object floatingSelfInfoTemplate, floatingCharInfoTemplate, floatingMonInfoTemplate;
  Object floatingCharGoldTipsTemplate, floatingCharBattleGoldTipsTemplate;
  Object floatingCharChangeWeaponTemplate;  // this object itself is shown, not a copy
  Object tipTextTemplate;
  Object dialogue3DTemplate;
  Object playerDeadPositionTemplate;

  // Shakes the ammunition bar of this device's player, whose weapon is empty.
  void AmmoShark();
  // Adds a copy of `prefab` below `parent`. If `parent` is null, the copy is added below this display's root.
  engine::SceneObject& AddHUDChild(const engine::SceneObject& prefab, engine::SceneObject* parent);
  // Updates level and bars over the fighter's head. Called before a number rises there.
  void ShowFloatingDetail(FightableCharacter& character);
  void ShowFloatingText(FightableCharacter& character, const std::string& text, int32_t fontSize);
  static std::string GetSimpleText(std::string_view value, std::string_view color);
  static std::string GetFullText(std::string_view symbol, std::string_view damage,
                                 std::string_view symbolColor, std::string_view damageColor);

  const std::map<int32_t, FloatingCharInfo>& floatingCharInfoMap() const { return infos_; }

  void OnCreated() override;
  void OnEnabled() override { HideComboText(); }
  void OnDisabled() override { HideComboText(); }
  void OnDestroyed() override;

 private:
  using Character = FightableCharacter*;
  using Place = engine::Transform*;
  struct CombatTexts {
    Object instance;
    engine::Ref<FightableCharacter> character;
    engine::Ref<UIFollowTarget> followTarget;
    engine::Ref<CombatTextStack> stack;
  };

  void InitHUD();
  void HideComboText();
  void ListenToFighters();
  void ListenToMatch();
  void AddWhoIsThere();

  // Returns the fighter's widget. Null if there is none, or if another fighter now has the same network id.
  FloatingCharInfo* FindInfo(const FightableCharacter* character);
  CharacterHeadInfo* FindHead(const FightableCharacter* character);
  CharacterHeadInfo* FindHead(int32_t playerID);
  engine::SceneObject* ChooseInfoTemplate(const FightableCharacter& character) const;
  void FindParts(FloatingCharInfo& info);
  void Init(FloatingCharInfo& info, FightableCharacter& character, engine::Transform& anchor);
  void InitPlayer(FloatingCharInfo& info, battle::Player& player);
  static void ShowIfSeen(const FloatingCharInfo& info);
  void ShowHealth(FloatingCharInfo& info, bool alive);
  void Mark(int32_t playerID, Object& last);

  // Handlers of messages about fighters.
  void OnAddFloatingCharInfo(Character character, Place anchor);
  void OnRemoveCharInfo(Character character);
  void OnEnableFloatingCharInfo(Character character, bool enabled);
  void OnAddFloatingText(Character character, Place anchor);
  void OnRemoveFloatingText(Character character);
  void OnChangeShieldFloatingText(Character character);
  void OnChangeHPFloatingText(Character character, battle::HPChangeArgs args);
  void OnUpdateAmmoFloatingInfo(Character character);
  void OnUpdateAmmoCharging(Character character, float value);
  void OnSelfCharacterResilienceChanged(Character character);
  void OnPlayerExpChanged(int32_t playerID, int32_t curExp, int32_t maxExp);
  void OnPlayerRelive(int32_t playerID);
  void OnPlayerInit(battle::Player* player);
  void OnPlayCloak(Character character, bool beFound);
  void OnShowCharacter(battle::Character* character, bool shown);
  void OnSetCharacterFloatingNameColor(Character character, engine::Color color);
  void OnPlayerCast(Character character, int32_t curFrame, int32_t startFrame);
  void OnCharacterMaxHpChanged(Character character, int32_t curMaxHP);
  void OnPlayerAmmoRecoverProgress(Character character, float value, float maximum);
  void OnPlayerAmmoRecoverProgressPlus(Character character, float value, float change, float end);
  engine::Routine FillAmmo(engine::Ref<CharacterHeadInfo> head, float value, float change, float end);

  // Handlers of messages about marks, tips and gold.
  void OnPlayerBecomeDevils(std::string playerID);
  void OnPlayerBecomeCrown(double playerID);
  void OnShowBattleUI(bool shown) { GetSceneObject().SetActive(shown); }
  void OnAddTipText(engine::SceneObject* object, Place anchor);
  void OnRemoveTipText(engine::SceneObject* object);
  void OnShowTipText(engine::SceneObject* object, bool display, std::string text);
  void OnSpawnPlayerDeadPosition(engine::Vector3 position, std::string name);
  void OnAddFloatingCharGoldTips(Character character, Place anchor);
  void OnRemoveCharGoldTips(Character character);
  void OnShowFloatingCharGoldTips(Character character, std::string spriteName, std::string goldAmount);
  void OnHideFloatingCharGoldTips(Character character);
  void OnPlayerChangeWeaponTips(Character character, std::string weaponName);
  void OnForcePowerTime(bool shown, float amount);

  // `tips_` is ordered by object id, the other maps by network id. A player's id is also the network id.
  std::map<int32_t, FloatingCharInfo> infos_;
  std::map<int32_t, CombatTexts> floatingTexts_;
  std::map<int32_t, FloatingCharGoldTips> goldTips_;
  std::map<int32_t, TipTextInfo> tips_;
  std::vector<Object> deadPositions_;
  Object lastShowDevilsTip_, lastShowCrownTip_;
};

}  // namespace interface
