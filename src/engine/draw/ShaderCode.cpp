/*
 * Puts together the GLSL text of a shader's vertex and fragment stage from fixed parts and the
 * code of a shader file. Start turns the bits of `form` into macros, which choose the branches in
 * the fixed parts after it. Then come the declarations of the file's properties, the file's own
 * code, and a main() that calls it. Both stages of a program need the same file, pass and form, as
 * their varyings and uniforms must agree when they are linked.
 */
#include "engine/draw/ShaderCode.h"

#include <utility>

#include "engine/base/Format.h"

namespace engine::draw {
namespace {

// Same layout as ViewBlock in ItemPainter.cpp.
constexpr std::string_view kView = R"(
precision highp float;
precision highp int;
layout(std140) uniform View {
  mat4 viewProjection;
  mat4 screenToWorld;
  vec4 cameraPosition;
  vec4 viewDepth;
  vec4 clock;
  vec4 ambientLight;
  vec4 lightDirection;
  vec4 lightColor;
  vec4 fogColor;
  vec4 fogRange;
  vec4 screenArea;
};
#define time clock.x
#define sceneTime clock.z
)";

// Both stages include this text, with VARYING defined as `out` for vertices and `in` for
// fragments, so the two lists can't drift apart.
constexpr std::string_view kVarying = R"(
VARYING vec2 uv;
VARYING vec2 uv2;
VARYING vec4 color;
VARYING vec3 world;
VARYING vec3 normal;
VARYING vec4 extra;
VARYING vec3 lightHere;
VARYING float depthHere;
#ifdef PROJECTED
VARYING vec3 thrown;
#endif
#if CLIPS > 0
VARYING vec2 clipPlace[CLIPS];
#endif
)";

// The locations 0 to 2 must match the attributes that QuadStream sets up. boneRows has three rows
// for each of kMostBones bones, 340 * 3 = 1020, so change both together.
constexpr std::string_view kVertexStart = R"(
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexPlace;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec3 vertexNormal;
layout(location = 4) in vec2 vertexLightmapPlace;
uniform vec4 objectRows[3];
uniform vec4 lightmapPlace;
uniform vec4 surroundings;  // rgb: light from all sides; w: 1 if the sun shines on the object, else 0
#ifdef PROJECTED
uniform vec4 projector[3];
#endif
#if CLIPS > 0
uniform vec4 clipRows[CLIPS * 2];
#endif
#ifdef SKINNED
layout(location = 5) in uvec4 vertexBones;
layout(location = 6) in vec4 vertexWeights;
layout(std140) uniform Bones { vec4 boneRows[1020]; };
#endif
)";

