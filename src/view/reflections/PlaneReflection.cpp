/*
 * Draws the reflection on a water surface into a picture of its own. `OnLateFrame` and
 * `OnWillRender` both lead to `Refresh`, which checks camera and distance, sets up what is
 * missing, renders unless this frame's picture is already there, and then gives the picture to the
 * materials. The mirror cameras are in a list shared by all surfaces, one for each viewing camera,
 * so a surface must write its matrices, mask and target again before it draws. A change of
 * graphics quality switches the component on or off.
 */
#include "view/reflections/PlaneReflection.h"

#include <algorithm>
#include <cmath>

#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "core/MessengerEvents.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/RenderSettings.h"
#include "engine/scene/rendering/Skybox.h"
#include "launcher/identity/GameSettings.h"
#include "view/camera/GameMainCamera.h"
#include "view/reflections/Mirror.h"

namespace battle {
namespace {

using engine::Camera;
using engine::Vector3;

constexpr float kMirrorDepth = -3;

// Each camera has one mirror camera, which all water surfaces share.
struct MirrorCamera {
  engine::Ref<Camera> of;
  engine::Ref<Camera> mirror;
};
std::vector<MirrorCamera> reflectionCameras;

// Entries whose camera or mirror camera is gone are dropped first, so a match can be dereferenced
// without another check.
Camera& UseMirrorCamera(const Camera& of) {
  std::erase_if(reflectionCameras, [](const MirrorCamera& one) { return !one.of || !one.mirror; });
  const auto known =
      std::ranges::find_if(reflectionCameras, [&](const MirrorCamera& one) { return one.of == &of; });
  if (known != reflectionCameras.end()) return *known->mirror;
  engine::SceneObject& object = engine::Service<engine::World>().CreateObject("PlanarReflectionCamera");
  auto& made = object.AddComponent<Camera>();
  made.SetEnabled(false);  // only `RenderMirrored` draws with it
  object.AddComponent<engine::Skybox>();
  reflectionCameras.push_back({const_cast<Camera*>(&of), &made});
  return made;
}

// Copies the camera's settings to its mirror camera, except the position, which changes in each frame.
void CopyModes(const Camera& from, Camera& to) {
  to.settings = from.settings;
  to.settings.rect = {0, 0, 1, 1};
  to.settings.allowMSAA = false;
  to.settings.depth = kMirrorDepth;
  const auto* const sky = from.GetComponent<engine::Skybox>();
  auto& own = to.GetSceneObject().GetOrAddComponent<engine::Skybox>();
  own.material = sky ? sky->material : nullptr;
  own.SetEnabled(from.settings.clearFlags == Camera::ClearFlags::Skybox && own.material);
}

// Returns a plane as its normal and a number w, where the normal's dot product with a point, plus
// w, is 0 on the plane. In unchanged space, point (0, -2, 0) and normal (0, 1, 0) give (0, 1, 0,
// 2).
engine::Vector4 PlaneIn(const engine::Matrix& space, Vector3 point, Vector3 normal) {
  const Vector3 at = space.Point(point), up = space.Direction(normal).Normalized();
  return {up.x, up.y, up.z, -at.Dot(up)};
}

}  // namespace

void PlaneReflection::Describe(engine::TypeBuilder<PlaneReflection>& type) {
  using P = PlaneReflection;
  type.Base<Component>().Base<engine::RenderWatcher>();
  type.Fields<&P::m_DisablePixelLights, &P::m_TextureSizeRate, &P::m_ClipPlaneOffset, &P::m_ReflectLayers,
              &P::cam>();
}

// ---- On and off

void PlaneReflection::OnCreated() {
  m_ReflectLayers.bits &= ~GameLayer::Bit::InvalidToPlanarRef();
  Listen(MessengerEvents::ON_APPLY_QUALITY, &PlaneReflection::OnGameQualityChanged);
  // The event only reports later changes, so the present quality is applied here.
  OnGameQualityChanged();
}

void PlaneReflection::OnStarted() {
  if (const auto* const surface = GetComponent<engine::Renderer>())
    materials_ = surface->GetSharedMaterials();
}

void PlaneReflection::OnGameQualityChanged() {
  SetEnabled(launcher::GameSettings::quality == core::GameQuality::High);
}

// Takes the reflected picture off the materials first: its texture will be used for other pictures.
void PlaneReflection::OnDisabled() {
  for (const auto& material : materials_) {
    if (material) ShowReflection(*material, nullptr);
  }
  Clear();
}

void PlaneReflection::Clear() {
  reflectionTexture_.reset();
  // Other surfaces lose their mirror cameras too. Their `Refresh` sets them up again when it finds
  // the reference empty.
  for (const MirrorCamera& one : std::exchange(reflectionCameras, {})) {
    if (one.mirror) engine::Service<engine::World>().Destroy(one.mirror->GetSceneObject());
  }
}

// ---- Each frame

void PlaneReflection::OnLateFrame() {
  const auto* const surface = GetComponent<engine::Renderer>();
  if (surface && surface->IsVisible()) Refresh();
}

void PlaneReflection::OnWillRender(engine::Camera&) {
  Refresh();
}

void PlaneReflection::Refresh() {
  // The order matters: `IsNear` uses `cam`, which is only sure to be set after `FindCamera` has
  // returned true.
  if (!engine::Graphics::current || materials_.empty() || !FindCamera() || !IsNear()) return;
  const auto frame = static_cast<int64_t>(engine::Service<engine::World>().GetTime().frame);
  // When `cam` has changed, the picture shows the wrong view and is drawn again, even if it is
  // from this frame.
  const bool isSetUp = reflectionCamera_ && reflectionTexture_ && reflected_ == cam;
  if (isSetUp && frame_ == frame) return;
  if (!isSetUp) SetUp();
  // A refused draw leaves -1, so a later call in the same frame can try again.
  frame_ = Render() ? frame : -1;
  if (frame_ != frame) return;
  for (const auto& material : materials_) {
    if (material) ShowReflection(*material, &**reflectionTexture_);
  }
}

// Measures from the main camera if it is on, otherwise from `cam`. Without a main camera, any
// distance will do.
bool PlaneReflection::IsNear() const {
  const Camera* const main = GameMainCamera::Instance->camera();
  const Camera& seeing = main && main->IsActiveAndEnabled() ? *main : *cam;
  const auto& options = GameGlobalSettings::GetPart(&GameGlobalSettings::planerReflectionOptions);
  return !main || engine::Distance(seeing.GetTransform().GetPosition(), GetTransform().GetPosition()) <
                      options.validDistanceToMainCamera;
}

// Keeps `cam` as long as it is active. Otherwise replaces it, first by the game's main camera,
// then by the engine's.
bool PlaneReflection::FindCamera() {
  if (cam && cam->IsActiveAndEnabled()) return true;
  Camera* const main = GameMainCamera::Instance->camera();
  cam = main && main->IsActiveAndEnabled() ? main : Camera::GetMain();
  return cam != nullptr;
}

void PlaneReflection::SetUp() {
  TakePicture();
  reflectionCamera_ = &UseMirrorCamera(*cam);
  reflected_ = cam;
  CopyModes(*cam, *reflectionCamera_);
}

void PlaneReflection::TakePicture() {
  if (reflectionTexture_ && oldReflectionTextureSize_ == m_TextureSizeRate) return;
  const auto& screen = engine::Service<engine::Screen>();
  // Rounds down, but never below 1 pixel: at rate 0.8, a screen of 1920 by 1080 gives a picture of
  // 1536 by 864.
  const auto part = [&](int32_t size) {
    return std::max(static_cast<int32_t>(std::floor(m_TextureSizeRate * static_cast<float>(size))), 1);
  };
  reflectionTexture_.reset();
  reflectionTexture_.emplace(*engine::Graphics::current,
                             engine::Graphics::TargetFormat{part(screen.width), part(screen.height), 16});
  (**reflectionTexture_).name = "PlanarReflectionTexture" + std::to_string(GetInstanceID());
  oldReflectionTextureSize_ = m_TextureSizeRate;
}

// Returns false if another mirror is being drawn: mirrors don't show each other.
bool PlaneReflection::Render() {
  const Vector3 place = GetTransform().GetPosition(), up = GetTransform().GetUp();
  const engine::Matrix reflection = ReflectAt(up, place, m_ClipPlaneOffset);
  const engine::Matrix view = cam->GetWorldToCamera() * reflection;
  Camera& camera = *reflectionCamera_;
  camera.SetWorldToCamera(view);
  // Moves the near plane onto the water, so that things below the surface don't cover the
  // reflection. The same offset as in `ReflectAt` keeps the clip plane and the mirror plane
  // together.
  camera.SetProjection(cam->CalculateObliqueMatrix(PlaneIn(view, place + up * m_ClipPlaneOffset, up)));
  camera.settings.cullingMask = {cam->settings.cullingMask.bits & m_ReflectLayers.bits};
  camera.settings.targetTexture = &**reflectionTexture_;
  const Vector3 angles = cam->GetTransform().GetEulerAngles();
  camera.GetTransform().SetPosition(reflection.Point(cam->GetTransform().GetPosition()));
  camera.GetTransform().SetEulerAngles({0, angles.y, angles.z});

  int32_t& lights = engine::Service<engine::RenderSettings>().pixelLightCount;
  // The light count is global, so it is put back whether or not the draw took place.
  const int32_t before = lights;
  if (m_DisablePixelLights) lights = 0;
  const bool isDrawn = RenderMirrored(camera, GetComponent<engine::Renderer>());
  lights = before;
  return isDrawn;
}

}  // namespace battle
