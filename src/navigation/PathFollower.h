// Walks a body along ways on the navigation mesh, one step a tick. Whoever wants it somewhere says so every
// tick; a new way is searched twice a second at most.
#pragma once

#include <functional>

#include "engine/base/Json.h"
#include "navigation/PathInterpolator.h"
#include "navigation/TrianglePointPath.h"

namespace navigation {

// What is moved: it turns, and goes as far as the world lets it.
class WalkingBody {
 public:
  virtual ~WalkingBody() = default;
  virtual LVector3 GetPosition() const = 0;
  virtual void LookTo(const LVector3& direction) = 0;
  virtual void Move(const LVector3& way) = 0;
};

class PathFollower {
 public:
  // Hears once how the walk ended: whether the goal, or the place of the mesh nearest to it, was reached.
  using Callback = std::function<void(bool reached)>;

  explicit PathFollower(WalkingBody& body) : body_(body) {}

  // Without effect while the body is not movable. A callback that is still pending is dropped.
  void MoveTo(const LVector3& goal, LFloat moveSpeed, Callback callback);
  void ResetMoveSpeed(LFloat speed) { Speed = speed; }
  void DoUpdate(LFloat deltaTime);
  void Stop();
  // While the callback of a walk runs: whether `Stop` ended it, which says nothing of the goal.
  bool WasStopped() const { return wasStopped_; }
  // Forgets the walk and its callback, and all that the next life of a pooled body must not find.
  void Reset();

  bool shouldRecalculatePath() const;

  void Dump(engine::JsonObject& json) const;
  void DumpBuffer(std::string& text) const;

  LFloat Speed;
  bool movable = true;
  bool enable = true;     // else it plans but takes no step
  bool canSearch = true;  // else it never plans
  LFloat endReachedDistance = LFloat::half;
  // How far ahead on its way it looks; corners are cut by that.
  LFloat pickNextWaypointDist = LFloat::one;
  LFloat repathRate = LFloat::half;
  // A body that is held up steps back for a random time, so that two don't block a door. After a few times
  // without coming nearer the walk fails.
  bool givesWay = false;

 private:
  static constexpr int32_t MAX_BLOCK_FRAME = 20;
  static constexpr int32_t kPatience = 10;  // ticks without getting on
  static constexpr int32_t kMostRetreats = 5;

  // What the last step was made of.
  struct Step {
    LVector3 moveLen, moveDir, oldPos, oldTarget;
    LFloat oldDis;
  };
  // Of the current walk; a paused follower has none.
  struct Walk {
    LVector3 goal;
    TrianglePointPath::Pointer path;
    PathInterpolator interpolator;
    int32_t blockedFrame = 0;
    LVector3 lastPosition;
    int32_t heldFrames = 0;
    int32_t retreatFrames = 0;  // left
    LVector3 retreat;           // its direction
    int32_t retreats = 0;       // since it last came nearer
    LFloat leastLeft;           // of the way, when it was held up
  };

  void FindPath();
  void TakeStep(LFloat deltaTime);
  void TestHeldUp();
  void StepBack(LFloat deltaTime);
  void TestBlocked();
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
  LFloat lastRepath_;
  int32_t clockRun_ = 0;
};

}  // namespace navigation
