#include "engine/draw/CameraView.h"

#include <algorithm>
#include <bit>
#include <set>

#include "engine/SceneObject.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/Light.h"
#include "engine/scene/rendering/Skybox.h"

namespace engine::draw {
namespace {

constexpr int32_t kLastOpaqueQueue = 2500;
constexpr int32_t kLastWholeQueue = 2449;  // highest queue of materials without holes or transparency

// Same layout as the uniform block in ShaderCode.cpp.
struct ViewBlock {
  Matrix4 viewProjection;  // by columns, as the shaders take it
  Matrix4 screenToWorld;
  Vector4 cameraPosition;
  Vector4 viewDepth;
  Vector4 clock;
  Vector4 ambientLight;
  Vector4 lightDirection;
  Vector4 lightColor;
  Vector4 fogColor;
  Vector4 fogRange;
  Vector4 screenArea;
};

Vector4 ToVector(Vector3 v, float w = 0) {
  return {v.x, v.y, v.z, w};
}

// The brightest directional light.
const Light* FindMainLight() {
  const Light* best = nullptr;
  for (const Light* const light : Light::Get()) {
    if (light->type != Light::Kind::Directional) continue;
    if (!best || light->intensity > best->intensity ||
        (light->intensity == best->intensity && light->GetInstanceID() < best->GetInstanceID()))
      best = light;
  }
  return best;
}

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

Vector4 FogRange(const RenderSettings& settings) {
  const float length = settings.fogEndDistance - settings.fogStartDistance;
  const float slope = length != 0 ? -1 / length : -1e6f;
  constexpr float kLog2OfE = std::numbers::log2e_v<float>;
  return {slope, -slope * settings.fogEndDistance, settings.fogDensity * kLog2OfE,
          settings.fogDensity * settings.fogDensity * kLog2OfE};
}

// Fills in the clock and the screen area. The other members depend on the camera.
ViewBlock MakeBlock(const Area& area) {
  ViewBlock block;
  // Three times in seconds: the world's time modulo an hour, as phones' shaders are imprecise for large
  // numbers; the same modulo 1, for movements that repeat each second; and the time since the scene was
  // loaded.
  const double now = World::Exists() ? Service<World>().GetTime().now : 0;
  const double inScene = World::Exists() ? Service<World>().GetTime().sinceSceneLoad : 0;
  block.clock = {static_cast<float>(std::fmod(now, 3600)), static_cast<float>(std::fmod(now, 1)),
                 static_cast<float>(inScene), 0};
  block.screenArea = {static_cast<float>(area.x), static_cast<float>(area.y),
                      1 / static_cast<float>(std::max(area.width, 1)),
                      1 / static_cast<float>(std::max(area.height, 1))};
  return block;
}

void LoadBlock(const ViewBlock& block, GpuObjects& gpu) {
  if (gpu.view == 0) glGenBuffers(1, &gpu.view);
  glBindBuffer(GL_UNIFORM_BUFFER, gpu.view);
  glBufferData(GL_UNIFORM_BUFFER, sizeof(block), &block, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, gpu.view);
}

}  // namespace

// --- Collecting what is in view ---

std::span<Renderer* const> CameraView::Find(const Camera& camera, const Particles& particles) {
  seen_.clear();
  const auto sides = FindSides(camera.GetProjection() * Matrix4::Of(camera.GetWorldToCamera()));
  const LayerMask mask = camera.settings.cullingMask;
  for (Renderer* const renderer : Renderer::Get()) {
    if (!mask.Has(renderer->GetSceneObject().GetLayer())) continue;
    const bool flies = renderer->GetType().Is(TypeOf<ParticleSystem>());
    const Bounds bounds =
        flies ? particles.GetBounds(static_cast<const ParticleSystem&>(*renderer)) : renderer->GetBounds();
    if (IsInside(sides, bounds)) seen_.push_back(renderer);
  }
  return seen_;
}

void CameraView::Add(Item item, DrawnShader& plain, GpuObjects& gpu) {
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
  const float distance = DistanceOf(renderer.GetBounds());
  const auto& materials = renderer.GetSharedMaterials();
  Skins::Skin skin;
  if (made.hasBones && renderer.GetType().Is(TypeOf<SkinnedMeshRenderer>()))
    skin = gpu.skins.Place(static_cast<const SkinnedMeshRenderer&>(renderer), *mesh);
  // If the renderer has more materials than the mesh has parts, the additional materials draw the last part
  // again.
  for (size_t i = 0; i < std::max(materials.size(), count); ++i) {
    const Material* const material = i < materials.size() ? materials[i].Get() : nullptr;
    const int32_t queue = material ? material->GetRenderQueue() : 2000;
    Add({MakeOrder(queue, distance, material), renderer.GetInstanceID(), queue, material, nullptr, &renderer,
         nullptr, &made, drawn.first + std::min(i, count - 1), 0, skin, nullptr},
        gpu.programs.GetPlain(), gpu);
    if (queue > kLastWholeQueue || i >= count || !renderer.receiveShadows) continue;
    for (const Projection& one : projections_) {
      if (one.ignored.Has(renderer.GetSceneObject().GetLayer()) || !IsInside(one.sides, renderer.GetBounds()))
        continue;
      const int32_t after = one.material->GetRenderQueue();
      Add({MakeOrder(after, distance, one.material), renderer.GetInstanceID(), after, one.material, nullptr,
           &renderer, nullptr, &made, drawn.first + i, 0, skin, &one},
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
  Add({MakeOrder(queue, DistanceOf(renderer.GetBounds()), material),
       renderer.GetInstanceID(),
       queue,
       material,
       nullptr,
       &renderer,
       nullptr,
       nullptr,
       firstCorner / 4,
       count,
       {},
       nullptr},
      gpu.programs.GetPlainQuads(), gpu);
}

void CameraView::AddRenderer(Renderer& renderer, const Particles& particles, GpuObjects& gpu) {
  const Type& type = renderer.GetType();
  const size_t first = corners_.size();
  if (type.Is(TypeOf<MeshRenderer>())) {
    AddMesh(renderer, static_cast<MeshRenderer&>(renderer).GetPart(), gpu);
  } else if (type.Is(TypeOf<SkinnedMeshRenderer>())) {
    AddMesh(renderer, {static_cast<SkinnedMeshRenderer&>(renderer).sharedMesh}, gpu);
  } else if (type.Is(TypeOf<ParticleSystem>())) {
    particles.AddCorners(static_cast<ParticleSystem&>(renderer), right_, up_, corners_);
    AddQuads(renderer, first, gpu);
  } else if (type.Is(TypeOf<LineRenderer>())) {
    AddLineCorners(static_cast<LineRenderer&>(renderer), eye_, corners_);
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
    Add({MakeOrder(batch->renderQueue, true, within),
         ++number,
         batch->renderQueue,
         batch->material.Get(),
         nullptr,
         nullptr,
         batch,
         nullptr,
         first / 4,
         count,
         {},
         nullptr},
        gpu.programs.GetPlainQuads(), gpu);
  }
}

// --- Drawing ---

struct CameraView::Drawing {
  const ShaderFile::Pass* pass = nullptr;
  const Program* program = nullptr;
  const Material* material = nullptr;
  const Texture* texture = nullptr;
  const RenderSettings& settings = Service<RenderSettings>();
  bool mirrored = false;

  // Sets depth test, culling and blending as the pass wants them.
  void Use(const ShaderFile::Pass& wanted, bool turned) {
    using F = ShaderFile;
    const bool isMirrored = settings.invertCulling != turned;
    if (isMirrored != mirrored || !pass) glFrontFace(isMirrored ? GL_CCW : GL_CW);
    mirrored = isMirrored;
    if (pass == &wanted) return;
    pass = &wanted;
    const auto enable = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    enable(GL_DEPTH_TEST, wanted.depth != F::Depth::None);
    glDepthMask(wanted.depth == F::Depth::Write);
    enable(GL_CULL_FACE, wanted.cull != F::Cull::None);
    glCullFace(wanted.cull == F::Cull::Front ? GL_FRONT : GL_BACK);
    const auto color = static_cast<GLboolean>(wanted.color);
    glColorMask(color, color, color, color);
    enable(GL_STENCIL_TEST, wanted.once);
    glStencilFunc(GL_EQUAL, 0, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    enable(GL_POLYGON_OFFSET_FILL, wanted.depthOffset != 0);
    glPolygonOffset(wanted.depthOffset, wanted.depthOffset);
    enable(GL_BLEND, wanted.blend != F::Blend::None);
    // The second pair of factors is for alpha: drawing never makes the target more transparent.
    switch (wanted.blend) {
      case F::Blend::None:
        break;
      case F::Blend::Alpha:
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
      case F::Blend::Add:
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
        break;
      case F::Blend::Multiply:
        glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
        break;
      case F::Blend::Premultiplied:
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
    }
  }

  void Use(const Program& wanted, const Material* wantedMaterial, const Texture* main, GpuObjects& gpu) {
    if (program != &wanted) glUseProgram(wanted.id);
    if (program != &wanted || material != wantedMaterial || texture != main)
      Programs::SetMaterial(wanted, wantedMaterial, settings.globals, main, gpu.textures);
    program = &wanted;
    material = wantedMaterial;
    texture = main;
  }
};

void CameraView::LoadView(const Camera& camera, const Area& area, GpuObjects& gpu) {
  const RenderSettings& settings = Service<RenderSettings>();
  const Matrix toCamera = camera.GetWorldToCamera();
  const Matrix4 view = camera.GetProjection() * Matrix4::Of(toCamera);
  depthRow_ = {toCamera.x.z, toCamera.y.z, toCamera.z.z, toCamera.t.z};
  const Matrix fromCamera = toCamera.Inverse();
  eye_ = fromCamera.t;
  right_ = fromCamera.x;
  up_ = fromCamera.y;
  light_ = FindMainLight();
  lamps_.Collect(camera.settings.renderingPath == Camera::RenderingPath::Forward);

  ViewBlock block = MakeBlock(area);
  block.viewProjection = view.Transposed();
  block.screenToWorld = view.Inverse().Transposed();
  block.cameraPosition = ToVector(eye_, 1);
  block.viewDepth = depthRow_;
  block.ambientLight = settings.ambientLight.AsVector();
  if (light_) {
    block.lightDirection = ToVector(light_->GetTransform().GetForward());
    block.lightColor = light_->color.AsVector() * light_->intensity;
  }
  block.fogColor = settings.fogColor.AsVector();
  block.fogRange = FogRange(settings);
  LoadBlock(block, gpu);
  // Draw pixels of equal depth too, which the sky and further passes of the same object need.
  glDepthFunc(GL_LEQUAL);
  // Default colour and normal for meshes that have none.
  glVertexAttrib4f(kColor, 1, 1, 1, 1);
  glVertexAttrib3f(kNormal, 0, 1, 0);
}

namespace {

bool StandsInFor(const ShaderFile::Pass& pass, std::string_view tag, const ShaderFile& own) {
  if (tag.empty()) return true;
  const std::string_view value = own.GetTag(tag);
  return pass.tag == tag &&
         std::ranges::find(pass.values, value.empty() ? "Opaque" : value) != pass.values.end();
}

// A rectangle on the screen. The screen reaches from -1 to 1 in both directions.
struct ScreenBounds {
  float left = 1, right = -1, bottom = 1, top = -1;
  bool IsEmpty() const { return left >= right || bottom >= top; }
  void Include(const Matrix4& view, const Bounds& bounds) {
    for (int32_t i = 0; i < 8; ++i) {
      const Vector3 half{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f};
      const Vector4 at = view * ToVector(bounds.center + bounds.size.Scale(half), 1);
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

}  // namespace

void CameraView::KeepWhatMatters(const Camera& camera, const DrawnShader& replacing, std::string_view tag) {
  const auto onlyHides = [&](const Item& item) {
    return std::ranges::all_of(replacing.file.passes, [&](const ShaderFile::Pass& pass) {
      return pass.hides || !StandsInFor(pass, tag, item.shader->file);
    });
  };
  const Matrix4 view = camera.GetProjection() * Matrix4::Of(camera.GetWorldToCamera());
  ScreenBounds shown;
  for (const Item& item : items_) {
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
  std::erase_if(items_, [&](const Item& item) {
    return item.mesh && onlyHides(item) && !IsInside(sides, item.renderer->GetBounds());
  });
}

void CameraView::Draw(const Camera& camera, const Particles& particles, const Area& area,
                      const Replacement* replacement, GpuObjects& gpu) {
  items_.clear();
  corners_.clear();
  projections_.clear();
  LoadView(camera, area, gpu);
  if (!replacement) FindProjectors();
  for (Renderer* const renderer : seen_) {
    if (renderer->IsAlive() && renderer->IsActiveAndEnabled()) AddRenderer(*renderer, particles, gpu);
  }
  AddBatches(camera, gpu);
  gpu.skins.Load();
  gpu.quads.Load(corners_);
  std::ranges::sort(items_, {}, [](const Item& item) { return std::pair(item.order, item.id); });

  DrawnShader* const replacing = replacement ? gpu.programs.Find(replacement->shader) : nullptr;
  if (replacement && !replacing) return;
  const std::string_view tag = replacement ? replacement->tag : std::string_view();

  if (replacing) KeepWhatMatters(camera, *replacing, tag);

  Drawing drawing;
  // Draw the sky after all opaque objects, as they hide most of it.
  bool sky = camera.settings.clearFlags == Camera::ClearFlags::Skybox && !replacement;
  for (const Item& item : items_) {
    if (sky && item.queue > kLastOpaqueQueue) {
      DrawSky(camera, drawing, gpu);
      sky = false;
    }
    DrawItem(item, replacing, tag, drawing, gpu);
  }
  if (sky) DrawSky(camera, drawing, gpu);
}

void CameraView::Prepare(const Prepared& all, const Camera& camera, const Replacement* replacement,
                         GpuObjects& gpu) {
  DrawnShader* const replacing = replacement ? gpu.programs.Find(replacement->shader) : nullptr;
  if (replacement && !replacing) return;
  items_.clear();
  corners_.clear();
  // Replace the sides of each projector's box, so that every object counts as inside.
  for (Projection& one : projections_) one.sides.fill({0, 0, 0, 1});
  // Used to skip renderers that look like one already prepared.
  std::set<std::tuple<const Material*, const Mesh*, bool>> known;
  for (Renderer* const renderer : all.renderers) {
    if (!renderer->IsAlive() || !camera.settings.cullingMask.Has(renderer->GetSceneObject().GetLayer()))
      continue;
    const Type& type = renderer->GetType();
    MeshRenderer::Part drawn;
    if (type.Is(TypeOf<MeshRenderer>())) drawn = static_cast<MeshRenderer&>(*renderer).GetPart();
    if (type.Is(TypeOf<SkinnedMeshRenderer>()))
      drawn.mesh = static_cast<SkinnedMeshRenderer&>(*renderer).sharedMesh;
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
    Item item{};
    item.material = look.material.get();
    item.first = corners_.size() / 4;
    item.count = 1;
    item.isFlat = look.isFlat;
    corners_.resize(corners_.size() + 4);
    Add(item, gpu.programs.GetPlainQuads(), gpu);
  }
  gpu.skins.Load();
  gpu.quads.Load(corners_);
  Drawing drawing;
  const std::string_view tag = replacement ? replacement->tag : std::string_view();
  for (const Item& item : items_) DrawItem(item, replacing, tag, drawing, gpu);
}

namespace {

void SetObject(const Program& program, const Matrix& m) {
  const float rows[] = {m.x.x, m.y.x, m.z.x, m.t.x, m.x.y, m.y.y, m.z.y, m.t.y, m.x.z, m.y.z, m.z.z, m.t.z};
  glUniform4fv(program.objectRows, 3, rows);
}

// Sends the clip rectangles to the shader: for each one a matrix that maps its inside to -1 ... 1, and how
// sharply the picture fades at its edges.
void SetClips(const Program& program, std::span<const QuadBatch::Clip> clips) {
  std::array<Vector4, QuadBatch::kMaxClips * 2> rows;
  std::array<Vector2, QuadBatch::kMaxClips> sharpness;
  for (size_t i = 0; i < clips.size(); ++i) {
    const QuadBatch::Clip& clip = clips[i];
    const Matrix& m = clip.into;
    const float width = std::max(clip.halfSize.x, 1e-6f), height = std::max(clip.halfSize.y, 1e-6f);
    rows[i * 2] = Vector4{m.x.x, m.y.x, m.z.x, m.t.x - clip.center.x} * (1 / width);
    rows[i * 2 + 1] = Vector4{m.x.y, m.y.y, m.z.y, m.t.y - clip.center.y} * (1 / height);
    sharpness[i] = {width / std::max(clip.softness.x, 1e-3f), height / std::max(clip.softness.y, 1e-3f)};
  }
  const auto count = static_cast<GLsizei>(clips.size());
  glUniform4fv(program.clipRows, count * 2, &rows[0].x);
  glUniform2fv(program.clipSharpness, count, &sharpness[0].x);
}

}  // namespace

Color CameraView::GetSurroundings(const Item& item, const RenderSettings& settings) {
  const LightProbes* const probes = settings.lightProbes.Get();
  if (!probes || probes->probes.empty() || !item.renderer || !item.renderer->useLightProbes)
    return settings.ambientLight;
  return probes->At(item.renderer->GetBounds().center);
}

void CameraView::DrawItem(const Item& item, DrawnShader* replacing, std::string_view tag, Drawing& drawing,
                          GpuObjects& gpu) {
  const RenderSettings& settings = drawing.settings;
  uint32_t form = 0;
  Matrix pose;
  bool mirrored = false;
  const Texture* lightmap = nullptr;
  std::span<const QuadBatch::Clip> clips;
  if (item.batch) {
    pose = item.batch->GetSpace()->GetLocalToWorld();
    clips = std::span(item.batch->clips).first(std::min(item.batch->clips.size(), QuadBatch::kMaxClips));
    form = ProgramVariant::kClips * static_cast<uint32_t>(clips.size());
  } else if (item.mesh) {
    const bool skinned = item.mesh->hasBones && item.renderer->GetType().Is(TypeOf<SkinnedMeshRenderer>());
    if (skinned) {
      form = ProgramVariant::kSkinned;
      gpu.skins.Bind(item.skin.place);
      mirrored = item.skin.mirrored;
    } else {
      pose = item.renderer->GetTransform().GetLocalToWorld();
      mirrored = IsMirrored(pose);
    }
    const int32_t index = item.renderer->lightmapIndex;
    if (index >= 0 && index < std::ssize(settings.lightmaps) && item.mesh->hasLightmapPlaces)
      lightmap = settings.lightmaps[static_cast<size_t>(index)].color.Get();
    if (lightmap) form |= ProgramVariant::kLightmap;
  }

  if (item.thrown) form |= ProgramVariant::kProjected;
  const auto lamps = item.renderer ? lamps_.Choose(*item.renderer) : std::span<const Vector4>();

  DrawnShader& shader = replacing ? *replacing : *item.shader;
  if (item.material) form |= shader.GetFormBits(*item.material);
  for (const ShaderFile::Pass& pass : shader.file.passes) {
    if (replacing && !StandsInFor(pass, tag, item.shader->file)) continue;
    const bool fog = settings.fog && pass.fog && !item.batch && !item.isFlat;
    const Program& program = gpu.programs.Get(
        shader, pass, form | (fog ? ProgramVariant::kFog * static_cast<uint32_t>(settings.fogMode) : 0));
    drawing.Use(pass, mirrored);
    drawing.Use(program, item.material, item.batch ? item.batch->texture.Get() : nullptr, gpu);
    if (program.objectRows >= 0) SetObject(program, pose);
    if (!clips.empty()) SetClips(program, clips);
    if (program.surroundings >= 0) {
      const bool lit =
          item.renderer && light_ && light_->cullingMask.Has(item.renderer->GetSceneObject().GetLayer());
      const Color around = GetSurroundings(item, settings);
      glUniform4f(program.surroundings, around.r, around.g, around.b, lit ? 1 : 0);
    }
    if (item.thrown) glUniform4fv(program.projector, 3, &item.thrown->map.rows[0].x);
    if (program.lampCount >= 0) {
      glUniform1i(program.lampCount, static_cast<GLint>(lamps.size() / 3));
      if (!lamps.empty()) glUniform4fv(program.lamps, static_cast<GLsizei>(lamps.size()), &lamps[0].x);
    }
    if (lightmap) {
      const Vector4 place = item.renderer->lightmapScaleOffset;
      glUniform4f(program.lightmapPlace, place.x, place.y, place.z, place.w);
      glActiveTexture(GL_TEXTURE0 + Programs::kLightmapUnit);
      glBindTexture(GL_TEXTURE_2D, gpu.textures.Get(*lightmap));
    }
    if (item.mesh) {
      const GpuMesh::Part& part = item.mesh->parts[item.first];
      glBindVertexArray(item.mesh->layout);
      glDrawElements(GL_TRIANGLES, part.count, item.mesh->indexType,
                     reinterpret_cast<const void*>(part.offset));
    } else {
      gpu.quads.Draw(item.first, item.count);
    }
  }
}

void CameraView::DrawSky(const Camera& camera, Drawing& drawing, GpuObjects& gpu) {
  const auto* const own = camera.GetComponent<Skybox>();
  const Material* const material =
      own && own->IsEnabled() && own->material ? own->material.Get() : drawing.settings.skybox.Get();
  DrawnShader* const shader = material ? gpu.programs.Find(material->GetShader()) : nullptr;
  if (!shader) return;
  for (const ShaderFile::Pass& pass : shader->file.passes)
    DrawWhole(pass, ProgramVariant::kSky | shader->GetFormBits(*material), *shader, material, nullptr,
              drawing, gpu);
}

// Draws one triangle that covers the whole target.
void CameraView::DrawWhole(const ShaderFile::Pass& pass, uint32_t form, DrawnShader& shader,
                           const Material* material, const Texture* main, Drawing& drawing, GpuObjects& gpu) {
  const Program& program = gpu.programs.Get(shader, pass, form);
  drawing.Use(pass, false);
  drawing.Use(program, material, main, gpu);
  (form & ProgramVariant::kSky) ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
  glDepthMask(GL_FALSE);
  glDisable(GL_CULL_FACE);
  drawing.pass = nullptr;  // makes the next draw set the state of its pass again
  glBindVertexArray(0);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

void CameraView::Fill(const Area& area, const Texture* source, const Material* material, int32_t pass,
                      GpuObjects& gpu) {
  DrawnShader* shader = material ? gpu.programs.Find(material->GetShader()) : nullptr;
  if (!shader || pass >= std::ssize(shader->file.passes)) {
    shader = &gpu.programs.GetCopy();
    material = nullptr;
    pass = -1;
  }
  LoadBlock(MakeBlock(area), gpu);
  Drawing drawing;
  const uint32_t form = ProgramVariant::kScreen | (material ? shader->GetFormBits(*material) : 0);
  for (size_t i = 0; i < shader->file.passes.size(); ++i) {
    if (pass < 0 || static_cast<size_t>(pass) == i)
      DrawWhole(shader->file.passes[i], form, *shader, material, source, drawing, gpu);
  }
}

}  // namespace engine::draw
