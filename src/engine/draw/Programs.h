// The shaders of the content, compiled when something is first drawn with them.
#pragma once

#include <GLES3/gl3.h>

#include <map>
#include <memory>
#include <unordered_map>

#include "engine/draw/GpuTextures.h"
#include "engine/draw/ShaderCode.h"
#include "engine/draw/Uniform.h"
#include "engine/scene/rendering/Material.h"

namespace engine::draw {

struct Program {
  struct Slot {
    ShaderFile::Property property;
    Uniform value;  // for textures the unit below, which is sent once
    Uniform place;
    Uniform texel;
    GLint unit;
    uint32_t unsetBit;  // for textures the bit that stands for it in ProgramVariant::kUnset
  };
  GLuint id = 0;
  bool isPlain = false;  // a plain replacement for a shader that doesn't compile
  std::vector<Slot> slots;
  Uniform objectRows;
  Uniform surroundings;
  Uniform projector;
  Uniform lampCount;
  Uniform lamps;
  Uniform lightmapPlace;
  Uniform clipRows;
  Uniform clipSharpness;
};

struct DrawnShader {
  ShaderFile file;
  uint32_t version = 0;  // of the shader whose text `file` was read from
  std::string fileName;
  bool isLit = false;                // the code calls Light()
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
  Program& Get(DrawnShader& shader, const ShaderFile::Pass& pass, uint32_t form);

  // Like `Get`, but the program doesn't read textures that are not set. Such a program costs another
  // compilation, so use it only to fill whole targets.
  Program& GetForWhole(DrawnShader& shader, const ShaderFile::Pass& pass, uint32_t form,
                       const Material* material, const MaterialProperties& globals, const Texture* main);

  // Sets the material's values in `program`, which must be in use. `main`, when set, replaces the texture
  // "_MainTex".
  static void SetMaterial(Program& program, const Material* material, const MaterialProperties& globals,
                          const Texture* main, GpuTextures& textures);
  void Clear();
  // For a lost context, whose objects are gone: like Clear, but deletes nothing on the graphics card.
  void Forget();

 private:
  // Shaders of the content keep their objects when the content is loaded again.
  std::unordered_map<const Shader*, std::unique_ptr<DrawnShader>> shaders_;
  DrawnShader plain_, plainQuads_, copy_;
};

}  // namespace engine::draw
