// What components hear of being drawn. They derive from these beside Component; the painter calls those that
// are enabled, in the order of their object.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class Camera;
class RenderTexture;

// On the object of a camera.
class CameraHook {
 public:
  static void Describe(TypeBuilder<CameraHook>& type);
  virtual ~CameraHook() = default;
  virtual void OnBeforeRender() {}
  virtual void OnAfterRender() {}
};

// On the object of a camera: works on the finished picture. With several, the target of one is the source of
// the next.
class CameraFilter {
 public:
  static void Describe(TypeBuilder<CameraFilter>& type);
  virtual ~CameraFilter() = default;
  // A null target is the screen. Whoever writes nothing leaves it black.
  virtual void OnRenderImage(RenderTexture& source, RenderTexture* target) = 0;
  // How many times wider and higher than the target the first filter wants the picture that it gets.
  virtual int32_t GetSourceScale() const { return 1; }
};

// On the object of a renderer that a camera is about to draw.
class RenderWatcher {
 public:
  static void Describe(TypeBuilder<RenderWatcher>& type);
  virtual ~RenderWatcher() = default;
  virtual void OnWillRender(Camera& camera) = 0;
};

}  // namespace engine
