// Finds the spheres that overlap a given one, in the order of their slots, without looking at the others.
#pragma once

#include "collision/Sphere.h"
#include "collision/StripIndex.h"

namespace Lockstep::Collision {

class SphereIndex {
 public:
  // Adds the sphere of a slot or changes it.
  void Set(int32_t slot, const Sphere& sphere);
  void Remove(int32_t slot) { strips_.Set(static_cast<size_t>(slot), {}); }
  void Clear();
  // Visits the overlapping slots. The index and the sphere may change on the way: each step answers for the
  // slots behind the last one as they are then, as a plain loop over all slots would.
  class Walk;

 private:
  static StripIndex::Area AreaOf(const Sphere& sphere);

  StripIndex strips_;
  std::vector<Sphere> spheres_;
};

class SphereIndex::Walk {
 public:
  Walk(const SphereIndex& index, const Sphere& around)
      : index_(index), around_(around), version_(index.strips_.Version()), area_(AreaOf(around)) {}
  // -1 at the end.
  int32_t Next();

 private:
  static constexpr size_t kBlock = StripIndex::kBlock;
  static constexpr uint64_t kAll = ~uint64_t{0};

  const SphereIndex& index_;
  const Sphere& around_;
  uint32_t version_;
  StripIndex::Area area_;

  // The candidates of the current block, from its first word in the index on; it starts before the first one.
  StripIndex::Block near_;
  size_t block_ = -kBlock;
  // Where it is in the block, and the bits of that word that are still ahead.
  size_t word_ = kBlock;
  uint64_t ahead_ = kAll;
};

}  // namespace Lockstep::Collision
