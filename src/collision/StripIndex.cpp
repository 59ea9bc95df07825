/*
 * Keeps a table of bits with a row for each strip and a column for each slot. `Set` widens the
 * rows when needed and moves the slot's bits from its old area, remembered in `areas_`, to the new
 * one. `Read` joins the strips of each axis and keeps the slots found along both.
 */
#include "collision/StripIndex.h"

#include <algorithm>

namespace Lockstep::Collision {
namespace {

// Strips are 2^16 raw units wide: 6.5536.
constexpr int kStripBits = 16;

}  // namespace

StripIndex::Reach StripIndex::Between(int64_t low, int64_t high) {
  low >>= kStripBits;
  high >>= kStripBits;
  // The shift rounds down below zero too: -1 to 70000 covers strips -1 to 1, stored as first 63
  // and count 3. Longer spans are cut to 64, so that no strip is visited twice.
  if (high - low + 1 >= kStrips) return {0, kStrips};
  return {static_cast<uint8_t>(low & (kStrips - 1)), static_cast<uint8_t>(high - low + 1)};
}

void StripIndex::Mark(size_t slot, const Area& area, bool set) {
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

void StripIndex::Grow() {
  const size_t wider = stride_ == 0 ? kBlock : stride_ * 2;
  std::vector<uint64_t> bits(2 * kStrips * wider);
  // Rows start at multiples of the row length, so each one moves and must be copied separately.
  for (size_t strip = 0; stride_ > 0 && strip < 2 * kStrips; ++strip) {
    std::copy_n(&bits_[strip * stride_], stride_, &bits[strip * wider]);
  }
  bits_ = std::move(bits);
  stride_ = wider;
}

void StripIndex::Set(size_t slot, const Area& area) {
  if (slot >= areas_.size()) areas_.resize(slot + 1);
  while (slot >= stride_ * 64) Grow();
  Area& old = areas_[slot];
  if (area == old) return;
  // Clear before setting: the areas may share strips, whose bits would be lost in the opposite
  // order.
  Mark(slot, old, false);
  Mark(slot, area, true);
  old = area;
}

void StripIndex::Clear() {
  areas_.clear();
  std::fill(bits_.begin(), bits_.end(), 0);
  ++version_;
}

StripIndex::Block StripIndex::Read(const Area& area, size_t word) const {
  const auto read = [&](uint32_t axis, const Reach& reach) {
    const auto strip = [&](uint32_t i) {
      return &bits_[(axis * kStrips + (reach.first + i) % kStrips) * stride_ + word];
    };
    Block all;
    std::copy_n(strip(0), kBlock, all.begin());
    for (uint32_t i = 1; i < reach.count; ++i) {
      const uint64_t* const words = strip(i);
      for (size_t at = 0; at < kBlock; ++at) all[at] |= words[at];
    }
    return all;
  };
  Block both = read(0, area.x);
  const Block z = read(1, area.z);
  for (size_t at = 0; at < kBlock; ++at) both[at] &= z[at];
  return both;
}

}  // namespace Lockstep::Collision
