/*
 * Keeps a shader by its name, together with the values, keywords and render queue that a material
 * sets for it. The shader object is searched for when it is needed and remembered until the name
 * differs. Numbers and vectors are read from the material first and then from the shader's
 * defaults, while textures come from the material alone.
 */
#include "engine/scene/rendering/Material.h"

#include <algorithm>

namespace engine {

void Material::Describe(TypeBuilder<Material>& type) {
  using Self = Material;
  AddTypes<Shader, Texture>();
  type.In("Engine").Base<Object>();
  type.Fields<&Self::name, &Self::shader_>().Field("renderQueue", &Self::queue_);
  type.Fields<&Self::properties_, &Self::keywords_>();
  type.Properties<&Self::name>().Property("shader", &Self::GetShader, &Self::SetShader);
  type.Property("renderQueue", &Self::GetRenderQueue, &Self::SetRenderQueue);
  type.Methods<&Self::HasProperty, &Self::GetFloat, &Self::SetFloat, &Self::GetColor, &Self::SetColor,
               &Self::GetTexture, &Self::SetTexture, &Self::EnableKeyword, &Self::DisableKeyword>();
}

std::unique_ptr<Material> Material::Make(const Shader* shader) {
  std::unique_ptr<Material> made(static_cast<Material*>(TypeOf<Material>().Create().release()));
  made->SetShader(shader);
  return made;
}

std::unique_ptr<Material> Material::Copy() const {
  // `SetShader` ignores null, so the new material starts without a shader name, and `CopyFrom`
  // then fills in name and queue together.
  std::unique_ptr<Material> copy = Make(nullptr);
  copy->name = name;
  copy->CopyFrom(*this);
  return copy;
}

// `found_` may stay as it is, since `GetShader` compares its name with the copied one and searches
// again if they differ.
void Material::CopyFrom(const Material& other) {
  shader_ = other.shader_;
  queue_ = other.queue_;
  properties_ = other.properties_;
  keywords_ = other.keywords_;
}

Shader* Material::GetShader() const {
  // Comparing names notices every change of `shader_`, whichever code made it. A failed search
  // leaves null, so the next call searches again.
  if (!found_ || found_->name != shader_) found_ = Shader::Find(shader_);
  return found_;
}

void Material::SetShader(const Shader* shader) {
  if (!shader) return;
  shader_ = shader->name;
  queue_ = -1;
}

int32_t Material::GetRenderQueue() const {
  // Queue 0 counts as set; only a negative one asks the shader.
  if (queue_ >= 0) return queue_;
  const Shader* const shader = GetShader();
  return shader ? shader->renderQueue : 2000;
}

bool Material::HasProperty(std::string_view property) const {
  const Shader* const shader = GetShader();
  // With a shader, its declarations alone decide; the material's own values count only when no
  // shader is found.
  return shader ? shader->Declares(property) : properties_.Contains(property);
}

template <class T>
T Material::Get(std::string_view property) const {
  // A value of another kind is treated like a missing one, so the shader's default is used then.
  if (const T* const own = properties_.Find<T>(property)) return *own;
  const Shader* const shader = GetShader();
  const T* const usual = shader ? shader->defaults.Find<T>(property) : nullptr;
  return usual ? *usual : T{};
}

float Material::GetFloat(std::string_view property) const {
  return Get<float>(property);
}

Vector4 Material::GetVector(std::string_view property) const {
  return Get<Vector4>(property);
}

Color Material::GetColor(std::string_view property) const {
  // `SetColor` stores colours as vectors, so they have to be read as such.
  const Vector4 value = GetVector(property);
  return {value.x, value.y, value.z, value.w};
}

Texture* Material::GetTexture(std::string_view property) const {
  const auto* const found = properties_.Find<MaterialProperties::TextureUse>(property);
  return found ? found->texture.Get() : nullptr;
}

Vector2 Material::GetTextureScale(std::string_view property) const {
  const auto* const found = properties_.Find<MaterialProperties::TextureUse>(property);
  return found ? found->scale : Vector2{1, 1};
}

Vector2 Material::GetTextureOffset(std::string_view property) const {
  const auto* const found = properties_.Find<MaterialProperties::TextureUse>(property);
  return found ? found->offset : Vector2{};
}

bool Material::IsKeywordEnabled(std::string_view keyword) const {
  return std::ranges::find(keywords_, keyword) != keywords_.end();
}

void Material::EnableKeyword(std::string_view keyword) {
  if (!IsKeywordEnabled(keyword)) keywords_.emplace_back(keyword);
}

void Material::DisableKeyword(std::string_view keyword) {
  std::erase(keywords_, keyword);
}

}  // namespace engine
