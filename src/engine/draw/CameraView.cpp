#include "engine/draw/CameraView.h"

#include <algorithm>
#include <bit>
#include <set>

#include "engine/As.h"
#include "engine/SceneObject.h"
#include "engine/scene/rendering/Projector.h"

namespace engine::draw {
namespace {

constexpr int32_t kLastWholeQueue = 2449;  // highest queue of materials without holes or transparency

// Returns the six sides of the space that a projection shows, as planes. A point is inside if its dot product
// with each of them is positive.
std::array<Vector4, 6> FindSides(const Matrix4& map) {
  const auto& [x, y, z, w] = map.rows;
  const auto plus = [](Vector4 a, Vector4 b) { return Vector4{a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; };
  return {plus(w, x), w - x, plus(w, y), w - y, plus(w, z), w - z};
}

bool IsInside(const std::array<Vector4, 6>& sides, const Bounds& bounds) {
  const Vector3 c = bounds.center, half = bounds.size * 0.5f;
  for (const Vector4& side : sides) {
    const float reach = std::abs(side.x) * half.x + std::abs(side.y) * half.y + std::abs(side.z) * half.z;
    if (side.x * c.x + side.y * c.y + side.z * c.z + side.w + reach < 0) return false;
  }
  return true;
}

// Returns the value by which items are sorted: first by queue, then batches before renderers, then by
// `within`.
uint64_t MakeOrder(int32_t queue, bool isBatch, uint32_t within) {
  const auto first = static_cast<uint64_t>(std::clamp(queue, 0, 0x7fffff));
  return first << 40 | static_cast<uint64_t>(!isBatch) << 32 | within;
}

// Sorts renderers within a queue. Opaque ones are drawn roughly from front to back, so that few pixels are
// drawn twice, and at similar distance by material, as each change of material takes time. Transparent ones
// are drawn from back to front.
uint64_t MakeOrder(int32_t queue, float distance, const Material* material) {
  const auto bits = std::bit_cast<uint32_t>(std::max(distance, 1.0f));
  if (queue > kLastOpaqueQueue)
    return MakeOrder(queue, false, ~std::bit_cast<uint32_t>(std::max(distance, 0.0f)));
  constexpr uint32_t kMaterialBits = 22;  // low bits that sort by material; the bits above sort by distance
  const uint32_t look = material ? static_cast<uint32_t>(material->GetInstanceID()) : 0;
  return MakeOrder(queue, false,
                   bits >> kMaterialBits << kMaterialBits | (look & ((1u << kMaterialBits) - 1)));
}

// A rectangle on the screen. The screen reaches from -1 to 1 in both directions.
struct ScreenBounds {
  float left = 1, right = -1, bottom = 1, top = -1;
  bool IsEmpty() const { return left >= right || bottom >= top; }
  void Include(const Matrix4& view, const Bounds& bounds) {
    for (int32_t i = 0; i < 8; ++i) {
      const Vector3 half{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f};
      const Vector3 corner = bounds.center + bounds.size.Scale(half);
      const Vector4 at = view * Vector4{corner.x, corner.y, corner.z, 1};
      if (at.w <= 0) {
        *this = {-1, 1, -1, 1};
        return;
      }
      left = std::max(std::min(left, at.x / at.w), -1.0f);
      right = std::min(std::max(right, at.x / at.w), 1.0f);
      bottom = std::max(std::min(bottom, at.y / at.w), -1.0f);
      top = std::min(std::max(top, at.y / at.w), 1.0f);
    }
  }
};

StandIn FindStandIn(const Replacement* replacement, GpuObjects& gpu) {
  return replacement ? StandIn{gpu.programs.Find(replacement->shader), replacement->tag} : StandIn{};
}

}  // namespace

// ---- Collecting what is in view

std::span<Renderer* const> CameraView::Find(const Camera& camera, const Particles& particles) {
  seen_.clear();
  const auto sides = FindSides(camera.GetProjection() * Matrix4::Of(camera.GetWorldToCamera()));
  const LayerMask mask = camera.settings.cullingMask;
  for (Renderer* const renderer : Renderer::Get()) {
    if (!mask.Has(renderer->GetSceneObject().GetLayer())) continue;
    const auto* const cloud = As<ParticleSystem>(renderer);
    const Bounds bounds = cloud ? particles.GetBounds(*cloud) : renderer->GetBounds();
    if (IsInside(sides, bounds)) seen_.push_back(renderer);
  }
  return seen_;
}

void CameraView::Add(DrawItem item, DrawnShader& plain, GpuObjects& gpu) {
  item.shader = item.material ? gpu.programs.Find(item.material->GetShader()) : nullptr;
  if (!item.shader) item.shader = &plain;
  if (item.renderer && !item.renderer->castShadows && item.shader->file.GetTag("RenderType") == "Shadow")
    return;
  items_.push_back(item);
}

void CameraView::AddMesh(const Renderer& renderer, const MeshRenderer::Part& drawn, GpuObjects& gpu) {
  const Mesh* const mesh = drawn.mesh.Get();
  if (!mesh) return;
  const GpuMesh& made = gpu.meshes.Get(*mesh);
  if (drawn.first >= made.parts.size()) return;
  const size_t count = std::min(drawn.count, made.parts.size() - drawn.first);
  if (count == 0) return;
  const float distance = from_.DistanceOf(renderer.GetBounds());
  const auto& materials = renderer.GetSharedMaterials();
  Skins::Skin skin;
  if (const auto* const skinned = As<SkinnedMeshRenderer>(&renderer); skinned && made.hasBones)
    skin = gpu.skins.Place(*skinned, *mesh);
  // If the renderer has more materials than the mesh has parts, the additional materials draw the last part
  // again.
  for (size_t i = 0; i < std::max(materials.size(), count); ++i) {
    const Material* const material = i < materials.size() ? materials[i].Get() : nullptr;
    const int32_t queue = material ? material->GetRenderQueue() : 2000;
    Add({.order = MakeOrder(queue, distance, material),
         .id = renderer.GetInstanceID(),
         .queue = queue,
         .material = material,
         .renderer = &renderer,
         .mesh = &made,
         .first = drawn.first + std::min(i, count - 1),
         .skin = skin},
        gpu.programs.GetPlain(), gpu);
    if (queue > kLastWholeQueue || i >= count || !renderer.receiveShadows) continue;
    for (const Projection& one : projections_) {
      if (one.ignored.Has(renderer.GetSceneObject().GetLayer()) || !IsInside(one.sides, renderer.GetBounds()))
        continue;
      const int32_t after = one.material->GetRenderQueue();
      Add({.order = MakeOrder(after, distance, one.material),
           .id = renderer.GetInstanceID(),
           .queue = after,
           .material = one.material,
           .renderer = &renderer,
           .mesh = &made,
           .first = drawn.first + i,
           .skin = skin,
           .thrown = &one},
          gpu.programs.GetPlainQuads(), gpu);
    }
  }
}

void CameraView::FindProjectors() {
  for (const Projector* const projector : Projector::Get()) {
    if (!projector->material) continue;
    // Make a matrix from the world into the projector's box, in which the sides of the box are at -1 and 1.
    const Transform& transform = projector->GetTransform();
    const Matrix toIt =
        Matrix::Pose(transform.GetPosition(), transform.GetRotation(), Vector3::One()).Inverse();
    const float height = std::max(projector->orthographicSize, 1e-4f);
    const float width = height * std::max(projector->aspectRatio, 1e-4f);
    const float near = projector->nearClipPlane;
    const float depth = std::max(projector->farClipPlane - near, 1e-4f);
    const Matrix4 box{{Vector4{1 / width, 0, 0, 0},
                       {0, 1 / height, 0, 0},
                       {0, 0, 2 / depth, -2 * near / depth - 1},
                       {0, 0, 0, 1}}};
    const Matrix4 map = box * Matrix4::Of(toIt);
    projections_.push_back({projector->material.Get(), projector->ignoreLayers, map, FindSides(map)});
  }
}

void CameraView::AddQuads(const Renderer& renderer, size_t firstCorner, GpuObjects& gpu) {
  const size_t count = (corners_.size() - firstCorner) / 4;
  if (count == 0) return;
  const Material* const material = renderer.GetSharedMaterial();
  const int32_t queue = material ? material->GetRenderQueue() : 3000;
  Add({.order = MakeOrder(queue, from_.DistanceOf(renderer.GetBounds()), material),
       .id = renderer.GetInstanceID(),
       .queue = queue,
       .material = material,
       .renderer = &renderer,
       .first = firstCorner / 4,
       .count = count},
      gpu.programs.GetPlainQuads(), gpu);
}

void CameraView::AddRenderer(Renderer& renderer, const Particles& particles, GpuObjects& gpu) {
  const size_t first = corners_.size();
  if (const auto* const mesh = As<MeshRenderer>(&renderer)) {
    AddMesh(renderer, mesh->GetPart(), gpu);
  } else if (const auto* const skinned = As<SkinnedMeshRenderer>(&renderer)) {
    AddMesh(renderer, {skinned->sharedMesh}, gpu);
  } else if (auto* const cloud = As<ParticleSystem>(&renderer)) {
    particles.AddCorners(*cloud, from_.right, from_.up, corners_);
    AddQuads(renderer, first, gpu);
  } else if (auto* const line = As<LineRenderer>(&renderer)) {
    AddLineCorners(*line, from_.eye, corners_);
    AddQuads(renderer, first, gpu);
  }
}

void CameraView::AddBatches(const Camera& camera, GpuObjects& gpu) {
  int32_t number = 0;
  for (const QuadBatch* const batch : QuadBatch::Get()) {
    const Transform* const space = batch->GetSpace();
    if (!space || batch->corners.size() < 4) continue;
    const SceneObject& object = space->GetSceneObject();
    if (!object.IsActiveInHierarchy() || !camera.settings.cullingMask.Has(object.GetLayer())) continue;
    const uint32_t within = static_cast<uint32_t>(batch->order) ^ 0x80000000u;
    const size_t first = corners_.size(), count = batch->corners.size() / 4;
    corners_.insert(corners_.end(), batch->corners.begin(),
                    batch->corners.begin() + static_cast<std::ptrdiff_t>(count * 4));
    Add({.order = MakeOrder(batch->renderQueue, true, within),
         .id = ++number,
         .queue = batch->renderQueue,
         .material = batch->material.Get(),
         .batch = batch,
         .first = first / 4,
         .count = count},
        gpu.programs.GetPlainQuads(), gpu);
  }
}

void CameraView::KeepWhatMatters(const StandIn& standIn) {
  const auto onlyHides = [&](const DrawItem& item) {
    return std::ranges::all_of(standIn.shader->file.passes, [&](const ShaderFile::Pass& pass) {
      return pass.hides || !standIn.Draws(pass, item.shader->file);
    });
  };
  const Matrix4& view = from_.toScreen;
  ScreenBounds shown;
  for (const DrawItem& item : items_) {
    if (onlyHides(item)) continue;
    // An item without a mesh (particles) may be anywhere in view, and any other may hide it: keep all items.
    if (!item.mesh) return;
    shown.Include(view, item.renderer->GetBounds());
  }
  if (shown.IsEmpty()) return items_.clear();
  const auto& [x, y, z, w] = view.rows;
  const std::array<Vector4, 6> whole = FindSides(view);
  const std::array<Vector4, 6> sides = {
      x - w * shown.left, w * shown.right - x, y - w * shown.bottom, w * shown.top - y, whole[4], whole[5]};
  std::erase_if(items_, [&](const DrawItem& item) {
    return item.mesh && onlyHides(item) && !IsInside(sides, item.renderer->GetBounds());
  });
}

void CameraView::Draw(const Camera& camera, const Particles& particles, const Area& area,
                      const Replacement* replacement, GpuObjects& gpu) {
  items_.clear();
  corners_.clear();
  projections_.clear();
  from_ = Viewpoint::Of(camera);
  painter_.LoadView(camera, from_, area, gpu);
  if (!replacement) FindProjectors();
  for (Renderer* const renderer : seen_) {
    if (renderer->IsAlive() && renderer->IsActiveAndEnabled()) AddRenderer(*renderer, particles, gpu);
  }
  AddBatches(camera, gpu);
  gpu.skins.Load();
  gpu.quads.Load(corners_);
  std::ranges::sort(items_, {}, [](const DrawItem& item) { return std::pair(item.order, item.id); });

  const StandIn standIn = FindStandIn(replacement, gpu);
  if (replacement && !standIn.shader) return;
  if (replacement) KeepWhatMatters(standIn);
  const bool hasSky = camera.settings.clearFlags == Camera::ClearFlags::Skybox && !replacement;
  painter_.Draw(items_, standIn, hasSky ? &camera : nullptr, gpu);
}

void CameraView::Prepare(const Prepared& all, const Camera& camera, const Replacement* replacement,
                         GpuObjects& gpu) {
  const StandIn standIn = FindStandIn(replacement, gpu);
  if (replacement && !standIn.shader) return;
  items_.clear();
  corners_.clear();
  // Replace the sides of each projector's box, so that every object counts as inside.
  for (Projection& one : projections_) one.sides.fill({0, 0, 0, 1});
  // Used to skip renderers that look like one already prepared.
  std::set<std::tuple<const Material*, const Mesh*, bool>> known;
  for (Renderer* const renderer : all.renderers) {
    if (!renderer->IsAlive() || !camera.settings.cullingMask.Has(renderer->GetSceneObject().GetLayer()))
      continue;
    MeshRenderer::Part drawn;
    if (const auto* const mesh = As<MeshRenderer>(renderer)) drawn = mesh->GetPart();
    if (const auto* const skinned = As<SkinnedMeshRenderer>(renderer)) drawn.mesh = skinned->sharedMesh;
    if (!known.emplace(renderer->GetSharedMaterial(), drawn.mesh.Get(), renderer->castShadows).second)
      continue;
    if (drawn.mesh) {
      AddMesh(*renderer, drawn, gpu);
    } else {
      corners_.resize(corners_.size() + 4);
      AddQuads(*renderer, corners_.size() - 4, gpu);
    }
  }
  for (const Prepared::Look& look : all.looks) {
    if (replacement || !camera.settings.cullingMask.Has(look.layer)) continue;
    Add({.material = look.material.get(), .first = corners_.size() / 4, .count = 1, .isFlat = look.isFlat},
        gpu.programs.GetPlainQuads(), gpu);
    corners_.resize(corners_.size() + 4);
  }
  gpu.skins.Load();
  gpu.quads.Load(corners_);
  painter_.Draw(items_, standIn, nullptr, gpu);
  if (all.hasLamps) painter_.DrawLamplit(items_, standIn, gpu);
}

}  // namespace engine::draw
