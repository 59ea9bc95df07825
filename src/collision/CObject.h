// A round object in a HierachyGrid, with what the grid remembers about it.
#pragma once

#include "math/LVector3.h"

namespace Lockstep::Collision {

// Of a grid; z is its level.
struct Cell {
  int32_t x = 0, y = 0, z = 0;

  friend constexpr bool operator==(const Cell&, const Cell&) = default;
  constexpr int32_t GetHashCode() const {
    return static_cast<int32_t>(static_cast<uint32_t>(x) * 0x8DA6B343u +
                                static_cast<uint32_t>(y) * 0xD8163841u +
                                static_cast<uint32_t>(z) * 0xCB1AB31Fu);
  }
};

class CObject {
 public:
  explicit CObject(uint8_t layer) : ID(NextID()), layerMaskIdx(layer) {}
  CObject(const CObject&) = delete;
  CObject& operator=(const CObject&) = delete;

  uint32_t LayerMask() const { return 1u << ((layerMaskIdx + 1) % 32); }
  int32_t GetHashCode() const { return ID; }

  // The last id given out.
  static inline int32_t SID = 0;

  int32_t ID;
  // The chain of a bucket.
  CObject* pNextObject = nullptr;
  CObject* pPreObject = nullptr;
  Math::LVector3 pos;
  Math::LFloat radius;
  int32_t bucket = 0;
  int32_t level = 0;
  Cell cellPos;
  uint8_t layerMaskIdx;

 private:
  // Starts again after the largest.
  static int32_t NextID() {
    const int32_t id = SID + 1;
    SID = id == INT32_MAX ? 0 : id;
    return id;
  }
};

}  // namespace Lockstep::Collision
