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
  Registry::Add<Filter>();
  Registry::Add<Wrap>();
  Registry::Add<TextAsset>();
  type.Name("Engine.Texture").Base<Object>();
  type.Field("name", &Texture::name).Field("width", &Texture::width).Field("height", &Texture::height);
  type.Field("filterMode", &Texture::filterMode).Field("wrapMode", &Texture::wrapMode);
  type.Field("linear", &Texture::linear).Field("image", &Texture::image);
  type.Property("name", &Texture::name).Property("width", &Texture::width);
  type.Property("height", &Texture::height);
}

void RenderTexture::Describe(TypeBuilder<RenderTexture>& type) {
  using Self = RenderTexture;
  type.Name("Engine.RenderTexture").Base<Texture>();
  type.Field("depthBits", &Self::depthBits).Field("antiAliasing", &Self::antiAliasing);
  type.Field("hdr", &Self::hdr);
}

}  // namespace engine
