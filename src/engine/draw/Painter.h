// Draws the loaded scenes, once a frame:
//
//   painter.DrawFrame();
//   context.Present();
//
// While it lives it is Graphics::current.
#pragma once

#include <filesystem>
#include <memory>

#include "engine/draw/CameraView.h"
#include "engine/draw/GraphicsContext.h"
#include "engine/draw/PixelImage.h"
#include "engine/draw/Temporaries.h"
#include "engine/scene/rendering/Graphics.h"

namespace engine::draw {

class Painter final : public Graphics {
 public:
  // `context` must outlive the painter.
  explicit Painter(GraphicsContext& context);
  ~Painter() override;
  Painter(const Painter&) = delete;
  Painter& operator=(const Painter&) = delete;

  // Draws all enabled cameras in their order. Returns false when there was nothing to draw on, as with a
  // hidden window.
  bool DrawFrame();
  // Reads the screen, between DrawFrame and Present.
  PixelImage ReadScreen();
  void SavePicture(const std::filesystem::path& path);

  void Prepare() override;
  bool IsPreparing() const override { return !preparing_.renderers.empty(); }
  RenderTexture& TakeTemporary(const TargetFormat& format) override { return temporaries_.Take(format); }
  void ReleaseTemporary(RenderTexture& texture) override { temporaries_.Release(texture); }
  void Copy(Texture* source, RenderTexture* target, Material* material = nullptr, int32_t pass = -1) override;
  void Render(Camera& camera) override;
  bool RenderWith(Camera& camera, const Shader& replacement, std::string_view tag) override;
  std::string MakeJpeg(RenderTexture& source, Rect part) override;
  bool SupportsImageEffects() const override { return true; }
  bool Supports(const Shader& shader) override;

  // Number of textures and meshes that have a copy on the graphics card.
  size_t CountCopies() const { return gpu_.textures.Size() + gpu_.meshes.Size(); }

 private:
  // Binds the context and notices when everything in it was lost.
  bool Begin();
  void BeginStage();
  void Draw(Camera& camera, const Replacement* replacement);
  struct Output {
    RenderTexture* target;  // null is the screen
    Area area;
  };
  void DrawStage(Camera& camera, const Output& output, const Replacement* replacement);
  void DrawFiltered(Camera& camera, const Output& output, std::span<Component* const> filters,
                    const Replacement* replacement);
  void Clear(const Camera& camera);
  void ClearTo(Color color, GLbitfield what);
  Area GetWhole(const RenderTexture* target) const;
  Output GetOutput(const Camera& camera) const;
  void BindTarget(const Output& output, bool depth);
  // Returns how many times larger than the screen a filtered camera draws: `wanted`, or less if the texture
  // would be too large.
  int32_t GetSourceScale(const Area& area, int32_t wanted) const;
  void ShowWhatWasSeen();

  GraphicsContext& context_;
  uint32_t generation_ = 0;
  GpuObjects gpu_;
  Temporaries temporaries_;
  Particles particles_;
  // One view for each camera that is being drawn: hooks may draw another camera during that time.
  std::vector<std::unique_ptr<CameraView>> views_;
  size_t depth_ = 0;
  std::vector<Renderer*> seen_;
  Prepared preparing_;  // what Prepare is making ready; empty outside Prepare
  bool inFrame_ = false;
  // The screen still shows the last frame. BindTarget clears it at its first use in a frame, as phones'
  // graphics chips take long to change to another target and back.
  bool screenIsOld_ = false;
  const Output* output_ = nullptr;  // where the running CameraFilter draws; null when none runs
};

}  // namespace engine::draw
