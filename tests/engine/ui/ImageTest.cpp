/*
 * Checks the geometry of sprites and pictures by the corners that Fill puts out, four for each
 * quad, without drawing anything. The fixture makes a sprite of 100 x 80 from a small atlas, and a
 * test changes its kind or settings, fills a new list and compares places, texture coordinates and
 * the covered area.
 */
#include "engine/ui/Image.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Types.h"

namespace engine::ui {
namespace {

using Corners = std::vector<QuadBatch::Corner>;

// Adds up the cross products along the edges of each quad, which gives twice its area. Quads that
// run clockwise count as positive and others as negative, and places covered twice count twice.
float AreaOf(const Corners& corners) {
  float twice = 0;
  for (size_t i = 0; i < corners.size(); i += 4) {
    for (size_t k = 0; k < 4; ++k) {
      const Vector3 a = corners[i + k].position, b = corners[i + (k + 1) % 4].position;
      twice += a.y * b.x - a.x * b.y;
    }
  }
  return twice / 2;
}

class ImageTest : public testing::Test {
 protected:
  // Members are built in the order of their declaration. The sprite comes last, because Make
  // already uses the world, the texture and the atlas.
  ImageTest() : sprite(Make()) {}
  Sprite& Make() {
    RegisterTypes();
    texture.width = 200;
    texture.height = 100;
    atlas.texture = &texture;
    atlas.sprites = {{"box", {20, 10, 40, 20}, {4, 3, 2, 1}, {}},
                     {"cut", {0, 0, 30, 20}, {}, {10, 0, 0, 20}}};
    Sprite& made = world.CreateObject("sprite").AddComponent<Sprite>();
    made.SetAtlas(&atlas);
    made.SetSpriteName("box");
    made.SetSize(100, 80);
    return made;
  }
  static Corners Draw(Widget& widget) {
    Corners corners;
    widget.Fill(corners);
    return corners;
  }
  Corners Draw() { return Draw(sprite); }

  World world;
  Texture texture;
  Atlas atlas;
  Sprite& sprite;
};

TEST_F(ImageTest, ShowsItsPartOfTheAtlas) {
  const Corners corners = Draw();
  ASSERT_EQ(corners.size(), 4u);
  EXPECT_EQ(corners[0].position, (Vector3{-50, -40, 0}));
  // The atlas counts from the top and texture coordinates from the bottom: 20 / 200 = 0.1 and 1 -
  // (10 + 20) / 100 = 0.7.
  EXPECT_EQ(corners[0].uv, (Vector2{0.1f, 0.7f}));
  EXPECT_EQ(corners[2].uv, (Vector2{0.3f, 0.9f}));
  sprite.SetSpriteName("cut");
  // With its left-out edges the sprite is 40 x 40, stretched by 2.5 and 2. The 10 pixels on the
  // left become 25 and the 20 at the top become 40, which stay empty.
  EXPECT_EQ(Draw()[0].position, (Vector3{-25, -40, 0})) << "with the edges that the atlas left out";
  EXPECT_EQ(Draw()[2].position, (Vector3{50, 0, 0}));
  sprite.SetSpriteName("none");
  EXPECT_TRUE(Draw().empty());
}

TEST_F(ImageTest, KeepsTheBordersOfASlicedOne) {
  sprite.SetKind(Image::Kind::Sliced);
  Corners corners = Draw();
  ASSERT_EQ(corners.size(), 36u);
  EXPECT_FLOAT_EQ(AreaOf(corners), 8000);
  EXPECT_EQ(corners[2].position, (Vector3{-46, -37, 0}));
  EXPECT_EQ(corners[2].uv, (Vector2{0.12f, 0.73f}));
  EXPECT_EQ(corners[34].position, (Vector3{50, 40, 0}));
  sprite.SetCenterShown(false);
  EXPECT_EQ(Draw().size(), 32u);
  sprite.SetSize(3, 80);
  corners = Draw();
  // The side borders of 4 and 2 don't fit into 3 and shrink to 2 and 1. Nothing is left for the
  // middle column, so 6 of the 9 quads remain.
  EXPECT_FLOAT_EQ(AreaOf(corners), 240) << "the borders share what there is";
  EXPECT_EQ(corners.size(), 24u);
}

TEST_F(ImageTest, RepeatsATiledOneAndCutsTheLast) {
  sprite.SetKind(Image::Kind::Tiled);
  const Corners corners = Draw();
  // Tiles of 40 x 20 need 3 columns, the last of them half as wide, and 4 rows.
  ASSERT_EQ(corners.size(), 3 * 4 * 4u);
  EXPECT_FLOAT_EQ(AreaOf(corners), 8000);
  EXPECT_EQ(corners[10].uv, (Vector2{0.2f, 0.9f})) << "half of the third tile";
}

TEST_F(ImageTest, FillsAsMuchAsItIsTold) {
  using Direction = Image::FillDirection;
  sprite.SetKind(Image::Kind::Filled);
  sprite.SetSize(100, 100);
  for (const auto direction : {Direction::Horizontal, Direction::Vertical, Direction::Radial90,
                               Direction::Radial180, Direction::Radial360}) {
    for (const bool inverted : {false, true}) {
      sprite.SetFillDirection(direction);
      sprite.SetFillInverted(inverted);
      for (const float amount : {0.0f, 0.5f, 1.0f}) {
        sprite.SetFillAmount(amount);
        EXPECT_NEAR(std::abs(AreaOf(Draw())), amount * 10000, 1)
            << static_cast<int>(direction) << inverted << amount;
      }
    }
  }
  // A quarter clockwise from above.
  sprite.SetFillInverted(false);
  sprite.SetFillAmount(0.25f);
  // The loop above left the direction at Radial360, so this quarter is the upper right one.
  for (const auto& corner : Draw()) {
    EXPECT_GE(corner.position.x, -0.001f);
    EXPECT_GE(corner.position.y, -0.001f);
  }
  sprite.SetFillAmount(7);
  EXPECT_EQ(sprite.GetFillAmount(), 1);
  sprite.SetFillAmount(std::nanf(""));
  EXPECT_EQ(sprite.GetFillAmount(), 0);
}

TEST_F(ImageTest, APictureShowsAPartOfItsTexture) {
  Picture& picture = world.CreateObject("picture").AddComponent<Picture>();
  EXPECT_TRUE(Draw(picture).empty());
  picture.SetMainTexture(&texture);
  picture.SetUvRect({0.5f, 0, 2, 1});
  EXPECT_EQ(Draw(picture)[2].uv, (Vector2{2.5f, 1}));
  picture.SetMainTexture(nullptr);
  const auto material = Material::Make(nullptr);
  picture.SetMaterial(material.get());
  EXPECT_EQ(Draw(picture).size(), 4u) << "the material may need no texture";
}

TEST_F(ImageTest, TheAtlasMaterialDrawsASpriteThatHasNone) {
  EXPECT_EQ(sprite.GetMaterial(), nullptr);
  const auto grey = Material::Make(nullptr), own = Material::Make(nullptr);
  atlas.material = grey.get();
  EXPECT_EQ(&sprite.GetDrawnMaterial(), grey.get());
  sprite.SetMaterial(own.get());
  EXPECT_EQ(sprite.GetMaterial(), own.get());
}

}  // namespace
}  // namespace engine::ui
