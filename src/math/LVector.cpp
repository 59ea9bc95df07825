/*
 * Keeps out of the headers the code that throws for a bad component index and the code that writes
 * vectors as text.
 */
#include "engine/base/Format.h"
#include "math/LVector3.h"

namespace Lockstep::Math {

void ThrowVectorIndex(int32_t index) {
  throw std::out_of_range("vector idx invalid" + engine::ToText(int64_t{index}));
}

std::string LVector2::ToString() const {
  return engine::Format("({0},{1})", x, y);
}

std::string LVector3::ToString() const {
  return engine::Format("({0},{1},{2})", x, y, z);
}

}  // namespace Lockstep::Math
