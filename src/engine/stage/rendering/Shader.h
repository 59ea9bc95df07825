// What a material may say to the program that draws it. The programs themselves belong to the painter.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class Shader final : public Object {
 public:
  static void Describe(TypeBuilder<Shader>& type);
  // Null when there is none.
  static Shader* Find(std::string_view name);
  bool Declares(std::string_view property) const;

  std::string name;
  int32_t renderQueue = 2000;
  // How much it may draw: 300 is all; its code asks for DETAIL.
  int32_t maximumLOD = 300;
  std::vector<std::string> properties;
  // What a painter compiles: a ShaderFile, and how people find it. Empty for a name without a program.
  std::string text;
  std::string file;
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
  // Makes them known. A shader that is known already keeps its object.
  void Apply() const;

  std::vector<Entry> shaders;
};

}  // namespace engine
