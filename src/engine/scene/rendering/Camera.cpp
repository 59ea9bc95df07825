/*
 * Chooses and orders the active cameras, and converts points between world, camera, viewport and
 * screen. A world point passes through GetWorldToCamera and GetProjection to become fractions of
 * the view, then through the pixel rectangle to reach the screen; the way back inverts the same
 * two matrices. Viewport and screen points keep the distance along the view as z, which the way
 * back needs to find the depth.
 */
#include "engine/scene/rendering/Camera.h"

#include <algorithm>

#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"

namespace engine {

void DescribeType(TypeBuilder<Camera::ClearFlags>& type) {
  type.Name("Engine.CameraClearFlags");
}

void DescribeType(TypeBuilder<Camera::DepthTextureMode>& type) {
  type.Name("Engine.DepthTextureMode");
}

void DescribeType(TypeBuilder<Camera::RenderingPath>& type) {
  type.Name("Engine.RenderingPath");
}

// Also copies the aspect ratio and both matrices that replace computed ones, or their absence. The
// pose of the other camera's object is not copied.
void Camera::CopyFrom(const Camera& other) {
  settings = other.settings;
  aspect_ = other.aspect_;
  worldToCamera_ = other.worldToCamera_;
  projection_ = other.projection_;
}

// ---- Which camera

std::vector<Camera*> Camera::GetActive() {
  // Sorts a copy: each camera remembers its index in the shared list, and Leave relies on it.
  std::vector<Camera*> cameras;
  // The list still holds cameras that were destroyed in this frame.
  std::ranges::copy_if(Get(), std::back_inserter(cameras), &Camera::IsAlive);
  // Cameras of equal depth draw in the order of their creation.
  std::ranges::sort(cameras, {}, [](const Camera* camera) {
    return std::pair(camera->settings.depth, camera->GetInstanceID());
  });
  return cameras;
}

Camera* Camera::GetMain() {
  for (Camera* const camera : GetActive()) {
    if (camera->GetSceneObject().GetTag() == "MainCamera") return camera;
  }
  return nullptr;
}

Camera* Camera::FindForLayer(int32_t layer) {
  Camera* found = nullptr;
  for (Camera* const camera : GetActive()) {
    if (!camera->settings.cullingMask.Has(layer)) continue;
    // Later cameras draw later, so each match replaces the one before, except that a camera with a
    // texture never replaces one that draws on the screen. With a screen camera at depth 0 and a
    // texture camera at depth 1, the screen camera stays.
    if (!found || !camera->settings.targetTexture || found->settings.targetTexture) found = camera;
  }
  return found;
}

// ---- Pixels

Vector2Int Camera::GetTargetSize() const {
  if (const RenderTexture* const target = settings.targetTexture.Get())
    return {target->width, target->height};
  const Screen& screen = Service<Screen>();
  return {screen.width, screen.height};
}

Rect Camera::GetPixelRect() const {
  const Vector2Int size = GetTargetSize();
  const auto width = static_cast<float>(size.x), height = static_cast<float>(size.y);
  // Clamps the edges, not the size, so a part outside the target is cut off. With x -0.25 and
  // width 0.5 on 800 pixels, the edges are 0 and 0.25, which leaves 200 pixels.
  const float left = Clamp01(settings.rect.x), bottom = Clamp01(settings.rect.y);
  const float right = Clamp01(settings.rect.x + settings.rect.width);
  const float top = Clamp01(settings.rect.y + settings.rect.height);
  return {left * width, bottom * height, (right - left) * width, (top - bottom) * height};
}

float Camera::GetAspect() const {
  if (aspect_ > 0) return aspect_;
  const Rect pixels = GetPixelRect();
  // An area without height would divide by zero, so it counts as square.
  return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Vector3 Camera::ToScreen(Vector3 viewport) const {
  const Rect pixels = GetPixelRect();
  return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}

Vector3 Camera::ToViewport(Vector3 screen) const {
  const Rect pixels = GetPixelRect();
  return {pixels.width > 0 ? (screen.x - pixels.x) / pixels.width : 0,
          pixels.height > 0 ? (screen.y - pixels.y) / pixels.height : 0, screen.z};
}

// ---- Geometry

Matrix Camera::GetWorldToCamera() const {
  if (worldToCamera_) return *worldToCamera_;
  const Transform& transform = GetTransform();
  // Uses a scale of one, so that scaling the camera's object doesn't change the view.
  return Matrix::Pose(transform.GetPosition(), transform.GetRotation(), Vector3::One()).Inverse();
}

Matrix4 Camera::GetProjection() const {
  if (projection_) return *projection_;
  const float near = settings.nearClipPlane, far = settings.farClipPlane;
  // Avoids dividing by zero or flipping the depth when the far plane isn't beyond the near one.
  const float depth = far > near ? far - near : 1;
  if (settings.orthographic) {
    const float height = settings.orthographicSize, width = height * GetAspect();
    // Depth grows evenly from -1 to 1. With near 1 and far 3, z becomes z - 2: -1 at the near
    // plane and 1 at the far one.
    return {{Vector4{1 / width, 0, 0, 0},
             {0, 1 / height, 0, 0},
             {0, 0, 2 / depth, -(far + near) / depth},
             {0, 0, 0, 1}}};
  }
  // Half the height of the view at distance 1, about 0.577 for 60 degrees.
  const float height = std::tan(settings.fieldOfView * 0.5f * kDegreesToRadians);
  const float width = height * GetAspect();
  // The last row puts z into w, and dividing by it makes distant things smaller. With near 1 and
  // far 3, the depth is (2z - 3) / z: -1 at the near plane and 1 at the far one.
  return {{Vector4{1 / width, 0, 0, 0},
           {0, 1 / height, 0, 0},
           {0, 0, (far + near) / depth, -2 * far * near / depth},
           {0, 0, 1, 0}}};
}

Matrix4 Camera::CalculateObliqueMatrix(Vector4 plane) const {
  Matrix4 projection = GetProjection();
  // Put the near side of the view at `plane`. This also turns the far side: let it go through the corner of
  // the view that is farthest beyond `plane`.
  const auto sign = [](float value) { return value < 0 ? -1.0f : 1.0f; };
  const Vector4 corner = projection.Inverse() * Vector4{sign(plane.x), sign(plane.y), 1, 1};
  const float beyond = plane.Dot(corner);
  // The corner lies on `plane`, so no factor can move the far side through it.
  if (beyond == 0) return projection;
  // On the plane its product is 0, so depth is -w, the near side. At the corner the factor makes
  // it 2w - w = w, the far side.
  projection.rows[2] = plane * (2 * projection.rows[3].Dot(corner) / beyond) - projection.rows[3];
  return projection;
}

Vector3 Camera::WorldToViewportPoint(Vector3 point) const {
  const Vector3 seen = GetWorldToCamera().Point(point);
  const Vector4 clip = GetProjection() * Vector4{seen.x, seen.y, seen.z, 1};
  // In a perspective view w is 0 level with the camera, where no position exists; the middle of
  // the view stands in.
  if (clip.w == 0) return {0.5f, 0.5f, seen.z};
  return {clip.x / clip.w * 0.5f + 0.5f, clip.y / clip.w * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorldPoint(Vector3 point) const {
  const Matrix4 projection = GetProjection();
  // Depth and w in clip space, which all points at the distance `point.z` from the camera share.
  const Vector4 middle = projection * Vector4{0, 0, point.z, 1};
  // Undoes the division by w. In a perspective view at distance 10, a viewport x of 0.75 becomes
  // 0.5 and then 5.
  const Vector4 clip{(point.x * 2 - 1) * middle.w, (point.y * 2 - 1) * middle.w, middle.z, middle.w};
  const Vector4 seen = projection.Inverse() * clip;
  const float scale = seen.w == 0 ? 1 : 1 / seen.w;
  return GetWorldToCamera().Inverse().Point({seen.x * scale, seen.y * scale, seen.z * scale});
}

Ray Camera::ScreenPointToRay(Vector2 point) const {
  const Vector3 near = ScreenToWorldPoint({point.x, point.y, settings.nearClipPlane});
  // A second point one unit deeper gives the direction in both projections: rays spread in
  // perspective and run parallel in an orthographic view.
  const Vector3 far = ScreenToWorldPoint({point.x, point.y, settings.nearClipPlane + 1});
  return {near, (far - near).Normalized()};
}

// ---- Description

namespace {

// The member is a template argument, so the two lambdas need no captures to know which setting
// they read and write.
template <class T, T Camera::Settings::*kMember>
void AddSetting(TypeBuilder<Camera>& type, const char* name) {
  type.Property(
      name, [](Camera& self) { return self.settings.*kMember; },
      [](Camera& self, T value) { self.settings.*kMember = value; });
}

}  // namespace

void Camera::Describe(TypeBuilder<Camera>& type) {
  using Self = Camera;
  using S = Settings;
  Registry::Add<Settings>();
  type.In("Engine").Base<Component>().Fields<&Self::settings>();
  AddSetting<bool, &S::orthographic>(type, "orthographic");
  AddSetting<float, &S::orthographicSize>(type, "orthographicSize");
  AddSetting<float, &S::fieldOfView>(type, "fieldOfView");
  AddSetting<float, &S::nearClipPlane>(type, "nearClipPlane");
  AddSetting<float, &S::farClipPlane>(type, "farClipPlane");
  AddSetting<float, &S::depth>(type, "depth");
  AddSetting<Color, &S::backgroundColor>(type, "backgroundColor");
  // Offered as a plain integer of bits instead of a LayerMask.
  type.Property(
      "cullingMask", [](Camera& self) { return self.settings.cullingMask.bits; },
      [](Camera& self, int32_t bits) { self.settings.cullingMask.bits = bits; });
  type.Property(
      "targetTexture", [](Camera& self) { return self.settings.targetTexture.Get(); },
      [](Camera& self, RenderTexture* texture) { self.settings.targetTexture = texture; });
  type.Property("aspect", &Self::GetAspect, &Self::SetAspect);
  type.Property("pixelRect", &Self::GetPixelRect);
  type.StaticMethods<&Self::GetMain>();
  type.Methods<&Self::WorldToScreenPoint, &Self::WorldToViewportPoint, &Self::ScreenToWorldPoint,
               &Self::ViewportToWorldPoint>();
}

void Camera::Settings::Describe(TypeBuilder<Settings>& type) {
  using S = Settings;
  AddTypes<Camera::ClearFlags, Camera::DepthTextureMode, Camera::RenderingPath, RenderTexture>();
  type.Name("Engine.CameraSettings")
      .Fields<&S::orthographic, &S::orthographicSize, &S::fieldOfView, &S::nearClipPlane, &S::farClipPlane,
              &S::depth, &S::clearFlags, &S::backgroundColor, &S::cullingMask, &S::rect, &S::targetTexture,
              &S::allowHDR, &S::allowMSAA, &S::depthTextureMode, &S::renderingPath>();
}

}  // namespace engine
