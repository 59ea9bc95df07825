// Values of the bars over fighters' heads, tested without widgets.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Convert.h"
#include "interface/heads/BarValues.h"

namespace interface {
namespace {

using heads::ContinuousValue;
using heads::SegmentedValue;

// Returns a text like "1 0.5-0.2 _", with one part for each segment: how far it is filled, and after a
// minus what it has just lost.
std::string Describe(const std::vector<SegmentedValue::Segment>& segments) {
  std::string text;
  for (const auto& segment : segments) {
    if (!text.empty()) text += ' ';
    // Fill and loss are independent: a segment that has just been emptied has a loss but no fill,
    // and reads "-0.5".
    text += segment.fill ? engine::ToText(*segment.fill) : "";
    if (segment.lost) text += "-" + engine::ToText(*segment.lost);
    if (!segment.fill && !segment.lost) text += "_";
  }
  return text;
}

TEST(HeadBarsTest, AmmunitionShowsInPieces) {
  SegmentedValue ammo;
  // Ten rounds in pieces of 2 make five segments; 7 rounds fill three and half of the fourth.
  EXPECT_EQ(Describe(ammo.Update(7, 10, 2)), "1 1 1 0.5 _");
  // The loss is the segment's fill before, not the difference: the third went from 1 to 0.5 and
  // reports 1.
  EXPECT_EQ(Describe(ammo.Update(5, 10, 2)), "1 1 0.5-1 -0.5 _");
  EXPECT_EQ(Describe(ammo.Update(5, 10, 2)), "1 1 0.5 _ _") << "what was lost is shown once";
  SegmentedValue uneven;
  // The fourth piece stands for a single round, yet must not look one third full.
  EXPECT_EQ(Describe(uneven.Update(10, 10, 3)), "1 1 1 1") << "a full weapon looks full";
  EXPECT_EQ(Describe(uneven.Update(7, 10, 3)), "1 1 0.33333334-1 -1");
  SegmentedValue unset;
  // A piece size of 0 counts as 1.
  EXPECT_EQ(Describe(unset.Update(2, 3, 0)), "1 1 _") << "content may forget how many a piece holds";
  EXPECT_EQ(Describe(unset.Update(0, 0, 0)), "");
}

TEST(HeadBarsTest, TheMaskShrinksFromTheValueBefore) {
  ContinuousValue health;
  const auto shown = [&](double cur, double max) {
    // 92 is the bar's full width. The mask runs from the last value's width to the new one, so 100
    // of 400 goes from 92 to 23. The first update has no value before it and starts at its own.
    const auto now = health.Update(cur, max, 92);
    return std::vector<double>{now.fraction, double(now.maskFrom), double(now.maskTo)};
  };
  EXPECT_THAT(shown(400, 400), testing::ElementsAre(1, 92, 92));
  EXPECT_THAT(shown(100, 400), testing::ElementsAre(0.25, 92, 23));
  EXPECT_THAT(shown(0, 400), testing::ElementsAre(0, 23, 0));
  EXPECT_THAT(shown(5, 0), testing::ElementsAre(0, 0, 0)) << "without a maximum it is empty";
}

TEST(HeadBarsTest, LowHealthHasTwoStages) {
  // Ratios fall from stage to stage, and a ratio that is met exactly counts. The result is the
  // index of the last stage reached: 0.2 meets both and gives 1.
  const float ratios[] = {0.4f, 0.2f};
  EXPECT_EQ(heads::FindAlarm(0.41f, ratios), std::nullopt);
  EXPECT_EQ(heads::FindAlarm(0.4f, ratios), 0);
  EXPECT_EQ(heads::FindAlarm(0.2f, ratios), 1);
  EXPECT_EQ(heads::FindAlarm(0.1f, std::span(ratios, 1)), 0);
  EXPECT_EQ(heads::FindAlarm(0, {}), std::nullopt) << "nobody has set any";
}

TEST(HeadBarsTest, LinesAreDrawnForEachHundred) {
  EXPECT_EQ(heads::GetGridStretch(250, 100), 2.5f);
  // Half a cell would give 0.5, but the stretch never falls below 1.
  EXPECT_EQ(heads::GetGridStretch(50, 100), 1);
  EXPECT_EQ(heads::GetGridStretch(3, 0), 3);
}

}  // namespace
}  // namespace interface
