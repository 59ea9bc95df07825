// A context without a display: pictures drawn in it can only be read back. Works wherever EGL does, even
// without a graphics card.
#pragma once

#include "engine/draw/GraphicsContext.h"

namespace engine::draw {

class SurfacelessContext final : public GraphicsContext {
 public:
  // `hasAlpha` is false for a screen without alpha, like that of most phones. Throws when the machine can't
  // draw.
  explicit SurfacelessContext(Vector2Int size, bool hasAlpha = true);
  ~SurfacelessContext() override;
  SurfacelessContext(const SurfacelessContext&) = delete;
  SurfacelessContext& operator=(const SurfacelessContext&) = delete;

  bool MakeCurrent() override;
  void Present() override {}
  Vector2Int GetSize() const override { return size_; }
  uint32_t GetGeneration() const override { return generation_; }

  void Resize(Vector2Int size);
  // Loses the context, as on a phone when another program needs its graphics memory.
  void Lose();

 private:
  void MakeSurface();
  void MakeContext();

  Vector2Int size_;
  uint32_t generation_ = 0;
  void* display_ = nullptr;
  void* config_ = nullptr;
  void* context_ = nullptr;
  void* surface_ = nullptr;
};

}  // namespace engine::draw
