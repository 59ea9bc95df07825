/*
 * Keeps the map's camera in step with two scroll bars and zooms it along a fixed line from its
 * root. `InitMap` picks a map, its stages and the area to cover; it must come before camera moves,
 * as it also supplies the scroll bars. Each frame `UpdateCamera` turns their values into a
 * position of `cameraRoot`, while `StepZoom` changes only the camera's local distance from that
 * root, so both can run together. `SetCameraRootPos` works by setting the bars too, so they stay
 * the one source of the position.
 */
#include "interface/lobby/WorldMap.h"

#include <algorithm>

#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/physics/Physics.h"
#include "engine/ui/input/Pointers.h"

namespace interface {

using engine::SceneObject;
using engine::ui::ScrollBar;

namespace {

// The tolerance grows with the values but doesn't fall below 1e-7, so that two values near 0 can
// still match.
bool IsAbout(float a, float b) {
  return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-7f);
}

void ShowChosen(const engine::Transform& stage, bool chosen) {
  if (const auto* const effect = stage.Find("ChooseEffect")) effect->GetSceneObject().SetActive(chosen);
}

std::vector<WorldMap::Place> GetChildren(const engine::Transform* parent) {
  if (!parent) return {};
  return {parent->GetChildren().begin(), parent->GetChildren().end()};
}

}  // namespace

void WorldMap::Describe(engine::TypeBuilder<WorldMap>& type) {
  using Self = WorldMap;
  type.Base<Component>().StaticProperties<&Instance>();
  type.Fields<&Self::mapRoot, &Self::edgeTopLeft, &Self::edgeBottomRight, &Self::cameraRoot,
              &Self::npcCameraRoot, &Self::camLerpTime>();
  type.Properties<&Self::mapRoot, &Self::edgeTopLeft, &Self::edgeBottomRight, &Self::cameraRoot,
                  &Self::npcCameraRoot, &Self::myTransform, &Self::camLerpTime, &Self::stages,
                  &Self::iniCamBackward, &Self::iniCamDistance>();
  type.Methods<&Self::InitMap, &Self::UpdateCamera, &Self::SetCameraRootPos, &Self::PickStage,
               &Self::ZoomCameraFrom, &Self::ZoomCameraTo, &Self::ZoomCameraBack, &Self::EnableNPCCamera,
               &Self::DisableNPCCamera, &Self::ShowSelEffect, &Self::SetSceneObjectPosition>();
  type.Method("SetCameraRootPos", [](Self& self, const Transform* tr, Action func) {
    return self.SetCameraRootPos(tr, true, std::move(func));
  });
  type.Method("SetCameraRootPos",
              [](Self& self, const Transform* tr) { return self.SetCameraRootPos(tr, false, {}); });
  type.Method("GetSceneObject",
              [](const Self& self, std::string objName) { return self.GetSceneObject(objName); });
}

void WorldMap::OnCreated() {
  myTransform = &GetTransform();
  Instance = this;
  maps_ = GetChildren(mapRoot.Get());
  if (cameraRoot) camera_ = cameraRoot->GetSceneObject().GetComponentInChildren<engine::Camera>(true);
  // Read the usual place before a zoom changes it. A camera at (0, 3, -4) gives the distance 5 and
  // the direction (0, 0.6, -0.8); a zoom to 10 then puts it at (0, 6, -8).
  if (camera_) {
    const Vector3 place = camera_->GetTransform().GetLocalPosition();
    iniCamBackward = place.Normalized();
    iniCamDistance = place.Length();
  }
  DisableNPCCamera();
}

// Keep `Instance` if the next scene's map has already replaced this one.
void WorldMap::OnDestroyed() {
  if (Instance == this) Instance = nullptr;
}

void WorldMap::OnFrame() {
  UpdateCamera();
  StepZoom();
}

// ---- Maps

