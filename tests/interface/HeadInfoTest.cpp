// The sample's bars and names over fighters' heads, in a small battle.
#include "interface/heads/CharacterHeadInfo.h"

#include "battle/data/EquipData.h"
#include "battle/fighters/Weapon.h"
#include "battle/room/RoomStatic.h"
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/settings/UIGlobalSettings.h"
#include "interface/toolkit/UIUtils.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/battle/Arena.h"
#include "tests/interface/PlainAssets.h"

namespace interface {
namespace {

using battle::FightableCharacter;
using battle::Player;
using battle::RoomStatic;
using engine::Color;
using engine::SceneObject;
using engine::ui::ProgressBar;
using engine::ui::Sprite;

// The colours differ, so that a check tells which setting a bar took its colour from. kRival also
// serves as the second stage of low health.
constexpr Color kSelf{0, 0, 1, 1}, kFriend{0, 1, 0, 1}, kRival{1, 0, 0, 1}, kTeam{1, 0, 1, 1},
    kLow{1, 1, 0, 1};

// Fills the global settings with known colours and makes self the local player. Tests then load a
// widget from the sample with Make, or build a small one by hand where the shape of the widget
// matters, and read the results from its parts.
class HeadInfoTest : public battle::Arena {
 protected:
  HeadInfoTest() {
    engine::RegisterSceneTypes();
    engine::ui::RegisterTypes();
    RegisterTypes();
    using N = battle::GameLayer::Name;
    engine::Layers::SetNames({N::Default, N::Player, N::Ground, N::AttackBox, "UI"});
    auto& options = world.CreateObject("Interface").AddComponent<UIGlobalSettings>().uiOptions;
    options.singleModeBattleUISetting.selfHPColor = kSelf;
    options.singleModeBattleUISetting.friendHPColor = kFriend;
    options.singleModeBattleUISetting.oppoHPColor = kRival;
    options.teamModeBattleUISettings[1].uiSetting.hPColor = kTeam;
    options.selfTeamBattleUISetting.selfHPColor = kTeam;
    // The stages are listed from the higher ratio to the lower one, each with the colour its alarm
    // pulses towards.
    options.selfBattleUIHPSetting.lowHpSetting = {{0.4f, kLow, 0.5f}, {0.2f, kRival, 0.25f}};
    battle::battleValues.selfPlayerID = self.playerID();
  }
  // These are static and would carry over into later tests.
  ~HeadInfoTest() override {
    RoomStatic::isTeamModeStage = false;
    RoomStatic::selfTeamFaction = 0;
    script_slots::LuaFunctionHelper::GetFormattedLevel = {};
  }

  CharacterHeadInfo& Make(const std::string& name) {
    SceneObject& widget = assets.Read("sample/interface/" + name + ".json");
    world.Place(widget);
    return *UIUtils::GetLoadedCharacterHeadInfo(widget);
  }
  // The path must exist and hold a T, since both results are dereferenced unchecked.
  template <class T>
  static T& Part(const CharacterHeadInfo& head, std::string_view path) {
    return *head.GetTransform().Find(path)->GetComponent<T>();
  }
  static Color ColorOf(const CharacterHeadInfo& head) {
    return Part<Sprite>(head, "HPRoot/NewHP/Current").GetColor();
  }

