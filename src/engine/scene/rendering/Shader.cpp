#include "engine/scene/rendering/Shader.h"

#include <algorithm>
#include <map>
#include <memory>

#include "engine/scene/rendering/ShaderFile.h"

namespace engine {
namespace {

std::map<std::string, std::unique_ptr<Object>, std::less<>>& All() {
  static std::map<std::string, std::unique_ptr<Object>, std::less<>> all;
  return all;
}

// Returns nothing for a faulty shader, which the painter reports when it compiles the shader.
MaterialProperties ReadDefaults(std::string_view text) try {
  MaterialProperties defaults;
  for (const ShaderFile::Property& property : ReadShaderFile(text).properties) {
    if (property.kind == ShaderFile::Property::Kind::Number) defaults.Set(property.name, property.start.x);
    if (property.kind == ShaderFile::Property::Kind::Vector) defaults.Set(property.name, property.start);
  }
  return defaults;
} catch (const std::exception&) {
  return {};
}

}  // namespace

void Shader::Describe(TypeBuilder<Shader>& type) {
  using Self = Shader;
  type.In("Engine").Base<Object>().Properties<&Self::name, &Self::maximumLOD>();
  type.StaticMethods<&Self::Find>();
}

Shader* Shader::Find(std::string_view name) {
  const auto found = All().find(name);
  return found == All().end() ? nullptr : static_cast<Shader*>(found->second.get());
}

bool Shader::Declares(std::string_view property) const {
  return std::ranges::find(properties, property) != properties.end();
}

void ShaderTable::Entry::Describe(TypeBuilder<Entry>& type) {
  using Self = Entry;
  type.In("Engine.ShaderTable")
      .Fields<&Self::name, &Self::renderQueue, &Self::properties, &Self::text, &Self::file>();
}

void ShaderTable::Describe(TypeBuilder<ShaderTable>& type) {
  AddTypes<Entry, Shader>();
  type.In("Engine").Base<Object>().Fields<&ShaderTable::shaders>();
}

void ShaderTable::Apply() const {
  for (const Entry& entry : shaders) {
    auto& known = All()[entry.name];
    if (!known) known = TypeOf<Shader>().Create();
    auto& shader = static_cast<Shader&>(*known);
    shader.name = entry.name;
    shader.renderQueue = entry.renderQueue;
    shader.properties = entry.properties;
    shader.defaults = ReadDefaults(entry.text);
    shader.text = entry.text;
    shader.file = entry.file;
  }
}

}  // namespace engine
