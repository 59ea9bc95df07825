// How the graphics card draws: depth test, culling, blending. Remembers what is set, and changes only the
// rest.
#pragma once

#include <GLES3/gl3.h>

#include <optional>

#include "engine/scene/rendering/ShaderFile.h"

namespace engine::draw {

class PassState {
 public:
  // Call it when other code may have changed the state.
  void Forget() { *this = {}; }
  void Use(const ShaderFile::Pass& pass, bool isMirrored);
  // For pictures that cover the whole target, drawn with the blending and colours of `pass`. `isSky` draws
  // only where nothing is in front.
  void UseWhole(const ShaderFile::Pass& pass, bool isSky);
  // Lets glClear change colour and depth.
  void AllowClear();

 private:
  // Calls `set` with `wanted` if that isn't set already.
  template <class T, class Set>
  static void Change(std::optional<T>& known, T wanted, Set&& set) {
    if (known == wanted) return;
    known = wanted;
    set(wanted);
  }
  void SetDepth(bool test, bool write);
  void SetCull(ShaderFile::Cull cull);
  void SetColors(bool written);
  void SetRest(const ShaderFile::Pass& pass);

  std::optional<bool> mirrored_, depthTest_, depthWrite_, colors_, once_;
  std::optional<ShaderFile::Cull> cull_;
  std::optional<ShaderFile::Blend> blend_;
  std::optional<float> depthOffset_;
};

}  // namespace engine::draw
