// Components that draw widgets and effects with their own materials.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "interface/Types.h"
#include "interface/materials/AnimateTiledTextureSheet.h"
#include "interface/materials/CharactorImageMask.h"
#include "interface/materials/ColorMask.h"
#include "interface/materials/ColorMaskX.h"
#include "interface/materials/UISpecialEffect.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using engine::Material;
using engine::SceneObject;
using engine::ui::Picture;

// Puts one picture on a panel and registers the shaders whose names the tests expect to find in
// use. A test adds a component to the picture or to an effect, lets frames pass, and reads the
// material that results.
class MaterialsTest : public testing::Test, protected engine::ui::Page {
 protected:
  MaterialsTest() {
    RegisterTypes();
    engine::ShaderTable shaders;
    for (const char* name : {"Unlit/Transparent Colored", "Unlit/Transparent Colored Gray",
                             "Custom/QJ/ColorMask", "Custom/QJ/CharactorImageMask",
                             "Hidden/Unlit/Transparent Masked 1", "Hidden/Unlit/Transparent Colored Gray 1"})
      shaders.shaders.push_back({name, 3000, {}});
    shaders.Apply();
    picture.SetMainTexture(&texture);
  }
  // Step runs first, so that the panels are refreshed with what the components changed in that
  // frame.
  void Draw() {
    Step();
    engine::ui::Panel::RefreshAll();
  }
  std::string ShaderName() const { return picture.GetShader() ? picture.GetShader()->name : ""; }

  engine::Texture texture;
  SceneObject& object = world.CreateObject("picture", &panel.GetTransform());
  Picture& picture = object.AddComponent<Picture>();
};

TEST_F(MaterialsTest, AMaskDrawsItsPictureAndGivesItBack) {
  texture.width = texture.height = 8;
  // Set before the mask is added, so that the mask has something to take over: the gray shader
  // shows up as _IsGray 1, and it must be back once the mask is disabled.
  picture.SetShader(engine::Shader::Find("Unlit/Transparent Colored Gray"));
  auto& mask = object.AddComponent<ColorMask>();
  mask.circleMode = true;
  mask.radius = 0.3f;
  Draw();
  // A Ref turns empty when its object is destroyed, which lets the last check see that the
  // material goes with its mask.
  const engine::Ref<Material> material = picture.GetMaterial();
  ASSERT_TRUE(material);
  EXPECT_EQ(material->GetShaderName(), "Custom/QJ/ColorMask");
  EXPECT_EQ(material->GetFloat("_Radius"), 0.3f);
  EXPECT_EQ(material->GetFloat("_IsGray"), 1);
  mask.radius = 0.4f;
  Draw();
  EXPECT_EQ(material->GetFloat("_Radius"), 0.4f);
  mask.SetEnabled(false);
  EXPECT_EQ(picture.GetMaterial(), nullptr);
  EXPECT_EQ(ShaderName(), "Unlit/Transparent Colored Gray");
  world.DestroyNow(mask);
  world.Frame(0.02);
  EXPECT_FALSE(material);
}

TEST_F(MaterialsTest, APortraitStaysUntilThereIsAnother) {
  engine::Texture portrait;
  auto& mask = object.AddComponent<CharactorImageMask>();
  mask.SetCharactorTex(&portrait);
  mask.SetCharactorTex(nullptr);
  EXPECT_EQ(picture.GetMaterial()->GetTexture("_CharactorTex"), &portrait);
  EXPECT_EQ(picture.GetMaterial()->GetFloat("_Lum"), 0.7f);
}

