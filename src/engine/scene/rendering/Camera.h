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
  enum class RenderingPath : int32_t { Forward, VertexLit };  // VertexLit ignores lamps

  static void Describe(TypeBuilder<Camera>& type);

  // Settings that one camera can copy from another.
  struct Settings {
    static void Describe(TypeBuilder<Settings>& type);
    bool orthographic = false;
    float orthographicSize = 5;  // half the height of the view
    float fieldOfView = 60;      // degrees from bottom to top
    float nearClipPlane = 0.3f;
    float farClipPlane = 1000;
    float depth = 0;  // cameras draw from the lowest up
    ClearFlags clearFlags = ClearFlags::Skybox;
    Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
    LayerMask cullingMask = LayerMask::All();
    Rect rect{0, 0, 1, 1};  // part of the target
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
  // The active camera that shows `layer` and draws last; null when none shows it.
  static Camera* FindForLayer(int32_t layer);

  // Pixels of the whole target, and the part of it that is drawn to.
  Vector2Int GetTargetSize() const;
  Rect GetPixelRect() const;
  float GetAspect() const;
  // With 0 the aspect is that of the drawn pixels again.
  void SetAspect(float aspect) { aspect_ = aspect; }

  // Camera space looks along z. A matrix set here replaces the object's pose or the settings.
  Matrix GetWorldToCamera() const;
  void SetWorldToCamera(const Matrix& matrix) { worldToCamera_ = matrix; }
  // Maps camera space to x, y and z from -1 to 1.
  Matrix4 GetProjection() const;
  void SetProjection(const Matrix4& matrix) { projection_ = matrix; }
  // The projection with its near side cut at a plane of camera space: its normal and -normal * point.
  Matrix4 CalculateObliqueMatrix(Vector4 plane) const;

  // Pixels or parts of the drawn area; z is the distance along the view, below 0 for what is behind.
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
