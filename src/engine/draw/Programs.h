// The shaders of the content, compiled when something is first drawn with them.
#pragma once

#include <GLES3/gl3.h>

#include <map>
#include <memory>

#include "engine/draw/GpuTextures.h"
#include "engine/draw/ShaderCode.h"
#include "engine/scene/rendering/Material.h"

namespace engine::draw {

struct Program {
  struct Slot {
    ShaderFile::Property property;
    GLint location;
    GLint place;
    GLint texel;
    GLint unit;
  };
  GLuint id = 0;
  bool isPlain = false;  // a plain replacement for a shader that doesn't compile
  std::vector<Slot> slots;
  GLint objectRows = -1;
  GLint surroundings = -1;
  GLint projector = -1;
  GLint lampCount = -1;
  GLint lamps = -1;
  GLint lightmapPlace = -1;
  GLint clipRows = -1;
  GLint clipSharpness = -1;
};

struct DrawnShader {
  ShaderFile file;
  std::string source;  // the shader text that `file` was read from
  std::string fileName;
  const Shader* detailed = nullptr;  // shader whose maximumLOD sets the macro DETAIL; null if it isn't used
  std::map<std::pair<const ShaderFile::Pass*, uint32_t>, std::unique_ptr<Program>> programs;
  void Clear();
  // Returns those ProgramVariant::Bits that stand for the material's keywords and the shader's level of
  // detail.
  uint32_t GetFormBits(const Material& material) const;
};

class Programs {
 public:
  static constexpr GLint kLightmapUnit = 15;

  Programs();
  // Null for a shader without a valid source; the error is logged once.
  DrawnShader* Find(const Shader* shader);
  DrawnShader& GetPlain() { return plain_; }
  DrawnShader& GetPlainQuads() { return plainQuads_; }
  DrawnShader& GetCopy() { return copy_; }
  // Returns the program for the pass in the variant `form` (see ProgramVariant), compiled at the first call.
  // If the shader doesn't compile, returns a plain program instead.
  const Program& Get(DrawnShader& shader, const ShaderFile::Pass& pass, uint32_t form);

  // Sets the material's values in `program`, which must be in use. `main`, when set, replaces the texture
  // "_MainTex".
  static void SetMaterial(const Program& program, const Material* material, const MaterialProperties& globals,
                          const Texture* main, GpuTextures& textures);
  void Clear();
  // For a lost context, whose objects are gone: like Clear, but deletes nothing on the graphics card.
  void Forget();

 private:
  std::map<std::string, std::unique_ptr<DrawnShader>, std::less<>> shaders_;
  DrawnShader plain_, plainQuads_, copy_;
};

}  // namespace engine::draw
