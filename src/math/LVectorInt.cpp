/*
 * Implements the checked component access and the text output of the integer vectors. The const
 * index operators in the header call the ones here on a copy.
 */
#include "math/LVectorInt.h"

#include "engine/base/Format.h"

namespace Lockstep::Math {

int32_t& LVector2Int::operator[](int32_t index) {
  if (index == 0) return x;
  if (index == 1) return y;
  throw std::out_of_range(engine::Format("Invalid Vector2Int index addressed: {0}!", index));
}

int32_t& LVector3Int::operator[](int32_t index) {
  if (index == 0) return x;
  if (index == 1) return y;
  if (index == 2) return z;
  throw std::out_of_range(engine::Format("Invalid Vector3Int index addressed: {0}!", index));
}

std::string LVector2Int::ToString() const {
  return engine::Format("({0}, {1})", x, y);
}

std::string LVector3Int::ToString() const {
  return engine::Format("({0}, {1}, {2})", x, y, z);
}

std::string LVector3Int::ToString(std::string_view format) const {
  // Builds the tail of each placeholder: for D3 it is ":D3}", which makes the whole pattern
  // "({0:D3}, {1:D3}, {2:D3})".
  const std::string component = ":" + std::string(format) + "}";
  return engine::Format("({0" + component + ", {1" + component + ", {2" + component + ")", x, y, z);
}

}  // namespace Lockstep::Math
