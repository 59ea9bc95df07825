/*
 * Turns draw items into OpenGL calls. `LoadView` gathers the lights and fills the uniform block of
 * a camera; `Draw` and `DrawLamplit` then walk the items in the given order. For each pass of an
 * item's shader, `DrawOne` picks a program by the form bits, sets the state, sends the object's
 * own values and draws. A `Drawing` lives for one such walk and remembers what is bound, so that
 * similar neighbours skip repeated calls. The sky and whole pictures share `DrawWhole`, which
 * needs no vertex data.
 */
#include "engine/draw/ItemPainter.h"

#include <algorithm>
#include <optional>

#include "engine/SceneObject.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/Light.h"
#include "engine/scene/rendering/Skybox.h"

namespace engine::draw {
namespace {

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
    // Of two equally bright lights the one with the lower ID wins, so the choice doesn't depend on
    // the order of the list.
    if (!best || light->intensity > best->intensity ||
        (light->intensity == best->intensity && light->GetInstanceID() < best->GetInstanceID()))
      best = light;
  }
  return best;
}

// Prepares the fog so that little is left to compute for each pixel. The first two values give
// linear visibility as depth * x + y: fog from 10 to 60 gives -0.02 and 1.2, thus 1 at depth 10
// and 0 at 60. The other two serve exponential fog by density and by its square; the factor
// log2(e) allows powers of 2 instead of e.
Vector4 FogRange(const RenderSettings& settings) {
  const float length = settings.fogEndDistance - settings.fogStartDistance;
  // With equal start and end the slope would be infinite. This steep one makes the fog a sudden
  // step at that distance.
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
  // The remainders are taken in double, before the cast, so that fractions survive a long run:
  // 3725.25 seconds give 125.25 and 0.25.
  block.clock = {static_cast<float>(std::fmod(now, 3600)), static_cast<float>(std::fmod(now, 1)),
                 static_cast<float>(inScene), 0};
  // The size is sent inverted, so 800 x 400 pixels give 0.00125 and 0.0025. An empty area counts
  // as one pixel, which avoids a division by zero.
  block.screenArea = {static_cast<float>(area.x), static_cast<float>(area.y),
                      1 / static_cast<float>(std::max(area.width, 1)),
                      1 / static_cast<float>(std::max(area.height, 1))};
  return block;
}

// One buffer serves all views. It is made at first use and stays bound at point 0, so whatever is
// drawn next reads the block that was loaded last.
void LoadBlock(const ViewBlock& block, GpuObjects& gpu) {
  if (gpu.view == 0) glGenBuffers(1, &gpu.view);
  glBindBuffer(GL_UNIFORM_BUFFER, gpu.view);
  // Gives the buffer new storage each time, so the driver needn't wait for earlier draws that
  // still read the old content.
  glBufferData(GL_UNIFORM_BUFFER, sizeof(block), &block, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, gpu.view);
}

// Sends the matrix by rows and leaves out the fourth, which would be 0, 0, 0, 1. An object at (5,
// 6, 7) without rotation or scale has the first row 1, 0, 0, 5.
void SetObject(Program& program, const Matrix& m) {
  const float rows[] = {m.x.x, m.y.x, m.z.x, m.t.x, m.x.y, m.y.y, m.z.y, m.t.y, m.x.z, m.y.z, m.z.z, m.t.z};
  program.objectRows.Send(4, rows);
}

