// Named values for a shader. As JSON: {"_Power": 2, "_Color": [1, 0, 0, 1],
// "_MainTex": {"texture": {"asset": "Skin"}, "scale": [1, 1], "offset": [0, 0]}, "_Width": {"floats": [1,
// 2]}}.
#pragma once

#include <variant>

#include "engine/scene/rendering/Texture.h"

namespace engine {

class MaterialProperties {
 public:
  struct TextureUse {
    Ref<Texture> texture;
    Vector2 scale{1, 1};
    Vector2 offset;
  };
  using Setting = std::variant<float, Vector4, TextureUse, std::vector<float>>;

  // The value called `name`; null when it isn't set, or is of another kind.
  template <class T>
  const T* Find(std::string_view name) const {
    const Setting* const found = FindAny(name);
    return found ? std::get_if<T>(found) : nullptr;
  }
  bool Contains(std::string_view name) const { return FindAny(name) != nullptr; }
  void Set(std::string_view name, Setting value) { At(name) = std::move(value); }
  // The texture of that name with its scale and offset; added when missing.
  TextureUse& UseTexture(std::string_view name);

 private:
  friend struct FieldFormat<MaterialProperties>;
  const Setting* FindAny(std::string_view name) const;
  Setting& At(std::string_view name);

  std::vector<std::pair<std::string, Setting>> all_;
};

template <>
struct FieldFormat<MaterialProperties> {
  static void Read(MaterialProperties& value, const Json& json, LoadContext& context);
  static Json Write(const MaterialProperties& value, SaveContext& context);
  static void Visit(MaterialProperties& value, RefVisitor visitor, void* context);
};

}  // namespace engine
