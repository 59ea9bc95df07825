// Keeps a widget over a thing in the rendered world, on whole pixels, and hides what is below the widget
// while that thing is out of view.
#pragma once

#include <optional>

#include "engine/SceneObject.h"
#include "engine/stage/rendering/Camera.h"

namespace interface {

class UIFollowTarget : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFollowTarget>& type);

  engine::Delegate<void(bool isVisible)> onChange;
  engine::Ref<engine::Transform> target;
  // Those that see the target and draw the widget; found by the layers of both.
  engine::Ref<engine::Camera> gameCamera;
  engine::Ref<engine::Camera> uiCamera;
  bool disableIfInvisible = true;  // else it only counts as out of view behind the camera
  bool enableUpdate = true;
  bool destroyWithTarget = true;                                // when it starts without one
  engine::Delegate<void(bool isVisible)> visibleStatusHandler;  // in place of showing and hiding the children
  engine::Vector3 offset;                                       // in pixels of the interface
  bool followInitDir = true;  // the target keeps its place beside a parent that turns

  bool isVisible() const { return mIsVisible_ == 1; }
  // With `force` it is placed even while out of view.
  void UpdateOnce(bool force);
  void SetVisible(bool val);
  engine::Vector3 GetNowTargetPos() const;
  engine::Vector3 CalcTargetPosition() const { return target ? GetNowTargetPos() : engine::Vector3(); }
  // Puts the widget over that point of the world and tells its new local place; none without a camera.
  std::optional<engine::Vector3> PlaceOver(engine::Vector3 position);
  // For scripts: the point as it is without a camera.
  engine::Vector3 GetLocalPosition(engine::Vector3 position) {
    return PlaceOver(position).value_or(position);
  }

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  // Cameras come and go: an entrance has its own.
  bool FindCameras();
  void UpdatePosition(engine::Vector3 viewport);

  int32_t mIsVisible_ = -1;  // unknown
};

}  // namespace interface
