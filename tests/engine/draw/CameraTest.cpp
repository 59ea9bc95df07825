/*
 * Draws small scenes and compares single pixels of the result, to check how cameras, filters,
 * hooks, textures and projectors work together. A test sets up cameras and boxes through the
 * fixture, lets the painter draw a frame or one camera, and reads colours with At, whose places
 * run from 0 to 1 across the screen. The two components below note their calls in one shared list,
 * which shows the order of events. Tests that read a target texture first copy it to the screen.
 */
#include "engine/Instantiate.h"
#include "engine/base/Scoped.h"
#include "engine/scene/rendering/ColorAdjust.h"
#include "engine/scene/rendering/Projector.h"
#include "engine/scene/rendering/StaticBatch.h"
#include "tests/engine/draw/Studio.h"

// Replaces the driver's function. Like the drivers of some phones, refuses to copy from a screen without
// alpha.
GL_APICALL void GL_APIENTRY glCopyTexSubImage2D(GLenum, GLint, GLint, GLint, GLint, GLint, GLsizei, GLsizei) {
}

namespace engine::draw {
namespace {

using testing::ElementsAre;

// Filled by both Filter and Watcher, so that the order between them can be compared too. It
// outlives a single test, hence the clearing in the fixture's constructor.
std::vector<std::string> calls;

// Hands the picture on through a material's pass and notes whether it was the last in the chain,
// which it knows by the null target. Without a material it copies the picture unchanged.
class Filter final : public Component, public CameraFilter {
 public:
  static void Describe(TypeBuilder<Filter>& type) {
    type.Name("Test.Filter").Base<Component>().Base<CameraFilter>();
  }
  void OnRenderImage(RenderTexture& source, RenderTexture* target) override {
    calls.push_back(target ? "filter" : "last filter");
    // Throws after noting the call but before drawing, so the target gets nothing from this
    // filter.
    if (fails) throw std::runtime_error("no picture");
    Graphics::current->Copy(&source, target, material.Get(), pass);
  }
  int32_t GetSourceScale() const override { return scale; }
  Ref<Material> material;
  int32_t scale = 1;
  int32_t pass = -1;
  bool fails = false;
};

// Notes what happens around a camera's picture and, as a RenderWatcher, just before its own
// renderer is drawn. On request it draws another camera or hides its object in the middle of that.
class Watcher final : public Component, public CameraHook, public RenderWatcher {
 public:
  static void Describe(TypeBuilder<Watcher>& type) {
    type.Name("Test.Watcher").Base<Component>().Base<CameraHook>().Base<RenderWatcher>();
  }
  void OnBeforeRender() override { calls.push_back("before"); }
  void OnAfterRender() override { calls.push_back("after"); }
  void OnWillRender(Camera&) override {
    calls.push_back("will");
    // The exchange clears mirror before the inner picture starts. That picture calls OnWillRender
    // on the same watcher again, which would otherwise never end.
    if (mirror) Graphics::current->Render(*std::exchange(mirror, nullptr));
    if (hides) GetSceneObject().SetActive(false);
  }
  Camera* mirror = nullptr;
  bool hides = false;
};

class CameraTest : public Studio {
 protected:
  CameraTest() {
    Registry::Add<Filter>();
    Registry::Add<Watcher>();
    calls.clear();
    UseSampleShaders();
  }
};

TEST_F(CameraTest, TheyDrawInOrderIntoTheirPartsOfTheScreen) {
  // The cameras are added out of order on purpose: the second argument decides, so red (0) fills
  // the screen, blue (1) covers the right half and green (2) comes last.
  AddCamera(kBlue, 1).settings.rect = {0.5f, 0, 0.5f, 1};
  AddCamera(kRed, 0);
  Camera& over = AddCamera(kGreen, 2);
  over.settings.clearFlags = Camera::ClearFlags::Depth;
  over.settings.cullingMask = {LayerMask::Bit(3)};
  Material& material = MakeMaterial("Unlit/Color", kGreen);
  // Far behind what another layer shows.
  AddBox({0, 0, 50}, {20, 20, 1}, &material).GetSceneObject().SetLayer(3);
  // Keeps the other cameras from showing the green box, so that green at the centre can come from
  // the last camera alone. It lies behind the white box and shows because the depth was cleared in
  // between.
  for (Camera* const camera : Camera::GetActive()) {
    if (camera != &over) camera->settings.cullingMask = {LayerMask::Bit(0)};
  }
  AddBox({0, 0, 0}, {1, 1, 1}, &MakeMaterial("Unlit/Color", kWhite));
  painter.DrawFrame();
  EXPECT_THAT(At(0.1f, 0.1f), Shows(kRed));
  EXPECT_THAT(At(0.9f, 0.1f), Shows(kBlue));
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kGreen)) << "its depth was cleared";

