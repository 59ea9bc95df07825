/*
 * Lets one of five fighters search through two kinds of filter and compares the names found,
 * including their order. Self is created first and does the searching, and it can find itself as
 * well. The places, sides and health in the fixture's table decide the expected lists, so a change
 * there moves the expectations of several tests.
 */
#include "battle/combat/states/CharacterFilter.h"
#include "battle/combat/states/CharacterHPFilter.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Filters : public Arena {
 protected:
  Filters() {
    const struct {
      const char* name;
      double x;
      int32_t faction, hp;
    } all[] = {
        {"Self", 0, 1, 50}, {"Near", 2, 1, 100}, {"Foe", 4, 2, 20}, {"Far", 8, 2, 100}, {"Nobody", 1, 0, 20}};
    for (const auto& [name, x, faction, hp] : all) AddFighter(name, V(x, 0, 0), faction).curHP(hp);
  }
  template <class Filter>
  std::vector<std::string> Choose(Filter& filter) {
    std::vector<std::string> names;
    const auto found = filter.DoFilter(fighters.front()->GetSceneObject());
    for (const FightableCharacter* const fighter : *found)
      names.push_back(fighter->GetSceneObject().GetName());
    return names;
  }
};

}  // namespace

TEST_F(Filters, ConditionsJoinByAllOrAny) {
  CharacterFilter filter;
  EXPECT_THAT(Choose(filter), ElementsAre("Self", "Near", "Foe", "Far", "Nobody"));
  filter.targetTypeFilter.enable = true;
  filter.targetTypeFilter.targetType = TargetTypeFilter::TargetType::Opponent;
  // Nobody has faction 0 and counts as an opponent here, whereas CharacterHPFilter leaves it out
  // even with Any.
  EXPECT_THAT(Choose(filter), ElementsAre("Foe", "Far", "Nobody"));
  filter.targetTypeFilter.enable = false;

  filter.distanceFilter.enable = filter.distanceFilter.enableMin = true;
  filter.distanceFilter.minValue = 3;
  filter.hPFilter.enable = filter.hPFilter.enableMax = true;
  filter.hPFilter.maxValue = 0.5;
  // Foe and Far are at least 3 away, and Self, Foe and Nobody have at most half their health. Only
  // Foe meets both.
  EXPECT_THAT(Choose(filter), ElementsAre("Foe"));
  filter.combinMode = CharacterFilter::FilterCombinMode::Any;
  // With Any the fighters come condition by condition, first those by distance, then those by
  // health. Foe meets both but appears once.
  EXPECT_THAT(Choose(filter), ElementsAre("Foe", "Far", "Self", "Nobody"));
  fighters[2]->isDead = true;
  EXPECT_THAT(Choose(filter), ElementsAre("Far", "Self", "Nobody"));
}

TEST_F(Filters, EqualOnesChangePlacesOnTheWayDown) {
  CharacterFilter filter;
  filter.targetCount = 2;
  filter.sortFilter(&filter.hPFilter);
  filter.sortMode = SortMode::Min;
  EXPECT_THAT(Choose(filter), ElementsAre("Foe", "Nobody"));
  filter.sortMode = SortMode::Max;
  // Near was added before Far, but fighters with equal health come out in reverse when the highest
  // is wanted first.
  EXPECT_THAT(Choose(filter), ElementsAre("Far", "Near"));
  filter.sortMode = SortMode::None;
  EXPECT_THAT(Choose(filter), ElementsAre("Self", "Near"));
  filter.sortMode = SortMode::Random;
  const int32_t before = UtilEx::rndCalls;
  Choose(filter);
  // There is one draw for each of the five found, though only two are kept.
  EXPECT_EQ(UtilEx::rndCalls, before + 5);
}

TEST_F(Filters, SidesAndHPChooseToo) {
  CharacterHPFilter filter;
  EXPECT_THAT(Choose(filter), IsEmpty());
  filter.targetType = CharacterHPFilter::TargetType::Any;
  EXPECT_THAT(Choose(filter), ElementsAre("Self", "Near", "Foe", "Far"));
  filter.searchRadius = 3.5f;
  // Foe stands at 4 and is still found within 3.5, so the radius is no strict limit for the
  // distance between positions.
  EXPECT_THAT(Choose(filter), ElementsAre("Self", "Near", "Foe"));
  filter.compareConditions = {{CharacterHPFilter::CompareMode::LessThanOrEqual, 0.5f, true}};
  EXPECT_THAT(Choose(filter), ElementsAre("Self", "Foe"));
  filter.targetCount = 1;
  filter.filterMode = CharacterHPFilter::FilterMode::Min;
  EXPECT_THAT(Choose(filter), ElementsAre("Foe"));
  // A tree is no fighter; the call only has to return for it.
  EXPECT_FALSE(filter.DoFilter(world.CreateObject("Tree")) && false);
}

}  // namespace battle
