// Unused: battles find their pairs with VTCollisionSystem.
// Finds close pairs among round objects of very different sizes, on the xy plane. Five grids share one table
// of buckets; each has cells twice as wide as the one below. An object belongs to the lowest grid whose cells
// are at least four times as wide as the object.
#pragma once

#include <array>
#include <functional>

#include "collision/PairSet.h"
#include "collision/unused/CObject.h"

namespace Lockstep::Collision {

class HierachyGrid {
 public:
  static constexpr int32_t NUM_BUCKETS = 1024;
  static constexpr int32_t HGRID_MAX_LEVELS = 5;
  static constexpr Math::LFloat MIN_CELL_SIZE = Math::LFloat::four;
  // The largest object of a level is a quarter of its cell.
  static constexpr Math::LFloat SPHERE_TO_CELL_RATIO = Math::LFloat::one / 4;

  enum EventKind : int32_t { ETriggerEnter = 0, ETriggerExit = 1, ETriggerStay = 2 };
  // FuncTest tells whether two close objects touch. The callbacks may remove the objects passed to them, but
  // must not move or destroy any object.
  using FuncTest = std::function<bool(CObject& obj, CObject& other)>;
  using FuncResult = std::function<void(CObject& other, CObject& obj, int32_t eventKind)>;

  HierachyGrid() { targetMasks.fill(~0u); }

  // The object must not move in memory until it is removed. Throws std::invalid_argument if it is wider than
  // 16, the limit of the highest level, or already in the grid.
  void AddObject(CObject& obj);
  void RemoveObject(CObject& obj);
  // Call when only obj.pos has changed.
  void OnObjectMoved(CObject& obj);
  // Throws like AddObject; an object that has become too wide keeps its old place in the grid.
  void OnObjectMovedAndSizeChanged(CObject& obj);

  // Reports the objects that touch `obj`. With `isNeedRecordCheck` each pair is reported once in a sweep,
  // and the event tells whether the two touched before.
  void CheckCollision(CObject& obj, const FuncTest& pCallbackFunc, const FuncResult& collisionResultCallBack,
                      bool isNeedRecordCheck);
  // Checks all objects. Pairs that no longer touch get an exit event, unless one of them was removed.
  void CheckAllCollision(const FuncTest& pCallbackFunc, const FuncResult& collisionResultCallBack);

  uint32_t GetTargetMask(const CObject& obj) const { return targetMasks.at(obj.layerMaskIdx); }
  static Math::LFloat LevelToSize(int32_t level) { return MIN_CELL_SIZE * (1 << level); }
  static Cell ComputeCellPos(const CObject& obj);
  static int32_t ComputeHashBucketIndex(const Cell& cellPos);
  // The key doesn't depend on the order of the objects.
  static int64_t ComputeColisionPairKey(const CObject& a, const CObject& b);

  // For each layer, the mask of layers that it collides with.
  std::array<uint32_t, 32> targetMasks;

 private:
  static Cell CellAt(const CObject& obj, int32_t level);
  void File(CObject& obj, const Cell& cell);
  void Unfile(CObject& obj);
  void ChangeObjectCell(CObject& obj, const Cell& newCell);
  void CheckBucket(int32_t bucket, CObject& obj, const FuncTest& test, const FuncResult& result, bool record);
  void SendMissedExits(const FuncResult& result);

  uint32_t occupiedLevelsMask_ = 0;
  std::array<int32_t, HGRID_MAX_LEVELS> objectsAtLevel_{};
  std::array<CObject*, NUM_BUCKETS> objectBucket_{};
  // For each bucket, the last query that visited it.
  std::array<int32_t, NUM_BUCKETS> timeStamp_{};
  int32_t tick_ = 0;
  // Pairs checked in the current sweep.
  PairSet allCheckedCollitionPairs_;
  // The last event sent for each pair.
  PairSet collidedPairs_;
  SlotTable<int32_t, CObject*> allCObjs_;
};

}  // namespace Lockstep::Collision
