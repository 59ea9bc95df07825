/*
 * Checks the choice of a server for a key by consistent hashing. Each server's name is hashed to
 * several points on a ring, and a key belongs to the server at the next point, going round past
 * the end. This keeps most keys in place when a server is removed.
 */
#include "net/KetamaHash.h"

#include <gtest/gtest.h>

#include <vector>

namespace KetamaHash::Utils {
namespace {

TEST(KetamaHash, ReadsDigestsLowestByteFirst) {
  const auto digest = HashAlgorithm::computeMd5("abc");  // 900150983cd24fb0d6963f7d28e17f72
  // The index selects a group of four bytes: group 0 is 90 01 50 98, read as 0x98500190, and group
  // 3 is the last four.
  EXPECT_EQ(HashAlgorithm::hash(digest, 0), 0x98500190);
  EXPECT_EQ(HashAlgorithm::hash(digest, 3), 0x727fe128);
}

TEST(KetamaHash, ARemovedServerMovesOnlyItsOwnKeys) {
  const std::vector<std::string> five{"10.0.0.1", "10.0.0.2", "10.0.0.3", "10.0.0.4", "10.0.0.5"};
  const KetamaNodeLocator all(five);
  const KetamaNodeLocator fewer({five.data(), 4});
  int moved = 0;
  for (int i = 0; i < 1000; ++i) {
    const std::string key = std::to_string(i);
    if (all.GetPrimary(key) == "10.0.0.5") {
      ++moved;
    } else {
      EXPECT_EQ(all.GetPrimary(key), fewer.GetPrimary(key));
    }
  }
  // An even share would be 200 of the 1000 keys; the limits allow for unevenly spread points.
  EXPECT_GT(moved, 100);
  EXPECT_LT(moved, 300);
}

TEST(KetamaHash, TheRingHasNoEnd) {
  const std::vector<std::string> nodes{"a", "b"};
  // Four points per server are just the four groups of one digest, that of the name followed by
  // "0", so the loop can compute every point of the ring.
  const KetamaNodeLocator ring(nodes, 4);
  int64_t lowest = INT64_MAX;
  std::string first;
  for (const std::string& node : nodes) {
    const auto digest = HashAlgorithm::computeMd5(node + "0");
    for (int h = 0; h < 4; ++h) {
      const int64_t point = HashAlgorithm::hash(digest, h);
      EXPECT_EQ(ring.GetNodeForKey(point), node);
      if (point < lowest) {
        lowest = point;
        first = node;
      }
    }
  }
  // This key lies beyond the highest point and goes to the owner of the lowest.
  EXPECT_EQ(ring.GetNodeForKey(UINT32_MAX), first);
  // Three points are fewer than the four that one digest gives, and this ends in an exception.
  EXPECT_THROW(KetamaNodeLocator(nodes, 3).GetPrimary("k"), std::out_of_range);
}

TEST(KetamaHash, ChoosesFromTheConfiguration) {
  const auto config = engine::Json::Parse(R"({"serverList":[{"ip":"1.2.3.4"}]})");
  EXPECT_EQ(KetamaHashHelper::GetServerIP("any", config), "1.2.3.4");
  EXPECT_THROW(KetamaHashHelper::GetServerIP("any", engine::Json::Object()), engine::JsonError);
}

}  // namespace
}  // namespace KetamaHash::Utils
