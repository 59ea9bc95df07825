// Where the world is seen from, and the geometry between screen and world. Pixels count from the bottom left.
#pragma once

#include <optional>

#include "engine/Component.h"
#include "engine/LayerMask.h"
#include "engine/scene/physics/Physics.h"
#include "engine/scene/rendering/ActiveList.h"
#include "engine/scene/rendering/Matrix4.h"
#include "engine/scene/rendering/Texture.h"

namespace engine {

class Camera final : public Component, public ActiveList<Camera> {
 public:
  enum class ClearFlags : int32_t { Skybox = 1, SolidColor = 2, Depth = 3, Nothing = 4 };
  enum class DepthTextureMode : int32_t { None, Depth, DepthNormals };
  enum class RenderingPath : int32_t { Forward, VertexLit };  // VertexLit ignores spot and point lights

  static void Describe(TypeBuilder<Camera>& type);

  // Settings that one camera can copy from another.
  struct Settings {
    static void Describe(TypeBuilder<Settings>& type);
    bool orthographic = false;
    float orthographicSize = 5;  // half the height of the view
    float fieldOfView = 60;      // degrees from bottom to top
    float nearClipPlane = 0.3f;
    float farClipPlane = 1000;
    float depth = 0;  // the camera with the lowest depth draws first
    ClearFlags clearFlags = ClearFlags::Skybox;
    Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
    LayerMask cullingMask = LayerMask::All();
    Rect rect{0, 0, 1, 1};  // the part of the target to draw to, in fractions of its size
    Ref<RenderTexture> targetTexture;
    bool allowHDR = true;
    bool allowMSAA = true;
    DepthTextureMode depthTextureMode = DepthTextureMode::None;
    RenderingPath renderingPath = RenderingPath::Forward;
  };
  Settings settings;
  void CopyFrom(const Camera& other);

  // The first enabled camera on an active object with the tag "MainCamera"; null when there is none.
  static Camera* GetMain();
  // Active cameras, from the lowest depth up.
  static std::vector<Camera*> GetActive();
  // The active camera that shows `layer` and draws last; null when none shows it. Prefers cameras that draw
  // on the screen to those that draw into a texture.
  static Camera* FindForLayer(int32_t layer);

  // Size of the whole target, and the part of it that this camera draws to; both in pixels.
  Vector2Int GetTargetSize() const;
  Rect GetPixelRect() const;
  float GetAspect() const;
  // Sets the aspect ratio of the view, width / height. With 0 the view has that of the pixels it is drawn to.
  void SetAspect(float aspect) { aspect_ = aspect; }

  // Maps the world to camera space, where the camera looks along z. A matrix set here replaces the pose of
  // the camera's object.
  Matrix GetWorldToCamera() const;
  void SetWorldToCamera(const Matrix& matrix) { worldToCamera_ = matrix; }
  // Maps camera space to x, y and z from -1 to 1. A matrix set here replaces the projection of the settings.
  Matrix4 GetProjection() const;
  void SetProjection(const Matrix4& matrix) { projection_ = matrix; }
  // Returns the projection with `plane` in place of the near plane. `plane` is in camera space: x, y and z
  // are its normal, w is -normal * point for any point on it.
  Matrix4 CalculateObliqueMatrix(Vector4 plane) const;

  // Screen points are in pixels, viewport points in fractions of the drawn area. Their z is the distance
  // along the view, below 0 behind the camera.
  Vector3 WorldToScreenPoint(Vector3 point) const { return ToScreen(WorldToViewportPoint(point)); }
  Vector3 WorldToViewportPoint(Vector3 point) const;
  Vector3 ScreenToWorldPoint(Vector3 point) const { return ViewportToWorldPoint(ToViewport(point)); }
  Vector3 ViewportToWorldPoint(Vector3 point) const;
  // The ray starts at the near plane; its direction is one unit long.
  Ray ScreenPointToRay(Vector2 point) const;

  void OnEnabled() override { Join(*this); }
  void OnDisabled() override { Leave(); }

 private:
  Vector3 ToScreen(Vector3 viewport) const;
  Vector3 ToViewport(Vector3 screen) const;

  float aspect_ = 0;
  std::optional<Matrix> worldToCamera_;
  std::optional<Matrix4> projection_;
};
void DescribeType(TypeBuilder<Camera::ClearFlags>& type);
void DescribeType(TypeBuilder<Camera::DepthTextureMode>& type);
void DescribeType(TypeBuilder<Camera::RenderingPath>& type);

}  // namespace engine