  over.settings.clearFlags = Camera::ClearFlags::Nothing;
  over.SetEnabled(false);
  Camera::GetMain();
  painter.DrawFrame();
  EXPECT_THAT(At(0.25f, 0.5f), Shows(kRed));
}

TEST_F(CameraTest, TheScreenIsBlackWhereNoCameraDraws) {
  Camera& camera = AddCamera(kRed);
  // Fills the screen with red first, so that a picture left over from the previous frame would
  // show on the left.
  painter.DrawFrame();
  camera.settings.rect = {0.5f, 0, 0.5f, 1};
  painter.DrawFrame();
  EXPECT_THAT(At(0.25f, 0.5f), Shows(kBlack));
  EXPECT_THAT(At(0.75f, 0.5f), Shows(kRed));
  camera.settings.clearFlags = Camera::ClearFlags::Depth;
  camera.GetSceneObject().AddComponent<Filter>();
  painter.DrawFrame();
  EXPECT_THAT(At(0.75f, 0.5f), Shows(kBlack)) << "the filter's picture begins with the cleared screen";
  camera.settings.clearFlags = Camera::ClearFlags::SolidColor;
  // Brings red back, so that the black after switching the camera off isn't merely left from the
  // step before.
  painter.DrawFrame();
  EXPECT_THAT(At(0.75f, 0.5f), Shows(kRed));
  camera.SetEnabled(false);
  painter.DrawFrame();
  EXPECT_THAT(At(0.75f, 0.5f), Shows(kBlack));
}

TEST_F(CameraTest, TargetTexturesAreDrawnIntoAndRead) {
  const auto target = MakeObject<RenderTexture>();
  target->width = target->height = 32;
  // Its order of -1 puts it before the outer camera, which can thus show the texture in the same
  // frame.
  Camera& inner = AddCamera(kRed, -1);
  inner.settings.targetTexture = target.get();
  inner.settings.cullingMask = {LayerMask::Bit(4)};
  // The nearer one wins though the texture has no depth of its own.
  AddBox({0, 0, 0}, {3, 30, 1}, &MakeMaterial("Unlit/Color", kGreen)).GetSceneObject().SetLayer(4);
  AddBox({0, 0, 5}, {4, 30, 1}, &MakeMaterial("Custom/QJ/MoblieDiffuseScene", kBlue))
      .GetSceneObject()
      .SetLayer(4);
  Camera& outer = AddCamera(kBlack);
  // Leaves out layer 4, so the outer camera sees those boxes only through the texture on its
  // screen.
  outer.settings.cullingMask = {LayerMask::Bit(0)};
  Material& screen = MakeMaterial("Custom/QJ/MoblieDiffuseScene", kWhite);
  screen.SetTexture("_MainTex", target.get());
  AddBox({0, 0, 0}, {8, 8, 1}, &screen);
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kGreen));
  EXPECT_THAT(At(0.36f, 0.5f), Shows(kRed));
  EXPECT_THAT(At(0.02f, 0.5f), Shows(kBlack));
}

