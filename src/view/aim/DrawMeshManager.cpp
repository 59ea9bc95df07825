/*
 * Builds flat meshes that show the aim of a skill, and keeps them until they are cleared. The
 * `Draw` methods compute points relative to a pivot, `MakeFan` joins them into triangles, and
 * `Add` puts the mesh on a new object under the player and records both in `shapes_`. Showing,
 * hiding, turning and clearing then work on that list. The arc of a throw is different: it is a
 * line on the player's own object, remembered in `line_`.
 */
#include "view/aim/DrawMeshManager.h"

#include <algorithm>
#include <cmath>

#include "battle/data/GameGlobalSettings.h"
#include "engine/World.h"
#include "launcher/framework/BuiltIn.h"

namespace battle {

using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

// Both counts include the first and the last point, so 50 points make 49 steps and 20 points make
// 19.
constexpr int32_t kRimPoints = 50;
constexpr int32_t kArcPoints = 20;
constexpr float kShapeHeight = 0.1f;
constexpr float kLineWidth = 0.3f;

Vector3 Turn(Vector3 direction, float degrees) {
  return Quaternion::AngleAxis(degrees, Vector3::Up()) * direction;
}

// Measures from +z towards +x: (0, 0, 1) gives 0 and (1, 0, 0) gives 90.
float YawOf(Vector3 direction) {
  return std::atan2(direction.x, direction.z) * engine::kRadiansToDegrees;
}

const GameGlobalSettings::PlayerOptions::ParabolaAttackSetting& GetColors() {
  return GameGlobalSettings::GetPart(&GameGlobalSettings::playerOptions).parabolaAttackSetting;
}

}  // namespace

// ---- Shapes

engine::SceneObject& DrawMeshManager::DrawSectorSolid(const MeshDrawData& data, const SectorInfo& sector) {
  return Add(data, data.meshPivotPos, MakeSector(data.initDir, sector.angle, sector.radius),
             sector.materialName);
}

MeshData DrawMeshManager::MakeSector(Vector3 direction, float angle, float radius) {
  std::vector<Vector3> vertices{{}};
  std::vector<Vector2> uvs{{0.5f, 0.5f}};
  for (int32_t i = 0; i < kRimPoints; ++i) {
    // Spreads the points evenly to both sides of `direction`: an `angle` of 90 runs from -45 to
    // 45. At 360 the first and last points meet and close the circle.
    const float degrees = angle / (kRimPoints - 1) * static_cast<float>(i) - angle / 2;
    const float radians = degrees * engine::kDegreesToRadians;
    vertices.push_back(Turn(direction, degrees) * radius);
    // Leaves `direction` out, so that the middle of the rim falls on (0.5, 1) of the texture
    // whichever way the sector faces.
    uvs.push_back({0.5f + 0.5f * std::sin(radians), 0.5f + 0.5f * std::cos(radians)});
  }
  return MakeFan(std::move(vertices), std::move(uvs));
}

engine::SceneObject& DrawMeshManager::DrawRectangleSolid2D(const MeshDrawData& data, const LineInfo& line) {
  const Vector3 left = Turn(data.initDir, -90) * (line.width / 2);
  const Vector3 right = Turn(data.initDir, 90) * (line.width / 2);
  const Vector3 far = data.initDir * line.distance;
  // The corners go round the rim, as `MakeFan` needs; in a crossed order the two triangles would
  // not cover the rectangle.
  return Add(data, data.meshParent->GetPosition(),
             MakeFan({left, left + far, right + far, right}, {{0, 0}, {0, 1}, {1, 1}, {1, 0}}),
             line.materialName);
}

MeshData DrawMeshManager::MakeFan(std::vector<Vector3> vertices, std::vector<Vector2> uvs) {
  MeshData data;
  data.vertices = std::move(vertices);
  data.uv = std::move(uvs);
  auto& triangles = data.triangles.emplace_back();
  // The triangles share point 0: four points give (0, 1, 2) and (0, 2, 3). With fewer than three
  // points there is no triangle; a limit of `size() - 2` would wrap around for an empty list.
  for (uint32_t k = 0; k + 2 < data.vertices.size(); ++k)
    triangles.insert(triangles.end(), {0, k + 1, k + 2});
  return data;
}

engine::SceneObject& DrawMeshManager::Add(const MeshDrawData& data, Vector3 pivot, MeshData mesh,
                                          const std::string& materialName) {
  std::erase_if(shapes_, [](const Shape& shape) { return !shape.object; });
  engine::SceneObject& object = engine::Service<engine::World>().CreateObject("AttackScope");
  object.GetTransform().SetPosition(pivot + Vector3{0, kShapeHeight, 0});
  object.GetTransform().SetParent(data.meshParent.Get());
  auto made = std::make_unique<engine::Mesh>();
  // Must come before the next line, which moves the points out of `mesh`.
  made->bounds = engine::Bounds::Around(mesh.vertices);
  made->SetData(std::move(mesh));
  auto& renderer = object.AddComponent<engine::MeshRenderer>();
  renderer.sharedMesh = made.get();
  renderer.SetMaterial(GetMaterial(materialName));
  shapes_.push_back({&object, std::move(made)});
  return object;
}

