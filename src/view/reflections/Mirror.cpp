/*
 * Holds what mirrors need: the reflection matrix, a guarded draw and the hand-over of the picture
 * to a material. A mirror sets the matrices and target of its camera, calls `RenderMirrored`, and
 * shows the picture only if that returned true. A flag shared by all mirrors keeps one draw from
 * starting inside another.
 */
#include "view/reflections/Mirror.h"

#include "engine/Service.h"
#include "engine/scene/rendering/Graphics.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace battle {
namespace {

constexpr const char* kPicture = "_ReflectionTex";
constexpr const char* kSwitch = "_OpenRef";

bool isRendering = false;

// While this exists, the mirror's surface is hidden and culling is inverted: in a mirrored view, the front
// sides of triangles look like back sides.
class MirroredWorld {
 public:
  // Keeps the surface only if it was enabled, so that the destructor doesn't switch on one that
  // was off before.
  explicit MirroredWorld(engine::Renderer* surface)
      : surface_(surface && surface->IsEnabled() ? surface : nullptr),
        culling_(std::exchange(Settings().invertCulling, true)) {
    isRendering = true;
    if (surface_) surface_->SetEnabled(false);
  }
  ~MirroredWorld() {
    if (surface_) surface_->SetEnabled(true);
    Settings().invertCulling = culling_;
    isRendering = false;
  }
  MirroredWorld(const MirroredWorld&) = delete;

 private:
  static engine::RenderSettings& Settings() { return engine::Service<engine::RenderSettings>(); }
  engine::Ref<engine::Renderer> surface_;
  bool culling_;
};

}  // namespace

// `normal` must have length 1. With normal (0, 1, 0) and point (0, 2, 0), `distance` is -2 and the
// last column is (0, 4, 0), so height 5 becomes -5 + 4 = -1.
engine::Matrix ReflectAt(engine::Vector3 normal, engine::Vector3 point, float offset) {
  const float distance = -normal.Dot(point) - offset;
  const auto column = [&](float along, engine::Vector3 axis) { return axis - normal * (2 * along); };
  return {column(normal.x, {1, 0, 0}), column(normal.y, {0, 1, 0}), column(normal.z, {0, 0, 1}),
          normal * (-2 * distance)};
}

bool RenderMirrored(engine::Camera& camera, engine::Renderer* surface) {
  if (isRendering) return false;
  const MirroredWorld mirrored(surface);
  engine::Graphics::current->Render(camera);
  return true;
}

void ShowReflection(engine::Material& material, engine::RenderTexture* picture) {
  if (material.HasProperty(kPicture)) material.SetTexture(kPicture, picture);
  const float on = picture ? 1 : 0;
  if (material.HasProperty(kSwitch) && material.GetFloat(kSwitch) != on) material.SetFloat(kSwitch, on);
}

}  // namespace battle
