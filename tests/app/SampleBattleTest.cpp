/*
 * Plays a battle of six bodies twice from the same seed and once from another, and compares the
 * hashes that `OnTick` reports. `Play` registers the component types, builds the managers, the
 * bodies and the battle in a new world, and then drives it frame by frame. Equal seeds must agree
 * in the whole list of hashes.
 */
#include <gtest/gtest.h>

#include "app/battle/RandomPlayer.h"
#include "app/battle/SampleBattle.h"
#include "lockstep/loop/LockstepManager.h"

namespace app {
namespace {

// One whole battle without a server: 120 ticks of six bodies.
std::vector<uint64_t> Play(int32_t seed) {
  engine::World world;
  engine::Registry::Add<battle::LockstepManager>();
  engine::Registry::Add<SampleBattle>();
  engine::Registry::Add<Body>();
  engine::Registry::Add<StandState>();
  engine::Registry::Add<WalkState>();
  engine::Registry::Add<StaggerState>();
  engine::Registry::Add<RandomPlayer>();
  // These values outlive the world, so a second run in the same process would otherwise start from
  // what the first one left.
  battle::battleValues = {};
  UtilEx::intSeed = 1;
  world.CreateObject("managers").AddComponent<battle::LockstepManager>().InitLockstep();
  for (int32_t i = 0; i < 6; ++i) {
    engine::SceneObject& object = world.CreateBlank("body" + std::to_string(i));
    object.AddComponent<battle::VTTransform>().position(LVector3(i * 2, 0, 0));
    auto& collider = object.AddComponent<battle::VTColliderProxy>();
    collider.allColliderInfos.emplace_back().radius = LFloat(1);
    object.AddComponent<battle::AIBehaviors>();
    object.AddComponent<StandState>().name = "Stand";
    object.AddComponent<WalkState>().name = "Walk";
    object.AddComponent<StaggerState>().name = "Stagger";
    object.AddComponent<Body>().playerID = i == 0 ? 1 : 0;
    world.Place(object);
  }
  engine::SceneObject& scene = world.CreateObject("battle");
  auto& battle = scene.AddComponent<SampleBattle>();
  battle.length = 120;
  scene.AddComponent<RandomPlayer>().SetSeed(seed);
  std::vector<uint64_t> hashes;
  // `OnTick` is static while the handler refers to the local `hashes`, hence the `Clear` before
  // the return.
  SampleBattle::OnTick.Add([&](int32_t, uint64_t hash) { hashes.push_back(hash); });
  world.Frame(0.05);
  battle.Begin(1);
  // Ten frames more than the battle has ticks.
  for (int i = 0; i < 130; ++i) world.Frame(0.05);
  SampleBattle::OnTick.Clear();
  return hashes;
}

TEST(SampleBattle, TheSameInputsGiveTheSameBattle) {
  const std::vector<uint64_t> first = Play(1);
  ASSERT_EQ(first.size(), 120u);
  EXPECT_EQ(first, Play(1));
  EXPECT_NE(first.back(), Play(2).back());
}

}  // namespace
}  // namespace app
