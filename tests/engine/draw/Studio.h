// A small scene and a `Painter`, for tests that check the drawn picture.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SurfacelessContext.h"
#include "tests/engine/draw/Shapes.h"

namespace engine::draw {

class Studio : public testing::Test {
 protected:
  // Stores the settings that tests start from: full ambient light, so that things show their own
  // colour without a lamp, and a Screen of the same size as the surface.
  Studio() : resized_({160, 90}) {
    RegisterSceneTypes();
    settings_.ambientLight = {1, 1, 1, 1};
    screen_.width = 160;
    screen_.height = 90;
  }

  // The camera stands at z = -10 and looks along +z, so things around the origin are in view.
  Camera& AddCamera(Color background, float depth = 0) {
    Camera& camera = world.CreateObject("Camera").AddComponent<Camera>();
    camera.settings.clearFlags = Camera::ClearFlags::SolidColor;
    camera.settings.backgroundColor = background;
    camera.settings.depth = depth;
    camera.GetTransform().SetPosition({0, 0, -10});
    return camera;
  }

  // The fixture owns the material. The list holds pointers, so a returned reference stays valid
  // when more materials are added.
  Material& MakeMaterial(std::string_view shader, Color color = {}) {
    materials_.push_back(Material::Make(Shader::Find(shader)));
    materials_.back()->SetColor("_Color", color);
    return *materials_.back();
  }

  // Makes a new mesh for each box, so a test may change one without touching others. The renderer
  // only points to the mesh, which the fixture keeps.
  MeshRenderer& AddBox(Vector3 position, Vector3 size, Material* material = nullptr) {
    meshes_.push_back(MakeObject<Mesh>());
    meshes_.back()->SetData(MakeBox(size));
    SceneObject& object = world.CreateObject("Box");
    object.GetTransform().SetPosition(position);
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.sharedMesh = meshes_.back().get();
    if (material) renderer.SetMaterial(material);
    return renderer;
  }

  // From the bottom left, as shares of the screen.
  Color At(float x, float y) {
    // Reads the whole screen at each call. Both shares must stay below 1: at a width of 160, 0.5
    // is pixel 80, but 1 would be pixel 160, just outside.
    const PixelImage picture = painter.ReadScreen();
    const auto pixel = picture.At(static_cast<int32_t>(x * static_cast<float>(picture.width)),
                                  static_cast<int32_t>(y * static_cast<float>(picture.height)));
    return {static_cast<float>(pixel[0]) / 255, static_cast<float>(pixel[1]) / 255,
            static_cast<float>(pixel[2]) / 255, static_cast<float>(pixel[3]) / 255};
  }

  // Compares the screen with a picture of this folder. Compilers and drivers differ a little in rounding and
  // at edges. KEEP_PICTURES=1 stores what is drawn instead.
  void ExpectPicture(const std::string& name) {
    const std::filesystem::path path = "tests/engine/draw/pictures/" + name + ".png";
    // The new picture is stored before the comparison reads it, so a run with KEEP_PICTURES
    // compares the drawing with itself.
    if (std::getenv("KEEP_PICTURES")) painter.SavePicture(path);
    const PixelImage wanted = ReadPicture(ReadFile(path)), drawn = painter.ReadScreen();
    ASSERT_EQ(wanted.width, drawn.width);
    ASSERT_EQ(wanted.height, drawn.height);
    size_t off = 0;
    for (size_t i = 0; i < wanted.rgba.size(); i += 4) {
      int32_t most = 0;
      // The largest difference of red, green and blue decides; alpha is left out.
      for (size_t k = 0; k < 3; ++k) most = std::max(most, std::abs(wanted.rgba[i + k] - drawn.rgba[i + k]));
      off += most > 12;
    }
    // Four bytes are one pixel, hence the factor. At 320 x 180 the limit of 0.005 allows 288
    // differing pixels.
    const double share = static_cast<double>(off) * 4 / static_cast<double>(wanted.rgba.size());
    const std::filesystem::path seen = std::filesystem::temp_directory_path() / (name + ".png");
    if (share > 0.005) painter.SavePicture(seen);
    EXPECT_LE(share, 0.005) << "of the pixels differ; what was drawn is in " << seen;
  }

  World world;

 private:
  // Resizes the shared context as a member, because members are made in the order of their
  // declaration: this way the size is right before the painter is made.
  struct Size {
    explicit Size(Vector2Int size) { Context().Resize(size); }
  };

 protected:
  // Making one takes longer than most tests.
  static SurfacelessContext& Context() {
    // One context serves the tests of a process, so its size carries over from one to the next and
    // has to be set for each.
    static SurfacelessContext context({160, 90});
    return context;
  }

  RenderSettings settings_;
  Screen screen_;

 private:
  ServiceStandIn<RenderSettings> replaceSettings_{settings_};
  ServiceStandIn<Screen> replaceScreen_{screen_};
  Size resized_;
  std::vector<std::unique_ptr<Material>> materials_;
  std::vector<std::unique_ptr<Mesh>> meshes_;

 protected:
  // Made last and destroyed first, while the context, settings, materials and meshes still exist.
  Painter painter{Context()};
};

// The tolerance of 0.02 is about 5 of 255 steps. Alpha is not compared.
inline bool IsNear(Color a, Color b) {
  const auto near = [](float x, float y) { return std::abs(x - y) < 0.02f; };
  return near(a.r, b.r) && near(a.g, b.g) && near(a.b, b.b);
}

// Writes the drawn colour into the message when a check fails.
MATCHER_P(Shows, color, "") {
  *result_listener << arg.r << ", " << arg.g << ", " << arg.b;
  return IsNear(arg, color);
}

inline constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kBlack{0, 0, 0, 1},
    kWhite{1, 1, 1, 1};

}  // namespace engine::draw
