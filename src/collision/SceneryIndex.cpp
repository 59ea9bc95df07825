#include "collision/SceneryIndex.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "collision/OBB.h"

namespace Lockstep::Collision {
namespace {

// Farther away than this, the exact ray test (Intersections.h) may overflow and report any box as hit.
constexpr float kFarAway = 10'000;
// A ray is looked up in pieces of this length, so that each covers only a few of the strips into which
// StripIndex divides the ground. The length is less than a strip's width.
constexpr float kPiece = 6;

float LargestOf(const LVector3& v) {
  return std::max({LMath::Abs(v.x), LMath::Abs(v.y), LMath::Abs(v.z)}).ToFloat();
}

StripIndex::Reach Between(float low, float high) {
  return StripIndex::Between(std::llround(low * 10000), std::llround(high * 10000));
}

// Whether the axes have length 1 and are perpendicular, which the exact test assumes.
bool IsFrame(const LAxis3D& u) {
  const auto is = [](LFloat value, float wanted) { return std::abs(value.ToFloat() - wanted) < 0.002f; };
  return is(LMath::Dot(u.x, u.x), 1) && is(LMath::Dot(u.y, u.y), 1) && is(LMath::Dot(u.z, u.z), 1) &&
         is(LMath::Dot(u.x, u.y), 0) && is(LMath::Dot(u.y, u.z), 0) && is(LMath::Dot(u.z, u.x), 0);
}

struct Bounds {
  LVector3 center, half;
};

// Returns unlimited bounds for boxes that the exact test may hit from anywhere.
Bounds BoundsOf(const OBB& box) {
  if (!IsFrame(box.u) || LargestOf(box.e) > kFarAway) return {box.c, LVector3::one * LFloat(2 * kFarAway)};
  const LVector3 e = box.e.abs();
  const LVector3 half = box.u.x.abs() * e.x + box.u.y.abs() * e.y + box.u.z.abs() * e.z;
  return {box.c, half + half * LFloat(0.01f)};
}

}  // namespace

void SceneryIndex::Set(int32_t at, const BaseShape* shape) {
  const auto slot = static_cast<size_t>(at);
  if (!shape) return strips_.Set(slot, StripIndex::kEverywhere);
  Bounds bounds;
  if (shape->ColType() == EColType::AABB) {
    const auto& box = static_cast<const AABB&>(*shape);
    bounds = {box.c(), box.r().abs()};
  } else if (shape->ColType() == EColType::OBB) {
    bounds = BoundsOf(static_cast<const OBB&>(*shape));
  } else {
    return strips_.Set(slot, {});
  }
  const float far = LargestOf(bounds.center.abs() + bounds.half);
  if (far > kFarAway) return strips_.Set(slot, StripIndex::kEverywhere);
  reach_ = std::max(reach_, far);
  const LVector3 low = bounds.center - bounds.half;
  const LVector3 high = bounds.center + bounds.half;
  strips_.Set(slot,
              {StripIndex::Between(low.x._val, high.x._val), StripIndex::Between(low.z._val, high.z._val)});
}

void SceneryIndex::Clear() {
  strips_.Clear();
  reach_ = 0;
}

SceneryIndex::Ray::Ray(const SceneryIndex& index, const LVector3& o, const LVector3& d, LFloat maxDistance)
    : index_(index) {
  const float length = std::hypot(d.x.ToFloat(), d.y.ToFloat(), d.z.ToFloat());
  const float start = LargestOf(o);
  if (!(length > 0.001f && length < kFarAway && start < kFarAway)) {
    pieces_[0] = StripIndex::kEverywhere;
    return;
  }
  // No ray needs to go beyond the last box.
  float way = 2 * (index.reach_ + start);
  // `maxDistance` is a length for rotated boxes, but a multiple of the direction for others.
  const float limit = maxDistance.ToFloat();
  if (limit != 0) way = std::min(way, std::max(limit, limit * length) * 1.001f + 0.1f);
  // The exact test rounds directions and their reciprocals to 4 digits; the error grows with the distance.
  const float slack = 0.02f + 0.0005f * length + 0.0003f * (length + 1 / length) * way;

  const float x = o.x.ToFloat(), z = o.z.ToFloat();
  const float toX = d.x.ToFloat() / length * way, toZ = d.z.ToFloat() / length * way;
  const float pieces = std::ceil(std::max(std::abs(toX), std::abs(toZ)) / kPiece);
  count_ = static_cast<size_t>(std::clamp(pieces, 1.0f, static_cast<float>(kMostPieces)));
  for (size_t i = 0; i < count_; ++i) {
    const float begin = static_cast<float>(i) / static_cast<float>(count_);
    const float end = static_cast<float>(i + 1) / static_cast<float>(count_);
    const auto between = [&](float from, float to) {
      const auto [low, high] = std::minmax({from + to * begin, from + to * end});
      return Between(low - slack, high + slack);
    };
    pieces_[i] = {between(x, toX), between(z, toZ)};
  }
}

void SceneryIndex::Ray::Load() {
  near_ = {};
  for (size_t i = 0; i < count_; ++i) {
    const StripIndex::Block piece = index_.strips_.Read(pieces_[i], block_);
    for (size_t word = 0; word < kBlock; ++word) near_[word] |= piece[word];
  }
}

int32_t SceneryIndex::Ray::Next() {
  while (true) {
    for (; word_ < kBlock; ++word_) {
      uint64_t& rest = near_[word_];
      if (rest == 0) continue;
      const int bit = std::countr_zero(rest);
      rest &= rest - 1;
      return static_cast<int32_t>((block_ + word_) * 64) + bit;
    }
    block_ += kBlock;
    if (block_ * 64 >= index_.strips_.Size()) return -1;
    word_ = 0;
    Load();
  }
}

}  // namespace Lockstep::Collision