// SCREEN and SKY read no vertex attributes: the vertices 0, 1 and 2 get the corners (-1, -1), (3,
// -1) and (-1, 3), one triangle that covers the target at the greatest depth. Otherwise Vertex()
// runs after world, normal, uv and color are set but before light, depth and gl_Position are
// computed, so its changes to `world` reach all of these. The clip places come from the
// untransformed vertex instead. Where a surface faces away from the projector, `thrown` becomes 2,
// which the fragment stage discards.
constexpr std::string_view kVertexEnd = R"(
void main() {
#if defined(SCREEN) || defined(SKY)
  uv = vec2(float((gl_VertexID & 1) * 2), float(gl_VertexID & 2));
  uv2 = uv;
  color = vec4(1.0);
  normal = vec3(0.0);
  extra = vec4(0.0);
  lightHere = vec3(1.0);
  depthHere = 0.0;
  vec4 corner = vec4(uv * 2.0 - 1.0, 1.0, 1.0);
#ifdef SKY
  vec4 far = screenToWorld * corner;
  world = far.xyz / far.w - cameraPosition.xyz;
#else
  world = vec3(uv, 0.0);
#endif
  gl_Position = corner;
#else
  vec4 place = vec4(vertexPosition, 1.0);
#ifdef SKINNED
  uvec4 at = vertexBones * 3u;
  vec4 row0 = boneRows[at.x] * vertexWeights.x + boneRows[at.y] * vertexWeights.y +
              boneRows[at.z] * vertexWeights.z + boneRows[at.w] * vertexWeights.w;
  vec4 row1 = boneRows[at.x + 1u] * vertexWeights.x + boneRows[at.y + 1u] * vertexWeights.y +
              boneRows[at.z + 1u] * vertexWeights.z + boneRows[at.w + 1u] * vertexWeights.w;
  vec4 row2 = boneRows[at.x + 2u] * vertexWeights.x + boneRows[at.y + 2u] * vertexWeights.y +
              boneRows[at.z + 2u] * vertexWeights.z + boneRows[at.w + 2u] * vertexWeights.w;
#else
  vec4 row0 = objectRows[0];
  vec4 row1 = objectRows[1];
  vec4 row2 = objectRows[2];
#endif
  world = vec3(dot(row0, place), dot(row1, place), dot(row2, place));
  // The cofactor matrix keeps the normal perpendicular to the surface even if the axes differ in scale.
  vec3 across = cross(row1.xyz, row2.xyz);
  normal = vec3(dot(across, vertexNormal), dot(cross(row2.xyz, row0.xyz), vertexNormal),
                dot(cross(row0.xyz, row1.xyz), vertexNormal));
  normal = normalize(dot(row0.xyz, across) < 0.0 ? -normal : normal);
  uv = vertexPlace;
  uv2 = vertexLightmapPlace * lightmapPlace.xy + lightmapPlace.zw;
  color = vertexColor;
  extra = vec4(0.0);
#ifdef OWN_VERTEX
  Vertex();
#endif
#ifdef PROJECTED
  vec4 spot = vec4(world, 1.0);
  thrown = vec3(dot(projector[0], spot), dot(projector[1], spot), dot(projector[2], spot));
  if (dot(projector[2].xyz, normal) > 0.0) thrown = vec3(2.0);
  uv = thrown.xy * 0.5 + 0.5;
#endif
  lightHere = surroundings.rgb + lightColor.rgb * (max(-dot(normal, lightDirection.xyz), 0.0) * surroundings.w);
  depthHere = dot(viewDepth, vec4(world, 1.0));
#if CLIPS > 0
  for (int i = 0; i < CLIPS; ++i)
    clipPlace[i] = vec2(dot(clipRows[i * 2], place), dot(clipRows[i * 2 + 1], place));
#endif
  gl_Position = viewProjection * vec4(world, 1.0);
#endif
}
)";

// A lamp's light fades with the squared distance and ends where distance2 * place.w reaches 1.
// With place.w = 0.01 that is at distance 10; at distance 5 `reach` is 0.75 and enters squared, as
// 0.5625. The lower limit of distance2 prevents a division by zero at the lamp itself. Each lamp
// takes three of the 12 vectors, so lampCount must not exceed 4. A lightmap replaces the light
// computed per vertex, but lamps add to either.
constexpr std::string_view kFragmentStart = R"(
layout(location = 0) out vec4 shownColor;
#ifdef LAMPS
// Spot and point lights, with three vectors each; MakeRows in Lamps.cpp describes them.
uniform int lampCount;
uniform vec4 lamps[12];
vec3 LampLight() {
  vec3 sum = vec3(0.0);
  for (int i = 0; i < lampCount; ++i) {
    vec4 place = lamps[i * 3], cone = lamps[i * 3 + 1], glow = lamps[i * 3 + 2];
    vec3 way = place.xyz - world;
    float distance2 = max(dot(way, way), 1e-6);
    vec3 to = way * inversesqrt(distance2);
    float reach = clamp(1.0 - distance2 * place.w, 0.0, 1.0);
    float inside = clamp(glow.w - dot(cone.xyz, to) * cone.w, 0.0, 1.0);
    sum += glow.rgb * (reach * reach * inside * max(dot(normalize(normal), to), 0.0));
  }
  return sum;
}
#else
vec3 LampLight() { return vec3(0.0); }
#endif
#ifdef LIGHTMAP
uniform sampler2D lightmap;
vec3 Light() { return texture(lightmap, uv2).rgb + LampLight(); }
#else
vec3 Light() { return lightHere + LampLight(); }
#endif
#if CLIPS > 0
uniform vec2 clipSharpness[CLIPS];
#endif
vec2 ScreenPlace() { return (gl_FragCoord.xy - screenArea.xy) * screenArea.zw; }
float Grey(vec3 c) { return dot(c, vec3(0.299, 0.587, 0.114)); }
)";