// Sends the clip rectangles to the shader: for each one a matrix that maps its inside to -1 ... 1, and how
// sharply the picture fades at its edges.
void SetClips(Program& program, std::span<const QuadBatch::Clip> clips) {
  // There is room for `kMaxClips` clips; `DrawOne` shortens the list to that before it calls.
  std::array<Vector4, QuadBatch::kMaxClips * 2> rows;
  std::array<Vector2, QuadBatch::kMaxClips> sharpness;
  for (size_t i = 0; i < clips.size(); ++i) {
    const QuadBatch::Clip& clip = clips[i];
    const Matrix& m = clip.into;
    // A rectangle without width or height must not lead to a division by zero.
    const float width = std::max(clip.halfSize.x, 1e-6f), height = std::max(clip.halfSize.y, 1e-6f);
    // With centre 100 and half width 50, a point at 125 becomes 0.5 and one at 150 becomes 1, the
    // edge.
    rows[i * 2] = Vector4{m.x.x, m.y.x, m.z.x, m.t.x - clip.center.x} * (1 / width);
    rows[i * 2 + 1] = Vector4{m.x.y, m.y.y, m.z.y, m.t.y - clip.center.y} * (1 / height);
    // Half width 50 with softness 10 gives 5. Softness 0 gives 50000, which is in effect a hard
    // edge.
    sharpness[i] = {width / std::max(clip.softness.x, 1e-3f), height / std::max(clip.softness.y, 1e-3f)};
  }
  program.clipRows.Send(4, {&rows[0].x, clips.size() * 8});
  program.clipSharpness.Send(2, {&sharpness[0].x, clips.size() * 2});
}

// Returns one colour for the whole object, taken from the light probes at the centre of its
// bounds. Without probes, without a renderer or if the renderer doesn't want them, it is the
// scene's ambient light.
Color GetSurroundings(const DrawItem& item, const RenderSettings& settings) {
  const LightProbes* const probes = settings.lightProbes.Get();
  if (!probes || probes->probes.empty() || !item.renderer || !item.renderer->useLightProbes)
    return settings.ambientLight;
  return probes->At(item.renderer->GetBounds().center);
}

}  // namespace

// Holds what the last draw left bound. This is right only while nothing else changes those
// bindings, so each walk starts with a new one, whose empty members force the first calls.
struct ItemPainter::Drawing {
  Program* program = nullptr;
  const Material* material = nullptr;
  const Texture* texture = nullptr;
  // Empty until the first draw. 0 can't stand for that, as `DrawWhole` uses layout 0.
  std::optional<GLuint> layout;
  bool isLamplit = false;  // uses the programs for lamps even without any
  const RenderSettings& settings = Service<RenderSettings>();

  void Use(Program& wanted, const Material* wantedMaterial, const Texture* main, GpuObjects& gpu) {
    if (program != &wanted) glUseProgram(wanted.id);
    // Uniform values belong to a program, so a new program needs the material again even if that
    // stays the same. `glUseProgram` must come first, as uniforms go to the program in use.
    if (program != &wanted || material != wantedMaterial || texture != main)
      Programs::SetMaterial(wanted, wantedMaterial, settings.globals, main, gpu.textures);
    program = &wanted;
    material = wantedMaterial;
    texture = main;
  }

  // Sets where the vertices come from.
  void UseLayout(GLuint wanted) {
    if (layout != wanted) glBindVertexArray(wanted);
    layout = wanted;
  }
};

// The third row of the world-to-camera matrix gives a point's depth. The inverse holds the
// camera's position and axes in the world.
Viewpoint Viewpoint::Of(const Camera& camera) {
  const Matrix toCamera = camera.GetWorldToCamera();
  const Matrix fromCamera = toCamera.Inverse();
  return {camera.GetProjection() * Matrix4::Of(toCamera),
          {toCamera.x.z, toCamera.y.z, toCamera.z.z, toCamera.t.z},
          fromCamera.t,
          fromCamera.x,
          fromCamera.y};
}

// Without a tag, each pass draws all objects. With one, the pass must carry the same tag and list
// the value that the object's own shader has for it; a shader without a value counts as "Opaque".
bool StandIn::Draws(const ShaderFile::Pass& pass, const ShaderFile& own) const {
  if (tag.empty()) return true;
  const std::string_view value = own.GetTag(tag);
  return pass.tag == tag &&
         std::ranges::find(pass.values, value.empty() ? "Opaque" : value) != pass.values.end();
}