void WorldMap::InitMap(const std::string& mapName, const Transform* scrHBar, const Transform* scrVBar) {
  for (const Place& map : maps_) {
    if (!map) continue;
    const bool wanted = map->GetSceneObject().GetName() == mapName;
    map->GetSceneObject().SetActive(wanted);
    if (!wanted) continue;
    stages = GetChildren(map->Find("StageRoot"));
    ReadArea();
  }
  scrollHBar_ = scrHBar ? scrHBar->GetComponent<ScrollBar>() : nullptr;
  scrollVBar_ = scrVBar ? scrVBar->GetComponent<ScrollBar>() : nullptr;
  if (scrollHBar_) scrollHBar_->SetValue(0);
  if (scrollVBar_) scrollVBar_->SetValue(0);
  // The bars' values start at 0, so -1 makes the next `UpdateCamera` place the camera even though
  // both bars were just set to 0.
  curH_ = curV_ = -1;
  lerpCam_ = false;
}

void WorldMap::ReadArea() {
  if (edgeTopLeft && edgeBottomRight) {
    camTopLeft_ = edgeTopLeft->GetPosition();
    camBottomRight_ = edgeBottomRight->GetPosition();
    return;
  }
  // The top left corner has the smallest x and the largest z, so the area's extent in z is
  // negative. Stages at x 2, z 9 and at x 8, z 3 give the corners (2, 9) and (8, 3).
  camTopLeft_ = camBottomRight_ = stages.empty() || !stages[0] ? Vector3() : stages[0]->GetPosition();
  for (const Place& stage : stages) {
    if (!stage) continue;
    const Vector3 place = stage->GetPosition();
    camTopLeft_.x = std::min(camTopLeft_.x, place.x);
    camTopLeft_.z = std::max(camTopLeft_.z, place.z);
    camBottomRight_.x = std::max(camBottomRight_.x, place.x);
    camBottomRight_.z = std::min(camBottomRight_.z, place.z);
  }
}

// ---- Camera

void WorldMap::UpdateCamera() {
  if (!scrollHBar_ || !scrollVBar_) return;
  const float h = scrollHBar_->GetValue(), v = scrollVBar_->GetValue();
  // Equal values mean that the camera has arrived. The last step of a move makes them equal, so
  // the callback comes one update after that step.
  if (IsAbout(curH_, h) && IsAbout(curV_, v)) {
    lerpCam_ = false;
    // Call the callback last: it may move the camera again.
    if (const Action arrived = std::exchange(camMoveCB_, {})) arrived();
    return;
  }
  curH_ = h;
  curV_ = v;
  // The bars already hold the goal, while `curH_` and `curV_` trail behind, so the test above
  // fails as long as the camera is on its way. From 0.2 to 0.6 in 0.5 seconds, the value after
  // 0.25 seconds is 0.4.
  if (lerpCam_) {
    const auto t = static_cast<float>(engine::Service<engine::World>().GetTime().now - lerpStartTime_);
    lerpCam_ = t < camLerpTime;
    if (lerpCam_) {
      curH_ = engine::Lerp(lerpStartH_, h, t / camLerpTime);
      curV_ = engine::Lerp(lerpStartV_, v, t / camLerpTime);
    }
  }
  const Vector3 range = camBottomRight_ - camTopLeft_;
  if (cameraRoot)
    cameraRoot->SetPosition({camTopLeft_.x + range.x * curH_, 0, camTopLeft_.z + range.z * curV_});
}

bool WorldMap::SetCameraRootPos(const Transform* tr, bool lerp, Action func) {
  const Vector3 range = camBottomRight_ - camTopLeft_;
  if (!tr || !scrollHBar_ || !scrollVBar_ || range.x == 0 || range.z == 0) return false;
  lerpCam_ = lerp;
  // A move that is still under way loses its callback here.
  camMoveCB_ = std::move(func);
  lerpStartTime_ = engine::Service<engine::World>().GetTime().now;
  // Take the start values before the bars are set to the goal.
  lerpStartH_ = scrollHBar_->GetValue();
  lerpStartV_ = scrollVBar_->GetValue();
  const Vector3 way = tr->GetPosition() - camTopLeft_;
  // A stage outside the area is clamped to the edge, and reaching the edge counts as arrival. In z
  // both numbers are negative: -3 / -6 gives 0.5.
  scrollHBar_->SetValue(engine::Clamp01(way.x / range.x));
  scrollVBar_->SetValue(engine::Clamp01(way.z / range.z));
  // If the camera already stands at the goal, this calls `func` before the function returns.
  UpdateCamera();
  return true;
}

