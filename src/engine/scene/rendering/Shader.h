// A shader as materials see it: its name and properties. The painter compiles the programs.
#pragma once

#include "engine/scene/rendering/MaterialProperties.h"

namespace engine {

class Shader final : public Object {
 public:
  static void Describe(TypeBuilder<Shader>& type);
  // Null when there is none.
  static Shader* Find(std::string_view name);
  bool Declares(std::string_view property) const;
  // The text's value of `tag`; empty without one.
  std::string_view GetTag(std::string_view tag) const;

  std::string name;
  int32_t renderQueue = 2000;
  // Level of detail, which the shader's code reads as DETAIL; 300 is full detail.
  int32_t maximumLOD = 300;
  std::vector<std::string> properties;
  // The numbers, vectors and colours that apply where a material sets none.
  MaterialProperties defaults;
  std::vector<std::pair<std::string, std::string>> tags;
  // Source code that a painter compiles (see ShaderFile.h), and its file name for messages. Empty for a
  // shader of which only the name is known.
  std::string text;
  std::string file;
  uint32_t version = 0;  // changes with `text`
};

// The shaders of the content, as one list.
class ShaderTable final : public Object {
 public:
  struct Entry {
    static void Describe(TypeBuilder<Entry>& type);
    std::string name;
    int32_t renderQueue = 2000;
    std::vector<std::string> properties;
    std::string text{};
    std::string file{};
  };
  static void Describe(TypeBuilder<ShaderTable>& type);
  // Makes all entries known to Shader::Find. If there is a shader of that name already, its object gets the
  // new values.
  void Apply() const;

  std::vector<Entry> shaders;
};

}  // namespace engine
