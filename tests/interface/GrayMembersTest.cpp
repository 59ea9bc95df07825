/*
 * Turns a sprite gray through UILuaHelper in a world with bundles and checks which atlas it holds
 * afterwards. TurnGray names the sprite's atlas, asks for gray and lets three frames pass; a test
 * that expects a gray atlas must write the bundle with that name first.
 */
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Types.h"
#include "interface/GrayAtlas.h"
#include "interface/scripts/UILuaHelper.h"
#include "tests/VTPackSystem/BundleFixture.h"

namespace interface {
namespace {

class GraySpriteTest : public VTPackSystem::BundleTest {
 protected:
  GraySpriteTest() {
    engine::RegisterSceneTypes();
    engine::ui::RegisterTypes();
    atlas_.sprites = {{"coin", {0, 0, 30, 24}, {}, {}}};
    sprite_ = &world.CreateObject("icon").AddComponent<engine::ui::Sprite>();
    sprite_->SetAtlas(&atlas_);
  }
  std::string TurnGray(const std::string& atlas) {
    atlas_.name = atlas;
    UILuaHelper::SetSpriteGray(sprite_, true);
    Frames(3);
    return sprite_->GetAtlas() ? sprite_->GetAtlas()->name : "none";
  }

  struct Game final : VTPackSystem::TestGame {
    std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& name, engine::Object* atlas) override {
      // The qualified name calls the free function; without it the call would find this method and
      // recurse.
      return interface::MakeGrayAtlas(name, atlas);
    }
  } grayGame_;
  engine::Atlas atlas_;
  engine::ui::Sprite* sprite_ = nullptr;
};

TEST_F(GraySpriteTest, StaysGrayWhenTheMatchIsOver) {
  Write("icons.ab", {{engine::ContentKind::Record, "icons",
                      R"({"type": "Engine.Atlas", "fields": {"sprites": [{"name": "coin"}]}})"}});
  EXPECT_EQ(TurnGray("icons"), "iconsGray");
  // A sprite that still shows the gray atlas must keep it when the scene is cleared.
  manager->ClearScene(nullptr);
  Frames(1);
  ASSERT_TRUE(sprite_->GetAtlas());
  EXPECT_EQ(sprite_->GetAtlas()->name, "iconsGray");
}

TEST_F(GraySpriteTest, StaysVisibleWithoutAGrayAtlas) {
  const engine::LogCapture quiet;
  // No bundle holds this atlas, so the sprite keeps the one it had instead of losing its picture.
  EXPECT_EQ(TurnGray("nowhere"), "nowhere");
}

}  // namespace
}  // namespace interface
