// The GLSL that is put around the code of a shader file. docs/content.md lists what that code may use.
#pragma once

#include <string>

#include "engine/scene/rendering/ShaderFile.h"

namespace engine::draw {

// Variants of a shader's pass, each compiled to a program of its own. The material's keywords are the bits
// from kKeywords up.
struct ProgramVariant {
  enum Bits : uint32_t {
    kSkinned = 1,
    kLightmap = 2,
    kScreen = 4,             // fills the whole target
    kSky = 8,                // fills the whole target behind everything
    kFog = 16,               // lowest bit of the part that holds RenderSettings::FogMode
    kClips = 64,             // lowest bit of the part that holds the number of clip rectangles
    kKeywords = 512,         // first of 8 bits, one for each keyword
    kDetail = 512 << 8,      // lowest bit of the part that holds the steps below full detail, 0 to 2
    kProjected = 512 << 10,  // drawn on an object by a projector
    kLamps = 512 << 11,      // lit by spot or point lights
    kUnset = 512 << 12       // first of 11 bits, one for each texture; set if the shader needn't read it
  };
};
// Most bones that a mesh can have. With 48 bytes each they fill 16 KB, the largest uniform block that every
// phone supports.
constexpr size_t kMostBones = 340;
constexpr size_t kBoneBytes = 48;

std::string MakeVertexCode(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form);
std::string MakeFragmentCode(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form);

// Built-in shaders: two that replace missing or broken ones, for meshes and for rectangles, and one that
// copies a texture.
extern const std::string_view kPlainShader;
extern const std::string_view kPlainQuadShader;
extern const std::string_view kCopyShader;

}  // namespace engine::draw
