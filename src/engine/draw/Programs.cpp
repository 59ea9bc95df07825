/*
 * Turns shader text into linked OpenGL programs and fills them with material values. Find parses a
 * shader and keeps it until its version changes. Get compiles the program for a pass and form at
 * first use, and falls back on a built-in plain shader when that fails. GetForWhole picks a
 * variant for textures that aren't set. SetMaterial writes to the program in use, so glUseProgram
 * has to come first, and after Get, which may leave a new program in use. Clear deletes the
 * programs on the graphics card, while Forget only drops them here.
 */
#include "engine/draw/Programs.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <utility>

#include "engine/base/Log.h"

namespace engine::draw {
namespace {

constexpr GLuint kViewPoint = 0;
constexpr GLuint kBonesPoint = 1;

// A type of its own, so that Get catches compile and link failures and nothing else.
class CompileError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Puts the line of the first error before the compiler's message. Compilers write places as "1:12(5): error"
// or "ERROR: 1:12: ", where 1 stands for the shader file (see AddCode) and 12 is the line.
std::string ExplainError(std::string_view log) {
  const size_t error = log.find("rror");
  for (const std::string_view line :
       {log.substr(0, log.find('\n')), log.substr(error == std::string_view::npos ? 0 : error)}) {
    const size_t at = line.find("1:");
    if (at == std::string_view::npos || (at > 0 && line[at - 1] >= '0' && line[at - 1] <= '9')) continue;
    int32_t number = 0;
    if (std::from_chars(line.data() + at + 2, line.data() + line.size(), number).ec == std::errc())
      return Format(", line {0}: {1}", number, log);
  }
  return Format(": {0}", log);
}

GLuint Compile(GLenum kind, const std::string& code) {
  const GLuint shader = glCreateShader(kind);
  const char* const text = code.data();
  const auto length = static_cast<GLint>(code.size());
  glShaderSource(shader, 1, &text, &length);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  std::string log(4096, '\0');
  GLsizei size = 0;
  glGetShaderInfoLog(shader, static_cast<GLsizei>(log.size()), &size, log.data());
  log.resize(static_cast<size_t>(size));
  glDeleteShader(shader);
  throw CompileError(ExplainError(log));
}

GLuint Link(const std::string& vertexCode, const std::string& fragmentCode) {
  const GLuint vertex = Compile(GL_VERTEX_SHADER, vertexCode);
  const GLuint fragment = Compile(GL_FRAGMENT_SHADER, fragmentCode);
  const GLuint program = glCreateProgram();
  glAttachShader(program, vertex);
  glAttachShader(program, fragment);
  glLinkProgram(program);
  // Attached shaders live on until the program is deleted, so these calls only give up the hold on
  // them.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint good = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &good);
  if (good) return program;
  std::string log(4096, '\0');
  GLsizei size = 0;
  glGetProgramInfoLog(program, static_cast<GLsizei>(log.size()), &size, log.data());
  log.resize(static_cast<size_t>(size));
  glDeleteProgram(program);
  throw CompileError(": " + log);
}

void BindBlock(GLuint program, const char* name, GLuint point) {
  const GLuint index = glGetUniformBlockIndex(program, name);
  if (index != GL_INVALID_INDEX) glUniformBlockBinding(program, index, point);
}

// Whether shaders can write the colour exactly as a texture would hold it.
bool IsSimple(Vector4 color) {
  return std::ranges::all_of(std::array{color.x, color.y, color.z, color.w},
                             [](float part) { return part == 0 || part == 1; });
}

Program MakeProgram(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form) {
  Program made;
  made.id = Link(MakeVertexCode(file, pass, form), MakeFragmentCode(file, pass, form));
  // The uniforms set below go to the program in use.
  glUseProgram(made.id);
  BindBlock(made.id, "View", kViewPoint);
  BindBlock(made.id, "Bones", kBonesPoint);
  const auto find = [&](const std::string& name) {
    return Uniform(glGetUniformLocation(made.id, name.c_str()));
  };
  GLint unit = 0;
  uint32_t unsetBit = ProgramVariant::kUnset;
  for (const ShaderFile::Property& property : file.properties) {
    const bool isTexture = property.kind == ShaderFile::Property::Kind::Texture;
    // Each texture of the file takes a bit, even one this pass doesn't use, so a texture has the
    // same bit in every pass: the second gets kUnset << 1. A start colour that isn't simple leaves
    // its slot without a bit, and GetForWhole then asks for no variant.
    const uint32_t bit = isTexture ? std::exchange(unsetBit, unsetBit << 1) : 0;
    const GLint location = glGetUniformLocation(made.id, property.name.c_str());
    if (location < 0) continue;  // this pass doesn't use the texture or value
    Program::Slot slot{property, Uniform(location), {}, {}, 0, IsSimple(property.start) ? bit : 0};
    if (isTexture) {
      slot.place = find(property.name + "_place");
      slot.texel = find(property.name + "_texel");
      slot.unit = unit++;
      glUniform1i(location, slot.unit);
    }
    made.slots.push_back(std::move(slot));
  }
  made.objectRows = find("objectRows");
  made.surroundings = find("surroundings");
  made.projector = find("projector");
  made.lampCount = find("lampCount");
  made.lamps = find("lamps");
  made.lightmapPlace = find("lightmapPlace");
  made.clipRows = find("clipRows");
  made.clipSharpness = find("clipSharpness");
  find("lightmap").SendCount(Programs::kLightmapUnit);
  return made;
}

}  // namespace

uint32_t DrawnShader::GetFormBits(const Material& material) const {
  uint32_t bits = 0;
  // Whole hundreds count: a maximumLOD of 300 gives 0, 250 gives 1, and 100 or less gives 2.
  if (detailed)
    bits = ProgramVariant::kDetail * static_cast<uint32_t>(std::clamp(3 - detailed->maximumLOD / 100, 0, 2));
  if (material.GetKeywords().empty()) return bits;
  for (size_t i = 0; i < file.keywords.size(); ++i) {
    if (material.IsKeywordEnabled(file.keywords[i])) bits |= ProgramVariant::kKeywords << i;
  }
  return bits;
}

// Needs the context that made the programs. References returned by Programs::Get end here.
void DrawnShader::Clear() {
  for (const auto& [form, program] : programs) glDeleteProgram(program->id);
  programs.clear();
}

Programs::Programs() {
  plain_.file = ReadShaderFile(kPlainShader);
  plain_.isLit = true;
  plainQuads_.file = ReadShaderFile(kPlainQuadShader);
  copy_.file = ReadShaderFile(kCopyShader);
}

DrawnShader* Programs::Find(const Shader* shader) {
  if (!shader || shader->text.empty()) return nullptr;
  std::unique_ptr<DrawnShader>& drawn = shaders_[shader];
  if (!drawn || drawn->version != shader->version) {
    auto made = std::make_unique<DrawnShader>();
    made->version = shader->version;
    made->fileName = shader->file;
    made->isLit = shader->text.find("Light(") != std::string::npos;
    if (shader->text.find("DETAIL") != std::string::npos) made->detailed = shader;
    // When parsing fails, the entry is still kept with its version but has no passes, so the error
    // is logged once and Find returns null until the version changes.
    try {
      made->file = ReadShaderFile(shader->text);
    } catch (const std::exception& error) {
      Log::Error("{0}, {1}", shader->file, error.what());
    }
    // Replacing the entry doesn't delete its programs on the graphics card; Clear does.
    if (drawn) drawn->Clear();
    drawn = std::move(made);
  }
  return drawn->file.passes.empty() ? nullptr : drawn.get();
}

Program& Programs::Get(DrawnShader& shader, const ShaderFile::Pass& pass, uint32_t form) {
  // The key holds the address of the pass, so the passes of a shader must stay in place while it
  // has programs.
  std::unique_ptr<Program>& program = shader.programs[{&pass, form}];
  if (program) return *program;
  program = std::make_unique<Program>();
  try {
    *program = MakeProgram(shader.file, pass, form);
  } catch (const CompileError& error) {
    Log::Error("{0}{1}", shader.fileName, error.what());
    // The plain program takes the failed one's place in the map, so the error is logged once. A
    // pass that writes depth gets plain_, others plainQuads_. Keyword bits are left out, as they
    // number the failed shader's own keywords.
    const DrawnShader& plain = pass.depth == ShaderFile::Depth::Write ? plain_ : plainQuads_;
    *program = MakeProgram(
        plain.file, plain.file.passes[0],
        form & ((ProgramVariant::kKeywords - 1) | ProgramVariant::kProjected | ProgramVariant::kLamps));
    program->isPlain = true;
  }
  return *program;
}

void Programs::Clear() {
  for (const auto& [name, shader] : shaders_) shader->Clear();
  for (DrawnShader* const shader : {&plain_, &plainQuads_, &copy_}) shader->Clear();
  Forget();
}

// Fits a lost context: its program names mean nothing any more, and deleting them could hit new
// programs with the same names. The built-in files stay, as only the constructor reads them.
void Programs::Forget() {
  shaders_.clear();
  for (DrawnShader* const shader : {&plain_, &plainQuads_, &copy_}) shader->programs.clear();
}

// ---- Values

namespace {

using TextureUse = MaterialProperties::TextureUse;

template <class T>
const T* FindValue(const std::string& name, const Material* material, const MaterialProperties& globals) {
  // The material goes before the globals. Null means that neither has the value.
  if (material) {
    if (const T* const found = material->GetProperties().Find<T>(name)) return found;
  }
  return globals.Find<T>(name);
}

const Texture* GetTexture(const ShaderFile::Property& property, const TextureUse* use, const Texture* main) {
  // `main` beats the material's own texture, but just for this name.
  if (main && property.name == "_MainTex") return main;
  return use ? use->texture.Get() : nullptr;
}

void SetTexture(Program::Slot& slot, const TextureUse* use, const Texture* main, GpuTextures& textures) {
  const Texture* const texture = GetTexture(slot.property, use, main);
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(slot.unit));
  // Without a texture, a plain one in the start colour is bound, so that nothing from an earlier
  // draw is read.
  glBindTexture(GL_TEXTURE_2D, texture ? textures.Get(*texture) : textures.GetPlain(slot.property.start));
  if (slot.place) {
    const TextureUse placed = use ? *use : TextureUse();
    slot.place.Send({placed.scale.x, placed.scale.y, placed.offset.x, placed.offset.y});
  }
  if (slot.texel) {
    // A texture of 256 by 128 sends (1/256, 1/128, 256, 128); a missing one counts as 1 by 1.
    const float width = texture ? static_cast<float>(std::max(texture->width, 1)) : 1;
    const float height = texture ? static_cast<float>(std::max(texture->height, 1)) : 1;
    slot.texel.Send({1 / width, 1 / height, width, height});
  }
}

void SetNumbers(Program::Slot& slot, const std::vector<float>* values) {
  // Starts as zeros: with a count of 4 and two values, the last two are 0. The count may be 64 at
  // most.
  std::array<float, 64> all{};
  const auto count = static_cast<size_t>(slot.property.count);
  if (values) std::copy_n(values->begin(), std::min(values->size(), count), all.begin());
  slot.value.Send(1, {all.data(), count});
}

}  // namespace

