// How objects are lit when they are scaled or mirrored, how a target that has grown is filled, and shadows
// that darken each pixel only once.
#include "engine/scene/rendering/Light.h"
#include "tests/engine/draw/Studio.h"

namespace engine::draw {
namespace {

class SurfaceTest : public Studio {
 protected:
  // The centre of the screen, where a thing of this shape and scale stands in the light of a low sun.
  float LightOn(bool skinned, Vector3 scale) {
    MeshData data = MakeBox({1, 1, 1});
    if (skinned) {
      data.influences.assign(data.vertices.size(), {{0, 0, 0, 0}, {1, 0, 0, 0}});
      data.bindPoses = {Matrix()};
    }
    const auto mesh = MakeObject<Mesh>();
    mesh->SetData(data);
    SceneObject& object = world.CreateObject("Box");
    Transform& turned = world.CreateObject("Turned", &object.GetTransform()).GetTransform();
    object.GetTransform().SetLocalScale(scale);
    // An edge towards the camera, so that the scale changes the slope of the faces.
    turned.SetLocalEulerAngles({0, 45, 0});
    if (skinned) {
      auto& skin = turned.GetSceneObject().AddComponent<SkinnedMeshRenderer>();
      skin.sharedMesh = mesh.get();
      skin.localBounds = mesh->bounds;
      skin.bones = {&turned};
    } else {
      turned.GetSceneObject().AddComponent<MeshRenderer>().sharedMesh = mesh.get();
    }
    painter.DrawFrame();
    world.DestroyNow(object);
    return At(0.51f, 0.5f).r;
  }
};

TEST_F(SurfaceTest, ScaledAndMirroredThingsAreLitAsTheyLie) {
  AddCamera(kGreen);
  settings_.ambientLight = kBlack;
  Light& sun = world.CreateObject("Sun").AddComponent<Light>();
  sun.type = Light::Kind::Directional;
  const std::pair<Vector3, float> cases[] = {
      {{3, 3, 3}, 0.707f},
      {{-3, 3, 3}, 0.707f},    // not its dark inside
      {{6, 3, 1.5f}, 0.970f},  // a slope of 1 in 4
      {{-6, 3, 1.5f}, 0.970f},
  };
  for (const auto& [scale, light] : cases) {
    EXPECT_NEAR(LightOn(false, scale), light, 0.02f) << ToText(scale);
    EXPECT_NEAR(LightOn(true, scale), light, 0.02f) << ToText(scale) << ", with bones";
  }
}

TEST_F(SurfaceTest, ATargetThatGrewIsFilledWhole) {
  const auto target = MakeObject<RenderTexture>(), white = MakeObject<RenderTexture>();
  target->width = target->height = white->width = white->height = 16;
  Camera& camera = AddCamera(kWhite);
  for (const auto& one : {target.get(), white.get()}) {
    camera.settings.targetTexture = one;
    painter.Render(camera);  // with depth
  }
  target->width = target->height = 64;
  painter.Copy(white.get(), target.get());
  painter.Copy(target.get(), nullptr);
  EXPECT_EQ(At(0.9f, 0.9f).r, 1);
}

TEST_F(SurfaceTest, AShadowDarkensEachPixelOfTheScreenOnce) {
  UseShader(R"(shader Test/Once
queue 2900
pass
blend multiply
depth test
once on
fragment
vec4 Fragment() { return vec4(0.5); }
)");
  AddCamera(kWhite);
  Material& shadow = MakeMaterial("Test/Once");
  AddBox({0, 0, 0}, {4, 4, 1}, &shadow);
  AddBox({0, 0, 2}, {4, 4, 1}, &shadow);
  painter.DrawFrame();
  EXPECT_NEAR(At(0.5f, 0.5f).r, 0.5f, 0.02f);
}

}  // namespace
}  // namespace engine::draw
