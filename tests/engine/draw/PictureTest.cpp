/*
 * Draws whole scenes with the sample shaders and compares them with stored pictures: a lit scene,
 * clipped widgets and particle effects. Two further tests need no stored picture: one counts
 * living particles after a very long step, the other reads damaged and sound image files. For
 * moving things a test moves the objects, lets the world pass a frame and then draws, so the steps
 * and their lengths are part of the expected picture.
 */
#include "engine/scene/rendering/Light.h"
#include "engine/scene/rendering/ParticleSystem.h"
#include "tests/engine/draw/Studio.h"

namespace engine::draw {
namespace {

class PictureTest : public Studio {
 protected:
  // The surface and the Screen service have to get the same size. The context is shared between
  // tests, but Studio's constructor sets it back to 160 x 90 for the next one.
  PictureTest() {
    UseSampleShaders();
    Context().Resize({320, 180});
    screen_.width = 320;
    screen_.height = 180;
  }

  // A grey check.
  std::unique_ptr<PixelTexture> MakeCheck() {
    auto texture = PixelTexture::Make(8, 8, PixelTexture::Format::Rgba);
    const auto pixels = texture->ChangePixels();
    for (size_t i = 0; i < 64; ++i) {
      // Adding the row number shifts the pattern by one in each row: pixel 0 is 255, pixel 1 is
      // 160, and pixel 8, the first of row 1, gives 1 + 8 = 9 and is 160 as well.
      const uint8_t light = (i / 8 + i) % 2 == 0 ? 255 : 160;
      const uint8_t pixel[] = {light, light, light, 255};
      std::ranges::copy(pixel, &pixels[i * 4]);
    }
    texture->filterMode = Texture::Filter::Point;
    return texture;
  }
};

// A mast made of boxes, which bends with two bones.
MeshData MakeMast() {
  MeshData mast;
  mast.triangles.resize(1);
  for (int32_t i = 0; i < 12; ++i) {
    const MeshData box = MakeBox({0.8f, 0.3f, 0.8f});
    // Taken before the vertices of this box are added, as its indices count from here.
    const auto first = static_cast<uint32_t>(mast.vertices.size());
    // The boxes are 0.3 high and centred at 0, 0.3 and so on up to 3.3, so they touch and the mast
    // reaches from -0.15 to 3.45.
    const float height = 0.3f * static_cast<float>(i);
    for (const Vector3 vertex : box.vertices) {
      mast.vertices.push_back(vertex + Vector3{0, height, 0});
      // The share of the second bone grows with the height: 0 at the foot, where -0.15 is clamped,
      // 0.5 at 1.8 and about 0.96 at the top. The two shares add up to 1.
      const float bent = Clamp01(mast.vertices.back().y / 3.6f);
      mast.influences.push_back({{0, 1, 0, 0}, {1 - bent, bent, 0, 0}});
      mast.colors.push_back(i % 2 == 0 ? Color{1, 1, 1, 1} : Color{0.9f, 0.5f, 0.3f, 1});
    }
    mast.normals.insert(mast.normals.end(), box.normals.begin(), box.normals.end());
    mast.uv.insert(mast.uv.end(), box.uv.begin(), box.uv.end());
    // A box has 24 vertices, so index 0 of the second box becomes 24.
    for (const uint32_t index : box.triangles[0]) mast.triangles[0].push_back(first + index);
  }
  // Both bones rest at the origin of the mesh, so the bind poses change nothing. There has to be
  // one for each bone that the influences name.
  mast.bindPoses = {Matrix(), Matrix()};
  return mast;
}

TEST_F(PictureTest, ASceneWithLightFogSkyLightmapsBonesAndShadows) {
  Camera& camera = AddCamera(kBlack);
  camera.settings.clearFlags = Camera::ClearFlags::Skybox;
  camera.GetTransform().SetPosition({0, 4, -9});
  // The direction depends on where the camera stands, so the position is set first.
  camera.GetTransform().LookAt({0, 1, 0});
  settings_.ambientLight = {0.3f, 0.3f, 0.35f, 1};
  settings_.skybox = &MakeMaterial("Scene/Sky");
  settings_.fog = true;
  settings_.fogMode = RenderSettings::FogMode::Linear;
  settings_.fogColor = {0.75f, 0.85f, 0.95f, 1};
  settings_.fogStartDistance = 10;
  settings_.fogEndDistance = 40;
  Light& sun = world.CreateObject("Sun").AddComponent<Light>();
  sun.type = Light::Kind::Directional;
  sun.intensity = 0.8f;
  sun.GetTransform().SetEulerAngles({50, 30, 0});

  const auto check = MakeCheck();
  Material& ground = MakeMaterial("Scene/Ground", {0.6f, 0.8f, 0.5f, 1});
  ground.SetTexture("_MainTex", check.get());
  ground.SetTextureScale("_MainTex", {10, 10});
  AddBox({0, -0.5f, 20}, {60, 1, 60}, &ground);

  // Half of its lightmap is dark.
  const auto shade = PixelTexture::Make(2, 1, PixelTexture::Format::Rgba);
  std::ranges::fill(shade->ChangePixels(), 255);
  // Only the first three bytes change: the left texel becomes 60, 60, 60 and keeps its alpha of
  // 255, the right one stays white.
  std::ranges::fill(shade->ChangePixels().first(3), 60);
  shade->filterMode = Texture::Filter::Point;
  settings_.lightmaps.push_back({shade.get(), nullptr});
  MeshRenderer& wall =
      AddBox({4, 1, 2}, {2, 2, 2}, &MakeMaterial("Custom/QJ/MoblieDiffuseScene", {0.9f, 0.8f, 0.7f, 1}));
  // AddBox gave the wall a mesh of its own, so a second set of coordinates here does not touch the
  // other boxes. As it equals the first set, each face spans the whole lightmap and is dark where
  // u is below 0.5.
  MeshData data = wall.sharedMesh->GetData();
  data.uv2 = data.uv;
  wall.sharedMesh->SetData(data);
  // The index of the entry that was just added to the settings' lightmaps.
  wall.lightmapIndex = 0;

  AddBox({-6, 1.5f, 14}, {3, 3, 3}, &MakeMaterial("Custom/QJ/MoblieDiffuseScene", {0.9f, 0.3f, 0.3f, 1}));
  AddBox({-3.5f, 1, 2}, {2, 2, 2}, &MakeMaterial("Custom/OcclusionTransparent", {0.4f, 0.6f, 1, 0.5f}));

  const auto mesh = MakeObject<Mesh>();
  mesh->SetData(MakeMast());
  SceneObject& mast = world.CreateObject("Mast");
  auto& skin = mast.AddComponent<SkinnedMeshRenderer>();
  skin.sharedMesh = mesh.get();
  skin.localBounds = mesh->bounds;
  Transform& foot = world.CreateObject("Foot", &mast.GetTransform()).GetTransform();
  Transform& head = world.CreateObject("Head", &foot).GetTransform();
  // Only the upper bone is turned. Vertices follow it by their share, which spreads the 40 degrees
  // over the height as a bend instead of a kink.
  head.SetLocalEulerAngles({0, 0, -40});
  // The order must match the influences of the mast: index 0 is the foot, index 1 the head.
  skin.bones = {&foot, &head};
  skin.SetMaterials(
      {&MakeMaterial("Custom/Character/CharacterGearX", kWhite), &MakeMaterial("Scene/Shadow")});

  auto& line = world.CreateObject("Line").AddComponent<LineRenderer>();
  line.positions = {{-5, 0.2f, -1}, {-2, 0.2f, -2}, {1, 0.2f, -2}, {3, 0.2f, -1}};
  line.startWidth = 0.1f;
  line.endWidth = 0.5f;
  line.startColor = {1, 1, 0, 1};
  line.endColor = {1, 0, 0, 0.5f};
  painter.DrawFrame();
  ExpectPicture("Scene");
}

TEST_F(PictureTest, WidgetsAreClippedSoftlyAndOrdered) {
  Camera& camera = AddCamera({0.2f, 0.2f, 0.25f, 1});
  camera.settings.orthographic = true;
  // This is half of the visible height, so at 180 pixels one unit is one pixel and the numbers
  // below can be read as pixels from the centre.
  camera.settings.orthographicSize = 90;
  SceneObject& page = world.CreateObject("Page");
  // Four corners make one quad: bottom left, top left, top right, bottom right, with texture
  // coordinates that run from 0 to 1 the same way.
  const auto rectangle = [](QuadBatch& batch, Rect rect, Color color) {
    const uint32_t packed = QuadBatch::Pack(color);
    batch.corners.push_back({{rect.x, rect.y, 0}, {0, 0}, packed});
    batch.corners.push_back({{rect.x, rect.y + rect.height, 0}, {0, 1}, packed});
    batch.corners.push_back({{rect.x + rect.width, rect.y + rect.height, 0}, {1, 1}, packed});
    batch.corners.push_back({{rect.x + rect.width, rect.y, 0}, {1, 0}, packed});
  };
  Material& material = MakeMaterial("Unlit/Transparent Colored");
  const auto check = MakeCheck();

  // A turned list in a window with soft edges above and below, inside another with hard ones.
  QuadBatch list(page.GetTransform());
  // Nobody hands a batch to the painter; making it with a transform is enough. The batches
  // therefore have to live until the frame is drawn.
  list.material = &material;
  list.texture = check.get();
  // Rows of 18 at a distance of 22 leave gaps of 4. They reach from -88 to 84, beyond the window,
  // so that there is something to clip.
  for (int32_t i = 0; i < 8; ++i)
    rectangle(list, {-90, static_cast<float>(i) * 22 - 88, 120, 18},
              {0.4f + 0.07f * static_cast<float>(i), 0.7f, 0.4f, 1});
  list.clips.push_back(
      {Matrix::Pose({}, Quaternion::Euler({0, 0, 10}), Vector3::One()), {-30, 0}, {55, 60}, {0, 25}});
  list.clips.push_back({Matrix(), {-20, 0}, {60, 80}, {}});
  // The list is made before the batch that lies beneath it, so the order of making alone would
  // give a wrong picture.
  list.order = 1;

  QuadBatch under(page.GetTransform());
  under.material = &material;
  rectangle(under, {-110, -70, 220, 140}, {0.3f, 0.3f, 0.6f, 1});

  // Drawn last by its queue, grey by the keyword.
  Material& grey = MakeMaterial("Unlit/Transparent Colored");
  grey.EnableKeyword("_GRAY");
  QuadBatch above(page.GetTransform());
  above.material = &grey;
  above.renderQueue = 3001;
  // With this order it would lie below the list if the queue did not count first.
  above.order = -5;
  rectangle(above, {0, -50, 90, 60}, {1, 0.2f, 0.2f, 0.6f});

  Material& mask = MakeMaterial("Custom/QJ/ColorMask");
  mask.SetFloat("_UVPosX", 0.5f);
  mask.SetFloat("_UVPosY", 0.5f);
  mask.SetFloat("_CircleMode", 1);
  mask.SetFloat("_Radius", 0.4f);
  mask.SetColor("_MaskColor", {0, 0, 0, 0.5f});
  QuadBatch round(page.GetTransform());
  round.material = &mask;
  round.renderQueue = 3002;
  rectangle(round, {50, 10, 60, 60}, {1, 0.8f, 0.2f, 1});

  // Nobody sees the interface of an object that is switched off.
  SceneObject& hidden = world.CreateObject("Hidden");
  hidden.SetActive(false);
  QuadBatch unseen(hidden.GetTransform());
  // In front of everything and larger than the view: if it were drawn, the whole picture would be
  // white.
  unseen.renderQueue = 4000;
  rectangle(unseen, {-200, -200, 400, 400}, kWhite);
  painter.DrawFrame();
  ExpectPicture("Widgets");
}

TEST_F(PictureTest, AnEffectInFlight) {
  Camera& camera = AddCamera({0.05f, 0.05f, 0.1f, 1});
  camera.GetTransform().SetPosition({0, 2, -8});
  const auto spark = PixelTexture::Make(16, 16, PixelTexture::Format::Alpha);
  const auto pixels = spark->ChangePixels();
  for (size_t i = 0; i < 256; ++i) {
    // The centre lies between pixels 7 and 8, hence 7.5. Pixel (7, 7) is 0.71 away and gets 255 *
    // (1 - 0.71 / 8), which is 232; the corner is 10.6 away and is clamped to 0.
    const float x = static_cast<float>(i % 16) - 7.5f, y = static_cast<float>(i / 16) - 7.5f;
    pixels[i] = static_cast<uint8_t>(255 * Clamp01(1 - std::sqrt(x * x + y * y) / 8));
  }
  Material& bright = MakeMaterial("Particles/Bright", {1, 0.6f, 0.3f, 1});
  bright.SetTexture("_MainTex", spark.get());
  SceneObject& source = world.CreateObject("Fountain");
  // Turns the forward axis upwards, so that the fountain rises before gravity pulls it back.
  source.GetTransform().SetEulerAngles({-90, 0, 0});
  auto& fountain = source.AddComponent<ParticleSystem>();
  fountain.SetMaterial(&bright);
  fountain.rateOverTime = 80;
  fountain.startLifetime = 1.5f;
  fountain.startSpeed = 6;
  fountain.startSize = 0.5f;
  fountain.gravityModifier = 0.6f;
  fountain.shapeRadius = 0.2f;
  fountain.sizeOverLifetime = Curve({{0, 1, 0, 0}, {1, 0.2f, 0, 0}});

  // Leaves a trail in the world while it moves.
  SceneObject& comet = world.CreateObject("Comet");
  auto& trail = comet.AddComponent<ParticleSystem>();
  trail.SetMaterial(&MakeMaterial("Particles/Blended", {0.3f, 0.7f, 1, 1}));
  trail.worldSpace = true;
  trail.shape = ParticleSystem::Shape::Point;
  trail.startSpeed = 0.1f;
  trail.startSize = 0.2f;
  trail.startLifetime = 1;
  trail.rateOverTime = 30;
  // A slope of -1 at both ends makes a straight line from 1 to 0, while the slopes of 0 in the
  // size curve above ease in and out.
  trail.alphaOverLifetime = Curve({{0, 1, -1, -1}, {1, 0, -1, -1}});
  // Twenty steps of 0.05 s make one second, in which the comet goes from x = -4 to 3.6. It is
  // moved before the frame passes, so that new particles start at its new place.
  for (int32_t i = 0; i < 20; ++i) {
    comet.GetTransform().SetPosition({-4 + 0.4f * static_cast<float>(i), 4, 0});
    world.Frame(0.05);
    painter.DrawFrame();
  }
  ExpectPicture("Effect");
  // Both pictures come from the same driver, so they can be compared byte by byte, without the
  // tolerance of ExpectPicture.
  const PixelImage before = painter.ReadScreen();
  fountain.Pause();
  trail.Pause();
  for (int32_t i = 0; i < 5; ++i) world.Frame(0.05);
  painter.DrawFrame();
  EXPECT_EQ(painter.ReadScreen().rgba, before.rgba) << "paused, all stand still";

  // Stopping only ends the supply: after 0.05 s there are still particles, after 2 s more even
  // those that live 1.5 s are gone and the background is left.
  fountain.Stop();
  trail.Stop();
  world.Frame(0.05);
  painter.DrawFrame();
  EXPECT_TRUE(fountain.IsVisible()) << "the last ones still fly";
  world.Frame(2);
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{0.05f, 0.05f, 0.1f, 1}));
}