Program& Programs::GetForWhole(DrawnShader& shader, const ShaderFile::Pass& pass, uint32_t form,
                               const Material* material, const MaterialProperties& globals,
                               const Texture* main) {
  // The usual program comes first, as its slots tell which textures the pass uses. Each unset one
  // with a bit adds it to the form, which selects a second program. A plain program is returned as
  // it is.
  Program& program = Get(shader, pass, form);
  uint32_t unset = 0;
  for (const Program::Slot& slot : program.slots) {
    if (slot.unsetBit != 0 &&
        !GetTexture(slot.property, FindValue<TextureUse>(slot.property.name, material, globals), main))
      unset |= slot.unsetBit;
  }
  return unset == 0 || program.isPlain ? program : Get(shader, pass, form | unset);
}

void Programs::SetMaterial(Program& program, const Material* material, const MaterialProperties& globals,
                           const Texture* main, GpuTextures& textures) {
  using Kind = ShaderFile::Property::Kind;
  // Every slot is sent, even if only with its start value, as a program keeps its uniforms from
  // the last draw and would show another material's.
  for (Program::Slot& slot : program.slots) {
    const std::string& name = slot.property.name;
    if (slot.property.kind == Kind::Texture) {
      SetTexture(slot, FindValue<TextureUse>(name, material, globals), main, textures);
    } else if (slot.property.kind == Kind::Vector) {
      const Vector4* const found = FindValue<Vector4>(name, material, globals);
      slot.value.Send(found ? *found : slot.property.start);
    } else if (slot.property.count > 1) {
      SetNumbers(slot, FindValue<std::vector<float>>(name, material, globals));
    } else {
      const float* const found = FindValue<float>(name, material, globals);
      slot.value.Send(found ? *found : slot.property.start.x);
    }
  }
}

}  // namespace engine::draw