  PlainAssets assets;
  // Member initializers run before the constructor's body, which already reads this player's ID.
  Player& self = AddPlayer("self", {}, 1);
};

TEST_F(HeadInfoTest, HealthShowsItsShareAndHowLowItIs) {
  CharacterHeadInfo& head = Make("SelfHead");
  const auto& bar = Part<ProgressBar>(head, "HPRoot/NewHP/Current");
  const auto& alarm = Part<engine::ui::TweenColor>(head, "HPRoot/NewHP/Current");
  head.SetHP(300, 400, self);
  EXPECT_EQ(bar.GetValue(), 0.75f);
  EXPECT_EQ(Part<engine::ui::Label>(head, "HPRoot/NewHP/Value").GetText(), "300");
  EXPECT_FALSE(alarm.IsEnabled());
  // 160 of 400 is exactly 0.4, which already belongs to the first stage; 80 of 400 is 0.2 and
  // reaches the second.
  head.SetHP(160, 400, self);
  EXPECT_TRUE(alarm.IsEnabled());
  EXPECT_EQ(alarm.to, kLow);
  head.SetHP(80, 400, self);
  EXPECT_EQ(alarm.to, kRival);
  // A return to full health must stop the tween and also restore the bar's colour, which the tween
  // may have left anywhere between its two ends.
  head.SetHP(400, 400, self);
  EXPECT_FALSE(alarm.IsEnabled());
  EXPECT_EQ(ColorOf(head), kSelf);
}

TEST_F(HeadInfoTest, LowHealthPulsesUntilItHasRisen) {
  CharacterHeadInfo& head = Make("SelfHead");
  // The second round proves that the alarm starts again after a recovery.
  for (int hit = 0; hit < 2; ++hit) {
    head.SetHP(160, 400, self);
    // Three seconds pass before measuring, so that the pulse is seen when it has been running for
    // a while and not just at its start.
    for (int i = 0; i < 30; ++i) world.Frame(0.1);
    float least = 1, most = 0;
    for (int i = 0; i < 30; ++i) {
      world.Frame(0.1);
      // Red is 0 in the player's colour and 1 in the alarm's, so this channel alone shows how far
      // the pulse swings.
      least = std::min(least, ColorOf(head).r);
      most = std::max(most, ColorOf(head).r);
    }
    EXPECT_LT(least, 0.4f);
    EXPECT_GT(most, 0.9f);
    head.SetHP(400, 400, self);
    // One more frame shows that no tween is left to overwrite the restored colour.
    world.Frame(0.1);
    EXPECT_EQ(ColorOf(head), kSelf);
  }
}

TEST_F(HeadInfoTest, OnlyTheOwnHealthAlarms) {
  CharacterHeadInfo& head = Make("SelfHead");
  // 10 of 400 is below both stages, but this player's ID isn't the local one, so the bar moves
  // without an alarm.
  head.SetHP(10, 400, AddPlayer("other", {}, 2));
  EXPECT_EQ(Part<ProgressBar>(head, "HPRoot/NewHP/Current").GetValue(), 0.025f);
  EXPECT_FALSE(Part<engine::ui::TweenColor>(head, "HPRoot/NewHP/Current").IsEnabled());
}

TEST_F(HeadInfoTest, ColoursTellTheSide) {
  CharacterHeadInfo& head = Make("PlayerHead");
  const Player &mate = AddPlayer("mate", {}, 1), &rival = AddPlayer("rival", {}, 2);
  const FightableCharacter& wolf = AddFighter("wolf", {}, 100);
  const auto seen = [&](const FightableCharacter& character) {
    head.SetColorInfo(&character);
    return ColorOf(head);
  };
  EXPECT_EQ(seen(self), kSelf);
  EXPECT_EQ(seen(mate), kFriend);
  EXPECT_EQ(seen(rival), kRival);
  RoomStatic::isTeamModeStage = true;
  RoomStatic::selfTeamFaction = 1;
  // In team mode the rival's faction, 2, differs from selfTeamFaction, so the colour comes from
  // the team settings.
  EXPECT_EQ(seen(rival), kTeam) << "all other teams look like the first";
  // The wolf is a fighter but not a player, and keeps the opponent's colour even in team mode.
  EXPECT_EQ(seen(wolf), kRival);
}

TEST_F(HeadInfoTest, AHitKeepsTheTeamsColour) {
  RoomStatic::isTeamModeStage = true;
  RoomStatic::selfTeamFaction = self.faction();
  CharacterHeadInfo& head = Make("SelfHead");
  head.SetColorInfo(&self);
  // The shares are 0.75, 0.2 and 1: no alarm, an alarm, and a recovery. The last step must bring
  // back the colour from SetColorInfo and not the one for single mode.
  for (const double health : {300, 80, 400}) head.SetHP(health, 400, self);
  EXPECT_EQ(ColorOf(head), kTeam);
}

TEST_F(HeadInfoTest, OnlyATiledHealthBarIsDividedByLines) {
  struct Case {
    const char* name;
    engine::ui::Image::Kind kind;
    bool gridBelow;
    float barScale, belowScale;  // with a maximum of 4 cells
  };
  using enum engine::ui::Image::Kind;
  for (const Case& one : {Case{"plain", Sliced, false, 1, 1},
                          {"tiled", Tiled, false, 0.25f, 1},
                          {"lines below", Tiled, true, 1, 0.25f}}) {
    SCOPED_TRACE(one.name);
    SceneObject& widget = world.CreateBlank("head");
    SceneObject& bar = world.CreateBlank("HP", &widget.GetTransform());
    bar.AddComponent<ProgressBar>();
    bar.AddComponent<Sprite>().SetKind(one.kind);
    SceneObject& below = world.CreateBlank("Lines", &bar.GetTransform());
    below.AddComponent<Sprite>();
    // With a UISplitGrid below it, that child carries the lines and is scaled in place of the bar.
    if (one.gridBelow) below.AddComponent<UISplitGrid>();
    auto& head = widget.AddComponent<CharacterHeadInfo>();
    world.Place(widget);
    // A maximum of 400 makes four cells of 100, so the part with the lines gets an x scale of 1/4.
    // A sliced bar has no repeating picture to divide and stays at 1.
    head.OnMaxHpChanged(400);
    EXPECT_EQ(bar.GetTransform().GetLocalScale().x, one.barScale);
    EXPECT_EQ(below.GetTransform().GetLocalScale().x, one.belowScale);
  }
}

TEST_F(HeadInfoTest, AnEmptyNameRemovesTheIcon) {
  SceneObject& widget = world.CreateBlank("head");
  auto& icon = world.CreateBlank("HeadIcon", &widget.GetTransform()).AddComponent<Sprite>();
  icon.SetSpriteName("designed");
  auto& head = widget.AddComponent<CharacterHeadInfo>();
  world.Place(widget);
  std::string shown;
  // An empty name before any other leaves the icon that the widget was designed with. After a name
  // has been shown, an empty one clears it.
  for (const char* const name : {"", "wolf", ""}) {
    head.SetHeadIcon(name);
    shown += icon.GetSpriteName() + ";";
  }
  EXPECT_EQ(shown, "designed;wolf;;");
}

TEST_F(HeadInfoTest, AShieldStandsOnTheHealthAndBeyond) {
  CharacterHeadInfo& head = Make("SelfHead");
  const auto layers = [&] {
    return std::pair(Part<ProgressBar>(head, "FirstShieldRoot/NewShield/Current").GetValue(),
                     Part<ProgressBar>(head, "SecondShieldRoot/NewShield/Current").GetValue());
  };
  // The first layer reaches to health plus shield: 50 and 25 of 100 give 0.75.
  head.SetShield(50, 25, 100, false);
  EXPECT_EQ(layers(), std::pair(0.75f, 0.0f));
  // 90 and 20 exceed the maximum, so the first layer is full. The second then shows the whole
  // shield, 0.2, and not just the 0.1 that goes beyond.
  head.SetShield(90, 20, 100, true);
  EXPECT_EQ(layers(), std::pair(1.0f, 0.2f));
  EXPECT_EQ(Part<Sprite>(head, "FirstShieldRoot/NewShield/Current").GetAlpha(), 0.5f);
  // Without a shield both layers are empty, whatever the health is.
  head.SetShield(90, 0, 100, false);
  EXPECT_EQ(layers(), std::pair(0.0f, 0.0f));
}

TEST_F(HeadInfoTest, RoundsAreCountedInPieces) {
  battle::WeaponData bow;
  // Pieces of 3 turn 12 rounds into four segments; 7 rounds fill two and a third of the next.
  bow.ammoPerFloatingGrid = 3;
  auto& weapon = world.CreateObject("bow").AddComponent<battle::Weapon>();
  weapon.weaponData = &bow;
  weapon.ammo = 7;
  weapon.maxAmmo = 12;
  self.weapon = &weapon;
  CharacterHeadInfo& head = Make("SelfHead");
  head.player(&self);
  const auto shown = [&](const char* table) {
    std::string text;
    for (const engine::Transform* piece : head.GetTransform().Find(table)->GetChildren()) {
      // Inactive children are pieces that the table doesn't use at the moment, so they are left
      // out of the text.
      if (!piece->GetSceneObject().IsActiveInHierarchy()) continue;
      // An empty piece keeps its place in the row but has its sprite disabled.
      const bool full = piece->GetComponent<Sprite>()->IsEnabled();
      text += (text.empty() ? "" : " ") +
              (full ? engine::ToText(piece->GetComponent<ProgressBar>()->GetValue()) : "_");
    }
    return text;
  };
  head.ammoTableRoot->Update();
  EXPECT_EQ(shown("AmmoRoot/AmmoTable"), "1 1 0.33333334 _");
  EXPECT_EQ(shown("AmmoRoot/AmmoRecoverTable"), "");
  // Another weapon gets its rounds back one by one.
  bow.recoverAmmoType = battle::WeaponAmmoRecoverType::ImmediatelyRecover;
  weapon.maxAmmo = 14;
  weapon.ammo = 12;
  // The charge belongs to the round after the last full one: with 12 of 14 rounds, the thirteenth
  // piece shows 0.4 and the fourteenth is empty.
  head.ammoTableRoot->UpdateCharingSlider(0.4f);
  head.ammoTableRoot->Update();
  // The two tables exclude each other, so the one that was in use before must be emptied.
  EXPECT_EQ(shown("AmmoRoot/AmmoTable"), "");
  EXPECT_EQ(shown("AmmoRoot/AmmoRecoverTable"), "1 1 1 1 1 1 1 1 1 1 1 1 0.4 _");
  weapon.ammo = 14;
  // With all rounds there, a charge has no piece left to fill and must not add a fifteenth.
  head.ammoTableRoot->UpdateCharingSlider(1);
  head.ammoTableRoot->Update();
  EXPECT_EQ(shown("AmmoRoot/AmmoRecoverTable"), "1 1 1 1 1 1 1 1 1 1 1 1 1 1");
}

TEST_F(HeadInfoTest, TheAmmunitionTremblesAndComesToRest) {
  CharacterHeadInfo& head = Make("SelfHead");
  head.player(&self);
  const engine::Transform& rounds = *head.GetTransform().Find("AmmoRoot");
  const engine::Vector3 rest = rounds.GetLocalPosition();
  // Setting restTime starts the shaking. Twenty frames of 0.02 last 0.4 seconds, so the 0.3 are
  // over when the loop ends.
  head.restTime = 0.3f;
  float strayed = 0;
  for (int i = 0; i < 20; ++i) {
    world.Frame(0.02);
    strayed = std::max(strayed, std::abs(rounds.GetLocalPosition().x - rest.x));
  }
  EXPECT_GT(strayed, 0);
  EXPECT_LE(strayed, 5);
  EXPECT_FALSE(head.isShaking());
  // The comparison is exact: the part returns to its stored place, and no remainder of the shaking
  // may add up over many hits.
  EXPECT_EQ(rounds.GetLocalPosition(), rest);
}

// As monsters show themselves. Each bar ends where it should.
TEST_F(HeadInfoTest, BarsFillWhenTheyOpen) {
  SceneObject& widget = world.CreateBlank("head");
  const auto add = [&](const char* name) -> UIAnimatedSlider& {
    SceneObject& bar = world.CreateBlank(name, &widget.GetTransform());
    bar.AddComponent<ProgressBar>();
    return bar.AddComponent<UIAnimatedSlider>();
  };
  const UIAnimatedSlider &health = add("HP"), &resilience = add("Resilience");
  auto& head = widget.AddComponent<CharacterHeadInfo>();
  world.Place(widget);
  head.StartOpenAnimation(0.6f, "HP");
  // A target that isn't a number must leave the bar at 0 instead of spreading into its value.
  head.StartOpenAnimation(std::nanf(""), "Resilience");
  // After 0.6 seconds the bar is about half way to 0.6.
  for (int i = 0; i < 30; ++i) world.Frame(0.02);
  EXPECT_NEAR(health.GetValue(), 0.3f, 0.03f);
  EXPECT_EQ(resilience.GetValue(), 0);
  // A change during the opening is kept for later: the bar goes on towards 0.6 and drops to 1/4
  // when the animation has ended.
  head.SetHP(1, 4, self);
  for (int i = 0; i < 20; ++i) world.Frame(0.02);
  EXPECT_GT(health.GetValue(), 0.4f) << "it goes on to where it was bound";
  for (int i = 0; i < 20; ++i) world.Frame(0.02);
  EXPECT_EQ(health.GetValue(), 0.25f) << "then it shows what happened meanwhile";
  EXPECT_FALSE(head.isOpenAnimation());
  // With the animation over, health shows at once again.
  head.SetHP(1, 2, self);
  EXPECT_EQ(health.GetValue(), 0.5f);
}

// Characters call these inside the tick.
TEST_F(HeadInfoTest, ErrorsAndMissingPartsStayHere) {
  script_slots::LuaFunctionHelper::GetFormattedLevel = [](int32_t) -> std::string {
    throw std::runtime_error("script");
  };
  CharacterHeadInfo& head = Make("SelfHead");
  // The hook throws, and SetLevel must keep the error to itself.
  EXPECT_NO_THROW(head.SetLevel(3));
  // This setting bypasses the formatting hook, so the plain number appears although the hook still
  // throws.
  head.ignoreLvFmt = true;
  head.SetLevel(3);
  EXPECT_EQ(Part<engine::ui::Label>(head, "Level").GetText(), "3");
  // Health as low as 1 of 400 now finds no stage to take an alarm from, and must do without one.
  UIGlobalSettings::Instance->uiOptions.selfBattleUIHPSetting.lowHpSetting.clear();
  head.SetHP(1, 400, self);

  // This head has no children, so each call must cope with a missing part. Several also pass a
  // maximum of 0, which must not upset the division.
  auto& empty = world.CreateObject("empty").AddComponent<CharacterHeadInfo>();
  empty.player(&self);
  empty.SetName("a");
  empty.SetTitleName("a");
  empty.SetLevel(1);
  empty.SetHeadIcon("a");
  empty.SetHP(1, 0, self);
  empty.SetShield(1, 1, 1, true);
  empty.SetResilience(1, 0);
  empty.SetCast(1, 0);
  empty.SetAmmoRecoverProgress(1, 1);
  empty.SetExp(1, 0);
  empty.SetColorInfo(&self);
  empty.SetFriendTip(&self);
  empty.StartOpenAnimation(1, "HP");
  empty.restTime = 1;
  world.Frame(0.02);
}

}  // namespace
}  // namespace interface