TEST_F(CameraTest, HooksHearOfItAndMayDrawMore) {
  Camera& camera = AddCamera(kBlack);
  camera.GetSceneObject().AddComponent<Watcher>();
  MeshRenderer& box = AddBox({}, {2, 2, 2}, &MakeMaterial("Unlit/Color", kRed));
  MeshRenderer& behind = AddBox({0, 0, -20}, {2, 2, 2});
  behind.GetSceneObject().AddComponent<Watcher>();
  Watcher& watcher = box.GetSceneObject().AddComponent<Watcher>();
  const auto target = MakeObject<RenderTexture>();
  target->width = target->height = 8;
  Camera& mirror = AddCamera(kBlue);
  // Switched off, it isn't drawn with the frame but only when the watcher asks for it.
  mirror.SetEnabled(false);
  mirror.settings.targetTexture = target.get();
  watcher.mirror = &mirror;
  painter.DrawFrame();
  // The first "will" belongs to the outer picture and the second to the mirror drawn within it.
  // The box behind the camera gives none, and the mirror has no watcher of its own to say "before"
  // or "after".
  EXPECT_THAT(calls, ElementsAre("before", "will", "will", "after"));
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kRed)) << "the inner picture leaves the outer one alone";
  EXPECT_TRUE(box.IsVisible());
  EXPECT_FALSE(behind.IsVisible());

  // Hiding the object in OnWillRender must still work for the picture that is just being drawn.
  watcher.hides = true;
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kBlack));
  EXPECT_FALSE(box.IsVisible());
}

TEST_F(CameraTest, FiltersWorkOnThePictureOneAfterAnother) {
  // The second pass moves the colours round by one: red (1,0,0) becomes green (0,1,0), and green
  // becomes blue (0,0,1). The first pass paints plain green, so a filter that ignored its pass
  // number would leave green and not blue.
  UseShader(R"(shader Test/Turn
texture _MainTex
pass
fragment
vec4 Fragment() { return vec4(0.0, 1.0, 0.0, 1.0); }
pass
fragment
vec4 Fragment() { return MainTex().brga; }
)");
  AddCamera(kWhite, -1);
  Camera& camera = AddCamera(kRed);
  camera.settings.rect = {0, 0, 0.5f, 1};
  Filter& first = camera.GetSceneObject().AddComponent<Filter>();
  Filter& second = camera.GetSceneObject().AddComponent<Filter>();
  Material& material = MakeMaterial("Test/Turn");
  first.material = &material;
  first.pass = 1;
  second.material = &material;
  second.pass = 1;
  painter.DrawFrame();
  EXPECT_THAT(calls, ElementsAre("filter", "last filter"));
  EXPECT_THAT(At(0.25f, 0.5f), Shows(kBlue)) << "red, turned twice";
  EXPECT_THAT(At(0.75f, 0.5f), Shows(kWhite)) << "only its part of the screen";

  // An exception in a filter doesn't leave DrawFrame. The camera's part of the screen just ends up
  // black.
  second.fails = true;
  painter.DrawFrame();
  EXPECT_THAT(At(0.25f, 0.5f), Shows(kBlack));

  // What an earlier camera drew is in the picture too.
  second.fails = false;
  camera.settings.clearFlags = Camera::ClearFlags::Depth;
  first.pass = 1;
  first.material = nullptr;
  second.material = nullptr;
  painter.DrawFrame();
  EXPECT_THAT(At(0.25f, 0.5f), Shows(kWhite));
}

TEST_F(CameraTest, AFilterMayGetALargerPicture) {
  AddCamera(kRed, -1);
  Camera& camera = AddCamera(kBlack);
  camera.settings.clearFlags = Camera::ClearFlags::Depth;
  Filter& filter = camera.GetSceneObject().AddComponent<Filter>();
  filter.scale = 2;
  // Puts the width of the picture it gets into green: 320 / 640 = 0.5. Red comes from the picture
  // itself, here from the earlier camera.
  UseShader(R"(shader Test/Size
texture _MainTex
pass
fragment
vec4 Fragment() { return vec4(MainTex().r, _MainTex_texel.z / 640.0, 0.0, 1.0); }
)");
  filter.material = &MakeMaterial("Test/Size");
  painter.DrawFrame();
  EXPECT_THAT(At(0.9f, 0.9f), Shows(Color{1, 0.5f, 0, 1})) << "320 wide, with what was there before";
}

