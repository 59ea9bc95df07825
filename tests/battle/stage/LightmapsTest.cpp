/*
 * Checks how scene and prefab components bring baked lighting into the shared render settings and
 * how it leaves them again. The fixture puts its own RenderSettings in place of the service, so
 * the tests read the outcome straight from that object. A LightmapSet is given to a manager and
 * ChangeLightmapSetting applies it; restoring, disabling, destroying the object or unloading its
 * scene takes it back. What has to hold is that lighting still in use elsewhere stays, and that
 * lighting of a scene that has ended does not return.
 */
#include "battle/stage/props/Lightmaps.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/ObjectFile.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/SceneTypes.h"

namespace battle {
namespace {

class LightmapsTest : public testing::Test {
 protected:
  LightmapsTest() {
    engine::RegisterSceneTypes();
    engine::AddTypes<LightMappingManager, PrefabLightmapData>();
  }
  // Applies the set by hand and does not wait for a frame. The manager gets the address of the
  // set, so the set has to live as long as the manager may use it. Tests with several scenes
  // choose the active one before they call this.
  LightMappingManager& AddScene(engine::LightmapSet& set) {
    auto& manager = world.CreateObject("Scene").AddComponent<LightMappingManager>();
    manager.lightMappingSetting = &set;
    manager.ChangeLightmapSetting();
    return manager;
  }
  engine::World world;
  engine::RenderSettings settings;
  // Declared after settings, because it is built from them and has to be gone before they are.
  engine::ServiceStandIn<engine::RenderSettings> replace{settings};
};

TEST_F(LightmapsTest, ReadsASetAsItIsStored) {
  struct Textures final : engine::Assets {
    // Creates an object of whatever type the reader asks for and keeps it under its name, so that
    // the test can compare addresses. A second request for the same name would destroy the first
    // object.
    engine::Object* Find(std::string_view name, const engine::Type& type) override {
      return (known[std::string(name)] = type.Create()).get();
    }
    std::map<std::string, std::unique_ptr<engine::Object>> known;
  } textures;
  const auto record = engine::ReadRecord(R"({"type": "LightmapSettingsHolder", "fields": {
      "lightmaps": [{"lightmapFar": {"asset": "far"}, "lightmapNear": {"asset": "near"}}],
      "lightmapsMode": "CombinedDirectional", "bakedColorSpace": "Linear"}})",
                                         "set", textures);
  // The stored type name differs from the class it yields. The cast to a reference throws if the
  // record holds anything else.
  const auto& set = dynamic_cast<const engine::LightmapSet&>(*record);
  ASSERT_EQ(set.lightmaps.size(), 1u);
  // The stored "far" texture becomes the color and the "near" one the direction; swapped fields
  // would show here.
  EXPECT_EQ(set.lightmaps[0].color.Get(), textures.known["far"].get());
  EXPECT_EQ(set.lightmaps[0].direction.Get(), textures.known["near"].get());
  EXPECT_EQ(set.mode, engine::RenderSettings::LightmapsMode::CombinedDirectional);
}

// An empty list of lightmaps must not be taken for a set with nothing to apply.
TEST_F(LightmapsTest, ASetMayHaveProbesAlone) {
  engine::LightProbes probes;
  engine::LightmapSet set;
  set.lightProbes = &probes;
  AddScene(set);
  EXPECT_EQ(settings.lightProbes, &probes);
}

TEST_F(LightmapsTest, TheColorsOfTheBakeGoWithTheirSet) {
  using engine::RenderSettings;
  engine::LightmapSet set;
  set.lightmaps.emplace_back();
  set.bakedColorSpace = RenderSettings::ColorSpace::Linear;
  auto& manager = world.CreateObject("Scene").AddComponent<LightMappingManager>();
  manager.lightMappingSetting = &set;
  manager.restoreLightmapOnDisable = true;
  manager.ChangeLightmapSetting();
  EXPECT_EQ(settings.bakedColorSpace, RenderSettings::ColorSpace::Linear);
  manager.RestoreLightmapSetting();
  // The test never sets Gamma: it is what the fresh settings held before the set was applied.
  EXPECT_EQ(settings.bakedColorSpace, RenderSettings::ColorSpace::Gamma);
}

// Both managers apply the same set with one lightmap. The size stays 1 after the first is
// destroyed, so the set is neither listed twice nor removed while another manager uses it.
TEST_F(LightmapsTest, OfTwoScenesWithOneSetTheLastTakesItAway) {
  engine::LightmapSet set;
  set.lightmaps.emplace_back();
  LightMappingManager& before = AddScene(set);
  LightMappingManager& after = AddScene(set);
  world.DestroyNow(before.GetSceneObject());
  EXPECT_EQ(settings.lightmaps.size(), 1u);
  world.DestroyNow(after.GetSceneObject());
  EXPECT_TRUE(settings.lightmaps.empty());
}

TEST_F(LightmapsTest, LightingEndsWithTheSceneThatBroughtIt) {
  engine::LightProbes probes;
  engine::LightmapSet set;
  set.lightmaps.emplace_back();
  set.lightProbes = &probes;
  engine::Texture texture;
  const auto addPrefab = [&] {
    auto& prefab = world.CreateObject("Prop").AddComponent<PrefabLightmapData>();
    prefab.m_Lightmaps = {&texture, &texture};
    prefab.UseLightMap();
    return &prefab;
  };

  engine::Scene& first = world.CreateScene("first");
  world.SetActiveScene(first);
  AddScene(set);
  world.DestroyNow(addPrefab()->GetSceneObject());
  EXPECT_EQ(settings.lightmaps.size(), 2u) << "other objects of the scene still use them";

  engine::Scene& second = world.CreateScene("second");
  world.SetActiveScene(second);
  addPrefab();
  // The prop in the second scene keeps the lightmaps at 2, while the probes belonged to the first
  // scene's set alone and go with it.
  world.UnloadScene(first);
  EXPECT_EQ(settings.lightmaps.size(), 2u);
  EXPECT_FALSE(settings.lightProbes);

  world.UnloadScene(second);
  EXPECT_TRUE(settings.lightmaps.empty());
}

TEST_F(LightmapsTest, LightingOfAnEndedSceneIsNotRestored) {
  engine::LightProbes probes;
  engine::LightmapSet set;
  set.lightmaps.resize(2);
  set.lightProbes = &probes;
  engine::LightmapSet next;
  next.lightmaps.emplace_back();

  engine::Scene& first = world.CreateScene("first");
  world.SetActiveScene(first);
  AddScene(set);
  world.SetActiveScene(world.CreateScene("second"));
  LightMappingManager& manager = AddScene(next);
  manager.restoreLightmapOnDisable = true;
  // Going back and applying again while the first scene is loaded means that its two lightmaps are
  // what lies beneath the manager's own.
  manager.RestoreLightmapSetting();
  manager.ChangeLightmapSetting();
  world.UnloadScene(first);
  EXPECT_EQ(settings.lightmaps.size(), 1u);
  // Disabling restores what was there before, but that scene is gone by now. The list has to end
  // empty and not with the 2 lightmaps of the first set.
  manager.SetEnabled(false);
  EXPECT_TRUE(settings.lightmaps.empty());
  EXPECT_FALSE(settings.lightProbes);
}

}  // namespace
}  // namespace battle
