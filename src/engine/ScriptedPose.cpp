/*
 * Answers and applies poses for scripts by asking the simulation first, through `simulatedPoses`,
 * and falls back to the drawn transform when that pointer is null or the simulation declines the
 * object. Changes that end up on the drawn transform are then told to `onPlacedByScript`; those
 * that the simulation takes return before that call.
 */
#include "engine/ScriptedPose.h"

namespace engine {

WorldPose GetPoseForScripts(const Transform& object) {
  const auto simulated = simulatedPoses ? simulatedPoses->GetInWorld(object) : std::nullopt;
  return simulated ? *simulated
                   : WorldPose{object.GetLocalToWorld(), object.GetRotation(), object.GetLossyScale()};
}

LocalPose GetLocalPoseForScripts(const Transform& object) {
  const auto simulated = simulatedPoses ? simulatedPoses->GetLocal(object) : std::nullopt;
  return simulated ? *simulated : LocalPose::Of(object);
}

void PlaceByScript(Transform& object, const ScriptedPose& pose) {
  if (simulatedPoses && simulatedPoses->Place(object, pose)) return;
  if (pose.position)
    pose.inWorld ? object.SetPosition(*pose.position) : object.SetLocalPosition(*pose.position);
  if (pose.rotation)
    pose.inWorld ? object.SetRotation(*pose.rotation) : object.SetLocalRotation(*pose.rotation);
  if (pose.scale) object.SetLocalScale(*pose.scale);
  // Relative parts follow the absolute ones and build on them: scale (1, 2, 1) with growth 3 ends
  // as (3, 6, 3). The target comes last, as LookAt needs the new position and replaces the
  // rotation.
  if (pose.turn) object.SetLocalRotation(object.GetLocalRotation() * *pose.turn);
  if (pose.growth) object.SetLocalScale(object.GetLocalScale() * *pose.growth);
  if (pose.target) object.LookAt(*pose.target);
  if (onPlacedByScript) onPlacedByScript(object, pose);
}

void SetParentByScript(Transform& object, Transform* parent, bool keepWorldPose) {
  if (simulatedPoses && simulatedPoses->SetParent(object, parent, keepWorldPose)) return;
  const Transform* const before = object.GetParent();
  object.SetParent(parent, keepWorldPose);
  if (!onPlacedByScript || object.GetParent() == before) return;
  // Sends all three local values, as keeping the world pose can change each of them.
  onPlacedByScript(object, {.position = object.GetLocalPosition(),
                            .rotation = object.GetLocalRotation(),
                            .scale = object.GetLocalScale()});
}

}  // namespace engine
