/*
 * Picks the lamps that light an object. `Collect` runs once per view and prepares the shader
 * vectors of each lamp; `Choose` then only filters, ranks and copies them for each object, reusing
 * its lists to avoid allocations.
 */
#include "engine/draw/Lamps.h"

#include <algorithm>
#include <cmath>

#include "engine/SceneObject.h"
#include "engine/Service.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace engine::draw {
namespace {

constexpr float kSoftEdge = 0.2f;  // outer part of a spot light's angle in which the light fades

// Returns three vectors that describe a lamp to the shaders: position and 1 / range²; direction of the cone
// and how fast the light fades at its edge; colour and where that fading begins.
std::array<Vector4, 3> MakeRows(const Light& light, Vector3 position) {
  std::array<Vector4, 3> rows = {Vector4{position.x, position.y, position.z, 1 / (light.range * light.range)},
                                 Vector4{0, 0, 0, 0},
                                 Vector4{light.color.r, light.color.g, light.color.b, 1} * light.intensity};
  // With a zero direction this makes the cone's factor 1 everywhere, as a point light needs.
  rows[2].w = 1;
  if (light.type != Light::Kind::Spot) return rows;
  const float half = std::clamp(light.spotAngle, 1.0f, 179.0f) / 2 * kDegreesToRadians;
  // At a spot angle of 60 the light fades between 24 and 30 degrees from the axis. The steepness
  // is about 21 and the offset below about -18.2, so cosine * steepness + offset is 1 at 24
  // degrees and 0 at 30.
  const float steepness = 1 / (std::cos(half * (1 - kSoftEdge)) - std::cos(half));
  const Vector3 forward = light.GetTransform().GetForward();
  rows[1] = {forward.x, forward.y, forward.z, steepness};
  rows[2].w = -std::cos(half) * steepness;
  return rows;
}

}  // namespace

void Lamps::Collect(bool wanted) {
  lit_.clear();
  if (!wanted) return;
  for (const Light* const light : Light::Get()) {
    // A range of 0 would also divide by zero in `MakeRows`.
    if (light->type == Light::Kind::Directional || light->range <= 0 || light->intensity <= 0) continue;
    const Vector3 position = light->GetTransform().GetPosition();
    lit_.push_back({light, position, MakeRows(*light, position)});
  }
  // A fixed order, which the stable sort in `Choose` keeps among equally strong lamps, so the
  // choice doesn't flicker.
  std::ranges::sort(lit_, {}, [](const Lamp& lamp) { return lamp.light->GetInstanceID(); });
}

std::span<const Vector4> Lamps::Choose(const Renderer& renderer) {
  rows_.clear();
  if (lit_.empty()) return rows_;
  reaching_.clear();
  const Bounds bounds = renderer.GetBounds();
  const Vector3 low = bounds.GetMin(), high = bounds.GetMax();
  for (const Lamp& lamp : lit_) {
    if (!lamp.light->cullingMask.Has(renderer.GetSceneObject().GetLayer())) continue;
    const Vector3 p = lamp.position;
    // Measured from the nearest point of the bounds; zero if the lamp is inside.
    const Vector3 away = p - Vector3{std::clamp(p.x, low.x, high.x), std::clamp(p.y, low.y, high.y),
                                     std::clamp(p.z, low.z, high.z)};
    // Range 10 and distance 5 leave 1 - 25 / 100 = 0.75.
    const float rest = 1 - away.Dot(away) * lamp.rows[0].w;
    if (rest > 0) reaching_.emplace_back(lamp.light->intensity * rest, &lamp);
  }
  std::ranges::stable_sort(reaching_, std::greater(), [](const auto& entry) { return entry.first; });
  const auto wanted = static_cast<size_t>(std::max(Service<RenderSettings>().pixelLightCount, 0));
  for (size_t i = 0; i < std::min({reaching_.size(), wanted, kMost}); ++i) {
    const auto& rows = reaching_[i].second->rows;
    rows_.insert(rows_.end(), rows.begin(), rows.end());
  }
  return rows_;
}

}  // namespace engine::draw