engine::Transform* WorldMap::PickStage() const {
  if (!camera_) return nullptr;
  const auto finger = engine::Service<engine::ui::Pointers>().GetPosition();
  const auto hit = engine::Physics::Raycast(camera_->ScreenPointToRay(finger));
  return hit && hit->collider ? &hit->collider->GetTransform() : nullptr;
}

// ---- Zoom

void WorldMap::Zoom(float begin, float end, float duration, Action onCompleted) {
  zoomBegin_ = begin;
  zoomEnd_ = end;
  zoomTime_ = 0;
  zoomDuration_ = duration;
  onZoomCompleted_ = std::move(onCompleted);
  isZooming_ = true;
  if (camera_) camera_->GetTransform().SetLocalPosition(iniCamBackward * begin);
}

void WorldMap::ZoomCameraFrom(float distance, float duration, Action onCompleted) {
  Zoom(distance, iniCamDistance, duration, std::move(onCompleted));
}

void WorldMap::ZoomCameraTo(float distance, float duration, Action onCompleted) {
  Zoom(iniCamDistance, distance, duration, std::move(onCompleted));
}

void WorldMap::ZoomCameraBack(float duration, Action onCompleted) {
  // Start from the present distance, so that the camera doesn't jump even in the middle of a zoom.
  const float now = camera_ ? camera_->GetTransform().GetLocalPosition().Length() : iniCamDistance;
  Zoom(now, iniCamDistance, duration, std::move(onCompleted));
}

void WorldMap::StepZoom() {
  if (!isZooming_) return;
  zoomTime_ += engine::Service<engine::World>().GetTime().delta;
  // With a duration of 0 the first step already ends the zoom, so nothing is divided by 0. The
  // last step uses `zoomEnd_` itself and thus ends exactly there.
  isZooming_ = zoomTime_ < zoomDuration_;
  const float distance =
      isZooming_ ? engine::Lerp(zoomBegin_, zoomEnd_, zoomTime_ / zoomDuration_) : zoomEnd_;
  if (camera_) camera_->GetTransform().SetLocalPosition(iniCamBackward * distance);
  if (isZooming_) return;
  // Empty the member before the call: the callback may start a zoom with a callback of its own.
  if (const Action completed = std::exchange(onZoomCompleted_, {})) completed();
}

// ---- Close-up, marks and objects

void WorldMap::EnableNPCCamera(const Transform* target) {
  if (!npcCameraRoot || !target) return;
  npcCameraRoot->GetSceneObject().SetActive(true);
  npcCameraRoot->SetPosition(target->GetPosition());
  npcCameraRoot->SetRotation(target->GetRotation());
}

void WorldMap::DisableNPCCamera() {
  if (npcCameraRoot) npcCameraRoot->GetSceneObject().SetActive(false);
}

void WorldMap::ShowSelEffect(const Transform* tr) {
  // Clear the marks of the whole map first, so that a former choice doesn't stay marked.
  for (const Place& stage : stages)
    if (stage) ShowChosen(*stage, false);
  if (tr) ShowChosen(*tr, true);
}

SceneObject* WorldMap::GetSceneObject(const std::string& objName) const {
  const Transform* const found = myTransform ? myTransform->Find(objName) : nullptr;
  return found ? &found->GetSceneObject() : nullptr;
}

void WorldMap::SetSceneObjectPosition(const std::string& objName, Vector3 position) {
  if (SceneObject* const object = GetSceneObject(objName)) object->GetTransform().SetPosition(position);
}

}  // namespace interface
