// Finds close pairs among round objects of very different sizes, on the plane of x and y. Five grids, each
// with cells twice as wide as the one below, share one table of buckets; an object stands in the lowest grid
// whose cells are at least four times as wide as itself.
#pragma once

#include <array>
#include <functional>

#include "collision/CObject.h"
#include "collision/PairSet.h"

namespace Lockstep::Collision {

class HierachyGrid {
 public:
  static constexpr int32_t NUM_BUCKETS = 1024;
  static constexpr int32_t HGRID_MAX_LEVELS = 5;
  static constexpr Math::LFloat MIN_CELL_SIZE = Math::LFloat::four;
  // The largest object of a level is a quarter of its cell.
  static constexpr Math::LFloat SPHERE_TO_CELL_RATIO = Math::LFloat::one / 4;

  enum EventKind : int32_t { ETriggerEnter = 0, ETriggerExit = 1, ETriggerStay = 2 };
  // Whether two close objects really touch. Callbacks may remove the objects that they are given, but neither
  // move nor destroy any.
  using FuncTest = std::function<bool(CObject& obj, CObject& other)>;
  using FuncResult = std::function<void(CObject& other, CObject& obj, int32_t eventKind)>;

  HierachyGrid() { targetMasks.fill(~0u); }

  // The object stays where it is in memory until it is removed. Throws std::invalid_argument for one wider
  // than 16, which no level can hold, and for one that is in already.
  void AddObject(CObject& obj);
  void RemoveObject(CObject& obj);
  // After a change of obj.pos alone.
  void OnObjectMoved(CObject& obj);
  // Throws as AddObject; an object that has grown too wide stays filed as it was.
  void OnObjectMovedAndSizeChanged(CObject& obj);

  // Reports the objects that touch `obj` now. When recording, each pair is taken once in a sweep, and the
  // event tells whether the two touched before.
  void CheckCollision(CObject& obj, const FuncTest& pCallbackFunc, const FuncResult& collitionResultCallBack,
                      bool isNeedRecoderCheck);
  // One sweep over all objects. Pairs that no longer touch get their exit, unless one of them was removed.
  void CheckAllCollision(const FuncTest& pCallbackFunc, const FuncResult& collitionResultCallBack);

  uint32_t GetTargetMask(const CObject& obj) const { return targetMasks.at(obj.layerMaskIdx); }
  static Math::LFloat LevelToSize(int32_t level) { return MIN_CELL_SIZE * (1 << level); }
  static Cell ComputeCellPos(const CObject& obj);
  static int32_t ComputeHashBucketIndex(const Cell& cellPos);
  // The same in either order.
  static int64_t ComputeColisionPairKey(const CObject& a, const CObject& b);

  // The layers that objects of each layer collide with.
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
  // The query that last looked into each bucket.
  std::array<int32_t, NUM_BUCKETS> timeStamp_{};
  int32_t tick_ = 0;
  // Of the current sweep.
  PairSet allCheckedCollitionPairs_;
  // By the last event sent for each pair.
  PairSet collidedPairs_;
  SlotTable<int32_t, CObject*> allCObjs_;
};

}  // namespace Lockstep::Collision
