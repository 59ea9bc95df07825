// Unused except by HierachyGrid.
// A round object in a HierachyGrid, with the grid's data about it.
#pragma once

#include "math/LVector3.h"

namespace Lockstep::Collision {

// A cell of a grid; z is the grid's level.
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

  // The id assigned last.
  static inline int32_t SID = 0;

  int32_t ID;
  // Neighbours in the list of the object's bucket.
  CObject* pNextObject = nullptr;
  CObject* pPreObject = nullptr;
  Math::LVector3 pos;
  Math::LFloat radius;
  int32_t bucket = 0;
  int32_t level = 0;
  Cell cellPos;
  uint8_t layerMaskIdx;

 private:
  // Restarts at 1 after INT32_MAX.
  static int32_t NextID() {
    const int32_t id = SID + 1;
    SID = id == INT32_MAX ? 0 : id;
    return id;
  }
};

}  // namespace Lockstep::Collision
