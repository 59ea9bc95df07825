/*
 * Registers textures, render textures and the enums for filtering and wrapping with the type
 * system.
 */
#include "engine/stage/rendering/Texture.h"

namespace engine {

void DescribeType(TypeBuilder<Texture::Filter>& type) {
  using T = Texture::Filter;
  type.Name("Engine.TextureFilter").Enumerator("Point", T::Point).Enumerator("Bilinear", T::Bilinear);
  type.Enumerator("Trilinear", T::Trilinear);
}

void DescribeType(TypeBuilder<Texture::Wrap>& type) {
  type.Name("Engine.TextureWrap").Enumerator("Repeat", Texture::Wrap::Repeat);
  type.Enumerator("Clamp", Texture::Wrap::Clamp);
}

void Texture::Describe(TypeBuilder<Texture>& type) {
  using Self = Texture;
  Registry::Add<Filter>();
  Registry::Add<Wrap>();
  Registry::Add<TextAsset>();
  type.Name("Engine.Texture").Base<Object>();
  // The members go in as template arguments, without the strings that Field takes. Filter, wrap
  // mode, linear and image are absent from the shorter property list below.
  type.Fields<&Self::name, &Self::width, &Self::height, &Self::filterMode, &Self::wrapMode, &Self::linear,
              &Self::image>();
  type.Properties<&Self::name, &Self::width, &Self::height>();
}

void RenderTexture::Describe(TypeBuilder<RenderTexture>& type) {
  using Self = RenderTexture;
  // Only what a render texture adds is listed; name, size and the rest are described by the base.
  type.Name("Engine.RenderTexture").Base<Texture>();
  type.Fields<&Self::depthBits, &Self::antiAliasing, &Self::hdr>();
}

}  // namespace engine
