/*
 * Follows shaders from their text to the screen. The first tests look at what ReadShaderFile takes
 * from a text and how it words a fault, the next compiles the sample shaders in many forms, and
 * the others draw small shaders that show a value as a colour. Those shaders have to be in place
 * through UseShader before a material is made, because MakeMaterial looks them up by name.
 */
#include "tests/engine/draw/Studio.h"

namespace engine::draw {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ShaderTest : public Studio {};

TEST_F(ShaderTest, AFileSaysWhatMaterialsAndPassesNeed) {
  const ShaderFile file = ReadShaderFile(R"(// A comment
shader Test/With Blank
queue 2450
tag RenderType Glow
texture _MainTex grey
color _Color 1 0.5 0 1  // orange
global float _Rate 2
floats _Widths 3

common
float Half() { return 0.5; }
pass
blend add
depth test
replaces RenderType Opaque Glow
fragment
vec4 Fragment() {
  return vec4(Half());
}
pass
vertex
void Vertex() {}
fragment
vec4 Fragment() { return _Color; }
)");
  EXPECT_EQ(file.name, "Test/With Blank");
  EXPECT_EQ(file.renderQueue, 2450);
  EXPECT_EQ(file.GetTag("RenderType"), "Glow");
  ASSERT_EQ(file.properties.size(), 4u);
  // The comment behind the last number must not become part of the value. Properties keep the
  // order of the text, on which these indices rely.
  EXPECT_EQ(file.properties[1].start, (Vector4{1, 0.5f, 0, 1}));
  EXPECT_TRUE(file.properties[2].isGlobal);
  EXPECT_EQ(file.properties[3].count, 3);
  ASSERT_EQ(file.passes.size(), 2u);
  EXPECT_EQ(file.passes[0].blend, ShaderFile::Blend::Add);
  // The first word after "replaces" is the tag, only the others are values.
  EXPECT_THAT(file.passes[0].values, ElementsAre("Opaque", "Glow"));
  EXPECT_EQ(file.passes[0].fragment.line, 17u);
  EXPECT_EQ(file.passes[1].vertex.text, "void Vertex() {}\n");
}

TEST_F(ShaderTest, AFaultIsToldWithItsLine) {
  // The last three faults concern a whole pass or the whole file, so their texts name no line.
  const std::pair<const char*, const char*> cases[] = {
      {"shader A\ncolour _X\n", "line 2: \"colour\" is none of float, floats, vector, color, texture"},
      {"shader A\nqueue high\n", "line 2: \"high\" is no number"},
      {"shader A\nfloat _X\nfloat _X\n", "line 3: there are two properties \"_X\""},
      {"shader A\n\npass\nblend\n", "line 4: something is missing after \"blend\""},
      {"shader A\npass\nblend half\n", "line 3: \"half\" is none of none, alpha"},
      {"shader A\npass\ncull none\n", "a pass has no fragment code"},
      {"pass\nfragment\n", "the shader has no name"},
      {"shader A\n", "the shader has no pass"},
  };
  for (const auto& [text, error] : cases) {
    // The matcher calls the function itself to catch what it throws, so the reading is wrapped in
    // a lambda.
    EXPECT_THAT([&] { ReadShaderFile(text); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr(error)));
  }
}

TEST_F(ShaderTest, TheSampleShadersCompileInEveryForm) {
  const LogCapture log;
  // Programs are compiled here without the painter, so the context has to be made current by hand.
  Context().MakeCurrent();
  Programs programs;
  size_t count = 0;
  for (const std::string& name : UseSampleShaders()) {
    DrawnShader* const shader = programs.Find(Shader::Find(name));
    ASSERT_TRUE(shader) << name;
    for (const ShaderFile::Pass& pass : shader->file.passes) {
      // A form is a set of bits. Multiplying a constant puts a number into its field, such as 2
      // for the fog; "| 0u" gives single constants the same unsigned type as the rest of the list.
      for (const uint32_t form :
           {0u, ProgramVariant::kSkinned | ProgramVariant::kLightmap | ProgramVariant::kFog * 2u,
            ProgramVariant::kProjected | ProgramVariant::kSkinned | ProgramVariant::kDetail * 2u,
            ProgramVariant::kScreen | 0u, ProgramVariant::kSky | 0u, ProgramVariant::kLamps | 0u,
            ProgramVariant::kScreen | ProgramVariant::kUnset * 0xffu,
            ProgramVariant::kClips * 4u | ProgramVariant::kKeywords}) {
        programs.Get(*shader, pass, form);
        ++count;
      }
    }
  }
  // Faults in shader code are logged, not thrown, so the captured lines tell what failed.
  for (const auto& line : log.Lines()) ADD_FAILURE() << line.text;
  // Guards against a folder with hardly any shaders, where the loops would pass without a check.
  // With 8 forms per pass it takes at least 13 passes.
  EXPECT_GT(count, 100u);
}

TEST_F(ShaderTest, OneThatDoesNotCompileIsLoggedOnceAndDrawsPlainly) {
  UseShader("shader Test/Broken\npass\nfragment\nvec4 Fragment() {\n  return nothing;\n}\n");
  AddCamera(kBlack);
  AddBox({}, {4, 4, 4}, &MakeMaterial("Test/Broken", kGreen));
  const LogCapture log;
  painter.DrawFrame();
  // The second frame needs the same program again, but must not log the fault again.
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kGreen));
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_THAT(log.Lines()[0].text, HasSubstr("Test.shader, line 5: "));
}

