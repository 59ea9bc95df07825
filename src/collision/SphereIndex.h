// Finds the spheres that overlap a given one, in the order of their slots, without looking at the others.
//
// The ground is cut into strips along x and along z, and each strip has one bit for each slot whose sphere
// reaches into it. A sphere's neighbours are the bits set in its strips of both directions; reading them from
// the lowest up gives slot order for nothing. Strips repeat over the map, which only costs a few needless
// tests.
#pragma once

#include <array>
#include <vector>

#include "collision/Sphere.h"

namespace Lockstep::Collision {

class SphereIndex {
 public:
  // Adds the sphere of a slot or changes it.
  void Set(int32_t slot, const Sphere& sphere);
  void Remove(int32_t slot);
  void Clear();
  // Visits the overlapping slots. The index and the sphere may change on the way: each step answers for the
  // slots behind the last one as they are then, as a plain loop over all slots would.
  class Walk;

 private:
  static constexpr uint32_t kStrips = 64;
  // Slots are read in blocks of this many words.
  static constexpr size_t kBlock = 8;

  // The strips that a sphere reaches into.
  struct Reach {
    uint8_t first = 0;
    uint8_t count = 0;
    bool operator==(const Reach&) const = default;
  };
  struct Area {
    Reach x, z;
    bool operator==(const Area&) const = default;
  };
  struct Entry {
    Sphere sphere;
    Area area;
  };

  static Reach ReachOf(LFloat centre, LFloat radius);
  static Area AreaOf(const Sphere& sphere);
  void Mark(size_t slot, const Area& area, bool set);
  void Grow();

  std::vector<Entry> entries_;
  // Strip by strip, x before z; each has `stride_` words.
  std::vector<uint64_t> bits_;
  size_t stride_ = 0;
  // Changes with every bit.
  uint32_t version_ = 0;
};

class SphereIndex::Walk {
 public:
  Walk(const SphereIndex& index, const Sphere& around)
      : index_(index), around_(around), version_(index.version_), area_(AreaOf(around)) {}
  // -1 at the end.
  int32_t Next();

 private:
  using Block = std::array<uint64_t, kBlock>;
  static constexpr uint64_t kAll = ~uint64_t{0};

  // The current block of all strips of one direction together.
  Block Read(uint32_t axis, const Reach& reach) const;
  void Load();

  const SphereIndex& index_;
  const Sphere& around_;
  uint32_t version_;
  Area area_;

  // The candidates of the current block, from its first word in the index on; it starts before the first one.
  Block near_;
  size_t block_ = -kBlock;
  // Where it is in the block, and the bits of that word that are still ahead.
  size_t word_ = kBlock;
  uint64_t ahead_ = kAll;
};

}  // namespace Lockstep::Collision
