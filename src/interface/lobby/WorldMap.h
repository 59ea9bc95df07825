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

  Place mapRoot;  // parent of the maps
  // Corners of the area in which the camera moves; if not set, the outermost stages limit it.
  Place edgeTopLeft, edgeBottomRight;
  Place cameraRoot;
  Place npcCameraRoot;  // camera for close-ups
  Place myTransform;
  float camLerpTime = 0.5f;
  std::vector<Place> stages;  // stages of the current map
  Vector3 iniCamBackward;
  float iniCamDistance = 0;

  // Shows the map called `mapName` and hides the others. If no map has that name, all are hidden.
  void InitMap(const std::string& mapName, const Transform* scrHBar, const Transform* scrVBar);
  void UpdateCamera();
  // Moves the camera to the stage `tr`, and calls `func` on arrival. Returns false if the camera can't move
  // there.
  bool SetCameraRootPos(const Transform* tr, bool lerp, Action func);
  // Returns the object under the finger; null if there is none.
  Transform* PickStage() const;

  // `distance` is the distance of the camera from the point it looks at. The first function zooms from there
  // to the usual distance, the second one the other way.
  void ZoomCameraFrom(float distance, float duration, Action onCompleted);
  void ZoomCameraTo(float distance, float duration, Action onCompleted);
  void ZoomCameraBack(float duration, Action onCompleted);
  void EnableNPCCamera(const Transform* target);
  void DisableNPCCamera();

  // Shows the selection mark at the stage `tr`. Null hides the mark.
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

  // Values of the two scroll bars, from 0 to 1, for which the camera was placed last. -1 before that.
  float curH_ = -1, curV_ = -1;
  Action camMoveCB_;
  bool lerpCam_ = false;
  double lerpStartTime_ = 0;
  float lerpStartH_ = 0, lerpStartV_ = 0;
};

}  // namespace interface
