/*
 * Keeps one table of shaders by name, which Find reads and ShaderTable::Apply fills. Find knows
 * nothing of a shader until a table that lists it has been applied. The table owns the objects and
 * has no way to remove them, so pointers from Find stay good when content is applied again.
 */
#include "engine/stage/rendering/Shader.h"

#include <algorithm>
#include <map>
#include <memory>

namespace engine {
namespace {

std::map<std::string, std::unique_ptr<Object>, std::less<>>& All() {
  // The transparent comparison lets Find look up a string_view without building a string.
  static std::map<std::string, std::unique_ptr<Object>, std::less<>> all;
  return all;
}

}  // namespace

void Shader::Describe(TypeBuilder<Shader>& type) {
  type.Name("Engine.Shader").Base<Object>().Property("name", &Shader::name);
  type.Property("maximumLOD", &Shader::maximumLOD);
  type.StaticMethod("Find", &Shader::Find);
}

Shader* Shader::Find(std::string_view name) {
  const auto found = All().find(name);
  return found == All().end() ? nullptr : static_cast<Shader*>(found->second.get());
}

bool Shader::Declares(std::string_view property) const {
  return std::ranges::find(properties, property) != properties.end();
}

void ShaderTable::Entry::Describe(TypeBuilder<Entry>& type) {
  type.Name("Engine.ShaderTable.Entry").Field("name", &Entry::name);
  type.Field("renderQueue", &Entry::renderQueue).Field("properties", &Entry::properties);
  type.Field("text", &Entry::text).Field("file", &Entry::file);
}

void ShaderTable::Describe(TypeBuilder<ShaderTable>& type) {
  Registry::Add<Entry>();
  Registry::Add<Shader>();
  type.Name("Engine.ShaderTable").Base<Object>().Field("shaders", &ShaderTable::shaders);
}

void ShaderTable::Apply() const {
  // Known shaders are overwritten in place, and of two entries with one name the later wins.
  // Shaders that the list lacks stay, and maximumLOD is left as it was.
  for (const Entry& entry : shaders) {
    auto& known = All()[entry.name];
    if (!known) known = TypeOf<Shader>().Create();
    auto& shader = static_cast<Shader&>(*known);
    shader.name = entry.name;
    shader.renderQueue = entry.renderQueue;
    shader.properties = entry.properties;
    shader.text = entry.text;
    shader.file = entry.file;
  }
}

}  // namespace engine
