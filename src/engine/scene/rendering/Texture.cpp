/*
 * Describes textures and render textures to the type system; RenderTexture names Texture as its
 * base and lists just the fields that it adds.
 */
#include "engine/scene/rendering/Texture.h"

namespace engine {

void DescribeType(TypeBuilder<Texture::Filter>& type) {
  type.Name("Engine.TextureFilter");
}

void DescribeType(TypeBuilder<Texture::Wrap>& type) {
  type.Name("Engine.TextureWrap");
}

void Texture::Describe(TypeBuilder<Texture>& type) {
  using Self = Texture;
  // The fields `filterMode`, `wrapMode` and `image` below have these types.
  AddTypes<Filter, Wrap, TextAsset>();
  type.In("Engine").Base<Object>();
  type.Fields<&Self::name, &Self::width, &Self::height, &Self::filterMode, &Self::wrapMode, &Self::image>();
  type.Properties<&Self::name, &Self::width, &Self::height>();
}

void RenderTexture::Describe(TypeBuilder<RenderTexture>& type) {
  using Self = RenderTexture;
  type.In("Engine").Base<Texture>();
  type.Fields<&Self::depthBits, &Self::antiAliasing, &Self::hdr>();
}

}  // namespace engine
