// Fixed-point curves of the movement that animations give their character.
#pragma once

#include "engine/SceneObject.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

struct LCurveItem {
  static void Describe(engine::TypeBuilder<LCurveItem>& type);
  std::string id;
  std::vector<LVector3> points;  // one point for each animation frame
};

// An asset of curves, shared by objects and never changed.
class LCurveItems final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<LCurveItems>& type);
  std::vector<LCurveItem> curveItems;
};

class AnimCurveManager : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimCurveManager>& type);

  engine::Ref<LCurveItems> lCurveItemsJsonData;
  engine::Json curveItemsJsonData;  // the curves as JSON for older programs; not read here

  // Sets `deltaMove` to the movement between two moments of an animation; returns false without such a curve.
  // ByFrame takes seconds and interpolates between points. ByNormalizedTime takes parts of the whole
  // animation, from 0 to 1, and doesn't interpolate.
  bool GetDeltaMoveByFrame(std::string_view curveID, LFloat prevTime, LFloat curTime, LFloat frameRate,
                           LVector3& deltaMove) const;
  bool GetDeltaMoveByNormalizedTime(std::string_view curveID, LFloat prevTime, LFloat curTime,
                                    LVector3& deltaMove) const;

  // Replaces all curves by those in `lCurveItemsJsonData`.
  void InitData();
  // `ResetCurveData` replaces all curves, `MergeCurveData` adds to them; the last one added wins for an id.
  void ResetCurveData(LCurveItems* asset);
  void MergeCurveData(LCurveItems* asset);

  void OnCreated() override { InitData(); }

 private:
  // Null without such a curve, or when it has no points.
  const LCurveItem* FindCurve(std::string_view id) const;

  std::vector<engine::Ref<LCurveItems>> curves_;
};

}  // namespace battle