void ItemPainter::LoadView(const Camera& camera, const Viewpoint& from, const Area& area, GpuObjects& gpu) {
  const RenderSettings& settings = Service<RenderSettings>();
  light_ = FindMainLight();
  // On other rendering paths the list stays empty, so `Choose` finds no lamps for any object.
  lamps_.Collect(camera.settings.renderingPath == Camera::RenderingPath::Forward);

  ViewBlock block = MakeBlock(area);
  block.viewProjection = from.toScreen.Transposed();
  block.screenToWorld = from.toScreen.Inverse().Transposed();
  block.cameraPosition = ToVector(from.eye, 1);
  block.viewDepth = from.depthRow;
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

void ItemPainter::Draw(std::span<const DrawItem> items, const StandIn& standIn, const Camera* sky,
                       GpuObjects& gpu) {
  Drawing drawing;
  for (const DrawItem& item : items) {
    // Relies on items sorted by queue: the sky goes before the first one that isn't opaque. The
    // exchange sets `sky` to null, so it is drawn once.
    if (sky && item.queue > kLastOpaqueQueue) DrawSky(*std::exchange(sky, nullptr), drawing, gpu);
    DrawOne(item, standIn, drawing, gpu);
  }
  // Reached with a sky if all items were opaque or there were none.
  if (sky) DrawSky(*sky, drawing, gpu);
}

void ItemPainter::DrawLamplit(std::span<const DrawItem> items, const StandIn& standIn, GpuObjects& gpu) {
  Drawing drawing;
  drawing.isLamplit = true;
  for (const DrawItem& item : items) DrawOne(item, standIn, drawing, gpu);
}

// Draws one item with each pass that applies. What is the same for all passes, such as pose, form
// bits, lightmap and lamps, is settled before the loop.
void ItemPainter::DrawOne(const DrawItem& item, const StandIn& standIn, Drawing& drawing, GpuObjects& gpu) {
  const RenderSettings& settings = drawing.settings;
  uint32_t form = 0;
  Matrix pose;
  bool mirrored = false;
  const Texture* lightmap = nullptr;
  std::span<const QuadBatch::Clip> clips;
  if (item.batch) {
    pose = item.batch->GetSpace()->GetLocalToWorld();
    clips = std::span(item.batch->clips).first(std::min(item.batch->clips.size(), QuadBatch::kMaxClips));
    // The number of clips is part of the form, so two clips add 2 * `kClips` and get a program of
    // their own.
    form = ProgramVariant::kClips * static_cast<uint32_t>(clips.size());
  } else if (item.mesh) {
    // A skinned renderer whose mesh has no bones is drawn like a rigid object, by its transform.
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
    // An index outside the list means no lightmap, as does a mesh without coordinates for it.
    if (index >= 0 && index < std::ssize(settings.lightmaps) && item.mesh->hasLightmapPlaces)
      lightmap = settings.lightmaps[static_cast<size_t>(index)].color.Get();
    if (lightmap) form |= ProgramVariant::kLightmap;
  }

  if (item.thrown) form |= ProgramVariant::kProjected;
  // The span points into `lamps_` and lasts until the next `Choose`, thus through all passes of
  // this item.
  const auto lamps = item.renderer ? lamps_.Choose(*item.renderer) : std::span<const Vector4>();

  DrawnShader& shader = standIn.shader ? *standIn.shader : *item.shader;
  if (item.material) form |= shader.GetFormBits(*item.material);
  if (shader.isLit && (!lamps.empty() || drawing.isLamplit)) form |= ProgramVariant::kLamps;
  for (const ShaderFile::Pass& pass : shader.file.passes) {
    if (standIn.shader && !standIn.Draws(pass, item.shader->file)) continue;
    const bool fog = settings.fog && pass.fog && !item.batch && !item.isFlat;
    Program& program = gpu.programs.Get(
        shader, pass, form | (fog ? ProgramVariant::kFog * static_cast<uint32_t>(settings.fogMode) : 0));
    // Mirroring reverses the winding of triangles and so swaps front and back. Two reversals
    // cancel out: a mirrored object under `invertCulling` is culled as usual.
    gpu.state.Use(pass, settings.invertCulling != mirrored);
    drawing.Use(program, item.material, item.batch ? item.batch->texture.Get() : nullptr, gpu);
    if (program.objectRows) SetObject(program, pose);
    if (!clips.empty()) SetClips(program, clips);
    if (program.surroundings) {
      // The last component tells the shader whether the main light shines on the object's layer.
      const bool lit =
          item.renderer && light_ && light_->cullingMask.Has(item.renderer->GetSceneObject().GetLayer());
      const Color around = GetSurroundings(item, settings);
      program.surroundings.Send(Vector4{around.r, around.g, around.b, lit ? 1.0f : 0.0f});
    }
    if (item.thrown) program.projector.Send(4, {&item.thrown->map.rows[0].x, 12});
    // A lamp takes three vectors, so six mean two lamps. The count is sent even if it is 0, as the
    // program would otherwise keep that of an earlier item.
    program.lampCount.SendCount(lamps.size() / 3);
    if (!lamps.empty()) program.lamps.Send(4, {&lamps[0].x, lamps.size() * 4});
    if (lightmap) {
      program.lightmapPlace.Send(item.renderer->lightmapScaleOffset);
      glActiveTexture(GL_TEXTURE0 + Programs::kLightmapUnit);
      glBindTexture(GL_TEXTURE_2D, gpu.textures.Get(*lightmap));
    }
    if (item.mesh) {
      // For a mesh `first` is the index of a part; for quads, below, it is where they start in the
      // stream.
      const GpuMesh::Part& part = item.mesh->parts[item.first];
      drawing.UseLayout(item.mesh->layout);
      // The layout includes the index buffer, so it must be bound before. The last argument is
      // then an offset into that buffer, not an address.
      glDrawElements(GL_TRIANGLES, part.count, item.mesh->indexType,
                     reinterpret_cast<const void*>(part.offset));
    } else {
      drawing.UseLayout(gpu.quads.GetLayout());
      QuadStream::Draw(item.first, item.count);
    }
  }
}

// An enabled `Skybox` with a material on the camera takes precedence over the sky of the settings.
// If neither gives a usable shader, the target keeps what it was cleared to.
void ItemPainter::DrawSky(const Camera& camera, Drawing& drawing, GpuObjects& gpu) {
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
void ItemPainter::DrawWhole(const ShaderFile::Pass& pass, uint32_t form, DrawnShader& shader,
                            const Material* material, const Texture* main, Drawing& drawing,
                            GpuObjects& gpu) {
  gpu.state.UseWhole(pass, (form & ProgramVariant::kSky) != 0);
  drawing.Use(gpu.programs.GetForWhole(shader, pass, form, material, drawing.settings.globals, main),
              material, main, gpu);
  // Layout 0 brings no vertices, so the shader has to make the three corners from the vertex
  // number. A single triangle also avoids the diagonal of a quad, along which pixels are shaded
  // twice.
  drawing.UseLayout(0);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

void ItemPainter::Fill(const Area& area, const Texture* source, const Material* material, int32_t pass,
                       GpuObjects& gpu) {
  DrawnShader* shader = material ? gpu.programs.Find(material->GetShader()) : nullptr;
  // Falls back to a plain copy, also if the pass doesn't exist: pass 2 of a shader with two passes
  // copies the picture.
  if (!shader || pass >= std::ssize(shader->file.passes)) {
    shader = &gpu.programs.GetCopy();
    material = nullptr;
    pass = -1;
  }
  // Replaces the block of `LoadView`, so a view must be loaded again before further items are
  // drawn.
  LoadBlock(MakeBlock(area), gpu);
  Drawing drawing;
  const uint32_t form = ProgramVariant::kScreen | (material ? shader->GetFormBits(*material) : 0);
  for (size_t i = 0; i < shader->file.passes.size(); ++i) {
    if (pass < 0 || static_cast<size_t>(pass) == i)
      DrawWhole(shader->file.passes[i], form, *shader, material, source, drawing, gpu);
  }
}

}  // namespace engine::draw
