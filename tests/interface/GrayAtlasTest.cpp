/*
 * Builds an atlas with one sprite, a texture and a material, passes it to MakeGrayAtlas and checks
 * that the result shares the pictures but draws with the gray shader.
 */
#include "interface/GrayAtlas.h"

#include <gtest/gtest.h>

#include "engine/scene/SceneTypes.h"
#include "engine/scene/assets/Atlas.h"

namespace interface {
namespace {

TEST(GrayAtlas, ShowsTheSamePicturesWithAShaderOfItsOwn) {
  engine::RegisterSceneTypes();
  engine::ShaderTable table;
  // The gray shader's name is the plain one's with " Gray" added. Both are in the table before
  // Find asks for the first and MakeGrayAtlas needs the second.
  table.shaders = {{"Unlit/Transparent Colored", 3000, {}}, {"Unlit/Transparent Colored Gray", 3000, {}}};
  table.Apply();
  const auto material = engine::Material::Make(engine::Shader::Find("Unlit/Transparent Colored"));
  engine::Texture texture;
  const std::unique_ptr<engine::Object> raw = engine::TypeOf<engine::Atlas>().Create();
  auto& atlas = static_cast<engine::Atlas&>(*raw);
  atlas.material = material.get();
  atlas.texture = &texture;
  atlas.sprites = {{"coin", {0, 0, 30, 24}, {}, {}}};

  const auto made = MakeGrayAtlas("iconsGray", &atlas);
  const auto& gray = static_cast<const engine::Atlas&>(*made);
  EXPECT_EQ(gray.name, "iconsGray");
  EXPECT_NE(gray.Find("coin"), nullptr);
  EXPECT_EQ(gray.GetTexture(), &texture);
  EXPECT_EQ(gray.material->GetShaderName(), "Unlit/Transparent Colored Gray");
  // The source keeps its shader, so the gray atlas needs a material of its own instead of a change
  // to the shared one.
  EXPECT_EQ(material->GetShaderName(), "Unlit/Transparent Colored");
  // A null source gives an empty atlas, not a null pointer.
  EXPECT_TRUE(static_cast<const engine::Atlas&>(*MakeGrayAtlas("x", nullptr)).sprites.empty());
}

}  // namespace
}  // namespace interface
