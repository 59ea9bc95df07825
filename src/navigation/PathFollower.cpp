/*
 * Walks a body along routes on the navigation mesh, one step per DoUpdate. MoveTo sets the goal;
 * DoUpdate searches a route when one is due, then steps towards the target or, after a hold-up,
 * back. Arrival, failure, blocking and Stop lead to EndWalk, which resets `walk_` and reports to
 * the callback. That callback may call MoveTo, so code after EndWalk can already meet a new walk.
 */
#include "navigation/PathFollower.h"

#include "core/SimulationClock.h"
#include "core/UtilExRandom.h"
#include "engine/base/Format.h"
#include "engine/base/Scoped.h"
#include "navigation/NavMeshManager.h"

namespace navigation {
namespace {

using core::SimulationClock;

// Raw values are whole numbers and show the fixed-point values exactly.
void AppendVector(std::string& text, std::string_view format, const LVector3& v) {
  text += engine::Format(format, v.x.RawValue(), v.y.RawValue(), v.z.RawValue());
}

}  // namespace

// During a walk this replaces goal and callback without calling the old callback; the old route is
// followed until the next search is due. If the body isn't movable, the order is dropped and the
// new callback isn't called.
void PathFollower::MoveTo(const LVector3& goal, LFloat moveSpeed, Callback callback) {
  if (!movable) return;
  Speed = moveSpeed;
  callback_ = std::move(callback);
  if (std::exchange(paused_, false)) {
    walk_.blockedFrame = 0;
    walk_.lastPosition = LVector3::zero;
    // A new walk searches at once, except after a failed search: then `repathRate` still applies,
    // so repeated orders to an unreachable goal don't search on every tick.
    if (!hasSearchFailed_) lastRepath_.reset();
  }
  walk_.goal = goal;
}

bool PathFollower::IsNear(const LVector3& goal) const {
  return (body_.GetPosition() - goal).sqrMagnitude() <= endReachedDistance * endReachedDistance;
}

// `lastRepath_` is invalid if the clock has restarted since.
bool PathFollower::IsSearchDue() const {
  return !lastRepath_ || clockRun_ != SimulationClock::Run() ||
         SimulationClock::Now() - *lastRepath_ >= repathRate;
}

bool PathFollower::shouldRecalculatePath() const {
  return IsSearchDue() && canSearch && !IsNear(walk_.goal);
}

LVector3 PathFollower::SteeringTarget() const {
  return walk_.interpolator.valid() ? walk_.interpolator.position() : body_.GetPosition();
}

void PathFollower::DoUpdate(LFloat deltaTime) {
  if (paused_) return;
  if (shouldRecalculatePath()) {
    // Set before FindPath, whose callback may call MoveTo and reset `lastRepath_`; setting it
    // afterwards would delay the search of that next walk.
    lastRepath_ = SimulationClock::Now();
    clockRun_ = SimulationClock::Run();
    FindPath();
  } else if (!walk_.interpolator.valid() && IsNear(walk_.goal)) {
    // The body is at the goal already, so no route is searched.
    EndWalk(true);
  }
  if (!enable || !movable || !walk_.interpolator.valid()) return;
  if (walk_.retreatFrames > 0) {
    StepBack(deltaTime);
  } else {
    TakeStep(deltaTime);
  }
  TestBlocked(deltaTime);
}

void PathFollower::FindPath() {
  PathInterpolator& interpolator = walk_.interpolator;
  interpolator.Clear();
  walk_.path.reset();
  const LVector3 position = body_.GetPosition();
  walk_.path = NavMeshManager::FindPath(position, walk_.goal);
  hasSearchFailed_ = walk_.path->getSize() == 0 || walk_.path->getVectors().front() == walk_.goal;
  // `hasSearchFailed_` must be set by now, as MoveTo reads it when the callback starts another
  // walk.
  if (hasSearchFailed_) return EndWalk(false);

  // The route may end elsewhere than at the requested goal; from now on IsNear measures to its
  // end.
  walk_.goal = walk_.path->end;
  interpolator.SetPath(walk_.path->getVectors());
  interpolator.MoveToLocallyClosestPoint(position);
  interpolator.MoveToLocallyClosestPoint(position);
  interpolator.MoveToCircleIntersection2D(position, pickNextWaypointDist);
  const LFloat remaining = interpolator.remainingDistance() + (SteeringTarget() - position).magnitude();
  if (remaining <= endReachedDistance) EndWalk(true);
}

void PathFollower::TakeStep(LFloat deltaTime) {
  step_.oldPos = body_.GetPosition();
  step_.oldDis = walk_.interpolator.remainingDistance();
  walk_.interpolator.MoveToCircleIntersection2D(step_.oldPos, pickNextWaypointDist);
  step_.oldTarget = SteeringTarget();

  const LVector3 way = step_.oldTarget - step_.oldPos;
  step_.moveDir = way.normalized();
  // The step as a vector, not a length; TestHeldUp compares the actual movement with it.
  step_.moveLen = step_.moveDir * Speed * deltaTime;
  body_.LookTo(step_.moveDir);
  body_.Move(step_.moveLen);
  // Measures from the position before the move, not from the new one. Returning here keeps
  // TestHeldUp away from a walk that has ended or just begun.
  if (way.magnitude() + LMath::Max(LFloat::zero, step_.oldDis) <= endReachedDistance) return EndWalk(true);
  if (givesWay) TestHeldUp();
}

// Counts ticks without progress. Sliding along a wall is progress; moving back and forth in front of another
// body is not.
void PathFollower::TestHeldUp() {
  const LVector3 moved = body_.GetPosition() - step_.oldPos;
  // Held means less than half the step in the walking direction: for a step of 0.2, moving 0.08
  // forward is held and 0.1 isn't.
  const bool held = LVector3::Dot(moved, step_.moveDir) * 2 < step_.moveLen.magnitude();
  // A free tick takes back only one held tick, so single free ticks between held ones don't
  // restart the count.
  walk_.heldFrames = held ? walk_.heldFrames + 1 : std::max(0, walk_.heldFrames - 1);
  if (walk_.heldFrames < kPatienceTicks) return;
  // Limits the steps back without progress: the obstacle may not be part of the mesh, and may never move.
  const LFloat left = (step_.oldTarget - step_.oldPos).magnitude() + LMath::Max(LFloat::zero, step_.oldDis);
  // Only a gain of more than one unit allows new retreats: with `leastLeft` at 10, 8.9 restarts
  // the count and 9.5 doesn't.
  if (walk_.retreats == 0 || left + LFloat::one < walk_.leastLeft) {
    walk_.leastLeft = left;
    walk_.retreats = 0;
  }
  if (++walk_.retreats > kMostRetreats) return EndWalk(false);
  constexpr int32_t kShortest = 6, kLongest = 24;
  constexpr LFloat kAside = LFloat(60) * LMath::Deg2Rad;
  const LFloat angle = UtilEx::RandomRange(-kAside, kAside);
  const LFloat sine = LMath::Sin(angle), cosine = LMath::Cos(angle);
  const LVector3 back = -step_.moveDir;
  // Turns the backward direction on the ground: walking along (0,0,1), an angle of 30 degrees
  // gives about (0.5,0,-0.87).
  walk_.retreat = {cosine * back.x - sine * back.z, LFloat::zero, sine * back.x + cosine * back.z};
  walk_.retreatFrames = UtilEx::RandomRange(kShortest, kLongest);
  walk_.heldFrames = 0;
}

void PathFollower::StepBack(LFloat deltaTime) {
  body_.LookTo(walk_.retreat);
  const LVector3 before = body_.GetPosition();
  body_.Move(walk_.retreat * Speed * deltaTime);
  // If the body can't step back, it continues its walk, as the way may be free again.
  if (body_.GetPosition() == before) walk_.retreatFrames = 1;
  // Search again: another route may be better from the new position.
  if (--walk_.retreatFrames == 0) lastRepath_.reset();
}

// A body that gives way is blocked only while it doesn't move at all; others also while they slide to and
// fro.
void PathFollower::TestBlocked(LFloat deltaTime) {
  if (LMath::Abs(Speed) < LFloat::EPSILON) return;
  constexpr int32_t kSteps = 4;
  // At speed 5 and a `deltaTime` of 0.02, a body that doesn't give way must get more than 0.4 away
  // from `lastPosition`.
  const LFloat least = givesWay ? LFloat::zero : LMath::Abs(Speed) * deltaTime * kSteps;
  const LVector3 position = body_.GetPosition();
  const bool isHeld = (position - walk_.lastPosition).sqrMagnitude() <= least * least;
  walk_.blockedFrame = isHeld ? walk_.blockedFrame + 1 : 0;
  // Kept while the body is held, so slow movement adds up until it counts.
  if (!isHeld) walk_.lastPosition = position;
  if (walk_.blockedFrame >= MAX_BLOCK_FRAME) EndWalk(false);
}

void PathFollower::Stop() {
  // Marks the stop while EndWalk runs, so that it can be told from a failed walk; both pass false
  // to the callback.
  const engine::Scoped mark(wasStopped_, true);
  EndWalk(false);
}

// Clear the walk first, as the callback may start the next one.
void PathFollower::EndWalk(bool reached) {
  paused_ = true;
  walk_ = {};
  // Taken out before the call, so it runs only once and a MoveTo inside it can store the next
  // callback.
  if (const Callback callback = std::exchange(callback_, nullptr)) callback(reached);
}

// ---- Dumps

void PathFollower::Dump(engine::JsonObject& json) const {
  json.Set("moveLenX", step_.moveLen.x.RawValue());
  json.Set("moveLenY", step_.moveLen.y.RawValue());
  json.Set("moveLenZ", step_.moveLen.z.RawValue());
  json.Set("dirX", step_.moveDir.x.RawValue());
  json.Set("dirY", step_.moveDir.y.RawValue());
  json.Set("dirZ", step_.moveDir.z.RawValue());
}

void PathFollower::DumpBuffer(std::string& text) const {
  AppendVector(text, "moveLen:({0},{1},{2}) ", step_.moveLen);
  AppendVector(text, "dirX:({0},{1},{2}) ", step_.moveDir);
  AppendVector(text, "target:({0},{1},{2}) ", walk_.goal);
  text += engine::Format("canSeach:{0} ", IsSearchDue());
  text += engine::Format("canNextSeach:{0} ", shouldRecalculatePath());
  AppendVector(text, "oldPos:({0},{1},{2}) ", step_.oldPos);
  AppendVector(text, "oldTarget:({0},{1},{2}) ", step_.oldTarget);
  text += engine::Format("oldDis:{0} pickDis:{1} ", step_.oldDis.RawValue(), pickNextWaypointDist.RawValue());
  // EndWalk drops the path, while `step_` keeps the last step for the dump.
  if (!walk_.path) return;
  text += "path:";
  for (const LVector3& point : walk_.path->getVectors()) AppendVector(text, " ({0},{1},{2}) ", point);
}

}  // namespace navigation
