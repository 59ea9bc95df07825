/*
 * Lights the face of one large box with point lamps, spots or light probes and compares single
 * pixels of the drawn frame. The fixture makes the scene dark, each test adds its lamps, and Draw
 * renders anew before it reads, so changes between two calls show.
 */
#include "engine/scene/rendering/Light.h"
#include "tests/engine/draw/Studio.h"

namespace engine::draw {
namespace {

class LampsTest : public Studio {
 protected:
  // Without ambient light an unlit face is black, while the blue background would give away a view
  // that misses the box.
  LampsTest() {
    settings_.ambientLight = kBlack;
    AddCamera(kBlue);
    AddBox({0, 0, 1}, {100, 100, 2});  // its face lies at z = 0
  }
  Light& AddLamp(Vector3 position, Color color) {
    Light& lamp = world.CreateObject("Lamp").AddComponent<Light>();
    lamp.GetTransform().SetPosition(position);
    lamp.color = color;
    lamp.range = 4;
    lamp.intensity = 4;
    return lamp;
  }
  Color Draw(float x = 0.5f) {
    painter.DrawFrame();
    return At(x, 0.5f);
  }
};

TEST_F(LampsTest, ALampShinesAsFarAsItReaches) {
  Light& lamp = AddLamp({0, 0, -1}, kRed);
  EXPECT_THAT(Draw(), Shows(kRed));
  EXPECT_THAT(Draw(0.05f), Shows(kBlack)) << "too far off";
  lamp.intensity = 0.5f;
  // Intensity 4 was cut off at full red; at 0.5 about 0.44 is left, so the loss over the distance
  // can be seen.
  EXPECT_NEAR(Draw().r, 0.5f * 0.88f, 0.02f);
  lamp.cullingMask = {0};
  EXPECT_THAT(Draw(), Shows(kBlack)) << "another layer's";
}

TEST_F(LampsTest, ASpotShinesWhereItLooks) {
  Light& lamp = AddLamp({0, 0, -1}, kGreen);
  lamp.type = Light::Kind::Spot;
  lamp.spotAngle = 40;
  EXPECT_THAT(Draw(), Shows(kGreen));
  EXPECT_THAT(Draw(0.6f), Shows(kBlack)) << "beside its cone";
  lamp.GetTransform().SetEulerAngles({0, 180, 0});
  EXPECT_THAT(Draw(), Shows(kBlack));
}

TEST_F(LampsTest, TheStrongestCount) {
  AddLamp({0, 0, -1}, kRed);
  AddLamp({0, 0, -1}, kGreen).intensity = 5;
  AddLamp({50, 0, -1}, kBlue).intensity = 3;
  EXPECT_THAT(Draw(), Shows(Color{1, 1, 0, 1}));
  // By intensity the order is green 5, red 4, blue 3, so a single lamp leaves green.
  settings_.pixelLightCount = 1;
  EXPECT_THAT(Draw(), Shows(kGreen));
}

TEST_F(LampsTest, ThingsTakeTheLightOfTheProbesAroundThem) {
  const auto probes = MakeObject<LightProbes>();
  probes->probes = {{{0, 0, 1}, kGreen}, {{50, 0, 0}, kRed}};
  settings_.lightProbes = probes.get();
  EXPECT_THAT(Draw(), Shows(kGreen));
  Renderer::Get()[0]->useLightProbes = false;
  EXPECT_THAT(Draw(), Shows(kBlack));
}

}  // namespace
}  // namespace engine::draw
