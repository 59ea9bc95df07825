// All that the painter keeps on the graphics card.
#pragma once

#include "engine/draw/GpuMeshes.h"
#include "engine/draw/GpuTextures.h"
#include "engine/draw/PassState.h"
#include "engine/draw/Programs.h"
#include "engine/draw/QuadStream.h"
#include "engine/draw/Skins.h"

namespace engine::draw {

struct GpuObjects {
  GpuTextures textures;
  GpuMeshes meshes;
  Programs programs;
  QuadStream quads;
  Skins skins;
  PassState state;
  GLuint view = 0;

  void Sweep() {
    textures.Sweep();
    meshes.Sweep();
  }
  void Clear() {
    textures.Clear();
    meshes.Clear();
    programs.Clear();
    quads.Clear();
    skins.Clear();
    glDeleteBuffers(1, &view);
    view = 0;
  }
  // Call it after the context was lost. All objects are created again when they are next needed.
  void Forget() {
    textures.Forget();
    meshes.Forget();
    programs.Forget();
    quads.Forget();
    skins.Forget();
    state.Forget();
    view = 0;
  }
};

}  // namespace engine::draw
