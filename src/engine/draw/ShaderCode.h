// The GLSL around what people write in a shader file. What their code may use is listed in docs/content.md.
#pragma once

#include <string>

#include "engine/stage/rendering/ShaderFile.h"

namespace engine::draw {

// One pass serves several kinds of things, each with a program of its own. Keywords are bits from kKeywords
// up.
struct Form {
  enum Bits : uint32_t {
    kSkinned = 1,
    kLightmap = 2,
    kScreen = 4,            // fills the whole target
    kSky = 8,               // the same, behind everything
    kFog = 16,              // times RenderSettings::FogMode
    kClips = 64,            // times their number
    kKeywords = 512,        // times each of 8
    kDetail = 512 << 8,     // times what is missing of it: 1 or 2
    kProjected = 512 << 10  // thrown on the thing by a projector
  };
};
// Of bones in three rows each; the block fits into what every phone has.
constexpr size_t kMostBones = 340;
constexpr size_t kBoneBytes = 48;

std::string MakeVertexCode(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form);
std::string MakeFragmentCode(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form);

// What stands in for missing shaders.
extern const std::string_view kPlainShader;
extern const std::string_view kPlainQuadShader;
extern const std::string_view kCopyShader;

}  // namespace engine::draw
