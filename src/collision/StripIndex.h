// Finds objects by the area that they cover on the ground, without testing all of them. The index knows an
// object only by its slot number in the caller's list, and finds objects in the order of these numbers.
//
// The ground is divided into strips along x and along z. Each strip has a bit for each slot that reaches into
// it. The slots near a place have their bits set in strips of both directions; reading bits from the lowest
// up returns them in order. Strips repeat across the map, so some of the found slots are far away.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace Lockstep::Collision {

class StripIndex {
 public:
  // Number of 64-bit words that are read at once; they contain one bit for each slot.
  static constexpr size_t kBlock = 8;
  using Block = std::array<uint64_t, kBlock>;

  // Neighbouring strips of the ground along one axis; after the last strip comes the first.
  struct Reach {
    uint8_t first = 0;
    uint8_t count = 0;
    bool operator==(const Reach&) const = default;
  };
  struct Area {
    Reach x, z;
    bool operator==(const Area&) const = default;
  };
  static constexpr uint32_t kStrips = 64;
  static constexpr Area kEverywhere{{0, kStrips}, {0, kStrips}};
  // The strips between two raw coordinates.
  static Reach Between(int64_t low, int64_t high);

  // An empty area removes the slot.
  void Set(size_t slot, const Area& area);
  void Clear();
  size_t Size() const { return areas_.size(); }
  // Changes whenever `Set` or `Clear` changes the index.
  uint32_t Version() const { return version_; }

  // Returns a bit for each of the 512 slots from `word` * 64 on: set if the slot may be in the area.
  Block Read(const Area& area, size_t word) const;

 private:
  void Mark(size_t slot, const Area& area, bool set);
  void Grow();

  std::vector<Area> areas_;
  // `stride_` words for each strip, first along x, then along z: a bit for each slot that reaches into it.
  std::vector<uint64_t> bits_;
  size_t stride_ = 0;
  uint32_t version_ = 0;
};

}  // namespace Lockstep::Collision
