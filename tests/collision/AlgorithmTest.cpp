/*
 * Checks the median, partition and selection templates on small integer arrays. Partition and
 * NthElement reorder the span they get, so the tests look at the returned value and at the data
 * left behind. The last test has no fixed answers but checks a rule: nothing before index nth is
 * greater than anything from nth on.
 */
#include "collision/unused/Algorithm.h"

#include <gmock/gmock.h>

#include <vector>

namespace Lockstep::Algorithm {

namespace {

int Compare(int a, int b) {
  return a - b;
}

}  // namespace

TEST(AlgorithmTest, Median) {
  for (const auto& [a, b, c, median] : {std::array{1, 2, 3, 2}, {3, 1, 2, 2}, {2, 3, 1, 2}, {1, 1, 2, 1}}) {
    EXPECT_EQ(Median(a, b, c, Compare), median);
  }
}

TEST(AlgorithmTest, PartitionByAPredicate) {
  const auto even = [](const int& n) { return n % 2 == 0; };
  std::vector<int> data{1, 2, 3, 4};
  EXPECT_EQ(Partition(std::span(data), 0, 4, even), 2);
  // The 1 at the front and the 4 at the back change places; 2 is then the first index with an odd
  // value.
  EXPECT_THAT(data, testing::ElementsAre(4, 2, 3, 1));
  data = {2, 4, 6};
  EXPECT_EQ(Partition(std::span(data), 0, 3, even), 3);
  data = {1, 3};
  EXPECT_EQ(Partition(std::span(data), 0, 2, even), 0);
}

TEST(AlgorithmTest, NthElement) {
  std::vector<int> data{5, 4, 3};
  EXPECT_EQ(NthElement(std::span(data), 0, 1, 3, Compare), 4);
  EXPECT_THAT(data, testing::ElementsAre(3, 4, 5));
  data = {4, 3, 2, 1};
  EXPECT_EQ(NthElement(std::span(data), 0, 0, 4, Compare), 1);
  EXPECT_THAT(data, testing::ElementsAre(1, 2, 3, 4));
}

TEST(AlgorithmTest, NthElementSplitsAnyRange) {
  uint32_t state = 7;
  for (int round = 0; round < 500; ++round) {
    std::vector<int> data(4 + round % 40);
    // The top four bits give values from 0 to 15, so long arrays are full of duplicates.
    for (int& value : data) value = static_cast<int>((state = state * 1664525 + 1013904223) >> 28);
    const int nth = round % static_cast<int>(data.size());
    NthElement(std::span(data), 0, nth, static_cast<int>(data.size()), Compare);
    for (int i = 0; i < nth; ++i) {
      for (size_t j = nth; j < data.size(); ++j) ASSERT_LE(data[i], data[j]) << "round " << round;
    }
  }
}

}  // namespace Lockstep::Algorithm
