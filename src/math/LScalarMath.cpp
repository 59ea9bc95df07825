/*
 * Computes arctangents for the full circle with integers and a table. _Atan2 handles the axes and
 * diagonals directly, folds other points to a ratio above 1 for _LutATan, and unfolds the result
 * through idx2LutInfo.
 */
#include "math/LScalarMath.h"

namespace Lockstep::Math {

LFloat LScalarMath::_Atan2(int64_t y, int64_t x) {
  if (y == 0) return LFloat::FromRaw(x < 0 ? LPI : 0);
  if (x == 0) return LFloat::FromRaw(y > 0 ? LPIHalf : -LPIHalf);

  const int octant = (y < 0 ? 2 : 0) + (x < 0 ? 4 : 0);
  const int64_t width = Wrap::Abs(x);
  const int64_t height = Wrap::Abs(y);
  const bool steep = height > width;
  const LutAtan2Helper& info = idx2LutInfo[octant + (steep ? 1 : 0)];
  if (width == height) return LFloat::FromRaw(info.offset);

  const int64_t longer = Wrap::Multiply(steep ? height : width, LFloat::Precision);
  const int64_t ratio = Wrap::Divide(longer, steep ? width : height);
  // For y = 1 and x = 2 the ratio is 20000, the table gives about 11071, and 7854 - (11071 - 7854)
  // = 4637, or 0.4637 radians.
  return LFloat::FromRaw(info.offset + info.sign * (_LutATan(ratio) - LPIQuad));
}

int32_t LScalarMath::_LutATan(int64_t ydx) {
  if (ydx >= LUTAtan2::MaxQueryIdx * LFloat::Precision) return static_cast<int32_t>(LPIHalf);
  // Only reached when the product of a huge coordinate has overflowed.
  if (ydx < LFloat::Precision) return LUTAtan2::_tblTbl[0];
  // Each whole step of the ratio has its own number of entries: 25000 falls halfway into bucket 1.
  const int64_t bucket = ydx / LFloat::Precision - 1;
  const int64_t entry = LUTAtan2::_arySize[bucket] * (ydx % LFloat::Precision) / LFloat::Precision;
  return LUTAtan2::_tblTbl[LUTAtan2::_startIdx[bucket] + entry];
}

}  // namespace Lockstep::Math
