/*
 * Keeps the program's shaders in one map by name and fills it from shader tables.
 * ShaderTable::Apply creates or updates an object for each entry and parses its text for defaults
 * and tags; Shader::Find looks the objects up. Updates happen in place and nothing here removes a
 * shader, so a pointer from Find stays good when a table is applied again.
 */
#include "engine/scene/rendering/Shader.h"

#include <algorithm>
#include <map>
#include <memory>

#include "engine/scene/rendering/ShaderFile.h"

namespace engine {
namespace {

// The map owns the shaders. `std::less<>` lets Find search with a string_view without building a
// string, and the local static is made at the first use.
std::map<std::string, std::unique_ptr<Object>, std::less<>>& All() {
  static std::map<std::string, std::unique_ptr<Object>, std::less<>> all;
  return all;
}

// Returns an empty file for a faulty shader, which the painter reports when it compiles the shader.
ShaderFile ReadOrSkip(std::string_view text) try {
  return ReadShaderFile(text);
} catch (const std::exception&) {
  // Without properties and tags, Apply can still store the faulty text and go on with the next
  // shader.
  return {};
}

// Textures get no default here. A number takes only the first component of `start`.
MaterialProperties GetDefaults(const ShaderFile& file) {
  MaterialProperties defaults;
  for (const ShaderFile::Property& property : file.properties) {
    if (property.kind == ShaderFile::Property::Kind::Number) defaults.Set(property.name, property.start.x);
    if (property.kind == ShaderFile::Property::Kind::Vector) defaults.Set(property.name, property.start);
  }
  return defaults;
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

// The result points into `tags`, so it doesn't outlast a change of them, such as the next Apply.
// The first of several equal tags counts.
std::string_view Shader::GetTag(std::string_view tag) const {
  const auto found = std::ranges::find(tags, tag, [](const auto& entry) { return entry.first; });
  return found == tags.end() ? std::string_view() : found->second;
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
    // Only a new name gets a new object. If a name occurs twice in the list, the later entry
    // overwrites the values of the earlier one.
    if (!known) known = TypeOf<Shader>().Create();
    auto& shader = static_cast<Shader&>(*known);
    shader.name = entry.name;
    shader.renderQueue = entry.renderQueue;
    shader.properties = entry.properties;
    const ShaderFile read = ReadOrSkip(entry.text);
    shader.defaults = GetDefaults(read);
    shader.tags = read.tags;
    // Adds 1 if the text differs, so it has to come before the new text is stored. Applying the
    // same text again keeps the version.
    shader.version += shader.text != entry.text;
    shader.text = entry.text;
    shader.file = entry.file;
  }
}

}  // namespace engine
