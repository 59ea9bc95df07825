#include "navigation/Triangle.h"

#include "engine/base/Format.h"

namespace navigation {
Triangle::Triangle(int32_t index, const LVector3& a, const LVector3& b, const LVector3& c)
    : index(index), a(a), b(b), c(c), y((a.y + b.y + c.y) / 3) {}

std::string ToText(const Triangle& triangle) {
  const auto& [index, a, b, c, y, connections] = triangle;
  const LVector3 center = (a + b + c) * (LFloat::one / 3);
  return engine::Format("Triangle [index={0}, a={1}, b={2}, c={3}, center={4}]", index, a, b, c, center);
}

TriangleHeuristic::TriangleHeuristic(const Triangle& triangle) {
  const LVector3 corners[] = {triangle.a, triangle.b, triangle.c};
  for (size_t i = 0; i < 3; ++i) {
    // The raw coordinates fit into 32 bits, as multiplying a vector by an LFloat keeps no more.
    const LVector3 middle = (corners[i] + corners[(i + 1) % 3]) * LFloat::half;
    x_[i] = static_cast<int32_t>(middle.x.RawValue());
    z_[i] = static_cast<int32_t>(middle.z.RawValue());
  }
}

LFloat TriangleHeuristic::Estimate(const TriangleHeuristic& endNode) const {
  // Squares a raw value as LFloat does, but unsigned, which divides faster.
  const auto square = [](int64_t way) {
    return static_cast<uint64_t>(way * way) / uint64_t{LFloat::Precision};
  };
  uint64_t least = std::numeric_limits<uint64_t>::max();
  for (size_t i = 0; i < 3; ++i) {
    for (size_t j = 0; j < 3; ++j) {
      least =
          std::min(least, square(int64_t{x_[i]} - endNode.x_[j]) + square(int64_t{z_[i]} - endNode.z_[j]));
    }
  }
  return LMath::Sqrt(LFloat::FromRaw(static_cast<int64_t>(least)));
}

}  // namespace navigation
