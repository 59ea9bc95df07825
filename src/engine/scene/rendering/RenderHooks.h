// Callbacks around drawing. A component gets them if it also derives from one of these classes. The painter
// calls the enabled components of an object in their order.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class Camera;
class RenderTexture;

// For components on a camera's object: called before and after the camera draws.
class CameraHook {
 public:
  static void Describe(TypeBuilder<CameraHook>& type);
  virtual ~CameraHook() = default;
  virtual void OnBeforeRender() {}
  virtual void OnAfterRender() {}
};

// For components on a camera's object: changes the camera's finished picture. If there are several, each one
// gets the result of the one before.
class CameraFilter {
 public:
  static void Describe(TypeBuilder<CameraFilter>& type);
  virtual ~CameraFilter() = default;
  // Draws the changed picture `source` into `target`; a null target is the screen. A target that isn't drawn
  // to stays black.
  virtual void OnRenderImage(RenderTexture& source, RenderTexture* target) = 0;
  // Returns how many times wider and higher than the target the camera should draw `source`. Only the first
  // filter of a camera is asked.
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