TEST_F(CameraTest, AFilteredCameraThatClearsNothingDrawsOverThePictureBehind) {
  AddCamera(kRed, -1).settings.cullingMask = {};
  Camera& camera = AddCamera(kBlack);
  camera.settings.clearFlags = Camera::ClearFlags::Nothing;
  camera.GetSceneObject().AddComponent<Filter>();
  AddBox({}, {2, 2, 2}, &MakeMaterial("Unlit/Color", kGreen));
  // The second frame would show if something of the first were left in the textures that are used
  // again.
  for (int32_t frame = 0; frame < 2; ++frame) {
    painter.DrawFrame();
    EXPECT_THAT(At(0.5f, 0.5f), Shows(kGreen)) << frame;
    EXPECT_THAT(At(0.1f, 0.1f), Shows(kRed)) << frame;
  }
}

TEST_F(CameraTest, AFilterGetsWhatLiesBehindOnAScreenWithoutAlpha) {
  // This context has no alpha, and glCopyTexSubImage2D above does nothing, so what lies behind has
  // to reach the filter in another way.
  SurfacelessContext context({40, 40}, false);
  Painter own(context);
  AddCamera(kRed, -1);
  Camera& camera = AddCamera(kBlack);
  camera.settings.clearFlags = Camera::ClearFlags::Depth;
  camera.settings.rect = {0.5f, 0.5f, 0.5f, 0.5f};
  camera.GetSceneObject().AddComponent<Filter>();
  own.DrawFrame();
  const PixelImage picture = own.ReadScreen();
  // The camera's part begins at 40 * 0.5 = 20, so 5 lies outside it. Red must show there as well
  // as further in.
  for (const int32_t place : {5, 25, 35}) EXPECT_EQ(picture.At(place, place)[0], 255) << place;
}

TEST_F(CameraTest, PicturesLargerThanAPhoneAllowsAreReduced) {
  // Lowered for this test only; Scoped puts the old limit back at its end.
  const Scoped limit(Context().textureLimit, 4096);
  Filter& filter = AddCamera(kRed).GetSceneObject().AddComponent<Filter>();
  filter.scale = 4;
  UseShader(R"(shader Test/Size
texture _MainTex
pass
fragment
vec4 Fragment() { return vec4(MainTex().r, _MainTex_texel.z / 8192.0, 0.0, 1.0); }
)");
  filter.material = &MakeMaterial("Test/Size");
  // Four times 1300 is 5200 and exceeds 4096, while three times is 3900 and fits. The scale thus
  // goes down by one step and not to the limit itself.
  Context().Resize({1300, 20});
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{1, 3900.0f / 8192, 0, 1})) << "3 times as wide";

  // Columns of red and blue in turn.
  PixelImage wide{8192, 2, {}};
  // The width is even, so i % 2 gives the same column in both rows. Reducing the image must mix
  // neighbours to 0.5 in red; skipping every second column would give 0 or 1.
  for (int32_t i = 0; i < wide.width * wide.height; ++i)
    wide.rgba.insert(wide.rgba.end(), {static_cast<uint8_t>(i % 2 * 255), 0, 255, 255});
  // The texture only points to it, so it has to stay until the copy is done.
  TextAsset file("Wide", WritePng(wide));
  const auto texture = MakeObject<Texture>();
  texture->image = &file;
  texture->width = wide.width;
  texture->height = wide.height;
  painter.Copy(texture.get(), nullptr);
  EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{0.5f, 0, 1, 1}));
}

TEST_F(CameraTest, AReplacementShaderPicksByTag) {
  const auto target = MakeObject<RenderTexture>();
  target->width = 160;
  target->height = 90;
  Camera& glow = AddCamera(kBlack);
  glow.SetEnabled(false);
  glow.settings.targetTexture = target.get();
  AddCamera(kWhite);
  AddBox({2, 0, -2}, {3, 3, 1}, &MakeMaterial("Custom/Character/CharacterGearX", kBlue));
  // Draws the camera with another shader chosen by the RenderType tag, and returns whether
  // something glowed. The first box is in view but doesn't glow, so the first call gives false.
  const auto draw = [&] {
    return painter.RenderWith(glow, *Shader::Find("GlowTool/RenderType"), "RenderType");
  };
  EXPECT_FALSE(draw());
  Material& glowing = MakeMaterial("GlowShader/CharacterGearX", kRed);
  glowing.SetColor("_GlowColor", kGreen);
  AddBox({-3, 0, 0}, {2, 2, 1}, &glowing);
  AddBox({3, 0, 0}, {2, 2, 1}, &glowing);
  EXPECT_TRUE(draw());
  // At reads the screen, so the target is copied there first.
  painter.Copy(target.get(), nullptr);
  EXPECT_THAT(At(0.35f, 0.5f), Shows(kGreen));
  EXPECT_THAT(At(0.65f, 0.5f), Shows(kBlack)) << "hidden by what doesn't glow";
}