engine::Material* DrawMeshManager::FindMaterial(std::string name) {
  std::ranges::replace(name, '\\', '/');
  return launcher::BuiltIn::Find<engine::Material>("Materials/" + name);
}

engine::Material* DrawMeshManager::GetMaterial(const std::string& name) {
  auto& cached = cachedMaterials_[name];
  // A failed search leaves the entry null, so the next call searches again. Meanwhile the shape
  // gets the shared fallback colour.
  if (!cached && !name.empty()) cached = FindMaterial(name);
  return cached ? cached.Get() : MakeColor(scopeColor_, GetColors().parabolaAttackScopeColor);
}

engine::Material* DrawMeshManager::MakeColor(std::unique_ptr<engine::Material>& own, engine::Color color) {
  if (!own) own = engine::Material::Make(engine::Shader::Find("Unlit/Color"));
  own->SetColor("_Color", color);
  return own.get();
}

// ---- Arcs

engine::LineRenderer& DrawMeshManager::GetLine(engine::SceneObject& owner) {
  auto& line = owner.GetOrAddComponent<engine::LineRenderer>();
  line.SetMaterial(MakeColor(lineColor_, GetColors().parabolaAttackLineColor));
  line.startWidth = line.endWidth = kLineWidth;
  line.SetEnabled(true);
  line_ = &line;
  return line;
}

engine::SceneObject* DrawMeshManager::DrawParabola(const MeshDrawData& data, ParabolaInfo parabola,
                                                   LFloat aim) {
  engine::LineRenderer& line = GetLine(data.meshParent->GetSceneObject());
  if (!parabola.IsVaild()) return nullptr;
  const LFloat time = parabola.CalculMoveTime(aim);
  const Vector3 from = data.meshParent->GetPosition();
  line.positions.assign(1, from);
  // Use the same formula as the simulation, so that the drawn arc ends where the skill will land.
  for (int32_t k = 1; k < kArcPoints; ++k) {
    const LFloat t = LFloat(static_cast<float>(k) / (kArcPoints - 1)) * time;
    // With `vSin` 10 and `gravity` 10, the height at `t` = 1 is 10 - 5 = 5.
    const LFloat height = parabola.vSin * t - parabola.gravity * t * t / LFloat(2);
    line.positions.push_back(data.initDir * (t * parabola.vCos).ToFloat() + Vector3::Up() * height.ToFloat() +
                             from);
  }
  const Vector3 end = line.positions.back();
  // A circle that still exists is only moved, so it keeps the size and material of its first
  // drawing. `Add` raises its pivot by `kShapeHeight`, hence the 0 there and the full height here;
  // both end at 0.1.
  if (circle_) {
    circle_->GetTransform().SetPosition({end.x, kShapeHeight, end.z});
  } else {
    circle_ = &Add(data, {end.x, 0, end.z}, MakeSector(data.initDir, 360, parabola.skillCircle.ToFloat()),
                   parabola.materialName);
  }
  return circle_.Get();
}

// ---- All shapes

void DrawMeshManager::SetActive(bool active) {
  for (const Shape& shape : shapes_) {
    if (shape.object) shape.object->SetActive(active);
  }
}

void DrawMeshManager::EndDraw() {
  // The line comes back only through `GetLine`, at the next `DrawParabola`; `StartDraw` shows just
  // the meshes.
  if (line_) line_->SetEnabled(false);
  SetActive(false);
}

void DrawMeshManager::ClearDrawMeshs() {
  for (const Shape& shape : shapes_) {
    if (shape.object) engine::Service<engine::World>().Destroy(*shape.object);
  }
  shapes_.clear();
}

// Turns the shapes around the vertical axis only, so that they stay flat on the ground.
void DrawMeshManager::RotateMeshs(Vector3 baseDir, Vector3 newDir, const engine::Transform& target) {
  // The points were already built along `baseDir`, so only the difference is turned: 90 degrees
  // from +z to +x. The result replaces the old rotation, so repeated calls don't add up.
  const Quaternion turn = Quaternion::AngleAxis(YawOf(newDir) - YawOf(baseDir), Vector3::Up());
  for (const Shape& shape : shapes_) {
    if (!shape.object) continue;
    shape.object->GetTransform().SetPosition(target.GetPosition());
    shape.object->GetTransform().SetRotation(turn);
  }
}

}  // namespace battle
