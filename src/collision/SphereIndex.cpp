#include "collision/SphereIndex.h"

#include <bit>

#include "collision/Overlaps.h"

namespace Lockstep::Collision {
namespace {

// The exact overlap test rounds squares down, so spheres that are this many raw units apart may still count
// as touching.
constexpr int64_t kRounding = 100;
// For raw values beyond this the squares in the exact test overflow, and any spheres may count as touching.
constexpr int64_t kFar = 800'000'000;

bool IsFar(LFloat value) {
  return value._val < -kFar || value._val > kFar;
}

}  // namespace

StripIndex::Area SphereIndex::AreaOf(const Sphere& sphere) {
  if (IsFar(sphere.c.x) || IsFar(sphere.c.y) || IsFar(sphere.c.z) || IsFar(sphere.r))
    return StripIndex::kEverywhere;
  const int64_t reach = LMath::Abs(sphere.r)._val + kRounding;
  return {StripIndex::Between(sphere.c.x._val - reach, sphere.c.x._val + reach),
          StripIndex::Between(sphere.c.z._val - reach, sphere.c.z._val + reach)};
}

void SphereIndex::Set(int32_t at, const Sphere& sphere) {
  const size_t slot = static_cast<size_t>(at);
  if (slot >= spheres_.size()) spheres_.resize(slot + 1);
  spheres_[slot] = sphere;
  strips_.Set(slot, AreaOf(sphere));
}

void SphereIndex::Clear() {
  spheres_.clear();
  strips_.Clear();
}

int32_t SphereIndex::Walk::Next() {
  if (version_ != index_.strips_.Version()) {
    version_ = index_.strips_.Version();
    area_ = AreaOf(around_);
    if (word_ < kBlock) near_ = index_.strips_.Read(area_, block_);
  }
  while (true) {
    for (; word_ < kBlock; ++word_, ahead_ = kAll) {
      while (const uint64_t rest = near_[word_] & ahead_) {
        const int bit = std::countr_zero(rest);
        ahead_ = kAll << bit << 1;
        const size_t slot = (block_ + word_) * 64 + static_cast<size_t>(bit);
        if (Utils::TestSphereSphere(around_, index_.spheres_[slot])) return static_cast<int32_t>(slot);
      }
    }
    block_ += kBlock;
    if (block_ * 64 >= index_.spheres_.size()) return -1;
    word_ = 0;
    near_ = index_.strips_.Read(area_, block_);
  }
}

}  // namespace Lockstep::Collision