TEST_F(CameraTest, AMirroredViewTurnsTheSidesOfThings) {
  Camera& camera = AddCamera(kBlack);
  AddBox({2, 0, 0}, {2, 2, 2}, &MakeMaterial("Custom/QJ/MoblieDiffuseScene", kRed));
  painter.DrawFrame();
  EXPECT_THAT(At(0.6f, 0.5f), Shows(kRed));
  Matrix mirrored = camera.GetWorldToCamera();
  // Turns left and right about, so the box moves from 0.6 to 0.4 across the screen. This also
  // reverses the winding of its triangles, which invertCulling has to make up for.
  mirrored.x.x = -1;
  camera.SetWorldToCamera(mirrored);
  settings_.invertCulling = true;
  // The near side of the box is cut away, so that its inside would show if the sides were wrong.
  camera.SetProjection(camera.CalculateObliqueMatrix({0, 0, 1, -9.5f}));
  painter.DrawFrame();
  EXPECT_THAT(At(0.4f, 0.5f), Shows(kBlack)) << "a far side seen from within";
  // The counter-check: with the sides taken the wrong way round, the inside of the far wall shows
  // red. Black above therefore means that it was left out, not that the box was missed.
  settings_.invertCulling = false;
  painter.DrawFrame();
  EXPECT_THAT(At(0.4f, 0.5f), Shows(kRed));
}

TEST_F(CameraTest, EverythingComesBackAfterALostContextAndGoesWithItsObject) {
  AddCamera(kBlack);
  const auto letters = PixelTexture::Make(2, 2, PixelTexture::Format::Rgba);
  std::ranges::fill(letters->ChangePixels(), 255);
  Material& material = MakeMaterial("Custom/QJ/MoblieDiffuseScene", kGreen);
  material.SetTexture("_MainTex", letters.get());
  MeshRenderer& box = AddBox({}, {2, 2, 2}, &material);
  painter.DrawFrame();
  // One copy for the texture and one for the mesh of the box.
  EXPECT_EQ(painter.CountCopies(), 2u);
  Context().Lose();
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kGreen));

  std::ranges::fill(letters->ChangePixels(), 0);
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kBlack)) << "the texture has changed";
  auto mesh = MakeObject<Mesh>();
  mesh->SetData(MakeBox({1, 1, 1}));
  box.sharedMesh = mesh.get();
  painter.DrawFrame();
  // The box has a new mesh, but its first one still exists and keeps its copy.
  EXPECT_EQ(painter.CountCopies(), 3u);
  // With the mesh gone, the next frame drops its copy, although the renderer pointed to it until
  // now.
  mesh.reset();
  painter.DrawFrame();
  EXPECT_EQ(painter.CountCopies(), 2u);
}

TEST_F(CameraTest, OnlyTheChangedRowsOfATextureAreSentAgain) {
  const auto letters = PixelTexture::Make(4, 4, PixelTexture::Format::Rgba);
  // Point filtering keeps the rows apart, so that each height below reads exactly one of them.
  letters->filterMode = Texture::Filter::Point;
  std::ranges::fill(letters->ChangePixels(), 255);
  painter.Copy(letters.get(), nullptr);
  std::ranges::fill(letters->ChangeRows(1, 1), 0);  // writes more than it says
  std::ranges::fill(letters->ChangeRows(2, 1), 0);
  painter.Copy(letters.get(), nullptr);
  // The heights fall into the four rows, as 0.4 * 4 = 1.6 and 0.6 * 4 = 2.4 do into rows 1 and 2.
  // Two changes before one copy must both be sent. The outer rows stay white, though the first
  // fill wrote to more than its own row.
  for (const auto& [height, shown] : {std::pair(0.9f, 1.0f), {0.6f, 0.0f}, {0.4f, 0.0f}, {0.1f, 1.0f}})
    EXPECT_EQ(At(0.5f, height).r, shown) << height;
}

