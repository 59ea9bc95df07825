// A shader's source file: a short header, then passes with their GLSL. docs/content.md shows the form and
// what the code may use.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

struct ShaderFile {
  struct Property {
    enum class Kind { Number, Vector, Texture };
    std::string name;
    Kind kind = Kind::Number;
    Vector4 start;          // default value; for a texture, its colour when none is set
    bool isGlobal = false;  // belongs to the scene, not to materials
    int32_t count = 1;      // how many numbers the property holds
  };
  enum class Blend { None, Alpha, Add, Multiply, Premultiplied };
  enum class Cull { Back, Front, None };
  enum class Depth { Write, Test, None };
  struct Code {
    std::string text;
    size_t line = 0;  // line of the shader file at which `text` begins, from 1; 0 without code
  };
  struct Pass {
    Blend blend = Blend::None;
    Cull cull = Cull::Back;
    Depth depth = Depth::Write;
    bool color = true;  // false: writes only the depth
    bool fog = true;
    bool once = false;      // draws no pixel twice for the same camera, as for flat shadows
    float depthOffset = 0;  // moves the drawn depth; below 0 towards the camera
    std::string tag;        // in a replacement shader: draws objects that have this tag with one of `values`
    std::vector<std::string> values;
    bool hides = false;  // only covers what the other passes draw; skipped where they draw nothing
    Code vertex;
    Code fragment;
  };
  // The shader's value of `tag`; empty without one.
  std::string_view GetTag(std::string_view tag) const;

  std::string name;
  int32_t renderQueue = 2000;
  std::vector<std::pair<std::string, std::string>> tags;
  std::vector<Property> properties;
  std::vector<std::string> keywords;
  Code common;
  std::vector<Pass> passes;
};

// Parses the text of a shader file. Throws an error that names the line.
ShaderFile ReadShaderFile(std::string_view text);

// Reads a shader file and puts other files from its folder in place of lines such as `#include "Blur.glsl"`.
// Errors still name the right line of the shader file.
std::string ReadShaderText(const std::filesystem::path& path);

}  // namespace engine
