// Moves a body along routes on the navigation mesh, one step each tick. Call MoveTo every tick while the body
// should move. The first call searches a route at once, unless the last search has failed; after that a walk
// searches at most twice a second.
#pragma once

#include <functional>
#include <optional>

#include "engine/base/Json.h"
#include "navigation/PathInterpolator.h"
#include "navigation/TrianglePointPath.h"

namespace navigation {

// The moved body. Move goes as far as collisions allow.
class WalkingBody {
 public:
  virtual ~WalkingBody() = default;
  virtual LVector3 GetPosition() const = 0;
  virtual void LookTo(const LVector3& direction) = 0;
  virtual void Move(const LVector3& way) = 0;
};

class PathFollower {
 public:
  // Called once when the walk ends. `reached` tells whether the body has arrived at the goal, or at the
  // nearest position on the mesh.
  using Callback = std::function<void(bool reached)>;

  explicit PathFollower(WalkingBody& body) : body_(body) {}

  // Does nothing while `movable` is false. Replaces a pending callback without calling it.
  void MoveTo(const LVector3& goal, LFloat moveSpeed, Callback callback);
  void ResetMoveSpeed(LFloat speed) { Speed = speed; }
  void DoUpdate(LFloat deltaTime);
  void Stop();
  // Only valid inside the callback: whether `Stop` ended the walk, so that `reached` doesn't matter.
  bool WasStopped() const { return wasStopped_; }
  // Only valid inside the callback: whether the mesh has no route to the goal.
  bool HasNoRoute() const { return hasSearchFailed_ && !wasStopped_; }

  bool shouldRecalculatePath() const;

  void Dump(engine::JsonObject& json) const;
  void DumpBuffer(std::string& text) const;

  LFloat Speed;
  bool movable = true;
  bool enable = true;     // false: plans routes, but doesn't move
  bool canSearch = true;  // false: never searches a route
  LFloat endReachedDistance = LFloat::half;
  // Distance ahead on the route towards which the body moves; larger values cut more off corners.
  LFloat pickNextWaypointDist = LFloat::one;
  LFloat repathRate = LFloat::half;
  // A body held up for 10 ticks steps back for a random time, so that two don't block a door. After several
  // attempts without progress the walk fails.
  bool givesWay = false;

 private:
  static constexpr int32_t MAX_BLOCK_FRAME = 20;
  static constexpr int32_t kPatienceTicks = 10;  // ticks without progress before the body steps back
  static constexpr int32_t kMostRetreats = 5;

  // Data of the last step.
  struct Step {
    LVector3 moveLen, moveDir, oldPos, oldTarget;
    LFloat oldDis;
  };
  // State of the current walk; cleared while paused.
  struct Walk {
    LVector3 goal;
    TrianglePointPath::Pointer path;
    PathInterpolator interpolator;
    int32_t blockedFrame = 0;
    LVector3 lastPosition;  // where `blockedFrame` began to count
    int32_t heldFrames = 0;
    int32_t retreatFrames = 0;  // remaining ticks of stepping back
    LVector3 retreat;           // direction of stepping back
    int32_t retreats = 0;       // number of steps back since the last progress
    LFloat leastLeft;           // remaining length of the route at the first of the `retreats`
  };

  void FindPath();
  void TakeStep(LFloat deltaTime);
  void TestHeldUp();
  void StepBack(LFloat deltaTime);
  void TestBlocked(LFloat deltaTime);
  void EndWalk(bool reached);
  bool IsNear(const LVector3& goal) const;
  bool IsSearchDue() const;
  LVector3 SteeringTarget() const;

  WalkingBody& body_;
  bool paused_ = true;
  bool wasStopped_ = false;
  Walk walk_;
  Step step_;
  Callback callback_;
  std::optional<LFloat> lastRepath_;  // time of the last search; empty when the next one is due at once
  int32_t clockRun_ = 0;
  bool hasSearchFailed_ = false;  // the last search has found no route
};

}  // namespace navigation