TEST_F(MaterialsTest, AMaskFromOutsideIsUpdatedOnDemand) {
  auto& mask = object.AddComponent<ColorMaskX>();
  EXPECT_EQ(ShaderName(), "Hidden/Unlit/Transparent Masked 1");
  mask.rectMode = true;
  Step();
  EXPECT_EQ(picture.GetMaterial()->GetFloat("_RectMode"), 0);
  mask.Execute();
  Step();
  EXPECT_EQ(picture.GetMaterial()->GetFloat("_RectMode"), 1);
  // The second round would fail if the mask, when enabled again, remembered its own shader as the
  // one to give back.
  for (int i = 0; i < 2; ++i) {
    mask.SetEnabled(false);
    EXPECT_EQ(ShaderName(), "Unlit/Transparent Colored");
    mask.SetEnabled(true);
    EXPECT_EQ(ShaderName(), "Hidden/Unlit/Transparent Masked 1");
  }
}

TEST_F(MaterialsTest, ASheetBeginsWithItsSecondRow) {
  const auto shared = Material::Make(nullptr);
  SceneObject& effect = world.CreateObject("effect");
  auto& renderer = effect.AddComponent<engine::MeshRenderer>();
  renderer.SetMaterial(shared.get());
  int32_t ends = 0;
  // Plays one sheet to its end and notes the cell before each frame. The offset times the columns
  // gives the column, and 10 is added for a positive y: in a sheet of 4 by 2, an offset of (0.25,
  // 0.5) becomes 1 + 10 = 11.
  const auto play = [&](int32_t columns, int32_t rows) {
    auto& sheet = static_cast<AnimateTiledTextureSheet&>(
        effect.AddComponent(engine::TypeOf<AnimateTiledTextureSheet>(), [&](engine::Component& made) {
          auto& fields = static_cast<AnimateTiledTextureSheet&>(made);
          // These are set while the component is being added, since the sheet needs them as soon
          // as it starts.
          fields._columns = columns;
          fields._rows = rows;
          fields._playOnce = fields._enableEvents = fields._newMaterialInstance = true;
        }));
    sheet.RegisterCallback([&] { ++ends; });
    std::vector<float> cells;
    for (int i = 0; i < 20 && sheet.IsPlaying(); ++i) {
      const engine::Vector2 at = renderer.GetSharedMaterial()->GetTextureOffset("_MainTex");
      cells.push_back(at.x * static_cast<float>(columns) + (at.y > 0 ? 10 : 0));
      // Long enough for one step to the next cell and too short for two, as the expected lists
      // name each cell once.
      world.Frame(0.1001);
    }
    // The next call adds another sheet to the same object, and two would both move the renderer's
    // texture.
    world.DestroyNow(sheet);
    return cells;
  };
  // Those that stand in the upper half of the picture count from 10.
  EXPECT_THAT(play(4, 2), testing::ElementsAre(10, 11, 12, 13, 0, 1, 2, 3));
  EXPECT_EQ(ends, 1);
  EXPECT_THAT(play(3, 1), testing::ElementsAre(0, 1, 2)) << "with one row there is only the first";
  EXPECT_EQ(ends, 2);
}

TEST_F(MaterialsTest, AnEffectIsDrawnJustBeforeItsWidget) {
  texture.width = texture.height = 8;
  const auto shared = Material::Make(nullptr);
  SceneObject& effect = world.CreateObject("effect");
  auto& renderer = effect.AddComponent<engine::MeshRenderer>();
  renderer.SetMaterial(shared.get());
  auto& place = effect.AddComponent<UISpecialEffect>();
  place.refUI = &picture;
  // Before the first drawing the picture need not have a batch whose queue could be taken. This
  // call merely has to get by without one.
  place.UpdateQueue(false);
  Draw();
  ASSERT_TRUE(picture.GetBatch());
  const int32_t queue = picture.GetBatch()->renderQueue;
  place.UpdateQueue(false);
  EXPECT_EQ(renderer.GetMaterial()->GetRenderQueue(), queue + 1);
  EXPECT_NE(shared->GetRenderQueue(), queue + 1) << "others use it too";
  place.depthMode = UISpecialEffect::DepthMode::InBackOfUI;
  place.UpdateQueue(false);
  EXPECT_EQ(renderer.GetMaterial()->GetRenderQueue(), queue - 1);
}

}  // namespace
}  // namespace interface
