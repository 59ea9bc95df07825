// Keeps a widget over an object of the scene, on whole pixels, and hides the widget's children while the
// object is out of view.
#pragma once

#include <optional>

#include "engine/SceneObject.h"
#include "engine/scene/rendering/Camera.h"

namespace interface {

class UIFollowTarget : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFollowTarget>& type);

  engine::Delegate<void(bool isVisible)> onChange;
  engine::Ref<engine::Transform> target;
  // Cameras that draw the target and the widget. If not set, they are found by the layers of the two objects.
  engine::Ref<engine::Camera> gameCamera;
  engine::Ref<engine::Camera> uiCamera;
  bool disableIfInvisible = true;  // if false, only a target behind the camera counts as out of view
  bool enableUpdate = true;
  bool destroyWithTarget = true;  // destroys the widget if there is no target at its start
  // Called instead of showing and hiding the children.
  engine::Delegate<void(bool isVisible)> visibleStatusHandler;
  engine::Vector3 offset;  // in pixels of the interface
  // Places the widget where the target would be if the target's parent wasn't rotated.
  bool followInitDir = true;

  bool isVisible() const { return mIsVisible_ == 1; }
  // Moves the widget over its target. If `force` is true, also does this while the target is out of view.
  void UpdateOnce(bool force);
  void SetVisible(bool val);
  engine::Vector3 GetNowTargetPos() const;
  engine::Vector3 CalcTargetPosition() const { return target ? GetNowTargetPos() : engine::Vector3(); }
  // Puts the widget over a point of the world. Returns its new local position; null without a camera.
  std::optional<engine::Vector3> PlaceOver(engine::Vector3 position);
  // Like `PlaceOver`, for scripts. Returns `position` unchanged if there is no camera.
  engine::Vector3 GetLocalPosition(engine::Vector3 position) {
    return PlaceOver(position).value_or(position);
  }

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  // A camera that was found by a layer, not set by a script.
  using FoundCamera = engine::Ref<engine::Camera>;
  // Finds new cameras if the present ones are disabled or destroyed: cutscenes have their own cameras. Also
  // replaces a found camera that draws into a texture, such as a map, once another one draws on the screen.
  // Returns false if there is none.
  bool FindCameras();
  static engine::Camera* UseCamera(engine::Ref<engine::Camera>& camera, FoundCamera& found,
                                   const engine::SceneObject& seen);
  void UpdatePosition(engine::Vector3 viewport);

  FoundCamera foundGameCamera_, foundUiCamera_;
  int32_t mIsVisible_ = -1;  // 1 for visible, 0 for hidden, -1 for unknown
};

}  // namespace interface
