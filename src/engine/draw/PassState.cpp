/*
 * Sets OpenGL's drawing state, and sends a value only when it differs from the remembered one.
 * After Forget nothing is remembered, so the next call sends all that it needs. Use and UseWhole
 * choose depth and culling themselves and share SetRest.
 */
#include "engine/draw/PassState.h"

namespace engine::draw {
namespace {

using F = ShaderFile;

void Enable(GLenum what, bool on) {
  on ? glEnable(what) : glDisable(what);
}

// The second pair of factors is for alpha: drawing never makes the target more transparent.
void SetBlend(F::Blend blend) {
  Enable(GL_BLEND, blend != F::Blend::None);
  switch (blend) {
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

}  // namespace

void PassState::SetDepth(bool test, bool write) {
  Change(depthTest_, test, [](bool on) { Enable(GL_DEPTH_TEST, on); });
  Change(depthWrite_, write, [](bool on) { glDepthMask(on); });
}

void PassState::SetCull(F::Cull cull) {
  Change(cull_, cull, [](F::Cull wanted) {
    Enable(GL_CULL_FACE, wanted != F::Cull::None);
    glCullFace(wanted == F::Cull::Front ? GL_FRONT : GL_BACK);
  });
}

void PassState::SetColors(bool written) {
  Change(colors_, written, [](bool on) { glColorMask(on, on, on, on); });
}

void PassState::SetRest(const F::Pass& pass) {
  SetColors(pass.color);
  // The stencil test passes where the count is 0, and drawing raises it to 1, so overlapping
  // triangles colour a pixel once. The stencil has to hold 0 beforehand.
  Change(once_, pass.once, [](bool once) {
    Enable(GL_STENCIL_TEST, once);
    glStencilFunc(GL_EQUAL, 0, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
  });
  Change(depthOffset_, pass.depthOffset, [](float offset) {
    Enable(GL_POLYGON_OFFSET_FILL, offset != 0);
    glPolygonOffset(offset, offset);
  });
  Change(blend_, pass.blend, &SetBlend);
}

void PassState::Use(const F::Pass& pass, bool isMirrored) {
  // A mirrored pose turns the winding of triangles round, so the front face changes with it.
  Change(mirrored_, isMirrored, [](bool mirrored) { glFrontFace(mirrored ? GL_CCW : GL_CW); });
  SetDepth(pass.depth != F::Depth::None, pass.depth == F::Depth::Write);
  SetCull(pass.cull);
  SetRest(pass);
}

void PassState::UseWhole(const F::Pass& pass, bool isSky) {
  SetDepth(isSky, false);
  SetCull(F::Cull::None);
  SetRest(pass);
}

// glClear obeys the colour and depth masks, so a pass that left one off would block it. The depth
// test doesn't matter to glClear.
void PassState::AllowClear() {
  SetColors(true);
  Change(depthWrite_, true, [](bool on) { glDepthMask(on); });
}

}  // namespace engine::draw
