// Values of the numbers, bars and arrows in a battle's display, tested without widgets.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "interface/hud/BattleUI.h"
#include "interface/hud/arrows/EdgeArrow.h"
#include "interface/hud/target/HealthLayers.h"
#include "interface/hud/widgets/RollingMessage.h"

namespace interface {
namespace {

using battle::HPChangeEffect;
using battle::HPChangeValueType;

// Effect and type choose the look of a line together, so the cases pair them: BreakAttack has size
// 90 with PlayerDamage but 60 with PlayerBreakAttack.
TEST(HudValuesTest, ChangesOfHealthAsLines) {
  using Effect = HPChangeEffect;
  using Type = HPChangeValueType;
  struct Case {
    Effect effect;
    Type type;
    double value;
    // Null stands for a change that gets no line; its size is then not compared.
    const char* text;
    int32_t size;
  };
  // Fractions go to the next whole number away from zero: 120.2 reads +121 and -12.5 reads -13.
  const Case cases[] = {
      {Effect::None, Type::Treat, 120.2, "[00FF00]+121[-]", 60},
      {Effect::None, Type::PlayerDamage, -12.5, "[FF0000]-13[-]", 60},
      {Effect::None, Type::None, 0, "[FFFFFF][-]", 60},
      {Effect::None, Type::PlayerTP, 3, "[FF44FF]+3[-]", 60},
      {Effect::Crit, Type::PlayerDamage, -80, "[FFFFFF][-][FF0000]-80[-]", 90},
      {Effect::Crit, Type::PlayerAttack, -250, "[FFFFFF]cri[-][FFFFFF]\n-250[-]", 90},
      {Effect::BackAttack, Type::PlayerBackAttack, -40, "[FFFFFF]bac[-][FFFF00]\n-40[-]", 90},
      {Effect::BreakAttack, Type::PlayerDamage, -5, "[FF0000]-5[-]", 90},
      {Effect::BreakAttack, Type::PlayerBreakAttack, -5, "[FFFF00]-5[-]", 60},
      {Effect::Restrain, Type::PlayerDamage, -5, "[FF0000]-5[-]", 60},
      {Effect::Restrain, Type::PlayerAttack, -5, "[FF7500]-5[-]", 90},
      {Effect::Absorb, Type::PlayerAttack, -5, "[F0F0F0]-0[-]", 60},
      {Effect::Immune, Type::PlayerAttack, -5, nullptr, 0},
      {Effect::None, Type::Ignore, -5, nullptr, 0},
      {Effect::None, Type::PlayerSP, -5, nullptr, 0},
  };
  HPChangeUIConfig config;
  for (const Case& known : cases) {
    battle::HPChangeArgs args;
    args.effect = known.effect;
    args.type = known.type;
    args.value = known.value;
    const auto line = config.MakeLine(args);
    // Ends the test on a mismatch, so a null text never reaches the comparison of strings below.
    ASSERT_EQ(line.has_value(), known.text != nullptr) << static_cast<int>(known.type);
    if (!line) continue;
    EXPECT_EQ(line->text, known.text);
    EXPECT_EQ(line->fontSize, known.size) << known.text;
  }
}

// A layer that is just full stays the top one: 3000 at 1000 per layer is 1000 with 2 below, not 0
// with 3. The topmost layer may be short, so 3100 of 3400 shows 100 of 400. With 0 per layer, one
// layer holds the whole maximum.
TEST(HudValuesTest, LongBarsInLayers) {
  struct Case {
    int32_t current, maximum, perLayer;
    int32_t top, topMaximum, below;
    size_t color;
    std::optional<size_t> belowColor;
  };
  const Case cases[] = {
      {300, 1000, 0, 300, 1000, 0, 0, {}},      {800, 3000, 1000, 800, 1000, 0, 0, {}},
      {1000, 5000, 1000, 1000, 1000, 0, 0, {}}, {2500, 3000, 1000, 500, 1000, 2, 2, 1},
      {3000, 3000, 1000, 1000, 1000, 2, 2, 1},  {3100, 3400, 1000, 100, 400, 3, 0, 2},
      {300, 700, 1000, 300, 700, 0, 0, {}},
  };
  for (const Case& known : cases) {
    SCOPED_TRACE(known.current);
    // Three colours take turns: with 3 layers below, the top has colour 3 % 3 = 0 and the next one
    // 2. With none below, belowColor is empty.
    const auto layers = HealthLayers::Of(known.current, known.maximum, known.perLayer, 3);
    EXPECT_EQ(layers.current, known.top);
    EXPECT_EQ(layers.maximum, known.topMaximum);
    EXPECT_EQ(layers.below, known.below);
    EXPECT_EQ(layers.color, known.color);
    EXPECT_EQ(layers.belowColor, known.belowColor);
  }
}

// 90 and 30 make 120 of 100, so 20 is shown as going beyond; 90 and 5 still fit, so the whole 5 is
// shown.
TEST(HudValuesTest, ShieldsStandOnHealthOrGoBeyondIt) {
  const auto beyond = BattleUI::ShieldParts::Of(90, 30, 100), on = BattleUI::ShieldParts::Of(90, 5, 100);
  EXPECT_EQ(std::pair(beyond.shown, beyond.overflows), std::pair(20.0, true));
  EXPECT_EQ(std::pair(on.shown, on.overflows), std::pair(5.0, false));
}

TEST(HudValuesTest, ArrowsPointAtWhoIsOffScreen) {
  const engine::Vector2 screen{1280, 720};
  const engine::Vector3 self{640, 360, 10};
  // The margin of 50 counts as off screen: at 60 from the left there is no arrow, at 40 there is
  // one, moved in to 50.
  EXPECT_FALSE(EdgeArrow::Towards({60, 300, 5}, self, screen));
  const auto left = EdgeArrow::Towards({40, 360, 5}, self, screen);
  ASSERT_TRUE(left);
  EXPECT_EQ(left->direction, engine::Vector2(-1, 0));
  EXPECT_EQ(left->place, engine::Vector2(50, 360));
  // Somebody behind the camera to the left is seen at the right.
  const auto behind = EdgeArrow::Towards({900, 360, -5}, self, screen);
  // 900 lies to the right of the own fighter at 640, but the negative depth turns the direction
  // round.
  ASSERT_TRUE(behind);
  EXPECT_EQ(behind->direction, engine::Vector2(-1, 0));
  // At the edge of any screen, even when the own fighter is out of it.
  for (const engine::Vector2 size : {engine::Vector2{2340, 1080}, {720, 1280}}) {
    // From either start, 9000 reaches past the farthest corner of both screens, so an arrow is due
    // at every turn.
    for (const engine::Vector3 from : {engine::Vector3{size.x / 2, size.y / 3, 10}, {-200, 5000, 10}}) {
      for (float turn = 0; turn < 6.28f; turn += 0.1f) {
        const auto arrow = EdgeArrow::Towards(
            {from.x + 9000 * std::cos(turn), from.y + 9000 * std::sin(turn), 5}, from, size);
        ASSERT_TRUE(arrow);
        // The nearest of the four edges counts. A place outside the screen would make one of these
        // negative and fail too.
        const float toSide = std::min(arrow->place.x, size.x - arrow->place.x);
        const float toTop = std::min(arrow->place.y, size.y - arrow->place.y);
        EXPECT_NEAR(std::min(toSide, toTop), 50, 0.01f) << turn;
      }
    }
  }
}

// A text of 300 fits into 500, so it has no way to go and takes no time.
TEST(HudValuesTest, OnlyWideMessagesRoll) {
  const auto narrow = RollingMessage::Way::Of(300, 500, 0, 50, 100),
             wide = RollingMessage::Way::Of(600, 500, 0, 50, 100);
  EXPECT_EQ(std::pair(narrow.start, narrow.seconds), std::pair(0.0f, 0.0f));
  EXPECT_EQ(std::pair(wide.start, wide.seconds), std::pair(100.0f, 2.0f));
}

}  // namespace
}  // namespace interface
