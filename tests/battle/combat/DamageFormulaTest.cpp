/*
 * Checks the damage formula on small tables of numbers: first what bonuses make of a strength,
 * then what a charged hit leaves after defence and resistance.
 */
#include "battle/combat/DamageFormula.h"

#include <gtest/gtest.h>

#include "tests/collision/Values.h"

namespace battle {

namespace Formula = DamageFormula;
using Lockstep::Collision::F;

TEST(DamageFormula, EveryStepRoundsTowardsZero) {
  // The share is held at zero before the points are added: 100 x (1 - 1.5) counts as 0, and 5
  // points make 5. The sum cannot fall below zero either, so 10 - 20 gives 0.
  const struct {
    int32_t strength;
    double ratio, points;
    int32_t enhanced;
  } strengths[] = {
      {100, 0.2, 5, 125}, {3, 0.5, 0, 4}, {100, -1.5, 5, 5}, {10, 0, -20, 0}, {10, 0.1, 0.9, 11}};
  for (const auto& [strength, ratio, points, enhanced] : strengths) {
    EXPECT_EQ(Formula::Enhanced(strength, F(ratio), F(points)), enhanced) << strength << " " << ratio;
  }
  const struct {
    int32_t attack, defence;
    double efficiency, charge, multiple, resistance;
    int32_t damage;
  } hits[] = {
      {125, 40, 1.5, 0, 0, 0.1, 114},  // 127.5, then 114.3
      {100, 0, 1, 0.5, 3, 0, 200},     // half charged
      {100, 0, 1, 0, 3, 0, 100},       // not charged
      {7, 0, 0.5, 0, 0, 0, 3},         //
      {100, 0, 1, 0, 0, -0.5, 150},    // weak spots
      {100, 0, 1, 0, 0, 1.5, 1},       // resistance never heals
      {10, 40, 9, 0, 0, 0, 1},         // nor does a strong defence
  };
  for (const auto& [attack, defence, efficiency, charge, multiple, resistance, damage] : hits) {
    // Half a charge goes half the way to the multiple: 1 + (3 - 1) x 0.5 = 2, so 100 becomes 200.
    const LFloat charged = Formula::Charged(F(efficiency), F(charge), F(multiple));
    EXPECT_EQ(Formula::Damage(attack, defence, charged, F(resistance)), damage)
        << attack << " " << efficiency;
  }
}

}  // namespace battle
