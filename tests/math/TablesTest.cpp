/*
 * Recalculates the lookup tables with the C library and compares them entry by entry. Known
 * deviations are listed by index and must match exactly, so correcting such an entry fails as
 * surely as breaking another. The arctangent table is checked together with the start and size of
 * its buckets, and the primes by the way their index wraps.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <numbers>
#include <span>

#include "math/LookupTables.h"

namespace Lockstep::Math {
namespace {

// Removes the decimals. Values that are nearly whole are rounded, as the last digits of the C library's
// results can differ.
int32_t Truncated(double value) {
  const double whole = std::round(value);
  // The cast cuts towards zero, so -3412.9 becomes -3412.
  return static_cast<int32_t>(std::abs(value - whole) < 1e-9 ? whole : value);
}

// Entries of the tables that differ from the calculated value, by their index. Existing clients have the
// same ones.
using Exceptions = std::map<int, int32_t>;

template <class Rule>
void ExpectTable(std::span<const int32_t> table, const Exceptions& exceptions, Rule rule) {
  for (int i = 0; i < static_cast<int>(table.size()); ++i) {
    const auto exception = exceptions.find(i);
    // The assertion leaves only this helper, so the caller still goes on to its next table.
    ASSERT_EQ(table[i], exception == exceptions.end() ? Truncated(rule(i)) : exception->second) << i;
  }
}

TEST(LookupTables, HoldTheCircle) {
  // A step is 0.05 degrees. Index 6600 is 330 degrees, where the rule gives -5000 but the sine
  // table holds -4999.
  const auto angle = [](int i) { return i * 2 * std::numbers::pi / 7200; };
  ExpectTable(LUTSin::table, {{3999, -3412}, {6381, -6553}, {6600, -4999}},
              [&](int i) { return std::sin(angle(i)) * 10000; });
  ExpectTable(LUTCos::table, {{1200, 4999}, {4800, -4999}, {5948, 4602}, {6000, 4999}, {6757, 9262}},
              [&](int i) { return std::cos(angle(i)) * 10000; });
  // Index 0 is the ratio -1, 2000 is 0 and 4000 is 1.
  ExpectTable(LUTAsin::table, {}, [](int i) { return std::asin((i - 2000) / 2000.0) * 10000; });
  ExpectTable(LUTAcos::table, {{728, 22600}, {981, 21054}, {2760, 11809}},
              [](int i) { return std::acos((i - 2000) / 2000.0) * 10000; });
}

TEST(LookupTables, HoldTheArctangentsInBuckets) {
  const Exceptions exceptions = {{10118, 9975},  {14093, 10551}, {14646, 10623}, {17157, 10929},
                                 {21149, 11660}, {23572, 12077}, {27618, 12713}, {32283, 13514},
                                 {32742, 13590}, {33169, 13658}, {33410, 13694}, {42558, 15283}};
  const double degrees = 180 / std::numbers::pi;
  int start = 0;
  for (int k = 0; k < 999; ++k) {
    // Bucket k covers the ratios from k + 1 up to k + 2, with one entry for each thousandth of a
    // degree the angle grows. From 45 to 63.4349 degrees, bucket 0 gets 18434 entries.
    const int growth = static_cast<int>((std::atan(k + 2) - std::atan(k + 1)) * degrees * 1000);
    // Bucket 21 is one entry shorter than the 113 of the formula. From ratios near 240 on the
    // growth is cut to 0, and each bucket keeps one entry.
    const int size = k == 21 ? 112 : std::max(growth, 1);
    ASSERT_EQ(LUTAtan2::_startIdx[k], start) << k;
    ASSERT_EQ(LUTAtan2::_arySize[k], size) << k;
    for (int j = 0; j < size; ++j) {
      const auto exception = exceptions.find(start + j);
      const double ratio = k + 1 + static_cast<double>(j) / size;
      ASSERT_EQ(LUTAtan2::_tblTbl[start + j],
                exception == exceptions.end() ? Truncated(std::atan(ratio) * 10000) : exception->second)
          << k << " " << j;
    }
    start += size;
  }
  EXPECT_EQ(start, 45411);
}

TEST(LookupTables, HoldThePrimesInARing) {
  EXPECT_EQ(PrimerLUT::GetPrimer(0), 2);
  EXPECT_EQ(PrimerLUT::GetPrimer(1228), 9973);
  EXPECT_EQ(PrimerLUT::GetPrimer(1229), 2);
  // Negative indices count from the end, which a plain % would not do.
  EXPECT_EQ(PrimerLUT::GetPrimer(-1), 9973);
  // The index is narrowed to 32 bits before it wraps: 2^32 becomes 0, whereas 2^32 % 1229 would be
  // 660.
  EXPECT_EQ(PrimerLUT::GetPrimer(int64_t{1} << 32), 2);
}

}  // namespace
}  // namespace Lockstep::Math
