// The map on which players choose a stage. Two scroll bars move its camera; scripts move it to a stage, zoom,
// and ask which stage was touched.
#pragma once

#include "engine/scene/rendering/Camera.h"
#include "engine/ui/input/ScrollBar.h"

namespace interface {

class WorldMap final : public engine::Component {
 public:
  using Vector3 = engine::Vector3;
  using Transform = engine::Transform;
  using Place = engine::Ref<Transform>;
  using Action = engine::Delegate<void()>;
  static void Describe(engine::TypeBuilder<WorldMap>& type);
  static inline engine::Ref<WorldMap> Instance;

  Place mapRoot;                       // parent of the maps
  Place edgeTopLeft, edgeBottomRight;  // limits of the camera; if not set, the outermost stages
  Place cameraRoot;
  Place npcCameraRoot;  // camera for close-ups
  Place myTransform;
  float camLerpTime = 0.5f;
  std::vector<Place> stages;  // stages of the current map
  Vector3 iniCamBackward;
  float iniCamDistance = 0;

  // Shows the map `mapName`; an unknown name hides all.
  void InitMap(const std::string& mapName, const Transform* scrHBar, const Transform* scrVBar);
  void UpdateCamera();
  // Moves to the stage `tr` and calls `func` on arrival. False if the camera can't move there.
  bool SetCameraRootPos(const Transform* tr, bool lerp, Action func);
  // The object under the finger; null for none.
  Transform* PickStage() const;

  // Distances are measured along the camera's initial line of sight.
  void ZoomCameraFrom(float distance, float duration, Action onCompleted);
  void ZoomCameraTo(float distance, float duration, Action onCompleted);
  void ZoomCameraBack(float duration, Action onCompleted);
  void EnableNPCCamera(const Transform* target);
  void DisableNPCCamera();

  // Marks the stage `tr`, or none if it is null.
  void ShowSelEffect(const Transform* tr);
  void SetSceneObjectPosition(const std::string& objName, Vector3 position);
  engine::SceneObject* GetSceneObject(const std::string& objName) const;
  using Component::GetSceneObject;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void ReadArea();
  void Zoom(float begin, float end, float duration, Action onCompleted);
  void StepZoom();

  std::vector<Place> maps_;
  engine::Ref<engine::ui::ScrollBar> scrollHBar_, scrollVBar_;
  engine::Ref<engine::Camera> camera_;
  Vector3 camTopLeft_, camBottomRight_;

  bool isZooming_ = false;
  float zoomBegin_ = 0, zoomEnd_ = 0, zoomTime_ = 0, zoomDuration_ = 0;
  Action onZoomCompleted_;

  // Scroll values of the camera's present position; below 0 before the first one.
  float curH_ = -1, curV_ = -1;
  Action camMoveCB_;
  bool lerpCam_ = false;
  double lerpStartTime_ = 0;
  float lerpStartH_ = 0, lerpStartV_ = 0;
};

}  // namespace interface
