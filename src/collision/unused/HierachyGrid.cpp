/*
 * Keeps round objects in linked bucket lists and finds touching pairs by walking the buckets
 * around an object. Adding, moving and removing go through File and Unfile, which keep the lists,
 * the level counts and the mask of occupied levels in step. A full sweep runs a recorded query for
 * each object in the grid. It compares the pairs it checked with the pairs still known to touch,
 * which tells enter, stay and exit apart. Queries walk the buckets as last filed, so report moves
 * before querying.
 */
#include "collision/unused/HierachyGrid.h"

#include <stdexcept>

#include "math/LMath.h"

namespace Lockstep::Collision {

using Math::LFloat;
using Math::LMath;

void HierachyGrid::AddObject(CObject& obj) {
  // Computed first because it throws for an object that is too wide, and nothing has been changed
  // by then.
  const Cell cell = ComputeCellPos(obj);
  if (!allCObjs_.Add(obj.ID, &obj)) throw std::invalid_argument("An object of this ID is in the grid");
  File(obj, cell);
}

void HierachyGrid::RemoveObject(CObject& obj) {
  CObject* const* const known = allCObjs_.Find(obj.ID);
  // An unknown object is ignored, and so is a different object that carries the ID of one in the
  // grid.
  if (!known || *known != &obj) return;
  allCObjs_.Remove(obj.ID);
  Unfile(obj);
}

void HierachyGrid::OnObjectMoved(CObject& obj) {
  ChangeObjectCell(obj, CellAt(obj, obj.level));
}

void HierachyGrid::OnObjectMovedAndSizeChanged(CObject& obj) {
  ChangeObjectCell(obj, ComputeCellPos(obj));
}

void HierachyGrid::ChangeObjectCell(CObject& obj, const Cell& newCell) {
  // Different cells can share a bucket. If bucket and level stay the same, the list and the counts
  // are still right and only the cell changes.
  if (newCell.z == obj.level && ComputeHashBucketIndex(newCell) == obj.bucket) {
    obj.cellPos = newCell;
    return;
  }
  // Unfile reads the old bucket and level from the object, so it must run before File overwrites
  // them.
  Unfile(obj);
  File(obj, newCell);
}

void HierachyGrid::File(CObject& obj, const Cell& cell) {
  obj.cellPos = cell;
  obj.bucket = ComputeHashBucketIndex(cell);
  obj.level = cell.z;
  CObject*& head = objectBucket_[obj.bucket];
  obj.pPreObject = nullptr;
  obj.pNextObject = head;
  if (head) head->pPreObject = &obj;
  head = &obj;
  ++objectsAtLevel_[obj.level];
  occupiedLevelsMask_ |= 1u << obj.level;
}

// Removes the object from its bucket. Its own links remain, so that a query that is visiting it can continue.
void HierachyGrid::Unfile(CObject& obj) {
  // The level's bit is cleared with its last object, so that queries skip the level.
  if (--objectsAtLevel_[obj.level] == 0) occupiedLevelsMask_ &= ~(1u << obj.level);
  if (obj.pPreObject) {
    obj.pPreObject->pNextObject = obj.pNextObject;
  } else {
    objectBucket_[obj.bucket] = obj.pNextObject;
  }
  if (obj.pNextObject) obj.pNextObject->pPreObject = obj.pPreObject;
}

Cell HierachyGrid::ComputeCellPos(const CObject& obj) {
  // Takes the first level that fits. Level 0 has cells of size 4 and accepts a radius up to 0.5,
  // level 1 up to 1 and level 4 up to 8, so a radius of 0.75 goes to level 1.
  for (int32_t level = 0; level < HGRID_MAX_LEVELS; ++level) {
    // Halve the size instead of doubling the radius, which could overflow.
    if (obj.radius <= LevelToSize(level) * SPHERE_TO_CELL_RATIO / 2) return CellAt(obj, level);
  }
  throw std::invalid_argument("The object is too wide for the grid");
}

Cell HierachyGrid::CellAt(const CObject& obj, int32_t level) {
  const LFloat size = LevelToSize(level);
  return {(obj.pos.x / size).ToInt(), (obj.pos.y / size).ToInt(), level};
}

int32_t HierachyGrid::ComputeHashBucketIndex(const Cell& cellPos) {
  const int32_t n = cellPos.GetHashCode() % NUM_BUCKETS;
  // The remainder of a negative hash is negative: -5 becomes bucket 1019.
  return n < 0 ? n + NUM_BUCKETS : n;
}

int64_t HierachyGrid::ComputeColisionPairKey(const CObject& a, const CObject& b) {
  // The larger ID fills the upper 32 bits. The cast keeps the sign of the lower one from spreading
  // into them.
  return int64_t{LMath::Max(a.ID, b.ID)} << 32 | static_cast<uint32_t>(LMath::Min(a.ID, b.ID));
}

void HierachyGrid::CheckCollision(CObject& obj, const FuncTest& pCallbackFunc,
                                  const FuncResult& collisionResultCallBack, bool isNeedRecordCheck) {
  // A new tick makes the marks of earlier queries stale without clearing them.
  ++tick_;
  for (int32_t level = 0; level < HGRID_MAX_LEVELS && occupiedLevelsMask_ >> level != 0; ++level) {
    if ((occupiedLevelsMask_ >> level & 1) == 0) continue;
    const LFloat size = LevelToSize(level);
    // The largest distance at which the widest object of this level can touch.
    const LFloat delta = obj.radius + SPHERE_TO_CELL_RATIO * size + LFloat::EPSILON;
    // Divide as CellAt does: multiplying by the reciprocal is too imprecise far from the origin.
    const int32_t x2 = ((obj.pos.x + delta) / size).Ceil();
    const int32_t y2 = ((obj.pos.y + delta) / size).Ceil();
    // For a radius of 0.5 at x = 10 on level 0, `delta` is just over 1.5, so x runs from Floor(8.5
    // / 4) = 2 to Ceil(11.5 / 4) = 3.
    for (int32_t x = ((obj.pos.x - delta) / size).Floor(); x <= x2; ++x) {
      for (int32_t y = ((obj.pos.y - delta) / size).Floor(); y <= y2; ++y) {
        const int32_t bucket = ComputeHashBucketIndex({x, y, level});
        if (timeStamp_[bucket] == tick_) continue;
        timeStamp_[bucket] = tick_;
        CheckBucket(bucket, obj, pCallbackFunc, collisionResultCallBack, isNeedRecordCheck);
      }
    }
  }
}

// Checks the objects of all cells that share the bucket, as each bucket is visited only once; the distance
// test sorts them out.
void HierachyGrid::CheckBucket(int32_t bucket, CObject& obj, const FuncTest& test, const FuncResult& result,
                               bool record) {
  const uint32_t target = GetTargetMask(obj);
  for (CObject* p = objectBucket_[bucket]; p; p = p->pNextObject) {
    // Only the mask of `obj` counts. This must come before the pair is recorded: a pair rejected
    // from one side can then still be checked when the sweep reaches the other object.
    if (p == &obj || (target & p->LayerMask()) == 0) continue;
    const int64_t key = ComputeColisionPairKey(*p, obj);
    if (record && !allCheckedCollitionPairs_.Add(key, {})) continue;

    const LFloat dist2 = LMath::Sqr(obj.pos.x - p->pos.x) + LMath::Sqr(obj.pos.y - p->pos.y);
    const bool close = dist2 <= LMath::Sqr(obj.radius + p->radius + LFloat::EPSILON);
    const bool hit = close && test(obj, *p);
    if (hit) {
      // Add returns false for a pair that already touched. Without a record each hit counts as an
      // enter.
      const bool stays = record && !collidedPairs_.Add(key, {});
      result(*p, obj, stays ? ETriggerStay : ETriggerEnter);
    } else if (record && collidedPairs_.Remove(key)) {
      result(*p, obj, ETriggerExit);
    }
  }
}

void HierachyGrid::CheckAllCollision(const FuncTest& pCallbackFunc,
                                     const FuncResult& collisionResultCallBack) {
  // Clearing at the start drops pairs left by single recorded queries; the destructor also clears
  // when a callback throws.
  struct Sweep {
    PairSet& pairs;
    explicit Sweep(PairSet& checked) : pairs(checked) { pairs.Clear(); }
    ~Sweep() { pairs.Clear(); }
  } const sweep(allCheckedCollitionPairs_);
  for (int32_t slot = 0; slot < allCObjs_.SlotCount(); ++slot) {
    if (const auto* entry = allCObjs_.At(slot)) {
      CheckCollision(*entry->value, pCallbackFunc, collisionResultCallBack, true);
    }
  }
  // Needs the pairs checked in this sweep, so it must run before `sweep` is destroyed.
  SendMissedExits(collisionResultCallBack);
}

// Sends exit events for pairs that are now too far apart to be found by the sweep.
void HierachyGrid::SendMissedExits(const FuncResult& result) {
  for (int32_t slot = 0; slot < collidedPairs_.SlotCount(); ++slot) {
    const auto* entry = collidedPairs_.At(slot);
    // A pair also gets past this line if changed target masks kept it from being checked.
    if (!entry || allCheckedCollitionPairs_.Contains(entry->key)) continue;
    // Copied because `entry` must not be used after the removal.
    const int64_t key = entry->key;
    collidedPairs_.Remove(key);
    CObject** const obj = allCObjs_.Find(SecondOf(key));
    CObject** const other = allCObjs_.Find(FirstOf(key));
    if (obj && other) result(**other, **obj, ETriggerExit);
  }
}

}  // namespace Lockstep::Collision
