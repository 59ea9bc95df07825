// The ways that animations move their character, as fixed-point curves.
#pragma once

#include "engine/SceneObject.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

struct LCurveItem {
  static void Describe(engine::TypeBuilder<LCurveItem>& type);
  std::string id;
  std::vector<LVector3> points;  // one a frame
};

// A file of curves. Objects share it and never change it.
class LCurveItems final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<LCurveItems>& type);
  std::vector<LCurveItem> curveItems;
};

class AnimCurveManager : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimCurveManager>& type);

  engine::Ref<LCurveItems> lCurveItemsJsonData;

  // The way between two moments of an animation: in seconds, between its points too; or as parts of its
  // whole, by the nearest point before. False when there is none.
  bool GetDeltaMoveByFrame(std::string_view curveID, LFloat prevTime, LFloat curTime, LFloat frameRate,
                           LVector3& deltaMove) const;
  bool GetDeltaMoveByNormalizedTime(std::string_view curveID, LFloat prevTime, LFloat curTime,
                                    LVector3& deltaMove) const;

  // Begins with the object's own curves.
  void InitData();
  // Replaces all curves, or adds some; a later curve of the same id takes the place of the earlier.
  void ResetCurveData(LCurveItems* asset);
  void MergeCurveData(LCurveItems* asset);

  void OnCreated() override { InitData(); }

 private:
  // Null when there is none or it has no points.
  const LCurveItem* FindCurve(std::string_view id) const;

  std::vector<engine::Ref<LCurveItems>> curves_;
};

}  // namespace battle
