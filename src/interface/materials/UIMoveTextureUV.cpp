/*
 * Adds speed times frame time to the offsets and shows the picture from there in full size. With
 * `moveX` 0.5, a frame of 0.02 seconds adds 0.01.
 */
#include "interface/materials/UIMoveTextureUV.h"

#include "engine/World.h"

namespace interface {

void UIMoveTextureUV::Describe(engine::TypeBuilder<UIMoveTextureUV>& type) {
  using Self = UIMoveTextureUV;
  type.Base<Component>();
  type.Fields<&Self::moveTex, &Self::offset_x, &Self::offset_y, &Self::moveX, &Self::moveY>();
}

void UIMoveTextureUV::OnFrame() {
  const float delta = engine::Service<engine::World>().GetTime().delta;
  offset_x += delta * moveX;
  offset_y += delta * moveY;
  if (moveTex) moveTex->SetUvRect({offset_x, offset_y, 1, 1});
}

}  // namespace interface
