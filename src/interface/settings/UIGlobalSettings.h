// Colours, sprites, sounds and numbers for the whole interface, which designers set in the scene. Displays of
// the battle and functions for scripts read them. The component also plays the sound of clicks.
#pragma once

#include <map>
#include <vector>

#include "engine/Component.h"
#include "engine/ValueArray.h"
#include "engine/base/Geometry.h"
#include "lockstep/states/Effects.h"

namespace interface {

// Gathers the interface's default looks, numbers and sounds in plain structs nested by topic, and
// one component that carries them. UIOptions holds looks and numbers, UISoundOptions holds clips,
// and UIFunctionOptions holds one scene object. UIGlobalSettings stores one of each by value and
// can be reached through its static Instance. A default written here counts until other data
// overwrites the field.
struct UIOptions {
  using Color = engine::Color;
  static constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kCyan{0, 1, 1, 1}, kWhite{1, 1, 1, 1},
      kYellow{1, 0.92f, 0.016f, 1};

  struct CommonBattle {
    static void Describe(engine::TypeBuilder<CommonBattle>& type);
    Color hpBarBgColor{0.5f, 0, 0, 1};
    // The default has three entries, but the list may have another length or be empty, so readers
    // must go by its size.
    std::vector<Color> hpBarColors{kRed, kYellow, kCyan};
    std::string hpBarFormatStr = "{0} / {1}";
    // Takes three arguments where hpBarFormatStr takes two: 300, 50 and 500 give "300+50 / 500".
    std::string hpBarFormatStrWithShield = "{0}+{1} / {2}";
    int32_t hpValuePerGrid = 100;
    int32_t ammoValuePerGrid = 1;
    std::string expGainTipSprite = "Meat_B";
    std::string xpBarSpriteBaseName = "XP_Bar";
    std::string xpBgSpriteBaseName = "XP_Bg";
  };
  struct LowHp {
    static void Describe(engine::TypeBuilder<LowHp>& type);
    float lowHpRatio = 0.4f;
    Color lowHpChangeColor = kYellow;
    float changeSpeed = 0.4f;
  };
  struct SelfHp {
    static void Describe(engine::TypeBuilder<SelfHp>& type);
    // Starts empty. The defaults in LowHp apply only to entries that data adds here.
    std::vector<LowHp> lowHpSetting;
  };
  struct SingleMode {
    static void Describe(engine::TypeBuilder<SingleMode>& type);
    std::string selfHpTableSprite = "HP_Mine", enemyHpTableSprite = "HP_Enemy";
    Color selfNameColor = kGreen, friendNameColor = kGreen, oppoNameColor = kRed;
    Color selfHPColor = kGreen, friendHPColor = kGreen, oppoHPColor = kRed;
  };
  struct SelfTeam {
    static void Describe(engine::TypeBuilder<SelfTeam>& type);
    std::string selfHpTableSprite = "HP_Mine", friendHpTableSprite = "HP_Mine";
    Color selfNameColor = kGreen, friendNameColor = kGreen, selfHPColor = kGreen, friendHPColor = kGreen;
  };
  struct TeamLook {
    static void Describe(engine::TypeBuilder<TeamLook>& type);
    std::string hpTableSprite = "HP_Mine";
    Color nameColor = kGreen, hPColor = kGreen;
  };
  struct TeamMode {
    static void Describe(engine::TypeBuilder<TeamMode>& type);
    // The key of this entry in teamModeBattleUISettings. Two entries left at 0 share one key, and
    // the second is ignored.
    int32_t teamFaction = 0;
    TeamLook uiSetting;
  };
  struct Flow {
    static void Describe(engine::TypeBuilder<Flow>& type);
    std::string atlasName;
    engine::Ref<engine::Object> frameTexture;
    float speedX = 0, speedY = 0;
  };
  struct Reminder {
    static void Describe(engine::TypeBuilder<Reminder>& type);
    engine::Ref<engine::SceneObject> prefab;
  };
  struct CloseMask {
    static void Describe(engine::TypeBuilder<CloseMask>& type);
    std::string name, atlas, sprite;
    // Unlike its two neighbours, defaultColor gets no value here and starts as whatever a default
    // Color is.
    Color defaultColor, colorForUI = kWhite, colorForSecondaryUI = kWhite;
  };
  struct Effect {
    static void Describe(engine::TypeBuilder<Effect>& type);
    float timeInteval = 5;
    int32_t flowTimes = 2;
  };

  static void Describe(engine::TypeBuilder<UIOptions>& type);
  CommonBattle commonBattleUISetting;
  SelfHp selfBattleUIHPSetting;
  SingleMode singleModeBattleUISetting;
  SelfTeam selfTeamBattleUISetting;
  // The map below holds copies of these entries, so a change to this list doesn't reach a map that
  // is already filled.
  std::vector<TeamMode> teamModeBattleUISetting;
  // `teamModeBattleUISetting` by faction. Of several entries for a faction, only the first one counts.
  std::map<int32_t, TeamMode> teamModeBattleUISettings;
  std::vector<Flow> flowSettings;
  Reminder reminderSetting;
  CloseMask closeMask;
  std::vector<engine::Ref<engine::Object>> blackEquipMaterials;
  Effect uiEffectSetting;
  bool enableSkillShowFury = true;
  bool enableSkillShowAssist = true;
};

// Clips are held by value and therefore can't be null. ChooseClickSound expresses "no sound" with
// a null pointer instead.
struct UISoundOptions {
  using Clip = battle::AudioEventClip;
  struct CloseMask {
    static void Describe(engine::TypeBuilder<CloseMask>& type);
    Clip openUI, closeUI, openSecondaryUI, closeSecondaryUI;
  };
  static void Describe(engine::TypeBuilder<UISoundOptions>& type);
  Clip clickTab, clickButton, clickToggle;
  CloseMask closeMask;
};

struct UIFunctionOptions {
  static void Describe(engine::TypeBuilder<UIFunctionOptions>& type);
  engine::Ref<engine::SceneObject> functionLockRoot;
};

// Owns the three option structs, so pointers into them live no longer than this component.
class UIGlobalSettings final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIGlobalSettings>& type);
  // Starts empty, so code that may run before a component is assigned must check it. Assigning a
  // second component replaces the first.
  static inline engine::Ref<UIGlobalSettings> Instance;

  UIOptions uiOptions;
  UISoundOptions soundOptions;
  UIFunctionOptions functionOptions;

  // Returns how light flows over the sprites of this atlas; null if it doesn't.
  const UIOptions::Flow* GetUIFlowSetting(std::string_view atlasName) const;

  void OnCreated() override;

 private:
  // Returns the sound for a click on `clicked`. Null if there is none, or if the object plays its own sound.
  const UISoundOptions::Clip* ChooseClickSound(const engine::SceneObject& clicked) const;
  // The pointer may be null, but ChooseClickSound takes a reference, so null must be ruled out
  // here before that call.
  void PlayClickSound(engine::SceneObject* clicked);
};

}  // namespace interface
