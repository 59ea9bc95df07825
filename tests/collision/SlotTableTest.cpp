/*
 * Checks how the table hands out slots for its keys, which at first differ only in their upper 32
 * bits: a freed slot is used again before a new one is opened.
 */
#include "collision/SlotTable.h"

#include <gmock/gmock.h>

namespace Lockstep::Collision {

TEST(SlotTableTest, ANewKeyTakesTheSlotFreedLast) {
  SlotTable<int64_t, int> table;
  for (int i = 0; i < 100; ++i) EXPECT_TRUE(table.Add(int64_t{i} << 32, i));
  EXPECT_FALSE(table.Add(int64_t{5} << 32, 1));
  EXPECT_TRUE(table.Remove(int64_t{2} << 32));
  EXPECT_TRUE(table.Remove(int64_t{7} << 32));
  EXPECT_FALSE(table.Remove(int64_t{7} << 32));
  EXPECT_EQ(table.At(7), nullptr);
  // Slot 7 was freed last, so -1 takes it, -2 takes slot 2 and -3 opens slot 100.
  for (int added : {-1, -2, -3}) table.Add(added, added);

  std::vector<int> values;
  for (int32_t slot = 0; slot < table.SlotCount(); ++slot) values.push_back(table.At(slot)->value);
  ASSERT_EQ(values.size(), 101u);
  EXPECT_EQ(values[7], -1);
  EXPECT_EQ(values[2], -2);
  EXPECT_EQ(values[100], -3);
  EXPECT_EQ(*table.Find(int64_t{99} << 32), 99);

  table.Clear();
  EXPECT_EQ(table.Count(), 0);
  EXPECT_FALSE(table.Contains(-1));
}

}  // namespace Lockstep::Collision
