/*
 * Checks that global settings read from a scene override their defaults and that the instance in
 * use follows the scenes that are loaded. The first test reads a JSON scene with references
 * between its objects and queries the resulting settings. The second builds scenes by hand and
 * unloads them out of order.
 */
#include "battle/data/AttackInfo.h"
#include "battle/data/GameGlobalSettings.h"

#include <gtest/gtest.h>

#include "battle/data/DataTypes.h"
#include "engine/ObjectFile.h"

namespace battle {
namespace {

// Finds nothing, so the names in the scene have to resolve to objects of the scene itself.
struct NoAssets final : engine::Assets {
  engine::Object* Find(std::string_view, const engine::Type&) override { return nullptr; }
};

// A component with flags as its fields, like the states of characters.
class Carrier final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Carrier>& type) {
    // The name given here is the one the JSON uses as its component type, so the class must be
    // registered before the scene is read.
    type.Name("Test.Carrier").Base<Component>().Fields<&Carrier::status, &Carrier::attack>();
  }
  InvincibleStatusMask status{};
  AttackInfo attack;
};

TEST(GameGlobalSettings, TheSceneOverridesTheDefaults) {
  RegisterDataTypes();
  engine::Registry::Add<Carrier>();
  NoAssets assets;
  engine::World world;
  engine::ReadScene("start", R"({"objects": [
    {"name": "Settings", "components": [{"type": "GameGlobalSettings", "fields": {
      "characterOptions": {"weightFlinchFactor": {"max": 20000}, "attackBoxCube": "Hit"},
      "weaponHitOptions": {"hitOptions": [
        {"weaponType": "Bow", "option": {"hitOnEffectProvider": "Hit"}}]}}}]},
    {"name": "Hit", "components": [
      {"type": "HitOnFX", "fields": {"FXs": [{"stateFXName": "spark"}], "blockFXs": [{"stateFXName": "clang"}]}},
      {"type": "Test.Carrier", "fields": {"status": ["Invincible", "FlinchImmune"],
        "attack": {"attackBoxType": "Sphere", "boxSize": [10000, 0, 0], "hitOnEffectProvider": "Hit"}}}]}]})",
                    "start.json", assets);

  GameGlobalSettings& settings = *GameGlobalSettings::Instance;
  // Raw fixed-point numbers count 10000 as one, so 20000 reads as two. Min is absent from the JSON
  // and keeps its default of 8000, or 0.8.
  EXPECT_EQ(settings.GetWeightFlinchFactor(CharacterWeight::Max), LFloat::two);
  EXPECT_EQ(settings.GetWeightFlinchFactor(CharacterWeight::Min), LFloat::FromRaw(8000));
  EXPECT_EQ(settings.GetWeightFloatFactor(CharacterWeight::Imm), LFloat::zero);
  EXPECT_EQ(settings.characterOptions.charcterSafePosY, -10);

  const HitOnInfo* const bow = settings.GetHitOnInfo(WeaponType::Bow);
  ASSERT_TRUE(bow && bow->isValid());
  // FXs of the "Hit" object become the normal effects and blockFXs the parry ones.
  EXPECT_EQ(bow->normal.FXs.at(0).stateFXName, "spark");
  EXPECT_EQ(bow->parry.FXs.at(0).stateFXName, "clang");
  // Bow has an entry without a parried option, so the result exists but is not valid; Axe has no
  // entry and gives null.
  EXPECT_FALSE(settings.GetHitOnInfoOnParried(WeaponType::Bow)->isValid());
  EXPECT_FALSE(settings.GetHitOnInfo(WeaponType::Axe));
  EXPECT_FALSE(settings.GetEquipFlowLighting(1));

  // attackBoxCube names an object that stands later in the JSON, so references must be resolved
  // after all objects exist.
  auto* const carrier = settings.characterOptions.attackBoxCube->GetComponent<Carrier>();
  // Flags are written as a list of names and combined into one mask.
  EXPECT_EQ(carrier->status, InvincibleStatusMask::Invincible | InvincibleStatusMask::FlinchImmune);
  EXPECT_EQ(carrier->attack.boxSize.x, LFloat::one);
  EXPECT_EQ(carrier->attack.sphereRadius, LFloat::one);
  EXPECT_TRUE(carrier->attack.hitOnInfo()->isValid());
  EXPECT_FALSE(AttackInfo().hitOnInfo());
}

TEST(GameGlobalSettings, SettingsThatEndWithTheirSceneGiveWayToTheNewestThatRemain) {
  RegisterDataTypes();
  engine::World world;
  const auto load = [&](const char* name) -> engine::Scene& {
    engine::Scene& scene = world.CreateScene(name);
    // Made active first so that the new object belongs to this scene and goes when the scene is
    // unloaded.
    world.SetActiveScene(scene);
    world.CreateObject(name).AddComponent<GameGlobalSettings>();
    return scene;
  };
  const auto used = [] { return GameGlobalSettings::Instance->GetSceneObject().GetName(); };
  load("Start");
  engine::Scene& meadow = load("Meadow");
  engine::Scene& cave = load("Cave");
  EXPECT_EQ(used(), "Cave");
  // Meadow is not in use, so Cave stays. Once Cave goes as well, the choice must skip the unloaded
  // Meadow and fall back to Start.
  world.UnloadScene(meadow);
  EXPECT_EQ(used(), "Cave");
  world.UnloadScene(cave);
  EXPECT_EQ(used(), "Start");
}

}  // namespace
}  // namespace battle
