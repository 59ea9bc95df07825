/*
 * Stores named shader values in a list that is searched from the front, and converts it to and
 * from JSON. Changes by code go through `At`, which reuses the entry of a known name and adds one
 * otherwise. In JSON the form of a value decides its kind: an array is a vector, an object is a
 * list of floats or a texture, and the rest is read as a number.
 */
#include "engine/scene/rendering/MaterialProperties.h"

#include <algorithm>

namespace engine {

using Setting = MaterialProperties::Setting;
using TextureUse = MaterialProperties::TextureUse;

const Setting* MaterialProperties::FindAny(std::string_view name) const {
  const auto found =
      std::ranges::find(all_, name, [](const auto& entry) { return std::string_view(entry.first); });
  return found == all_.end() ? nullptr : &found->second;
}

Setting& MaterialProperties::At(std::string_view name) {
  if (const Setting* const found = FindAny(name)) return const_cast<Setting&>(*found);
  // A new entry holds the number 0 until the caller overwrites it. Adding can move the whole list,
  // so references and pointers from earlier calls must not be kept.
  return all_.emplace_back(name, 0.0f).second;
}

TextureUse& MaterialProperties::UseTexture(std::string_view name) {
  Setting& property = At(name);
  // A value of another kind is lost here and replaced by no texture, scale 1, 1 and the default
  // offset.
  if (!std::holds_alternative<TextureUse>(property)) property = TextureUse();
  return std::get<TextureUse>(property);
}

namespace {

template <class T>
T ReadAs(const Json& json, LoadContext& context) {
  T value{};
  if (!json.IsNull()) FieldFormat<T>::Read(value, json, context);
  return value;
}

Setting ReadProperty(const Json& json, LoadContext& context) {
  if (json.IsArray()) return ReadAs<Vector4>(json, context);
  if (!json.IsObject()) return json.ToFloat();
  // An object with "floats" is a list, even if it has texture keys too.
  if (!json["floats"].IsNull()) return ReadAs<std::vector<float>>(json["floats"], context);
  TextureUse use;
  FieldFormat<Ref<Texture>>::Read(use.texture, json["texture"], context);
  // A missing scale has to keep the 1, 1 of a new `TextureUse`; `ReadAs` would replace it with an
  // empty vector.
  if (!json["scale"].IsNull()) use.scale = ReadAs<Vector2>(json["scale"], context);
  use.offset = ReadAs<Vector2>(json["offset"], context);
  return use;
}

Json WriteProperty(const Setting& property, SaveContext& context) {
  if (const auto* const number = std::get_if<float>(&property)) return WriteNumber(*number);
  if (const auto* const vector = std::get_if<Vector4>(&property))
    return FieldFormat<Vector4>::Write(*vector, context);
  if (const auto* const list = std::get_if<std::vector<float>>(&property))
    return Json::Object({{"floats", FieldFormat<std::vector<float>>::Write(*list, context)}});
  const auto& use = std::get<TextureUse>(property);
  return Json::Object({{"texture", FieldFormat<Ref<Texture>>::Write(use.texture, context)},
                       {"scale", FieldFormat<Vector2>::Write(use.scale, context)},
                       {"offset", FieldFormat<Vector2>::Write(use.offset, context)}});
}

}  // namespace

void FieldFormat<MaterialProperties>::Read(MaterialProperties& value, const Json& json,
                                           LoadContext& context) {
  // Loading replaces all earlier values, and null leaves none.
  value.all_.clear();
  if (json.IsNull()) return;
  for (const auto& [name, property] : json.Members())
    value.all_.emplace_back(name, ReadProperty(property, context));
}

Json FieldFormat<MaterialProperties>::Write(const MaterialProperties& value, SaveContext& context) {
  Json json = Json::Object();
  for (const auto& [name, property] : value.all_) json.Members().Set(name, WriteProperty(property, context));
  return json;
}

void FieldFormat<MaterialProperties>::Visit(MaterialProperties& value, RefVisitor visitor, void* context) {
  for (auto& [name, property] : value.all_) {
    // Textures are the only references among the values. The visitor gets the stored one, not a
    // copy.
    if (auto* const use = std::get_if<TextureUse>(&property)) visitor(use->texture, context);
  }
}

}  // namespace engine