// `clear` is 1 without fog and 0 in full fog. The colour that fog fades to depends on BLEND: black
// for 2, white for 3, the fog colour times alpha for 4, else the plain fog colour. With BLEND 3, a
// channel of 0.4 at clear = 0.25 becomes 0.75 + 0.1 = 0.85. Clip rectangles come after the fog and
// soften their edges: a clipPlace of 0.9 with sharpness 5 leaves (1 - 0.9) * 5 = 0.5 along that
// axis.
constexpr std::string_view kFragmentEnd = R"(
void main() {
#ifdef PROJECTED
  if (max(max(abs(thrown.x), abs(thrown.y)), abs(thrown.z)) > 1.0) discard;
#endif
  vec4 shown = Fragment();
#if FOG > 0
#if FOG == 1
  float clear = clamp(depthHere * fogRange.x + fogRange.y, 0.0, 1.0);
#elif FOG == 2
  float clear = exp2(-depthHere * fogRange.z);
#else
  float clear = exp2(-depthHere * depthHere * fogRange.w);
#endif
#if BLEND == 2
  shown.rgb *= clear;
#elif BLEND == 3
  shown.rgb = mix(vec3(1.0), shown.rgb, clear);
#elif BLEND == 4
  shown.rgb = mix(fogColor.rgb * shown.a, shown.rgb, clear);
#else
  shown.rgb = mix(fogColor.rgb, shown.rgb, clear);
#endif
#endif
#if CLIPS > 0
  for (int i = 0; i < CLIPS; ++i) {
    vec2 inside = clamp((1.0 - abs(clipPlace[i])) * clipSharpness[i], 0.0, 1.0);
#if BLEND == 3
    shown = mix(vec4(1.0), shown, inside.x * inside.y);
#elif BLEND == 4
    shown *= inside.x * inside.y;
#else
    shown.a *= inside.x * inside.y;
#endif
  }
#endif
  shownColor = shown;
}
)";

// Declares the uniforms of the file's properties, and for each texture the functions that read it.
// Both stages call this before they add the file's code, which may use these names.
void AddProperties(const ShaderFile& file, uint32_t form, std::string& code) {
  using Kind = ShaderFile::Property::Kind;
  uint32_t unset = ProgramVariant::kUnset;
  for (const ShaderFile::Property& property : file.properties) {
    const std::string& name = property.name;
    if (property.kind == Kind::Number) {
      code += property.count > 1 ? Format("uniform float {0}[{1}];\n", name, property.count)
                                 : Format("uniform float {0};\n", name);
    } else if (property.kind == Kind::Vector) {
      code += Format("uniform vec4 {0};\n", name);
    } else {
      // Shader files read a texture such as `_MainTex` by a function: MainTex() at the place that belongs to
      // the pixel, MainTex(at) at any other.
      const std::string_view call = std::string_view(name).substr(name.starts_with('_') ? 1 : 0);
      code += Format("uniform sampler2D {0};\nuniform vec4 {0}_place;\n", name);
      // The bit moves on for every texture, set or not, so the order of the textures in the file
      // decides which bit belongs to which: the third has kUnset << 2. After the eleventh the bit
      // is shifted out to 0, and further textures are always read.
      if (form & std::exchange(unset, unset << 1)) {
        const Vector4 c = property.start;
        const std::string color = Format("vec4({0:F1}, {1:F1}, {2:F1}, {3:F1})", c.x, c.y, c.z, c.w);
        code += Format("const vec4 {0}_texel = vec4(1.0);\n", name);
        // Both forms of the function exist here too, so the shader's code compiles unchanged; they
        // return the start colour and ignore the place.
        for (const char* const at : {"", "vec2 at"})
          code += Format("vec4 {0}({1})", call, at) + " { return " + color + "; }\n";
        continue;
      }
      code += Format("uniform vec4 {0}_texel;\n", name);
      code += "vec4 " + std::string(call) + "(vec2 at) { return texture(" + name + ", at); }\n";
      code += "vec4 " + std::string(call) + "() { return texture(" + name + ", uv * " + name +
              "_place.xy + " + name + "_place.zw); }\n";
    }
  }
}

