/*
 * Plays seeded fights twice on one Brawl and compares the dumps tick by tick. A difference means
 * that something besides the seed decides, or that an earlier fight left something behind.
 */
#include "digest/Brawl.h"

#include <gmock/gmock.h>

#include "engine/base/Log.h"

namespace digest {
namespace {

std::vector<std::string> Fight(Brawl& brawl, uint32_t seed, int32_t ticks) {
  std::vector<std::string> course;
  brawl.Begin(seed, 4, 6);
  for (int32_t tick = 0; tick < ticks; ++tick) {
    brawl.Tick();
    course.push_back(brawl.Dump());
  }
  EXPECT_THAT(brawl.End(), testing::IsEmpty()) << "seed " << seed;
  return course;
}

}  // namespace

TEST(Brawl, AFightGoesTheSameWayAgainAndLeavesNothingBehind) {
  engine::LogCapture log;
  Brawl brawl;
  constexpr uint32_t kFights = 4;
  std::vector<std::vector<std::string>> courses;
  for (uint32_t seed = 0; seed < kFights; ++seed) courses.push_back(Fight(brawl, seed, 400));
  // Guards against fights that ignore their seed, which would make the comparison below worthless.
  EXPECT_NE(courses[0], courses[1]);
  // The cub stands in its state, and shadows have healed their friends.
  const auto happens = [&](std::string_view what) {
    return std::ranges::any_of(courses[0],
                               [&](const std::string& tick) { return tick.find(what) != std::string::npos; });
  };
  EXPECT_TRUE(happens("\nWatch\n"));
  EXPECT_TRUE(happens("StatusEffectState:Heal"));
  // Backwards, so that each fight has another predecessor than before: seed 1 came after 0 and now
  // comes after 2.
  for (uint32_t seed = kFights; seed-- > 0;) {
    const auto again = Fight(brawl, seed, 400);
    for (size_t tick = 0; tick < again.size(); ++tick) {
      // Stops at the first tick that differs, as the later ones would mostly follow from it.
      ASSERT_EQ(again[tick], courses[seed][tick]) << "seed " << seed << ", tick " << tick;
    }
  }
  for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.text;
}

}  // namespace digest
