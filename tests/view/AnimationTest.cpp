/*
 * Checks two small parts of the view in the world that Arena provides: how long the change from
 * one animation state to another fades, and which cameras get antialiasing. The first test fills
 * two components from JSON texts and asks one of them for times. The second runs a frame before
 * and after a camera gets its parent, since the result depends on the name at the top of the
 * hierarchy.
 */
#include "tests/battle/Arena.h"
#include "view/Types.h"
#include "view/animation/AnimationTransitionManager.h"
#include "view/camera/AddCameraAntialiasing.h"

namespace battle {
namespace {

class AnimationTest : public Arena {
 protected:
  AnimationTest() { RegisterViewTypes(); }
};

TEST_F(AnimationTest, TheFirstEntryForBothStatesSaysHowLongTheyFade) {
  const engine::TextAsset groups("groups", R"({"stateGroupItems": [
      {"stateGroupName": "any", "stateItems": [{"stateName": "Idle"}, {"stateName": "Run"}]},
      {"stateGroupName": "run", "stateItems": [{"stateName": "Run"}]}]})");
  // Idle to Run fits both entries, and the first in the table wins: 0.25. Run to Idle fits the
  // second alone, because Idle isn't in the group "run".
  const engine::TextAsset table("table", R"({"transitions": [
      {"prevStateGroup": "any", "curStateGroup": "run", "transitionTime": 0.25},
      {"prevStateGroup": "any", "curStateGroup": "any", "transitionTime": 0.5}]})");
  const auto make = [&]<class T>(engine::Ref<engine::TextAsset> T::*field,
                                 const engine::TextAsset& text) -> T& {
    // The text is set in the callback that receives the new component. The field comes as a
    // pointer to member, so one helper serves both component types.
    return static_cast<T&>(
        world.CreateObject("Table").AddComponent(engine::TypeOf<T>(), [&](engine::Component& made) {
          static_cast<T&>(made).*field = const_cast<engine::TextAsset*>(&text);
        }));
  };
  make(&CharacterStatesManager::stateGroupJsonData, groups);
  const auto& times = make(&AnimationTransitionManager::animationTransitionJsonData, table);
  EXPECT_EQ(times.GetAnimationTransitionTime("Idle", "Run"), 0.25f);
  EXPECT_EQ(times.GetAnimationTransitionTime("Run", "Idle"), 0.5f);
  // No group names Fall, so neither entry fits.
  EXPECT_FALSE(times.GetAnimationTransitionTime("Idle", "Fall"));
}

TEST_F(AnimationTest, OnlyTheHeroOnTheInterfaceGetsSmoothEdges) {
  for (const auto& [name, smooth] : {std::pair("UIHero(Clone)", true), {"UIShop(Clone)", false}}) {
    engine::SceneObject& camera = world.CreateObject("Camera");
    camera.AddComponent<AddCameraAntialiasing>();
    world.Frame(0.1);
    EXPECT_TRUE(camera.GetComponent<AddCameraAntialiasing>()) << "it waits for its place";
    engine::Transform* above = &world.CreateObject(name).GetTransform();
    // The camera ends up three levels below the named object, under Model and Stand.
    for (const char* part : {"Model", "Stand"}) above = &world.CreateObject(part, above).GetTransform();
    camera.GetTransform().SetParent(above);
    world.Frame(0.1);
    EXPECT_EQ(camera.GetComponent<Antialiasing>() != nullptr, smooth);
    EXPECT_FALSE(camera.GetComponent<AddCameraAntialiasing>());
  }
}

}  // namespace
}  // namespace battle