TEST_F(CameraTest, PreparingTakesInWhatIsHiddenAndShowsNothingOfIt) {
  AddCamera(kBlack);
  Material& material = MakeMaterial("Custom/QJ/MoblieDiffuseScene", kGreen);
  AddBox({}, {2, 2, 2}, &material).GetSceneObject().SetActive(false);
  SceneObject& sample = AddBox({}, {3, 3, 3}, &material).GetSceneObject();
  // A template copied from the sample, which is then destroyed, so what Prepare finds must come
  // from the template itself.
  const SceneObject& pattern = CopyTree(sample);
  world.DestroyNow(sample);
  painter.Prepare();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kBlack));
  EXPECT_EQ(painter.CountCopies(), 2u) << "one of the hidden object and one of the template";
  Instantiate(pattern);
  painter.DrawFrame();
  EXPECT_THAT(At(0.5f, 0.5f), Shows(kGreen));
  // The new object uses what Prepare has already sent, so the count doesn't rise.
  EXPECT_EQ(painter.CountCopies(), 2u);
}

TEST_F(CameraTest, TemporariesAreReusedAndEndWhenNobodyWantsThem) {
  RenderTexture& first = painter.TakeTemporary({16, 16, 0});
  RenderTexture& second = painter.TakeTemporary({16, 16, 0});
  EXPECT_NE(&first, &second);
  painter.ReleaseTemporary(first);
  // The same size is enough to get the released texture again; the filter mode is set anew for the
  // new user.
  EXPECT_EQ(&painter.TakeTemporary({16, 16, 0, false, Texture::Filter::Point}), &first);
  EXPECT_EQ(first.filterMode, Texture::Filter::Point);
  painter.ReleaseTemporary(first);
  const Ref<RenderTexture> handle(&first);
  // Enough frames for an unused temporary to be ended. The handle then turns false, while the
  // second, still taken, has to live on.
  for (int i = 0; i < 40; ++i) painter.DrawFrame();
  EXPECT_FALSE(handle);
  EXPECT_TRUE(second.IsAlive());
  const LogCapture log;
  painter.ReleaseTemporary(second);
  // Releasing it twice is reported in the log and doesn't throw.
  painter.ReleaseTemporary(second);
  EXPECT_TRUE(log.Contains("nobody had taken"));
}

TEST_F(CameraTest, JoinedMeshesAreDrawnWhereAndAsTheyWere) {
  AddCamera({0, 0, 0, 1});
  Material &red = MakeMaterial("Unlit/Color", {1, 0, 0, 1}),
           &green = MakeMaterial("Unlit/Color", {0, 1, 0, 1});
  MeshRenderer* const boxes[] = {&AddBox({-4, 0, 0}, {3, 3, 3}, &red), &AddBox({4, 0, 0}, {3, 3, 3}, &green)};
  // The joined mesh belongs to the caller and has to outlive the drawing, since both renderers now
  // point to it. Each still draws its own part with its own material, and the gap between them
  // stays dark.
  const std::unique_ptr<Mesh> joined = CombineMeshes(boxes);
  EXPECT_EQ(boxes[0]->sharedMesh, boxes[1]->sharedMesh);
  painter.DrawFrame();
  EXPECT_GT(At(0.3f, 0.5f).r, 0.9f);
  EXPECT_LT(At(0.5f, 0.5f).r + At(0.5f, 0.5f).g, 0.1f);
  EXPECT_GT(At(0.7f, 0.5f).g, 0.9f);
}