TEST_F(ShaderTest, AValueComesFromTheMaterialOrAllOrTheShader) {
  UseShader(R"(shader Test/Values
vector _Own
vector _Given 0 1 0 0
global vector _Shared 0 0 1 0
pass
fog off
fragment
vec4 Fragment() { return vec4((_Own + _Given + _Shared).rgb, 1.0); }
)");
  AddCamera(kBlack);
  Material& material = MakeMaterial("Test/Values");
  AddBox({}, {4, 4, 4}, &material);
  painter.DrawFrame();
  // _Own has no start value and counts as zero, so green comes from _Given and blue from the start
  // value of _Shared.
  EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{0, 1, 1, 1}));
  // A value set for all replaces the shader's start value: blue goes, and red now comes from the
  // material.
  settings_.globals.Set("_Shared", Vector4{});
  material.SetVector("_Own", {1, 0, 0, 0});
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{1, 1, 0, 1}));
}

TEST_F(ShaderTest, AFullScreenPassReadsTheStartColourOfATextureUntilOneIsSet) {
  // Red and green are samples of the mask and blue is the width of one texel. The unset mask is
  // white and one texel wide, which gives 1 for all three. The black texture declared first would
  // show if the wrong one were read.
  UseShader(R"(shader Test/Mask
texture _Other black
texture _Mask white
pass
fragment
vec4 Fragment() { return vec4(Mask().r, Mask(uv).g, _Mask_texel.x, 1.0); }
)");
  Material& material = MakeMaterial("Test/Mask");
  painter.Copy(nullptr, nullptr, &material);
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kWhite));
  const auto mask = PixelTexture::Make(2, 2, PixelTexture::Format::Rgba);
  std::ranges::fill(mask->ChangePixels(), 0);
  material.SetTexture("_Mask", mask.get());
  painter.Copy(nullptr, nullptr, &material);
  // The mask is two texels wide now, so blue is 1 / 2.
  EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{0, 0, 0.5f, 1}));
}

TEST_F(ShaderTest, ItDrawsAsMuchAsItMayAndKnowsTheScenesAge) {
  UseShader(R"(shader Test/Detail
pass
fog off
fragment
vec4 Fragment() { return vec4(float(DETAIL) / 300.0, sceneTime, 0.0, 1.0); }
)");
  AddCamera(kBlack);
  AddBox({}, {4, 4, 4}, &MakeMaterial("Test/Detail"));
  world.Frame(0.5);
  // DETAIL follows the limit: 200 / 300 shows as 0.667. It does not fall below 100, so a limit of
  // 0 looks like one of 100.
  for (const auto& [most, shown] : {std::pair(300, 1.0f), {200, 0.667f}, {100, 0.333f}, {0, 0.333f}}) {
    Shader::Find("Test/Detail")->maximumLOD = most;
    painter.DrawFrame();
    EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{shown, 0.5f, 0, 1})) << most;
  }
}

}  // namespace
}  // namespace engine::draw
