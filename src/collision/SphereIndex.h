// Finds the spheres that overlap a given one, in the order of their slots, without testing all spheres.
#pragma once

#include "collision/Sphere.h"
#include "collision/StripIndex.h"

namespace Lockstep::Collision {

class SphereIndex {
 public:
  // Adds or changes the sphere of a slot.
  void Set(int32_t slot, const Sphere& sphere);
  void Remove(int32_t slot) { strips_.Set(static_cast<size_t>(slot), {}); }
  void Clear();
  // Visits the slots whose spheres overlap a given sphere. Index and sphere may change between two steps:
  // like a plain loop over all slots, each step tests the remaining slots in their current state.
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

  // The index is read in blocks, with a bit for each slot that is set if the slot is near. `near_` is the
  // current block, which begins at word `block_`; `Next` first moves on to word 0.
  StripIndex::Block near_;
  size_t block_ = -kBlock;
  // Index of the current word (64 slots) in `near_`, and a mask of its slots that were not visited yet.
  size_t word_ = kBlock;
  uint64_t ahead_ = kAll;
};

}  // namespace Lockstep::Collision
