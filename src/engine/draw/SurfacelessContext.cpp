/*
 * Provides an OpenGL ES 3 context that draws into an off-screen pbuffer, without a window system.
 * The constructor picks a config, from which the surface and the context are made separately, so
 * that Resize can replace the one and Lose the other. Both leave nothing current, so MakeCurrent
 * has to be called again before drawing.
 */
#include "engine/draw/SurfacelessContext.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/base/Format.h"

namespace engine::draw {
namespace {

// If no config fits although EGL itself reported no failure, the number in the message is that of
// EGL_SUCCESS.
void CheckEgl(bool good, const char* what) {
  if (!good) throw std::runtime_error(Format("Cannot draw: {0} failed with {1}", what, eglGetError()));
}

}  // namespace

// Sides below 1 are raised to 1 here and in Resize, so size_ never holds an empty surface.
SurfacelessContext::SurfacelessContext(Vector2Int size, bool hasAlpha)
    : size_{std::max(size.x, 1), std::max(size.y, 1)} {
  display_ = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
  CheckEgl(display_ != EGL_NO_DISPLAY && eglInitialize(display_, nullptr, nullptr), "eglInitialize");
  const EGLint wanted[] = {EGL_SURFACE_TYPE,
                           EGL_PBUFFER_BIT,
                           EGL_RENDERABLE_TYPE,
                           EGL_OPENGL_ES3_BIT,
                           EGL_RED_SIZE,
                           8,
                           EGL_GREEN_SIZE,
                           8,
                           EGL_BLUE_SIZE,
                           8,
                           EGL_ALPHA_SIZE,
                           hasAlpha ? 8 : 0,
                           EGL_DEPTH_SIZE,
                           24,
                           EGL_STENCIL_SIZE,
                           8,
                           EGL_NONE};
  std::array<EGLConfig, 64> found{};
  EGLint count = 0;
  eglChooseConfig(display_, wanted, found.data(), static_cast<EGLint>(found.size()), &count);
  // EGL treats the wanted alpha size as a minimum, so asking for 0 also finds configs with alpha.
  // This search enforces the exact choice. If eglChooseConfig fails, `count` stays 0 and the check
  // below throws.
  const auto fits = std::find_if(found.begin(), found.begin() + count, [&](EGLConfig config) {
    EGLint alpha = 0;
    return eglGetConfigAttrib(display_, config, EGL_ALPHA_SIZE, &alpha) && (alpha > 0) == hasAlpha;
  });
  CheckEgl(fits != found.begin() + count, "eglChooseConfig");
  config_ = *fits;
  MakeSurface();
  MakeContext();
}

// Leaves the EGL display open, as the whole program shares it.
SurfacelessContext::~SurfacelessContext() {
  eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroyContext(display_, context_);
  eglDestroySurface(display_, surface_);
}

void SurfacelessContext::MakeSurface() {
  const EGLint sizes[] = {EGL_WIDTH, size_.x, EGL_HEIGHT, size_.y, EGL_NONE};
  surface_ = eglCreatePbufferSurface(display_, config_, sizes);
  CheckEgl(surface_ != EGL_NO_SURFACE, "eglCreatePbufferSurface");
}

void SurfacelessContext::MakeContext() {
  constexpr EGLint kVersion[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
  eglBindAPI(EGL_OPENGL_ES_API);
  context_ = eglCreateContext(display_, config_, EGL_NO_CONTEXT, kVersion);
  CheckEgl(context_ != EGL_NO_CONTEXT, "eglCreateContext");
  // Counts the contexts made: Lose raises it, Resize doesn't.
  ++generation_;
}

bool SurfacelessContext::MakeCurrent() {
  // The surface is compared too, as Resize replaces it while the context stays the same.
  if (eglGetCurrentContext() == context_ && eglGetCurrentSurface(EGL_DRAW) == surface_) return true;
  return eglMakeCurrent(display_, surface_, surface_, context_);
}

void SurfacelessContext::Resize(Vector2Int size) {
  size = {std::max(size.x, 1), std::max(size.y, 1)};
  if (size == size_) return;
  size_ = size;
  // EGL keeps a destroyed surface alive while it is current, so it is released first. The context
  // and its objects survive.
  eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroySurface(display_, surface_);
  MakeSurface();
}

// Replaces the context by a new one, which has none of the old one's objects, and keeps the
// surface.
void SurfacelessContext::Lose() {
  eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroyContext(display_, context_);
  MakeContext();
}

}  // namespace engine::draw
