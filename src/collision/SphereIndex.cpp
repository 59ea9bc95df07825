#include "collision/SphereIndex.h"

#include <algorithm>
#include <bit>

#include "collision/Overlaps.h"

namespace Lockstep::Collision {
namespace {

// Strips are 2^16 raw units wide: 6.5536.
constexpr int kStripBits = 16;
// The overlap test rounds squares down, so spheres this far apart may still count as touching.
constexpr int64_t kRounding = 100;
// Beyond this the test's squares wrap around and anything may touch anything.
constexpr int64_t kFar = 800'000'000;

bool IsFar(LFloat value) {
  return value._val < -kFar || value._val > kFar;
}

}  // namespace

SphereIndex::Reach SphereIndex::ReachOf(LFloat centre, LFloat radius) {
  const int64_t reach = LMath::Abs(radius)._val + kRounding;
  const int64_t low = (centre._val - reach) >> kStripBits;
  const int64_t high = (centre._val + reach) >> kStripBits;
  if (high - low + 1 >= kStrips) return {0, kStrips};
  return {static_cast<uint8_t>(low & (kStrips - 1)), static_cast<uint8_t>(high - low + 1)};
}

SphereIndex::Area SphereIndex::AreaOf(const Sphere& sphere) {
  if (IsFar(sphere.c.x) || IsFar(sphere.c.y) || IsFar(sphere.c.z) || IsFar(sphere.r))
    return {{0, kStrips}, {0, kStrips}};
  return {ReachOf(sphere.c.x, sphere.r), ReachOf(sphere.c.z, sphere.r)};
}

void SphereIndex::Mark(size_t slot, const Area& area, bool set) {
  const uint64_t bit = uint64_t{1} << (slot % 64);
  const auto mark = [&](const Reach& reach, uint32_t axis) {
    for (uint32_t i = 0; i < reach.count; ++i) {
      const uint32_t strip = axis * kStrips + (reach.first + i) % kStrips;
      uint64_t& word = bits_[strip * stride_ + slot / 64];
      word = set ? word | bit : word & ~bit;
    }
  };
  mark(area.x, 0);
  mark(area.z, 1);
  ++version_;
}

void SphereIndex::Grow() {
  const size_t wider = stride_ == 0 ? kBlock : stride_ * 2;
  std::vector<uint64_t> bits(2 * kStrips * wider);
  for (size_t strip = 0; stride_ > 0 && strip < 2 * kStrips; ++strip) {
    std::copy_n(&bits_[strip * stride_], stride_, &bits[strip * wider]);
  }
  bits_ = std::move(bits);
  stride_ = wider;
}

void SphereIndex::Set(int32_t at, const Sphere& sphere) {
  const size_t slot = static_cast<size_t>(at);
  if (slot >= entries_.size()) entries_.resize(slot + 1);
  while (slot >= stride_ * 64) Grow();
  Entry& entry = entries_[slot];
  entry.sphere = sphere;
  const Area area = AreaOf(sphere);
  if (area == entry.area) return;
  Mark(slot, entry.area, false);
  Mark(slot, area, true);
  entry.area = area;
}

void SphereIndex::Remove(int32_t slot) {
  Entry& entry = entries_[static_cast<size_t>(slot)];
  Mark(static_cast<size_t>(slot), entry.area, false);
  entry.area = {};
}

void SphereIndex::Clear() {
  entries_.clear();
  std::fill(bits_.begin(), bits_.end(), 0);
  ++version_;
}

SphereIndex::Walk::Block SphereIndex::Walk::Read(uint32_t axis, const Reach& reach) const {
  const auto strip = [&](uint32_t i) {
    return &index_.bits_[(axis * kStrips + (reach.first + i) % kStrips) * index_.stride_ + block_];
  };
  Block all;
  std::copy_n(strip(0), kBlock, all.begin());
  for (uint32_t i = 1; i < reach.count; ++i) {
    const uint64_t* const words = strip(i);
    for (size_t word = 0; word < kBlock; ++word) all[word] |= words[word];
  }
  return all;
}

void SphereIndex::Walk::Load() {
  const Block x = Read(0, area_.x);
  const Block z = Read(1, area_.z);
  for (size_t word = 0; word < kBlock; ++word) near_[word] = x[word] & z[word];
}

int32_t SphereIndex::Walk::Next() {
  if (version_ != index_.version_) {
    version_ = index_.version_;
    area_ = AreaOf(around_);
    if (word_ < kBlock) Load();
  }
  while (true) {
    for (; word_ < kBlock; ++word_, ahead_ = kAll) {
      while (const uint64_t rest = near_[word_] & ahead_) {
        const int bit = std::countr_zero(rest);
        ahead_ = kAll << bit << 1;
        const size_t slot = (block_ + word_) * 64 + static_cast<size_t>(bit);
        if (Utils::TestSphereSphere(around_, index_.entries_[slot].sphere)) return static_cast<int32_t>(slot);
      }
    }
    block_ += kBlock;
    if (block_ * 64 >= index_.entries_.size()) return -1;
    word_ = 0;
    Load();
  }
}

}  // namespace Lockstep::Collision
