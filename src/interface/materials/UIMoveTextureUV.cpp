#include "interface/materials/UIMoveTextureUV.h"

#include "engine/World.h"

void UIMoveTextureUV::Describe(engine::TypeBuilder<UIMoveTextureUV>& type) {
  using Self = UIMoveTextureUV;
  type.Name("UIMoveTextureUV").Base<Component>().Field("moveTex", &Self::moveTex);
  type.Field("offset_x", &Self::offset_x).Field("offset_y", &Self::offset_y);
  type.Field("moveX", &Self::moveX).Field("moveY", &Self::moveY);
}

void UIMoveTextureUV::OnFrame() {
  const float delta = engine::World::Get().GetTime().delta;
  offset_x += delta * moveX;
  offset_y += delta * moveY;
  if (moveTex) moveTex->SetUvRect({offset_x, offset_y, 1, 1});
}