TEST_F(CameraTest, ATargetMayHaveSmoothEdgesAndBecomeAJpeg) {
  RenderTexture& target = painter.TakeTemporary({64, 32, 16, false, Texture::Filter::Point, 4});
  Camera& camera = AddCamera(kBlack);
  camera.SetEnabled(false);
  camera.settings.targetTexture = &target;
  camera.settings.rect = {0, 0, 0.5f, 1};
  AddBox({}, {9, 100, 1}, &MakeMaterial("Unlit/Color", kWhite)).GetTransform().SetEulerAngles({0, 0, 10});
  // Counts the colour parts between black and white, which appear where the slanted edges of the
  // box are smoothed. It counts them on the screen and not in the JPEG, whose compression would
  // add greys of its own. The texture's point filter adds none when copying.
  const auto countGreys = [&] {
    painter.Render(camera);
    const PixelImage picture = ReadPicture(painter.MakeJpeg(target, camera.GetPixelRect()));
    // The JPEG keeps the full width of 64, though the camera covers only the left 32 pixels.
    EXPECT_EQ(picture.width, 64);
    EXPECT_GT(picture.At(16, 16)[0], 250);
    EXPECT_LT(picture.At(50, 16)[0], 5) << "outside the camera's part";
    painter.Copy(&target, nullptr);
    const PixelImage drawn = painter.ReadScreen();
    return std::ranges::count_if(drawn.rgba, [](uint8_t part) { return part > 20 && part < 235; });
  };
  EXPECT_GT(countGreys(), 0);
  camera.settings.allowMSAA = false;
  // Without smoothing, each pixel is either box or background.
  EXPECT_EQ(countGreys(), 0);
  painter.ReleaseTemporary(target);
}

TEST_F(CameraTest, ColoursAreAdjusted) {
  auto& adjust = AddCamera(kWhite).GetSceneObject().AddComponent<ColorAdjust>();
  adjust.red = 0.5f;
  adjust.blue = 0;
  adjust.brightness = 0.8f;
  painter.DrawFrame();
  // Each part is multiplied by its factor and by the brightness: 0.5 * 0.8 = 0.4 for red, 1 * 0.8
  // = 0.8 for green and 0 for blue.
  EXPECT_THAT(At(0.5f, 0.5f), Shows(Color{0.4f, 0.8f, 0, 1}));
}

TEST_F(CameraTest, AProjectorThrowsItsPictureOnWhatLiesBeforeIt) {
  AddCamera(kBlack);
  MeshRenderer& wall = AddBox({0, 0, 3}, {20, 10, 1}, &MakeMaterial("Custom/QJ/MoblieDiffuseScene", kWhite));
  const auto letters = PixelTexture::Make(2, 1, PixelTexture::Format::Rgba);
  // Four bytes are one pixel, so the left one is opaque white and the right one shows nothing.
  std::ranges::fill(letters->ChangePixels().first(4), 255);  // only the left half
  letters->filterMode = Texture::Filter::Point;
  Material& sign = MakeMaterial("Scene/Projected", kRed);
  sign.SetTexture("_MainTex", letters.get());
  auto& projector = world.CreateObject("Lantern").AddComponent<Projector>();
  projector.material = &sign;
  projector.orthographicSize = 2;
  painter.DrawFrame();
  EXPECT_THAT(At(0.47f, 0.5f), Shows(kRed));
  EXPECT_THAT(At(0.53f, 0.5f), Shows(kWhite)) << "clear there";
  EXPECT_THAT(At(0.3f, 0.5f), Shows(kWhite)) << "beside it";
  // Returns a bool and doesn't assert, because the picture should be there in some steps and
  // missing in others.
  const auto shows = [&] {
    painter.DrawFrame();
    return IsNear(At(0.47f, 0.5f), kRed);
  };
  // The wall is 1 thick around z = 3, so its front lies at 2.5, beyond 2 but within 5.
  projector.farClipPlane = 2;
  EXPECT_FALSE(shows()) << "too far away";
  projector.farClipPlane = 5;
  EXPECT_TRUE(shows());
  // A renderer that takes no shadows takes no projected picture either.
  wall.receiveShadows = false;
  EXPECT_FALSE(shows());
  wall.receiveShadows = true;
  projector.ignoreLayers = {LayerMask::Bit(0)};
  EXPECT_FALSE(shows());
}

}  // namespace
}  // namespace engine::draw
