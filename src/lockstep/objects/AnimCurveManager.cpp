/*
 * Looks up movement curves by id and turns two moments of an animation into the difference between
 * two curve positions. The merged assets form a list in which the latest comes last, and a lookup
 * walks it backwards. Both delta methods clear the result first, check the times, find the curve
 * and then subtract positions, so a caller that ignores a false return adds no movement.
 */
#include "lockstep/objects/AnimCurveManager.h"

#include <ranges>

#include "core/FixedPointFields.h"
#include "engine/base/Log.h"
#include "math/LMath.h"

namespace battle {
namespace {

using Lockstep::Math::LMath;

// At 10 frames per second, time 0.25 is frame 2.5: the result lies halfway between points 2 and 3.
// The time must not be negative and the curve must have a point; the callers ensure both.
LVector3 GetPositionByFrame(const LCurveItem& curve, LFloat time, LFloat frameRate) {
  const int32_t frame = LMath::FloorToInt(time * frameRate);
  const auto next = static_cast<size_t>(frame) + 1;
  // From the last point on, the position stays there. This also covers a curve with a single
  // point.
  if (next >= curve.points.size()) return curve.points.back();
  const LVector3& from = curve.points[next - 1];
  return from + (curve.points[next] - from) * ((time - frame / frameRate) * frameRate);
}

// With 11 points, time 0.57 gives 5.7 and so point 5.
LVector3 GetPositionByNormalizedTime(const LCurveItem& curve, LFloat time) {
  if (time >= LFloat::one) return curve.points.back();
  const auto last = static_cast<int32_t>(curve.points.size()) - 1;
  return curve.points[static_cast<size_t>(LMath::FloorToInt(time * last))];
}

}  // namespace

void LCurveItem::Describe(engine::TypeBuilder<LCurveItem>& type) {
  type.Fields<&LCurveItem::id, &LCurveItem::points>();
}

void LCurveItems::Describe(engine::TypeBuilder<LCurveItems>& type) {
  engine::Registry::Add<LCurveItem>();
  type.Base<Object>();
  type.Fields<&LCurveItems::curveItems>();
}

void AnimCurveManager::Describe(engine::TypeBuilder<AnimCurveManager>& type) {
  engine::Registry::Add<LCurveItems>();
  type.Base<Component>();
  type.Fields<&AnimCurveManager::lCurveItemsJsonData>().InertFields<&AnimCurveManager::curveItemsJsonData>();
}

void AnimCurveManager::InitData() {
  if (!lCurveItemsJsonData) {
    engine::Log::Error("No curve json data is set in AnimCurveManager of [{0}]", GetSceneObject().GetName());
    // Returns before the reset, so curves merged earlier stay.
    return;
  }
  ResetCurveData(lCurveItemsJsonData.Get());
}

void AnimCurveManager::ResetCurveData(LCurveItems* asset) {
  curves_.clear();
  MergeCurveData(asset);
}

void AnimCurveManager::MergeCurveData(LCurveItems* asset) {
  // A null asset adds nothing, so `ResetCurveData` with null leaves no curves.
  if (!asset) return;
  // Remove `asset` first: merging a character's behaviours again adds the same asset.
  std::erase(curves_, asset);
  curves_.emplace_back(asset);
}

const LCurveItem* AnimCurveManager::FindCurve(std::string_view id) const {
  for (const auto& asset : curves_ | std::views::reverse) {
    if (!asset) continue;
    for (const LCurveItem& curve : asset->curveItems | std::views::reverse) {
      // The first match ends the search even if it has no points, so an empty curve hides an
      // earlier one with the same id.
      if (curve.id == id) return curve.points.empty() ? nullptr : &curve;
    }
  }
  return nullptr;
}

bool AnimCurveManager::GetDeltaMoveByFrame(std::string_view curveID, LFloat prevTime, LFloat curTime,
                                           LFloat frameRate, LVector3& deltaMove) const {
  deltaMove = LVector3::zero;
  if (prevTime < LFloat::zero || prevTime >= curTime) return false;
  const LCurveItem* const curve = FindCurve(curveID);
  if (!curve) return false;
  deltaMove =
      GetPositionByFrame(*curve, curTime, frameRate) - GetPositionByFrame(*curve, prevTime, frameRate);
  return true;
}

bool AnimCurveManager::GetDeltaMoveByNormalizedTime(std::string_view curveID, LFloat prevTime, LFloat curTime,
                                                    LVector3& deltaMove) const {
  deltaMove = LVector3::zero;
  // Unlike by frame, equal times are accepted here and give no movement.
  if (curTime < prevTime || curTime < LFloat::zero || curTime > LFloat::one) return false;
  const LCurveItem* const curve = FindCurve(curveID);
  if (!curve) return false;
  deltaMove = GetPositionByNormalizedTime(*curve, curTime);
  // A negative `prevTime` means that nothing was played yet: the movement is then the whole
  // position at `curTime`.
  if (prevTime >= LFloat::zero) deltaMove -= GetPositionByNormalizedTime(*curve, prevTime);
  return true;
}

}  // namespace battle
