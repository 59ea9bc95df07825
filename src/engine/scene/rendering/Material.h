// How a surface looks: a shader and the values for it. Renderers share materials; Renderer::GetMaterial makes
// a copy for one renderer.
#pragma once

#include <memory>

#include "engine/scene/rendering/MaterialProperties.h"
#include "engine/scene/rendering/Shader.h"

namespace engine {

class Material final : public Object {
 public:
  static void Describe(TypeBuilder<Material>& type);
  // The caller keeps the material alive as long as it is used.
  static std::unique_ptr<Material> Make(const Shader* shader);
  std::unique_ptr<Material> Copy() const;
  // Copies everything except the name from `other`.
  void CopyFrom(const Material& other);

  std::string name;

  // Null when the content has no such shader.
  Shader* GetShader() const;
  const std::string& GetShaderName() const { return shader_; }
  // Keeps the values, and takes the render queue of the new shader.
  void SetShader(const Shader* shader);
  int32_t GetRenderQueue() const;
  void SetRenderQueue(int32_t queue) { queue_ = queue; }

  // Whether the shader declares the property or this material sets it.
  bool HasProperty(std::string_view name) const;
  // Values that this material doesn't set come from its shader's defaults; without such a default they are 0.
  float GetFloat(std::string_view name) const;
  Color GetColor(std::string_view name) const;
  Vector4 GetVector(std::string_view name) const;
  Texture* GetTexture(std::string_view name) const;
  Vector2 GetTextureScale(std::string_view name) const;
  Vector2 GetTextureOffset(std::string_view name) const;
  void SetFloat(std::string_view name, float value) { properties_.Set(name, value); }
  void SetFloatArray(std::string_view name, std::vector<float> values) {
    properties_.Set(name, std::move(values));
  }
  void SetColor(std::string_view name, Color value) { properties_.Set(name, value.AsVector()); }
  void SetVector(std::string_view name, Vector4 value) { properties_.Set(name, value); }
  void SetTexture(std::string_view name, Texture* texture) { properties_.UseTexture(name).texture = texture; }
  void SetTextureScale(std::string_view name, Vector2 scale) { properties_.UseTexture(name).scale = scale; }
  void SetTextureOffset(std::string_view name, Vector2 offset) {
    properties_.UseTexture(name).offset = offset;
  }

  bool IsKeywordEnabled(std::string_view keyword) const;
  void EnableKeyword(std::string_view keyword);
  void DisableKeyword(std::string_view keyword);

  const MaterialProperties& GetProperties() const { return properties_; }
  const std::vector<std::string>& GetKeywords() const { return keywords_; }

 private:
  friend class Renderer;
  template <class T>
  T Get(std::string_view name) const;

  std::string shader_;
  mutable Shader* found_ = nullptr;  // result of the last search for `shader_`; shaders are never destroyed
  int32_t queue_ = -1;               // -1 for the render queue of the shader
  MaterialProperties properties_;
  std::vector<std::string> keywords_;
  int32_t user_ = 0;  // id of the renderer for which GetMaterials copied this one
};

}  // namespace engine
