/*
 * Runs the rendering of whole frames and of single cameras. `DrawFrame` goes through the active
 * cameras, while `Render` and `RenderWith` draw one on demand, even from a hook in the middle of a
 * frame. All of them end in `Draw`, which calls the camera's hooks and then draws the stage
 * straight to the output or, if there are filters, to a temporary texture that passes through
 * them. `depth_` counts nested `Draw` calls and gives each level its own view; `inFrame_` marks
 * the work of `DrawFrame`. OpenGL may be used only after `Begin` has succeeded.
 */
#include "engine/draw/Painter.h"

#include <algorithm>
#include <cmath>

#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/base/Scoped.h"
#include "engine/scene/animation/Animator.h"
#include "engine/scene/rendering/Light.h"
#include "engine/scene/rendering/RenderHooks.h"

namespace engine::draw {
namespace {

constexpr int32_t kMostScale = 4;
constexpr GLbitfield kDepthBits = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;

// The `Hook` part may lie at another address than the component itself, so the type information
// does the cast. Callers take null to mean that the component doesn't implement the hook.
template <class Hook>
Hook* AsHook(Component& component) {
  return static_cast<Hook*>(component.GetType().CastPart(&component, TypeOf<Component>(), TypeOf<Hook>()));
}

// Calls `call` with each enabled component of the object that implements the interface `Hook`. Each call may
// add and destroy components.
template <class Hook, class F>
void CallHooks(const SceneObject& object, F&& call) {
  // Goes by index and reads the size anew each round, as an iterator wouldn't survive a change of
  // the list.
  for (size_t i = 0; i < object.GetComponents().size(); ++i) {
    Component& component = *object.GetComponents()[i];
    Hook* const hook = AsHook<Hook>(component);
    if (hook && component.IsActiveAndEnabled()) Guard(component, [&] { call(*hook); });
  }
}

}  // namespace

Painter::Painter(GraphicsContext& context) : context_(context) {
  current = this;
  ++Animator::viewerCount;
}

Painter::~Painter() {
  --Animator::viewerCount;
  // A newer painter may have taken over `current`, which must then stay.
  if (current == this) current = nullptr;
  // Objects can be deleted only while their context is bound. If it was lost meanwhile, `Begin`
  // has already dropped the old ones.
  if (Begin()) gpu_.Clear();
}

bool Painter::Begin() {
  if (!context_.MakeCurrent()) return false;
  if (generation_ != context_.GetGeneration()) {
    // The old objects died with the context. Deleting them by number could hit new ones that got
    // the same numbers. Generation 0 means that there was no context yet.
    if (generation_ != 0) gpu_.Forget();
    generation_ = context_.GetGeneration();
    GLint most = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    gpu_.textures.SetMaxSize(std::min(most, context_.textureLimit));
  }
  return true;
}

// Forgets the poses of all bones, as bones may have moved since the last rendering.
void Painter::BeginStage() {
  gpu_.skins.BeginFrame();
}

bool Painter::DrawFrame() {
  if (!Begin()) return false;
  gpu_.state.Forget();
  gpu_.Sweep();
  temporaries_.Trim();
  particles_.Advance(World::Exists() ? Service<World>().GetTime().now : 0);
  seen_.clear();
  {
    // Ends with the block, so `ShowWhatWasSeen` runs outside the frame.
    const Scoped inFrame(inFrame_, true);
    BeginStage();
    // The first `BindTarget` for the screen then clears it, whichever camera that is for.
    screenIsOld_ = true;
    // A hook may destroy cameras in this list. They stay in memory until the end of the world's frame.
    for (Camera* const camera : Camera::GetActive()) {
      // Hooks of an earlier camera may have disabled this one.
      if (camera->IsActiveAndEnabled()) Draw(*camera, nullptr);
    }
    // No camera drew to the screen, so clear it here. Otherwise its undefined content would be
    // shown.
    if (screenIsOld_) BindTarget({nullptr, GetWhole(nullptr)}, false);
  }
  ShowWhatWasSeen();
  return true;
}

// Draws everything once without changing the screen. Drivers finish a shader program only when something is
// first drawn with it, in a certain vertex layout, state and target.
void Painter::Prepare() {
  // Preparing runs a whole `DrawFrame`, which must not start within a frame or while a camera is
  // drawn.
  if (inFrame_ || depth_ > 0) return;
  Prepared all{Service<World>().FindComponents<Renderer>(true), {}};
  std::vector<Light*> lights = Service<World>().FindComponents<Light>(true);
  for (const Transform* const root : GetBlanks()) {
    root->GetSceneObject().CollectBelow(all.renderers, true);
    root->GetSceneObject().CollectBelow(lights, true);
  }
  all.hasLamps =
      std::ranges::any_of(lights, [](const Light* light) { return light->type != Light::Kind::Directional; });
  std::vector<Look> looks;
  onPrepare(looks);
  for (const Look& look : looks) {
    if (look.shader) all.looks.push_back({Material::Make(look.shader), look.layer, look.isFlat});
  }
  // The list is set for just this one frame, in which `DrawStage` hands it to the view of each
  // camera it draws.
  const Scoped preparing(preparing_, std::move(all));
  DrawFrame();
}

void Painter::ShowWhatWasSeen() {
  for (Renderer* const renderer : Renderer::Get()) renderer->SetVisible(false);
  // Hooks may have destroyed or disabled a renderer after it was listed, so it is tested again.
  for (Renderer* const renderer : seen_)
    renderer->SetVisible(renderer->IsAlive() && renderer->IsActiveAndEnabled());
}

// ---- One camera

void Painter::Render(Camera& camera) {
  if (!Begin()) return;
  // A call from within a frame or another camera's drawing continues the stage that is under way,
  // whose bone poses are still in use.
  if (!inFrame_ && depth_ == 0) BeginStage();
  Draw(camera, nullptr);
}

bool Painter::RenderWith(Camera& camera, const Shader& replacement, std::string_view tag) {
  if (!Begin()) return false;
  if (!inFrame_ && depth_ == 0) BeginStage();
  const Replacement one{&replacement, tag};
  Draw(camera, &one);
  // `Draw` has restored `depth_` by now, so this index is the view that it used as `depth_ - 1`.
  return views_[depth_]->HasItems();
}

// Draws one camera and may be entered again from its own hooks. If the output has no pixels, it
// returns before any hook is called.
void Painter::Draw(Camera& camera, const Replacement* replacement) {
  const Scoped depth(depth_, depth_ + 1);
  // A camera drawn from within a filter must not inherit that filter's output, which `Copy` would
  // otherwise use.
  const Scoped<const Output*> output(output_, nullptr);
  // Views are held by pointer, so those of outer levels stay in place when the list grows.
  if (views_.size() < depth_) views_.push_back(std::make_unique<CameraView>());
  const SceneObject& object = camera.GetSceneObject();
  const auto isEmpty = [](const Area& area) { return area.width <= 0 || area.height <= 0; };
  if (isEmpty(GetOutput(camera).area)) return;
  CallHooks<CameraHook>(object, [](CameraHook& hook) { hook.OnBeforeRender(); });
  // Determined anew, as the hook may have changed the camera's target or rectangle.
  const Output wanted = GetOutput(camera);
  std::vector<Component*> filters;
  for (Component* const component : object.GetComponents()) {
    if (component->IsEnabled() && AsHook<CameraFilter>(*component)) filters.push_back(component);
  }
  // Filters may be disabled later, so Prepare draws both with and without them.
  if (filters.empty() || IsPreparing()) DrawStage(camera, wanted, replacement);
  if (!filters.empty()) DrawFiltered(camera, wanted, filters, replacement);
}

void Painter::DrawStage(Camera& camera, const Output& output, const Replacement* replacement) {
  CameraView& view = *views_[depth_ - 1];
  for (Renderer* const renderer : view.Find(camera, particles_)) {
    // The hook of a renderer earlier in the list may have disabled this one.
    if (!renderer->IsActiveAndEnabled()) continue;
    // Only what `DrawFrame` draws counts as visible; cameras rendered outside it don't.
    if (inFrame_) seen_.push_back(renderer);
    CallHooks<RenderWatcher>(renderer->GetSceneObject(),
                             [&](RenderWatcher& watcher) { watcher.OnWillRender(camera); });
  }
  // No hooks run from here on until everything is drawn.
  const Area& area = output.area;
  const auto flags = camera.settings.clearFlags;
  // The multisampled buffer lacks the texture's old content, so only a camera that clears the target can use
  // it.
  const bool samples = output.target && output.target->antiAliasing > 1 && camera.settings.allowMSAA &&
                       (flags == Camera::ClearFlags::Skybox || flags == Camera::ClearFlags::SolidColor);
  BindTarget(output, !samples);
  if (samples) gpu_.textures.BindSamples(*output.target);
  // The scissor rectangle from `BindTarget` limits this to the camera's area, so other cameras'
  // parts of the target remain.
  Clear(camera);
  view.Draw(camera, particles_, area, replacement, gpu_);
  if (IsPreparing()) {
    // An empty scissor rectangle discards all pixels, while the draws still make the driver finish
    // its programs.
    glScissor(0, 0, 0, 0);
    view.Prepare(preparing_, camera, replacement, gpu_);
    glScissor(area.x, area.y, area.width, area.height);
  }
  // Comes before the hooks, so that they find the finished picture in the target.
  if (samples) gpu_.textures.Resolve(*output.target, area.x, area.y, area.width, area.height);
  CallHooks<CameraHook>(camera.GetSceneObject(), [](CameraHook& hook) { hook.OnAfterRender(); });
}

// Draws the stage into a temporary texture, then lets each filter read `source` and write `next`.
// Each `source` is given back as soon as it was read, and the last filter writes to the camera's
// real output.
void Painter::DrawFiltered(Camera& camera, const Output& output, std::span<Component* const> filters,
                           const Replacement* replacement) {
  const TargetFormat format{output.area.width, output.area.height, 24};
  // Only the first filter's wish counts, as it alone reads the stage. The textures between filters
  // have the size of the output.
  const int32_t scale = GetSourceScale(output.area, AsHook<CameraFilter>(*filters[0])->GetSourceScale());
  TargetFormat first{format.width * scale, format.height * scale, format.depthBits};
  if (output.target) first.antiAliasing = output.target->antiAliasing;
  RenderTexture* source = &TakeTemporary(first);
  const auto flags = camera.settings.clearFlags;
  // Such a camera draws over what the target already shows, so that has to be brought into the
  // temporary texture first.
  if (flags == Camera::ClearFlags::Depth || flags == Camera::ClearFlags::Nothing) {
    // The copy from the target keeps its size. For an output of 400 x 300 at scale 2 it goes to a
    // texture of 400 x 300, which `Copy` then enlarges to 800 x 600.
    RenderTexture& before = scale == 1 ? *source : TakeTemporary(format);
    const Area& area = output.area;
    BindTarget(output, false);  // clears the screen at its first use
    gpu_.textures.CopyFrom(output.target, area.x, area.y, area.width, area.height, before);
    if (scale != 1) {
      Copy(&before, source);
      ReleaseTemporary(before);
    }
  }
  const Output stage{source, GetWhole(source)};
  if (flags == Camera::ClearFlags::Nothing) {
    // The temporary texture's depth is undefined, and would hide what the camera draws.
    BindTarget(stage, true);
    // Leaves out the colour, which was just copied.
    ClearTo({}, kDepthBits);
  }
  DrawStage(camera, stage, replacement);
  gpu_.textures.DropDepth(*source);
  for (size_t i = 0; i < filters.size(); ++i) {
    const bool isLast = i + 1 == filters.size();
    const Output next = isLast ? output : Output{&TakeTemporary(format), {0, 0, format.width, format.height}};
    BindTarget(next, false);
    // A filter that draws nothing, or only in places, then leaves black instead of undefined
    // pixels.
    ClearTo({0, 0, 0, 1}, GL_COLOR_BUFFER_BIT);
    // Tells `Copy`, which filters may call, where in the target this camera's picture belongs.
    const Scoped<const Output*> where(output_, &next);
    // A filter may have been disabled since the list was made. The picture must still move on to
    // the next one.
    if (filters[i]->IsActiveAndEnabled()) {
      Guard(*filters[i], [&] { AsHook<CameraFilter>(*filters[i])->OnRenderImage(*source, next.target); });
    } else {
      Copy(source, next.target);
    }
    ReleaseTemporary(*source);
    // After the last filter this is the camera's own target, which isn't released, as the loop
    // ends.
    source = next.target;
  }
}

// Lowers the wanted scale until the texture is allowed. For 1000 x 500 pixels, a wish of 6 and a
// largest size of 2048, it starts at 4 and gets to 2 at most, as 3000 is too wide. Scale 1 is
// returned untested.
int32_t Painter::GetSourceScale(const Area& area, int32_t wanted) const {
  int32_t scale = std::clamp(wanted, 1, kMostScale);
  while (scale > 1 && (std::max(area.width, area.height) * scale > gpu_.textures.GetMaxSize() ||
                       !Temporaries::Allows(area.width * scale, area.height * scale)))
    --scale;
  return scale;
}

void Painter::ClearTo(Color color, GLbitfield what) {
  // `glClear` obeys the write masks, which an earlier pass may have closed.
  gpu_.state.AllowClear();
  glClearColor(color.r, color.g, color.b, color.a);
  glClear(what);
}

void Painter::Clear(const Camera& camera) {
  using Flags = Camera::ClearFlags;
  const Flags flags = camera.settings.clearFlags;
  if (flags == Flags::Nothing) return;
  // With a skybox the colour is cleared too, which shows where no sky can be drawn.
  ClearTo(camera.settings.backgroundColor,
          flags == Flags::Depth ? kDepthBits : kDepthBits | GL_COLOR_BUFFER_BIT);
}

// ---- Targets

Area Painter::GetWhole(const RenderTexture* target) const {
  if (target) return {0, 0, target->width, target->height};
  const Vector2Int size = context_.GetSize();
  return {0, 0, size.x, size.y};
}

Painter::Output Painter::GetOutput(const Camera& camera) const {
  RenderTexture* const target = camera.settings.targetTexture.Get();
  const Area whole = GetWhole(target);
  const Rect part = camera.settings.rect;
  const auto pixel = [](float share, int32_t size) {
    return static_cast<int32_t>(std::lround(Clamp01(share) * static_cast<float>(size)));
  };
  // Rounds the edges, not the size, so that neighbouring cameras meet exactly. Two halves of 101
  // pixels get 0 to 51 and 51 to 101; rounding each width would give 51 twice, one too many.
  const int32_t left = pixel(part.x, whole.width), bottom = pixel(part.y, whole.height);
  return {target,
          {left, bottom, pixel(part.x + part.width, whole.width) - left,
           pixel(part.y + part.height, whole.height) - bottom}};
}

void Painter::BindTarget(const Output& output, bool depth) {
  if (output.target) {
    gpu_.textures.BindTarget(*output.target, depth);
  } else {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    if (std::exchange(screenIsOld_, false)) {
      // The clearing must reach the whole screen, not just the area of the camera that comes
      // first.
      glDisable(GL_SCISSOR_TEST);
      ClearTo({0, 0, 0, 1}, kDepthBits | GL_COLOR_BUFFER_BIT);
    }
  }
  const Area& area = output.area;
  glEnable(GL_SCISSOR_TEST);
  glScissor(area.x, area.y, area.width, area.height);
  glViewport(area.x, area.y, area.width, area.height);
}

void Painter::Copy(Texture* source, RenderTexture* target, Material* material, int32_t pass) {
  if (!Begin()) return;
  // A filter that writes to its given output covers only the camera's area; other targets are
  // covered whole. Null stands for the screen.
  const Output output = output_ && output_->target == target ? *output_ : Output{target, GetWhole(target)};
  BindTarget(output, false);
  // Copy without a shader where possible, which costs half as much.
  const auto* const drawn = dynamic_cast<const RenderTexture*>(source);
  if (drawn && !material &&
      gpu_.textures.CopyToTarget(*drawn, output.area.x, output.area.y, output.area.width, output.area.height))
    return;
  ItemPainter::Fill(output.area, source, material, pass, gpu_);
}

bool Painter::Supports(const Shader& shader) {
  // Without a context the shader can't be tested. Return true, as callers that get false don't ask again.
  if (!Begin()) return true;
  DrawnShader* const drawn = gpu_.programs.Find(&shader);
  // A single pass with a plain program makes the whole shader count as unsupported, and so does a
  // shader that isn't found.
  return drawn && std::ranges::none_of(drawn->file.passes, [&](const ShaderFile::Pass& pass) {
           return gpu_.programs.Get(*drawn, pass, ProgramVariant::kScreen).isPlain;
         });
}

// ---- Pictures

std::string Painter::MakeJpeg(RenderTexture& source, Rect part) {
  if (!Begin()) return {};
  if (source.hdr) {
    // Half floats can't be read back, so copy them to bytes first.
    RenderTexture& bytes = TakeTemporary({source.width, source.height});
    Copy(&source, &bytes);
    std::string file = MakeJpeg(bytes, part);
    ReleaseTemporary(bytes);
    return file;
  }
  // The picture keeps the size of the source even if `part` is smaller. The part then goes to its
  // first rows and columns, and the rest stays zero.
  PixelImage picture{source.width, source.height, {}};
  picture.rgba.resize(static_cast<size_t>(source.width) * static_cast<size_t>(source.height) * 4);
  const auto pixel = [](float at, int32_t size) {
    return static_cast<int32_t>(std::lround(std::clamp(at, 0.0f, static_cast<float>(size))));
  };
  // `part` is in pixels. Both corners are limited to the source, so what is read fits into the
  // buffer.
  const int32_t left = pixel(part.x, source.width), bottom = pixel(part.y, source.height);
  const int32_t width = pixel(part.x + part.width, source.width) - left;
  const int32_t height = pixel(part.y + part.height, source.height) - bottom;
  gpu_.textures.BindTarget(source, false);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  // Rows of a narrower part are thus spaced by the full width; packed tightly, they would run into
  // each other.
  glPixelStorei(GL_PACK_ROW_LENGTH, source.width);
  if (width > 0 && height > 0)
    glReadPixels(left, bottom, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.rgba.data());
  // `ReadScreen` relies on tightly packed rows, so the setting must not remain.
  glPixelStorei(GL_PACK_ROW_LENGTH, 0);
  return WriteJpeg(picture);
}

// Call it before `Present`, which leaves the screen undefined. Returns an empty picture if the
// context can't be bound.
PixelImage Painter::ReadScreen() {
  if (!Begin()) return {};
  const Area whole = GetWhole(nullptr);
  PixelImage picture{whole.width, whole.height, {}};
  picture.rgba.resize(static_cast<size_t>(whole.width) * static_cast<size_t>(whole.height) * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, whole.width, whole.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.rgba.data());
  // Make all pixels opaque, as the screen's own alpha has no meaning.
  for (size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
  return picture;
}

void Painter::SavePicture(const std::filesystem::path& path) {
  WriteFile(path, WritePng(ReadScreen()));
}

}  // namespace engine::draw
