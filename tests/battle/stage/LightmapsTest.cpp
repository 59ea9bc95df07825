#include "battle/stage/props/Lightmaps.h"

#include <gtest/gtest.h>

#include "engine/Service.h"
#include "engine/World.h"
#include "engine/stage/StageTypes.h"

namespace battle {
namespace {

class LightmapsTest : public testing::Test {
 protected:
  LightmapsTest() {
    engine::RegisterStageTypes();
    engine::Registry::Add<LightMappingManager>();
  }
  LightMappingManager& AddScene(engine::LightmapSet& set) {
    auto& manager = world.CreateObject("Scene").AddComponent<LightMappingManager>();
    manager.lightMappingSetting = &set;
    manager.ChangeLightmapSetting();
    return manager;
  }
  engine::World world;
  engine::RenderSettings settings;
  engine::Replace<engine::RenderSettings> replace{settings};
};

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
  EXPECT_EQ(settings.bakedColorSpace, RenderSettings::ColorSpace::Gamma);
}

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

}  // namespace
}  // namespace battle