// Adds code from the shader file. The compiler then names its errors as source 1 with the line in that file.
void AddCode(const ShaderFile::Code& part, std::string& code) {
  if (part.line != 0) code += Format("#line {0} 1\n", part.line) + part.text;
  // Lines after this count as source 0 again, so errors in the fixed parts aren't blamed on the
  // shader file.
  code += "#line 1 0\n";
}

// GLSL wants #version before anything else, and the macros must precede the fixed parts that test
// them.
std::string Start(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form) {
  std::string code = "#version 300 es\n";
  const auto define = [&](bool wanted, std::string_view name) {
    if (wanted) code.append("#define ").append(name).append("\n");
  };
  define(form & ProgramVariant::kSkinned, "SKINNED");
  define(form & ProgramVariant::kLightmap, "LIGHTMAP");
  define(form & ProgramVariant::kScreen, "SCREEN");
  define(form & ProgramVariant::kSky, "SKY");
  define(form & ProgramVariant::kProjected, "PROJECTED");
  define(form & ProgramVariant::kLamps, "LAMPS");
  // Keyword i has the bit kKeywords << i. Only 8 bits are reserved: a ninth keyword would share
  // the lowest bit of kDetail.
  for (size_t i = 0; i < file.keywords.size(); ++i)
    define(form & ProgramVariant::kKeywords << i, file.keywords[i]);
  // Dividing by a part's lowest bit moves the part down, and the mask cuts off what lies above.
  // For form = 224, FOG is 224 / 16 & 3 = 2 and CLIPS is 224 / 64 & 7 = 3.
  code += Format("#define FOG {0}\n#define CLIPS {1}\n#define BLEND {2}\n", form / ProgramVariant::kFog & 3,
                 form / ProgramVariant::kClips & 7, static_cast<int32_t>(pass.blend));
  // The steps 0, 1 and 2 give 300, 200 and 100.
  code += Format("#define DETAIL {0}\n", 300 - 100 * (form / ProgramVariant::kDetail & 3));
  code += kView;
  return code;
}

}  // namespace

// The file's common code isn't added here, so a pass's vertex code can't call functions from it.
std::string MakeVertexCode(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form) {
  std::string code = Start(file, pass, form);
  // Without this macro kVertexEnd skips the call of Vertex(), which would otherwise be undefined.
  if (pass.vertex.line != 0) code += "#define OWN_VERTEX\n";
  code += "#define VARYING out\n";
  code += kVarying;
  code += kVertexStart;
  AddProperties(file, form, code);
  AddCode(pass.vertex, code);
  code += kVertexEnd;
  return code;
}

std::string MakeFragmentCode(const ShaderFile& file, const ShaderFile::Pass& pass, uint32_t form) {
  std::string code = Start(file, pass, form);
  code += "#define VARYING in\n";
  code += kVarying;
  code += kFragmentStart;
  AddProperties(file, form, code);
  // The common code goes before the pass's code, which can then call its functions; one of the two
  // must define Fragment().
  AddCode(file.common, code);
  AddCode(pass.fragment, code);
  code += kFragmentEnd;
  return code;
}

// Light() scales only the colour; the fourth component of 1 keeps the alpha.
const std::string_view kPlainShader = R"(shader Plain
texture _MainTex white
color _Color 1 1 1 1
pass
fragment
vec4 Fragment() { return MainTex() * _Color * color * vec4(Light(), 1.0); }
)";

const std::string_view kPlainQuadShader = R"(shader Plain quads
texture _MainTex white
color _Color 1 1 1 1
pass
blend alpha
depth test
cull none
fragment
vec4 Fragment() { return MainTex() * _Color * color; }
)";

// MainTex(uv) reads at the bare place, so _MainTex_place has no effect on a copy.
const std::string_view kCopyShader = R"(shader Copy
texture _MainTex black
pass
depth none
cull none
fragment
vec4 Fragment() { return MainTex(uv); }
)";

}  // namespace engine::draw
