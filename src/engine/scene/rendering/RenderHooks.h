// Callbacks around drawing. A component gets them by deriving from one of these classes too. The painter
// calls the enabled components of an object in their order.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class Camera;
class RenderTexture;

// For components on a camera's object.
class CameraHook {
 public:
  static void Describe(TypeBuilder<CameraHook>& type);
  virtual ~CameraHook() = default;
  virtual void OnBeforeRender() {}
  virtual void OnAfterRender() {}
};

// For components on a camera's object: changes the finished picture. With several, the target of one is the
// source of the next.
class CameraFilter {
 public:
  static void Describe(TypeBuilder<CameraFilter>& type);
  virtual ~CameraFilter() = default;
  // A null target is the screen. The target stays black when nothing is written.
  virtual void OnRenderImage(RenderTexture& source, RenderTexture* target) = 0;
  // How many times wider and higher than the target `source` is; only the first filter is asked.
  virtual int32_t GetSourceScale() const { return 1; }
};

// For components on a renderer's object: called before a camera draws the renderer.
class RenderWatcher {
 public:
  static void Describe(TypeBuilder<RenderWatcher>& type);
  virtual ~RenderWatcher() = default;
  virtual void OnWillRender(Camera& camera) = 0;
};

}  // namespace engine