// At 1000 particles per second that live 0.1 s, about 100 are alive at any time, with four corners
// each. This has to hold right after a step of 20000 s and stay so over the short steps that
// follow, where a time kept too coarsely would make the count jump.
TEST_F(PictureTest, ParticlesComeEvenlyAfterAnyTime) {
  auto& system = world.CreateObject("Fountain").AddComponent<ParticleSystem>();
  system.rateOverTime = 1000;
  system.startLifetime = 0.1f;
  Particles particles;
  world.Frame(20000);  // 2e7 particles
  particles.Advance(world.GetTime().now);
  for (int32_t i = 0; i < 20; ++i) {
    world.Frame(0.01);
    particles.Advance(world.GetTime().now);
    // Made anew in each round, so that only the corners of this moment are counted.
    std::vector<QuadBatch::Corner> corners;
    particles.AddCorners(system, {1, 0, 0}, {0, 1, 0}, corners);
    EXPECT_NEAR(static_cast<double>(corners.size()) / 4, 100, 2);
  }
}

// The first text begins like a PNG file but has no content, the second does not even begin like
// one. Sound bytes must come back unchanged from writing and reading.
TEST(PixelImage, DamagedFilesAreRefused) {
  EXPECT_THROW(ReadPicture("\x89PNG nothing"), std::runtime_error);
  EXPECT_THROW(ReadPicture("no picture"), std::runtime_error);
  const PixelImage picture{2, 1, {1, 2, 3, 255, 4, 5, 6, 255}};
  EXPECT_EQ(ReadPicture(WritePng(picture)).rgba, picture.rgba);
}

}  // namespace
}  // namespace engine::draw
